// All about one tournament. Which tabs there are, and which of them can be chosen, is the server's word.
#include "activities/windows/tournament_page.h"
#include "activities/windows/tournament_rows.h"
#include "data/my_util.h"
#include "engine/ui/plain_text.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
struct UiTournamentInfo : Component {
  enum TabState : u8 { Hidden, Shown, Selectable };
  Need<UIWindow> _window;
  Need<Text> _titleText, _participantText;
  Need<ToggleGroup> _tabGroup;
  Need<SceneObject> _generalSpinner, _participantInfo;
  std::vector<Ref<TournamentPage>> _pages;  // by the ids of their tabs
  Need<UintEventChannelSO> _participantEvent{kTournamentParticipant};

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::TOURNAMENT_INFO_REQUEST, this, &UiTournamentInfo::HandleTournamentInfoRequest);
    PacketReceiver::RegisterCallback(PacketCode::TOURNAMENT_PARTICIPANT_INFO, this, &UiTournamentInfo::HandleParticipantInfo);
    _participantEvent->OnEventRaised.on(this, &UiTournamentInfo::HandleShowParticipantInfo);
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _window->Hide(); });
    the<WorldEvents>().OnWorldTeleport.on(this, [this] { _window->Hide(); });
    _tabGroup->allowNone = true;
    for (size_t id = 0; id < _pages.size(); ++id)
      _pages[id]->_tab->onValueChanged.on(this, [this, id](bool on) {
        if (on) _pages[id]->Open(_tournamentID);
      });
    HideParticipant();
  }
  void HandleTournamentInfoRequest(InPacket& p) {
    const u32 id = p.GetUInt32();
    if (std::exchange(_tournamentID, id) != id) CloseTabs();  // what they show is of another one
    const u8 firstTab = p.GetUInt8();
    const std::string title = p.GetString();
    const u8 count = p.GetUInt8();
    if (count == 0) return _window->Hide();
    _titleText->set(title);
    for (u8 i = 0; i < count && !p.IsEmpty(); ++i) {
      const u8 tab = p.GetUInt8(), state = p.GetUInt8();
      if (tab < _pages.size()) StateOf(tab) = state;
    }
    _generalSpinner->setActive(true);
    if (!_window->IsOpen()) _window->Show();
    _applying.stop();
    _applying = start(SetTabStatesC(firstTab));
  }
  void HandleWindowState(bool open) {
    if (open) return;
    _applying.stop();
    CloseTabs();
    OutPacket(PacketCode::TOURNAMENT_INFO_REQUEST).AddBool(false).Send();
  }

  // ---- who a participant is
  void HandleShowParticipantInfo(u32 participant) {
    OutPacket(PacketCode::TOURNAMENT_PARTICIPANT_INFO).AddUInt32(_tournamentID).AddUInt32(participant).Send();
  }
  void HandleParticipantInfo(InPacket& p) {
    if (!_window->IsOpen()) return;  // it would lie over the next one
    HideParticipant();
    const u8 result = p.GetUInt8();
    if (result == 1) UIPopUpManager::Show(2578, p.GetInt32());
    if (result != 0) return;
    auto colored = [](i32 color, const std::string& text) {
      return formatted("<color=#{0}>{1}</color>", ItemColorType::GetColorString(color), text);
    };
    const i32 count = p.GetInt32();
    std::string text;
    if (count > 1) text = colored(ItemColorType::LEVEL, MyUtil::BuildString(2695, count)) + "\n\n";
    for (auto& member : p.GetList(count, [](InPacket& e) { return TournamentPlayer::Read(e); })) {
      const std::string line = asPlain(member.ToString());
      const bool isOut = member.kind == TournamentPlayer::Out;
      text += (member.active ? colored(ItemColorType::EXCELLENT, line)
               : isOut       ? colored(ItemColorType::DISABLED, line)
                             : line) +
              "\n";
    }
    _participantText->set(text);
    _participantInfo->setActive(true);
  }
  void HideParticipant() { _participantInfo->setActive(false); }

 private:
  void CloseTabs() {
    HideParticipant();
    _tabGroup->allowNone = true;
    for (auto& page : _pages) page->_tab->set(false);
  }
  u8& StateOf(u8 tab) {  // in the order in which the server first named them
    for (auto& [id, state] : _tabStates)
      if (id == tab) return state;
    return _tabStates.emplace_back(tab, Hidden).second;
  }
  Routine SetTabStatesC(u8 firstTab) {
    _tabGroup->allowNone = true;
    i32 lowest = -1;
    for (size_t i = 0; i < _tabStates.size(); ++i) {
      auto [tab, state] = _tabStates[i];
      SetTabState(tab, state);
      if (state != Hidden && (lowest < 0 || tab < lowest)) lowest = tab;
      co_await endOfFrame();
    }
    const bool canBeFirst = firstTab < _pages.size() && StateOf(firstTab) > Shown;
    if (const i32 chosen = canBeFirst ? firstTab : lowest; chosen >= 0) _pages[size_t(chosen)]->_tab->set(true);
    _tabGroup->allowNone = false;
    _generalSpinner->setActive(false);
  }
  void SetTabState(u8 id, u8 state) {
    Toggle& tab = *_pages[id]->_tab;
    if (state > Selectable) return;
    if (state != Selectable) tab.set(false);
    if (state != Hidden) tab.setInteractable(state == Selectable);
    tab.object->setActive(state != Hidden);
  }
  u32 _tournamentID = 0;
  std::vector<std::pair<u8, u8>> _tabStates;
  RoutineHandle _applying;
};
COMPONENT(UiTournamentInfo, Component, _window, _titleText, _participantText, _tabGroup, _generalSpinner, _participantInfo,
          _pages, _participantEvent, HandleWindowState, HideParticipant)

struct TournamentLeavePage : TournamentPage {  // there is nothing to ask for
  Need<Text> _noteText;
  Need<CanvasGroup> _leaveButton;

  void onCreate() override { Asks(PacketCode::TOURNAMENT_UNREGISTER, *_leaveButton, &TournamentLeavePage::HandleUnRegister); }
  void Request() override {
    _noteText->set(TournamentText(506));
    EngineExtensions::SetState(_leaveButton.get(), true);
    SetVisible(*_panel, true);
  }
  void OnClickLeave() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::CHECKBOX,
                          .Title = 2620,
                          .Content = 2609,
                          .Accept = 608,
                          .Cancel = 609,
                          .OnAccept = [this, request = About(PacketCode::TOURNAMENT_UNREGISTER)] { _asked.Send(request); },
                          .Source = object});
  }
  void HandleUnRegister(InPacket& p) { IsRefused(p); }
};
COMPONENT(TournamentLeavePage, TournamentPage, _noteText, _leaveButton, OnClickLeave)
}  // namespace
