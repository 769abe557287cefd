#include "map/map_environment.h"

#include "app/gameplay_settings.h"
#include "data/settings.h"

CONTENT_COMPONENT(MapEnvironmentManager, Component, _updatePositionEvent, _insideRoofEvent, _templates)

void MapEnvironmentManager::onCreate() {
  for (auto& t : _templates)
    if (t && t->root) _effects.push_back(t->make(object));
  _insideRoofEvent->OnEventRaised.on(this, &MapEnvironmentManager::HandleInsideRoof);
  _updatePositionEvent->OnEventRaised.on(this, [this](Vec2 p) { HandleUpdatePosition(p.x, p.y); });
  the<GameplaySettingsEvents>().OnMapEnvironmentState.on(this, &MapEnvironmentManager::HandleState);
  HandleState(SettingsManager::GetBool(SettingId::MapEnvironmentDisplay));
}
void MapEnvironmentManager::HandleState(bool on) {
  if (on == _isEnabled) return;
  _isEnabled = on;
  UpdateState();
}
void MapEnvironmentManager::HandleInsideRoof(bool inside) {
  _isInsideRoof = inside;
  UpdateState();
}
void MapEnvironmentManager::UpdateState() {
  for (auto& e : _effects)
    if (e) e->setActive(_isEnabled && !_isInsideRoof);
}
void MapEnvironmentManager::HandleUpdatePosition(f32 x, f32 z) {
  for (auto& e : _effects)
    if (e) e->setPosition({x, 0, z});
}
