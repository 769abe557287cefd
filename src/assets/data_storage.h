// Small records that survive a restart, kept as JSON texts in the preferences. Fields are those of RECORD, by name.
//   RECORD(StoredServerId, id, mirror_id)
//   auto last = DataStorage::Read<StoredServerId>(DataStorageKey::StoredServer);
#pragma once
#include "engine/core/client.h"
#include "engine/core/fields.h"

ENUM(DataStorageKey, Language, Settings, StoredServer)

class DataStorage {
 public:
  template <Record T>
  static std::optional<T> Read(sv key) {  // none: nothing stored, or unreadable
    T record;
    if (!read(key, recordInfo(&record), &record)) return {};
    return record;
  }
  template <Record T>
  static std::optional<T> Read(DataStorageKey key) {
    return Read<T>(nameOf(key));
  }
  template <Record T>
  static bool Save(sv key, const T& record, bool flush) {
    return save(key, recordInfo(&record), &record, flush);
  }
  template <Record T>
  static bool Save(DataStorageKey key, const T& record, bool flush) {
    return Save(nameOf(key), record, flush);
  }
  static void Remove(DataStorageKey, bool flush);
  static bool Flush();  // false: the disk refused

 private:
  static bool read(sv key, const ClassInfo&, void* record);
  static bool save(sv key, const ClassInfo&, const void* record, bool flush);
};
