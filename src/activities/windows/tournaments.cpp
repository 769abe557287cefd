// The tournaments there are, with the details of the chosen one; and what the HUD shows of them.
#include "activities/tournament.h"
#include "activities/windows/tournament_rows.h"
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/effects.h"
#include "ui/extensions.h"
#include "ui/request.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
struct TournamentModel : TournamentChoice {
  TournamentStage stage;
  bool isActive = false;
};
struct UiTournamentTabItem : UiTournamentChoice {
  Need<Text> _stateText;
  Need<SceneObject> _blink;
  void UpdateView(UIScrollViewItem& row) override {
    UiTournamentChoice::UpdateView(row);
    auto& t = static_cast<TournamentModel&>(row);
    _stateText->set(t.stage.ToString());
    EngineExtensions::SetColorId(*_stateText, t.stage.colorId);
    _blink->setActive(t.isActive);
  }
};
COMPONENT(UiTournamentTabItem, UiTournamentChoice, _stateText, _blink)

struct UiTournaments : Component {
  Need<UIWindow> _window;
  Need<UIScrollRect> _list;
  Need<SceneObject> _spinner, _empty, _detailsBlock;
  Need<CanvasGroup> _details, _openButton;
  Need<Text> _nameText, _descriptionText, _dateText, _openText;
  Need<UintEventChannelSO> _selectEvent{kTournamentSelect};

  void onCreate() override {
    _all.Listen(PacketCode::TOURNAMENT_OPEN, this, &UiTournaments::HandleOpen);
    _all.Shows(*_spinner);
    _one.Listen(PacketCode::TOURNAMENT_SELECT, this, &UiTournaments::HandleSelectTournament);
    _one.Shows(*_detailsBlock);
    _selectEvent->OnEventRaised.on(this, &UiTournaments::OnTournamentSelect);
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _window->Hide(); });
    the<WorldEvents>().OnWorldTeleport.on(this, [this] { _window->Hide(); });
  }
  void HandleWindowState(bool open) {
    const OutPacket request = OutPacket(PacketCode::TOURNAMENT_OPEN).AddBool(open);
    if (open) return void(_all.Ask(request));
    _selectedId = 0;
    request.Send();
  }
  void HandleOpen(InPacket& p) {
    auto all = p.GetList(p.GetUInt8(), [](InPacket& e) -> ScrollItem {
      auto t = std::make_shared<TournamentModel>();
      t->Id = e.GetUInt32();
      t->Name = e.GetString();
      t->stage = TournamentStage::Read(e);
      t->isActive = e.GetBool();
      return t;
    });
    if (_selectedId == 0 && !all.empty()) _selectedId = static_cast<TournamentModel&>(*all[0]).Id;
    _empty->setActive(all.empty());
    _list->SetItems(std::move(all));
    OnTournamentSelect(_selectedId);
  }
  void OnTournamentSelect(u32 id) {
    ShowDetails(false);
    if (TournamentChoice::Choose(*_list, id)) _one.Ask(OutPacket(PacketCode::TOURNAMENT_SELECT).AddUInt32(id));
  }

  // ---- the chosen one
  void HandleSelectTournament(InPacket& p) {
    if (_one.IsOutdated()) return;  // another one is chosen by now
    _selectedId = p.GetUInt32();
    _nameText->set(p.GetString());
    const std::string description = p.GetString();
    const auto state = TournamentState(p.GetUInt8());
    const auto stage = TournamentStage::Read(p);
    const std::string timeLabel = p.GetString();
    const i64 seconds = p.GetInt64();
    const bool canOpen = p.GetBool();
    ShowDescription(description, p.GetList(p.GetUInt8(), TournamentCondition::Read));
    ShowState(state, stage, timeLabel, seconds);

    const bool over = state == TournamentState::Finish, registers = state == TournamentState::Register;
    _openText->setId(registers ? 2593 : over ? 2595 : 2594);
    _firstTab = registers ? 1 : 0;
    EngineExtensions::SetState(_openButton.get(), canOpen, true, 1, 0);
    ShowDetails(true);
  }
  void OnClickOpen() {
    OutPacket(PacketCode::TOURNAMENT_INFO_REQUEST).AddBool(true).AddUInt32(_selectedId).AddUInt8(_firstTab).Send();
  }

 private:
  void ShowDetails(bool on) { EngineExtensions::SetState(_details.get(), on, true, 1, 0); }
  void ShowDescription(const std::string& description, const std::vector<TournamentCondition>& conditions) {
    std::string text = formatted("<indent=2%><color=#{0}>{1}</color></indent>",
                                 ItemColorType::GetColorString(ItemColorType::DISABLED), description);
    if (!conditions.empty()) {
      text += formatted("\n\n{0}\n\n<color=#{1}><indent=2%>", TextManager::GetText(2608),
                        ItemColorType::GetColorString(ItemColorType::LEVEL));
      for (auto& c : conditions) text += "* " + c.ToString() + "\n";
      text += "</indent></color>";
    }
    _descriptionText->set(text);
  }
  void ShowState(TournamentState state, const TournamentStage& stage, const std::string& timeLabel, i64 seconds) {
    constexpr i32 kGreen = 4;
    const std::string now = TextManager::GetText(2686);
    if (seconds < 1 && state != TournamentState::InProgress) {
      const bool over = state == TournamentState::Finish || state == TournamentState::Canceled;
      return _dateText->set((over ? "" : now + " - ") + stage.ColoredState());
    }
    EngineExtensions::SetColorId(*_dateText, kGreen);
    if (seconds < 1) return _dateText->set(now + stage.ColoredNote());
    _dateText->set(stage.Headline() + TournamentUntil(timeLabel, seconds));
  }
  u32 _selectedId = 0;
  u8 _firstTab = 0;  // of the window with all about it
  Request _all{this}, _one{this};
};
COMPONENT(UiTournaments, Component, _window, _list, _spinner, _empty, _detailsBlock, _details, _openButton, _nameText,
          _descriptionText, _dateText, _openText, _selectEvent, HandleWindowState, OnClickOpen)

struct TournamentButton : Component {  // the server may switch it off
  Need<CanvasGroup> _group;
  void onCreate() override {
    EngineExtensions::SetState(_group.get(), true);
    PacketReceiver::RegisterCallback(PacketCode::TOURNAMENT_BUTTON_STATE, this, &TournamentButton::HandleTournamentState);
  }
  void HandleTournamentState(InPacket& p) { EngineExtensions::SetState(_group.get(), p.GetBool()); }
};
COMPONENT(TournamentButton, Component, _group)

struct TournamentNotificationButton : Component {  // for as long as the server says
  Ref<BoolEventChannelSO> _reflectBoolEventChannelSo{kTournamentNotice};
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::TOURNAMENT_NOTIFICATION_SHOW, this, &TournamentNotificationButton::SetState);
    object->setActive(false);
  }
  void SetState(InPacket& p) {
    const i64 seconds = p.GetInt64();
    cancel(&TournamentNotificationButton::Hide);
    Show(seconds > 0);
    if (seconds > 0) later(&TournamentNotificationButton::Hide, f32(seconds));
  }
  void Hide() { Show(false); }

 private:
  void Show(bool on) {
    object->setActive(on);
    if (_reflectBoolEventChannelSo) _reflectBoolEventChannelSo->RaiseEvent(on);
  }
};
COMPONENT(TournamentNotificationButton, Component, _reflectBoolEventChannelSo)
}  // namespace
