// What the interface calls of the layers above it, see assets/open_ends.h, and what they tell it.
#pragma once
#include "assets/open_ends.h"
#include "engine/core/signal.h"

struct Sprite;

namespace Above {
inline OpenEnd<void(std::string clip)> PlayClip{"AudioManager.PlayForce", "app"};
inline OpenEnd<Sprite*(i32 entry)> ElementSprite{"VYR_CharacterWorld.GetElementalAttributeSprite", "login"};
inline OpenEnd<void()> UpdateChat{"ChatManager.Update", "social"};
inline OpenEnd<void()> PartyPanelJoin{"UIParty.Join", "social"};
inline OpenEnd<void()> PartyPanelLeave{"UIParty.Leave", "social"};
inline OpenEnd<void(u32 seconds)> StartDoppelganger{"UiRazevedarodaInformation, cleared and started", "events"};
inline OpenEnd<void()> StopDoppelganger{"UiRazevedarodaInformation.isStarted = false", "events"};
}  // namespace Above

struct WorldEvents {             // the<WorldEvents>(): raised by the managers of the game
  Signal<u16> OnChangeMap;       // user manager: the new map
  Signal<> OnWorldTeleport;      // user manager
  Signal<bool, u16> OnSafeZone;  // world manager: safe, map
  Signal<> OnSceneSafeLoad;      // world manager
  Signal<> OnPartyJoin, OnPartyLeave;
  Signal<u8, i32> OnOstraWarState;  // state, seconds left
};
