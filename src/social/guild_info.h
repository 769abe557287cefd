// What is known of a guild.
#pragma once
#include "engine/render/sprite.h"

class InPacket;

struct GuildInfo {
  u32 ID = 0;
  std::string Name;
  bool IsLoaded = false;  // else it is only known by its number
  Ref<Texture> EmblemTexture;
  Ref<Sprite> EmblemSprite;

  void Read(InPacket&);  // its name, and the emblem unless it has one
};
