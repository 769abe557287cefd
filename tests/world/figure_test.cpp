// What units look like: body parts, gear and its glow, with the content as it is shipped.
#include "client/start.h"
#include "data/utilities.h"
#include "engine/animation/bone_anchor.h"
#include "tests/fixture.h"
#include "world/equipment.h"
#include "world/world_player.h"

namespace {
using enum EquipmentType::Slot;
constexpr u16 id(u16 group, u16 index) { return u16(group * 512 + index); }
constexpr u8 kExcellent = 32, kAncient = 64;

struct FigureTest : ClientTest {
  FigureTest() {
    setenv("BUNDLES", PACKED, 1);
    openBuiltIn();
    loadData();
  }
  WorldPlayer& figure(u8 classNumber, const std::vector<EquipmentData>& worn = {}) {
    auto* p = WorldPlayer::CreatePreview(u8(classNumber << 4), worn);
    if (!p) throw std::runtime_error("no figure");
    p->object->setActive(true);
    frames(3);
    return *p;
  }
  std::set<std::string> meshes(WorldPlayer& p) {
    std::vector<MeshRenderer*> all;
    p.object->all(all);
    std::set<std::string> names;
    for (auto* r : all)
      if (r->mesh) names.insert(r->mesh->name);
    return names;
  }
};

TEST_F(FigureTest, IsDressedInItsClassAndItsGear) {
  auto& p = figure(1, {{WEAPON_01, id(0, 3)}, {HELM, id(7, 1)}});
  EXPECT_EQ(meshes(p), (std::set<std::string>{"BeltLamp", "Base_Armor_Male_1", "Base_Pant_Male_1", "Base_Glove_Male_1",
                                              "Base_Boot_Male_1", "Helm_Male_1", "FerrymansBlade"}));
}
}  // namespace
