// The player's own figure in a window: dressed as the player is, turned by buttons. It stands outside every map, before the
// camera of the window.
#pragma once
#include "units/world_player.h"

struct UIFigure : Component {
  Vec3 place;
  Need<SceneObject> eye;  // with the camera
  bool dressed = false;
  f32 _rotationForce = 30;  // degrees a click

  void SetClass(u8 classByte);
  void SetVisualEffects(std::vector<PlayerVisualEffect>);
  void OnClickRotate(bool left);

  void onCreate() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  Ref<WorldPlayer> _player;
};
