// The corner with frame rate, ping, the server's clock and the battery.
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/kit_controls.h"

namespace {
struct FPS : Component {
  Need<Text> CornerFPS;
  Ref<SceneObject> BatteryDisplay, BatteryCharging;
  Ref<UI::UIProgressBar> BatteryFill;

  void onCreate() override {
    EngineExtensions::SetColorId(*CornerFPS, 4);
    PacketReceiver::RegisterCallback(PacketCode::SERVER_TYPE, this, [this](InPacket& p) {
      u8 type = p.GetUInt8();
      _serverType = type == 1 ? "- T" : type == 2 ? "- OT" : "";
    });
    PacketReceiver::RegisterCallback(PacketCode::SERVER_TIME, this, [this](InPacket& p) {
      i32 h = p.GetUInt8(), m = p.GetUInt8(), s = p.GetUInt8();
      if (h < 24 && m < 60 && s < 60) _serverSeconds = (h * 60 + m) * 60 + s, _since = Time::wall();
    });
  }
  void onEnable() override {
    _frames = Time::frame();
    start(UpdateC());
  }
  void onDisable() override { stopRoutines(); }

 private:
  Routine UpdateC() {
    for (;;) {
      co_await seconds(1);
      const i32 now = (_serverSeconds + saturate<i32>(Time::wall() - _since + 0.5)) % 86400;
      u64 shown = Time::frame() - std::exchange(_frames, Time::frame());
      i32 ping = std::min(saturate<i32>(std::floor(NetworkManager::Get().Ping * 500)), 250);
      std::string clock = formatted("{0:00}:{1:00}", now / 3600, now / 60 % 60);
      CornerFPS->set(MyUtil::BuildString(1796, shown, ping, clock, _serverType));
      ShowBattery();
    }
  }
  void ShowBattery() {
    auto b = the<Device>().battery();
    if (BatteryDisplay) BatteryDisplay->setActive(b.present);
    if (!b.present) return;
    if (BatteryCharging) BatteryCharging->setActive(b.charging);
    if (!BatteryFill) return;
    constexpr Color green{0.61f, 0.8f, 0.39f, 1}, red{0.94f, 0.44f, 0.36f, 1};
    BatteryFill->SetFillColor(b.charging || b.level > 0.5f ? green : red);
    BatteryFill->SetFillAmount(b.level);
  }
  u64 _frames = 0;
  i32 _serverSeconds = 0;     // of its day, when it told them
  f64 _since = Time::wall();  // seconds that are counted one by one would lag
  std::string _serverType;
};
COMPONENT(FPS, Component, CornerFPS, BatteryDisplay, BatteryCharging, BatteryFill)
}  // namespace
