#include "ui/window.h"

#include "tests/ui/fixture.h"

namespace {
const ChannelName<BoolEventChannelSO> kTestToggle{"Test/Toggle"};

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
    w->_playClipEvent = kClip.get();
    w->m_OpenClip = UIClip::iCreateWindow;
    o->setActive(true);
    w->OnStateChangeEvent.on(w, [this](bool on) { heard += on ? '+' : '-'; });
    frames(1);
    return w;
  }
  static inline const ChannelName<StringEventChannelSO> kClip{"Test/Clip"};
  std::string heard;
};

TEST_F(WindowTest, ChannelsShowAndHideHiddenObjectsToo) {
  auto* w = window(WindowId::Vendor);
  std::string clips;
  kClip->OnEventRaised.on(w, [&](std::string s) { clips += s; });
  EXPECT_FALSE(w->object->active());
  kTestToggle->RaiseEvent(false);
  kTestToggle->RaiseEvent(true);
  kTestToggle->RaiseEvent(true);
  EXPECT_TRUE(w->IsOpen() && w->object->active() && w->object->get<Canvas>()->isEnabled());
  EXPECT_TRUE(UIWindow::IsWindowOpen() && UIWindow::IsWindowOpen(WindowId::Vendor));
  kTestToggle->RaiseEvent(false);
  w->Hide();
  EXPECT_EQ(heard, "+-");
  EXPECT_EQ(clips, "iCreateWindow");
  EXPECT_FALSE(UIWindow::IsWindowOpen());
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

TEST_F(WindowTest, ADuplicateNeverTakesTheOthersPlace) {
  setLogLevel(Log(3));
  auto *first = window(WindowId::Trade), *second = window(WindowId::Trade);
  setLogLevel(Log::Warning);
  destroy(second->object);
  EXPECT_EQ(UIWindow::GetWindow(WindowId::Trade), first);
  destroy(first->object);
  EXPECT_EQ(UIWindow::GetWindow(WindowId::Trade), nullptr);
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
}  // namespace
