#include "app/gameplay_settings.h"

#include "app/channels.h"
#include "app/launch.h"
#include "app/settings_rows.h"
#include "assets/app_helper.h"
#include "engine/render/camera.h"

namespace {
using enum SettingId;

// The shares are meant for dense screens; a desktop's pixels are several times as large.
f32 resolutionOf(i32 option) {
  const f32 share = SettingsManager::GetDPI(option);
  return AppHelper::IsMobile() ? share : std::min(share * 4, 1.f);
}

struct GlobalSettings : Component {
  void onCreate() override {
    auto& volume = the<GlobalSettingsEvents>();
    FollowSettings(this, {
                             {NUMBER(MusicVolume), MusicVolume, 100, [&](i32 v) { volume.OnMusicVolume.raise(v); }},
                             {NUMBER(SoundVolume), SoundVolume, 100, [&](i32 v) { volume.OnSoundVolume.raise(v); }},
                             {NUMBER(AmbientVolume), AmbientVolume, 100, [&](i32 v) { volume.OnAmbientVolume.raise(v); }},
                             {NUMBER(DPI), DPI, 3, [](i32 v) { the<Cameras>().resolution = resolutionOf(v); }},
                             {NUMBER(FPS), None, 1, SetFrameRate},
                         });
  }
  void onFirstFrame() override { SetFrameRate(SettingsManager::GetInt(FPS, 1)); }
};
COMPONENT(GlobalSettings, Component)
}  // namespace
