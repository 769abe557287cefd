// What an item's model can do: glow by its level, carry effects, play states of its own, float beside the hand.
#pragma once
#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "units/visual_effect.h"

struct WorldUnit;

enum class EquipmentAnimationState : u8 { Idle, Move, Attack, Equip };

struct Equipment : Component, VisualEffectCarrier {
  Ref<MeshRenderer> _renderer;
  Ref<Animator> _animator;  // of items that move by themselves

  u8 Slot = 0, Level = 0;
  u16 ID = 0xFFFF;

  void Build(u16 id, u8 attributes, bool isAdditive, bool isIllusion);
  void OnUpdate();
  u8 GetKind() const;                                                                            // ItemKind2
  bool IsWorn() const { return !_animator && dynamic_cast<SkinnedRenderer*>(_renderer.get()); }  // moves with the body
  void SetState(bool shown) { object->setActive(shown); }
  void PlayAnimation(EquipmentAnimationState, bool isSafe, f32 speed);
  void SetPKColor(u8 level);

  void CreateEffects();  // on its nodes, as the tables say
  void RemoveEffects();

  // Floats by a bone instead of being held.
  void SetFollowUnit(WorldUnit*);
  void SetFollowTarget(SceneObject* bone, Vec3 offset, f32 speed, bool distanceMultiply, bool instant);  // z: how far it may be

  void onEnable() override;
  void onFirstFrame() override { OnUpdate(); }
  void onDisable() override;

 private:
  void Init();
  void SetLevelEffect();
  void SetMaterialProperties(Material&, bool applyColor);
  void SetIllusionEffect();
  void CreateEffectOnNode(SceneObject* node, const std::string& effect, bool toChild);
  bool IsFollowed() const;
  void BeginFollow();
  Routine FollowC();

  struct StoredMaterial {
    i32 index;           // of the renderer's
    std::string shader;  // it came with
    Ref<Material> material;
    bool isLevel, isPK;
  };
  std::vector<StoredMaterial> _materials;
  bool _initialized = false, _effectLoaded = false;
  bool _isExcellent = false, _isAncient = false, _isAdditive = false, _isIllusion = false, _isIllusionLoading = false;
  u32 _effectRound = 0;  // what was asked for in an earlier one is not wanted any more
  std::vector<Ref<SceneObject>> _effects;
  Ref<SceneObject> _illusionEffect;
  Ref<WorldUnit> _followUnit;
  Ref<SceneObject> _followTarget;
  Vec3 _followOffset;  // in the world's directions
  std::optional<Vec3> _followPlace;
  f32 _followDistance = 0, _followSpeed = 0;
  bool _followDistanceMultiply = false;
  RoutineHandle _followRoutine;
};

class EquipmentManager : public Thing {  // the<EquipmentManager>()
 public:
  EquipmentManager();
  static bool IsVisualEffect() { return the<EquipmentManager>()._isVisualEffect; }
  static void UpdateVisualEffect(bool);  // whether items of units in view have their effects: as the player's settings say

 private:
  bool _isVisualEffect = true;
};

struct EquipmentController : Component {  // on weapons that look different when drawn
  Need<Animator> _animator;
  std::string _safeClip, _battleClip;  // sounds

  void SetUnit(WorldUnit*);
  void HandleUpdateSafeZone(bool isSafe);
  void onDisable() override;

 private:
  Ref<WorldUnit> _unit;
};
