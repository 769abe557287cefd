// How the siege stands: who takes the castle, the crown and how long it has been held, and who holds the gates' switches.
#pragma once
#include "assets/singleton.h"
#include "engine/ui/text.h"
#include "ui/kit_controls.h"
#include "ui/window.h"

class InPacket;

struct UICastleSiege : SingletonSimple<UICastleSiege> {
  Need<SceneObject> ProgressPanel, CrownPanel, CrownTimePanel, SwitchPanel;
  Need<Text> ProgressText, CrownText, CrownTimeText;
  f32 ProgressTextDuration = 6, CrownTextDuration = 6;  // seconds
  Need<UI::IUIProgressBar> CrownTimeProgress;
  std::vector<Ref<Text>> SwitchText;

  void UpdateProgress(InPacket&);
  void UpdateCrown(InPacket&);
  void UpdateCrownTime(InPacket&);
  void UpdateSwitch(InPacket&);
  void OnClickSwitch(i32 id);
  void InitInstance() override;
  void onFrame() override;

 private:
  enum : u8 { kCounting = 0, kNoTime = 255 };
  bool IsSwitchHeld() const { return SwitchState[0] || SwitchState[1]; }
  void SetActive(bool);  // a siege has begun, or ended: nothing is known of it
  void ShowCrownTime(bool);
  void Tick();
  static void Expire(f64& since, f32 duration, Text&, SceneObject& panel);

  bool IsStarted = false;
  f64 ProgressUpdateTime = 0, CrownUpdateTime = 0;  // when they were shown; 0: they stay
  u8 CrownTimeState = kNoTime;
  i32 CrownTimeTimer = 0;
  f64 CrownTimeUpdateTime = 0;
  std::array<u8, 2> SwitchState{};
};

struct UICastleSiegeGateSwitch : SingletonWindow<UICastleSiegeGateSwitch> {  // what one of the switches is for, and how it stands
  static constexpr u32 kNone = ~0u;
  std::vector<Ref<SceneObject>> Panels;  // by state
  Need<Text> _nameText;
  u32 Index = kNone;  // of the switch that is shown
  void SetState(u8 state, u32 index);
  void InitInstance() override { ShowPanel(kNone); }
  void Hide() override;

 private:
  void ShowPanel(u32 state);
};
