#include "engine/core/object.h"

#include "engine/core/log.h"
#include "tests/fixture.h"

namespace {
std::string said;  // what the hooks did, in order

struct Speaker : Component {
  std::string word = "a";
  void say(const char* what) { said += str(word, ".", what, " "); }
  void onCreate() override { say("create"); }
  void onEnable() override { say("enable"); }
  void onFirstFrame() override { say("first"); }
  void onFrame() override { say("frame"); }
  void onDisable() override { say("disable"); }
  void onDestroy() override { say("destroy"); }
};
COMPONENT(Speaker, Component, word)

struct Stepper : Speaker {
  void onFixedStep() override { say("step"); }
};
COMPONENT(Stepper, Speaker)

struct HidesItself : Component {
  void onCreate() override { object->setActive(false); }
};
COMPONENT(HidesItself, Component)

struct LetsGo : Component {
  Ref<SceneObject> guest, home;
  void onDisable() override {
    guest->setActive(false);
    guest->setParent(home.get());
  }
};
COMPONENT(LetsGo, Component, guest, home)

struct Thrower : Component {
  int frames = 0;
  void onFrame() override {
    ++frames;
    throw std::runtime_error("broken");
  }
};
COMPONENT(Thrower, Component, frames)

struct Linked : Component {
  Ref<SceneObject> child;
  Ref<Linked> partner;
  Event<> onClick;
  int clicks = 0;
  void Click() { ++clicks; }
};
COMPONENT(Linked, Component, child, partner, onClick, Click)

struct ObjectTest : ClientTest {
  ObjectTest() { said.clear(); }
  Speaker* speaker(SceneObject* o, std::string word) {
    bool was = o->active();
    o->setActive(false);
    auto* s = o->add<Speaker>();
    s->word = std::move(word);
    o->setActive(was);
    return s;
  }
  std::string take() { return std::exchange(said, {}); }
};

TEST_F(ObjectTest, HooksFollowActivityInCreateOrder) {
  auto* top = object("top");
  top->setActive(false);
  auto* child = object("child", top);
  speaker(top, "a");
  auto* b = speaker(child, "b");
  EXPECT_EQ(take(), "");
  top->setActive(true);
  EXPECT_EQ(take(), "a.create b.create a.enable b.enable ");
  frames(2);
  EXPECT_EQ(take(), "a.first b.first a.frame b.frame a.frame b.frame ");
  b->setEnabled(false);
  frames(1);
  EXPECT_EQ(take(), "b.disable a.frame ");
  top->setActive(false);
  b->setEnabled(true);
  top->setActive(true);
  EXPECT_EQ(take(), "a.disable a.enable b.enable ");
  frames(1);
  EXPECT_EQ(take(), "a.frame b.frame ");  // once, though off and on again within a frame
  destroy(top);
  EXPECT_EQ(take(), "a.disable a.destroy b.disable b.destroy ");
  frames(1);
  EXPECT_EQ(take(), "");
}

TEST_F(ObjectTest, TheFirstFixedStepFindsWhatTheFirstFramePrepared) {
  object()->add<Stepper>();
  take();
  frames(1, 0.04);
  EXPECT_EQ(take(), "a.first a.step a.step a.frame ");
}

TEST_F(ObjectTest, AnObjectMayHideItselfWhileItIsCreated) {
  auto* o = object();
  o->setActive(false);
  o->add<HidesItself>();
  speaker(o, "a");
  o->setActive(true);
  EXPECT_FALSE(o->active());
  EXPECT_EQ(take(), "");
  o->setActive(true);
  EXPECT_EQ(take(), "a.create a.enable ");
}

struct Leaves : Component {
  void onCreate() override { the<Scenes>().keep(object); }
};
COMPONENT(Leaves, Component)

TEST_F(ObjectTest, AChildThatLeavesInItsCreateHookHidesNoSibling) {
  auto* top = object("top");
  top->setActive(false);
  object("first", top)->add<Leaves>();
  speaker(object("second", top), "b");
  top->setActive(true);
  EXPECT_EQ(take(), "b.create b.enable ");
}

TEST_F(ObjectTest, WhoeverLeavesATreeThatIsBeingHiddenIsOffToo) {
  auto *host = object("host"), *guest = object("guest", host);
  speaker(guest, "a"), speaker(object("below", guest), "b");
  auto* lets = host->add<LetsGo>();
  lets->guest = guest, lets->home = object("home");
  take();
  host->setActive(false);
  EXPECT_EQ(take(), "a.disable b.disable ");
  frames(1);
  EXPECT_EQ(take(), "");
  guest->setActive(true);
  EXPECT_EQ(take(), "a.enable b.enable ");
}

TEST_F(ObjectTest, ReferencesReadNoneOnceTheTargetIsDestroyed) {
  auto* o = object();
  Ref<SceneObject> r = o;
  Ref<Speaker> s = o->add<Speaker>();
  destroy(o);
  EXPECT_FALSE(r);
  EXPECT_FALSE(s);
  EXPECT_THROW(s->say("x"), std::runtime_error);
}

TEST_F(ObjectTest, ChildrenCanLeaveWhileTheParentEnds) {
  auto *top = object("top"), *child = object("child", top);
  Ref<SceneObject> saved = child;
  child->setParent(nullptr);
  destroy(top);
  frames(1);
  EXPECT_TRUE(saved);
  EXPECT_EQ(child->path(), "child");
}

TEST_F(ObjectTest, AnExceptionEndsOnlyItsOwnCall) {
  auto* t = object("bad")->add<Thrower>();
  speaker(object(), "a");
  take();
  frames(2);
  EXPECT_EQ(t->frames, 2);
  EXPECT_EQ(take(), "a.first a.frame a.frame ");
  auto faults = takeFaults();
  ASSERT_EQ(faults.size(), 2u);
  EXPECT_EQ(faults[0], "bad (Thrower.onFrame): broken");
}

TEST_F(ObjectTest, CopiesPointInsideThemselves) {
  auto *top = object("top"), *inner = object("inner", top), *outside = object("outside");
  auto* a = top->add<Linked>();
  auto* b = inner->add<Linked>();
  a->child = inner;
  a->partner = b;
  b->child = outside;
  a->onClick.body().bound.push_back({RawRef(b), classOf(typeid(Linked))->op("Click"), {}});
  auto* copy = copyTree(top, scene())->get<Linked>();
  EXPECT_EQ(copy->child.get(), copy->object->children()[0]);
  EXPECT_EQ(copy->partner->child.get(), outside);
  copy->onClick.raise();
  EXPECT_EQ(copy->partner->clicks, 1);
  EXPECT_EQ(b->clicks, 0);
}

TEST_F(ObjectTest, PlacesFollowTheirParents) {
  auto *top = object("top"), *child = object("child", top);
  top->setLocalPosition({1, 0, 0});
  top->setLocalRotation(euler(90, 0, 0));  // looks to +x
  child->setLocalPosition({0, 0, 2});
  EXPECT_NEAR(child->position().x, 3, 1e-5);
  EXPECT_NEAR(child->position().z, 0, 1e-5);
  child->setParent(nullptr, true);
  EXPECT_NEAR(child->localPosition().x, 3, 1e-5);
  Quat before = child->rotation();
  child->lookAt(child->position());
  EXPECT_EQ(child->rotation(), before);
  Vec3 turned = eulerOf(euler(70, 20, 10));
  EXPECT_NEAR(turned.x, 20, 1e-3);
  EXPECT_NEAR(turned.y, 70, 1e-3);
  EXPECT_NEAR(turned.z, 10, 1e-3);
  EXPECT_EQ(tileAt({NAN, 0, 1e30f}), (Tile{0, 255}));
}

TEST_F(ObjectTest, DelayedCallsKeepOnePerOperation) {
  auto* s = speaker(object(), "a");
  frames(1);
  take();
  s->later(&Speaker::onCreate, 0.5);
  s->later(&Speaker::onCreate, 1);
  s->object->setActive(false);
  take();
  frames(1, 0.6);
  EXPECT_EQ(take(), "");
  frames(1, 0.6);
  EXPECT_EQ(take(), "a.create ");
  s->later(&Speaker::onCreate, 0);
  s->cancel(&Speaker::onCreate);
  frames(1);
  EXPECT_EQ(take(), "");
}
}  // namespace
