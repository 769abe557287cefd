// Short operations on scene objects, and texts with colour tags. Those on labels and graphics stand with the canvas.
#pragma once
#include "engine/core/object.h"

namespace EngineExtensions {

SceneObject* GetChild(const SceneObject*, sv name);  // direct children first, then below each in order
void DestroyChilds(SceneObject*);
void SetChildsActive(SceneObject*, bool);
void SetParticleColor(SceneObject*, Color, bool force);  // of all active systems; unforced, black ones stay black

// A copy of the template below the parent, by its component of type T; nothing is left when there is no such component.
template <class T>
T* CreateInstance(const SceneObject* source, SceneObject* parent) {
  if (!source) return nullptr;
  SceneObject* copy = copyTree(source, parent);
  T* component = copy->get<T>();
  if (!component) destroy(copy);
  return component;
}

std::string SetColorID(sv text, u8 itemColor);  // <color=#RRGGBB>text</color>
std::string SetColor(sv text, Color);           // the same with alpha
void AppendColor(std::string&, sv text, Color);
void AppendLineColor(std::string&, sv text, Color);
void AppendTextId(std::string&, i32 textId);
void AppendTextIdColor(std::string&, i32 textId, Color);
std::string SanitizeIsLetterOrDigit(sv);

// Lines "key: value" of a bundle's description.
std::string GetManifestValue(sv manifest, sv key);
inline std::string GetManifestHash(sv manifest) { return GetManifestValue(manifest, "Hash:"); }
inline std::string GetManifestCRC(sv manifest) { return GetManifestValue(manifest, "CRC:"); }

}  // namespace EngineExtensions
