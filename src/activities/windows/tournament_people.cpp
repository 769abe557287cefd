// Who takes part in a tournament: players, or teams, which tell more of themselves when touched.
#include "activities/windows/tournament_page.h"
#include "activities/windows/tournament_rows.h"
#include "data/my_util.h"
#include "social/guild_emblem.h"

namespace {
struct Participant : UIScrollViewItem {
  std::string name;
  i64 value = 0;
  bool active = false;
};
struct UiTournamentParticipant : UIScrollComponent {  // the shared part of both rows
  Need<Text> _nameText, _rankingText;
  Need<Image> _background;

 protected:
  void Show(const Participant& one, i32 color) {  // of the palette; 0: the usual one
    constexpr i32 kOwn = 4;
    _nameText->set(one.name);
    _rankingText->set(str(one.value));
    for (Text* text : {_nameText.get(), _rankingText.get()}) EngineExtensions::SetColorId(*text, one.active ? kOwn : color);
    _background->setAlpha(one.active ? 0.5f : 0);
  }
};
COMPONENT(UiTournamentParticipant, UIScrollComponent, _nameText, _rankingText, _background)

struct TournamentParticipantModel : Participant {
  bool isOut = false;
};
struct UiTournamentCompetitor : UiTournamentParticipant {
  void UpdateView(UIScrollViewItem& row) override {
    auto& player = static_cast<TournamentParticipantModel&>(row);
    Show(player, player.isOut ? ItemColorType::DISABLED : 0);
  }
};
COMPONENT(UiTournamentCompetitor, UiTournamentParticipant)

struct TournamentTeamModel : Participant {
  u32 teamID = 0;
  Ref<Sprite> iconTeam;
};
struct UiTournamentTeamItem : UiTournamentParticipant {
  Need<Image> _emblem;
  Ref<UintEventChannelSO> _participantEvent{kTournamentParticipant};
  void UpdateView(UIScrollViewItem& row) override {
    auto& team = static_cast<TournamentTeamModel&>(row);
    Show(team, 0);
    _id = team.teamID;
    _emblem->setSprite(team.iconTeam);
  }
  void SendParticipantInfoEvent() {
    if (_participantEvent) _participantEvent->RaiseEvent(_id);
  }

 private:
  u32 _id = 0;
};
COMPONENT(UiTournamentTeamItem, UiTournamentParticipant, _emblem, _participantEvent, SendParticipantInfoEvent)

struct ParticipantsPage : TournamentPage {
  Need<UIScrollRect> _list;
  Need<Text> _registeredText, _countText;
  void Request() override {
    _list->RemoveItems();
    TournamentPage::Request();
  }

 protected:
  void ShowRegistered(i64 amount, const std::string& text) {
    _registeredText->object->setActive(amount >= 0);
    _registeredText->set(text);
  }
  void ShowRows(std::vector<ScrollItem> rows, const std::string& note) {
    _countText->set(note.empty() ? MyUtil::BuildString(2616, rows.size()) : MyUtil::BuildString(2661, note, rows.size()));
    _list->SetItems(std::move(rows));
  }
};
COMPONENT(ParticipantsPage, TournamentPage, _list, _registeredText, _countText)

struct TournamentPlayersPage : ParticipantsPage {
  Need<Text> _label;  // above the numbers
  void onCreate() override {
    Answers(PacketCode::TOURNAMENT_PLAYERLIST_TAB, &TournamentPlayersPage::HandleTournamentPlayerListTab);
  }
  void HandleTournamentPlayerListTab(InPacket& p) {
    const std::string& currency = LanguageManager::GetText(LanguageFile::ItemName, p.GetUInt16());
    _label->set(currency.empty() ? TextManager::GetText(706) : currency);
    const i64 amount = p.GetInt64();
    ShowRegistered(amount, MyUtil::BuildString(2617, currency, amount));
    const std::string note = p.GetString();
    ShowRows(p.GetList(p.GetInt32(),
                       [](InPacket& e) -> ScrollItem {
                         auto row = std::make_shared<TournamentParticipantModel>();
                         TournamentPlayer player{.name = e.GetString(), .classId = e.GetUInt8(), .level = e.GetInt32()};
                         row->value = e.GetInt64();
                         player.kind = e.GetUInt8();
                         row->active = e.GetBool();
                         row->isOut = player.kind == TournamentPlayer::Out;
                         row->name = player.ToString();
                         return row;
                       }),
             note);
  }
};
COMPONENT(TournamentPlayersPage, ParticipantsPage, _label)

struct TournamentTeamsPage : ParticipantsPage {
  void onCreate() override { Answers(PacketCode::TOURNAMENT_TEAMLIST_TAB, &TournamentTeamsPage::HandleTournamentTeamListTab); }
  void HandleTournamentTeamListTab(InPacket& p) {
    const i32 registered = p.GetInt32();
    ShowRegistered(registered, MyUtil::BuildString(2657, registered));
    ShowRows(p.GetList(p.GetInt32(),
                       [](InPacket& e) -> ScrollItem {
                         auto team = std::make_shared<TournamentTeamModel>();
                         team->teamID = e.GetUInt32();
                         team->iconTeam = GuildEmblemColor::CreateEmblemSprite(e.GetArray(GuildEmblemColor::kCells));
                         team->name = e.GetString();
                         team->value = e.GetInt32();
                         team->active = e.GetBool();
                         return team;
                       }),
             "");
  }
};
COMPONENT(TournamentTeamsPage, ParticipantsPage)

struct TournamentTeamPage : TournamentPage {  // how teams are put together: its words never change
  void onCreate() override { Answers(PacketCode::TOURNAMENT_CONFIGTEAM_TAB, &TournamentTeamPage::HandleConfigTeamTab); }
  void HandleConfigTeamTab(InPacket&) {}
};
COMPONENT(TournamentTeamPage, TournamentPage)
}  // namespace
