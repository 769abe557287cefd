// What goes with a player: mounts, companions, guardians, and the cosmetic effects on all of it.
#include "units/companions.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "character/character_manager.h"
#include "tests/units/extras.h"
#include "units/animation_tables.h"
#include "units/equipment.h"
#include "units/mount_item.h"

namespace {
using enum EquipmentType::Slot;
constexpr u16 id(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u16 kRam = id(13, 2), kStag = id(13, 3), kHorse = id(13, 4), kRaven = id(13, 5), kWolf = id(13, 37), kMoth = id(13, 0),
              kBlade = id(0, 3);
constexpr u16 kFox = id(16, 0), kHeron = id(16, 2);

struct MountTest : ExtrasTest {
  void ride(WorldUnit& u, u16 mount) {
    u.SetMountId(mount);
    u.LoadMount();
  }
};
struct CompanionTest : ExtrasTest {};
struct CosmeticsTest : ExtrasTest {};
}  // namespace

TEST_F(MountTest, TheRiderSitsOnIt) {
  auto& p = somebody();
  ride(p, kHorse);
  EXPECT_FALSE(p.IsMount());
  frames(3);
  ASSERT_TRUE(p.IsMount());
  EXPECT_EQ(p.GetMountId(), kHorse);
  EXPECT_EQ(p.GetMountType(), i32(MountType::Horse));
  p.UpdatePositionByMount();
  f32 seat = p.BodyContainer->localPosition().y;
  EXPECT_GT(seat, 0.3f);
  EXPECT_LT(seat, 1);
  p._bodyPosition = {0, 2, 0};  // an animation that lifts the body
  p.UpdatePositionByMount();
  EXPECT_EQ(p.BodyContainer->localPosition(), (Vec3{0, 2, 0}));
  p._bodyPosition = {};
  ride(p, WorldUnit::kNone);
  p.UpdatePositionByMount();
  EXPECT_EQ(p.BodyContainer->localPosition(), Vec3());
  EXPECT_EQ(p.GetMountType(), -1);
}

TEST_F(MountTest, OnlyTheLastOneComes) {
  auto& p = somebody();
  constexpr i32 kAll = 0, kNobodys = 2;
  ride(p, kHorse);
  the<ViewportManager>().HandleMountDisplay(kNobodys);
  frames(3);
  EXPECT_EQ(p.GetMountType(), -1) << "hidden while it was on its way";
  the<ViewportManager>().HandleMountDisplay(kAll);
  ride(p, kRam);
  ride(p, kWolf);
  ride(p, kRam);
  frames(3);
  EXPECT_EQ(shown("Mounts/ThistleRam").size(), 1u);
  EXPECT_EQ(shown("Mounts/FerryHorse").size() + shown("Mounts/HearthWolf").size(), 0u);
  ride(p, kStag);
  p.IsVisible = false;
  frames(3);
  EXPECT_EQ(p.GetMountType(), -1);
  ride(p, kBlade);  // nothing to ride
  p.IsVisible = true;
  frames(3);
  EXPECT_FALSE(p.IsMount());
}

TEST_F(MountTest, ItMovesWithTheRider) {
  struct Case {
    u16 mount;
    i32 state, animation;
  };
  auto& p = somebody();
  using A = MountAnimation;
  for (auto& c : std::vector<Case>{{kHorse, 1, A::Move},
                                   {kHorse, 3, A::Attack},
                                   {kHorse, 4, A::AttackEarth},
                                   {kHorse, 5, A::AttackSummon},
                                   {kHorse, 6, A::Idle},
                                   {kWolf, 6, A::AttackPlasma},
                                   {kWolf, 5, A::Idle},
                                   {kWolf, 99, A::Idle}}) {
    ride(p, c.mount);
    frames(3);
    p.PlayMount(0);
    p.PlayMount(c.state);
    EXPECT_EQ(p._mount->_animator->current(), c.animation) << c.mount << " " << c.state;
  }
}

TEST_F(MountTest, ItsLegsMoveWhileItsRiderRides) {
  auto& p = somebody();
  auto legs = [&] { return p._mount->_animator->current(); };
  p.SetMovementSpeed(1);
  p.SetMoving(true);
  p.MovementTarget = {100, 0, 0};
  ride(p, kHorse);
  frames(3);
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(legs(), MountAnimation::Move) << i;
    p.PlayInterrupt();
    EXPECT_EQ(legs(), MountAnimation::Interrupt);
    frames(2);
  }
  p.SetMoving(false);
  EXPECT_EQ(legs(), MountAnimation::Idle);
}

TEST_F(MountTest, SettingsAndTeleportsHideIt) {
  auto &other = somebody(), &me = somebody(true);
  auto& setting = the<ViewportManager>().MountDisplay;
  setting = 1;
  for (auto* p : {&other, &me}) ride(*p, kRam);
  frames(3);
  EXPECT_FALSE(other.IsMount());
  EXPECT_TRUE(me.IsMount());
  the<ViewportManager>().HandleMountDisplay(0);
  frames(3);
  EXPECT_TRUE(other.IsMount());

  the<CharacterManager>().IsTeleporting = true;
  me.DisplayMount(true);
  EXPECT_FALSE(me.IsMount());
  the<CharacterManager>().IsTeleporting = false;
  me.DisplayMount(true);
  EXPECT_TRUE(me.IsMount());
  other.IsPreview = true;
  other.DisplayMount(false);
  EXPECT_TRUE(other.IsMount());
  the<ViewportManager>().HandleMountDisplay(2);
  EXPECT_FALSE(other.IsMount());
}

TEST_F(CompanionTest, ItFollowsAndStaysWithItsPlayer) {
  auto& p = somebody();
  p.SetFyrl(kFox, 3);
  p.SetFyrl(kFox, 4);
  frames(3);
  ASSERT_TRUE(p.Fyrl);
  EXPECT_EQ(shown("Pet/MarshFox").size(), 1u);
  p.SetFyrl(id(16, 499), 1);  // no such item
  ASSERT_TRUE(p.Fyrl);
  EXPECT_EQ(p.FyrlSlot, 4);
  auto& fox = *p.Fyrl;
  auto far = [&] { return distance(fox.object->position(), p.Position()); };
  auto state = [&] { return fox._animator->current(); };
  p.object->setPosition({1.99f, 0, 0});
  frames(2);
  EXPECT_NEAR(far(), 1.99f, 1e-4f);
  EXPECT_EQ(state(), FyrlAnimation::Idle01);
  p.object->setPosition({2, 0, 0});
  frames(1, 0.1);
  EXPECT_NEAR(far(), 1.8f, 1e-4f);  // a tenth of the way in a tenth of a second
  EXPECT_EQ(state(), FyrlAnimation::Move);

  auto& target = somebody();
  target.object->setPosition({-5, 0, 0});
  fox.Attack(&target);
  p.object->setPosition({9, 0, 0});
  frames(2, 0.01);
  EXPECT_EQ(state(), FyrlAnimation::Attack);
  EXPECT_GT(far(), 8);
  frames(3, 2);
  EXPECT_LT(far(), 2);

  p.SetFyrl(kHeron, 1);
  frames(3);
  EXPECT_EQ(shown("Pet/MarshFox").size(), 0u);
  EXPECT_EQ(shown("Pet/NightHeron").size(), 1u);
  destroy(p.object);
  frames(2);
  EXPECT_EQ(shown("Pet/NightHeron").size(), 0u);
}

TEST_F(CompanionTest, WithoutAPlayerItStaysInItsWindow) {
  Ref<SceneObject> fox;
  RCManagerAsync::LoadObjectAsset(AssetBundleID::PET, "Pet/", "MarshFox",
                                  AssetCallback([&](SceneObject* o, AsyncData*) { fox = o; }));
  frames(5);
  EXPECT_TRUE(fox && fox->active());
}

TEST_F(CompanionTest, TheSettingHidesThoseOfOthers) {
  auto& p = somebody();
  auto& setting = the<ViewportManager>().FyrlDisplay;
  setting = 1;
  p.SetFyrl(kFox, 3);
  frames(3);
  EXPECT_FALSE(p.Fyrl);
  the<ViewportManager>().HandleFyrlDisplay(0);
  frames(3);
  ASSERT_TRUE(p.Fyrl);
  EXPECT_EQ(p.FyrlSlot, 3);
  p.SetFyrl(kHeron, 3);
  setting = 2;  // while it is on its way
  frames(3);
  EXPECT_EQ(shown("Pet/MarshFox").size() + shown("Pet/NightHeron").size(), 0u);
  the<ViewportManager>().HandleFyrlDisplay(0);
  frames(3);
  EXPECT_EQ(shown("Pet/NightHeron").size(), 1u);
}

TEST_F(CompanionTest, AGuardianFliesAboveItsWearer) {
  auto& p = somebody();
  p.object->setPosition({10, 1, 10});
  p.CreateEquipment({PET, kMoth});
  frames(3);
  ASSERT_EQ(shown("Items/LampMoth").size(), 1u);
  SceneObject* moth = shown("Items/LampMoth")[0];
  EXPECT_NEAR(moth->position().y, 3, 1e-4f);
  frames(5, 1);
  EXPECT_LT(distance(moth->position(), p.Position() + Vec3{0, 2, 0}), 1);
  p.object->setPosition({10, 1.5f, 10});  // the ground rises: it does not look up
  frames(1);
  EXPECT_NEAR(moth->position().y, 3.5f, 1e-4f);
  EXPECT_NEAR((moth->rotation() * Vec3{0, 0, 1}).y, 0, 1e-4f);
  p.RemoveEquipment(PET);
  EXPECT_EQ(shown("Items/LampMoth").size(), 0u);
}

TEST_F(CosmeticsTest, EffectsStayWithWhatTheyAreFor) {
  auto& p = somebody();
  p.CreateEquipment({WEAPON_01, kBlade});
  p.CreateEquipment({WEAPON_02, kRaven});
  frames(3);
  p.VisualEffectList = {{0, 1}, {2, 1}, {3, 1}, {5, 1}};
  p.UpdateVisualEffect();
  p.UpdateVisualEffect();
  frames(3);
  auto count = [&](const char* effect) { return shown(str("EffectVisual/Effect_", effect)).size(); };
  EXPECT_EQ(count("0_1"), 1u);
  EXPECT_EQ(count("2_1"), 1u);  // the raven is no weapon
  EXPECT_EQ(count("3_1"), 0u);
  p.SetMountId(kRam);
  p.LoadMount();
  frames(4);
  EXPECT_EQ(count("3_1"), 1u);  // comes with the mount
  p.StartAttack(41);            // the weapon is thrown, and comes back
  frames(1);
  EXPECT_EQ(count("2_1"), 0u);
  p.CurrentAttackAction = 1000;
  p.EndAttack();
  p.BeginTeleport();
  p.EndTeleport();
  frames(3);
  EXPECT_EQ(count("2_1"), 1u);

  auto& status = the<VisualEffectManager>();
  status.Status = 1;
  p.UpdateVisualEffect();
  EXPECT_EQ(count("0_1") + count("2_1") + count("3_1"), 0u);
  p.IsPreview = true;  // in the window where one chooses them
  p.UpdateVisualEffect();
  frames(3);
  EXPECT_EQ(count("0_1"), 1u);
  p.IsPreview = false;
  status.Status = 0;
  p.UpdateVisualEffect();
  p.VisualEffectList = {{2, 2}};  // while the others come
  p.UpdateVisualEffect();
  frames(3);
  EXPECT_EQ(count("0_1") + count("2_1") + count("3_1"), 0u);
  EXPECT_EQ(count("2_2"), 1u);
  for (auto& list : {std::vector<PlayerVisualEffect>{{0, 2}}, {{0, 2}, {0, 1}}}) {  // the second one's is there at once
    p.VisualEffectList = list;
    p.UpdateVisualEffect();
  }
  frames(3);
  EXPECT_EQ(count("0_1"), 1u);
  EXPECT_EQ(count("0_2"), 0u) << "the last one, whatever comes last";
  p.VisualEffectList = {{2, 2}};
  p.UpdateVisualEffect();
  p.RemoveEquipment(WEAPON_01);
  frames(2);
  EXPECT_EQ(count("2_2"), 0u);
}
