#include "character/character_manager.h"

#include "app/player_events.h"
#include "assets/scene_loader.h"
#include "character/buffs.h"
#include "data/composite_format.h"
#include "data/database.h"
#include "data/language.h"
#include "data/my_util.h"
#include "items/wardrobe.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "units/controls.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

void CharacterManager::Init() {
  SceneLoader::OnLoadScene().on(this, &CharacterManager::HandleLoadScene);
  the<PlayerBuffs>();  // listens from now on
}
void CharacterManager::HandleLoadScene(i32 scene) {
  if (scene == SceneLoader::kCharacterSelect || scene == SceneLoader::kCharacterCreate) Class = BaseClass = 0;
  _level = -1, _points = 0;
  _stats = _addStats = {};
  _fruits = {};
  _statData.clear();
  _statTransferData.clear();
  _potionBind.fill(kNone);
  _isPotionBindLoaded = IsTeleporting = false;
  WorldSpotList.clear();
  WorldSpot = kNone;
  Resets = 0;
}
void CharacterManager::SetClass(u8 classByte) {
  Class = classByte;
  i32 number = CharacterClass::Number(classByte);
  BaseClass = u8(number < DatabaseManager::GetMaxCharacterClass() ? number : 0);
  ChangeUp = CharacterClass::ChangeUp::Convert(classByte);
}
bool CharacterManager::IsClassAllowed(i32 classId) const {
  return std::find(allowedClassId.begin(), allowedClassId.end(), classId) != allowedClassId.end();
}
bool CharacterManager::AllClassAllowed(const Database::ItemInfo& item) const {
  for (size_t c = 0; c < item.RequiredClass.size(); ++c)
    if (item.RequiredClass[c] == 0 && IsClassAllowed(i32(c))) return false;
  return true;
}
void CharacterManager::HandleCharacterCreateList(InPacket& p) {
  allowedClassId = p.GetList(p.GetUInt8(), [](InPacket& e) { return i32(e.GetUInt8()); });
}
void CharacterManager::SetMovementType(bool touch) {
  MovementType = touch;
  StickController::SetState(!touch);
}
bool CharacterManager::HasMount(u16 item) {
  constexpr i32 kMountSlot = 12;
  return item != kNone && WardrobeManager::Instance()->GetItemID(kMountSlot) == item;
}
void CharacterManager::UpdateLevel(i32 level) {
  _level = level;
  the<PlayerEvents>().OnUpdateLevel.raise(level);
}
void CharacterManager::HandleAttackSpeed(InPacket& p) { AttackSpeed = p.GetInt32(); }
void CharacterManager::HandleAttackSpeedViewport(InPacket& p) {
  if (auto* player = ViewportManager::FindPlayer(p.GetUInt32())) player->AttackSpeed = p.GetInt32();
}
void CharacterManager::HandleResetData(InPacket& p) { Resets = p.GetInt32(); }

// ---- short notices that the server sends by number
void CharacterManager::HandleMessageID(InPacket& p) {
  struct Notice {
    i32 text;
    bool chat;  // stays to be read, else it passes
  };
  constexpr Notice notices[] = {{879, false}, {880, false}, {881, false},  {882, false}, {929, false},
                                {930, true},  {931, true},  {1180, false}, {1358, false}};
  p.Skip(1);
  const u32 number = p.GetUInt32();
  const Color color = MyUtil::ToColor(p.GetUInt32());
  if (number >= std::size(notices)) return;
  const std::string text = TextManager::GetText(notices[number].text);
  if (notices[number].chat) the<ChatManager>().AddMessage(ChatType::Whisper, "", text, color);
  else the<ChatManager>().AddEventMessage(text, color);
}

// ---- marked places
std::string WorldSpot::Kind() const { return TextManager::GetText(998 + Type); }
std::string WorldSpot::Label() const {
  return formatted("{0} / {1} - {2}", saturate<i32>(std::floor(X)), saturate<i32>(std::floor(Y)), Kind());
}
void CharacterManager::SendWorldSpot(u16 world) { OutPacket(PacketCode::WORLD_SPOT).AddUInt16(world).Send(); }
void CharacterManager::HandleWorldSpot(InPacket& p) {
  WorldSpot = p.GetUInt16();
  WorldSpotList.clear();
  while (!p.IsEmpty()) {
    f32 x = p.GetFloat(), z = p.GetFloat();
    WorldSpotList.push_back({x, z, p.GetUInt8()});
  }
  UpdateWorldSpotEvent.raise();
}

PACKETS(Always, {CHARACTER_CREATE_LIST, to<&CharacterManager::HandleCharacterCreateList>},
        {ATTACK_SPEED, to<&CharacterManager::HandleAttackSpeed>},
        {ATTACK_SPEED_VIEWPORT, to<&CharacterManager::HandleAttackSpeedViewport>},
        {RESET_DATA, to<&CharacterManager::HandleResetData>}, {MESSAGE_ID, to<&CharacterManager::HandleMessageID>},
        {WORLD_SPOT, to<&CharacterManager::HandleWorldSpot>})
