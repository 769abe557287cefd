/*
 * Walks the field table of a record to build a JSON tree or to fill the record from one. Plain
 * fields go out as typed values and come back as text through the parser of their kind; lists of
 * records recurse through write and read.
 */
#include "assets/json.h"

#include <nlohmann/json.hpp>

#include "engine/core/log.h"

using Json = nlohmann::ordered_json;

namespace {
template <class... T>
Json valueOf(const Kind* k, const void* v) {
  Json j;
  // Tries the types in turn and stops at the first whose kind matches; the comma turns the
  // assignment into true. A kind outside the list throws.
  if (!((k == kindOf<T>() && (j = *static_cast<const T*>(v), true)) || ...))
    throw std::logic_error(str("a record cannot store ", k->name));
  return j;
}
Json write(const ClassInfo& c, void* record) {
  Json j = Json::object();
  for (auto& f : c.fields) {
    if (f.kind->how != Kind::How::Records) {
      j[f.name] = valueOf<std::string, bool, u8, u16, u32, i32, f32>(f.kind, f.in(record));
      continue;
    }
    Json& list = j[f.name] = Json::array();
    f.kind->each(f.in(record), [&](void* one) { list.push_back(write(f.kind->record(), one)); });
  }
  return j;
}
std::string textOf(const Json& v) {  // as templates write it: values of a list with spaces between them
  // Without the quotes that dump would add. The list [1,2,3] becomes "1 2 3 ".
  if (v.is_string()) return v.get<std::string>();
  if (!v.is_array()) return v.dump();
  std::string all;
  for (auto& one : v) all += textOf(one) + " ";
  return all;
}
void read(const Json& j, const ClassInfo& c, void* record) {
  if (!j.is_object()) throw std::runtime_error(str(c.name, " is no object"));
  for (auto& f : c.fields) {
    // The field keeps the value it had before, so defaults survive.
    if (!j.contains(f.name) || j.at(f.name).is_null()) continue;
    const Json& v = j.at(f.name);
    bool fits = f.kind->how == Kind::How::Records ? v.is_array() : f.kind->parse(f.in(record), textOf(v));
    if (!fits) throw std::runtime_error(str(c.name, ".", f.name, " has no fitting value"));
    if (f.kind->how != Kind::How::Records) continue;
    // Elements that are no objects are passed over and append nothing.
    for (auto& one : v)
      if (one.is_object()) read(one, f.kind->record(), f.kind->append(f.in(record)));
  }
}
}  // namespace

std::string WriteJson(const ClassInfo& c, const void* record) {
  // Invalid UTF-8 is replaced here; by default dump would throw. The cast is for the shared field
  // access, write changes nothing.
  return write(c, const_cast<void*>(record)).dump(-1, ' ', false, Json::error_handler_t::replace);
}
void ReadJson(sv text, const ClassInfo& c, void* record) {
  // Parsing without exceptions keeps the library's message, which can quote the input, out of
  // ours.
  Json j = Json::parse(text, nullptr, false);
  if (j.is_discarded()) throw std::runtime_error(str(c.name, " is no JSON"));
  read(j, c, record);
}
