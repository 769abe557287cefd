#include "ui/key_turn.h"

#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/platform/input.h"
#include "engine/ui/control.h"
#include "ui/manager.h"

COMPONENT(KeyTurn, Component, layer, onEnter, onEscape, Close)

struct KeyTurns : Thing {                // the<KeyTurns>()
  std::vector<Ref<KeyTurn>> shown;       // the newest last
  f64 lastEnter = -10, lastCover = -10;  // unscaled

  KeyTurns() { the<Frame>().at(Moment::Pointer).on(this, &KeyTurns::HandOut); }  // before anybody else reads keys

  KeyTurn* Front() const {  // the newest of those that take all keys
    auto found = std::find_if(shown.rbegin(), shown.rend(), [](auto& t) { return t->takesAll && t->IsShown(); });
    return found == shown.rend() ? nullptr : found->get();
  }
  void HandOut() {
    const f64 last = lastEnter;
    if (the<Input>().pressed("Submit")) lastEnter = Time::unscaledNow();
    if (auto* ui = UIManager::Instance(); ui && ui->InputDisabled) {
      lastCover = Time::unscaledNow();
      if (the<Input>().takeAll()) ui->OnKeyWhileDisabled.raise();
      return;
    }
    for (i32 layer = i32(KeyLayer::Dialog); layer >= 0; --layer)
      for (size_t i = shown.size(); i-- > 0;)
        if (i32(shown[i]->layer) == layer && shown[i]->IsShown() && Give(*shown[i], last)) return;
    if (auto* front = Front(); front && !KeyTurn::WrittenIn()) GiveDigits(*front);
  }
  bool Give(KeyTurn& to, f64 last) {
    if (to._since == Time::unscaledNow()) return false;  // it has just opened: the key was meant for what was there before
    Input& in = the<Input>();
    auto* field = KeyTurn::WrittenIn();
    auto isHis = [&](const std::string& key, const Event<>& use) {
      return !use.empty() && in.pressed(key) && !(field && (field->reads(key) || !field->object->isUnder(to.object)));
    };
    if (isHis(to.enter, to.onEnter)) {
      in.take(to.enter);
      const bool tooFast =
          to.isQuestion && std::max(to._since, lastCover) >= last && Time::unscaledNow() - last < Pointers::kOneTouch;
      tooFast ? void(lastEnter = last) : to.onEnter.raise();
      return true;
    }
    if (!isHis(to.escape, to.onEscape)) return false;
    in.take(to.escape);
    to.onEscape.raise();
    return true;
  }
  static void GiveDigits(KeyTurn& to) {
    Input& in = the<Input>();
    if (in.pressed(Key::Delete) || in.pressed(Key::Backspace)) to.onDigit.raise(-1);
    for (i32 d = 0; d < 10; ++d)
      if (in.pressed(Key(i32(Key::Digit0) + d)) || in.pressed(Key(i32(Key::Pad0) + d))) to.onDigit.raise(d);
  }
};

KeyTurn& KeyTurn::On(SceneObject& o, KeyLayer layer) {
  auto* turn = o.add<KeyTurn>();
  turn->layer = layer;
  turn->takesAll = layer == KeyLayer::Form;
  return *turn;
}
InputField* KeyTurn::WrittenIn() {
  SceneObject* focus = the<Pointers>().selected();
  auto* field = focus ? focus->get<InputField>() : nullptr;
  return field && field->isFocused() ? field : nullptr;
}
bool KeyTurn::IsWorlds() { return !WrittenIn() && !the<KeyTurns>().Front(); }
bool KeyTurn::IsShown() const {  // and its window lies below no other one
  auto* window = object->above<UIWindow>();
  return !window || (window->IsOpen() && (!window->IsCloseOnEscape() || window == UIUtility::NewestWindow()));
}
void KeyTurn::Begin() { _since = Time::unscaledNow(); }
void KeyTurn::onEnable() {
  Begin();
  the<KeyTurns>().shown.push_back(this);
}
void KeyTurn::onDisable() { std::erase(the<KeyTurns>().shown, this); }
