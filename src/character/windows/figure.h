// A figure in a window, turned by buttons: the player's own, or one that the window dresses. It stands outside every map, before
// the camera of the window.
#pragma once
#include "units/world_player.h"

struct Item;

struct UIFigure : Component {
  Vec3 place;
  Need<SceneObject> eye;              // with the camera
  bool mine = true, dressed = false;  // follows the player's class, and what the player wears
  f32 _rotationForce = 30;            // degrees a click

  void SetClass(u8 classByte);
  void Wear(u8 slot, const Item&);
  void Undress();
  void SetVisualEffects(std::vector<PlayerVisualEffect>);
  void OnClickRotate(bool left);

  void onCreate() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  Ref<WorldPlayer> _player;
};
