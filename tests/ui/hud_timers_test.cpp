// The clocks of the gameplay screen and the tooltip, in their shipped templates.
#include "assets/scene_loader.h"
#include "client/start.h"
#include "data/composite_format.h"
#include "data/language.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "tests/paths.h"
#include "tests/ui/fixture.h"
#include "ui/buttons.h"
#include "ui/timers.h"
#include "ui/tooltip.h"
#include "ui/world_events.h"

namespace {
struct HudTest : CanvasFixture {
  HudTest() {
    setenv("BUNDLES", kBundles, 1);
    openBuiltIn();
    loadData();
  }
  SceneObject* make(sv name) {
    auto* o = Template::find(name)->make(root);
    frames(1);
    return o;
  }
  static void receive(const OutPacket& p) {
    InPacket in(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(in);
  }
  static void clock(u8 kind, u32 seconds) { receive(OutPacket(PacketCode::TIMER).AddUInt8(kind).AddUInt32(seconds)); }
};

TEST_F(HudTest, AMainButtonThatIsOffAfterTheAnswerLooksSo) {
  auto* o = make("button-main");
  auto& button = *o->get<Button>();
  Thing request;
  auto wait = [&](bool on) {
    o->get<UIBusy>()->Show(on);
    button.lock(request, on);
  };
  wait(true);
  EXPECT_EQ(o->get<CanvasGroup>()->shownAlpha(), 1);
  button.setInteractable(false);  // the gold is spent
  wait(false);
  EXPECT_EQ(o->get<CanvasGroup>()->shownAlpha(), 0.5f);
}

TEST_F(HudTest, TheUpperClock) {
  make("upper-timer");
  auto* t = UIUpperTimer::Instance();
  auto shows = [&] { return t->IsOpen() ? t->TimeText->text : "hidden"; };
  struct {
    u8 kind;
    u32 seconds;
    f64 passed;
    const char* shown;
  } steps[] = {
      {1, 247, 0.02, "04:07"}, {1, 4500, 10, "74:50"}, {2, 5, 0.02, "00:00"}, {9, 5, 65, "01:05"},  // up, and on
      {0, 90, 0, "hidden"},    {1, 0, 0, "hidden"},    {1, 2, 1, "00:01"},    {1, 2, 2.6, "hidden"},
  };
  for (auto& s : steps) {
    SCOPED_TRACE(str(int(s.kind), " for ", s.seconds, ", after ", s.passed));
    clock(s.kind, s.seconds);
    for (f64 left = s.passed; left > 0; left -= 0.5) frames(1, std::min(left, 0.5));
    EXPECT_EQ(shows(), s.shown);
  }
  receive(OutPacket(PacketCode::LAST_MAN_STANDING_REMAINING_PLAYERS).AddInt32(17));
  EXPECT_TRUE(t->IsOpen() && !t->_clock->active());  // what counts is seen without a clock, too
  EXPECT_NE(t->DescriptionText->text.find("17"), std::string::npos);
  clock(1, 60);
  EXPECT_EQ(t->DescriptionText->text, "");
  EXPECT_FALSE(t->_descriptionContent->active());
  receive(OutPacket(PacketCode::PVP_SCORE).AddInt32(3).AddInt32(1).AddString("Ana").AddString("Bo").AddUInt8(1).AddUInt8(2));
  EXPECT_NE(t->DescriptionText->text.find("Ana: 3</color><br><color"), std::string::npos) << t->DescriptionText->text;
  the<WorldEvents>().OnChangeMap.raise(3);
  EXPECT_EQ(shows(), "hidden");
}

TEST_F(HudTest, TheLowerClockAndTheLogout) {
  auto* lower = make("bottom-timer");
  auto event = [](i32 text, u32 seconds) { receive(OutPacket(PacketCode::EVENT_TIMER).AddInt32(text).AddUInt32(seconds)); };
  auto* window = lower->get<UIWindow>();
  event(1, 1);
  frames(1);
  EXPECT_TRUE(window->IsOpen());
  frames(2, 0.6);
  EXPECT_FALSE(window->IsOpen());
  event(1, 100);
  event(1, 0);
  EXPECT_FALSE(window->IsOpen());

  Ref<SceneObject> box = make("quit-timer");
  auto* text = box->inside<Text>();
  for (int left = 5; left > 0; --left) {
    EXPECT_EQ(text->text, formatted(TextManager::GetText(475), left));
    frames(1, 1.01);
  }
  EXPECT_EQ(text->text, TextManager::GetText(474));
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_TRUE(box);
  SceneLoader::OnLoadScene().raise(SceneLoader::kLogin);
  frames(1);
  EXPECT_FALSE(box);

  box = make("quit-timer");
  NetworkManager::Get().OnDisconnect.raise();  // the link broke first: the player comes back and stays
  frames(1);
  EXPECT_FALSE(box);
}

TEST_F(HudTest, OneTooltipForWhoeverIsPressed) {
  make("tooltip");
  auto* tips = UIToolTipManager::Instance();
  auto pressed = [&](f32 x, i32 textId) {
    auto* t = box({x, 0}, {100, 100})->add<ToolTipAttachment>();
    t->TextID = textId;
    return t->object;
  };
  auto *a = pressed(0, 475), *none = pressed(200, -1);
  auto text = [&] { return tips->ToolTipObject->active() ? tips->Text->text : "hidden"; };
  pointer({50, 1400}, true);
  EXPECT_EQ(text(), TextManager::GetText(475));
  tips->DestroyToolTip(none);  // not its own
  EXPECT_EQ(tips->CurrentParent(), a);
  pointer({50, 1400}, false);
  EXPECT_EQ(text(), "hidden");
  click({250, 1400});
  EXPECT_EQ(text(), "hidden");
  tips->CreateToolTip(a, false);
  tips->SetText("one");
  tips->SetText(" two");
  tips->AddLine();
  tips->AddText("three", colorOf(0xFF0000FF));
  EXPECT_EQ(text(), "one two\n<color=#FF0000>three</color>\n");
  a->setActive(false);
  frames(1);
  EXPECT_EQ(text(), "hidden");
}

TEST_F(HudTest, ButtonsTellTheirKeysWhereThereAreSome) {
  make("tooltip");
  auto* tips = UIToolTipManager::Instance();
  auto* name = box({0, 0}, {100, 100})->add<ButtonName>();
  name->TextID = 201002;
  name->Use = KeyUse::GrandTree;
  PointerEvent e;
  for (bool phone : {false, true}) {
    Client::current().environment.isMobile = phone;
    name->onPointerEnter(e);
    EXPECT_EQ(tips->Text->text, phone ? "Grand tree" : "Grand tree (Shift + T)");
    name->onPointerExit(e);
  }
}

TEST_F(HudTest, WhatAPanelTellsIsNoTooltip) {
  make("tooltip");
  auto* tips = UIToolTipManager::Instance();
  auto *slot = box({0, 0}, {100, 100}), *other = box({0, 0}, {100, 100}), *panel = box({0, 0}, {100, 100});
  tips->CreateToolTip(slot, false);
  tips->Replace(slot, panel);
  EXPECT_FALSE(tips->ToolTipObject->active());
  tips->CreateToolTip(slot, false);
  EXPECT_FALSE(tips->ToolTipObject->active());
  tips->CreateToolTip(other, false);
  EXPECT_TRUE(tips->ToolTipObject->active());
  panel->setActive(false);
  tips->CreateToolTip(slot, false);
  EXPECT_TRUE(tips->ToolTipObject->active());
}

TEST_F(HudTest, ALongTooltipStaysOnTheScreen) {
  make("tooltip");
  auto* tips = UIToolTipManager::Instance();
  for (i32 lines : {3, 80}) {
    tips->CreateToolTip(box({0, 0}, {100, 100}), false);
    for (i32 i = 0; i < lines; ++i) tips->AddText("a line");
    frames(3);
    Vec2 corners[4];
    Rect::of(tips->ToolTipObject.get())->corners(corners);
    const Vec2 screen = the<Canvases>().size(), size = corners[2] - corners[0];
    EXPECT_GT(size.y, 100) << lines;
    EXPECT_TRUE(corners[0].x >= -1 && corners[0].y >= -1 && corners[2].x <= screen.x + 1 && corners[2].y <= screen.y + 1)
        << lines << " lines from " << corners[0].x << " " << corners[0].y << " to " << corners[2].x << " " << corners[2].y;
  }
}
}  // namespace
