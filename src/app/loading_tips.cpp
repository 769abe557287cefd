// A piece of advice on the overlay, another every five seconds, while the next scene loads.
#include "assets/scene_loader.h"
#include "data/database.h"
#include "engine/ui/text.h"

namespace {
struct LoadingTips : Component {
  Need<Text> _text;

  void onCreate() override {
    the<SceneState>().OnLoadingOverlay.on(this, [this](bool shown) {
      if (!shown) _tips.stop();
      else if (!_tips.running()) _tips = start(TipsC());
    });
  }

 private:
  Routine TipsC() {
    for (;; co_await seconds(5)) _text->set(TipManager::GetRandomTip());
  }
  RoutineHandle _tips;
};
COMPONENT(LoadingTips, Component, _text)
}  // namespace
