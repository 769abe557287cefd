// A canvas with a pointer that tests move by hand, in canvas units.
#pragma once
#include "engine/core/log.h"
#include "engine/platform/input.h"
#include "engine/ui/control.h"
#include "tests/fixture.h"

struct CanvasFixture : ClientTest {
  CanvasFixture() {
    the<Pointers>();
    the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);  // half a pixel a unit
    root = object("canvas");
    root->add<Rect>();
    root->add<Canvas>();
  }
  SceneObject* box(Vec2 at, Vec2 size, SceneObject* parent = nullptr) {
    auto* o = object("box", parent ? parent : root);
    auto* r = o->add<Rect>();
    r->setAt(at);
    r->setSize(size);
    o->add<Image>();
    return o;
  }
  // The components of one object, wired before any hook runs.
  template <class T>
  T* make(const std::function<void(T&)>& wire, Vec2 size = {200, 100}, Vec2 at = {0, 0}) {
    auto* o = box(at, size);
    o->setActive(false);
    T* t = o->add<T>();
    wire(*t);
    o->setActive(true);
    return t;
  }
  Text* text() { return box({0, -600}, {200, 40})->add<Text>(); }
  Button* button() { return box({0, -600}, {40, 40})->add<Button>(); }
  void pointer(Vec2 units, bool down) {
    the<Input>().movePointer(the<Canvases>().toPixels(units));
    the<Input>().setButton(0, down);
    frames(1);
    the<Input>().endFrame();
  }
  void finger(i64 id, Vec2 units, bool down, bool cancelled = false) {
    the<Input>().touch(id, the<Canvases>().toPixels(units), down, cancelled);
    frames(1);
    the<Input>().endFrame();
  }
  void click(Vec2 at) {  // by somebody who sees what he clicks
    frames(1, Pointers::kOneTouch);
    pointer(at, true), pointer(at, false);
  }
  void drag(Vec2 from, Vec2 to) {
    pointer(from, true);
    pointer(to, true);
    pointer(to, false);
  }
  void press(Key k) {
    the<Input>().setKey(k, true);
    frames(1);
    the<Input>().setKey(k, false);
    the<Input>().endFrame();
  }
  SceneObject* root;
};
