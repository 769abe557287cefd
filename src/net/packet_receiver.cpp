#include "net/packet_receiver.h"

#include "assets/scene_loader.h"
#include "data/defines.h"
#include "net/logger.h"

namespace {
struct Place {
  void (*handler)(InPacket&);
  PacketRows::Scene scene;
  const char* file;
};
constinit std::array<Place, 1024> places{};  // by opcode; there before any list registers

void ignored(InPacket&) {}
}  // namespace

PacketRows::List::List(Scene scene, const char* file, std::initializer_list<Row> rows) {
  for (auto [code, handler] : rows) {
    if (size_t(code) >= places.size())
      throw std::logic_error(str(CodeName(code), " in ", file, " must be below ", places.size()));
    auto& place = places[size_t(code)];
    if (place.handler) throw std::logic_error(str(CodeName(code), " has two handlers, in ", place.file, " and ", file));
    place = {handler, scene, file};
  }
}

bool PacketReceiver::HasRow(PacketCode code) { return size_t(code) < places.size() && places[size_t(code)].handler; }
PacketReceiver& PacketReceiver::Get() { return the<PacketReceiver>(); }

bool PacketReceiver::ReceivePacket(InPacket& packet) {
  auto code = PacketCode(packet.Code());
  try {
    if (HasRow(code)) {
      const Place& place = places[size_t(code)];
      if (place.scene == PacketRows::Always || SceneLoader::IsGameplay()) place.handler(packet);
      return true;
    }
    return Get()._callback.call(packet);
  } catch (...) {
    Logger::LogException(CodeName(code), true);
    return true;
  }
}

void PacketReceiver::HandleItemDefines(InPacket& packet) {
  auto& limits = the<ItemDefine>();
  limits.MAX_HARMONY_BONUS = packet.GetUInt8();
  limits.MAX_OPTION = packet.GetUInt8();
  limits.MAX_LEVEL = packet.GetUInt8();
  limits.ClassicHarmony = packet.GetBool();
}

PACKETS(Always, {ITEM_DEFINES, PacketReceiver::HandleItemDefines},
        // Servers send these, and players see nothing of them.
        {ADMIN_ATTACK_AREA, ignored}, {CASTLE_SIEGE_HUNT_ENABLED, ignored}, {CASTLE_SIEGE_HUNT_NPC, ignored},
        {CASTLE_SIEGE_MESSAGE, ignored}, {ENHANCEMENT_TREE_ADD, ignored}, {ENHANCEMENT_TREE_LIST, ignored},
        {ENHANCEMENT_TREE_RANK, ignored}, {LIVE_GAME_SETTINGS, ignored}, {MOUNT, ignored}, {MOUNT_STATE, ignored},
        {OSTRA_WAR_ENTER, ignored}, {PARTY_ITEM_LOOT, ignored}, {PET_LEVEL_UP, ignored}, {PK_SCORE, ignored},
        {TESTING_DAMAGE, ignored}, {WORLD_ENVIRONMENT, ignored})
