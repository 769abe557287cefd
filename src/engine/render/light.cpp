#include "engine/render/light.h"

#include "engine/core/client.h"

CONTENT_COMPONENT(MapLight, Component, toSun, sun, sky, bounce, rim, fill, fog, sunPower, skyPower, bouncePower, rimPower,
                  fillPower, fogPower, fogNear, fogFar, mistFull, mistGone, clouds, glow, vignette)
CONTENT_COMPONENT(Lamp, Component, color, power, reach)

void MapLight::onEnable() { the<Lights>().maps_.push_back(this); }
void MapLight::onDisable() { std::erase(the<Lights>().maps_, this); }
void Lamp::onEnable() { the<Lights>().lamps_.push_back(this); }
void Lamp::onDisable() { std::erase(the<Lights>().lamps_, this); }

const MapLight& Lights::map() const { return maps_.empty() ? usual_ : *maps_.back(); }

Lights::Lights() { window_.sunPower = 3.6f, window_.skyPower = 1.1f, window_.bouncePower = 0.8f; }
NearLamps Lights::at(Vec3 p) const {
  NearLamps n;
  for (auto* lamp : lamps_) {
    Vec3 way = lamp->object->position() - p;
    f32 far = length(way);
    if (far >= lamp->reach) continue;
    f32 strength = (1 - far / lamp->reach) * (1 - far / lamp->reach);
    n.light += linear(lamp->color) * (lamp->power * strength);
    n.from += way * (strength / std::max(far, 1e-4f));
  }
  n.from = n.from == Vec3{} ? Vec3{0, 1, 0} : normalized(n.from);
  return n;
}

Vec3 linear(Color c) {
  auto one = [](f32 v) { return v * v * (0.3f * v + 0.7f); };
  return {one(c.r), one(c.g), one(c.b)};
}
