#include "ui/popup.h"

#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "tests/ui/fixture.h"
#include "ui/buttons.h"
#include "ui/key_turn.h"
#include "ui/manager.h"
#include "ui/world_cover.h"
#include "ui/world_events.h"

namespace {
struct PopUpTest : CanvasFixture {
  struct Source : TemplateSource {
    std::optional<File> read(sv name) override {
      auto dialog = [](sv more) {
        return str(R"xml(<o size="400 300"><Image/> <Canvas/> <UIPopUp _popupPool=")xml", more.empty() ? "dialog" : "check",
                   R"xml(" _onDisableEvent="PopUp/PopUpDisableEvent"/>
          <o id="titleText"><Text/></o> <o id="contentText"><Text/></o>
          <o id="buttons"><o id="buttonAccept" size="100 50"><Image/><Button onClick="Accept"/></o>
          <o id="buttonCancel" at="200 0" size="100 50"><Image/><Button onClick="Cancel"/></o></o>)xml",
                   more, "</o>");
      };
      std::string text;
      if (name == "dialog") text = dialog("");
      else if (name == "check") text = dialog(R"xml(<o id="checkbox" at="0 -100" size="100 50"><Image/><Toggle/></o>)xml");
      else if (name == "line")
        text =
            R"xml(<o size="100 40"><CanvasGroup/><UIPopUpNotification _canvasGroup="." _pool="line"/><o id="text"><Text/></o></o>)xml";
      else if (name == "manager")
        text =
            R"xml(<o><UIPopUpManager _popupEvent="PopUp/PopUpEvent" _onDisableEvent="PopUp/PopUpDisableEvent" _popupPool="dialog"
          _popupNotificationPool="line" _popupCheckboxPool="check"/></o>)xml";
      else return {};
      return File{std::string(name), text};
    }
    std::vector<std::string> names() const override { return {"dialog", "check", "line", "manager"}; }
  };
  PopUpTest() {
    the<Templates>().add(std::make_unique<Source>());
    manager = Template::find("manager")->make(root);
  }
  std::vector<UIPopUp*> open() {
    std::vector<UIPopUp*> all;
    manager->all(all);
    return all;
  }
  InputField* field() {  // sends what is written, and is left with it
    auto* o = box({0, -900}, {300, 50});
    o->setActive(false);
    auto* f = o->add<InputField>();
    f->label = box({}, {300, 50}, o)->add<Text>();
    o->setActive(true);
    f->onSubmitted.on(f, [this, f](std::string s) {
      heard += s;
      f->leave();
    });
    return f;
  }
  PopUpData ask(std::string answer, i32 id = 0) {
    return {.TypePopUp = PopUpData::FULL,
            .Title = "T",
            .Content = answer,
            .OnAccept = [=, this] { heard += answer + "+"; },
            .OnCancel = [=, this] { heard += answer + "-"; },
            .InstanceId = id};
  }
  SceneObject* manager;
  std::string heard;
};

TEST_F(PopUpTest, OneDialogPerInstanceIdAndTheNewestAnswersTheKeys) {
  UIPopUpManager::Show(ask("a", 5));
  UIPopUpManager::Show(ask("again", 5));
  UIPopUpManager::Show(ask("b"));
  ASSERT_EQ(open().size(), 2u);
  auto seen = [&](UIPopUp* p) { return p->object->get<Canvas>()->enabled; };
  EXPECT_FALSE(seen(open()[0]));
  EXPECT_TRUE(seen(open()[1]));
  press(Key::Return);
  EXPECT_EQ(heard, "b+");
  EXPECT_TRUE(seen(open()[0]));
  press(Key::Escape);
  EXPECT_EQ(heard, "b+a-");
  EXPECT_TRUE(open().empty());
  UIPopUpManager::Show(ask("c", 5));
  EXPECT_EQ(open().size(), 1u);
}

TEST_F(PopUpTest, AQuestionEndsWithWhatIsChosenAndLetsGoOfIt) {
  std::string chosen = "blade";
  auto ask = [&](std::string content) {
    PopUpData d = this->ask(content);
    d.Title = {0, chosen};
    d.Source = Ref<SceneObject>(root);
    d.While = [&, then = chosen] { return chosen == then; };
    d.Holds = [&](bool on) { heard += on ? "(" : ")"; };
    UIPopUpManager::Show(d);
  };
  ask("destroy");
  EXPECT_EQ(open()[0]->_titleText->text, "blade");
  chosen = "apple";
  open()[0]->Accept();  // before a frame has passed
  EXPECT_EQ(heard, "()destroy-");
  heard.clear();
  ask("destroy"), ask("take apart");
  ASSERT_EQ(open().size(), 1u) << "a page asks one question at a time";
  press(Key::Return);
  EXPECT_EQ(heard, "()()take apart+");
  heard.clear();
  ask("destroy");
  chosen = "";
  frames(1);
  EXPECT_EQ(heard, "()destroy-");
}

TEST_F(PopUpTest, WhatWasToldOfThePlaceBeforeGoes) {
  UIPopUpManager::Show("T", "lost");
  UIPopUpManager::Show(ask("again?"));
  frames(1, 2);
  UIPopUpManager::Show("T", "welcome");  // told just now, of the next place
  the<WorldEvents>().OnMoveOn.raise();
  std::string left;
  for (auto* dialog : open()) left += dialog->_contentText->text + "|";
  EXPECT_EQ(left, "again?|welcome|");
}

// What the player does (E: Enter, C: Escape, a, c, t: a click on accept, on cancel, on the checkbox), and what the caller hears.
TEST_F(PopUpTest, KindsAndAnswers) {
  struct {
    PopUpData::PopUpType kind;
    const char *acts, *heard;
  } cases[] = {{PopUpData::CLEAN, "acE", "x+"},     {PopUpData::CLEAN, "C", "x-"},     {PopUpData::SIMPLE, "ca", "x+"},
               {PopUpData::SIMPLE, "C", "x-"},      {PopUpData::FULL, "a", "x+"},      {PopUpData::FULL, "c", "x-"},
               {PopUpData::CHECKBOX, "Eac", "x-"},  {PopUpData::CHECKBOX, "tE", "x+"}, {PopUpData::CHECKBOX, "ttEC", "x-"},
               {PopUpData::PopUpType(9), "E", "x+"}};
  for (auto& c : cases) {
    SCOPED_TRACE(str(int(c.kind), " ", c.acts));
    heard.clear();
    PopUpData d = ask("x", 3);
    d.TypePopUp = c.kind;
    UIPopUpManager::Show(d);
    frames(1, 0.5);
    for (char act : sv(c.acts)) {
      if (act == 'E' || act == 'C') press(act == 'E' ? Key::Return : Key::Escape);
      else click(act == 'a' ? Vec2{50, 1415} : act == 'c' ? Vec2{250, 1415} : Vec2{50, 1315});
    }
    EXPECT_EQ(heard, c.heard);
    EXPECT_TRUE(open().empty());
  }
}

TEST_F(PopUpTest, OneKeyAnswersOneQuestion) {
  auto* chat = box({0, -900}, {300, 50});
  chat->setActive(false);
  chat->add<InputField>()->label = box({}, {300, 50}, chat)->add<Text>();
  chat->setActive(true);
  PopUpData first = ask("a");
  first.OnAccept = [this] {
    heard += "a+";
    UIPopUpManager::Show(ask("b"));
  };
  UIPopUpManager::Show(first);
  chat->get<InputField>()->focus();
  press(Key::Return);  // ends a line of the chat
  EXPECT_EQ(heard, "");
  the<Pointers>().select(nullptr);
  press(Key::Return);
  EXPECT_EQ(heard, "a+");
  frames(1, 0.3);
  press(Key::Return);
  EXPECT_EQ(heard, "a+") << "nobody has read the question that follows";
  frames(1, 0.1);  // counted from the one that was heard
  auto* box = object("box", root);
  box->add<Rect>();
  box->add<UIModalBox>()->onConfirm.on(box->get<UIModalBox>(), [this] { heard += "box+"; });
  press(Key::Return);
  press(Key::Return);
  EXPECT_EQ(heard, "a+box+b+") << "it was there before";
}

TEST_F(PopUpTest, WhoeverWritesAnswersNothing) {
  UIPopUpManager::Show(ask("a"));
  for (auto* f : {field(), field()}) {  // that of the scene, and one that came later
    if (heard.empty()) f->object->toFirst();
    f->focus();
    f->set("hm");
    press(Key::Return);
    EXPECT_EQ(std::exchange(heard, ""), "hm");
    f->focus();
    press(Key::Escape);
    EXPECT_FALSE(f->isFocused());
    EXPECT_EQ(heard, "");
  }
  press(Key::Escape);
  EXPECT_EQ(heard, "a-");
}

TEST_F(PopUpTest, AnEqualQuestionTakesThePlaceOfTheOneBefore) {
  UIPopUpManager::Show(ask("pay"));
  UIPopUpManager::Show(ask("pay"));
  EXPECT_EQ(open().size(), 1u);
  UIPopUpManager::Show(ask("sell"));
  EXPECT_EQ(open().size(), 2u);
  press(Key::Return);
  press(Key::Return);
  EXPECT_EQ(heard, "sell+") << "the first one has only come back into view";
  frames(1, Pointers::kOneTouch);
  press(Key::Return);
  EXPECT_EQ(heard, "sell+pay+");
}

TEST_F(PopUpTest, WhatOtherPlayersAskIsAnsweredByTouchOnly) {
  const Vec2 accept{50, 1415};
  auto asked = [&](std::string name, PopUpText title) {
    PopUpData d = ask(std::move(name));
    d.Title = std::move(title);
    d.DurationTime = 30;
    return d;
  };
  auto* f = field();
  f->focus();
  UIPopUpManager::Show(asked("party", 213));
  frames(1);
  EXPECT_TRUE(f->isFocused());
  f->leave();
  EXPECT_TRUE(KeyTurn::IsWorlds());
  press(Key::Return);
  press(Key::Escape);
  click(accept);  // meant for something else
  EXPECT_EQ(heard, "");
  frames(2, 0.3);
  UIPopUpManager::Show(asked("another party", 213));
  EXPECT_EQ(open().size(), 1u);
  click(accept);
  frames(2, 0.3);
  UIPopUpManager::Show(ask("own"));  // covers it
  frames(2, 0.3);
  click(accept);
  click(accept);
  EXPECT_EQ(heard, "own+");
  frames(2, 0.3);
  click(accept);
  EXPECT_EQ(heard, "own+another party+");
}

TEST_F(PopUpTest, TheServerAsks) {
  auto receive = [](const OutPacket& p) {
    InPacket in(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(in);
  };
  OutPacket ask(PacketCode::SHOW_GENERIC_POPUP);
  ask.AddUInt16(0).AddUInt8(PopUpData::FULL);
  for (i32 id : {-1, -1, -1, -1, -1}) ask.AddInt32(id);
  receive(ask);
  receive(ask);
  EXPECT_EQ(open().size(), 2u);  // no id of its own: each is shown
  press(Key::Return);
  press(Key::Escape);
  EXPECT_TRUE(open().empty());
  receive(OutPacket(PacketCode::SHOW_GENERIC_POPUP).AddUInt16(0).AddUInt8(PopUpData::NOTIFICATION));  // ends too early
  EXPECT_TRUE(open().empty());
  EXPECT_EQ(manager->inside<UIPopUpNotification>()->_text->text, "");
}

TEST_F(PopUpTest, WhatTheServerSaysByItselfInterruptsNobodyWhoWrites) {
  object("ui")->add<UIManager>();
  auto* chat = field();
  auto receive = [](const OutPacket& p) {
    InPacket in(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(in);
  };
  for (auto& p : {OutPacket(PacketCode::SHOW_GENERIC_POPUP).AddUInt16(400).AddUInt8(PopUpData::FULL),
                  OutPacket(PacketCode::MESSAGE_BOX).AddString("T").AddString("The server will rest at ten."),
                  OutPacket(PacketCode::MESSAGE_BOX_ID).AddInt32(1338).AddInt32(1339)}) {
    chat->focus();
    chat->set("hello");
    receive(p);
    frames(1);
    ASSERT_EQ(open().size(), 1u);
    EXPECT_TRUE(chat->isFocused());
    press(Key::Return);
    EXPECT_EQ(std::exchange(heard, ""), "hello");
    EXPECT_EQ(open().size(), 1u);
    press(Key::Escape);
    EXPECT_TRUE(open().empty());
  }
  chat->focus();
  UIPopUpManager::Show(ask("own"));
  EXPECT_FALSE(chat->isFocused());
  EXPECT_FALSE(KeyTurn::IsWorlds()) << "whoever goes on writing uses no skills";
}

TEST_F(PopUpTest, EndsWithItsSourceAndItsTime) {
  auto* source = object("source");
  PopUpData d = ask("s", 7);
  d.Source = source;
  UIPopUpManager::Show(d);
  frames(2);
  EXPECT_EQ(open().size(), 1u);
  source->setActive(false);
  frames(1);
  EXPECT_EQ(heard, "s-");
  UIPopUpManager::Show(d);  // gone at once, and its id is free again
  EXPECT_EQ(heard, "s-s-");
  PopUpData timed = ask("t", 7);
  timed.DurationTime = 5;
  int sounds = 0;
  Thing listener;
  the<UISounds>().OnPlay.on(&listener, [&](const std::string&) { ++sounds; });
  UIPopUpManager::Show(timed);
  EXPECT_EQ(sounds, 1) << "somebody waits for an answer";
  EXPECT_EQ(open().size(), 1u);
  frames(2, 2.6);
  EXPECT_TRUE(open().empty());
  UIPopUpManager::Show(timed);
  NetworkManager::Get().OnDisconnect.raise();
  frames(1);
  EXPECT_TRUE(open().empty()) << "nobody waits any more";
  EXPECT_EQ(heard, "s-s-");
  auto* tab = box({0, -900}, {10, 10})->add<Toggle>();
  tab->set(true);
  PopUpData shared = ask("p");  // about what the page of this tab showed
  shared.Tab = tab;
  UIPopUpManager::Show(shared);
  frames(2);
  EXPECT_EQ(open().size(), 1u);
  tab->set(false);
  frames(1);
  EXPECT_EQ(heard, "s-s-p-");
}

TEST_F(PopUpTest, NoticesFadeAndComeBackOpaque) {
  UIPopUpManager::ShowNotification("before");
  frames(2, 1);
  UIPopUpManager::ShowNotification("hello");
  std::vector<UIPopUpNotification*> lines;
  manager->all(lines);
  ASSERT_EQ(lines.size(), 2u);
  auto height = [](auto* l) { return Rect::of(l->object)->at.y; };
  EXPECT_GT(height(lines[0]), height(lines[1]));  // the newer one has the usual place
  auto* line = lines[1];
  frames(1, 2.1);
  EXPECT_EQ(manager->children().size(), 1u);
  frames(1, 1);
  EXPECT_LT(line->_canvasGroup->alpha, 0.6f);
  frames(2, 1);
  EXPECT_FALSE(line->object->active());
  UIPopUpManager::ShowNotification("again");
  line = manager->inside<UIPopUpNotification>();
  ASSERT_TRUE(line);
  EXPECT_EQ(line->_canvasGroup->alpha, 1);
  the<WorldCover>().IsUp = true;
  frames(5, 1);
  the<WorldCover>().IsUp = false;
  frames(1, 1);
  EXPECT_EQ(line->_canvasGroup->alpha, 1) << "told while a map loaded";
}
}  // namespace
