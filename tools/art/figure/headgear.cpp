// Headgear tells the class from above: each has an outline of its own.
#include "figure/parts.h"

namespace art {
namespace {
Ring ring(float y, float z, vec2 half, vec3 color, float gloss = 0, float glow = 0) {
  return {{0, y, z}, half, color, Head, Head, 1, 0, gloss, glow};
}
void band(Kit& k, float low, float high, vec3 color, float gloss) {  // around the brow
  k.loft({ring(low, 0, {.137f, .145f}, color, gloss), ring(high, 0, {.14f, .148f}, color * 1.15f, gloss)}, 8, 0, 0, vec3(0), .5f);
  k.next();
}
vec3 openFace(vec3 p, int ring, int below, float lift) { return ring < below && p.z > 0 ? vec3(p.x, p.y + lift, p.z * .15f) : p; }

void candles(Kit& k, const Look& L) {  // a round brim with a ring of lit candles
  vec3 c = L.main;
  k.loft({ring(1.67f, 0, {.13f, .13f}, c * .6f), ring(1.675f, 0, {.26f, .26f}, c * .7f), ring(1.69f, 0, {.262f, .262f}, L.trim, .7f),
          ring(1.715f, 0, {.25f, .25f}, L.trim, .7f), ring(1.715f, 0, {.25f, .25f}, c), ring(1.735f, 0, {.15f, .15f}, c * 1.1f),
          ring(1.83f, -.005f, {.12f, .12f}, c * 1.2f), ring(1.86f, -.005f, {.03f, .03f}, c * 1.3f)},
         10, 0, 1);
  for (int q = 0; q < 8; ++q) {
    float a = q * PI / 4 + .2f;
    vec3 at(cos(a) * .21f, 1.71f, sin(a) * .21f), top = at + vec3(0, .05f + .03f * (q % 3), 0);
    k.pen(hex(0xE8DCC0));
    k.cone(at, top, .017f, .015f, 4, hex(0xCFC09C), hex(0xF2E8D0));
    k.pen(hex(0xFFC46B), 0, 1.2f);
    k.ball(top + vec3(0, .022f, 0), {.011f, .024f, .011f}, 4, 2, hex(0xFF9A3C), hex(0xFFE6A8));
  }
}
void crest(Kit& k, const Look& L) {  // a closed bell with slit, cheek line and a swept fin
  vec3 m = L.metal, d = m * .55f;
  float g = .85f;
  k.loft({{{0, 1.43, .01}, {.115f, .12f}, d, Head, Head, 1, .25f, g},
          {{0, 1.47, .014}, {.122f, .134f}, L.trim, Head, Head, 1, .25f, g},
          {{0, 1.495, .014}, {.122f, .134f}, L.trim, Head, Head, 1, .25f, g},
          {{0, 1.495, .014}, {.122f, .134f}, m, Head, Head, 1, .2f, g},
          {{0, 1.58, .008}, {.128f, .142f}, m, Head, Head, 1, .1f, g},
          {{0, 1.7, 0}, {.128f, .138f}, m, Head, Head, 1, 0, g},
          {{0, 1.79, -.01}, {.09f, .105f}, m * 1.1f, Head, Head, 1, 0, g},
          {{0, 1.845, -.02}, {.02f, .03f}, m * 1.1f, Head, Head, 1, 0, g}},
         8, 1, 1, vec3(0), .5f, [](vec3 p, float, int r) { return r > 0 && r < 6 && p.z > .1f ? p + vec3(0, 0, .025f) : p; });
  k.next();
  k.pen(hex(0x14121C));
  for (float s : {-1.f, 1.f}) {
    k.quad(k.corner({0, 1.6, .178}), k.corner({s * .085f, 1.607, .146}), k.corner({s * .085f, 1.637, .144}),
           k.corner({0, 1.63, .176}));
    k.next();
  }
  k.push(moved({0, 1.72, 0}) * turned(-90, kY));
  k.pen(L.main, .1f);
  k.plate({{.17f, -.02f}, {.13f, .12f}, {-.06f, .21f}, {-.36f, .06f}}, {{.12f, -.04f}, {.06f, .06f}, {-.06f, .09f}, {-.33f, .04f}},
          .022f, L.main * 1.25f, L.main * .8f);
  k.pop();
}
void feathers(Kit& k, const Look& L) {  // two long ones, swept back
  band(k, 1.665f, 1.72f, L.leather, .2f);
  for (float s : {-1.f, 1.f}) {
    k.push(moved({s * .125f, 1.7, -.01}) * turned(s * -16, kZ) * turned(-52, kX) * turned(s * 70, kY));
    k.plate({{-.012f, 0}, {-.045f, .12f}, {-.05f, .28f}, {0, .46f}}, {{.012f, 0}, {.03f, .12f}, {.035f, .28f}, {.0f, .46f}}, .012f,
            L.second, L.main * 1.3f);
    k.pop();
  }
}
void hairFan(Kit& k, const Look& L) {  // hair combed up into a fan, and a standing collar
  vec3 h = L.hair, light = h * 1.8f + .03f;
  for (int q = 0; q < 7; ++q) {
    float a = -66 + q * 22.f;
    k.push(moved({0, 1.7, -.07}) * turned(-a, kZ) * turned(-24, kX));
    k.plate({{-.03f, 0}, {-.058f, .15f}, {-.012f, .27f}}, {{.03f, 0}, {.058f, .15f}, {.012f, .27f}}, .02f, light, h);
    k.pop();
  }
  band(k, 1.69f, 1.715f, L.trim, .8f);
  k.crease = 60;
  k.loft({{{0, 1.4, -.02}, {.1f, .09f}, L.main, Chest, Neck, .7f}, {{0, 1.56, -.04}, {.155f, .15f}, L.main * 1.3f, Neck, Chest, .6f},
          {{0, 1.575, -.04}, {.158f, .152f}, L.trim, Neck, Chest, .6f}},
         9, 0, 0, vec3(1, 0, 0), .25f, [](vec3 p, float, int r) { return r && p.z > 0 ? vec3(p.x, p.y - .13f, p.z * .7f) : p; });
}
void horns(Kit& k, const Look& L) {
  vec3 m = L.metal;
  float g = .85f;
  k.loft({ring(1.53f, -.035f, {.115f, .095f}, m * .7f, g), ring(1.64f, -.02f, {.135f, .13f}, m, g), ring(1.71f, 0, {.137f, .15f}, m, g),
          ring(1.79f, -.005f, {.1f, .115f}, m * 1.1f, g), ring(1.84f, -.01f, {.02f, .03f}, m, g)},
         8, 1, 1, vec3(0), .5f, [](vec3 p, float, int r) { return openFace(p, r, 2, .03f); });
  for (float s : {-1.f, 1.f}) {
    k.next();
    vec3 c = L.trim;
    k.loft({{{s * .11f, 1.73, .02}, {.04f, .04f}, c * .6f, Head, Head, 1, 0, .8f},
            {{s * .23f, 1.78, -.02}, {.034f, .034f}, c, Head, Head, 1, 0, .8f},
            {{s * .27f, 1.9, -.12}, {.02f, .02f}, c, Head, Head, 1, 0, .8f},
            {{s * .22f, 2.01, -.2}, {.002f, .002f}, c * 1.2f, Head, Head, 1, 0, .8f}},
           3, 0, 0);
  }
}
void hood(Kit& k, const Look& L) {
  vec3 c = L.main;
  k.crease = 60;
  k.loft({{{0, 1.42, -.03}, {.15f, .14f}, c * .8f, Chest, Head, .5f},
          {{0, 1.54, -.035}, {.125f, .125f}, c, Head, Head},
          {{0, 1.66, -.012}, {.145f, .16f}, c, Head, Head},
          {{0, 1.77, -.015}, {.125f, .15f}, c * 1.2f, Head, Head},
          {{0, 1.85, -.07}, {.06f, .08f}, c * 1.2f, Head, Head},
          {{0, 1.86, -.2}, {.015f, .02f}, L.second, Head, Tail, .4f}},
         9, 0, 1, vec3(1, 0, 0), .25f, [](vec3 p, float, int r) { return r == 1 && p.z > 0 ? vec3(p.x, p.y + .02f, p.z * .3f) : p; });
}
void topknot(Kit& k, const Look& L) {
  k.pen(L.hair, .3f);
  k.ball({0, 1.87, -.05}, {.058f, .05f, .058f}, 6, 3, L.hair, L.hair * 1.7f + .02f);
  k.pen(L.trim, .8f);
  k.cone({0, 1.81, -.03}, {0, 1.845, -.04}, .05f, .045f, 7, L.trim, L.trim);
}
void hoop(Kit& k, const Look& L) {  // a ring that carries a small lamp above the brow
  band(k, 1.675f, 1.705f, L.trim, .9f);
  vec3 before(0, 1.7f, .145f);
  for (int q = 1; q <= 6; ++q) {
    float a = rad(q * 25.f);
    vec3 next(0, 1.7f + .2f * sin(a), .02f + .125f * cos(a) + .09f * sin(a));
    k.pen(L.trim, .9f);
    k.cone(before, next, .011f, .01f, 4, L.trim, L.trim * 1.15f);
    before = next;
  }
  vec3 lamp(0, 1.85f, .2f);
  k.pen(L.trim, .8f);
  k.cone(lamp + vec3(0, .045f, 0), lamp + vec3(0, .075f, 0), .05f, .01f, 6, L.trim * .8f, L.trim);
  k.pen(hex(0xFFB65C), 0, 1.3f);
  k.ball(lamp, {.042f, .052f, .042f}, 6, 4, hex(0xFF8A3A), hex(0xFFE0A0));
}
void bellCap(Kit& k, const Look& L) {
  vec3 m = L.trim;
  float g = .9f;
  k.loft({ring(1.61f, -.01f, {.185f, .19f}, m * .45f, g), ring(1.605f, -.01f, {.205f, .21f}, m * .8f, g),
          ring(1.635f, -.01f, {.2f, .205f}, m * 1.1f, g), ring(1.69f, -.01f, {.163f, .17f}, m, g),
          ring(1.79f, -.01f, {.138f, .145f}, m * 1.05f, g), ring(1.87f, -.01f, {.1f, .105f}, m * 1.15f, g),
          ring(1.905f, -.01f, {.025f, .025f}, m * 1.2f, g)},
         9, 0, 1, vec3(0), .5f, [](vec3 p, float, int r) { return r < 4 && p.z > .05f ? p + vec3(0, .055f, 0) : p; });
  k.pen(L.main, .2f);
  k.ball({0, 1.94, -.01}, {.032f, .035f, .032f}, 6, 3, L.main * .8f, L.main * 1.4f);
}
void twoPoints(Kit& k, const Look& L) {  // a cap with two drooping points, and half a mask
  vec3 c[] = {L.main, L.dip};
  k.crease = 60;
  k.loft({ring(1.56f, -.04f, {.125f, .1f}, c[0] * .8f), ring(1.68f, -.012f, {.145f, .15f}, c[0]), ring(1.79f, -.01f, {.115f, .125f}, c[0] * 1.2f),
          ring(1.84f, -.01f, {.03f, .03f}, c[0] * 1.2f)},
         8, 0, 1, vec3(0), .5f, [](vec3 p, float, int r) { return openFace(p, r, 1, .09f); });
  k.next();
  for (int q = 0; q < 2; ++q) {
    float s = q ? 1 : -1;
    k.loft({{{s * .05f, 1.79, -.01}, {.08f, .09f}, c[q], Head, Head}, {{s * .19f, 1.88, -.02}, {.055f, .06f}, c[q] * 1.15f, Head, Head},
            {{s * .31f, 1.82, -.04}, {.035f, .04f}, c[q] * 1.1f, Head, Head}, {{s * .36f, 1.69, -.05}, {.012f, .012f}, c[q], Head, Tail, .6f}},
           6, 0, 0);
    k.next();
    k.pen(L.trim, .9f);
    k.ball({s * .365f, 1.66f, -.05f}, vec3(.028f), 5, 3, L.trim * .7f, L.trim * 1.2f);
  }
  k.pen(L.second, .3f);
  Corner a = k.corner({.0f, 1.655, .127}), b = k.corner({.1f, 1.66, .09}), d = k.corner({.09f, 1.56, .095}), e = k.corner({.0f, 1.57, .145});
  k.quad(a, e, d, b);
  k.next();
}
void cone(Kit& k, const Look& L) {  // wide and lacquered: a disc from above
  vec3 c = L.main, dark = L.leather * .6f;
  float g = .35f;
  k.loft({ring(1.665f, 0, {.2f, .2f}, dark), ring(1.655f, 0, {.33f, .33f}, dark), ring(1.66f, 0, {.335f, .335f}, L.trim, g),
          ring(1.69f, 0, {.27f, .27f}, L.trim, g), ring(1.69f, 0, {.27f, .27f}, c, g), ring(1.78f, 0, {.15f, .15f}, c * 1.2f, g),
          ring(1.9f, -.005f, {.01f, .01f}, L.trim, .8f)},
         9, 0, 0);
}
void flatCap(Kit& k, const Look& L) {  // a square board with a tassel
  band(k, 1.67f, 1.76f, L.main, 0);
  k.push(moved({0, 1.8, -.01}) * turned(45, kY) * turned(-4, kX));
  k.pen(L.main * 1.1f);
  k.box({0, 0, 0}, {.2f, .014f, .2f});
  k.pen(L.trim, .4f);
  k.ball({0, .02f, 0}, {.018f, .012f, .018f}, 5, 3, L.trim, L.trim);
  k.pop();
  k.cone({.26f, 1.8, -.02}, {.275f, 1.64, -.02}, .008f, .026f, 5, L.trim, L.trim * .7f);
}
void crescent(Kit& k, const Look& L) {  // carried behind the head, open at the top
  k.pen(L.trim, .9f);
  k.push(moved({0, 1.76, -.15}) * turned(-62, kX));
  for (int q = 0; q < 8; q++) {
    float a = rad(-35) + q * rad(31.25f), b = a + rad(31.25f), t0 = sin(q * PI / 8), t1 = sin((q + 1) * PI / 8);
    auto at = [](float r, float angle, float y) { return vec3(cos(angle) * r, y, sin(angle) * r); };
    for (float s : {-1.f, 1.f}) {
      float y = s * .012f;
      Corner A = k.corner(at(.2f - .03f * t0, a, y * t0)), B = k.corner(at(.2f - .03f * t1, b, y * t1)),
             C = k.corner(at(.21f + .08f * t1, b, 0)), D = k.corner(at(.21f + .08f * t0, a, 0));
      A.color = B.color = L.trim * .7f;
      if (s > 0)
        k.quad(A, B, C, D);
      else
        k.quad(A, D, C, B);
    }
  }
  k.pop();
  k.next();
  band(k, 1.665f, 1.71f, L.trim, .9f);
  k.pen(L.main * 1.6f + .1f, .5f, .6f);
  k.ball({0, 1.7, .15}, {.02f, .028f, .014f}, 5, 3, k.color, k.color);
}
void shavings(Kit& k, const Look& L) {  // a fan of wood shavings, crosswise
  band(k, 1.67f, 1.72f, L.leather, .2f);
  vec3 light = hex(0xE8C890), dark = hex(0xA8793F);
  for (int q = 0; q < 9; ++q) {
    float a = -76 + q * 19.f, length = .19f + .05f * ((q * 5) % 3);
    k.push(moved({0, 1.76f, .01f}) * turned(-a, kZ) * turned(q % 2 ? 14 : -10, kX));
    k.plate({{-.022f, .04f}, {-.05f, length * .6f}, {-.03f, length}}, {{.022f, .04f}, {.05f, length * .6f}, {.035f, length * .96f}}, .014f,
            mix(light, L.main, q % 3 == 1 ? .5f : 0.f), dark);
    k.pop();
  }
}
}  // namespace

bool coversHead(const Look& L) { return L.headgear == Crest; }
bool coversHair(const Look& L) {
  switch (L.headgear) {
    case Crest:
    case Horns:
    case Hood:
    case TwoPoints: return true;
    default: return false;
  }
}
void headgear(Kit& k, const Look& L) {
  switch (L.headgear) {
    case Bare: return;
    case Candles: return candles(k, L);
    case Crest: return crest(k, L);
    case Feathers: return feathers(k, L);
    case HairFan: return hairFan(k, L);
    case Horns: return horns(k, L);
    case Hood: return hood(k, L);
    case Topknot: return topknot(k, L);
    case Hoop: return hoop(k, L);
    case BellCap: return bellCap(k, L);
    case TwoPoints: return twoPoints(k, L);
    case Cone: return cone(k, L);
    case FlatCap: return flatCap(k, L);
    case Crescent: return crescent(k, L);
    case Shavings: return shavings(k, L);
  }
}
}  // namespace art
