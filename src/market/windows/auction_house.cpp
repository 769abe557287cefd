// The market: its search form, and what belongs to the whole window. The tabs with lists and the one for selling are components
// of their own.
#include "market/auction_house.h"

#include "data/defines.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/item_filter.h"
#include "items/item_packets.h"
#include "market/windows/auction_listings.h"
#include "market/windows/channels.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/sliders.h"

namespace {
constexpr i32 kTitle = 290;

// ---- rows of the lists in the form --------------------------------------------------------------------------------
struct UIAuctionHouseSearchEquipment : Component {
  Need<Toggle> _toggle;
  Need<Text> _nameText;

  u64 Flag() const { return _flag; }
  bool IsOn() const { return _toggle->isOn; }
  void SetOn(bool on) { _toggle->set(on); }
  void SetData(u64 flag, i32 textId, bool useLanguageItemFile) {
    _flag = flag, _textId = textId, _useLanguageItemFile = useLanguageItemFile;
    Translate();
  }
  void onCreate() override {
    FollowLanguage(this, [this] { Translate(); });
  }

 private:
  void Translate() {
    _nameText->set(_useLanguageItemFile ? LanguageManager::GetText(LanguageFile::ItemName, _textId)
                                        : TextManager::GetText(_textId));
  }
  u64 _flag = 0;
  i32 _textId = 0;
  bool _useLanguageItemFile = false;
};
COMPONENT(UIAuctionHouseSearchEquipment, Component, _toggle, _nameText)

// ---- the window ---------------------------------------------------------------------------------------------------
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
  std::vector<Ref<ScrollView>> _filterLists;
  Need<UIPool> _filterPool;
  Need<Text> _itemFilterText;
  Need<ItemFilterEventChannelSO> _itemFilterDisplayEvent;
  Need<ListIntChannelSO> _itemFilterFinishEvent;

  Need<Text> _sortText;
  Need<Image> _sortArrow;
  Need<SceneObject> _sortList;

  void onCreate() override {
    if (_ranges.size() != 3 || _attributes.size() != 6 || _filterPanels.size() != kFilters || _filterLists.size() != kFilters)
      throw std::runtime_error("the market's search form is not complete");
    PacketReceiver::RegisterCallback(PacketCode::AUCTION_HOUSE_OPEN_CLOSE, this, &UIAuctionHouse::HandleOpen);
    PacketReceiver::RegisterCallback(PacketCode::AUCTION_HOUSE_SEARCH, this, &UIAuctionHouse::HandleSearch);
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
    for (auto& kind : AuctionHouseSearchFlag::Kinds()) AddFilter(kKinds, kind.flag, kind.text, false);
    for (auto& element : AuctionHouseSearchFlag::Elements()) AddFilter(kElements, element.flag, element.text, false);
    FillCurrencyList();
    ShowSort(2550, false);
    _searchListTab->setInteractable(false);
    OnClickClear();
  }
  void HandleWindowState(bool shown) {
    OutPacket(PacketCode::AUCTION_HOUSE_OPEN_CLOSE).AddUInt8(!shown).AddBool(_availableItems.empty()).Send();
    if (!shown) return;
    CloseLists();
    _searchTab->set(true);
    SetReady(false);
  }
  void HandleOpen(InPacket& p) {
    constexpr i32 refusals[] = {0, 319, 320};
    if (!_window->IsOpen()) return;
    const u8 result = p.GetUInt8();
    if (result > 0 && result < std::size(refusals)) {
      UIPopUpManager::Show(kTitle, refusals[result]);
      return _window->Hide();
    }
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
    request.AddUInt8(_sort).AddBool(_ascending).Send();
    _searchListTab->set(true);
    _searchList->Wait();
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
    for (i32 f = 0; f < kFilters; ++f)
      for (auto* row : Rows(f)) row->SetOn(false);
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
    enum Result : u8 { kLocked = 10, kLevelTooLow };
    constexpr i32 answers[] = {1903, 322, 323, 324, 324, 325, 326, 327, 328};
    const u8 result = p.GetUInt8();
    if (result < std::size(answers)) UIPopUpManager::Show(kTitle, answers[result]);
    if (result == kLocked) TellWait(p.GetInt64());
    if (result == kLevelTooLow) UIPopUpManager::Show(kTitle, MyUtil::BuildString(2484, p.GetInt32()));
  }
  void HandleCancel(InPacket& p) {
    constexpr i32 refusals[] = {0, 0, 587, 1169, 1171, 1170};
    const u8 result = p.GetUInt8();
    if (result < std::size(refusals) && refusals[result]) UIPopUpManager::Show(kTitle, refusals[result]);
  }
  void HandleNotification(InPacket& p) {
    constexpr i32 news[] = {1176, 0, 1173, 1172, 1174, 1175};
    const u8 code = p.GetUInt8();
    if (code >= std::size(news) || !news[code]) return;
    const std::string text = TextManager::GetText(news[code]);
    the<ChatManager>().AddEventMessage(text);
    the<ChatManager>().AddMessage(ChatType::Whisper, TextManager::GetText(kTitle), text,
                                  ItemColorType::GetColor(ItemColorType::LEVEL));
  }

 private:
  using Row = UIAuctionHouseSearchEquipment;
  std::vector<Row*> Rows(i32 filter) const {
    std::vector<Row*> rows;
    _filterLists[size_t(filter)]->object->all(rows, true);
    return rows;
  }
  void AddFilter(i32 filter, u64 flag, i32 text, bool isItem) {
    if (auto* row = _filterPool->Get<Row>(_filterLists[size_t(filter)].get())) {
      row->SetData(flag, text, isItem);
      row->SetOn(false);
    }
  }
  void FillCurrencyList() {
    _filterPool->AddAll(_filterLists[kCurrencies].get());
    for (auto& c : the<AuctionHouse>().Currencies()) AddFilter(kCurrencies, c.Id, c.Id, true);
  }
  AuctionHouseSearch Asked() const {
    AuctionHouseSearch s;
    for (size_t i = 0; i < _ranges.size(); ++i) s.ranges[i] = {u8(_ranges[i]->MinValue()), u8(_ranges[i]->MaxValue())};
    for (size_t i = 0; i < _attributes.size(); ++i) s.flags |= u64(_attributes[i]->isOn) << i;
    auto kinds = Rows(kKinds);
    const auto chosen = std::count_if(kinds.begin(), kinds.end(), [](auto* row) { return row->IsOn(); });
    for (auto* row : kinds) s.flags |= row->IsOn() ? row->Flag() : 0;
    if (chosen == 0 || size_t(chosen) == kinds.size()) s.flags |= AuctionHouseSearchFlag::ALL;
    for (auto* row : Rows(kElements)) s.elements |= row->IsOn() ? u8(row->Flag()) : u8(0);
    for (auto* row : Rows(kCurrencies))
      if (row->IsOn()) s.currencies.push_back(u16(row->Flag()));
    s.items = _itemFilterList;
    return s;
  }
  void Show(const AuctionHouseSearch& s) {
    for (size_t i = 0; i < _ranges.size(); ++i) _ranges[i]->SetValues(s.ranges[i].min, s.ranges[i].max);
    for (size_t i = 0; i < _attributes.size(); ++i) _attributes[i]->set(s.flags >> i & 1);
    for (auto* row : Rows(kKinds)) row->SetOn(s.flags & row->Flag());
    for (auto* row : Rows(kElements)) row->SetOn(s.elements & row->Flag());
    for (auto* row : Rows(kCurrencies))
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
    _spinner->setActive(!ready);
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
};
COMPONENT(UIAuctionHouse, Component, _window, _searchTab, _searchListTab, _sellListTab, _searchList, _spinner, _searchButton,
          _ranges, _attributes, _filterPanels, _filterLists, _filterPool, _itemFilterText, _itemFilterDisplayEvent,
          _itemFilterFinishEvent, _sortText, _sortArrow, _sortList, HandleWindowState, HandleTab, OnClickSearch, OnClickClear,
          OnClickSelectField, HandleClickSort, HandleClickFilter, CloseLists, HandleClickItemFilter)
}  // namespace
