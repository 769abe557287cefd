// What a tournament brings: for each match, and for each place at its end.
#include "activities/windows/tournament_page.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "data/my_util.h"
#include "items/windows/reward_slot.h"
#include "ui/list.h"
#include "ui/pool.h"

namespace {
SharedItem readItem(InPacket& p) { return std::make_shared<Item>(Item::ConvertFromPacket(p)); }

struct TournamentRewardRankModel : UIScrollViewItem {
  u8 ID = 0;  // the place
  std::vector<SharedItem> Items;
};
struct UiTournamentRewardRankItem : UIScrollComponent {
  Need<Image> _frame;
  Need<SceneObject> _items;
  Need<UIPool> _slotPool;
  void UpdateView(UIScrollViewItem& row) override {
    auto& rank = static_cast<TournamentRewardRankModel&>(row);
    _frame->setSprite(
        AssetManager::LoadSprite(AssetBundleID::TOURNAMENT_REWARDS, "Icons/", "TournamentRewardsAtlas", str("TR", i32(rank.ID))));
    _slotPool->AddAll(_items.get());
    for (auto& item : rank.Items)
      if (auto* slot = _slotPool->Get<UIItemSlotSimple>(_items.get())) slot->Assign(item);
  }
};
COMPONENT(UiTournamentRewardRankItem, UIScrollComponent, _frame, _items, _slotPool)

struct UiTournamentRewardItem : Component {  // the first thing that a place brings
  Need<Text> _rankText;
  Need<UIItemSlotSimple> _slot;
  void SetData(const Item& item, u8 rank) {
    auto shown = std::make_shared<Item>(item.CreateCopy());
    shown->RemoveChainedId(ItemChainedFlag::REPAIR);
    shown->RepairPrice = 0;
    _rankText->set(MyUtil::BuildString(2598, i32(rank)));
    _slot->Assign(std::move(shown));
  }
};
COMPONENT(UiTournamentRewardItem, Component, _rankText, _slot)

struct TournamentRewardsPage : TournamentPage {
  Need<UIScrollRect> _list;
  std::vector<Ref<UiTournamentRewardItem>> _best;  // of the first places
  Need<CanvasGroup> _matchReward;
  Need<UIItemSlotSimple> _matchSlot;
  Need<Text> _noteText;
  void onCreate() override { Answers(PacketCode::TOURNAMENT_REWARDS_TAB, &TournamentRewardsPage::HandleRewardsTab); }
  void HandleRewardsTab(InPacket& p) {
    const bool hasMatchReward = p.GetBool();
    if (hasMatchReward) _matchSlot->Assign(readItem(p));
    SetVisible(*_matchReward, hasMatchReward);
    _noteText->set(TournamentText(p.GetInt32()));
    auto ranks = p.GetList(p.GetUInt8(), [](InPacket& e) {
      auto rank = std::make_shared<TournamentRewardRankModel>();
      rank->ID = e.GetUInt8();
      rank->Items = e.GetList(e.GetUInt8(), readItem);
      return rank;
    });
    for (size_t i = 0; i < _best.size(); ++i) {
      const bool isThere = i < ranks.size() && !ranks[i]->Items.empty();
      _best[i]->object->setActive(isThere);
      if (isThere) _best[i]->SetData(*ranks[i]->Items[0], ranks[i]->ID);
    }
    _list->SetItems(std::vector<ScrollItem>(ranks.begin(), ranks.end()));
  }
};
COMPONENT(TournamentRewardsPage, TournamentPage, _list, _best, _matchReward, _matchSlot, _noteText)
}  // namespace
