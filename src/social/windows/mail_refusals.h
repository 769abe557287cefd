// What is refused for many mails at once is told in one dialog.
#pragma once
#include "ui/popup.h"

class RefusalOnce {
 public:
  void Show(i32 title, i32 content) {
    if (std::exchange(*_isShown, true)) return;
    auto seen = [shown = _isShown] { *shown = false; };
    UIPopUpManager::Show(
        {.TypePopUp = PopUpData::SIMPLE, .Title = title, .Content = content, .OnAccept = seen, .OnCancel = seen});
  }

 private:
  std::shared_ptr<bool> _isShown = std::make_shared<bool>(false);  // the dialog may outlive the window
};
