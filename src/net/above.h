// What the links call of the layers above them, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

struct CharacterPlace;

namespace Above {
inline OpenEnd<void(u32)> SetUserIndex{"UserManager.Index", "character"};
inline OpenEnd<u32()> UserID{"UserManager.ID", "character"};  // of the character being played
inline OpenEnd<void(const CharacterPlace&)> EnterWorld{"UserManager, world entered again",
                                                       "character"};  // events, state, world load
inline OpenEnd<void()> SendChatFlags{"LiveSettingFlag.SendFlags", "app"};
inline OpenEnd<void(u32)> UpdateIndex{"ViewportManager.UpdateIndex", "world"};  // of the local player
inline OpenEnd<void(bool ownToo)> RemoveAllUnits{"ViewportManager.RemoveAllUnits", "world"};
inline OpenEnd<void()> RemoveAllLoot{"LootManager.RemoveAllLoot", "world"};
inline OpenEnd<void()> StartServerMove{"WorldManager.StartServerMove", "map"};
inline OpenEnd<void(i32 state, bool button)> UpdateWaitState{"UIAccountWait.UpdateState", "login"};
inline OpenEnd<std::string()> CreateUserMetadata{"FakeBrowser.CreateUserMetadata", "login"};
inline OpenEnd<void(i32 title, std::string content)> ShowSimplePopUp{"PopUpData, kind SIMPLE",
                                                                     "ui"};  // title: a text id, 0 for none
}  // namespace Above
