// The loaded scenes. One main scene at a time, made from a template whose file has the sections <listeners> and <windows>;
// further ones (maps) stand beside it. The old scene is destroyed whole before the first create of the new one.
#pragma once
#include "engine/core/object.h"

struct SceneLoad : Operation {
  std::string name;
  f32 progress = 0;      // 0 to 1
  bool dropped = false;  // a later request took its place
};

class Scenes : public Thing {
 public:
  Scenes();

  // A scene may be larger than a frame. With a step it is read and created in pieces of about that many seconds, see
  // Frame::halfway; without one it is there at once.
  f64 step = 0;
  void expect(std::string templateName);  // it comes next: read in pieces, while this one is played
  void cover(SceneObject*);               // stays from the old scene until the next one is whole
  bool covered() const { return bool(cover_); }
  Signal<f32> progress;  // 0 to 1, of the scene that is being made

  // Loaded during the next frame, before its hooks. One at a time; of those that come meanwhile only the last counts.
  std::shared_ptr<SceneLoad> load(std::string templateName);
  SceneObject* current() const { return main_; }  // root of the main scene; never none

  // Beside the main one, until it is destroyed or the main scene changes: for a map.
  SceneObject* addEmpty(std::string name = {});

  void keep(SceneObject*);  // survives scene loads
  SceneObject* kept() const { return kept_; }

  bool loading() const { return next_ || now_; }  // another main scene has been asked for
  bool creating() const { return creating_; }     // the main scene's objects are being created
  Signal<> beforeLoad;                            // the old scene still stands

  template <class T>
  std::vector<T*> all(bool inactiveToo = false) const {  // in all scenes
    std::vector<T*> out;
    for (auto* root : roots()) root->all(out, inactiveToo);
    return out;
  }
  std::vector<SceneObject*> roots() const;

  bool update();  // by the frame; false while a scene is being made

 private:
  bool advance();
  bool replace();  // false: there is no such template
  void end();
  SceneObject* main_;
  SceneObject* kept_;
  std::vector<Ref<SceneObject>> others_;
  std::shared_ptr<SceneLoad> next_, now_;
  Ref<SceneObject> top_, cover_;  // top_: what the template of now_ has become
  bool placed_ = false;           // it has taken the old scene's place
  std::string expected_;
  bool creating_ = false;
};
