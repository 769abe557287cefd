// Weapons stand along +y with the grip at the origin; what the other hand holds faces +z.
#include "figure/parts.h"

namespace art {
namespace {
const vec3 kBlade = hex(0xD5DCE0), kBladeEdge = kBlade * .55f;

void shaft(Kit& k, const Look& L, float low, float high, float thick = .018f) {
  k.cone({0, low, 0}, {0, high, 0}, thick, thick * .92f, 6, L.leather * .7f, L.leather);
}
void blade(Kit& k, const Look& L, float size, float wide) {
  vec3 steel = L.outfit == Plate && L.headgear == HairFan ? hex(0x9FE0D8) : kBlade;  // the glazier's is glass
  k.cone({0, -.1f * size, 0}, {0, .07f, 0}, .018f, .018f, 6, L.leather * .8f, L.leather);
  k.pen(L.trim, .9f);
  k.ball({0, -.12f * size, 0}, vec3(.03f), 6, 4, L.trim * .7f, L.trim);
  k.push(moved({0, .08, 0}));
  k.plate({{-.02f, -.02f}, {-.1f * wide, .03f}, {-.13f * wide, .075f}}, {{.02f, -.035f}, {0, -.01f}, {-.09f * wide, .05f}}, .022f,
          L.trim, L.trim * 1.1f);
  k.plate({{-.02f, -.035f}, {0, -.01f}, {.09f * wide, .05f}}, {{.02f, -.02f}, {.1f * wide, .03f}, {.13f * wide, .075f}}, .022f, L.trim,
          L.trim * 1.1f);
  k.pop();
  k.pen(steel, .95f, steel == kBlade ? 0 : .25f);
  k.plate({{-.03f * wide, .08f}, {-.036f * wide, .3f * size}, {-.05f * wide, .62f * size}, {-.045f * wide, .72f * size}, {.01f, .88f * size}},
          {{.03f * wide, .08f}, {.03f * wide, .3f * size}, {.034f * wide, .62f * size}, {.03f * wide, .72f * size}, {.012f, .88f * size}},
          .016f, steel, steel * .55f);
}
void spear(Kit& k, const Look& L) {
  shaft(k, L, -.75f, .95f);
  k.pen(kBlade, .95f);
  k.plate({{-.015f, .93f}, {-.075f, 1.04f}, {-.03f, 1.18f}, {0, 1.42f}}, {{.015f, .93f}, {.075f, 1.04f}, {.03f, 1.18f}, {0, 1.42f}}, .02f,
          kBlade, kBladeEdge);
  k.pen(L.main);
  k.plate({{-.03f, .94f}, {-.09f, .84f}, {-.05f, .72f}}, {{.03f, .94f}, {0, .84f}, {-.04f, .72f}}, .01f, L.main * 1.2f, L.main);
  k.pen(L.trim, .9f);
  k.ball({0, -.77, 0}, {.028f, .04f, .028f}, 5, 3, L.trim, L.trim);
}
void axe(Kit& k, const Look& L) {
  shaft(k, L, -.28f, .68f, .02f);
  k.pen(kBlade, .95f);
  k.push(moved({0, .52, 0}));
  k.plate({{0, -.07f}, {-.06f, -.09f}, {-.15f, -.17f}, {-.2f, -.05f}}, {{0, .07f}, {-.06f, .08f}, {-.13f, .17f}, {-.205f, .06f}}, .03f,
          kBlade, kBladeEdge);
  k.plate({{0, -.05f}, {.06f, -.04f}, {.16f, .03f}}, {{0, .05f}, {.06f, .04f}, {.165f, .04f}}, .025f, kBlade, kBladeEdge);
  k.pop();
}
void pick(Kit& k, const Look& L) {
  shaft(k, L, -.25f, .6f, .02f);
  k.pen(kBladeEdge, .8f);
  k.push(moved({0, .55, 0}));
  for (float s : {-1.f, 1.f})
    k.plate({{0, -.035f}, {s * .16f, -.02f}, {s * .3f, -.1f}}, {{0, .035f}, {s * .17f, .025f}, {s * .305f, -.09f}}, .026f, kBlade, kBladeEdge);
  k.pop();
}
void mace(Kit& k, const Look& L) {  // the clapper of a bell
  shaft(k, L, -.2f, .56f);
  k.pen(L.trim, .9f);
  k.ball({0, .62, 0}, {.075f, .105f, .075f}, 8, 5, L.trim * .6f, L.trim * 1.15f);
  k.cone({0, .72, 0}, {0, .79, 0}, .03f, .018f, 6, L.trim, L.trim * 1.2f);
  k.cone({0, .5, 0}, {0, .53, 0}, .04f, .045f, 8, L.trim * .8f, L.trim);
}
void staff(Kit& k, const Look& L, float low, float top) {  // an open ring with a floating stone
  shaft(k, L, low, top - .16f, .019f);
  k.pen(L.trim, .9f);
  vec3 center(0, top, 0);
  for (int q = 0; q < 8; q++) {
    float a = rad(-70 + q * 32.f), b = a + rad(32);
    k.cone(center + vec3(cos(a), sin(a), 0) * .13f, center + vec3(cos(b), sin(b), 0) * .13f, .018f - q * .001f, .017f - q * .001f, 4,
           L.trim, L.trim * 1.1f);
  }
  k.pen(L.main * 2.2f + .15f, .4f, 1);
  k.ball(center, {.05f, .085f, .05f}, 5, 4, k.color * .7f, k.color);
}
void rod(Kit& k, const Look& L) {  // short, with a bell at its end
  shaft(k, L, -.12f, .36f, .016f);
  k.pen(L.trim, .9f);
  k.cone({0, .36, 0}, {0, .44, 0}, .075f, .03f, 8, L.trim * .7f, L.trim * 1.15f);
  k.pen(L.main * 2.f + .12f, .3f, 1);
  k.ball({0, .35, 0}, vec3(.03f), 5, 3, k.color, k.color);
}
void bow(Kit& k, const Look& L) {
  vector<Ring> r;
  for (int q = 0; q <= 10; q++) {
    float t = q / 5.f - 1, bend = .2f * (1 - t * t) - .1f * std::pow(std::abs(t), 6.f) + .06f * std::pow(std::abs(t), 3.f);
    vec3 wood = std::abs(t) < .25f ? L.leather * .7f : mix(L.leather * 1.4f, L.trim, std::abs(t));
    r.push_back({{0, t * .62f, bend - .2f}, vec2(.021f * (1.25f - std::abs(t) * .8f)), wood, 0, 0, 1, 0, .3f});
  }
  k.loft(r, 5, 1, 1, kX);
  k.pen(hex(0xEFE6D0), 0, .2f);
  k.cone({0, -.6, -.23}, {0, .6, -.23}, .004f, .004f, 3, k.color, k.color);
  k.pen(L.trim, .8f);
  for (float s : {-1.f, 1.f}) {
    k.push(moved({0, s * .3f, -.02}) * turned(90, kY) * turned(s > 0 ? -25 : 205, kZ));
    k.plate({{-.02f, 0}, {-.05f, .1f}, {-.01f, .24f}}, {{.02f, 0}, {.01f, .1f}, {0, .24f}}, .01f, L.trim, L.trim * .8f);
    k.pop();
  }
}
void crossbow(Kit& k, const Look& L) {
  k.pen(L.leather, .2f);
  k.box({0, .18, .03}, {.025f, .28f, .03f}, .8f);
  k.pen(kBladeEdge, .8f);
  for (float s : {-1.f, 1.f})
    k.plate({{0, .38f}, {s * .16f, .36f}, {s * .3f, .24f}}, {{0, .43f}, {s * .17f, .4f}, {s * .31f, .26f}}, .02f, kBlade, kBladeEdge);
  k.pen(hex(0xEFE6D0), 0, .2f);
  for (float s : {-1.f, 1.f}) k.cone({s * .3f, .25f, .03f}, {0, .08f, .05f}, .004f, .004f, 3, k.color, k.color);
}
void gun(Kit& k, const Look& L) {
  k.pen(L.leather, .2f);
  k.box({0, 0, 0}, {.022f, .06f, .03f}, .9f);
  k.loft({{{0, -.06, .05}, {.03f, .035f}, L.leather, 0, 0, 1, .4f, .2f},
          {{0, .1, .05}, {.034f, .04f}, L.leather * 1.2f, 0, 0, 1, .4f, .2f},
          {{0, .1, .05}, {.028f, .028f}, L.trim, 0, 0, 1, 0, .9f},
          {{0, .36, .05}, {.03f, .03f}, L.trim, 0, 0, 1, 0, .9f},
          {{0, .42, .05}, {.055f, .055f}, L.trim * 1.2f, 0, 0, 1, 0, .9f},
          {{0, .41, .05}, {.03f, .03f}, L.main * 2.f, 0, 0, 1, 0, 0, 1}},
         8);
  k.pen(L.main * 2.f + .1f, .3f, .9f);
  k.ball({0, .12, .1}, {.03f, .045f, .03f}, 6, 4, k.color, k.color);
}
void hooks(Kit& k, const Look&) {  // three bent claws over the knuckles
  for (int q = 0; q < 3; q++) {
    k.pen(kBlade, .95f);
    k.push(moved({0, .03, -.03f + q * .03f}) * turned(90, kY));
    k.plate({{-.012f, 0}, {-.02f, .12f}, {.03f, .27f}}, {{.012f, 0}, {.01f, .12f}, {.03f, .275f}}, .008f, kBlade, kBladeEdge);
    k.pop();
  }
}
void shield(Kit& k, const Look& L) {  // a tall leaf
  vector<vec2> left, right, innerLeft, innerRight;
  for (int q = 0; q <= 6; q++) {
    float y = -.36f + q * .11f, t = (y + .34f) / .64f;
    float w = q == 0 ? .01f : .03f + .22f * std::pow(std::sin(PI * clamp(t * .82f + .1f, 0.f, 1.f)), .8f);
    left.push_back({-w, y});
    right.push_back({w, y});
    innerLeft.push_back({-w * .82f, y * .86f});
    innerRight.push_back({w * .82f, y * .86f});
  }
  k.pen(L.trim, .9f);
  k.push(moved({0, 0, .05}));
  k.plate(left, right, .05f, L.trim, L.trim * .8f);
  k.pop();
  k.pen(L.main, .25f);
  k.push(moved({0, 0, .064}));
  k.plate(innerLeft, innerRight, .055f, L.main * 1.1f, L.main * .85f);
  k.pop();
  k.pen(L.metal, .95f);
  k.ball({0, .03, .12}, {.06f, .06f, .035f}, 8, 4, L.metal * .8f, L.metal * 1.2f);
}
void book(Kit& k, const Look& L) {
  k.pen(L.main, .2f);
  k.box({0, .02, .05}, {.09f, .12f, .012f});
  k.box({0, .02, .1}, {.09f, .12f, .008f});
  k.pen(L.second);
  k.box({.005f, .02, .075}, {.08f, .11f, .02f});
  k.pen(L.trim, .9f, .3f);
  k.box({0, .02, .112}, {.03f, .03f, .006f});
}
void orb(Kit& k, const Look& L) {
  vec3 at(0, .06, .12);
  k.pen(L.main * 2.f + .12f, .5f, .9f);
  k.ball(at, vec3(.07f), 8, 6, k.color * .5f, k.color);
  k.pen(L.trim, .9f);
  auto around = [&](int q) {
    float a = q * PI / 4;
    return at + vec3(cos(a) * .11f, .03f * cos(a), sin(a) * .11f);
  };
  for (int q = 0; q < 8; q++) k.cone(around(q), around(q + 1), .008f, .008f, 3, L.trim, L.trim);
}
}  // namespace

Shape weapon(const Look& L) {
  Kit k;
  k.crease = 30;
  switch (L.weapon) {
    case NoWeapon: break;
    case Sword: blade(k, L, 1, 1.1f); break;
    case Greatsword: blade(k, L, 1.5f, 1.45f); break;
    case Knife: blade(k, L, .55f, .8f); break;
    case Spear: spear(k, L); break;
    case Bow: bow(k, L); break;
    case Crossbow: crossbow(k, L); break;
    case Staff: staff(k, L, -.62f, .88f); break;
    case Rod: rod(k, L); break;
    case Gun: gun(k, L); break;
    case Axe: axe(k, L); break;
    case Pick: pick(k, L); break;
    case Mace: mace(k, L); break;
    case Hooks: hooks(k, L); break;
  }
  return k.finish();
}
Shape offHand(const Look& L) {
  Kit k;
  k.crease = 30;
  if (L.off == Shield) shield(k, L);
  if (L.off == Book) book(k, L);
  if (L.off == Orb) orb(k, L);
  return k.finish();
}
}  // namespace art
