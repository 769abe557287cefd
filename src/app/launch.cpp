/*
 * Prepares a run and then announces that the game may start. InitScene sets log level and frame
 * rate on creation; on its first frame it lays out the common characters, shows the logo and
 * raises the start event. Two small components keep their objects across scene changes.
 */
#include "app/launch.h"

#include "app/audio_manager.h"
#include "assets/app_helper.h"
#include "assets/build_settings.h"
#include "data/settings.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/platform/loop.h"
#include "engine/text/layout.h"

COMPONENT(InitScene, Component, _updateInitEvent, _logoQvCanvas, _logoQv, _logoQvAudio, _logoSeconds)
COMPONENT(DontDestroy, Component)
COMPONENT(ServicesInit, Component)

void SetFrameRate(i32 option) {
  constexpr i32 usual = 60;
  // An option that converts to zero or less falls back to 60, so the loop never gets an unusable
  // rate from here.
  const i32 rate = AppHelper::ConvertToFPS(option);
  the<Loop>().framesPerSecond = rate > 0 ? rate : usual;
}

void InitScene::onCreate() {
  setLogLevel(Settings::LogEnabled() || std::getenv("GAME_LOG") ? Log::Info : Log::Warning);
  // Here -1 means that nothing is stored yet; option 1 is then written back, so later readers find
  // the same choice.
  i32 option = SettingsManager::GetInt(SettingId::FPS, -1);
  if (option == -1) {
    option = 1;
    SettingsManager::UpdateSetting(SettingId::FPS, option);
  }
  SetFrameRate(option);
}
// While the emblem fades in, the letters of the first texts are made.
static void prepareLetters() {
  std::string usual;
  // '~' is 126, so c ends at 127 and still fits a signed char.
  for (char c = '!'; c <= '~'; ++c) usual += c;
  TextLayout unused;
  for (Face face : {Face::Sans, Face::SansBold, Face::Display}) {
    const TextRun run{.to = u32(usual.size()), .face = face};
    the<Glyphs>().layout({.text = usual, .runs = {&run, 1}}, unused);
  }
}
void InitScene::onFirstFrame() {
  prepareLetters();
  start(LogoQvAnimC());
}
Routine InitScene::LogoQvAnimC() {
  // Without a logo the routine goes straight on to the start event.
  if (!IsBrightvale() && _logoSeconds > 0) {
    if (_logoQv) _logoQv->setActive(true);
    if (!_logoQvAudio.empty()) AudioManager::PlayClip({.Asset = _logoQvAudio, .Force = true});
    co_await unscaledSeconds(_logoSeconds);
  }
  if (_updateInitEvent) _updateInitEvent->RaiseEvent();
  if (_logoQvCanvas) _logoQvCanvas->setEnabled(false);
}

void DontDestroy::onCreate() { the<Scenes>().keep(object); }
void ServicesInit::onCreate() {
  if (!IsBrightvale()) the<Scenes>().keep(object);
}
