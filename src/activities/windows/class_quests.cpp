// Class quests: buttons in the HUD while one is on offer or done, and the offer itself.
#include "data/database.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/window.h"

namespace {
struct ButtonQuest : Component {
  bool _completed = false;  // hands in a finished quest; else it asks for the one on offer
  void onCreate() override {
    PacketReceiver::RegisterCallback(_completed ? PacketCode::JOB_QUEST_COMPLETED : PacketCode::JOB_QUEST_AVAILABLE, this,
                                     [this](InPacket& p) { object->setActive(p.GetBool()); });
    object->setActive(false);
  }
  void OnClick() {  // nobody says when a quest isn't taken yet: the button waits for nothing
    OutPacket(_completed ? PacketCode::JOB_QUEST_COMPLETE : PacketCode::JOB_QUEST_DIALOG).Send();
    object->get<Button>()->rest();  // the next one may be done, too
  }
};
COMPONENT(ButtonQuest, Component, _completed, OnClick)

struct QuestWindow : Component {
  Need<UIWindow> _window;
  Need<Text> _titleText, _questDataText;
  Need<Button> _acceptButton;

  void onCreate() override {
    _acceptButton->setInteractable(false);
    PacketReceiver::RegisterCallback(PacketCode::JOB_QUEST_DIALOG, this, &QuestWindow::HandleOpen);
  }
  void HandleOpen(InPacket& p) {
    constexpr i32 kGreen = 4;
    auto* quest = DatabaseManager::GetJobQuest(p.GetUInt8());
    Show(quest ? quest->Name() : "", quest ? quest->Description() : "", true);
    EngineExtensions::SetColorId(*_titleText, kGreen);
    _window->Show();
  }
  void OnClickAccept() {
    OutPacket(PacketCode::JOB_QUEST_ACCEPT).Send();
    _window->Hide();
  }
  void HandleWindowState(bool open) {
    if (!open) Show("", "", false);
  }

 private:
  void Show(const std::string& title, const std::string& text, bool canAccept) {
    _titleText->set(title);
    _questDataText->set(text);
    _acceptButton->setInteractable(canAccept);
  }
};
COMPONENT(QuestWindow, Component, _window, _titleText, _questDataText, _acceptButton, OnClickAccept, HandleWindowState)
}  // namespace
