#include "ui/schemes.h"

#include "data/item_color.h"
#include "ui/tab.h"

COMPONENT(VornColorSchemeElement, Component, _scheme, Apply)
COMPONENT(PlatformContent, Component, _platforms)
COMPONENT(UIPlatform, Component, PC_Y, Mobile_Y)
COMPONENT(UIHide, Component, _canvasGroups, _canvasHideGroups, _stateEvent, SetState)

void VornColorSchemeElement::Apply() {
  static constexpr u8 palette[] = {0, 1, 2, 3, 4, 6, 10, 11, 12, 13, 20};
  if (auto* g = object->get<Graphic>()) g->setColor(ItemColorType::GetColor(palette[size_t(_scheme)]).withAlpha(g->color.a));
}

static bool isMobile() { return Client::current().environment.isMobile; }
void PlatformContent::onCreate() {
  if (!(_platforms & (isMobile() ? 2 : 1))) destroy(object);
}
void UIPlatform::onFirstFrame() {
  if (Rect* r = Rect::of(object)) r->setAt({r->at.x, isMobile() ? Mobile_Y : PC_Y});
}

void UIHide::SetState(bool on) {
  for (auto& g : _canvasGroups) MyUtil::SetCanvasGroup(g.get(), on, false);
  for (auto& g : _canvasHideGroups) MyUtil::SetCanvasGroup(g.get(), !on, false);
}
void UIHide::onEnable() {
  if (_stateEvent) _stateEvent->OnEventRaised.on(this, &UIHide::SetState);
  SetState(true);
}
void UIHide::onDisable() {
  if (_stateEvent) _stateEvent->OnEventRaised.off(this);
}
