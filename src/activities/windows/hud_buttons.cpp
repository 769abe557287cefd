// Buttons of activities in the HUD: which of them are there is up to the server, and some ask it for their window.
#include "activities/windows/channels.h"
#include "engine/ui/control.h"
#include "net/packet_receiver.h"
#include "ui/count.h"
#include "ui/effects.h"

namespace {
// Templates write it last: components behind it would begin only when the button shows.
template <PacketCode Code>
struct ServerSwitched : Component {
  void onCreate() override {
    PacketReceiver::RegisterCallback(Code, this, [this](InPacket& p) { object->setActive(p.GetBool()); });
    object->setActive(false);
  }
};
struct DailyBonusButton : ServerSwitched<PacketCode::DAILY_BONUS_OPEN> {};
struct UiDailyButtonState : ServerSwitched<PacketCode::DAILY_STATUS> {};
struct WheelFortuneButton : ServerSwitched<PacketCode::WHEEL_FORTUNE_OPEN> {};
COMPONENT(DailyBonusButton, Component)
COMPONENT(UiDailyButtonState, Component)
COMPONENT(WheelFortuneButton, Component)

template <PacketCode Code>
struct AskOnClick : Component {
  void onCreate() override {
    object->get<Button>()->onClick.on(this, [] { OutPacket(Code).Send(); });
  }
};
struct DailyBonusButtonSend : AskOnClick<PacketCode::DAILY_BONUS_DATA> {};
struct WheelFortuneSend : AskOnClick<PacketCode::WHEEL_FORTUNE_OPEN> {};
COMPONENT(DailyBonusButtonSend, Component)
COMPONENT(WheelFortuneSend, Component)

struct DailiesButton : Component {  // how many rewards of both kinds of quests can be claimed
  Need<IntEventChannelSO> _hasQuestRewardToClaimDisplayEvent{kQuestRewards},
      _hasPlayTimeRewardToClaimDisplayEvent{kPlayTimeRewards};
  Need<UICount> _count;
  Need<Image> _image;
  Need<UIFadeInOut> _effect;

  void onCreate() override {
    SetEffect();
    _hasQuestRewardToClaimDisplayEvent->OnEventRaised.on(this, [this](i32 n) { _questAmount = n, SetEffect(); });
    _hasPlayTimeRewardToClaimDisplayEvent->OnEventRaised.on(this, [this](i32 n) { _playtimeAmount = n, SetEffect(); });
  }

 private:
  void SetEffect() {
    const bool any = _questAmount > 0 || _playtimeAmount > 0;
    _count->Set(any ? _questAmount + _playtimeAmount : 0);
    _effect->setEnabled(any);
    if (!any) _image->setColor({});  // a fade may have ended half-way
  }
  i32 _questAmount = 0, _playtimeAmount = 0;
};
COMPONENT(DailiesButton, Component, _hasQuestRewardToClaimDisplayEvent, _hasPlayTimeRewardToClaimDisplayEvent, _count, _image,
          _effect)
}  // namespace
