#include "assets/channel_events.h"
#include "tests/fixture.h"

namespace {
const ChannelName<BoolEventChannelSO> kShow{"Test/Show"};
const ChannelName<VoidEventChannelSO> kFlip{"Test/Flip"};
const ChannelName<IntEventChannelSO> kA{"Test/A"}, kB{"Test/B"};
const ChannelName<GameEvent> kBell{"Test/Bell"};

struct ChannelTest : ClientTest {
  template <class T, class F>
  T* made(F set) {
    auto* o = object();
    o->setActive(false);
    T* t = o->add<T>();
    set(*t);
    o->setActive(true);
    return t;
  }
};

TEST_F(ChannelTest, FoundByNameAndKindOnly) {
  EXPECT_EQ(BoolEventChannelSO::find("Test/Show"), kShow.get());
  EXPECT_FALSE(IntEventChannelSO::find("Test/Show"));
  EXPECT_FALSE(BoolEventChannelSO::find("Test/Shw"));
  Thing listener;
  int heard = 0;
  kFlip->OnEventRaised.on(&listener, [&] { ++heard; });
  EXPECT_FALSE(kFlip->IsEmpty());
  {
    Client other;
    kFlip->RaiseEvent();
    EXPECT_TRUE(kFlip->IsEmpty());
  }
  kFlip->RaiseEvent();
  EXPECT_EQ(heard, 1);
  kFlip->OnEventRaised.off(&listener);
  EXPECT_TRUE(kFlip->IsEmpty());
}

TEST_F(ChannelTest, EventsShowAndHide) {
  auto* s = made<SwitchEvent>([](auto& c) { c._switchEvent = kShow.get(); })->object;
  auto* t = made<ToggleEvent>([](auto& c) { c._toggleEvent = kFlip.get(); })->object;
  auto* d =
      made<DoubleIntSwitchEvent>([](auto& c) { c._switchEventA = kA.get(), c._switchEventB = kB.get(), c._valueA = 1; })->object;
  EXPECT_FALSE(s->active());
  EXPECT_TRUE(t->active() && d->active());
  kShow->RaiseEvent(true), kFlip->RaiseEvent(), kB->RaiseEvent(-1);
  EXPECT_TRUE(s->active());
  EXPECT_FALSE(t->active() || d->active());
  kShow->RaiseEvent(false), kFlip->RaiseEvent(), kA->RaiseEvent(2);
  EXPECT_FALSE(s->active());
  EXPECT_TRUE(t->active() && d->active());
}

TEST_F(ChannelTest, AGameEventReachesEverybodyFromTheLast) {
  std::string heard;
  std::vector<GameEventListener*> all;
  for (char name : {'a', 'b', 'c'}) {
    auto* l = made<GameEventListener>([](auto& c) { c.Event = kBell.get(); });
    l->Response.on(l, [&heard, l, name] {
      heard += name;
      if (name == 'b') l->setEnabled(false);
    });
    all.push_back(l);
  }
  kBell->Raise();
  kBell->Raise();
  EXPECT_EQ(heard, "cbaca");
}
}  // namespace
