#include "realm/script.h"

#include "engine/platform/preferences.h"
#include "net/packet_receiver.h"
#include "realm/realm.h"
#include "tests/realm_fixture.h"

namespace {
TEST(Script, WritesPackets) {
  Bytes expected = OutPacket(PacketCode::DAMAGE)
                       .AddUInt8(1)
                       .AddUInt8(2)
                       .AddInt32(-5)
                       .AddString("u8 # two")
                       .AddBool(true)
                       .AddFloat(0.5f)
                       .Payload();
  EXPECT_EQ(ParsePacket("DAMAGE u8 1 2 i32 -5 str \"u8 # two\" bool true f32 0.5", true).Payload(), expected);
}

TEST(Script, WritesItemsAndEmblems) {
  auto payload = [](std::string fields) { return ParsePacket("DAMAGE " + fields, true).Payload(); };
  const sv plain = " u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0";
  EXPECT_EQ(payload("item 7183 item 7184 20 +9 u8 3"),
            payload(str("u16 7183 u8 0 u16 1", plain, " u16 7184 u8 9 u16 20", plain, " u8 3")));
  const std::string rest(55, '0');
  EXPECT_EQ(payload("emblem 0000000a" + rest + "3").size(), 64u);
  EXPECT_EQ(payload("emblem 0000000a" + rest + "3")[7], 3);  // the server begins below
  EXPECT_EQ(payload("emblem 0000000a" + rest + "3")[63], 10);
}

TEST(Script, NamesFileLineAndFault) {
  Realm realm;
  struct {
    const char *script, *fault;
  } cases[] = {{"on NOTHING", "a.txt:1: NOTHING is no opcode"},
               {"send MIX", "a.txt:1: unexpected \"send\""},
               {"on MIX\n\n send MIX u8 256", "a.txt:3: \"256\" is no such value"},
               {"on MIX\nsend MIX 5", "a.txt:2: what kind of value is 5?"},
               {"on MIX\nsend MIX item 70000", "a.txt:2: an item without its number"},
               {"on MIX\nsend MIX emblem 0033", "a.txt:2: an emblem has 64 digits"},
               {"on MIX\nsend MIX str \"a", "a.txt:2: a text without its end"},
               {"sometimes MIX", "a.txt:1: how often is sometimes?"},
               {"town 20", "a.txt:1: for which levels?"},
               {"connect\non MIX", "a.txt:2: MIX is no opcode"}};
  for (auto& c : cases) try {
      loadScript(realm, c.script, "a.txt");
      ADD_FAILURE() << c.script;
    } catch (const std::exception& e) { EXPECT_STREQ(e.what(), c.fault); }
}

TEST(Bundles, AreServedFromTheirFolderOnly) {
  TemporaryFolder folder;
  std::filesystem::create_directory(folder.path / "offered");
  writeWhole(folder.path / "secret", "no");
  writeWhole(folder.path / "offered" / "world1", "yes");
  Realm realm({.bundles = folder.path / "offered"});
  EXPECT_EQ(realm.answer({"/bundles/world1", {}}).body, "yes");
  for (auto* path : {"/bundles/../secret", "/bundles/..", "/bundles/", "/bundles/world2", "/secret"})
    EXPECT_EQ(realm.answer({path, {}}).status, 404) << path;
  for (auto* begin : {"/pictures/Item_", "/bundles/"}) EXPECT_EQ(realm.answer({begin + std::string(300, '1'), {}}).status, 404);
}

struct Scripted : RealmTest {};
TEST_F(Scripted, AnswersNowAndLater) {
  loadScript(realm, "# a talk\non NPC_ACTION\n  send NPC_ACTION u8 3\n  after 2 send NPC_ACTION u8 4\n", "talk.txt");
  std::vector<int> heard;
  Thing listener;
  PacketReceiver::RegisterCallback(PacketCode::NPC_ACTION, &listener, [&](InPacket& p) { heard.push_back(p.GetUInt8()); });
  connectGame();
  ASSERT_TRUE(until([&] { return !realm.received(PacketCode::LOGIN).empty(); }));
  OutPacket::SendSimple(PacketCode::NPC_ACTION);
  settle();
  EXPECT_EQ(heard, std::vector{3});
  pass(2);
  EXPECT_EQ(heard, (std::vector{3, 4}));
}
TEST_F(Scripted, AnswersOnlyWhatBeginsAsItSays) {
  loadScript(realm, "on TOURNAMENT_OPEN bool true\n  send TOURNAMENT_OPEN u8 0\n", "cup.txt");
  int heard = 0;
  Thing listener;
  PacketReceiver::RegisterCallback(PacketCode::TOURNAMENT_OPEN, &listener, [&](InPacket&) { ++heard; });
  connectGame();
  ASSERT_TRUE(until([&] { return !realm.received(PacketCode::LOGIN).empty(); }));
  for (bool open : {false, true}) {
    OutPacket(PacketCode::TOURNAMENT_OPEN).AddBool(open).Send();
    settle();
    EXPECT_EQ(heard, i32(open));
  }
}
TEST_F(Scripted, RefusesSometimesAndAddsToTheUsualAnswer) {
  realm.on(PacketCode::NPC_ACTION, [](Peer& p, InPacket&) { p.send(OutPacket(PacketCode::NPC_ACTION).AddUInt32(0)); });
  loadScript(realm,
             "also NPC_ACTION u8 1\n send NPC_ACTION u32 me\n"
             "sometimes 2 NPC_ACTION u8 1\n send NPC_ACTION u32 9\n",
             "talk.txt");
  std::vector<u32> heard;
  Thing listener;
  PacketReceiver::RegisterCallback(PacketCode::NPC_ACTION, &listener, [&](InPacket& p) { heard.push_back(p.GetUInt32()); });
  connectGame();
  ASSERT_TRUE(until([&] { return !realm.received(PacketCode::LOGIN).empty(); }));
  const u32 me = realm.peers.back()->account->unitIndex();
  for (u8 first : {2, 1, 1}) OutPacket(PacketCode::NPC_ACTION).AddUInt8(first).Send();
  settle();
  EXPECT_EQ(heard, (std::vector<u32>{0, 0, me, 9}));
}
}  // namespace
