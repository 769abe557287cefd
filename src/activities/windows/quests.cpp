// Daily quests and those for time spent in the game. All rewards of a kind are claimed at once.
#include "activities/windows/achievement_item.h"
#include "activities/windows/channels.h"
#include "app/audio_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/buttons.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"

namespace {
struct UIDailyQuest : Component {
  using Rows = std::vector<Ref<UIAchievementItem>>;
  enum Tab : i32 { Quests, PlayTime };
  Need<SceneObject> _spinner, _blockQuest;
  Need<Text> _blockQuestText;
  std::vector<Ref<UIToggleExtension>> _tabs;
  Need<UIPool> _achievementItemPool, _rewardsTemplatePool;
  Need<ScrollView> _questScrollRect, _playTimeScrollRect;
  Need<SceneObject> _rewardsWeeklyContent;
  Ref<Text> _pointsText, _disclaimerQuestText, _disclaimerPlayTimeText;
  Ref<UI::UIProgressBar> _imageWeeklyBar;
  Ref<CanvasGroup> _claimAllQuestButtonPanelGroup, _claimAllPlayTimeButtonPanelGroup;
  Need<IntEventChannelSO> _hasQuestRewardToClaimDisplayEvent{kQuestRewards},
      _hasPlayTimeRewardToClaimDisplayEvent{kPlayTimeRewards}, _sendClaimAllEvent{kClaimAllQuests};

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::DAILY_QUEST_INPROGRESS, this, &UIDailyQuest::HandleQuestInProgress);
    PacketReceiver::RegisterCallback(PacketCode::DAILY_QUEST_STATE, this, &UIDailyQuest::HandleQuestState);
    PacketReceiver::RegisterCallback(PacketCode::DAILY_PLAYTIME_INPROGRESS, this, &UIDailyQuest::HandlePlayTimeInProgress);
    PacketReceiver::RegisterCallback(PacketCode::DAILY_PLAYTIME_STATE, this, &UIDailyQuest::HandlePlayTimeState);
    _claimQuests.Listen(PacketCode::DAILY_QUEST_CLAIM, this, &UIDailyQuest::HandleQuestClaim);
    _claimPlayTime.Listen(PacketCode::DAILY_PLAYTIME_CLAIM, this, &UIDailyQuest::HandlePlayTimeClaim);
    if (_claimAllQuestButtonPanelGroup) _claimQuests.Locks(*_claimAllQuestButtonPanelGroup);
    if (_claimAllPlayTimeButtonPanelGroup) _claimPlayTime.Locks(*_claimAllPlayTimeButtonPanelGroup);
    _claimQuests.OnWait = [this](bool on) { Lock(_uiQuestList, on); };
    _claimPlayTime.OnWait = [this](bool on) { Lock(_uiPlayTimeList, on); };
    _list.Listen(PacketCode::DAILY_QUEST_DATA, this, &UIDailyQuest::HandleQuestData);
    _list.Listen(PacketCode::DAILY_PLAYTIME_DATA, this, &UIDailyQuest::HandlePlayTimeData);
    for (auto* request : {&_claimQuests, &_claimPlayTime}) _list.OnNews.on(request, &Request::Free);
    for (auto* request : {&_claimQuests, &_claimPlayTime, &_list}) request->Shows(*_spinner);
    for (auto& tab : _tabs) tab->onValueChanged.on(this, &UIDailyQuest::HandleTabChange);
    _sendClaimAllEvent->OnEventRaised.on(this, &UIDailyQuest::OnSendClaimAll);
  }
  void HandleWindowState(bool open) {
    if (open) {
      auto first = std::ranges::find_if(_tabs, [](auto& tab) { return bool(tab); });  // servers may switch one of them off
      if (first != _tabs.end()) (*first)->isOn() ? HandleTabChange((*first)->_id, true) : (*first)->SetOn(true);
      return;
    }
    Clear(*_questScrollRect, _uiQuestList);
    Clear(*_playTimeScrollRect, _uiPlayTimeList);
    _rewardsTemplatePool->AddAll(_rewardsWeeklyContent.get());
  }
  void HandleTabChange(i32 tab, bool on) {
    if (!on) return;
    if (tab == Quests) _list.Ask(OutPacket(PacketCode::DAILY_QUEST_DATA));
    if (tab == PlayTime) _list.Ask(OutPacket(PacketCode::DAILY_PLAYTIME_DATA));
  }

  // ---- lists
  void HandleQuestData(InPacket& p) {
    if (IsBlocked(p, Quests, 2541)) return;
    const i64 untilNew = p.GetInt64(), untilWeekly = p.GetInt64();
    Write(_disclaimerQuestText, 2531, MyUtil::SecToString(untilNew, false), MyUtil::SecToString(untilWeekly, false));
    const i32 left = p.GetInt32(), done = p.GetInt32(), most = p.GetInt32(), week = p.GetInt32(), wholeWeek = p.GetInt32();
    Write(_pointsText, 2533, left < 0 ? "-" : str(left), done, most, week, wholeWeek);
    if (_imageWeeklyBar) _imageWeeklyBar->SetFillAmount(wholeWeek > 0 ? f32(week) / f32(wholeWeek) : 0);
    _questHasRewards = p.GetBool();
    EngineExtensions::SetState(_claimAllQuestButtonPanelGroup.get(), _questHasRewards);
    Fill(p, *_questScrollRect, _uiQuestList, UIAchievementItem::DailyQuest);

    _rewardsTemplatePool->AddAll(_rewardsWeeklyContent.get());
    for (u8 count = p.GetUInt8(); count > 0 && !p.IsEmpty(); --count) {
      auto item = std::make_shared<Item>(Item::ConvertFromPacket(p));
      const u8 status = p.GetUInt8();
      if (auto* slot = _rewardsTemplatePool->Get<UIItemSlotSimpleWhitCheck>(_rewardsWeeklyContent.get()))
        slot->Assign(item, status);
    }
  }
  void HandlePlayTimeData(InPacket& p) {
    if (IsBlocked(p, PlayTime, 2542)) return;
    Write(_disclaimerPlayTimeText, 2532, MyUtil::SecToString(p.GetInt64(), false));
    _playtimeHasRewards = p.GetBool();
    EngineExtensions::SetState(_claimAllPlayTimeButtonPanelGroup.get(), _playtimeHasRewards);
    Fill(p, *_playTimeScrollRect, _uiPlayTimeList, UIAchievementItem::PlayTimeQuest);
  }
  void HandleQuestInProgress(InPacket& p) { Update(p, _uiQuestList, UIAchievementItem::DailyQuest); }
  void HandlePlayTimeInProgress(InPacket& p) { Update(p, _uiPlayTimeList, UIAchievementItem::PlayTimeQuest); }
  UIAchievementItem* GetQuestItem(u32 id, u32 tier) const { return FindAchievement(_uiQuestList, id, tier); }
  UIAchievementItem* GetPlayTimeItem(u32 id, u32 tier) const { return FindAchievement(_uiPlayTimeList, id, tier); }

  // ---- rewards
  void HandleQuestState(InPacket& p) {
    _questHasRewards |= ShowCount(p.GetInt32(), _claimAllQuestButtonPanelGroup, *_hasQuestRewardToClaimDisplayEvent);
  }
  void HandlePlayTimeState(InPacket& p) {
    _playtimeHasRewards |= ShowCount(p.GetInt32(), _claimAllPlayTimeButtonPanelGroup, *_hasPlayTimeRewardToClaimDisplayEvent);
  }
  void OnClickQuestClaimAll() { _claimQuests.Send(OutPacket(PacketCode::DAILY_QUEST_CLAIM)); }
  void OnClickPlayTimeClaimAll() { _claimPlayTime.Send(OutPacket(PacketCode::DAILY_PLAYTIME_CLAIM)); }
  void OnSendClaimAll(i32 kind) {
    if (kind == UIAchievementItem::DailyQuest && _questHasRewards) OnClickQuestClaimAll();
    if (kind == UIAchievementItem::PlayTimeQuest && _playtimeHasRewards) OnClickPlayTimeClaimAll();
  }
  void HandleQuestClaim(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 2534}, {2, 2535}, {3, 2536}, {4, 420}};
    if (Claimed(p, kRefusals, PacketCode::DAILY_QUEST_DATA)) _questHasRewards = false;  // as far as is known: some click twice
  }
  void HandlePlayTimeClaim(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 2537}, {2, 2538}, {3, 2539}, {4, 420}};
    if (Claimed(p, kRefusals, PacketCode::DAILY_PLAYTIME_DATA)) _playtimeHasRewards = false;
  }

 private:
  template <class... A>
  static void Write(const Ref<Text>& to, i32 textId, const A&... a) {
    if (to) to->set(MyUtil::BuildString(textId, a...));
  }
  bool IsBlocked(InPacket& p, Tab tab, i32 textId) {  // until a class quest is done
    const u8 id = p.GetUInt8();
    const auto isOther = [tab](auto& t) { return t && t->isOn() && t->_id != tab; };
    if (std::ranges::any_of(_tabs, isOther)) return id != 0;  // a list that comes after a claim says nothing about it
    _blockQuest->setActive(id != 0);
    if (id == 0) return false;
    auto* quest = DatabaseManager::GetJobQuest(id);
    _blockQuestText->set(MyUtil::BuildString(textId, quest ? quest->Name() : "ERROR"));
    return true;
  }
  void Fill(InPacket& p, ScrollView& list, Rows& rows, UIAchievementItem::AchivementTypeItem type) {
    Clear(list, rows);
    for (u8 count = p.GetUInt8(); count > 0 && !p.IsEmpty(); --count) {
      auto* row = _achievementItemPool->Get<UIAchievementItem>(&list);
      if (!row) break;
      rows.push_back(row);
      row->Parse(p, false, type);
    }
    Lock(rows, (type == UIAchievementItem::DailyQuest ? _claimQuests : _claimPlayTime).IsWaiting());
  }
  static void Update(InPacket& p, const Rows& rows, UIAchievementItem::AchivementTypeItem type) {
    const u32 id = p.GetUInt32(), tier = p.GetUInt32();
    if (auto* row = FindAchievement(rows, id, tier)) row->Parse(p, true, type);
  }
  void Clear(ScrollView& list, Rows& rows) {
    _achievementItemPool->AddAll(&list);
    rows.clear();
  }
  void Lock(const Rows& rows, bool on) {  // one claims for all
    for (auto& row : rows)
      if (row) row->_claimButton->lock(*this, on);
  }
  static bool ShowCount(i32 count, const Ref<CanvasGroup>& claimAll, IntEventChannelSO& event) {
    EngineExtensions::SetState(claimAll.get(), count > 0);
    event.RaiseEvent(count);
    return count > 0;
  }
  bool Claimed(InPacket& p, std::span<const ResultText> refusals, PacketCode list) {
    const u8 result = p.GetUInt8();
    if (result != 0) ShowResult(result, p, 2528, refusals);
    else AudioManager::PlayClip({.Asset = "MixSuccess", .Force = true});
    _list.Ask(OutPacket(list));
    return result == 0;
  }
  Request _claimQuests{this}, _claimPlayTime{this}, _list{this};
  Rows _uiQuestList, _uiPlayTimeList;
  bool _questHasRewards = false, _playtimeHasRewards = false;
};
COMPONENT(UIDailyQuest, Component, _spinner, _blockQuest, _blockQuestText, _tabs, _achievementItemPool, _rewardsTemplatePool,
          _questScrollRect, _playTimeScrollRect, _rewardsWeeklyContent, _pointsText, _disclaimerQuestText,
          _disclaimerPlayTimeText, _imageWeeklyBar, _claimAllQuestButtonPanelGroup, _claimAllPlayTimeButtonPanelGroup,
          _hasQuestRewardToClaimDisplayEvent, _hasPlayTimeRewardToClaimDisplayEvent, _sendClaimAllEvent, HandleWindowState,
          OnClickQuestClaimAll, OnClickPlayTimeClaimAll)
}  // namespace
