// The kinds of text file; the name of a member is the name of its asset.
#pragma once
#include "engine/core/parse.h"

ENUM(LanguageFile, AchievementsConditions, BuffDescription, BuffName, CharacterStatToolTip, InGameShopSection, InGameShopPackage,
     ItemAttributesGroup, ItemEarringOption, ItemQueltOptionName, ItemExcellentToolTip, ItemGuardianEliteOption,
     ItemGuardianOption, ItemHarmonyToolTip, ItemHarmonyEnhancedToolTip, ItemKind1, ItemKind2, ItemKind3, ItemMasteryBonusToolTip,
     ItemName, ItemOptionToolTip, ItemPentagramOptionToolTip, ItemPVPOption, ItemSetOptionName, ItemSetOptionText,
     ItemSocketBonusToolTip, ItemSocketToolTip, ItemToolTipText, ItemWingsElementalOptionsToolTip, ItemWingsGradedOptionToolTip,
     JobQuestText, MixName, Monster, FyrlOptionToolTip, QuestTutorialToolTip, SkillFormulaToolTip, SkillName, SkillToolTip,
     SkillTreeToolTip, SkillUpgradeToolTip, StatAttributes, Text, VendorSections, VisualEffectName, WorldName, MinimapToolTip,
     Tutorial, SpecialRewardSection, Tournament)

inline constexpr size_t kLanguageFiles = size_t(LanguageFile::Tournament) + 1;
