#include "upgrade/windows/item_upgrade.h"

#include "data/defines.h"
#include "items/inventory.h"
#include "items/tooltip.h"
#include "ui/popup.h"

COMPONENT(UIUpgradeAgree, Component, _text, _toggle, _button, Close, OnClickAgree)
COMPONENT(UIItemUpgrade, Component, _window, _itemSelectEvent, _tabs, _slotCurrent, _slotNext, _nameText, _toolTipText,
          _toolTipPanel, _starList, _materialPanel, _informationPanel, _starPool, _materialPool, _cost, _result, _agreePanel,
          _upgradeButton, _upgradeButtonText, _informationSpinner, _levelPanel, _harmonyPanel, _harmonyBonusPanel,
          _talismanOfLuck, _talismanOfAssembly, _harmonyRemove, _harmonyBonusHigh, _harmonyBonusLow, _seeds, _gems,
          HandleWindowStateChange, HandleClickUpgrade, HandleClick)

using Tab = UIItemUpgradeTab;

namespace {
// The first of these that an item allows is shown first.
constexpr i32 kLikeliestFirst[] = {Tab::LEVEL,
                                   Tab::OPTION,
                                   Tab::HARMONY,
                                   Tab::HARMONY_BONUS,
                                   Tab::PVP,
                                   Tab::MYSTERIOUS_STONE,
                                   Tab::SEED,
                                   Tab::UPGRADE,
                                   Tab::QUELT,
                                   Tab::MASTERY,
                                   Tab::WINGS_ELEMENTAL,
                                   Tab::GUARDIAN_LEVEL,
                                   Tab::GUARDIAN_ELITE,
                                   Tab::EARRING_LEVEL,
                                   Tab::SOCKET_EXPANSION};
void joinGroup(Toggle& t) { t.join(t.object->above<ToggleGroup>()); }
}  // namespace

// ---- what has to be agreed to -------------------------------------------------------------------------------------
void UIUpgradeAgree::onCreate() {
  _toggle->onValueChanged.on(this, [this](bool on) { _button->setInteractable(on); });
}
void UIUpgradeAgree::Ask(std::string text, std::function<void()> onAgree) {
  _onAgree = std::move(onAgree);
  _text->set(std::move(text));
  _toggle->set(false);
  _button->setInteractable(false);
  object->setActive(true);
}
void UIUpgradeAgree::OnClickAgree() {
  Close();
  if (auto agreed = std::exchange(_onAgree, nullptr)) agreed();
}

// ---- the window ---------------------------------------------------------------------------------------------------
void UIItemUpgrade::onCreate() {
  _itemSelectEvent->OnEventRaised.on(this, &UIItemUpgrade::HandleDisplay);
  for (i32 tab = 0; tab < i32(_tabs.size()); ++tab) {
    joinGroup(*_tabs[size_t(tab)]);
    _tabs[size_t(tab)]->onValueChanged.on(this, [this, tab](bool on) { HandleValueChanged(tab, on); });
  }
  _talismanOfLuck->_toggle->onValueChanged.on(this, [this](bool) { UpdateSuccessRateText(); });
  _harmonyRemove->onValueChanged.on(this, [this](bool) { RequestRequirements(); });
  for (auto* toggle : {&_harmonyBonusHigh, &_harmonyBonusLow}) {
    joinGroup(**toggle);
    (*toggle)->onValueChanged.on(this, [this](bool on) {
      if (on) RequestRequirements();
    });
  }
  InventoryManager::Instance()->OnUpdateItems.on(this, &UIItemUpgrade::HandleUpdateItems);
  RegisterAnswers();
}

void UIItemUpgrade::HandleDisplay(Ref<UIItemSlot> slot) {
  if (!slot || !slot->IsAssigned()) return;
  _item = ChosenItem(slot->m_SlotGroup, slot->RealSlot);
  auto item = GetItem();
  if (!item) return;
  _item.OnChange(this, &UIItemUpgrade::HandleItemChange);
  LoadStars(0);
  _result->Hide();
  RemoveMaterials();
  _talismanOfLuck->Update();
  _talismanOfAssembly->Update();
  _currentId = Tab::None;
  _told.clear();
  _slotCurrent->Unassign();
  _slotNext->Unassign();
  HideWindows();
  _tabs[Tab::HARMONY_BONUS]->object->inside<Text>(true)->setId(the<ItemDefine>().ClassicHarmony ? 2740 : 1958);
  _window->Show();
  SetTab(*item, true);
  if (_currentId == Tab::None) UpdateSlot(false);
}
void UIItemUpgrade::HandleWindowStateChange(bool shown) {
  if (shown) return;
  _item = {};
  _seeds->Forget();
}

void UIItemUpgrade::SetTab(const Item& item, bool init) {
  if (init)
    for (auto& tab : _tabs) tab->clear();
  for (i32 id : kLikeliestFirst) {
    Toggle& tab = *_tabs[size_t(id)];
    const bool enabled = Tab::IsEnabled(item, id);
    tab.object->setActive(enabled || (!init && tab.object->active()));
    tab.setInteractable(enabled);
    if (enabled && _currentId == Tab::None) tab.set(true);
  }
}
void UIItemUpgrade::HandleValueChanged(i32 tab, bool on) {
  if (!on || tab == _currentId) return;
  _upgradeButtonText->setId(555);
  _currentId = tab;
  LoadStars(0);
  RemoveMaterials();
  UpdateContent(true, true, false);
}

void UIItemUpgrade::HideWindows() {
  for (auto* panel : {&_levelPanel, &_harmonyPanel, &_harmonyBonusPanel}) (*panel)->setActive(false);
  _seeds->Hide();
  _gems->Show(false);
  _agreePanel->Close();
  ShowCosts(true, true);
}
void UIItemUpgrade::ShowCosts(bool materials, bool information) {
  _materialPanel->setActive(materials);
  _informationPanel->setActive(information);
  _toolTipPanel->setActive(information);  // where sockets are listed, their cells tell of the item
}

void UIItemUpgrade::UpdateContent(bool init, bool updateSlot, bool updateTab) {
  if (updateSlot) UpdateSlot(updateTab);
  if (!_window->IsOpen() || !_slotCurrent->IsAssigned()) return;
  if (init) HideWindows();
  RequestRequirements();
  if (init) {
    ShowPanels();
    LoadStars(ItemUpgrade::GetMaxStars(_currentId));
  }
  UpdateStars(ItemUpgrade::GetStars(_currentId, *_slotCurrent->GetItem()));
}
void UIItemUpgrade::ShowPanels() {
  switch (_currentId) {
    case Tab::LEVEL: return _levelPanel->setActive(true);
    case Tab::HARMONY:
      _harmonyRemove->set(false);
      return _harmonyPanel->setActive(ItemUpgrade::HasHarmony(*_slotCurrent->GetItem()));
    case Tab::HARMONY_BONUS: _harmonyBonusPanel->setActive(true); return _harmonyBonusHigh->set(true);
    case Tab::SEED: return _seeds->ShowSockets();
    case Tab::QUELT: ShowCosts(false, false); return _gems->Show(true);
  }
}

void UIItemUpgrade::UpdateSlot(bool setTab) {
  auto item = _item.GetItemCopy();
  if (!item) return;
  if (item->HasChainedId(ItemChainedFlag::BROKEN)) {
    _window->Hide();
    return UIPopUpManager::Show(0, 2243);
  }
  item->Convert();
  if (setTab) SetTab(*item, false);
  _slotCurrent->Assign(item);
  _slotNext->Unassign();
  _available = false;
  if (IsUpgradeAvailable()) ShowPreview(*item);
  HandleClick(_slotCurrent);
  ShowChange();
}
void UIItemUpgrade::ShowChange() {
  _change.stop();
  _change = start(ShowChangeC());
}
Routine UIItemUpgrade::ShowChangeC() {  // the first line that the upgrade changes, or has changed, comes into view
  co_await endOfFrame();                // the tooltip has its lines then
  if (!_slotCurrent->IsAssigned()) co_return;
  auto words = [](UIItemSlot& slot) { return ItemToolTipManager::Build({.Item = slot.GetItem().get()}); };
  const std::string now = words(*_slotCurrent), before = std::exchange(_told, now);
  const auto change = std::ranges::mismatch(now, _slotNext->IsAssigned() ? words(*_slotNext) : before).in1;
  const f32 line = f32(std::count(now.begin(), change, '\n')), lines = f32(std::ranges::count(now, '\n'));
  if (lines > 0) _toolTipText->object->above<ScrollView>()->scrollTo({0, _toolTipText->measured().y * line / lines}, 0.25f);
}
void UIItemUpgrade::ShowPreview(const Item& current) {
  if (_currentId == Tab::HARMONY) {
    const bool hasHarmony = ItemUpgrade::HasHarmony(current);
    _harmonyPanel->setActive(hasHarmony);
    if (!hasHarmony) _harmonyRemove->set(false);
  }
  if (_currentId == Tab::SEED) _seeds->Update(current);
  if (_currentId == Tab::QUELT) _gems->Update(current);
  if (_currentId == Tab::QUELT || _currentId == Tab::UPGRADE) return;  // by the row, or by the server
  auto next = std::make_shared<Item>(current.CreateCopy());
  next->Convert();
  if (_currentId == Tab::SEED) _seeds->Preview(*next);
  else ItemUpgrade::Preview(_currentId, *next, RemovesHarmony());
  _available = _slotNext->Assign(std::move(next));
}
bool UIItemUpgrade::RemovesHarmony() const { return _harmonyPanel->active() && _harmonyRemove->isOn; }

bool UIItemUpgrade::IsUpgradeAvailable() const {
  auto item = GetItem();
  return item && (_currentId == Tab::None || _currentId == Tab::QUELT || Tab::IsEnabled(*item, _currentId));
}

void UIItemUpgrade::HandleClick(Ref<UIItemSlot> slot) {
  if (!slot || !slot->IsAssigned()) return;
  _nameText->set(slot->GetItemName());
  ItemToolTipManager::Build(_toolTipText.get(), {.Item = slot->GetItem().get()});
}

void UIItemUpgrade::LoadStars(i32 count) {
  constexpr i32 kMostStars = 30;
  _starPool->AddAll(_starList.get());
  _stars.clear();
  for (i32 i = 0; i < std::min(count, kMostStars); ++i)
    if (auto* star = _starPool->Get<Image>(_starList.get())) _stars.emplace_back(star);
  UpdateStars(0);
}
void UIItemUpgrade::UpdateStars(i32 count) {
  for (i32 i = 0; auto& star : _stars)
    if (i++ < count) star->setColor({});
    else EngineExtensions::SetDisabled(*star, 0.5f);
}

// ---- the player's things change -----------------------------------------------------------------------------------
void UIItemUpgrade::HandleItemChange() {
  if (!_window->IsOpen()) return;
  if (!_item) return _window->Hide();
  UpdateSlot(true);
  if (_slotCurrent->IsAssigned()) UpdateStars(ItemUpgrade::GetStars(_currentId, *_slotCurrent->GetItem()));
  if (_currentId == Tab::UPGRADE) RequestRequirements();  // only the server knows what it would become
}
void UIItemUpgrade::HandleUpdateItems() {
  if (!_window->IsOpen()) return;
  UpdateMaterials();
  _cost->SetPrice(_costs.Price);
  _talismanOfLuck->Update();
  _talismanOfAssembly->Update();
  UpdateButtonState();
}
