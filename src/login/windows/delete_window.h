// Before something is lost for good the player types a word.
#pragma once
#include "engine/ui/control.h"
#include "ui/window.h"

struct UIDelete : SingletonWindow<UIDelete> {
  Need<Text> Title, ContentText;
  Need<InputField> Input;
  std::string RequiredWord;
  std::function<void()> OKAction, CancelAction;

  void Open(std::string word, std::function<void()> ok, std::function<void()> cancel);
  void Open(i32 textId, std::function<void()> ok, std::function<void()> cancel);
  void OnClickOK();
  void OnClickCancel();
};
