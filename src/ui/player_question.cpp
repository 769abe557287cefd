#include "ui/player_question.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/ui/control.h"
#include "net/network_manager.h"

COMPONENT(PlayerQuestion, Component, _timeLeft)

namespace {
struct Questions {  // the<Questions>()
  std::vector<Ref<PlayerQuestion>> shown;
};
}  // namespace

void PlayerQuestion::onCreate() {
  NetworkManager::Get().OnDisconnect.on(this, [this] { _end = 0; });  // nobody waits for the answer any more
}
void PlayerQuestion::onEnable() {
  Stack();
  LetTouch(false);
  _seenFrom = Time::unscaledNow();
}
void PlayerQuestion::onDisable() { LetTouch(true); }
void PlayerQuestion::Begin(i32 seconds, std::function<void()> whenOver) {
  _whenOver = std::move(whenOver);
  _duration = std::max(seconds, 1);
  _end = Time::wall() + seconds;
  _seenFrom = Time::unscaledNow();
  LetTouch(false);
}
void PlayerQuestion::LetTouch(bool on) { object->getOrAdd<CanvasGroup>()->ignoreHits = !on; }

void PlayerQuestion::onFrame() {
  constexpr f64 kUnseen = 0.5;
  if (_whenOver && Time::wall() >= _end) return _whenOver();
  if (_timeLeft) _timeLeft->setFill(f32((_end - Time::wall()) / _duration));
  LetTouch(true);  // or nothing would be found there
  if (IsCovered()) _seenFrom = Time::unscaledNow();
  LetTouch(Time::unscaledNow() - _seenFrom >= kUnseen);
}
bool PlayerQuestion::IsCovered() const {
  std::vector<Button*> buttons;
  object->all(buttons);
  return std::ranges::any_of(buttons, [this](Button* b) {
    const Rect& r = *Rect::of(b->object);
    const SceneObject* top = the<Pointers>().hit(r.toCanvas() * r.box().center());
    return !top || !top->isUnder(object);
  });
}

// It stays where it is when those below it go: what a finger is about to touch does not move.
void PlayerQuestion::Stack() {
  constexpr f32 kGap = 8, kLife = 136;  // units; the second from the upper edge: one's own life is never covered
  Rect& own = *Rect::of(object);
  if (own.place.empty()) return;
  auto& shown = the<Questions>().shown;
  std::erase_if(shown, [this](auto& q) { return !q || !q->isRunning() || q == this; });
  const Vec2 first = own.at - std::exchange(_moved, Vec2());
  auto isInTheWay = [&](auto& q) {
    const Vec2 apart = q->_moved - _moved, theirs = Rect::of(q->object)->size;
    return apart.x < own.size.x && -apart.x < theirs.x && apart.y < own.size.y && -apart.y < theirs.y;
  };
  for (auto q = shown.begin(); (q = std::ranges::find_if(shown, isInTheWay)) != shown.end();) {
    _moved.y = (*q)->_moved.y + Rect::of((*q)->object)->size.y + kGap;
    if (first.y + _moved.y + own.size.y > -kLife) _moved = {_moved.x + own.size.x + kGap, 0};
  }
  own.setAt(first + _moved);
  shown.push_back(this);
}
