// One reward of the exchange: what it is, which of several things the player takes, with which options, and for how much.
#include "activities/windows/special_events.h"
#include "data/database.h"
#include "data/my_util.h"
#include "items/tooltip.h"
#include "items/windows/item_slot.h"
#include "ui/extensions.h"
#include "ui/kit_controls.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
struct UISpecialEventPurchase : Component {
  Need<UIWindow> _window;
  Need<UIItemSlot> _slot, _itemSelectSlot;
  Need<Text> _nameText, _informationToolTip, _priceText;
  std::vector<Ref<CanvasGroup>> _buttons;  // exchange, choose options, choose the item
  Need<SceneObject> _itemSelectWindow;
  Need<UI::UISwitchSelect> _itemSelectSwitch;

  void onCreate() override {
    constexpr i32 kPriceColor = 3;
    EngineExtensions::SetColorId(*_priceText, kPriceColor);
    the<SpecialEventNews>().OnReward.on(this, [this](const SpecialReward& r) { r ? HandleSelectPrize(r) : _window->Hide(); });
    the<SpecialEventNews>().OnOptions.on(this, &UISpecialEventPurchase::HandleOptionSelectJSON);
    _itemSelectSwitch->onChange.on(this, [this](i32 index, const std::string&) { HandleItemSelectValueChanged(index); });
  }
  void HandleWindowState(bool open) {
    _itemSelectWindow->setActive(false);
    if (!open) the<SpecialEventNews>().OnBuildOptions.raise(std::nullopt);
  }

  void HandleSelectPrize(const SpecialReward& reward) {
    the<SpecialEventNews>().OnBuildOptions.raise(std::nullopt);  // it may be open for another one
    _itemSelectWindow->setActive(false);
    _reward = reward;
    _optionJSON.clear();
    _storedItem = reward->BuildData.empty() ? std::nullopt : StoredItem::FromJSON(reward->BuildData);
    _slot->m_SlotGroup = StorageType::SpecialEvent;
    _priceText->set(reward->Price > 0 ? MyUtil::BuildString(1646, reward->Price) : "");
    ShowItem(reward->Item.CreateCopy(), false);
    _selectedItemId.reset();
    _isItemSelected = !_storedItem || _storedItem->items.empty();
    _isOptionSelected = !_storedItem || !_storedItem->IsOptionAvailable();
    SetButtonStatus();
    _window->Show();
  }

  // ---- which item
  void HandleClickItemBuild() {
    if (_isItemSelected || !_storedItem) return;
    _choices.clear();
    std::vector<std::string> names;
    for (i32 id : _storedItem->items)
      if (auto& name = LanguageManager::GetText(LanguageFile::ItemName, id); !name.empty() && DatabaseManager::GetItemInfo(id))
        _choices.push_back(u16(id)), names.push_back(name);
    _itemSelectWindow->setActive(true);
    _itemSelectSlot->Unassign();
    _itemSelectSwitch->SetOptions(std::move(names), -1);
    _itemSelectSwitch->SelectOptionByIndex(0);
  }
  void HandleItemSelectValueChanged(i32 index) {
    if (index >= 0 && size_t(index) < _choices.size()) _itemSelectSlot->Assign(std::make_shared<Item>(_choices[size_t(index)]));
  }
  void HandleClickItemBuildFinished() {
    _itemSelectWindow->setActive(false);
    const i32 index = _itemSelectSwitch->selectedOptionIndex();
    if (_isItemSelected || index < 0 || size_t(index) >= _choices.size()) return;
    _isItemSelected = true;
    _selectedItemId = _choices[size_t(index)];
    Item chosen = _slot->GetItem()->CreateCopy();
    chosen.Id = *_selectedItemId;
    chosen.RemoveChainedId(ItemChainedFlag::REPAIR);  // the price was told of the other one
    chosen.RepairPrice = 0;
    ShowItem(std::move(chosen), true);
    SetButtonStatus();
  }

  // ---- its options
  void HandleClickOptionBuild() {
    if (_isItemSelected && !_isOptionSelected && _storedItem)
      the<SpecialEventNews>().OnBuildOptions.raise(SpecialEventOptionSelectData{_slot->GetItem()->CreateCopy(), *_storedItem});
  }
  void HandleOptionSelectJSON(ChosenOptions chosen) {
    if (!_isItemSelected || _isOptionSelected || !_storedItem || !_slot->GetItem()) return;
    _optionJSON.clear();
    if (chosen.empty()) return;
    Item item = _slot->GetItem()->CreateCopy();
    ApplyOptions(item, *_storedItem, chosen);
    if (_selectedItemId) chosen.emplace_back("item", *_selectedItemId);
    _optionJSON = ToJSON(chosen);
    _isOptionSelected = true;
    ShowItem(std::move(item), true);
    SetButtonStatus();
  }

  // ---- the exchange
  void HandleClickPurchase() {
    if (!_isItemSelected || !_isOptionSelected || !_reward) return;
    std::string options = _optionJSON;
    if (options.empty() && _selectedItemId) options = ToJSON({{"item", *_selectedItemId}});
    UIPopUpManager::Show(
        {.TypePopUp = options.empty() ? PopUpData::FULL : PopUpData::CHECKBOX,
         .Title = {1648, Item::GetName(*_slot->GetItem(), false, false)},
         .Content = 1650,
         .OnAccept =
             [self = Ref(this), process = SpecialEventPurchaseProcess{_reward->SectionId, _reward->Id, options}] {
               if (!self || !self->_window->IsOpen()) return;
               the<SpecialEventNews>().OnPurchase.raise(process);
               self->_window->Hide();
             },
         .Source = Ref<SceneObject>(_window->object),
         .While = Unchanged([this] { return std::tuple(_reward->SectionId, _reward->Id, _selectedItemId, _optionJSON); })});
  }

 private:
  void SetButtonStatus() {
    const bool on[] = {_isItemSelected && _isOptionSelected, _isItemSelected && !_isOptionSelected, !_isItemSelected};
    for (size_t i = 0; i < std::min(_buttons.size(), std::size(on)); ++i) EngineExtensions::SetState(_buttons[i].get(), on[i]);
  }
  void ShowItem(Item item, bool hasChanged) {
    item.Convert();
    if (auto* info = item.GetItemInfo(); hasChanged && info && !info->IsStackable()) item.durability = item.max_durability;
    _slot->Assign(std::make_shared<Item>(std::move(item)));
    _nameText->set(_slot->GetItemName());
    ItemToolTipManager::Build(_informationToolTip.get(),
                              {.Item = _slot->GetItem().get(), .StorageType = StorageType::SpecialEvent});
  }

  SpecialReward _reward;
  std::optional<StoredItem> _storedItem;
  std::vector<u16> _choices;           // as the selector shows them
  std::optional<u16> _selectedItemId;  // none: there was no choice
  bool _isItemSelected = false, _isOptionSelected = false;
  std::string _optionJSON;
};
COMPONENT(UISpecialEventPurchase, Component, _window, _slot, _itemSelectSlot, _nameText, _informationToolTip, _priceText,
          _buttons, _itemSelectWindow, _itemSelectSwitch, HandleWindowState, HandleClickItemBuild, HandleClickItemBuildFinished,
          HandleClickOptionBuild, HandleClickPurchase)
}  // namespace
