// The small pieces of the login scene: links to the makers' pages, the version, the logo.
#include "assets/build_settings.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "engine/render/camera.h"
#include "engine/ui/control.h"
#include "net/network_manager_css.h"
#include "ui/effects.h"
#include "ui/language_listener.h"

namespace {
struct LegalLinks {  // the<LegalLinks>(): the first answer counts until the program ends
  std::string privacy, terms, social, ranking;
  bool loaded = false;
};
struct Legal : Component {
  void onCreate() override {
    NetworkManagerCSS::RegisterCallback(PacketCodeCSS::EXTERNAL_URL_LINKS, this, [](InPacket& p) {
      auto& links = the<LegalLinks>();
      if (std::exchange(links.loaded, true)) return;
      for (auto* link : {&links.privacy, &links.terms, &links.social, &links.ranking}) *link = p.GetString();
    });
    OutPacket(PacketCodeCSS::EXTERNAL_URL_LINKS).SendCSS();
  }
  void onClickPrivacy() { Open(the<LegalLinks>().privacy); }
  void onClickTerms() { Open(the<LegalLinks>().terms); }
  void onClickSocial() { Open(the<LegalLinks>().social); }
  void onClickRanking() { Open(the<LegalLinks>().ranking); }

 private:
  static void Open(const std::string& link) {
    if (!link.empty()) the<UrlOpener>()(link);
  }
};
COMPONENT(Legal, Component, onClickPrivacy, onClickTerms, onClickSocial, onClickRanking)

struct UIVersion : Component {
  Need<Text> _versionText;
  bool isRaw = false;
  void onFirstFrame() override {
    if (isRaw) _versionText->set(str("V", Settings::Version));
    else Say(*_versionText, 1408, Settings::Version);
  }
};
COMPONENT(UIVersion, Component, _versionText, isRaw)

struct GameLogo : Component {
  Need<Image> _image;
  std::vector<Ref<Sprite>> _logos;  // of the game, of the other edition
  void onCreate() override {
    size_t edition = IsBrightvale() ? 1 : 0;
    if (edition < _logos.size()) _image->setSprite(_logos[edition]);
    _image->setAlpha(1);
  }
};
COMPONENT(GameLogo, Component, _image, _logos)

struct LoginScene : Component {
  void onCreate() override { Spinner::Close(); }
};
COMPONENT(LoginScene, Component)

struct SharpPicture : Component {  // little stands there: none of the player's savings on the world's picture are needed
  void onEnable() override { _before = std::exchange(the<Cameras>().resolution, 1.f); }
  void onDisable() override { the<Cameras>().resolution = _before; }

 private:
  f32 _before = 1;
};
COMPONENT(SharpPicture, Component)
}  // namespace
