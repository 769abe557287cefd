// A scene of the program as it is shipped, against the realm. Buttons are pressed and fields filled by their names.
#pragma once
#include "client/start.h"
#include "data/language.h"
#include "engine/ui/control.h"
#include "realm/realm.h"
#include "tests/paths.h"
#include "tests/realm_fixture.h"
#include "ui/popup.h"

struct SceneTest : RealmTest {
  explicit SceneTest(Environment e = {}) : RealmTest(std::move(e)) {
    setenv("BUNDLES", kBundles, 1);
    openBuiltIn();
    loadData();
    connectCSS();
    until([&] { return !realm.received(PacketCodeCSS::CONNECT_SUCCESS).empty(); });
  }
  void load(std::string name) {
    the<Scenes>().load(std::move(name));
    frames(3);
  }
  template <class T>
  T& part() {
    T* t = scene()->inside<T>(true);
    if (!t) throw std::runtime_error("not in this scene");
    return *t;
  }
  template <class T>
  T& named(sv path) {  // "window/button"
    SceneObject* o = scene();
    for (sv name : split(path, '/'))
      if (o) o = o->find(name);
    T* t = nullptr;
    if constexpr (std::is_same_v<T, SceneObject>) t = o;
    else if (o) t = o->get<T>();
    if (!t) throw std::runtime_error(str("no ", path));
    return *t;
  }
  void press(sv path) {
    auto& button = named<Button>(path);
    if (!button.isRunning()) throw std::runtime_error(str(path, " cannot be seen"));
    button.click();
  }
  void pressLabelled(i32 textId) {  // the first one that can be seen
    std::vector<Text*> labels;
    scene()->all(labels);
    for (auto* label : labels)
      if (auto* button = label->object->above<Button>(); button && label->shown() == text(textId)) return button->click();
    throw std::runtime_error(str("no button ", text(textId)));
  }
  void fill(sv path, std::string text) { named<InputField>(path).set(std::move(text)); }

  // The dialog on top: what it says; it is closed with yes or no.
  std::string dialog(bool yes = true) {
    std::vector<UIPopUp*> all;
    if (!until([&] {
          all.clear();
          scene()->all(all);
          return !all.empty();
        }))
      return "no dialog";
    std::string text = all.back()->_contentText->shown();
    yes ? all.back()->Accept() : all.back()->Cancel();
    return text;
  }
  std::string text(i32 id) { return TextManager::GetText(id); }
};
