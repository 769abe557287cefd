#include "engine/render/material.h"

#include <bit>

#include "engine/bundle/contents.h"
#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/render/shaders.h"
#include "engine/render/sprite.h"

u32 Material::id(sv name) {
  static auto* ids = new std::map<std::string, u32, std::less<>>;  // names of properties, not state
  auto i = ids->find(name);
  if (i == ids->end()) i = ids->emplace(std::string(name), u32(ids->size() + 1)).first;
  return i->second;
}

template <class List>
static auto placeOf(List& all, u32 id) {
  return std::lower_bound(all.begin(), all.end(), id, [](auto& p, u32 v) { return p.id < v; });
}
Material::Property& Material::at(u32 id) {
  auto i = placeOf(properties_, id);
  if (i == properties_.end() || i->id != id) {
    auto* p = shader_ ? shader_->find(id) : nullptr;
    i = properties_.insert(i, {id, p ? p->otherwise : Value()});
  }
  return *i;
}
const Material::Value* Material::find(u32 id) const {
  auto i = placeOf(properties_, id);
  if (i != properties_.end() && i->id == id) return &i->value;
  auto* p = shader_ ? shader_->find(id) : nullptr;
  return p ? &p->otherwise : nullptr;
}

void Material::setShader(sv name) {
  if (name == shaderName_) return;
  shaderName_ = name;
  shader_ = the<Shaders>().find(name);
  if (!shader_) log(Log::Warning, "material ", this->name, ": no shader \"", name, "\"");
  ++version;
}
bool Material::has(u32 id) const { return shader_ && shader_->find(id); }
void Material::set(u32 id, Value v) {
  Property& p = at(id);
  if (p.value == v) return;
  p.value = std::move(v);
  ++version;
}
void Material::setTexturePlace(u32 id, Vec2 scale, Vec2 offset) {
  at(id).place = {scale.x, scale.y, offset.x, offset.y};
  ++version;
}
Vec4 Material::texturePlace(u32 id) const {
  auto i = placeOf(properties_, id);
  return i != properties_.end() && i->id == id ? i->place : Vec4{1, 1, 0, 0};
}

void Material::take(u32 id, f32& out) const {
  if (auto* v = find(id)) {
    if (auto* f = std::get_if<f32>(v)) out = *f;
    else if (auto* i = std::get_if<i32>(v)) out = f32(*i);
  }
}
void Material::take(u32 id, i32& out) const {
  f32 f = 0;
  take(id, f);
  out = saturate<i32>(f);
}
void Material::take(u32 id, Vec4& out) const {
  if (auto* v = find(id)) {
    if (auto* f = std::get_if<Vec4>(v)) out = *f;
    else if (auto* c = std::get_if<Color>(v)) out = {c->r, c->g, c->b, c->a};
  }
}
void Material::take(u32 id, Color& out) const {
  Vec4 v{1, 1, 1, 1};
  take(id, v);
  out = {v.x, v.y, v.z, v.w};
}
void Material::take(u32 id, Ref<Texture>& out) const {
  auto* v = find(id);
  if (auto* t = v ? std::get_if<Ref<Texture>>(v) : nullptr) out = *t;
}

std::shared_ptr<Material> Material::copy() const {
  auto m = std::make_shared<Material>();
  m->name = name;
  m->queue = queue;
  m->shaderName_ = shaderName_;
  m->shader_ = shader_;
  m->properties_ = properties_;
  return m;
}
u64 Material::look() const {
  if (lookVersion_ == version) return look_;
  lookVersion_ = version;
  u64 h = 0xCBF29CE484222325;
  auto add = [&](u64 v) { h = (h ^ v) * 0x9E3779B97F4A7C15, h ^= h >> 29; };
  auto number = [&](f32 v) { add(std::bit_cast<u32>(v)); };
  auto vector = [&](const auto& v) {
    for (f32 f : std::bit_cast<std::array<f32, 4>>(v)) number(f);
  };
  add(std::hash<std::string>()(shaderName_));
  add(u64(queue));
  for (auto& p : properties_) {
    add(p.id);
    if (auto* f = std::get_if<f32>(&p.value)) number(*f);
    else if (auto* i = std::get_if<i32>(&p.value)) add(u64(*i));
    else if (auto* v = std::get_if<Vec4>(&p.value)) vector(*v);
    else if (auto* c = std::get_if<Color>(&p.value)) vector(*c);
    else if (auto* t = std::get_if<Ref<Texture>>(&p.value)) add(u64(t->slot) << 32 | t->generation), vector(p.place);
  }
  return look_ = h;
}

std::unique_ptr<Material> Material::read(sv text) {
  auto m = std::make_unique<Material>();
  for (sv line : split(text, '\n')) {
    if (line.starts_with("//")) continue;
    if (!m->shader_) {
      m->shaderName_ = line;
      m->shader_ = the<Shaders>().find(line);
      if (!m->shader_) throw std::runtime_error(str("no shader \"", line, "\""));
      continue;
    }
    auto w = split(line, ' ');
    sv value = trimmed(line.substr(w[0].size()));
    auto bad = [&] { return std::runtime_error(str("\"", line, "\" is no property of shader ", m->shaderName_)); };
    if (w[0] == "queue") {
      if (!parse(value, m->queue)) throw bad();
      continue;
    }
    auto* p = m->shader_->find(id(w[0]));
    if (!p) throw bad();
    Property& to = m->at(p->id);
    bool ok = std::visit(
        [&]<class T>(T& v) {
          if constexpr (std::is_same_v<T, Ref<Texture>>) {
            Vec2 scale, offset;
            if (w.size() == 6 && parse(str(w[2], " ", w[3]), scale) && parse(str(w[4], " ", w[5]), offset))
              to.place = {scale.x, scale.y, offset.x, offset.y};
            else if (w.size() != 2) return false;
            v = static_cast<Texture*>(findAsset(w[1], EntryType::Texture));
            return bool(v);
          } else {
            return parse(value, v);
          }
        },
        to.value);
    if (!ok) throw bad();
  }
  if (!m->shader_) throw std::runtime_error("names no shader");
  return m;
}

namespace {
struct PlainMaterials {  // the<PlainMaterials>()
  std::map<std::string, std::shared_ptr<Material>, std::less<>> all;
};
}  // namespace
Material* Material::plain(sv shader) {
  auto& all = the<PlainMaterials>().all;
  auto i = all.find(shader);
  if (i == all.end()) {
    i = all.emplace(std::string(shader), std::make_shared<Material>()).first;
    i->second->setShader(shader);
  }
  return i->second.get();
}

static const AssetMaker materials{EntryType::Material, [](const Bundle::Entry& e, Contents&) -> std::unique_ptr<Asset> {
                                    return Material::read({reinterpret_cast<const char*>(e.bytes.data()), e.bytes.size()});
                                  }};
Material* Material::find(sv n) {
  if (auto* m = static_cast<Material*>(findAsset(n, EntryType::Material))) return m;
  return the<Shaders>().find(n) ? plain(n) : nullptr;
}
