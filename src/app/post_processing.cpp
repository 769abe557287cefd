// What lies over the whole picture: red at the rims when life is low, the dark of the blind, bloom and gamma.
#include "app/channels.h"
#include "app/player_events.h"
#include "app/settings_rows.h"
#include "assets/scene_loader.h"
#include "engine/core/clock.h"
#include "engine/render/camera.h"

namespace {
using enum SettingId;

// Low life and blindness share the one vignette of the camera effects, and _blind tells which of
// them set it last. Each side switches off only its own, so healing does not lift the dark and
// regained sight does not remove the red.
struct PostProcessing : Component {
  Color _vignetteHPColor{1, 0, 0, 0.113f}, _vignetteBlindColor{0, 0, 0, 1};
  f32 _vignetteHPSmoothnessLow = 0.2f, _vignetteHPSmoothnessHigh = 0.5f, _vignetteHPIntensity = 0.7f;
  f32 _vignetteBlindSmoothness = 1, _vignetteBlindIntensity = 1;

  void onCreate() override {
    // The handlers below refer to the effects of the Cameras service itself, not to this local
    // name, so they may outlive onCreate.
    auto& e = the<Cameras>().effects;
    e.vignette.active = e.chromaticAberration.active = false;
    FollowSettings(this, {
                             {Bloom, [&e](i32 on) { e.bloom.active = on; }},
                             {Gamma, [&e](i32 on) { e.liftGammaGain.active = on; }},
                             {GammaValue, [](i32 v) { SetGamma(v); }},
                         });
    // The effects belong to a service and not to a scene, so what the old scene left on is cleared
    // here, and gamma is set again from the stored values.
    SceneLoader::OnLoadScene().on(this, [&e](i32) {
      e.vignette.active = e.chromaticAberration.active = false;
      e.liftGammaGain.active = SettingsManager::GetBool(Gamma);
      SetGamma(SettingsManager::GetInt(GammaValue));
    });
    auto& player = the<PlayerEvents>();
    player.OnUpdatePower.on(this, [this](u8 power, f32 percent) {
      // Runs on every hit point update; HandleHPVignette ignores repeats while a vignette is up.
      if (power == 0) HandleHPVignette(percent <= 20);
    });
    player.OnBlind.on(this, &PostProcessing::HandleBlindVignette);
    player.OnDizzy.on(this, [&e](bool on) { e.chromaticAberration.active = on; });
  }
  static void SetGamma(i32 percent) {
    // 100 percent gives 0, 150 gives 0.5 and 50 gives -0.5.
    f32 g = f32(percent) / 100 - 1;
    the<Cameras>().effects.liftGammaGain.gamma = {g, g, g, g};
  }
  void HandleHPVignette(bool on) {
    auto& v = the<Cameras>().effects.vignette;
    if (!on) {
      if (!_blind) v.active = false;
      return;
    }
    if (v.active) return;
    _blind = false;
    // Starts at the low smoothness, which is also the first value of the pulse.
    v = {true, _vignetteHPColor, _vignetteHPIntensity, _vignetteHPSmoothnessLow};
    _pulse.stop();  // off and on again within one breath leaves one
    _pulse = start(PulseC());
  }
  void HandleBlindVignette(bool on) {
    auto& v = the<Cameras>().effects.vignette;
    if (!on) {
      if (_blind) v.active = false;
      return;
    }
    if (v.active) return;
    _blind = true;
    v = {true, _vignetteBlindColor, _vignetteBlindIntensity, _vignetteBlindSmoothness};
  }

 private:
  Routine PulseC() {
    auto& v = the<Cameras>().effects.vignette;
    // The loop ends by itself once the vignette is switched off or blindness has taken it over.
    for (f64 begin = Time::now(); v.active && !_blind; co_await nextFrame()) {
      f64 t = std::fmod(Time::now() - begin, 2.0);  // a second up, a second down
      // With the default bounds 0.2 and 0.5, both t = 0.5 and t = 1.5 give 0.35, and t = 1 gives
      // the peak of 0.5.
      v.smoothness = mix(_vignetteHPSmoothnessLow, _vignetteHPSmoothnessHigh, f32(std::min(t, 2 - t)));
    }
  }
  bool _blind = false;
  RoutineHandle _pulse;
};
COMPONENT(PostProcessing, Component, _vignetteHPColor, _vignetteBlindColor, _vignetteHPSmoothnessLow, _vignetteHPSmoothnessHigh,
          _vignetteHPIntensity, _vignetteBlindSmoothness, _vignetteBlindIntensity)
}  // namespace
