// Controls of the settings window: each shows what is stored, stores every change at once, and then raises its channel.
#include "assets/channel.h"
#include "assets/ini_worker.h"
#include "data/language.h"
#include "data/settings.h"
#include "engine/core/parse.h"
#include "engine/platform/window.h"
#include "ui/kit_controls.h"
#include "ui/language_listener.h"
#include "ui/sliders.h"

namespace {
struct SettingWidget : Component {
  SettingId _settingId = SettingId::None;  // None: nothing is stored
  i32 _default = 0;

 protected:
  i32 Stored() const { return SettingsManager::GetInt(_settingId, _default); }
  template <class Channel, class T>
  void Change(const Ref<Channel>& channel, const T& value) {
    if (_settingId != SettingId::None) SettingsManager::UpdateSetting(_settingId, value);
    if (channel) channel->RaiseEvent(value);
  }
};
COMPONENT(SettingWidget, Component, _settingId, _default)

struct ToggleSetting : SettingWidget {
  Need<Toggle> _toggle;
  Ref<BoolEventChannelSO> _event;
  bool _notifyOnAwake = false;
  void onFirstFrame() override {
    if (_settingId != SettingId::None) _toggle->set(SettingsManager::GetBool(_settingId, _default != 0), _notifyOnAwake);
    _toggle->onValueChanged.on(this, [this](bool v) { Change(_event, v); });
  }
};
COMPONENT(ToggleSetting, SettingWidget, _toggle, _event, _notifyOnAwake)

struct SliderSetting : SettingWidget {  // 0 to 100
  Need<Slider> _slider;
  Ref<UISliderButtons> _sliderButtons;
  Ref<IntEventChannelSO> _event;
  void onFirstFrame() override {
    if (_settingId != SettingId::None) _slider->set(f32(Stored()) / 100, false);
    _slider->onValueChanged.on(this, [this](f32 v) { Change(_event, saturate<i32>(roundEven(v * 100.0))); });
    if (_sliderButtons)
      _sliderButtons->AddListenersToButtons([this] { _sliderButtons->OnClickZoomMinus(); }, [this] { _sliderButtons->OnClickZoomPlus(); });
  }
};
COMPONENT(SliderSetting, SettingWidget, _slider, _sliderButtons, _event)

struct SliderAdvancedOption {
  i32 TextId = 0;
  std::string Text;
};
RECORD(SliderAdvancedOption, TextId, Text)
struct SliderAdvancedSetting : SettingWidget {  // labelled stops
  Need<UI::UISliderExtended> _slider;
  Ref<IntEventChannelSO> _event;
  std::vector<SliderAdvancedOption> _options;
  void onCreate() override {
    FollowLanguage(this, [this] { Label(); });
    Label();
  }
  void onFirstFrame() override {
    if (_settingId != SettingId::None) _slider->set(f32(Stored()), false);
    _slider->onValueChanged.on(this, [this](f32 v) { Change(_event, saturate<i32>(v)); });
  }
  void Label() {
    std::vector<std::string> labels;
    for (auto& o : _options) labels.push_back(TextManager::IsText(o.TextId) ? TextManager::GetText(o.TextId) : o.Text);
    f32 stop = _slider->value;
    _slider->setOptions(std::move(labels));
    _slider->set(stop, false);
  }
};
COMPONENT(SliderAdvancedSetting, SettingWidget, _slider, _event, _options)

struct OptionSelectSetting : SettingWidget {
  Need<UIOptionSelect> _optionSelect;
  Ref<StringEventChannelSO> _event;
  Ref<IntEventChannelSO> _intEvent;
  void onFirstFrame() override {
    if (_settingId != SettingId::None) _optionSelect->SetCurrentOption(Stored(), false);
    _optionSelect->AddListener([self = Ref<OptionSelectSetting>(this)](const std::string& v) {
      if (self) self->OnValueChange(v);
    });
  }
  void OnValueChange(const std::string& value) {
    if (_settingId != SettingId::None) SettingsManager::UpdateSetting(_settingId, _optionSelect->CurrentOption);
    if (_event) _event->RaiseEvent(value);
    i32 number;
    if (_intEvent && parse(value, number)) _intEvent->RaiseEvent(number);
  }
};
COMPONENT(OptionSelectSetting, SettingWidget, _optionSelect, _event, _intEvent)
}  // namespace
