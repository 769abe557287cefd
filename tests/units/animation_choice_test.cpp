// Who stands, walks and strikes how. Numbers are animations of people.
#include "units/animation_choice.h"

#include "tests/fixture.h"
#include "units/animation_tables.h"

namespace {
enum Held : u8 {
  kNothing,
  kKnife,
  kGreatSword,
  kSpear = 7,
  kBow,
  kCrossbow,
  kArrows,
  kStaff = 12,
  kRod,
  kBook,
  kShield,
  kGun = 84,
  kFloatingBook = 89,
  kGlobe
};
enum Trade : u8 { kChandler, kReeve, kFletcher, kStevedore = 6, kMummer = 9 };

struct Case {
  const char* who;
  UnitSituation u;
  i32 idle, walk;
};
UnitSituation with(UnitSituation u, auto... changes) {
  (changes(u), ...);
  return u;
}
UnitSituation who(u8 trade, u8 right = 0, u8 left = 0, bool twoHand = false, u16 id = 0) {
  UnitSituation u;
  u.baseClass = trade, u.right = right, u.left = left, u.twoHand = twoHand, u.rightId = id;
  return u;
}
auto safe = [](UnitSituation& u) { u.isSafe = true; };
auto mounted = [](UnitSituation& u) { u.isMounted = true; };
auto winged = [](UnitSituation& u) { u.hasWings = u.isFlying = true; };
auto figure = [](UnitSituation& u) { u.isFigure = true; };
auto creature = [](UnitSituation& u) { u.isPlayer = false; };
auto swimming = [](UnitSituation& u) { u.isSwimMap = true; };
auto floating = [](UnitSituation& u) { u.isFlyMap = u.isFlying = true; };
auto on = [](u16 map) { return [map](UnitSituation& u) { u.map = map; }; };
auto resting = [](u8 state) { return [state](UnitSituation& u) { u.rest = state; }; };
auto gloves = [](u8 level) { return [level](UnitSituation& u) { u.glovesLevel = level; }; };

void check(std::initializer_list<Case> cases) {
  for (auto& c : cases) {
    EXPECT_EQ(IdleAnimationOf(c.u), c.idle) << c.who;
    EXPECT_EQ(WalkAnimationOf(c.u), c.walk) << c.who;
  }
}

TEST(AnimationChoice, FollowsClassWeaponAndPlace) {
  Client client;
  check({
      {"man in town", with(who(kReeve), safe), 1, 28},
      {"woman in town", with(who(kFletcher), safe), 2, 29},
      {"outside, empty hands", who(kFletcher), 2, 46},
      {"knife in town stays away", with(who(kReeve, kKnife), safe), 1, 28},
      {"knife", who(kReeve, kKnife), 7, 47},
      {"knife and shield", who(kReeve, kKnife, kShield), 7, 47},
      {"two knives", who(kReeve, kKnife, kKnife), 7, 48},
      {"a Mummer's knife", who(kMummer, kKnife), 19, 41},
      {"great sword", who(kReeve, kGreatSword, 0, true, 21), 18, 58},
      {"another great sword", who(kReeve, kGreatSword, 0, true, 24), 18, 49},
      {"lamp pole", who(kReeve, kSpear, 0, true, 1537), 9, 50},
      {"hayfork", who(kReeve, kSpear, 0, true, 1539), 10, 50},
      {"bow", who(kFletcher, kBow, kArrows), 11, 51},
      {"crossbow", who(kFletcher, kCrossbow), 12, 52},
      {"rod and book", who(kChandler, kRod, kBook), 13, 54},
      {"gun", who(kChandler, kGun), 340, 343},
      {"two-handed staff", who(kChandler, kStaff, 0, true), 10, 50},
      {"shield only", who(kReeve, kNothing, kShield), 7, 46},
      {"arrows only", who(kReeve, kNothing, kArrows), 1, 46},
      {"floating book", who(kChandler, kStaff, kFloatingBook), 375, 386},
      {"globe", who(kFletcher, kGlobe), 376, 388},
      {"globe in town", with(who(kFletcher, kGlobe), safe), 372, 385},
      {"pickaxe", who(kReeve, 61, 0, false, 41), 4, 47},
      {"safe place in an arena: drawn, but walking", with(who(kReeve, kKnife), safe, on(11)), 7, 30},
      {"people that are no players never run", with(who(kReeve, kKnife), creature), 7, 30},
      {"wings in town", with(who(kReeve, kKnife), safe, winged), 15, 56},
      {"wings and a bow", with(who(kFletcher, kBow), winged), 16, 56},
      {"wings and a crossbow", with(who(kFletcher, kCrossbow), winged), 17, 57},
      {"wings and a floating book", with(who(kChandler, kStaff, kFloatingBook), winged), 373, 379},
      {"wings in a window", with(who(kReeve, kKnife), winged, figure), 7, 56},
      {"wings in the ring arena", with(who(kReeve, kKnife), winged, on(18)), 7, 56},
      {"up in the air without wings", with(who(kReeve), floating), 15, 56},
      {"under water", with(who(kReeve, kKnife), swimming), 15, 39},
      {"under water in better gloves", with(who(kReeve, kKnife), swimming, gloves(5)), 15, 55},
      {"in the church under water", with(who(kReeve, kKnife), swimming, safe), 1, 28},
      {"rider", with(who(kReeve), mounted), 21, 59},
      {"rider with knife", with(who(kReeve, kKnife), mounted), 22, 60},
      {"rider with knife and shield", with(who(kReeve, kKnife, kShield), mounted), 24, 62},
      {"rider with shield", with(who(kReeve, 0, kShield), mounted), 23, 61},
      {"rider with gun", with(who(kReeve, kGun), mounted), 351, 60},
      {"rider in town", with(who(kReeve, kKnife), mounted, safe), 21, 59},
      {"sits", with(who(kReeve, kKnife), resting(2)), 325, 47},
      {"she sits", with(who(kFletcher), resting(2), safe), 327, 29},
      {"she sits with a floating book and a globe", with(who(kFletcher, kGlobe, kFloatingBook), resting(2)), 389, 388},
      {"kneels with a globe", with(who(kFletcher, kGlobe), resting(5)), 392, 388},
      {"leans with a globe", with(who(kFletcher, kGlobe), resting(4)), 330, 388},
  });
}

TEST(AnimationChoice, TheOtherEditionPutsWingsAndMountsAwayInTown) {
  Client client({.productName = "Brightvale"});
  check({
      {"wings in town", with(who(kReeve), safe, winged), 1, 28},
      {"wings outside", with(who(kReeve), winged), 15, 56},
      {"rider in town", with(who(kFletcher), safe, mounted), 2, 29},
      {"rider outside", with(who(kFletcher), mounted), 21, 59},
  });
}

TEST(AnimationChoice, SpeedGrowsWithTheAttackSpeed) {
  struct {
    i32 animation, attackSpeed;
    f32 speed;
    u8 trade = kReeve;
    bool isPlayer = true;
  } cases[] = {
      {1, 300, 0.25f},
      {28, 300, 0.33f},
      {28, 300, 0.32f, kStevedore},
      {53, 0, 0.28f, kStevedore},
      {34, 0, 0.4f},
      {65, 300, 1.398f},
      {65, 100, 0.65f},
      {64, 100, 1},
      {78, 100, 0.7f},
      {130, 100, 0.431f},
      {354, 100, 0.55f},
      {414, 100, 0.49f},
      {415, 100, 0.25f},
      {-1, 100, 0.25f},
      {188, 0, 0.8f},
      {65, 999, 0.65f, 0, false},
  };
  for (auto& c : cases)
    EXPECT_NEAR(AnimationSpeedOf(c.animation, {c.attackSpeed, c.isPlayer, c.trade}), c.speed, 1e-4f) << c.animation;
}

TEST(AnimationChoice, MountsAndWeaponsMoveWithBlows) {
  EXPECT_EQ(MountStateOf(26, false), 4);
  EXPECT_EQ(MountStateOf(215, false), 6);
  EXPECT_EQ(MountStateOf(90, false), 3);
  EXPECT_EQ(MountStateOf(90, true), 5);
  EXPECT_EQ(MountStateOf(206, true), -1);
  EXPECT_TRUE(IsEquipmentAttack(78));
  EXPECT_FALSE(IsEquipmentAttack(82));
}

TEST(AnimationTables, IdsBecomeStates) {
  struct {
    i32 id;
    bool people;
    const char* state;
  } cases[] = {{0, true, "Unk0"},       {414, true, "Unk414"}, {415, true, "Unk0"},
               {-1, true, "Unk0"},      {1, false, "Idle02"},  {7, false, "Die"},
               {8, false, "Idle01"},    {-5, false, "Idle01"}, {105, false, "SpecialAttack5"},
               {111, false, "Attack01"}};
  for (auto& c : cases) EXPECT_EQ(UnitAnimation::GetAnimationHash(c.id, c.people), stateHash(c.state)) << c.id;
  EXPECT_TRUE(UnitAnimation::IsMagicBookAnimation(400, true));
  EXPECT_FALSE(UnitAnimation::IsMagicBookAnimation(400, false));
  EXPECT_EQ(NpcAnimation::GetIdle(2), stateHash("Idle02"));
}
}  // namespace
