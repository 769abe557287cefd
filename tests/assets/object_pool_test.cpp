#include "assets/object_pool.h"

#include "assets/follow.h"
#include "tests/fixture.h"

namespace {
struct Witness : Component {
  int enabled = 0;
  bool linkedFirst = false;
  void onCreate() override { linkedFirst = object->get<PoolReference>(); }
  void onEnable() override { ++enabled; }
};
COMPONENT(Witness, Component)

struct PoolTest : ClientTest {
  PoolTest() : source(object("spark")) {
    source->add<Witness>();
    source->setActive(false);
    source->setLocalScale({2, 2, 2});
  }
  SceneObject* take(sv key = "spark") { return PoolManager::Create(key, source); }
  SceneObject* source;
};

TEST_F(PoolTest, ObjectsComeBackAndStartAnew) {
  PoolManager::CreatePool("effects", "spark", source);
  PoolManager::CreatePool("other", "spark", scene(), 5);  // the key exists
  auto* o = take();
  auto* witness = o->get<Witness>();
  EXPECT_TRUE(witness->linkedFirst);
  EXPECT_EQ(PoolManager::Spawn("spark"), nullptr);
  auto* unit = object("unit");
  unit->setPosition({5, 0, 0});
  o->setParent(unit);
  o->setLocalScale({9, 9, 9});

  PoolManager::Despawn(o, 2);
  EXPECT_NE(o->parent(), unit);
  EXPECT_EQ(o->position(), (Vec3{5, 0, 0}));
  frames(1, 1.9);
  EXPECT_TRUE(o->activeInHierarchy());
  EXPECT_EQ(PoolManager::Spawn("spark"), nullptr);
  frames(1, 0.2);
  EXPECT_FALSE(o->active());

  EXPECT_EQ(take(), o);
  EXPECT_EQ(witness->enabled, 2);
  EXPECT_EQ(o->position(), Vec3());
  EXPECT_EQ(o->localScale(), (Vec3{2, 2, 2}));
}

TEST_F(PoolTest, OneTimerAnObject) {
  PoolManager::CreatePool("effects", "spark", source, 0, 1);
  auto* o = take();
  PoolManager::Despawn(o, 1);
  PoolManager::Despawn(o);
  EXPECT_FALSE(o->active());
  PoolManager::Despawn(o, 1);
  EXPECT_EQ(take(), o);  // in use again: the old timer must not end this life
  frames(3, 0.5);
  EXPECT_TRUE(o->active());
  PoolManager::Despawn(o, 1);
  PoolManager::Despawn(o, 3);
  frames(1, 2);
  EXPECT_TRUE(o->active());
  frames(1, 1.1);
  EXPECT_FALSE(o->active());
}

TEST_F(PoolTest, GuestsGoHomeBeforeTheirHostIsParked) {
  PoolManager::CreatePool("units", "unit", source);
  PoolManager::CreatePool("effects", "spark", source);
  auto *unit = take("unit"), *spark = take("spark");
  spark->setParent(unit);
  SpawnMark mark(unit->children()[0]), unitMark(unit);
  PoolManager::Despawn(unit);
  EXPECT_TRUE(unit->children().empty());
  EXPECT_FALSE(mark.holds());
  EXPECT_FALSE(unitMark.holds());
  EXPECT_EQ(take("spark"), spark);
  EXPECT_EQ(take("unit"), unit);
  EXPECT_FALSE(unitMark.holds());  // another life
}

TEST_F(PoolTest, ABoundedPoolTakesTheOldestBack) {
  PoolManager::CreatePool("effects", "spark", source, 5, 3);
  std::vector<SceneObject*> all;
  for (int i = 0; i < 3; ++i) frames(1, 1), all.push_back(take());
  EXPECT_EQ(PoolManager::Exist("spark")->Count(), 3u);
  frames(1, 1);
  EXPECT_EQ(take(), all[0]);
  PoolManager::CreatePool("marks", "mark", source);
  auto* guest = take("mark");
  guest->setParent(all[1]);
  EXPECT_EQ(take(), all[1]);  // what its last user hung on it has gone home
  EXPECT_FALSE(guest->active());
  PoolManager::Despawn(all[2]);
  PoolManager::Exist("spark")->SetMaxCount(5);
  EXPECT_EQ(PoolManager::Exist("spark")->Count(), 2u + 5u) << "the busy ones, and as many new ones as were asked for";
}

TEST_F(PoolTest, TheSweepDestroysWhatHasWaitedLong) {
  PoolManager::CreatePool("effects", "spark", source);
  Ref<SceneObject> first = take(), second = PoolManager::MakeNew("spark", source), holder = PoolManager::Exist("spark")->Parent;
  auto sweepAfter = [&](f64 seconds) { frames(1, seconds), PoolManager::CleanUnusedPool(); };
  PoolManager::Despawn(first.get());
  sweepAfter(31);
  EXPECT_TRUE(first);
  sweepAfter(28);
  sweepAfter(1.5);  // 60.5 s idle, but the last sweep is 29.5 s ago
  EXPECT_TRUE(first);
  sweepAfter(1);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
  PoolManager::ClearPool("effects");
  EXPECT_TRUE(PoolManager::Exist("spark"));  // one is busy
  PoolManager::Despawn(second.get());
  PoolManager::ClearPool("effects");
  EXPECT_FALSE(PoolManager::Exist("spark"));
  EXPECT_FALSE(holder);
}

TEST_F(PoolTest, AFixedLifeEndsAlsoBelowAnother) {
  source->add<ObjectDestroy>()->DestroyTime = 1.5f;
  PoolManager::CreatePool("effects", "spark", source);
  auto *pooled = take(), *unit = object("unit");
  Ref<SceneObject> plain = PoolManager::MakeNew("none", source);
  pooled->setParent(unit);
  frames(1, 1.4);
  EXPECT_TRUE(plain && pooled->active());
  frames(1, 0.2);
  EXPECT_FALSE(plain);
  EXPECT_EQ(take(), pooled);
}

TEST_F(PoolTest, AFollowerGoesHomeWithItsTarget) {
  PoolManager::CreatePool("effects", "spark", source);
  auto *o = take(), *unit = object("unit");
  o->add<Follow>()->SetFollowing(unit);
  unit->setPosition({1, 2, 3});
  frames(1);
  EXPECT_EQ(o->position(), (Vec3{1, 2, 3}));
  unit->setActive(false);
  frames(1);
  EXPECT_FALSE(o->active());
  EXPECT_EQ(take(), o);
  frames(2);
  EXPECT_TRUE(o->active());  // it follows nobody now
}
}  // namespace
