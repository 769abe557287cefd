#include "app/feature_manager.h"

#include "engine/core/client.h"
#include "engine/ui/control.h"
#include "net/packet_receiver.h"

COMPONENT(FeatureElement, Component, _feature, _or, _selfDestroy, _objects)

void FeatureElement::onCreate() {
  the<FeatureManager>().Add(this);
  // What stands around it finds its parts first.
  if (IsDisabled()) later(&FeatureElement::Remove, 0);
}
bool FeatureElement::IsDisabled() const {
  auto isOff = [](FeatureId id) { return FeatureManager::IsFeatureDisabled(i32(id)); };
  return isOff(_feature) && std::ranges::all_of(_or, isOff);
}
void FeatureElement::Remove() {
  for (auto& o : _objects) destroy(o.get());
  if (!_selfDestroy) return;
  if (auto* tab = object->get<Toggle>()) tab->clear();  // its page goes, too
  destroy(object);
}
void FeatureManager::Add(FeatureElement* e) {
  std::erase_if(_featureElements, [](auto& known) { return !known; });  // of earlier scenes
  _featureElements.push_back(e);
}
bool FeatureManager::IsFeatureDisabled(i32 id) {
  auto& ids = the<FeatureManager>()._featureIds;
  return std::find(ids.begin(), ids.end(), id) != ids.end();
}
void FeatureManager::HandleFeature(InPacket& p) {
  _featureIds = p.GetList([](InPacket& q) { return q.GetInt32(); });
  auto elements = std::exchange(_featureElements, {});
  for (auto& e : elements) {
    if (!e) continue;
    if (e->IsDisabled()) e->Remove();
    else _featureElements.push_back(e);
  }
}

PACKETS(Always, {FEATURE_MANAGER, to<&FeatureManager::HandleFeature>})
