// The loaded scenes. One main scene at a time, made from a template whose file has the sections <listeners> and <windows>;
// further ones (maps) stand beside it. The old scene is destroyed whole before the first create of the new one.
#pragma once
#include "engine/core/object.h"

struct Template;

struct SceneLoad : Operation {
  std::string name;
  f32 progress = 0;      // 0 to 1
  bool dropped = false;  // a later request took its place
};

class Scenes : public Thing {
 public:
  Scenes();

  // Loaded during the next frame, before its hooks. One at a time; of those that come meanwhile only the last counts.
  std::shared_ptr<SceneLoad> load(std::string templateName);
  SceneObject* current() const { return main_; }  // root of the main scene; never none

  // Beside the main one, until it is destroyed or the main scene changes: a map out of a bundle. None: there is no such template.
  SceneObject* addScene(Template*);
  SceneObject* addEmpty(std::string name = {});

  void keep(SceneObject*);  // survives scene loads
  SceneObject* kept() const { return kept_; }

  bool loading() const { return next_ != nullptr; }  // another main scene has been asked for
  bool creating() const { return creating_; }        // the main scene's objects are being created
  Signal<> beforeLoad;                               // the old scene still stands

  template <class T>
  std::vector<T*> all(bool inactiveToo = false) const {  // in all scenes
    std::vector<T*> out;
    for (auto* root : roots()) root->all(out, inactiveToo);
    return out;
  }
  std::vector<SceneObject*> roots() const;

  void update();  // by the frame

 private:
  void replace(SceneLoad&);
  void end();
  SceneObject* main_;
  SceneObject* kept_;
  std::vector<Ref<SceneObject>> others_;
  std::shared_ptr<SceneLoad> next_;
  bool creating_ = false;
};
