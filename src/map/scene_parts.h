// What the scenes of maps are made with beside ground and props.
#pragma once
#include "engine/core/object.h"

struct WorldParticleData {
  std::string Name;         // an effect of the bundle "world"
  Color Color{0, 0, 0, 0};  // clear: as it is, its size too
  f32 Scale = 0;            // of its particles; 0: as they are
};
RECORD(WorldParticleData, Name, Color, Scale)

struct WorldParticle : Component {  // effects that belong to a place
  std::vector<WorldParticleData> Data;
  void onFirstFrame() override;
};

struct MapEditorDummy : Component {  // walks about a map while it is being made, with the arrow keys
  f32 speed = 3;                     // units a second
  Ref<SceneObject> cameraHolder;     // nods
  f32 mouseSensitivity = 2;          // degrees a unit
  f32 upLimit = -50, downLimit = 50;
  f32 gravity = 9.87f, verticalSpeed = 0;

  void Rotate(Vec2 mouse);
  void onFrame() override;
};
