// The game's own short messages over the world, the newest on top.
#include "engine/ui/text.h"
#include "social/chat_manager.h"
#include "ui/fixed_lists.h"

namespace {
struct SV_EventMessageItem : UIFixedContentModel {
  std::string Message;
  ::Color Color;
};
struct UIEventMessageItem : UIFixedContentItem {
  Need<::Text> Text;
  void UpdateItem(UIFixedContentModel& model) override {
    auto& m = static_cast<SV_EventMessageItem&>(model);
    Text->set(m.Message);
    Text->setColor(m.Color);
  }
};
COMPONENT(UIEventMessageItem, UIFixedContentItem, Text)

struct UIEventMessage : Component {
  Need<UIFixedContent> FixedContent;
  void onCreate() override {
    auto& chat = the<ChatManager>();
    chat.AddMessageEvent.on(this, [this](u32 id) { HandleAddMessage(id); });
    chat.OnAddEventMessage.on(this, [this](const std::string& text, Color color) { HandleAddMessage(text, color); });
  }
  void HandleAddMessage(u32 chatMessage) {
    auto* m = the<ChatManager>().FindMessage(chatMessage);
    if (m && m->Type == ChatType::System) HandleAddMessage(m->Message, m->Color);
  }
  void HandleAddMessage(const std::string& text, Color color) {
    auto row = std::make_shared<SV_EventMessageItem>();
    row->Message = text, row->Color = color;
    FixedContent->AddItem(row);
  }
};
COMPONENT(UIEventMessage, Component, FixedContent)
}  // namespace
