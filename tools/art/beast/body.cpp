#include "beast/beast.h"
#include "kit/shade.h"

namespace art {
namespace {
constexpr vec3 kX(1, 0, 0);

struct Builder {
  const Beast& b;
  Skeleton bones = beastBones(b);
  Kit k = {};
  float y = b.leg, z = b.body / 2, g = b.girth;
  vec3 coat = b.hide;
  vec3 neck = at(QNeck1), head = at(QHead), alongNeck = normalize(head - neck);
  vec3 alongHead = normalize(vec3(0, -.45f, 1));

  vec3 at(int bone) const { return bones.at[size_t(bone)]; }
  void loft(const vector<Ring>& rings, int sides, int cap0 = 0, int cap1 = 0, float turn = 0) {
    k.loft(rings, sides, cap0, cap1, kX, turn);
    k.next();
  }

  void trunk() {
    auto light = [&](float t) { return mix(coat, coat * 1.15f, t); };
    k.crease = 60;
    loft({{{0, y + .04f, -z - g * .85f}, {g * .3f, g * .4f}, light(0), QHips, QHips},
          {{0, y + .02f, -z - g * .45f}, {g * .78f, g * .88f}, light(.3f), QHips, QHips},
          {{0, y, -z * .7f}, {g * .95f, g}, light(1), QHips, QSpine, .7f},
          {{0, y - .01f, 0}, {g * .84f, g * .88f}, light(.6f), QSpine, QSpine},
          {{0, y, z * .7f}, {g * .95f, g * 1.12f}, light(1), QChest, QSpine, .8f},
          {{0, y + .04f, z + g * .25f}, {g * .75f, g * .95f}, light(.5f), QChest, QChest},
          {{0, y + .06f, z + g * .62f}, {g * .35f, g * .5f}, light(.3f), QChest, QChest}},
         9, 1, 1, .25f);
    for (auto& t : k.triangles)
      for (auto& c : t.corners)  // a light belly
        c.color = mix(c.color, b.belly, smoothstep(y - g * .2f, y - g * .9f, c.at.y) * (b.saddle ? .6f : .8f));
  }
  void neckAndHead() {
    vec3 middle = at(QNeck2);
    loft({{neck - alongNeck * .12f, {g * .6f, g * .9f}, coat, QChest, QNeck1, .7f},
          {mix(neck, middle, .5f), {g * .45f, g * .62f}, coat * 1.05f, QNeck1, QNeck1},
          {middle, {g * .36f, g * .48f}, coat * 1.1f, QNeck2, QNeck1, .6f},
          {head + alongNeck * .03f, {g * .32f, g * .4f}, coat * 1.1f, QHead, QNeck2, .6f}},
         8, 0, 1);
    float l = b.head;
    auto ring = [&](float along, float up, float wide, float high, vec3 color) {
      return Ring{head + alongHead * l * along + vec3(0, up, 0), {g * wide, g * high}, color, QHead, QHead};
    };
    loft({ring(-.28f, .03f, .26f, .3f, coat), ring(.1f, .02f, .36f, .4f, coat * 1.1f), ring(.55f, 0, .27f, .28f, coat),
          ring(.55f, 0, .27f, .28f, b.belly), ring(.95f, -.01f, .24f, .21f, b.belly * .8f), ring(1.05f, -.02f, .1f, .09f, b.belly * .5f)},
         7, 1, 1, .25f);
  }
  void eyeAndEar(float x) {
    k.bone = {QHead, QHead, 1};
    bool glows = b.glow.x + b.glow.y + b.glow.z > .1f;
    k.pen(glows ? b.glow : hex(0x16121C), .5f, glows ? 1 : 0);
    k.ball(head + alongHead * b.head * .2f + vec3(x * g * .35f, .045f, 0), {.022f, .03f, .03f}, 5, 3, k.color, k.color);
    k.pen(coat);
    vec3 ear = head + vec3(x * g * .22f, g * .35f, -.03f), tip(x * .09f, .13f, -.05f);
    if (b.horns == HornKind::Ears) tip = {x * .05f, g * 1.9f, -.08f};
    k.cone(ear, ear + tip, b.horns == HornKind::Ears ? .05f : .04f, .004f, 4, coat, coat * .6f);
  }
  void horn(float x) {
    vector<Ring> r;
    if (b.horns == HornKind::Curled)
      for (int q = 0; q <= 8; q++) {
        float a = rad(-30 + q * 40.f), radius = mix(.16f, .1f, q / 8.f);
        r.push_back({head + vec3(x * (g * .3f + .02f * q), .02f + radius * cos(a), -.11f + radius * sin(a)), vec2(mix(.052f, .008f, q / 8.f)),
                     mix(b.horn * .6f, b.horn, q % 2 * .5f + q / 16.f), QHead, QHead, 1, 0, .3f});
      }
    if (b.horns == HornKind::Antlers)
      for (int q = 0; q <= 4; q++) {
        float t = q / 4.f;
        r.push_back({head + vec3(x * (g * .25f + .2f * std::sin(t * 2.4f)), .06f + .42f * t, -.02f - .18f * t + .2f * t * t),
                     vec2(mix(.035f, .004f, t)), mix(b.horn * .6f, b.horn * 1.1f, t), QHead, QHead, 1, 0, .3f});
      }
    if (!r.empty()) loft(r, 5);
    k.pen(b.horn, .3f);
    if (b.horns == HornKind::Antlers) {
      vec3 fork = r[2].center;
      k.cone(fork, fork + vec3(x * .05f, .12f, .14f), .02f, .002f, 4, b.horn * .8f, b.horn);
    }
    if (b.horns == HornKind::Tusks) {
      vec3 p = head + alongHead * b.head * .75f + vec3(x * g * .22f, -.03, 0);
      k.cone(p, p + vec3(x * .05f, .12f, .07f), .022f, .002f, 4, b.horn * .8f, b.horn);
    }
  }
  void ridge() {  // mane or spikes along neck and back
    if (b.ridge == Ridge::Smooth) return;
    bool spikes = b.ridge != Ridge::Mane;
    k.pen(b.mane, .2f, b.ridge == Ridge::GlowingSpikes ? .5f : 0);
    for (int q = 0; q < 7; q++) {
      float t = q / 6.f;
      vec3 p = t < .6f ? mix(head, neck, t / .6f) + vec3(0, g * .38f, -g * .25f)
                       : mix(neck, vec3(0, y, -z * .2f), (t - .6f) / .4f) + vec3(0, g * .75f, 0);
      int bone = t < .25f ? QHead : t < .45f ? QNeck2 : t < .65f ? QNeck1 : QChest;
      vec3 d = spikes ? normalize(vec3(0, 1, -.6f)) * (.22f + .1f * std::sin(t * PI)) : normalize(vec3(0, .35f, -1)) * .16f;
      float glow = k.glow;
      loft({{p - d * .3f, {spikes ? .045f : .05f, .085f}, b.mane * .7f, bone, bone},
            {p + d * .35f, {.03f, .07f}, b.mane, bone, bone, 1, 0, 0, glow},
            {p + d, {.004f, .01f}, b.mane * 1.7f + .02f, bone, bone, 1, 0, 0, glow}},
           4);
    }
  }
  void tail() {
    vec3 a = at(QTail1), m = at(QTail2), e = at(QTail3), hair = b.ridge == Ridge::Mane ? b.mane : coat;
    loft({{a + vec3(0, 0, .05), {.05f, .05f}, coat, QHips, QTail1, .6f},
          {m, {.045f, .05f}, hair, QTail1, QTail2, .5f},
          {mix(m, e, .6f), {.055f, .075f}, b.mane, QTail2, QTail3, .5f},
          {e + vec3(0, -.12f, -.06f) * b.tail, {.006f, .006f}, b.mane * 1.5f, QTail3, QTail3}},
         5);
  }
  void leg(int which) {
    int bone = QLeg + which * 3, trunk = which < 2 ? QChest : QHips;
    vec3 a = at(bone), knee = at(bone + 1), foot = at(bone + 2), dark = coat * .55f;
    float size = g / .27f * b.limbs;
    loft({{a + vec3(0, .12f, 0), {.06f * size, .1f * size}, coat, bone, trunk, .3f},
          {a - vec3(0, .04f, 0), {.085f * size, (which < 2 ? .12f : .15f) * size}, coat, bone, trunk, .7f},
          {mix(a, knee, .65f), {.062f * size, .08f * size}, coat * .95f, bone, bone},
          {knee, {.046f * size, .055f * size}, coat * .85f, bone, bone + 1, .5f},
          {mix(knee, foot, .5f), {.036f * size, .042f * size}, dark, bone + 1, bone + 1},
          {foot + vec3(0, .03, 0), {.034f * size, .04f * size}, dark, bone + 2, bone + 1, .5f}},
         6);
    loft({{foot + vec3(0, .035, 0), {.042f * size, .046f * size}, hex(0x2A2530), bone + 2, bone + 2},
          {foot + vec3(0, -.08f, .02f), {.056f * size, .065f * size}, hex(0x3B343C), bone + 2, bone + 2, 1, .3f, .2f}},
         6, 0, 1);
  }
  void saddle() {
    vec3 cloth = hex(0xA8342F), brass = hex(0xD8A24A), leather = hex(0x5A3826);
    k.crease = 60;
    k.sheet(6, 1, [&](float u, float v) {
      float a = PI * (-.12f + 1.24f * u);
      Corner c = k.corner({cos(a) * g * 1.06f, y + sin(a) * g * 1.08f, mix(z * .55f, -z * .55f, v)});
      c.bones = {QSpine, QSpine, 1};
      c.color = k.cellU == 0 || k.cellU == 5 ? brass : k.cellU & 1 ? cloth : cloth * .75f;
      return c;
    });
    k.next();
    loft({{{0, y + g * .95f, z * .4f}, {.1f, .07f}, leather, QSpine, QSpine, 1, 0, .2f},
          {{0, y + g * 1.0f, z * .15f}, {.13f, .055f}, leather * 1.2f, QSpine, QSpine, 1, 0, .2f},
          {{0, y + g * 1.0f, -z * .2f}, {.15f, .06f}, leather * 1.2f, QSpine, QSpine, 1, 0, .2f},
          {{0, y + g * 1.15f, -z * .42f}, {.13f, .1f}, leather, QSpine, QSpine, 1, 0, .2f}},
         6, 0, 1);
    loft({{neck + alongNeck * .06f, {g * .58f, g * .76f}, brass, QNeck1, QNeck1, 1, 0, .8f},
          {neck + alongNeck * .12f, {g * .54f, g * .72f}, brass, QNeck1, QNeck1, 1, 0, .8f}},
         8);
  }
};
}  // namespace

Shape beast(const Beast& b) {
  Builder made{b};
  made.trunk();
  made.neckAndHead();
  for (float x : {-1.f, 1.f}) {
    made.eyeAndEar(x);
    made.horn(x);
  }
  made.ridge();
  made.tail();
  for (int leg = 0; leg < 4; ++leg) made.leg(leg);
  if (b.saddle) made.saddle();
  Shape shape = made.k.finish();
  for (auto& c : shape.corners) c.color *= mix(.7f, 1.08f, clamp(c.at.y / (b.leg + b.girth), 0.f, 1.f));
  Rays rays;
  rays.build({&shape});
  bakeShade(shape, rays, .5f, .7f);
  return shape;
}
}  // namespace art
