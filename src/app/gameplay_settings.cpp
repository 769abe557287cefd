#include "app/gameplay_settings.h"

#include "app/channels.h"
#include "app/settings_rows.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"

namespace {
using enum SettingId;

struct GlobalSettings : Component {
  void onCreate() override {
    auto& volume = the<GlobalSettingsEvents>();
    followSettings(this, {
                             {NUMBER(MusicVolume), MusicVolume, 100, [&](i32 v) { volume.OnMusicVolume.raise(v); }},
                             {NUMBER(SoundVolume), SoundVolume, 100, [&](i32 v) { volume.OnSoundVolume.raise(v); }},
                             {NUMBER(AmbientVolume), AmbientVolume, 100, [&](i32 v) { volume.OnAmbientVolume.raise(v); }},
                             {NUMBER(DPI), DPI, 3, [](i32 v) { the<Cameras>().resolution = SettingsManager::GetDPI(v); }},
                             {NUMBER(FPS), None, 1, SetFPS},
                         });
  }
  void onFirstFrame() override { SetFPS(SettingsManager::GetInt(FPS, 1)); }
  static void SetFPS(i32 option) { the<Loop>().framesPerSecond = framesPerSecond(option); }
};
COMPONENT(GlobalSettings, Component)
}  // namespace
