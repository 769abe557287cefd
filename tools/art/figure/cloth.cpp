// What hangs: skirts, tabs and capes. The clips move them, see clips/cloth.cpp.
#include "figure/look.h"

void addSkirt(Kit& k, const Skirt& s) {
  k.crease = 60;
  f32 cut = s.hem ? 0.9f : 1;
  auto at = [&](f32 u, f32 down, ivec2 cell, bool hem) {
    f32 angle = kPi / 2 - u * (2 * kPi - s.open) - s.open / 2;
    vec2 c = onCircle(angle), radius = mix(s.topRadius, s.lowRadius, std::pow(down, 0.85f));
    radius *= 1 + 0.04f * down * std::cos(angle * f32(s.pleats) / 2);
    radius += hem ? 0.004f : 0;
    Point p = k.point({c.x * radius.x, mix(s.top, s.low, down), c.y * radius.y});
    bool odd = cell.x & 1;
    if (hem) p.paint = odd ? *s.hem : Paint(s.hem->color * vec3(1.25f, 1.3f, 1.5f), s.hem->gloss);
    else p.paint = odd && s.every2nd ? *s.every2nd * (1 - 0.2f * down) : mix(s.upper, s.lower, down) * (odd ? 1 : 0.86f);
    f32 hips = mix(0.1f, 1.f, 1 - down), leg = mix(0.35f, 1.f, 1 - down);
    if (c.y > 0.55f) p.bind = {bone::Hips, bone::TabFront, hips};
    else if (c.y < -0.55f) p.bind = {bone::Hips, bone::TabBack, hips};
    else p.bind = {bone::Hips, u8(c.x > 0 ? bone::ThighLeft : bone::ThighRight), leg};
    return p;
  };
  k.sheet(s.pleats, s.rows, s.sides, [&](f32 u, f32 v, ivec2 cell) { return at(1 - u, v * cut, cell, false); });
  if (s.hem) k.sheet(s.pleats, 1, s.sides, [&](f32 u, f32 v, ivec2 cell) { return at(1 - u, mix(cut, 1.f, v), cell, true); });
}

void addTab(Kit& k, f32 x, vec2 width, vec2 height, vec2 depth, f32 bulge, Paint upper, Paint lower, std::optional<Paint> end) {
  constexpr i32 kRows = 3;
  k.crease = 60;
  k.sheet(1, kRows, Kit::Both, [&](f32 u, f32 v, ivec2 cell) {
    Point p = k.point(
        {x + (u - 0.5f) * mix(width.x, width.y, v), mix(height.x, height.y, v), mix(depth.x, depth.y, std::pow(v, bulge))});
    p.bind = {bone::Hips, bone::TabFront, mix(1.f, 0.08f, std::min(1.f, v * 1.5f))};
    p.paint = end && cell.y == kRows - 1 ? *end : mix(upper, lower, v);
    return p;
  });
}

void addCape(Kit& k, const Look& l) {
  k.crease = 60;
  bool heavy = l.cut == Cut::Heavy;
  k.sheet(4, 5, Kit::Both, [&](f32 u, f32 v, ivec2 cell) {
    f32 x = 1 - u * 2, wide = mix(0.175f, 0.36f, std::pow(v, 0.8f));
    f32 y = 1.43f - v * 1.14f - (1 - std::abs(x)) * 0.06f * v;
    f32 z =
        (l.armoured() ? -0.165f : -0.13f) - (heavy ? 0.15f : 0.11f) * v + 0.06f * x * x * (1 - v) - 0.025f * std::cos(x * 5) * v;
    Point p = k.point({x * wide, y, z});
    p.paint = Paint(mix(l.dye.main * 1.15f, l.dye.dip, v * v) * (cell.x & 1 ? 1.f : 0.88f));
    f32 at = v * 3;  // the three bones of the cape, one after the other
    i32 piece = std::min(i32(at), 2);
    f32 part = at - f32(piece);
    if (piece == 0)
      p.bind = part > 0.5f ? Bind{bone::Cape2, bone::Cape1, part - 0.5f} : Bind{bone::Cape1, bone::Chest, part < 0.2f ? 0.3f : 1};
    else p.bind = {u8(bone::Cape1 + piece), u8(bone::Cape1 + piece - 1), std::min(1.f, part + 0.5f)};
    return p;
  });
}
