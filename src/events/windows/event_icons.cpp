// Marks on the HUD: there is a new event, and whatever else repeats that or counts.
#include "assets/channel.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "net/packet_receiver.h"
#include "ui/tab.h"

static const ChannelName<BoolEventChannelSO> kNewEvent{"Events/NewEventIconEvent"};

namespace {
struct EventsToggleIcon : Component {
  Need<CanvasGroup> _canvasGroup;
  Ref<BoolEventChannelSO> _reflectBoolEventChannelSo{kNewEvent};
  void onCreate() override {
    Show(false);
    PacketReceiver::RegisterCallback(PacketCode::NEW_EVENT_ICON_STATE, this, [this](InPacket& p) {
      const bool on = p.GetBool();
      Show(on);
      if (_reflectBoolEventChannelSo) _reflectBoolEventChannelSo->RaiseEvent(on);
    });
  }

 private:
  void Show(bool on) {  // hidden it takes no room among the others
    MyUtil::SetCanvasGroup(_canvasGroup.get(), on, true);
  }
};
COMPONENT(EventsToggleIcon, Component, _canvasGroup, _reflectBoolEventChannelSo)

struct EventsToggleIconReflect : Component {
  bool _useHideObject = false;
  Need<CanvasGroup> _canvasGroup;
  Ref<BoolEventChannelSO> _reflectBoolEventChannelSo{kNewEvent};
  void onCreate() override {
    if (_reflectBoolEventChannelSo) _reflectBoolEventChannelSo->OnEventRaised.on(this, &EventsToggleIconReflect::Show);
    Show(false);
  }

 private:
  void Show(bool on) { MyUtil::SetCanvasGroup(_canvasGroup.get(), on, _useHideObject); }
};
COMPONENT(EventsToggleIconReflect, Component, _useHideObject, _canvasGroup, _reflectBoolEventChannelSo)
}  // namespace
