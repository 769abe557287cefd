#include "market/windows/character_panel.h"

COMPONENT(ISpinner, Component, _spinner)

void ISpinner::onCreate() {
  kCharacterInfo->OnEventRaised.on(this, [this](const CharacterData& c) {
    SetSpinnerState(true);
    OnShowCharacterInfo(c);
  });
}
