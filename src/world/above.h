// What units call of what does not exist yet, see assets/open_ends.h.
#pragma once
#include "assets/open_ends.h"

class SceneObject;
struct Name3D;
struct OnObjectDestroy;
struct SkillReaper;
struct WorldUnit;

namespace Above {
inline OpenEnd<u16(u16)> GetCreatureModel{"MonsterManager.GetModel", "world"};
inline OpenEnd<void(SceneObject*, WorldUnit*)> SetCompanionUnit{"GuardianItem.SetUnit", "world"};  // the raven's too
inline OpenEnd<void(Ref<SkillReaper>, i32)> PlayReaperAttack{"SkillReaper.PlayAttack", "combat"};
inline OpenEnd<void(Ref<SkillReaper>, WorldUnit*)> AppearReaper{"SkillReaper.OnAppear", "combat"};
inline OpenEnd<i32()> GetAttackSpeed{"CharacterManager.AttackSpeed", "character"};
inline OpenEnd<i32(u16)> GetMajesticAttackSpeed{"SkillTreeMajesticManager.GetAttackSpeed", "combat"};  // by skill
inline OpenEnd<i32(u16)> GetSkillTreeLevel{"SkillTreeManager.GetLevel", "combat"};
inline OpenEnd<void(SceneObject*, u8)> SetModelElement{"ElementalMaterial.SetElementalAttribute", "combat"};
inline OpenEnd<void(Ref<Name3D>, u8)> SetNameElement{"Name3D.SetElementalAttribute", "world"};
inline OpenEnd<void(Ref<OnObjectDestroy>)> SpawnDeathEffects{"OnObjectDestroy.OnDestroyObject", "world"};
}  // namespace Above
