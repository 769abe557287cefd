// The market: its search form, and what belongs to the whole window. The tabs with lists and the one for selling are components
// of their own.
#include "market/auction_house.h"

#include "data/defines.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/item_filter.h"
#include "market/windows/auction_listings.h"
#include "market/windows/channels.h"
#include "market/windows/filter_list.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/sliders.h"

namespace {
constexpr i32 kTitle = 290;

struct UIAuctionHouse : Component {
  enum FilterTypes : u8 { Time, PriceAvg, Price };
  enum Filter { kKinds, kElements, kCurrencies, kFilters };
  Need<UIWindow> _window;
  Need<Toggle> _searchTab, _searchListTab, _sellListTab;
  Need<UIAuctionListings> _searchList;
  Need<SceneObject> _spinner;
  Need<CanvasGroup> _searchButton;

  std::vector<Ref<UISliderRange>> _ranges;      // level, option, sockets
  std::vector<Ref<Toggle>> _attributes;         // in the order of their flags
  std::vector<Ref<SceneObject>> _filterPanels;  // by Filter, as the next
  std::vector<Ref<UIFilterList>> _filterLists;
  Need<Text> _itemFilterText;
  Need<ItemFilterEventChannelSO> _itemFilterDisplayEvent{kItemFilter};
  Need<ListIntChannelSO> _itemFilterFinishEvent{kAuctionFilter};

  Need<Text> _sortText;
  Need<Image> _sortArrow;
  Need<SceneObject> _sortList;

  void onCreate() override {
    if (_ranges.size() != 3 || _attributes.size() != 6 || _filterPanels.size() != kFilters || _filterLists.size() != kFilters)
      throw std::runtime_error("the market's search form is not complete");
    _open.Listen(PacketCode::AUCTION_HOUSE_OPEN_CLOSE, this, &UIAuctionHouse::HandleOpen);
    _open.Shows(*_spinner);
    _search.Listen(PacketCode::AUCTION_HOUSE_SEARCH, this, &UIAuctionHouse::HandleSearch);
    _search.Shows(*_searchList->_spinner);
    PacketReceiver::RegisterCallback(PacketCode::AUCTION_HOUSE_BUY, this, &UIAuctionHouse::HandleBuy);
    PacketReceiver::RegisterCallback(PacketCode::AUCTION_HOUSE_CANCEL, this, &UIAuctionHouse::HandleCancel);
    PacketReceiver::RegisterCallback(PacketCode::AUCTION_HOUSE_NOTIFICATION, this, &UIAuctionHouse::HandleNotification);
    the<AuctionHouse>().OnCurrencyList.on(this, &UIAuctionHouse::FillCurrencyList);
    _itemFilterFinishEvent->OnEventRaised.on(this, [this](const std::vector<i32>& ids) {
      _itemFilterList.assign(ids.begin(), ids.end());
      ShowItemFilter();
    });

    const ItemDefine& most = the<ItemDefine>();
    const i32 ends[] = {most.MAX_LEVEL, most.MAX_OPTION, ItemDefine::MAX_SOCKET_SLOT};
    for (size_t i = 0; i < _ranges.size(); ++i) _ranges[i]->SetValueRange(0, ends[i]);
    for (auto& kind : AuctionHouseSearchFlag::Kinds()) _filterLists[kKinds]->Add(kind.flag, kind.text);
    for (auto& element : AuctionHouseSearchFlag::Elements()) _filterLists[kElements]->Add(element.flag, element.text);
    FillCurrencyList();
    ShowSort(2550, false);
    _searchListTab->setInteractable(false);
    OnClickClear();
  }
  void HandleWindowState(bool shown) {
    const OutPacket request = OutPacket(PacketCode::AUCTION_HOUSE_OPEN_CLOSE).AddUInt8(!shown).AddBool(_availableItems.empty());
    if (!shown) return request.Send();
    CloseLists();
    _searchTab->set(true);
    SetReady(false);
    _open.Ask(request);
  }
  void HandleOpen(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 319}, {2, 320}};
    if (!_window->IsOpen()) return;
    const u8 result = p.GetUInt8();
    ShowResult(result, p, kTitle, kRefusals);
    if (FindResult(result, kRefusals)) _window->Hide();
    if (result != 0) return;
    auto allowed = p.GetList(p.GetInt32(), [](InPacket& e) -> i32 { return e.GetUInt16(); });
    if (!allowed.empty()) _availableItems = std::move(allowed);
    SetReady(true);
  }

  // ---- searching
  void OnClickSearch() {
    _hasSearched = true;
    _searchListTab->setInteractable(true);
    OutPacket request(PacketCode::AUCTION_HOUSE_SEARCH);
    Asked().Write(request);
    _searchListTab->set(true);
    _searchList->Clear();
    _search.Ask(request.AddUInt8(_sort).AddBool(_ascending));
  }
  void HandleSearch(InPacket& p) {
    enum Result : u8 { kAccepted, kRefused, kSaved = 255 };
    const u8 result = p.GetUInt8();
    if (result == kAccepted) _searchList->SendPage(1);
    if (result == kSaved) Show(AuctionHouseSearch::Read(p));
    if (result != kRefused) return;
    _searchList->Clear();
    UIPopUpManager::Show(kTitle, 321);
  }
  void OnClickClear() {
    _itemFilterList.clear();
    ShowItemFilter();
    for (auto& r : _ranges) r->Init();
    for (auto& a : _attributes) a->set(false);
    for (auto& list : _filterLists) list->Choose(0);
    _sort = Price, _ascending = false;
  }
  void HandleClickSort(i32 type) {
    constexpr i32 labels[] = {2549, 2551, 2550};
    if (type < Time || type > Price) return;
    _sort = FilterTypes(type);
    _ascending = _directions[_sort] = !_directions[_sort];
    ShowSort(labels[_sort], _ascending);
    OnClickSearch();
  }
  void OnClickSelectField() { _sortList->setActive(!_sortList->active()); }

  // ---- lists of the form
  void HandleClickFilter(i32 filter) {
    CloseLists();
    _filterPanels.at(size_t(filter))->setActive(true);
  }
  void CloseLists() {
    for (auto& panel : _filterPanels) panel->setActive(false);
    _sortList->setActive(false);
  }
  void HandleTab(bool) { CloseLists(); }
  void HandleClickItemFilter() {
    constexpr i32 kMost = 20;
    _itemFilterDisplayEvent->RaiseEvent(
        {_availableItems, {_itemFilterList.begin(), _itemFilterList.end()}, _itemFilterFinishEvent.get(), kMost});
  }

  // ---- answers about listings
  void HandleBuy(InPacket& p) {
    constexpr ResultText kAnswers[] = {{0, 1903},
                                       {1, 322},
                                       {2, 323},
                                       {3, 324},
                                       {4, 324},
                                       {5, 325},
                                       {6, 326},
                                       {7, 327},
                                       {8, 328},
                                       {10, 0, ResultText::Locked},
                                       {11, 2484, ResultText::Number}};
    ShowResult(p, kTitle, kAnswers);
  }
  void HandleCancel(InPacket& p) {
    constexpr ResultText kRefusals[] = {{2, 587}, {3, 1169}, {4, 1171}, {5, 1170}};
    ShowResult(p, kTitle, kRefusals);
  }
  void HandleNotification(InPacket& p) {
    constexpr ResultText kNews[] = {{0, 1176}, {2, 1173}, {3, 1172}, {4, 1174}, {5, 1175}};
    auto* news = FindResult(p.GetUInt8(), kNews);
    if (!news) return;
    const std::string text = TextManager::GetText(news->text);
    the<ChatManager>().AddEventMessage(text);
    the<ChatManager>().AddMessage(ChatType::Whisper, TextManager::GetText(kTitle), text,
                                  ItemColorType::GetColor(ItemColorType::LEVEL));
  }

 private:
  void FillCurrencyList() {
    _filterLists[kCurrencies]->Clear();
    for (auto& c : the<AuctionHouse>().Currencies()) _filterLists[kCurrencies]->Add(c.Id, c.Id, true);
  }
  AuctionHouseSearch Asked() const {
    AuctionHouseSearch s;
    for (size_t i = 0; i < _ranges.size(); ++i) s.ranges[i] = {u8(_ranges[i]->MinValue()), u8(_ranges[i]->MaxValue())};
    for (size_t i = 0; i < _attributes.size(); ++i) s.flags |= u64(_attributes[i]->isOn) << i;
    const auto kinds = _filterLists[kKinds]->Rows();
    const auto chosen = std::ranges::count_if(kinds, [](auto* row) { return row->IsOn(); });
    s.flags |= _filterLists[kKinds]->Chosen();
    if (chosen == 0 || size_t(chosen) == kinds.size()) s.flags |= AuctionHouseSearchFlag::ALL;
    s.elements = u8(_filterLists[kElements]->Chosen());
    for (auto* row : _filterLists[kCurrencies]->Rows())
      if (row->IsOn()) s.currencies.push_back(u16(row->Flag()));
    s.items = _itemFilterList;
    return s;
  }
  void Show(const AuctionHouseSearch& s) {
    for (size_t i = 0; i < _ranges.size(); ++i) _ranges[i]->SetValues(s.ranges[i].min, s.ranges[i].max);
    for (size_t i = 0; i < _attributes.size(); ++i) _attributes[i]->set(s.flags >> i & 1);
    _filterLists[kKinds]->Choose(s.flags);
    _filterLists[kElements]->Choose(s.elements);
    for (auto* row : _filterLists[kCurrencies]->Rows())
      if (std::find(s.currencies.begin(), s.currencies.end(), row->Flag()) != s.currencies.end()) row->SetOn(true);
    _itemFilterList = s.items;
    ShowItemFilter();
  }
  void ShowItemFilter() { _itemFilterText->set(_itemFilterList.empty() ? "" : str(_itemFilterList.size())); }
  void ShowSort(i32 text, bool ascending) {
    _sortText->setId(text);
    _sortArrow->object->setLocalScale({1, ascending ? 1.f : -1.f, 1});
    _sortList->setActive(false);
  }
  void SetReady(bool ready) {  // the market has answered that it is open
    EngineExtensions::SetState(_searchButton.get(), ready);
    _sellListTab->setInteractable(ready);
    _searchListTab->setInteractable(ready && _hasSearched);
  }

  bool _hasSearched = false;
  std::vector<i32> _availableItems;  // that the item filter may offer
  std::vector<u16> _itemFilterList;
  FilterTypes _sort = Price;  // of the next search
  bool _ascending = false;
  std::array<bool, 3> _directions{true, false, false};  // chosen last, by FilterTypes
  Request _open{this}, _search{this};
};
COMPONENT(UIAuctionHouse, Component, _window, _searchTab, _searchListTab, _sellListTab, _searchList, _spinner, _searchButton,
          _ranges, _attributes, _filterPanels, _filterLists, _itemFilterText, _itemFilterDisplayEvent, _itemFilterFinishEvent,
          _sortText, _sortArrow, _sortList, HandleWindowState, HandleTab, OnClickSearch, OnClickClear, OnClickSelectField,
          HandleClickSort, HandleClickFilter, CloseLists, HandleClickItemFilter)
}  // namespace
