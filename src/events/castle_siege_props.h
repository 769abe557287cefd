// What stands in the castle and follows the siege: its flags, and the shield around the crown.
#pragma once
#include "engine/render/renderer.h"

struct WorldUnit;

struct AI_CastleSiegeFlag : Component {
  Need<MeshRenderer> FlagMesh;
  i32 MaterialID = 0;  // part of the mesh that shows the emblem
  void onCreate() override;
  void UpdateFlag();
};

struct AI_CastleSiegeShield : Component {  // its children are the shield
  void onFirstFrame() override;
  void UpdateState();
};

class AI_CastleSiegeManager {  // the<AI_CastleSiegeManager>()
 public:
  void AddFlag(AI_CastleSiegeFlag&);
  void UpdateFlag();
  void SetShield(AI_CastleSiegeShield&);
  void UpdateShield();
  void Reset() { _flags.clear(), _shield = {}; }

 private:
  std::vector<Ref<AI_CastleSiegeFlag>> _flags;
  Ref<AI_CastleSiegeShield> _shield;
};

struct CastleSiegeTower : Component {  // in the model of a tower that shoots
  Need<SceneObject> TowerAttackBone;
  void Attack(WorldUnit& target);
};
