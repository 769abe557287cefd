// What a model can do: its skeleton, and states by name, each with a clip. "people" has its states in the text "people.states",
// a line each: NAME CLIP SPEED [THEN], where THEN is the state that follows at the end.
#pragma once
#include "engine/core/kind.h"
#include "engine/model/skeleton.h"

struct Clip : Asset {
  ClipData data;                   // empty until whole() is asked for those of a bundle: a figure has many and shows few
  std::function<ClipData()> read;  // none: data is all there is
  const ClipData& whole();
  static Clip* find(sv name);
};

i32 stateHash(sv name);

struct AnimationState {
  std::string name;
  Ref<Clip> clip;
  f32 speed = 1;  // of the clip, times that of the animator
  i32 then = 0;   // hash of the state that follows; 0: the clip repeats, or keeps its last frame
};

struct AnimationController : Asset {
  SkeletonData skeleton;
  std::vector<AnimationState> states;
  const AnimationState* state(i32 hash) const;
  f32 seconds(size_t index) const;  // how long the state in that place takes at speed 1; 0 when there is none
  void add(AnimationState);
  static AnimationController* find(sv name);

 private:
  std::unordered_map<i32, size_t> byHash_;
};

struct Pose {  // one turn a bone, relative to its parent; where the hips are, relative to the bind pose
  std::vector<Quat> turns;
  Vec3 offset;
};
void sample(const ClipData&, f32 seconds, Pose& out);  // at most its end; loops wrap
void blend(const Pose& from, f32 share, Pose& to);     // share: what remains of `from`
void place(const SkeletonData&, const Pose&, std::span<Mat4> world, std::span<Mat4> fromBind);
