// Before the world: handshake, the list of servers, links, exception reports.
#include <fstream>

#include "realm/realm.h"

using enum PacketCodeCSS;

namespace {
void greet(Peer& p) {  // shortest and longest account name, password and mail address
  p.send(OutPacket(CONNECT_SUCCESS).AddInt32(4).AddInt32(16).AddInt32(4).AddInt32(20).AddInt32(6).AddInt32(64));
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
  realm.on(CONNECT_SUCCESS, [](Peer& p, InPacket& in) {  // the client's side of the handshake
    in.GetBool(), in.GetString(), in.GetUInt32();
    for (i32 facts = 5; facts > 0; --facts) in.GetString();  // of the device
    p.language = in.GetString();
    p.send(OutPacket(IN_APP_UPDATE));
  });
  realm.on(SERVER_LIST, sendServers);
  realm.on(EXTERNAL_URL_LINKS, [](Peer& p, InPacket&) {
    OutPacket links(EXTERNAL_URL_LINKS);
    for (auto page : {"privacy", "terms", "community", "ranking"}) links.AddString(p.realm.httpAddress(str("/pages/", page)));
    p.send(links);
  });
  realm.on(DEEPLINK_METRICS_LOGIN,
           [](Peer& p, InPacket&) { p.send(OutPacket(DEEPLINK_METRICS_LOGIN).AddBool(true).AddBool(false).AddString("")); });
  realm.on(CHARACTER_NAME_RANDOM_GENERATOR, [](Peer& p, InPacket&) {
    static constexpr const char* names[] = {"Sorrel", "Teasel", "Bracken", "Campion", "Sedge", "Vetch"};
    static size_t next = 0;
    p.send(OutPacket(CHARACTER_NAME_RANDOM_GENERATOR).AddString(names[next++ % std::size(names)]));
  });
  realm.on(ANNOUNCEMENT_REQUEST, [](Peer& p, InPacket& in) {  // beside the list of characters: each evening's once
    constexpr u8 characters = 2;
    auto& news = p.realm.state.announcements;
    if (in.GetUInt8() != characters || !p.account || std::exchange(p.account->isInformed, true) || news.empty()) return;
    OutPacket list(ANNOUNCEMENT_DATA);
    list.AddUInt8(u8(news.size()));
    for (size_t i = 0; i < news.size(); ++i) list.AddUInt32(u32(i + 1)).AddString(p.realm.httpAddress(str("/news/", i)));
    p.send(list);
  });
  realm.onHttp("/news/", [&realm](const WebRequest& r) {
    auto& news = realm.state.announcements;
    size_t i = news.size();
    parse(sv(r.path).substr(6), i);
    std::ifstream in(i < news.size() ? news[i] : "", std::ios::binary);
    return in ? WebAnswer{200, {std::istreambuf_iterator<char>(in), {}}, "image/jpeg"} : WebAnswer{404, "no such news"};
  });
  realm.on(EXCEPTION, [](Peer& p, InPacket& in) {
    std::string what = in.GetString(), data = in.GetString();
    p.realm.exceptions.push_back(data.empty() ? what : what + "\n" + data);
    log(Log::Warning, "the client reports ", p.realm.exceptions.back());
  });
}
