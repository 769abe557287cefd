// A wheel with prizes: the server says where it stops, and what lies there.
#include "app/audio_manager.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/control.h"
#include "engine/ui/plain_text.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/request.h"
#include "ui/web_picture.h"

namespace {
struct WheelFortune : Component {
  i32 _slices = 8, _rotations = 4;  // _rotations: full turns of every spin
  f32 _spinDuration = 5;            // seconds, of each of them
  i32 _spinningCount = 5;           // spins left
  Need<UIWindow> _window;
  std::vector<Ref<RawImage>> _rewardIcons;  // one a slice
  std::vector<Ref<SceneObject>> _hideObjects;
  Need<CanvasGroup> _spinButtonPanelGroup;
  Need<Button> _spinWheelButton, _closeButton;
  Need<SceneObject> _wheelTransform, _spinner, _resultWindow;
  Need<Text> _disclaimerText, _dateStartsText, _dateEndsText, _spinText, _resultText;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::WHEEL_FORTUNE_INFO, this, &WheelFortune::SetWheelData);
    _spin.Listen(PacketCode::WHEEL_FORTUNE_SPIN, this, &WheelFortune::StartSpin);
    _spin.Shows(*_spinner);
    _spin.OnWait = [this](bool on) {
      SetSpinState(!on && _spinningCount > 0);
      cancel(&WheelFortune::GiveUp);
      if (on) later(&WheelFortune::GiveUp, 10);
    };
    for (auto& icon : _rewardIcons) icon->setAlpha(0);
  }
  void HandleWindowState(bool open) {
    if (open) return;
    OutPacket(PacketCode::WHEEL_FORTUNE_CLOSE).Send();
    _turning.stop();
    AllowClosing(true);
  }
  void SetWheelData(InPacket& p) {
    _spin.Free();
    _names.clear();
    std::vector<std::string> pictures;
    for (i32 left = p.GetInt32(); left > 0 && !p.IsEmpty(); --left) {
      _names.push_back(p.GetString());
      pictures.push_back(p.GetString());
      p.GetInt32();  // how many
    }
    _spinningCount = p.GetInt32();
    for (Text* t : {_disclaimerText.get(), _dateStartsText.get(), _dateEndsText.get()}) t->set(p.GetString());
    for (auto& o : _hideObjects) o->setActive(true);
    _resultWindow->setActive(false);
    ShowSpins(ItemColorType::EXCELLENT);
    SetSpinState(_spinningCount > 0);
    _window->Show();
    _pictures.resize(_rewardIcons.size());
    for (size_t i = 0; i < _rewardIcons.size(); ++i) {
      _rewardIcons[i]->setAlpha(0);
      if (i < pictures.size()) LoadImage(i, pictures[i]);
    }
  }
  void OnClickSpin() {
    if (!_turning.running() && _spinningCount > 0) _spin.Send(OutPacket(PacketCode::WHEEL_FORTUNE_SPIN));
  }
  void StartSpin(InPacket& p) {
    if (!_window->IsOpen() || p.GetUInt8() != 0) return;
    _resultWindow->setActive(false);
    SetSpinState(false);
    AllowClosing(false);
    const u8 slice = p.GetUInt8();
    _spinningCount = p.GetInt32();
    ShowSpins(ItemColorType::LOW_LEVEL);
    _turning = start(SpinTheWheel(slice, slice < _names.size() ? _names[slice] : ""));
  }
  void OnClickResult() { _resultWindow->setActive(false); }

 private:
  void GiveUp() { _window->Hide(); }
  Routine SpinTheWheel(u8 slice, std::string prize) {
    const f32 from = std::fmod(std::fmod(_angle, 360.f) + 360, 360.f), to = 360 * (f32(slice) / f32(_slices) + f32(_rotations));
    const f64 duration = _spinDuration * f32(_rotations);
    auto smooth = [](f32 x) { return x * x * (3 - 2 * x); };
    for (f64 elapsed = 0; elapsed < duration; elapsed += Time::delta()) {
      Turn(from + (to - from) * smooth(smooth(f32(elapsed / duration))));
      co_await nextFrame();
    }
    Turn(to);
    SpinCallback(prize);
  }
  void SpinCallback(const std::string& prize) {
    ShowSpins(ItemColorType::EXCELLENT);
    _resultText->set(MyUtil::BuildString(2363, ItemColorType::GetColorString(ItemColorType::EXCELLENT), asPlain(prize)));
    _resultWindow->setActive(true);
    AudioManager::PlayClip({.Asset = "MixSuccess", .Force = true});
    SetSpinState(_spinningCount > 0);
    AllowClosing(true);
  }
  void AllowClosing(bool on) {  // not while it turns
    _closeButton->setInteractable(on);
    _window->m_CloseOnEscape = on;
  }
  void Turn(f32 degrees) {
    _angle = degrees;
    _wheelTransform->setLocalRotation(euler(0, 0, degrees));
    Rect::of(_wheelTransform.get())->redraw();
  }
  void ShowSpins(i32 color) { _spinText->set(MyUtil::BuildString(2362, ItemColorType::GetColorString(color), _spinningCount)); }
  void SetSpinState(bool on) {
    EngineExtensions::SetState(_spinButtonPanelGroup.get(), on);
    _spinWheelButton->setInteractable(on);
  }
  void LoadImage(size_t slice, const std::string& address) {
    if (_downloads.size() < _rewardIcons.size()) _downloads.resize(_rewardIcons.size());
    if (_downloads[slice]) _downloads[slice]->cancelled = true;
    _downloads[slice] = the<Http>().get(PictureRequest(address), this, [this, slice](HttpAnswer& answer) {
      if (&answer != _downloads[slice].get()) return;  // of an earlier wheel
      auto picture = PictureOf(answer);
      if (!picture) return;
      _pictures[slice] = std::move(picture);
      _rewardIcons[slice]->setTexture(_pictures[slice].get());
      _rewardIcons[slice]->setColor({});
    });
  }
  std::vector<std::string> _names;  // of the prizes, by slice
  std::vector<std::unique_ptr<Texture>> _pictures;
  std::vector<std::shared_ptr<HttpAnswer>> _downloads;
  f32 _angle = 0;
  Request _spin{this};
  RoutineHandle _turning;
};
COMPONENT(WheelFortune, Component, _slices, _rotations, _spinDuration, _spinningCount, _window, _rewardIcons, _hideObjects,
          _spinButtonPanelGroup, _spinWheelButton, _closeButton, _wheelTransform, _spinner, _resultWindow, _disclaimerText,
          _dateStartsText, _dateEndsText, _spinText, _resultText, HandleWindowState, OnClickSpin, OnClickResult)
}  // namespace
