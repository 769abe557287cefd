// In the world, where events are told of: what the player reads of them is caught.
#pragma once
#include "engine/ui/text.h"
#include "tests/social/fixture.h"
#include "ui/timers.h"

struct EventTest : SocialTest {
  SceneObject* canvas = object("canvas");
  std::string feed;  // the event messages since the last time
  UIUpperTimer* clock;

  EventTest() {
    canvas->add<Rect>();
    canvas->add<Canvas>();
    clock = &make<UIUpperTimer>("upper-timer", canvas);
    chat.OnAddEventMessage.on(&owner, [this](const std::string& s, Color) { feed += s + "|"; });
  }
  SceneObject& show(sv name) {
    SceneObject* o = Template::find(name)->make(canvas);
    frames(1);
    return *o;
  }
  std::string told() { return std::exchange(feed, ""); }
  const std::string& task() const { return clock->DescriptionText->text; }
  template <class F>
  static void each(SceneObject& o, F f) {  // and all below it
    f(o);
    for (auto* child : o.children()) each(*child, f);
  }
  static size_t effects(sv name) {  // that can be seen on their own
    auto* pool = PoolManager::Exist(str("Effect/", name));
    return pool ? size_t(std::ranges::count_if(pool->Parent->children(), [](auto* o) { return o->active(); })) : 0;
  }
  static std::string words(const SceneObject& in, sv name) { return in.find(name)->get<Text>()->shown(); }
};
