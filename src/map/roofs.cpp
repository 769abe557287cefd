#include "map/roofs.h"

#include "engine/render/renderer.h"

CONTENT_COMPONENT(AI_Roof, Component, _createRoofEvent, _enableRoofEvent, _renderer)
CONTENT_COMPONENT(MapRoofManager, Component, _updatePositionEvent, _insideRoofEvent, _createRoofEvent, _enableRoofEvent)

void AI_Roof::onCreate() {
  if (!_renderer) _renderer = object->inside<MeshRenderer>(true);
  _createRoofEvent->RaiseEvent(this);
}
void AI_Roof::onEnable() { _enableRoofEvent->RaiseEvent(this); }
void AI_Roof::SetEnabled(bool on) {
  if (_renderer) _renderer->setEnabled(on);
}

void MapRoofManager::onCreate() {
  _updatePositionEvent->OnEventRaised.on(this, [this](Vec2 p) { HandleUpdateCoordinate(p.x, p.y); });
  _createRoofEvent->OnEventRaised.on(this, [this](Ref<AI_Roof> r) { HandleAddRoof(r.get()); });
  _enableRoofEvent->OnEventRaised.on(this, [this](Ref<AI_Roof> r) { HandleEnableRoof(r.get()); });
}
void MapRoofManager::onFirstFrame() { _insideRoofEvent->RaiseEvent(_currentState == RoofState::HIDE); }

void MapRoofManager::HandleAddRoof(AI_Roof* roof) {
  if (!roof) return;
  std::erase_if(_roofs, [](auto& r) { return !r; });  // chunks come and go
  _roofs.push_back(roof);
  HandleEnableRoof(roof);
}
void MapRoofManager::HandleEnableRoof(AI_Roof* roof) {
  if (roof) roof->SetEnabled(_currentState != RoofState::HIDE);
}
bool MapRoofManager::IsHide(f32 x, f32 z) const {
  return std::any_of(_roofs.begin(), _roofs.end(), [&](auto& r) {
    if (!r || !r->_renderer) return false;
    Box3 b = r->_renderer->bounds();
    return x >= b.min.x && x <= b.max.x && z >= b.min.z && z <= b.max.z;
  });
}
void MapRoofManager::HandleUpdateCoordinate(f32 x, f32 z) {
  bool inside = IsHide(x, z);
  RoofState now = inside ? RoofState::HIDE : RoofState::SHOW;
  if (now == _currentState) return;
  _currentState = now;
  for (auto& r : _roofs)
    if (r) r->SetEnabled(!inside);
  _insideRoofEvent->RaiseEvent(inside);
}
