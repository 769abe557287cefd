// The roads of a faction, and its story. Whoever keeps them opens the window.
#include "data/my_util.h"
#include "map/windows/travel.h"
#include "net/packet_receiver.h"
#include "ui/request.h"

static const ChannelName<UshortEventChannelSO> kSelect{"Social/SelectFactionTeleportEvent"};  // id of a place in its lists

namespace {
struct UIFaction : TravelWindow {
  Need<Text> _windowName, _tabNormalName, _tabPvpName, _tabLoreName, _loreDescription;
  Need<SceneObject> _spinner, _details;
  Need<Toggle> _loreTab;

  void onCreate() override {
    TravelWindow::onCreate();
    _loreTab->onValueChanged.on(this, [this](bool on) { _details->setActive(!on); });
    PacketReceiver::RegisterCallback(PacketCode::FACTION_OPEN, this, &UIFaction::HandleOpen);
    _roads.Listen(PacketCode::FACTION_WARP_LIST, [this](InPacket& p) {
      HandleList(p);
      HandleSelectTeleport(0);
    });
    _roads.Shows(*_spinner);
  }
  PacketCode RequestCode() const override { return PacketCode::FACTION_WARP; }

 private:
  void HandleOpen(InPacket& p) {
    constexpr i32 kFirstName = 2810, kFirstLore = 2812, kFactions = 2;
    u16 faction = p.GetUInt16();
    std::string name = faction < kFactions ? TextManager::GetText(kFirstName + faction) : "";
    if (faction < kFactions) _loreDescription->setId(kFirstLore + faction);
    for (auto [label, text] : {std::pair{_windowName.get(), 2806},
                               {_tabNormalName.get(), 2808},
                               {_tabPvpName.get(), 2809},
                               {_tabLoreName.get(), 2807}})
      label->set(MyUtil::BuildString(text, name));
    _roads.Ask(OutPacket(PacketCode::WARP_LIST).AddUInt16(faction));
    _window->Show();
  }
  Request _roads{this};
};
COMPONENT(UIFaction, TravelWindow, _windowName, _tabNormalName, _tabPvpName, _tabLoreName, _loreDescription, _spinner, _details,
          _loreTab)
}  // namespace
