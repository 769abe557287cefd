#include "upgrade/windows/recipes.h"

#include "data/my_util.h"
#include "net/packet.h"

COMPONENT(UIRecipeRow, UIChoiceRow, _nameText, _selectEvent)
COMPONENT(UIMixList, UIRecipeRow, _canvasGroup, _durationText)
COMPONENT(UIRecipeSection, Component, _materialList, _materialPool, _cost, _talisman, _button, _buttonText, _pointsForEach,
          _placesMayBeEmpty)

MixInformation MixInformation::Read(InPacket& p, Form form) {
  MixInformation m;
  m.Id = p.GetUInt16();
  if (form == Mix) m.Flags = p.GetUInt8();
  m.Name = p.GetString();
  if (auto& name = LanguageManager::GetText(LanguageFile::MixName, m.Id); !name.empty()) m.Name = name;
  m.SuccessRate = p.GetUInt8(), m.AdditionalSuccessRate = p.GetUInt8();
  m.RewardPoints = p.GetInt32(), m.RewardPointsCap = p.GetBool();
  m.Price = p.GetInt64(), m.MaxAmount = p.GetUInt8();
  if (const i32 seconds = p.GetInt32(); seconds > 0) m.Ends = Timer(seconds);
  m.Materials = MixMaterials::Read(p, true);
  m.Results = MixResult::Read(p, form == Mix);
  return m;
}

// ---- the list -----------------------------------------------------------------------------------------------------
void RecipeEntry::Choose(UIScrollRect& list, i32 id) {
  for (auto& row : list.Data()) {
    auto& entry = static_cast<RecipeEntry&>(*row);
    const bool on = entry.Id == id;
    if (std::exchange(entry.IsOn, on) != on) list.UpdateHolder(&entry);
  }
}
void UIRecipeRow::UpdateView(UIScrollViewItem& i) {
  auto& entry = static_cast<RecipeEntry&>(i);
  _id = entry.Id;
  _nameText->set(entry.Name);
  ShowChoice(entry.IsOn);
}
void UIRecipeRow::HandleChoice(bool on) {
  if (on) return _selectEvent->RaiseEvent(_id);
  auto& group = _toggle->group;
  if (!group || !group->on) ShowChoice(true);  // tapped again: it stays the chosen one
}
void UIMixList::UpdateView(UIScrollViewItem& i) {
  UIRecipeRow::UpdateView(i);
  _ends = static_cast<RecipeEntry&>(i).Ends;
  ShowDuration();
}
void UIMixList::ShowDuration() {
  enum PaletteColor : i32 { kSoon = 2, kToday, kLater };
  constexpr i64 kMinutes = 300, kHour = 3600;
  const i64 left = _ends ? i64(std::max(_ends->GetRemain(), 0.)) : 0;
  EngineExtensions::SetState(_canvasGroup.get(), !_ends || left > 0);
  _durationText->object->setActive(left > 0);
  if (left <= 0) return;
  _durationText->set(MyUtil::SecToString(left, true));
  EngineExtensions::SetColorId(*_durationText, left <= kMinutes ? kSoon : left <= kHour ? kToday : kLater);
}
Routine UIMixList::CountC() {
  for (;; co_await unscaledSeconds(1)) ShowDuration();
}

// ---- what one takes -----------------------------------------------------------------------------------------------
void UIRecipeSection::onCreate() {
  if (_buttonText) SetButtonText(_buttonText);
  if (_talisman) _talisman->_toggle->onValueChanged.on(this, [this](bool) { ShowRate(); });
}
std::vector<UIMixMaterialItem*> UIRecipeSection::Materials() const {
  std::vector<UIMixMaterialItem*> rows;
  _materialList->all(rows);
  return rows;
}
void UIRecipeSection::Show(MixCosts costs) {
  _costs = std::move(costs);
  _isKnown = true;
  _materialPool->AddAll(_materialList.get());
  for (auto& m : _costs.Materials)
    if (auto* row = _materialPool->Get<UIMixMaterialItem>(_materialList.get())) row->SetData(m);
}
void UIRecipeSection::Clear() {
  Show({});
  _isKnown = _isPossible = false;
  _cost->Clear();
  if (_talisman) {
    _talisman->Reset();
    _talisman->object->setActive(false);
  }
  SetButton(false);
}
void UIRecipeSection::Refresh(i64 amount) {
  if (!_isKnown) return;
  const i64 price = UIUpgradeCost::PriceOf(amount, _costs.Price);
  _cost->SetPrice(price);
  _cost->SetRewardPoints(std::max<i64>(_costs.RewardPoints, 0) * (_pointsForEach ? amount : 1), _costs.RewardPointsCap);
  _isPossible = UIUpgradeCost::IsAffordable(price);
  for (auto* row : Materials()) {
    row->UpdateAmount(amount);
    _isPossible &= row->IsValid || (_placesMayBeEmpty && row->IsSelectable());
  }
  ShowRate();
}
void UIRecipeSection::ShowRate() {  // with what the talisman and the chosen things add
  if (!_isKnown) return;
  i32 extra = _costs.AdditionalSuccessRate + (IsTalismanOn() ? UITalisman::kLuckBonus : 0);
  for (auto* row : Materials())
    if (row->IsValid) extra += row->SuccessRate;
  _cost->SetSuccessRate(_costs.SuccessRate, extra);
}
