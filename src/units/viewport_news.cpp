// Levels, classes, names and duels of players in view, the local one among them.
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kPromotion = 337;  // animation

void showEffect(sv name, Vec3 at) {
  auto place = std::make_shared<AsyncData>();
  place->Position = at;
  RCManagerAsync::LoadObjectAsset(AssetBundleID::EFFECT, "Effect/", name, {}, place);
}
void changeClass(WorldUnit& unit, u8 classByte) {
  unit.SetClass(classByte);
  unit.LoadModel();
}
}  // namespace

u16 UserManager::GetMountID() {
  auto* me = ViewportManager::GetPlayerMine();
  return me ? me->GetMountId() : WorldUnit::kNone;
}
void UserManager::SetMyClass(u8 classByte) {
  auto& me = the<CharacterManager>();
  me.SetClass(classByte);
  OnChangeClass.raise(me.Class, me.BaseClass);
}

void UserManager::HandleLevel(InPacket& p) {
  const u32 index = p.GetUInt32();
  const i32 level = p.GetInt32();
  if (index == Index) the<CharacterManager>().UpdateLevel(level);
  if (auto* unit = ViewportManager::FindUnit(index)) unit->Level = level;
}
void UserManager::HandleClass(InPacket& p) {
  const u32 index = p.GetUInt32();
  const u8 classByte = p.GetUInt8();
  if (index == Index && classByte != the<CharacterManager>().Class) SetMyClass(classByte);
  auto* unit = ViewportManager::FindUnit(index);
  if (!unit || unit->Class() == classByte) return;
  changeClass(*unit, classByte);
  if (p.GetBool()) {
    showEffect("Quest03", unit->Position());
    unit->PlayAnimation(kPromotion, false);
  }
  OnChangeClassOther.raise(index, unit->Class(), unit->BaseClass());
}
void UserManager::HandleJobQuestComplete(InPacket& p) {
  const u32 index = p.GetUInt32();
  const u8 classByte = p.GetUInt8();
  if (index == Index) SetMyClass(classByte);
  auto* player = ViewportManager::FindPlayer(index);
  if (!player) return;
  if (player->Class() != classByte) {
    changeClass(*player, classByte);
    player->PlayAnimation(kPromotion, false);
  }
  showEffect("Quest02", player->Position());
  OnChangeClassOther.raise(index, player->Class(), player->BaseClass());
}
void UserManager::HandleChangeClass(InPacket& p) {  // the character itself follows with one of the other two
  auto* me = ViewportManager::GetPlayerMine();
  if (p.GetUInt8() == 0 && me) changeClass(*me, p.GetUInt8());
}

void UserManager::HandleUpdateName(InPacket& p) {
  const u32 index = p.GetUInt32();
  const std::string name = p.GetString();
  const u8 colors = p.GetUInt8();
  if (auto* unit = ViewportManager::FindUnit(index)) {
    std::string a = p.GetString();
    unit->SetNameColor(colors, std::move(a), p.GetString());
    unit->SetName(name);
    if (unit == ViewportManager::GetPlayerMine()) Name = name;
  }
  OnUpdateName.raise(index, name);
}
void UserManager::HandlePVP(InPacket& p) {
  auto* player = ViewportManager::FindPlayer(p.GetUInt32());
  if (!player) return;
  player->SetPvP(p.GetBool());
  const bool marked = p.GetBool();
  player->SetPVPMark(marked);
  if (!marked) return;
  Color color;
  player->SetPVPMarkColor(parseHtmlColor("#" + p.GetString(), color) ? color : Color{1, 0, 0, 1});
}
void UserManager::HandleFireworks(InPacket& p) {
  const f32 x = p.GetFloat();
  showEffect("Fireworks", WorldManager::GetHeight(x, p.GetFloat()));
}

PACKETS(Always, {VIEWPORT_LEVEL, to<&UserManager::HandleLevel>}, {VIEWPORT_CLASS, to<&UserManager::HandleClass>},
        {JOB_QUEST_COMPLETE, to<&UserManager::HandleJobQuestComplete>}, {CHANGE_CLASS, to<&UserManager::HandleChangeClass>},
        {UPDATE_NAME, to<&UserManager::HandleUpdateName>}, {PVP, to<&UserManager::HandlePVP>},
        {FIREWORKS, to<&UserManager::HandleFireworks>})
