#include "data/string_builder.h"

#include "engine/core/log.h"

void StringBuilderManager::AppendColor(const TextOrId& t, TextColor c) {
  builder() += str("<color=#", c.hex(false), ">", t.text, "</color>");
}

std::string StringBuilderManager::ToString(bool autoClean) {
  std::string text = builder();
  if (autoClean) Clear();
  return text;
}
