// The tab of the character market where the player offers the character that is being played.
#pragma once
#include "engine/ui/control.h"
#include "ui/number_input.h"
#include "ui/request.h"

class InPacket;

struct UiCharacterSale : Component {
  struct Terms {  // of the market
    u16 currency = 0;
    i64 lowestPrice = 0, highestPrice = INT64_MAX;
    i32 feePercent = 0;
    i64 releaseSeconds = 0, delaySeconds = 0;  // until it can be bought, and until another one can be offered
  };
  Need<InputField> _sellText;
  Need<UINumberInput> _priceInput;
  Need<Text> _feeText, _releaseText;
  Need<Toggle> _confirmToggle;
  Need<CanvasGroup> _sellButton;
  Need<SceneObject> _spinner;  // while the market is asked

  void SetTerms(const Terms&);
  void HandleClickSell();
  void onCreate() override;

 private:
  bool IsAllowed(i64 price) const { return price >= _terms.lowestPrice && price <= _terms.highestPrice; }
  void HandlePrice();
  void UpdateSellText();
  void UpdateSellButtonState();
  void Sell(i64 price);
  void HandleSell(InPacket&);
  Request _sell{this};
  Terms _terms;
};
