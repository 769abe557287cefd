// Base of the rows of a long list of which one is chosen. Rows change hands while the list scrolls, so the model keeps whether it
// is the chosen one; whoever owns the models sets the others off, as rows that are out of sight have no toggle that would tell.
#pragma once
#include "ui/list.h"

struct UIChoiceRow : UIScrollComponent {
  Need<Toggle> _toggle;
  void onCreate() override;

 protected:
  void ShowChoice(bool on);           // of the model that the row has now; tells nobody
  virtual void HandleChoice(bool) {}  // by the player
};
