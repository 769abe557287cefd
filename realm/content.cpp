// The account service, and the content bundles with their catalogue.
#include <fstream>

#include "realm/realm.h"

namespace {
WebAnswer addresses(const Realm& realm) {
  return {200, str(R"({"user_ip":"127.0.0.1","user_country":"GB","connect_ip":"127.0.0.1","is_apple_test":false,"servers":[],"connect_port":)", realm.connectPort, "}"),
          "application/json"};
}

WebAnswer bundle(const Realm& realm, const WebRequest& request) {
  std::string name = std::filesystem::path(request.path).filename().string();  // nothing outside the folder
  std::ifstream file(realm.bundles / name, std::ios::binary);
  if (realm.bundles.empty() || !file) return {404, "no such bundle"};
  return {200, std::string(std::istreambuf_iterator<char>(file), {}), "application/octet-stream"};
}

OutPacket catalogue(const Realm& realm) {
  OutPacket packet(PacketCodeCSS::UPDATE_BUNDLES);
  std::vector<std::filesystem::directory_entry> files;
  if (!realm.bundles.empty())
    for (auto& file : std::filesystem::directory_iterator(realm.bundles))
      if (file.is_regular_file()) files.push_back(file);
  packet.AddUInt8(0).AddString(realm.httpAddress("/bundles/")).AddInt32(i32(files.size()));
  for (auto& file : files) {
    auto changed = file.last_write_time().time_since_epoch().count();
    packet.AddString(file.path().filename().string()).AddUInt32(u32(file.file_size())).AddString(str(i64(changed), "-", file.file_size()));
  }
  return packet.AddBool(false).AddBool(false).AddBool(false).AddBool(false);  // account features
}
}  // namespace

void addContent(Realm& realm) {
  realm.onHttp("/api/cs", [&](const WebRequest&) { return addresses(realm); });
  realm.onHttp("/bundles/", [&](const WebRequest& request) { return bundle(realm, request); });
  realm.on(PacketCodeCSS::UPDATE_BUNDLES, [](Peer& p, InPacket&) { p.send(catalogue(p.realm)); });
}
