#include "engine/render/renderer.h"
#include "net/network_manager.h"
#include "social/channels.h"
#include "tests/social/fixture.h"
#include "ui/timers.h"
#include "units/name_plate.h"

namespace {
struct GuildTest : SocialTest {
  i32 changes = 0;
  GuildTest() {
    kPlayerGuildChange->OnEventRaised.on(&owner, [this] { ++changes; });
  }
  void join(u32 unit, i32 rank = 4) { game(str("GUILD_VIEWPORT u32 ", unit, " u8 0 u32 7 u8 ", rank, " 0 str Weir u32 9")); }
  void tell(sv name, i32 firstCell = 4) { game(str("GUILD_INFO u8 0 u32 7 str \"", name, "\" u8 ", firstCell, " 5")); }
};

TEST_F(GuildTest, AnUnknownGuildIsAskedForOnce) {
  player(500, 30, 30);
  join(500);
  join(myIndex(), 0);
  EXPECT_EQ(sent(PacketCode::GUILD_INFO), 1u);
  EXPECT_EQ(changes, 1);
  EXPECT_FALSE(guilds.GetGuildInfo()->IsLoaded);
  EXPECT_TRUE(guilds.IsGuildMaster());
  EXPECT_FALSE(guilds.IsGuildMember());
  tell("Lanternry");
  auto* emblem = guilds.GetGuildInfo()->EmblemTexture.get();
  tell("Lantern Row", 8);
  EXPECT_EQ(guilds.GetGuildInfo()->Name, "Lantern Row");
  EXPECT_EQ(guilds.GetGuildInfo()->EmblemTexture.get(), emblem);
  game("GUILD_INFO u8 1 u32 7");
  EXPECT_EQ(changes, 2);
  EXPECT_FALSE(guilds.IsInGuild() || guilds.GetGuildInfo() || guilds.IsGuild(7) || guilds.IsGuildMaster());
  EXPECT_EQ(ViewportManager::FindPlayer(500)->GuildID, 0u);
  EXPECT_EQ(guilds.AllianceID(), 0u);
  EXPECT_EQ(me().GuildAlliance, "");
}

TEST_F(GuildTest, OtherServersHaveOtherGuilds) {
  auto& link = NetworkManager::Get();
  auto& servers = ServerData::Get();
  servers.ServerList = {{.Group = 1, .ID = 1}, {.Group = 1, .ID = 2}, {.Group = 2, .ID = 3}};
  auto enterChannel = [&](u32 id) {
    servers.CurrentChannel = id;
    link.OnConnect.raise();
  };
  enterChannel(1);
  join(myIndex());
  link.OnDisconnect.raise();
  EXPECT_FALSE(guilds.IsGuild(7)) << "its answer was lost";
  join(myIndex());
  EXPECT_EQ(sent(PacketCode::GUILD_INFO), 2u);
  tell("Lanternry");
  link.OnDisconnect.raise();
  enterChannel(2);
  EXPECT_TRUE(guilds.IsGuild(7));
  enterChannel(3);
  EXPECT_FALSE(guilds.IsGuild(7));
}

TEST_F(GuildTest, WhoLeavesIsNobodysMember) {
  join(myIndex(), 1);
  EXPECT_TRUE(guilds.IsGuildMember());
  game(str("GUILD_VIEWPORT u32 ", myIndex(), " u8 1"));
  EXPECT_EQ(me().GuildRanking, GuildRankingType::NONE);
  EXPECT_FALSE(guilds.IsGuildMember() || guilds.IsInGuild());
  EXPECT_TRUE(guilds.IsGuild(7));
}

TEST_F(GuildTest, AfterATournamentTheGuildIsOverTheHeadAgain) {
  auto& plate = *player(500, 52, 50).object->inside<Name3D>(true);
  join(500);
  game("TOURNAMENT_TEAM_VIEWPORT u32 500 str \"\" str \"#FFFFFF\" u8 1");
  EXPECT_FALSE(plate.GuildText->object->active()) << "its name is yet to come";
  tell("Lanternry");
  for (auto& [team, shown] : {std::pair{"Red", "<Red>"}, {"", "<Lanternry - Weir>"}}) {
    game(str("TOURNAMENT_TEAM_VIEWPORT u32 500 str \"", team, "\" str \"#FFFFFF\" u8 1"));
    EXPECT_EQ(plate.GuildText->text, shown);
    EXPECT_TRUE(plate.GuildText->object->active());
  }
}

TEST_F(GuildTest, TheScoreOfAWarIsSeenWithAndWithoutAClock) {
  auto& timer = make<UIUpperTimer>("upper-timer");
  std::vector<i32> banners;
  kPvPWindowDisplay->OnEventRaised.on(&owner, [&](i32 b) { banners.push_back(b); });
  join(myIndex());
  tell("Lanternry");
  game("GUILD_WAR_STATE u8 0 u32 8 str Weirfolk");
  game("GUILD_WAR_SCORE i32 3 5");
  EXPECT_EQ(timer.DescriptionText->text, "<color=#39e600>Lanternry</color>: 3<br><color=#ff3333>Weirfolk</color>: 5");
  EXPECT_TRUE(timer.IsOpen() && !timer._clock->active());
  game("TIMER u8 1 u32 60");
  game("GUILD_WAR_SCORE i32 4 5");
  EXPECT_TRUE(timer._clock->active() && timer._descriptionContent->active());
  for (int state : {1, 2, 3, 4, 5, 6}) game(str("GUILD_WAR_STATE u8 ", state));
  EXPECT_EQ(banners, (std::vector{1, 2, 1, 2, 3}));
  EXPECT_EQ(guilds.EnemyName, "");
  EXPECT_FALSE(timer._descriptionContent->active());
  game("GUILD_WAR_STATE u8 0 u32 8 str Weirfolk");
  the<WorldEvents>().OnChangeMap.raise(2);
  EXPECT_EQ(guilds.Score, 0);
  EXPECT_FALSE(timer._descriptionContent->active());
  game("GUILD_WAR_SCORE i32 4 6");
  EXPECT_TRUE(timer.IsOpen());
  game("GUILD_WAR_STATE u8 1");
  EXPECT_FALSE(timer.IsOpen()) << "the war is over, whatever map it ended on";
}

TEST_F(GuildTest, RefusalsHaveTheirWords) {
  struct Case {
    sv packet;
    std::string expected;
  };
  for (auto& c :
       {Case{"GUILD_REMOVE u8 2", text(731)}, Case{"GUILD_JOIN u8 3", ""}, Case{"GUILD_JOIN u8 14", text(748)},
        Case{"GUILD_HOSTILE_REQUEST u8 15", text(2572)}, Case{"GUILD_WAR_REQUEST u8 10 i32 3", "The limit for guild wars is 3."},
        Case{"GUILD_WAR_REQUEST u8 11 i32 3", text(2445)}, Case{"GUILD_ALLIANCE_JOIN u8 15", text(1606)}})
    EXPECT_EQ(said(std::string(c.packet)), c.expected) << c.packet;
  the<SceneState>().CurrentScene = SceneLoader::kCharacterSelect;
  EXPECT_EQ(said("GUILD_ALLIANCE_JOIN u8 15"), "");
}
}  // namespace
