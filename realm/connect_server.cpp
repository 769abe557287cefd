// Before the world: handshake, accounts, the list of servers, exception reports.
#include "realm/realm.h"

using enum PacketCodeCSS;

namespace {
void greet(Peer& p) {  // shortest and longest account name, password and mail address
  p.send(OutPacket(CONNECT_SUCCESS).AddInt32(4).AddInt32(16).AddInt32(4).AddInt32(20).AddInt32(6).AddInt32(64));
}

void answerLogin(Peer& p, PacketCodeCSS code, const std::string& name, const std::string& password) {
  p.account = p.realm.state.account(name, password);
  if (!p.account) return p.send(OutPacket(code).AddUInt8(1).AddInt32(34));  // the text that says so
  p.account->token = str("token-", p.account->id, "-", ++p.account->logins);
  p.send(OutPacket(code)
             .AddUInt8(0)
             .AddUInt32(p.account->id)
             .AddString(str("account-", p.account->id))
             .AddBool(true)
              .AddString(p.account->token)
             .AddString(name)
             .AddString(password));
}

void sendServers(Peer& p, InPacket&) {
  OutPacket list(SERVER_LIST);
  auto& groups = p.realm.state.groups;
  list.AddUInt8(u8(groups.size()));
  for (auto& group : groups) {
    list.AddUInt8(group.id).AddString(group.name).AddBool(group.daysLeft > 0).AddInt32(group.daysLeft).AddString("E0A458");
    list.AddUInt8(u8(group.channels.size()));
    for (auto& c : group.channels)
      list.AddUInt8(c.id).AddString("127.0.0.1").AddUInt16(c.port).AddString(c.name).AddUInt32(1).AddUInt8(c.type);
  }
  i32 count = 0;
  OutPacket mirrors(SERVER_LIST);
  for (auto& group : groups)
    for (auto& c : group.channels)
      for (size_t i = 0; i < c.mirrors.size(); ++i, ++count)
        mirrors.AddUInt16(c.id)
            .AddUInt32(u32(i + 1))
            .AddString(c.mirrors[i])
            .AddString("127.0.0.1")
            .AddUInt16(c.mirrorPorts[i])
            .AddBool(i == 0);
  p.send(list.AddInt32(count).AddArray(mirrors.Payload()));
}
}  // namespace

void addConnectServer(Realm& realm) {
  realm.greetConnect = greet;
  realm.on(CONNECT_SUCCESS, [](Peer& p, InPacket&) { p.send(OutPacket(IN_APP_UPDATE)); });  // the client's side of the handshake
  realm.on(NORMAL_LOGIN, [](Peer& p, InPacket& in) {
    std::string name = in.GetString(), password = in.GetString();
    answerLogin(p, NORMAL_LOGIN, name, password);
  });
  realm.on(SOCIAL_LOGIN, [](Peer& p, InPacket& in) {
    u8 provider = in.GetUInt8();
    answerLogin(p, SOCIAL_LOGIN, str("social-", provider, "-", in.GetString()), "");
  });
  realm.on(SERVER_LIST, sendServers);
  realm.on(EXCEPTION, [](Peer& p, InPacket& in) {
    std::string what = in.GetString(), data = in.GetString();
    p.realm.exceptions.push_back(data.empty() ? what : what + "\n" + data);
  });
}
