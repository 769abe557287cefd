// A window of friends or mails, and what it sends.
#pragma once
#include "engine/ui/control.h"
#include "social/channels.h"
#include "tests/social/fixture.h"
#include "ui/list.h"
#include "ui/window.h"

struct LettersTest : SocialTest {
  SceneObject* canvas = object("canvas");
  LettersTest() {
    canvas->add<Rect>();
    canvas->add<Canvas>();
  }
  UIWindow& window(sv name) {
    auto& w = make<UIWindow>(name, canvas);
    frames(2);
    return w;
  }
  template <class T>
  static T& part(sv name, SceneObject* in) {
    std::vector<T*> all;
    in->all(all, true);
    for (auto* t : all)
      if (t->object->name == name) return *t;
    throw std::runtime_error(str("no ", name));
  }
  static bool offers(sv button, SceneObject* in) {
    auto& b = part<Button>(button, in);
    return b.object->active() && b.interactable;
  }
  std::string bytes(PacketCode code) {  // of all packets, as numbers
    sent(code);
    std::string all;
    for (auto& packet : received(code)) {
      for (u8 b : packet) all += str(int(b), " ");
      all += "|";
    }
    return all;
  }
};
