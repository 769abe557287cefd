#include "figure/figure.h"
#include "figure/bones.h"
#include "kit/shade.h"

namespace art {
Shape golem() {
  Kit k;
  k.crease = 25;
  auto& at = figureBones().at;
  Random r(5);
  vec3 lo = hex(0x4A4A5E), hi = hex(0x9B9A98), moss = hex(0x6E8B3D);
  auto rock = [&](int b, vec3 c, vec3 s, int n = 6, int m = 4) {
    k.bone = {float(b), float(b), 1};
    k.pen(lo);
    k.ball(c, s, n, m, lo, mix(hi, moss, r.next() * .5f), .45f, int(r.next() * 999));
  };
  rock(Chest, {0, 1.34, -.04}, {.4f, .3f, .3f}, 8, 5);
  rock(Hips, {0, .98, 0}, {.23f, .17f, .2f});
  rock(Head, {0, 1.62, .14}, {.15f, .15f, .16f}, 7, 4);
  for (int q = 0; q < 2; q++) {
    float x = q ? -1 : 1;
    int o = q * 5, l = q * 4;
    vec3 d = armDir(x);
    rock(ClavL + o, at[ArmL + o] + vec3(x * .15f, .14f, 0), {.2f, .19f, .2f}, 7, 4);
    rock(ArmL + o, at[ArmL + o] + d * .2f + vec3(x * .1f, 0, 0), {.12f, .16f, .12f});
    rock(ForeL + o, at[ForeL + o] + d * .16f + vec3(x * .09f, 0, 0), {.16f, .2f, .17f}, 7, 4);
    rock(HandL + o, at[HandL + o] + d * .13f + vec3(x * .07f, 0, .02f), {.18f, .16f, .18f}, 7, 4);
    rock(ThighL + l, at[ThighL + l] + vec3(x * .06f, -.17f, 0), {.13f, .19f, .14f});
    rock(ShinL + l, at[ShinL + l] + vec3(x * .06f, -.2f, 0), {.13f, .2f, .14f});
    rock(FootL + l, at[FootL + l] + vec3(x * .06f, -.03f, .07f), {.14f, .09f, .2f});
    k.bone = {Head, Head, 1};
    k.pen(hex(0xFFB347), 0, 1);
    k.ball({x * .055f, 1.64, .28}, {.03f, .022f, .02f}, 5, 3, k.color, k.color);
  }
  k.bone = {Chest, Chest, 1};
  k.pen(hex(0xFF9A3C), 0, 1);
  k.ball({0, 1.32, .24}, {.12f, .15f, .07f}, 6, 4, hex(0xFF6A2C), hex(0xFFC46B));
  for (int q = 0; q < 5; q++) {
    k.pen(hex(0x58456E), .4f, .25f);
    float a = -.9f + q * .45f;
    k.cone({a * .25f, 1.5f + .06f * cos(a * 2), -.16}, {a * .42f, 1.78f + .1f * cos(a * 2), -.3f}, .055f, .002f, 5, hex(0x58456E),
           hex(0xB79BE0));
  }
  Shape m = k.finish();
  for (auto& v : m.corners)
    if (v.surface.y < .1f)
      v.color = mix(v.color, moss * (.8f + .4f * hash2(int(v.at.x * 40), int(v.at.z * 40))),
                    smoothstep(.45f, .85f, v.normal.y) * smoothstep(.9f, 1.3f, v.at.y) * .85f);
  Rays b;
  b.build({&m});
  bakeShade(m, b, .4f, .7f);
  return m;
}
}  // namespace art
