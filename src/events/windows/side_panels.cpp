// HUD columns that show their parts only while these apply.
#include "assets/singleton.h"
#include "events/windows/razevedaroda.h"
#include "net/packet_receiver.h"
#include "ui/world_events.h"

namespace {
struct UiRightSideArea : SingletonSimple<UiRightSideArea> {
  Ref<SceneObject> _uiParty, _uiOstraWar, _uiRazevedaroda;

  void InitInstance() override {
    auto& events = the<WorldEvents>();
    events.OnPartyJoin.on(this, [this] { Set(_uiParty, true); });
    events.OnPartyLeave.on(this, [this] { Set(_uiParty, false); });
    events.OnOstraWarState.on(this, [this](u8 state, i32) { Set(_uiOstraWar, state == 6 || state == 7); });
    events.OnChangeMap.on(this, [this](u16) {
      Set(_uiOstraWar, false);
      Set(_uiRazevedaroda, false);
    });
    PacketReceiver::RegisterCallback(PacketCode::RAZEVEDARODA_STATE, this, [this](InPacket& p) {
      u8 state = p.GetUInt8();
      if (state < 2 || state > 5) return;
      Set(_uiRazevedaroda, state == 2);
      state == 2 ? UiRazevedarodaInformation::Begin(p.GetUInt32()) : UiRazevedarodaInformation::End();
    });
    for (auto& panel : {_uiParty, _uiOstraWar, _uiRazevedaroda}) Set(panel, true);  // each registers its own handlers
  }
  void onFirstFrame() override {
    for (auto& panel : {_uiParty, _uiOstraWar, _uiRazevedaroda}) Set(panel, false);
  }

 private:
  static void Set(const Ref<SceneObject>& panel, bool on) {
    if (panel) panel->setActive(on);
  }
};
COMPONENT(UiRightSideArea, Component, _uiParty, _uiOstraWar, _uiRazevedaroda)

struct UIUpperButtons : SingletonSimple<UIUpperButtons> {
  Need<SceneObject> Buttons, ShowButton;
  void InitInstance() override {
    the<WorldEvents>().OnSafeZone.on(this, [this](bool safe, u16) { Expand(safe); });
  }
  void onFirstFrame() override { Expand(true); }
  void OnClickShow() { Expand(true); }
  void OnClickHide() { Expand(false); }

 private:
  void Expand(bool on) {
    Buttons->setActive(on);
    ShowButton->setActive(!on);
  }
};
COMPONENT(UIUpperButtons, Component, Buttons, ShowButton, OnClickShow, OnClickHide)
}  // namespace
