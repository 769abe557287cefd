// Finds what packages of the cash shop hold: the server says which items can be searched for, and answers with a page.
#include "data/language.h"
#include "items/item_filter.h"
#include "market/windows/channels.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/extensions.h"
#include "ui/window.h"

namespace {
struct UIShopSearch : Component {
  static constexpr i32 kNone = -1;
  Need<UIWindow> _window;
  Need<InputField> _searchField;
  Need<SceneObject> _foundPanel;
  Need<UIScrollRect> _found;
  Need<CanvasGroup> _searchButton;
  std::vector<Ref<UIToggleExtension>> _kinds;  // of shops
  Need<IntEventChannelSO> _selectItemFilterEvent{kShopFilterSelect};
  Need<ListIntChannelSO> _findItemIndexEvent{kShopFilterFound};

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool) { OnClickCancelSearch(); });
    for (auto& tab : _kinds) tab->onValueChanged.on(this, [this](i32, bool) { OnClickCancelSearch(); });
    _selectItemFilterEvent->OnEventRaised.on(this, &UIShopSearch::HandleSelectItemFilter);
    _findItemIndexEvent->OnEventRaised.on(this, &UIShopSearch::HandleFilter);
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_FILTER_ITEM_LIST, this, [this](InPacket& p) {
      _items = p.GetList(p.GetInt32(), [](InPacket& e) -> i32 { return e.GetUInt16(); });
      std::sort(_items.begin(), _items.end());
    });
    OnClickCancelSearch();
  }
  void HandleFilter(const std::vector<i32>& ids) {  // whose names have what was typed
    std::vector<ScrollItem> rows;
    if (!trimmed(_searchField->text).empty())
      for (i32 id : ids)
        if (std::binary_search(_items.begin(), _items.end(), id)) rows.push_back(std::make_shared<ItemFilterModel>(id));
    const i32 first = rows.empty() ? kNone : static_cast<ItemFilterModel&>(*rows.front()).Id;
    _found->SetItems(std::move(rows));
    _foundPanel->setActive(true);
    HandleSelectItemFilter(first);
  }
  void HandleSelectItemFilter(i32 id) {
    _selectedFilterItemId = id;
    EngineExtensions::SetState(_searchButton.get(), id != kNone);
    for (auto& i : _found->Data()) {
      auto& row = static_cast<ItemFilterModel&>(*i);
      if (std::exchange(row.IsOn, row.Id == id) != row.IsOn) _found->UpdateHolder(&row);
    }
  }
  void OnClickSearch() {
    if (_selectedFilterItemId != kNone) {
      OutPacket(PacketCode::IN_GAME_SHOP_FILTER_ITEM).AddUInt16(u16(_selectedFilterItemId)).Send();
      _searchField->set(LanguageManager::GetText(LanguageFile::ItemName, _selectedFilterItemId), false);
    }
    _foundPanel->setActive(false);
  }
  void OnClickCancelSearch() {
    _searchField->set("", false);
    HandleFilter({});
    _foundPanel->setActive(false);
  }

 private:
  std::vector<i32> _items;  // that can be searched for, by id
  i32 _selectedFilterItemId = kNone;
};
COMPONENT(UIShopSearch, Component, _window, _searchField, _foundPanel, _found, _searchButton, _kinds, _selectItemFilterEvent,
          _findItemIndexEvent, OnClickSearch, OnClickCancelSearch)
}  // namespace
