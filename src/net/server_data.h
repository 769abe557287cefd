// The game servers on offer: groups, the channels of each, the mirrors of a channel (other addresses of the same one); the
// player's choice, and the last one, which is remembered across restarts.
#pragma once
#include "engine/core/fields.h"
#include "net/packet.h"

struct ServerGroup {
  u32 ID = 0;
  std::string Name;
  bool Rush = false;  // of limited duration: with days left and a colour of its own, "RRGGBB"
  i32 Left_days = 0;
  std::string Color;
};

struct Server {  // one channel
  u32 RegionID = 0, Group = 0, ID = 0;
  std::string Name;  // its first word is the short id
  u8 Type = 0;
  std::string IP;
  u16 Port = 0;
  bool IsEnabled = true;
};

struct ChannelMirrorData {
  u16 ChannelId = 0;
  u32 Id = 0;
  std::string Name, Ip;
  u16 Port = 0;
  bool Ping = false;  // shown with a live ping time
};

struct ServerGroupList {  // a group as the connect server lists it
  ServerGroup Group;
  std::vector<Server> Servers;
};

struct StoredServerId {
  static constexpr u32 kNone = 0xFFFFFFFF;
  u32 id = kNone, mirror_id = 0;
};
RECORD(StoredServerId, id, mirror_id)

class ServerData {
 public:
  static constexpr u32 kNone = StoredServerId::kNone;
  static ServerData& Get();

  static void LoadStoredServer();
  static std::vector<ServerGroupList> ReadServerGroups(InPacket&);  // connect opcode 7; ParseMirrors reads on from there
  static void ParseMirrors(InPacket&);
  static void ParseServerData(const std::vector<ServerGroupList>&);
  static void ParseServerData(InPacket&);  // game opcode 317 after its result: which channels are open now

  static void RemoveServerGroups();
  static void RemoveServers(bool clear);  // the views empty their rows in any case

  static Server* GetServer(u32 id);
  static Server* GetServerByPort(u16 port);
  static const ServerGroup* GetServerGroup(u32 id);
  static const std::vector<ChannelMirrorData>* GetMirrors(u32 channel);
  static const ChannelMirrorData* GetMirror();  // to connect through; none: the channel's own address

  static void SelectServerGroup(u32 id, bool rush);
  static void SelectServer(u32 id);
  static void SelectChannelMirror(u32 id);
  static void NotifyStoredServer();
  static bool IsValidServer();
  static bool HasStoredServer();
  static u32 GetServerRegionID();
  static std::string GetCurrentChannelName();
  static std::string GetCurrentChannelID();
  static std::string GetStoredServerName();
  static bool StartSelectedServer();  // opens the game link

  std::vector<ServerGroup> GroupList;
  std::vector<Server> ServerList;
  std::map<u32, std::vector<ChannelMirrorData>> Mirrors;  // by channel
  u32 SelectedServer = kNone, SelectedChannelMirror = 0;
  u32 CurrentChannel = kNone;  // that the game link was last opened or moved to
  StoredServerId StoredServer;

  Signal<> OnRemoveServerGroup, OnRemoveServers, OnSelectMirror;
  Signal<const ServerGroup&> OnAddServerGroup;
  Signal<const Server&> OnAddServer;
};
