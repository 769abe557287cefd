/*
 * Defines the shared skeleton once and offers lookups on it. Joint positions are absolute in the
 * bind pose, not offsets from the parent. The left side is written out and the right derived by
 * adding a fixed step to the bone number, which works only while both sides list their bones in
 * the same order in the enum; otherSideOfFigure relies on the same layout.
 */
#include "figure/skeleton.h"

const Skeleton& figureSkeleton() {
  // A static local is initialised once even when several threads arrive together, as the parallel
  // jobs of makeOutfits may.
  static const Skeleton skeleton = [] {
    using namespace bone;
    Skeleton s(Count);
    auto joint = [&](u8 b, const char* name, i32 parent, vec3 at) { s[b] = {name, parent, at}; };
    joint(Root, "Root", -1, {0, 0, 0});
    joint(Hips, "Hips", Root, {0, 0.95f, 0});
    joint(Spine, "Spine", Hips, {0, 1.06f, -0.01f});
    joint(Chest, "Chest", Spine, {0, 1.2f, -0.015f});
    joint(Neck, "Neck", Chest, {0, 1.43f, -0.02f});
    joint(Head, "Head", Neck, {0, 1.5f, -0.005f});
    joint(Cape1, "Cape1", Chest, {0, 1.38f, -0.12f});
    joint(Cape2, "Cape2", Cape1, {0, 1.02f, -0.17f});
    joint(Cape3, "Cape3", Cape2, {0, 0.66f, -0.2f});
    joint(TabFront, "TabFront", Hips, {0, 0.95f, 0.11f});
    joint(TabBack, "TabBack", Hips, {0, 0.95f, -0.11f});
    joint(Hair, "Hair", Head, {0, 1.68f, -0.13f});
    joint(Back, "Back", Chest, {0, 1.25f, -0.17f});
    for (i32 side = 0; side < 2; ++side) {
      f32 x = side ? -1 : 1;
      std::string end = side ? "Right" : "Left";
      // With own set the parent shifts along with the bone: on the right, ForearmLeft 8 + 5 gives
      // 13 and its parent ArmLeft 7 + 5 gives 12. Without it both sides hang from the same middle
      // bone, such as Chest.
      auto limb = [&](u8 left, i32 step, const char* name, i32 parent, bool own, vec3 at) {
        s[size_t(left + side * step)] = {name + end, own ? parent + side * step : parent, {at.x * x, at.y, at.z}};
      };
      vec3 arm(0.185f, 1.375f, -0.015f), down(std::sin(rad(kArmsOut)), -std::cos(rad(kArmsOut)), 0);
      limb(CollarLeft, kArmStep, "Collar", Chest, false, {0.05f, 1.37f, -0.01f});
      limb(ArmLeft, kArmStep, "Arm", CollarLeft, true, arm);
      limb(ForearmLeft, kArmStep, "Forearm", ArmLeft, true, arm + down * 0.27f);
      limb(HandLeft, kArmStep, "Hand", ForearmLeft, true, arm + down * 0.51f);
      limb(GripLeft, kArmStep, "Grip", HandLeft, true, arm + down * 0.59f + vec3(0, 0, 0.015f));
      limb(ThighLeft, kLegStep, "Thigh", Hips, false, {0.09f, 0.91f, 0});
      limb(ShinLeft, kLegStep, "Shin", ThighLeft, true, {0.1f, 0.5f, 0.012f});
      limb(FootLeft, kLegStep, "Foot", ShinLeft, true, {0.105f, 0.095f, -0.03f});
      limb(ToeLeft, kLegStep, "Toe", FootLeft, true, {0.11f, 0.03f, 0.1f});
      limb(WingLeft, kWingStep, "Wing", Chest, false, {0.06f, 1.3f, -0.14f});
      limb(WingTipLeft, kWingStep, "WingTip", WingLeft, true, {0.42f, 1.52f, -0.26f});
    }
    return s;
  }();
  return skeleton;
}
vec3 figureJoint(u8 b) { return figureSkeleton()[b].at; }

u8 otherSideOfFigure(u8 b) {
  using namespace bone;
  struct {
    i32 first, step;
  } pairs[] = {{CollarLeft, kArmStep}, {ThighLeft, kLegStep}, {WingLeft, kWingStep}};
  // HandRight is 14, in the arm range 6 to 15 and past its first half, so it gives 14 - 5 = 9,
  // HandLeft. Bones outside the three ranges are their own opposite.
  for (auto& p : pairs)
    if (b >= p.first && b < p.first + 2 * p.step) return u8(b < p.first + p.step ? b + p.step : b - p.step);
  return b;
}
Kit figureKit() {
  Kit k;
  k.otherSide = otherSideOfFigure;
  return k;
}
