// What lower layers call of those above them, see assets/open_ends.h. ./test lists the ends that nobody has connected yet.
//   {Above::RemoveAllUnits, to<&ViewportManager::RemoveAllUnits>},
//   {handlerOf(PacketCode::SKILLS), to<&SkillManager::HandleSkillList>},
#include "app/above.h"
#include "app/audio_manager.h"
#include "app/feature_manager.h"
#include "app/live_setting_flag.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "data/above.h"
#include "data/database.h"
#include "data/language.h"
#include "items/above.h"
#include "items/inventory.h"
#include "items/item_packets.h"
#include "login/character_world.h"
#include "login/name_generator.h"
#include "login/social_login.h"
#include "login/windows/account_wait.h"
#include "map/above.h"
#include "map/gate_manager.h"
#include "map/mini_map_manager.h"
#include "map/world_manager.h"
#include "market/windows/vendor.h"
#include "net/above.h"
#include "net/fixed_packets.h"
#include "net/logger.h"
#include "net/sender.h"
#include "ui/above.h"
#include "ui/popup.h"
#include "world/equipment.h"
#include "world/loot_manager.h"
#include "world/monster_manager.h"
#include "world/npc_manager.h"
#include "world/object_interactable.h"
#include "world/pet_manager.h"
#include "world/viewport_manager.h"
#include "world/world_player.h"
#include "world/worn_items.h"

[[maybe_unused]] static const ConnectedEnds data = {
    {Above::GetRandomTip, TipManager::GetRandomTip},
    {Above::CurrentSystemLanguage, [] { return the<LanguageManager>().CurrentSystemLanguage; }},
};
[[maybe_unused]] static const ConnectedEnds net = {
    {Above::ReportException, [](sv where, sv data) { Logger::LogException(where, true, data); }},
    {Above::SendLanguage, Sender::SendLanguage},
};
[[maybe_unused]] static const ConnectedEnds app = {
    {handlerOf(PacketCode::FEATURE_MANAGER), to<&FeatureManager::HandleFeature>},
    {handlerOf(PacketCode::ADMIN_ATTACK_AREA), [](InPacket&) {}},  // players see nothing of it
    {Above::SendChatFlags, LiveSettingFlag::SendFlags},
    {Above::PlayClip,
     [](const std::string& clip) {
       if (auto* audio = AudioManager::Instance()) audio->PlayForce(clip);
     }},
};
[[maybe_unused]] static const ConnectedEnds login = {
    {handlerOf(PacketCode::CHARACTER_FILTER), to<&NameGenerator::HandleCharacterFilter>},
    {Above::CreateUserMetadata, FakeBrowser::CreateUserMetadata},
    {Above::ElementSprite, VYR_CharacterWorld::GetElementalAttributeSprite},
    {Above::UpdateWaitState, UIAccountWait::UpdateState},
};
[[maybe_unused]] static const ConnectedEnds character = {
    {Above::InitCharacterManager, to<&CharacterManager::Init>},
    {Above::InitUserManager, to<&UserManager::Init>},
    {Above::IsClassAllowed, [](i32 classId) { return the<CharacterManager>().IsClassAllowed(classId); }},
    {Above::SetMovementType, to<&CharacterManager::SetMovementType>},
    {Above::SetUserIndex, [](u32 index) { the<UserManager>().Index = index; }},
    {Above::UserID, [] { return the<UserManager>().ID; }},
    {Above::EnterWorld, to<&UserManager::EnterWorldAgain>},
    {handlerOf(PacketCode::RESPAWN), to<&UserManager::HandleRespawn>},
    {handlerOf(PacketCode::WARP), to<&UserManager::HandleWarp>},
    {handlerOf(PacketCode::AUTOMATIC_MOVE), to<&UserManager::HandleAutomaticMove>},
    {handlerOf(PacketCode::LOGOUT), to<&UserManager::HandleLogout>},
    {handlerOf(PacketCode::CHANGE_NAME), to<&UserManager::HandleChangeName>},
    {handlerOf(PacketCode::WORLD_SPOT), to<&CharacterManager::HandleWorldSpot>},
    {handlerOf(PacketCode::CHARACTER_CREATE_LIST), to<&CharacterManager::HandleCharacterCreateList>},
    {handlerOf(PacketCode::CHARACTER_POINTS), to<&CharacterManager::HandlePoints>},
    {handlerOf(PacketCode::VIEWPORT_LEVEL), to<&UserManager::HandleLevel>},
};
[[maybe_unused]] static const ConnectedEnds items = {
    {handlerOf(PacketCode::STORAGE_ITEMS), ItemPackets::HandleStorage},
    {handlerOf(PacketCode::STORAGE_ITEM_UPDATE), ItemPackets::HandleUpdate},
    {handlerOf(PacketCode::STORAGE_ITEM_REMOVE), ItemPackets::HandleRemove},
    {handlerOf(PacketCode::STORAGE_ITEM_MOVE), ItemPackets::HandleMove},
    {handlerOf(PacketCode::STORAGE_EXPANSIONS), ItemPackets::HandleExpansions},
    {handlerOf(PacketCode::PURCHASE_EXPANSION), ItemPackets::HandlePurchaseExpansion},
    {handlerOf(PacketCode::ITEM_USE), ItemPackets::HandleUse},
    {handlerOf(PacketCode::ITEM_MULTIUSE), ItemPackets::HandleUse},
    {handlerOf(PacketCode::ITEM_DROP), ItemPackets::HandleDrop},
    {handlerOf(PacketCode::ITEM_SPLIT), ItemPackets::HandleSplit},
    {handlerOf(PacketCode::BROKEN_ITEM_RESTORE), ItemPackets::HandleRestore},
    {handlerOf(PacketCode::ITEM_REPAIR), [](InPacket&) {}},  // what was repaired comes as an update
    {handlerOf(PacketCode::ITEM_PRICE), ItemPackets::HandleShopPrices},
    {handlerOf(PacketCode::GET_ITEM_PRICE), ItemPackets::HandlePrice},
    {handlerOf(PacketCode::ITEM_UPDATE_NOTIFICATION), ItemPackets::HandleNotification},
    {handlerOf(PacketCode::WAREHOUSE_MONEY), to<&WarehouseManager::HandleMoney>},
    {Above::VendorType, VendorType},
};
[[maybe_unused]] static const ConnectedEnds map = {
    {Above::InitWorldManager, to<&WorldManager::Init>},
    {Above::GetDisplayWorld, WorldManager::GetDisplayWorld},
    {Above::StartServerMove, WorldManager::StartServerMove},
    {handlerOf(PacketCode::ZONE_ATTRIBUTE), WorldManager::HandleZoneAttribute},
    {handlerOf(PacketCode::GATE_LIST), GateManager::HandleList},
    {handlerOf(PacketCode::GATE_USE), GateManager::HandleUse},
    {handlerOf(PacketCode::MINIMAP), MiniMapManager::HandleData},
    {handlerOf(PacketCode::MINIMAP_PARTY), MiniMapManager::HandlePartyMember},
};
[[maybe_unused]] static const ConnectedEnds ui = {
    {Above::ShowSimplePopUp, [](i32 title, std::string content) { UIPopUpManager::Show(title, std::move(content)); }},
};
static PlayerSteps stepsOfMe() {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me) return {};
  return {true, me->IsSwiming(), me->IsFlying(), MovementSound(me->GetMovementSound())};
}
[[maybe_unused]] static const ConnectedEnds world = {
    {Above::UpdateIndex, ViewportManager::UpdateIndex},
    {Above::RemoveAllUnits, ViewportManager::RemoveAllUnits},
    {Above::UpdateDialogStatus, to<&ViewportManager::UpdateDialogStatus>},
    {Above::HandleFyrlDisplay, to<&ViewportManager::HandleFyrlDisplay>},
    {Above::HandleEquipmentDisplay, to<&ViewportManager::HandleEquipmentDisplay>},
    {Above::HandleMountDisplay, to<&ViewportManager::HandleMountDisplay>},
    {Above::UpdateShadowStatus, to<&ViewportManager::UpdateShadowStatus>},
    {Above::UpdatePlayerSoulDisplay, to<&ViewportManager::UpdatePlayerSoulDisplay>},
    {Above::UpdateMonsterSoulDisplay, to<&ViewportManager::UpdateMonsterSoulDisplay>},
    {Above::UpdateNameDisplayStatus, to<&ViewportManager::UpdateNameDisplayStatus>},
    {Above::UpdateHPDisplayStatus, to<&ViewportManager::UpdateHPDisplayStatus>},
    {handlerOf(PacketCode::VIEWPORT_PLAYER), ViewportManager::HandleAddPlayer},
    {handlerOf(PacketCode::VIEWPORT_CREATURE), ViewportManager::HandleAddCreature},
    {handlerOf(PacketCode::VIEWPORT_REMOVE), ViewportManager::HandleRemoveObject},
    {handlerOf(PacketCode::WALK), ViewportManager::HandleObjectWalk},
    {handlerOf(PacketCode::POSITION), ViewportManager::HandleObjectPosition},
    {handlerOf(PacketCode::ACTION), ViewportManager::HandleObjectAction},
    {handlerOf(PacketCode::DIE), ViewportManager::HandleObjectDie},
    {handlerOf(PacketCode::PK_STATUS), ViewportManager::HandlePK},
    {handlerOf(PacketCode::SKIN), ViewportManager::HandleSkin},
    {handlerOf(PacketCode::ELEMENTAL_ATTRIBUTE_VIEWPORT), ViewportManager::HandleElementalAttribute},
    {handlerOf(PacketCode::VIEWPORT_MOVEMENT_SPEED), ViewportManager::HandleMovementSpeedViewport},
    {handlerOf(PacketCode::TOURNAMENT_TEAM_VIEWPORT), ViewportManager::HandleTournamentTeamViewport},
    {Above::GetPlayerSteps, stepsOfMe},
    {Above::UpdateItemVisualEffect, EquipmentManager::UpdateVisualEffect},
    {handlerOf(PacketCode::EQUIPMENT_ITEMS), WornItems::HandleAll},
    {handlerOf(PacketCode::EQUIPMENT_ITEM_UPDATE), WornItems::HandleUpdate},
    {handlerOf(PacketCode::EQUIPMENT_ITEM_REMOVE), WornItems::HandleRemove},
    {Above::InitMonsterManager, to<&MonsterManager::Init>},
    {Above::InitLootManager, to<&LootManager::Init>},
    {Above::RemoveAllLoot, to<&LootManager::RemoveAllLoot>},
    {Above::UpdateItemNameStatus, to<&LootManager::UpdateDisplayNameStatus>},
    {Above::SetDisplayZen, [](bool shown) { the<LootManager>().IsDisplayZen = shown; }},
    {handlerOf(PacketCode::NPC_TALK), NpcManager::HandleNpcTalk},
    {handlerOf(PacketCode::PET_VIEWPORT), PetManager::HandleViewport},
    {handlerOf(PacketCode::PET_ATTACK), PetManager::HandleAttack},
    {handlerOf(PacketCode::MOUNT_VIEWPORT), PetManager::HandleMountViewport},
    {handlerOf(PacketCode::VIEWPORT_BUFF_LIST), ViewportManager::HandleViewportBuffList},
    {handlerOf(PacketCode::VIEWPORT_BUFF_UPDATE), ViewportManager::HandleViewportBuffUpdate},
    {handlerOf(PacketCode::EFFECT), ViewportManager::HandleEffect},
    {handlerOf(PacketCode::VISUAL_EFFECT_VIEWPORT), to<&VisualEffectManager::HandleVisualEffect>},
    {Above::UpdateVisualEffectStatus, to<&VisualEffectManager::UpdateVisualEffectStatus>},
    {handlerOf(PacketCode::OBJECT_VIEWPORT), ObjectInteractable::HandleViewport},
    {handlerOf(PacketCode::OBJECT_INTERACT), ObjectInteractable::HandleInteract},
};
