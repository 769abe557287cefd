// Plays the states of a controller. Bones are worked out when somebody looks at them: who is not seen costs next to nothing.
#pragma once
#include "engine/animation/controller.h"
#include "engine/model/pose.h"

struct Animator : PoseSource {
  Ref<AnimationController> controller;
  std::string state;  // it begins with
  f32 speed = 1;
  f32 blendSeconds = 0.12f;  // from one state to the next

  void switchTo(i32 hash);                   // nothing when it is playing; a loop that was left just now goes on
  void restart(i32 hash, f32 progress = 0);  // progress: where in the clip; unknown states are ignored
  void setController(Ref<AnimationController>);

  i32 current() const { return hash_; }  // 0: none
  f32 progress() const;                  // 1 at the end of the clip; loops go on counting
  f32 length() const;                    // seconds, at the present speed
  bool finished() const { return progress() >= 1; }

  std::span<const Mat4> bones() const override;
  Mat4 bone(size_t index) const;  // its place in the space of the own object

  void onCreate() override;
  void onEnable() override;
  void onDisable() override;

 private:
  friend class Animators;
  void advance(f32 seconds);
  const AnimationState* playing() const { return controller ? controller->state(hash_) : nullptr; }
  i32 hash_ = 0;
  f32 time_ = 0;                // seconds of the clip
  f32 since_ = 0;               // seconds since the last change of state; -1: it has not moved since it was switched on
  i32 left_ = 0;                // the state before it
  f32 leftAt_ = 0;              // its progress then
  mutable bool fresh_ = false;  // the bones are those of now
  mutable Pose pose_;
  Pose before_;  // that of the last change
  mutable std::vector<Mat4> world_, fromBind_;
};
