#include "figure/bones.h"

namespace art {
vec3 armDir(float side) { return {side * std::sin(rad(APOSE)), -std::cos(rad(APOSE)), 0}; }

static Skeleton made() {
  Skeleton s{std::vector<const char*>(BoneCount), std::vector<int>(BoneCount), std::vector<vec3>(BoneCount)};
  auto add = [&](int bone, const char* name, int parent, vec3 at) {
    s.name[bone] = name;
    s.parent[bone] = parent;
    s.at[bone] = at;
  };
  add(Root, "root", -1, {0, 0, 0});
  add(Hips, "hips", Root, {0, .95, 0});
  add(Spine, "spine", Hips, {0, 1.06, -.01});
  add(Chest, "chest", Spine, {0, 1.2, -.015});
  add(Neck, "neck", Chest, {0, 1.43, -.02});
  add(Head, "head", Neck, {0, 1.5, -.005});
  for (int right = 0; right < 2; ++right) {
    float x = right ? -1 : 1;
    auto side = [&](const char* left, const char* other) { return right ? other : left; };
    int arm = right * 5, leg = right * 4, wing = right * 2;
    vec3 a(x * .185f, 1.375f, -.015f), d = armDir(x);
    add(ClavL + arm, side("collar-left", "collar-right"), Chest, {x * .05, 1.37, -.01});
    add(ArmL + arm, side("arm-left", "arm-right"), ClavL + arm, a);
    add(ForeL + arm, side("forearm-left", "forearm-right"), ArmL + arm, a + d * .27f);
    add(HandL + arm, side("hand-left", "hand-right"), ForeL + arm, a + d * .51f);
    add(GripL + arm, side("grip-left", "grip-right"), HandL + arm, a + d * .59f + vec3(0, 0, .015f));
    add(ThighL + leg, side("thigh-left", "thigh-right"), Hips, {x * .09, .91, 0});
    add(ShinL + leg, side("shin-left", "shin-right"), ThighL + leg, {x * .1, .5, .012});
    add(FootL + leg, side("foot-left", "foot-right"), ShinL + leg, {x * .105, .095, -.03});
    add(ToeL + leg, side("toe-left", "toe-right"), FootL + leg, {x * .11, .03, .1});
    add(WingL1 + wing, side("wing-left", "wing-right"), Chest, {x * .06, 1.3, -.14});
    add(WingL2 + wing, side("wingtip-left", "wingtip-right"), WingL1 + wing, {x * .42, 1.52, -.26});
  }
  add(Cape1, "cape-1", Chest, {0, 1.38, -.12});
  add(Cape2, "cape-2", Cape1, {0, 1.02, -.17});
  add(Cape3, "cape-3", Cape2, {0, .66, -.2});
  add(TabF, "tab-front", Hips, {0, .95, .11});
  add(TabB, "tab-back", Hips, {0, .95, -.11});
  add(Tail, "hair", Head, {0, 1.68, -.13});
  add(Back, "back", Chest, {0, 1.25, -.17});
  return s;
}
const Skeleton& figureBones() {
  static const Skeleton s = made();
  return s;
}
}  // namespace art
