#include "events/windows/castle_siege.h"

#include "data/my_util.h"
#include "engine/core/clock.h"
#include "events/castle_siege.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/world_cover.h"

COMPONENT(UICastleSiege, Component, ProgressPanel, CrownPanel, CrownTimePanel, SwitchPanel, ProgressText, CrownText,
          CrownTimeText, ProgressTextDuration, CrownTextDuration, CrownTimeProgress, SwitchText, OnClickSwitch)
COMPONENT(UICastleSiegeGateSwitch, UIWindow, Panels, _nameText)

static constexpr i32 kCrownSeconds = 60;  // to be held for so long

void UICastleSiege::InitInstance() {
  constexpr i32 kProgressColor = 4;
  EngineExtensions::SetColorId(*ProgressText, kProgressColor);
  IsStarted = true;
  SetActive(false);
  the<CastleSiege>().OnStarted.on(this, &UICastleSiege::SetActive);
  PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_PROGRESS, this, &UICastleSiege::UpdateProgress);
  PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_SWITCH, this, &UICastleSiege::UpdateSwitch);
  PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_CROWN, this, &UICastleSiege::UpdateCrown);
  PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_CROWN_TIME, this, &UICastleSiege::UpdateCrownTime);
}
void UICastleSiege::SetActive(bool value) {
  if (value == IsStarted) return;
  IsStarted = value;
  ProgressText->set("");
  CrownText->set("");
  ProgressUpdateTime = CrownUpdateTime = CrownTimeUpdateTime = 0;
  CrownTimeState = kNoTime;
  CrownTimeTimer = 0;
  SwitchState = {};
  if (auto* window = UICastleSiegeGateSwitch::Instance(); window && window->IsOpen()) window->Hide();
  for (auto* panel : {&ProgressPanel, &CrownPanel, &CrownTimePanel, &SwitchPanel}) (*panel)->setActive(false);
  for (auto& line : SwitchText) line->object->setActive(false);
}

void UICastleSiege::UpdateProgress(InPacket& p) {
  enum { Taking, Taken, Nothing };
  const u8 state = p.GetUInt8();
  if (state > Nothing) return;
  ProgressUpdateTime = state == Taken ? Time::wall() : 0;
  if (state != Nothing) Say(*ProgressText, state == Taken ? 1032 : 1031, p.GetString());
  ProgressPanel->setActive(state != Nothing);
}
void UICastleSiege::UpdateCrown(InPacket& p) {
  const u8 state = p.GetUInt8();
  if (state > 1) return;
  CrownUpdateTime = Time::wall();
  CrownText->setId(1033 + state);
  CrownPanel->setActive(true);
}

// The crown's time and the switches share a place: the time goes before.
void UICastleSiege::ShowCrownTime(bool shown) {
  CrownTimePanel->setActive(shown);
  if (shown) SwitchPanel->setActive(false);
  else if (IsSwitchHeld()) SwitchPanel->setActive(true);
}
void UICastleSiege::UpdateCrownTime(InPacket& p) {
  CrownTimeState = p.GetUInt8();
  if (CrownTimeState != kCounting) {
    CrownTimeUpdateTime = 0;  // whoever takes it next begins anew
    return ShowCrownTime(false);
  }
  const i32 seconds = p.GetInt32();
  Say(*CrownTimeText, seconds <= 0 ? 1512 : 1045, seconds);
  CrownTimeProgress->SetFillAmount(f32(seconds) / kCrownSeconds);
  CrownTimeTimer = seconds;
  ShowCrownTime(true);
}
void UICastleSiege::UpdateSwitch(InPacket& p) {
  const u8 id = p.GetUInt8(), state = p.GetUInt8();
  const std::string holder = p.GetString(), guild = p.GetString();
  if (id >= SwitchState.size() || id >= SwitchText.size()) return;
  SwitchState[id] = state;
  if (state) Say(*SwitchText[id], 1046, id + 1, holder, guild);
  SwitchText[id]->object->setActive(state != 0);
  if (!IsSwitchHeld()) SwitchPanel->setActive(false);
  else if (CrownTimeState != kCounting) SwitchPanel->setActive(true);
  if (auto* window = UICastleSiegeGateSwitch::Instance(); window && window->Index == id) window->SetState(state, id);
}
void UICastleSiege::OnClickSwitch(i32 id) {
  if (auto* window = UICastleSiegeGateSwitch::Instance()) window->SetState(SwitchState.at(size_t(id)), u32(id));
}

void UICastleSiege::Expire(f64& since, f32 duration, Text& text, SceneObject& panel) {
  if (since > 0 && the<WorldCover>().IsUp) since = Time::wall();
  if (since <= 0 || Time::wall() - since <= duration) return;
  since = 0;
  text.set("");
  panel.setActive(false);
}
void UICastleSiege::Tick() {
  const i32 passed = CrownTimeUpdateTime > 0 ? i32(Time::wall() - CrownTimeUpdateTime) : 1;
  CrownTimeUpdateTime = Time::wall();
  CrownTimeTimer = std::min(CrownTimeTimer + passed, kCrownSeconds);
  CrownTimeProgress->SetFillAmount(f32(CrownTimeTimer) / kCrownSeconds);
}
void UICastleSiege::onFrame() {
  Expire(ProgressUpdateTime, ProgressTextDuration, *ProgressText, *ProgressPanel);
  Expire(CrownUpdateTime, CrownTextDuration, *CrownText, *CrownPanel);
  if (CrownTimeState == kCounting && Time::wall() - CrownTimeUpdateTime >= 1) Tick();
}

// ---- one of the switches ------------------------------------------------------------------------------------------
void UICastleSiegeGateSwitch::SetState(u8 state, u32 index) {
  Index = index;
  _nameText->set(MyUtil::BuildString(204301, index + 1));
  ShowPanel(state);
  if (!IsOpen()) Show();
}
void UICastleSiegeGateSwitch::Hide() {
  SingletonWindow::Hide();
  ShowPanel(Index = kNone);
}
void UICastleSiegeGateSwitch::ShowPanel(u32 state) {
  for (u32 i = 0; i < Panels.size(); ++i) Panels[i]->setActive(i == state);
}
