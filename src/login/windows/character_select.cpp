#include "login/windows/character_select.h"

#include "app/live_setting_flag.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "data/defines.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/plain_text.h"
#include "login/reconnect.h"
#include "login/windows/delete_window.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "units/world_player.h"
#include "units/worn_items.h"

using enum PacketCode;

COMPONENT(VYR_CharacterSelect, Component, _spinner, _content, _stateLayout, _rowTemplate, _playButton, _createButton, _stateText,
          _nameCharacterText, _radarStats, OnClickPlay, OnClickCharacterCreate, OnClickChangeAccount)

namespace {
struct LastList {  // the<LastList>()
  bool any = false;
  std::string made;  // name of a character that the next one has to show
};
constexpr i32 kStateTexts[] = {0, 1766, 1767, 0, 2292};  // of states that end by themselves
bool canPlay(u8 state) { return state == CharacterListData::Normal || (state > 4 && state != CharacterListData::Locked); }
}  // namespace

bool VYR_CharacterSelect::HasCharacters() { return the<LastList>().any; }
void VYR_CharacterSelect::ShowInNextList(std::string name) { the<LastList>().made = std::move(name); }

void VYR_CharacterSelect::onCreate() {
  _list.Listen(CHARACTER_LIST, this, &VYR_CharacterSelect::HandleCharacterList);
  _list.Shows(*_spinner);
  _list.Locks(*_createButton);  // the list tells how long a name may be
  PacketReceiver::RegisterCallback(CHARACTER_LIST_UPDATE_STATE, this, &VYR_CharacterSelect::HandleCharacterUpdateState);
  constexpr i32 others = ResultText::kOthers;
  _delete.Listen(CHARACTER_DELETE, 0, {{2, 2676}, {others, 1772}});
  _recover.Listen(CHARACTER_RECOVER, 0, {{others, 1773}});
  _cancelAH.Listen(CHARACTER_AUCTION_HOUSE_CANCEL, 0, {{1, 2288}, {2, 2289}, {3, 2290}, {others, 2276}});
  _select.Listen(CHARACTER_SELECT, 90, {{1, 91}, {2, 92}, {3, 93}, {4, 94}});
  for (auto* request : {&_delete, &_recover, &_cancelAH, &_select}) {
    request->Shows(*_spinner);
    request->OnAccepted = [this](InPacket& p) { HandleNewState(p); };
  }
  _select.OnAccepted = [this](InPacket& p) { HandleCharacterSelect(p); };
  const auto refused = [this] {
    TakeSent();
    _playWait.stop();
    _playButton->SetButtonStatus(true);
  };
  PacketReceiver::RegisterCallback(NOT_AUTHORIZED, this, [refused](InPacket&) { refused(); });
  _select.OnRefused = [refused](u8) { refused(); };

  EngineExtensions::SetColorId(*_stateText, 3);
  _list.Ask(OutPacket(CHARACTER_LIST));
}
void VYR_CharacterSelect::Listen(UICharacterListItem& row) {
  row.OnSelect.on(this, &VYR_CharacterSelect::HandleSelectCharacter);
  row.OnDelete.on(this, &VYR_CharacterSelect::OnClickCharacterDelete);
  row.OnRecover.on(this, [this](u32 id) { Ask(id, {1770, 1771}, [this, id] { SendAbout(_recover, CHARACTER_RECOVER, id); }); });
  row.OnCancelAH.on(
      this, [this](u32 id) { Ask(id, {2274, 2275}, [this, id] { SendAbout(_cancelAH, CHARACTER_AUCTION_HOUSE_CANCEL, id); }); });
}

// ---- the list -----------------------------------------------------------------------------------------------------
static CharacterListData ReadCharacter(InPacket& p) {
  CharacterListData c;
  c.ID = p.GetUInt32();
  c.Class = p.GetUInt8();
  c.Level = p.GetInt32();
  c.Name = p.GetString();
  c.PKLevel = p.GetUInt8();
  c.State = p.GetUInt8();
  c.StateTime = p.GetInt32();
  for (i32* stat : {&c.StrValue, &c.AgiValue, &c.VitValue, &c.EneValue, &c.CmdValue}) *stat = p.GetInt32();
  return c;
}

void VYR_CharacterSelect::HandleCharacterList(InPacket& p) {
  auto& defines = the<GameDefines>();
  defines.NameLenghtMin = p.GetInt32();
  defines.NameLenghtMax = p.GetInt32();
  while (!_characters.empty()) RemoveCharacter(_characters.back().ID);  // of an earlier list
  i32 count = p.GetUInt8();
  the<LastList>().any = count > 0;
  if (count == 0) return SceneLoader::LoadScene(SceneLoader::kCharacterCreate);
  p.GetList(count, [this](InPacket& e) {
    CharacterListData c = ReadCharacter(e);
    auto previews = e.GetList(e.GetUInt8(), WornItems::Read);
    if (GetCharacter(c.ID)) return 0;
    if (SceneObject* row = _rowTemplate->make(_content.get()))
      if (auto* item = row->get<UICharacterListItem>()) {
        Listen(*item);
        item->SetData(c);
      }
    c.Player = WorldPlayer::CreatePreview(c.Class, previews);
    if (c.Player) c.Player->PKLevel = c.PKLevel;
    _characters.push_back(std::move(c));
    return 0;
  });
  if (!_characters.empty()) HandleSelectCharacter(_characters.front().ID);
  start(ShowNewCharacterC());
  _countdown.stop();
  _countdown = start(UpdateStateTimeC());
}
Routine VYR_CharacterSelect::ShowNewCharacterC() {
  std::string name = std::exchange(the<LastList>().made, "");
  auto made = std::ranges::find(_characters, name, &CharacterListData::Name);
  const u32 id = made == _characters.end() ? 0 : made->ID;
  co_await endOfFrame();  // the rows have their places then
  auto* row = FindRow(id);
  auto* view = _content->above<ScrollView>();
  if (!row || !view) co_return;
  const Rect &r = *Rect::of(row->object), &seen = *Rect::of(view->object);
  view->setOffset({0, std::max(r.box().size().y - r.at.y - seen.extent().y, 0.f)});
}
void VYR_CharacterSelect::RemoveCharacter(u32 id) {
  auto* c = GetCharacter(id);
  if (!c) return;
  if (c->Player) destroy(c->Player->object);
  _characters.erase(_characters.begin() + (c - _characters.data()));
  if (auto* row = FindRow(id)) destroy(row->object);
  if (id == _id) HandleSelectCharacter(0);
}
CharacterListData* VYR_CharacterSelect::GetCharacter(u32 id) {
  auto at = std::find_if(_characters.begin(), _characters.end(), [id](auto& c) { return c.ID == id; });
  return at == _characters.end() ? nullptr : &*at;
}
UICharacterListItem* VYR_CharacterSelect::FindRow(u32 id) {
  for (auto* row : _content->children())
    if (auto* item = row->get<UICharacterListItem>(); item && item->ID == id) return item;
  return nullptr;
}

// ---- the chosen one -----------------------------------------------------------------------------------------------
void VYR_CharacterSelect::HandleSelectCharacter(u32 id) {
  if (id != _id) {
    DisplayCharacter(_id, false);
    _id = id;
    DisplayCharacter(id, true);
  }
  auto* c = GetCharacter(id);
  _playButton->object->setActive(c && canPlay(c->State));
  _stateLayout->setActive(c && c->State < std::size(kStateTexts) && kStateTexts[c->State] && c->StateTime >= 1);
  _nameCharacterText->set(c ? c->Name : "");
  if (!c) return;
  SetStateText();
  RadarStats::Stats stats{c->StrValue, c->VitValue, c->EneValue, c->AgiValue, c->CmdValue};
  _radarStats->Initialize(stats, 0, std::max({c->StrValue, c->VitValue, c->EneValue, c->AgiValue, c->CmdValue}), true);
}
void VYR_CharacterSelect::DisplayCharacter(u32 id, bool show) {
  if (auto* c = GetCharacter(id); c && c->Player) {
    c->Player->object->setActive(show);
    if (show) c->Player->PlayIdle();
  }
  if (auto* row = show ? FindRow(id) : nullptr) row->SetOn(true);
}
void VYR_CharacterSelect::SetStateText() {
  auto* c = GetCharacter(_id);
  if (!c) return;
  i32 textId = c->StateTime > 0 && c->State < std::size(kStateTexts) ? kStateTexts[c->State] : 0;
  if (textId) _stateText->set(MyUtil::BuildString(textId, MyUtil::SecToString(c->StateTime, true)));
  else _stateLayout->setActive(false);
}
void VYR_CharacterSelect::SetCharacterState(u32 id, u8 state, i32 seconds) {
  if (auto* c = GetCharacter(id)) c->State = state, c->StateTime = seconds;
  if (auto* row = FindRow(id)) row->SetState(state);
  if (id == _id) HandleSelectCharacter(id);
}
void VYR_CharacterSelect::HandleNewState(InPacket& p) {
  u32 id = p.GetUInt32();
  u8 state = p.GetUInt8();
  SetCharacterState(id, state, p.GetInt32());
}
void VYR_CharacterSelect::HandleCharacterUpdateState(InPacket& p) {
  u8 kind = p.GetUInt8();
  if (kind == 0) return HandleNewState(p);
  if (kind != 1) return;
  RemoveCharacter(p.GetUInt32());
  if (_id == 0 && !_characters.empty()) HandleSelectCharacter(_characters.front().ID);
}
Routine VYR_CharacterSelect::UpdateStateTimeC() {
  for (f64 since = Time::wall();;) {
    co_await seconds(1);
    const i32 passed = i32(std::lround(Time::wall() - since));
    since += passed;
    for (auto& c : _characters) {
      if (c.StateTime < 1 || (c.StateTime -= std::min(passed, c.StateTime)) > 0) continue;
      if (c.State == CharacterListData::Restricted) SetCharacterState(c.ID, CharacterListData::Normal, 0);
      else if (c.ID == _id) HandleSelectCharacter(_id);
    }
    SetStateText();
  }
}

// ---- what the player asks for -------------------------------------------------------------------------------------
void VYR_CharacterSelect::Ask(u32 id, Question question, std::function<void()> yes) {
  auto* c = GetCharacter(id);
  if (!c) return;
  PopUpData d{.TypePopUp = PopUpData::FULL, .Content = question[1], .Accept = 98, .Cancel = 99};
  d.Title = {question[0], c->Name};  // another one may be chosen
  d.OnAccept = std::move(yes);
  d.Source = Ref<SceneObject>(object);
  d.InstanceId = question[1];
  UIPopUpManager::Show(std::move(d));
}
void VYR_CharacterSelect::SendAbout(Request& request, PacketCode code, u32 id) {
  if (id) request.Send(OutPacket(code).AddUInt32(id));
}
void VYR_CharacterSelect::OnClickCharacterDelete(u32 id) {
  if (_id == 0) return;
  Ask(id, {96, 97}, [this, id] {
    auto* c = GetCharacter(id);
    auto* window = UIDelete::Instance();
    if (!c || !window) return;
    window->Title->set(PopUpText(96, c->Name).GetText());
    window->Open(1396, [this, id] { SendAbout(_delete, CHARACTER_DELETE, id); }, [] {});
  });
}
void VYR_CharacterSelect::OnClickCharacterCreate() { SceneLoader::LoadScene(SceneLoader::kCharacterCreate); }
void VYR_CharacterSelect::OnClickChangeAccount() {
  if (the<UserManager>().IsLogout()) return;
  PopUpData d{.TypePopUp = PopUpData::FULL, .Content = 1576, .OnAccept = [] { the<UserManager>().AskForLogout(2); }};
  d.Source = Ref<SceneObject>(object);
  UIPopUpManager::Show(std::move(d));
}

void VYR_CharacterSelect::OnClickPlay() {
  if (_id == 0) return;
  if (_select.Send(OutPacket(CHARACTER_SELECT).AddUInt32(_id))) _sent.push_back(_lastSent = _id);
  _playWait.stop();
  _playWait = start(DisablePlayWaitC());
}
Routine VYR_CharacterSelect::DisablePlayWaitC() {
  co_await seconds(10);
  _select.Free();  // it costs nothing to ask again
}
u32 VYR_CharacterSelect::TakeSent() {
  if (_sent.empty()) return _lastSent;  // what was not authorized was something else
  const u32 id = _sent.front();
  _sent.pop_front();
  return id;
}
void VYR_CharacterSelect::HandleCharacterSelect(InPacket& p) {
  _playWait.stop();
  auto place = CharacterPlace::Read(p);
  auto* c = GetCharacter(TakeSent());
  if (!c) return;
  auto& user = the<UserManager>();
  user.InitCharacter();
  user.ID = c->ID;
  if (!_sent.empty() && _sent.back() != c->ID) user.AlsoAsked = _sent.back();
  the<CharacterManager>().SetClass(c->Class);
  user.SetPlace(place);
  user.Name = c->Name;
  user.PKLevel = c->PKLevel;
  user.IsLoadingWorld = true;
  user.MovementSerial = 0;
  LiveSettingFlag::SendFlags();
  SceneLoader::LoadScene(SceneLoader::kGameplay);
}
