#include "character/character_manager.h"

#include "app/gameplay_settings.h"
#include "assets/scene_loader.h"
#include "data/composite_format.h"
#include "data/database.h"
#include "data/language.h"
#include "map/controls.h"
#include "net/packet.h"
#include "world/above.h"

void CharacterManager::Init() {
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    if (scene == SceneLoader::kCharacterSelect || scene == SceneLoader::kCharacterCreate) Class = BaseClass = 0;
    _level = -1, _points = 0;
    _stats = _addStats = {};
  });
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
void CharacterManager::HandleCharacterCreateList(InPacket& p) {
  allowedClassId = p.GetList(p.GetUInt8(), [](InPacket& e) { return i32(e.GetUInt8()); });
}

// ---- marked places
std::string WorldSpot::Label() const {
  return format("{0} / {1} - {2}", saturate<i32>(std::floor(X)), saturate<i32>(std::floor(Y)), TextManager::GetText(998 + Type));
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

void CharacterManager::SetMovementType(bool touch) {
  MovementType = touch;
  StickController::SetState(!touch);
}

void CharacterManager::UpdateLevel(i32 level) {
  _level = level;
  the<PlayerEvents>().OnUpdateLevel.raise(level);
  Above::CheckSkillBinds();
}
void CharacterManager::HandlePoints(InPacket& p) {
  _points = p.GetInt32();
  for (auto* stats : {&_stats, &_addStats})
    for (i32& stat : *stats) stat = p.GetInt32();
}
