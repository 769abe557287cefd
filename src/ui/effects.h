// Pictures and texts that move by themselves once they are shown. Designers place them in templates.
#pragma once
#include "engine/ui/control.h"
#include "engine/ui/tween.h"

struct UIFadeInOut : Component {  // pulses between two alphas
  Ref<::Image> Image;
  f32 fadeDelay = 0, fadeTime = 0.5f, MaxAlpha = 1, MinAlpha = 0.5f;
  bool _fadeToggleInOut = false;
  void FadeIn() { FadeIn(fadeTime); }
  void FadeOut() { FadeOut(fadeTime); }
  void FadeIn(f32 seconds) { Fade(1, seconds); }
  void FadeOut(f32 seconds) { Fade(-1, seconds); }
  void onEnable() override;
  void onDisable() override { stopRoutines(); }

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
  void onDisable() override { stopRoutines(); }

 private:
  Routine PulseC();
};
struct UIFlashImage : Component {  // one flash; hides itself afterwards
  Need<Image> _image;
  f32 _speed = 7;
  void Flash();
  void onCreate() override;
  void onDisable() override { stopRoutines(); }

 private:
  Routine FlashC();
  RoutineHandle _flashing;
};
struct UIImageRotate : Component {
  Vec3 Rotation;  // degrees a second
  void onFrame() override;
};
struct UIEffect1 : Component {  // a flare: goes out, and comes back turned by chance
  Need<::Image> Image;
  f32 FadeSpeed = 1, MinRotation = 0, MaxRotation = 180;
  bool InstantFadeIn = false;
  void onEnable() override;
  void onFrame() override;

 private:
  bool _fadingOut = false;
};

struct UIImageMatInst : Component {  // a material of its own for the image beside it, so that changes stay with it
  Material* Own();
  void onCreate() override { Own(); }

 private:
  std::shared_ptr<Material> _own;
};
struct UIMaterialEffect : Component {  // base: moves a property of that material
  f32 _delay = 1, _duration = 1;

 protected:
  Routine SweepC(u32 property, f32 from, f32 to);
  Material* Own() { return object->getOrAdd<UIImageMatInst>()->Own(); }
};
struct UiContrastShaderEffect : UIMaterialEffect {  // up and down
  i32 _minValue = 1, _maxValue = 3;
  void onEnable() override { start(PulseC()); }
  void onDisable() override { stopRoutines(); }

 private:
  Routine PulseC();
};
struct UiShineShaderEffect : UIMaterialEffect {  // a light that runs across, once every so often
  void onFirstFrame() override { start(ShineC()); }

 private:
  Routine ShineC();
};

struct UIAnimated : Component {
  Vec2 Size;  // the one it ends with
  virtual void OnAwake() {}
  virtual void OnStart() {}
  void onCreate() override { OnAwake(); }
  void onFirstFrame() override { OnStart(); }
};
struct UIImageResize : UIAnimated {  // grows in from nothing
  ENUM_IN_CLASS(Direction, Horizontal, Vertical, Both)
  Direction Orientation = Direction::Both;
  f32 Speed = 8;
  void OnAwake() override;
  void OnStart() override;
  void onFrame() override;

 private:
  Vec2 InitialSize;
};
struct UICameraLook : Component {  // turned as the camera looks, e.g. a name above a head
  void onLateFrame() override;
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
struct SpriteAnimation : Component {  // pictures one after the other, for all animators that name it
  std::string _name;
  i32 _fps = 12;
  bool _loop = true;
  std::vector<Ref<Sprite>> _sprites;
  i32 FPS() const { return _fps; }
  std::pair<i32, Sprite*> GetFrame(i32) const;  // none before the first one, and after the last one unless it loops
};
struct SpriteAnimator : Component {
  Ref<Image> _image;  // none: the one on the own object
  Need<SpriteAnimation> _animation;
  void Play();
  void onCreate() override;
  void onEnable() override { Play(); }
  void onDisable() override { stopRoutines(); }

 private:
  Routine PlayC();
  RoutineHandle _playing;
  i32 _currentFrame = 0;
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

struct UIGlobeFillInverter : Component {  // shows what is missing
  Need<Image> m_Image;
  void OnChange(f32 v) { m_Image->setFill(1 - clamp01(v)); }
};
struct LetterSpacing : Component {  // of the text beside it, in hundredths of its size
  f32 m_spacing = 0;
  void onEnable() override;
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
struct UIRoundCut : VertexModifier {  // a picture in a ring: its corners go
  f32 zoom = 1;
  Vec2 middle{0.5f, 0.5f};  // of what is seen, from the lower left
  void modify(const Rect&, QuadList&, size_t, size_t) override;
};
struct UIFlippable : VertexModifier {
  bool m_Horizontal = false, m_Veritical = false;
  void SetHorizontal(bool);
  void SetVertical(bool);
  void modify(const Rect&, QuadList&, size_t, size_t) override;
};
struct UIDrawVertices : VertexModifier {  // for the gallery: the outlines of the triangles that a graphic is made of
  Color color{1, 0.8f, 0.2f, 0.8f};
  std::vector<QuadVertex> mesh;  // as it was painted last
  void modify(const Rect&, QuadList&, size_t, size_t) override;
};
struct UIStitchRun : Component {  // its children light up one after the other, and fade behind
  void onFrame() override;
};
struct UIStitchTurn : Component {  // a ring of twelve stitches advances one by one
  void onFrame() override;
};
