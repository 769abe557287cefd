#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "engine/render/renderer.h"
#include "map/gate_manager.h"
#include "map/rest_spot.h"
#include "tests/units/in_world.h"
#include "units/name_plate.h"
#include "units/object_collider.h"

namespace {
struct ViewportTest : InWorldTest {
  ViewportTest() { enter(0, 50.5f, 50.5f); }
};
using VM = ViewportManager;

TEST_F(ViewportTest, ARecordMakesAPlayerOrChangesTheOne) {
  WorldPlayer& tam = player(500, 30.5f, 31.5f, "u8 1 str \"#FF0000\" \"\"");
  EXPECT_EQ(tam.Position(), (Vec3{30.5f, 0, 31.5f}));
  EXPECT_EQ(tam.Name, "Tam");
  EXPECT_EQ(tam.HP, 80);
  EXPECT_EQ(tam.Level, 42);
  EXPECT_EQ(tam.BaseClass(), 2);
  EXPECT_EQ(tam.ChangeUp(), 2);
  EXPECT_TRUE(tam.IsVisible && tam.IsLive);
  ASSERT_TRUE(tam._name3D);
  EXPECT_EQ(tam._name3D->NameText->text, "Tam");
  EXPECT_EQ(&player(500, 60, 60), &tam);
  EXPECT_EQ(tam.Position(), (Vec3{60, 0, 60}));

  game("VIEWPORT_REMOVE u8 1 u32 500");  // something on the ground with the same number
  EXPECT_TRUE(VM::FindUnit(500));
  game("VIEWPORT_REMOVE u8 0 u32 500");
  EXPECT_FALSE(VM::FindUnit(500));
  game("VIEWPORT_PLAYER u32 501");  // cut short
  frames(2);
}

TEST_F(ViewportTest, AnyNumberMayBeThePlayers) {
  auto* figure = WorldPlayer::CreatePreview(1 << 4, {});
  VM::RemoveAllUnits(true);
  the<UserManager>().Index = 0;
  VM::CreateMe();
  EXPECT_TRUE(me().IsMe());
  EXPECT_FALSE(figure->IsMe());
}

TEST_F(ViewportTest, ATileIsFreeOnceNobodyStandsThere) {
  auto isFree = [] { return WorldManager::IsWalkZone(60.5f, 50.5f, 0); };
  constexpr i32 kPerson = 4;
  for (u32 index : {300u, 301u}) monster(index, 60.5f, 50.5f, kPerson);
  game("VIEWPORT_REMOVE u8 0 u32 300");
  frames(1);
  EXPECT_FALSE(isFree());
  game("VIEWPORT_REMOVE u8 0 u32 301");
  frames(1);
  EXPECT_TRUE(isFree());
}

TEST_F(ViewportTest, WhoIsMovedOntoAnotherLeavesNoWall) {
  constexpr i32 kPerson = 4;
  monster(300, 60.5f, 50.5f, kPerson), monster(301, 62.5f, 50.5f, kPerson);
  game("POSITION u32 301 f32 60.5 50.5 0");
  frames(60);
  for (u32 index : {300u, 301u}) game(str("VIEWPORT_REMOVE u8 0 u32 ", index));
  EXPECT_TRUE(WorldManager::IsWalkZone(60.5f, 50.5f, 0));
  EXPECT_TRUE(WorldManager::IsWalkZone(62.5f, 50.5f, 0));
}

TEST_F(ViewportTest, AThingLetsClicksThroughWheneverItComes) {
  constexpr i32 kThing = 8;
  for (u32 index : {300u, 301u}) {  // the second one's model is there at once
    auto& thing = monster(index, 60.5f, 50.5f, kThing);
    frames(20);
    ASSERT_TRUE(thing._animator);
    EXPECT_FALSE(thing.Collider->Collider->isRunning()) << index;
    game(str("VIEWPORT_REMOVE u8 0 u32 ", index));
    frames(2);
  }
  auto& fallen = player(500, 30, 30);
  game("DIE u32 500 u32 0");  // in the frame in which he comes into view
  frames(2);
  EXPECT_FALSE(fallen.Collider->Collider->isRunning()) << "what lies there could not be touched";
}

TEST_F(ViewportTest, ANamesColorTellsWhatSomebodyHasDone) {
  struct Case {
    sv colors;
    i32 pkLevel;
    u32 top, bottom;
  };
  for (auto& c :
       {Case{"u8 0 str \"\" \"\"", 1, 0x99DDFFFF, 0x99DDFFFF}, Case{"u8 0 str \"\" \"\"", 6, 0x990000FF, 0x990000FF},
        Case{"u8 0 str \"\" \"\"", 255, 0xFFFFFFFF, 0xFFFFFFFF}, Case{"u8 1 str \"#FF0000\" \"\"", 4, 0xFF0000FF, 0xFF0000FF},
        Case{"u8 2 str \"#FF0000\" \"#00FF00\"", 4, 0xFF0000FF, 0x00FF00FF},
        Case{"u8 2 str \"#FF0000\" \"\"", 4, 0xFF9933FF, 0xFF9933FF}, Case{"u8 1 str reddish \"\"", 0, 0x66CCFFFF, 0x66CCFFFF}}) {
    auto [top, bottom] = player(500, 30, 30, c.colors, c.pkLevel).GetNameColor();
    EXPECT_EQ(top.rgba(), colorOf(c.top).rgba()) << c.colors << " " << c.pkLevel;
    EXPECT_EQ(bottom.rgba(), colorOf(c.bottom).rgba()) << c.colors << " " << c.pkLevel;
  }
}

TEST_F(ViewportTest, TheOwnUnitTakesTheNumberTheServerGives) {
  u32 before = myIndex();
  WorldPlayer* mine = &me();
  mine->m_Buff[5];
  monster(77, 10, 10);
  VM::UpdateIndex(77);
  frames(1);
  EXPECT_EQ(VM::FindUnit(77), mine);
  EXPECT_FALSE(VM::FindUnit(before));
  the<SceneState>().CurrentScene = SceneLoader::kCharacterSelect;
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  frames(1);
  EXPECT_TRUE(VM::Units().empty());
  EXPECT_FALSE(VM::GetPlayerMine());
}

TEST_F(ViewportTest, WhoTurnsDoesSoOnTheShorterWayAndOnce) {
  WorldPlayer& tam = player(500, 30, 30);
  tam.SetDirection(-90, false);
  EXPECT_EQ(tam.LootAtDirection, -90);
  EXPECT_NEAR(tam.Direction(), 270, 0.01f);
  tam.SetDirection(450, false);
  EXPECT_EQ(tam.LootAtDirection, 90);
  tam.LookAt(20, 30, false);
  EXPECT_NEAR(tam.Direction(), 270, 0.01f);
  std::vector<bool> safe;
  tam.OnUpdateSafeZone.on(&owner, [&](bool on) { safe.push_back(on); });
  WorldManager::UpdateAttribute(31, 30, TileType::Safe, true);
  for (f32 x : {30.2f, 31.2f, 31.7f, 32.2f}) tam.UpdatePosition(x, 30, 0, ObjectBase::kPlace);
  EXPECT_EQ(safe, (std::vector{true, false}));
  tam.UpdatePosition(5, 5, 0, 5);  // no such way to move
  EXPECT_EQ(tam.Position().x, 32.2f);
}

TEST_F(ViewportTest, DeathEndsATargetAndANamePlate) {
  WorldCreature& hare = monster(7, 52, 50);
  VM::SetTarget(7);
  VM::IsManualTarget() = true;
  EXPECT_TRUE(hare.HasProjector(EntityProjectorId::Target));
  game("DIE u32 7 0");
  EXPECT_EQ(VM::Target(), VM::kNone);
  EXPECT_FALSE(VM::IsManualTarget());
  EXPECT_FALSE(hare.HasProjector(EntityProjectorId::Target) || hare.IsLive || hare._name3D);
  VM::SetTarget(999);
  game("DIE u32 999 0");  // nobody knows it
  EXPECT_EQ(VM::Target(), VM::kNone);
  frames(30);
}

TEST_F(ViewportTest, ActionsShowPosesAndTurn) {
  WorldPlayer& tam = player(500, 30, 30);
  WorldCreature& hare = monster(7, 52, 50);
  game("ACTION u32 500 u16 3 f32 45 u32 0");
  EXPECT_EQ(tam.State, 3);
  EXPECT_EQ(tam.CurrentAction, 328);  // as women do
  EXPECT_NEAR(tam.Direction(), 45, 0.01f);
  game("ACTION u32 7 u16 3 f32 45 u32 0");
  EXPECT_NEAR(hare.Direction(), 45, 0.01f);
}

TEST_F(ViewportTest, WhoSitsDownTellsTheOthers) {
  auto* place = object("bench");
  place->setActive(false);
  auto* bench = place->add<AI_Rest>();
  bench->Type = RestType::SitChair;
  bench->object->setLocalRotation(euler(120, 0, 0));
  VM::OnClickRest(bench);
  EXPECT_EQ(me().State, 3);
  EXPECT_NEAR(me().Direction(), 120, 0.01f);
  settle();
  ASSERT_EQ(received(PacketCode::ACTION).size(), 1u);
  InPacket told(31, received(PacketCode::ACTION)[0]);
  EXPECT_EQ(told.GetUInt32(), myIndex());
  EXPECT_EQ(told.GetUInt16(), 3);
  EXPECT_EQ(told.GetFloat(), me().LootAtDirection);
  EXPECT_EQ(told.GetUInt32(), VM::kNone);
}

TEST_F(ViewportTest, TheNearestAndTheWeakestAreFound) {
  auto& hunt = the<AutoAttack>();
  bool& attackable = the<AttackManager>().IsPVP;
  attackable = true;
  hunt.AttackRange = 2;      // the third row: three tiles
  player(20, 51.9f, 50.5f);  // a tile away
  monster(31, 52.1f, 50.5f);
  monster(30, 52.9f, 50.5f);
  monster(32, 53.5f, 50.5f, 2, 30).LastTarget = myIndex();
  monster(33, 51.5f, 51.5f, 4, 1);  // one who talks
  auto nearest = [](u16 skill = 0) {
    auto* u = VM::GetNearestTarget(skill);
    return u ? u->ID : 0;
  };
  EXPECT_EQ(nearest(), 20u);
  attackable = false;
  EXPECT_EQ(nearest(), 30u) << "of two in the same tile the one with the lower number";
  hunt.IsAutoAttack = attackable = true;
  EXPECT_EQ(nearest(), 30u);
  EXPECT_EQ(VM::GetLowestHPTarget(0)->ID, 32u);
  VM::FindUnit(32)->m_Buff[278];
  EXPECT_EQ(nearest(1126), 32u);
  EXPECT_EQ(nearest(1127), 0u);
  i32 around = 1, attacking = 1;
  VM::GetMonstersNearMe(around, attacking);
  EXPECT_EQ(around, 3) << "three tiles are not near any more";
  EXPECT_EQ(attacking, 1);
  WorldManager::UpdateAttribute(51.5f, 50.5f, TileType::NotWalk, true);
  EXPECT_EQ(nearest(), 0u) << "behind a wall";
}

TEST_F(ViewportTest, PeopleAreTalkedToFromNearby) {
  auto& way = AutoAttackProc::Instance()->FollowingTarget;
  struct Case {
    f32 x;
    bool wall, follows, talks;
  };
  size_t talks = 0;
  for (auto& c : {Case{51.4f, false, false, true}, Case{53.6f, false, true, false}, Case{52.6f, true, false, true},
                  Case{53.6f, true, false, false}}) {
    WorldManager::UpdateAttribute(51.5f, 50.5f, TileType::NotWalk, c.wall);
    WorldCreature& oda = monster(7, c.x, 50.5f, 4);
    VM::ClickOnTarget(&oda);
    EXPECT_EQ(way.get(), c.follows ? oda.object : nullptr) << c.x << c.wall;
    AutoAttackProc::StopFollowing();
    EXPECT_EQ(sent(PacketCode::NPC_TALK), talks += c.talks) << c.x << c.wall;
  }
}

TEST_F(ViewportTest, SwitchesSayWhatIsShownOfWhom) {
  WorldPlayer& tam = player(500, 52, 50);
  WorldCreature& hare = monster(7, 52, 52);
  auto& v = the<VM>();
  auto named = [](ObjectBase& o) { return o._name3D->NameText->object->activeInHierarchy(); };
  struct Case {
    i32 status;
    bool players, creatures;
  };
  for (auto& c : {Case{1, true, false}, Case{2, false, true}, Case{3, false, false}, Case{0, true, true}}) {
    v.UpdateNameDisplayStatus(c.status);
    v.UpdateShadowStatus(c.status);
    EXPECT_EQ(named(tam), c.players) << c.status;
    EXPECT_EQ(named(hare), c.creatures) << c.status;
    EXPECT_EQ(tam.HasProjector(EntityProjectorId::Shadow), c.players) << c.status;
    EXPECT_EQ(hare.HasProjector(EntityProjectorId::Shadow), c.creatures) << c.status;
  }
}

TEST_F(ViewportTest, OnlySoManyModelsAreThere) {
  for (u32 i = 0; i < 4; ++i) player(500 + i, f32(40 + i), 50);
  auto& v = the<VM>();
  auto seen = [] {
    std::vector<u32> all;
    for (auto& [index, unit] : VM::Units())
      if (unit->IsVisible && !unit->IsMe()) all.push_back(index);
    return all;
  };
  using All = std::vector<u32>;
  EXPECT_EQ(seen().size(), 4u);
  v.UpdatePlayerSoulDisplay(50);
  EXPECT_EQ(seen().size(), 2u);
  VM::RemoveUnit(seen()[0]);
  EXPECT_EQ(seen().size(), 2u) << "another one takes the place";
  v.UpdatePlayerSoulDisplay(0);
  EXPECT_EQ(seen(), All{});
  EXPECT_TRUE(me().IsVisible);
  v.UpdatePlayerSoulDisplay(100);
  EXPECT_EQ(seen().size(), 3u);
  VM::FindUnit(seen()[0])->SetVisibleStatus(false);
  VM::UpdateVisiblePlayers();
  EXPECT_EQ(seen().size(), 3u) << "nobody goes because somebody comes";

  WorldUnit& rider = *VM::FindUnit(seen()[0]);
  rider.SetVisibleStatus(false);
  game(str("MOUNT_VIEWPORT u32 ", rider.ID, " u16 ", 13 * 512 + 2));
  frames(5);
  player(rider.ID, 40, 50);  // told of again, and now there is room for his model
  frames(5);
  EXPECT_TRUE(rider.IsMount());
}

TEST_F(ViewportTest, GatesStandWhereTheServerSays) {
  game("GATE_LIST u16 1 2 u8 255 1 0 f32 60 60 90 u8 4 u16 2 0 u8 255 1 1 f32 51 50 0 u8 2");
  game("GATE_LIST u16 1 2 u8 255 1 0 f32 60 60 90 u8 4 u16 2 0 u8 255 1 1 f32 51 50 0 u8 2");  // before the first came
  frames(5);
  EXPECT_EQ(the<Scenes>().all<GateObject>().size(), 2u);
  EXPECT_EQ(sent(PacketCode::GATE_USE), 1u) << "the one beside the player is used by itself";
  pass(1);
  EXPECT_EQ(sent(PacketCode::GATE_USE), 1u) << "one at a time";
}
}  // namespace
