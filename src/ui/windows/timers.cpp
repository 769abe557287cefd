// The clocks of the gameplay screen: on top, at the bottom, and the countdown of a logout.
#include "ui/timers.h"
#include "assets/scene_loader.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"
#include "data/timer.h"
#include "engine/ui/plain_text.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "ui/manager.h"
#include "ui/world_events.h"

COMPONENT(UIUpperTimer, UIWindow, _updateTextEvent, TimeText, _clock, _descriptionContent, DescriptionText)

// ---- on top -------------------------------------------------------------------------------------------------------
void UIUpperTimer::InitInstance() {
  if (_updateTextEvent) _updateTextEvent->OnEventRaised.on(this, [this](std::string s) { SetDescription(std::move(s)); });
  the<WorldEvents>().OnChangeMap.on(this, [this](u16) { Hide(); });
  PacketReceiver::RegisterCallback(PacketCode::TIMER, this, [this](InPacket& p) {
    u8 kind = p.GetUInt8();
    kind == 0 ? Hide() : UpdateTime(u8(kind - 1), p.GetUInt32());
  });
  PacketReceiver::RegisterCallback(PacketCode::BATTLE_SOCCER_SCORE, this, [this](InPacket& p) {
    const i32 red = p.GetInt32(), blue = p.GetInt32();
    const bool blueFirst = p.GetUInt8() > 1;
    SetDescription([=] {
      auto line = [](u8 color, i32 textId, i32 score) {
        return formatted("<color=#{0}>{1}: {2}</color>", ItemColorType::GetColorString(color), TextManager::GetText(textId),
                         score);
      };
      const std::string a = line(2, 1933, red), b = line(1, 1934, blue);
      return blueFirst ? b + "<br>" + a : a + "<br>" + b;
    });
  });
  PacketReceiver::RegisterCallback(PacketCode::LAST_MAN_STANDING_REMAINING_PLAYERS, this,
                                   [](InPacket& p) { UpdateText(2414, p.GetInt32()); });
  PacketReceiver::RegisterCallback(PacketCode::PVP_SCORE, this, [this](InPacket& p) {
    i32 score[2] = {p.GetInt32(), 0};
    score[1] = p.GetInt32();
    std::string name[2] = {p.GetString(), ""}, all;
    name[1] = p.GetString();
    for (int i = 0; i < 2; ++i)
      all += (i ? "<br>" : "") + EngineExtensions::SetColorID(formatted("{0}: {1}", asPlain(name[i]), score[i]), p.GetUInt8());
    SetDescription(all);
  });
}
void UIUpperTimer::StartTimer(u8 kind, u32 seconds) {
  if (auto* t = Instance()) t->UpdateTime(kind, seconds);
}
void UIUpperTimer::StopTimer() {
  if (auto* t = Instance()) t->Hide();
}
void UIUpperTimer::UpdateText(std::string s) {
  UpdateText([s = std::move(s)] { return s; });
}
void UIUpperTimer::UpdateText(std::function<std::string()> words) {
  if (auto* t = Instance()) t->SetDescription(std::move(words));
}

void UIUpperTimer::UpdateTime(u8 kind, u32 seconds) {
  if (seconds == 0) return Hide();
  Show();
  _clock->setActive(true);
  _type = kind;
  _timer.Set(seconds);
  SetDescription("");
  ShowClock();
  if (!_refresh.running()) _refresh = start(RefreshC());
}
void UIUpperTimer::UpdateTime(std::string text) {
  _clock->setActive(true);
  if (!IsOpen()) {
    Show();
    SetDescription("");
  }
  TimeText->set(std::move(text));
}
void UIUpperTimer::ShowClock() { TimeText->set(_timer.GetConverted(_type)); }
Routine UIUpperTimer::RefreshC() {
  for (;;) {
    ShowClock();
    if (_type == 0 && _timer.GetRemain() <= 0) break;
    co_await seconds(0.5);
  }
  Hide();
}
void UIUpperTimer::SetDescription(std::string s) {
  SetDescription([s = std::move(s)] { return s; });
}
void UIUpperTimer::SetDescription(std::function<std::string()> words) {
  DescriptionText->write(std::move(words));
  const bool any = !DescriptionText->text.empty();
  _descriptionContent->setActive(any);
  if (any && !IsOpen()) Show();
  else if (!any && !_clock->active()) UIWindow::Hide();
}
void UIUpperTimer::Hide() {
  stopRoutines();
  _clock->setActive(false);
  UIWindow::Hide();
}

namespace {
// ---- at the bottom ------------------------------------------------------------------------------------------------
struct UIBottomTimer : Component {
  Need<UIWindow> _window;
  Need<Text> TimeText;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::EVENT_TIMER, this, [this](InPacket& p) {
      i32 textId = p.GetInt32();
      u32 left = p.GetUInt32();
      left == 0 ? _window->Hide() : Start(textId, left);
    });
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _window->Hide(); });
  }
  void Start(i32 textId, u32 left) {
    _textId = textId;
    _end = Time::wall() + left;
    _window->Show();
    if (!_refresh.running()) _refresh = start(RefreshC());
    else Refresh();
  }
  bool Refresh() {
    i32 left = saturate<i32>(_end - Time::wall() + 1e-3);  // a whole second is one
    if (left <= 0) return false;
    TimeText->set(MyUtil::BuildString(_textId, MyUtil::SecToString(left, true)));
    return true;
  }
  Routine RefreshC() {
    while (Refresh()) co_await seconds(1);
    _window->Hide();
  }

 private:
  i32 _textId = 0;
  f64 _end = 0;
  RoutineHandle _refresh;
};
COMPONENT(UIBottomTimer, Component, _window, TimeText)

// ---- while the server logs the player out -------------------------------------------------------------------------
struct UIQuitTimer : Component {
  Need<Text> TimerText;
  void onCreate() override {
    SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
      if (scene != SceneLoader::kGameplay) Remove();
    });
    NetworkManager::Get().OnDisconnect.on(this, &UIQuitTimer::Remove);  // whoever comes back wants to stay
    if (auto* ui = UIManager::Instance()) ui->DisableInput(this);
    Write();
  }
  void onFirstFrame() override { start(CountC()); }
  void SetTime() {
    _time = 5;
    Write();
  }
  void Remove() { destroy(object); }

 private:
  void Write() { TimerText->set(_time > 0 ? MyUtil::BuildString(475, _time) : TextManager::GetText(474)); }
  Routine CountC() {
    while (_time > 0) {
      co_await seconds(1);
      --_time;
      Write();
    }
  }
  i32 _time = 5;
};
COMPONENT(UIQuitTimer, Component, TimerText, SetTime, Remove)
}  // namespace
