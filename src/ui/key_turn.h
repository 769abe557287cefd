// Who gets Enter and Escape. Whoever has a use for one says so once, on an object that is active while he is shown:
//   <KeyTurn onEscape="CloseList"/>                                          a panel over its window, in a template
//   <KeyTurn fields="nameInput" onEnter="confirm.click" onEscape="Close"/>   one that is there to be written in
//   KeyTurn::On(*object, KeyLayer::Form).onEnter.on(this, &UICaptcha::OnClickOK);
// The key goes to the topmost that has a use for it, of a layer to the newest; nobody asks whether it is his. Above all layers
// are covers (UIManager::DisableInput), which take every key, and then the field in which somebody writes: what that leaves is
// for whoever it stands in.
// `fields` are what one came for: at a desk the first empty one has the focus as this opens, and the last one again after a
// press beside them, or when a question is answered that came while one wrote. Enter leads to the next empty one, and only then
// to onEnter.
#pragma once
#include "engine/core/object.h"

struct InputField;
ENUM(KeyLayer, World, Window, Menu, Form, Dialog)

struct KeyTurn : Component {
  KeyLayer layer = KeyLayer::Menu;
  std::string enter = "Submit", escape = "Cancel";  // as the<Input>() names them
  std::vector<Ref<InputField>> fields;
  bool confirmsOnPhones = false;  // else their "Done" only puts the keyboard away
  Event<> onEnter, onEscape;
  Event<i32> onDigit;       // of those that take all keys; -1: Delete or Backspace
  bool takesAll = false;    // forms do: the world gets no key meanwhile
  bool isQuestion = false;  // an Enter right after another one was not meant for it, unless it was there before

  static KeyTurn& On(SceneObject&, KeyLayer);
  static bool IsWorlds();          // the other keys move the player, use skills and open windows. Keys asks
  static InputField* WrittenIn();  // the field that has the focus
  bool IsShown() const;
  void Begin();  // it has come into view, by itself or because another one has gone
  void Close() { object->setActive(false); }
  void onEnable() override;
  void onDisable() override;

 private:
  friend struct KeyTurns;
  bool Owns(const InputField*) const;
  InputField* FirstField() const;  // that is empty, else of all; none when nobody can write there
  Ref<InputField> _written;        // the last one
  bool _isLeft = false;            // by a press beside its window, or with Escape: the keys are for the game again
  f64 _since = 0;                  // unscaled
};
