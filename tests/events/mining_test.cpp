#include "events/pandora.h"
#include "items/wardrobe.h"
#include "tests/events/fixture.h"

namespace {
struct MiningTest : EventTest {
  PandoraManager& mines = the<PandoraManager>();
  std::vector<u16> marked;  // on the map

  MiningTest() {
    the<MiniMapManager>().AddMiningAreaEvent.on(&owner, [this](const MiniMapArea& a) { marked.push_back(a.Index); });
    the<MiniMapManager>().RemoveMiningAreaEvent.on(&owner, [this](u16 index) { std::erase(marked, index); });
    wear(ItemRecord::kPickaxe, 9);
    game("MINING_ZONE u8 1 u16 3 u8 0 f32 51.5 50.5 u8 0 u16 5 u8 1 f32 60.5 50.5 u8 2");
    frames(5);
  }
  void wear(u16 id, i32 durability) {
    auto item = std::make_shared<Item>(id);
    item->durability = durability;
    WardrobeManager::Instance()->AddItem(0, item);
  }
  PandoraMiningArea* prop(u16 index) {
    auto* area = mines.GetData(index);
    return area ? area->MiningArea.get() : nullptr;
  }
};

TEST_F(MiningTest, APassIsReportedUnlessThePlayerWalksAway) {
  ASSERT_TRUE(prop(3) && prop(3)->Visible->active());
  EXPECT_EQ(marked, (std::vector<u16>{3, 5}));
  mines.RequestData(3);
  EXPECT_EQ(sent(PacketCode::MINING_DATA), 1u);
  mines.Continue();
  EXPECT_TRUE(prop(3)->CurrentStatus->active());
  frames(60);
  mines.EndMining();  // as each step to another tile does
  frames(600);
  EXPECT_FALSE(prop(3)->CurrentStatus->active());
  EXPECT_EQ(sent(PacketCode::MINING_STATUS), 0u);
  me().PlayIdle();
  mines.ClickMiningArea(3);
  frames(600);
  EXPECT_EQ(sent(PacketCode::MINING_STATUS), 1u);
  me().PlayIdle();
  mines.RequestData(3);
  EXPECT_EQ(sent(PacketCode::MINING_DATA), 1u) << "the server has not answered yet";
  game("MINING_STATUS u16 3 u8 2");
  EXPECT_FALSE(mines.GetData(3)->IsBusy);
  mines.Take();
  EXPECT_EQ(sent(PacketCode::MINING_TAKE), 0u) << "no rock is being mined";
  game("MINING_STATUS u16 3 u8 7");
  EXPECT_EQ(marked, std::vector<u16>{5});
}

TEST_F(MiningTest, OnlyThePickaxeShowsTheRocks) {
  wear(24, 9);
  EXPECT_FALSE(prop(3)->Visible->active() || prop(3)->Touch->isEnabled());
  EXPECT_FALSE(PandoraManager::IsPickaxe(0, true));
  wear(ItemRecord::kPickaxe, 4);
  EXPECT_TRUE(prop(3)->Visible->active());
  dialogs.clear();
  EXPECT_FALSE(PandoraManager::IsPickaxe(5, true));
  EXPECT_EQ(dialogs.size(), 1u);
  game("MINING_ZONE u8 0 u16 3 u8 0 f32 52.5 50.5 u8 4");  // in its place
  frames(5);
  EXPECT_EQ(mines.GetData(3)->Stage, 4);
  EXPECT_EQ(std::ranges::count(marked, 3), 1);
}
}  // namespace
