#include "character/windows/target_frame.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet.h"
#include "net/sender.h"
#include "social/channels.h"
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "ui/effects.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "units/name_plate.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

COMPONENT(UITargetFrame, UIWindow, Power, _nameText, LevelText, _nameColors, Avatar, _buttonClose, AvatarImage, AvatarGemImage,
          AvatarBorderImage, TypeBorderImage, _face, Menu, _menuButton, OnClick, OnClickClose, OnClickWhisper, OnClickParty,
          OnClickTrade, OnClickAddFriend, OnClickGuild, OnClickAlliance, OnClickHostil, OnClickDuel, OnClickWar,
          OnClickBattleSoccer, OnClickHuntingLog)

void UITargetFrame::InitInstance() {
  the<ViewportManager>().OnTarget.on(this, &UITargetFrame::UpdateTarget);
  auto& user = the<UserManager>();
  user.OnUpdateName.on(this, [this](u32 unit, const std::string& name) {
    if (unit != Target) return;
    auto* shown = ViewportManager::FindUnit(unit);
    SetName(name, shown ? shown->GetNameColor() : std::pair<Color, Color>());
  });
  user.OnChangeClassOther.on(this, [this](u32 unit, u8, u8 baseClass) {
    if (unit == Target) AvatarImage->setSprite(AssetManager::LoadCharacterIcon(baseClass));
  });
  FollowLanguage(this, [this] { _level = -1; });  // written anew with the next frame
  _playerZoom = _face->zoom;
  Hide();
}

// ---- who it is
void UITargetFrame::UpdateTarget(u32 unit) {
  if (unit == kNone) return Hide();
  if (std::exchange(Target, unit) != unit) Show();
}
void UITargetFrame::Show() {
  UIWindow::Show();
  Avatar->setActive(false);
  Menu->setActive(false);
  _level = -1;
  auto* unit = ViewportManager::FindUnit(Target);
  if (!unit) return SetName("", {});
  UpdateHP(unit->HP);
  UpdateLevel(unit->Level);
  SetName(unit->Name, unit->GetNameColor());
  ShowPortrait(*unit);
}
void UITargetFrame::Hide() {
  Target = kNone;
  UIWindow::Hide();
  SetName("", {});
  Avatar->setActive(false);
  Menu->setActive(false);
}
void UITargetFrame::SetName(const std::string& name, std::pair<Color, Color> topAndBottom) {
  _nameColors->topColor = Name3D::Readable(topAndBottom.first), _nameColors->bottomColor = Name3D::Readable(topAndBottom.second);
  _nameText->set(WorldManager::World() == WorldData::kSinkingRing ? "" : name);  // nobody is known there
  Rect::of(_nameText->object)->redraw();
}
void UITargetFrame::ShowPortrait(WorldUnit& unit) {
  constexpr u8 kNoClass = 255;
  constexpr f32 kMonsterZoom = 1.25f;
  constexpr i32 kBorderColors[] = {33, 32, 29, 32, 31, 30};  // by the class of the monster
  auto* creature = unit.ToCreature();
  const bool isPlayer = unit.Type == WorldObjectType::Player;
  const bool hasFace = isPlayer || (unit.Type == WorldObjectType::Creature && creature && creature->MonsterClassType != kNoClass);
  Avatar->setActive(hasFace);
  AvatarBorderImage->object->setActive(isPlayer);
  AvatarGemImage->object->setActive(false);
  _face->zoom = isPlayer ? _playerZoom : _playerZoom * kMonsterZoom;
  TypeBorderImage->object->setActive(!isPlayer);
  Rect::of(_buttonClose.get())->setAt({hasFace ? 30.f : -30.f, 17});  // on the corner of what is there
  LevelText->setColor(unit.Type == WorldObjectType::NPC ? Color().withAlpha(0) : Color());
  if (isPlayer) return AvatarImage->setSprite(AssetManager::LoadCharacterIcon(unit.BaseClass()));
  if (creature && unit.Type == WorldObjectType::Creature)
    LevelText->setColor(Name3D::Readable(ItemColorType::GetColor(creature->GroupType)));
  if (!hasFace) return;
  const u8 kind = creature->MonsterClassType;
  auto picture = [](const std::string& name) {
    return AssetManager::LoadSprite(AssetBundleID::ICON_MONSTER, "Icons/", "MonsterAtlas", name);
  };
  AvatarImage->setSprite(picture(str(kind)));
  auto* gem = picture(str("gem_", kind));  // only some have one
  AvatarGemImage->setSprite(gem);
  AvatarGemImage->object->setActive(gem);
  if (kind >= std::size(kBorderColors)) return;
  for (auto* image : {TypeBorderImage.get(), AvatarGemImage.get()}) EngineExtensions::SetColorId(*image, kBorderColors[kind]);
}

// ---- how it is: looked at each frame, since many things change it
void UITargetFrame::onFrame() {
  if (Target == kNone) return;
  auto* unit = ViewportManager::FindUnit(Target);
  if (!unit) return;
  UpdateHP(unit->HP);
  UpdateLevel(unit->Level);
  constexpr f32 kOutOfSight = 20;  // tiles
  auto* me = ViewportManager::GetPlayerMine();
  if (unit->Type == WorldObjectType::NPC && me && WorldData::Distance2(me->Position(), unit->Position()) > kOutOfSight)
    ViewportManager::SetTarget(kNone);  // one has talked, and gone
}
void UITargetFrame::UpdateHP(u8 percent) {
  percent = std::min<u8>(percent, 100);
  Power->Set(f32(percent) / 100, str(percent, "%"));
}
void UITargetFrame::UpdateLevel(i32 level) {
  if (std::exchange(_level, level) == level) return;
  auto* creature = ViewportManager::FindCreature(Target);
  if (creature) SetName(creature->Name, creature->GetNameColor());  // in the language that is chosen now
  const u8 group = creature ? creature->GroupType : 255;
  const i32 rank = group == 10 ? 2735 : group == 4 ? 2734 : group == 2 ? 2733 : 0;
  LevelText->set(level > 0 ? MyUtil::BuildString(2736, level, rank ? TextManager::GetText(rank) : "") : "");
}

// ---- what can be asked of a player
WorldPlayer* UITargetFrame::GetPlayer() const {
  constexpr f32 kReach = 4;  // tiles
  auto* me = ViewportManager::GetPlayerMine();
  auto* player = ViewportManager::FindPlayer(Target);
  if (!me || !player) return nullptr;
  if (WorldData::Distance2(me->Position(), player->Position()) <= kReach) return player;
  SayTooFar();
  return nullptr;
}
void UITargetFrame::SayTooFar() {
  the<ChatManager>().AddEventMessage(TextManager::GetText(935), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
}
std::array<bool, UITargetFrame::HuntingLog + 1> UITargetFrame::ActionsFor(const WorldPlayer& player) {
  auto& party = the<PartyManager>();
  const bool master = the<GuildManager>().IsGuildMaster(), both = master && GuildManager::IsGuildMaster(&player);
  std::array<bool, HuntingLog + 1> shown;
  shown.fill(true);
  shown[Party] = party.IsAllowedToInvite();
  shown[BattleSoccer] = party.IsLeader();
  shown[Guild] = master && player.GuildID == 0;
  shown[Alliance] = shown[Hostility] = shown[War] = both;
  return shown;
}
void UITargetFrame::Do(Action action, u32 unit) {
  auto* player = ViewportManager::FindPlayer(unit);
  switch (action) {
    case Whisper:
      if (player) kWhisperRequest->RaiseEvent(player->Name);
      return;
    case Party: return PartyManager::SendRequest(unit);
    case Trade: return TradeManager::SendRequest(unit);
    case Friend:
      if (player) OutPacket(PacketCode::SOCIAL_FRIEND_ADD).AddString(player->Name).Send();
      return;
    case Guild: return GuildManager::SendJoinRequest(unit);
    case Alliance: return GuildManager::SendAllianceJoin(unit);
    case Hostility: return GuildManager::SendHostileRequest(unit);
    case Duel: return Sender::SendDuelRequest(unit);
    case War: return kGuildWarSelector->RaiseEvent(unit);
    case BattleSoccer: return Sender::SendBattleSoccerRequest(unit);
    case HuntingLog: return OutPacket(PacketCode::HUNTING_LOG).AddUInt32(unit).Send();
  }
}
void UITargetFrame::OnClick() {
  auto* player = GetPlayer();
  Menu->setActive(player && !Menu->active());
  if (!player) return;
  const auto shown = ActionsFor(*player);
  for (size_t i = 0; i < std::min(_menuButton.size(), shown.size()); ++i)
    if (_menuButton[i]) _menuButton[i]->setActive(shown[i]);
}
void UITargetFrame::Ask(Action action) {
  Menu->setActive(false);
  if (auto* player = GetPlayer()) Do(action, player->ID);
}
void UITargetFrame::OnClickClose() { ViewportManager::SetTarget(kNone); }
void UITargetFrame::OnClickWhisper() {
  auto* player = GetPlayer();
  Hide();
  if (player) Do(Whisper, player->ID);
}
void UITargetFrame::OnClickParty() { Ask(Party); }
void UITargetFrame::OnClickTrade() { Ask(Trade); }
void UITargetFrame::OnClickAddFriend() { Ask(Friend); }
void UITargetFrame::OnClickGuild() { Ask(Guild); }
void UITargetFrame::OnClickAlliance() { Ask(Alliance); }
void UITargetFrame::OnClickHostil() { Ask(Hostility); }
void UITargetFrame::OnClickDuel() { Ask(Duel); }
void UITargetFrame::OnClickWar() { Ask(War); }
void UITargetFrame::OnClickBattleSoccer() { Ask(BattleSoccer); }
void UITargetFrame::OnClickHuntingLog() { Ask(HuntingLog); }
