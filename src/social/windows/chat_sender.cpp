// What can be done with whoever wrote the chosen line of the chat.
#include "engine/ui/text.h"
#include "net/packet.h"
#include "social/channels.h"
#include "social/windows/chat.h"

void EndChatSelection() {
  auto& chat = the<ChatManager>();
  chat.SetSelectedMessage(ChatManager::kNone);
  chat.OnSelectSender.raise("");
}

namespace {
struct UIChatSender : Component {
  Need<SceneObject> _socialMenu;
  Need<Text> _selectedName;

  void onCreate() override {
    auto& chat = the<ChatManager>();
    chat.RemoveSelectedMessage.on(this, EndChatSelection);
    chat.OnSelectSender.on(this, [this](const std::string& name) {
      _selectedName->set(name);
      _socialMenu->setActive(!name.empty());
    });
  }
  void OnClickWhisperToPlayer() {
    Act([](const std::string& name) { kWhisperRequest->RaiseEvent(name); });
  }
  void OnClickSendMailToPlayer() {
    Act([](const std::string& name) { kMailWrite->RaiseEvent(name); });
  }
  void OnClickSendFriendRequestToPlayer() {
    Act([](const std::string& name) { OutPacket(PacketCode::SOCIAL_FRIEND_ADD).AddString(name).Send(); });
  }

 private:
  void Act(void (*action)(const std::string&)) {
    std::string name = _selectedName->text;
    EndChatSelection();
    if (!name.empty()) action(name);
  }
};
COMPONENT(UIChatSender, Component, _socialMenu, _selectedName, OnClickWhisperToPlayer, OnClickSendMailToPlayer,
          OnClickSendFriendRequestToPlayer)
}  // namespace
