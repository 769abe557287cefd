// What a figure wears between neck and hips, with the skirts that hang from there.
#include "figure/parts.h"

namespace art {
namespace {
struct Body {  // women: narrower shoulders, waist and arms on the same skeleton
  float waist, shoulders, hips, arms, bulk;
  explicit Body(const Look& L)
      : waist(L.female ? .86f : 1), shoulders(L.female ? .93f : 1), hips(L.female ? 1.02f : 1), arms(L.female ? .87f : 1),
        bulk(L.outfit == Heavy ? 1.14f : L.outfit == Plate ? 1.06f : 1) {}
};
vec3 clothOf(const Look& L) { return L.armoured() ? L.metal : L.outfit == Wraps ? L.second : L.main; }
// Above 0 only for armour; trunk also reads it as the sign to crease at 38 and, for men, to give
// the chest a keel.
float glossOf(const Look& L) { return L.armoured() ? .85f : 0; }

// openFront is the angle of the gap in front, in radians. edge may be null for a plain hem;
// otherwise it points at a colour of the Look, which must live until add returns.
struct Skirt {
  float top, low;
  vec2 waist, hem;
  vec3 above, below;
  int pleats, rows;
  float openFront = 0;
  const vec3* edge = nullptr;
};
// Front and back follow the tab bones, the sides the thighs.
void add(Kit& k, const Skirt& s) {
  // With an edge the cloth stops at .9 of its length and a second sheet of one row covers the last
  // tenth, so the two colours meet in a sharp line.
  float cut = s.edge ? .9f : 1;
  for (int hem = 0; hem < (s.edge ? 2 : 1); hem++) {
    k.next();
    k.crease = 60;
    k.sheet(s.pleats, hem ? 1 : s.rows, [&](float u, float v) {
      // Goes round from the middle of the front, where sin(a) is 1. The coat's gap of 1.1 reaches
      // .55 to either side of it.
      float a = -(u * (2 * PI - s.openFront) + s.openFront / 2) + PI / 2, t = hem ? mix(cut, 1.f, v) : v * cut;
      vec2 r = mix(s.waist, s.hem, std::pow(t, .85f)) * (1 + .04f * t * std::cos(a * s.pleats / 2)) + (hem ? .004f : 0);
      Corner c = k.corner({cos(a) * r.x, mix(s.top, s.low, t), sin(a) * r.y});
      bool odd = k.cellU & 1;  // one colour a pleat, so that brass does not bleed into cloth
      c.color = hem ? (odd ? *s.edge : *s.edge * vec3(1.25f, 1.3f, 1.5f)) : mix(s.above, s.below, t) * (odd ? 1.f : .86f);
      // hold is the share of Hips: 1 at the waist, .1 at the hem. The sides keep at least .35, so
      // they follow a thigh less than the front follows its tab. The front, above .55, takes in
      // about 113 degrees.
      float front = sin(a), hold = mix(.1f, 1.f, 1 - t);
      if (front > .55f)
        c.bones = {Hips, TabF, hold};
      else if (front < -.55f)
        c.bones = {Hips, TabB, hold};
      else
        c.bones = {Hips, float(cos(a) > 0 ? ThighL : ThighR), mix(.35f, 1.f, 1 - t)};
      return c;
    });
  }
  k.next();
}
void cape(Kit& k, const Look& L) {
  k.next();
  k.crease = 60;
  k.sheet(4, 4, [&](float u, float v) {
    float x = (u - .5f) * 2, width = mix(.17f, .36f, std::pow(v, .8f));
    // The hem is round: at v = 1 the middle comes down to y = .23, the corners to .29.
    float y = 1.43f - v * 1.14f - (1 - std::abs(x)) * .06f * v;
    // Armour sets the cape further back from the start; x * x brings its sides forwards near the
    // top, and the cosine folds it towards the hem.
    float z = (L.armoured() ? -.165f : -.13f) - (L.outfit == Heavy ? .15f : .11f) * v + .06f * x * x * (1 - v) -
              .025f * std::cos(x * 5) * v;
    Corner c = k.corner({x * width, y, z});
    c.color = mix(L.main * 1.15f, L.dip, v * v) * (k.cellU & 1 ? 1.f : .88f);
    // The bones are first, second and the share of the first. v = 0 gives .3 of Cape1 and the rest
    // Chest; v = .25 has t = .75 and takes .25 of Cape2; v = .5 has t = 1.5 and takes half of
    // Cape2; v = 1 is all Cape3, where min keeps bone at 2.
    float t = v * 3;
    int bone = std::min(int(t), 2);
    float f = t - bone;
    c.bones = bone ? vec3(Cape1 + bone, Cape1 + bone - 1, f) : f > .5f ? vec3(Cape2, Cape1, f - .5f) : vec3(Cape1, Chest, f < .2f ? .3f : 1.f);
    return c;
  });
  k.next();
}
void trunk(Kit& k, const Look& L, const Body& b) {
  vec3 c = clothOf(L), under = L.armoured() ? L.main * .7f : c * .8f, belt = L.leather;
  vec3 neck = L.outfit == Robe || L.outfit == Coat ? L.trim : c;
  float g = glossOf(L), wide = b.bulk;
  k.crease = g > 0 ? 38 : 60;
  // Rings go upwards. Two at one height, as at .985 and 1.035, change colour and radius at once
  // instead of blending; the belt is such a step out and in again. The bones pass from Hips over
  // Spine and Chest to Neck, so that a bend is spread over the rings.
  k.loft({{{0, .93, 0}, {.155f * b.hips, .118f}, under, Hips, Hips},
          {{0, .985, 0}, {.15f * b.hips, .115f}, under, Hips, Spine, .8f},
          {{0, .985, 0}, {.158f * b.hips, .123f}, belt, Hips, Spine, .8f, 0, .3f},
          {{0, 1.035, -.005}, {.148f * b.waist, .115f}, belt * 1.2f, Hips, Spine, .5f, 0, .3f},
          {{0, 1.035, -.005}, {.14f * b.waist, .108f}, c * .85f, Hips, Spine, .5f, 0, g},
          {{0, 1.13, -.008}, {.15f * b.waist * wide, .118f * wide}, c, Spine, Chest, .6f, .1f, g},
          {{0, 1.25, -.01}, {.188f * b.shoulders * wide, .136f * wide}, c * 1.08f, Chest, Chest, 1, .2f, g},
          {{0, 1.36, -.016}, {.175f * b.shoulders, .115f * wide}, c * 1.12f, Chest, Chest, 1, .2f, g},
          {{0, 1.455, -.022}, {.072f, .07f}, neck, Chest, Neck, .5f, 0, g}},
         8, 0, 0, vec3(0), .5f, [&](vec3 p, float, int ring) {
           // Rings are counted from 0, so 5 and 6 are those at 1.13 and 1.25; a ring put in below
           // them shifts these numbers.
           if (ring >= 5 && ring <= 6 && p.z > .05f) p.z += L.female ? .022f : g > 0 ? .03f : .008f;  // chest, keel of a cuirass
           return p;
         });
  k.next();
}
// The bones of the right arm lie 5 after those of the left, so adding o turns a left name into its
// right twin.
void sleeve(Kit& k, const Look& L, const Body& b, int right) {
  int o = right * 5;
  vec3 shoulder = figureBones().at[ArmL + o], d = armDir(right ? -1 : 1);
  vec3 c = L.armoured() ? L.main * .75f : L.outfit == Wraps ? L.skin : L.outfit == Coat ? L.second * .9f : clothOf(L);
  auto ring = [&](float along, float r, vec3 color, int bone, int other, float weight) {
    return Ring{shoulder + d * along, vec2(r * b.arms * 1.1f), color, bone + o, other + o, weight};
  };
  // The rings at .25 and .295 lie on both sides of the elbow and share ArmL and ForeL the opposite
  // way, .65 to .35, so that the bend stays round.
  vector<Ring> r = {ring(-.055f, .05f, c, ClavL, ClavL, 1), ring(0, .069f, c * 1.1f, ArmL, ClavL, .6f),
                    ring(.1f, .066f, c * 1.05f, ArmL, ArmL, 1), ring(.25f, .05f, c * .9f, ArmL, ForeL, .65f),
                    ring(.295f, .05f, c * .95f, ForeL, ArmL, .65f)};
  if (L.outfit == Robe)  // wide, with a brass edge and a dark inside
    r.insert(r.end(), {ring(.49f, .1f, c * .9f, ForeL, HandL, .85f), ring(.49f, .1f, L.trim, ForeL, HandL, .85f),
                       ring(.515f, .102f, L.trim, ForeL, HandL, .8f), ring(.49f, .04f, c * .3f, ForeL, ForeL, 1)});
  else
    r.push_back(ring(.5f, .036f, c * .9f, ForeL, HandL, .7f));
  k.crease = 60;
  k.loft(r, 5, 0, 0, kZ);
  k.next();
}
void pauldron(Kit& k, const Look& L, int right) {  // two nested shells that stand off the shoulder
  int o = right * 5, collar = ClavL + o, arm = ArmL + o;
  float x = right ? -1 : 1, r = .104f * (L.outfit == Heavy ? 1.3f : 1.05f), inner = r * .92f;
  vec3 a = figureBones().at[arm] + vec3(x * .035f, .035f, 0), out = normalize(vec3(x * .75f, -.65f, 0));
  vec3 below = a + vec3(x * .055f, -.045f, 0), down = normalize(vec3(x * .75f, -.85f, 0)), top = L.metal * 1.1f;
  k.crease = 32;
  k.loft({{a - out * .04f, {r * .5f, r * .55f}, top, collar, arm, .5f, 0, .9f},
          {a + out * .05f, {r, r * 1.1f}, top * .95f, collar, arm, .45f, 0, .9f},
          {a + out * .055f, {r * 1.04f, r * 1.15f}, L.trim, collar, arm, .45f, 0, .9f},
          {a + out * .08f, {r * 1.06f, r * 1.17f}, L.trim, collar, arm, .45f, 0, .9f}},
         6, 0, 0, kZ);
  k.next();
  // The rim of this lower shell goes .8 with the arm, the upper shell's only .55, so the two shift
  // against each other when the arm is raised.
  k.loft({{below - down * .01f, {inner * .8f, inner * .85f}, L.trim, collar, arm, .45f, 0, .9f},
          {below + down * .07f, {inner, inner * 1.1f}, L.trim * .8f, arm, collar, .8f, 0, .9f}},
         6, 0, 0, kZ);
  k.next();
}
void mantle(Kit& k, const Look& L) {  // over one shoulder only: asymmetry makes a class readable
  vec3 at = figureBones().at[ArmL] + vec3(0, .03f, 0), out = normalize(vec3(.6f, -.8f, 0)), c = L.main;
  k.crease = 32;
  k.loft({{at - out * .07f, {.05f, .06f}, c * 1.3f, ClavL, ArmL, .8f},
          {at, {.1f, .115f}, c * 1.2f, ClavL, ArmL, .6f},
          {at + out * .12f, {.11f, .13f}, c, ArmL, ArmL, 1},
          {at + out * .125f, {.115f, .135f}, L.trim, ArmL, ArmL, 1},
          {at + out * .15f, {.115f, .135f}, L.trim, ArmL, ArmL, 1}},
         6, 1, 0, kZ);
  k.next();
}
// A strip of cloth in front that follows the front tab bone.
void strip(Kit& k, float x, vec2 width, vec2 height, vec2 depth, float free, const std::function<vec3(float)>& color) {
  k.sheet(1, 3, [&](float u, float v) {
    Corner c = k.corner({x + (.5f - u) * mix(width.x, width.y, v), mix(height.x, height.y, v), mix(depth.x, depth.y, std::pow(v, .8f))});
    // With free = 1 the strip lets go of Hips only at its low end, with 2 already halfway; a rest
    // of .08 stays.
    c.bones = {Hips, TabF, mix(1.f, .08f, std::min(1.f, v * free))};
    c.color = color(v);
    return c;
  });
  k.next();
}
void robe(Kit& k, const Look& L, const Body& b) {
  add(k, {1, .1f, {.158f * b.hips, .122f}, {.32f, .31f}, L.main, L.dip, 10, 3, 0, &L.trim});
  vec3 s = L.second;
  // Must lie before the skirt: at y = .2 the skirt's front is at about .292, the stole at .312.
  strip(k, 0, {.1f, .16f}, {1, .2f}, {.132f, .312f}, 1, [&](float v) { return s * mix(1.f, .8f, v); });  // a stole
  k.loft({{{0, 1.34, -.014}, {.2f * b.shoulders, .138f}, s, Chest, Chest},
          {{0, 1.42, -.02}, {.125f * b.shoulders, .105f}, s * 1.1f, Chest, Chest},
          {{0, 1.46, -.022}, {.078f, .076f}, L.trim, Chest, Neck, .5f}},
         8, 0, 0, vec3(0), .5f);
  k.next();
}
void sash(Kit& k, const Look& L, const Body& b) {
  k.next();
  k.loft({{{0, 1.02, 0}, {.16f * b.waist, .128f}, L.main * .8f, Hips, Spine, .6f},
          {{0, 1.1, 0}, {.155f * b.waist, .124f}, L.main, Spine, Spine}},
         8, 0, 0, vec3(0), .5f);
  k.next();
  // Two ends of unequal length, down to .5 and .4. Only corners at the very end get the trim, so
  // it fades in over the last cell.
  for (int end = 0; end < 2; end++)
    strip(k, end ? -.03f : .07f, {.07f, .1f}, {1.04f, .5f - end * .1f}, {.125f, .175f}, 1,
          [&](float v) { return v > .99f ? L.trim : L.main * mix(1.f, .7f, v); });
}
void tassets(Kit& k, const Look& L, const Body& b) {  // plates around the hips, a cloth in front, a badge on the chest
  float wide = L.outfit == Heavy ? 1.15f : 1;
  add(k, {1, .7f, vec2(.16f * b.hips, .126f) * wide, vec2(.235f, .2f) * wide, L.metal, L.metal * .8f, L.outfit == Heavy ? 7 : 8, 1, 0, &L.trim});
  // cellV 2 is the last of strip's three rows: the whole row is trim, with a sharp edge.
  strip(k, 0, {.13f, .17f}, {1, .4f}, vec2(.152f, .31f) * wide, 2,
        [&](float v) { return k.cellV == 2 ? L.trim : L.main * mix(1.15f, .85f, v); });
  k.pen(L.trim, .9f);
  k.bone = {Chest, Chest, 1};
  // The badge is built around 0 and moved to the chest, .02 further out for Heavy, whose trunk is
  // thicker.
  k.push(moved({0, 1.26, L.outfit == Heavy ? .186 : .166}));
  k.plate({{-.004f, -.07f}, {-.05f, 0}, {-.004f, .06f}}, {{.004f, -.07f}, {.05f, 0}, {.004f, .06f}}, .016f, L.trim * .8f, L.trim * 1.2f);
  k.pop();
}
void beltLamp(Kit& k, const Look& L, const Body& b) {  // everybody carries one; it tells people from monsters in the dark
  k.crease = 50;
  k.bone = {Hips, Hips, 1};
  k.pen(hex(0xFFB65C), 0, 1.2f);
  k.ball({.185f * b.hips, .9, .05}, {.042f, .055f, .042f}, 4, 2, hex(0xFF8A3A), hex(0xFFD08A));
  k.loft({{{.182f * b.hips, .925, .05}, vec2(.036f), L.trim, Hips, Hips, 1, 0, .8f},
          {{.17f * b.hips, .98, .05}, vec2(.006f), L.trim, Hips, Hips, 1, 0, .8f}},
         4, 0, 0);
  k.next();
}
}  // namespace

Shape armor(const Look& L) {
  Kit k;
  Body b(L);
  trunk(k, L, b);
  for (int right = 0; right < 2; right++) {
    sleeve(k, L, b, right);
    if (L.armoured()) pauldron(k, L, right);
  }
  // Nearly the belt's radii: the skirts that use it begin at y = 1, within the belt's height of
  // .985 to 1.035.
  vec2 waist(.158f * b.hips, .122f);
  switch (L.outfit) {
    case Linen: add(k, {1, .72f, waist, {.2f, .17f}, L.main * .9f, L.main * .75f, 8, 2}); break;
    case Robe: robe(k, L, b); break;
    case Coat:
      mantle(k, L);
      add(k, {1, .56f, waist, {.25f, .225f}, L.main, L.dip, 8, 2, 1.1f, &L.trim});
      break;
    case Wraps: sash(k, L, b); break;
    case Plate:
    case Heavy: tassets(k, L, b); break;
  }
  beltLamp(k, L, b);
  if (L.cape) cape(k, L);
  return k.finish();
}
}  // namespace art
