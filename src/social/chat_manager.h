// Every line that stands in the chat, and the short messages that are shown once.
// Anybody writes a rich text into the chat with AddMessage, or shows a passing line with AddEventMessage. What players wrote
// goes through asPlain wherever it stands within a rich text.
#pragma once
#include "engine/core/client.h"
#include "engine/core/math.h"
#include "engine/core/signal.h"

class InPacket;

struct ChatType {
  enum : u8 { Normal, Global, Whisper, Party, Guild, System, SystemSimple, Max = SystemSimple };  // SystemSimple: shown as System
};

class ChatManager : public Thing {  // the<ChatManager>()
 public:
  static constexpr u32 kNone = 0xFFFFFFFF;
  struct MessageData {
    u32 ID = 0;
    u8 Type = 0;
    std::string Name, Message;  // who said it, as it is; a rich text
    ::Color Color;
    f64 Time = 0;  // game clock
    u8 RealType() const { return Type == ChatType::SystemSimple ? u8(ChatType::System) : Type; }
  };
  Signal<u32> AddMessageEvent, RemoveMessageEvent;
  Signal<> RemoveSelectedMessage;
  Signal<const std::string&> OnSelectSender;  // of the line that was chosen; empty: nobody any more
  Signal<const std::string&, Color> OnAddEventMessage;

  void Init();
  void Update();  // forgets old lines
  const std::map<u32, MessageData>& Messages() const { return _messages; }
  const MessageData* FindMessage(u32 id) const;
  void AddMessage(u8 type, std::string name, std::string message, Color);
  void AddEventMessage(const std::string&, Color = {1, 1, 133 / 255.f, 1});
  void AddExperience(i64);

  void SendMessage(u8 type, const std::string& to, std::string message);
  std::string GetMessage(bool next);  // of those that were sent
  i32 CurrentMessage = 0;

  void SetSelectedMessage(u32 id);  // again: no longer
  bool IsMessageSelected(u32 id) const { return _selected == id; }
  bool IsAnySelected() const { return _selected != kNone; }

  void HandleTalk(InPacket&);
  void HandleChatMessage(InPacket&);
  void HandleMonsterKillNotification(InPacket&);

 private:
  void Clear();
  std::vector<std::string>& Sent();  // by the account that is signed in
  std::map<u32, MessageData> _messages;
  std::vector<std::string> _sent;  // the oldest first
  u32 _writer = 0;                 // whose they are: an account
  u32 _nextId = 0, _selected = kNone;
  f64 _updated = 0;
};
