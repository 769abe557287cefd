#include "units/loot_manager.h"

#include "app/audio_manager.h"
#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "data/item_color.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "items/inventory.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/result_texts.h"
#include "units/loot_object.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

static constexpr f64 kAnswerTime = 5;  // seconds

static void despawn(LootData& loot) { PoolManager::Despawn(loot.LootObject.get()); }

void LootManager::Init() {
  ItemList.clear();
  IsDisplayItemName = IsDisplayZen = true;
  SceneLoader::OnLoadScene().on(this, &LootManager::HandleLoadScene);
  the<AutoAttack>().OnUpdateStatus.on(this, [this](bool) { _told.clear(); });
  auto& bag = *InventoryManager::Instance();
  auto hasRoom = [this](auto...) { _isBagFull = false, _told.clear(); };
  bag.OnItemRemove.on(this, hasRoom);
  bag.OnExpansionUpdate.on(this, hasRoom);
  bag.OnItemUpdate.on(this, [this](i32, const SharedItem& item) { _fullPiles.erase({item->Id, item->level}); });
}
void LootManager::HandleLoadScene(i32) {
  for (auto& [index, loot] : ItemList) despawn(loot);
  ItemList.clear();
  _isBagFull = false;
}

// ---- what comes and goes ------------------------------------------------------------------------------------------
void LootManager::HandleViewportAdd(InPacket& p) {
  if (!SceneLoader::IsGameplay()) return;
  LootData loot;
  loot.Index = p.GetUInt32();
  loot.X = p.GetFloat();
  loot.Y = p.GetFloat();
  loot.State = p.GetUInt8();
  loot.Item = Item::ConvertFromPacket(p);
  loot.VFXFlags = p.GetUInt8();
  loot.Position = WorldManager::GetHeight(loot.X, loot.Y);
  if (loot.State) {
    bool jewel = ItemKind2::IsJewel(loot.Item.GetKind());
    const char* clip = jewel ? "Jewel" : loot.Item.Id == Item::kZen ? "DropZen" : "DropItem";
    AudioManager::PlayClip({.Asset = clip, .Loudness = ViewportManager::Loudness(loot.Position)});
  }
  RemoveLoot(loot.Index);
  AddLoot(std::move(loot));
}
void LootManager::AddLoot(LootData loot) {
  LootData& added = ItemList[loot.Index] = std::move(loot);
  CreateLootEffect(added);
  LootAddEvent.raise(added);
}

void LootManager::CreateLootEffect(const LootData& loot) {
  auto place = std::make_shared<AsyncData>();
  place->Position = loot.Position;
  auto loaded = [index = loot.Index](SceneObject* o, AsyncData*) {
    auto* shown = o ? o->get<LootObject>() : nullptr;
    LootData* data = the<LootManager>().GetLootData(index);
    if (!shown || !data || data->LootObject) return PoolManager::Despawn(o);  // taken meanwhile, or there already
    data->LootObject = shown;
    shown->SetData(*data);
  };
  RCManagerAsync::LoadObjectAsset("loot", "Loot/", loot.Item.Id == Item::kZen ? "LootZen" : "LootObject", AssetCallback(loaded),
                                  place);
}

void LootManager::RemoveLoot(u32 index) {
  if (auto loot = ItemList.extract(index)) despawn(loot.mapped());
  LootRemoveEvent.raise(index);
}
void LootManager::RemoveAllLoot() {
  auto all = std::exchange(ItemList, {});
  for (auto& [index, loot] : all) {
    despawn(loot);
    LootRemoveEvent.raise(index);
  }
}
LootData* LootManager::GetLootData(u32 index) { return valueIn(ItemList, index); }
void LootManager::UpdateDisplayNameStatus(bool shown) {
  if (std::exchange(IsDisplayItemName, shown) != shown) UpdateNames();
}
void LootManager::UpdateDisplayZen(bool shown) {
  if (std::exchange(IsDisplayZen, shown) != shown) UpdateNames();
}
void LootManager::UpdateNames() {
  for (auto& [index, loot] : ItemList)
    if (loot.LootObject) loot.LootObject->SetDisplayName();
}

// ---- taking -------------------------------------------------------------------------------------------------------
bool LootManager::IsLootAvailable() const { return _lastTimeLoot <= 0 || Time::now() - _lastTimeLoot >= kAnswerTime; }

static f32 distanceToMe(const LootData& loot) {
  WorldPlayer* me = ViewportManager::GetPlayerMine();
  return me ? WorldData::DistanceFloor(me->Position(), loot.Position) : 1e9f;
}

// Or waited for, while another one is on its way into the bag.
static bool isWalkedTo(const LootData& loot, Intent::By by) {
  if (distanceToMe(loot) <= 1 && the<LootManager>().IsLootAvailable()) return false;
  if (loot.LootObject) AutoAttackProc::BeingFollowItem(loot.Index, loot.LootObject->object, by);
  return true;
}

void LootManager::Loot(u32 index, bool check_distance, bool hunts) {
  if (check_distance) {
    LootData* loot = GetLootData(index);
    const bool isAsked = index == _asked && !IsLootAvailable();
    if (!loot || isAsked || isWalkedTo(*loot, Intent::Hand)) return;
  }
  if (!IsLootAvailable()) return;
  _lastTimeLoot = Time::now();
  _asked = index, _hunts = hunts;
  Deny(index);  // whatever the answer, or without any: there may be others
  OutPacket(PacketCode::ITEM_LOOT).AddUInt32(index).Send();
}
bool LootManager::FitsInFullBag(const Item& item) const {  // as money, or on a pile
  auto& bag = *InventoryManager::Instance();
  auto* info = item.GetItemInfo();
  const bool isPile = info && info->IsStackable() && bag.SearchItem(item.Id) >= 0;
  return item.Id == Item::kZen || bag.IsCurrency(item.Id) || (isPile && !_fullPiles.contains({item.Id, item.level}));
}
bool LootManager::AutoLoot() {
  constexpr f64 kLeftAlone = 30;  // seconds
  if (!IsLootAvailable()) return false;
  for (auto& [index, loot] : ItemList) {
    const bool fits = !_isBagFull || FitsInFullBag(loot.Item);
    if (!fits || Time::now() - loot.Denied < kLeftAlone || !the<AutoAttack>().IsLootable(loot.Item, loot.X, loot.Y)) continue;
    if (!isWalkedTo(loot, Intent::Hunt)) Loot(index, false, true);
    return true;
  }
  return false;
}
void LootManager::LootClosestItem() {
  const LootData* next = nullptr;
  for (auto& [index, loot] : ItemList)
    if (distanceToMe(loot) <= 2 && (!next || loot.Denied < next->Denied)) next = &loot;
  if (next) Loot(next->Index, false);
}
void LootManager::Deny(u32 index) {
  if (LootData* loot = GetLootData(index)) loot->Denied = Time::now();
}

void LootManager::HandleLoot(InPacket& p) {
  _lastTimeLoot = 0;
  if (!SceneLoader::IsGameplay()) return;
  enum Result : u8 { kTaken, kNothing, kOfAnother, kFull, kNotNow };
  u8 result = p.GetUInt8();
  if (result == kTaken) {
    u32 index = p.GetUInt32();
    if (LootData* loot = GetLootData(index)) AudioManager::PlayClip(loot->Item.Id == Item::kZen ? "DropZen" : "GetItem");
    return RemoveLoot(index);
  }
  if (result == kFull) {
    _isBagFull = true;
    if (LootData* loot = GetLootData(_asked)) _fullPiles.insert({loot->Item.Id, loot->Item.level});
  }
  if (_hunts && !_told.insert(result).second) return;
  constexpr ResultText refusals[] = {{kOfAnother, 1323}, {kFull, 1324}, {kNotNow, 1322}};
  if (auto* refusal = FindResult(result, refusals))
    the<ChatManager>().AddEventMessage(TextManager::GetText(refusal->text), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
}

PACKETS(Always, {VIEWPORT_ITEM, to<&LootManager::HandleViewportAdd>}, {ITEM_LOOT, to<&LootManager::HandleLoot>})
