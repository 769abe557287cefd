// The events that the server offers: what each one asks for and brings, and the way in.
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "events/event_manager.h"
#include "events/fiendcourt.h"
#include "events/windows/event_row.h"
#include "items/windows/drop_list_item.h"
#include "items/windows/reward_slot.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/help.h"
#include "ui/kit_controls.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/tab.h"

static const ChannelName<ListActionChannelSO> kEntryCaptcha{"Events/CaptchaEvent"};  // [passed, cancelled]

namespace {
enum PaletteColor : i32 { kUsual = 0, kLack = 2 };

struct TicketData {
  i32 cost = 0, owned = 0, most = 0, chosen = 0;
  static TicketData Read(InPacket& p) {
    TicketData t;
    t.cost = p.GetInt32(), t.owned = p.GetInt32(), t.most = p.GetInt32(), t.chosen = p.GetInt32();
    return t;
  }
};
std::string rangeOf(i32 least, i32 most) { return least == most ? str(least) : str(least, " - ", most); }

struct UIEventV2 : Component {
  Need<UIWindow> _window;
  std::vector<Ref<UIToggleExtension>> _tabs;
  Need<ScrollView> _eventList, _rewardsList;
  Need<UIPool> _eventPool, _rewardPool, _dropPool;
  Need<SceneObject> _spinner, _spinnerRight;
  Need<UIHelp> _help;
  Need<CanvasGroup> _rightAreaPanelGroup;
  Need<Image> _banner;
  Need<Text> _nameText, _descriptionText, _playersText, _partyText, _levelText, _rewardsWarningText, _tierLockText,
      _moreRewardsText;
  Need<Button> _plusRewardsButton, _enterButton;
  Need<UIWindow> _dropListWindow;
  Need<ScrollView> _dropList;
  Need<SceneObject> _experienceDisclaimer;
  Need<UI::UISwitchSelect> _tierSelector;
  Need<SceneObject> _tierGroup, _ticketGroup, _singleTicketGroup, _multipleTicketGroup;
  std::vector<Ref<UIItemSlot>> _ticketSlots;
  std::vector<Ref<Text>> _ticketCountTexts, _ticketConsumptionDisclaimer;
  Need<UINumberInput> _ticketInput;

  void onCreate() override {
    _plusRewardsButton->object->setActive(false);
    EngineExtensions::SetColorId(*_rewardsWarningText, kLack);
    EngineExtensions::SetColorId(*_tierLockText, kLack);
    kSelectArena->OnEventRaised.on(this, [this](u8 arena) {
      _wanted = {kArenas, arena};
      if (_window->IsOpen() && _tabs[kArenas]->isOn()) return HandleTabChange(kArenas, true);
      if (!_tabs[kArenas]->isOn()) _tabs[kArenas]->SetOn(true);
      _window->Show();
    });
    for (auto& tab : _tabs) tab->onValueChanged.on(this, &UIEventV2::HandleTabChange);
    if (_tabs.size() > 1) _tabs[1]->object->setActive(false);
    _ticketInput->onEndEdit.on(this, [this](i64) { SendUpdateData(); });
    _tierSelector->onChange.on(this, [this](i32 index, const std::string&) { HandleTier(index); });
    _list.Listen(PacketCode::EVENT_DATA, this, &UIEventV2::HandleData);
    _list.Shows(*_spinner);
    _details.Listen(PacketCode::EVENT_SELECT, this, &UIEventV2::HandleSelectEvent);
    _details.Listen(PacketCode::EVENT_UPDATE_DATA, this, &UIEventV2::HandleUpdateData);
    _details.Shows(*_spinnerRight);
    _enter.Listen(PacketCode::EVENT_ENTER, this, &UIEventV2::HandleEnter);
    _enter.Locks(*_enterButton);
    the<Fiendcourt>().OnFail.on(this, [this] { _enter.Free(); });
    ShowDetails(false);
  }

  // ---- the list
  void HandleWindowState(bool open) {
    Clear();
    if (!open) return _dropListWindow->Hide();
    if (_tabs[0]->isOn()) HandleTabChange(0, true);
    else _tabs[0]->SetOn(true);
  }
  void HandleTabChange(i32 tab, bool on) {
    if (!_window->IsOpen()) return;
    Clear();
    if (!on) return;
    _help->SetPartID(tab + 1);
    _list.Ask(OutPacket(PacketCode::EVENT_DATA).AddUInt8(u8(tab)));
  }
  void HandleData(InPacket& p) {
    _eventPool->AddAll(_eventList.get());
    const u8 type = p.GetUInt8();
    const EventKey named{type, p.GetUInt8()}, asked = std::exchange(_wanted, {}), wanted = asked.Type == type ? asked : named;
    struct Offer {
      u8 id;
      i64 seconds;
      bool open;
    };
    auto offers = p.GetList(p.GetUInt8(), [](InPacket& e) {
      Offer o{};
      o.id = e.GetUInt8(), o.seconds = e.GetInt64(), o.open = e.GetBool();
      return o;
    });
    UIEventButtonV2 *first = nullptr, *chosen = nullptr;
    for (auto& o : offers) {
      auto* row = _eventPool->Get<UIEventButtonV2>(_eventList.get());
      if (!row) break;
      row->OnChosen = [this](EventKey key) { HandleSelectFromEvent(key); };
      row->SetData({type, o.id}, o.seconds, o.open);
      if (!first) first = row;
      if (!chosen && row->Key() == wanted) chosen = row;
    }
    if (!chosen) chosen = first;
    if (chosen) chosen->SetToggle(true);
  }
  void HandleSelectFromEvent(EventKey key) {
    _chosen = key;
    ShowDetails(false);
    _details.Ask(OutPacket(PacketCode::EVENT_SELECT).AddUInt8(key.Type).AddUInt8(key.Id));
  }

  // ---- the chosen one
  void HandleSelectEvent(InPacket& p) {
    _selected.Type = p.GetUInt8(), _selected.Id = p.GetUInt8();
    if (!_details.IsOutdated()) _chosen = _selected;
    _isOpen = p.GetBool();
    _partyText->setId(p.GetBool() ? 98 : 99);
    const i32 least = p.GetInt32();
    _playersText->set(rangeOf(least, p.GetInt32()));
    const Item ticket = Item::ConvertFromPacket(p);
    for (auto& slot : _ticketSlots)
      ticket.IsItem() ? (void)slot->Assign(std::make_shared<Item>(ticket.CreateCopy())) : slot->Unassign();
    SetTickets(TicketData::Read(p));
    const bool hasTiers = p.GetBool();
    _unlockedTier = p.GetUInt8();
    const i32 tiers = p.GetUInt8();
    const u8 tier = p.GetUInt8();
    ShowInformation();
    ShowDisclaimer(p.GetUInt8());
    _help->SetPartID(_selected.Type + 1);
    _tierGroup->setActive(hasTiers && tiers > 0);
    if (hasTiers && tiers > 0) {
      SetTierSelector(tiers);
      _tierSelector->SelectOptionByIndex(std::min<i32>(tier, tiers - 1));
    } else {
      _lastSelectedTier = 0;
      SendUpdateData(tier);
    }
  }
  void ShowInformation() {
    _banner->setSprite(_selected.Banner());
    auto* info = DatabaseManager::GetEventInfo(_selected.Type, _selected.Id);
    _nameText->set(info ? info->Title() : "");
    _descriptionText->set(info ? info->Description() : "");
  }
  void OnClickInformation() {
    if (auto* info = DatabaseManager::GetEventInfo(_selected.Type, _selected.Id)) UIPopUpManager::Show(2343, info->Info());
  }
  void ShowDisclaimer(u8 kind) {
    constexpr i32 kTexts[] = {2323, 2743, 2744};
    _experienceDisclaimer->setActive(kind == 0);
    for (auto& text : _ticketConsumptionDisclaimer) text->set(kind < std::size(kTexts) ? TextManager::GetText(kTexts[kind]) : "");
  }
  void SetTierSelector(i32 count) {
    std::vector<std::string> tiers;
    for (i32 i = 1; i <= count; ++i) tiers.push_back(MyUtil::BuildString(2399, i));
    _tierSelector->SetOptions(std::move(tiers), -1);
  }
  void HandleTier(i32 index) {
    if (index < 0) return;
    _lastSelectedTier = u8(index);
    SendUpdateData();
  }
  void SetTickets(const TicketData& t) {
    auto& item = _ticketSlots[0]->GetItem();
    const bool asked = t.cost > 0 && item;
    _ticketGroup->setActive(asked);
    if (!asked) {
      _ticketInput->SetRange(-1, -1);
      _ticketInput->SetValue(0, false, false);
      for (auto& text : _ticketCountTexts) text->set("");
      return;
    }
    const bool enough = t.owned >= t.cost;
    _ticketSlots[0]->SetTextTarget(str(t.cost));
    _ticketInput->SetAddValue(t.cost);
    _ticketInput->SetRange(t.cost, enough ? std::min(t.owned, t.most) : t.most);
    _ticketInput->SetValue(t.chosen, false, false);
    if (!enough) _ticketInput->SetMinusButtonState(false), _ticketInput->SetPlusButtonState(false);
    for (auto& text : _ticketCountTexts) {
      text->set(MyUtil::BuildString(2618, LanguageManager::GetText(LanguageFile::ItemName, item->Id), t.owned));
      EngineExtensions::SetColorId(*text, enough ? kUsual : kLack);
    }
  }

  // ---- what it asks for
  void SendUpdateData() { SendUpdateData(_lastSelectedTier); }
  void SendUpdateData(u8 tier) { _details.Ask(About(PacketCode::EVENT_UPDATE_DATA, _selected, tier, Tickets())); }
  void HandleUpdateData(InPacket& p) {
    const i32 level = p.GetInt32(), mostLevel = p.GetInt32();
    const bool allowed = p.GetBool();
    const u8 step = p.GetUInt8();
    const bool hasRewards = p.GetBool();
    std::vector<SharedItem> rewards;
    if (hasRewards)
      for (auto& item : p.GetList(p.GetUInt8(), Item::ConvertFromPacket))
        rewards.push_back(std::make_shared<Item>(std::move(item)));
    const u8 tierColor = p.GetUInt8();
    const TicketData tickets = TicketData::Read(p);
    if (_selected.Type == kArenas)
      the<EventManager>().SetEntry(_selected.Id,
                                   {_isOpen && allowed, u8(_lastSelectedTier + 1), std::max(level, 1), std::max(mostLevel, 1)});

    if (!_details.IsOutdated()) SetTickets(tickets);  // else the player has chosen more of them by now
    _levelText->set(level == -1 ? TextManager::GetText(2310) : rangeOf(level, mostLevel));
    ShowRewards(rewards);
    _rewardsWarningText->object->setActive(!hasRewards);
    const bool isSingle = !hasRewards || tickets.cost == tickets.most;
    _singleTicketGroup->setActive(isSingle);
    _multipleTicketGroup->setActive(!isSingle);
    const std::string lock = LockText(step, allowed);
    _tierLockText->set(lock);
    _tierLockText->object->setActive(!lock.empty());
    EngineExtensions::SetState(_enterButton->object->get<CanvasGroup>(),
                               allowed && _isOpen && _lastSelectedTier <= _unlockedTier);
    _tierSelector->SetColor(i32(tierColor));
    ShowDetails(_selected == _chosen);  // else the next one is on its way
  }
  std::string LockText(u8 step, bool allowed) const {
    auto& me = the<CharacterManager>();
    if (step > me.ChangeUp) return MyUtil::BuildString(2365, DatabaseManager::GetJobQuestLevel(me.BaseClass, step));
    if (_lastSelectedTier > _unlockedTier) return TextManager::GetText(2403);
    return allowed ? "" : TextManager::GetText(2726);
  }
  void ShowRewards(const std::vector<SharedItem>& rewards) {
    constexpr size_t kShown = 5;
    _rewardPool->AddAll(_rewardsList.get());
    _dropPool->AddAll(_dropList.get());
    for (size_t i = 0; i < std::min(rewards.size(), kShown); ++i)
      if (auto* cell = _rewardPool->Get<UIItemSlotSimple>(_rewardsList.get())) cell->Assign(rewards[i]);
    const bool more = rewards.size() > kShown;
    _plusRewardsButton->object->setActive(more);
    if (more) _moreRewardsText->set(str("+", rewards.size() - kShown));
    else _dropListWindow->Hide();  // another tier was chosen beside it
    for (auto& reward : rewards)
      if (auto* row = more ? _dropPool->Get<UiDropListItem>(_dropList.get()) : nullptr) row->SetData(reward);
  }

  // ---- the way in
  void OnClickEnter() {
    const auto isSame = Unchanged([this] {
      const auto tab = std::ranges::find_if(_tabs, [](auto& t) { return t->isOn(); });
      return std::tuple(tab - _tabs.begin(), _chosen, _selected, _lastSelectedTier, Tickets());
    });
    const OutPacket request = About(PacketCode::EVENT_ENTER, _selected, _lastSelectedTier, Tickets());
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {1028, _nameText->text},
                          .Content = 1024,
                          .Accept = 1029,
                          .Cancel = 1030,
                          .OnAccept = [this, isSame, request] { AskForCaptcha(isSame, request); },
                          .Source = Ref<SceneObject>(_window->object),
                          .While = isSame});
  }
  void AskForCaptcha(const std::function<bool()>& isSame, const OutPacket& request) {
    auto enter = [self = Ref(this), isSame, request] {
      if (self && self->_window->IsOpen() && isSame() && UserManager::IsLive()) self->_enter.Send(request);
    };
    kEntryCaptcha->RaiseEvent({enter, [] {}});
  }
  void HandleEnter(InPacket& p) {
    constexpr ResultText kRefusals[] = {
        {1, 1008}, {2, 1009}, {3, 1010}, {4, 1011}, {5, 1012}, {6, 1013}, {7, 1014}, {8, 1834}, {9, 2417, ResultText::Number}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 1007, kRefusals);
    _window->Hide();
  }

 private:
  static OutPacket About(PacketCode code, EventKey key, u8 tier, i32 tickets) {
    return OutPacket(code).AddUInt8(key.Type).AddUInt8(key.Id).AddUInt8(tier).AddInt32(tickets);
  }
  i32 Tickets() const { return i32(_ticketInput->Value()); }
  void ShowDetails(bool on) { MyUtil::SetCanvasGroup(_rightAreaPanelGroup.get(), on, false); }
  void Clear() {
    ShowDetails(false);
    _details.Free();
    _eventPool->AddAll(_eventList.get());
  }

  static constexpr u8 kArenas = 0;  // a kind of event, and its tab
  Request _list{this}, _details{this}, _enter{this};
  EventKey _chosen;    // in the list
  EventKey _selected;  // whose details have come
  EventKey _wanted;    // was asked for from elsewhere; none: the server names one
  u8 _unlockedTier = 255, _lastSelectedTier = 0;
  bool _isOpen = false;
};
COMPONENT(UIEventV2, Component, _window, _tabs, _eventList, _rewardsList, _eventPool, _rewardPool, _dropPool, _spinner,
          _spinnerRight, _help, _rightAreaPanelGroup, _banner, _nameText, _descriptionText, _playersText, _partyText, _levelText,
          _rewardsWarningText, _tierLockText, _moreRewardsText, _plusRewardsButton, _enterButton, _dropListWindow, _dropList,
          _experienceDisclaimer, _tierSelector, _tierGroup, _ticketGroup, _singleTicketGroup, _multipleTicketGroup, _ticketSlots,
          _ticketCountTexts, _ticketConsumptionDisclaimer, _ticketInput, HandleWindowState, OnClickInformation, OnClickEnter)
}  // namespace
