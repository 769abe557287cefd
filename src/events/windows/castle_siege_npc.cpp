// What a guild has to do with the siege: when it is, who takes part, registering, and the way there. The server opens it.
#include "data/my_util.h"
#include "events/castle_siege.h"
#include "items/inventory.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/list.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "units/npc_manager.h"

namespace {
struct CastleSiegeGuildData : UIScrollViewItem {
  i32 Id = 0;
  std::string Name;
  i32 Sign = 0;
  u8 Side = 0;
};
struct UICastleSiegeGuild : UIScrollComponent {
  Need<Text> _idText, _nameText, _signText, _stateText;
  void UpdateView(UIScrollViewItem& item) override {
    constexpr i32 kSides[] = {1035, 1036};
    auto& guild = static_cast<CastleSiegeGuildData&>(item);
    _idText->set(str(guild.Id));
    _nameText->set(guild.Name);
    _signText->set(str(guild.Sign));
    _stateText->setId(guild.Side < std::size(kSides) ? kSides[guild.Side] : 1037);
  }
};
COMPONENT(UICastleSiegeGuild, UIScrollComponent, _idText, _nameText, _signText, _stateText)

struct UICastleSiegeNPC : Component {
  enum Standing : u8 { kMayNot, kMayRegister, kRegistered };
  enum State : u8 { kGuilds = 1, kSigns = 3, kSoon = 6, kRunning = 7, kUnknown = 255 };
  enum Tab : i32 { kRegistration = 1, kGuildList = 2 };

  Need<UIWindow> _window;
  Need<Toggle> _stateToggle;
  Need<Text> _guildNameText, _masterNameText, _stateText, _startDateText, _endDateText, _remainingTimeText, _siegeDateText;
  Need<CanvasGroup> _enterButtonGroup, _registerToggleGroup;
  Need<SceneObject> _registerNoneWindow, _registerGuildWindow, _registerSignWindow;
  Need<Text> _registerNoneText, _registerSignRegisteredText, _registerSignCurrentText;
  Need<UINumberInput> _registerSignInput;
  Need<CanvasGroup> _registerGuildButtonGroup, _registerSignButtonGroup;
  Need<SceneObject> _registerSpinner;
  Need<UIScrollRect> _guildList;
  Need<SceneObject> _guildListSpinner;
  std::vector<Ref<UIToggleExtension>> _tabs;

  void onCreate() override {
    EngineExtensions::SetColorId(*_stateText, 3);
    EngineExtensions::SetColorId(*_siegeDateText, 6);
    EngineExtensions::SetColorId(*_registerNoneText, 10);
    NpcManager::TalkEndsWith(*_window);
    for (auto& tab : _tabs) tab->onValueChanged.on(this, &UICastleSiegeNPC::HandleValueChanged);
    _registerSignInput->onValueChanged.on(this, [this](i64) { UpdateSignRegisterButtonState(); });
    _registerSignInput->onEndEdit.on(this, [this](i64) { UpdateSignRegisterButtonState(); });
    _registerSignInput->onValidate.on(this, [this](bool) { UpdateSignRegisterButtonState(); });
    InventoryManager::Instance()->OnItemChange.on(this, &UICastleSiegeNPC::ShowSignsInBag);  // some leave it after the answer
    auto listen = [this](PacketCode code, auto f) { PacketReceiver::RegisterCallback(code, this, f); };
    listen(PacketCode::CASTLE_SIEGE_INFORMATION, &UICastleSiegeNPC::HandleInformation);
    listen(PacketCode::CASTLE_SIEGE_SIGN_INFORMATION, [this](InPacket& p) { SetSignAmount(p.GetInt32()); });
    listen(PacketCode::CASTLE_SIEGE_CANCEL_REGISTER, [](InPacket&) {});  // nobody asks for it here
    _register.Listen(PacketCode::CASTLE_SIEGE_REGISTER, this, &UICastleSiegeNPC::HandleRegister);
    _registerSigns.Listen(PacketCode::CASTLE_SIEGE_REGISTER_SIGN, this, &UICastleSiegeNPC::HandleRegisterSign);
    _register.Locks(*_registerGuildButtonGroup);
    _registerSigns.Locks(*_registerSignButtonGroup);
    for (auto* request : {&_register, &_registerSigns}) request->Shows(*_registerSpinner);
    _guildsAsked.Listen(PacketCode::CASTLE_SIEGE_GUILD_LIST, this, &UICastleSiegeNPC::HandleGuildList);
    _guildsAsked.Shows(*_guildListSpinner);
  }
  void HandleWindowState(bool open) {
    if (open) _stateToggle->set(true);
  }

  // ---- how it stands
  void HandleInformation(InPacket& p) {
    constexpr i32 kStates[] = {1077, 1078, 1077, 1079, 1077, 1080, 1081, 1082, 1083, 1084};
    _guildNameText->set(MyUtil::BuildString(1068, p.GetString()));
    _masterNameText->set(MyUtil::BuildString(1069, p.GetString()));
    _state = p.GetUInt8();
    _type = p.GetUInt8();
    _startDateText->set(ReadDate(p, 1073));
    _endDateText->set(ReadDate(p, 1074));
    _siegeDateText->set(ReadDate(p, 1075));
    _remainingTimeText->set(MyUtil::BuildString(1076, MyUtil::SecToString(p.GetUInt32(), false)));
    EngineExtensions::SetState(_registerToggleGroup.get(), _state == kGuilds || _state == kSigns);
    _stateText->set(_state < std::size(kStates) ? TextManager::GetText(kStates[_state]) : "");
    EngineExtensions::SetState(_enterButtonGroup.get(), (_state == kSoon || _state == kRunning) && _type == kRegistered);
    _window->Show();
  }
  void HandleClickMoveToEvent() {
    Ask(_enterButtonGroup, {.Content = 1412}, [this] {
      OutPacket::SendSimple(PacketCode::CASTLE_SIEGE_MOVE_TO_EVENT);
      _window->Hide();
    });
  }

  // ---- the pages
  void HandleValueChanged(i32 tab, bool on) {
    if (!on) return;
    _currentSection = tab;
    if (tab == kGuildList) {
      _guildList->RemoveItems();
      _guildsAsked.Ask(OutPacket(PacketCode::CASTLE_SIEGE_GUILD_LIST));
    } else if (tab == kRegistration) {
      ShowRegistration();
      SetSignAmount(0);
      OutPacket::SendSimple(PacketCode::CASTLE_SIEGE_SIGN_INFORMATION);
    }
  }
  void HandleGuildList(InPacket& p) {
    if (_currentSection != kGuildList) return;
    i32 id = 0;
    _guildList->SetItems(p.GetList(p.GetInt32(), [&id](InPacket& e) -> ScrollItem {
      auto g = std::make_shared<CastleSiegeGuildData>();
      g->Id = id++;
      g->Name = e.GetString();
      g->Sign = e.GetInt32();
      g->Side = e.GetUInt8();
      return g;
    }));
  }
  void ShowRegistration() {
    const bool isGuild = _type != kMayNot && (_state == kGuilds || (_state == kSigns && _type == kMayRegister)),
               isSign = _type != kMayNot && _state == kSigns && _type != kMayRegister;
    _registerNoneWindow->setActive(_type == kMayNot);
    _registerGuildWindow->setActive(isGuild);
    _registerSignWindow->setActive(isSign);
    UpdateGuildRegisterButtonState();
    if (isSign) ResetSignInput();
  }

  // ---- registering the guild
  void HandleClickRegisterGuild() {
    Ask(_registerGuildButtonGroup, {.Title = 1038, .Content = 1039, .Accept = 1040, .Cancel = 1041},
        [this] { _register.Send(OutPacket(PacketCode::CASTLE_SIEGE_REGISTER)); });
  }
  void HandleRegister(InPacket& p) {
    constexpr ResultText kResults[] = {{0, 1086}, {1, 1087}, {2, 1088}, {3, 1089}};
    const u8 result = p.GetUInt8();
    if (result == 0) _type = kRegistered;
    UpdateGuildRegisterButtonState();
    ShowResult(result, p, 1038, kResults);
  }

  // ---- and its signs
  void HandleClickRegisterSign() {
    const i64 amount = _registerSignInput->Value();
    PopUpData question{.Title = 1038, .Content = MyUtil::BuildString(1042, amount), .Accept = 1043, .Cancel = 1044};
    Ask(_registerSignButtonGroup, std::move(question), [this, amount] {
      if (amount > 0) _registerSigns.Send(OutPacket(PacketCode::CASTLE_SIEGE_REGISTER_SIGN).AddInt32(i32(amount)));
    });
  }
  void HandleRegisterSign(InPacket& p) {
    enum { kDone, kRefused };
    const u8 result = p.GetUInt8();
    if (result == kRefused) UIPopUpManager::Show(1038, 1090);
    if (result == kDone) SetSignAmount(p.GetInt32());
    ResetSignInput();
  }
  void UpdateSignRegisterButtonState() {
    EngineExtensions::SetState(_registerSignButtonGroup.get(), _registerSignInput->Value() > 0 && _registerSignInput->IsValid());
  }

 private:
  static i32 SignsInBag() { return InventoryManager::Instance()->GetItemAmount(CastleSiege::kSign); }
  static std::string ReadDate(InPacket& p, i32 textId) {
    const u16 year = p.GetUInt16();
    const u8 month = p.GetUInt8(), day = p.GetUInt8(), hour = p.GetUInt8(), minute = p.GetUInt8();
    return MyUtil::BuildString(textId, day, month, year, hour, minute);
  }
  void SetSignAmount(i32 registered) {
    _registerSignRegisteredText->set(MyUtil::BuildString(1095, registered));
    ShowSignsInBag();
  }
  void ShowSignsInBag() {
    const i32 owned = SignsInBag();
    _registerSignCurrentText->set(MyUtil::BuildString(1094, owned));
    _registerSignInput->SetRange(0, owned);
    if (_registerSignInput->Value() > owned) _registerSignInput->SetValue(owned, true, false);
  }
  void ResetSignInput() {
    ShowSignsInBag();
    _registerSignInput->SetValue(0, true, false);
  }
  void UpdateGuildRegisterButtonState() {
    EngineExtensions::SetState(_registerGuildButtonGroup.get(), _state == kGuilds && _type == kMayRegister);
  }
  void Ask(const Need<CanvasGroup>& pressed, PopUpData question, std::function<void()> accepted) {
    question.TypePopUp = PopUpData::FULL;
    question.Source = Ref(pressed->object);
    question.OnAccept = [this, accepted] {
      if (_window->IsOpen()) accepted();
    };
    UIPopUpManager::Show(std::move(question));
  }

  Request _register{this}, _registerSigns{this}, _guildsAsked{this};
  i32 _currentSection = 0;
  u8 _type = kMayNot, _state = kUnknown;
};
COMPONENT(UICastleSiegeNPC, Component, _window, _stateToggle, _guildNameText, _masterNameText, _stateText, _startDateText,
          _endDateText, _remainingTimeText, _siegeDateText, _enterButtonGroup, _registerToggleGroup, _registerNoneWindow,
          _registerGuildWindow, _registerSignWindow, _registerNoneText, _registerSignRegisteredText, _registerSignCurrentText,
          _registerSignInput, _registerGuildButtonGroup, _registerSignButtonGroup, _registerSpinner, _guildList,
          _guildListSpinner, _tabs, HandleWindowState, HandleClickRegisterGuild, HandleClickRegisterSign, HandleClickMoveToEvent)
}  // namespace
