// Whatever the server names by an index and shows in the world: its place and facing, its name plate, the marks below it.
// Positions are in tiles: x and z on the map, y the ground's height. Directions are yaw angles in degrees.
#pragma once
#include "engine/core/object.h"

struct DecalController;
struct Name3D;
struct OnObjectDestroy;
struct UIPool;
struct WorldCreature;
struct WorldObjectCollider;
struct WorldPlayer;
struct WorldUnit;

ENUM(WorldObjectType, None, Player, Creature, NPC, Item, Object, Misc, Gate, MiningArea)
ENUM(EntityProjectorId, Shadow, Target, PvP)

struct EntityProjector {
  Ref<SceneObject> ProjectorObject;  // none until it has been loaded
  Ref<DecalController> Decal;        // of PvP rings
  Color Color{1, 1, 1, 1};
};

struct ObjectBase : Component {
  enum PositionType : u8 { kPlace = 1, kSlide = 2, kSlideToo = 3, kWalkTarget = 4 };

  Ref<UIPool> _namePool;
  Ref<SceneObject> BodyContainer;
  Ref<WorldObjectCollider> Collider;
  Signal<bool> OnUpdateSafeZone;  // has entered or left one

  static constexpr u32 kNobody = 0xFFFFFFFF;
  u32 ID = kNobody;  // of the server, for what is in the world
  WorldObjectType Type = WorldObjectType::None;
  bool IsLive = false, IsTranslated = false, IsUsingPath = false;
  f32 LootAtDirection = 0;  // the last one that was set
  Vec3 MovementTarget;
  Vec3 _bodyPosition;
  Ref<SceneObject> RootBone;
  Ref<OnObjectDestroy> _objectDestroy;
  std::string Name;
  bool IsName = false;
  std::string _nameColorA, _nameColorB;  // as texts like "#FFCC00"; empty: by the rules
  Ref<Name3D> _name3D;

  WorldUnit* ToUnit();  // itself as what it is, else none
  WorldPlayer* ToPlayer();
  WorldCreature* ToCreature();
  bool IsMe() const;
  Vec3 Position() const { return object->position(); }
  f32 Direction() const;

  // ---- life: made by the viewport, which calls Create, then Init
  virtual void Create(u32 id);
  virtual void Init() {}
  virtual void OnDestroyObject();
  void onDestroy() override;

  // ---- place
  void UpdatePosition(f32 x, f32 z, f32 direction, u8 type);
  void SetDirection(f32 angle, bool smooth);
  void SetDirection(Vec3 point, bool smooth) { LookAt(point.x, point.z, smooth); }
  void LookAt(f32 x, f32 z, bool smooth);
  void TriggerOnChangeCoordinate();
  virtual void OnChangeCoordinate() {}
  virtual void OnTriggerMotionMovement() {}
  virtual void SetMoving(bool) {}
  virtual bool IsMount() const { return false; }
  bool IsSafe() const;
  bool IsIn(Vec3 low, Vec3 high) const;
  bool IsSameCoordinate(Vec3) const;

  // ---- shape
  f32 GetHeight() const;
  f32 GetColliderRadius() const;
  Vec3 GetColliderBounds() const;  // half its size
  SceneObject* GetRootBone() const { return RootBone ? RootBone.get() : object; }
  void SetColliderActive(bool);

  // ---- name plate
  virtual std::pair<Color, Color> GetNameColor() const { return {{1, 1, 1, 1}, {1, 1, 1, 1}}; }  // top, bottom
  void SetName(std::string);
  void RemoveName();
  void SetNameColor(u8 count, std::string a, std::string b);
  void UpdateNameColor();
  void SetDisplayName(bool);
  void SetDisplayHP(bool);
  void SetCurrentDialog(const std::string&);
  void SetDialogDisplay();

  // ---- marks on the ground
  bool HasProjector(EntityProjectorId id) const { return _proyectors.contains(id); }
  EntityProjector* GetEntityProjector(EntityProjectorId);
  void LoadProjector(EntityProjectorId, Color = {1, 1, 1, 1});
  void SetProjectorColor(EntityProjectorId, Color);
  void UnloadProjector(EntityProjectorId);

 private:
  Routine SmoothTraslationC();
  Routine SmoothRotationC();
  void AttachProjector(EntityProjectorId, SceneObject*);
  std::map<EntityProjectorId, EntityProjector> _proyectors;
  Vec3 _position;
  Quat _rotation;
  i32 _safeZoneState = -1;  // not known yet
  RoutineHandle _translationRoutine, _rotationRoutine;
};
