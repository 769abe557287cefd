#include "engine/platform/input.h"

bool Input::any(sv named, bool (Input::*is)(Key) const) const {
  auto i = named_.find(named);
  return i != named_.end() && std::any_of(i->second.begin(), i->second.end(), [&](Key k) { return (this->*is)(k); });
}
void Input::bind(std::string named, std::vector<Key> keys) { named_[std::move(named)] = std::move(keys); }

void Input::setButton(int i, bool down) {
  freshButtons_[i] = freshButtons_[i] || (down && !buttons_[i]);
  liftedButtons_[i] = !down && freshButtons_[i];
  buttons_[i] = down || liftedButtons_[i];
}
void Input::touch(i64 finger, Vec2 pixel, bool down, bool cancelled) {
  for (auto& t : touches_)
    if (t.finger == finger && t.down) {
      if (t.lifted) {  // a tap, and the finger is back in the same frame
        t.down = false;
        break;
      }
      (t.fresh ? t.later : t.position) = pixel, t.cancelled = cancelled;
      t.lifted = !down && t.fresh;
      t.down = down || t.lifted;
      return;
    }
  if (down) touches_.push_back({.id = ++lastTouch_, .finger = finger, .position = pixel, .later = pixel});
}
void Input::askForText(Box2 place) {
  if (!std::exchange(wantsText, true))
    for (size_t k = 0; k < size_t(Key::LeftShift); ++k) pressed_.remove(Key(k)), used_[k] |= held_[k];
  textPlace = place, ++textAsked;
}
bool Input::setKey(Key k, bool down) {
  if (k == Key::None || k >= Key::Count) return true;
  if (down && used_[size_t(k)]) return false;
  used_[size_t(k)] = false;
  if (down) pressed_.add(k), presses_.push_back(k);
  else if (held_[size_t(k)]) released_.add(k);
  held_[size_t(k)] = down;
  return true;
}
bool Input::take(Key k) {
  if (!pressed(k)) return false;
  pressed_.remove(k);
  used_[size_t(k)] |= std::exchange(held_[size_t(k)], false);
  return true;
}
bool Input::take(sv named) {
  auto i = named_.find(named);
  return i != named_.end() && std::ranges::count_if(i->second, [this](Key k) { return take(k); }) > 0;
}
bool Input::takeAll() {
  typed_.clear();
  bool any = false;
  for (size_t k = 0; k < held_.size(); ++k) any |= take(Key(k));
  return any;
}
void Input::compose(std::string text) {
  // Some methods keep it to themselves that a key went up meanwhile: what was held before counts as lifted.
  if (!text.empty())
    for (auto* keys : {&held_, &used_}) std::fill_n(keys->begin(), size_t(Key::LeftShift), false);
  composition_ = std::move(text);
}
void Input::setFocus(bool on) {
  if (!on) {
    for (size_t k = 0; k < held_.size(); ++k) setKey(Key(k), false);
    buttons_ = liftedButtons_ = {};
    for (auto& t : touches_) t.down = t.lifted = false, t.cancelled = true;
    composition_.clear();
  }
  focus_ = on;
}
void Input::endFrame() {
  wheel_ = {};
  pressed_.inFrame = released_.inFrame = {};
  presses_.clear();
  typed_.clear();
  for (size_t i = 0; i < buttons_.size(); ++i) buttons_[i] = buttons_[i] && !liftedButtons_[i];
  freshButtons_ = liftedButtons_ = {};
  std::erase_if(touches_, [](auto& t) { return !t.down; });
  for (auto& t : touches_) {
    if (t.fresh) t.position = t.later;
    t.down = !t.lifted, t.fresh = t.lifted = false;
  }
}
