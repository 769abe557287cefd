#include "social/chat_manager.h"

#include "app/audio_manager.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/lookup.h"
#include "engine/ui/plain_text.h"
#include "net/logger.h"
#include "net/login_data.h"
#include "net/packet_receiver.h"
#include "units/object_base.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

static constexpr f64 kLifetime = 300, kBetweenPurges = 30;  // seconds
static constexpr size_t kSentKept = 10;

void ChatManager::Init() {
  SceneLoader::OnLoadScene().on(this, [this](i32) { Clear(); });
  the<Frame>().at(Moment::Inbox).on(this, &ChatManager::Update);
  the<UserManager>().OnAddExperience.on(this, &ChatManager::AddExperience);
}
void ChatManager::Clear() {
  _messages.clear();
  _nextId = 0;
  _selected = kNone;  // its number will soon be another line's
  _updated = Time::now();
}

// ---- lines --------------------------------------------------------------------------------------------------------
const ChatManager::MessageData* ChatManager::FindMessage(u32 id) const { return valueIn(_messages, id); }

void ChatManager::AddMessage(u8 type, std::string name, std::string message, Color color) {
  u32 id = _nextId++;
  _messages[id] = {id, type, std::move(name), std::move(message), color, Time::now()};
  try {
    AddMessageEvent.raise(id);
  } catch (...) {  // whoever shows the line must not keep its sender from going on
    Logger::LogException("a line of the chat", true);
  }
}
void ChatManager::AddEventMessage(const std::string& message, Color color) { OnAddEventMessage.raise(message, color); }
void ChatManager::AddExperience(i64 gained) {
  if (!the<UserManager>().IsDisplayExperience) return;
  AddMessage(ChatType::SystemSimple, "", MyUtil::BuildString(1631, CurrencyConverter::ConvertToString(gained)),
             ItemColorType::GetColor(ItemColorType::EXCELLENT));
}

void ChatManager::Update() {
  f64 now = Time::now();
  if (!SceneLoader::IsGameplay() || now - _updated < kBetweenPurges) return;
  _updated = now;
  std::vector<u32> old;
  for (auto& [id, line] : _messages)
    if (now - line.Time > kLifetime) old.push_back(id);
  if (std::ranges::find(old, _selected) != old.end()) {
    _selected = kNone;
    RemoveSelectedMessage.raise();
  }
  for (u32 id : old)
    if (_messages.erase(id)) RemoveMessageEvent.raise(id);
}

void ChatManager::SetSelectedMessage(u32 id) { _selected = _selected == id ? kNone : id; }

// ---- what the player writes ---------------------------------------------------------------------------------------
std::vector<std::string>& ChatManager::Sent() {
  const u32 account = the<LoginData>().AccountID;
  if (std::exchange(_writer, account) != account) _sent.clear();  // others play on this machine, too
  return _sent;
}
void ChatManager::SendMessage(u8 type, const std::string& to, std::string message) {
  message = trimmed(message);
  if (message.empty()) return;
  auto& sent = Sent();
  if (std::ranges::find(sent, message) == sent.end()) sent.push_back(message);
  if (sent.size() > kSentKept) sent.erase(sent.begin());
  OutPacket(PacketCode::TALK).AddUInt8(type).AddString(to).AddString(message).Send();
}
std::string ChatManager::GetMessage(bool next) {
  const auto& sent = Sent();
  if (sent.empty()) return {};
  i32 count = i32(sent.size());
  CurrentMessage += next ? 1 : -1;
  if (CurrentMessage < 0) CurrentMessage = count - 1;
  if (CurrentMessage >= count) CurrentMessage = 0;
  return sent[size_t(CurrentMessage)];
}

// ---- what the server tells ----------------------------------------------------------------------------------------
void ChatManager::HandleTalk(InPacket& p) {
  u8 type = p.GetUInt8();
  u32 index = p.GetUInt32();
  std::string name = p.GetString(), message = p.GetString();
  auto* speaker = index == kNone ? nullptr : ViewportManager::FindUnit(index);
  if (speaker) {
    name = speaker->Name;
    if (the<ViewportManager>().IsDialogDisplay) speaker->SetCurrentDialog(message);
  }
  if (type == ChatType::Whisper && name != the<UserManager>().Name) AudioManager::PlayClip(nameOf(UIClip::iWhisper));
  if (speaker || !name.empty()) message = asPlain(message);  // somebody wrote it
  AddMessage(type, std::move(name), std::move(message), {1, 1, 1, 1});
}
void ChatManager::HandleChatMessage(InPacket& p) {
  u8 type = p.GetUInt8();
  Color color = MyUtil::ToColor(p.GetUInt32());
  AddMessage(type, "", p.GetString(), color);
}
void ChatManager::HandleMonsterKillNotification(InPacket& p) {
  std::string player = p.GetString();
  u16 monster = p.GetUInt16(), map = p.GetUInt16();
  AddMessage(ChatType::System, "",
             MyUtil::BuildString(2515, asPlain(player), LanguageManager::GetText(LanguageFile::Monster, monster),
                                 DatabaseManager::GetMapName(map, 0)),
             ItemColorType::GetColor(ItemColorType::LEVEL));
}

PACKETS(Always, {TALK, to<&ChatManager::HandleTalk>}, {MESSAGE, to<&ChatManager::HandleChatMessage>},
        {MONSTER_KILL_NOTIFICATION, to<&ChatManager::HandleMonsterKillNotification>})
