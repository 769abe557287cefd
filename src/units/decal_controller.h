// The coloured ring of a unit on the ground, which may pulse. Where there is no ground to lie on a flat picture takes its place.
#pragma once
#include "engine/render/renderer.h"
#include "engine/ui/tween.h"

struct DecalController : Component {
  Ref<Renderer> _decalObj, _decalQuad;
  bool _isOpacity = false;
  Vec2 _opacityRange{0, 1};  // low, high
  f32 _opacityDuration = 1;  // seconds from one to the other

  void SetColor(Color);
  void LoadMapFinished(u16 map);
  void onEnable() override;
  void onDisable() override;

 private:
  Routine UpdateOpacityC();
  TweenRunner _tween;
};
