#pragma once
#include "data/defines.h"
#include "data/language.h"
struct SceneLoader {  // replaced by the assets layer's
  static i32& CurrentScene() { return the<SceneLoader>().current; }
  static void LoadScene(i32 id) { the<SceneLoader>().OnLoadSceneRequest.raise(id); }
  static bool IsLogin() { return CurrentScene() == 1; }
  static bool IsCharacterSelect() { return CurrentScene() == 2; }
  static bool IsCharacterCreate() { return CurrentScene() == 3; }
  static bool IsGameplay() { return CurrentScene() == 4; }
  Signal<i32> OnLoadScene, OnLoadSceneRequest;
  i32 current = -1;
};
struct StoredServerId;
enum class DataStorageKey { Language, Settings, StoredServer };
struct DataStorage {
  template <class T> static T Load(DataStorageKey) { return T(); }
  template <class T> static void Save(DataStorageKey, const T&) {}
};
