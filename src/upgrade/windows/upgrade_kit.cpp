#include "upgrade/windows/upgrade_kit.h"

#include "app/audio_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "ui/popup.h"
#include "upgrade/windows/mix_rows.h"

COMPONENT(UIUpgradeCost, Component, _priceText, _successRateText, _rewardPointsText)
COMPONENT(UITalisman, Component, _item, _toggle, _infoButton, _caption, OnClickInfo)
COMPONENT(UIUpgradeResult, Component, _resultText, _resultList, _resultPool, Hide)

namespace {
enum PaletteColor : i32 { kLack = 2, kGain = 4 };
}

bool UIUpgradeCost::IsAffordable(i64 price) {
  return InventoryManager::Instance()->GetCurrencyValueById(CURRENCY_TYPE::ZEN) >= price;
}
i64 UIUpgradeCost::PriceOf(i64 amount, i64 one) {
  i64 all;
  return __builtin_mul_overflow(amount, one, &all) ? INT64_MAX : all;
}
void UIUpgradeCost::SetPrice(i64 price) {
  _priceText->set(MyUtil::BuildString(509, CurrencyConverter::ConvertToString(price)));
  if (IsAffordable(price)) _priceText->setColor({});
  else EngineExtensions::SetColorId(*_priceText, kLack);
}
void UIUpgradeCost::SetSuccessRate(i32 percent, i32 extra) {
  const i32 base = std::min(percent, 100);
  _successRateText->set(
      extra > 0 ? MyUtil::BuildString(2006, ItemColorType::GetColorString(ItemColorType::EXCELLENT), base + extra, base, extra)
                : MyUtil::BuildString(510, base));
}
void UIUpgradeCost::SetRewardPoints(i64 points, bool isAtMaximum) {
  if (points < 1) return _rewardPointsText->set("");
  _rewardPointsText->set(isAtMaximum ? TextManager::GetText(2342) : MyUtil::BuildString(2341, points));
  EngineExtensions::SetColorId(*_rewardPointsText, isAtMaximum ? kLack : kGain);
}
void UIUpgradeCost::Clear() {
  for (auto* text : {&_priceText, &_successRateText, &_rewardPointsText}) (*text)->set("");
}

void UITalisman::onCreate() {
  _caption->write([item = _item] { return LanguageManager::GetText(LanguageFile::ItemName, item); });
}
void UITalisman::Update() { SetUsable(InventoryManager::Instance()->GetItemAmount(_item) > 0); }
void UITalisman::SetUsable(bool on) {
  if (!on) Reset();
  _toggle->setInteractable(on);
  _infoButton->setActive(!on);
}
void UITalisman::OnClickInfo() { UIPopUpManager::Show(0, 1944); }

void UIUpgradeResult::Show(i32 text, i32 color) {
  _resultText->setId(text);
  EngineExtensions::SetColorId(*_resultText, color);
  object->setActive(true);
}
void UIUpgradeResult::SetSuccess() {
  Show(1875, kGain);
  AudioManager::PlayClip({"", "MixSuccess", true});
}
void UIUpgradeResult::SetFail() {
  Show(1876, kLack);
  for (auto* clip : {"MixFail01", "MixFail02"}) AudioManager::PlayClip({"", clip, true});
}
void UIUpgradeResult::AddItems(InPacket& p, i64 count) {
  for (auto& item : p.GetList(count, [](InPacket& e) { return std::make_shared<Item>(Item::ConvertFromPacket(e)); })) {
    auto* row = _resultPool->Get<UIMixResultItem>(_resultList.get());
    if (!row) return;
    if (auto* info = item->GetItemInfo(); info && !info->IsStackable() && !item->durability) item->durability = info->Durability;
    item->Convert();
    row->SetData(std::move(item), true);
  }
}
void UIUpgradeResult::Hide() {
  if (_resultPool) _resultPool->AddAll(_resultList.get());
  object->setActive(false);
}
