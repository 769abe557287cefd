// People in the world: what they cost before anything is drawn.
#include "benchmarks/bench.h"
#include "client/start.h"
#include "engine/core/frame.h"
#include "units/world_player.h"

namespace {
struct Crowd {
  Client client;
  std::vector<WorldPlayer*> all;
  Crowd() {
    openBuiltIn();
    loadData();
    for (int i = 0; i < 100; ++i) {
      std::vector<EquipmentData> worn{{EquipmentType::WEAPON_01, 3, 13}, {EquipmentType::WINGS, 12 * 512 + 1, 9}};
      for (u16 part = 0; part < 5; ++part) worn.push_back({u8(2 + part), u16((7 + part) * 512 + 1), 11});
      all.push_back(WorldPlayer::CreatePreview(u8(i % 14 << 4), worn));
      all.back()->object->setPosition({f32(i % 10), 0, f32(i / 10)});
      all.back()->object->setActive(true);
    }
    for (int i = 0; i < 40; ++i) the<Frame>().run(1 / 60.0);
  }
};

FIGURE("units", "100 players in whole gear, a frame without drawing", "ms", 1.0) {
  auto crowd = std::make_shared<Crowd>();
  return [crowd] { the<Frame>().run(1 / 60.0); };
}
FIGURE("units", "100 players choose their animation", "ms", 0.1) {
  auto crowd = std::make_shared<Crowd>();
  return [crowd] {
    for (auto* p : crowd->all) p->UpdateAnimationState();
  };
}
}  // namespace
