// Pictures and texts that move by themselves once they are shown. Designers place them in templates.
#pragma once
#include "engine/ui/control.h"
#include "engine/ui/tween.h"

struct UIFadeInOut : Component {  // pulses between two alphas
  Ref<::Image> Image;
  f32 fadeDelay = 0, fadeTime = 0.5f, MaxAlpha = 1, MinAlpha = 0.5f;
  bool _fadeToggleInOut = false;
  void FadeIn(f32 seconds) { Fade(1, seconds); }
  void FadeOut(f32 seconds) { Fade(-1, seconds); }
  void onEnable() override;

 private:
  void Fade(f32 direction, f32 seconds);
  Routine BeginC();
  Routine FadeC(f32 direction, f32 seconds);
  RoutineHandle _fading;
  bool _fromNothing = false;
};
struct UIImageOpacity : Component {
  f32 _fadeDuration = 1, _minAlpha = 0, _maxAlpha = 1;
  void onEnable() override;

 private:
  Routine PulseC();
};
struct UIFlashImage : Component {  // one flash; hides itself afterwards
  Need<Image> _image;
  f32 _speed = 7;
  void Flash();
  void onCreate() override;

 private:
  Routine FlashC();
  RoutineHandle _flashing;
};
struct UIImageRotate : Component {
  Vec3 Rotation;  // degrees a second
  void onFrame() override;
};
struct UIMaterialSweep : Component {  // a property of the image's own material from one value to another, again and again
  std::string _property = "_ShineLocation";
  f32 _delay = 1, _duration = 1, _minValue = 0, _maxValue = 1;
  bool _backToo = false;  // and back the same way
  void onEnable() override;

 private:
  Routine SweepC();
  std::shared_ptr<Material> _material;
};
struct UIImageResize : Component {  // grows in from nothing
  ENUM_IN_CLASS(Orientation, Horizontal, Vertical, Both)
  Orientation _orientation = Orientation::Both;
  f32 Speed = 8;
  void Restart();
  void onCreate() override;
  void onFrame() override;

 private:
  Vec2 Size;
};
struct UIZoomInOut : Component {  // two fingers
  f32 zoomSpeed = 0.1f, maxZoom = 10;
  Ref<ScrollView> ScrollRect;
  void Zoom(f32);
  void onCreate() override;
  void onFrame() override;

 private:
  Vec3 initialScale;
  f32 _distance = 0;
};
struct SpriteAnimator : Component {  // pictures one after the other: PREFIX0, PREFIX1 …
  std::string _prefix;
  i32 _count = 1, _fps = 12;
  bool _loop = true;
  void Play();
  void onEnable() override { Play(); }

 private:
  Routine PlayC();
  RoutineHandle _playing;
};
struct Spinner : Component {  // over everything, while the program waits for a server
  Need<SceneObject> _canvas;
  static void Open() { Display(true); }
  static void Close() { Display(false); }
  void onCreate() override;

 private:
  static void Display(bool);
};
struct UIAnimatedText : Component {
  f32 Duration = 1;
  void OnClick() { destroy(object); }
  void onFirstFrame() override { later(&UIAnimatedText::OnClick, Duration); }
};
struct UIBlinkingImage : Component {  // all of them in step, half a second on, half a second off
  void onFrame() override;
  void StartBlinking() { setEnabled(true); }
  void StopBlinking() { setEnabled(false); }
};

// ---- changes of what has been painted -----------------------------------------------------------------------------
struct NicerOutline : VertexModifier {
  Color m_EffectColor{0, 0, 0, 0.5f};
  Vec2 m_EffectDistance{2, 2};
  bool m_UseGraphicAlpha = true;
  void modify(const Rect&, QuadList&, size_t, size_t) override;
};
struct Gradient : VertexModifier {
  Color topColor, bottomColor{0, 0, 0, 1};
  void modify(const Rect&, QuadList&, size_t, size_t) override;
};
struct UIFlippable : VertexModifier {
  bool m_Horizontal = false, m_Veritical = false;
  void setHorizontal(bool);
  void setVertical(bool);
  void modify(const Rect&, QuadList&, size_t, size_t) override;
};
struct UIStitchTurn : Component {  // a ring of twelve stitches advances one by one
  void onFrame() override;
};
