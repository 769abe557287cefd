#include "units/animation_choice.h"

#include "assets/build_settings.h"
#include "character/character_manager.h"
#include "engine/core/lookup.h"
#include "items/item.h"
#include "map/world_data.h"
#include "units/animation_tables.h"

namespace {
using K = ItemKind2;
constexpr u8 kTwoHandSword = 2;  // kind
constexpr u8 kMummer = 9;        // class that fights with a blade in each hand

bool isShortSpear(u16 id) { return id == Item::Get(3, 1) || id == Item::Get(3, 2); }
bool isGreatSword(u16 id) { return isAnyOf(id, {21, 23, 25, 31}); }
bool isOneHanded(u8 kind) { return isAnyOf(kind, {1, 3, 4, 5, 6, K::BLADE, K::SHORT_SWORD}); }

// In the other edition wings and mounts are put away in safe places, unless one has to fly there.
bool isPutAway(const UnitSituation& u) { return IsBrightvale() && u.isSafe && !u.isFlyMap; }
bool isReady(const UnitSituation& u) {  // weapons are drawn
  return !u.isSafe || u.map == WorldData::kEmberGate || u.map == WorldData::kSinkingRing || u.isFlyMap;
}

// Weapons that are held in a way of their own, and the animations for it.
struct Hold {
  u8 kind;
  i32 stand, step, run;
};
constexpr Hold kHolds[] = {{K::BOW, 11, 34, 51},
                           {K::CROSSBOW, 12, 35, 52},
                           {K::STICK, 13, 36, 54},
                           {K::MAGIC_GUN, 340, 341, 343},
                           {K::ORB, 376, 385, 388}};
const Hold* holdOf(u8 kind) {
  auto* hold = std::ranges::find(kHolds, kind, &Hold::kind);
  return hold == std::end(kHolds) ? nullptr : hold;
}

// ---- standing
i32 relaxed(const UnitSituation& u) {
  static constexpr i32 byClass[] = {1, 1, 2, 1, 1, 3, 1, 5, 6, 6, 1, 1, 2, 1};
  return u.right == K::ORB ? 372 : u.baseClass < std::size(byClass) ? byClass[u.baseClass] : 1;
}
i32 stance(const UnitSituation& u) {
  if (u.left == K::MAGIC_BOOK) return 375;
  i32 bare = u.baseClass == kMummer ? 19 : 7;
  if (isOneHanded(u.right) || u.right == K::RUNIC_MACE) return u.twoHand ? 8 : bare;
  if (auto* hold = holdOf(u.right)) return hold->stand;
  switch (u.right) {
    case 0: return isAnyOf(u.left, {0, K::ARROW, K::BOLT, K::QUIVER}) ? relaxed(u) : bare;
    case kTwoHandSword: return u.twoHand ? 18 : 7;
    case K::SPEAR: return isShortSpear(u.rightId) ? 9 : u.twoHand ? 10 : 7;
    default: return u.twoHand ? 10 : 7;
  }
}
bool hovers(const UnitSituation& u) {
  if (u.isFigure || u.map == WorldData::kSinkingRing) return false;
  if (isPutAway(u) && !u.isAlwaysFlying) return false;
  return u.hasWings || u.isFlyMap || (u.isSwimMap && !u.isSafe);
}
i32 hover(const UnitSituation& u) {
  if (u.isSafe && !u.isAlwaysFlying) return u.right == K::ORB ? 374 : 15;
  if (u.left == K::MAGIC_BOOK) return 373;
  return u.right == K::BOW ? 16 : u.right == K::CROSSBOW ? 17 : u.right == K::MAGIC_GUN ? 339 : u.right == K::ORB ? 374 : 15;
}
i32 sitOnMount(const UnitSituation& u) {
  if (u.right == K::ORB) return 378;
  if (u.isSafe) return 21;
  if (u.right == 0) return u.left == K::SHIELD ? 23 : 21;
  if (u.baseClass == kMummer) return 25;
  return u.left == K::MAGIC_BOOK ? 377 : u.right == K::MAGIC_GUN ? 351 : u.left == 0 ? 22 : 24;
}
i32 restPose(const UnitSituation& u) {  // 0: none
  struct Row {
    i32 man, woman, book, orb;  // with those in the hands; 0: as always
  };
  static constexpr Row rows[] = {{325, 327, 389, 390}, {326, 328, 389, 390}, {329, 330, 0, 0}, {331, 332, 391, 392}};
  if (!u.isPlayer || u.rest < 2 || u.rest > 5) return 0;
  const Row& r = rows[u.rest - 2];
  if (u.left == K::MAGIC_BOOK && r.book) return r.book;
  if (u.right == K::ORB && r.orb) return r.orb;
  return CharacterClass::IsMale(u.baseClass) ? r.man : r.woman;
}

// ---- walking
i32 fly(const UnitSituation& u) {
  if (u.right == K::ORB) return 380;
  if (u.isSafe) return 56;
  return u.left == K::MAGIC_BOOK ? 379 : u.right == K::CROSSBOW ? 57 : u.right == K::MAGIC_GUN ? 342 : 56;
}
i32 step(const UnitSituation& u, i32 bare) {
  if (u.left == K::MAGIC_BOOK) return u.right == 0 ? 383 : 384;
  if (isOneHanded(u.right)) return u.twoHand ? 31 : u.baseClass == kMummer ? 41 : 30;
  if (auto* hold = holdOf(u.right)) return hold->step;
  switch (u.right) {
    case 0: return bare;
    case kTwoHandSword: return !u.twoHand ? 30 : isGreatSword(u.rightId) ? 40 : 31;
    case K::SPEAR: return isShortSpear(u.rightId) ? 32 : u.twoHand ? 33 : 30;
    default: return u.twoHand ? 33 : 30;
  }
}
i32 run(const UnitSituation& u) {
  if (u.left == K::MAGIC_BOOK) return u.right == 0 ? 387 : 386;
  if (isOneHanded(u.right))
    return u.twoHand ? 49 : u.baseClass == kMummer ? 41 : isAnyOf(u.left, {0, K::BOOK, K::SHIELD}) ? 47 : 48;
  if (auto* hold = holdOf(u.right)) return hold->run;
  switch (u.right) {
    case 0: return 46;
    case kTwoHandSword: return !u.twoHand ? (u.left == 0 ? 47 : 48) : isGreatSword(u.rightId) ? 58 : 49;
    case K::SPEAR: return isShortSpear(u.rightId) || u.twoHand ? 50 : 47;
    default: return u.twoHand ? 50 : 47;
  }
}
i32 ride(const UnitSituation& u) {
  if (u.right == K::ORB) return 403;
  if (u.isSafe || (u.right == 0 && u.left == 0)) return 59;
  if (u.left == K::MAGIC_BOOK) return 402;
  return u.right == 0 ? u.left == K::SHIELD ? 61 : 59 : u.left == 0 ? 60 : 62;
}
}  // namespace

i32 IdleAnimationOf(const UnitSituation& u) {
  if (i32 pose = restPose(u)) return pose;
  if (u.isMounted && !isPutAway(u)) return sitOnMount(u);
  if (hovers(u)) return hover(u);
  if (u.rightId == Item::kPickaxe) return 4;
  return isReady(u) || u.isAlwaysFlying ? stance(u) : relaxed(u);
}

i32 WalkAnimationOf(const UnitSituation& u) {
  bool runs = u.isPlayer && !u.isSafe, swims = u.isSwimMap && !u.isSafe;
  if (u.isMounted && !isPutAway(u)) return ride(u);
  if (u.isFlying && (!isPutAway(u) || u.isAlwaysFlying)) return fly(u);
  if (swims) return u.glovesLevel < 5 ? 39 : 55;
  if (u.right == K::ORB) return runs ? 388 : 385;
  i32 bare = CharacterClass::IsMale(u.baseClass) ? 28 : 29;
  return !isReady(u) ? bare : runs ? run(u) : step(u, bare);
}

// ---- how fast
namespace {
struct Ids {
  i32 from, to;
  Ids(i32 one) : from(one), to(one) {}
  Ids(i32 f, i32 t) : from(f), to(t) {}
};
using IdList = std::vector<Ids>;
bool contains(const IdList& all, i32 id) {
  return std::any_of(all.begin(), all.end(), [id](const Ids& i) { return id >= i.from && id <= i.to; });
}

enum class Grows : u8 { No, Slowly, Fast, Between, FastAtFirst };  // with the attack speed
struct Rate {
  Grows grows = Grows::No;
  f32 base = kUsualAnimationSpeed;
  f32 heavy = 0;  // of class 6, where it has another
};
struct RateRow {
  Rate rate;
  IdList ids;
};
const std::vector<RateRow>& rateRows() {
  using enum Grows;
  static const std::vector<RateRow> rows{
      {{No, 0.33f, 0.32f}, {{28, 33}, {35, 36}, 38, 341, {383, 385}}},
      {{No, 0.4f, 0.32f}, {34}},
      {{No, 0.43f, 0.32f}, {37}},
      {{No, 0.34f, 0.28f}, {{46, 52}, {55, 57}, {342, 343}, {379, 380}}},
      {{No, 0.36f, 0.28f}, {54}},
      {{No, 0.76f, 0.28f}, {53}},
      {{No, 0.2f}, {135, 225}},
      {{No, 0.28f}, {101, 109, 211, 250}},
      {{No, 0.3f}, {115, 133, 134, 200, 210, 223, 224, 322}},
      {{No, 0.33f}, {171, 226}},
      {{No, 0.34f}, {111, 207}},
      {{No, 0.35f}, {{150, 153}, 180, 181, 232, 233, 237, 248, 262, 263}},
      {{No, 0.38f}, {99, 202}},
      {{No, 0.4f}, {323}},
      {{No, 0.45f}, {{42, 45}, 163, 266, 400, 401}},
      {{No, 0.5f}, {146, 236}},
      {{No, 0.7f}, {162, 265}},
      {{No, 0.71f}, {{59, 62}, 402, 403}},
      {{No, 0.74f}, {179, 234}},
      {{Slowly, 0.1f}, {190, 191, 273, 274}},
      {{Slowly, 0.13f}, {144, 239}},
      {{Slowly, 0.15f}, {360, 369}},
      {{Slowly, 0.16f}, {145, 147, 235, 238}},
      {{Slowly, 0.2f}, {148, 240}},
      {{Slowly, 0.231f}, {{129, 131}, {267, 269}}},
      {{Slowly, 0.25f}, {126, 128, 218, 219}},
      {{Slowly, 0.29f}, {{116, 119}, 167, 192, 193, 244, {393, 396}, {411, 414}}},
      {{Slowly, 0.3f}, {121, 149, 165, 166, 168, 175, 176, 178, 195, {229, 231}, 242, 243, 245, 264}},
      {{Slowly, 0.35f}, {143, 222}},
      {{Slowly, 0.4f}, {122, 127, {172, 174}, 177, {183, 186}, 197, {258, 261}, 271, 272}},
      {{Slowly, 0.43f}, {182, 270}},
      {{Slowly, 0.5f}, {114, 124, 196, 199}},
      {{Slowly, 0.6f}, {123, 164, 198, 241}},
      {{Slowly, 0.69f}, {142, 227}},
      {{Slowly, 0.8f}, {{187, 189}}},
      {{Fast, 0.2f}, {100, 108, 132, 209, 212, 221}},
      {{Fast, 0.24f}, {97, 98, 201, 255}},
      {{Fast, 0.25f}, {113, 120, 125, 194, 203, 220, 352, 353, 362, 363, 397, {404, 410}}},
      {{Fast, 0.27f}, {95, 253}},
      {{Fast, 0.3f}, {{78, 81}, 93, 94, 96, {102, 105}, 107, 112, {204, 206}, 208, 251, 252, 254, 256}},
      {{Fast, 0.4f}, {106, 257}},
      {{Fast, 0.55f}, {141, 228}},
      {{Between, 0.25f}, {{354, 359}, {364, 368}}},
      {{Between, 0.26f}, {361, 370}},
      {{FastAtFirst, 0.25f}, {{65, 77}, 82, {84, 89}, 92, {344, 349}}},
      {{FastAtFirst, 0.3f}, {90, 91}},
      {{FastAtFirst, 0.6f}, {63, 64, 83}},
  };
  return rows;
}
}  // namespace

f32 AnimationSpeedOf(i32 animation, const AnimationRate& who) {
  static const auto rates = [] {  // whatever stands in no row plays as usual
    std::array<Rate, UnitAnimation::kSkeletonStates> all;
    for (auto& row : rateRows())
      for (auto& i : row.ids) std::fill(all.begin() + i.from, all.begin() + i.to + 1, row.rate);
    return all;
  }();
  if (animation < 0 || animation >= UnitAnimation::kSkeletonStates) return kUsualAnimationSpeed;
  const Rate& r = rates[size_t(animation)];
  constexpr u8 heavyClass = 6;
  constexpr i32 fastest = 287;
  f32 speed = who.isPlayer ? f32(who.attackSpeed) : 100;
  switch (r.grows) {
    case Grows::Slowly: return r.base + speed * 0.002f;
    case Grows::Fast: return r.base + speed * 0.004f;
    case Grows::Between: return r.base + speed * 0.003f;
    case Grows::FastAtFirst: return r.base + std::min(speed, f32(fastest)) * 0.004f;
    default: return r.heavy > 0 && who.baseClass == heavyClass ? r.heavy : r.base;
  }
}

i32 MountStateOf(i32 animation, bool isHorse) {
  static const IdList blows{{83, 92}, 116, 117, 155, {192, 205}, {207, 209}, {211, 212}, {217, 274}, {393, 397}, {404, 414}};
  if (animation == 26 || animation == 210) return MountState::AttackEarth;
  if (animation >= 213 && animation <= 216) return MountState::AttackPlasma;
  if (!contains(blows, animation)) return -1;
  return isHorse ? MountState::AttackSummon : MountState::Attack;
}
bool IsEquipmentAttack(i32 animation) {
  static const IdList shots{{78, 81}, 90, 91, {102, 105}, {136, 139}, 204, 205};
  return contains(shots, animation);
}
