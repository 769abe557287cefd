// The guard of a place whose owner sells the entry: the owner sets the terms, visitors read them and go in.
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/kit_controls.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
struct UIGravenholdGuard : Component {
  enum View : u8 { kOwner, kConfirm, kVisitor };
  static constexpr u16 kNoCurrency = 0xFFFF;

  Need<UIWindow> _window;
  Need<SceneObject> _masterWindow, _commonWindow;
  Need<Toggle> _entranceToggle;
  Need<UI::UISwitchSelect> _currencySwitch, _timeSwitch;
  Need<UINumberInput> _priceInput;
  Need<Button> _saveButton;
  Need<Text> _currencyText, _priceText, _timeText;

  void onCreate() override {
    NpcManager::TalkEndsWith(*_window);
    _currencySwitch->onChange.on(this, [this](i32 i, const std::string&) { Choose(_currencyList, i, _currency); });
    _timeSwitch->onChange.on(this, [this](i32 i, const std::string&) { Choose(_timeList, i, _time); });
    PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_LOT_STATE, this, &UIGravenholdGuard::HandleData);
    PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_LOT_ENTER, this, &UIGravenholdGuard::HandleEnter);
    _save.Listen(PacketCode::CASTLE_SIEGE_LOT_SAVE);  // the terms that it repeats may be older than those on the screen
    _save.Locks(*_saveButton);
  }

  void HandleData(InPacket& p) {
    _entranceEnabled = true;
    _entranceType = p.GetUInt8();
    if (_entranceType == kConfirm) return AskWhetherToEnter();
    _entranceEnabled = p.GetBool();
    _currency = p.GetUInt16();
    _price = p.GetInt64();
    _time = p.GetUInt32();
    _currencyList.clear(), _timeList.clear();
    if (_entranceType == kOwner) {
      _currencyList = p.GetList(p.GetUInt8(), [](InPacket& e) { return e.GetUInt16(); });
      _timeList = p.GetList(p.GetUInt8(), [](InPacket& e) { return e.GetUInt32(); });
    }
    Offer(*_currencySwitch, _currencyList, _currency, NameOf);
    Offer(*_timeSwitch, _timeList, _time, [](u32 time) { return MyUtil::SecToString(time, false); });
    if (_entranceType == kVisitor && !_entranceEnabled) {
      UIPopUpManager::ShowNotification(1181);
      if (_window->IsOpen()) _window->Hide();
      return;
    }
    _entranceToggle->set(_entranceEnabled);
    _priceInput->SetRange(0, -1);
    _priceInput->SetValue(_price, true, false);
    _currencyText->set(MyUtil::BuildString(1186, NameOf(_currency)));
    _priceText->set(MyUtil::BuildString(1187, CurrencyConverter::ConvertToString(_price)));
    _timeText->set(MyUtil::BuildString(1195, MyUtil::SecToString(_time, false)));
    _masterWindow->setActive(_entranceType == kOwner);
    _commonWindow->setActive(_entranceType != kOwner);
    _window->Show();
  }

  // ---- going in
  void AskWhetherToEnter() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 1183,
                          .Content = 1184,
                          .OnAccept =
                              [self = Ref(this)] {
                                if (self) self->HandleClickEnter();
                              },
                          .OnCancel =
                              [self = Ref(this)] {
                                if (self && self->_window->IsOpen()) self->_window->Hide();
                              }});
  }
  void HandleClickEnter() {
    if (_entranceType == kVisitor && !_entranceEnabled) return;
    OutPacket::SendSimple(PacketCode::CASTLE_SIEGE_LOT_ENTER);
    if (_window->IsOpen()) _window->Hide();
  }
  void HandleEnter(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 1181}, {2, 1182}};
    ShowResult(p, 1183, kRefusals);
  }

  // ---- the owner's terms
  void HandleClickSave() {
    if (_entranceType != kOwner) return;
    _save.Send(OutPacket(PacketCode::CASTLE_SIEGE_LOT_SAVE)
                   .AddBool(_entranceToggle->isOn)
                   .AddUInt16(_currency)
                   .AddInt64(std::max<i64>(_priceInput->Value(), 0))
                   .AddUInt32(_time));
  }

 private:
  static std::string NameOf(u16 item) { return LanguageManager::GetText(LanguageFile::ItemName, item); }
  template <class T>
  static void Choose(const std::vector<T>& list, i32 index, T& value) {
    if (index >= 0 && size_t(index) < list.size()) value = list[size_t(index)];
  }
  template <class T, class F>  // the value's option is chosen, or the first one
  static void Offer(UI::UISwitchSelect& options, const std::vector<T>& list, T& value, F name) {
    const auto at = std::ranges::find(list, value);
    const i32 chosen = at == list.end() ? 0 : i32(at - list.begin());
    options.RemoveOptions();
    for (T each : list) options.AddOption(name(each));  // the first one is chosen meanwhile, and told
    options.SelectOptionByIndex(chosen);
    Choose(list, chosen, value);
  }

  u8 _entranceType = kVisitor;
  bool _entranceEnabled = false;
  std::vector<u16> _currencyList;  // items
  std::vector<u32> _timeList;      // seconds
  i64 _price = 0;
  u32 _time = 0;
  u16 _currency = kNoCurrency;
  Request _save{this};
};
COMPONENT(UIGravenholdGuard, Component, _window, _masterWindow, _commonWindow, _entranceToggle, _currencySwitch, _timeSwitch,
          _priceInput, _saveButton, _currencyText, _priceText, _timeText, HandleClickEnter, HandleClickSave)
}  // namespace
