#include "app/store.h"

#include "app/channels.h"
#include "assets/build_settings.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "net/logger.h"
#include "net/network_manager_css.h"
#include "net/packet.h"
#include "net/packet_receiver.h"

namespace {
// ---- update -------------------------------------------------------------------------------------------------------
struct InAppUpdate : Component {  // the store's own update goes first; every way out asks for the catalogue
  void onCreate() override {
    NetworkManagerCSS::RegisterCallback(PacketCodeCSS::IN_APP_UPDATE, this, &InAppUpdate::InitializeCheck);
  }

 private:
  void InitializeCheck(InPacket&) {
    if (the<UpdateStore>().query && !IsHarmony()) start(CheckForUpdate());
    else EndUpdate();
  }
  Routine CheckForUpdate() {
    co_await unscaledSeconds(1);
    if (auto info = Ask(the<UpdateStore>().query)) {
      co_await info;
      if (info->error.empty() && info->availability == UpdateStore::Availability::Available) co_await Ask(the<UpdateStore>().run);
    }
    EndUpdate();
  }
  template <class T>
  static std::shared_ptr<T> Ask(const std::function<std::shared_ptr<T>()>& store) {
    try {
      return store ? store() : nullptr;
    } catch (...) {
      Logger::LogException("InAppUpdate", true);
      return nullptr;
    }
  }
  static void EndUpdate() { OutPacket(PacketCodeCSS::UPDATE_BUNDLES).SendCSS(); }
};
COMPONENT(InAppUpdate, Component)

// ---- review prompt ------------------------------------------------------------------------------------------------
struct RateAppManager : Component {
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::APP_RATE, this, [this](InPacket&) { start(RequestReview()); });
    kRateApp->OnEventRaised.on(this, [this] { start(RequestReview()); });
  }

 private:
  Routine RequestReview() {
    ReviewStore store = the<ReviewStore>();
    if (!store.request || !store.launch) co_return;
    auto ticket = store.request();
    co_await ticket;
    if (ticket && !ticket->error.empty()) {
      log(Log::Info, "Err 1. ", ticket->error);
      co_return;
    }
    auto shown = store.launch();
    co_await shown;
    if (shown && !shown->error.empty()) log(Log::Info, "Err 2. ", shown->error);
  }
};
COMPONENT(RateAppManager, Component)
}  // namespace
