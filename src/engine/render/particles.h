// Particle systems. No particle keeps a state: place, size and colour are functions of its number and its age, so that an
// effect can start late, be reused from a pool, and be drawn as a picture of any moment.
#pragma once
#include "engine/render/gradient.h"
#include "engine/render/renderer.h"

struct Burst {
  f32 at = 0;  // seconds after the start
  i32 count = 10;
};
RECORD(Burst, at, count)

struct Particle {  // a living one, as scripts read and write it
  u32 number = 0;
  f32 age = 0, lifetime = 0;
  f32 startSize = 0;
  Vec3 position;  // in the world
};

// Particles fly to a target: freely at first, straight to it in the end. Beside the system, or above it.
struct HomingParticles : Component {
  Ref<SceneObject> target;
  bool follow = true;  // the target; else they fly to the point
  Vec3 point;          // in the world
  f32 bend = 2;        // higher ones turn later
};

struct ParticleSystem : Renderer {
  ENUM_IN_CLASS(Shape, Point, Sphere, Hemisphere, Cone, Circle, Box)
  ENUM_IN_CLASS(Facing, Camera, Sky, Way)  // Sky: lies as its object lies. Way: upright along the flight
  // When
  f32 duration = 5;
  bool looping = true, prewarm = false;  // prewarm: as if it had run for one duration
  f32 startDelay = 0;
  f32 rate = 10;  // births a second
  std::vector<Burst> bursts;
  i32 maxParticles = 200;
  // As born: values lie between the two numbers
  Vec2 startLifetime{1, 1}, startSpeed{1, 1}, startSize{0.2f, 0.2f}, startRotation;  // degrees
  Color startColor, startColorTo{1, 1, 1, 0};                                        // the second one: clear for none
  Shape shape = Shape::Point;
  f32 shapeRadius = 0.5f, shapeAngle = 25;  // degrees off the middle, of a cone
  Vec3 shapeScale{1, 1, 1};
  // While they live
  Vec3 velocity;  // units a second
  Vec3 velocityMultiplier{1, 1, 1};
  f32 gravity = 0, drag = 0;     // drag: how much of the speed is lost a second
  f32 orbit = 0, spin = 0;       // degrees a second, around the upright axis and around themselves
  f32 wobble = 0;                // units to the sides
  std::vector<ColorKey> colors;  // times the start colour
  std::vector<ValueKey> sizes;   // times the start size
  bool worldSpace = false;       // they stay where they are when the object moves on
  // How they look
  Ref<Sprite> sprite;
  i32 sheetColumns = 1, sheetRows = 1;
  f32 sheetCycles = 1;  // how often the sheet is played in a life; 0: one picture for each, by chance
  Facing facing = Facing::Camera;
  Vec3 sizeMultiplier{1, 1, 1};  // of the start size
  bool mirrored = false;         // every second one is
  f32 strength = 1;              // up to 4
  u8 cover = 0;                  // 0 adds to what is behind, 255 covers it

  Event<> onStopped;  // once, when the last particle of a finished system is gone

  void play();  // from the beginning; also when the object is enabled
  void stop();  // no more births
  bool isAlive() const;
  void setStartColor(Color c) { startColor = c; }

  std::span<const Particle> live() const;  // valid until the next call
  void write(std::span<const Particle>);   // their start sizes count from now on

  Box3 bounds() const override;
  void draw(DrawList&) override;
  void onEnable() override;
  void onDisable() override;
  void onFrame() override;

 private:
  struct Born {  // what follows from the number alone
    f32 age, lifetime, size, turn, chance;
    Vec3 from, way;
  };
  template <class F>
  void each(F) const;
  Born born(u32 number, f32 age) const;
  Vec3 placeOf(const Born&) const;  // from the emitter
  f64 now() const;                  // since the start
  f32 lifeOf(u32 number) const;
  const Mat4& emitter(f32 age) const;
  bool areDots(const View&) const;

  f64 started_ = 0;
  f64 stoppedAt_ = 1e30;
  bool reported_ = false;
  Ref<HomingParticles> homing_;
  struct Place {
    f64 at;
    Mat4 world;
  };
  std::vector<Place> places_;  // where the emitter was, for worldSpace
  std::vector<f32> sizes_;     // written by scripts, by number; 0: none
  mutable std::vector<Particle> live_;
};
