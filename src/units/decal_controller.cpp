#include "units/decal_controller.h"

#include "data/utilities.h"
#include "map/world_data.h"
#include "map/world_manager.h"

COMPONENT(DecalController, Component, _decalObj, _decalQuad, _isOpacity, _opacityRange, _opacityDuration)

namespace {
Material* materialWith(const Ref<Renderer>& r, u32 property) {
  Material* m = r ? r->own() : nullptr;
  return m && m->has(property) ? m : nullptr;
}
bool isShown(const Ref<Renderer>& r) { return r && r->object->activeInHierarchy(); }
}  // namespace

void DecalController::SetColor(Color c) {
  if (auto* m = materialWith(_decalObj, ShaderProperty::Color)) m->set(ShaderProperty::Color, c);
  if (auto* m = materialWith(_decalQuad, ShaderProperty::BaseColor)) m->set(ShaderProperty::BaseColor, c);
}
void DecalController::LoadMapFinished(u16 map) {
  bool flies = WorldData::IsFlyZone(map);
  if (_decalObj) _decalObj->object->setActive(!flies);
  if (_decalQuad) _decalQuad->object->setActive(flies);
}
void DecalController::onEnable() {
  LoadMapFinished(WorldManager::World());
  the<WorldManager>().OnLoadMapFinished.on(this, &DecalController::LoadMapFinished);
  if (_isOpacity) start(UpdateOpacityC());
}
void DecalController::onDisable() {
  the<WorldManager>().OnLoadMapFinished.off(this);
  _tween.stop();
  stopRoutines();
}

Routine DecalController::UpdateOpacityC() {
  for (bool rises = true;; rises = !rises) {
    Tween t{.seconds = std::max(_opacityDuration, 0.01f)};
    if (auto* m = isShown(_decalObj) ? materialWith(_decalObj, ShaderProperty::Opacity) : nullptr) {
      t.from = m->get<f32>(ShaderProperty::Opacity);
      t.changed = [mark = Ref<Material>(m)](f32 v) {
        if (mark) mark->set(ShaderProperty::Opacity, v);
      };
    } else if (m = isShown(_decalQuad) ? materialWith(_decalQuad, ShaderProperty::BaseColor) : nullptr; m) {
      t.from = m->get<Color>(ShaderProperty::BaseColor).a;
      t.changed = [mark = Ref<Material>(m)](f32 v) {
        if (mark) mark->set(ShaderProperty::BaseColor, mark->get<Color>(ShaderProperty::BaseColor).withAlpha(v));
      };
    } else {
      co_return;
    }
    t.to = rises ? _opacityRange.y : _opacityRange.x;
    _tween.start(*this, std::move(t));
    co_await until([this] { return !_tween.running(); });
  }
}
