#include "ui/manager.h"
#include "ui/slot_base.h"

#include "engine/render/sprite.h"
#include "tests/ui/fixture.h"

namespace {
const ChannelName<BoolEventChannelSO> kTestToggle{"Test/Toggle"};
const ChannelName<VoidEventChannelSO> kDisplay{"Test/Display"}, kDisconnect{"Test/Disconnect"};
const ChannelName<StringEventChannelSO> kClip{"Test/Clip"};

struct WindowTest : CanvasFixture {
  UIWindow* window(WindowId id, bool shown = false) {
    auto* o = box({0, 0}, {100, 100});
    o->setActive(false);
    o->add<Canvas>();
    o->add<NestedCanvas>();
    auto* w = o->add<UIWindow>();
    w->_windowId = id;
    w->m_StartingState = shown ? VisualState::Shown : VisualState::Hidden;
    w->m_ToggleEvent = kTestToggle.get();
    w->m_DisplayEvent = kDisplay.get();
    w->_disconnectEvent = kDisconnect.get();
    w->_playClipEvent = kClip.get();
    w->m_CloseClip = UIClip::iButtonMove;
    w->m_OpenClip = UIClip::iCreateWindow;
    o->setActive(true);
    w->OnStateChangeEvent.on(w, [this](bool on) { heard += on ? '+' : '-'; });
    frames(1);
    return w;
  }
  std::string heard;
};

// What each call and each channel does to a shown and to a hidden window: states and sounds that were told.
TEST_F(WindowTest, OnlyChangesAreTold) {
  struct {
    const char* name;
    void (*act)(UIWindow&);
    const char *whenShown, *whenHidden;
    bool shownAfter[2];
  } cases[] = {
      {"Show", [](UIWindow& w) { w.Show(); }, "", "iCreateWindow+", {true, true}},
      {"Hide", [](UIWindow& w) { w.Hide(); }, "iButtonMove-", "", {false, false}},
      {"Toggle", [](UIWindow& w) { w.Toggle(); }, "iButtonMove-", "iCreateWindow+", {false, true}},
      {"toggle channel, true", [](UIWindow&) { kTestToggle->RaiseEvent(true); }, "", "iCreateWindow+", {true, true}},
      {"toggle channel, false", [](UIWindow&) { kTestToggle->RaiseEvent(false); }, "iButtonMove-", "", {false, false}},
      {"display channel", [](UIWindow&) { kDisplay->RaiseEvent(); }, "", "iCreateWindow+", {true, true}},
      {"disconnect channel", [](UIWindow&) { kDisconnect->RaiseEvent(); }, "iButtonMove-", "", {false, false}},
      {"Open by id", [](UIWindow&) { UIWindow::Open(WindowId::Vendor); }, "", "iCreateWindow+", {true, true}},
      {"Open another id", [](UIWindow&) { UIWindow::Open(WindowId::Mix); }, "", "", {true, false}},
  };
  for (auto& c : cases)
    for (bool shown : {true, false}) {
      SCOPED_TRACE(str(c.name, shown ? ", shown" : ", hidden"));
      auto* w = window(WindowId::Vendor, shown);
      kClip->OnEventRaised.on(w, [&](std::string s) { heard += s; });
      EXPECT_EQ(w->object->active(), shown);
      heard.clear();
      c.act(*w);
      EXPECT_EQ(heard, shown ? c.whenShown : c.whenHidden);
      bool open = c.shownAfter[shown ? 0 : 1];
      EXPECT_EQ(w->IsOpen(), open);
      EXPECT_EQ(w->object->activeInHierarchy() && w->object->get<Canvas>()->isEnabled(), open);
      EXPECT_EQ(UIWindow::IsWindowOpen() && UIWindow::IsWindowOpen(WindowId::Vendor), open);
      destroy(w->object);
      frames(1);
    }
}

// May a touch on the ground move the character?
TEST_F(WindowTest, TouchesOnTheGround) {
  struct {
    bool tap, overInterface, namelessWindow, registeredWindow, dragging, allowed;
  } cases[] = {
      {true, false, false, false, false, true},  {false, false, false, false, false, true},
      {true, true, false, false, false, true},   {false, true, false, false, false, false},
      {true, false, true, false, false, true},   {true, false, false, true, false, false},
      {false, false, false, true, false, false}, {true, false, false, false, true, false},
  };
  Sprite sword;
  for (auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    auto* nameless = window(WindowId::None, c.namelessWindow);
    auto* known = window(WindowId::Vendor, c.registeredWindow);
    auto* slot = box({0, -500}, {100, 100});
    slot->setActive(false);
    slot->add<UISlotBase>()->iconGraphic = slot->get<Image>();
    slot->get<UISlotBase>()->Assign(&sword);
    slot->setActive(true);
    frames(1);
    if (c.dragging) pointer({50, 900}, true);
    pointer(c.overInterface ? Vec2{50, 900} : Vec2{2000, 100}, c.dragging);
    EXPECT_EQ(UIManager::IsTerrainClickAllowed(c.tap), c.allowed);
    EXPECT_EQ(UIManager::IsAllowedToClickObject(), !c.overInterface);
    pointer({2000, 100}, false);
    for (auto* o : {nameless->object, known->object, slot}) destroy(o);
    frames(1);
  }
}

TEST_F(WindowTest, ShowingAgainBringsToTheFrontAndNothingElse) {
  auto *a = window(WindowId::None), *b = window(WindowId::Mix);
  a->Show();
  b->Show();
  a->Show();
  EXPECT_EQ(root->children().back(), a->object);
  EXPECT_EQ(heard, "++");
  EXPECT_EQ(UIWindow::FocusedWindow(), a);
  UIWindow::Open(WindowId::Mix);  // open already: stays where it is
  EXPECT_EQ(root->children().back(), a->object);
  b->Hide();
  EXPECT_FALSE(UIWindow::IsWindowOpen());  // a has no id
}

TEST_F(WindowTest, WhateverIsPressedInItBringsItToTheFrontAndIsNotPressedAgainByEnter) {
  UIWindow* all[] = {window(WindowId::Inventory, true), window(WindowId::Skill, true)};
  Rect::of(all[1]->object)->setAt({500, 0});
  auto* button = box({0, 0}, {20, 20}, all[0]->object)->add<Button>();
  auto* toggle = box({40, 0}, {20, 20}, all[0]->object)->add<Toggle>();
  int pressed = 0;
  button->onClick.on(button, [&] { ++pressed; });
  toggle->onValueChanged.on(toggle, [&](bool) { ++pressed; });
  for (Control* c : {static_cast<Control*>(button), static_cast<Control*>(toggle)}) {
    all[1]->Focus();
    pressed = 0;
    click(Rect::of(c->object)->toCanvas() * Rect::of(c->object)->box().center());
    EXPECT_EQ(UIWindow::FocusedWindow(), all[0]);
    EXPECT_EQ(pressed, 1);
    press(Key::Return);
    EXPECT_EQ(pressed, 1) << "it was meant for the chat";
  }
}

TEST_F(WindowTest, ADuplicateNeverTakesTheOthersPlace) {
  setLogLevel(Log(3));
  auto *first = window(WindowId::Trade), *second = window(WindowId::Trade);
  setLogLevel(Log::Warning);
  destroy(second->object);
  EXPECT_EQ(UIWindow::GetWindow(WindowId::Trade), first);
  destroy(first->object);
  EXPECT_EQ(UIWindow::GetWindow(WindowId::Trade), nullptr);
}

TEST_F(WindowTest, ATabShowsItsPageAndItsState) {
  auto* page = box({500, 0}, {10, 10});
  auto* o = box({0, 0}, {100, 100});
  o->setActive(false);
  auto* tab = o->add<UITab>();
  tab->m_TargetContent = page;
  tab->m_RichTextTarget = box({}, {10, 10}, o)->add<Text>();
  ASSERT_TRUE(parse("#000001 #000002 #000003 #000004 #000005 #000006 #000007", tab->m_TextColors));
  auto* group = root->add<ToggleGroup>();
  o->setActive(true);
  EXPECT_EQ(tab->group.get(), group);
  auto look = [&] { return str(page->active() ? "page " : "", tab->m_RichTextTarget->color.rgba() >> 8); };
  auto settled = [&] { return frames(1, 0.2), look(); };
  EXPECT_EQ(look(), "1");  // at once
  pointer({50, 1400}, false);
  EXPECT_EQ(settled(), "2");
  pointer({50, 1400}, true);
  EXPECT_EQ(settled(), "3");
  pointer({50, 1400}, false);
  EXPECT_EQ(settled(), "page 5");
  pointer({900, 700}, false);
  EXPECT_EQ(settled(), "page 4");  // chosen, though it has the focus
  page->setActive(false);
  o->setActive(false);
  o->setActive(true);
  EXPECT_EQ(look(), "page 4");
  bool told = false;
  tab->onValueChanged.on(tab, [&](bool) { told = true; });
  group->allowNone = true;
  tab->ForceStatus(false);
  EXPECT_EQ(settled(), "1");
  EXPECT_FALSE(told);
  tab->setInteractable(false);
  EXPECT_EQ(settled(), "7");
}

struct OnlyOne : SingletonWindow<OnlyOne> {
  int inits = 0, ends = 0;
  void InitInstance() override { ++inits; }
  void DestroyInstance() override { ++ends; }
};
COMPONENT(OnlyOne, UIWindow)
struct Lazy : Singleton<Lazy> {
  int inits = 0;
  void InitInstance() override { ++inits; }
};
COMPONENT(Lazy, Component)

struct Data : SingletonScriptable<Data> {
  int* ends = nullptr;
  void DestroySingleton() override { *ends += Instance() ? 100 : 1; }  // none any more by then
};

TEST_F(WindowTest, SingletonsKeepTheirFirst) {
  EXPECT_EQ(OnlyOne::Instance(), nullptr);
  auto* first = box({}, {1, 1})->add<OnlyOne>();
  Ref<SceneObject> second = box({}, {1, 1});
  second->add<OnlyOne>();
  EXPECT_FALSE(second);
  EXPECT_EQ(OnlyOne::Instance(), first);
  EXPECT_EQ(first->inits, 1);
  EXPECT_EQ(first->ends, 0);
  destroy(first->object);
  EXPECT_EQ(OnlyOne::Instance(), nullptr);

  auto* lazy = Lazy::Instance();
  EXPECT_EQ(lazy->inits, 0);
  frames(1);
  EXPECT_EQ(Lazy::Instance(), lazy);
  EXPECT_EQ(lazy->inits, 1);
  destroy(lazy->object);
  EXPECT_EQ(Lazy::Instance(), nullptr);

  int ends = 0;
  {
    Client inner;
    Data::Instance()->ends = &ends;
    EXPECT_EQ(Data::Instance()->ends, &ends);
  }
  EXPECT_EQ(ends, 1);
}

TEST_F(WindowTest, EscapeClosesTheOneOnTopOfThoseThatWantIt) {
  box({0, 0}, {1, 1})->add<UIManager>();
  auto escape = [&] {
    the<Input>().setKey(Key::Escape, true);
    frames(1);
    the<Input>().setKey(Key::Escape, false);
    the<Input>().endFrame();
  };
  UIWindow* all[] = {window(WindowId::Inventory), window(WindowId::Skill), window(WindowId::Trade)};
  for (auto* w : all) w->m_CloseOnEscape = w != all[2], w->Show();
  frames(1);
  auto open = [&] { return str(i32(all[0]->IsOpen()), i32(all[1]->IsOpen()), i32(all[2]->IsOpen())); };
  escape();
  EXPECT_EQ(open(), "101");
  all[1]->Show();
  all[0]->Focus();
  escape();
  EXPECT_EQ(open(), "011");
  escape();
  escape();
  EXPECT_EQ(open(), "001");
}
}  // namespace
