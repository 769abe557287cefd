// Units, effects, marks and loot come and go all the time: pools park finished objects and hand them out again.
// A parked object waits inactive below its pool's holder, which survives scene loads. A sweep destroys what has waited long.
#pragma once
#include "engine/core/client.h"
#include "engine/core/life.h"

struct PoolReference : PoolLife {  // from before its first activation
  Ref<SceneObject> Parent;         // the holder of its pool
  Vec3 Scale{1, 1, 1};             // when it joined; every spawn restores it
  f64 ActiveTime = 0;              // of the last join, spawn or despawn

  void Despawn(f32 delay);  // until then it stays visible and busy
  void DoDespawn();
  void SendGuestsHome();  // what belongs to other pools below it: before it is parked, or taken from its user
};

struct ObjectDestroy : Component {  // on objects with a fixed life, counted from each activation
  f32 DestroyTime = 0;
  void onEnable() override;
};

// A pooled object for as long as it is ours: reads none once it went back, even when somebody else has it by then.
class Spawned {
 public:
  Spawned() = default;
  Spawned(SceneObject* o) : _object(o), _mark(o) {}
  SceneObject* get() const { return _mark.holds() ? _object.get() : nullptr; }
  explicit operator bool() const { return get(); }
  void Despawn();

 private:
  Ref<SceneObject> _object;
  SpawnMark _mark;
};

class PoolObject {
 public:
  static constexpr i32 kUnbounded = -1;
  PoolObject(std::string type, SceneObject* source, i32 amount, i32 maxCount);

  SceneObject* Spawn();            // an idle one; at the maximum the one that has been busy longest; else none
  SceneObject* GetObject() const;  // the first idle one
  void Add(SceneObject*);          // made elsewhere, and busy
  void Create();                   // an idle one in advance
  bool RemoveAll();                // idle ones; true: nothing is left of the pool
  bool CleanUnusedPool(f64 before);
  i32 MaxCount() const { return _maxCount; }
  void SetMaxCount(i32);  // begins anew with so many idle ones

  std::string Type;  // pools are cleared by it
  Ref<SceneObject> Template, Parent;
  size_t Count() const { return PoolList.size(); }

 private:
  void Join(SceneObject*);
  template <class F>
  bool RemoveIdle(F which);
  std::vector<Ref<PoolReference>> PoolList;  // in the order they joined
  i32 _maxCount;
};

class PoolManager {
 public:
  static void CreatePool(sv type, sv key, SceneObject* source, i32 amount = 0, i32 maxCount = PoolObject::kUnbounded);
  static PoolObject* Exist(sv key);
  static SceneObject* Spawn(sv key);
  static void AddToPool(sv key, SceneObject*);
  static SceneObject* Create(sv key, const SceneObject* source);   // spawned, or a new one
  static SceneObject* MakeNew(sv key, const SceneObject* source);  // active, in the pool if there is one
  static void Despawn(SceneObject*, f32 delay = 0);                // of no pool: destroyed
  static void Despawn(Component* c) { Despawn(c ? c->object : nullptr); }
  static void ClearPool(sv type);
  static void ClearAllPools();
  static void CleanUnusedPool();  // every frame; works each CleanPoolCheckTime

  bool IsCleanPoolOnTime = true;
  f64 CleanPoolCheckTime = 30, CleanPoolInactiveTime = 60;  // seconds
  PoolManager();

 private:
  static PoolManager& self() { return the<PoolManager>(); }
  std::map<std::string, PoolObject, std::less<>> _pool;
  f64 _unusedCheckTime;
};
