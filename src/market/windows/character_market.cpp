// The market of characters: its search, and what was found. Offering one is a tab of its own.
#include "market/windows/character_market.h"

#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "login/name_generator.h"
#include "market/windows/character_sale.h"
#include "market/windows/filter_list.h"
#include "net/packet_receiver.h"
#include "ui/currency.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/time_left.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
constexpr i32 kTitle = 2260;

// ---- somebody who is for sale -------------------------------------------------------------------------------------
struct UICharacterAuctionHouseItem : Component {
  Need<Button> _button;
  Need<Image> _portrait;
  Need<Text> _nameText, _ownerText;
  Need<UITimeLeft> _time;
  Need<UICurrency> _price;

  u32 Id() const { return _data.Id; }
  void onCreate() override {
    _button->onClick.on(this, [this] { kCharacterInfo->RaiseEvent(_data); });
  }
  void Parse(InPacket& p) {
    _data.Id = p.GetUInt32();
    _data.charName = p.GetString();
    _data.classId = p.GetUInt8();
    _data.lvl = p.GetInt32();
    _data.currencyId = p.GetUInt16();
    _data.price = p.GetInt64();
    const i64 left = p.GetInt64(), untilBuyable = p.GetInt64();
    _nameText->set(formatted("<color=#{0}>{1}</color> - <color=#{2}>{3}</color> - {4}",
                             ItemColorType::GetColorString(ItemColorType::LEVEL), asPlain(_data.charName),
                             ItemColorType::GetColorString(ItemColorType::OPTION),
                             DatabaseManager::GetCharacterName(_data.baseClass()), _data.lvl));
    _portrait->setSprite(AssetManager::LoadCharacterIcon(_data.baseClass()));
    _price->SetCurrency(_data.currencyId);
    _price->SetValue(_data.price);
    _time->Start(left, Time::wall(), untilBuyable);
    _ownerText->set(p.GetString());
  }

 private:
  CharacterData _data;
};
COMPONENT(UICharacterAuctionHouseItem, Component, _button, _portrait, _nameText, _ownerText, _time, _price)

// ---- the window ---------------------------------------------------------------------------------------------------
struct UiCharacterAH : Component {
  enum FilterTypes : u8 { Time, Level, Class, Price, Skarn, kFilterTypes };
  Need<UIWindow> _window;
  Need<Toggle> _searchTab, _resultsTab, _sellTab;
  Need<CanvasGroup> _searchButton;
  Need<SceneObject> _spinner;
  Need<UiCharacterSale> _sale;

  Need<InputField> _nameInput;
  Need<UINumberInput> _minLevelInput, _maxLevelInput;
  Need<UIFilterList> _classList;

  Need<ScrollView> _results;
  Need<UIPool> _resultPool;
  Need<UIPage> _page;
  Need<Text> _emptyText, _sortText;
  Need<Image> _sortArrow;
  Need<SceneObject> _sortList;
  Ref<Button> _buyButton;  // in the window that shows the character

  void onCreate() override {
    _open.Listen(PacketCode::CHARACTER_AUCTION_HOUSE_OPEN, this, &UiCharacterAH::HandleOpen);
    _search.Listen(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH, this, &UiCharacterAH::HandleSearch);
    _pageAsked.Listen(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH_LIST, this, &UiCharacterAH::HandleSearchList);
    _buy.Listen(PacketCode::CHARACTER_AUCTION_HOUSE_BUY);  // the window that shows the character tells of it
    if (_buyButton) _buy.Locks(*_buyButton);
    for (auto* request : {&_open, &_search, &_pageAsked}) request->Shows(*_spinner);
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_AUCTION_HOUSE_UPDATE, this, &UiCharacterAH::HandleUpdate);
    kCharacterBuy->OnEventRaised.on(this, &UiCharacterAH::HandleClickBuy);
    kCharacterInfo->OnEventRaised.on(this, [this](const CharacterData& c) { _shownId = c.Id; });
    _page->_onPageChanged.on(this, &UiCharacterAH::SendSearchListPage);

    _nameInput->limit = NameGenerator::LongestForeign();
    _nameInput->filter = [this](const std::string& s) { return NameGenerator::ValidateName(s, _nameInput->limit); };
    _minLevelInput->onEndEdit.on(this, [this](i64 level) {
      if (level > _maxLevelInput->Value()) _minLevelInput->SetValue(_maxLevelInput->Value(), true, false);
    });
    _maxLevelInput->onEndEdit.on(this, [this](i64 level) {
      if (level < _minLevelInput->Value()) _maxLevelInput->SetValue(_minLevelInput->Value(), true, false);
    });
    _resultsTab->setInteractable(false);
    ShowSort();
    OnClickClear();
  }
  void HandleWindowState(bool shown) {
    if (!shown) {
      ClearResults();
      return NpcManager::CloseInterfaceUnlessTalking();
    }
    _searchTab->set(true);
    _isForgotten = _hasSearched;
    SetReady(false);
    _open.Ask(OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_OPEN));
  }
  void HandleTab(bool) {
    _sortList->setActive(false);
    if (_resultsTab->isOn && std::exchange(_isForgotten, false)) SendSearchListPage(std::max(_page->CurrentPage(), 1));
  }

  // ---- searching
  void OnClickSearch() {
    _hasSearched = true;
    _resultsTab->setInteractable(true);
    _sort = Time;
    _filterTypeDic[Time] = true;
    ShowSort();
    Search();
    _resultsTab->set(true);
  }
  void OnClickClear() {
    _nameInput->set("");
    _minLevelInput->SetValue(kLowestLevel, false, false);
    _maxLevelInput->SetValue(_maxLevelPlayer, false, false);
    _classList->Choose(0);
  }
  void OnClickSelectField() { _sortList->setActive(!_sortList->active()); }
  void HandleClickSort(i32 type) {
    if (type < 0 || type >= kFilterTypes) return;
    _sort = FilterTypes(type);
    _filterTypeDic[_sort] = !_filterTypeDic[_sort];
    ShowSort();
    Search();
  }

 private:
  static constexpr i32 kLowestLevel = 1;
  void SetReady(bool ready) {  // the market has answered that it is open
    EngineExtensions::SetState(_searchButton.get(), ready, false);
    _sellTab->setInteractable(ready);
    _resultsTab->setInteractable(ready && _hasSearched);
  }
  void FillSearchClassList() {
    auto& allowed = the<CharacterManager>().allowedClassId;
    if (_classList->Rows().size() == allowed.size()) return;
    _classList->Clear();
    for (i32 classId : allowed) _classList->Add(u64(1) << (classId & 31), DatabaseManager::GetCharacterNameTextId(classId));
  }
  void ShowSort() {
    constexpr i32 labels[kFilterTypes] = {2301, 2302, 2303, 2304, 2305};
    _sortText->setId(labels[_sort]);
    _sortArrow->object->setLocalScale({1, _filterTypeDic[_sort] ? 1.f : -1.f, 1});
    _sortList->setActive(false);
  }
  void Search() {
    _isForgotten = false;
    ClearResults();
    _search.Ask(OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH)
                    .AddString(_nameInput->text)
                    .AddInt32(i32(_minLevelInput->Value()))
                    .AddInt32(i32(_maxLevelInput->Value()))
                    .AddUInt16(u16(_classList->Chosen()))
                    .AddUInt8(_sort)
                    .AddBool(_filterTypeDic[_sort]));
  }
  void ClearResults() {
    _resultPool->AddAll(_results.get());
    _emptyText->object->setActive(false);
  }
  void ShowNextResults() {  // the last of this page has gone
    _emptyText->object->setActive(true);
    if (auto page = _page->Neighbour(); page && _window->IsOpen()) SendSearchListPage(*page);
  }
  void SendSearchListPage(i32 page) { _pageAsked.Ask(OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH_LIST).AddInt32(page)); }

  // ---- answers
  void HandleOpen(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 2268}, {2, 320}};
    if (!_window->IsOpen()) return;
    const u8 result = p.GetUInt8();
    if (auto* refusal = FindResult(result, kRefusals)) {
      auto leave = [this] { _window->Hide(); };
      return UIPopUpManager::Show(
          {.TypePopUp = PopUpData::SIMPLE, .Title = kTitle, .Content = refusal->text, .OnAccept = leave, .OnCancel = leave});
    }
    if (result != 0) return;
    UiCharacterSale::Terms terms;
    _maxLevelPlayer = p.GetInt32();
    terms.lowestPrice = p.GetInt32();
    terms.highestPrice = p.GetInt64();
    terms.currency = p.GetUInt16();
    terms.feePercent = p.GetInt32();
    terms.releaseSeconds = p.GetInt32();
    p.GetInt32();  // how long a bought one stays where it is
    terms.delaySeconds = p.GetInt64();
    for (auto* input : {_minLevelInput.get(), _maxLevelInput.get()}) input->SetRange(kLowestLevel, _maxLevelPlayer);
    _minLevelInput->SetValue(kLowestLevel, false, false);
    _maxLevelInput->SetValue(_maxLevelPlayer, false, false);
    FillSearchClassList();
    _sale->SetTerms(terms);
    SetReady(true);
  }
  void HandleSearch(InPacket& p) {
    enum Result : u8 { kAccepted, kTooSoon, kSaved = 255 };
    const u8 result = p.GetUInt8();
    if (result == kAccepted) return SendSearchListPage(1);
    if (result == kTooSoon) UIPopUpManager::Show(290, 321);
    if (result != kSaved) return;
    _nameInput->set(p.GetString());
    const i32 lowest = p.GetInt32(), highest = p.GetInt32();
    _minLevelInput->SetValue(lowest, false, false);
    _maxLevelInput->SetValue(highest, false, false);
    _classList->Choose(p.GetUInt16());
  }
  void HandleSearchList(InPacket& p) {
    if (!_window->IsOpen() || _pageAsked.IsOutdated()) return;
    const i32 count = p.GetUInt16(), page = p.GetInt32(), pages = p.GetInt32();
    ClearResults();
    p.GetList(count, [this](InPacket& e) {
      auto* row = _resultPool->Get<UICharacterAuctionHouseItem>(_results.get());
      if (row) row->Parse(e);
      return row != nullptr;
    });
    _results->setPosition({0, 1});
    _emptyText->object->setActive(count == 0);
    _page->SetPages(page, pages);
  }
  void HandleUpdate(InPacket& p) {
    const u32 id = p.GetUInt32();
    std::vector<UICharacterAuctionHouseItem*> rows;
    _results->object->all(rows, true);
    auto gone = std::ranges::find(rows, id, &UICharacterAuctionHouseItem::Id);
    if (gone != rows.end()) {
      _resultPool->Add((*gone)->object);
      if (rows.size() == 1) ShowNextResults();
    }
    kCharacterForceClose->RaiseEvent(id);
  }

  // ---- buying: the answer goes to the window that shows the character
  void HandleClickBuy(const CharacterData& c) {
    const bool isAskedThere = _buyButton && _buyButton->isRunning();
    UIPopUpManager::Show(
        {.TypePopUp = PopUpData::FULL,
         .Title = kTitle,
         .Content = MyUtil::BuildString(2273, asPlain(c.charName), DatabaseManager::GetCharacterName(c.baseClass()), c.lvl,
                                        c.price, LanguageManager::GetText(LanguageFile::ItemName, c.currencyId)),
         .Accept = 98,
         .Cancel = 99,
         .OnAccept = [this, id = c.Id] { _buy.Send(OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_BUY).AddUInt32(id)); },
         .Source = isAskedThere ? _buyButton->object : object,
         .While = Unchanged([this] { return _shownId; })});
  }

  bool _hasSearched = false, _isForgotten = false;  // what was found, since the window was closed
  u32 _shownId = 0;                                 // in the window that shows one character
  i32 _maxLevelPlayer = 1250;
  FilterTypes _sort = Time;                             // of the last search
  std::array<bool, kFilterTypes> _filterTypeDic{true};  // ascending; each choice turns it around
  Request _open{this}, _search{this}, _pageAsked{this}, _buy{this};
};
COMPONENT(UiCharacterAH, Component, _window, _searchTab, _resultsTab, _sellTab, _searchButton, _spinner, _sale, _nameInput,
          _minLevelInput, _maxLevelInput, _classList, _results, _resultPool, _page, _emptyText, _sortText, _sortArrow, _sortList,
          _buyButton, HandleWindowState, HandleTab, OnClickSearch, OnClickClear, OnClickSelectField, HandleClickSort)
}  // namespace
