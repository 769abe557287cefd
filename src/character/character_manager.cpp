#include "character/character_manager.h"

#include "assets/scene_loader.h"
#include "data/database.h"
#include "map/controls.h"
#include "net/packet.h"

void CharacterManager::Init() {
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
    if (scene == SceneLoader::kCharacterSelect || scene == SceneLoader::kCharacterCreate) Class = BaseClass = 0;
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
