// What somebody types is in the same fields however slow the computer is, and whatever an input method makes of it.
#include <SDL2/SDL.h>

#include <random>

#include "engine/platform/window.h"
#include "tests/ui/fixture.h"
#include "ui/key_turn.h"

namespace {
enum class Method { None, Empties, Writes };  // what it does first with a word that has ended: both are usual

// SDL tells of all keys since the last time, and then of what the input method made of those that it took.
// a, b, c, blank and 1 are written, \t, \r and \b are these keys. < and H: Left and Home; S: Left with Shift; V: a paste;
// R: \b is held, and repeats. ( and ): a press on the first or the second field.
struct Typist {
  Method method = Method::None;
  std::string composed;
  std::vector<SDL_Event> keys, made;

  static SDL_Event& add(std::vector<SDL_Event>& to, u32 type) {
    SDL_Event e{};
    e.type = type;
    return to.emplace_back(e);
  }
  static void write(std::vector<SDL_Event>& to, sv s) { s.copy(add(to, SDL_TEXTINPUT).text.text, s.size()); }
  void compose(sv s) { s.copy(add(made, SDL_TEXTEDITING).edit.text, s.size()); }
  void end() {
    if (composed.empty()) return;
    if (method == Method::Empties) compose("");
    write(made, std::exchange(composed, ""));
    compose("");
  }
  void press(Vec2 pixel) {
    for (u32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
      auto& button = add(keys, type).button;
      button.button = SDL_BUTTON_LEFT;
      button.x = i32(pixel.x), button.y = i32(pixel.y);
    }
  }
  void type(char what) {
    if (method != Method::None && what >= 'a') return compose(composed += what);
    if (method != Method::None && what == '\b' && !composed.empty()) return composed.pop_back(), compose(composed);
    static const std::map<char, std::array<i32, 3>> named{{'<', {SDLK_LEFT}},
                                                          {'H', {SDLK_HOME}},
                                                          {'R', {SDLK_BACKSPACE}},
                                                          {'S', {SDLK_LEFT, SDLK_LSHIFT, KMOD_LSHIFT}},
                                                          {'V', {SDLK_v, SDLK_LCTRL, KMOD_LCTRL}}};
    auto found = named.find(what);
    auto [key, with, held] = found == named.end() ? std::array<i32, 3>{what} : found->second;
    auto tell = [this, held](u32 type, i32 k, bool repeats = false) {
      auto& e = add(keys, type).key;
      e.keysym = {SDL_GetScancodeFromKey(k), k, u16(held), 0};
      e.repeat = repeats;
    };
    if (with) tell(SDL_KEYDOWN, with);
    tell(SDL_KEYDOWN, key);
    if (found == named.end() && what >= ' ') write(keys, {&what, 1});
    for (i32 n = what == 'R' ? 2 : 0; n--;) tell(SDL_KEYDOWN, key, true);
    tell(SDL_KEYUP, key);
    if (with) tell(SDL_KEYUP, with);
    end();
  }
};

struct TypingTest : CanvasFixture {
  InputField *name, *note;
  std::string confirmed;
  TypingTest() {
    the<Glyphs>().wait = true;
    the<Window>().open("test", 1280, 720);
    the<Input>().clipboard = [] { return "PP"; };
    name = field(0), note = field(-200);
    auto& keys = KeyTurn::On(*root, KeyLayer::Menu);
    keys.fields = {name, note};
    keys.onEnter.on(name, [this] {
      confirmed += name->text + "," + note->text + ";";
      name->set(""), note->set(""), name->focus();
    });
  }
  InputField* field(f32 y) {
    return make<InputField>([this](auto& f) { f.label = box({}, {300, 50}, f.object)->template add<Text>(); }, {300, 50}, {0, y});
  }
  void frame(std::vector<SDL_Event> events = {}) {
    for (auto& e : events) SDL_PushEvent(&e);
    the<Window>().update();
    frames(1);
    the<Input>().endFrame();
  }
  void rest() {
    for (i32 i = 0; i < 40; ++i) frame();
  }
  std::string write(sv what, Method method, const std::vector<size_t>& pieces) {  // how many come in a frame
    the<Pointers>().select(nullptr);
    rest();
    confirmed.clear();
    name->set(""), note->set(""), name->focus();
    frame();
    Typist hands{method, {}, {}, {}};
    bool isKnown = false;  // what is composed; nobody writes a word and goes elsewhere within a frame
    auto tell = [&] {
      isKnown = !hands.composed.empty();
      hands.keys.insert(hands.keys.end(), hands.made.begin(), hands.made.end());
      hands.made.clear();
      frame(std::exchange(hands.keys, {}));
    };
    size_t piece = 0, left = pieces[0];
    for (char c : what) {
      if (c < 'a' && !hands.composed.empty() && !isKnown) tell();
      const bool isPress = c == '(' || c == ')';
      isPress ? hands.press({20, c == '(' ? 10.f : 110.f}) : hands.type(c);
      if (isPress && !hands.composed.empty()) {  // the window ends that, and some methods tell it all the same
        tell(), rest();
        hands.compose("");
        if (method == Method::Empties) Typist::write(hands.made, hands.composed);
        hands.composed.clear();
      }
      isKnown &= !hands.composed.empty();
      if (--left == 0) tell(), left = pieces[++piece];
    }
    hands.end(), tell(), rest();
    return confirmed + name->text + "," + note->text;
  }
};

TEST_F(TypingTest, ArrivesWholeInItsOrderAndItsField) {
  std::minstd_rand dice{1};
  auto any = [&](size_t sides) { return (dice() >> 8) % sides; };
  const std::vector<size_t> slowly(20, 1);
  for (i32 round = 0; round < 400; ++round) {
    std::string what;
    std::vector<size_t> pieces{9};
    for (size_t n = 2 + any(10); n--; pieces.push_back(1 + any(4))) {
      const char c = "abcabcabcabc 1 \t\t\r\b<HSVR()"[any(26)];
      what += (c == '(' || c == ')') && (what.ends_with('(') || what.ends_with(')')) ? 'a' : c;
    }
    std::ranges::reverse(pieces), pieces.push_back(9);
    const std::string right = write(what, Method::None, slowly);
    for (auto method : {Method::None, Method::Empties, Method::Writes}) {
      if (method != Method::None && what.find('S') != what.npos) continue;  // a word replaces what is chosen only once it ends
      ASSERT_EQ(write(what, method, slowly), right) << testing::PrintToString(what) << " by " << i32(method);
      ASSERT_EQ(write(what, method, pieces), right)
          << testing::PrintToString(what) << " by " << i32(method) << " in " << testing::PrintToString(pieces);
    }
  }
}
TEST_F(TypingTest, AWordThatAPhoneCorrectsIsThereAtOnce) {  // it takes back each letter with a press of its own
  name->set("a wrod"), name->focus();
  frame();
  Typist hands;
  for (i32 i = 0; i < 3; ++i) hands.type('\b');
  Typist::write(hands.keys, "ord");
  frame(hands.keys), frame();
  EXPECT_EQ(name->text, "a word");
}
}  // namespace
