#include "assets/scene_loader.h"

#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

COMPONENT(SceneLoader, Component, _sceneId, _loadSceneEvent, _loadingOverlay, _progressFill)

void SceneLoadedEvent::refuseLateOnes(const Thing* owner) {
  auto* c = dynamic_cast<const Component*>(owner);
  auto& scenes = the<Scenes>();
  bool late = scenes.creating() && the<SceneState>().announced == scenes.current();
  if (c && late && c->object->isUnder(scenes.current()))
    throw std::logic_error(str(c->info->name, " waits for the scene event that has just been: its place is in <listeners>"));
}

void SceneLoader::onCreate() {
  auto& state = the<SceneState>();
  state.CurrentScene = _sceneId;
  state.announced = the<Scenes>().current();
  if (_loadSceneEvent) _loadSceneEvent->OnEventRaised.on(this, &SceneLoader::HandleLoadScene);
  state.OnLoadSceneRequest.on(this, &SceneLoader::HandleLoadScene);
  state.OnLoadScene.raise(_sceneId);
  auto& scenes = the<Scenes>();
  scenes.beforeLoad.on(this, &SceneLoader::coverNext);
  constexpr Id kNext[] = {kLogin, kCharacterSelect, kGameplay, kCharacterSelect};
  if (_sceneId >= 0 && size_t(_sceneId) < std::size(kNext)) scenes.expect(std::string(kTemplates[kNext[_sceneId]]));
}
void SceneLoader::coverNext() {  // the overlay stays until the next scene is whole
  if (!_loadingOverlay || !_loadingOverlay->isEnabled()) return;
  SceneObject* top = _loadingOverlay->object;
  while (top->parent() && top->parent()->above<Canvas>()) top = top->parent();
  the<Scenes>().cover(top);
  if (_progressFill) the<Scenes>().progress.on(_progressFill.get(), [fill = _progressFill.get()](f32 p) { fill->setFill(p); });
}

void SceneLoader::HandleLoadScene(i32 id) {
  if (id == _loadingSceneId || id == _sceneId) return;
  if (id < 0 || size_t(id) >= std::size(kTemplates)) return log(Log::Error, "there is no scene ", id);
  _loadingSceneId = id;
  UpdateProgress(0);
  UpdateLoadingOverlay(id == kUpdate || id == kGameplay);
  start(LoadC(id));
}
Routine SceneLoader::LoadC(i32 id) {
  auto load = the<Scenes>().load(std::string(kTemplates[id]));
  while (!load->done) {
    UpdateProgress(load->progress + 0.1f);
    co_await nextFrame();
  }
  if (_loadingSceneId != id) co_return;
  _loadingSceneId = -1;  // this scene is still there: the other could not be loaded
  UpdateLoadingOverlay(false);
}

void SceneLoader::UpdateProgress(f32 p) {
  if (_progressFill) _progressFill->setFill(p);
}
void SceneLoader::UpdateLoadingOverlay(bool show) {
  if (_loadingOverlay) {
    _loadingOverlay->setEnabled(show);
    if (auto* caster = _loadingOverlay->object->get<PointerCaster>()) caster->setEnabled(show);
  }
  the<SceneState>().OnLoadingOverlay.raise(show);
}
