// What is shown of whom, as the player's settings say.
#include "social/party_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

template <class F>
static void eachUnit(F f) {
  for (auto& [index, unit] : ViewportManager::Units())
    if (unit) f(*unit);
}
template <class F>
static void eachPlayer(F f) {
  eachUnit([&](WorldUnit& u) {
    if (auto* p = u.ToPlayer()) f(*p);
  });
}
template <class T>
static bool isNew(T& status, T value) {
  return std::exchange(status, value) != value;
}

void ViewportManager::UpdateShadowStatus(i32 v) {
  if (isNew(CurrentShadowStatus, v)) eachUnit([](WorldUnit& u) { u.CreateShadow(); });
}
void ViewportManager::UpdateDialogStatus(bool v) {
  if (isNew(IsDialogDisplay, v)) eachUnit([](WorldUnit& u) { u.SetDialogDisplay(); });
}
void ViewportManager::UpdateDieAnimationStatus(i32 v) { DieAnimationStatus = v; }
void ViewportManager::UpdateNameDisplayStatus(i32 v) {
  if (isNew(NameDisplayStatus, v)) eachUnit([](WorldUnit& u) { u.SetDisplayName(true); });
}
void ViewportManager::UpdateHPDisplayStatus(i32 v) {
  if (!isNew(HPDisplayStatus, v)) return;
  eachUnit([](WorldUnit& u) {
    if (u.Type == WorldObjectType::Creature || the<PartyManager>().IsPartyMember(u.ID)) u.SetDisplayHP(true);
  });
}

void ViewportManager::HandleFyrlDisplay(i32 v) {
  if (!isNew(FyrlDisplay, v)) return;
  eachPlayer([&](WorldPlayer& p) {
    u16 id = p.LoadingFyrlID;
    u8 slot = p.FyrlSlot;
    if (!IsShownOf(v, p.IsMe())) {
      p.DestroyFyrl();
      p.LoadingFyrlID = id, p.FyrlSlot = slot;  // it may come back
    } else if (!p.Fyrl) {
      p.LoadingFyrlID = WorldUnit::kNone, p.FyrlSlot = 255;
      p.SetFyrl(id, slot);
    }
  });
}
void ViewportManager::HandleEquipmentDisplay(i32 v) {
  if (!isNew(EquipmentDisplay, v)) return;
  eachPlayer([&](WorldPlayer& p) {
    if (IsShownOf(v, p.IsMe())) return p.BuildEquipment();
    p.UnloadAttachment(WorldUnit::EquipmentModel);
    p.UpdateEquipmentLevelEffect();
    p.LoadClassModel();
  });
}
void ViewportManager::HandleMountDisplay(i32 v) {
  if (!isNew(MountDisplay, v)) return;
  eachPlayer([&](WorldPlayer& p) {
    if (IsShownOf(v, p.IsMe())) p.LoadMount();
    else p.UnloadMount();
  });
}

// ---- how many have their model
static bool isOther(WorldUnit& u, bool players) { return players ? u.ToPlayer() && !u.IsMe() : u.ToCreature() != nullptr; }
struct Others {
  i32 all = 0, visible = 0;
  explicit Others(bool players) {
    eachUnit([&](WorldUnit& u) {
      if (isOther(u, players)) ++all, visible += u.IsVisible;
    });
  }
};
static i32 percentVisible(bool players) {
  Others others(players);
  return others.all ? others.visible * 100 / others.all : 0;
}
static void balance(bool players, i32 limit) {  // as for those who come: one more is shown while there are fewer than the limit
  auto [all, visible] = Others(players);
  auto isFew = [&](i32 n) { return n * 100 / all < limit; };
  eachUnit([&](WorldUnit& u) {
    if (!isOther(u, players)) return;
    if (!u.IsVisible && isFew(visible)) ++visible, u.SetVisibleStatus(true);
    else if (u.IsVisible && !isFew(visible - 1)) --visible, u.SetVisibleStatus(false);
  });
}
i32 ViewportManager::GetPercentOfActivePlayers() { return percentVisible(true); }
i32 ViewportManager::GetPercentOfActiveMonsters() { return percentVisible(false); }
void ViewportManager::UpdateVisiblePlayers() { balance(true, self().PlayerSoulDisplay); }
void ViewportManager::UpdateVisibleMonsters() { balance(false, self().MonsterSoulDisplay); }
void ViewportManager::UpdatePlayerSoulDisplay(i32 v) {
  if (isNew(PlayerSoulDisplay, v)) UpdateVisiblePlayers();
}
void ViewportManager::UpdateMonsterSoulDisplay(i32 v) {
  if (isNew(MonsterSoulDisplay, v)) UpdateVisibleMonsters();
}
