// Records as JSON texts; fields are those of RECORD, by name. Keys that a record does not have are ignored, and
// null says as little as a key that is missing.
#pragma once
#include "engine/core/fields.h"

std::string WriteJson(const ClassInfo&, const void* record);
void ReadJson(sv text, const ClassInfo&, void* record);  // throws; the text of the exception holds nothing of what was read

template <Record T>
std::string ToJson(const T& record) {
  return WriteJson(recordInfo(&record), &record);
}
template <Record T>
T FromJson(sv text) {
  T record;
  ReadJson(text, recordInfo(&record), &record);
  return record;
}
