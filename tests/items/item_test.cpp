#include "items/item.h"
#include "data/data_files.h"
#include "data/database.h"
#include "data/language.h"
#include "items/stored_item.h"
#include "net/packet_text.h"
#include "tests/content.h"
#include "tests/fixture.h"

struct ItemTest : ClientTest {
  ItemTest() {
    the<DataFiles>().read = readContent;
    LanguageManager::LoadDatabase(true);
    Database::load(the<Database::Tables>());
  }
  static InPacket packet(const std::string& fields) {
    OutPacket p = ParsePacket("ITEM_LOOT " + fields, true);
    return {p.Code(), p.Payload()};
  }
  static std::string text(const Color& c) { return c.hex(false); }
  // Behind each record stands a 77: the reader must stop right before it.
  static Item read(const std::string& record) {
    InPacket p = packet(record + " u8 77");
    Item i = Item::ConvertFromPacket(p);
    EXPECT_EQ(p.GetUInt8(), 77) << record;
    EXPECT_TRUE(p.IsEmpty()) << record;
    return i;
  }
};

TEST_F(ItemTest, ARecordIsReadToItsLastByteWhateverItHolds) {
  const std::string rest = " u8 0 0 0 255 0 0 7 0 0";  // no lists, no mastery bonus, element 7
  Item plain = read("u16 24 u8 9 u16 80 u8 1 2 3 18 0 0 255 0" + rest);
  EXPECT_EQ(plain.level, 9);
  EXPECT_EQ(plain.durability, 80);
  EXPECT_EQ(plain.ElementalAttribute, 7);
  EXPECT_EQ(plain.GetPreviewAttributes(), 9 | 32 | 64);

  // Flags 5 and 12: one timer, and further on the price at which it is taken back. Flag 39 adds nothing.
  Item timed = read("u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 2 0 u32 4128 u8 1 u32 128 i32 60 u16 7183 i64 500" + rest);
  EXPECT_EQ(timed.VendorExtensionPrice, 500);
  frames(1, 10.5);
  EXPECT_EQ(timed.GetRemainTimer(ItemTimer::EXPIRE), 50);

  // A pentagram with two sockets, graded options with what follows them, elemental wings
  Item pentagram =
      read("u16 6344 u8 0 u16 1 u8 0 0 0 0 0 0 255 0  2 1 2 1 5 6 2 7 8 3 0  1 4 2 9 1  0  2 30 31 5  255 0 1 40 41 2 0 0");
  EXPECT_EQ(pentagram.QueltList.size(), 2u);
  EXPECT_EQ(pentagram.QueltList[1][2].Level, 8);
  EXPECT_TRUE(pentagram.HarmonyValid);
  EXPECT_EQ(pentagram.WingsElementalLevel, 5);
  EXPECT_EQ(pentagram.GuardianMountEliteOption, 41);

  // Flag 38: an empty socket, and one whose gem is an item of its own
  Item sockets = read("u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 1 1 u32 64" + rest +
                      " 2 3 0 4 1 u16 7181 u8 0 u16 1 u8 0 0 0 0 0 0 255 0" + rest + " u8 1");
  ASSERT_EQ(sockets.GemSockets.size(), 2u);
  EXPECT_FALSE(sockets.GemSockets[0].GemItem);
  EXPECT_EQ(sockets.GemSockets[1].GemItem->Id, 7181);
  EXPECT_TRUE(sockets.GemSockets[1].Available);

  EXPECT_EQ(read("u16 41 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 3 u16 3 7 3").PandoraPickaxeMaps,
            (std::vector<u16>{3, 7}));
}

TEST_F(ItemTest, ARecordThatContradictsItselfOrHasNoEndIsRefused) {
  InPacket twice = packet("u16 6344 u8 0 u16 1 u8 0 0 0 0 0 0 255 0  2 1 0 1 0  0 0 0 255 0 0 0 0 0");
  EXPECT_THROW(Item::ConvertFromPacket(twice), std::exception);

  std::string nested;
  for (int i = 0; i < 200; ++i) nested += "u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 1 1 u32 64 u8 0 0 0 255 0 0 0 0 0 1 0 1 ";
  InPacket endless = packet(nested);
  EXPECT_THROW(Item::ConvertFromPacket(endless), std::exception);

  InPacket cut = packet("u16 24 u8 3");
  EXPECT_EQ(Item::ConvertFromPacket(cut).level, 3);
}

TEST_F(ItemTest, NamesSayWhatIsWorthKnowing) {
  Item blade(24);
  blade.level = 7, blade.luck = 1, blade.excellent = 1;
  EXPECT_EQ(Item::GetName(blade, false, false), "Excellent Splinter Blade +7");
  EXPECT_EQ(Item::GetName(blade, true, false), "Excellent Splinter Blade +7 +Luck");
  EXPECT_EQ(text(Item::GetNameColor(blade)), "1AFF80");
  blade.excellent = 0;
  EXPECT_EQ(text(Item::GetNameColor(blade)), "FFCC1A");

  Item gold(Item::kZen);
  gold.durability = 20;
  gold.Amount = 5000;
  EXPECT_EQ(Item::GetName(gold, false, true), "Gold +5.000");
  EXPECT_EQ(Item::GetName(Item(60000), true, true), "");
}

TEST_F(ItemTest, QuestionsAboutAnItemHaveAnswersEvenWithoutOptions) {
  EXPECT_EQ(Item::Get(0x85, 3), 2563);
  Item i(24);
  i.harmony = 0x2F;
  EXPECT_EQ(std::pair(i.GetHarmonyID(), i.GetHarmonyLevel()), std::pair(u8(2), u8(13)));
  EXPECT_EQ(i.GetSocketOption(0), std::nullopt);
  i.SetSocketOption(0, 4, 2);
  EXPECT_EQ(i.SocketOptions.size(), 0u);
  i.SocketOptions.resize(2);
  i.SetSocketOption(1, 4, 2);
  EXPECT_TRUE(i.IsSocketOption(4));
  EXPECT_EQ(i.GetSocketOption(1)->Grade, 2);
  EXPECT_EQ(i.GetSocketOption(2), std::nullopt);

  const std::tuple<i32, i32, f32, f32> wear[] = {{3, 255, 1, 0.1f},    {1, 255, 0, 0}, {25, 50, 50, 0.5f},
                                                 {199, 200, 99, 0.9f}, {9, 0, 0, 0},   {80, 50, 100, 1}};
  for (auto [durability, most, percent, tenths] : wear) {
    i.durability = durability, i.max_durability = most;
    EXPECT_EQ(i.GetDurabilityPercent(false), percent) << durability;
    EXPECT_EQ(i.GetDurabilityPercent(true), tenths) << durability;
  }
  std::string accepted;
  for (u16 wings : {6624, 6561, 24})
    for (u8 type : {0, 1, 2, 3, 4}) accepted += Item(wings).IsWingType(type) ? "y" : ".";
  EXPECT_EQ(accepted, ".yyy..yy.......");
}

TEST_F(ItemTest, PentagramsAskForGemsOfEnoughRankAndLevel) {
  auto condition = [](u8 socket, u8 rank, u8 level) {
    Database::ItemPentagramOption option;
    option.Conditions = {{socket, rank, level}};
    return option;
  };
  Item i(6344);
  i.QueltList[1] = {{0, {1, 5}}, {1, {1, 2}}};
  i.QueltList[2] = {};
  EXPECT_TRUE(i.IsPentagramBonusOptionCondition(condition(1, 2, 2)));
  EXPECT_FALSE(i.IsPentagramBonusOptionCondition(condition(1, 2, 3)));
  EXPECT_FALSE(i.IsPentagramBonusOptionCondition(condition(1, 3, 1)));
  EXPECT_FALSE(i.IsPentagramBonusOptionCondition(condition(3, 0, 0)));
  EXPECT_TRUE(i.IsPentagramBonusOptionCondition(condition(5, 9, 9)));  // there is no such socket
  EXPECT_TRUE(i.IsPentagramSocketBlocked(3) && !i.IsPentagramSocketBlocked(2));
}

TEST_F(ItemTest, ACopyIsAnItemOfItsOwn) {
  Item i(24);
  i.Price = 70, i.IsBusy = i.IsNew = true;
  i.Attributes[3].Attributes = {{1, 2, 3}};
  i.GemSockets = {{1, std::make_shared<Item>(7181), true}};
  Item copy = i.CreateCopy(), updated;
  updated.Update(i);
  EXPECT_EQ(copy.Price, 70);
  EXPECT_EQ(updated.Price, 0);
  EXPECT_FALSE(copy.IsBusy || copy.IsNew);
  copy.Attributes[3].Attributes[0].Value = 9;
  EXPECT_EQ(i.Attributes[3].Attributes[0].Value, 2);
  EXPECT_EQ(copy.GemSockets[0].GemItem, i.GemSockets[0].GemItem);
}

TEST_F(ItemTest, RewardsDescribeItemsAsJson) {
  auto item = StoredItem::FromJSON(R"({"excellent_options": 3, "harmony_options": [1, 4], "items": null, "unknown": {}})");
  ASSERT_TRUE(item);
  EXPECT_EQ(item->harmony_options, (std::vector<i32>{1, 4}));
  EXPECT_TRUE(item->IsOptionAvailable());
  EXPECT_FALSE(StoredItem::FromJSON("{}")->IsOptionAvailable());
  EXPECT_FALSE(StoredItem::FromJSON(R"({"excellent_options": )"));
}
