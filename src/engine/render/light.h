// The light of the world: one sun, sky and fog a map, and lamps near which units grow warm. Static meshes carry the light of
// their lamps in their vertices.
#pragma once
#include "engine/core/object.h"

struct MapLight : Component {  // the one enabled last counts; without any it is a clear afternoon
  Vec3 toSun{-0.30f, 1.12f, -0.86f};
  Color sun = colorOf(0xFFE2B0FF), sky = colorOf(0x8FA9D8FF), bounce = colorOf(0x6A4C5EFF), rim = colorOf(0xBFD8FFFF);
  Color fill = colorOf(0x000000FF);  // on units only
  Color fog = colorOf(0x8FA8B8FF);
  f32 sunPower = 1.9f, skyPower = 0.62f, bouncePower = 0.42f, rimPower = 0.55f, fillPower = 0, fogPower = 1;
  f32 fogNear = 21, fogFar = 60;     // by distance from the eye
  f32 mistFull = -3, mistGone = -1;  // by height
  f32 clouds = 0;                    // how dark their shadows are that wander over the ground
  f32 glow = 0.9f, vignette = 0.28f;

  void onEnable() override;
  void onDisable() override;
};

struct Lamp : Component {
  Color color = colorOf(0xFFA24EFF);
  f32 power = 0.8f, reach = 5;
  void onEnable() override;
  void onDisable() override;
};

struct NearLamps {  // what reaches a unit, linear
  Vec3 light, from;
};

class Lights {  // the<Lights>()
 public:
  Lights();
  const MapLight& map() const;
  const MapLight& window() const { return window_; }  // of figures in windows, whatever the time outside
  NearLamps at(Vec3) const;

 private:
  friend struct MapLight;
  friend struct Lamp;
  std::vector<MapLight*> maps_;
  std::vector<Lamp*> lamps_;
  MapLight usual_, window_;
};

Vec3 linear(Color);  // as shaders do it
