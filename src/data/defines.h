// Shared constants of the game, and the limits that the servers send: the<GameDefines>().NameLenghtMax
#pragma once
#include "engine/core/client.h"

struct GameDefines {
  static constexpr f32 UNIT_SKILL_MOVE_TIME = 5, COMMON_ANIMATION_SPEED = 0.25f;
  static constexpr f32 CAMERA_NEAR = 0.01f, CAMERA_FAR = 250, CAMERA_FOV = 25;
  static constexpr i32 MINIMUM_PK_LEVEL_TO_TARGET = 5, QUEST_MAX_REWARDS = 3;

  // Lengths in UTF-16 units. The first two come with the list of characters, the others with the connect server's handshake.
  i32 NameLenghtMin = 0, NameLenghtMax = 0;
  i32 AccountLenghtMin = 0, AccountLenghtMax = 0, PasswordLenghtMin = 0, PasswordLenghtMax = 0, EmailLenghtMin = 0,
      EmailLenghtMax = 0;
};

struct ItemDefine {
  static constexpr i32 MAX_SOCKET_SLOT = 5, MAX_EXCELLENT = 6, MAX_HARMONY_LEVEL = 14, MAX_PET_LEVEL = 6;
  static constexpr i32 MAX_ANCIENT_GROUP = 3, MAX_ANCIENT_OPTION = 6, MAX_ANCIENT_OPTION_PER_GROUP = 2;
  static constexpr i32 MAX_ANCIENT_EXTRA_OPTION = 2, MAX_ANCIENT_FULL_OPTION = 9;
  static constexpr i32 MAX_QUELT_LEVEL = 11, MIN_QUELT_RANK_LEVEL = 7, MAX_QUELT_RANK = 3;
  static constexpr i32 MAX_WINGS_ELEMENTAL_OPTION_LEVEL = 16, MAX_GUARDIAN_ELITE_OPTIONS = 2;

  i32 MAX_LEVEL = 15, MAX_OPTION = 4, MAX_HARMONY_BONUS = 5;  // until the game server sends them
  bool ClassicHarmony = false;
};

namespace EventID {  // the timed arenas
enum : u8 { REDSPIRE, FIENDCOURT, WILDSPIRE, RAZEVEDARODA };
}
