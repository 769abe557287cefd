// A flat mesh laid onto the ground below it, and its pulse.
#include "data/utilities.h"
#include "engine/core/client.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderer.h"
#include "engine/ui/tween.h"
#include "map/map_editor.h"

namespace {
struct SimpleDecal : Component {
  f32 _height = 0.02f;           // above the ground
  bool _constantUpdate = false;  // also while it stands still
  bool _instantiateMaterial = false;
  bool _static = false;   // laid once
  bool _opacity = false;  // pulses; with a material of its own
  f32 _opacityTime = 1, _minAlpha = 0.5f, _maxAlpha = 1;

  void SetColor(Color c) {
    if (_material && _material->has(ShaderProperty::BaseColor)) _material->set(ShaderProperty::BaseColor, c);
  }
  void onCreate() override {
    auto* drawer = object->get<MeshRenderer>();
    if (!drawer || !drawer->mesh) return destroy(this);
    if (_instantiateMaterial) _material = drawer->own();
    _mesh = drawer->ownMesh();
  }
  void onEnable() override {
    if (!_mesh) return;
    _position = {};
    start(PlaceC());
    if (_opacity && _material) start(PulseC());
  }
  void onDisable() override {
    _tween.stop();
    stopRoutines();
  }

 private:
  bool HasMoved() const { return _constantUpdate || !(object->position() == _position); }

  Routine PlaceC() {
    if (_static) {
      Project();
      co_await nextFrame();  // whoever asked for it has placed it by now
      if (HasMoved()) Project();
      co_return;
    }
    for (;; co_await nextFrame())
      if (HasMoved()) Project();
  }
  void Project() {
    constexpr f32 kFrom = 10, kFar = 20;
    _position = object->position();
    const Mat4 &world = object->world(), back = world.inverse();
    for (Vertex& v : _mesh->data.vertices) {
      Vec3 at = world.point(v.position);
      auto hit = the<Colliders>().nearest({{at.x, kFrom, at.z}, {0, -1, 0}}, kFar, 1u << MapEditor::kTerrainLayer);
      if (hit) v.position = back.point(hit->point) + Vec3{0, _height, 0};
    }
    _mesh->data.measure();
    _mesh->changed();
  }
  Routine PulseC() {
    for (bool rises = true;; rises = !rises) {
      Tween t{.to = rises ? _maxAlpha : _minAlpha, .seconds = std::max(_opacityTime, 0.01f)};
      const u32 color = _material->has(ShaderProperty::Color) ? ShaderProperty::Color : ShaderProperty::BaseColor;
      t.from = _material->get<::Color>(color).a;
      t.changed = [this, color](f32 a) { _material->set(color, _material->get<::Color>(color).withAlpha(a)); };
      co_await _tween.start(*this, std::move(t));
    }
  }
  Ref<Mesh> _mesh;
  Ref<Material> _material;
  Vec3 _position;
  TweenRunner _tween;
};
CONTENT_COMPONENT(SimpleDecal, Component, _height, _constantUpdate, _instantiateMaterial, _static, _opacity, _opacityTime,
                  _minAlpha, _maxAlpha)
}  // namespace
