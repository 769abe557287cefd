#include "engine/animation/animator.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"

CONTENT_COMPONENT(Animator, PoseSource, controller, state, speed, blendSeconds)

class Animators : public Thing {  // the<Animators>(): all that run
 public:
  Animators() {
    the<Frame>().at(Moment::Animation).on(this, [this] {
      for (size_t i = 0; i < all.size(); ++i) all[i]->advance(f32(Time::delta()));
    });
  }
  std::vector<Animator*> all;
};

void Animator::onCreate() {
  if (!state.empty()) restart(stateHash(state));
}
void Animator::onEnable() { the<Animators>().all.push_back(this); }
void Animator::onDisable() {  // whoever is seen there next, in a pool somebody else, does not come out of this pose
  std::erase(the<Animators>().all, this);
  before_ = {};
  left_ = 0, since_ = -1;
}

void Animator::setController(Ref<AnimationController> c) {
  controller = c;
  hash_ = left_ = 0;
  before_ = {};
  fresh_ = false;
}
void Animator::switchTo(i32 hash) {
  if (hash == hash_) return;
  constexpr f32 kMoment = 0.4f;  // seconds: whoever goes on walking so soon takes the next step, not the first one
  auto* next = controller ? controller->state(hash) : nullptr;
  const bool returns = hash == left_ && since_ < kMoment && next && next->clip && next->clip->whole().loop;
  restart(hash, returns ? leftAt_ : 0);
}
void Animator::restart(i32 hash, f32 progress) {
  auto* next = controller ? controller->state(hash) : nullptr;
  if (!next) return;
  if (hash_ && since_ >= 0) {
    bones();
    before_ = pose_;
    left_ = hash_;
    leftAt_ = std::fmod(this->progress(), 1.f);
  }
  since_ = 0;
  hash_ = hash;
  time_ = next->clip ? next->clip->whole().seconds * progress : 0;
  fresh_ = false;
}

f32 Animator::progress() const {
  auto* s = playing();
  return s && s->clip && s->clip->whole().seconds > 0 ? time_ / s->clip->whole().seconds : 0;
}
f32 Animator::length() const {
  auto* s = playing();
  f32 rate = s ? s->speed * speed : 0;
  return s && s->clip && rate > 0 ? s->clip->whole().seconds / rate : 0;
}

void Animator::advance(f32 seconds) {
  auto* s = playing();
  if (!s) return;
  time_ += seconds * speed * s->speed;
  since_ = std::max(since_, 0.f) + seconds;
  fresh_ = false;
  if (s->then && finished()) restart(s->then);
}

std::span<const Mat4> Animator::bones() const {
  auto* s = playing();
  if (!s || !s->clip) return {};
  if (fresh_) return fromBind_;
  fresh_ = true;
  sample(s->clip->whole(), time_, pose_);
  if (since_ < blendSeconds && !before_.turns.empty()) blend(before_, 1 - since_ / blendSeconds, pose_);
  auto& skeleton = controller->skeleton;
  world_.resize(skeleton.bones.size());
  fromBind_.resize(skeleton.bones.size());
  place(skeleton, pose_, world_, fromBind_);
  return fromBind_;
}
Mat4 Animator::bone(size_t index) const {
  bones();
  return index < world_.size() ? world_[index] : Mat4();
}
