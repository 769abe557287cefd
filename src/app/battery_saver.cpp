// Shown in place of the world: a few figures, no sound, and nothing else that is drawn.
#include "app/audio_manager.h"
#include "app/channels.h"
#include "app/player_events.h"
#include "data/language.h"
#include "data/my_util.h"
#include "data/string_builder.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"
#include "engine/ui/text.h"
#include "net/channels.h"
#include "net/packet_receiver.h"
#include "ui/manager.h"

namespace {
struct UiBatterySaver : Component {
  Need<Canvas> _canvas;
  Need<Text> _time, _hpText, _spText, _lvlText, _expText, _inventoryText, _zenText;

  void onCreate() override {
    kBatterySaver->OnEventRaised.on(this, &UiBatterySaver::OnDisplayEvent);
    kDisconnected->OnEventRaised.on(this, [] { kBatterySaver->RaiseEvent(false); });
    PacketReceiver::RegisterCallback(PacketCode::AFK_MODE, this, [this](InPacket& p) {
      bool on = p.GetBool();
      OnDisplayEvent(on);
      if (!on) kBatterySaver->RaiseEvent(false);  // or the player's own saver would leave a black screen
    });
    auto& me = the<PlayerEvents>();
    auto percent = [](Text& t, i32 id, auto value) {
      t.write([=] { return formatted("{0}: {1}%", TextManager::GetText(id), value); });
    };
    me.OnUpdatePower.on(this, [this, percent](u8 power, f32 v) {
      v = std::round(v * 10) / 10;
      if (power == 0) percent(*_hpText, 1780, v);
      if (power == 2) percent(*_spText, 1781, v);
    });
    me.OnUpdateLevel.on(this,
                        [this](i32 v) { _lvlText->write([v] { return formatted("{0}: {1}", TextManager::GetText(95), v); }); });
    me.OnUpdateExperience.on(this, [this, percent](i64 now, i64 needed) {
      if (needed < 1) _expText->set("");
      else percent(*_expText, 1062, i64(f64(now) * 100 / f64(needed)));
    });
    me.OnUpdateCurrency.on(this, [this](u16 currency, i64 amount) {
      constexpr u16 kZen = 7183;
      constexpr i64 kLong = 10'000;  // from here on dots help to read it
      const std::string gold = amount < kLong ? str(amount) : CurrencyConverter::ConvertToString(amount);
      if (currency == kZen) _zenText->write([gold] { return formatted("{0}: {1}", TextManager::GetText(1063), gold); });
    });
    me.OnUpdateInventory.on(this, [this](i32 held, i32 slots) {
      _inventoryText->write([=] { return formatted("{0}: {1}/{2}", TextManager::GetText(224), held, slots); });
    });
    _canvas->setEnabled(false);
  }
  void onDestroy() override { Rest(false); }
  void Sleep() { kBatterySaver->RaiseEvent(true); }
  void Wake() { kBatterySaver->RaiseEvent(false); }

 private:
  static void Rest(bool on) {
    the<Cameras>().covered = the<Loop>().resting = on;
    if (auto* audio = AudioManager::Instance()) audio->SetFullMute(on, AudioManager::Saver);
  }
  void OnDisplayEvent(bool on) {
    Rest(on);
    if (auto* ui = UIManager::Instance()) {
      on ? ui->DisableInput(this) : ui->EnableInput(this);
      ui->OnKeyWhileDisabled.off(this);
      if (on) ui->OnKeyWhileDisabled.on(this, &UiBatterySaver::Wake);
    }
    _canvas->setEnabled(on);
    stopRoutines();
    if (on) start(UpdateTimeC());
  }
  Routine UpdateTimeC() {
    for (;;) {
      std::time_t now = std::time(nullptr);
      std::tm local{};
      localtime_r(&now, &local);
      _time->set(formatted("{0:00}:{1:00}", local.tm_hour, local.tm_min));
      co_await unscaledSeconds(20);
    }
  }
};
COMPONENT(UiBatterySaver, Component, _canvas, _time, _hpText, _spText, _lvlText, _expText, _inventoryText, _zenText, Sleep, Wake)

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
    _maskValue = _camera->layers;
    kBatterySaver->OnEventRaised.on(this, [this](bool on) { _camera->layers = on ? 0 : _maskValue; });
  }

 private:
  u32 _maskValue = 0;
};
COMPONENT(BatterySaverCameraController, Component, _camera)
}  // namespace
