#include "activities/windows/calendar_day.h"

#include "engine/core/log.h"
#include "ui/extensions.h"

COMPONENT(CalendarDay, Component, _background, _dayText, _eventText, _bannerImage, _eventImage, _highlight, _pinnedImage, _button,
          _calendarWindowInfoEventChannelSo, OnClick)

void CalendarDay::onCreate() {
  ResetData();
  the<CalendarEvents>().OnPin.on(this, [this](const CalendarPin& pin) {
    if (!HasData || pin.date != _info.date) return;
    _info.isPinned = pin.pinned;
    _pinnedImage->setActive(pin.pinned);
  });
}
void CalendarDay::ResetData() {
  stopRoutines();
  HasData = false;
  _info = {};
  _eventInfos.clear();
  _background->setAlpha(0.5f);
  _dayText->set("");
  _eventText->set("");
  for (RawImage* image : {_bannerImage.get(), _eventImage.get()}) ShowTexture(*image, nullptr);
  _pinnedImage->setActive(false);
  _highlight->setActive(false);
  _button->setInteractable(false);
}
void CalendarDay::SetDay(const CalendarDate& date, bool isToday, bool isPinned, Texture* decoration,
                         std::vector<EventInfo> events) {
  HasData = true;
  _info = {date, isPinned, {}};
  for (auto& e : events) _info.eventsDescription.push_back(e._desc);
  _eventInfos = std::move(events);
  _background->setAlpha(1);
  _dayText->set(str(date.day));
  if (isToday) EngineExtensions::SetColorId(*_dayText, 4);
  else _dayText->setColor({});
  _highlight->setActive(isToday);
  _pinnedImage->setActive(isPinned);
  ShowTexture(*_bannerImage, decoration);
  _button->setInteractable(!_eventInfos.empty());
  if (_eventInfos.empty()) return;
  _eventText->set(_eventInfos[0]._title);
  _eventText->setAlpha(1);
  ShowTexture(*_eventImage, _eventInfos[0]._texture.get());
  if (_eventInfos.size() > 1) start(AnimEventC());
}
void CalendarDay::ShowTexture(RawImage& image, Texture* texture) {
  image.setTexture(texture);
  image.setColor(Color().withAlpha(texture ? 1 : 0));
}
void CalendarDay::SetDayBannerTexture(Texture* t) { ShowTexture(*_bannerImage, t); }
void CalendarDay::SetEventTexture(size_t event, Texture* t) {
  if (event >= _eventInfos.size() || !t) return;
  _eventInfos[event]._texture = t;
  if (event == 0) ShowTexture(*_eventImage, t);
}

RoutineHandle CalendarDay::Fade(Graphic& what, f32 to, f32 seconds) {
  return _fade.start(*this, {.from = 1 - to, .to = to, .seconds = seconds, .changed = [&what](f32 v) { what.setAlpha(v); }});
}
Routine CalendarDay::AnimEventC() {  // one event after the other
  for (size_t i = 0;; i = (i + 1) % _eventInfos.size()) {
    const bool hasPicture = _eventInfos[i]._texture.get() != nullptr;
    _eventText->set(_eventInfos[i]._title);
    _eventText->setAlpha(0);
    _eventImage->setTexture(_eventInfos[i]._texture);
    _eventImage->setAlpha(0);
    if (hasPicture) co_await Fade(*_eventImage, 1, 0.5f);
    co_await Fade(*_eventText, 1, 0.1f);
    co_await seconds(5);
    if (hasPicture) co_await Fade(*_eventImage, 0, 0.5f);
    co_await Fade(*_eventText, 0, 0.1f);
    co_await nextFixedStep();
    co_await nextFixedStep();
  }
}
