// What lower layers call of those above them, see assets/open_ends.h. ./test lists the ends that nobody has connected yet.
//   {Above::RemoveAllUnits, to<&ViewportManager::RemoveAllUnits>},
#include "app/above.h"
#include "app/audio_manager.h"
#include "app/feature_manager.h"
#include "app/live_setting_flag.h"
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/user_manager.h"
#include "character/windows/target_frame.h"
#include "combat/above.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "combat/class_companions.h"
#include "combat/effects/elements.h"
#include "combat/effects/projectile.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "data/above.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/language.h"
#include "events/battle_soccer.h"
#include "events/castle_siege.h"
#include "events/castle_siege_props.h"
#include "events/event_manager.h"
#include "events/fiendcourt.h"
#include "events/ostra_war.h"
#include "events/pandora.h"
#include "events/redspire.h"
#include "events/wildspire.h"
#include "events/windows/castle_siege.h"
#include "events/windows/razevedaroda.h"
#include "items/above.h"
#include "items/inventory.h"
#include "items/item_packets.h"
#include "items/windows/loot_notification.h"
#include "login/character_world.h"
#include "login/name_generator.h"
#include "login/social_login.h"
#include "login/windows/account_wait.h"
#include "map/above.h"
#include "map/gate_manager.h"
#include "map/mini_map_manager.h"
#include "map/rest_spot.h"
#include "map/world_manager.h"
#include "market/windows/vendor.h"
#include "net/above.h"
#include "net/logger.h"
#include "net/sender.h"
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "social/windows/party.h"
#include "ui/above.h"
#include "ui/popup.h"
#include "units/above.h"
#include "units/equipment.h"
#include "units/loot_manager.h"
#include "units/monster_manager.h"
#include "units/npc_manager.h"
#include "units/object_interactable.h"
#include "units/pet_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"
#include "units/worn_items.h"
#include "upgrade/fyrl_manager.h"

// Nothing here reads these tables by name; they are there for what their construction does. The
// lambdas fetch their manager when they are called and not when the table is built, so building it
// creates none of those managers. A lambda also serves where an end reads or sets a plain field,
// for which there is no function to name.
[[maybe_unused]] static const ConnectedEnds data = {
    {Above::GetRandomTip, TipManager::GetRandomTip},
    {Above::CurrentSystemLanguage, [] { return the<LanguageManager>().CurrentSystemLanguage; }},
};
// LogException takes a flag between the two texts; the lambda fixes it to true, so callers below
// pass just the place and the data.
[[maybe_unused]] static const ConnectedEnds net = {
    {Above::ReportException, [](sv where, sv data) { Logger::LogException(where, true, data); }},
    {Above::SendLanguage, Sender::SendLanguage},
};
[[maybe_unused]] static const ConnectedEnds app = {
    {Above::SendChatFlags, LiveSettingFlag::SendFlags},
    {Above::PlayClip,
     [](const std::string& clip) {
       // Without an AudioManager instance the clip is dropped silently.
       if (auto* audio = AudioManager::Instance()) audio->PlayForce(clip);
     }},
};
// These are static functions, so they are named directly and need no object to be found first.
[[maybe_unused]] static const ConnectedEnds login = {
    {Above::CreateUserMetadata, FakeBrowser::CreateUserMetadata},
    {Above::ElementSprite, VYR_CharacterWorld::GetElementalAttributeSprite},
    {Above::UpdateWaitState, UIAccountWait::UpdateState},
};
// GetSkillLevel and GetSkillTreeLevel both lead to SkillTreeManager::GetLevel, so a change there
// reaches the callers of both. EnterWorld leads to EnterWorldAgain, not to a function of its own
// name.
[[maybe_unused]] static const ConnectedEnds character = {
    {Above::InitCharacterManager, to<&CharacterManager::Init>},
    {Above::InitUserManager, to<&UserManager::Init>},
    {Above::IsClassAllowed, [](i32 classId) { return the<CharacterManager>().IsClassAllowed(classId); }},
    {Above::SetMovementType, to<&CharacterManager::SetMovementType>},
    {Above::SetUserIndex, [](u32 index) { the<UserManager>().Index = index; }},
    {Above::UserID, [] { return the<UserManager>().ID; }},
    {Above::EnterWorld, to<&UserManager::EnterWorldAgain>},
    {Above::HasSkill, [](i32 skill) { return the<SkillTreeManager>().HasSkill(skill); }},
    {Above::GetSkillLevel, to<&SkillTreeManager::GetLevel>},
    {Above::GetSkillTreeLevel, to<&SkillTreeManager::GetLevel>},
    {Above::GetSkillValue, to<&SkillTreeManager::GetValue>},
    {Above::HasCooldownRemoved, to<&SkillTreeMajesticManager::HasCooldownRemoved>},
    {Above::GetMajesticAttackSpeed, to<&SkillTreeMajesticManager::GetAttackSpeed>},
    {Above::SetDisplayExperience, [](bool shown) { the<UserManager>().IsDisplayExperience = shown; }},
    {Above::UpdatePotionBind, to<&CharacterManager::UpdatePotionBind>},
    {Above::GetAttackSpeed, [] { return the<CharacterManager>().AttackSpeed; }},
    {Above::SetTargetFrame,
     [](u32 unit) {
       // The frame may not exist at the moment; the change of target is then ignored here.
       if (auto* frame = UITargetFrame::Instance()) frame->UpdateTarget(unit);
     }},
};
// Makes a callable from a member function of AutoAttackProc. It looks the instance up at each call
// and does nothing when there is none, so lower layers need not know whether one exists. It
// returns nothing, and therefore suits only ends that expect no result. Arguments are taken by
// value.
template <auto f>
static constexpr auto walking = [](auto... a) {
  if (auto* proc = AutoAttackProc::Instance()) (proc->*f)(a...);
};
// Several entries reshape the call. ProcessAttack ignores the unit and the number it is given and
// uses the selected skill at the position. GetAttackAnimation turns its last number into a bool,
// so 0 is false and 2 is true. IsAttackable passes a null unit on as a null player. FollowRest
// spells out 0.f and false because default arguments do not apply through a member pointer; it
// also reads rest->object before the instance is checked, so rest must not be null even when
// nobody is walking.
[[maybe_unused]] static const ConnectedEnds combat = {
    {Above::CheckSkillBinds, to<&SkillManager::SkillBindState>},
    {Above::RunProjectile, Projectile::RunAt},
    {Above::SetModelElement, ElementalMaterial::SetModelElement},
    {Above::SetDisplayDamageEnemies, [](bool on) { the<AttackManager>().DisplayDamageEnemies = on; }},
    {Above::IsAttackButton, [] { return the<AttackManager>().IsAttackButton(); }},
    {Above::ProcessAttack, [](u32, i32, Vec3 at) { the<AttackManager>().UseSelectedSkill(at); }},
    {Above::GetAttackAnimation,
     [](WorldUnit* unit, u16 skill, i32 data) { return AttackManager::GetAttackAnimation(unit, skill, data != 0); }},
    {Above::IsAttackable, [](WorldUnit* unit) { return the<AttackManager>().IsAttackable(unit ? unit->ToPlayer() : nullptr); }},
    {Above::GetAttackRange, [] { return the<AttackManager>().GetAttackRange(); }},
    {Above::StopArrowReload, [] { the<AttackManager>().IsArrowBoltReload = false; }},
    {Above::FollowItem, walking<&AutoAttackProc::BeingFollowItem>},
    {Above::FollowNPC, walking<&AutoAttackProc::BeingFollowNPC>},
    {Above::FollowRest, [](AI_Rest* rest) { walking<&AutoAttackProc::BeingFollowRest>(rest, rest->object, 0.f, false); }},
    {Above::StopFollowing, walking<&AutoAttackProc::StopFollowing>},
    {Above::InitAutoAttack, to<&AutoAttack::Init>},
    {Above::IsAutoAttack, [] { return the<AutoAttack>().IsAutoAttack; }},
    {Above::StopAutoAttack, [] { the<AutoAttack>().StartStopAutoAttack(false); }},
    {Above::IsLootable, [](const Item& i, f32 x, f32 z) { return the<AutoAttack>().IsLootable(i, x, z); }},
    {Above::AutoRepairPercent, [] { return the<AutoAttack>().AutoRepairPercent; }},
    {Above::AppearReaper, SkillReaper::Appear},
    {Above::DisappearReaper, [](Ref<SkillReaper> r) { r->OnDisappear(); }},
    {Above::PlayReaperAttack, [](Ref<SkillReaper> r, i32 kind) { r->PlayAttack(kind); }},
};
// The same name twice: the left one is the end that lower layers call, the right one the function
// outside Above that answers it.
[[maybe_unused]] static const ConnectedEnds items = {
    {Above::VendorType, VendorType},
};
[[maybe_unused]] static const ConnectedEnds upgrade = {
    {Above::AutoRepairCompanions, to<&FyrlManager::AutoRepair>},
};
// Init works on the manager object and goes through to<>; the other two are static and can be
// named as they are.
[[maybe_unused]] static const ConnectedEnds map = {
    {Above::InitWorldManager, to<&WorldManager::Init>},
    {Above::GetDisplayWorld, WorldManager::GetDisplayWorld},
    {Above::StartServerMove, WorldManager::StartServerMove},
};
// The text comes by value and is moved on, which spares a second copy.
[[maybe_unused]] static const ConnectedEnds ui = {
    {Above::ShowSimplePopUp, [](i32 title, std::string content) { UIPopUpManager::Show(title, std::move(content)); }},
};
// Gives the map a copy of the member's world and position, so it holds no pointer into the party
// list. A unit that is not in the party gives nullopt, which keeps it apart from a member who
// stands at 0, 0.
static std::optional<MapPartyMember> placeOfMember(u32 unit) {
  auto* m = the<PartyManager>().FindMember(unit);
  return m ? std::optional(MapPartyMember{m->World, m->X, m->Y}) : std::nullopt;
}
// Serves both joining and leaving: the panel is refreshed as a whole, so it need not be told who
// came or went. Without a panel there is nothing to do.
static void showParty() {
  if (auto* panel = UIParty::Instance()) panel->Refresh();
}
// AddEventMessage receives the colour as a byte and looks it up in ItemColorType here, so the
// lower layers need to know neither that table nor the chat's colour type.
[[maybe_unused]] static const ConnectedEnds social = {
    {Above::InitChatManager, to<&ChatManager::Init>},
    {Above::UpdateChat, to<&ChatManager::Update>},
    {Above::AddEventMessage,
     [](const std::string& text, u8 color) { the<ChatManager>().AddEventMessage(text, ItemColorType::GetColor(color)); }},
    {Above::InitPartyManager, to<&PartyManager::Init>},
    {Above::IsPartyMember, [](u32 unit) { return the<PartyManager>().IsPartyMember(unit); }},
    {Above::FindPartyMember, placeOfMember},
    {Above::PartyPanelJoin, showParty},
    {Above::PartyPanelLeave, showParty},
    {Above::InitGuildManager, to<&GuildManager::Init>},
    {Above::GetGuildInfo, [](u32 guild) { return the<GuildManager>().GetGuildInfo(guild); }},
    {Above::NotifyPlayerGuildIDChanged, to<&GuildManager::NotifyPlayerGuildIDChanged>},
};
// Like walking above, but for a class that is named too, since each arena has its own instance. A
// call that comes while that arena does not exist is dropped. Nothing is returned, so an end with
// a result needs its own lambda with a fallback, as WildspireState has.
template <class T, auto f>
static constexpr auto inArena = [](auto&&... a) {
  if (auto* arena = T::Instance()) (arena->*f)(a...);
};
// IsCrownShielded is the opposite of what CastleSiege answers: an available crown gives false, one
// that is not available gives true.
[[maybe_unused]] static const ConnectedEnds events = {
    {Above::RequestMining, to<&PandoraManager::RequestData>},
    {Above::EndMining, to<&PandoraManager::EndMining>},
    {Above::InitRedspire, inArena<Redspire, &Redspire::Init>},
    {Above::SetRedspireWeapon, inArena<Redspire, &Redspire::SetWeapon>},
    {Above::InitWildspire, inArena<Wildspire, &Wildspire::Init>},
    {Above::InitWildspireObjects, inArena<Wildspire, &Wildspire::InitObjects>},
    {Above::ExplodeInWildspire, inArena<Wildspire, &Wildspire::Explode>},
    {Above::WildspireState,
     [] {
       auto* arena = Wildspire::Instance();
       // Without an arena the caller still gets a valid state, NONE, and need not ask first
       // whether one exists.
       return arena ? arena->State : ArenaState::NONE;
     }},
    {Above::StartDoppelganger, UiRazevedarodaInformation::Begin},
    {Above::StopDoppelganger, UiRazevedarodaInformation::End},
    {Above::InitCastleSiege, to<&CastleSiege::Init>},
    {Above::IsCastleSiegeStarted, [] { return the<CastleSiege>().IsStarted; }},
    {Above::IsCrownShielded, [](WorldCreature* c) { return !the<CastleSiege>().IsCrownAvailable(c); }},
    {Above::ResetCastleSiegeProps, to<&AI_CastleSiegeManager::Reset>},
    {Above::InitOstraWar, to<&OstraWar::Init>},
    {Above::OstraWarState, to<&OstraWar::State>},
};
// Collects in one value what the lower layer needs about the player's own unit, so that it never
// touches the unit itself.
static PlayerSteps stepsOfMe() {
  auto* me = ViewportManager::GetPlayerMine();
  // There may be no own unit yet; the default value then goes back, without the leading true that
  // marks a player who is there.
  if (!me) return {};
  return {true, me->IsSwiming(), me->IsFlying(), MovementSound(me->GetMovementSound())};
}
// UpdateIndex, RemoveAllUnits and UpdateVisualEffect are static and named directly, while the
// entries with to<> name member functions. If one of them changes from static to member or back,
// its entry here has to change with it. SetDisplayZen only stores the flag in LootManager; this
// entry does not refresh loot that is already shown.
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
    {Above::GetPlayerSteps, stepsOfMe},
    {Above::UpdateItemVisualEffect, EquipmentManager::UpdateVisualEffect},
    {Above::InitMonsterManager, to<&MonsterManager::Init>},
    {Above::InitLootManager, to<&LootManager::Init>},
    {Above::RemoveAllLoot, to<&LootManager::RemoveAllLoot>},
    {Above::UpdateItemNameStatus, to<&LootManager::UpdateDisplayNameStatus>},
    {Above::SetDisplayZen, [](bool shown) { the<LootManager>().IsDisplayZen = shown; }},
    {Above::UpdateVisualEffectStatus, to<&VisualEffectManager::UpdateVisualEffectStatus>},
};
