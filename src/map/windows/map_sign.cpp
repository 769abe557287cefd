// The name of a map that has just been entered.
#include "character/user_manager.h"
#include "data/language.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "engine/ui/tween.h"
#include "map/world_manager.h"

namespace {
struct MapSign : Component {
  Need<CanvasGroup> _contentGroup;
  Need<Text> _mapName;

  void onCreate() override {
    the<WorldManager>().OnLoadNewMapFinished.on(this, [this](u16) { OnMapChange(); });
    _contentGroup->setAlpha(0);
    _mapName->set("");
  }
  void OnMapChange() {
    _shown.stop();
    _mapName->set(LanguageManager::GetText(LanguageFile::WorldName, the<UserManager>().WorldName));
    _shown = start(Anim());
  }

 private:
  Routine Anim() {
    constexpr f32 kFade = 0.5f, kStay = 4;
    Fade(0, 1, kFade);
    co_await mySequence.end();
    co_await seconds(kStay);
    Fade(1, 0, kFade);
    co_await mySequence.end();
  }
  void Fade(f32 from, f32 to, f32 seconds) {
    _contentGroup->setAlpha(from);
    mySequence.start(*this,
                     {.from = from, .to = to, .seconds = seconds, .changed = [this](f32 a) { _contentGroup->setAlpha(a); }});
  }
  TweenRunner mySequence;
  RoutineHandle _shown;
};
COMPONENT(MapSign, Component, _contentGroup, _mapName)
}  // namespace
