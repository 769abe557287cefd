// Beside a text: how long something lasts, counted down while it is seen; or how long it takes until it begins.
#pragma once
#include "engine/ui/text.h"

struct UITimeLeft : Component {
  Need<Text> _text;
  i32 _textId = 0;            // of a general text around the duration
  i32 _waitTextId = 0;        // the same, until it begins
  bool _withSeconds = false;  // in the last hour
  bool _staysAtEnd = false;   // "less than a minute" in place of nothing

  void Start(i64 seconds, f64 since, i64 wait = 0);  // since: by Time::wall()
  static std::string Describe(i64 seconds, bool withSeconds);
  void onEnable() override { start(CountC()); }
  void onDisable() override { stopRoutines(); }

 private:
  void Refresh();
  Routine CountC();
  i64 _seconds = 0, _wait = 0;
  f64 _since = 0;
};
