// A line of the chat.
#include "character/user_manager.h"
#include "data/language.h"
#include "engine/ui/plain_text.h"
#include "engine/ui/text.h"
#include "social/windows/chat.h"

namespace {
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
  if (!line.Name.empty()) text += asPlain(line.Name) + ": ";
  return text + line.Message;
}

struct UIChatMessage : UIScrollComponent {
  Need<Text> Message;
  Need<SceneObject> _highlightObject;

  void onCreate() override {
    the<LanguageManager>().OnChangeLanguage.on(this, &UIChatMessage::Refresh);
    the<ChatManager>().OnSelectSender.on(this, [this](const std::string&) { Refresh(); });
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
    chat.OnSelectSender.raise(chat.IsMessageSelected(_id) ? name : "");
  }

 private:
  u32 _id = ChatManager::kNone;
};
COMPONENT(UIChatMessage, UIScrollComponent, Message, _highlightObject, OnClickSetPlayerSelected)
}  // namespace
