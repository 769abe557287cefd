// Creates scene objects beside the game's course: a request waits in a queue, a bounded number is served at the end of each
// frame, and what comes is placed and handed to the callback. Pooled objects that are idle come at once.
//   auto place = std::make_shared<AsyncData>();
//   place->Parent = hand;
//   RCManagerAsync::LoadObjectAsset("items", "Items/", "Sword", {this, &Unit::OnWeapon}, place);
#pragma once
#include <any>

#include "assets/channel.h"
#include "assets/object_pool.h"

struct WorldUnit;

struct AsyncData {  // where it goes; others derive records with what their callbacks need
  Vec3 Position;
  Quat Rotation;
  Ref<SceneObject> Parent;
  Ref<SceneObject> Target;  // for the callback, as Unit and Params
  bool Follow = false;      // keeps to Parent without being its child
  Ref<WorldUnit> Unit;      // whom it is for
  bool IsPooling = true;
  Vec3 Scale;  // 0 in any part: the object's own
  bool ScaleMultiply = false;
  std::vector<std::any> Params;
  virtual ~AsyncData() = default;
};

// Not called when its owner is gone, or was parked in a pool since: what was loaded goes back then.
class AssetCallback {
 public:
  using Call = std::function<void(SceneObject*, AsyncData*)>;  // no object: it could not be had
  AssetCallback() = default;
  AssetCallback(Call c) : _call(std::move(c)) {}  // for what lives as long as the Client
  AssetCallback(Component* owner, Call c) : _call(std::move(c)), _mark(owner->object), _owner(owner), _owned(true) {}
  template <class C>
  AssetCallback(C* owner, void (C::*f)(SceneObject*, AsyncData*))
      : AssetCallback(owner, [owner, f](SceneObject* o, AsyncData* d) { (owner->*f)(o, d); }) {}

  bool wanted() const { return !_owned || (_owner && _mark.holds()); }
  void operator()(SceneObject* o, AsyncData* d) const {
    if (_call && wanted()) _call(o, d);
  }

 private:
  Call _call;
  SpawnMark _mark;
  Ref<Component> _owner;
  bool _owned = false;
};

struct AssetLoaderData {  // one request
  std::string Bundle, Path, Asset;
  std::shared_ptr<AsyncData> Param;
  AssetCallback Callback;
};
CHANNEL_KIND(AssetLoaderEventChannelSO, AssetLoaderData);
inline const ChannelName<AssetLoaderEventChannelSO> kLoadAsset{"Assets/LoadAsset"};

struct AssetLoader : Component {  // one for the whole program, kept across scenes
  Ref<AssetLoaderEventChannelSO> _assetLoaderEvent{kLoadAsset};
  u32 _assetLoadCount = 32;  // a frame

  static void LoadAsset(const AssetLoaderData&);  // with no loader there, calls back with none
  void HandleLoadAsset(const AssetLoaderData&);
  static void SetObjectParameter(SceneObject*, const AsyncData&);

  void onCreate() override;
  void onEnable() override { start(UpdateQueueC()); }
  void onDisable() override { stopRoutines(); }  // what is waiting stays

 private:
  struct Waiting {
    AssetLoaderData data;
    SpawnMark parent, target, unit;  // as they were when it was asked for
    f32 far = 0;                     // from the camera, see NearestFirst
    explicit Waiting(const AssetLoaderData&);
  };
  Routine UpdateQueueC();
  void NearestFirst();
  void Load(Waiting&);
  std::deque<Waiting> _queue;
};

struct RCManagerAsync {
  static void LoadObjectAsset(sv bundle, sv path, sv asset, AssetCallback = {}, std::shared_ptr<AsyncData> = {});
};
