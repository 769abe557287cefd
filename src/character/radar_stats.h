// Five stats as a star with five corners, and what stands beside it.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"

struct RadarStats : Component {
  struct Stats {
    i32 Strength = 0, Vitality = 0, Energy = 0, Agility = 0, Leadership = 0;
  };
  Need<MeshImage> _chart;
  std::vector<Ref<Text>> _radarStatsText;  // clockwise from the top, as the corners
  f32 _radius = 100;

  static std::string Describe(i64 value, i64 added);  // "120 (+30)", as rich text
  void Show(const std::array<i32, 5>& byStat);        // in the order of CharacterStats
  void Initialize(const Stats&, i32 min, i32 max, bool labels);
  void UpdateValue(i32 stat, i32 value, bool labels);

 private:
  Stats _stats;
  i32 _min = 0, _max = 1;
};
