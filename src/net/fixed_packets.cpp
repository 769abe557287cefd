#include "net/fixed_packets.h"

#include "net/packet_receiver.h"

using enum PacketCode;

namespace {
struct Row {
  PacketCode code;
  FixedHandler handler;  // its name and the folder that connects it
};
using ByCode = std::array<FixedHandler*, 1024>;

// clang-format off
ByCode makeTable() {
  static Row rows[] = {
    {CONNECT_SUCCESS, {"PacketReceiver.HandleConnectSuccess", "net"}},
    {LOGIN, {"PacketReceiver.HandleLoginResult", "net"}},
    {CHARACTER_POWERS, {"UserManager.UpdatePowers", "character"}},
    {STORAGE_ITEMS, {"UserManager.UpdateStorage", "items"}},
    {STORAGE_ITEM_UPDATE, {"UserManager.HandleStorageItemUpdate", "items"}},
    {STORAGE_ITEM_REMOVE, {"UserManager.HandleStorageItemRemove", "items"}},
    {STORAGE_ITEM_MOVE, {"UserManager.HandleStorageItemMove", "items"}},
    {STORAGE_EXPANSIONS, {"StorageManager.HandleStorageExpansions", "items"}},
    {EQUIPMENT_ITEMS, {"UserManager.HandleEquipmentItems", "world"}},
    {EQUIPMENT_ITEM_UPDATE, {"UserManager.HandleEquipmentItemUpdate", "world"}},
    {EQUIPMENT_ITEM_REMOVE, {"UserManager.HandleEquipmentItemRemove", "world"}},
    {SKILLS, {"SkillManager.HandleSkillList", "combat"}},
    {SKILL_UPDATE, {"SkillManager.HandleSkillUpdate", "combat"}},
    {SKILL_BIND, {"SkillManager.HandleSkillBind", "combat"}},
    {POTION_BIND, {"CharacterManager.HandlePotionBind", "character"}},
    {VIEWPORT_PLAYER, {"ViewportManager.HandleAddPlayer", "world"}},
    {VIEWPORT_CREATURE, {"ViewportManager.HandleAddCreature", "world"}},
    {VIEWPORT_REMOVE, {"ViewportManager.HandleRemoveObject", "world"}},
    {WALK, {"ViewportManager.HandleObjectWalk", "world"}},
    {POSITION, {"ViewportManager.HandleObjectPosition", "world"}},
    {ACTION, {"ViewportManager.HandleObjectAction", "world"}},
    {ATTACK, {"AttackManager.HandleObjectAttack", "combat"}},
    {DIE, {"ViewportManager.HandleObjectDie", "world"}},
    {RESPAWN, {"UserManager.HandleRespawn", "character"}},
    {ITEM_USE, {"UserManager.HandleItemUse", "items"}},
    {ITEM_DROP, {"UserManager.HandleItemDrop", "items"}},
    {ITEM_PRICE, {"UserManager.HandleItemPrice", "items"}},
    {WARP, {"UserManager.HandleWarp", "character"}},
    {NPC_TALK, {"NpcManager.HandleNpcTalk", "world"}},
    {TALK, {"ChatManager.HandleTalk", "social"}},
    {MESSAGE, {"ChatManager.HandleChatMessage", "social"}},
    {DAMAGE, {"AttackManager.HandleDamage", "combat"}},
    {HP, {"AttackManager.HandleHP", "combat"}},
    {VIEWPORT_BUFF_LIST, {"ViewportManager.HandleViewportBuffList", "world"}},
    {VIEWPORT_BUFF_UPDATE, {"ViewportManager.HandleViewportBuffUpdate", "world"}},
    {EFFECT, {"ViewportManager.HandleEffect", "world"}},
    {ZONE_ATTRIBUTE, {"WorldManager.HandleZoneAttribute", "map"}},
    {LOGOUT, {"UserManager.HandleLogout", "character"}},
    {EXPERIENCE, {"UserManager.HandleExperience", "character"}},
    {ADD_EXPERIENCE, {"UserManager.HandleAddExperience", "character"}},
    {ITEM_REPAIR, {"UserManager.HandleItemRepair", "items"}},
    {ITEM_SPLIT, {"UserManager.HandleItemSplit", "items"}},
    {WAREHOUSE_MONEY, {"WarehouseManager.HandleMoney", "items"}},
    {CHAIN_EFFECT, {"AttackManager.HandleChainEffect", "combat"}},
    {CHARACTER_POINTS, {"CharacterManager.HandlePoints", "character"}},
    {CHARACTER_STATS, {"CharacterManager.HandleStats", "character"}},
    {CHARACTER_DETAILED_STATS, {"CharacterManager.HandleDetailedStats", "character"}},
    {CHARACTER_ELEMENTAL_STATS, {"CharacterManager.HandleElementalStats", "character"}},
    {VIEWPORT_LEVEL, {"UserManager.HandleLevel", "character"}},
    {VIEWPORT_CLASS, {"UserManager.HandleClass", "character"}},
    {MESSAGE_ID, {"CharacterManager.HandleMessageID", "character"}},
    {PK_STATUS, {"ViewportManager.HandlePK", "world"}},
    {SKIN, {"ViewportManager.HandleSkin", "world"}},
    {PET_VIEWPORT, {"PetManager.HandleViewport", "world"}},
    {PET_ATTACK, {"PetManager.HandleAttack", "world"}},
    {MOUNT_VIEWPORT, {"PetManager.HandleMountViewport", "world"}},
    {STAT_FRUIT_DATA, {"CharacterManager.HandleFruitData", "character"}},
    {STAT_FRUIT, {"CharacterManager.HandleFruitUse", "character"}},
    {ADMIN_ATTACK_AREA, {"AdminMisc.HandleAttackArea", "app"}},
    {LIVE_GAME_SETTINGS, {"UserManager.HandleLiveGameSettings", "character"}},
    {STAT_TRANSFER_DATA, {"CharacterManager.HandleStatTransfer", "character"}},
    {PARTY_REQUEST, {"PartyManager.HandleRequest", "social"}},
    {PARTY_ANSWER, {"PartyManager.HandleAnswer", "social"}},
    {PARTY_MEMBER_REMOVE, {"PartyManager.HandleMemberRemove", "social"}},
    {PARTY_UPDATE_INFO, {"PartyManager.HandleUpdateInfo", "social"}},
    {PARTY_UPDATE, {"PartyManager.HandleUpdate", "social"}},
    {PARTY_POSITION, {"PartyManager.HandlePosition", "social"}},
    {PARTY_LEAVE, {"PartyManager.HandleLeave", "social"}},
    {PARTY_LEADER_CHANGE, {"PartyManager.HandleLeaderChange", "social"}},
    {PARTY_ITEM_LOOT, {"PartyManager.HandleItemLoot", "social"}},
    {PARTY_MOVE, {"PartyManager.HandleMove", "social"}},
    {PARTY_ASSIST, {"PartyManager.HandleAssist", "social"}},
    {PARTY_SUMMON, {"PartyManager.HandleSummon", "social"}},
    {GUILD_INFO, {"GuildManager.HandleInfo", "social"}},
    {GUILD_VIEWPORT, {"GuildManager.HandleViewport", "social"}},
    {GUILD_REMOVE, {"GuildManager.HandleRemove", "social"}},
    {GUILD_JOIN, {"GuildManager.HandleJoin", "social"}},
    {GUILD_HOSTILE_REQUEST, {"GuildManager.HandleHostileRequest", "social"}},
    {GUILD_WAR_REQUEST, {"GuildManager.HandleWarRequest", "social"}},
    {GUILD_WAR_STATE, {"GuildManager.HandleWarState", "social"}},
    {GUILD_WAR_SCORE, {"GuildManager.HandleWarScore", "social"}},
    {GUILD_ALLIANCE_JOIN, {"GuildManager.HandleAllianceJoin", "social"}},
    {GUILD_ALLIANCE_JOIN_NOTIFY, {"GuildManager.HandleAllianceJoinNotify", "social"}},
    {GUILD_ALLIANCE_REMOVE_NOTIFY, {"GuildManager.HandleAllianceRemoveNotify", "social"}},
    {ITEM_NOTIFICATION, {"UILootNotification.AddItem", "items"}},
    {AUTOATTACK_DATA, {"AutoAttack.HandleData", "combat"}},
    {AUTOATTACK_STATE, {"AutoAttack.HandleState", "combat"}},
    {WORLD_SPOT, {"CharacterManager.HandleWorldSpot", "character"}},
    {GATE_USE, {"GateManager.HandleUse", "map"}},
    {EVENT_TIME_MESSAGE, {"EventManager.HandleTimeMessage", "events"}},
    {EVENT_STATE, {"EventManager.HandleState", "events"}},
    {EVENT_WILDSPIRE_KILLS, {"Wildspire.HandleKills", "events"}},
    {EVENT_WILDSPIRE_ZONE, {"Wildspire.HandleZone", "events"}},
    {CASTLE_SIEGE_STATE, {"CastleSiege.HandleState", "events"}},
    {CASTLE_SIEGE_REMAIN_TIME, {"CastleSiege.HandleRemainTime", "events"}},
    {CASTLE_SIEGE_PROGRESS, {"CastleSiege.HandleProgress", "events"}},
    {CASTLE_SIEGE_SIDE, {"CastleSiege.HandleSide", "events"}},
    {CASTLE_SIEGE_MESSAGE, {"CastleSiege.HandleMessage", "events"}},
    {CASTLE_SIEGE_SWITCH, {"CastleSiege.HandleSwitch", "events"}},
    {CASTLE_SIEGE_CROWN, {"CastleSiege.HandleCrown", "events"}},
    {CASTLE_SIEGE_CROWN_TIME, {"CastleSiege.HandleCrownTime", "events"}},
    {CASTLE_SIEGE_CROWN_SHIELD, {"CastleSiege.HandleCrownShield", "events"}},
    {CASTLE_SIEGE_EMBLEM, {"CastleSiege.HandleEmblem", "events"}},
    {CASTLE_SIEGE_HUNT_NPC, {"CastleSiege.HandleHuntNPC", "events"}},
    {CASTLE_SIEGE_HUNT_ENABLED, {"CastleSiege.HandleHuntEnabled", "events"}},
    {CASTLE_SIEGE_TOWER_ATTACK, {"CastleSiege.HandleTowerAttack", "events"}},
    {CASTLE_SIEGE_MOVE_TO_EVENT, {"CastleSiege.HandleEnter", "events"}},
    {OSTRA_WAR_INFORMATION, {"OstraWar.HandleInformation", "events"}},
    {OSTRA_WAR_GUILD_REGISTER, {"OstraWar.HandleGuildRegister", "events"}},
    {OSTRA_WAR_GUILD_MEMBER_REGISTER, {"OstraWar.HandleGuildMemberRegister", "events"}},
    {OSTRA_WAR_SIGN_OF_LORD_REGISTER, {"OstraWar.HandleSignOfLordRegister", "events"}},
    {OSTRA_WAR_VIEW_GUILD_LIST, {"OstraWar.HandleViewGuildList", "events"}},
    {OSTRA_WAR_VIEW_SELF_GUILD, {"OstraWar.HandleViewSelfGuild", "events"}},
    {OSTRA_WAR_ENTER, {"OstraWar.HandleEnter", "events"}},
    {OSTRA_WAR_STATE, {"OstraWar.HandleState", "events"}},
    {OSTRA_WAR_OBELISK_DATA, {"OstraWar.HandleObeliskData", "events"}},
    {OSTRA_WAR_PEDESTAL_STATE, {"OstraWar.HandlePedestalState", "events"}},
    {OSTRA_WAR_RESULT, {"OstraWar.HandleResult", "events"}},
    {OSTRA_WAR_RESULT_SINGLE, {"OstraWar.HandleResultSingle", "events"}},
    {OSTRA_WAR_OBELISK_STATE, {"OstraWar.HandleObeliskState", "events"}},
    {OSTRA_WAR_OBELISK_GUILD_NAME, {"OstraWar.HandleObeliskGuildName", "events"}},
    {OSTRA_WAR_GUILD_MASTER_POSITION, {"OstraWar.HandleGuildMasterPosition", "events"}},
    {SKILL_TREE_DATA, {"SkillTreeManager.HandleData", "character"}},
    {SKILL_TREE_LIST, {"SkillTreeManager.HandleList", "character"}},
    {CHANGE_NAME, {"UserManager.HandleChangeName", "character"}},
    {UPDATE_NAME, {"UserManager.HandleUpdateName", "character"}},
    {TESTING_DAMAGE, {"UserManager.HandleTestingDamage", "character"}},
    {SERVER_MOVE_DATA, {"PacketReceiver.HandleServerMoveData", "net"}},
    {SERVER_MOVE_AUTH, {"PacketReceiver.HandleServerMoveAuth", "net"}},
    {PET_LEVEL_UP, {"UserManager.HandlePetLevelUp", "character"}},
    {BROKEN_ITEM_RESTORE, {"UserManager.HandleBrokenItemRestore", "items"}},
    {SERVER_CHANGE, {"PacketReceiver.HandleServerChange", "net"}},
    {PURCHASE_EXPANSION, {"StorageManager.HandlePurchaseExpansion", "items"}},
    {OBJECT_VIEWPORT, {"ObjectInteractable.HandleViewport", "world"}},
    {OBJECT_INTERACT, {"ObjectInteractable.HandleInteract", "world"}},
    {CHANGE_CLASS, {"UserManager.HandleChangeClass", "character"}},
    {PVP, {"UserManager.HandlePVP", "character"}},
    {GATE_LIST, {"GateManager.HandleList", "map"}},
    {SKILL_CD, {"SkillManager.HandleSkillCooldown", "combat"}},
    {ATTACK_SPEED, {"CharacterManager.HandleAttackSpeed", "character"}},
    {ATTACK_SPEED_VIEWPORT, {"CharacterManager.HandleAttackSpeedViewport", "character"}},
    {RESET_DATA, {"CharacterManager.HandleResetData", "character"}},
    {ELEMENTAL_ATTRIBUTE_VIEWPORT, {"ViewportManager.HandleElementalAttribute", "world"}},
    {ELEMENTAL_DAMAGE, {"AttackManager.HandleElementalDamage", "combat"}},
    {VISUAL_EFFECT_VIEWPORT, {"VisualEffectManager.HandleVisualEffect", "world"}},
    {MINING_ZONE, {"PandoraManager.HandleZone", "events"}},
    {MINING_STATUS, {"PandoraManager.HandleStatus", "events"}},
    {FIREWORKS, {"UserManager.HandleFireworks", "character"}},
    {DARK_RAVEN_ATTACK, {"DarkRaven.HandleAttack", "combat"}},
    {GET_ITEM_PRICE, {"StorageManager.HandleItemPrice", "items"}},
    {MAJESTIC_SKILL_TREE_DATA, {"SkillTreeMajesticManager.HandleData", "character"}},
    {MAJESTIC_SKILL_TREE_LIST, {"SkillTreeMajesticManager.HandleList", "character"}},
    {MINIMAP, {"MiniMapManager.HandleData", "map"}},
    {MINIMAP_PARTY, {"MiniMapManager.HandlePartyMember", "map"}},
    {AUTO_ATTACK_MANAGER, {"AutoAttack.HandleManager", "combat"}},
    {ITEM_UPDATE_NOTIFICATION, {"StorageManager.HandleItemUpdateNotification", "items"}},
    {AUTOMATIC_MOVE, {"UserManager.HandleAutomaticMove", "character"}},
    {BATTLE_SOCCER_REQUEST, {"BattleSoccer.HandleRequest", "events"}},
    {BATTLE_SOCCER_START, {"BattleSoccer.HandleStart", "events"}},
    {PARTY_ONQUEST, {"PartyManager.HandleOnQuest", "social"}},
    {JOB_QUEST_COMPLETE, {"UserManager.HandleJobQuestComplete", "character"}},
    {ITEM_MULTIUSE, {"UserManager.HandleItemMultiUse", "items"}},
    {EVENT_NOTIFICATION, {"EventManager.EventNotification", "events"}},
    {ITEM_DEFINES, {"PacketReceiver.HandleItemDefines", "net"}},
    {VIEWPORT_MOVEMENT_SPEED, {"ViewportManager.HandleMovementSpeedViewport", "world"}},
    {EVENT_FIENDCOURT_FAIL, {"Fiendcourt.HandleFail", "events"}},
    {TOURNAMENT_TEAM_VIEWPORT, {"ViewportManager.HandleTournamentTeamViewport", "world"}},
    {FEATURE_MANAGER, {"FeatureManager.HandleFeature", "app"}},
    {CHARACTER_CREATE_LIST, {"CharacterManager.HandleCharacterCreateList", "character"}},
    {CHARACTER_STATS_LIST, {"CharacterManager.HandleStatsList", "character"}},
    {CHARACTER_FILTER, {"NameGenerator.HandleCharacterFilter", "login"}},
  };
  // clang-format on
  ByCode table{};
  for (Row& row : rows) table[size_t(row.code)] = &row.handler;
  auto own = [&](PacketCode code, void (*f)(InPacket&)) { table[size_t(code)]->connect(f); };
  own(ITEM_DEFINES, PacketReceiver::HandleItemDefines);
  return table;
}
}  // namespace

FixedHandler* fixedHandler(PacketCode code) {
  static const ByCode table = makeTable();
  return size_t(code) < table.size() ? table[size_t(code)] : nullptr;
}
[[maybe_unused]] static const bool listed = fixedHandler(PacketCode()) != nullptr;  // among the open ends, from the start

FixedHandler& handlerOf(PacketCode code) {
  auto* handler = fixedHandler(code);
  if (!handler) throw std::logic_error(codeName(code) + " has no fixed handler");
  return *handler;
}

bool isWithoutEffect(PacketCode code) {
  constexpr PacketCode all[] = {ENHANCEMENT_TREE_LIST, ENHANCEMENT_TREE_ADD, ENHANCEMENT_TREE_RANK, PK_SCORE, MOUNT_STATE, MOUNT,
                                WORLD_ENVIRONMENT};
  return std::find(std::begin(all), std::end(all), code) != std::end(all);
}
