#include "engine/platform/input.h"
#include "engine/ui/control.h"
#include "social/channels.h"
#include "social/windows/chat.h"
#include "tests/social/fixture.h"
#include "ui/list.h"

namespace {
struct ChatWindowTest : SocialTest {
  SceneObject* window;
  ChatWindowTest() {
    auto* canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
    window = Template::find("chat")->make(canvas);
    frames(2);
  }
  SceneObject& part(sv name) {
    auto* o = window->find(name);
    if (!o) throw std::runtime_error(str("the chat has no ", name));
    return *o;
  }
  void click(sv name) {
    part(name).get<Button>()->click();
    frames(2);
  }
  void choose(sv tab) {
    part(tab).get<Toggle>()->set(true);
    frames(2);
  }
  void write(sv words) {
    auto* field = part("input").get<InputField>();
    field->set(std::string(words));
    field->onSubmitted.raise(std::string(words));
  }
  void fill() {
    for (int i = 0; i < 20; ++i) game("TALK u8 0 u32 4294967295 str Quill hello");
  }
  bool atEnd() {
    frames(3);
    return part("list").inside<ScrollView>(true)->position().y < 0.01f;
  }
  std::string rows() {  // of the large chat, as they are shown
    frames(2);
    std::string all;
    for (auto& row : part("list").get<UIScrollRect>()->Data())
      if (auto* view = part("list").get<UIScrollRect>()->GetHolder(row.get()))
        all += view->object->find("message")->get<Text>()->text + "|";
    return all;
  }
};

TEST_F(ChatWindowTest, EachChannelShowsItsLines) {
  game("TALK u8 0 u32 4294967295 str Quill <br>hm");
  game("MESSAGE u8 6 u32 0 str \"The <b>gate</b> closes\"");
  game("MESSAGE u8 1 u32 0 str <b>Market</b>");
  game("TALK u8 7 u32 4294967295 str Quill nowhere");
  EXPECT_EQ(rows(), "<color=#ffffff>[All]</color> Quill: <\rbr>hm|");
  choose("system");
  EXPECT_EQ(rows(), "<color=#ffcc1a>[System]</color> The <b>gate</b> closes|");
  choose("trade");
  EXPECT_EQ(rows(), "<color=#ff9933>[Trade]</color> <b>Market</b>|");
}

TEST_F(ChatWindowTest, AChosenChannelStaysChosenAndIsWholeAfterItWasFolded) {
  auto& all = *part("all").get<Toggle>();
  PointerEvent press;
  all.onPointerClick(press);
  EXPECT_TRUE(all.isOn);
  window->get<UIChat>()->OnChatStateChange(1);
  game("TALK u8 0 u32 4294967295 str Quill hello");
  window->get<UIChat>()->OnChatStateChange(2);
  EXPECT_EQ(rows(), "<color=#ffffff>[All]</color> Quill: hello|");
}

TEST_F(ChatWindowTest, EnterBeginsALineWhateverWasTouchedBefore) {
  the<Pointers>().select(&part("party"));
  the<Input>().setKey(Key::Return, true);
  frames(1);
  EXPECT_TRUE(part("input").get<InputField>()->isFocused());
}

TEST_F(ChatWindowTest, WhoeverChoosesATabForHisLineGoesOnWithIt) {
  auto& field = *part("input").get<InputField>();
  const auto* tab = Rect::of(&part("trade"));
  the<Input>().movePointer(the<Canvases>().toPixels(tab->toCanvas() * tab->box().center()));
  for (bool writes : {false, true}) {
    if (writes) field.focus();
    choose("all");
    for (bool down : {true, false}) {
      the<Input>().setButton(0, down);
      frames(1, Pointers::kOneTouch);
      the<Input>().endFrame();
    }
    EXPECT_EQ(std::pair(part("trade").get<Toggle>()->isOn, field.isFocused()), std::pair(true, writes));
  }
}

TEST_F(ChatWindowTest, WordsGoToTheChosenChannel) {
  choose("system");
  write("to all");
  part("input").get<InputField>()->set(std::string(101, 'a'));
  EXPECT_EQ(part("input").get<InputField>()->text.size(), 100u);
  choose("party");
  EXPECT_FALSE(part("input").get<InputField>()->interactable);
  game(str("PARTY_UPDATE_INFO u8 1 0 u32 ", myIndex(), " str Linnet u8 2"));
  EXPECT_TRUE(part("input").get<InputField>()->interactable);
  write("to the party");
  kWhisperRequest->RaiseEvent("Tam");
  frames(1);
  write("to Tam");
  write("  ");
  ASSERT_EQ(sent(PacketCode::TALK), 3u);
  std::string all;
  for (auto& bytes : received(PacketCode::TALK)) {
    InPacket p(46, bytes);
    const int type = p.GetUInt8();
    const std::string to = p.GetString(), text = p.GetString();
    all += str(type, " ", to, " ", text, "|");
  }
  EXPECT_EQ(all, "0  to all|3  to the party|2 Tam to Tam|");
}

TEST_F(ChatWindowTest, AWhisperIsNeverHeardByAll) {
  choose("whisper");
  the<Input>().setKey(Key::F3, true);  // speaks to nobody
  frames(1);
  the<Input>().setKey(Key::F3, false);
  write("to all");
  kWhisperRequest->RaiseEvent("Tam");
  EXPECT_TRUE(part("nameInput").get<InputField>()->interactable);
  write("to Tam");
  the<Input>().setKey(Key::F3, true);
  frames(1);
  write("still to Tam");
  EXPECT_EQ(sent(PacketCode::TALK), 3u);
  std::string types;
  for (auto& bytes : received(PacketCode::TALK)) types += str(int(bytes[0]), " ");
  EXPECT_EQ(types, "0 2 2 ");
}

TEST_F(ChatWindowTest, AWhisperLeavesRoomForItsButtons) {  // beside the chat stands what attacks
  auto right = [](const SceneObject& o) { return (Rect::of(&o)->toCanvas() * Rect::of(&o)->box().max).x; };
  choose("whisper");
  for (auto* piece : part("input").parent()->children())
    if (piece->active()) EXPECT_LE(right(*piece), right(part("large"))) << piece->name;
}

TEST_F(ChatWindowTest, ALockedListStaysWhereItIs) {
  fill();
  EXPECT_TRUE(atEnd());
  part("lock").get<Button>()->click();
  choose("system");
  choose("all");
  fill();
  EXPECT_FALSE(atEnd()) << "another tab is no key";
  part("lock").get<Button>()->click();
  fill();
  EXPECT_TRUE(atEnd());
  window = Template::find("chat")->make(window->parent());
  EXPECT_TRUE(atEnd()) << "what was said before it was opened";
}

TEST_F(ChatWindowTest, TheLastLinesAreSeenAtEachHeight) {
  for (int i = 0; i < 3; ++i) fill();
  for (int i = 0; i < 3; ++i) {
    the<Input>().setKey(Key::F4, true);
    frames(1);
    the<Input>().setKey(Key::F4, false);
    the<Input>().endFrame();
    EXPECT_TRUE(atEnd());
  }
}

TEST_F(ChatWindowTest, TheSenderOfALineCanBeAddressed) {
  game("TALK u8 0 u32 4294967295 str Linnet mine");
  game("TALK u8 0 u32 4294967295 str Quill hello");
  frames(2);
  auto line = [&](size_t i) {
    return part("list").get<UIScrollRect>()->GetHolder(part("list").get<UIScrollRect>()->Data()[i].get())->object->get<Button>();
  };
  line(0)->click();
  EXPECT_FALSE(part("socialMenu").active()) << "nobody writes to himself";
  line(1)->click();
  EXPECT_TRUE(part("socialMenu").active());
  line(1)->click();
  EXPECT_FALSE(part("socialMenu").active());
  line(1)->click();
  the<Clock>().now += 400;
  chat.Update();
  EXPECT_FALSE(part("socialMenu").active()) << "the line has been forgotten";
  EXPECT_EQ(rows(), "");
}
}  // namespace
