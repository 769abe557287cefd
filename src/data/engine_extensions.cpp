#include "data/engine_extensions.h"

#include "data/item_color.h"
#include "data/language.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "engine/render/particles.h"

namespace EngineExtensions {

SceneObject* GetChild(const SceneObject* o, sv name) {
  for (auto* child : o->children())
    if (child->name == name) return child;
  for (auto* child : o->children())
    if (auto* found = GetChild(child, name)) return found;
  return nullptr;
}
void DestroyChilds(SceneObject* o) {
  for (auto* child : std::vector(o->children())) destroy(child);
}
void SetChildsActive(SceneObject* o, bool active) {
  std::vector<Ref<SceneObject>> children(o->children().begin(), o->children().end());  // a hook may change them
  for (auto& child : children)
    if (child) child->setActive(active);
}
void SetParticleColor(SceneObject* o, Color c, bool force) {
  std::vector<ParticleSystem*> all;
  o->all(all);
  for (auto* p : all)
    if (Color now = p->startColor; force || now.r != 0 || now.g != 0 || now.b != 0) p->startColor = c;
}

static void appendTagged(std::string& s, sv text, sv hex) { s += str("<color=#", hex, ">", text, "</color>"); }

std::string SetColorID(sv text, u8 itemColor) {
  std::string s;
  appendTagged(s, text, ItemColorType::GetColorString(itemColor));
  return s;
}
std::string SetColor(sv text, Color c) {
  std::string s;
  appendTagged(s, text, c.hex(true));
  return s;
}
void AppendColor(std::string& s, sv text, Color c) { appendTagged(s, text, c.hex(false)); }
void AppendLineColor(std::string& s, sv text, Color c) {
  AppendColor(s, text, c);
  s += '\n';
}
void AppendTextId(std::string& s, i32 textId) { s += TextManager::GetText(textId) + "\n"; }
void AppendTextIdColor(std::string& s, i32 textId, Color c) { AppendLineColor(s, TextManager::GetText(textId), c); }

std::string SanitizeIsLetterOrDigit(sv s) {
  std::string kept;
  while (!s.empty())
    if (char32_t c = takeCharacter(s); isLetterOrDigit(c)) appendCharacter(kept, c);
  return kept;
}

std::string GetManifestValue(sv manifest, sv key) {
  for (sv line : split(manifest, '\n'))
    if (line.starts_with(key)) return std::string(line.substr(std::min(key.size() + 1, line.size())));
  return {};
}

}  // namespace EngineExtensions
