#include "character/tree_tooltip.h"

#include "combat/skill_manager.h"
#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/formula.h"
#include "engine/core/log.h"
#include "net/logger.h"

static constexpr i32 kTreeFormulas = 3;

std::string TreeToolTip::Value(i32 skill, i32 formula, i32 level) {
  const std::string& text = ValueText(skill);
  if (text.find("{0:0}") != text.npos) return Filled(text, FormulaManager::GetValueInt(kTreeFormulas, formula, level));
  return Filled(text, FormulaManager::GetValue(kTreeFormulas, formula, level));
}
bool TreeToolTip::IsLearned(i32 skill) {
  auto* known = the<SkillManager>().GetSkill(skill);
  return known && known->Learned;
}
const Database::SkillInfo* TreeToolTip::MissingBase(const Database::SkillInfo& skill) {
  auto* base = DatabaseManager::GetSkillInfo(skill.BaseID);
  return base && !IsLearned(base->ID) ? base : nullptr;
}

void TreeToolTip::Line(sv text, Color c) {
  if (text.empty() || c == Color()) _text += text, _text += '\n';
  else EngineExtensions::AppendLineColor(_text, text, c);
}
void TreeToolTip::Title(i32 skill, i32 level, i32 most, Color c) {
  Line(formatted("{0} ({1}/{2})", SkillName(skill), level, most), c);
}
void TreeToolTip::Part(sv text, Color c) {
  Line("");
  Line(text, c);
}
void TreeToolTip::Heading(i32 textId) { Part(TextManager::GetText(textId), colorOf(0xAF9887FF)); }

void TreeToolTip::Values(i32 skill, i32 formula, i32 level, i32 next) {
  if (ValueText(skill).empty()) return;
  if (level > 0) {
    Heading(765);
    Part(Value(skill, formula, level));
  }
  if (next >= 0) {
    Heading(766);
    Part(Value(skill, formula, next));
  }
}

void TreeToolTip::Step(sv where, sv data, const std::function<void()>& step) {
  try {
    step();
  } catch (const std::exception&) { Logger::LogException(where, true, data); }
}
void TreeToolTip::throwMalformed(sv text) { throw std::runtime_error(str("text that cannot be filled: ", text)); }
