#include "net/server_data.h"

#include "assets/data_storage.h"
#include "data/language.h"
#include "net/channels.h"
#include "net/login_data.h"
#include "net/network_manager.h"

ServerData& ServerData::Get() { return the<ServerData>(); }

template <class List>
static auto* byId(List& list, u32 id) {
  auto at = std::find_if(list.begin(), list.end(), [id](auto& entry) { return entry.ID == id; });
  return at == list.end() ? nullptr : &*at;
}
Server* ServerData::GetServer(u32 id) { return byId(Get().ServerList, id); }
const ServerGroup* ServerData::GetServerGroup(u32 id) { return byId(Get().GroupList, id); }
Server* ServerData::GetServerByPort(u16 port) {
  for (Server& server : Get().ServerList)
    if (server.Port == port) return &server;
  return nullptr;
}

// ---- what the servers send

std::vector<ServerGroupList> ServerData::ReadServerGroups(InPacket& packet) {
  return packet.GetList(packet.GetUInt8(), [](InPacket& p) {
    ServerGroupList list;
    list.Group.ID = p.GetUInt8();
    list.Group.Name = p.GetString();
    list.Group.Rush = p.GetBool();
    i32 days = p.GetInt32();
    std::string color = p.GetString();
    if (list.Group.Rush) list.Group.Left_days = days, list.Group.Color = color;
    list.Servers = p.GetList(p.GetUInt8(), [&](InPacket&) {
      Server server;
      server.Group = list.Group.ID;
      server.ID = p.GetUInt8();
      server.IP = p.GetString();
      server.Port = p.GetUInt16();
      server.Name = p.GetString();
      server.RegionID = p.GetUInt32();
      server.Type = p.GetUInt8();
      return server;
    });
    return list;
  });
}

void ServerData::ParseMirrors(InPacket& packet) {
  auto& mirrors = Get().Mirrors;
  mirrors.clear();
  packet.GetList(packet.GetInt32(), [&](InPacket& p) {
    ChannelMirrorData mirror;
    mirror.ChannelId = p.GetUInt16();
    mirror.Id = p.GetUInt32();
    mirror.Name = p.GetString();
    mirror.Ip = p.GetString();
    mirror.Port = p.GetUInt16();
    mirror.Ping = p.GetBool();
    mirrors[mirror.ChannelId].push_back(mirror);
    return 0;
  });
}

void ServerData::ParseServerData(const std::vector<ServerGroupList>& groups) {
  auto& data = Get();
  RemoveServerGroups();
  RemoveServers(true);
  for (auto& [group, servers] : groups) {  // the first of an id stays
    if (!GetServerGroup(group.ID)) data.GroupList.push_back(group);
    for (auto& server : servers)
      if (!GetServer(server.ID)) data.ServerList.push_back(server);
  }
  if (GetServer(data.StoredServer.id)) {
    data.SelectedServer = data.StoredServer.id;
    data.SelectedChannelMirror = data.StoredServer.mirror_id;
    NotifyStoredServer();
  } else {
    data.StoredServer.id = kNone;
  }
  for (auto& group : std::vector(data.GroupList)) data.OnAddServerGroup.raise(group);
}

void ServerData::ParseServerData(InPacket& packet) {
  auto& data = Get();
  for (Server& server : data.ServerList) server.IsEnabled = false;
  Server* current = GetServer(packet.GetUInt32());
  while (!packet.IsEmpty())
    if (Server* open = GetServerByPort(packet.GetUInt16())) open->IsEnabled = true;
  if (current) current->IsEnabled = false;  // the player is there already
  for (auto& group : std::vector(data.GroupList)) data.OnAddServerGroup.raise(group);
}

void ServerData::RemoveServerGroups() {
  the<LoginData>().ServerGroup = LoginData::kNone;
  Get().GroupList.clear();
  Get().OnRemoveServerGroup.raise();
}
void ServerData::RemoveServers(bool clear) {
  if (clear) Get().ServerList.clear();
  Get().OnRemoveServers.raise();
}

// ---- the player's choice

void ServerData::SelectServerGroup(u32 id, bool rush) {
  the<LoginData>().ServerGroup = id;
  the<LoginData>().isServerRush = rush;
  RemoveServers(false);
  for (auto& server : std::vector(Get().ServerList))
    if (server.Group == id) Get().OnAddServer.raise(server);
}
void ServerData::SelectServer(u32 id) {
  Get().SelectedServer = id;
  NotifyStoredServer();
}
void ServerData::SelectChannelMirror(u32 id) {
  Get().SelectedChannelMirror = id;
  Get().OnSelectMirror.raise();
}

const std::vector<ChannelMirrorData>* ServerData::GetMirrors(u32 channel) {
  auto at = Get().Mirrors.find(channel);
  return at == Get().Mirrors.end() ? nullptr : &at->second;
}
const ChannelMirrorData* ServerData::GetMirror() {
  auto* mirrors = GetMirrors(Get().SelectedServer);
  if (!mirrors) return nullptr;
  if (mirrors->size() == 1) return &mirrors->front();
  for (auto& mirror : *mirrors)
    if (mirror.Id == Get().SelectedChannelMirror) return &mirror;
  return nullptr;
}

bool ServerData::IsValidServer() { return Get().SelectedServer != kNone; }
u32 ServerData::GetServerRegionID() {
  auto* server = GetServer(Get().SelectedServer);
  return server ? server->RegionID : kNone;
}
std::string ServerData::GetCurrentChannelName() {
  auto* server = GetServer(Get().CurrentChannel);
  return server ? server->Name : "";
}
std::string ServerData::GetCurrentChannelID() {
  std::string name = GetCurrentChannelName();
  return name.substr(0, name.find(' '));
}

bool ServerData::StartSelectedServer() {
  auto& data = Get();
  Server* server = GetServer(data.SelectedServer);
  if (!server) return false;
  std::string ip = server->IP;
  u16 port = server->Port;
  if (auto* mirror = GetMirror()) ip = mirror->Ip, port = mirror->Port;
  data.StoredServer = {data.SelectedServer, data.SelectedChannelMirror};
  data.CurrentChannel = data.SelectedServer;
  NetworkManager::Get().CurrentConnectionType = ConnectionType::ConnectChannel;
  NetworkManager::CloseConnection(false);
  NetworkManager::StartConnection(std::move(ip), port, true);
  DataStorage::Save(DataStorageKey::StoredServer, data.StoredServer, true);
  return true;
}

// ---- the last choice

void ServerData::LoadStoredServer() {
  Get().StoredServer = DataStorage::Read<StoredServerId>(DataStorageKey::StoredServer).value_or(StoredServerId());
}
bool ServerData::HasStoredServer() { return Get().StoredServer.id != kNone; }
void ServerData::NotifyStoredServer() {
  auto* server = GetServer(Get().StoredServer.id);
  if (server && GetServerGroup(server->Group)) kStoredChannelAndServer->RaiseEvent({i32(server->Group), i32(server->ID)});
}
std::string ServerData::GetStoredServerName() {
  auto* server = GetServer(Get().StoredServer.id);
  auto* group = server ? GetServerGroup(server->Group) : nullptr;
  if (!group) return TextManager::GetText(2226);
  the<LoginData>().isServerRush = group->Rush;
  return str(group->Name, " - ", server->Name);
}
