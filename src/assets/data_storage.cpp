#include "assets/data_storage.h"

#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/platform/preferences.h"

using Json = nlohmann::ordered_json;

namespace {
template <class... T>
Json valueOf(const Kind* k, const void* v) {
  Json j;
  if (!((k == kindOf<T>() && (j = *static_cast<const T*>(v), true)) || ...))
    throw std::logic_error(str("a record cannot store ", k->name));
  return j;
}
Json toJson(const ClassInfo& c, void* record) {
  Json j = Json::object();
  for (auto& f : c.fields) {
    if (f.kind->how != Kind::How::Records) {
      j[f.name] = valueOf<std::string, bool, u8, u16, u32, i32, f32>(f.kind, f.in(record));
      continue;
    }
    Json& list = j[f.name] = Json::array();
    f.kind->each(f.in(record), [&](void* one) { list.push_back(toJson(f.kind->record(), one)); });
  }
  return j;
}
void expect(bool fits, const Json& j) {
  if (!fits) throw std::runtime_error(str("unexpected ", j.dump()));
}
void fromJson(const Json& j, const ClassInfo& c, void* record) {
  expect(j.is_object(), j);
  for (auto& f : c.fields) {
    if (!j.contains(f.name)) continue;
    const Json& v = j.at(f.name);
    if (f.kind->how != Kind::How::Records) {
      expect(f.kind->parse(f.in(record), v.is_string() ? v.get<std::string>() : v.dump()), v);
      continue;
    }
    expect(v.is_array(), v);
    for (auto& one : v)
      if (one.is_object()) fromJson(one, f.kind->record(), f.kind->append(f.in(record)));
  }
}
}  // namespace

bool DataStorage::read(sv key, const ClassInfo& c, void* record) {
  std::string text = the<Preferences>().text(key);
  if (text.empty()) return false;
  try {
    fromJson(Json::parse(text), c, record);
    return true;
  } catch (const std::exception& e) {
    log(Log::Warning, "stored ", key, ": ", e.what());
    return false;
  }
}
bool DataStorage::save(sv key, const ClassInfo& c, const void* record, bool flush) {
  the<Preferences>().set(key, toJson(c, const_cast<void*>(record)).dump(-1, ' ', false, Json::error_handler_t::replace));
  return !flush || Flush();
}
void DataStorage::Remove(DataStorageKey key, bool flush) {
  the<Preferences>().remove(nameOf(key));
  if (flush) Flush();
}
bool DataStorage::Flush() { return the<Preferences>().save(); }
