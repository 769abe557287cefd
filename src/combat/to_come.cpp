// Bodies that have not been written yet. Whoever writes one takes it out here; the last one takes the file away.
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "data/language.h"

// ---- words
std::string SkillToolTipManager::Build(const Skill& s, bool, bool, i32, bool) {
  return LanguageManager::GetText(LanguageFile::SkillName, s.Id);
}
