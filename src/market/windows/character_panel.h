// A panel of the window that looks into a character on the market: cleared for each one, it spins until its packet is there.
#pragma once
#include "engine/core/object.h"
#include "market/windows/character_market.h"
#include "ui/server_wait.h"

struct ISpinner : Component {
  Ref<SceneObject> _spinner;

  virtual void OnShowCharacterInfo(const CharacterData&) {}
  void SetSpinnerState(bool on) {
    if (_spinner) UIServerWait::Show(*_spinner, *this, on);
  }
  void onCreate() override;
};
