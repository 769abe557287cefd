// The matches of a tournament: the player's own one, those to watch, and when they are.
#include "activities/windows/tournament_page.h"
#include "activities/windows/tournament_rows.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "social/guild_emblem.h"
#include "ui/popup.h"

namespace {
// ---- the player's own match ---------------------------------------------------------------------------------------
struct UiTournamentScoreContainer : Component {
  Need<Text> _nameText, _scoreText, _resultText;
  Ref<UintEventChannelSO> _participantEvent{kTournamentParticipant};
  u32 participant_id = 0;

  void SetData(u32 participant, const std::string& name, u8 colorId, i32 score, u8 result) {
    static constexpr i32 kResults[] = {0, 2634, 2635, 2636, 2637};
    participant_id = participant;
    _nameText->set(formatted("<color=#{0}>{1}</color>", ItemColorType::GetColorString(colorId), asPlain(name)));
    _scoreText->set(score < 0 ? "-" : str(score));
    if (result == 0) _resultText->set("---");
    else if (result < std::size(kResults)) _resultText->set(TextManager::GetText(kResults[result]));
  }
  void Read(InPacket& p) {
    const u32 participant = p.GetUInt32();
    const std::string name = p.GetString();
    const u8 colorId = p.GetUInt8();
    const i32 score = p.GetInt32();
    SetData(participant, name, colorId, score, p.GetUInt8());
  }
  void SendParticipantInfoEvent() {
    if (_participantEvent) _participantEvent->RaiseEvent(participant_id);
  }
};
COMPONENT(UiTournamentScoreContainer, Component, _nameText, _scoreText, _resultText, _participantEvent, SendParticipantInfoEvent)

struct TournamentEnterPage : TournamentPage {
  enum State : u8 { Early, Open, NoMatch, Out };
  std::vector<Ref<UiTournamentScoreContainer>> _scores;
  Need<Text> _matchText, _noteText;
  Need<CanvasGroup> _enterButton;

  void onCreate() override {
    Answers(PacketCode::TOURNAMENT_ENTER_TAB, &TournamentEnterPage::HandleEnterTab);
    Asks(PacketCode::TOURNAMENT_ENTER_MATCH, *_enterButton, &TournamentEnterPage::HandleEnterMatch);
  }
  void HandleEnterTab(InPacket& p) {
    _countdown.stop();
    _matchId = p.GetUInt32();
    const u8 state = p.GetUInt8();
    for (auto& score : _scores) score->Read(p);
    const std::string from = p.GetString(), to = p.GetString();
    const i64 seconds = p.GetInt64();
    _noteText->set(TournamentText(p.GetInt32()));
    if (state <= Open) {
      EngineExtensions::SetState(_enterButton.get(), state == Open);
      UpdateTimeEnterTab(seconds, from, to, state == Open);
    } else if (state <= Out) {
      SetVisible(*_enterButton, false);
      _matchText->set(TournamentText(state == NoMatch ? 527 : 528));
    }
  }
  void OnClickEnter() {
    UIPopUpManager::Show(
        {.TypePopUp = PopUpData::FULL,
         .Title = 2625,
         .Content = TournamentText(526),
         .Accept = 2625,
         .Cancel = 609,
         .OnAccept = [this, request = About(PacketCode::TOURNAMENT_ENTER_MATCH).AddUInt32(_matchId)] { _asked.Send(request); },
         .Source = object});
  }
  void HandleEnterMatch(InPacket& p) {
    if (!IsRefused(p)) EngineExtensions::SetState(_enterButton.get(), false);  // on the way there
  }

 private:
  void UpdateTimeEnterTab(i64 seconds, const std::string& from, const std::string& to, bool enterable) {
    const i64 total = std::max<i64>(seconds, 1);  // however often the server says 0, it is asked once a second
    _countdown = start(CountDownC(total, Time::wall(), [=, this](i64 left) {
      if (left <= 0) return Request();
      const std::string time = TournamentTime(left);
      _matchText->set(enterable ? MyUtil::BuildString(2623, time) : MyUtil::BuildString(2622, from, to, time));
    }));
  }
  u32 _matchId = 0;
  RoutineHandle _countdown;
};
COMPONENT(TournamentEnterPage, TournamentPage, _scores, _matchText, _noteText, _enterButton, OnClickEnter)

// ---- matches to watch ---------------------------------------------------------------------------------------------
struct TournamentSpectateModel : TournamentChoice {  // its name is that of the first one
  std::string NameB;
  u8 ColorA = 0, ColorB = 0;
  Ref<Sprite> IconA, IconB;  // none: players have no emblems
  static ScrollItem Read(InPacket& p) {
    auto match = std::make_shared<TournamentSpectateModel>();
    match->Id = p.GetUInt32();
    const bool useIcons = p.GetBool();
    match->Name = p.GetString();
    match->ColorA = p.GetUInt8();
    match->NameB = p.GetString();
    match->ColorB = p.GetUInt8();
    if (useIcons)
      for (auto* icon : {&match->IconA, &match->IconB})
        *icon = GuildEmblemColor::CreateEmblemSprite(p.GetArray(GuildEmblemColor::kCells));
    return match;
  }
};
struct UiTournamentSpectateTabItem : UiTournamentChoice {
  Need<Text> _nameTextB;
  Need<Image> _emblemA, _emblemB;
  void UpdateView(UIScrollViewItem& row) override {
    UiTournamentChoice::UpdateView(row);
    auto& match = static_cast<TournamentSpectateModel&>(row);
    _nameTextB->set(match.NameB);
    EngineExtensions::SetColorId(*_nameText, match.ColorA);
    EngineExtensions::SetColorId(*_nameTextB, match.ColorB);
    for (auto [image, icon] : {std::pair(_emblemA.get(), match.IconA), {_emblemB.get(), match.IconB}}) {
      image->setSprite(icon);
      image->setAlpha(icon ? 1 : 0);
    }
  }
};
COMPONENT(UiTournamentSpectateTabItem, UiTournamentChoice, _nameTextB, _emblemA, _emblemB)

struct TournamentSpectatePage : TournamentPage {
  Need<UIScrollRect> _list;
  Need<Text> _countText, _choiceText;
  Need<SceneObject> _noMatch;
  Need<CanvasGroup> _watchButton;
  Need<UintEventChannelSO> _selectEvent{kTournamentSpectate};

  void onCreate() override {
    Answers(PacketCode::TOURNAMENT_SPECTATE_TAB, &TournamentSpectatePage::HandleSpectateTab);
    Asks(PacketCode::TOURNAMENT_SPECTATE_MATCH, *_watchButton, &TournamentSpectatePage::HandleSpectateMatch);
    _selectEvent->OnEventRaised.on(this, &TournamentSpectatePage::HandleOnSelectedSpectate);
  }
  void HandleSpectateTab(InPacket& p) {
    _spectateMatchID = 0;
    _choiceText->set("");
    const i32 count = p.GetInt32();
    _noMatch->setActive(count <= 0);
    _countText->set(count > 0 ? MyUtil::BuildString(2688, count) : "");
    _list->SetItems(p.GetList(count, TournamentSpectateModel::Read));
    EngineExtensions::SetState(_watchButton.get(), false);
  }
  void HandleOnSelectedSpectate(u32 id) {
    auto* match = static_cast<TournamentSpectateModel*>(TournamentChoice::Choose(*_list, id));
    if (!match) return;
    _spectateMatchID = id;
    _choiceText->set(match->Name + " VS " + match->NameB);
    if (id != 0) EngineExtensions::SetState(_watchButton.get(), true);
  }
  void OnClickWatch() { _asked.Send(About(PacketCode::TOURNAMENT_SPECTATE_MATCH).AddUInt32(_spectateMatchID)); }
  void HandleSpectateMatch(InPacket& p) {
    if (!IsRefused(p)) EngineExtensions::SetState(_watchButton.get(), false);
  }

 private:
  u32 _spectateMatchID = 0;
};
COMPONENT(TournamentSpectatePage, TournamentPage, _list, _countText, _choiceText, _noMatch, _watchButton, _selectEvent,
          OnClickWatch)

// ---- when they are ------------------------------------------------------------------------------------------------
struct TournamentScheduleModel : UIScrollViewItem {
  TournamentNote Round;
  std::string Date;
  i64 RemainingTime = 0;  // seconds
  f64 Since = 0;          // on the game's clock
  u8 CountMatch = 0, Color = 0;
  static ScrollItem Read(InPacket& p) {
    auto entry = std::make_shared<TournamentScheduleModel>();
    entry->Round = TournamentNote::Read(p);
    entry->Date = p.GetString();
    entry->RemainingTime = p.GetInt64();
    entry->Since = Time::wall();
    entry->CountMatch = p.GetUInt8();
    entry->Color = p.GetUInt8();
    return entry;
  }
};
struct UiTournamentScheduleItem : UIScrollComponent {
  Need<Text> _titleText, _dateText, _remainingText;
  void onDisable() override { stopRoutines(); }
  void UpdateView(UIScrollViewItem& row) override {
    auto& entry = static_cast<TournamentScheduleModel&>(row);
    const std::string round = entry.Round.key >= 0 ? entry.Round.ToString() : "";
    _titleText->set(formatted("<color=#{0}>{1} [{2}]</color>", ItemColorType::GetColorString(entry.Color), round,
                              MyUtil::BuildString(2649, entry.CountMatch)));
    _dateText->set(MyUtil::BuildString(2646, entry.Date));
    stopRoutines();
    start(CountDownC(entry.RemainingTime, entry.Since,
                     [this](i64 left) { _remainingText->set(left > 0 ? MyUtil::BuildString(2647, TournamentTime(left)) : ""); }));
  }
};
COMPONENT(UiTournamentScheduleItem, UIScrollComponent, _titleText, _dateText, _remainingText)

struct TournamentSchedulePage : TournamentPage {
  Need<UIScrollRect> _list;
  Need<Text> _note;
  void onCreate() override {
    Answers(PacketCode::TOURNAMENT_SCHEDULE_TAB, &TournamentSchedulePage::HandleScheduleTab);
    EngineExtensions::SetColorId(*_note, kNoteColor);
  }
  void HandleScheduleTab(InPacket& p) {
    _note->object->setActive(p.GetBool());
    _list->SetItems(p.GetList(p.GetUInt8(), TournamentScheduleModel::Read));
  }
};
COMPONENT(TournamentSchedulePage, TournamentPage, _list, _note)
}  // namespace
