// Wings and cloaks: skinned to the wing and cape bones.
#include "gear/gear.h"

using namespace palette;

namespace {
struct WingStyle {
  Paint arm, inner, outer;  // feathers change their colour from the body outwards
  i32 feathers = 8;
  f32 longest = 0.78f, shortest = 0.42f, wide = 1;
  bool membrane = false;  // cloth between ribs in place of feathers
  f32 ring = 0;           // radius of a split ring behind the shoulders
};

Bind wingBind(bool tip) { return {tip ? u8(bone::WingTipLeft) : u8(bone::WingLeft), bone::WingLeft, 1}; }

void makeWings(Kit& k, const WingStyle& w) {
  k.crease = 30;
  k.mirrored([&] {
    k.isMark = true;
    vec3 root = figureJoint(bone::WingLeft), joint = figureJoint(bone::WingTipLeft), end = joint + vec3(0.42f, 0.02f, -0.06f);
    k.loft({{root, vec2(0.03f), w.arm * 0.7f, wingBind(false)},
            {mix(root, joint, 0.5f) + vec3(0, 0.04f, 0), vec2(0.028f), w.arm, wingBind(false)},
            {joint, vec2(0.026f), w.arm * 1.1f, {bone::WingTipLeft, bone::WingLeft, 0.5f}},
            {end, vec2(0.008f), w.arm * 1.2f, wingBind(true)}},
           {.sides = 5, .start = true, .end = true});
    k.isMark = false;
    struct Rib {
      vec3 from, to;
      Bind bind;
      Paint paint;
    };
    std::vector<Rib> ribs;
    for (i32 i = 0; i < w.feathers; ++i) {
      f32 t = f32(i) / f32(w.feathers - 1);
      bool outer = t > 0.4f;
      vec3 from = outer ? mix(joint, end, (t - 0.4f) / 0.6f) : mix(root, joint, 0.35f + t / 0.4f * 0.65f);
      f32 length = mix(w.shortest, w.longest, t) * (i == w.feathers - 1 ? 0.85f : 1),
          turn = mix(172.f, 112.f, t * t * 0.6f + t * 0.4f);
      mat4 place = move(from + vec3(0, 0, -0.008f * f32(i))) * turnY(-12) * turnZ(-turn) * turnX(14);
      Paint c = mix(w.inner, w.outer, t);
      ribs.push_back({from, pointOf(place, {0, length, 0}), wingBind(outer), c});
      if (w.membrane) continue;
      k.bind = wingBind(outer);
      k.within(place, [&] {
        k.plate({{-0.03f, 0}, {-0.095f * w.wide, length * 0.5f}, {0, length}},
                {{0.03f, 0}, {0.085f * w.wide, length * 0.45f}, {0.001f, length * 0.98f}}, 0.014f, c, c * 0.55f);
      });
    }
    if (!w.membrane) return;
    for (size_t i = 0; i < ribs.size(); ++i) {
      const Rib& r = ribs[i];
      k.loft({{r.from, vec2(0.012f), w.arm, r.bind}, {r.to, vec2(0.005f), w.arm * 1.2f, r.bind}}, {.sides = 3});
      if (i + 1 == ribs.size()) break;
      const Rib& n = ribs[i + 1];
      k.sheet(1, 3, Kit::Both, [&](f32 u, f32 v, ivec2) {
        vec3 at = mix(mix(r.from, r.to, v), mix(n.from, n.to, v), u);
        if (v > 0.99f) at = mix(at, mix(r.from, n.from, u), 0.08f);
        Point p = k.point(at);
        p.bind = u < 0.5f ? r.bind : n.bind;
        p.paint = mix(r.paint, n.paint, u) * (0.75f + 0.4f * v) * (i % 2 ? 1.f : 0.86f);
        return p;
      });
    }
  });
  k.isMark = true;
  if (w.ring > 0) {
    std::vector<Ring> ring;
    for (i32 i = 0; i <= 12; ++i) {
      f32 t = f32(i) / 12;
      vec2 c = onCircle(rad(-235 + t * 290)) * w.ring;
      ring.push_back({{c.x, 1.42f + c.y, -0.24f}, vec2(0.012f + 0.022f * std::sin(kPi * t)), w.arm, {bone::Chest}});
    }
    k.loft(ring, {.sides = 5, .start = true, .end = true, .axis = {0, 0, 1}});
  }
  k.isMark = false;
}

void reedWings(Kit& k) {
  makeWings(k, {.arm = Paint(straw.dip),
                .inner = Paint(straw.main),
                .outer = Paint(moss.dip),
                .feathers = 9,
                .longest = 0.7f,
                .wide = 0.5f});
}
void fanWings(Kit& k) {
  makeWings(k, {.arm = brass,
                .inner = Paint(indigo.main * 1.2f),
                .outer = Paint(rgb(0xE3D3B4)),
                .feathers = 7,
                .longest = 0.66f,
                .membrane = true});
}
void heronWings(Kit& k) {
  makeWings(k, {.arm = Paint(rgb(0x8C97A4)), .inner = Paint(rgb(0xE6E2D8)), .outer = Paint(rgb(0x55657C))});
}
void kiteWings(Kit& k) {
  makeWings(k, {.arm = Paint(rgb(0x6B4E3B)),
                .inner = Paint(madder.main * 1.2f),
                .outer = Paint(saffron.main),
                .feathers = 6,
                .longest = 0.85f,
                .membrane = true});
}
void ringfallWings(Kit& k) {
  makeWings(k, {.arm = Paint(rgb(0xA79A90), 0.3f),
                .inner = Paint(rgb(0xBDB2A8), 0.2f),
                .outer = Paint(rgb(0xFFB46A), 0.2f, 0.3f),
                .longest = 0.82f,
                .ring = 0.3f});
}
void wickCrownWings(Kit& k) {
  makeWings(k, {.arm = brass,
                .inner = Paint(rgb(0xF0E6D0)),
                .outer = Paint(rgb(0xFF9A45), 0, 0.7f),
                .feathers = 9,
                .longest = 0.86f,
                .wide = 0.75f});
}
void overeaveWings(Kit& k) {
  makeWings(k, {.arm = steel,
                .inner = Paint(rgb(0xD8E4EC)),
                .outer = Paint(rgb(0x6FB0D8), 0.3f, 0.25f),
                .feathers = 9,
                .longest = 0.9f,
                .ring = 0.34f});
}
void longEveningWings(Kit& k) {
  makeWings(k, {.arm = brass,
                .inner = Paint(plum.dip * 1.2f),
                .outer = Paint(rgb(0xFF8A5A), 0.2f, 0.4f),
                .feathers = 10,
                .longest = 0.95f,
                .wide = 1.1f,
                .ring = 0.36f});
}
void openRingWings(Kit& k) {
  makeWings(k, {.arm = brass * 1.2f,
                .inner = Paint(rgb(0xF4EAD2), 0.2f, 0.15f),
                .outer = Paint(rgb(0xE6C36A), 0.4f, 0.35f),
                .feathers = 9,
                .longest = 0.92f,
                .ring = 0.42f});
}
void mothBack(Kit& k) {
  makeWings(k, {.arm = Paint(rgb(0x7A6A58)),
                .inner = Paint(rgb(0xC9B58E)),
                .outer = Paint(rgb(0x9A7A5A)),
                .feathers = 5,
                .longest = 0.5f,
                .shortest = 0.36f,
                .membrane = true});
}
void patchedKite(Kit& k) {
  makeWings(k, {.arm = Paint(rgb(0x6B4E3B)),
                .inner = Paint(petrol.main * 1.2f),
                .outer = Paint(linen.main),
                .feathers = 7,
                .longest = 0.8f,
                .membrane = true});
}

Look cloakLook(Dye dye) {
  Look l;
  l.dye = dye;
  l.cut = Cut::Plate;  // stands off far enough for armour below
  return l;
}
void shoulders(Kit& k, Paint fur) {
  for (i32 i = 0; i < 9; ++i) {
    vec2 c = onCircle(rad(f32(i) * 26 - 14));
    k.bind = {bone::Chest, bone::Chest, 1};
    k.ball({c.x * 0.17f, 1.42f, -0.03f - c.y * 0.11f}, {0.07f, 0.05f, 0.06f}, 5, 3, fur * 0.7f, fur * 1.2f, 0.3f, i);
  }
}
void ferrymansCloak(Kit& k) { addCape(k, cloakLook(slate)), shoulders(k, Paint(slate.main)); }
void droversCape(Kit& k) { addCape(k, cloakLook({rgb(0x7A5A40), rgb(0x4A3830)})), shoulders(k, Paint(rgb(0xB9A88E))); }
void lampYoke(Kit& k) {  // a pole across the shoulders, a lamp at each end
  k.bind = {bone::Chest, bone::Chest, 1};
  k.loft({{{-0.62f, 1.4f, -0.19f}, vec2(0.014f), Paint(rgb(0x6B4E3B)), {bone::Chest}},
          {{0, 1.5f, -0.17f}, vec2(0.024f), Paint(rgb(0x8A6A4A)), {bone::Chest}},
          {{0.62f, 1.4f, -0.19f}, vec2(0.014f), Paint(rgb(0x6B4E3B)), {bone::Chest}}},
         {.sides = 5, .start = true, .end = true});
  k.mirrored([&] {
    k.bind = {bone::Chest, bone::Chest, 1};
    k.cone({0.6f, 1.3f, -0.19f}, {0.6f, 1.4f, -0.19f}, 0.004f, 0.004f, 3, brass, brass);
    k.cone({0.6f, 1.26f, -0.19f}, {0.6f, 1.32f, -0.19f}, 0.075f, 0.012f, 7, darkSteel * 0.5f, darkSteel);
    k.ball({0.6f, 1.2f, -0.19f}, {0.058f, 0.075f, 0.058f}, 7, 4, {ember, 0, 1}, {emberBright, 0, 1});
  });
}
void deepQuiver(Kit& k) {
  Bind back{bone::Back, bone::Chest, 0.8f};
  k.bind = back;
  k.within(move({0.03f, 1.22f, -0.21f}) * turnZ(-24), [&] {
    k.loft({{{0, -0.26f, 0}, vec2(0.045f), leather * 0.7f, back},
            {{0, 0.2f, 0}, vec2(0.062f), leather * 1.1f, back},
            {{0, 0.22f, 0}, vec2(0.066f), brass, back},
            {{0, 0.2f, 0}, vec2(0.05f), leather * 0.3f, back}},
           {.sides = 7, .start = true, .end = true});
    for (i32 i = 0; i < 5; ++i) {
      vec2 c = onCircle(f32(i) * 1.257f) * 0.026f;
      k.within(move({c.x, 0.3f, c.y}) * turnY(f32(i) * 36), [&] {
        k.plate({{-0.022f, 0}, {-0.02f, 0.09f}}, {{0.022f, 0}, {0.02f, 0.09f}}, 0.004f, Paint(palette::bone),
                Paint(i & 1 ? madder.main : moss.main));
      });
    }
  });
}
}  // namespace

const std::vector<Gear> kBackGear{{"ReedWings", reedWings},         {"FanWings", fanWings},
                                  {"HeronWings", heronWings},       {"KiteWings", kiteWings},
                                  {"RingfallWings", ringfallWings}, {"WickCrownWings", wickCrownWings},
                                  {"OvereaveWings", overeaveWings}, {"LongEveningWings", longEveningWings},
                                  {"OpenRingWings", openRingWings}, {"MothBack", mothBack},
                                  {"PatchedKite", patchedKite},     {"FerrymansCloak", ferrymansCloak},
                                  {"DroversCape", droversCape},     {"LampYoke", lampYoke},
                                  {"DeepQuiver", deepQuiver}};
