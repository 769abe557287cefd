#include "engine/render/renderer.h"
#include "tests/social/fixture.h"
#include "units/name_plate.h"

namespace {
struct PartyTest : SocialTest {
  std::string heard;
  PartyTest() {
    auto note = [this](sv what) { return [this, what](u8 slot) { heard += str(what, int(slot), " "); }; };
    party.OnJoinEvent.on(&owner, [this] { heard += "join "; });
    party.OnLeaveEvent.on(&owner, [this] { heard += "leave "; });
    party.OnMemberAddEvent.on(&owner, note("+"));
    party.OnMemberRemoveEvent.on(&owner, note("-"));
    party.OnMemberUpdateEvent.on(&owner, note("hp"));
  }
  std::string me() { return str("u32 ", myIndex(), " str Linnet u8 2"); }
};

TEST_F(PartyTest, TheListSaysWhoIsInIt) {
  EXPECT_TRUE(party.IsAllowedToInvite());
  EXPECT_FALSE(party.IsLeader());
  game("PARTY_UPDATE_INFO u8 3 0 " + me() + " u8 1 u32 500 str Tam u8 1 2 u32 501 str Ilse u8 3");
  EXPECT_TRUE(party.IsLeader());
  heard.clear();
  game("PARTY_UPDATE_INFO u8 2 0 u32 501 str Ilse u8 3 1 " + me());  // Tam has left, the others have moved up
  EXPECT_EQ(heard, "join +0 +1 -2 ");
  EXPECT_EQ(party.Members().size(), 2u);
  EXPECT_FALSE(party.IsLeader() || party.IsAllowedToInvite() || party.IsPartyMember(500));
  EXPECT_TRUE(party.IsPartyMember(501));
  heard.clear();
  game("PARTY_UPDATE u8 0 77 66 9 1 1 1 50");  // nobody has slot 9, and the last record is cut short
  EXPECT_EQ(heard, "hp0 hp1 ");
  EXPECT_EQ(party.GetMember(0)->HP, 77);
  EXPECT_EQ(party.GetMember(1)->Mana, 0);
  game("PARTY_POSITION u8 0 u16 2 f32 10 20");
  EXPECT_EQ(party.GetMember(0)->Y, 20);
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_FALSE(party.IsParty());
  EXPECT_TRUE(party.Members().empty());
  EXPECT_TRUE(party.IsAllowedToInvite());
}

TEST_F(PartyTest, TheWeakestMemberInReachIsFound) {
  game("PARTY_UPDATE_INFO u8 5 0 " + me() +
       " u8 1 u32 500 str A u8 1 2 u32 501 str B u8 1 3 u32 502 str C u8 1 4 u32 503 str D u8 1");
  for (u32 i = 0; i < 3; ++i) player(500 + i, 52.5f, f32(50 + i));
  player(503, 60.5f, 50.5f);
  game("PARTY_UPDATE u8 0 1 1 1 40 1 2 60 1 3 40 1 4 5 1");
  struct Case {
    u8 percent;
    f32 range;
    u32 expected;
  };
  for (auto& c : {Case{50, 5, 502}, Case{50, 10, 503}, Case{39, 5, 0}, Case{100, 1, 0}}) {
    auto* found = party.FindLowestHPMember(c.percent, c.range);
    EXPECT_EQ(found ? found->ID : 0, c.expected) << int(c.percent) << " " << c.range;
  }
  ViewportManager::FindPlayer(503)->IsLive = false;  // the dead are not healed
  EXPECT_EQ(party.FindLowestHPMember(50, 10)->ID, 502u);
  WorldManager::UpdateAttribute(51.5f, 51.5f, TileType::NotWalk, true);
  WorldManager::UpdateAttribute(51.5f, 50.5f, TileType::NotWalk, true);
  auto* seen = party.FindLowestHPMember(50, 5);
  EXPECT_FALSE(seen && WorldManager::IsWall(&InWorldTest::me(), seen));
}

TEST_F(PartyTest, WhatIsKnownOfSomebodyMovesWithHim) {
  auto hasBar = [](WorldPlayer& p) { return p._name3D->HPFill->object->active(); };
  auto &tam = player(500, 52, 50), &ilse = player(501, 52, 51);
  game("PARTY_UPDATE_INFO u8 3 0 " + me() + " u8 1 u32 500 str Tam u8 1 2 u32 501 str Ilse u8 3");
  game("PARTY_UPDATE u8 1 20 20 2 70 60");
  EXPECT_TRUE(hasBar(tam) && hasBar(ilse));
  game("PARTY_UPDATE_INFO u8 3 0 " + me() + " u8 1 u32 501 str Ilse u8 3 2 u32 502 str Quill u8 3");
  EXPECT_FALSE(hasBar(tam));
  EXPECT_TRUE(hasBar(ilse));
  EXPECT_EQ(party.GetMember(1)->HP, 70);
  player(502, 52, 52);
  EXPECT_FALSE(party.FindLowestHPMember(50, 10)) << "nobody knows how Quill is";
}

TEST_F(PartyTest, InvitationsAreAnswered) {
  EXPECT_EQ(said("PARTY_ANSWER u8 0 u32 500 str \"<br>Tam\" i32 30"), "<\rbr>Tam invites you to a party.");
  EXPECT_EQ(dialogs.back().DurationTime, 30);
  dialogs.back().OnAccept();
  dialogs.back().OnCancel();
  ASSERT_EQ(sent(PacketCode::PARTY_ANSWER), 2u);
  EXPECT_EQ(received(PacketCode::PARTY_ANSWER), (std::vector<Bytes>{{1}, {0}}));
}

TEST_F(PartyTest, RefusalsHaveTheirWords) {
  struct Case {
    sv packet;
    std::string expected;
  };
  for (auto& c :
       {Case{"PARTY_REQUEST u8 1", text(806)}, Case{"PARTY_REQUEST u8 6", ""},
        Case{"PARTY_REQUEST u8 15 i32 100", "The level limit for parties is 100."}, Case{"PARTY_ANSWER u8 2", text(823)},
        Case{"PARTY_LEADER_CHANGE u8 4", text(827)}, Case{"PARTY_MOVE u8 12 i32 3600", "You can do this again in 1 hour."},
        Case{"PARTY_ASSIST u8 4", text(837)}, Case{"PARTY_SUMMON u8 0", ""}})
    EXPECT_EQ(said(std::string(c.packet)), c.expected) << c.packet;
}
}  // namespace
