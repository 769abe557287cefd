#include "figure/parts.h"

namespace art {
Shape wings(const Look& L) {
  Kit k;
  if (!L.wings) return {};
  for (int q = 0; q < 2; q++) {
    float x = q ? -1 : 1;
    int b1 = WingL1 + q * 2, b2 = b1 + 1;
    auto& at = figureBones().at;
    k.next();
    vec3 e = at[b2] + vec3(x * .42f, .02f, -.06f);
    vec3 c = L.trim;
    k.loft({{at[b1], {.03f, .03f}, c * .7f, b1, b1, 1, 0, .8f},
            {mix(at[b1], at[b2], .5f) + vec3(0, .04, 0), {.028f, .028f}, c, b1, b1, 1, 0, .8f},
            {at[b2], {.026f, .026f}, c * 1.1f, b2, b1, .5f, 0, .8f},
            {e, {.008f, .008f}, c * 1.2f, b2, b2, 1, 0, .8f}},
           5);
    for (int n = 0; n < 8; n++) {  // feathers as ridged plates, fanned from the arm bones
      float t = n / 7.f;
      bool out = n >= 3;
      vec3 o = out ? mix(at[b2], e, (n - 3) / 4.f) : mix(at[b1], at[b2], .35f + n / 3.f * .65f);
      float len = mix(.42f, .78f, t) * (n == 7 ? .85f : 1), an = mix(172.f, 112.f, t * t * .6f + t * .4f);
      k.bone = {float(out ? b2 : b1), float(out ? b2 : b1), 1};
      k.glow = L.wings == 2 ? .55f : 0;
      k.push(moved(o + vec3(0, 0, -.008f * n)) * turned(x * -12, kY) *
             turned(-x * an, kZ) * turned(14, kX));
      vec3 hi = mix(L.second, L.main * 1.2f, t * .7f), lo = hi * .55f;
      k.plate({{-.03f, 0}, {-.095f, len * .5f}, {-.0f, len}}, {{.03f, 0}, {.085f, len * .45f}, {.0f, len * .98f}}, .014f, hi, lo);
      k.pop();
    }
  }
  return k.finish();
}
}  // namespace art
