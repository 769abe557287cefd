#include "market/windows/time_left.h"

#include "data/my_util.h"
#include "engine/core/clock.h"

COMPONENT(UITimeLeft, Component, _text, _textId, _withSeconds)

std::string UITimeLeft::Describe(i64 seconds, bool withSeconds) {
  constexpr i64 kHour = 3600;
  if (seconds < kHour) return MyUtil::SecToString(seconds, false, false, true, withSeconds);
  return MyUtil::SecToString((seconds + kHour - 1) / kHour * kHour, false);
}
void UITimeLeft::Start(i64 seconds, f64 since) {
  _seconds = seconds, _since = since;
  Refresh();
}
void UITimeLeft::Refresh() {
  const i64 left = _seconds - i64(Time::now() - _since);
  std::string text = left > 0 ? Describe(left, _withSeconds) : "";
  _text->set(left > 0 && _textId ? format(TextManager::GetText(_textId), text) : text);
}
Routine UITimeLeft::CountC() {
  for (;; co_await seconds(1)) Refresh();
}
