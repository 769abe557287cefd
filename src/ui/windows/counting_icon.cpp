// An icon of the HUD with a number: it follows whoever counts.
#include "engine/core/log.h"
#include "engine/ui/text.h"
#include "ui/buttons.h"

namespace {
struct EventsValueToggleIconReflect : Component {  // sounds when there are more than before, and goes at 0
  bool _useHideObject = false;
  Need<CanvasGroup> _canvasGroup;
  Need<Text> _text;
  Need<IntEventChannelSO> _reflectIntEventChannelSO;
  void onCreate() override {
    _reflectIntEventChannelSO->OnEventRaised.on(this, &EventsValueToggleIconReflect::Show);
    Show(0);
  }

 private:
  void Show(i32 value) {
    if (count < value) the<UISounds>().OnPlay.raise("iFMSGAlert");
    count = value;
    _text->set(str(value));
    MyUtil::SetCanvasGroup(_canvasGroup.get(), value > 0, _useHideObject);
  }
  i32 count = 0;
};
COMPONENT(EventsValueToggleIconReflect, Component, _useHideObject, _canvasGroup, _text, _reflectIntEventChannelSO)
}  // namespace
