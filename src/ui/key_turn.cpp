#include "ui/key_turn.h"

#include "assets/scene_loader.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/platform/input.h"
#include "engine/ui/control.h"
#include "ui/manager.h"

COMPONENT(KeyTurn, Component, layer, fields, confirmsOnPhones, onEnter, onEscape, Close)

struct KeyTurns : Thing {                // the<KeyTurns>()
  std::vector<Ref<KeyTurn>> shown;       // the newest last
  f64 lastEnter = -10, lastCover = -10;  // unscaled
  Ref<KeyTurn> top;
  u64 presses = 0;  // of the pointers

  KeyTurns() { the<Frame>().at(Moment::Pointer).on(this, &KeyTurns::HandOut); }  // before anybody else reads keys

  KeyTurn* Front() const {  // the newest of those that take all keys
    auto found = std::find_if(shown.rbegin(), shown.rend(), [](auto& t) { return t->takesAll && t->IsShown(); });
    return found == shown.rend() ? nullptr : found->get();
  }
  KeyTurn* Top() const {
    KeyTurn* found = nullptr;
    for (auto& t : shown)
      if (t->IsShown() && (!found || t->layer >= found->layer)) found = t.get();
    return found;
  }
  void GoOnWriting() {
    auto& pointers = the<Pointers>();
    KeyTurn* now = Top();
    const bool isNew = std::exchange(top, now) != now;
    const bool isPressed = std::exchange(presses, pointers.presses()) != pointers.presses();
    if (!now || now->fields.empty() || Client::current().environment.isMobile) return;
    if (auto* field = KeyTurn::WrittenIn()) {
      now->_isLeft = !now->Owns(field);
      if (!now->_isLeft) now->_written = field;
      return;
    }
    auto* there = isPressed ? pointers.hit(pointers.place()) : nullptr;
    auto* window = now->object->above<UIWindow>();  // in which a box lies beside the button that opens it: some click twice
    const bool isBack = there && there->isUnder(window ? window->object : now->object);
    const bool isLocked = pointers.selected() && now->Owns(pointers.selected()->get<InputField>());  // it was when it was chosen
    now->_isLeft = !isBack && !isLocked && (now->_isLeft || !isNew);
    if (now->_isLeft) return;
    if (auto* field = now->_written ? now->_written.get() : now->FirstField()) field->focus();
  }
  void HandOut() {
    const f64 last = lastEnter;
    if (the<Input>().pressed("Submit")) lastEnter = Time::unscaledNow();
    if (auto* ui = UIManager::Instance(); ui && ui->InputDisabled) {
      lastCover = Time::unscaledNow();
      if (the<Input>().takeAll()) ui->OnKeyWhileDisabled.raise();
      return;
    }
    GoOnWriting();
    if (auto* field = KeyTurn::WrittenIn()) field->takeTyped();
    else if (auto* front = Front()) GiveDigits(*front);
    for (i32 layer = i32(KeyLayer::Dialog); layer >= 0; --layer)
      for (size_t i = shown.size(); i-- > 0;)
        if (i32(shown[i]->layer) == layer && shown[i]->IsShown() && Give(*shown[i], last)) return;
  }
  bool IsFor(const KeyTurn& t, const std::string& key, const Event<>& use) const {
    Input& in = the<Input>();
    if (use.empty() || !in.pressed(key)) return false;
    const bool isEscape = key == t.escape;
    const auto* field = KeyTurn::WrittenIn();
    if (!field) return isEscape || t.fields.empty() || SceneLoader::IsLogin();  // in the world an Enter is for the chat
    if (!t.Owns(field)) return !field->reads(key) && field->object->isUnder(t.object);
    return in.composition().empty() && (isEscape ? top == &t : !field->multiline);
  }
  bool Give(KeyTurn& to, f64 last) {
    if (to._since == Time::unscaledNow()) return false;  // it has just opened: the key was meant for what was there before
    if (IsFor(to, to.enter, to.onEnter)) return the<Input>().take(to.enter), Confirm(to, last), true;
    if (IsFor(to, to.escape, to.onEscape)) return the<Input>().take(to.escape), to.onEscape.raise(), true;
    return false;
  }
  void Confirm(KeyTurn& t, f64 last) {
    if (auto* field = KeyTurn::WrittenIn(); t.Owns(field)) {
      auto* next = t.FirstField();
      const bool lacksOne = next && next != field && next->text.empty();
      if (Client::current().environment.isMobile) {
        field->leave();
        if (!t.confirmsOnPhones || lacksOne) return;  // its keyboard has covered what was typed: that is read before it counts
      } else if (lacksOne) return next->focus();
    }
    const bool tooFast =
        t.isQuestion && std::max(t._since, lastCover) >= last && Time::unscaledNow() - last < Pointers::kOneTouch;
    tooFast ? void(lastEnter = last) : t.onEnter.raise();
  }
  static void GiveDigits(KeyTurn& to) {
    for (Key k : the<Input>().presses()) {
      if (k == Key::Delete || k == Key::Backspace) to.onDigit.raise(-1);
      for (Key zero : {Key::Digit0, Key::Pad0})
        if (const i32 digit = i32(k) - i32(zero); digit >= 0 && digit < 10) to.onDigit.raise(digit);
    }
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
bool KeyTurn::Owns(const InputField* field) const { return field && std::ranges::count(fields, field, &Ref<InputField>::get); }
InputField* KeyTurn::FirstField() const {
  InputField* found = nullptr;
  for (auto& f : fields)
    if (f->isRunning() && f->usable() && !f->readOnly && (!found || (f->text.empty() && !found->text.empty()))) found = f.get();
  return found;
}
void KeyTurn::Begin() { _since = Time::unscaledNow(); }
void KeyTurn::onEnable() {
  Begin();
  _written = {};
  _isLeft = false;
  the<KeyTurns>().shown.push_back(this);
}
void KeyTurn::onDisable() { std::erase(the<KeyTurns>().shown, this); }
