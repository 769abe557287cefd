// A label that shows a text of the game by its number, for windows that change it from code. Labels that never change write
// textId.
#pragma once
#include "engine/ui/text.h"

struct UIText : Component {
  i32 ID = 0;                     // 0 and -1: the label keeps what it says
  Ref<::Text> Text;               // none: the one on the own object
  bool UseExternalLabel = false;  // it is assigned later
  void SetTextId(i32);
  bool IsValid() const { return ID != 0 && ID != -1; }
  void onCreate() override;
  void onEnable() override;
  void onDisable() override;

 private:
  void Refresh();
  std::string _text;  // what the template's label says, until the text is there
};
