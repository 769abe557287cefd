/*
 * Turns records into JSON texts under a preferences key and back; a text that cannot be read is
 * logged and counts as nothing stored.
 */
#include "assets/data_storage.h"

#include "assets/json.h"
#include "engine/core/log.h"
#include "engine/platform/preferences.h"

// A failure can leave the record half filled, so Read hands it out only on true.
bool DataStorage::read(sv key, const ClassInfo& c, void* record) {
  std::string text = the<Preferences>().text(key);
  if (text.empty()) return false;
  try {
    ReadJson(text, c, record);
    return true;
  } catch (const std::exception& e) {
    log(Log::Warning, "stored ", key, ": ", e.what());
    return false;
  }
}
bool DataStorage::save(sv key, const ClassInfo& c, const void* record, bool flush) {
  the<Preferences>().set(key, WriteJson(c, record));
  // Without flush, true says nothing about the disk.
  return !flush || Flush();
}
void DataStorage::Remove(DataStorageKey key, bool flush) {
  the<Preferences>().remove(nameOf(key));
  if (flush) Flush();
}
bool DataStorage::Flush() { return the<Preferences>().save(); }
