#include "items/item.h"
#include "data/data_files.h"
#include "data/database.h"
#include "data/language.h"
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
    OutPacket p = parsePacket("ITEM_LOOT " + fields, true);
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
  EXPECT_EQ(Item::GetName(blade, false, false), "Excellent Shard Blade +7");
  EXPECT_EQ(Item::GetName(blade, true, false), "Excellent Shard Blade +7 +Luck");
  EXPECT_EQ(text(Item::GetNameColor(blade)), "1AFF80");
  blade.excellent = 0;
  EXPECT_EQ(text(Item::GetNameColor(blade)), "FFCC1A");

  Item gold(Item::kZen);
  gold.durability = 20;
  gold.Amount = 5000;
  EXPECT_EQ(Item::GetName(gold, false, true), "Gold +5.000");
  EXPECT_EQ(Item::GetName(Item(60000), true, true), "");
}
