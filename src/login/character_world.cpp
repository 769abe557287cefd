#include "login/character_world.h"

#include "character/user_manager.h"
#include "data/element_attribute.h"

COMPONENT(VYR_CharacterWorld, Component, ElementalAttributeSprite, OnClickChangeGameState)

void VYR_CharacterWorld::onCreate() {
  if (auto& known = the<ElementMarks>().sprites; known.empty()) known = ElementalAttributeSprite;  // for good
}
void VYR_CharacterWorld::OnClickChangeGameState(i32 kind) {
  if (kind >= 0 && kind <= 2) the<UserManager>().AskForLogout(u8(kind));
}
