// Spreads points that the grand tree grants over the stats of the character.
#pragma once
#include "engine/ui/control.h"
#include "ui/number_input.h"

struct UISkillTreeMajesticStat : Component {  // one stat
  Need<Text> _nameText, _statText;
  Need<UINumberInput> _pointsInput;
};

struct UISkillTreeStatPoints : Component {
  static constexpr size_t kStats = 5;
  Need<Text> _remainingPointsText;
  Need<Button> _statAddButton;
  std::vector<Ref<UISkillTreeMajesticStat>> _stats;
  std::function<void(const std::array<i32, kStats>&)> OnConfirm;

  void onCreate() override;
  void Open(i32 total);
  void HandleClickAddStat();

 private:
  i32 Remaining() const { return std::max(_total - std::accumulate(_added.begin(), _added.end(), 0), 0); }
  void UpdateStatData();
  i32 _total = 0;
  std::array<i32, kStats> _added{};
  bool _updating = false;
};
