#include "combat/effects/elements.h"

#include "data/element_attribute.h"
#include "data/utilities.h"
#include "engine/render/particles.h"
#include "map/world_manager.h"

CONTENT_COMPONENT(ElementalMaterial, Component, Renderer, Data, _isMapObject)

void ElementalMaterial::onCreate() {
  if (_isMapObject) the<WorldManager>().OnLoadMapFinished.on(this, [this](u16) { onEnable(); });
}
void ElementalMaterial::onEnable() {
  if (_isMapObject) SetElementalAttribute(WorldManager::ElementalAttribute());
}
void ElementalMaterial::onDisable() {  // whoever gets it out of its pool finds it as it was made
  for (auto& d : Data) {
    size_t i = size_t(d.ID);
    if (Renderer && d.ID >= 0 && i < Renderer->materialCount())
      Renderer->setMaterial(i < Renderer->materials.size() ? Renderer->materials[i] : Ref<Material>(), i);
  }
}

void ElementalMaterial::SetElementalAttribute(u8 element) {
  if (!ElementAttributeType::Is(element) || !Renderer) return;
  for (auto& d : Data) {
    if (d.ID < 0 || size_t(d.ID) >= Renderer->materialCount()) continue;
    Material* m = Renderer->own(size_t(d.ID));
    if (!m) continue;
    if (element < d.Texture.size()) {
      for (u32 property : {ShaderProperty::BaseMap, ShaderProperty::MainTex})
        if (m->has(property)) m->set(property, d.Texture[element]);
    } else if (m->has(ShaderProperty::ElementColor)) {
      m->set(ShaderProperty::ElementColor, ElementAttributeType::GetColor(element));
    }
  }
}
void ElementalMaterial::SetModelElement(SceneObject* model, u8 element) {
  if (auto* tint = model ? model->inside<ElementalMaterial>(true) : nullptr) tint->SetElementalAttribute(element);
}

namespace {
struct ElementalParticle : Component {
  u8 _elementalAttribute = 0;
  Need<ParticleSystem> _particleSystem;
  void onCreate() override {
    Color& c = _particleSystem->startColor;
    c = ElementAttributeType::GetColor(_elementalAttribute).withAlpha(c.a);
  }
};
CONTENT_COMPONENT(ElementalParticle, Component, _elementalAttribute, _particleSystem)
}  // namespace
