#include "figure/look.h"

// Heads are a little too large: the camera looks down on them.
static const mat4 kHeadSize = move({0, 1.46f, 0}) * size(1.13f) * move({0, -1.46f, 0});
static constexpr Bind kHead{bone::Head, bone::Head, 1};

void addHead(Kit& k, const Look& l) {
  f32 slim = l.woman ? 0.95f : 1;
  vec3 skin = l.skin, shadow = skin * vec3(0.78f, 0.62f, 0.6f);
  k.crease = 60;
  vec3 neck = mix(shadow, skin, 0.35f);
  k.loft({{{0, 1.41f, -0.02f}, {0.072f * slim, 0.068f * slim}, neck, {bone::Neck, bone::Chest, 0.5f}},
          {{0, 1.51f, -0.002f}, {0.06f * slim, 0.062f * slim}, neck, {bone::Neck, bone::Head, 0.4f}}},
         {.sides = 7});
  k.bind = kHead;
  k.within(kHeadSize, [&] {
    k.crease = 80;
    k.loft({{{0, 1.478f, 0.022f}, {0.05f, 0.052f}, shadow, kHead},
            {{0, 1.51f, 0.018f}, {0.08f * slim, 0.084f}, skin, kHead, 0.15f},
            {{0, 1.58f, 0.006f}, {0.107f * slim, 0.112f}, skin, kHead, 0.15f},
            {{0, 1.66f, 0}, {0.115f, 0.12f}, skin, kHead},
            {{0, 1.76f, -0.005f}, {0.09f, 0.1f}, skin * 0.95f, kHead}},
           {.sides = 8, .start = true, .end = true, .turn = 0.5f});
    // A calm face: two dark upright eyes, thin brows, a small nose, no mouth.
    k.mirrored([&] {
      auto flat = [&](vec3 middle, std::initializer_list<vec3> corners) {
        k.shape();
        std::vector<Point> p;
        for (vec3 c : corners) p.push_back(k.point(middle + c));
        k.quad(p[0], p[1], p[2], p[3]);
      };
      k.paint = palette::ink;
      vec3 eye(0.043f, 1.598f, 0.1165f);
      flat(eye, {{-0.008f, -0.022f, 0}, {0.008f, -0.022f, 0}, {0.015f, -0.006f, 0}, {-0.015f, -0.006f, 0}});
      flat(eye, {{-0.015f, -0.006f, 0}, {0.015f, -0.006f, 0}, {0.011f, 0.018f, -0.002f}, {-0.011f, 0.018f, -0.002f}});
      k.paint = {vec3(0.9f), 0, 0.25f};
      flat(eye + vec3(0.003f, 0.006f, 0.0015f),
           {{-0.004f, -0.004f, 0}, {0.004f, -0.004f, 0}, {0.004f, 0.005f, 0}, {-0.004f, 0.005f, 0}});
      k.paint = l.hair * 0.7f;
      flat(eye + vec3(0, 0.036f, -0.002f),
           {{-0.022f, 0.001f, 0}, {0.022f, 0.003f, 0}, {0.022f, 0.008f, -0.003f}, {-0.022f, 0.006f, -0.003f}});
      k.paint = skin * 0.94f;
      k.ball({0.11f * slim, 1.59f, -0.008f}, {0.016f, 0.03f, 0.022f}, 4, 2, skin * 0.9f, skin);
    });
    k.paint = mix(skin, shadow, 0.35f);
    k.shape();
    Point top = k.point({0, 1.598f, 0.116f}), a = k.point({-0.015f, 1.556f, 0.116f}), b = k.point({0.015f, 1.556f, 0.116f}),
          tip = k.point({0, 1.56f, 0.14f});
    k.triangle(top, a, tip), k.triangle(top, tip, b), k.triangle(a, b, tip);
  });
}

namespace {
void lock(Kit& k, const Look& l, vec3 from, vec3 middle, vec3 end, f32 thick, u8 tip) {
  vec3 dark = l.hair, light = dark * 1.7f + 0.02f;
  k.loft({{from, vec2(0.8f, 0.6f) * thick, Paint(light, 0.3f), {bone::Head, tip, 0.7f}},
          {mix(from, middle, 0.55f), vec2(1.15f, 0.8f) * thick, Paint(dark, 0.3f), {bone::Head, tip, 0.3f}},
          {middle, vec2(0.8f, 0.6f) * thick, Paint(dark, 0.3f), {tip, tip, 1}},
          {end, vec2(0.006f), Paint(dark * 0.8f, 0.2f), {tip, tip, 1}}},
         {.sides = 5});
}
}  // namespace

void addHair(Kit& k, const Look& l) {
  if (l.hairCut == HairCut::Bald) return;
  vec3 dark = l.hair, light = dark * 1.7f + 0.02f;
  k.within(kHeadSize, [&] {
    k.bind = kHead;
    k.crease = 45;
    k.loft({{{0, 1.505f, -0.045f}, {0.085f, 0.075f}, Paint(dark * 0.7f, 0.25f), kHead},
            {{0, 1.6f, -0.03f}, {0.128f, 0.12f}, Paint(dark * 0.9f, 0.3f), kHead},
            {{0, 1.68f, -0.012f}, {0.134f, 0.138f}, Paint(dark, 0.3f), kHead},
            {{0, 1.775f, -0.005f}, {0.108f, 0.12f}, Paint(light, 0.35f), kHead},
            {{0, 1.83f, -0.015f}, {0.035f, 0.045f}, Paint(light, 0.35f), kHead}},
           {.sides = 8, .end = true, .turn = 0.5f, .bend = [](vec3 p, f32, i32 ring) {
              if (ring < 2 && p.z > 0) p = {p.x, p.y + (ring ? 0.075f : 0.12f), p.z * (ring ? 0.75f : 0.2f)};  // free the face
              return p;
            }});
    switch (l.hairCut) {
      case HairCut::Short:
        if (l.hatted()) break;
        for (i32 i = 0; i < 3; ++i) {
          f32 q = f32(i);
          lock(k, l, {-0.06f + q * 0.05f, 1.79f, 0.06f}, {-0.085f + q * 0.06f, 1.745f, 0.13f},
               {-0.1f + q * 0.075f, 1.69f, 0.145f}, 0.03f, bone::Head);
        }
        break;
      case HairCut::Ponytail:
        lock(k, l, {0, 1.76f, -0.12f}, {0, 1.55f, -0.24f}, {0.02f, 1.25f, -0.24f}, 0.055f, bone::Hair);
        break;
      case HairCut::SideLocks:
        k.mirrored(
            [&] { lock(k, l, {0.108f, 1.65f, -0.04f}, {0.13f, 1.46f, -0.015f}, {0.118f, 1.3f, 0.03f}, 0.038f, bone::Hair); });
        k.loft({{{0, 1.74f, -0.08f}, {0.1f, 0.05f}, Paint(light, 0.3f), {bone::Head, bone::Hair, 0.8f}},
                {{0, 1.58f, -0.125f}, {0.118f, 0.045f}, Paint(dark, 0.3f), {bone::Hair, bone::Head, 0.6f}},
                {{0, 1.42f, -0.155f}, {0.11f, 0.04f}, Paint(dark * 0.9f, 0.3f), {bone::Hair, bone::Hair, 1}},
                {{0, 1.27f, -0.17f}, {0.05f, 0.02f}, Paint(dark * 0.75f, 0.3f), {bone::Hair, bone::Hair, 1}}},
               {.sides = 7, .end = true, .axis = {1, 0, 0}});
        break;
      case HairCut::Topknot:
        k.ball({0, 1.87f, -0.05f}, {0.058f, 0.05f, 0.058f}, 6, 3, Paint(dark, 0.3f), Paint(light, 0.3f));
        k.cone({0, 1.81f, -0.03f}, {0, 1.845f, -0.04f}, 0.05f, 0.045f, 7, l.trim, l.trim);
        break;
      case HairCut::Knot: k.ball({0, 1.66f, -0.17f}, {0.065f, 0.06f, 0.05f}, 7, 4, Paint(dark, 0.3f), Paint(light, 0.3f)); break;
      case HairCut::Fan:  // combed up into a half circle that stands like cut glass
        for (i32 i = 0; i < 7; ++i) {
          f32 lean = (f32(i) - 3) * 24;
          k.within(move({0, 1.76f, -0.03f}) * turnZ(-lean) * turnX(-14), [&] {
            k.plate({{-0.03f, 0}, {-0.05f, 0.1f}, {-0.006f, 0.22f}}, {{0.03f, 0}, {0.05f, 0.1f}, {0.006f, 0.22f}}, 0.022f,
                    Paint(light, 0.4f), Paint(dark, 0.3f));
          });
        }
        break;
      case HairCut::Bald: break;
    }
    if (l.beard)
      k.loft({{{0, 1.6f, 0.01f}, {0.112f, 0.104f}, Paint(dark, 0.2f), kHead},
              {{0, 1.5f, 0.03f}, {0.092f, 0.09f}, Paint(mix(dark, light, 0.6f), 0.2f), kHead},
              {{0, 1.41f, 0.075f}, {0.032f, 0.03f}, Paint(dark, 0.2f), kHead}},
             {.sides = 8, .end = true, .turn = 0.5f, .bend = [](vec3 p, f32, i32 ring) {
                if (ring == 0 && p.z > 0.08f) p.y -= 0.078f;  // free the mouth
                return p;
              }});
  });
}

Model makeHelm(const Look& l) {
  Kit k = figureKit();
  if (l.headgear != Headgear::Crest && l.headgear != Headgear::RivetedHelm) {
    addHead(k, l);
    if (l.headgear != Headgear::Hood) addHair(k, l);
  } else {
    k.loft({{{0, 1.40f, -0.02f}, vec2(0.06f), l.leather * 0.5f, {bone::Neck, bone::Chest, 0.5f}},
            {{0, 1.5f, -0.005f}, vec2(0.055f), l.leather * 0.5f, {bone::Neck, bone::Head, 0.4f}}},
           {.sides = 7});
  }
  k.within(kHeadSize, [&] { addHeadgear(k, l); });
  return k.finish();
}
