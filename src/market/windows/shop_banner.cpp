// The banner of the cash shop: pictures from the web that take turns while the window is open.
#include "market/payment_manager.h"
#include "net/packet_receiver.h"
#include "ui/web_pages.h"
#include "ui/window.h"

namespace {
struct InGameShopBannerTimeData {
  size_t Page = 0;  // among the pictures
  f32 Time = 0;     // seconds
};
struct UIShopBanner : Component {
  Need<UIWindow> _window;
  Need<WebPages> _pictures;
  Need<SceneObject> _banner;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, [this](bool) { RunBanner(); });
    PacketReceiver::RegisterCallback(PacketCode::IN_GAME_SHOP_BANNER, this, &UIShopBanner::HandleReceiveBanner);
    _banner->setActive(false);
  }
  void HandleReceiveBanner(InPacket& p) {
    _pictures->Clear();
    _bannerTime.clear();
    const bool enabled = p.GetBool();
    _banner->setActive(enabled);
    if (enabled) {
      std::map<u8, size_t> pages;  // by the server's ids
      p.GetList(p.GetUInt8(), [&](InPacket& e) {
        const u8 id = e.GetUInt8();
        WebPage picture;
        picture.ImageFile = e.GetString();
        if (pages.emplace(id, _pictures->Count()).second) _pictures->Add(std::move(picture));
        return id;
      });
      p.GetList(p.GetUInt8(), [&](InPacket& e) {
        const auto page = pages.find(e.GetUInt8());
        const f32 seconds = e.GetFloat();
        if (page != pages.end()) _bannerTime.push_back({page->second, seconds});
        return seconds;
      });
    }
    RunBanner();
  }
  void RunBanner() {
    stopRoutines();
    if (_window->IsOpen() && !_bannerTime.empty()) start(LoadBannerImage());
  }
  void HandleClickBanner() {
    if (!_bannerTime.empty()) the<PaymentEvents>().OnBanner.raise();
  }

 private:
  Routine LoadBannerImage() {
    constexpr f32 kLeast = 1;  // seconds; a picture that can't be had is asked for at each of its turns
    for (size_t step = 0;; step = (step + 1) % _bannerTime.size()) {
      _pictures->Display(_bannerTime[step].Page);
      co_await seconds(std::max(kLeast, _bannerTime[step].Time));
    }
  }
  std::vector<InGameShopBannerTimeData> _bannerTime;  // the rotation
};
COMPONENT(UIShopBanner, Component, _window, _pictures, _banner, HandleClickBanner)
}  // namespace
