// Records as JSON texts; fields are those of RECORD, by name. Keys that a record does not have are ignored.
#pragma once
#include "engine/core/fields.h"

std::string writeJson(const ClassInfo&, const void* record);
void readJson(sv text, const ClassInfo&, void* record);  // throws; the text of the exception holds nothing of what was read

template <Record T>
std::string toJson(const T& record) {
  return writeJson(recordInfo(&record), &record);
}
template <Record T>
T fromJson(sv text) {
  T record;
  readJson(text, recordInfo(&record), &record);
  return record;
}
