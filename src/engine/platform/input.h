// What the player's hands did, as one plain struct: the window feeds it, tests feed it by hand. Pixels count from the
// lower left. "In this frame" holds until the frame ends. Fixed steps do not come in every frame: a key that went down or up
// counts for the whole next one, and only for that.
#pragma once
#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/math.h"

// clang-format off
enum class Key : u16 {  // letters and digits are their upper-case characters
  None = 0, Backspace = 8, Tab = 9, Return = 13, Escape = 27, Space = 32, Comma = 44, Minus = 45, Period = 46, Slash = 47,
  Digit0 = 48, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Backquote = 96,
  A = 65, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Delete = 127,
  Left = 256, Right, Up, Down, Home, End, PageUp, PageDown, Insert,
  F1 = 272, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Pad0 = 288, Pad1, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9, PadEnter, PadPlus, PadMinus, PadPeriod,
  LeftShift = 304, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
  Count = 320
};
// clang-format on

struct Touch {
  i64 id = 0;
  i64 finger = 0;  // the window's number; it may have been that of a finger lifted in the same frame
  Vec2 position;
  bool down = true, cancelled = false;  // a lifted finger stays for one frame
  // A tap within one frame is down for this one and lifted in the next. If the finger is back by then, it is over at once.
  bool fresh = true, lifted = false;
  Vec2 later;  // where it slid in its first frame: there it is in the next
};

class Input {  // the<Input>()
 public:
  // ---- asked by the game
  Vec2 pointer() const { return pointer_; }
  bool button(int i) const { return buttons_[i]; }  // 0 left, 1 right, 2 middle
  Vec2 wheel() const { return wheel_; }             // notches in this frame, y up
  const std::vector<Touch>& touches() const { return touches_; }
  bool held(Key k) const { return held_[size_t(k)]; }
  bool pressed(Key k) const { return pressed_.has(k); }         // went down in this frame, or repeats
  const std::vector<Key>& presses() const { return presses_; }  // in their order, also one that came twice
  bool released(Key k) const { return released_.has(k); }
  bool pressed(sv named) const { return any(named, &Input::pressed); }  // "Submit", "Cancel", and what bind() added
  bool held(sv named) const { return any(named, &Input::held); }
  bool released(sv named) const { return any(named, &Input::released); }
  void bind(std::string named, std::vector<Key>);
  // Whoever handles a key first has used it: nobody else finds it pressed or held until it goes down anew.
  bool take(Key);  // false: it did not go down in this frame, or is used
  bool take(sv named);
  bool takeAll();                                                  // and what was typed
  std::string takeTyped() { return std::exchange(typed_, {}); }    // committed in this frame
  const std::string& composition() const { return composition_; }  // being composed
  bool hasFocus() const { return focus_; }

  // ---- wished by the interface
  bool wantsText = false;       // a field has the focus: the window opens the keyboard
  Box2 textPlace;               // pixels, where candidates may open
  u32 textAsked = 0;            // how often: each touch on a field asks anew, as the player may have put the keyboard away
  void askForText(Box2 place);  // keys that are held were meant for the game: the field gets them when they go down anew
  std::function<std::string()> clipboard;
  std::function<void(const std::string&)> setClipboard;

  // ---- fed by the window or a test
  void movePointer(Vec2 pixel) { pointer_ = pixel; }
  void setButton(int i, bool down);  // a click within one frame is held for this one
  void addWheel(Vec2 notches) { wheel_ += notches; }
  void touch(i64 finger, Vec2 pixel, bool down, bool cancelled = false);
  bool setKey(Key, bool down);  // false: it repeats and is used, also for what it would write
  void type(sv text) { typed_ += text; }
  void compose(std::string text);
  void setFocus(bool on);  // losing it lifts everything
  void endFrame();         // forgets what held for one frame; the loop calls it after each frame

 private:
  struct Changes {
    std::array<bool, size_t(Key::Count)> inFrame{};
    std::array<u64, size_t(Key::Count)> inStep{};  // number of the fixed step that sees it
    bool has(Key k) const {
      const Clock& c = the<Clock>();
      return c.inFixedStep ? inStep[size_t(k)] == c.fixedSteps : inFrame[size_t(k)];
    }
    void add(Key k) { inFrame[size_t(k)] = true, inStep[size_t(k)] = the<Clock>().fixedSteps + 1; }
    void remove(Key k) { inFrame[size_t(k)] = false, inStep[size_t(k)] = 0; }
  };
  bool any(sv named, bool (Input::*)(Key) const) const;
  Vec2 pointer_, wheel_;
  std::array<bool, 3> buttons_{}, freshButtons_{}, liftedButtons_{};
  std::vector<Touch> touches_;
  i64 lastTouch_ = 0;
  std::array<bool, size_t(Key::Count)> held_{}, used_{};  // used_: still down, but it is no press when it repeats
  Changes pressed_, released_;
  std::map<std::string, std::vector<Key>, std::less<>> named_{{"Submit", {Key::Return, Key::PadEnter}},
                                                              {"Cancel", {Key::Escape}}};
  std::vector<Key> presses_;
  std::string typed_, composition_;
  bool focus_ = true;
};
