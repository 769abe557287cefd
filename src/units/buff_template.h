// What is to be seen of a buff: it stays with its unit, and may have copies at the arms. Removing the buff parks it.
#pragma once
#include "assets/object_pool.h"
#include "engine/render/particles.h"

struct WorldUnit;

struct BuffTemplate : Component {
  ENUM_IN_CLASS(BuffType, Shield, Hands, Hand1, Hand2, Head, Floor, Bounds, ColliderBounds, RootBone, Chest)

  BuffType Type = BuffType::Shield;
  std::string _clipAsset;                                   // sounds when the buff begins before our eyes
  std::vector<Ref<ParticleSystem>> Particles;               // as large as the unit, of type ColliderBounds
  Vec3 BoundScale;                                          // times that size
  std::string ArmParticle, HandParticle, ShoulderParticle;  // assets: at all bones of each arm, at the first, at the second

  Ref<WorldUnit> Unit;
  bool Viewport = false;  // it was there already when the unit came
  std::vector<Spawned> BuffAttachmentList;

  void Set(WorldUnit*, bool viewport);
  void onDisable() override;

 private:
  void ShowOnArms();  // of the model that is there now
  void LoadEffect(const std::string& asset, SceneObject* bone);
  Vec3 Place() const;
  Routine UpdateC();
  u32 _round = 0;  // what was asked for in an earlier one is not wanted any more
};
