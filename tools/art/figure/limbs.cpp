#include "figure/parts.h"

namespace art {
Shape pants(const Look& L) {
  Kit k;
  bool pl = L.armoured();
  vec3 c = pl ? L.main * .6f : L.outfit == Wraps ? L.main * .9f : L.leather * .9f;
  float hp = L.female ? 1.03f : 1;
  if (L.outfit == Wraps)
    k.loft({{{0, .97, 0}, {.145f * hp, .112f}, c, Hips, Hips},
            {{0, .9, 0}, {.15f * hp, .118f}, c, Hips, Hips},
            {{0, .83, 0}, {.12f, .1f}, c * .8f, Hips, Hips}},
           6, 0, 1);
  k.next();
  for (int q = 0; q < 2; q++) {
    float x = q ? -1 : 1;
    int o = q * 4;
    float wd = L.outfit == Wraps ? 1.28f : 1;
    if (L.outfit == Robe) {
      k.loft({{{x * .1f, .55f, .01f}, vec2(.06f), c * .7f, ThighL + o, ShinL + o, .6f},
              {{x * .106f, .28f, -.014f}, vec2(.055f), c * .7f, ShinL + o, ShinL + o}},
             5, 0, 0, vec3(1, 0, 0));
      continue;
    }
    auto R = [&](float y, float r, float z, vec3 col, int b0, int b1, float w, float g = 0) {
      return Ring{
          {x * mix(.112f, .088f, (y - .1f) / .8f), y, z}, {r, r * 1.05f}, col, b0 + o, b1 == Hips ? Hips : b1 + o, w, 0, g};
    };
    k.loft({R(.85f, .09f * hp, 0, c * 1.05f, ThighL, Hips, .75f), R(.7f, .084f * wd, .004f, c, ThighL, ThighL, 1),
            R(.55f, .064f * wd, .01f, c * .95f, ThighL, ShinL, .75f), R(.46f, .06f * wd, .01f, c * .95f, ShinL, ThighL, .75f),
            R(.3f, .06f * (wd * .5f + .5f), -.014f, c * .9f, ShinL, ShinL, 1)},
           5, 0, 0, vec3(1, 0, 0), .5f);
    k.next();
    if (pl) {
      k.crease = 30;
      k.pen(L.metal, .9f);
      k.bone = {float(ShinL + o), float(ThighL + o), .6f};
      k.ball({x * .1f, .51, .05}, {.055f, .066f, .04f}, 4, 3, L.metal * .8f, L.metal * 1.1f);
      k.crease = 50;
    }
  }
  return k.finish();
}
Shape gloves(const Look& L) {
  Kit k;
  bool pl = L.armoured();
  vec3 c = pl ? L.metal : L.outfit == Linen ? L.skin : L.leather, sk = pl ? L.leather * .7f : L.outfit == Coat ? L.leather : L.skin;
  float g = pl ? .85f : .15f, f = L.female ? .86f : 1;
  for (int q = 0; q < 2; q++) {
    float x = q ? -1 : 1;
    int o = q * 5;
    vec3 a = figureBones().at[ArmL + o], d = armDir(x), n(0, 0, 1);
    auto P = [&](float t, float fwd, vec2 r, vec3 col, int b0, int b1, float w, float sq = 0, float gl = 0) {
      return Ring{a + d * t + n * fwd, r * f * 1.1f, col, b0 + o, b1 + o, w, sq, gl};
    };
    if (L.outfit != Robe) {
      k.crease = 40;
      float fl = pl ? 1.25f : 1.08f;
      k.loft({P(.34f, 0, vec2(.058f * fl), c * 1.1f, ForeL, ForeL, 1, 0, g),
              P(.5f, 0, vec2(.042f), c * .9f, ForeL, HandL, .6f, 0, g)},
             5, 0, 0, vec3(0, 0, 1));
      k.next();
    }
    k.crease = 60;
    // half-closed hand: palm, then fingers that turn forwards
    k.loft({P(.495f, 0, {.034f, .03f}, sk * .95f, HandL, HandL, 1), P(.57f, .008f, {.06f, .04f}, sk, HandL, HandL, 1, .3f),
            P(.64f, .03f, {.052f, .036f}, sk * 1.03f, HandL, HandL, 1, .4f),
            P(.63f, .066f, {.034f, .02f}, sk * .9f, HandL, HandL, 1, .3f)},
           5, 0, 1, vec3(0, 0, 1));
    k.next();
    k.bone = {float(HandL + o), float(HandL + o), 1};
    vec3 th = a + d * .535f + vec3(-x * .012f, 0, .04f);
    k.next();
    vec3 te = th + d * .05f + vec3(-x * .02f, 0, .03f);
    k.loft({{th, vec2(.022f), sk, HandL + o, HandL + o}, {te, vec2(.012f), sk, HandL + o, HandL + o}}, 3, 0, 1);
    k.next();
  }
  return k.finish();
}
Shape boots(const Look& L) {
  Kit k;
  bool pl = L.armoured();
  vec3 c = pl ? L.metal * .95f : L.leather;
  float g = pl ? .8f : .2f, f = L.female ? .9f : 1;
  if (L.outfit == Wraps) c = L.second * .85f;
  for (int q = 0; q < 2; q++) {
    float x = q ? -1 : 1;
    int o = q * 4;
    float X = x * .106f;
    k.crease = pl ? 40 : 60;
    float top = pl ? .42f : L.outfit == Coat ? .4f : .3f;
    auto B = [&](int b) { return b + o; };
    k.loft({{{X - x * .002f, top + .025f, -.008},
             {.077f, .08f},
             pl || L.outfit == Coat ? L.trim : c * 1.1f,
             B(ShinL),
             B(ShinL),
             1,
             0,
             g},
            {{X, top, -.01}, {.079f, .082f}, pl || L.outfit == Coat ? L.trim : c * 1.1f, B(ShinL), B(ShinL), 1, 0, g},
            {{X, top - .01f, -.01}, {.073f, .076f}, c * 1.05f, B(ShinL), B(ShinL), 1, 0, g},
            {{X, .09, -.028}, {.054f, .062f}, c * .9f, B(FootL), B(ShinL), .7f, 0, g}},
           6, 0, 0, vec3(1, 0, 0));
    k.next();
    // foot along z
    auto R = [&](float z, float y, float rx, float ry, vec3 col, int b) {
      return Ring{{X + x * z * .06f, y, z}, {rx * f, ry}, col, B(b), B(b), 1, .55f, g};
    };
    k.loft({R(-.1f, .056f, .05f, .055f, c * .85f, FootL), R(.04f, .056f, .06f, .056f, c, FootL),
            R(.14f, .042f, .068f, .042f, c * 1.05f, ToeL), R(.225f, .032f, .04f, .028f, c, ToeL)},
           5, 0, 1, vec3(1, 0, 0), .5f);
    k.next();
  }
  return k.finish();
}
}  // namespace art
