// What lower layers call of those above them, see assets/open_ends.h. ./test lists the ends that nobody has connected yet.
//   {Above::RemoveAllUnits, to<&ViewportManager::RemoveAllUnits>},
//   {handlerOf(PacketCode::SKILLS), to<&SkillManager::HandleSkillList>},
#include "app/above.h"
#include "app/audio_manager.h"
#include "app/feature_manager.h"
#include "app/live_setting_flag.h"
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/class_companions.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "data/above.h"
#include "data/database.h"
#include "data/language.h"
#include "events/battle_soccer.h"
#include "events/castle_siege.h"
#include "events/event_manager.h"
#include "events/fiendcourt.h"
#include "events/ostra_war.h"
#include "events/pandora.h"
#include "events/redspire.h"
#include "events/wildspire.h"
#include "events/windows/castle_siege.h"
#include "events/windows/razevedaroda.h"
#include "items/inventory.h"
#include "items/item_packets.h"
#include "items/windows/loot_notification.h"
#include "login/character_world.h"
#include "login/name_generator.h"
#include "login/social_login.h"
#include "login/windows/account_wait.h"
#include "map/gate_manager.h"
#include "map/mini_map_manager.h"
#include "map/world_manager.h"
#include "net/above.h"
#include "net/fixed_packets.h"
#include "net/logger.h"
#include "net/sender.h"
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "social/windows/party.h"
#include "ui/above.h"
#include "ui/popup.h"
#include "units/equipment.h"
#include "units/loot_manager.h"
#include "units/monster_manager.h"
#include "units/npc_manager.h"
#include "units/object_interactable.h"
#include "units/pet_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"
#include "units/worn_items.h"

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
    {handlerOf(PacketCode::SKILL_TREE_DATA), to<&SkillTreeManager::HandleData>},
    {handlerOf(PacketCode::SKILL_TREE_LIST), to<&SkillTreeManager::HandleList>},
    {handlerOf(PacketCode::MAJESTIC_SKILL_TREE_DATA), to<&SkillTreeMajesticManager::HandleData>},
    {handlerOf(PacketCode::MAJESTIC_SKILL_TREE_LIST), to<&SkillTreeMajesticManager::HandleList>},
    {Above::HasSkill, [](i32 skill) { return the<SkillTreeManager>().HasSkill(skill); }},
    {Above::GetSkillLevel, to<&SkillTreeManager::GetLevel>},
    {Above::GetSkillValue, to<&SkillTreeManager::GetValue>},
    {Above::HasCooldownRemoved, to<&SkillTreeMajesticManager::HasCooldownRemoved>},
    {handlerOf(PacketCode::CHARACTER_POWERS), to<&UserManager::UpdatePowers>},
    {handlerOf(PacketCode::EXPERIENCE), to<&UserManager::HandleExperience>},
    {handlerOf(PacketCode::ADD_EXPERIENCE), to<&UserManager::HandleAddExperience>},
    {handlerOf(PacketCode::VIEWPORT_CLASS), to<&UserManager::HandleClass>},
    {handlerOf(PacketCode::JOB_QUEST_COMPLETE), to<&UserManager::HandleJobQuestComplete>},
    {handlerOf(PacketCode::CHANGE_CLASS), to<&UserManager::HandleChangeClass>},
    {handlerOf(PacketCode::UPDATE_NAME), to<&UserManager::HandleUpdateName>},
    {handlerOf(PacketCode::PVP), to<&UserManager::HandlePVP>},
    {handlerOf(PacketCode::FIREWORKS), to<&UserManager::HandleFireworks>},
    {handlerOf(PacketCode::LIVE_GAME_SETTINGS), [](InPacket&) {}},  // these three change nothing here
    {handlerOf(PacketCode::TESTING_DAMAGE), [](InPacket&) {}},
    {handlerOf(PacketCode::PET_LEVEL_UP), [](InPacket&) {}},
    {Above::SetDisplayExperience, [](bool shown) { the<UserManager>().IsDisplayExperience = shown; }},
    {handlerOf(PacketCode::CHARACTER_STATS_LIST), to<&CharacterManager::HandleStatsList>},
    {handlerOf(PacketCode::CHARACTER_STATS), to<&CharacterManager::HandleStats>},
    {handlerOf(PacketCode::CHARACTER_DETAILED_STATS), to<&CharacterManager::HandleDetailedStats>},
    {handlerOf(PacketCode::CHARACTER_ELEMENTAL_STATS), to<&CharacterManager::HandleElementalStats>},
    {handlerOf(PacketCode::STAT_TRANSFER_DATA), to<&CharacterManager::HandleStatTransfer>},
    {handlerOf(PacketCode::STAT_FRUIT_DATA), to<&CharacterManager::HandleFruitData>},
    {handlerOf(PacketCode::STAT_FRUIT), to<&CharacterManager::HandleFruitUse>},
    {handlerOf(PacketCode::ATTACK_SPEED), to<&CharacterManager::HandleAttackSpeed>},
    {handlerOf(PacketCode::ATTACK_SPEED_VIEWPORT), to<&CharacterManager::HandleAttackSpeedViewport>},
    {handlerOf(PacketCode::RESET_DATA), to<&CharacterManager::HandleResetData>},
    {handlerOf(PacketCode::MESSAGE_ID), to<&CharacterManager::HandleMessageID>},
    {handlerOf(PacketCode::POTION_BIND), to<&CharacterManager::HandlePotionBind>},
};
[[maybe_unused]] static const ConnectedEnds combat = {
    {handlerOf(PacketCode::SKILLS), to<&SkillManager::HandleSkillList>},
    {handlerOf(PacketCode::SKILL_UPDATE), to<&SkillManager::HandleSkillUpdate>},
    {handlerOf(PacketCode::SKILL_BIND), to<&SkillManager::HandleSkillBind>},
    {handlerOf(PacketCode::SKILL_CD), to<&SkillManager::HandleSkillCooldown>},
    {handlerOf(PacketCode::ATTACK), to<&AttackManager::HandleObjectAttack>},
    {handlerOf(PacketCode::DAMAGE), to<&AttackManager::HandleDamage>},
    {handlerOf(PacketCode::ELEMENTAL_DAMAGE), to<&AttackManager::HandleElementalDamage>},
    {handlerOf(PacketCode::HP), to<&AttackManager::HandleHP>},
    {handlerOf(PacketCode::CHAIN_EFFECT), SkillProcessor::ProcessChainSkill},
    {Above::SetDisplayDamageEnemies, [](bool on) { the<AttackManager>().DisplayDamageEnemies = on; }},
    {Above::InitAutoAttack, to<&AutoAttack::Init>},
    {handlerOf(PacketCode::DARK_RAVEN_ATTACK), DarkRaven::HandleAttack},
    {handlerOf(PacketCode::AUTOATTACK_DATA), to<&AutoAttack::HandleData>},
    {handlerOf(PacketCode::AUTOATTACK_STATE), to<&AutoAttack::HandleState>},
    {handlerOf(PacketCode::AUTO_ATTACK_MANAGER), to<&AutoAttack::HandleManager>},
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
    {handlerOf(PacketCode::ITEM_NOTIFICATION), UILootNotification::HandleItem},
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
static void showParty() {
  if (auto* panel = UIParty::Instance()) panel->Refresh();
}
[[maybe_unused]] static const ConnectedEnds social = {
    {Above::InitChatManager, to<&ChatManager::Init>},
    {Above::UpdateChat, to<&ChatManager::Update>},
    {handlerOf(PacketCode::TALK), to<&ChatManager::HandleTalk>},
    {handlerOf(PacketCode::MESSAGE), to<&ChatManager::HandleChatMessage>},
    {Above::InitPartyManager, to<&PartyManager::Init>},
    {Above::PartyPanelJoin, showParty},
    {Above::PartyPanelLeave, showParty},
    {handlerOf(PacketCode::PARTY_REQUEST), to<&PartyManager::HandleRequest>},
    {handlerOf(PacketCode::PARTY_ANSWER), to<&PartyManager::HandleAnswer>},
    {handlerOf(PacketCode::PARTY_MEMBER_REMOVE), to<&PartyManager::HandleMemberRemove>},
    {handlerOf(PacketCode::PARTY_UPDATE_INFO), to<&PartyManager::HandleUpdateInfo>},
    {handlerOf(PacketCode::PARTY_UPDATE), to<&PartyManager::HandleUpdate>},
    {handlerOf(PacketCode::PARTY_POSITION), to<&PartyManager::HandlePosition>},
    {handlerOf(PacketCode::PARTY_LEAVE), [](InPacket&) { the<PartyManager>().HandleLeave(); }},
    {handlerOf(PacketCode::PARTY_LEADER_CHANGE), to<&PartyManager::HandleLeaderChange>},
    {handlerOf(PacketCode::PARTY_ITEM_LOOT), [](InPacket&) {}},  // has nothing to tell
    {handlerOf(PacketCode::PARTY_MOVE), to<&PartyManager::HandleMove>},
    {handlerOf(PacketCode::PARTY_ASSIST), to<&PartyManager::HandleAssist>},
    {handlerOf(PacketCode::PARTY_SUMMON), to<&PartyManager::HandleSummon>},
    {handlerOf(PacketCode::PARTY_ONQUEST), to<&PartyManager::HandleOnQuest>},
    {Above::InitGuildManager, to<&GuildManager::Init>},
    {handlerOf(PacketCode::GUILD_INFO), to<&GuildManager::HandleInfo>},
    {handlerOf(PacketCode::GUILD_VIEWPORT), to<&GuildManager::HandleViewport>},
    {handlerOf(PacketCode::GUILD_REMOVE), to<&GuildManager::HandleRemove>},
    {handlerOf(PacketCode::GUILD_JOIN), to<&GuildManager::HandleJoin>},
    {handlerOf(PacketCode::GUILD_HOSTILE_REQUEST), to<&GuildManager::HandleHostileRequest>},
    {handlerOf(PacketCode::GUILD_WAR_REQUEST), to<&GuildManager::HandleWarRequest>},
    {handlerOf(PacketCode::GUILD_WAR_STATE), to<&GuildManager::HandleWarState>},
    {handlerOf(PacketCode::GUILD_WAR_SCORE), to<&GuildManager::HandleWarScore>},
    {handlerOf(PacketCode::GUILD_ALLIANCE_JOIN), to<&GuildManager::HandleAllianceJoin>},
    {handlerOf(PacketCode::GUILD_ALLIANCE_JOIN_NOTIFY), to<&GuildManager::HandleAllianceJoinNotify>},
    {handlerOf(PacketCode::GUILD_ALLIANCE_REMOVE_NOTIFY), to<&GuildManager::HandleAllianceRemoveNotify>},
};
template <class T, auto f>
static constexpr auto inArena = [](auto&&... a) {
  if (auto* arena = T::Instance()) (arena->*f)(a...);
};
[[maybe_unused]] static const ConnectedEnds events = {
    {handlerOf(PacketCode::EVENT_TIME_MESSAGE), to<&EventManager::HandleTimeMessage>},
    {handlerOf(PacketCode::EVENT_STATE), to<&EventManager::HandleState>},
    {handlerOf(PacketCode::EVENT_NOTIFICATION), to<&EventManager::EventNotification>},
    {handlerOf(PacketCode::MINING_ZONE), to<&PandoraManager::HandleZone>},
    {handlerOf(PacketCode::MINING_STATUS), to<&PandoraManager::HandleStatus>},
    {Above::InitRedspire, inArena<Redspire, &Redspire::Init>},
    {Above::InitWildspire, inArena<Wildspire, &Wildspire::Init>},
    {handlerOf(PacketCode::EVENT_WILDSPIRE_KILLS), inArena<Wildspire, &Wildspire::HandleKills>},
    {handlerOf(PacketCode::EVENT_WILDSPIRE_ZONE), inArena<Wildspire, &Wildspire::HandleZone>},
    {handlerOf(PacketCode::EVENT_FIENDCOURT_FAIL), Fiendcourt::HandleFail},
    {Above::StartDoppelganger, UiRazevedarodaInformation::Begin},
    {Above::StopDoppelganger, UiRazevedarodaInformation::End},
    {handlerOf(PacketCode::BATTLE_SOCCER_REQUEST), BattleSoccer::HandleRequest},
    {handlerOf(PacketCode::BATTLE_SOCCER_START), BattleSoccer::HandleStart},
    {Above::InitCastleSiege, to<&CastleSiege::Init>},
    {handlerOf(PacketCode::CASTLE_SIEGE_STATE), to<&CastleSiege::HandleState>},
    {handlerOf(PacketCode::CASTLE_SIEGE_REMAIN_TIME), to<&CastleSiege::HandleRemainTime>},
    {handlerOf(PacketCode::CASTLE_SIEGE_PROGRESS), inArena<UICastleSiege, &UICastleSiege::UpdateProgress>},
    {handlerOf(PacketCode::CASTLE_SIEGE_SIDE), CastleSiege::HandleSide},
    {handlerOf(PacketCode::CASTLE_SIEGE_MESSAGE), [](InPacket&) {}},  // players see nothing of these three
    {handlerOf(PacketCode::CASTLE_SIEGE_HUNT_NPC), [](InPacket&) {}},
    {handlerOf(PacketCode::CASTLE_SIEGE_HUNT_ENABLED), [](InPacket&) {}},
    {handlerOf(PacketCode::CASTLE_SIEGE_SWITCH), inArena<UICastleSiege, &UICastleSiege::UpdateSwitch>},
    {handlerOf(PacketCode::CASTLE_SIEGE_CROWN), inArena<UICastleSiege, &UICastleSiege::UpdateCrown>},
    {handlerOf(PacketCode::CASTLE_SIEGE_CROWN_TIME), inArena<UICastleSiege, &UICastleSiege::UpdateCrownTime>},
    {handlerOf(PacketCode::CASTLE_SIEGE_CROWN_SHIELD), to<&CastleSiege::HandleCrownShield>},
    {handlerOf(PacketCode::CASTLE_SIEGE_EMBLEM), to<&CastleSiege::HandleEmblem>},
    {handlerOf(PacketCode::CASTLE_SIEGE_TOWER_ATTACK), CastleSiege::HandleTowerAttack},
    {handlerOf(PacketCode::CASTLE_SIEGE_MOVE_TO_EVENT), CastleSiege::HandleEnter},
    {Above::InitOstraWar, to<&OstraWar::Init>},
    {handlerOf(PacketCode::OSTRA_WAR_INFORMATION), to<&OstraWar::HandleInformation>},
    {handlerOf(PacketCode::OSTRA_WAR_GUILD_REGISTER), to<&OstraWar::HandleGuildRegister>},
    {handlerOf(PacketCode::OSTRA_WAR_GUILD_MEMBER_REGISTER), to<&OstraWar::HandleGuildMemberRegister>},
    {handlerOf(PacketCode::OSTRA_WAR_SIGN_OF_LORD_REGISTER), to<&OstraWar::HandleSignOfLordRegister>},
    {handlerOf(PacketCode::OSTRA_WAR_VIEW_GUILD_LIST), to<&OstraWar::HandleViewGuildList>},
    {handlerOf(PacketCode::OSTRA_WAR_VIEW_SELF_GUILD), to<&OstraWar::HandleViewSelfGuild>},
    {handlerOf(PacketCode::OSTRA_WAR_ENTER), [](InPacket&) {}},  // the player is moved, or stays
    {handlerOf(PacketCode::OSTRA_WAR_STATE), to<&OstraWar::HandleState>},
    {handlerOf(PacketCode::OSTRA_WAR_OBELISK_DATA), to<&OstraWar::HandleObeliskData>},
    {handlerOf(PacketCode::OSTRA_WAR_PEDESTAL_STATE), to<&OstraWar::HandlePedestalState>},
    {handlerOf(PacketCode::OSTRA_WAR_RESULT), to<&OstraWar::HandleResult>},
    {handlerOf(PacketCode::OSTRA_WAR_RESULT_SINGLE), to<&OstraWar::HandleResultSingle>},
    {handlerOf(PacketCode::OSTRA_WAR_OBELISK_STATE), to<&OstraWar::HandleObeliskState>},
    {handlerOf(PacketCode::OSTRA_WAR_OBELISK_GUILD_NAME), to<&OstraWar::HandleObeliskGuildName>},
    {handlerOf(PacketCode::OSTRA_WAR_GUILD_MASTER_POSITION), to<&OstraWar::HandleGuildMasterPosition>},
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
