// Stands on what shows that an answer is awaited, and keeps it visible while anybody waits. Windows leave it to their requests.
#pragma once
#include "engine/core/object.h"
#include "engine/core/wanted.h"

struct UIServerWait : Component {
  static void Show(SceneObject& spinner, const Thing& whoWaits, bool on);
  void onCreate() override;  // a lost link brings no answer
  void onFrame() override;   // who waited may be gone

 private:
  Wanted _waiting;
};
