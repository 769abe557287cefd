// What is seen of a player follows from what he is and wears, not from what he, or whoever had his parts before, was and wore.
#include <random>

#include "data/database.h"
#include "data/utilities.h"
#include "engine/render/draw_list.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "tests/units/in_world.h"

namespace {
constexpr u16 kNone = 0xFFFF;
constexpr i32 kSlots = 9;

struct Looks {  // as the server knows them
  i32 classByte = 0x11, pkLevel = 3;
  std::map<i32, std::string> gear;  // by slot: id and attributes
  u16 mount = kNone, skin = kNone;
};

struct HistoryTest : InWorldTest {
  std::minstd_rand dice{1};
  std::vector<u16> items[kSlots], mounts;
  std::map<u32, std::string> told;  // of each player, so far

  HistoryTest() {
    for (auto& item : DatabaseManager::GetItemInfos()) {
      if (item.Slot >= 0 && item.Slot < kSlots) items[item.Slot].push_back(item.ID);
      if (item.Slot == EquipmentType::MOUNT) mounts.push_back(item.ID);
    }
    enter(0, 50.5f, 50.5f);
  }
  i32 any(size_t sides) { return i32((dice() >> 8) % sides); }
  template <class V>
  auto oneOf(const V& v) {
    return v[size_t(any(std::size(v)))];
  }

  void tell(sv code, u32 who, const std::string& what) {
    const std::string line = str(code, " u32 ", who, what);
    told[who] += line + "\n";
    game(line);
  }
  void arrives(u32 who, const Looks& l) {
    tell("VIEWPORT_PLAYER", who,
         str(" f32 52 52 90 u8 80 i16 42 u8 0 u16 0 u8 ", l.classByte, " ", l.pkLevel, " str \"Tam\" f32 5 u8 0 str \"\" \"\""));
    std::string worn = " u8 0";
    for (auto& [slot, item] : l.gear) worn += str(" u8 ", slot, item);
    tell("EQUIPMENT_ITEMS", who, worn);
    if (l.mount != kNone) tell("MOUNT_VIEWPORT", who, str(" u16 ", l.mount));
    if (l.skin != kNone) tell("SKIN", who, str(" u16 ", l.skin));
  }
  void changes(u32 who, Looks& l) {
    const i32 slot = any(kSlots);
    switch (any(9)) {
      case 0: return tell("SKIN", who, str(" u16 ", l.skin = l.skin == kNone ? oneOf(std::array<u16, 3>{2, 5, 11}) : kNone));
      case 1: return tell("MOUNT_VIEWPORT", who, str(" u16 ", l.mount = l.mount == kNone ? oneOf(mounts) : kNone));
      case 2: return tell("PK_STATUS", who, str(" u8 ", l.pkLevel = any(7)));
      case 3: return tell("VIEWPORT_CLASS", who, str(" u8 ", l.classByte = any(14) << 4 | 1, " 0"));
      case 4:  // a blow, or one with a weapon that flies
        return tell("ATTACK", who, str(" u8 1 u16 ", oneOf(std::array{0, 41, 42}), " u32 ", who, " f32 52 52 90 u32 0"));
      case 5:
      case 6: l.gear.erase(slot); return tell("EQUIPMENT_ITEM_REMOVE", who, str(" u8 0 ", slot));
      default:
        l.gear[slot] = str(" u16 ", oneOf(items[slot]), " u8 ", oneOf(std::array{0, 7, 15, 15 | 32, 13 | 64}));
        tell("EQUIPMENT_ITEM_UPDATE", who, str(" u8 0 ", slot, l.gear[slot]));
    }
  }
  static std::multiset<std::string> seen(u32 who) {
    auto* player = ViewportManager::FindPlayer(who);
    DrawList list;
    std::multiset<std::string> parts;
    for (auto* r : std::vector(the<Renderers>().all())) {
      if (r->object->above<WorldPlayer>() != player) continue;
      r->draw(list);
      const std::string on = " on " + r->object->parent()->name;
      if (auto* dust = dynamic_cast<ParticleSystem*>(r); dust && dust->looping)
        parts.insert(str("dust ", dust->startColor.rgba(), on));
      auto* m = dynamic_cast<MeshRenderer*>(r);
      if (!m || !m->mesh) continue;
      auto* skinned = dynamic_cast<SkinnedRenderer*>(m);
      const bool moves = !skinned || !skinned->pose || skinned->pose->object->above<WorldPlayer>() == player;
      const auto value = [&](auto id) { return m->material() ? m->material()->get<i32>(id) : 0; };
      parts.insert(str(m->mesh->name, on, " +", value(ShaderProperty::Level), " ", value(ShaderProperty::IsExcellent),
                       value(ShaderProperty::IsAncient), moves ? "" : " moved by somebody else"));
    }
    return parts;
  }
};

TEST_F(HistoryTest, ChangesNoLooks) {
  constexpr u32 kFirst = 500, kTwin = 600;
  std::map<u32, Looks> there;
  for (u32 who = kFirst; who < kFirst + 4; ++who) arrives(who, there[who]);
  for (i32 round = 0; round < 400; ++round) {
    for (auto& [who, looks] : there) {
      for (i32 n = any(5); n > 0; --n) changes(who, looks);
      if (any(3)) frames(any(5));
    }
    const u32 who = kFirst + u32(any(there.size()));
    arrives(kTwin, there[who]);
    frames(120);  // whatever flies has come back
    ASSERT_EQ(seen(who), seen(kTwin)) << "after\n" << told[who];
    game(str("VIEWPORT_REMOVE u8 0 u32 ", kTwin));
    if (any(2)) continue;
    game(str("VIEWPORT_REMOVE u8 0 u32 ", who));
    told[who].clear();
    arrives(who, there[who]);
  }
}
}  // namespace
