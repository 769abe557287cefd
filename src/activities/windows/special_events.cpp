// The exchange of special events: its sections at the left, the chosen one's rewards in pages beside them.
#include "activities/windows/special_events.h"

#include "data/my_util.h"
#include "items/windows/item_slot.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "upgrade/windows/recipes.h"

namespace {
namespace Kinds = SpecialRewardFlags;
constexpr u16 kNoCurrency = 0xFFFF;
const ChannelName<IntEventChannelSO> kSelectSection{"SpecialEvents/SelectSectionEvent"};
const ChannelName<UintEventChannelSO> kSelectPrize{"SpecialEvents/SelectPrizeEvent"};

void showCurrency(Image& icon, u16 currency) {
  icon.object->setActive(currency != kNoCurrency);
  if (currency != kNoCurrency) EngineExtensions::SetItemIcon(icon, currency);
}

using SpecialEventSectionModel = RecipeEntry;
struct UISpecialEventSection : UIMixList {};
COMPONENT(UISpecialEventSection, UIMixList)

struct UISpecialEventPrize : Component {  // a tile
  Need<CanvasGroup> _panelGroup;
  Need<UIItemSlot> _slot;
  Need<Text> _itemNameText, _priceText, _remainingTimeText, _purchaseLimitText;
  Need<UintEventChannelSO> _selectEvent{kSelectPrize};
  Need<Image> _currencyIcon;

  void SetData(SpecialReward reward, u16 currency) {
    enum PaletteColor : i32 { kUsual = 0, kLimit = 1, kEvent = 13 };
    _reward = std::move(reward);
    _slot->Assign(std::make_shared<Item>(_reward->Item.CreateCopy()));
    _itemNameText->set(_slot->GetItemName());
    const bool isOfEvent = _reward->EventId != 0;
    _priceText->set(isOfEvent ? _reward->EventName : _reward->Price > 0 ? str(_reward->Price) : "");
    EngineExtensions::SetColorId(*_priceText, isOfEvent ? kEvent : kUsual);
    EngineExtensions::SetColorId(*_purchaseLimitText, kLimit);
    showCurrency(*_currencyIcon, currency);
    Refresh();
  }
  void HandleClick() {
    if (_reward) _selectEvent->RaiseEvent(_reward->Id);
  }
  void onEnable() override { start(CountC()); }
  void onDisable() override { stopRoutines(); }

 private:
  static std::string Left(const SimpleTimer& t) {
    constexpr i32 kHour = 3600;
    const i32 seconds = t.GetRemainingTime();
    return MyUtil::SecToString(seconds, seconds < kHour);
  }
  std::string LimitText() const {
    auto& r = *_reward;
    if (!r.Flags.HasId(Kinds::PURCHASE_LIMIT)) return "";
    if (r.Flags.HasId(Kinds::PURCHASE_COOLDOWN)) return r.IsCoolingDown() ? Left(r.PurchaseTimer) : "";
    return formatted("{0} / {1}", r.PurchaseAmount, r.PurchaseMaxAmount);
  }
  void Refresh() {
    constexpr i32 kExpired = 1417;
    auto& r = *_reward;
    EngineExtensions::SetState(_panelGroup.get(), r.IsUsable());
    _remainingTimeText->set(!r.Flags.HasId(Kinds::EXPIRATION_DATE) ? ""
                            : r.IsExpired()                        ? TextManager::GetText(kExpired)
                                                                   : Left(r.RemainingTimer));
    _purchaseLimitText->set(LimitText());
  }
  Routine CountC() {
    for (;; co_await seconds(1))
      if (_reward) Refresh();
  }
  SpecialReward _reward;
};
COMPONENT(UISpecialEventPrize, Component, _panelGroup, _slot, _itemNameText, _priceText, _remainingTimeText, _purchaseLimitText,
          _selectEvent, _currencyIcon, HandleClick)

struct UISpecialEvent : Component {
  static constexpr i32 PRIZES_PER_PAGE = 8;
  Need<UIWindow> _window;
  Need<Image> _currencyIcon;
  Need<Text> _pointsText;
  Need<UIScrollRect> _sectionScrollRect;
  Need<SceneObject> _prizeContent, _spinner;
  Need<UIPool> _prizeTemplatePool;
  Need<UIPage> _prizePage;

  void onCreate() override {
    kSelectSection->OnEventRaised.on(this, [this](i32 id) { HandleSelectSection(u32(id)); });
    kSelectPrize->OnEventRaised.on(this, &UISpecialEvent::HandleSelectPrize);
    the<SpecialEventNews>().OnPurchase.on(this, &UISpecialEvent::HandlePurchaseProcess);
    _prizePage->_onPageChanged.on(this, &UISpecialEvent::HandlePageChanged);
    PacketReceiver::RegisterCallback(PacketCode::SPECIAL_REWARD_POINTS, this, &UISpecialEvent::HandlePoints);
    _sections.Listen(PacketCode::SPECIAL_REWARD_LIST, this, &UISpecialEvent::HandleList);
    _rewards.Names = [](InPacket& p) { return p.GetUInt32(); };
    _rewards.Listen(PacketCode::SPECIAL_REWARD_ITEMS, this, &UISpecialEvent::HandleItems);
    _exchange.Listen(PacketCode::SPECIAL_REWARD_EXCHANGE, this, &UISpecialEvent::HandleExchange);
    for (auto* request : {&_sections, &_rewards, &_exchange}) request->Shows(*_spinner);
  }
  void HandleWindowState(bool open) {
    the<SpecialEventNews>().OnReward.raise(nullptr);
    if (!open) return OutPacket::SendSimple(PacketCode::SPECIAL_REWARD_CLOSE);
    Clear();
    _sections.Ask(OutPacket(PacketCode::SPECIAL_REWARD_LIST));
  }

  // ---- sections
  void HandleList(InPacket& p) {
    Clear();
    auto sections = p.GetList(p.GetUInt8(), [](InPacket& e) -> ScrollItem {
      const u32 id = e.GetUInt32();
      std::string name = id ? e.GetString() : "";
      const i32 seconds = id ? e.GetInt32() : 0;
      if (auto& known = LanguageManager::GetText(LanguageFile::SpecialRewardSection, i32(id)); !known.empty()) name = known;
      return std::make_shared<SpecialEventSectionModel>(i32(id), std::move(name),
                                                        seconds > 0 ? std::optional(Timer(seconds)) : std::nullopt);
    });
    if (sections.empty()) return;
    const i32 first = static_cast<SpecialEventSectionModel&>(*sections.front()).Id;
    _sectionScrollRect->SetItems(std::move(sections));
    HandleSelectSection(u32(first));
  }
  void HandleSelectSection(u32 id) {
    if (id == _selectedSection) return;
    _selectedSection = id;
    SpecialEventSectionModel::Choose(*_sectionScrollRect, i32(id));
    _items.clear();
    ResetPoints();
    ShowPage(1);
    _rewards.Ask(OutPacket(PacketCode::SPECIAL_REWARD_ITEMS).AddUInt32(id), id);
  }

  // ---- its rewards
  void HandleItems(InPacket& p) {
    const u32 section = p.GetUInt32();
    if (section != _selectedSection) return;
    _items.clear();
    ResetPoints();
    if (section != 0) {
      const i32 points = p.GetInt32();
      _currencyId = p.GetUInt16();
      showCurrency(*_currencyIcon, _currencyId);
      SetPoints(points);
    }
    for (i32 n = p.GetUInt8(); n > 0; --n) ParseReward(p);
    ShowPage(1);
  }
  void HandlePoints(InPacket& p) {
    if (p.GetUInt32() == _selectedSection) SetPoints(p.GetInt32());
  }
  void HandlePageChanged(i32 page) {
    _prizeTemplatePool->AddAll(_prizeContent.get());
    i32 position = 0;
    for (auto& [id, reward] : _items) {
      if (position++ / PRIZES_PER_PAGE + 1 != page) continue;
      auto* tile = _prizeTemplatePool->Get<UISpecialEventPrize>(_prizeContent.get());
      if (!tile) return;
      tile->SetData(reward, _currencyId);
    }
  }
  void HandleSelectPrize(u32 id) {
    if (auto at = _items.find(id); at != _items.end()) the<SpecialEventNews>().OnReward.raise(at->second);
  }

  // ---- the exchange
  void HandlePurchaseProcess(const SpecialEventPurchaseProcess& process) {
    _exchange.Send(OutPacket(PacketCode::SPECIAL_REWARD_EXCHANGE)
                       .AddUInt32(process.SectionId)
                       .AddUInt32(process.PrizeId)
                       .AddString(process.DataJSON),
                   ++_confirmed);  // each was, so each goes out
  }
  void HandleExchange(InPacket& p) {
    constexpr ResultText kRefusals[] = {{2, 2428}, {3, 349}, {ResultText::kOthers, 1651}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 1647, kRefusals);
    UIPopUpManager::Show(0, 1652);
    const u32 section = p.GetUInt32();
    if (section != _selectedSection) return;
    if (section == 0) {
      _items.erase(p.GetUInt32());
    } else {
      const i32 points = p.GetInt32();
      ParseReward(p);
      SetPoints(points);
    }
    ShowPage(_prizePage->CurrentPage());
  }

 private:
  static constexpr u32 kNone = 0xFFFFFFFF;
  void Clear() {
    _selectedSection = kNone;
    _items.clear();
    _sectionScrollRect->SetItems({});
    ResetPoints();
    ShowPage(1);
  }
  void ParseReward(InPacket& p) {
    auto reward = std::make_shared<SpecialRewardItemData>(SpecialRewardItemData::Read(p, _selectedSection));
    _items[reward->Id] = std::move(reward);
  }
  void ShowPage(i32 page) {  // or the last one there is
    const i32 pages = (i32(_items.size()) + PRIZES_PER_PAGE - 1) / PRIZES_PER_PAGE;
    page = std::min(page, pages);
    _prizePage->SetPages(page, pages);
    HandlePageChanged(page);
  }
  void SetPoints(i32 points) {
    const std::string name = _selectedSection ? LanguageManager::GetText(LanguageFile::ItemName, _currencyId) : "";
    _pointsText->set(_selectedSection ? str(name, " x", CurrencyConverter::ConvertToString(points)) : "");
  }
  void ResetPoints() {
    _currencyId = kNoCurrency;
    showCurrency(*_currencyIcon, kNoCurrency);
    _pointsText->set("");
  }

  std::map<u32, SpecialReward> _items;  // of the section that is shown
  u32 _selectedSection = kNone;
  u16 _currencyId = kNoCurrency;
  u64 _confirmed = 0;  // exchanges
  Request _sections{this}, _rewards{this}, _exchange{this};
};
COMPONENT(UISpecialEvent, Component, _window, _currencyIcon, _pointsText, _sectionScrollRect, _prizeContent, _spinner,
          _prizeTemplatePool, _prizePage, HandleWindowState)
}  // namespace
