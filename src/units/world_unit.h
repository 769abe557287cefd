// A unit that stands in the world and is animated: every player and every creature. The functions are grouped by the file that
// has them.
// A unit says what it wants (SetClass, CreateEquipment, SetBodyModel), and LoadModel asks for whatever is missing; each model
// that comes is compared with what is wanted by then. People have one Animator on their body, whose pose skinned parts below it
// follow. GetBone("GripRight") gives an object that keeps to a bone. After whatever comes between, GoOn brings a unit and its
// mount back to standing or walking.
#pragma once
#include "assets/object_pool.h"
#include "engine/animation/animator.h"
#include "engine/core/lookup.h"
#include "units/equipment_data.h"
#include "units/object_base.h"

struct AsyncData;
struct Equipment;
struct MountItem;
struct SkillReaper;

struct BuffID {  // of those that the client itself acts upon
  static constexpr u16 Rooted = 57, Stun = 61, Restriction = 65, Sleep = 72, Blind = 73, Binding = 241, Gravekeeper = 306,
                       Illusion = 405;
};
struct UnitBuff {
  u16 ID = 0;
  Spawned Effect;  // none until it has been loaded
};

struct WorldUnit : ObjectBase {
  static constexpr u16 kNone = 0xFFFF;

  Ref<SceneObject> InitialSoul;  // stands there while the model is not loaded
  bool IsVisible = false;        // the model is to be seen, not the soul
  i32 Level = 0;
  u8 HP = 0;  // percent
  u32 LastTarget = kNobody;

  // ---- unit_state.cpp
  void Init() override;
  void OnDestroyObject() override;
  void onEnable() override;
  void onDisable() override;
  void onFrame() override;
  void OnTriggerMotionMovement() override;
  void Die();
  void UpdateHP(u8 percent);
  void SetVisibleStatus(bool);
  void SetSoulStatus(bool);
  void BeginTeleport();
  void EndTeleport();
  void CreateTargetMark() { LoadProjector(EntityProjectorId::Target); }
  void DestroyTargetMark() { UnloadProjector(EntityProjectorId::Target); }
  bool IsStun() const { return HasBuff(BuffID::Stun) || HasBuff(BuffID::Sleep); }
  bool IsSlowDownMotion() const;
  bool IsFlying() const;
  bool IsSwiming() const;
  virtual bool IsAlwaysFlying() const { return false; }
  virtual bool IsOwn() const { return IsMe(); }  // what settings call the player's own
  virtual void UpdateDie() {}

  // ---- unit_walk.cpp
  bool IsMove = false;
  std::vector<Vec3> PathList;  // still ahead
  Vec3 LastTriggeredChange;
  f32 _movementSpeed = 0;  // tiles a second
  void SetMovementSpeed(f32 speed) { _movementSpeed = std::isfinite(speed) ? std::max(speed, 0.f) : 0; }
  void ClearPath();
  void AddPath(Vec3 p) { PathList.push_back(p); }
  i32 GetPathLenght() const { return i32(PathList.size()); }
  void SetMoving(bool) override;
  void UpdateMovement();
  bool IsImmobilized() const;
  virtual bool IsMoveAllowed() const;

  // ---- unit_animation.cpp; ids of the states of people, or of CreatureAction for models with a skeleton of their own
  i32 CurrentAction = 0, CurrentAttackAction = -1;
  u16 CurrentAttack = 0;  // skill
  f32 CurrentAnimationSpeed = 0.25f;
  bool _isLoopAnimation = false, _isIdle = false, _usingPlayerSkeleton = false;
  bool _weaponFlies = false;  // on its own: the hand is empty
  i32 _currentStateHash = -1, _previousStateHash = -1;
  void PlayAnimation(i32 animation, bool loop);
  void PlayLastAnimation();
  void GoOn();  // with standing or walking, the mount too: after whatever came between
  void PlayIdle();
  virtual void PlayWalk();
  void PlayDie();
  void StopAnimation();
  virtual void PlayInterrupt() {}
  virtual i32 ApplyAnimation(i32 animation) { return animation; }
  i32 GetIdleAnimtion();
  i32 GetWalkAnimation();
  f32 GetAnimationSpeed();
  void UpdateAnimationState();
  bool IsStateHash(i32) const;
  bool IsAnimationFinished(i32 hash) const;
  bool IsPlayingDeathAnimation() const;
  bool IsPreviousAnimation() const;
  f32 GetAnimationTime() const;
  bool IsNonLoopAnimation() const { return !_isLoopAnimation; }
  virtual void StartAttack(u16 skill);
  void EndAttack();
  void SetWeaponFlies(bool);
  void FaceTarget(u32 target, f32 otherwise, bool smooth);  // none in view, or itself: that direction
  virtual void Attack(u32 /*target*/, u8 /*type*/, u16 /*skill*/, f32 /*x*/, f32 /*y*/, f32 /*direction*/, i32 /*data*/) {}
  virtual void PlayIdleSound() {}
  virtual void PlayDieSound() {}
  virtual void PlayInterruptSound() {}

  // ---- unit_model.cpp; all models are loaded later, and what comes is looked at: is it still wanted?
  enum AttachmentType : i32 { Base, EquipmentModel, Hair, Misc };
  struct ModelData {
    i32 Id = -1, SubId = -1;  // body model; class and step of a class part; item
    Ref<SceneObject> Model;
    void Display(bool);
    void Despawn();
  };
  struct AttachmentData : ModelData {
    Ref<Equipment> Item;
  };
  Ref<Animator> _animator;  // of the figure; none while there is no model
  u8 _class = 255, _baseClass = 0, _changeUp = 0;
  u16 _bodyModelId = kNone;
  f32 _itemScale = 1, _scale = 1;
  f32 _lift = 0;  // of the body, above the ground
  u8 Class() const { return _class; }
  u8 BaseClass() const { return _baseClass; }
  u8 ChangeUp() const { return _changeUp; }
  static sv PartName(i32 slot);  // "Helm" to "Boot"; empty for other slots
  bool IsMaleOrFemale() const;   // true: male
  void SetClass(u8 classByte);
  void SetBodyModel(u16 creatureId);
  void LoadModel();  // whatever is missing or no longer right
  void LoadClassModel();
  void LoadClassModel(i32 slot);
  bool CanLoadClassModel(i32 slot);
  void UnloadSkeleton();
  void UnloadBodyModel();
  void UnloadAttachments();  // with all that shines around it
  void UnloadAttachment(AttachmentType);
  void UnloadAttachment(AttachmentType, i32 slot);
  void AddAttachment(AttachmentType, i32 slot, AttachmentData);
  AttachmentData* GetAttachment(AttachmentType, i32 slot);
  void DisplayBodyModel(bool);
  void DisplayAttachment(bool);
  void DisplayAttachment(AttachmentType, i32 slot, bool);
  virtual void OnModelLoaded() {}
  virtual bool IsShadow() const { return true; }
  void CreateShadow();
  SceneObject* GetBone(sv name);   // keeps to that bone; none when the figure has no such bone
  SceneObject* GetBone(i32 slot);  // where an item of that slot is held
  SceneObject* GetChestBone() { return GetBone("Chest"); }
  SceneObject* Body() const { return BodyContainer ? BodyContainer.get() : object; }

  // ---- unit_equipment.cpp; slots 0 to 8
  void CreateEquipment(const EquipmentData&, bool all = false);  // all: one of a whole list
  void RemoveEquipment();
  void RemoveEquipment(u8 slot);
  void BuildEquipment();
  void BuildEquipment(i32 slot);
  void DestroyEquipment();
  void UpdateIllusion();  // the left hand's blade is one while its buff lasts
  bool CanLoadEquipment(i32 slot);
  bool IsEquipmentHidden() const;  // by the player's settings
  Equipment* GetEquipment(i32 slot);
  const EquipmentData* GetEquipmentData(i32 slot) const;
  u16 GetEquipmentID(i32 slot) const;
  u8 GetEquipmentLevel(i32 slot) const;
  u8 GetEquipmentType(i32 slot) const;  // ItemKind2
  bool IsTwoHandWeapon(i32 slot) const;
  bool IsUsingWing() const { return GetEquipmentID(7) != kNone; }
  bool AreWeaponsOut() const;
  void UpdateWeaponsOut(bool instant);
  void PlayEquipmentAnimation(i32 state, f32 speed);
  std::string GetArrowType() const;
  u8 GetBookLevel() const;
  i32 GetMovementSound();

  // ---- unit_level_effects.cpp
  bool IsFullAncientSet = false;
  u8 _elementalAttribute = 0;
  u8 ElementalAttribute() const { return _elementalAttribute; }
  void UpdateEquipmentLevelEffect();
  void UpdateEquipmentLevelEffect(i32 slot);
  void UpdateEquipmentSetLevelEffect();
  void SetFullAncientSet(bool);
  void UpdateElementalAttribute(u8 element);
  void UpdateBodyElementalMaterial();
  i32 GetEquipmentSetMinLevel() const;
  void UnloadEffects();

  // ---- unit_mount.cpp
  u16 _mountId = kNone;
  Ref<MountItem> _mount;
  void SetMountId(u16);  // LoadMount shows it
  u16 GetMountId() const { return _mountId; }
  i32 GetMountType() const;  // MountType
  bool IsMount() const override;
  void LoadMount();
  void UnloadMount();
  void DisplayMount(bool);
  void UpdateMountDisplay();  // after a step or a change of maps: in the other edition nobody rides in safe places
  void PlayMount(i32 state);  // MountState
  void UpdatePositionByMount();

  // ---- unit_buffs.cpp
  std::map<u16, UnitBuff> m_Buff;
  Ref<SkillReaper> Reaper;
  bool HasBuff(u16 id) const { return m_Buff.contains(id); }
  UnitBuff* GetBuff(u16 id) { return valueIn(m_Buff, id); }
  void AddBuff(u16 id, bool viewport);
  void RemoveBuff(u16 id);
  void InitBuff();
  void PlayEffect(u16 effect);
  void SkillEffect(u32 index, u16 skill, bool follow);

 protected:
  void ApplyBuffEffect(u16 id, bool viewport);
  void RemoveBuffEffect(u16 id);
  void LoadReaper();
  void OnLoadMount(SceneObject*, u16 id);
  void LoadSkeleton();
  void LoadBodyModel();
  void LoadLamp();
  void BuildEquipment(const EquipmentData&, bool all);
  void OnLoadEquipment(SceneObject*, i32 slot, u16 id, bool all);
  void SetWeaponsOut(bool out, i32 slot, bool instant);
  bool HasLevelEffect(i32 slot);
  void ShowElement();
  void ShowAura(const std::string& asset, std::function<bool()> wanted);
  void UpdateEffects();
  std::shared_ptr<AsyncData> ForMe();                                    // for a load that this unit asks for
  Ref<Animator> _skeleton;                                               // that of people
  std::map<i32, EquipmentData> _equipmentData;                           // by slot
  std::map<AttachmentType, std::map<i32, AttachmentData>> _attachments;  // by slot
  std::optional<ModelData> _bodyModel;
  std::map<i32, std::map<i32, Ref<SceneObject>>> _equipmentLevelEffect;  // by slot and limb
  std::map<std::string, Ref<SceneObject>> _auras;                        // by asset: of sets, of its element
};
