// Where the player's figure can rest: seats, water to float on, things to lean against.
#pragma once
#include "engine/core/object.h"

struct Collider;

ENUM(RestType, Sit, SitChair, Float, Lean)

struct AI_Rest : Component {
  RestType Type = RestType::Sit;
  Need<Collider> _collider;
  void onCreate() override;
  void OnClick();
};
