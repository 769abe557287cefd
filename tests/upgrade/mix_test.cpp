#include "items/item_requirement.h"
#include "tests/upgrade/fixture.h"
#include "ui/number_input.h"
#include "upgrade/windows/mix_rows.h"

struct MixTest : UpgradeTest {
  UIWindow& window = make<UIWindow>("mix");
  std::vector<ItemRequirementRequest> choices;  // asked of the player
  const ChannelName<IntEventChannelSO> select{"Mix/SelectRecipeEvent"};
  MixTest() {
    for (u16 code : {192, 193}) testAnswers(PacketCode(code));
    kItemRequirement->OnEventRaised.on(&owner, [this](ItemRequirementRequest r) { choices.push_back(std::move(r)); });
  }
  // Recipe 900 takes two things of the player's choice and a fixed one, 901 three husks a piece, 902 is there for five minutes.
  void open() {
    game(
        "MIX_OPEN u16 900 u8 2 str Blade u8 60 0 i32 12 u8 0 i64 300 u8 1 i32 0 u8 3 1 0 u16 7181 i32 1 u8 1 u8 1 u16 24 1 "
        "u16 901 u8 0 str Crate u8 120 0 i32 0 u8 0 i64 100 u8 9 i32 0 u8 1 0 u16 6204 i32 3 u8 1 u16 6244 1 "
        "u16 902 u8 0 str Ring u8 50 0 i32 0 u8 0 i64 100 u8 1 i32 300 u8 0 u8 1 u16 24 1");
  }
  std::vector<UIMixMaterialItem*> materials() {
    std::vector<UIMixMaterialItem*> rows;
    at(window, "materialList").all(rows);
    return rows;
  }
  void choose(u8 place, u8 slot, u8 bonus) {  // as the window for it tells
    auto* cell = materials().at(place)->_slot.get();
    cell->onLeftClick.raise(cell);
    ASSERT_FALSE(choices.empty());
    EXPECT_EQ(choices.back().Material, place);
    choices.back().OnSelect({900, place, StorageType::Inventory, slot, bag.GetItemCopy(slot), bonus});
  }
  bool can() { return usable(at(window, "button")); }
  std::string rate() { return shown(at(window, "successRateText")); }
};

TEST_F(MixTest, TakesWhatThePlayerChooses) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 5) + " u8 4" + item(24) + " u8 5" + item(25) + " u8 6" + item(7221));
  open();
  EXPECT_EQ(asked(PacketCode::MIX_REQUIREMENTS), (std::vector<Bytes>{{0x84, 3}}));
  EXPECT_FALSE(can());
  choose(0, 4, 15);
  choose(2, 5, 0);
  EXPECT_TRUE(can());
  EXPECT_NE(rate().find("75%"), std::string::npos);
  at(window, "toggle").get<Toggle>()->set(true);
  EXPECT_NE(rate().find("85%"), std::string::npos);
  choices.back().OnSelect({901, 0, StorageType::Inventory, 5, bag.GetItemCopy(5), 90});  // of another recipe
  EXPECT_NE(rate().find("85%"), std::string::npos);
  click(window, "button");
  EXPECT_EQ(asked(PacketCode::MIX), (std::vector<Bytes>{{0x84, 3, 1, 0, 1, 2, 0, 1, 4, 2, 1, 5}}));
  EXPECT_TRUE(at(window, "spinner").active());
  game("MIX u16 900 u8 0 u16 1" + item(24) + " u8 1");
  EXPECT_FALSE(at(window, "spinner").active());
  EXPECT_EQ(result(window), 1875);
  EXPECT_NE(shown(at(window, "cost")).find("Reward points are full"), std::string::npos);
  EXPECT_FALSE(materials()[0]->_slot->IsAssigned() || can());
  choose(0, 4, 0);
  choose(2, 5, 0);
  frames(1, Pointers::kOneTouch);
  click(window, "button");
  materials()[0]->OnClickUnassign();
  choose(0, 6, 0);
  game("MIX u16 900 u8 1");
  EXPECT_TRUE(materials()[0]->_slot->IsAssigned()) << "that is for the next one";
  EXPECT_FALSE(materials()[2]->_slot->IsAssigned());
  game("MIX u16 900 u8 5");
  game("MIX u16 900 u8 11");
  EXPECT_EQ(told(), "846 2804 ");
  std::vector<UIPopUp*> read;
  scene()->all(read);
  ASSERT_EQ(read.size(), 1u) << "one at a time";
  EXPECT_EQ(read[0]->_contentText->shown(), TextManager::GetText(846));
}

TEST_F(MixTest, AChosenThingThatGoesIsChosenNoMore) {
  const std::string swapped[] = {"STORAGE_ITEM_MOVE u8 2 1 4 1 3", "STORAGE_ITEM_UPDATE u8 1 4" + item(7181, 5)};
  for (auto& answer : swapped) {  // another thing lies there now
    game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 5) + " u8 4" + item(24) + " u8 5" + item(25));
    open();
    choose(0, 4, 15);
    choose(2, 5, 0);
    ASSERT_TRUE(can());
    UserManager::StorageItemMove(StorageType::Inventory, 4, StorageType::Inventory, 3);
    click(window, "button");
    EXPECT_EQ(sent(PacketCode::MIX), 0u);
    game(answer);
    EXPECT_FALSE(materials()[0]->_slot->IsAssigned() || can()) << answer;
    EXPECT_TRUE(materials()[2]->_slot->IsAssigned());
    EXPECT_EQ(rate(), "Success 60%|");
  }
}

TEST_F(MixTest, MakesSeveralAsFarAsMaterialsReach) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(6204, 7));
  open();
  select->RaiseEvent(901);
  EXPECT_EQ(rate(), "Success 100%|");
  EXPECT_FALSE(at(window, "talisman").active());
  auto& amount = *at(window, "amountInput").get<UINumberInput>();
  amount.SetValue(2, true, true);
  EXPECT_TRUE(can());
  EXPECT_EQ(materials().at(0)->_slot->GetItem()->Id, 6204);
  amount.SetValue(3, true, true);
  EXPECT_FALSE(can());
  EXPECT_FALSE(materials().at(0)->IsValid);
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(6204, 1500));
  EXPECT_TRUE(can());
  EXPECT_NE(shown(at(window, "materialList")).find("~ / 9"), std::string::npos);
  game("CURRENCY_UPDATE u16 7183 i64 299 0");
  EXPECT_FALSE(can());
  game("MIX_OPEN u16 903 u8 0 str Crown u8 50 0 i32 0 u8 0 i64 9223372036854775807 u8 9 i32 0 u8 0 0");
  amount.SetValue(2, true, true);
  EXPECT_FALSE(can());
}

TEST_F(MixTest, APileFillsSeveralPlacesAndOneThingOnlyOne) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 5) + " u8 4" + item(24));
  open();
  choose(0, 4, 0);
  choose(2, 4, 0);
  EXPECT_FALSE(materials()[0]->_slot->IsAssigned());
  materials()[2]->OnClickUnassign();
  choose(0, 3, 0);
  choose(2, 3, 0);
  EXPECT_TRUE(materials()[0]->_slot->IsAssigned() && can());
}

TEST_F(MixTest, RecipesRunOut) {
  open();
  select->RaiseEvent(902);
  EXPECT_TRUE(can());
  frames(1, 301);
  click(window, "button");
  EXPECT_TRUE(asked(PacketCode::MIX).empty());
  EXPECT_FALSE(can());
}
