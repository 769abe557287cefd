// Pictures of guilds and teams: eight by eight cells, each with one of sixteen colours, as 64 bytes from the lower left.
#pragma once
#include "engine/render/sprite.h"

namespace GuildEmblemColor {
constexpr size_t kCells = 64;
using Emblem = std::span<const u8>;  // shorter ones are filled up with clear cells

Color GetColor(i32 colorId);           // unknown ones are clear
Texture* CreateEmblemTexture(Emblem);  // the same for the same cells; lives as long as the client
Sprite* CreateEmblemSprite(Emblem);
}  // namespace GuildEmblemColor
