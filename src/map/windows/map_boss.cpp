// How long until the map's boss comes, as the server says.
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/text.h"
#include "net/packet_receiver.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
struct UIMapBoss : Component {
  Need<NestedCanvas> _canvas;
  Need<Text> _timeText;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::MINIMAP_BOSS, this, &UIMapBoss::HandleBoss);
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { Hide(); });
    Hide();
  }
  void Hide() {
    _enabled = false;
    _canvas->SetEnabled(false);
  }
  void HandleBoss(InPacket& p) {
    if (p.IsEmpty()) return Hide();
    bool over = p.GetBool();
    _remaining_time = p.GetUInt32();
    if (over || _remaining_time == 0) return Hide();
    _enabled = true;
    _canvas->SetEnabled(true);
    _time = Time::now() - 1;
  }
  void onFrame() override {
    if (!_enabled || Time::now() - _time < 1) return;
    _time = Time::now();
    _timeText->set(MyUtil::SecToString(_remaining_time, false));
    if (_remaining_time-- == 1) Hide();
  }

 private:
  u32 _remaining_time = 0;  // seconds
  f64 _time = 0;            // of the last step
  bool _enabled = false;
};
COMPONENT(UIMapBoss, Component, _canvas, _timeText)
}  // namespace
