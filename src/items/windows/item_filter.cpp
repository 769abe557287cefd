// The window in which a list of kinds of items is put together: a search by name at the top, what is picked below.
#include "items/item_filter.h"

#include "data/database.h"
#include "data/language.h"
#include "items/inventory.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/window.h"

namespace {
const ChannelName<IntEventChannelSO> kSelect{"ItemFilter/SelectEvent"}, kRemove{"ItemFilter/RemoveEvent"};

ScrollItem modelOf(i32 id) { return std::make_shared<ItemFilterModel>(id); }
i32 idOf(const ScrollItem& i) { return static_cast<ItemFilterModel&>(*i).Id; }

struct UIItemFilterComponent : UIScrollComponent {
  Ref<Button> _button;
  Need<Text> _nameText;
  Need<IntEventChannelSO> _selectItemFilterEvent{kSelect};
  Ref<IntEventChannelSO> _removeItemEvent;

  void onCreate() override {
    if (_button) _button->onClick.on(this, [this] { _selectItemFilterEvent->RaiseEvent(_id); });
  }
  void UpdateView(UIScrollViewItem& i) override {
    _id = static_cast<ItemFilterModel&>(i).Id;
    _nameText->set(LanguageManager::GetText(LanguageFile::ItemName, _id));
  }
  void HandleClickRemove() {
    if (_removeItemEvent) _removeItemEvent->RaiseEvent(_id);
  }

 private:
  i32 _id = 0;
};
COMPONENT(UIItemFilterComponent, UIScrollComponent, _button, _nameText, _selectItemFilterEvent, _removeItemEvent,
          HandleClickRemove)

struct UIItemFilter : Component {
  Need<UIWindow> _window;
  Need<InputField> _inputField;
  Need<UIScrollRect> _scrollRect, _currentScrollRect;  // what was found, what is picked
  Need<Text> _currentCountText;
  Need<SceneObject> _noneFound, _nonePicked;  // what the lists say while they are empty
  Need<IntEventChannelSO> _selectItemFilterEvent{kSelect}, _removeItemFilterEvent{kRemove};
  Need<ItemFilterEventChannelSO> _displayEvent{kItemFilter};

  void onCreate() override {
    _selectItemFilterEvent->OnEventRaised.on(this, &UIItemFilter::HandleSelectItemFilter);
    _removeItemFilterEvent->OnEventRaised.on(this, [this](i32 id) {
      if (auto* picked = FindPicked(id)) _currentScrollRect->RemoveItem(picked);
      UpdateCount();
    });
    _displayEvent->OnEventRaised.on(this, &UIItemFilter::HandleDisplay);
  }
  void HandleDisplay(ItemFilterData data) {
    const bool isOfSame = data.FinishEvent == _data.FinishEvent;  // of the same window
    const bool isSame = isOfSame && data.Items == _data.Items && data.AvailableItems == _data.AvailableItems;
    if (_window->IsOpen() && isSame) return _window->Show();  // it lay behind another one; what has been picked since stays
    if (_window->IsOpen() && !isOfSame) SaveItems();
    _data = std::move(data);
    _window->Show();
    _scrollRect->SetItems(ModelsOf(_data.AvailableItems));
    _noneFound->setActive(_data.AvailableItems.empty());
    _currentScrollRect->SetItems(ModelsOf(_data.Items));
    UpdateCount();
  }
  void HandleWindowState(bool shown) {
    ShowFound({});
    _inputField->set("", false);
    if (!shown) SaveItems();
  }

  void HandleClickFilter() {
    std::vector<i32> found = FindItemsByName(_inputField->text);
    std::erase_if(found, [this](i32 id) { return !IsOnOffer(id); });
    ShowFound(found);
  }
  void HandleSelectItemFilter(i32 id) {  // again: no longer
    _selectedId = _selectedId == id ? kNone : id;
    HandleClickSelect();
  }
  void HandleClickSelect() {
    const bool isFull = i32(_currentScrollRect->Count()) >= _data.Count;
    if (!_window->IsOpen() || _selectedId == kNone || isFull || FindPicked(_selectedId)) return;
    _currentScrollRect->AddItem(modelOf(_selectedId));
    UpdateCount();
  }
  void HandleClickSave() { _window->Hide(); }  // which saves

 private:
  static constexpr i32 kNone = -1;
  static std::vector<ScrollItem> ModelsOf(const std::vector<i32>& ids) {
    std::vector<ScrollItem> all;
    for (i32 id : ids) all.push_back(modelOf(id));
    return all;
  }
  void ShowFound(const std::vector<i32>& ids) {
    _scrollRect->SetItems(ModelsOf(ids));
    _noneFound->setActive(ids.empty());
    _selectedId = kNone;
  }
  bool IsOnOffer(i32 id) const {
    constexpr u8 kBound = 5, kSoulConverter = 21, kSmallWings = 22;
    auto* info = DatabaseManager::GetItemInfo(id);
    if (!info || std::find(_data.AvailableItems.begin(), _data.AvailableItems.end(), info->ID) == _data.AvailableItems.end())
      return false;
    const bool isExcluded = info->Kind3 == ItemKind3::LUCKY || info->Kind3 == kBound || info->Kind1 == kSoulConverter ||
                            info->Kind2 == kSmallWings || info->Kind2 == ItemKind2::FYRL || info->Kind2 == ItemKind2::FYRL_MOUNT;
    return !isExcluded && !InventoryManager::Instance()->IsCurrency(u16(id));
  }
  UIScrollViewItem* FindPicked(i32 id) const {
    for (auto& picked : _currentScrollRect->Data())
      if (idOf(picked) == id) return picked.get();
    return nullptr;
  }
  void UpdateCount() {
    constexpr i32 kFull = 2;  // in the palette
    const i32 count = i32(_currentScrollRect->Count());
    _nonePicked->setActive(count == 0);
    _currentCountText->set(str(count, " / ", _data.Count));
    if (count < _data.Count) _currentCountText->setColor({});
    else EngineExtensions::SetColorId(*_currentCountText, kFull);
  }
  void SaveItems() {
    std::vector<i32> ids;
    for (auto& picked : _currentScrollRect->Data()) ids.push_back(idOf(picked));
    if (_data.FinishEvent) _data.FinishEvent->RaiseEvent(std::move(ids));
  }
  i32 _selectedId = kNone;
  ItemFilterData _data;
};
COMPONENT(UIItemFilter, Component, _window, _inputField, _scrollRect, _currentScrollRect, _currentCountText, _noneFound,
          _nonePicked, _selectItemFilterEvent, _removeItemFilterEvent, _displayEvent, HandleWindowState, HandleClickFilter,
          HandleClickSelect, HandleClickSave)
}  // namespace
