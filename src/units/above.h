// What units call of folders that do not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"
#include "engine/core/math.h"

class SceneObject;
struct GuildInfo;
struct Item;
struct SkillReaper;
struct WorldCreature;
struct WorldPlayer;
struct WorldUnit;

namespace Above {
inline OpenEnd<bool()> IsAttackButton{"AttackManager.IsAttackButton", "combat"};  // it is held
inline OpenEnd<void(u32 target, i32 kind, Vec3)> ProcessAttack{"AttackManager.ProcessAttack", "combat"};
inline OpenEnd<void()> StopFollowing{"AutoAttackProc.FollowingTarget = none", "combat"};
inline OpenEnd<void()> StopAutoAttack{"AutoAttack.StartStopAutoAttack(false)", "combat"};
inline OpenEnd<void(std::string text, u8 itemColor)> AddEventMessage{"ChatManager.AddEventMessage", "social"};
inline OpenEnd<void()> EndMining{"PandoraManager.EndMining", "events"};

inline OpenEnd<i32(WorldUnit*, u16 skill, i32 data)> GetAttackAnimation{"AttackManager.GetAttackAnimation", "combat"};
inline OpenEnd<void(u32 index, SceneObject*)> FollowItem{"AutoAttackProc.BeingFollowItem", "combat"};  // walks there and takes it
inline OpenEnd<bool(const Item&, f32 x, f32 z)> IsLootable{"AutoAttack.IsLootable", "combat"};
inline OpenEnd<bool(WorldCreature*)> IsCrownShielded{"CastleSiege.IsCrownAvailable, denied", "events"};

inline OpenEnd<void(Ref<SkillReaper>, i32)> PlayReaperAttack{"SkillReaper.PlayAttack", "combat"};
inline OpenEnd<void(SceneObject*, WorldUnit*)> AppearReaper{"SkillReaper.OnAppear", "combat"};  // becomes the unit's Reaper
inline OpenEnd<void(Ref<SkillReaper>)> DisappearReaper{"SkillReaper.OnDisappear", "combat"};
inline OpenEnd<bool(SceneObject*, SceneObject* target)> RunProjectile{"Projectile.Run", "combat"};  // false: it is none
inline OpenEnd<i32()> GetAttackSpeed{"CharacterManager.AttackSpeed", "character"};
inline OpenEnd<i32(u16)> GetMajesticAttackSpeed{"SkillTreeMajesticManager.GetAttackSpeed", "combat"};  // by skill
inline OpenEnd<i32(u16)> GetSkillTreeLevel{"SkillTreeManager.GetLevel", "combat"};
inline OpenEnd<void()> CheckSkillBinds{"SkillBindManager.UpdateState", "combat"};  // another weapon, other skills
inline OpenEnd<void(SceneObject*, u8)> SetModelElement{"ElementalMaterial.SetElementalAttribute", "combat"};

inline OpenEnd<bool(u32 unit)> IsPartyMember{"PartyManager.IsPartyMember", "social"};
inline OpenEnd<const GuildInfo*(u32 guild)> GetGuildInfo{"GuildManager.GetGuildInfo", "social"};
inline OpenEnd<void()> NotifyPlayerGuildIDChanged{"GuildManager.NotifyPlayerGuildIDChanged", "social"};
inline OpenEnd<void(u32 unit)> SetTargetFrame{"UITargetFrame.SetTarget", "character"};  // 0xFFFFFFFF hides it
inline OpenEnd<void(u32 unit, SceneObject*, i32 reach)> FollowNPC{"AutoAttackProc.BeingFollowNPC", "combat"};
inline OpenEnd<bool()> IsAutoAttack{"AutoAttack.IsAutoAttack", "combat"};
inline OpenEnd<bool(WorldUnit*)> IsAttackable{"AttackManager.IsAttackable", "combat"};
inline OpenEnd<i32()> GetAttackRange{"AttackManager.GetAttackRange", "combat"};
inline OpenEnd<bool()> IsCastleSiegeStarted{"CastleSiege.IsStarted", "events"};
inline OpenEnd<void(WorldPlayer*)> SetRedspireWeapon{"Redspire.SetWeapon", "events"};
inline OpenEnd<void(WorldUnit*)> ExplodeInWildspire{"Wildspire.Explode", "events"};
}  // namespace Above
