#include "engine/render/material.h"

#include "engine/bundle/contents.h"

u32 Material::id(sv name) {
  static auto* ids = new std::map<std::string, u32, std::less<>>;  // names of properties, not state
  auto i = ids->find(name);
  if (i == ids->end()) i = ids->emplace(std::string(name), u32(ids->size() + 1)).first;
  return i->second;
}
template <class List>
static auto place(List& all, u32 id) {
  return std::lower_bound(all.begin(), all.end(), id, [](auto& p, u32 v) { return p.id < v; });
}
const Material::Value* Material::find(u32 id) const {
  auto i = place(properties, id);
  return i != properties.end() && i->id == id ? &i->value : nullptr;
}
void Material::set(u32 id, Value v) {
  auto i = place(properties, id);
  if (i == properties.end() || i->id != id) i = properties.insert(i, {id, {}});
  i->value = std::move(v);
  ++version;
}
void Material::setTexturePlace(u32 id, Vec2 scale, Vec2 offset) {
  auto i = place(properties, id);
  if (i == properties.end() || i->id != id) return;
  i->place = {scale.x, scale.y, offset.x, offset.y};
  ++version;
}
Vec4 Material::texturePlace(u32 id) const {
  auto i = place(properties, id);
  return i != properties.end() && i->id == id ? i->place : Vec4{1, 1, 0, 0};
}
std::shared_ptr<Material> Material::copy() const {
  auto m = std::make_shared<Material>();
  m->name = name;
  m->shader = shader;
  m->queue = queue;
  m->properties = properties;
  return m;
}
Material* Material::find(sv n) { return static_cast<Material*>(findAsset(n, EntryType::Material)); }
