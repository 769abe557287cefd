// The events of this month and the next, and what happens on a day that was pressed.
#include "activities/windows/calendar_day.h"
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/kit_controls.h"
#include "ui/request.h"
#include "ui/web_picture.h"
#include "ui/window.h"

namespace {
constexpr i32 kMarked = 4;  // in the palette

struct Calendar : Component {
  std::vector<Ref<CalendarDay>> _days;  // seven a week
  std::vector<Ref<SceneObject>> _weeks;
  std::vector<Ref<Image>> _dayTabImage;  // by weekday
  Need<UI::UISwitchSelect> _selectField;
  Need<SceneObject> _spinner;
  Need<UIWindow> _window;

  void onCreate() override {
    _asked.Listen(PacketCode::CALENDAR_DATA, this, &Calendar::Open);
    _asked.Shows(*_spinner);
    PacketReceiver::RegisterCallback(PacketCode::CALENDAR_PIN, this, &Calendar::UpdatePin);
  }
  void onDisable() override { ClearSelectField(); }
  void HandleWindowState(bool open) {
    if (!open) return ClearSelectField();
    _asked.Ask(OutPacket(PacketCode::CALENDAR_DATA));
  }
  void Open(InPacket& p) {
    if (!_window->IsOpen()) return;
    if (auto info = CalendarInfo::Read(p)) {
      _calendarInfo = std::move(*info);
      SetCalendarSelector();
    }
  }
  void UpdatePin(InPacket& p) {
    const bool isPinned = p.GetBool();
    const auto date = CalendarDate::Read(p);
    if (isPinned) _calendarInfo.pinned.insert(date);
    else _calendarInfo.pinned.erase(date);
    the<CalendarEvents>().OnPin.raise({date, isPinned});
  }

 private:
  // ---- which month
  void ClearSelectField() {
    _selectField->onChange.off(this);
    _selectField->RemoveOptions();
  }
  void SetCalendarSelector() {
    ClearSelectField();
    for (auto& month : {_calendarInfo.today, _calendarInfo.today.NextMonth()}) {
      const bool isMonth = month.month >= 1 && month.month <= 12;
      _selectField->AddOption(str(isMonth ? TextManager::GetText(2378 + month.month) : "", " ", month.year));
    }
    _selectField->onChange.on(this, [this](i32 option, const std::string&) { CalendarMonthSelectorOnValueChanged(option); });
    _selectField->SelectOptionByIndex(0);
  }
  void CalendarMonthSelectorOnValueChanged(i32 option) {
    for (PictureQueue* queue : {&_queuedTextureBannerRequest, &_queuedTextureEventRequest}) Stop(*queue);
    UpdateCalendar(option == 0 ? _calendarInfo.today : _calendarInfo.today.NextMonth());
  }
  void UpdateCalendar(const CalendarDate& month) {  // its day is today, or 0
    const i32 first = month.FirstWeekday(), count = month.DaysInMonth();
    for (i32 i = 0; i < i32(_weeks.size()); ++i)
      _weeks[size_t(i)]->setActive(i * 7 < first + count);  // days fill only what is shown
    for (i32 i = 0; i < i32(_days.size()); ++i) {
      CalendarDay& cell = *_days[size_t(i)];
      cell.ResetData();
      if (i >= first && i < first + count) Fill(cell, {month.year, month.month, u8(i - first + 1)}, i - first + 1 == month.day);
    }
    const i32 today = month.day ? (first + month.day - 1) % 7 : -1;
    for (i32 i = 0; i < i32(_dayTabImage.size()); ++i) {
      EngineExtensions::SetColorId(*_dayTabImage[size_t(i)], kMarked);
      _dayTabImage[size_t(i)]->setAlpha(i == today ? 0.2f : 0);
    }
    for (PictureQueue* queue : {&_queuedTextureBannerRequest, &_queuedTextureEventRequest})
      queue->routine = start(LoadTexturesC(queue));
  }
  void Fill(CalendarDay& cell, const CalendarDate& date, bool isToday) {
    const auto at = _calendarInfo.days.find(date);
    if (at == _calendarInfo.days.end()) return cell.SetDay(date, isToday, false, nullptr, {});
    std::vector<CalendarDay::EventInfo> events;
    for (auto& e : at->second.events) {
      if (e.title.empty()) continue;
      Texture* picture = Request(_queuedTextureEventRequest, e.url_image, {&cell, events.size()});
      events.push_back({e.title, e.desc, picture});
    }
    Texture* decoration = Request(_queuedTextureBannerRequest, at->second.url_decoration, {&cell, 0});
    cell.SetDay(date, isToday, _calendarInfo.pinned.contains(date), decoration, std::move(events));
  }

  // ---- pictures: decorations of days beside those of events, each one by one
  struct Waiter {
    Ref<CalendarDay> day;
    size_t event_id = 0;
  };
  struct PictureQueue {
    std::map<std::string, std::vector<Waiter>> waiting;  // by address
    RoutineHandle routine;
    std::shared_ptr<HttpAnswer> answer;
  };
  Texture* Request(PictureQueue& queue, const std::string& address, Waiter waiter) {  // none: it comes later, if at all
    if (address.empty()) return nullptr;
    if (auto at = _loadedTextures.find(address); at != _loadedTextures.end()) return at->second.get();
    queue.waiting[address].push_back(std::move(waiter));
    return nullptr;
  }
  static void Stop(PictureQueue& queue) {
    queue.routine.stop();
    if (queue.answer) queue.answer->cancelled = true;
    queue.waiting.clear();
  }
  Routine LoadTexturesC(PictureQueue* queue) {
    for (; !queue->waiting.empty(); co_await nextFixedStep()) {
      const std::string address = queue->waiting.begin()->first;
      queue->answer = the<Http>().get(PictureRequest(address));
      co_await queue->answer;
      const auto waiters = std::move(queue->waiting.extract(address).mapped());
      auto picture = PictureOf(*queue->answer);
      if (!picture) continue;
      auto& kept = _loadedTextures[address];
      if (!kept) kept = std::move(picture);  // else the other queue was faster, and cells show it
      for (auto& [day, event] : waiters) {
        if (!day) continue;
        if (queue == &_queuedTextureBannerRequest) day->SetDayBannerTexture(kept.get());
        else day->SetEventTexture(event, kept.get());
      }
    }
  }
  CalendarInfo _calendarInfo;
  std::map<std::string, std::unique_ptr<Texture>> _loadedTextures;  // by address, for as long as the window lives
  PictureQueue _queuedTextureBannerRequest, _queuedTextureEventRequest;
  ::Request _asked{this};
};
COMPONENT(Calendar, Component, _days, _weeks, _dayTabImage, _selectField, _spinner, _window, HandleWindowState)

struct CalendarWindowInfo : Component {
  Need<UIWindow> _window;
  Need<Text> _title, _eventText;
  Need<Button> _buttonPin;
  Need<Image> _pinImage;
  std::vector<Ref<Sprite>> _pinSprites;  // pinned, not pinned
  Need<CalendarWindowInfoEventChannelSO> _calendarWindowInfoEventChannelSo{kCalendarDayInfo};

  void onCreate() override {
    _calendarWindowInfoEventChannelSo->OnEventRaised.on(this, &CalendarWindowInfo::Open);
    the<CalendarEvents>().OnPin.on(this, &CalendarWindowInfo::UpdatePin);
    _pin.Listen(PacketCode::CALENDAR_PIN);
    _pin.Names = [](InPacket& p) {
      p.GetBool();
      return KeyOf(CalendarDate::Read(p));
    };
    _pin.Locks(*_buttonPin);
  }
  void Open(const CalendarEventWindowInfo& info) {
    _calendarInfo = info;
    auto& [year, month, day] = info.date;
    _title->set(MyUtil::BuildString(2391, str(day, "-", month, "-", year)));
    std::string all;
    for (auto& words : info.eventsDescription) all += (all.empty() ? "" : "\n\n") + words;
    _eventText->set(all);
    EngineExtensions::SetColorId(*_eventText, kMarked);
    ShowPin(info.isPinned);
    _pin.Free();  // what is still awaited is about the one before
    _enabling.stop();
    _buttonPin->setInteractable(true);
    _window->Show();
  }
  void OnClickPin() {
    auto& [year, month, day] = _calendarInfo.date;
    _pin.Send(OutPacket(PacketCode::CALENDAR_PIN).AddUInt16(year).AddUInt8(month).AddUInt8(day), KeyOf(_calendarInfo.date));
  }

 private:
  static u64 KeyOf(const CalendarDate& d) { return u64(d.year) << 16 | u64(d.month) << 8 | d.day; }
  void UpdatePin(const CalendarPin& pin) {
    if (pin.date != _calendarInfo.date) return;
    ShowPin(pin.pinned);
    _buttonPin->setInteractable(false);
    _enabling.stop();
    _enabling = start(DelayUpdatePinButton());
  }
  void ShowPin(bool isPinned) {
    if (_pinSprites.size() == 2) _pinImage->setSprite(_pinSprites[!isPinned]);
  }
  Routine DelayUpdatePinButton() {
    co_await unscaledSeconds(5);
    _buttonPin->setInteractable(true);
  }
  CalendarEventWindowInfo _calendarInfo;
  RoutineHandle _enabling;
  Request _pin{this};
};
COMPONENT(CalendarWindowInfo, Component, _window, _title, _eventText, _buttonPin, _pinImage, _pinSprites,
          _calendarWindowInfoEventChannelSo, OnClickPin)
}  // namespace
