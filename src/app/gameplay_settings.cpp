/*
 * Keeps sound volumes, picture resolution and frame rate in line with the stored settings. Volume
 * changes go out as signals through GlobalSettingsEvents; resolution and frame rate are set
 * directly on the camera and loop services. FollowSettings applies every row but FPS during
 * onCreate, and FPS waits for the first frame.
 */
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
  // A share of 0.2 becomes 0.8 on a desktop; from 0.25 up the result is capped at 1.
  return AppHelper::IsMobile() ? share : std::min(share * 4, 1.f);
}

struct GlobalSettings : Component {
  void onCreate() override {
    auto& volume = the<GlobalSettingsEvents>();
    FollowSettings(this, {
                             {MusicVolume, [&](i32 v) { volume.OnMusicVolume.raise(v); }},
                             {SoundVolume, [&](i32 v) { volume.OnSoundVolume.raise(v); }},
                             {AmbientVolume, [&](i32 v) { volume.OnAmbientVolume.raise(v); }},
                             {DPI, [](i32 v) { the<Cameras>().resolution = resolutionOf(v); }},
                             {FPS, SetFrameRate, false},
                         });
  }
  void onFirstFrame() override { SetFrameRate(SettingsManager::GetInt(FPS)); }
};
COMPONENT(GlobalSettings, Component)
}  // namespace
