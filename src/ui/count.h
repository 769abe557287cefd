// How much waits behind a button of the HUD. What stands in a panel or a row counts for that, too.
#pragma once
#include "engine/ui/text.h"

struct UICount : Component {
  Need<SceneObject> _badge;  // there while the number is above 0
  Need<Text> _number;
  void Set(i32 number) { Add(number - _total); }
  i32 Total() const { return _total; }
  void onDestroy() override { Set(0); }  // its button may go alone

 private:
  void Add(i32 more);
  i32 _total = 0;
};
