// The player's guild: its hall, its members, its allies and its enemies. Each page asks the server anew when it is chosen.
#include "assets/asset_manager.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/ui/plain_text.h"
#include "login/name_generator.h"
#include "net/packet_receiver.h"
#include "social/guild_manager.h"
#include "social/windows/guild_rows.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/tab.h"
#include "ui/window.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kTitle = 236;

struct UIGuild : GuildLists {
  enum Page : i32 { Hall, Members, Alliance, Hostile, kPages };
  Need<UIWindow> _window;
  std::vector<Ref<UITab>> _pageTabs;     // by page
  std::vector<Ref<UIScrollRect>> _list;  // of the pages after the hall
  std::vector<Ref<SceneObject>> _none;   // what empty lists of guilds say
  Need<SceneObject> _spinner;
  Need<Text> _guildName, _score, _memberCount, _allianceName, _announcement;
  Need<Image> _emblem;

  Need<SceneObject> _details;  // of the chosen row
  Need<Image> _detailsPicture;
  Need<Text> _detailsName, _detailsLine, _detailsState;
  Need<Button> _edit, _disband, _leave, _rank, _kick, _allianceKick, _allianceDisband, _allianceLeave, _endHostility;

  Need<SceneObject> _rankDialog, _announcementDialog;
  std::vector<Ref<Toggle>> _ranks;  // from 1 on
  Need<InputField> _announcementInput;

  void onCreate() override {
    constexpr std::pair<PacketCode, Page> answers[] = {{PacketCode::GUILD_DATA, Hall},
                                                       {PacketCode::GUILD_MEMBERS, Members},
                                                       {PacketCode::GUILD_ALLIANCE, Alliance},
                                                       {PacketCode::GUILD_HOSTILE, Hostile}};
    for (auto& [code, page] : answers)
      _pageAsked.Listen(code, [this, page](InPacket& p) {
        if (page == Hall) HandleHall(p);
        else if (page == _page) HandleRows(p);  // else another one was chosen meanwhile
      });
    PacketReceiver::RegisterCallback(PacketCode::GUILD_ANNOUNCEMENT, this,
                                     [this](InPacket& p) { _announcement->set(p.GetString()); });
    _change.Listen(PacketCode::GUILD_LEAVE, this, &UIGuild::HandleLeave);
    _change.Listen(PacketCode::GUILD_POSITION, this, &UIGuild::HandleRank);
    _change.Listen(PacketCode::GUILD_HOSTILE_REMOVE, [this](InPacket& p) {
      if (p.GetUInt8() == 0) RemoveRow(Hostile, p.GetUInt32());
    });
    _change.Listen(PacketCode::GUILD_ALLIANCE_REMOVE, this, &UIGuild::HandleAllianceRemove);
    for (auto* button : {&_rank, &_kick, &_allianceKick, &_allianceDisband, &_allianceLeave, &_endHostility})
      _change.Locks(**button);
    _pageAsked.OnNews.on(&_change, &Request::Free);
    for (auto* request : {&_pageAsked, &_change}) request->Shows(*_spinner);
    for (i32 page = 0; page < kPages; ++page)
      _pageTabs[size_t(page)]->onValueChanged.on(this, [this, page](bool on) {
        if (on) Open(Page(page));
      });
    _window->OnStateChangeEvent.on(this, &UIGuild::HandleWindowState);
    _announcementInput->filter = [this](const std::string& s) {
      return NameGenerator::ValidateTextLength(s, _announcementInput->limit);
    };
    _score->set(MyUtil::BuildString(696, 0));
    _memberCount->set(MyUtil::BuildString(700, 0));
  }
  void HandleWindowState(bool open) {
    _selectedId = 0;
    _rankDialog->setActive(false);
    _announcementDialog->setActive(false);
    if (!open) return;
    if (!the<GuildManager>().GetGuildInfo()) {
      constexpr i32 kNoGuild = 718;
      _window->Hide();
      return UIPopUpManager::Show({.TypePopUp = PopUpData::SIMPLE, .Title = kTitle, .Content = kNoGuild, .Accept = 1052});
    }
    _pageTabs[Hall]->isOn ? Open(Hall) : _pageTabs[Hall]->set(true);
  }

  // ---- what the server tells of a page
  void Open(Page page) {
    constexpr PacketCode requests[] = {PacketCode::GUILD_DATA, PacketCode::GUILD_MEMBERS, PacketCode::GUILD_ALLIANCE,
                                       PacketCode::GUILD_HOSTILE};
    if (!_window->IsOpen()) return;
    _page = page;
    Select(0);
    _pageAsked.Ask(OutPacket(requests[page]));
  }
  void HandleHall(InPacket& p) {  // the score and what allies can be asked for are seen on the other pages, too
    _score->set(MyUtil::BuildString(696, CurrencyConverter::ConvertToString(p.GetInt32())));
    _memberCount->set(MyUtil::BuildString(700, p.GetInt32()));
    if (std::string news = p.GetString(); _page == Hall) _announcement->set(std::move(news));
    u32 alliance = p.GetUInt32();
    SetAlliance(alliance, p.GetString());
    Refresh();
  }
  void SetAlliance(u32 id, const std::string& name) {
    _allianceId = id;
    _allianceName->set(MyUtil::BuildString(1585, asPlain(name)));
    constexpr i32 kAllied = 4;  // in the palette
    EngineExtensions::SetColorId(*_allianceName, kAllied);
  }
  void HandleRows(InPacket& p) {
    auto& list = *_list[size_t(_page - 1)];
    list.SetItems(_page == Members ? p.GetList(p.GetUInt8(), GuildMember::Read) : p.GetList(GuildEntry::Read));
    ShowNone();
    if (_selectedId && Find<GuildChoice>(list, _selectedId)) return Select(_selectedId);
    if (_page == Members)
      for (auto& row : list.Data())
        if (static_cast<GuildMember&>(*row).IsOn) return Select(static_cast<GuildMember&>(*row).Id);
    Select(list.Count() ? static_cast<GuildChoice&>(*list.Data()[0]).Id : 0);
  }

  void ShowNone() {
    for (i32 page : {Alliance, Hostile})
      _none[size_t(page - Alliance)]->setActive(_page == page && _list[size_t(page - 1)]->Count() == 0);
  }

  // ---- the chosen row, and what can be done
  void HandleSelect(u32 id) override { Select(id); }
  void Select(u32 id) {
    if (std::exchange(_selectedId, id) != id) _rankDialog->setActive(false);
    if (_page != Hall) Choose(*_list[size_t(_page - 1)], id);
    Refresh();
  }
  template <class T>
  T* Selected() {
    return _page == Hall || !_selectedId ? nullptr : Find<T>(*_list[size_t(_page - 1)], _selectedId);
  }
  GuildMember* SelectedMember() { return _page == Members ? Selected<GuildMember>() : nullptr; }

  void Refresh() {
    auto& guilds = the<GuildManager>();
    auto* guild = guilds.GetGuildInfo();
    bool master = guilds.IsGuildMaster(), leads = _allianceId && _allianceId == guilds.ID(),
         other = _selectedId && _selectedId != guilds.ID();
    auto* member = SelectedMember();
    struct Action {
      Need<Button>& button;
      bool shown, allowed;
    };
    for (auto& a :
         {Action{_edit, _page == Hall && master, true}, Action{_disband, _page == Hall && master, true},
          Action{_leave, _page == Hall && guilds.IsGuildMember(), true},
          Action{_rank, _page == Members && master, member && !IsMe(*member)},
          Action{_kick, _page == Members && master, member && !IsMe(*member) && member->Ranking != GuildRankingType::MASTER},
          Action{_allianceKick, _page == Alliance && master && leads, other},
          Action{_allianceDisband, _page == Alliance && master && leads, true},
          Action{_allianceLeave, _page == Alliance && master && _allianceId && !leads, true},
          Action{_endHostility, _page == Hostile && master, other}}) {
      a.button->object->setActive(a.shown);
      a.button->setInteractable(a.allowed);
    }
    _guildName->set(guild ? guild->Name : "");
    _emblem->setSprite(guild ? guild->EmblemSprite : Ref<Sprite>());
    _emblem->setEnabled(guild && guild->IsLoaded);
    ShowDetails();
  }
  void ShowDetails() {
    auto* member = SelectedMember();
    auto* other = _page >= Alliance ? Selected<GuildEntry>() : nullptr;
    _details->setActive(member || other);
    if (member) {
      _detailsPicture->setSprite(AssetManager::LoadCharacterIcon(member->Class));
      _detailsName->set(member->Name);
      _detailsLine->set(
          str(GuildRankingType::GetName(member->Ranking), " \u00B7 ", DatabaseManager::GetCharacterName(member->Class)));
      _detailsState->set(member->State(true));
    } else if (other) {
      _detailsPicture->setSprite(other->Emblem);
      _detailsName->set(other->Name);
      _detailsLine->set(MyUtil::BuildString(700, other->Members));
      _detailsState->set("");
    }
    _detailsPicture->setEnabled(bool(_detailsPicture->sprite));
  }
  static bool IsMe(const GuildMember& m) { return m.Id == the<UserManager>().ID; }

  // ---- ranks: the dialog is about whom it was opened for, and goes when another one is chosen
  void HandleClickRank() {
    auto* member = SelectedMember();
    if (!member || IsMe(*member) || !the<GuildManager>().IsGuildMaster()) return;
    for (size_t i = 0; i < _ranks.size(); ++i) _ranks[i]->set(i + 1 == GuildRankingType::NORMAL);
    _rankedId = member->Id;
    _rankDialog->setActive(true);
  }
  void HandleClickRankConfirm() {
    _rankDialog->setActive(false);
    auto* member = Find<GuildMember>(*_list[Members - 1], _rankedId);
    auto chosen = std::ranges::find_if(_ranks, [](auto& r) { return r->isOn; });
    u8 rank = u8(chosen - _ranks.begin() + 1);
    if (chosen != _ranks.end() && member && !IsMe(*member) && member->Ranking != rank)
      _change.Send(OutPacket(PacketCode::GUILD_POSITION).AddUInt32(member->Id).AddUInt8(rank));
  }
  void HandleRank(InPacket& p) {
    constexpr ResultText texts[] = {{2, 755}, {3, 756}, {4, 757}, {5, 878}};
    if (u8 code = p.GetUInt8()) return ShowResult(code, p, kTitle, texts);
    if (auto* member = Find<GuildMember>(*_list[Members - 1], p.GetUInt32())) {
      member->Ranking = p.GetUInt8();
      _list[Members - 1]->UpdateHolder(member);
      Refresh();
    }
  }

  // ---- leaving, expelling, the end of the guild
  void Ask(PopUpText question, i32 accept, std::function<void()> then) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = kTitle,
                          .Content = std::move(question),
                          .Accept = accept,
                          .Cancel = 723,
                          .OnAccept = std::move(then),
                          .Source = Ref<SceneObject>(_window->object),
                          .Tab = Ref<Toggle>(_pageTabs[size_t(_page)].get()),
                          .While = Unchanged([this] { return _selectedId; })});
  }
  void SendLeave(u32 character) { _change.Send(OutPacket(PacketCode::GUILD_LEAVE).AddUInt32(character)); }
  void HandleClickKick() {
    auto* member = SelectedMember();
    if (!member || member->Ranking == GuildRankingType::MASTER || !the<GuildManager>().IsGuildMaster()) return;
    Ask(MyUtil::BuildString(724, asPlain(member->Name)), 725, [this, id = member->Id] { SendLeave(id); });
  }
  void HandleClickLeave() {
    Ask(720, 722, [this] {
      _window->Hide();
      SendLeave(the<UserManager>().ID);
    });
  }
  void HandleClickDisband() {
    Ask(719, 721, [window = _window] {
      if (window) window->Hide();
      OutPacket::SendSimple(PacketCode::GUILD_REMOVE);
    });
  }
  void HandleLeave(InPacket& p) {
    enum : u8 { kGone = 0, kExpelled = 255 };
    constexpr ResultText texts[] = {{1, 718}, {2, 750}, {3, 751}, {4, 752}, {5, 753}, {6, 754}};
    u8 result = p.GetUInt8();
    if (result != kGone && result != kExpelled) return ShowResult(result, p, kTitle, texts);
    u32 me = the<UserManager>().ID, who = result == kGone ? p.GetUInt32() : me;
    RemoveRow(Members, who);
    if (result == kExpelled) _window->Hide();
    auto* unit = who == me ? ViewportManager::GetPlayerMine() : nullptr;
    if (!unit) return;
    the<GuildManager>().ClearGuild(*unit);
    Refresh();
  }
  void RemoveRow(Page page, u32 id) {
    auto& list = *_list[size_t(page - 1)];
    if (auto* row = Find<GuildChoice>(list, id)) list.RemoveItem(row);
    ShowNone();
    if (_page == page && _selectedId == id) Select(0);
  }

  // ---- the master's words
  void HandleClickAnnouncement() {
    if (!the<GuildManager>().IsGuildMaster()) return;
    _announcementInput->set(_announcement->text);
    _announcementDialog->setActive(true);
  }
  void HandleClickAnnouncementConfirm() {
    _announcementDialog->setActive(false);
    if (the<GuildManager>().IsGuildMaster()) OutPacket(PacketCode::GUILD_ANNOUNCEMENT).AddString(_announcementInput->text).Send();
  }
  void HandleClickCancel() {
    _rankDialog->setActive(false);
    _announcementDialog->setActive(false);
  }

  // ---- friends and foes
  void SendAllianceRemove(u32 guild) {
    if (guild) _change.Send(OutPacket(PacketCode::GUILD_ALLIANCE_REMOVE).AddUInt32(guild));
  }
  void HandleClickAllianceLeave() { SendAllianceRemove(the<GuildManager>().ID()); }
  void HandleClickAllianceKick() { SendAllianceRemove(_selectedId); }
  void HandleClickAllianceDisband() {
    if (Find<GuildEntry>(*_list[Alliance - 1], the<GuildManager>().ID())) HandleClickAllianceLeave();
  }
  void HandleClickHostileCancel() {
    if (_selectedId) _change.Send(OutPacket(PacketCode::GUILD_HOSTILE_REMOVE).AddUInt32(_selectedId));
  }
  void HandleAllianceRemove(InPacket& p) {
    constexpr ResultText texts[] = {{1, 1597}, {2, 1606}};
    if (u8 code = p.GetUInt8()) return ShowResult(code, p, kTitle, texts);
    u32 guild = p.GetUInt32();
    if (guild != the<GuildManager>().ID()) return RemoveRow(Alliance, guild);
    SetAlliance(0, "");
    _list[Alliance - 1]->RemoveItems();
    ShowNone();
    if (_page == Alliance) Select(0);
  }

 private:
  Page _page = Hall;    // whose answer is waited for
  u32 _selectedId = 0;  // a character's id among the members, else a guild's
  u32 _rankedId = 0;    // a character's id
  u32 _allianceId = 0;  // of its first guild
  Request _pageAsked{this}, _change{this};
};
COMPONENT(UIGuild, Component, _window, _pageTabs, _list, _none, _spinner, _guildName, _score, _memberCount, _allianceName,
          _announcement, _emblem, _details, _detailsPicture, _detailsName, _detailsLine, _detailsState, _edit, _disband, _leave,
          _rank, _kick, _allianceKick, _allianceDisband, _allianceLeave, _endHostility, _rankDialog, _announcementDialog, _ranks,
          _announcementInput, HandleClickRank, HandleClickRankConfirm, HandleClickKick, HandleClickLeave, HandleClickDisband,
          HandleClickAnnouncement, HandleClickAnnouncementConfirm, HandleClickCancel, HandleClickAllianceLeave,
          HandleClickAllianceKick, HandleClickAllianceDisband, HandleClickHostileCancel)
}  // namespace
