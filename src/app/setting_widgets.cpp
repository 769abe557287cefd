// Controls of the settings window: each shows what is stored, stores every change, and then raises its channel.
#include "app/settings_rows.h"
#include "assets/ini_worker.h"
#include "data/language.h"
#include "data/settings.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/platform/window.h"
#include "ui/kit_controls.h"
#include "ui/language_listener.h"
#include "ui/sliders.h"

namespace {
// Base of the controls that stand for one stored setting: Stored() gives what to show, Change()
// stores a new value and announces it.
struct SettingWidget : Component {
  // A marker no real default is likely to need, so 0 and -1 remain usable in _default; it selects
  // the setting's own usual value.
  static constexpr i32 kUsual = INT32_MIN;
  SettingId _settingId = SettingId::None;  // None: nothing is stored
  i32 _default = kUsual;                   // shown when nothing is stored

 protected:
  i32 Default() const { return _default == kUsual ? SettingsManager::Of(_settingId).usual : _default; }
  i32 Stored() const { return SettingsManager::GetInt(_settingId, Default()); }
  template <class Channel, class T>
  void Change(const Ref<Channel>& channel, const T& value, bool save = true) {  // no channel: the setting's own
    // Stored before the event, so a listener that reads the setting back gets the new value.
    if (_settingId != SettingId::None) SettingsManager::UpdateSetting(_settingId, value, save);
    // A channel given to the widget replaces the setting's own. If neither exists, nothing is
    // raised.
    if (auto* c = channel ? channel.get() : Channel::find(SettingChannel::NameOf(_settingId))) c->RaiseEvent(value);
  }
};
COMPONENT(SettingWidget, Component, _settingId, _default)

struct ToggleSetting : SettingWidget {
  Need<Toggle> _toggle;
  Ref<BoolEventChannelSO> _event;
  bool _notifyOnAwake = false;
  void onCreate() override {  // before companions of the toggle look at it
    if (_settingId != SettingId::None) _toggle->set(SettingsManager::GetBool(_settingId, Default() != 0), false);
  }
  void onFirstFrame() override {
    // Raised before the widget's own listener is attached, so others on the toggle hear the
    // starting value without it being stored again.
    if (_notifyOnAwake) _toggle->onValueChanged.raise(_toggle->isOn);
    _toggle->onValueChanged.on(this, [this](bool v) { Change(_event, v); });
  }
};
COMPONENT(ToggleSetting, SettingWidget, _toggle, _event, _notifyOnAwake)

// Each step of a drag is felt at once; the disk, which takes a while, gets the last one when the slider is let go.
struct SlidSetting : SettingWidget {
  void onFrame() override {
    // Checked each frame because letting go need not change the value, so no change event can be
    // relied on to trigger the save.
    if (!_held || !_held->isPressed()) Keep();
  }
  // The window may close in the middle of a drag; the last step is then saved here.
  void onDisable() override { Keep(); }

 protected:
  // While the slider is pressed the value is stored without saving and marked as unsaved. A change
  // that comes without a press, as from the plus and minus buttons, is saved straight away.
  void Slide(Slider& slider, const Ref<IntEventChannelSO>& channel, f64 value) {
    _held = &slider;
    _isUnsaved = slider.isPressed();
    Change(channel, saturate<i32>(value), !_isUnsaved);
  }

 private:
  void Keep() {
    // Clears the mark as it reads it, so a finished drag is written once and the calls on other
    // frames cost nothing.
    if (std::exchange(_isUnsaved, false)) SettingsManager::Save();
  }
  Ref<Slider> _held;
  bool _isUnsaved = false;
};
COMPONENT(SlidSetting, SettingWidget)

struct SliderSetting : SlidSetting {  // 0 to 100
  Need<Slider> _slider;
  Ref<UISliderButtons> _sliderButtons;
  Ref<IntEventChannelSO> _event;
  void onCreate() override {
    // The setting counts in hundredths of the slider: 75 is shown as 0.75.
    if (_settingId != SettingId::None) _slider->set(f32(Stored()) / 100, false);
    if (_sliderButtons)
      _sliderButtons->AddListenersToButtons([this] { _sliderButtons->OnClickZoomMinus(); },
                                            [this] { _sliderButtons->OnClickZoomPlus(); });
  }
  void onEnable() override {  // volumes have other switches, too
    if (_settingId != SettingId::None) _slider->set(f32(Stored()) / 100);
  }
  void onFirstFrame() override {
    // Rounded because f32 steps rarely hit whole percents: 0.29f * 100.0 is just under 29, and
    // cutting it would store 28.
    _slider->onValueChanged.on(this, [this](f32 v) { Slide(*_slider, _event, roundEven(v * 100.0)); });
  }
};
COMPONENT(SliderSetting, SlidSetting, _slider, _sliderButtons, _event)

struct SliderAdvancedOption {
  i32 TextId = 0;
  // Shown when TextId names no known text.
  std::string Text;
};
RECORD(SliderAdvancedOption, TextId, Text)
struct SliderAdvancedSetting : SlidSetting {  // labelled stops
  Need<UI::UISliderExtended> _slider;
  Ref<IntEventChannelSO> _event;
  std::vector<SliderAdvancedOption> _options;
  void onCreate() override {
    FollowLanguage(this, [this] { Label(); });
    // Labels go in before the stored stop, so the slider already has its options when the value is
    // set.
    Label();
    if (_settingId != SettingId::None) _slider->set(f32(Stored()), false);
  }
  void onFirstFrame() override {
    // Here the slider's value is the setting itself, with no scaling to percent.
    _slider->onValueChanged.on(this, [this](f32 v) { Slide(*_slider, _event, v); });
  }
  void Label() {
    std::vector<std::string> labels;
    for (auto& o : _options) labels.push_back(TextManager::IsText(o.TextId) ? TextManager::GetText(o.TextId) : o.Text);
    // Remembered before the options are replaced and put back after, so a change of language
    // leaves the chosen stop in place.
    f32 stop = _slider->value;
    _slider->setOptions(std::move(labels));
    _slider->set(stop, false);
  }
};
COMPONENT(SliderAdvancedSetting, SlidSetting, _slider, _event, _options)

struct OptionSelectSetting : SettingWidget {
  Need<UIOptionSelect> _optionSelect;
  Ref<StringEventChannelSO> _event;
  Ref<IntEventChannelSO> _intEvent;
  void onFirstFrame() override {
    if (_settingId != SettingId::None) _optionSelect->SetCurrentOption(Stored(), false);
    // The listener is registered without an owner, so it holds a Ref and checks it: the widget may
    // be gone when the call comes.
    _optionSelect->AddListener([self = Ref<OptionSelectSetting>(this)](const std::string& v) {
      if (self) self->OnValueChange(v);
    });
  }
  void OnValueChange(const std::string& value) {
    // What is stored is CurrentOption, while the events carry the option's text. An option reading
    // "60" raises "60" on _event and, because it parses, the number 60 on _intEvent.
    if (_settingId != SettingId::None) SettingsManager::UpdateSetting(_settingId, _optionSelect->CurrentOption);
    if (_event) _event->RaiseEvent(value);
    // Left unset on purpose of the parse below; it is read only after that has succeeded.
    i32 number;
    if (_intEvent && parse(value, number)) _intEvent->RaiseEvent(number);
  }
};
COMPONENT(OptionSelectSetting, SettingWidget, _optionSelect, _event, _intEvent)

struct LanguageSetting : Component {
  Need<UI::UISwitchSelect> _selectField;
  void onCreate() override {
    _selectField->RemoveOptions();
    LanguageManager::LoadLanguage([this](auto& name) { _selectField->AddOption(name); });
  }
  void onFirstFrame() override {
    // Selected before the listener is attached, so showing the current language does not count as
    // a change.
    _selectField->SelectOptionByIndex(the<LanguageManager>().CurrentLanguageID);
    _selectField->onChange.on(this, [](i32 index, const std::string& name) {
      // A reference into the manager: assigning it updates the current ID before ChangeLanguage
      // runs, and choosing the same entry again does nothing.
      i32& shown = the<LanguageManager>().CurrentLanguageID;
      if (index == shown) return;
      shown = index;
      LanguageManager::ChangeLanguage(name, true);
    });
  }
};
COMPONENT(LanguageSetting, Component, _selectField)

// ---- the desktop's window -----------------------------------------------------------------------------------------
void writeIni(IniWorker::Keys key, i32 value) { IniWorker::IniWriteValue(IniWorker::Sections::Game, key, str(value)); }

struct WindowModeSetting : Component {  // on: in a window
  Ref<Toggle> _toggle;
  void onCreate() override {
    if (!_toggle) return;
    // The toggle means windowed, the reverse of what the window reports.
    _toggle->set(!the<Window>().isFullScreen(), false);
    _toggle->onValueChanged.on(this, &WindowModeSetting::HandleValueChanged);
  }
  void HandleValueChanged(bool windowed) {
    the<Window>().setFullScreen(!windowed);
    // Writes 1 for a window and 0 for full screen, as SavedWindow::Read expects.
    writeIni(IniWorker::Keys::WindowMode, windowed);
  }
};
COMPONENT(WindowModeSetting, Component, _toggle)

struct WindowResolutionSetting : Component {
  Need<UI::UISwitchSelect> _selectField;
  // The position here is the index that OnValueChanged receives. The ini file keeps width and
  // height instead, so reordering does not disturb saved choices.
  static constexpr Vec2i FixedResolutions[] = {{800, 600},  {1024, 768}, {1280, 800},  {1280, 1024}, {1280, 720}, {1360, 768},
                                               {1440, 900}, {1600, 900}, {1680, 1050}, {1920, 1200}, {1920, 1080}};
  static bool HasResolution(Vec2i r) {
    return std::find(std::begin(FixedResolutions), std::end(FixedResolutions), r) != std::end(FixedResolutions);
  }

  void onFirstFrame() override {
    _selectField->RemoveOptions();
    for (auto r : FixedResolutions) _selectField->AddOption(Name(r));
    Vec2i now{the<Window>().width(), the<Window>().height()};
    // A size outside the list, as after dragging the window's edge, is shown as plain text with no
    // option selected.
    if (HasResolution(now)) _selectField->SelectOption(Name(now));
    else _selectField->m_Text->set(Name(now));
    // Attached last, so filling the list and showing the present size does not resize the window.
    _selectField->onChange.on(this, &WindowResolutionSetting::OnValueChanged);
  }
  void OnValueChanged(i32 index, const std::string&) {
    if (index < 0 || size_t(index) >= std::size(FixedResolutions)) return;
    auto [w, h] = FixedResolutions[index];
    the<Window>().setSize(w, h);
    // Both sides are written, since SavedWindow::Read accepts them only as a pair.
    writeIni(IniWorker::Keys::ResolutionWidth, w);
    writeIni(IniWorker::Keys::ResolutionHeight, h);
  }

 private:
  static std::string Name(Vec2i r) { return str(r.x, " x ", r.y); }
};
COMPONENT(WindowResolutionSetting, Component, _selectField)
}  // namespace
