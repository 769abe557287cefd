// In the world: the buttons that end the visit, and the pictures of the five elements.
#pragma once
#include "engine/core/object.h"
#include "engine/render/sprite.h"

struct VYR_CharacterWorld : Component {
  std::vector<Ref<Sprite>> ElementalAttributeSprite;  // fire, water, earth, wind, darkness

  void OnClickChangeGameState(i32 kind);  // 0 leaves the game, 1 to the characters, 2 to the servers
  void onCreate() override;
};
