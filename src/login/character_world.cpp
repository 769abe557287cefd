#include "login/character_world.h"

#include "character/user_manager.h"
#include "net/sender.h"

COMPONENT(VYR_CharacterWorld, Component, ElementalAttributeSprite, OnClickChangeGameState)

namespace {
struct Elements {  // the<Elements>(): those of the first component, for good
  std::vector<Ref<Sprite>> sprites;
};
}  // namespace

void VYR_CharacterWorld::onCreate() {
  if (auto& known = the<Elements>().sprites; known.empty()) known = ElementalAttributeSprite;
}
Sprite* VYR_CharacterWorld::GetElementalAttributeSprite(i32 entry) {
  auto& all = the<Elements>().sprites;
  return entry >= 0 && size_t(entry) < all.size() ? all[size_t(entry)].get() : nullptr;
}
Texture* VYR_CharacterWorld::GetElementalAttributeTexture(i32 entry) {
  Sprite* s = GetElementalAttributeSprite(entry);
  return s ? s->texture.get() : nullptr;
}
void VYR_CharacterWorld::OnClickChangeGameState(i32 kind) {
  if (kind >= 0 && kind <= 2 && !the<UserManager>().IsLogout()) Sender::SendLogout(u8(kind));
}
