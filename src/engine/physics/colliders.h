// All colliders that are on, and what rays find among them.
#pragma once
#include "engine/physics/collider.h"

class Colliders : public Thing {  // the<Colliders>()
 public:
  std::optional<RayHit> nearest(const Ray&, f32 far = 1000, u32 layers = ~0u);  // one bit an object layer
  std::vector<RayHit> all(const Ray&, f32 far = 1000, u32 layers = ~0u);        // nearest first, each collider once
  void forgetPresses() {
    for (auto& p : presses_) p.on = {};
  }  // what is pressed now is not clicked

  Colliders();
  ~Colliders() override;

 private:
  friend struct Collider;
  struct World;
  struct Press {
    i64 pointer;
    Vec2 pixel;
    Ref<Collider> on;
    f64 time;
  };
  void add(Collider&);
  void remove(Collider&);
  void follow();  // those that moved
  void click();
  Collider* under(Vec2 pixel);

  std::unique_ptr<World> world_;
  std::vector<Collider*> on_, surfaces_;
  std::vector<Ref<Collider>> fresh_;  // came in this frame: their place is looked at for each ray
  u64 followed_ = 0;                  // frame in which all were looked at
  std::vector<Press> presses_;
};
