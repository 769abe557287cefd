// Roofs disappear while the player stands below any of them.
#pragma once
#include "engine/core/object.h"
#include "map/channels.h"

struct MeshRenderer;

struct AI_Roof : Component {
  Ref<MapRoofEventChannelSO> _createRoofEvent{kRoofCreate}, _enableRoofEvent{kRoofEnable};
  Ref<MeshRenderer> _renderer;  // none: the own one
  void SetEnabled(bool);
  void onCreate() override;
  void onEnable() override;
};

struct MapRoofManager : Component {  // one a map
  ENUM_IN_CLASS(RoofState, NONE, SHOW, HIDE)
  Ref<Vector2EventChannelSO> _updatePositionEvent{kMapPosition};
  Ref<BoolEventChannelSO> _insideRoofEvent{kMapInsideRoof};
  Ref<MapRoofEventChannelSO> _createRoofEvent{kRoofCreate}, _enableRoofEvent{kRoofEnable};

  void HandleAddRoof(AI_Roof*);
  void HandleEnableRoof(AI_Roof*);
  void HandleUpdateCoordinate(f32 x, f32 z);
  bool IsHide(f32 x, f32 z) const;
  void onCreate() override;
  void onFirstFrame() override;

 private:
  std::vector<Ref<AI_Roof>> _roofs;
  RoofState _currentState = RoofState::NONE;
};
