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
    _seconds = p.GetUInt32();
    if (over || _seconds == 0) return Hide();
    _enabled = true;
    _canvas->SetEnabled(true);
    _since = -1, _shown = -1;
  }
  void onFrame() override {
    if (!_enabled) return;
    if (_since < 0) _since = Time::wall();
    const i64 left = i64(_seconds) - i64(Time::wall() - _since);
    if (left == _shown) return;
    _shown = left;
    _timeText->set(MyUtil::SecToString(left, false));
    if (left <= 1) Hide();
  }

 private:
  u32 _seconds = 0;  // that there were left
  f64 _since = -1;   // below 0: it is yet to be seen
  i64 _shown = -1;   // of them
  bool _enabled = false;
};
COMPONENT(UIMapBoss, Component, _canvas, _timeText)
}  // namespace
