// Wars between guilds: declaring one, being asked for one; and the notices that the server shows to a guild.
#include "data/my_util.h"
#include "engine/ui/control.h"
#include "engine/ui/plain_text.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/guild_manager.h"
#include "ui/extensions.h"
#include "ui/player_question.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "ui/world_cover.h"

namespace {
constexpr i32 kWarName = 1436, kWarDescription = 1441;  // and those of the other kinds behind them

struct UIGuildWarSelector : Component {
  Need<UIWindow> _window;
  std::vector<Ref<Toggle>> _types;  // by number
  Need<Text> _description;

  void onCreate() override {
    kGuildWarSelector->OnEventRaised.on(this, [this](u32 unit) {
      _target = unit;
      _types[0]->set(true);
      Describe(0);
      _window->Show();
    });
    for (u8 type = 0; type < _types.size(); ++type)
      _types[type]->onValueChanged.on(this, [this, type](bool on) {
        if (on) Describe(type);
      });
  }
  void HandleClickOK() {
    _window->Hide();
    OutPacket(PacketCode::GUILD_WAR_REQUEST).AddUInt32(_target).AddUInt8(_type).Send();
  }

 private:
  void Describe(u8 type) {
    _type = type;
    _description->setId(kWarDescription + type);
  }
  u32 _target = 0xFFFFFFFF;
  u8 _type = 0;
};
COMPONENT(UIGuildWarSelector, Component, _window, _types, _description, HandleClickOK)

struct UIGuildWarRequest : Component {
  Need<UIWindow> _window;
  Need<Text> _requestText, _typeText;
  Need<PlayerQuestion> _question;

  void onCreate() override { PacketReceiver::RegisterCallback(PacketCode::GUILD_WAR_ANSWER, this, &UIGuildWarRequest::Handle); }
  void Handle(InPacket& p) {
    enum : u8 { kAsked, kDeclined };
    u8 kind = p.GetUInt8();
    if (kind == kDeclined) UIPopUpManager::Show(236, 1152);
    if (kind != kAsked) return;
    std::string player = asPlain(p.GetString()), guild = asPlain(p.GetString());
    u8 type = p.GetUInt8();
    _requestText->write([=] { return MyUtil::BuildString(1153, player, TextManager::GetText(kWarName + type), guild); });
    _typeText->setId(kWarDescription + type);
    _window->Show();
    _question->Begin(p.GetInt32(), [this] { _window->Hide(); });  // without an answer
  }
  void HandleClickAccept() { Answer(1); }
  void HandleClickCancel() { Answer(0); }

 private:
  void Answer(u8 answer) {
    _window->Hide();
    GuildManager::SendWarAnswer(answer);
  }
};
COMPONENT(UIGuildWarRequest, Component, _window, _requestText, _typeText, _question, HandleClickAccept, HandleClickCancel)

struct UIGuildAnnouncement : Component {
  Need<Text> _text;
  Need<SceneObject> _content;

  void onCreate() override {
    EngineExtensions::SetColorId(*_text, 20);
    PacketReceiver::RegisterCallback(PacketCode::GUILD_ANNOUNCEMENT_DISPLAY, this, [this](InPacket& p) {
      _text->set(p.GetString());
      _hiding.stop();
      _content->setActive(!_text->text.empty());
      if (f32 seconds = p.GetFloat(); _content->active()) _hiding = start(HideC(seconds));
    });
  }

 private:
  Routine HideC(f32 seconds) {
    co_await SecondsSeen(seconds);
    _content->setActive(false);
  }
  RoutineHandle _hiding;
};
COMPONENT(UIGuildAnnouncement, Component, _text, _content)
}  // namespace
