#include "net/server_data.h"

#include "net/channels.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "tests/fixture.h"

namespace {
struct Registry : ClientTest {
  ServerData& data = ServerData::Get();
  Thing listener;
  std::string raised;  // "G1" a group, "S2" a channel, "-" all removed

  Registry() {
    data.OnAddServerGroup.on(&listener, [this](auto& g) { raised += str("G", g.ID); });
    data.OnAddServer.on(&listener, [this](auto& s) { raised += str("S", s.ID); });
    data.OnRemoveServers.on(&listener, [this] { raised += "-"; });
  }
  static void server(OutPacket& p, u8 id, u16 port, const char* name) {
    p.AddUInt8(id).AddString("10.0.0.1").AddUInt16(port).AddString(name).AddUInt32(9).AddUInt8(1);
  }
  void read() {  // channels 1 and 2 in group 1, 3 in the rush group 2; 2 has two mirrors, 3 has one
    OutPacket p(PacketCodeCSS::SERVER_LIST);
    p.AddUInt8(2);
    p.AddUInt8(1).AddString("Plain").AddBool(false).AddInt32(5).AddString("FF0000").AddUInt8(2);
    server(p, 1, 55901, "1 PvP");
    server(p, 2, 55902, "Arena");
    p.AddUInt8(2).AddString("Rush").AddBool(true).AddInt32(5).AddString("00FF00").AddUInt8(2);
    server(p, 1, 1, "again");
    server(p, 3, 55903, "3");
    p.AddInt32(3);
    for (auto [channel, id] : {std::pair<u16, u32>{2, 7}, {3, 4}, {2, 8}})
      p.AddUInt16(channel).AddUInt32(id).AddString("mirror").AddString("10.0.0.2").AddUInt16(u16(id)).AddBool(false);
    InPacket in(0, p.Payload());
    auto groups = ServerData::ReadServerGroups(in);
    ServerData::ParseMirrors(in);
    EXPECT_TRUE(in.IsEmpty());
    ServerData::ParseServerData(groups);
  }
};

TEST_F(Registry, ReadsTheList) {
  read();
  EXPECT_EQ(raised, "-G1G2");
  ASSERT_EQ(data.ServerList.size(), 3u);
  EXPECT_EQ(ServerData::GetServer(1)->Name, "1 PvP");  // the first of an id stays
  EXPECT_EQ(ServerData::GetServer(3)->Group, 2u);
  EXPECT_EQ(data.GroupList[0].Left_days, 0);
  EXPECT_EQ(data.GroupList[0].Color, "");
  EXPECT_EQ(data.GroupList[1].Left_days, 5);
  ServerData::SelectServerGroup(1, false);
  EXPECT_EQ(raised, "-G1G2-S1S2");
}

TEST_F(Registry, ChoosesTheMirror) {
  read();
  struct {
    u32 server, mirror, port;  // port 0: the channel's own address
  } cases[] = {{1, 7, 0}, {3, 0, 4}, {2, 8, 8}, {2, 7, 7}, {2, 0, 0}};
  for (auto& c : cases) {
    data.SelectedServer = c.server;
    data.SelectedChannelMirror = c.mirror;
    auto* mirror = ServerData::GetMirror();
    EXPECT_EQ(mirror ? mirror->Port : 0, c.port) << c.server << " " << c.mirror;
  }
}

TEST_F(Registry, RemembersTheLastChannel) {
  Vec2i stored;
  kStoredChannelAndServer->OnEventRaised.on(&listener, [&](Vec2i v) { stored = v; });
  ServerData::LoadStoredServer();
  EXPECT_FALSE(ServerData::HasStoredServer());
  EXPECT_FALSE(ServerData::StartSelectedServer());
  read();
  ServerData::SelectServer(3);
  EXPECT_TRUE(ServerData::StartSelectedServer());
  EXPECT_EQ(ServerData::GetStoredServerName(), "Rush - 3");
  EXPECT_TRUE(the<LoginData>().isServerRush);
  EXPECT_EQ(ServerData::GetCurrentChannelID(), "3");

  data.SelectedServer = ServerData::kNone;
  ServerData::LoadStoredServer();
  read();
  EXPECT_EQ(data.SelectedServer, 3u);
  EXPECT_EQ(stored.x, 2);
  EXPECT_EQ(stored.y, 3);
  ServerData::ParseServerData(std::vector<ServerGroupList>());  // no longer listed
  EXPECT_FALSE(ServerData::HasStoredServer());
  ServerData::LoadStoredServer();
  EXPECT_TRUE(ServerData::HasStoredServer());
}

TEST_F(Registry, LearnsWhichChannelsAreOpen) {
  read();
  InPacket open(0, OutPacket(PacketCode::CHANNEL_LIST).AddUInt32(2).AddUInt16(55901).AddUInt16(55902).AddUInt16(99).Payload());
  ServerData::ParseServerData(open);
  EXPECT_TRUE(ServerData::GetServer(1)->IsEnabled);
  EXPECT_FALSE(ServerData::GetServer(2)->IsEnabled);  // the player is there
  EXPECT_FALSE(ServerData::GetServer(3)->IsEnabled);
}
}  // namespace
