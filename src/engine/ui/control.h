// Controls: what a player presses, switches, drags or types into. States show as sprites, tints and a shift by two units.
#pragma once
#include "engine/core/wanted.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

struct Control : PointerTarget {  // the shared part: states and focus
  bool interactable = true;
  Ref<Image> target;                                       // whose sprite changes; else the image on the own object
  Ref<Sprite> hoverSprite, pressedSprite, disabledSprite;  // none: the usual one stays
  f32 disabledAlpha = 0.5f;                                // of the own canvas group, when there is one; in code use the setter
  f32 pressShift = 0;                                      // units the content sinks while pressed

  void setInteractable(bool);
  void setDisabledAlpha(f32);
  void lock(const Thing& by, bool on);  // not interactable until nobody locks it; then as others have set it meanwhile
  void unlock();                        // by everybody
  // Can't be pressed for Pointers::kOneTouch, whoever unlocks it: the second tap of a touch must not do the same again.
  void rest();
  void restSincePress();  // the same, from the last press on it while it was locked: it may do something else by now
  bool rests() const;
  bool usable() const;  // interactable, and so is every group above, and it does not rest
  bool isHovered() const { return hovered_; }
  bool isPressed() const { return pressed_; }

  u32 handles() const override { return Enter | Press | Select; }
  void onPointerEnter(PointerEvent&) override;
  void onPointerExit(PointerEvent&) override;
  void onPointerDown(PointerEvent&) override;
  void onPointerUp(PointerEvent&) override;
  void onEnable() override;
  void onDisable() override;

 protected:
  virtual void show();

 private:
  bool hovered_ = false, pressed_ = false;
  bool wanted_ = true;                          // what `interactable` will be without locks
  f64 restsUntil_ = 0, pressedAt_ = -INFINITY;  // unscaled clock
  Wanted locked_;
  bool isLocked_ = false;  // when it was last looked
};

struct Button : Control {
  Event<> onClick;
  void click();                                                   // as if pressed by the player; nothing when it is not usable
  u32 handles() const override { return Enter | Press | Click; }  // not selected: it has nothing to do with keys
  void onPointerClick(PointerEvent&) override;
};

struct ToggleGroup;
struct Toggle : Control {
  bool isOn = false;
  Ref<ToggleGroup> group;  // whoever stands directly in one belongs to it; rows of lists join by themselves
  Ref<Graphic> mark;       // shown while it is on
  Ref<Sprite> onSprite;    // of the target while it is on
  Event<bool> onValueChanged;

  void set(bool on, bool tell = true);
  void clear();             // off, also the one that its group keeps on; tells nobody. Rows that are filled again begin with it
  void join(ToggleGroup*);  // leaves the one before; a toggle that is on switches the others of its new group off
  u32 handles() const override { return Control::handles() | Click; }
  void onPointerClick(PointerEvent&) override;
  void onEnable() override;
  void onDisable() override;

 protected:
  void show() override;

 private:
  void takeGroup(bool tell);
};
struct ToggleGroup : Component {  // at most one toggle is on
  bool allowNone = false;
  Ref<Toggle> on;
};

struct Slider : Control {
  f32 value = 0, least = 0, most = 1;
  bool whole = false;  // whole numbers only
  bool vertical = false;
  Ref<SceneObject> fill;  // stretches from the start to the value
  Ref<SceneObject> handle;
  Event<f32> onValueChanged;

  void set(f32 value, bool tell = true);
  void setRange(f32 from, f32 to);
  f32 fraction() const { return most > least ? (value - least) / (most - least) : 0; }
  u32 handles() const override { return Control::handles() | Click | Drag; }
  bool takesDrag(const PointerEvent&) const override;
  void onPointerDown(PointerEvent&) override;
  void onPointerClick(PointerEvent&) override;
  void onDrag(PointerEvent&) override;
  void onEnable() override;

 private:
  void follow(const PointerEvent&);
  void place();
};

struct ScrollBar : Control {   // value 1 at the top or the left end
  f32 value = 1, span = 0.1f;  // span: visible share of the whole
  bool vertical = true;
  Ref<SceneObject> handle;
  Event<f32> onValueChanged;

  void set(f32 value, f32 span, bool tell = true);
  u32 handles() const override { return Control::handles() | Drag; }
  void onPointerDown(PointerEvent&) override;
  void onDrag(PointerEvent&) override;
  void onEnable() override;

 private:
  void follow(const PointerEvent&);
  void place();
};

struct ScrollView : PointerTarget {  // drags and wheels its content; goes on by itself and comes back from beyond the ends
  Ref<SceneObject> content;
  Ref<ScrollBar> bar;
  bool horizontal = false, vertical = true;
  f32 wheelStep = 96;
  Event<Vec2> onValueChanged;

  Vec2 position() const;  // (0, 1) shows the upper left corner of the content, (1, 0) the lower right one
  void setPosition(Vec2);
  void scrollTo(Vec2 offset, f32 seconds);  // units from the upper left corner
  Vec2 offset() const;
  void setOffset(Vec2);
  void shift(Vec2 by);      // the content has grown above what is seen: the same stays in view, dragged or gliding
  void aimAt(Vec2 offset);  // of a running scrollTo, when the content has grown; at once when there is none
  void keepInside();        // the content may have become shorter: then its end is seen, and not the emptiness behind it
  bool isScrolling() const { return left_ > 0; }
  bool isTurned() const { return turned_; }  // the last one to move it was the wheel, which leads it elsewhere
  Vec2 velocity;                             // units a second

  u32 handles() const override { return Drag | Scroll | Press; }
  void onPointerDown(PointerEvent&) override;
  void onBeginDrag(PointerEvent&) override;
  void onDrag(PointerEvent&) override;
  void onEndDrag(PointerEvent&) override;
  void onScroll(PointerEvent&) override;
  void onCreate() override;
  void onLateFrame() override;

 private:
  Vec2 range() const;  // how far the content can go
  void moved();
  bool dragging_ = false, turned_ = false;
  Vec2 shown_{-1, -1}, target_, range_;
  f32 left_ = 0;  // seconds of a running scrollTo
};

struct InputField : Control {
  ENUM_IN_CLASS(Content, Any, Integer, Name, Mail, Password)
  std::string text;
  Content content = Content::Any;
  i32 limit = 0;  // UTF-16 units; 0: none of its own
  bool multiline = false, readOnly = false;
  Need<Text> label;
  Ref<Text> placeholder;
  Ref<SceneObject> caret;
  Vec2 caretOffset;                                       // from where it would stand
  std::function<std::string(const std::string&)> filter;  // what it makes of a new text stands there
  Event<std::string> onValueChanged, onSubmitted, onEndEdit;
  Event<bool> onFocusChanged;

  void set(std::string, bool tell = true);
  void reveal(bool on);  // a password can be read
  bool isFocused() const { return focused_; }
  bool reads(sv key) const;  // while it has the focus, "Submit" or "Cancel": else it is for the form in which the field stands
  void focus();
  void leave();
  void takeTyped();  // before a key that ends it counts

  u32 handles() const override { return Control::handles() | Click | Drag; }
  bool takesDrag(const PointerEvent&) const override;
  void onPointerDown(PointerEvent&) override;
  void onDrag(PointerEvent&) override;
  void onSelect() override;
  void onDeselect() override;
  void onFrame() override;
  void onEnable() override;
  void onDisable() override;

 private:
  void askForText() const;
  void keepComposed();  // what the input method has begun
  void type(sv);
  void erase(int direction);
  void move(int direction, bool select);
  void toNeighbour(bool back);
  void refresh();
  void placeCaret();
  size_t at(const PointerEvent&) const;
  size_t byteAt(Vec2 inLabel) const;
  Vec2 placeOf(size_t byte) const;  // in the label: where a caret before it stands
  std::pair<size_t, size_t> selection() const { return std::minmax(caret_, anchor_); }
  bool isMasked() const { return content == Content::Password && !revealed_; }
  std::string masked() const;
  bool focused_ = false, revealed_ = false;
  bool isOnScreen_ = false;        // the keyboard: that of a phone, or of whoever has touched the field with a finger
  size_t caret_ = 0, anchor_ = 0;  // bytes
  std::string composed_;           // by the input method, not yet part of the text
  f32 caretWidth_ = 0;
  f32 scrolled_ = 0;  // units the text stands to the left, so that the caret is seen
  f64 blinkFrom_ = 0;
  u64 focusedIn_ = 0;  // frame
};

// ---- companions: what a state changes beside the control itself ---------------------------------------------------
struct TextState : Component {  // beside a toggle: the colour of the texts below
  Color onColor, offColor;
  void Show(bool on);
  void onCreate() override;
  void onEnable() override;
};
struct FieldState : Component {  // beside a field
  Ref<Sprite> focusSprite;
  void onCreate() override;
};
