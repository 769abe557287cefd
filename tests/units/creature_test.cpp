#include "assets/asset_manager.h"
#include "map/map_editor.h"
#include "map/world_manager.h"
#include "tests/paths.h"
#include "tests/units/fixture.h"
#include "units/monster_manager.h"
#include "units/object_collider.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"

namespace {
struct CreatureTest : WorldTest {
  WorldCreature& creature = make<WorldCreature>("Monster");
  CreatureTest() {
    AssetManager::AddAssetBundle("world12", Bundle::open(std::filesystem::path(kBundles) / "content" / "world12"));
    auto* map = object("map");
    map->setActive(false);
    map->add<MapEditor>()->bundle = "world12";
    map->setActive(true);
    the<MonsterManager>().Init();
    creature.Create(7);
    creature.Init();
  }
  // What stands between the elite flag and the speed is always the same; behind the record stands a 77.
  void load(const std::string& head, const std::string& shape = "u8 255 f32 0 0 0") {
    OutPacket p = ParsePacket(str("VIEWPORT_CREATURE ", head, " f32 3 ", shape, " u8 4 9 77"), true);
    InPacket arrived(p.Code(), p.Payload());
    creature.Load(arrived);
    EXPECT_EQ(creature.MonsterClassType, 9) << shape;
    EXPECT_EQ(arrived.GetUInt8(), 77) << shape;
  }
  static bool free(f32 x, f32 z) { return WorldManager::IsWalkZone(x, z, 0); }
};

TEST_F(CreatureTest, ARecordIsReadToItsEndWhateverShapeItHas) {
  const std::string head = "f32 128.5 128.5 90 u8 80 i16 -3 f32 1.5 u8 0 u16 5 u8 2 0 1";
  load(head);
  EXPECT_FALSE(creature.monster_collider);
  load(head, "u8 0 f32 0 1 0 i32 2 f32 0.5 2");
  EXPECT_EQ(creature.monster_collider->Direction, 2);
  EXPECT_EQ(creature.monster_collider->Size, (Vec3{0.5f, 2, 0}));
  load(head, "u8 1 f32 0 1 0 f32 0.7");
  load(head, "u8 2 f32 0 1 0 f32 1 2 3");
  EXPECT_EQ(creature.monster_collider->Size, (Vec3{1, 2, 3}));
  load(head, "u8 7 f32 0 1 0");
  EXPECT_EQ(creature.monster_collider->Size, Vec3());
  EXPECT_EQ(creature.Level, -3);
  EXPECT_EQ(creature.Type, WorldObjectType::Creature);
}

TEST_F(CreatureTest, PeopleStandInTheWayUntilTheyLeave) {
  ASSERT_TRUE(free(128.5f, 128.5f));
  ASSERT_TRUE(free(130.5f, 128.5f));
  load("f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 229 u8 4 0 0");
  EXPECT_FALSE(free(128.5f, 128.5f));
  load("f32 130.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 229 u8 4 0 0");  // told of again, somewhere else
  EXPECT_TRUE(free(128.5f, 128.5f));
  EXPECT_FALSE(free(130.5f, 128.5f));
  EXPECT_EQ(creature.GetNameColor().first.hex(false), "FFCC1A");
  creature.OnDestroyObject();
  EXPECT_TRUE(free(130.5f, 128.5f));
}

TEST_F(CreatureTest, EveryVoiceIsThere) {
  AssetManager::AddAssetBundle("sound", Bundle::open(std::filesystem::path(kBundles) / "content" / "sound"));
  auto& all = the<MonsterManager>().m_MonsterSound;
  EXPECT_FALSE(all.empty());
  auto check = [](u16 model, const std::string& name) {
    EXPECT_TRUE(AssetManager::LoadClipFromBundle("sound", "Monster/", name)) << "model " << model << ": " << name;
  };
  for (auto& [model, s] : all) {
    for (auto* list : {&s.Idle, &s.Attack, &s.Interrupt, &s.Die, &s.Move})
      for (auto& name : *list) check(model, name);
    for (auto& [number, name] : s.SpecialAttack) check(model, name);
  }
}

TEST_F(CreatureTest, AWallStaysOneWhenWhoStoodThereLeaves) {
  WorldManager::UpdateAttribute(130.5f, 128.5f, TileType::NotWalk, true);
  load("f32 130.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 229 u8 4 0 0");
  creature.OnDestroyObject();
  EXPECT_FALSE(free(130.5f, 128.5f));
}

TEST_F(CreatureTest, ItsNameSaysWhoseItIsAndThatItIsElite) {
  load("f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 5 u8 2 1 u32 9 str Wren u8 1");
  EXPECT_EQ(creature.Name, "(Elite) Bristleback of Wren");
  creature.HandleChangeLanguage();
  EXPECT_EQ(creature.Name, "(Elite) Bristleback of Wren");
  EXPECT_EQ(creature._masterIndex, 9u);
}

TEST_F(CreatureTest, WhoeverGetsItsNumberNextHasNothingOfIt) {
  creature.IsVisible = true;
  auto isMarked = [&] { return creature.object->find("Effect/Elite") != nullptr; };
  load("f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 707 u8 2 0 1");
  frames(5);
  EXPECT_TRUE(creature.GetEquipment(EquipmentType::WINGS));
  EXPECT_TRUE(isMarked());
  load("f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 5 u8 2 0 0");
  frames(5);
  EXPECT_FALSE(creature.GetEquipment(EquipmentType::WINGS));
  EXPECT_FALSE(isMarked());

  auto come = [&]() -> WorldCreature& {
    game("VIEWPORT_CREATURE u32 50 f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 5 u8 2 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255");
    return *ViewportManager::FindCreature(50);
  };
  come().UpdateElementalAttribute(3);
  EXPECT_EQ(come().ElementalAttribute(), 3) << "the same one has only moved";
  game("DIE u32 50");
  EXPECT_EQ(come().ElementalAttribute(), 0);
}

TEST_F(CreatureTest, SomeMoveLikePeopleAndSomeAreDressedLikeThem) {
  struct Case {
    u16 id;
    bool people, dressed, flies;
  };
  for (auto& c :
       {Case{5, false, false, false}, Case{16, true, false, false}, Case{257, true, true, true}, Case{10, true, false, false}}) {
    load(str("f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 ", c.id, " u8 2 0 0"));
    EXPECT_EQ(creature._usingPlayerSkeleton, c.people) << c.id;
    EXPECT_EQ(creature._bodyModelId == WorldUnit::kNone, c.dressed) << c.id;
    EXPECT_EQ(creature.IsAlwaysFlying(), c.flies) << c.id;
  }
}
TEST_F(CreatureTest, AClickMakesItTheTargetWhileItLives) {
  auto come = [&](u32 index, i32 kind) {
    game(str("VIEWPORT_CREATURE u32 ", index, " f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 5 u8 ", kind,
             " 0 0 f32 3 u8 1 f32 0 0.5 0 0.6 u8 255 255"));
    frames(3);
    return ViewportManager::FindCreature(index);
  };
  auto click = [](WorldCreature* c) { c->object->inside<WorldObjectCollider>(true)->Collider->onClick.raise(); };
  WorldCreature *boar = come(50, 2), *thing = come(51, 8);
  ASSERT_TRUE(boar && thing);
  EXPECT_TRUE(boar->Collider->Collider->isRunning());
  click(thing);
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone);
  click(boar);
  EXPECT_EQ(ViewportManager::Target(), 50u);
  EXPECT_TRUE(ViewportManager::IsManualTarget());

  game("DIE u32 50");
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone);
  click(boar);
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone);
  frames(400, 0.02);
  EXPECT_FALSE(ViewportManager::FindCreature(50)) << "it lies there for a second, then it is gone";
  EXPECT_TRUE(ViewportManager::FindCreature(51));

  boar = come(50, 2);
  game("DIE u32 50");
  frames(10);
  boar = come(50, 2);  // the server has brought it back before it was gone
  frames(400, 0.02);
  EXPECT_EQ(ViewportManager::FindCreature(50), boar);
  EXPECT_TRUE(boar->IsLive);
}

TEST_F(CreatureTest, SomeFloatAndWhoCastsOnItselfLooksAhead) {
  game("VIEWPORT_CREATURE u32 50 f32 128.5 128.5 90 u8 80 i16 3 f32 1 u8 0 u16 216 u8 2 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255");
  frames(5);
  auto* crown = ViewportManager::FindCreature(50);
  ASSERT_TRUE(crown);
  EXPECT_EQ(crown->BodyContainer->localPosition(), (Vec3{0, 1.5f, 0}));
  crown->Attack(50, 0, 0, 0, 0, 135, 0);
  EXPECT_EQ(crown->LootAtDirection, 135);
  game("WALK u32 50 u8 1 f32 128.5 128.5");
  EXPECT_EQ(crown->LootAtDirection, 135);
}
}  // namespace
