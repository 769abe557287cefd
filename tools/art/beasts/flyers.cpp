/*
 * Turns a few measures of a small winged creature into a skeleton, a skinned model and clips.
 * Bones are addressed by number throughout, so the enum, the rows of flyerSkeleton and the
 * bindings in makeFlyer must keep one order. The model is built at size 1 and scaled as a whole,
 * while the skeleton scales its own joints, and so the two fit. For a clip, poses are computed
 * from sine waves on that skeleton and passed to clipOf.
 */
#include "beasts/flyers.h"

#include "kit/bake.h"
#include "kit/palette.h"

namespace {
// Parents stand before their children, since bakeFlyerClip builds a bone on its parent's finished
// matrix. Count sizes the pose.
enum : u8 { Root, Body, Neck, Head, Tail, WingLeft, TipLeft, WingRight, TipRight, Count };
// Each side has two numbers in a row, so WingLeft (5) becomes 7 and TipRight (8) becomes 6; bones
// of the middle stay.
u8 otherSide(u8 b) { return b < WingLeft ? b : u8(b < WingRight ? b + 2 : b - 2); }
}  // namespace

const std::vector<Flyer> kFlyers{
    {"BellRaven", 1, 0.07f, 0.09f, 0.05f, 0.4f, rgb(0x2E2C3C), rgb(0x3A3A52), rgb(0x1C1A26), false, {}},
    {"NightHeron", 1.1f, 0.24f, 0.16f, 0.2f, 0.46f, rgb(0x9AA6B0), rgb(0x55657C), rgb(0x2D3B58), false, {}},
    {"LampMoth", 0.8f, 0.04f, 0, 0, 0.3f, rgb(0xC9B58E), rgb(0xE0C08A), rgb(0xB4703A), true, rgb(0xFFB45A)},
    {"LuckyLantern", 0.8f, 0.02f, 0, 0, 0.16f, rgb(0xC2934E), rgb(0xE3D3B4), rgb(0x96403C), true, rgb(0xFFD08A)}};

// Joints are places in the model, not offsets from the parent. With size 1 and wing 0.4 the left
// wing begins at x 0.05 and its tip at 0.23.
Skeleton flyerSkeleton(const Flyer& f) {
  f32 s = f.size, w = f.wing;
  return {{"Root", -1, {0, 0, 0}},
          {"Body", Root, {0, 0.2f * s, 0}},
          {"Neck", Body, {0, 0.24f * s, 0.1f * s}},
          {"Head", Neck, vec3(0, 0.24f + f.neck, 0.14f) * s},
          {"Tail", Body, {0, 0.2f * s, -0.13f * s}},
          {"WingLeft", Body, vec3(0.05f, 0.24f, 0.02f) * s},
          {"WingTipLeft", WingLeft, vec3(0.05f + w * 0.45f, 0.26f, 0.02f) * s},
          {"WingRight", Body, vec3(-0.05f, 0.24f, 0.02f) * s},
          {"WingTipRight", WingRight, vec3(-0.05f - w * 0.45f, 0.26f, 0.02f) * s}};
}

Model makeFlyer(const Flyer& f) {
  Kit k;
  k.otherSide = otherSide;
  k.crease = 60;
  Paint c(f.body), dark(f.body * 0.6f);
  k.within(size(f.size), [&] {
    // The second bone counts only for a weight below 1; otherwise the first is named twice, so the
    // default 0 does not tie a ring to Root.
    auto ring = [](vec3 at, f32 x, f32 y, Paint p, u8 bone, u8 other = 0, f32 weight = 1) {
      return Ring{at, {x, y}, p, {bone, weight < 1 ? other : bone, weight}};
    };
    k.loft({ring({0, 0.2f, -0.17f}, 0.025f, 0.02f, c, Body), ring({0, 0.2f, -0.06f}, 0.07f, 0.07f, c, Body),
            ring({0, 0.21f, 0.05f}, 0.075f, 0.08f, c * 1.1f, Body), ring({0, 0.24f, 0.12f}, 0.04f, 0.045f, c, Neck, Body, 0.6f),
            ring({0, 0.24f + f.neck, 0.15f}, 0.032f, 0.035f, c, Head, Neck, 0.5f)},
           {.sides = 7, .start = true, .end = true, .axis = {1, 0, 0}});
    vec3 head(0, 0.255f + f.neck, 0.17f);
    k.bind = {Head, Head, 1};
    k.ball(head, {0.042f, 0.042f, 0.05f}, 7, 4, c, c * 1.15f);
    if (f.beak > 0)
      k.cone(head + vec3(0, -0.005f, 0.035f), head + vec3(0, -0.02f, 0.04f + f.beak), 0.018f, 0.002f, 5, palette::brass * 0.8f,
             palette::brass);
    k.mirrored([&] {
      k.bind = {Head, Head, 1};
      Paint eye = f.moth ? Paint(rgb(0xFFE08A), 0, 0.8f) : Paint(palette::ink, 0.6f);
      k.ball(head + vec3(0.032f, 0.012f, 0.022f), vec3(0.011f), 4, 2, eye, eye);
      if (f.moth) k.cone(head + vec3(0.015f, 0.03f, 0.02f), head + vec3(0.06f, 0.11f, 0.07f), 0.006f, 0.003f, 3, dark, c * 1.3f);
      f32 w = f.wing;  // the inner half, then the tip
      auto wing = [&](f32 from, f32 to, u8 bone, Paint p) {
        k.bind = {bone, bone, 1};
        k.sheet(2, 2, Kit::Both, [&](f32 u, f32 v, ivec2 cell) {
          f32 x = mix(from, to, u),
              deep = f.moth ? 0.13f + 0.12f * std::sin(kPi * x / w * 0.8f) : 0.13f * (1 - 0.55f * x / w) + 0.03f;
          // v = 1 is the front edge, and the depth reaches backwards from it: 0.256 at a bird's
          // shoulder, 0.142 at the end of its wing.
          Point q = k.point({0.045f + x, 0.245f + 0.02f * x / w, 0.05f - (1 - v) * deep * 1.6f + (f.moth ? 0.04f * x / w : 0)});
          q.paint = p * (cell.y ? 1.1f : 0.75f);
          return q;
        });
      };
      // The two pieces overlap from 0.44 to 0.48 of the wing, around the tip's joint, so that no
      // gap opens there when it bends.
      wing(0, w * 0.48f, WingLeft, Paint(f.wings));
      wing(w * 0.44f, w, TipLeft, Paint(f.tips));
      if (f.legs > 0) {
        k.bind = {Body, Body, 1};
        k.cone({0.025f, 0.15f, -0.03f}, {0.025f, 0.15f - f.legs, -0.08f}, 0.008f, 0.006f, 3, palette::brass,
               palette::brass * 0.7f);
      }
    });
    if (!f.moth) {
      k.bind = {Tail, Tail, 1};
      // The outline is drawn upright; the turn lays it flat, pointing backwards.
      k.within(move({0, 0.2f, -0.12f}) * turnX(-90), [&] {
        k.plate({{-0.02f, 0}, {-0.055f, 0.13f}, {-0.03f, 0.17f}}, {{0.02f, 0}, {0.055f, 0.13f}, {0.03f, 0.17f}}, 0.012f,
                Paint(f.tips), Paint(f.wings));
      });
    }
    if (f.lamp) {
      k.bind = {Body, Body, 1};
      k.cone({0, 0.07f, 0}, {0, 0.15f, 0}, 0.055f, 0.01f, 6, palette::darkSteel * 0.5f, palette::darkSteel);
      k.ball({0, 0.03f, 0}, {0.044f, 0.058f, 0.044f}, 7, 4, {*f.lamp * 0.8f, 0, 1}, {*f.lamp * 1.2f, 0, 1});
    }
  });
  Model m = k.finish();
  bakeShade(m, Rays({&m}), 0.2f, 0.6f, 24);
  return m;
}

ClipData bakeFlyerClip(const Flyer& f, const std::string& what) {
  Skeleton s = flyerSkeleton(f);
  bool attack = what == "attack";
  f32 seconds = attack ? 0.7f : f.moth ? 0.5f : 0.8f;
  i32 frames = i32(std::lround(seconds * 30));
  std::vector<Pose> poses;
  // An attack gets one more pose, at t = 1: 21 frames, 22 poses. A loop leaves it out, as it would
  // repeat the first.
  for (i32 i = 0; i < frames + attack; ++i) {
    f32 t = f32(i) / f32(frames), beat = 2 * kPi * t * (attack ? 2 : 1), strike = attack ? std::sin(kPi * t) : 0;
    Pose p(Count);
    // Places b on its parent's matrix, so the parent must have been set before it in the same
    // pose.
    auto set = [&](size_t b, const mat4& turn, vec3 moved = vec3(0)) {
      i32 parent = s[b].parent;
      p[b] = (parent < 0 ? mat4(1) : p[size_t(parent)]) * move(s[b].at - (parent < 0 ? vec3(0) : s[size_t(parent)].at) + moved) *
             turn;
    };
    set(Root, mat4(1));
    set(Body, turnX(-8 + 34 * strike), {0, 0.025f * std::sin(beat - 1.6f) * f.size, 0.25f * strike});
    set(Neck, turnX(4 * std::sin(beat) - 10 * strike));
    set(Head, turnX(-4 * std::sin(beat) - 14 * strike));
    set(Tail, turnX(8 * std::sin(beat - 0.9f)));
    // The wing swings between -26 and 42 degrees, and the tip trails it by 1.1 radians of the
    // beat.
    f32 up = 34 * std::sin(beat) + 8, tip = 30 * std::sin(beat - 1.1f);
    set(WingLeft, turnZ(up)), set(TipLeft, turnZ(tip));
    set(WingRight, turnZ(-up)), set(TipRight, turnZ(-tip));
    poses.push_back(p);
  }
  ClipData c = clipOf(poses, s, f32(frames) / 30, !attack, Body);
  c.name = f.name + "-" + what;
  return c;
}
