#include "figure/parts.h"
#include <glm/gtc/matrix_transform.hpp>

namespace art {
mat4 moved(vec3 to) { return translate(mat4(1), to); }
mat4 turned(float degrees, vec3 axis) { return rotate(mat4(1), rad(degrees), axis); }

static void eye(Kit& k, const Look& L, float side) {
  auto flat = [&](vec3 a, vec3 b, vec3 c, vec3 d) {
    k.quad(k.corner(a), k.corner(b), k.corner(c), k.corner(d));
    k.next();
  };
  vec3 e(side * .043f, 1.6f, .116f);
  k.color = hex(0x1C1A26);
  flat(e + vec3(-.013, -.02, 0), e + vec3(.013, -.02, 0), e + vec3(.016, .016, -.003), e + vec3(-.016, .016, -.003));
  k.color = L.hair * .7f;
  vec3 brow = e + vec3(0, .036, -.002);
  float tilt = side * .001f;
  flat(brow + vec3(-.022, .002 - tilt, 0), brow + vec3(.022, .002 + tilt, 0), brow + vec3(.022, .007 + tilt, -.003),
       brow + vec3(-.022, .007 - tilt, -.003));
}
// A calm face: two upright eyes, thin brows, a small nose, no mouth.
static void face(Kit& k, const Look& L, float width, vec3 dark) {
  vec3 skin = L.skin;
  k.crease = 80;
  k.loft({{{0, 1.478, .022}, {.05f, .052f}, dark, Head, Head},
          {{0, 1.51, .018}, {.08f * width, .084f}, skin, Head, Head, 1, .15f},
          {{0, 1.58, .006}, {.107f * width, .112f}, skin, Head, Head, 1, .15f},
          {{0, 1.66, 0}, {.115f, .12f}, skin, Head, Head},
          {{0, 1.76, -.005}, {.09f, .1f}, skin * .95f, Head, Head}},
         8, 1, L.headgear == Hood, vec3(0), .5f);
  k.next();
  eye(k, L, -1);
  eye(k, L, 1);
  k.color = mix(skin, dark, .35f);
  Corner top = k.corner({0, 1.598, .116}), left = k.corner({-.015, 1.556, .116}), right = k.corner({.015, 1.556, .116}),
         tip = k.corner({0, 1.56, .14});
  k.tri(top, left, tip);
  k.tri(top, tip, right);
  k.tri(left, right, tip);
  k.next();
}
Shape head(const Look& L) {
  Kit k;
  k.bone = {Head, Head, 1};
  float width = L.female ? .95f : 1;
  vec3 dark = L.skin * vec3(.78f, .62f, .6f);
  k.loft({{{0, 1.40, -.02}, {.06f * width, .058f * width}, dark, Neck, Chest, .5f},
          {{0, 1.5, -.005}, {.052f * width, .055f * width}, dark, Neck, Head, .4f}},
         7, 0, 0);
  k.next();
  // The camera shortens legs, so heads carry the figure: a little too large.
  k.push(moved({0, 1.46, 0}) * scale(mat4(1), vec3(1.13f)) * moved({0, -1.46, 0}));
  if (!coversHead(L)) face(k, L, width, dark);
  if (!coversHair(L)) hair(k, L);
  k.crease = 35;
  headgear(k, L);
  return k.finish();
}

void hair(Kit& k, const Look& L) {
  if (L.hairStyle == Hair::Bald) return;
  vec3 h = L.hair, light = h * 1.7f + .02f;
  k.crease = 60;
  k.loft({{{0, 1.52f, -.045}, {.1f, .085f}, h * .7f, Head, Head, 1, .25f},
          {{0, 1.67, -.012}, {.134f, .138f}, h, Head, Head, 1, .3f},
          {{0, 1.775, -.005}, {.108f, .12f}, light, Head, Head, 1, .35f},
          {{0, 1.83, -.015}, {.035f, .045f}, light, Head, Head, 1, .35f}},
         8, 0, 1, vec3(0), .5f, [](vec3 p, float, int ring) {
           return ring < 1 && p.z > 0 ? vec3(p.x, p.y + .09f, p.z * .2f) : p;  // the face stays free
         });
  k.next();
  auto lock = [&](vec3 a, vec3 b, vec3 c, float r, int bone) {
    k.loft({{a, {r * .8f, r * .6f}, light, Head, bone, .7f, 0, .3f},
            {mix(a, b, .55f), {r * 1.15f, r * .8f}, h, Head, bone, .3f, 0, .3f},
            {b, {r * .8f, r * .6f}, h, bone, bone, 1, 0, .3f},
            {c, {.006f, .006f}, h * .8f, bone, bone, 1, 0, .2f}},
           4, 0, 0);
    k.next();
  };
  if (L.hairStyle == Hair::Ponytail) lock({0, 1.76, -.12}, {0, 1.55, -.24}, {.02, 1.25, -.24}, .055f, Tail);
  if (L.hairStyle == Hair::SideLocks)
    for (float s : {-1.f, 1.f}) lock({s * .1f, 1.66, -.03}, {s * .125f, 1.46, .02}, {s * .11f, 1.3, .06}, .038f, Tail);
  if (L.hairStyle == Hair::Short)
    for (int q = 0; q < 3; q++)
      lock({-.06f + q * .05f, 1.79, .06}, {-.085f + q * .06f, 1.745, .13}, {-.1f + q * .075f, 1.69, .145}, .03f, Head);
}
}  // namespace art
