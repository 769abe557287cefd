#include "units/mount_item.h"

CONTENT_COMPONENT(MountItem, Component, _type, _animator, SitBone, SitPosition)

void MountItem::PlayAnimation(i32 state, f32 speed) {
  if (!_animator || !_animator->controller) return;
  _animator->speed = speed;
  auto* now = _animator->controller->state(state);
  bool repeats = now && now->clip && now->clip->whole().loop;
  if (repeats) _animator->switchTo(state);
  else _animator->restart(state);  // the same blow once more
}
void MountItem::onEnable() {
  if (_animator) _animator->setEnabled(true);
}
