// The program's five scenes. Each holds one SceneLoader, which says which scene is there now and loads the next one on request.
// Whoever resets something per scene listens to OnLoadScene; objects of the scene itself do so from its <listeners>.
#pragma once
#include "assets/named_channels.h"
#include "engine/core/object.h"

struct Canvas;
struct Image;

class SceneLoadedEvent : public Signal<i32> {
 public:
  template <class C, class F>
  Connection on(C* owner, F f) {
    refuseLateOnes(owner);
    return Signal::on(owner, std::move(f));
  }

 private:
  static void refuseLateOnes(const Thing*);  // created after the event of their own scene, they would miss it
};

struct SceneState {       // the<SceneState>()
  i32 CurrentScene = -1;  // of the loader that came last
  SceneLoadedEvent OnLoadScene;
  Signal<i32> OnLoadSceneRequest;
  Signal<bool> OnLoadingOverlay;  // shown or hidden
  Ref<SceneObject> announced;     // the scene whose event has been
};

struct SceneLoader : Component {
  enum Id : i32 { kUpdate, kLogin, kCharacterSelect, kCharacterCreate, kGameplay };
  static constexpr sv kTemplates[] = {"scene-update", "scene-login", "scene-character-select", "scene-character-create",
                                      "scene-gameplay"};

  static i32 CurrentScene() { return the<SceneState>().CurrentScene; }
  static SceneLoadedEvent& OnLoadScene() { return the<SceneState>().OnLoadScene; }
  static Signal<i32>& OnLoadSceneRequest() { return the<SceneState>().OnLoadSceneRequest; }
  static void LoadScene(i32 id) { OnLoadSceneRequest().raise(id); }
  static bool IsUpdate() { return CurrentScene() == kUpdate; }
  static bool IsLogin() { return CurrentScene() == kLogin; }
  static bool IsCharacterSelect() { return CurrentScene() == kCharacterSelect; }
  static bool IsCharacterCreate() { return CurrentScene() == kCharacterCreate; }
  static bool IsGameplay() { return CurrentScene() == kGameplay; }

  i32 _sceneId = -1;
  Ref<IntEventChannelSO> _loadSceneEvent{kLoadScene};
  Ref<Canvas> _loadingOverlay;
  Ref<Image> _progressFill;

  void HandleLoadScene(i32 id);
  void UpdateProgress(f32);
  void UpdateLoadingOverlay(bool show);
  void onCreate() override;

 private:
  void coverNext();
  Routine LoadC(i32 id);
  i32 _loadingSceneId = -1;
};
