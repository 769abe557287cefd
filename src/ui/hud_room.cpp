#include "ui/hud_room.h"

#include "engine/core/client.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/drawn_cells.h"

COMPONENT(BelowHud, Component, _width)
COMPONENT(KeepAbove, Component, _pieces)
COMPONENT(KeepPlaces, Component, _gap)

f32 HudRoom::aside(const Box2& box) {
  constexpr f32 kSide = 150;  // as far from the edge a column begins
  auto& canvases = the<Canvases>();
  const Vec2 all = canvases.size();
  f32 left = 0, right = all.x;
  for (auto& [name, piece] : canvases.hud) {
    const HudPlace* p = canvases.hudPlace(piece);
    if (!p || name == "question" || name == "warQuestion") continue;  // which nobody makes room for
    const Vec2 low = p->anchor.min * all + p->at - p->size * p->pivot, high = low + p->size;
    if (high.y <= box.min.y || low.y >= box.max.y) continue;
    if (p->anchor.max.x == 0 && low.x <= kSide) left = std::max(left, high.x);
    if (p->anchor.min.x == 1 && all.x - high.x <= kSide) right = std::min(right, low.x);
  }
  if (box.size().x > right - left) return (left + right) / 2 - box.center().x;
  return std::max(left - box.min.x, 0.f) + std::min(right - box.max.x, 0.f);
}

// ---- labels of the world ------------------------------------------------------------------------------------------
void BelowHud::Collect(SceneObject& o) {
  for (auto* c : o.components())
    if (auto* r = dynamic_cast<Renderer*>(c)) _parts.push_back(r);
  for (auto* child : o.children())
    if (child->active() && !child->get<BelowHud>()) Collect(*child);
}
static Vec2 extentOf(const Renderer& r) {
  if (auto* text = dynamic_cast<const WorldText*>(&r)) return text->text.empty() ? Vec2() : text->measured();
  if (auto* sprite = dynamic_cast<const SpriteRenderer*>(&r)) return sprite->size;
  return {1, 1};
}
void BelowHud::onLateFrame() {
  Camera* camera = the<Cameras>().main();
  if (!camera) return;
  auto onCanvas = [&](Vec3 p) {
    const Vec3 pixel = camera->pixelOf(p);
    return the<Canvases>().toUnits({pixel.x, pixel.y});
  };
  _parts.clear();
  Collect(*object);
  bool isFree = true;
  for (Renderer* r : _parts) {  // they face the camera
    const Vec2 half = extentOf(*r) * Vec2{_width / 2, 0.5f};
    if (!isFree || half == Vec2()) continue;
    const Mat4& place = r->object->world();
    const Vec2 a = onCanvas(place.point({-half.x, -half.y, 0})), b = onCanvas(place.point({half.x, half.y, 0}));
    isFree = !the<DrawnCells>().any({{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}});
  }
  for (Renderer* r : _parts) r->setEnabled(isFree);
}

// ---- pieces -------------------------------------------------------------------------------------------------------
void KeepAbove::onCreate() { _usual = Rect::of(object)->at.y; }
void KeepAbove::onLateFrame() {
  constexpr f32 kGap = 12;
  Rect& own = *Rect::of(object);
  auto boxOf = [](const Rect& r) {
    Vec2 corners[4];
    r.corners(corners);
    return Box2{corners[0], corners[2]};
  };
  Box2 usual = boxOf(own);
  const f32 moved = own.at.y - _usual;
  usual.min.y -= moved, usual.max.y -= moved;
  f32 up = 0;
  for (auto& piece : _pieces) {
    auto* canvas = piece && piece->object->activeInHierarchy() ? piece->object->get<Canvas>() : nullptr;
    if (!canvas || !canvas->enabled) continue;
    const Box2 taken = boxOf(*piece);
    if (taken.min.x < usual.max.x && usual.min.x < taken.max.x && usual.min.y + up < taken.max.y)
      up = taken.max.y + kGap - usual.min.y;
  }
  own.setAt({own.at.x, _usual + up});
}

void KeepPlaces::onLateFrame() {
  for (auto& taken : _places)
    if (taken && !taken->active()) taken = {};
  for (auto* o : object->children()) {
    if (!o->active() || std::ranges::find(_places, o, &Ref<SceneObject>::get) != _places.end()) continue;
    auto place = std::ranges::find_if(_places, [](auto& taken) { return !taken; });
    if (place == _places.end()) place = _places.emplace(place);
    *place = o;
    Rect& r = *Rect::of(o);
    r.setAnchor({{0, 0.5f}, {0, 0.5f}});
    r.setPivot({0, 0.5f});
    r.setAt({f32(place - _places.begin()) * (r.extent().x + _gap), 0});
  }
}
