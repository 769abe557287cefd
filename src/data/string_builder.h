// The one builder in which interface texts are put together. It is empty whenever an assembly starts, and is emptied when the
// text is taken: StringBuilderManager::ToString(true).
#pragma once
#include "data/composite_format.h"
#include "data/item_color.h"
#include "data/language.h"

struct TextColor : Color {  // a colour, or the id of an item colour
  TextColor(Color c) : Color(c) {}
  TextColor(i32 itemColor) : Color(ItemColorType::GetColor(itemColor)) {}
};
struct TextOrId {  // a text, or the id of a general text
  std::string text;
  TextOrId(i32 id) : text(TextManager::GetText(id)) {}
  TextOrId(std::string t) : text(std::move(t)) {}
  TextOrId(sv t) : text(t) {}
  TextOrId(const char* t) : text(t) {}
};

class StringBuilderManager {
 public:
  static void Append(const TextOrId& t) { builder() += t.text; }
  static void AppendLine() { builder() += '\n'; }
  template <class... A>
  static void AppendFormat(const TextOrId& t, const A&... a) {
    builder() += formatted(t.text, a...);
  }
  static void AppendColor(const TextOrId&, TextColor);
  template <class... A>
  static void AppendFormatColor(const TextOrId& t, TextColor c, const A&... a) {
    AppendColor(formatted(t.text, a...), c);
  }
  template <class... A>
  static void AppendFormatColorSize(const TextOrId& t, TextColor c, f32 percent, const A&... a) {
    AppendColor(formatted("<size={0}%>{1}</size>", percent, formatted(t.text, a...)), c);
  }
  static void Clear() { builder().clear(); }
  static std::string ToString(bool autoClean);

 private:
  static std::string& builder() { return the<StringBuilderManager>()._text; }
  std::string _text;
};
