#include "engine/core/fields.h"

#include <typeindex>

#include "engine/core/log.h"

namespace {
struct Classes {
  std::unordered_map<sv, std::unique_ptr<ClassInfo>> byName;
  std::unordered_map<std::type_index, ClassInfo*> byType;
};
Classes& classes() {
  static auto* c = new Classes;  // classes register before main
  return *c;
}
}  // namespace

ClassInfo& registerClass(ClassInfo c) {
  auto& all = classes();
  auto& place = all.byName[c.name];
  if (place) {
    std::fprintf(stderr, "two components are called %s\n", c.name);
    std::abort();
  }
  place = std::make_unique<ClassInfo>(std::move(c));
  all.byType[*place->type] = place.get();
  return *place;
}

const ClassInfo* classNamed(sv name) {
  auto i = classes().byName.find(name);
  if (i == classes().byName.end()) return nullptr;
  ClassInfo& c = *i->second;
  if (c.ready) return &c;
  c.ready = true;
  if (auto* b = classNamed(c.base)) c.fields = b->fields, c.ops = b->ops;
  c.list(c);
  auto sorted = c.fields;
  std::sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return a.offset < b.offset; });
  for (auto& f : sorted) {
    if (!f.kind->plain) c.rest.push_back(f);
    else if (!c.plain.empty() && c.plain.back().offset + c.plain.back().size == f.offset) c.plain.back().size += f.kind->size;
    else c.plain.push_back({f.offset, f.kind->size});
  }
  return &c;
}

const ClassInfo* classOf(const std::type_info& t) {
  auto i = classes().byType.find(t);
  return i == classes().byType.end() ? nullptr : classNamed(i->second->name);
}

std::vector<std::string> classNames() {
  std::vector<std::string> names;
  for (auto& [name, c] : classes().byName) names.emplace_back(name);
  std::sort(names.begin(), names.end());
  return names;
}

void ClassInfo::addField(const char* n, u32 offset, const Kind* k) { fields.push_back({n, offset, k}); }
void ClassInfo::addOp(const char* n, std::initializer_list<const Kind*> p,
                      void (*call)(const Op&, Component*, const void* const*), const void* function) {
  Op o{n, p, call, {}};
  std::memcpy(o.function, function, sizeof o.function);
  ops.push_back(std::move(o));
}
template <class List>
static auto* named(const List& list, sv name) {  // the last one: a derived class may list a name again
  for (auto i = list.rbegin(); i != list.rend(); ++i)
    if (name == i->name) return &*i;
  return static_cast<decltype(&*list.rbegin())>(nullptr);
}
const Field* ClassInfo::field(sv n) const { return named(fields, n); }
const Op* ClassInfo::op(sv n) const { return named(ops, n); }
bool ClassInfo::derivesFrom(const ClassInfo& from) const {
  for (auto* i = classNamed(base); i; i = classNamed(i->base))
    if (i == &from) return true;
  return false;
}
