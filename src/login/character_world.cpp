#include "login/character_world.h"

#include "character/user_manager.h"
#include "data/element_attribute.h"
#include "net/sender.h"

COMPONENT(VYR_CharacterWorld, Component, ElementalAttributeSprite, OnClickChangeGameState)

namespace {
using ElementTextures = std::vector<std::unique_ptr<Texture>>;  // the<ElementTextures>(): of the first component, for good
Picture cutOut(const Sprite& s) {
  Picture all = s.texture && s.texture->load ? s.texture->load() : Picture(), one;
  if (all.empty()) return one;
  auto pixel = [](f32 part, int size) { return std::clamp(int(std::lround(part * f32(size))), 0, size); };
  int left = pixel(s.place.min.x, all.width), top = pixel(s.place.min.y, all.height);
  one.width = pixel(s.place.max.x, all.width) - left;
  one.height = pixel(s.place.max.y, all.height) - top;
  for (int y = 0; y < one.height; ++y) {
    auto row = all.pixels.begin() + (i64(top + y) * all.width + left) * 4;
    one.pixels.insert(one.pixels.end(), row, row + i64(one.width) * 4);
  }
  return one;
}
}  // namespace

void VYR_CharacterWorld::onCreate() {
  auto& sprites = the<ElementMarks>().sprites;
  if (!sprites.empty()) return;
  sprites = ElementalAttributeSprite;
  for (auto& sprite : sprites) {
    auto& texture = the<ElementTextures>().emplace_back(std::make_unique<Texture>());
    if (!sprite) continue;
    Picture picture = cutOut(*sprite);
    texture->width = picture.width, texture->height = picture.height;
    texture->load = [picture = std::move(picture)] { return picture; };
  }
}
Texture* VYR_CharacterWorld::GetElementalAttributeTexture(i32 entry) {
  auto& all = the<ElementTextures>();
  return entry >= 0 && size_t(entry) < all.size() ? all[size_t(entry)].get() : nullptr;
}
void VYR_CharacterWorld::OnClickChangeGameState(i32 kind) {
  if (kind >= 0 && kind <= 2 && !the<UserManager>().IsLogout()) Sender::SendLogout(u8(kind));
}
