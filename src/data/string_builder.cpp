#include "data/string_builder.h"

#include "data/engine_extensions.h"

void StringBuilderManager::AppendColor(const TextOrId& t, TextColor c) { EngineExtensions::AppendColor(builder(), t.text, c); }

std::string StringBuilderManager::ToString(bool autoClean) {
  std::string text = builder();
  if (autoClean) Clear();
  return text;
}
