#include "engine/platform/window.h"

#include <SDL2/SDL.h>

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "engine/platform/event_queue.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"

struct Window::Body {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  bool typing = true;  // SDL starts so; an input method would take the keys of the game
  u32 textAsked = 0;
  EventQueue events;
  std::string composed, kept;  // by the input method; what a field kept of it, which some methods send all the same
  bool writes = true;          // the key whose text comes next: not with Control, nor one that is held for the game
};

Window::Window() = default;
Window::~Window() {
  if (!body_) return;
  if (body_->context) SDL_GL_DeleteContext(body_->context);
  if (body_->window) SDL_DestroyWindow(body_->window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::open(std::string title, int width, int height) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else a long composition comes in pieces
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");   // a swipe from the edge is that key, too
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  bool none = !getenv("DISPLAY") && !getenv("WAYLAND_DISPLAY") && !getenv("SDL_VIDEODRIVER");
  if (none) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    log(Log::Info, "No display: nobody sees the window");
  }
  auto check = [](bool ok, sv what) {
    if (!ok) throw std::runtime_error(str(what, ": ", SDL_GetError()));
  };
  check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "no display");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the world has a picture of its own
  body_ = std::make_unique<Body>();
  body_->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  check(body_->window, "no window");
  body_->context = SDL_GL_CreateContext(body_->window);
  check(body_->context, "no OpenGL ES 3 context");
  SDL_GL_SetSwapInterval(0);
  Input& in = the<Input>();
  in.clipboard = [] {
    char* text = SDL_GetClipboardText();
    std::string s = text ? text : "";
    SDL_free(text);
    return s;
  };
  in.setClipboard = [](const std::string& s) { SDL_SetClipboardText(s.c_str()); };
  update();
}

void Window::makeCurrent() { SDL_GL_MakeCurrent(body_->window, body_->context); }
void Window::show() { SDL_GL_SwapWindow(body_->window); }
void Window::setFullScreen(bool on) {
  if (body_) SDL_SetWindowFullscreen(body_->window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}
bool Window::isFullScreen() const { return body_ && SDL_GetWindowFlags(body_->window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }
void Window::setSize(int w, int h) {
  if (body_) SDL_SetWindowSize(body_->window, w, h);
}

static Key keyOf(const SDL_Keysym& pressed) {
  const SDL_Keycode k = pressed.sym;
  const int place = pressed.scancode - SDL_SCANCODE_A;  // among the letters of an American keyboard
  if (place >= 0 && place < 26 && isOfOtherScript(char32_t(k))) return Key(int(Key::A) + place);
  const int inRow = pressed.scancode - SDL_SCANCODE_1;  // above the letters, where a French keyboard writes signs
  if (inRow >= 0 && inRow < 10 && !(k >= '0' && k <= '9')) {
    const SDL_Keycode digit = SDLK_0 + (inRow + 1) % 10;
    const SDL_Scancode own = SDL_GetScancodeFromKey(digit);  // a Hungarian 0 stands before the 1, and a letter after the 9
    if (own == SDL_SCANCODE_UNKNOWN || own == pressed.scancode) return Key(digit);
  }
  if (k >= 'a' && k <= 'z') return Key(k - 'a' + 'A');
  if (k > 0 && k < 128) return Key(k);
  if (k >= SDLK_F1 && k <= SDLK_F12) return Key(int(Key::F1) + k - SDLK_F1);
  if (k >= SDLK_KP_1 && k <= SDLK_KP_9) return Key(int(Key::Pad1) + k - SDLK_KP_1);
  switch (k) {
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_PAGEUP: return Key::PageUp;
    case SDLK_PAGEDOWN: return Key::PageDown;
    case SDLK_INSERT: return Key::Insert;
    case SDLK_KP_0: return Key::Pad0;
    case SDLK_KP_ENTER: return Key::PadEnter;
    case SDLK_KP_PLUS: return Key::PadPlus;
    case SDLK_KP_MINUS: return Key::PadMinus;
    case SDLK_KP_PERIOD: return Key::PadPeriod;
    case SDLK_LSHIFT: return Key::LeftShift;
    case SDLK_RSHIFT: return Key::RightShift;
    case SDLK_LCTRL: return Key::LeftControl;
    case SDLK_RCTRL: return Key::RightControl;
    case SDLK_LALT: return Key::LeftAlt;
    case SDLK_RALT: return Key::RightAlt;
    case SDLK_AC_BACK: return Key::Escape;
    default: return Key::None;
  }
}

// What a key writes that went down before SDL knew that somebody would write. A sign above a digit is not known.
static std::string letterOf(const SDL_Keysym& pressed) {
  const bool isShifted = pressed.mod & KMOD_SHIFT, isLetter = pressed.sym >= 'a' && pressed.sym <= 'z';
  const SDL_Keycode k = pressed.sym;
  std::string text;
  if (k < SDLK_SPACE || k == SDLK_DELETE || (k & SDLK_SCANCODE_MASK) || (k < 128 && isShifted && !isLetter)) return text;
  appendCharacter(text, char32_t(isLetter && isShifted != bool(pressed.mod & KMOD_CAPS) ? k - 'a' + 'A' : k));
  return text;
}

void Window::update() {
  Input& in = the<Input>();
  int w = 0, h = 0, points = 1, unused = 0;
  SDL_GL_GetDrawableSize(body_->window, &w, &h);
  SDL_GetWindowSize(body_->window, &points, &unused);
  f32 density = f32(w) / f32(std::max(points, 1));
  auto pixel = [&](f32 x, f32 y) { return Vec2{x * density, f32(h) - y * density}; };
  const auto& facts = Client::current().environment;
  const Box2 safe{{facts.cutOuts.left, facts.cutOuts.bottom}, {f32(w) - facts.cutOuts.right, f32(h) - facts.cutOuts.top}};
  if (w != width_ || h != height_ || safe != safe_) {
    width_ = w;
    height_ = h;
    safe_ = safe;
    the<Canvases>().setDisplay({f32(w), f32(h)}, safe, facts.isMobile);
  }
  const bool asked = std::exchange(body_->textAsked, in.textAsked) != in.textAsked;
  if (in.wantsText != body_->typing || (in.wantsText && asked)) {
    body_->typing = in.wantsText;
    Vec2 upperLeft = Vec2{in.textPlace.min.x, f32(h) - in.textPlace.max.y} / density, size = in.textPlace.size() / density;
    SDL_Rect place{int(upperLeft.x), int(upperLeft.y), int(size.x), int(size.y)};
    SDL_SetTextInputRect(&place);    // where candidates open
    if (!body_->composed.empty()) {  // its field has kept it, or is gone
      SDL_StopTextInput();
      body_->kept = std::exchange(body_->composed, {});
      in.compose({});
    }
    in.wantsText ? SDL_StartTextInput() : SDL_StopTextInput();
  }
  auto compose = [&](const char* text) {
    in.compose(text);
    if (*text) body_->kept.clear();
  };
  body_->events.read(!in.composition().empty());
  while (auto next = body_->events.next(in.wantsText)) {
    const SDL_Event& e = next->sdl;
    if (e.type >= SDL_KEYDOWN && e.type <= SDL_FINGERMOTION) lastTouch_ = Clock::real();
    switch (e.type) {
      case SDL_QUIT: closed_ = true; break;
      case SDL_MOUSEMOTION: in.movePointer(pixel(f32(e.motion.x), f32(e.motion.y))); break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP: {
        int button = e.button.button == SDL_BUTTON_LEFT ? 0 : e.button.button == SDL_BUTTON_RIGHT ? 1 : 2;
        in.movePointer(pixel(f32(e.button.x), f32(e.button.y)));
        in.setButton(button, e.type == SDL_MOUSEBUTTONDOWN);
        break;
      }
      case SDL_MOUSEWHEEL: in.addWheel({e.wheel.preciseX, e.wheel.preciseY}); break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        in.touch(e.tfinger.fingerId, {e.tfinger.x * f32(w), (1 - e.tfinger.y) * f32(h)}, e.type != SDL_FINGERUP);
        break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        body_->writes = in.setKey(keyOf(e.key.keysym), e.type == SDL_KEYDOWN) && !(e.key.keysym.mod & KMOD_CTRL);
        if (next->isMute && in.wantsText && body_->writes && e.type == SDL_KEYDOWN) in.type(letterOf(e.key.keysym));
        break;
      case SDL_TEXTINPUT:
        if (!next->isMade && !body_->writes) break;
        if (next->isMade && body_->kept.starts_with(e.text.text)) body_->kept.erase(0, sv(e.text.text).size());
        else in.type(e.text.text);
        break;
      case SDL_TEXTEDITING: compose(e.edit.text); break;
      case SDL_TEXTEDITING_EXT:
        compose(e.editExt.text);
        SDL_free(e.editExt.text);
        break;
      case SDL_WINDOWEVENT: {
        u8 what = e.window.event;
        if (what == SDL_WINDOWEVENT_MINIMIZED || what == SDL_WINDOWEVENT_HIDDEN) shown_ = false;
        if (what == SDL_WINDOWEVENT_RESTORED || what == SDL_WINDOWEVENT_SHOWN || what == SDL_WINDOWEVENT_MAXIMIZED) shown_ = true;
        bool gained = what == SDL_WINDOWEVENT_FOCUS_GAINED;
        if (!gained && what != SDL_WINDOWEVENT_FOCUS_LOST) break;
        if (!gained && !in.composition().empty()) in.type(body_->kept = in.composition());
        in.setFocus(gained);
        the<Hooks>().focus(gained);
        break;
      }
      case SDL_RENDER_DEVICE_RESET:
        body_->context = SDL_GL_GetCurrentContext();
        newContext_ = true;
        break;
      case SDL_APP_DIDENTERBACKGROUND: shown_ = false; break;
      case SDL_APP_WILLENTERFOREGROUND: shown_ = true; break;
      default: break;
    }
  }
  body_->composed = in.composition();
}
