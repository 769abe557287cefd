#include "character/radar_stats.h"

#include "data/composite_format.h"
#include "data/item_color.h"
#include "engine/core/log.h"
#include "engine/render/draw_list.h"

COMPONENT(RadarStats, Component, _chart, _radarStatsText, _radius)

void RadarStats::Initialize(const Stats& stats, i32 min, i32 max, bool labels) {
  _stats = stats;
  _min = min, _max = max;
  const i32 values[] = {stats.Strength, stats.Vitality, stats.Energy, stats.Leadership, stats.Agility};
  if (labels)
    for (size_t i = 0; i < std::min(_radarStatsText.size(), std::size(values)); ++i)
      _radarStatsText[i]->set(i == 3 && values[i] == 0 ? "-" : str(values[i]));

  std::array<Vec2, 5> corners;
  for (size_t i = 0; i < corners.size(); ++i) {
    f32 angle = f32(i) * 2 * std::numbers::pi_v<f32> / 5, length = max > 0 ? _radius * clamp01(f32(values[i]) / f32(max)) : 0;
    corners[i] = Vec2{std::sin(angle), std::cos(angle)} * length;
  }
  auto& chart = *_chart;
  chart.vertices.clear();
  chart.indices.clear();
  auto triangles = [&](std::initializer_list<Vec2> at, std::initializer_list<u32> order, f32 alpha) {
    u32 first = u32(chart.vertices.size());
    for (Vec2 p : at) {
      auto& v = chart.vertices.emplace_back();
      v.position = p;
      v.color = packed(chart.color.withAlpha(alpha));
    }
    for (u32 i : order) chart.indices.push_back(first + i);
  };
  for (size_t i = 0; i < corners.size(); ++i) triangles({{}, corners[i], corners[(i + 1) % 5]}, {0, 1, 2}, 0.45f);
  for (size_t i = 0; i < corners.size(); ++i) {
    constexpr f32 halfLine = 2;
    Vec2 a = corners[i], b = corners[(i + 1) % 5], way = b - a;
    if (length(way) < 1) continue;
    Vec2 side = Vec2{-way.y, way.x} / length(way) * halfLine;
    triangles({a + side, b + side, b - side, a - side}, {0, 1, 2, 0, 2, 3}, 1);
  }
  chart.changed();
}
std::string RadarStats::Describe(i64 value, i64 added) {
  if (value <= 0) return "-";
  if (added <= 0) return str(value);
  return formatted("{0} (<color=#{1}>+{2}</color>)", value, ItemColorType::GetColorString(ItemColorType::OPTION), added);
}
void RadarStats::Show(const std::array<i32, 5>& byStat) {
  constexpr i32 kRim = 3500;  // the chart ends there; for less it ends at the largest
  const auto [strength, agility, vitality, energy, leadership] = byStat;
  Initialize({strength, vitality, energy, agility, leadership}, 0, std::clamp(*std::ranges::max_element(byStat), 1, kRim), true);
}
void RadarStats::UpdateValue(i32 stat, i32 value, bool labels) {
  i32* const all[] = {&_stats.Strength, &_stats.Agility, &_stats.Vitality, &_stats.Energy, &_stats.Leadership};
  if (stat >= 0 && size_t(stat) < std::size(all)) *all[stat] = value;
  Initialize(_stats, _min, _max, labels);
}
