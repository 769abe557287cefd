#include "assets/asset_loader.h"

#include "assets/asset_manager.h"
#include "assets/follow.h"
#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"

COMPONENT(AssetLoader, Component, _assetLoaderEvent, _assetLoadCount)

namespace {
struct LatestLoader {  // the<LatestLoader>()
  Ref<AssetLoaderEventChannelSO> channel;
};
SceneObject* objectOf(const RawRef& unit) {
  auto* c = dynamic_cast<Component*>(unit.thing());
  return c ? c->object : nullptr;
}
}  // namespace

void RCManagerAsync::LoadObjectAsset(sv bundle, sv path, sv asset, AssetCallback callback, std::shared_ptr<AsyncData> param) {
  if (asset.empty()) return callback(nullptr, param.get());
  AssetLoader::LoadAsset({std::string(bundle), std::string(path), std::string(asset), std::move(param), std::move(callback)});
}

void AssetLoader::LoadAsset(const AssetLoaderData& d) {
  auto channel = the<LatestLoader>().channel;
  if (channel && !channel->OnEventRaised.empty()) channel->RaiseEvent(d);
  else d.Callback(nullptr, d.Param.get());
}

void AssetLoader::onCreate() {
  the<LatestLoader>().channel = _assetLoaderEvent;
  _assetLoaderEvent->OnEventRaised.on(this, &AssetLoader::HandleLoadAsset);
}

void AssetLoader::HandleLoadAsset(const AssetLoaderData& d) {
  SceneObject* o = d.Param && d.Param->IsPooling ? PoolManager::Spawn(d.Path + d.Asset) : nullptr;
  if (!o) return void(_queue.emplace_back(d));
  SetObjectParameter(o, *d.Param);
  d.Callback(o, d.Param.get());
}

AssetLoader::Waiting::Waiting(const AssetLoaderData& d) : data(d) {
  if (!d.Param) return;
  parent = SpawnMark(d.Param->Parent.get());
  target = SpawnMark(d.Param->Target.get());
  unit = SpawnMark(objectOf(d.Param->Unit));
}

Routine AssetLoader::UpdateQueueC() {
  constexpr f64 kAtOnce = 0.004;  // seconds a frame, where scenes are made in steps, too
  for (;; co_await endOfFrame()) {
    const bool inSteps = the<Scenes>().step > 0;
    size_t count = std::min<size_t>(_queue.size(), _assetLoadCount);
    if (inSteps && _queue.size() > 1) NearestFirst();
    std::deque<Waiting> now(std::make_move_iterator(_queue.begin()), std::make_move_iterator(_queue.begin() + i64(count)));
    _queue.erase(_queue.begin(), _queue.begin() + i64(count));
    const f64 until = Clock::real() + kAtOnce;
    for (bool first = true; !now.empty() && (first || !inSteps || Clock::real() < until); first = false) {
      Waiting w = std::move(now.front());
      now.pop_front();
      guarded(*this, "Load", [&] { Load(w); });
    }
    _queue.insert(_queue.begin(), std::make_move_iterator(now.begin()), std::make_move_iterator(now.end()));
  }
}
// Those that the player sees best come to the front; what has no place is not kept waiting.
void AssetLoader::NearestFirst() {
  Camera* eye = the<Cameras>().main();
  if (!eye) return;
  const Vec3 from = eye->object->position();
  for (auto& w : _queue) {
    auto* p = w.data.Param.get();
    SceneObject* at = !p ? nullptr : p->Parent ? p->Parent.get() : objectOf(p->Unit);
    w.far = at ? length(at->position() - from) : p && p->Position != Vec3() ? length(p->Position - from) : 0;
  }
  std::stable_sort(_queue.begin(), _queue.end(), [](auto& a, auto& b) { return a.far < b.far; });
}

void AssetLoader::Load(Waiting& w) {
  const AssetLoaderData& d = w.data;
  AsyncData* p = d.Param.get();
  if (!d.Callback.wanted()) return;
  if (!w.target.holds()) p->Target = {};
  if (!w.parent.holds() || !w.unit.holds()) {  // it would reach somebody else by now
    p->Parent = {}, p->Unit = {};
    return d.Callback(nullptr, p);
  }
  auto* source =
      dynamic_cast<SceneObject*>(AssetManager::GetAsyncObject(AssetManager::LoadAssetAsync(d.Bundle, d.Path, d.Asset)));
  if (!source) return d.Callback(nullptr, p);
  std::string key = p && p->IsPooling ? d.Path + d.Asset : "";
  if (!key.empty()) PoolManager::CreatePool(d.Bundle, key, source);
  Ref<SceneObject> o = PoolManager::MakeNew(key, source);
  if (o && p) SetObjectParameter(o.get(), *p);
  d.Callback(o.get(), p);
}

void AssetLoader::SetObjectParameter(SceneObject* o, const AsyncData& p) {
  const Quat& r = p.Rotation;
  const bool isPlace = std::isfinite(p.Position.x + p.Position.y + p.Position.z), isTurn = std::isfinite(r.x + r.y + r.z + r.w);
  const Vec3 place = isPlace ? p.Position : Vec3();  // many come from the server
  const Quat turn = isTurn ? r : Quat();
  if (p.Parent && !p.Follow) {
    o->setParent(p.Parent.get());
    o->setLocalPosition(place);
    o->setLocalRotation(turn);
  } else {
    o->setPosition(place);
    o->setRotation(turn);
  }
  if (p.Scale.x && p.Scale.y && p.Scale.z) o->setLocalScale(p.ScaleMultiply ? o->localScale() * p.Scale : p.Scale);
  if (p.Follow) o->getOrAdd<::Follow>()->SetFollowing(p.Parent.get());
}
