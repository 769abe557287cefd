// The clock at the top of the gameplay screen, which arenas and guilds drive too, and below it what counts: scores, tasks.
// Each is there without the other.
#pragma once
#include "data/my_util.h"
#include "data/timer.h"
#include "engine/ui/text.h"
#include "ui/window.h"

struct UIUpperTimer : SingletonWindow<UIUpperTimer> {
  Ref<StringEventChannelSO> _updateTextEvent;
  Need<Text> TimeText, DescriptionText;
  Need<SceneObject> _clock, _descriptionContent;

  // Nothing happens while there is no such panel.
  static void StartTimer(u8 kind, u32 seconds);  // kind 0 counts down, others up
  static void StopTimer();
  static void UpdateText(std::string);
  static void UpdateText(std::function<std::string()>);  // asked again when the language changes
  template <class... A>
  static void UpdateText(i32 textId, const A&... a) {
    UpdateText([textId, a...] { return MyUtil::BuildString(textId, a...); });
  }

  void UpdateTime(u8 kind, u32 seconds);
  void UpdateTime(std::string clock);  // as it is, without a refresh
  void SetDescription(std::string);
  void SetDescription(std::function<std::string()>);
  void InitInstance() override;
  void Hide() override;

 private:
  void ShowClock();
  Routine RefreshC();
  Timer _timer;
  u8 _type = 0;
  RoutineHandle _refresh;
};
