// The first steps on a game server: greeting, login, characters, channels.
#include "realm/realm.h"

using enum PacketCode;

namespace {
void identified(Peer& p, InPacket& in) {
  p.account = p.realm.state.account(in.GetUInt32());
  if (!p.account) return p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(2));
  p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(1).AddUInt32(1000 + p.account->id).AddInt64(1'000'000));
}

void login(Peer& p, InPacket& in) {
  in.GetString();
  bool known = p.account && in.GetString() == p.account->token;
  p.send(OutPacket(LOGIN).AddUInt8(known ? 0 : 1));
}

void sendCharacters(Peer& p, InPacket&) {
  if (!p.account) return;
  OutPacket list(CHARACTER_LIST);
  list.AddInt32(3).AddInt32(10).AddUInt8(u8(p.account->characters.size()));  // shortest and longest name
  for (auto& c : p.account->characters) {
    list.AddUInt32(c.id).AddUInt8(c.classId).AddInt32(c.level).AddString(c.name).AddUInt8(0).AddUInt8(c.state).AddInt32(
        c.stateSeconds);
    for (i32 stat : c.stats) list.AddInt32(stat);
    list.AddUInt8(0);  // nothing worn
  }
  p.send(list);
}

void selectCharacter(Peer& p, InPacket& in) {
  u32 id = in.GetUInt32();
  if (p.account)
    for (auto& c : p.account->characters)
      if (c.id == id) p.character = &c;
  if (!p.character) return p.send(OutPacket(CHARACTER_SELECT).AddUInt8(1));
  auto& c = *p.character;
  p.send(OutPacket(CHARACTER_SELECT)
             .AddUInt8(0)
             .AddUInt16(c.world)
             .AddFloat(c.x)
             .AddFloat(c.z)
             .AddFloat(180)
             .AddInt64(1)
             .AddUInt16(c.world));
}

void sendChannels(Peer& p, InPacket&) {
  OutPacket list(CHANNEL_LIST);
  list.AddUInt8(0);
  auto* here = p.realm.state.channel([&](auto& c) { return c.port == p.port; });
  list.AddUInt32(here ? here->id : 0);
  for (auto& group : p.realm.state.groups)
    for (auto& c : group.channels) list.AddUInt16(c.port);
  p.send(list);
}

void moveToChannel(Peer& p, InPacket& in) {
  u32 id = in.GetUInt32();
  auto* channel = p.realm.state.channel([&](auto& c) { return c.id == id; });
  if (!channel || !p.account) return p.send(OutPacket(CHANNEL_SELECT).AddUInt8(1));
  p.account->token = str("move-", p.account->id, "-", ++p.account->logins);
  p.send(OutPacket(CHANNEL_SELECT).AddUInt8(0).AddUInt32(id));
  p.send(OutPacket(SERVER_MOVE_DATA).AddUInt16(0).AddString("").AddUInt16(channel->port).AddString(p.account->token));
}
void moved(Peer& p, InPacket& in) {
  in.GetUInt32();
  p.send(OutPacket(SERVER_MOVE_AUTH).AddUInt8(p.account && in.GetString() == p.account->token ? 0 : 1));
}
}  // namespace

void addGameServer(Realm& realm) {
  realm.greetGame = [](Peer& p) { p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(0)); };
  realm.on(CONNECT_SUCCESS, identified);
  realm.on(LOGIN, login);
  realm.on(CHARACTER_LIST, sendCharacters);
  realm.on(CHARACTER_SELECT, selectCharacter);
  realm.on(CHANNEL_LIST, sendChannels);
  realm.on(CHANNEL_SELECT, moveToChannel);
  realm.on(SERVER_MOVE_AUTH, moved);
  realm.on(PING, [](Peer& p, InPacket& in) { p.send(OutPacket(PING).AddFloat(in.GetFloat())); });
  realm.on(LOGOUT, [](Peer& p, InPacket& in) { p.send(OutPacket(LOGOUT).AddUInt8(in.GetUInt8()).AddUInt8(0)); });
}
