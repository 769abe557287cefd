#include "market/windows/character_sale.h"

#include "data/item_color.h"
#include "data/my_util.h"
#include "login/name_generator.h"
#include "market/fee.h"
#include "net/packet_receiver.h"
#include "ui/language_listener.h"
#include "ui/popup.h"

COMPONENT(UiCharacterSale, Component, _sellText, _priceInput, _feeText, _releaseText, _confirmToggle, _sellButton, _spinner,
          HandleClickSell)

namespace {
constexpr i32 kTitle = 2260;
std::string levelColor() { return ItemColorType::GetColorString(ItemColorType::LEVEL); }
}  // namespace

void UiCharacterSale::onCreate() {
  _sellText->filter = [this](const std::string& s) { return NameGenerator::ValidateTextLength(s, _sellText->limit); };
  _priceInput->onValueChanged.on(this, [this](i64) { HandlePrice(); });
  _priceInput->onEndEdit.on(this, [this](i64) { HandlePrice(); });
  _priceInput->onValidate.on(this, [this](bool valid) {
    if (!valid) _confirmToggle->set(false);
    UpdateSellButtonState();
  });
  _confirmToggle->onValueChanged.on(this, [this](bool) { UpdateSellButtonState(); });
  FollowLanguage(this, [this] { UpdateSellText(); });
  _sell.Listen(PacketCode::CHARACTER_AUCTION_HOUSE_SELL, this, &UiCharacterSale::HandleSell);
  _sell.Shows(*_spinner);
  _sell.Locks(*_sellButton);
  UpdateSellButtonState();
}

// ---- the form -----------------------------------------------------------------------------------------------------
void UiCharacterSale::SetTerms(const Terms& terms) {
  _terms = terms;
  _priceInput->SetRange(terms.lowestPrice, terms.highestPrice);
  _priceInput->SetValue(terms.lowestPrice, true, false);
}
void UiCharacterSale::HandlePrice() {
  _confirmToggle->set(false);
  UpdateSellText();
  UpdateSellButtonState();
}
void UiCharacterSale::UpdateSellText() {
  auto& t = _terms;
  const i64 price = _priceInput->Value();
  _feeText->set(t.feePercent <= 0
                    ? ""
                    : MyUtil::BuildString(2270, levelColor(), t.feePercent, levelColor(),
                                          CurrencyConverter::ConvertToString(price - MarketFee(price, t.feePercent)),
                                          LanguageManager::GetText(LanguageFile::ItemName, t.currency)));
  _releaseText->set(t.releaseSeconds <= 0 ? ""
                                          : MyUtil::BuildString(2354, levelColor(), MyUtil::SecToString(t.releaseSeconds, false),
                                                                levelColor(), MyUtil::SecToString(t.delaySeconds, false)));
}
void UiCharacterSale::UpdateSellButtonState() {
  EngineExtensions::SetState(_sellButton.get(), _confirmToggle->isOn && _priceInput->IsValid());
}

// ---- selling: asked twice, for it can't be undone ---------------------------------------------------------------------
void UiCharacterSale::HandleClickSell() {
  const i64 price = _priceInput->Value();
  if (!IsAllowed(price)) return;
  PopUpData first{.TypePopUp = PopUpData::FULL, .Content = 2271, .Accept = 608, .Cancel = 609};
  first.Title = {kTitle, str(CurrencyConverter::ConvertToString(price), " ",
                             LanguageManager::GetText(LanguageFile::ItemName, _terms.currency))};
  first.Source = object;
  first.While = Unchanged([this] { return std::pair(_priceInput->Value(), _sellText->text); });
  PopUpData last = first;
  last.Content = 2306, last.Accept = 98, last.Cancel = 99;
  last.OnAccept = [this, price] { Sell(price); };
  first.OnAccept = [this, price, last] { IsAllowed(price) ? UIPopUpManager::Show(last) : UIPopUpManager::Show(kTitle, 2269); };
  UIPopUpManager::Show(std::move(first));
}
void UiCharacterSale::Sell(i64 price) {
  _sell.Send(OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_SELL).AddString(_sellText->text).AddInt64(price));
}
void UiCharacterSale::HandleSell(InPacket& p) {
  constexpr ResultText kAnswers[] = {{0, 2291},
                                     {1, 2279},
                                     {2, 1907},
                                     {3, 2280},
                                     {4, 2281, ResultText::Number},
                                     {5, 2282, ResultText::LongNumber},
                                     {6, 2283},
                                     {7, 2295},
                                     {8, 2287},
                                     {9, 0, ResultText::Locked},
                                     {10, 2518},
                                     {11, 2678}};
  ShowResult(p, kTitle, kAnswers);
}
