// A reward for every day: the days of the round, and what was just taken.
#include "app/audio_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "items/item.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/request.h"

namespace {
struct DailyBonusReward : Component {
  enum RewardStatus : u8 { Unclaimed, ToClaim, Claimed };
  i32 _id = 0;  // the day, from 0
  bool _isExtra = false;
  Need<CanvasGroup> _panelGroup;
  Need<Image> _background, _item, _checkMark, _border;
  Need<Text> _name, _count;
  std::vector<Ref<Sprite>> _checkMarks;  // not claimed, claimed

  void SetData(InPacket& p, bool isPopup) {  // a popup shows the thing alone
    _status = p.GetUInt8();
    SetItem(Item::ConvertFromPacket(p));
    _checkMark->object->setActive(false);
    _name->object->setActive(!isPopup);
    if (isPopup) return;
    _name->set(_isExtra ? TextManager::GetText(2815) : MyUtil::BuildString(2524, _id + 1));
    if (_checkMarks.size() == 2) _checkMark->setSprite(_checkMarks[_status == Claimed]);
    SetStatusVisual();
  }
  static void Skip(InPacket& p) {
    p.GetUInt8();
    Item::ConvertFromPacket(p);
  }

 private:
  void SetItem(const Item& item) {
    auto* info = item.GetItemInfo();
    const bool isShort = item.Id == CURRENCY_TYPE::ZEN;
    const std::string count = item.Experience >= 1          ? CurrencyConverter::ConvertToFormat(item.Experience)
                              : item.Amount >= 1            ? isShort ? CurrencyConverter::ConvertToFormat(item.Amount)
                                                                      : CurrencyConverter::ConvertToString(item.Amount)
                                         : info && info->IsStackable() ? str(item.durability)
                                                            : "1";
    _count->set("x " + count);
    EngineExtensions::SetItemIcon(*_item, item.Id);
  }
  void SetStatusVisual() {
    if (_status > Claimed) return;
    EngineExtensions::SetState(_panelGroup.get(), _status != Unclaimed, true, 1, 0.75f);
    _border->object->setActive(_status == ToClaim && !_isExtra);
    _checkMark->object->setActive(_status != ToClaim);
    if (_status == Unclaimed && !_isExtra) _background->setColor({});
  }
  u8 _status = Unclaimed;
};
COMPONENT(DailyBonusReward, Component, _id, _isExtra, _panelGroup, _background, _item, _checkMark, _border, _name, _count,
          _checkMarks)

struct DailyBonus : Component {
  Need<UIWindow> _window;
  std::vector<Ref<SceneObject>> _dailyBonusRewards;
  Need<CanvasGroup> _claimButtonPanelGroup;
  Need<SceneObject> _spinner;
  Need<Text> _disclaimerText;
  Need<Toggle> _showOnLoginCheck;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::DAILY_BONUS_DATA, this, &DailyBonus::SetData);
    _claim.Listen(PacketCode::DAILY_BONUS_CLAIM, [this](InPacket&) { SetClaimable(false); });
    _claim.Shows(*_spinner);
    _claim.OnWait = [this](bool on) { SetClaimable(!on); };
  }
  void SetData(InPacket& p) {
    const i64 first = p.GetInt64(), second = p.GetInt64();
    _disclaimerText->set(MyUtil::BuildString(2527, MyUtil::SecToString(first, false), MyUtil::SecToString(second, false)));
    const bool isClaimable = p.GetBool();
    const i32 count = p.GetInt32();
    for (i32 i = 0; i < count && !p.IsEmpty(); ++i) {
      if (size_t(i) >= _dailyBonusRewards.size()) {
        DailyBonusReward::Skip(p);
        continue;
      }
      _dailyBonusRewards[size_t(i)]->setActive(true);
      _dailyBonusRewards[size_t(i)]->get<DailyBonusReward>()->SetData(p, false);
    }
    const bool opens = p.GetBool();
    _showOnLoginCheck->set(p.GetBool(), false);
    _claim.Free();
    SetClaimable(isClaimable);
    if (opens) _window->Show();
  }
  void OnClickClaim() { _claim.Send(OutPacket(PacketCode::DAILY_BONUS_CLAIM)); }
  void OnToggleLoginCheckChange(bool on) { OutPacket(PacketCode::DAILY_SET_SHOW).AddBool(on).Send(); }
  void HandleWindowState(bool open) {
    if (!open) OutPacket(PacketCode::DAILY_BONUS_CLOSE).Send();
  }

 private:
  void SetClaimable(bool on) { EngineExtensions::SetState(_claimButtonPanelGroup.get(), on, true, 1, 0); }
  Request _claim{this};
};
COMPONENT(DailyBonus, Component, _window, _dailyBonusRewards, _claimButtonPanelGroup, _spinner, _disclaimerText,
          _showOnLoginCheck, OnClickClaim, OnToggleLoginCheckChange, HandleWindowState)

struct DailyBonusRewardPopup : Component {  // in place of the window above, which goes with it
  Need<UIWindow> _window;
  Ref<UIWindow> _windowParent;
  Ref<CanvasGroup> _windowParentPanelGroup;
  std::vector<Ref<DailyBonusReward>> _dailyBonusRewards;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::DAILY_BONUS_CLAIM, this, &DailyBonusRewardPopup::ShowReward);
    _window->OnStateChangeEvent.on(this, [this](bool open) {  // however it closes
      EngineExtensions::SetState(_windowParentPanelGroup.get(), !open, true, 1, 0);
      if (_windowParent && !open) _windowParent->Hide();
    });
  }
  void onLateFrame() override {  // whoever opens the window above once more finds this one
    if (_windowParent && UIWindow::FocusedWindow() == _windowParent.get()) _window->Focus();
  }
  void ShowReward(InPacket& p) {
    const i32 count = p.GetInt32();
    for (size_t i = 0; i < _dailyBonusRewards.size(); ++i) {
      const bool isThere = i32(i) < count && !p.IsEmpty();
      _dailyBonusRewards[i]->object->setActive(isThere);
      if (isThere) _dailyBonusRewards[i]->SetData(p, true);
    }
    AudioManager::PlayClip({.Asset = "MixSuccess", .Force = true});
    _window->Show();
  }
  void OnClaimReward() { _window->Hide(); }
};
COMPONENT(DailyBonusRewardPopup, Component, _window, _windowParent, _windowParentPanelGroup, _dailyBonusRewards, OnClaimReward)
}  // namespace
