#include "engine/platform/event_queue.h"

namespace {
using Event = EventQueue::Event;
bool isPress(const SDL_Event& e) { return e.type == SDL_MOUSEBUTTONDOWN || e.type == SDL_FINGERDOWN; }
bool isKey(const SDL_Event& e) { return e.type == SDL_KEYDOWN || e.type == SDL_KEYUP; }
bool isComposition(const SDL_Event& e) { return e.type == SDL_TEXTEDITING || e.type == SDL_TEXTEDITING_EXT; }
bool isEmpty(const SDL_Event& e) { return e.type == SDL_TEXTEDITING && !e.edit.text[0]; }
bool isModifier(SDL_Keycode k) { return k >= SDLK_LCTRL && k <= SDLK_RGUI; }
bool writes(SDL_Keycode k) {  // by itself
  if (k & SDLK_SCANCODE_MASK) return k >= SDLK_KP_DIVIDE && k <= SDLK_KP_PERIOD && k != SDLK_KP_ENTER;
  return k == 0 || (k >= SDLK_SPACE && k != SDLK_DELETE);
}
bool isCounted(SDL_Keycode k) {  // a field does it as often as the key went down in a frame
  return k == SDLK_BACKSPACE || k == SDLK_DELETE || k == SDLK_LEFT || k == SDLK_RIGHT;
}
bool leads(const SDL_Event& e, bool isWriting) {
  const SDL_Keysym& k = e.key.keysym;
  if (e.type != SDL_KEYDOWN || isModifier(k.sym)) return false;
  if (!isWriting) return k.sym == SDLK_RETURN || k.sym == SDLK_KP_ENTER;  // to where one may write
  return !writes(k.sym) || (k.mod & KMOD_CTRL);
}
}  // namespace

EventQueue::~EventQueue() {
  for (auto& e : waiting_)
    if (e.sdl.type == SDL_TEXTEDITING_EXT) SDL_free(e.sdl.editExt.text);
}

void EventQueue::read(bool isComposing) {
  wrote_ = led_ = false;
  if (waiting_.empty()) composing_ = isComposing;
  const size_t from = waiting_.size();
  for (SDL_Event e; SDL_PollEvent(&e);) {
    const SDL_Event* before = waiting_.size() > from ? &waiting_.back().sdl : nullptr;
    const bool isOfKey = before && before->type == SDL_KEYDOWN && writes(before->key.keysym.sym) &&
                         !(composing_ && (before->key.keysym.mod & KMOD_CTRL));
    waiting_.push_back({e, isComposition(e) || (e.type == SDL_TEXTINPUT && !isOfKey), !SDL_IsTextInputActive()});
  }
  sort(from);
}

// A key that reaches us while something is being composed has ended that, and a press comes behind what was typed before it.
void EventQueue::sort(size_t from) {
  auto made = [](const Event& e) { return e.isMade; };
  for (size_t i = from; i < waiting_.size(); ++i) {
    const SDL_Event& e = waiting_[i].sdl;
    const bool press = isPress(e);
    if (isComposition(e)) composing_ = !isEmpty(e);
    if (!composing_ || !(press || (e.type == SDL_KEYDOWN && !isModifier(e.key.keysym.sym)))) continue;
    const auto begin = waiting_.begin() + i64(i);
    auto end = begin;
    bool isOver = false;
    for (auto at = std::find_if(begin, waiting_.end(), made); at != waiting_.end() && !isOver;) {
      const auto next = std::find_if(at + 1, waiting_.end(), made);
      // Some methods empty it before they write what it was, and then the word may go on.
      const bool goesOn = next != waiting_.end() && next->sdl.type == SDL_TEXTINPUT;
      isOver = isEmpty(at->sdl) && !goesOn;
      if (isOver || press) end = at + 1;
      at = next;
    }
    if (std::stable_partition(begin, end, made) != begin) --i;
  }
}

std::optional<Event> EventQueue::next(bool isWriting) {
  if (waiting_.empty()) return {};
  const Event next = waiting_.front();
  const SDL_Event& e = next.sdl;
  const bool isTyped = isKey(e) || isComposition(e) || e.type == SDL_TEXTINPUT;
  const SDL_Keycode key = isKey(e) ? e.key.keysym.sym : 0, down = e.type == SDL_KEYDOWN ? key : 0;
  const bool repeats = key && key == last_ && (isCounted(key) || e.key.repeat);
  const bool isFirst = isPress(e) || down == SDLK_LCTRL || down == SDLK_RCTRL;
  if ((led_ && isTyped && !repeats) || (isWriting && wrote_ && isFirst)) return {};
  wrote_ |= isTyped && e.type != SDL_KEYUP;
  if ((isWriting && isPress(e)) || leads(e, isWriting)) led_ = true, last_ = down;
  waiting_.pop_front();
  return next;
}
