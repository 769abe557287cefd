// What the player writes into the chat, and to whom.
#include "data/defines.h"
#include "engine/platform/input.h"
#include "engine/ui/text.h"
#include "login/name_generator.h"
#include "social/channels.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "social/windows/chat.h"
#include "ui/key_turn.h"
#include "ui/keys.h"

namespace {
struct UIChatInput : Component {
  static constexpr i32 kLongestMessage = 100;
  Need<UIChat> _chat;
  Need<InputField> Input, NameInput;

  void onCreate() override {
    _chat->OnTypeChange.on(this, [this] {
      NameInput->object->setActive(_chat->CurrentType() == ChatType::Whisper);
      CheckInputInteractibility();
      GoOnWriting();
    });
    Input->onFocusChanged.on(this, [this](bool) { _leftBy = the<::Input>().button(0) ? the<Pointers>().presses() : 0; });
    kWhisperRequest->OnEventRaised.on(this, &UIChatInput::HandleWhisperRequest);
    the<PartyManager>().OnJoinEvent.on(this, &UIChatInput::CheckInputInteractibility);
    the<PartyManager>().OnLeaveEvent.on(this, &UIChatInput::CheckInputInteractibility);
    kPlayerGuildChange->OnEventRaised.on(this, &UIChatInput::CheckInputInteractibility);
    Input->limit = kLongestMessage;
    Input->filter = [](const std::string& s) { return NameGenerator::ValidateTextLength(s, kLongestMessage); };
    Input->onSubmitted.on(this, [this](const std::string&) {
      OnClickSend();
      Input->leave();
      if (std::exchange(_opensToWrite, false)) _chat->OnChatStateChange(UIChat::Hidden);
    });
    i32 longestName = the<GameDefines>().NameLenghtMax;
    NameInput->limit = longestName;
    if (longestName > 0) NameInput->filter = [=](const std::string& s) { return NameGenerator::ValidateName(s, longestName); };
    if (UIChat::isPc()) KeyTurn::On(*object, KeyLayer::World).onEnter.on(this, &UIChatInput::BeginLine);
  }
  void onFrame() override {
    if (!UIChat::isPc()) return;
    if (Keys::IsPressed(KeyUse::Addressee) && _chat->IsOpen(ChatType::Whisper))
      NameInput->setInteractable(!NameInput->interactable);
    if (_chat->State() != UIChat::Maximized || !Input->isFocused()) return;
    if (const i32 which = Keys::Pressed(KeyUse::Earlier); which >= 0) Recall(which == 0);
  }

  void CheckInputInteractibility() {
    struct Need {
      u8 type;
      bool met;
      i32 hint;
    };
    i32 hint = 2199;
    for (auto& need : {Need{ChatType::Party, the<PartyManager>().IsParty(), 2200},
                       Need{ChatType::Guild, the<GuildManager>().IsInGuild(), 2201}})
      if (need.type == _chat->CurrentType() && !need.met) hint = need.hint;
    bool allowed = hint == 2199;
    if (!allowed) Input->set("");
    Input->setInteractable(allowed);
    Input->placeholder->setId(hint);
  }
  void HandleWhisperRequest(const std::string& name) {
    _chat->Open(ChatType::Whisper);
    NameInput->setInteractable(true);
    NameInput->set(name);
    Input->focus();
  }
  void OnClickSend() {
    if (Input->text.empty()) return;
    u8 type = _chat->CurrentType();
    bool toNobody = type == ChatType::Whisper && !NameInput->interactable && NameInput->text.empty();
    if (type == ChatType::System || toNobody) type = ChatType::Normal;
    the<ChatManager>().SendMessage(type, NameInput->text, Input->text);
    Input->set("");
  }
  void OnClickMessage() {
    Recall(true);
    GoOnWriting();
  }

 private:
  void Recall(bool next) {
    std::string text = the<ChatManager>().GetMessage(next);
    if (!text.empty()) Input->set(text);
  }
  void GoOnWriting() {  // who has chosen a tab or an earlier line meanwhile: the next letters would be keys of the game
    if (UIChat::isPc() && Input->interactable && _leftBy && _leftBy == the<Pointers>().presses()) Input->focus();
  }
  void BeginLine() {
    _opensToWrite = _chat->State() == UIChat::Hidden;
    _chat->OnChatStateChange(UIChat::Maximized);
    if (Input->interactable) Input->focus();
  }

  bool _opensToWrite = false;
  u64 _leftBy = 0;  // the press that took the focus; 0: none did
};
COMPONENT(UIChatInput, Component, _chat, Input, NameInput, OnClickSend, OnClickMessage)
}  // namespace
