// How far the character is to its next level. What was gained in the last moments adds up in a line of its own.
#include "app/player_events.h"
#include "character/user_manager.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "ui/effects.h"
#include "ui/extensions.h"

namespace {
struct UIExperience : Component {
  Need<Image> _experienceFill;
  Need<Text> _experienceValue, _addExpText;
  Need<UIFlashImage> _flashImage;
  Need<CanvasGroup> _canvasGroup;

  void onCreate() override {
    the<PlayerEvents>().OnUpdateExperience.on(this, &UIExperience::UpdateExperience);
    the<UserManager>().OnAddExperience.on(this, &UIExperience::AddExperience);
    _addExpText->setColor(ItemColorType::GetColor(ItemColorType::EXCELLENT));
  }
  void onEnable() override {
    _gainShown = false;
    _addExpText->fade(Color().withAlpha(0), 0);
    start(GainLineC());
  }
  void onDisable() override { stopRoutines(); }

 private:
  void UpdateExperience(i64 current, i64 required) {
    EngineExtensions::SetState(_canvasGroup.get(), required > 0, true, 1, 0);
    if (required <= 0) return;
    auto written = CurrencyConverter::ConvertToString;
    _experienceValue->set(written(current) + " / " + written(required));
    _experienceFill->setFill(f32(std::floor(std::clamp(f64(current) / f64(required), 0.0, 1.0) * 100) / 100));
  }
  void AddExperience(i64 gained) {
    constexpr f64 kStays = 3;  // seconds
    _flashImage->Flash();
    _accumulateExp = i64(u64(_accumulateExp) + u64(gained));
    _expShowTime = Time::now() + kStays;
    _addExpText->set("+ " + CurrencyConverter::ConvertToString(_accumulateExp) + " XP");
  }
  Routine GainLineC() {
    constexpr f32 kFade = 0.25f;
    for (;;) {
      const bool shown = Time::now() < _expShowTime;
      if (std::exchange(_gainShown, shown) != shown) {
        _addExpText->fade(Color().withAlpha(shown), kFade);
        co_await unscaledSeconds(kFade);
      }
      if (!shown) _accumulateExp = 0;
      co_await nextFrame();
    }
  }
  i64 _accumulateExp = 0;
  f64 _expShowTime = 0;  // game clock
  bool _gainShown = false;
};
COMPONENT(UIExperience, Component, _experienceFill, _experienceValue, _addExpText, _flashImage, _canvasGroup)
}  // namespace
