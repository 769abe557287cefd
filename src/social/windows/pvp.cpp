// Fights between players: how they ended, and the switch that allows to begin them.
#include "app/audio_manager.h"
#include "assets/asset_manager.h"
#include "assets/channel.h"
#include "combat/attack_manager.h"
#include "data/my_util.h"
#include "engine/ui/text.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/window.h"
#include "ui/world_cover.h"

namespace {
struct Banner {
  i32 words;
  UIClip clip;
};
constexpr Banner kBanners[] = {{201511, UIClip::BattleVictory}, {201512, UIClip::WarDefeat},  {201513, UIClip::WarHorn},
                               {201514, UIClip::DuelVictory},   {201515, UIClip::DuelDefeat}, {201513, UIClip::WarHorn},
                               {201511, UIClip::None},          {201512, UIClip::None},       {201513, UIClip::None},
                               {201516, UIClip::None}};  // from number 1 on

struct UIPVPMessage : Component {
  Need<UIWindow> _window;
  Need<Image> _image;
  Need<Text> _words;
  Need<IntEventChannelSO> _displayEvent{kPvPWindowDisplay};

  void onCreate() override {
    // The banner for each result byte; 0: there is none.
    auto listen = [this](PacketCode code, std::vector<i32> banners) {
      PacketReceiver::RegisterCallback(code, this, [this, banners](InPacket& p) {
        u8 result = p.GetUInt8();
        if (result < banners.size() && banners[result]) HandleDisplay(banners[result]);
      });
    };
    listen(PacketCode::DUEL_END, {0, 4, 5, 6});
    listen(PacketCode::BATTLE_SOCCER_END, {7, 8, 0, 9, 10});
    PacketReceiver::RegisterCallback(PacketCode::PVP_FINISH, this, [this](InPacket& p) { HandleDisplay(p.GetUInt8()); });
    PacketReceiver::RegisterCallback(PacketCode::LAST_MAN_STANDING_RESULT, this, [this](InPacket& p) {
      u8 result = p.GetUInt8();
      if (result == 3) UIPopUpManager::Show(2396, MyUtil::BuildString(2415, p.GetInt32()));
      else if (result < 2) HandleDisplay(7 + result);
    });
    _displayEvent->OnEventRaised.on(this, &UIPVPMessage::HandleDisplay);
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (shown) start(CloseC());
    });
  }
  void HandleDisplay(i32 banner) {
    auto* picture = AssetManager::LoadSpriteFromBundle("pvp_ui", "PvpUI/", str(banner));
    _image->setSprite(picture);
    _image->setEnabled(picture);
    bool known = banner >= 1 && size_t(banner) <= std::size(kBanners);
    if (known) Say(*_words, kBanners[banner - 1].words);
    else _words->set("");
    if (!_window->IsOpen()) _window->Show();
    if (known && kBanners[banner - 1].clip != UIClip::None) AudioManager::PlayClip(nameOf(kBanners[banner - 1].clip));
  }

 private:
  Routine CloseC() {
    co_await SecondsSeen(5);  // the way home may begin at once
    _window->Hide();
  }
};
COMPONENT(UIPVPMessage, Component, _window, _image, _words, _displayEvent)

struct UIPvPButton : Component {
  Need<Text> _text;
  Need<Image> _imageback, _icon;
  std::vector<Ref<Sprite>> _backImages;  // off, on
  std::vector<Color> _iconColors;        // the same

  void onCreate() override { SwitchData(); }
  void OnClick() {
    auto& on = the<AttackManager>().IsPVP;
    on = !on;
    the<AttackManager>().OnPvP.raise(on);
    SwitchData();
  }

 private:
  void SwitchData() {
    bool on = the<AttackManager>().IsPVP;
    _text->setId(on ? 222 : 223);
    _imageback->setSprite(_backImages[on]);
    _icon->setColor(_iconColors[on]);
  }
};
COMPONENT(UIPvPButton, Component, _text, _imageback, _icon, _backImages, _iconColors, OnClick)
}  // namespace
