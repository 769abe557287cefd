#include "events/castle_siege.h"

#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "engine/render/camera.h"
#include "events/castle_siege_props.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/guild_emblem.h"
#include "ui/popup.h"
#include "ui/timers.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

static bool isThere() { return WorldManager::World() == WorldData::kCrownweir; }

void CastleSiege::Init() {
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) { HandleLoadScene(scene); });
  the<WorldEvents>().OnChangeMap.on(this, [this](u16) { Hour = Minute = kNotShown; });
  the<WorldManager>().OnUnloadMap.on(this, [this](u16 map) {
    if (map == WorldData::kCrownweir) SetStarted(false);
  });
  the<WorldManager>().OnLoadMapFinished.on(this, [this](u16) {
    if (IsStarted && isThere()) SetStarted(true);  // it was told of on the way there, or before
  });
}
void CastleSiege::HandleLoadScene(i32 scene) {
  IsStarted = false;
  EmblemTexture.reset();
  Hour = Minute = kNotShown;
  if (scene != SceneLoader::kGameplay) DestroyEnvironmentEffect();
}

void CastleSiege::HandleState(InPacket& p) { SetStarted(p.GetBool()); }
void CastleSiege::SetStarted(bool value) {
  IsStarted = value;
  if (!value) {
    if (isThere()) {
      WorldManager::PlayBackground(0, true);
      for (auto& [index, unit] : ViewportManager::Units())
        if (auto* player = unit ? unit->ToPlayer() : nullptr) player->SetGuildInfo();
      UIUpperTimer::StopTimer();
    }
    DestroyEnvironmentEffect();
  } else if (isThere()) {
    WorldManager::PlayBackground(1, true);
    if (WorldData::IsCastleSiegeSeal()) DestroyEnvironmentEffect();
    else if (!EnvironmentEffect) LoadEnvironmentEffect();
  }
  OnStarted.raise(value);
}
void CastleSiege::LoadEnvironmentEffect() {
  auto place = std::make_shared<AsyncData>();
  if (auto* camera = the<Cameras>().main()) place->Parent = camera->object;
  place->Follow = true;
  RCManagerAsync::LoadObjectAsset("effect", "Effect/", "CastleSiege_Environment", {[this](SceneObject* o, AsyncData*) {
                                    const bool isWanted = IsStarted && isThere() && !EnvironmentEffect;
                                    if (o && isWanted) EnvironmentEffect = o;
                                    else if (o) PoolManager::Despawn(o);
                                  }},
                                  place);
}
void CastleSiege::DestroyEnvironmentEffect() {
  EnvironmentEffect.Despawn();
  EnvironmentEffect = {};
}

bool CastleSiege::IsCrownAvailable(const WorldCreature* creature) const {
  constexpr u16 kCrown = 216;
  return !creature || !isThere() || !IsStarted || creature->_creatureId != kCrown || !IsCrownShield;
}
void CastleSiege::HandleCrownShield(InPacket& p) {
  IsCrownShield = p.GetUInt8() == 0;
  the<AI_CastleSiegeManager>().UpdateShield();
}

void CastleSiege::HandleRemainTime(InPacket& p) {
  if (the<UserManager>().World != WorldData::kCrownweir) return;  // whose map may still load: the next word comes in a minute
  const u8 hour = p.GetUInt8(), minute = p.GetUInt8();
  if (hour == Hour && minute == Minute) return;
  Hour = hour, Minute = minute;
  if (auto* timer = UIUpperTimer::Instance()) timer->UpdateTime(str(hour, ":", minute));
}

void CastleSiege::HandleSide(InPacket& p) {
  if (!isThere()) return;
  if (auto* player = ViewportManager::FindPlayer(p.GetUInt32())) {
    player->SetGuildInfo();
    player->UpdateNameColor();
  }
}
void CastleSiege::HandleTowerAttack(InPacket& p) {
  auto* creature = ViewportManager::FindCreature(p.GetUInt32());
  auto* target = ViewportManager::FindUnit(p.GetUInt32());
  auto* tower = creature ? creature->object->inside<CastleSiegeTower>() : nullptr;
  if (tower && target) tower->Attack(*target);
}
void CastleSiege::HandleEnter(InPacket& p) {
  constexpr u8 kRefused = 1;
  if (p.GetUInt8() == kRefused) UIPopUpManager::Show(0, 1413);
}

// ---- the flag: the emblem on a dark field, in a golden frame
static Picture drawFlag(const PacketList<u8>& emblem) {
  constexpr int kSize = 16, kCells = 8, kFrom = 4;
  const Color gold = colorOf(0xCC9900FF), field = colorOf(0x4D4D4DFF);
  Picture flag{kSize, kSize, {}};
  for (int y = kSize - 1; y >= 0; --y)  // the picture begins with its upper row
    for (int x = 0; x < kSize; ++x) {
      const int column = x - kFrom, row = y - kFrom;
      Color c = x >= 1 && x <= 14 && y >= 2 && y <= 13 ? field : gold;
      if (column >= 0 && column < kCells && row >= 0 && row < kCells) {
        c = GuildEmblemColor::GetColor(emblem[size_t(row * kCells + column)]);
        c.a = 1;  // clear cells are white: a flag has no holes
      }
      for (int shift : {24, 16, 8, 0}) flag.pixels.push_back(u8(c.rgba() >> shift));
    }
  return flag;
}
void CastleSiege::HandleEmblem(InPacket& p) {
  Picture flag = drawFlag(p.GetArray(GuildEmblemColor::kCells));
  EmblemTexture = std::make_unique<Texture>();
  EmblemTexture->width = flag.width, EmblemTexture->height = flag.height;
  EmblemTexture->smooth = false;
  EmblemTexture->load = [flag] { return flag; };
  the<AI_CastleSiegeManager>().UpdateFlag();
}

PACKETS(Gameplay, {CASTLE_SIEGE_STATE, to<&CastleSiege::HandleState>},
        {CASTLE_SIEGE_CROWN_SHIELD, to<&CastleSiege::HandleCrownShield>},
        {CASTLE_SIEGE_REMAIN_TIME, to<&CastleSiege::HandleRemainTime>}, {CASTLE_SIEGE_SIDE, CastleSiege::HandleSide},
        {CASTLE_SIEGE_TOWER_ATTACK, CastleSiege::HandleTowerAttack}, {CASTLE_SIEGE_EMBLEM, to<&CastleSiege::HandleEmblem>})
PACKETS(Always, {CASTLE_SIEGE_MOVE_TO_EVENT, CastleSiege::HandleEnter})
