// Small services of the gameplay scene: features that a server switches off, the corner with frame rate and ping, the
// battery saver, the store's review prompt.
#include "app/channels.h"
#include "app/feature_manager.h"
#include "app/gameplay_settings.h"
#include "data/my_util.h"
#include "data/string_builder.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "net/channels.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/kit_controls.h"

// ---- features -----------------------------------------------------------------------------------------------------
COMPONENT(FeatureElement, Component, _feature, _selfDestroy, _objects)

void FeatureElement::onCreate() { the<FeatureManager>().Add(this); }
// Destroys the listed objects, and the element's own object only if _selfDestroy asks for it. That
// one goes last because e belongs to it.
void FeatureManager::Remove(FeatureElement& e) {
  for (auto& o : e._objects) destroy(o.get());
  if (e._selfDestroy) destroy(e.object);
}
// An element that appears after the server's list has arrived is judged at once; one that passes
// is remembered, so that a later list can still remove it.
void FeatureManager::Add(FeatureElement* e) {
  if (IsFeatureDisabled(i32(e->_feature))) Remove(*e);
  else _featureElements.push_back(e);
}
bool FeatureManager::IsFeatureDisabled(i32 id) {
  auto& ids = the<FeatureManager>()._featureIds;
  return std::find(ids.begin(), ids.end(), id) != ids.end();
}
// Each list replaces the one before it. What an earlier list removed has been destroyed and does
// not return when a later list leaves its feature out.
void FeatureManager::HandleFeature(InPacket& p) {
  _featureIds = p.GetList([](InPacket& q) { return q.GetInt32(); });
  // Takes the old elements out first, so the loop can refill the member with the survivors; those
  // that are gone or just removed drop out.
  auto elements = std::exchange(_featureElements, {});
  for (auto& e : elements) {
    if (!e) continue;
    if (IsFeatureDisabled(i32(e->_feature))) Remove(*e);
    else _featureElements.push_back(e);
  }
}

namespace {
// ---- frame rate, ping, clock, battery -----------------------------------------------------------------------------
struct FPS : Component {
  Need<Text> CornerFPS;
  Ref<SceneObject> BatteryDisplay, BatteryCharging;
  Ref<UI::UIProgressBar> BatteryFill;

  void onCreate() override {
    EngineExtensions::SetColorId(*CornerFPS, 4);
    PacketReceiver::RegisterCallback(PacketCode::SERVER_TYPE, this, [this](InPacket& p) {
      u8 type = p.GetUInt8();
      // Any other type clears the suffix.
      _serverType = type == 1 ? "- T" : type == 2 ? "- OT" : "";
    });
    PacketReceiver::RegisterCallback(PacketCode::SERVER_TIME, this, [this](InPacket& p) {
      // Each declarator is evaluated completely before the next, so the bytes are read as hour,
      // minute, second.
      i32 h = p.GetUInt8(), m = p.GetUInt8(), s = p.GetUInt8();
      // 13:05:30 becomes 47130. A time out of range is ignored and the clock runs on from what it
      // had.
      if (h < 24 && m < 60 && s < 60) _serverSeconds = (h * 60 + m) * 60 + s;
    });
  }
  void onEnable() override {
    // Counting starts afresh, so frames that passed while this was disabled do not swell the first
    // figure.
    _frames = Time::frame();
    start(UpdateC());
  }
  // Without this, enabling again would leave two loops running, and the clock would gain two
  // seconds each second.
  void onDisable() override { stopRoutines(); }

 private:
  Routine UpdateC() {
    for (;;) {
      co_await seconds(1);
      // The clock is advanced locally between server packets; 86399 is followed by 0, midnight.
      _serverSeconds = (_serverSeconds + 1) % 86400;
      // Frames since the last round, about one second ago: from frame 1000 to 1060 it shows 60.
      u64 shown = Time::frame() - std::exchange(_frames, Time::frame());
      // A Ping of 0.125 shows as 62; from 0.5 up it stays at 250.
      i32 ping = std::min(saturate<i32>(std::floor(NetworkManager::Get().Ping * 500)), 250);
      std::string clock = format("{0:00}:{1:00}", _serverSeconds / 3600, _serverSeconds / 60 % 60);
      CornerFPS->set(format(TextManager::GetText(1796), shown, ping, clock, _serverType));
      ShowBattery();
    }
  }
  void ShowBattery() {
    auto b = the<Device>().battery();
    // Without a battery the display is hidden and the rest is left as it was.
    if (BatteryDisplay) BatteryDisplay->setActive(b.present);
    if (!b.present) return;
    if (BatteryCharging) BatteryCharging->setActive(b.charging);
    if (!BatteryFill) return;
    constexpr Color green{0.61f, 0.8f, 0.39f, 1}, red{0.94f, 0.44f, 0.36f, 1};
    // Exactly half full and not charging is already red.
    BatteryFill->SetFillColor(b.charging || b.level > 0.5f ? green : red);
    BatteryFill->setFillAmount(b.level);
  }
  u64 _frames = 0;
  i32 _serverSeconds = 0;
  std::string _serverType;
};
COMPONENT(FPS, Component, CornerFPS, BatteryDisplay, BatteryCharging, BatteryFill)

// ---- battery saver ------------------------------------------------------------------------------------------------
struct UiBatterySaver : Component {  // a summary in place of the world
  Need<Canvas> _canvas;
  Need<Text> _time, _hpText, _spText, _lvlText, _expText, _inventoryText, _zenText;

  void onCreate() override {
    kBatterySaver->OnEventRaised.on(this, &UiBatterySaver::OnDisplayEvent);
    // A lost connection ends the saver through the channel, so the canvas and camera controllers
    // below bring the world back as well.
    kDisconnected->OnEventRaised.on(this, [] { kBatterySaver->RaiseEvent(false); });
    // Switching on from the server shows only this summary, without raising the channel. Switching
    // off runs OnDisplayEvent a second time through the channel, which just repeats the same
    // state.
    PacketReceiver::RegisterCallback(PacketCode::AFK_MODE, this, [this](InPacket& p) {
      bool on = p.GetBool();
      OnDisplayEvent(on);
      if (!on) kBatterySaver->RaiseEvent(false);  // or the player's own saver would leave a black screen
    });
    auto& me = the<PlayerEvents>();
    // Captures nothing and is copied into the handlers, which outlive onCreate.
    auto percent = [](Text& t, i32 id, auto value) { t.set(format("{0}: {1}%", TextManager::GetText(id), value)); };
    me.OnUpdatePower.on(this, [this, percent](u8 power, f32 v) {
      if (power == 0) percent(*_hpText, 1780, v);
      if (power == 2) percent(*_spText, 1781, v);
    });
    me.OnUpdateLevel.on(this, [this](i32 v) { _lvlText->set(format("{0}: {1}", TextManager::GetText(95), v)); });
    me.OnUpdateExperience.on(this, [this, percent](i64 now, i64 needed) {
      // A need below 1 clears the text and avoids a division by zero. The product is formed in
      // f64, where now * 100 cannot overflow an i64; the cast cuts, so 999 of 1000 shows 99%.
      if (needed < 1) _expText->set("");
      else percent(*_expText, 1062, i64(f64(now) * 100 / f64(needed)));
    });
    me.OnUpdateCurrency.on(this, [this](u16 currency, i64 amount) {
      constexpr u16 kZen = 7183;
      if (currency == kZen) _zenText->set(format("{0}: {1}", TextManager::GetText(1063), amount));
    });
    me.OnUpdateInventory.on(this, [this](i32 held, i32 slots) {
      _inventoryText->set(format("{0}: {1}/{2}", TextManager::GetText(224), held, slots));
    });
    _canvas->setEnabled(false);
  }
  void Wake() { kBatterySaver->RaiseEvent(false); }

 private:
  void OnDisplayEvent(bool on) {
    SetSaverMute(on);
    _canvas->setEnabled(on);
    // Stopping first means that a repeated "on" still leaves one clock loop.
    stopRoutines();
    if (on) start(UpdateTimeC());
  }
  // Sets or clears only the saver's own reason; sound muted for another reason stays muted.
  static void SetSaverMute(bool on) { the<SoundMutes>().Set(SoundMutes::Saver, on); }
  Routine UpdateTimeC() {
    for (;;) {
      std::time_t now = std::time(nullptr);
      std::tm local{};
      localtime_r(&now, &local);
      _time->set(format("{0:00}:{1:00}", local.tm_hour, local.tm_min));
      // Unscaled, so a changed game speed does not matter; the shown minute can be up to about 20
      // seconds late.
      co_await unscaledSeconds(20);
    }
  }
};
COMPONENT(UiBatterySaver, Component, _canvas, _time, _hpText, _spText, _lvlText, _expText, _inventoryText, _zenText, Wake)

struct BatterySaverCanvasController : Component {
  Need<Canvas> _canvas;
  void onCreate() override {
    kBatterySaver->OnEventRaised.on(this, [this](bool on) { _canvas->setEnabled(!on); });
  }
};
COMPONENT(BatterySaverCanvasController, Component, _canvas)

struct BatterySaverCameraController : Component {
  Need<Camera> _camera;
  void onCreate() override {
    // The layers to return to are those the camera has now; a mask changed later is overwritten
    // when the saver ends.
    _maskValue = _camera->layers;
    kBatterySaver->OnEventRaised.on(this, [this](bool on) { _camera->layers = on ? 0 : _maskValue; });
  }

 private:
  u32 _maskValue = 0;
};
COMPONENT(BatterySaverCameraController, Component, _camera)

// ---- review prompt ------------------------------------------------------------------------------------------------
struct RateAppManager : Component {
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::APP_RATE, this, [](InPacket&) { RequestReview(); });
    kRateApp->OnEventRaised.on(this, RequestReview);
  }
  static void RequestReview() {
    auto& store = the<ReviewStore>();
    // With no ask function the request does nothing; a non-empty result is an error text and is
    // only logged.
    if (std::string error = store.ask ? store.ask() : ""; !error.empty()) log(Log::Info, "Err 1. ", error);
  }
};
COMPONENT(RateAppManager, Component)
}  // namespace

// Each reason is one bit. The callback runs only when the mask passes between empty and not empty:
// a second reason on top of a first stays quiet, and so does clearing one of two.
void SoundMutes::Set(Reason r, bool on) {
  bool before = reasons_;
  reasons_ = u8(on ? reasons_ | r : reasons_ & ~r);
  if (changed && bool(reasons_) != before) changed(reasons_);
}
