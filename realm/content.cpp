// The account service, and the content bundles with their catalogue.
#include <fstream>

#include "realm/realm.h"

namespace {
WebAnswer addresses(const Realm& realm) {
  return {
      200,
      str(R"({"user_ip":"127.0.0.1","user_country":"GB","connect_ip":"127.0.0.1","is_apple_test":false,"servers":[],"connect_port":)",
          realm.connectPort, "}"),
      "application/json"};
}

std::string content(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

WebAnswer bundle(const Realm& realm, const WebRequest& request) {
  std::string name = std::filesystem::path(request.path).filename().string();  // nothing outside the folder
  auto file = realm.bundles / name;
  std::error_code ignored;  // names may be too long
  if (realm.bundles.empty() || !std::filesystem::is_regular_file(file, ignored)) return {404, "no such bundle"};
  return {200, content(file), "application/octet-stream"};
}

OutPacket catalogue(const Realm& realm) {
  std::vector<std::filesystem::path> files;
  if (!realm.bundles.empty())
    for (auto& file : std::filesystem::directory_iterator(realm.bundles))
      if (file.is_regular_file()) files.push_back(file);
  OutPacket packet(PacketCodeCSS::UPDATE_BUNDLES);
  packet.AddUInt8(0).AddString(realm.httpAddress("/bundles/")).AddInt32(i32(files.size()));
  for (auto& file : files) {
    std::string whole = content(file);
    packet.AddString(file.filename().string()).AddUInt32(u32(whole.size())).AddString(str(u64(std::hash<std::string>()(whole))));
  }
  auto& state = realm.state;
  return packet.AddBool(state.appleTest).AddBool(state.referrer).AddBool(state.registerCaptcha).AddBool(state.noServices);
}
}  // namespace

void addContent(Realm& realm) {
  realm.onHttp("/api/cs", [&](const WebRequest&) { return addresses(realm); });
  realm.onHttp("/bundles/", [&](const WebRequest& request) { return bundle(realm, request); });
  realm.on(PacketCodeCSS::UPDATE_BUNDLES, [](Peer& p, InPacket&) { p.send(catalogue(p.realm)); });
}
