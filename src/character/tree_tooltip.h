// What the skill trees say of a skill, while it is written: parts with an empty line before each.
#pragma once
#include "data/composite_format.h"
#include "data/item_color.h"
#include "data/language.h"

namespace Database {
struct SkillInfo;
}

class TreeToolTip {
 public:
  static const std::string& SkillName(i32 skill) { return LanguageManager::GetText(LanguageFile::SkillName, skill); }
  static const std::string& ValueText(i32 skill) { return LanguageManager::GetText(LanguageFile::SkillTreeToolTip, skill); }
  static std::string Value(i32 skill, i32 formula, i32 level);  // what the skill gives at that level
  static bool IsLearned(i32 skill);
  static const Database::SkillInfo* MissingBase(const Database::SkillInfo&);  // the skill it derives from, unless learned

  void Line(sv text, Color = {});
  void Title(i32 skill, i32 level, i32 most, Color);
  void Part(sv text, Color = {});
  void Heading(i32 textId);
  void Values(i32 skill, i32 formula, i32 level, i32 next);  // at both levels; next -1: there is none
  template <class... A>
  void PartText(i32 textId, Color c, const A&... values) {
    Part(Filled(TextManager::GetText(textId), values...), c);
  }
  template <class... A>
  void Requirement(i32 textId, const A&... values) {
    PartText(textId, ItemColorType::GetColor(ItemColorType::LOW_LEVEL), values...);
  }
  template <class... A>
  static std::string Filled(sv text, const A&... values) {  // throws where the text is malformed
    std::string out;
    if (!appendFormat(out, text, std::array<FormatArgument, sizeof...(A)>{values...})) throwMalformed(text);
    return out;
  }
  // Runs a step; one that fails is reported and leaves the rest of the tooltip alone.
  void Step(sv where, sv data, const std::function<void()>&);

  std::string Take() { return std::move(_text); }

 private:
  [[noreturn]] static void throwMalformed(sv text);
  std::string _text;
};
