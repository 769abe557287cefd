#include "app/feature_manager.h"

#include "engine/core/client.h"
#include "net/packet_receiver.h"

COMPONENT(FeatureElement, Component, _feature, _selfDestroy, _objects)

void FeatureElement::onCreate() { the<FeatureManager>().Add(this); }
void FeatureElement::onFirstFrame() {
  if (FeatureManager::IsFeatureDisabled(i32(_feature))) FeatureManager::Remove(*this);
}
void FeatureManager::Remove(FeatureElement& e) {
  for (auto& o : e._objects) destroy(o.get());
  if (e._selfDestroy) destroy(e.object);
}
void FeatureManager::Add(FeatureElement* e) { _featureElements.push_back(e); }
bool FeatureManager::IsFeatureDisabled(i32 id) {
  auto& ids = the<FeatureManager>()._featureIds;
  return std::find(ids.begin(), ids.end(), id) != ids.end();
}
void FeatureManager::HandleFeature(InPacket& p) {
  _featureIds = p.GetList([](InPacket& q) { return q.GetInt32(); });
  auto elements = std::exchange(_featureElements, {});
  for (auto& e : elements) {
    if (!e) continue;
    if (IsFeatureDisabled(i32(e->_feature))) Remove(*e);
    else _featureElements.push_back(e);
  }
}

PACKETS(Always, {FEATURE_MANAGER, to<&FeatureManager::HandleFeature>})
