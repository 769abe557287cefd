// What another player asks: a card with the time that is left for an answer.
#include "data/my_util.h"
#include "engine/ui/plain_text.h"
#include "engine/ui/text.h"
#include "net/packet_receiver.h"
#include "net/sender.h"
#include "social/guild_manager.h"
#include "ui/language_listener.h"
#include "ui/player_question.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
enum class PlayerRequestType { Guild, GuildHostile, GuildWar, Duel, GuildAlliance, BattleSoccer };

struct RequestKind {
  PacketCode code;
  i32 question;         // a text with the names
  i32 names;            // else a number comes before the only one
  i32 title, declined;  // dialog after a request of one's own; 0: there is none
  void (*answer)(u8);
};
// By type. A war is asked for in a window of its own.
constexpr RequestKind kKinds[] = {
    {PacketCode::GUILD_JOIN_ANSWER, 729, 2, 236, 749, GuildManager::SendJoinAnswer},
    {PacketCode::GUILD_HOSTILE_ANSWER, 730, 2, 236, 1149, GuildManager::SendHostileAnswer},
    {PacketCode::GUILD_WAR_ANSWER, 0, 0, 0, 0, GuildManager::SendWarAnswer},
    {PacketCode::DUEL_ANSWER, 360, 1, 0, 0, Sender::SendDuelAnswer},
    {PacketCode::GUILD_ALLIANCE_JOIN_ANSWER, 1605, 2, 236, 1604, GuildManager::SendAllianceAnswer},
    {PacketCode::BATTLE_SOCCER_ANSWER, 1935, 1, 1936, 1945, Sender::SendBattleSoccerAnswer},
};

struct UIPlayerRequest : Component {
  Need<UIWindow> _window;
  Need<Text> _requestText;
  Need<Image> _image;
  std::vector<Ref<Sprite>> _sprites;  // by type
  Need<PlayerQuestion> _question;

  void onCreate() override {
    for (size_t type = 0; type < std::size(kKinds); ++type)
      if (kKinds[type].question)
        PacketReceiver::RegisterCallback(kKinds[type].code, this,
                                         [this, type](InPacket& p) { Handle(PlayerRequestType(type), p); });
  }
  void Display(PlayerRequestType type, const std::string& name, const std::string& guild, i32 seconds) {
    _type = type;
    Say(*_requestText, kKinds[size_t(type)].question, name, guild);
    if (size_t(type) < _sprites.size()) _image->setSprite(_sprites[size_t(type)]);
    _window->Show();
    _question->Begin(seconds, [this] { _window->Hide(); });
  }
  void HandleClickAccept() { Answer(1); }
  void HandleClickCancel() { Answer(0); }

 private:
  void Handle(PlayerRequestType type, InPacket& p) {
    enum : u8 { kAsked, kDeclined };
    auto& kind = kKinds[size_t(type)];
    u8 code = p.GetUInt8();
    if (code == kDeclined && kind.declined) UIPopUpManager::Show(kind.title, kind.declined);
    if (code != kAsked) return;
    if (kind.names == 1) p.GetUInt32();
    std::string name = asPlain(p.GetString()), guild = kind.names == 2 ? asPlain(p.GetString()) : "";
    Display(type, name, guild, p.GetInt32());
  }
  void Answer(u8 result) {
    if (!_window->IsOpen()) return;
    _window->Hide();
    kKinds[size_t(_type)].answer(result);
  }
  PlayerRequestType _type = PlayerRequestType::Guild;
};
COMPONENT(UIPlayerRequest, Component, _window, _requestText, _image, _sprites, _question, HandleClickAccept, HandleClickCancel)
}  // namespace
