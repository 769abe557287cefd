// What floats in the air of a map, around the player: snow, pollen, sparks.
#pragma once
#include "engine/template/template.h"
#include "map/channels.h"

struct MapEnvironmentManager : Component {
  Ref<Vector2EventChannelSO> _updatePositionEvent{kMapPosition};
  Ref<BoolEventChannelSO> _insideRoofEvent{kMapInsideRoof};
  std::vector<Ref<Template>> _templates;

  void HandleState(bool);
  void HandleInsideRoof(bool);
  void HandleUpdatePosition(f32 x, f32 z);
  void UpdateState();
  void onCreate() override;
  void onFirstFrame() override { UpdateState(); }

 private:
  bool _isEnabled = true;  // by the player's settings
  bool _isInsideRoof = false;
  std::vector<Ref<SceneObject>> _effects;
};
