// The window of achievements, the notice that one was reached, and the count on the HUD's button.
#include "activities/windows/achievement_item.h"
#include "activities/windows/channels.h"
#include "app/audio_manager.h"
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/count.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/world_cover.h"

namespace {
struct UIAchievement : Component {
  enum ListKind : u8 { Completed, InProgress };
  Need<SceneObject> _spinner;
  Need<UIPool> _pool;
  Need<Text> _pointsText;
  Need<CanvasGroup> _claimAll;
  std::vector<Ref<UIToggleExtension>> _tabs;  // their ids are kinds of lists
  Need<ScrollView> _inProgressList, _completedList;
  Need<SceneObject> _inProgressNone, _completedNone;  // what an empty one says
  Need<UIPage> _inProgressPage, _completedPage;
  Need<IntEventChannelSO> _numberEvent{kAchievementNumber};

  void onCreate() override {
    _page.Listen(PacketCode::ACHIEVEMENTS_DATA, this, &UIAchievement::HandleData);
    _all.Listen(PacketCode::ACHIEVEMENTS_CLAIMALL, this, &UIAchievement::HandleClaimAll);
    _all.Locks(*_claimAll);
    _page.OnNews.on(&_all, &Request::Free);
    _claim.Names = [](InPacket& p) {
      const u64 id = p.GetUInt32();
      return id << 32 | p.GetUInt32();
    };
    _claim.Listen(PacketCode::ACHIEVEMENTS_CLAIM, this, &UIAchievement::HandleClaim);
    _claim.OnWait = [this](bool) { LockRows(); };
    the<AchievementClaims>().OnClaim.on(this, [this](const UIAchievementItem& row) {
      _claim.Send(OutPacket(PacketCode::ACHIEVEMENTS_CLAIM).AddUInt32(row.ID).AddUInt32(row.Tier), row.Key());
    });
    for (auto* request : {&_page, &_all}) request->Shows(*_spinner);
    PacketReceiver::RegisterCallback(PacketCode::ACHIEVEMENTS_INPROGRESS, this, &UIAchievement::HandleInProgress);
    PacketReceiver::RegisterCallback(PacketCode::ACHIEVEMENTS_STATE, this, &UIAchievement::HandleState);
    for (auto& tab : _tabs) tab->onValueChanged.on(this, &UIAchievement::HandleTabChange);
    _inProgressPage->_onPageChanged.on(this, [this](i32 page) { SendSearchListPage(InProgress, page); });
    _completedPage->_onPageChanged.on(this, [this](i32 page) { SendSearchListPage(Completed, page); });
  }
  void HandleWindowState(bool open) {
    if (!open) {
      Clear(*_inProgressList);
      return Clear(*_completedList);
    }
    for (auto& tab : _tabs)
      if (tab->_id == InProgress && !tab->isOn()) return tab->SetOn(true);  // which asks for its list
    SendSearchListPage(InProgress, 1);
  }
  void HandleTabChange(i32 kind, bool on) {
    if (on) SendSearchListPage(u8(kind), 1);
  }
  void SendSearchListPage(u8 kind, i32 page) {
    _page.Ask(OutPacket(PacketCode::ACHIEVEMENTS_DATA).AddUInt8(kind).AddInt32(page));
  }
  void OnClickClaimAll() { _all.Send(OutPacket(PacketCode::ACHIEVEMENTS_CLAIMALL)); }

  // ---- what the server tells
  void HandleData(InPacket& p) {
    if (_page.IsOutdated()) return;
    ShowPoints(p);
    const u8 kind = p.GetUInt8();
    const i32 page = p.GetInt32(), pages = p.GetInt32();
    ScrollView& list = kind ? *_inProgressList : *_completedList;
    Clear(list);
    (kind ? *_inProgressPage : *_completedPage).SetPages(page, pages);
    for (u8 left = p.GetUInt8(); left > 0 && !p.IsEmpty(); --left) {
      auto* row = _pool->Get<UIAchievementItem>(&list);
      if (!row) break;
      _shown.push_back(row);
      row->Parse(p, false, UIAchievementItem::Achievement);
    }
    LockRows();
    if (!_shown.empty()) return;
    if (page >= 2) return SendSearchListPage(kind, page - 1);
    (kind ? _inProgressNone : _completedNone)->setActive(true);
  }
  void HandleInProgress(InPacket& p) {
    if (auto* row = ReadKey(p)) row->Parse(p, true, UIAchievementItem::Achievement);
  }
  void HandleState(InPacket& p) {
    _numberEvent->RaiseEvent(p.GetInt32());
    ShowPoints(p);
  }
  void HandleClaim(InPacket& p) {
    auto* row = ReadKey(p);
    if (!Accepted(p)) return;
    const bool hasNextTier = p.GetBool();
    if (!row) return;
    if (hasNextTier) return row->Parse(p, false, UIAchievementItem::Achievement);
    std::erase_if(_shown, [row](auto& r) { return r == row; });
    _pool->Add(row->object);
    if (!_shown.empty()) return;
    if (auto page = _inProgressPage->Neighbour()) SendSearchListPage(InProgress, *page);
    else _inProgressNone->setActive(true);
  }
  void HandleClaimAll(InPacket& p) {
    Accepted(p);
    SendSearchListPage(InProgress, 1);
    for (auto& tab : _tabs)
      if (tab->_id == Completed && tab->isOn()) SendSearchListPage(Completed, 1);  // has what was collected by now
  }
  UIAchievementItem* GetAchievementItem(u32 id, u32 tier) const { return FindAchievement(_shown, id, tier); }

 private:
  UIAchievementItem* ReadKey(InPacket& p) const {
    const u32 id = p.GetUInt32(), tier = p.GetUInt32();
    return GetAchievementItem(id, tier);
  }
  void ShowPoints(InPacket& p) {
    _pointsText->set(MyUtil::BuildString(2328, p.GetInt32()));
    EngineExtensions::SetState(_claimAll.get(), p.GetBool());
  }
  static bool Accepted(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 2333}, {2, 2334}, {3, 2335}, {4, 420}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 2324, kRefusals), false;
    AudioManager::PlayClip({.Asset = "MixSuccess", .Force = true});
    return true;
  }
  void LockRows() {
    for (auto& row : _shown)
      if (row) row->_claimButton->lock(_claim, _claim.IsWaiting(row->Key()));
  }
  void Clear(ScrollView& list) {
    _pool->AddAll(&list);
    _shown.clear();
    for (SceneObject* note : {_inProgressNone.get(), _completedNone.get()}) note->setActive(false);
  }
  std::vector<Ref<UIAchievementItem>> _shown;  // of the page that came last
  Request _page{this}, _all{this}, _claim{this};
};
COMPONENT(UIAchievement, Component, _spinner, _pool, _pointsText, _claimAll, _tabs, _inProgressList, _completedList,
          _inProgressNone, _completedNone, _inProgressPage, _completedPage, _numberEvent, HandleWindowState, OnClickClaimAll)

// ---- "Achievement reached" ----------------------------------------------------------------------------------------
struct UIAchievementMessage : Component {
  enum Kind : u8 { AchievementReached, QuestDone, PlayTimeQuestDone, TournamentMatch };
  struct AchievementData {
    u8 type = 0;
    u32 id = 0, tier_id = 0;
    AchievementGoal goal;
    i32 max_amount = 0;
  };
  Need<CanvasGroup> _group;
  Need<Text> _titleText, _tierText, _nameText;
  Need<SceneObject> _spacer;

  void onCreate() override {
    _group->setAlpha(0);
    PacketReceiver::RegisterCallback(PacketCode::ACHIEVEMENTS_NOTIFICATION, this, &UIAchievementMessage::HandleNotification);
    start(CheckAchievementsC());
  }
  void HandleNotification(InPacket& p) {
    AchievementData data{.type = p.GetUInt8()};
    if (data.type != TournamentMatch) {
      data.id = p.GetUInt32();
      data.tier_id = p.GetUInt32();
      data.goal = AchievementGoal::Read(p);
      data.max_amount = p.GetInt32();
    }
    _waiting.push_back(data);
  }

 private:
  Routine CheckAchievementsC() {
    for (;; co_await nextFrame()) {
      if (_waiting.empty() || the<WorldCover>().IsUp) continue;  // many are reached by coming to a map
      Show(_waiting.front());
      _waiting.pop_front();
      co_await Fade(0, 1);
      co_await seconds(3);
      co_await Fade(1, 0);
    }
  }
  RoutineHandle Fade(f32 from, f32 to) {
    return _fade.start(*this, {.from = from, .to = to, .seconds = 0.25f, .changed = [this](f32 v) { _group->setAlpha(v); }});
  }
  void Show(const AchievementData& data) {
    static constexpr i32 kTitles[] = {2336, 2554, 2555, 2578};
    if (data.type < std::size(kTitles)) _titleText->setId(kTitles[data.type]);
    Say(*_tierText, 2332, data.tier_id);
    _nameText->set(data.type == TournamentMatch ? TextManager::GetText(2675) : data.goal.ToString(data.max_amount));
    _spacer->setActive(data.type == AchievementReached);
    _tierText->object->setActive(data.type == AchievementReached);
    AudioManager::PlayClip({.Asset = "AchievementUnlocked", .Force = true});
  }
  std::deque<AchievementData> _waiting;
  TweenRunner _fade;
};
COMPONENT(UIAchievementMessage, Component, _group, _titleText, _tierText, _nameText, _spacer)

struct UIAchievementNotificationButton : Component {
  Need<UICount> _count;
  Need<IntEventChannelSO> _numberEvent{kAchievementNumber};
  void onCreate() override {
    _numberEvent->OnEventRaised.on(this, [this](i32 number) {
      if (number > 0 && _count->Total() <= 0) AudioManager::PlayClip({.Asset = "AchievementUnlocked", .Force = true});
      _count->Set(number);
    });
  }
};
COMPONENT(UIAchievementNotificationButton, Component, _count, _numberEvent)
}  // namespace
