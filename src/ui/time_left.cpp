/*
 * Counts a duration down as text, working out the rest from the wall clock on each refresh, so
 * that late ticks do not add up.
 */
#include "ui/time_left.h"

#include "data/my_util.h"
#include "engine/core/clock.h"

COMPONENT(UITimeLeft, Component, _text, _textId, _waitTextId, _withSeconds, _staysAtEnd)

std::string UITimeLeft::Describe(i64 seconds, bool withSeconds) {
  constexpr i64 kHour = 3600;
  if (seconds < kHour) return MyUtil::SecToString(seconds, false, false, true, withSeconds);
  // Rounded up to whole hours: 3601 seconds are shown as 7200.
  return MyUtil::SecToString((seconds + kHour - 1) / kHour * kHour, false);
}
void UITimeLeft::Start(i64 seconds, f64 since, i64 wait) {
  _seconds = seconds, _since = since, _wait = wait;
  Refresh();
}
void UITimeLeft::Refresh() {
  const i64 passed = i64(Time::wall() - _since);
  const bool waits = _wait > passed;
  // Both times count from _since. With _staysAtEnd the rest never falls below 1, so the text
  // stays.
  const i64 left = std::max((waits ? _wait : _seconds) - passed, i64(_staysAtEnd));
  const i32 words = waits ? _waitTextId : _textId;
  std::string text = left > 0 ? Describe(left, _withSeconds) : "";
  _text->set(left > 0 && words ? MyUtil::BuildString(words, text) : text);
}
Routine UITimeLeft::CountC() {
  for (;; co_await seconds(1)) Refresh();
}
