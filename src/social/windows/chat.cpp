// The chat of the HUD: small, large, or only its button. What players write is shown as they wrote it.
#include "app/live_setting_flag.h"
#include "assets/app_helper.h"
#include "assets/named_channels.h"
#include "character/user_manager.h"
#include "data/defines.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/platform/input.h"
#include "engine/ui/plain_text.h"
#include "login/name_generator.h"
#include "social/channels.h"
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "social/windows/chat_tabs.h"
#include "ui/buttons.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/tab.h"

namespace {
struct SV_ChatMessage_Model : UIScrollViewItem {
  u32 Id;
  explicit SV_ChatMessage_Model(u32 id) : Id(id) {}
};

struct Channel {  // how lines of a type begin
  sv color;
  i32 name;
};
constexpr Channel kChannels[] = {{"#ffffff", 515}, {"#ff9933", 516}, {"#cc00cc", 517},
                                 {"#0099ff", 519}, {"#33cc33", 520}, {"#ffcc1a", 521}};

std::string rowText(const ChatManager::MessageData& line) {
  u8 type = line.RealType();
  std::string text;
  if (type < std::size(kChannels))
    text = str("<color=", kChannels[type].color, ">[", TextManager::GetText(kChannels[type].name), "]</color> ");
  if (type == ChatType::System && line.Name.empty()) return text + line.Message;  // the game's own words may have colours
  if (!line.Name.empty()) text += asPlain(line.Name) + ": ";
  return text + asPlain(line.Message);
}

struct UIChatMessage : UIScrollComponent {
  Need<Text> Message;
  Need<SceneObject> _highlightObject;

  void onCreate() override {
    the<LanguageManager>().OnChangeLanguage.on(this, &UIChatMessage::Refresh);
    kMessageDeselect->OnEventRaised.on(this, &UIChatMessage::Refresh);
  }
  void UpdateView(UIScrollViewItem& row) override {
    _id = static_cast<SV_ChatMessage_Model&>(row).Id;
    Refresh();
  }
  void Refresh() {
    auto* line = the<ChatManager>().FindMessage(_id);
    if (!line) return;
    Message->set(rowText(*line));
    _highlightObject->setActive(the<ChatManager>().IsMessageSelected(_id));
  }
  void OnClickSetPlayerSelected() {
    auto& chat = the<ChatManager>();
    auto* line = chat.FindMessage(_id);
    if (!line || line->Name.empty() || line->Name == the<UserManager>().Name) return;
    std::string name = line->Name;
    chat.SetSelectedMessage(_id);
    kMessageDeselect->RaiseEvent();
    kPlayerSelected->RaiseEvent(chat.IsMessageSelected(_id) ? name : "");
  }

 private:
  u32 _id = ChatManager::kNone;
};
COMPONENT(UIChatMessage, UIScrollComponent, Message, _highlightObject, OnClickSetPlayerSelected)

struct UIChat : Component {
  enum ChatState : i32 { Null = -1, Hidden, Minimized, Maximized };

  std::vector<Ref<SceneObject>> _chatContents;  // by state
  Need<UIScrollRect> _systemList, _list;        // of the small chat, and of the large one
  std::vector<Ref<UITab>> Tabs;                 // by type
  std::vector<Ref<UITabEffect>> _tabEffects;
  Need<Image> chatBackground, _chatLockImage;
  Need<InputField> Input, NameInput;
  Need<SceneObject> _socialMenu;
  Need<Text> _selectedName;
  std::vector<f32> AlphaValue, SizeValue;  // on the desktop: of the ground, and heights, in the order of their keys
  f32 _smallHeight = 108, _largeHeight = 424;

  void onCreate() override {
    auto& chat = the<ChatManager>();
    chat.AddMessageEvent.on(this, &UIChat::AddMessage);
    chat.RemoveMessageEvent.on(this, &UIChat::RemoveMessage);
    chat.RemoveSelectedMessage.on(this, [this] { PlayerSelected(""); });
    kPlayerSelected->OnEventRaised.on(this, &UIChat::PlayerSelected);
    kWhisperRequest->OnEventRaised.on(this, &UIChat::HandleWhisperRequest);
    the<PartyManager>().OnJoinEvent.on(this, &UIChat::CheckInputInteractibility);
    the<PartyManager>().OnLeaveEvent.on(this, &UIChat::CheckInputInteractibility);
    kPlayerGuildChange->OnEventRaised.on(this, &UIChat::CheckInputInteractibility);
    kChatSetting->OnEventRaised.on(this, &UIChat::HandleSetting);
    for (u8 type = 0; type < Tabs.size(); ++type) Tabs[type]->object->setActive(ChatTabs::IsShown(type));
    for (u8 type = 0; type < Tabs.size(); ++type)
      Tabs[type]->onValueChanged.on(this, [this, type](bool on) {
        if (on) OnTabChange(type);
      });
    Input->filter = [](const std::string& s) { return NameGenerator::ValidateTextLength(s, kLongestMessage); };
    Input->onSubmitted.on(this, [this](const std::string&) {
      OnClickSend();
      Input->leave();
      _writtenIn = Time::frame();
      if (std::exchange(_opensToWrite, false)) OnChatStateChange(Hidden);
    });
    i32 longestName = the<GameDefines>().NameLenghtMax;
    NameInput->limit = longestName;
    if (longestName > 0) NameInput->filter = [=](const std::string& s) { return NameGenerator::ValidateName(s, longestName); };
    NameInput->onEndEdit.on(this, [this](const std::string& name) {
      if (!name.empty()) Tabs[ChatType::Whisper]->Activate();
    });
    PlayerSelected("");
  }
  void onFirstFrame() override { OnChatStateChange(isPc() ? Maximized : Minimized); }
  void onFrame() override {
    if (isPc()) HandleKeys();
  }

  // ---- how large it is, and what it shows
  void OnChatStateChange(i32 state) {
    if (state == _chatState || state < Hidden || state > Maximized) return;
    _chatState = ChatState(state);
    for (i32 i = 0; i <= Maximized; ++i) _chatContents[size_t(i)]->setActive(i == state);
    chatBackground->object->setActive(state != Hidden);
    UpdateSize();
    if (state == Maximized) MyUtil::SetTabState(Tabs, true);
    else FillList(*_systemList, ChatType::System);
    EndSelection();
  }
  void OnTabChange(u8 type) {
    CurrentType = type;
    ShowUnread();
    FillList(*_list, type);
    NameInput->object->setActive(type == ChatType::Whisper);
    CheckInputInteractibility();
    EndSelection();
  }
  void HandleSetting(u8 type) {
    if (type >= Tabs.size()) return;
    const bool isShown = ChatTabs::IsShown(type);
    Tabs[type]->object->setActive(isShown);
    _unread[type] = false;
    if (_chatState != Maximized) return FillList(*_systemList, ChatType::System);
    if (type != CurrentType) return ShowUnread();
    isShown ? FillList(*_list, type) : MyUtil::SetTabState(Tabs, true);
  }
  void FillList(UIScrollRect& list, u8 type) {
    std::vector<ScrollItem> rows;
    for (auto& [id, line] : the<ChatManager>().Messages())
      if (line.RealType() == type && !LiveSettingFlag::IsChatFlag(type))
        rows.push_back(std::make_shared<SV_ChatMessage_Model>(id));
    list.SetItems(std::move(rows));
    list.ScrollToEnd(false);
  }
  void AddMessage(u32 id) {
    auto* line = the<ChatManager>().FindMessage(id);
    u8 type = line ? line->RealType() : u8(ChatType::Max);
    if (LiveSettingFlag::IsChatFlag(type)) return;
    if (type < _unread.size()) _unread[type] = true;
    ShowUnread();
    if (type != (_chatState == Maximized ? CurrentType : u8(ChatType::System)) || _chatState <= Hidden) return;
    auto& list = _chatState == Maximized ? _list : _systemList;
    list->AddItem(std::make_shared<SV_ChatMessage_Model>(id));
    if (!lockChat) list->ScrollToEnd(false);
  }
  void RemoveMessage(u32 id) {
    for (auto& list : {_systemList, _list})
      for (auto& row : list->Data())
        if (static_cast<SV_ChatMessage_Model&>(*row).Id == id) {
          list->RemoveItem(row.get());
          break;
        }
  }
  void OnClickLock() {
    lockChat = !lockChat;
    _chatLockImage->setAlpha(lockChat ? 0.5f : 1);
  }
  void OnClickGoToEnd() { _list->ScrollToEnd(false); }

  // ---- writing
  void CheckInputInteractibility() {
    struct Need {
      u8 type;
      bool met;
      i32 hint;
    };
    i32 hint = 2199;
    for (auto& need : {Need{ChatType::Party, the<PartyManager>().IsParty(), 2200},
                       Need{ChatType::Guild, the<GuildManager>().IsInGuild(), 2201}})
      if (need.type == CurrentType && !need.met) hint = need.hint;
    bool allowed = hint == 2199;
    if (!allowed) Input->set("");
    Input->setInteractable(allowed);
    Input->placeholder->setId(hint);
  }
  void OnClickSend() {
    if (Input->text.empty()) return;
    bool nameless = CurrentType == ChatType::Whisper && !NameInput->interactable;
    u8 type = CurrentType == ChatType::System || nameless ? u8(ChatType::Normal) : CurrentType;
    the<ChatManager>().SendMessage(type, NameInput->text, Input->text);
    Input->set("");
  }
  void OnClickMessage() { Recall(true); }

  // ---- whoever wrote the chosen line
  void PlayerSelected(const std::string& name) {
    _selectedPlayerName = name;
    _selectedName->set(name);
    _socialMenu->setActive(!name.empty());
    if (lockChat == name.empty()) OnClickLock();  // the line stays in view until the choice ends
  }
  void OnClickWhisperToPlayer() {
    if (std::string name = EndSelection(); !name.empty()) kWhisperRequest->RaiseEvent(name);
  }
  void OnClickSendMailToPlayer() {
    if (std::string name = EndSelection(); !name.empty()) kMailWrite->RaiseEvent(name);
  }
  void OnClickSendFriendRequestToPlayer() {
    if (std::string name = EndSelection(); !name.empty()) OutPacket(PacketCode::SOCIAL_FRIEND_ADD).AddString(name).Send();
  }
  std::string EndSelection() {  // gives who it was
    std::string name = _selectedPlayerName;
    the<ChatManager>().SetSelectedMessage(ChatManager::kNone);
    kMessageDeselect->RaiseEvent();
    PlayerSelected("");
    return name;
  }
  void HandleWhisperRequest(const std::string& name) {
    OnChatStateChange(Maximized);
    NameInput->set(name);
    NameInput->onEndEdit.raise(name);
    Input->focus();
  }

 private:
  static constexpr i32 kLongestMessage = 100;

  void ShowUnread() {
    if (_chatState != Maximized) return;
    _unread[CurrentType] = false;
    for (size_t i = 0; i < _tabEffects.size(); ++i) _tabEffects[i]->SetStateEffect(_unread[i]);
  }
  void UpdateSize() {
    f32 large = isPc() && !SizeValue.empty() ? SizeValue[_currentSizeState] : _largeHeight;
    Rect::of(object)->setHeight(_chatState == Maximized ? large : _smallHeight);
  }
  void Recall(bool next) {
    std::string text = the<ChatManager>().GetMessage(next);
    if (!text.empty()) Input->set(text);
  }
  void HandleKeys() {
    auto& keys = the<::Input>();
    auto next = [](u8& i, size_t count) { i = count ? u8((i + 1) % count) : u8(0); };
    if (keys.pressed(Key::F3) && _chatState == Maximized) {
      NameInput->setInteractable(!NameInput->interactable);
    } else if (keys.pressed(Key::F4)) {
      next(_currentSizeState, SizeValue.size());
      UpdateSize();
    } else if (keys.pressed(Key::F5)) {
      next(_currentAlphaState, AlphaValue.size());
      if (!AlphaValue.empty()) chatBackground->setAlpha(AlphaValue[_currentAlphaState]);
    } else if (_chatState == Maximized && Input->isFocused()) {
      if (keys.pressed(Key::Up) || keys.pressed(Key::Down)) Recall(keys.pressed(Key::Up));
    } else if (keys.pressed("Submit") && UIPopUpManager::KeysAreFree() && !the<Pointers>().selected() &&
               _writtenIn != Time::frame()) {
      _opensToWrite = _chatState == Hidden;
      OnChatStateChange(Maximized);
      if (Input->interactable) Input->focus();
    }
  }

  static bool isPc() { return !AppHelper::IsMobile(); }
  ChatState _chatState = Null;
  u8 CurrentType = ChatType::Normal;
  std::array<bool, std::size(kChannels)> _unread{};
  bool lockChat = false, _opensToWrite = false;
  u64 _writtenIn = ~0ull;  // frame: its Enter has done its work
  u8 _currentAlphaState = 0, _currentSizeState = 0;
  std::string _selectedPlayerName;
};
COMPONENT(UIChat, Component, _chatContents, _systemList, _list, Tabs, _tabEffects, chatBackground, _chatLockImage, Input,
          NameInput, _socialMenu, _selectedName, AlphaValue, SizeValue, _smallHeight, _largeHeight, OnChatStateChange,
          OnClickLock, OnClickGoToEnd, OnClickSend, OnClickMessage, OnClickWhisperToPlayer, OnClickSendMailToPlayer,
          OnClickSendFriendRequestToPlayer)
}  // namespace
