// A cell of the calendar: a day with what happens on it, or nothing.
#pragma once
#include "activities/calendar_info.h"
#include "assets/channel.h"
#include "engine/ui/control.h"
#include "engine/ui/tween.h"

struct CalendarEventWindowInfo {  // of the day that was pressed
  CalendarDate date;
  bool isPinned = false;
  std::vector<std::string> eventsDescription;
};
CHANNEL_KIND(CalendarWindowInfoEventChannelSO, CalendarEventWindowInfo);
inline const ChannelName<CalendarWindowInfoEventChannelSO> kCalendarDayInfo{"Activities/CalendarDayInfoEvent"};

struct CalendarPin {
  CalendarDate date;
  bool pinned = false;
};
struct CalendarEvents {  // the<CalendarEvents>()
  Signal<const CalendarPin&> OnPin;
};

struct CalendarDay : Component {
  struct EventInfo {
    std::string _title, _desc;
    Ref<Texture> _texture;
  };
  bool HasData = false;
  Need<Image> _background;
  Need<Text> _dayText, _eventText;
  Need<RawImage> _bannerImage, _eventImage;
  Need<SceneObject> _highlight, _pinnedImage;
  Need<Button> _button;
  Need<CalendarWindowInfoEventChannelSO> _calendarWindowInfoEventChannelSo{kCalendarDayInfo};

  void SetDay(const CalendarDate&, bool isToday, bool isPinned, Texture* decoration, std::vector<EventInfo>);
  void ResetData();
  void SetDayBannerTexture(Texture*);
  void SetEventTexture(size_t event, Texture*);
  void OnClick() { _calendarWindowInfoEventChannelSo->RaiseEvent(_info); }
  void onCreate() override;

 private:
  static void ShowTexture(RawImage&, Texture*);
  Routine AnimEventC();
  RoutineHandle Fade(Graphic&, f32 to, f32 seconds);
  CalendarEventWindowInfo _info;
  std::vector<EventInfo> _eventInfos;
  TweenRunner _fade;
};
