#include "character/character_manager.h"

#include "app/gameplay_settings.h"
#include "assets/scene_loader.h"
#include "data/database.h"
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
