// What the start-up calls of the game's managers, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

namespace Above {
inline OpenEnd<void()> InitMonsterManager{"MonsterManager.Init", "world"};
inline OpenEnd<void()> InitCharacterManager{"CharacterManager.Init", "character"};
inline OpenEnd<void()> InitGuildManager{"GuildManager.Init", "social"};
inline OpenEnd<void()> InitPartyManager{"PartyManager.Init", "social"};
inline OpenEnd<void()> InitCastleSiege{"CastleSiege.Init", "events"};
inline OpenEnd<void()> InitRedspire{"Redspire.Init", "events"};
inline OpenEnd<void()> InitOstraWar{"OstraWar.Init", "events"};
inline OpenEnd<void()> InitUserManager{"UserManager.Init", "character"};
inline OpenEnd<void()> InitWorldManager{"WorldManager.Init", "map"};
inline OpenEnd<void()> InitAutoAttack{"AutoAttack.Init", "combat"};
inline OpenEnd<void()> InitLootManager{"LootManager.Init", "world"};
inline OpenEnd<void()> InitWildspire{"Wildspire.Init", "events"};
inline OpenEnd<void()> InitChatManager{"ChatManager.Init", "social"};
}  // namespace Above
