// What is seen of somebody follows from what he is and wears, not from what he, or whoever had his parts before, was and wore.
#include <random>

#include "assets/asset_loader.h"
#include "assets/follow.h"
#include "character/character_manager.h"
#include "combat/class_companions.h"
#include "data/database.h"
#include "engine/animation/bone_anchor.h"
#include "engine/core/scene.h"
#include "engine/physics/collider.h"
#include "engine/render/draw_list.h"
#include "engine/render/renderer.h"
#include "tests/units/in_world.h"
#include "units/companions.h"
#include "units/decal_controller.h"
#include "units/equipment.h"
#include "units/name_plate.h"

namespace {
constexpr i32 kSlots = 9;
constexpr u32 kFirst = 500, kTwin = 610;

struct Looks {  // as the server knows them
  i32 classByte = 0x11, pkLevel = 3, pose = 0;
  std::map<i32, std::string> gear;  // by slot: id and attributes
  std::set<i32> buffs;
  std::map<std::string, std::string> rest;  // by packet: the last one
  bool isDead = false;
};
struct Beast {
  std::string record = " f32 1 u8 0 u16 2 u8 2 0 0 f32 3 u8 255 f32 0 0 0 u8 255 255";  // from its scale on
  std::set<i32> buffs;
  std::map<std::string, std::string> rest;
};

std::string rounded(Vec3 v) { return str(std::lround(v.x * 50), " ", std::lround(v.y * 50), " ", std::lround(v.z * 50), " "); }
std::string valueOf(const Field& f, Component& c) {  // of those that show something
  void* at = f.in(&c);
  if (f.kind->how == Kind::How::Asset) {
    auto* asset = dynamic_cast<Asset*>(static_cast<RawRef*>(at)->thing());
    return asset ? asset->name : "";
  }
  if (f.kind == kindOf<std::string>()) return *static_cast<std::string*>(at);
  if (f.kind == kindOf<f32>()) return rounded({*static_cast<f32*>(at), 0, 0});
  if (f.kind == kindOf<Vec3>()) return rounded(*static_cast<Vec3*>(at));
  std::string bytes;
  for (u32 i = 0; f.kind->how == Kind::How::Value && f.kind->plain && i < f.kind->size; ++i)
    bytes += str(i32(static_cast<u8*>(at)[i]), ".");
  return bytes;
}
std::string place(const SceneObject* o, const SceneObject* top) {
  constexpr sv kFolder = "Items/";  // copies of weapons have their names without it
  std::string path;
  for (; o && o != top; o = o->parent())
    path = str("/", sv(o->name).substr(o->name.starts_with(kFolder) ? kFolder.size() : 0), path);
  return path;
}

struct HistoryTest : InWorldTest {
  std::minstd_rand dice{1};
  std::vector<u16> items[kSlots];
  std::map<std::string, std::vector<std::string>> news{
      // whatever else can be told of a player; the last one takes it away
      {"SKIN", {" u16 2", " u16 5", " u16 11", " u16 65535"}},
      {"PVP", {" u8 1 1 str FF0000", " u8 1 1 str 00FF00", " u8 0 0"}},
      {"GUILD_VIEWPORT", {" u8 0 u32 5 u8 2 0 str \"\" u32 0", " u8 0 u32 6 u8 2 0 str Weir u32 9", " u8 1"}},
      {"TOURNAMENT_TEAM_VIEWPORT", {" str Red str #FF0000 u8 1", " str \"\" str #FFFFFF u8 1"}},
      {"VISUAL_EFFECT_VIEWPORT", {" u8 0 u16 1 u8 2 u16 1 u8 3 u16 1", " u8 0 u16 1 u8 0 u16 2 u8 1 u16 1", ""}},
      {"ELEMENTAL_ATTRIBUTE_VIEWPORT", {" u8 1", " u8 3"}},
      {"ATTACK_SPEED_VIEWPORT", {" i32 250", " i32 0"}},
      {"VIEWPORT_MOVEMENT_SPEED", {" f32 2", " f32 5"}},
      {"PET_VIEWPORT", {" u16 8192 u8 0", " u16 8194 u8 0", " u16 65535 u8 0"}},
      {"MOUNT_VIEWPORT", {" u16 65535"}}};
  std::map<u32, std::string> told;  // of each, so far
  AssetLoader& loader = *the<Scenes>().all<AssetLoader>().at(0);

  HistoryTest() {
    auto& mounts = news["MOUNT_VIEWPORT"];
    for (auto& item : DatabaseManager::GetItemInfos()) {
      if (item.Slot >= 0 && item.Slot < kSlots) items[item.Slot].push_back(item.ID);
      if (item.Slot == EquipmentType::MOUNT) mounts.insert(mounts.begin(), str(" u16 ", item.ID));
    }
    enter(0, 50.5f, 50.5f);
    game("GUILD_INFO u8 0 u32 5 str Lanternry u8 1");  // the other one's name is yet to come
  }
  i32 any(size_t sides) { return i32((dice() >> 8) % sides); }
  template <class V>
  auto oneOf(const V& v) {
    return *std::next(std::begin(v), any(std::size(v)));
  }
  void wait(i32 most) {
    for (i32 n = any(size_t(most)); n > 0; --n) {
      loader._assetLoadCount = u32(any(3));  // some models come late
      frames(1);
    }
  }
  void settle() {  // what flies has come back, and what is shown once is over
    loader._assetLoadCount = 32;
    frames(30), frames(80, 0.08);
  }

  void tell(sv code, u32 who, const std::string& what) {
    const std::string line = str(code, " u32 ", who, what);
    told[who] += line + "\n";
    game(line);
  }
  void leaves(u32 who) {
    game(str("VIEWPORT_REMOVE u8 0 u32 ", who));
    told[who].clear();
  }
  static std::string placeOf(u32 who) { return str(" f32 20.5 ", 20 + who % 20 * 11, ".5 90 u8 80 i16 42"); }  // nobody is near
  void record(u32 who, const Looks& l) {
    tell("VIEWPORT_PLAYER", who,
         str(placeOf(who), " u8 ", l.pose, " u16 0 u8 ", l.classByte, " ", l.pkLevel, " str Tam f32 5 u8 0 str \"\" \"\""));
    if (auto speed = l.rest.find("VIEWPORT_MOVEMENT_SPEED"); speed != l.rest.end()) tell(speed->first, who, speed->second);
  }
  template <class L>
  void others(u32 who, const L& l) {
    for (auto& [code, what] : l.rest) tell(code, who, what);
    std::string buffs = str(" u8 ", l.buffs.size());
    for (i32 id : l.buffs) buffs += str(" u16 ", id);
    tell("VIEWPORT_BUFF_LIST", who, buffs);
  }
  void arrives(u32 who, const Looks& l) {
    record(who, l);
    std::string worn = " u8 0";
    for (auto& [slot, item] : l.gear) worn += str(" u8 ", slot, item);
    tell("EQUIPMENT_ITEMS", who, worn);
    others(who, l);
    if (l.isDead) tell("DIE", who, " u32 0");
  }
  template <class L>
  void changeBuff(u32 who, L& l) {
    const i32 id = oneOf(std::array{5, 31, 73, 81, 86, 278, 306, 325, 365, 366, 367, 405, 409});
    const bool isOn = l.buffs.insert(id).second;
    if (!isOn) l.buffs.erase(id);
    tell("VIEWPORT_BUFF_UPDATE", who, str(" u16 ", id, " u8 ", i32(!isOn)));
  }
  void changes(u32 who, Looks& l) {
    const i32 slot = any(kSlots);
    if (std::exchange(l.isDead, false)) return record(who, l);
    const bool isRiding = l.rest.contains("MOUNT_VIEWPORT") && l.rest["MOUNT_VIEWPORT"] != news["MOUNT_VIEWPORT"].back();
    switch (any(16)) {
      case 0: l.isDead = true; return tell("DIE", who, " u32 0");
      case 1: return tell("PK_STATUS", who, str(" u8 ", l.pkLevel = any(7)));
      case 2: return tell("VIEWPORT_CLASS", who, str(" u8 ", l.classByte = any(14) << 4 | 1, " 0"));
      case 3:  // a blow, or one with a weapon that flies
        if (who == myIndex()) return;
        l.pose = 0;
        return tell("ATTACK", who, str(" u8 1 u16 ", oneOf(std::array{0, 41, 42}), " u32 ", who, " f32 52 52 90 u32 0"));
      case 4: return isRiding ? void() : tell("ACTION", who, str(" u16 ", l.pose = 2 + any(4), " f32 90 u32 0"));
      case 5:
      case 6: return changeBuff(who, l);
      case 7:
      case 8: l.gear.erase(slot); return tell("EQUIPMENT_ITEM_REMOVE", who, str(" u8 0 ", slot));
      case 9:
      case 10:
      case 11:
        l.gear[slot] = str(" u16 ", oneOf(items[slot]), " u8 ", oneOf(std::array{0, 7, 11, 15, 15 | 32, 13 | 64}));
        return tell("EQUIPMENT_ITEM_UPDATE", who, str(" u8 0 ", slot, l.gear[slot]));
    }
    auto [code, values] = oneOf(news);
    const std::string what = oneOf(values);
    if (code == "MOUNT_VIEWPORT" && (isRiding || what != values.back())) l.pose = 0;
    tell(code, who, l.rest[code] = what);
  }
  void changeSettings() {
    auto& shown = the<ViewportManager>();
    const i32 whose = any(3);
    switch (any(9)) {
      case 0: return shown.HandleFyrlDisplay(whose);
      case 1: return shown.HandleEquipmentDisplay(whose);
      case 2: return shown.HandleMountDisplay(whose);
      case 3: return shown.UpdateShadowStatus(whose);
      case 4: return shown.UpdateNameDisplayStatus(whose);
      case 5: return shown.UpdateHPDisplayStatus(whose);
      case 6: return the<VisualEffectManager>().UpdateVisualEffectStatus(whose);
      case 7: return EquipmentManager::UpdateVisualEffect(whose);
      default: shown.UpdatePlayerSoulDisplay(0), shown.UpdatePlayerSoulDisplay(100);
    }
  }

  static std::multiset<std::string> seen(u32 who) {
    if (!ViewportManager::FindUnit(who)) return {"nobody"};
    auto& unit = *ViewportManager::FindUnit(who);
    auto* player = unit.ToPlayer();
    DrawList list;
    for (auto* r : std::vector(the<Renderers>().all())) r->draw(list);
    std::multiset<std::string> parts;
    for (auto* c : the<Scenes>().all<Component>()) {
      SceneObject& o = *c->object;
      const bool isPart = o.isUnder(unit.object);
      const Vec3 way = o.position() - unit.Position();
      if (!c->isRunning() || (!isPart && std::max(std::abs(way.x), std::abs(way.z)) > 5))
        continue;  // pets and effects are beside it
      auto* follow = dynamic_cast<Follow*>(c);
      auto* renderer = dynamic_cast<Renderer*>(c);
      auto* animator = dynamic_cast<Animator*>(c);
      std::string s = str(place(&o, unit.object), " ", c->info->name, " ");
      if (s.starts_with("/map") || !(follow || renderer || animator || dynamic_cast<Collider*>(c))) continue;
      if (follow) s += "of " + place(follow->ToFollow.get(), unit.object);
      for (auto* info = c->info; info; info = classNamed(info->base))
        for (auto& f : info->fields) s += valueOf(f, *c) + " ";
      const bool pulses = o.above<DecalController>();
      for (size_t i = 0; renderer && !pulses && i < renderer->materialCount(); ++i)
        if (auto* m = renderer->material(i)) s += str(m->look(), " ");
      if (auto* skin = dynamic_cast<SkinnedRenderer*>(c);
          isPart && skin && skin->pose && !skin->pose->object->isUnder(unit.object))
        s += "moved by somebody else";
      if (o.parent() && o.parent()->get<BoneAnchor>())
        s += rounded(o.localPosition()) + rounded(o.localScale()) + rounded(o.localRotation() * Vec3{1, 2, 3});
      parts.insert(s);
    }
    parts.insert(str("does ", player ? unit.CurrentAction : 0, " at ", unit.GetAnimationSpeed(),
                     unit._isLoopAnimation ? " again and again" : ""));
    parts.insert(
        str("walks ", unit._movementSpeed, " sounds ", unit.GetMovementSound(), " rides ", unit.GetMountId(), unit.IsMount()));
    if (unit._name3D) parts.insert("named at " + rounded({0, unit._name3D->object->position().y, 0}));
    return parts;
  }
  void expectSame(const std::multiset<std::string>& one, const std::multiset<std::string>& other, const std::string& history) {
    std::vector<std::string> more, less;
    std::ranges::set_difference(one, other, std::back_inserter(more));
    std::ranges::set_difference(other, one, std::back_inserter(less));
    ASSERT_EQ(more, less) << "after\n" << history;
  }
};

TEST_F(HistoryTest, ChangesNoLooks) {
  std::map<u32, Looks> there;
  for (u32 who = kFirst; who < kFirst + 4; ++who) arrives(who, there[who]);
  for (i32 round = 0; round < 200 && !HasFatalFailure(); ++round) {
    for (auto& [who, looks] : there) {
      for (i32 n = any(6); n > 0; --n) changes(who, looks), wait(4);
      if (!any(8)) changeSettings();
    }
    const u32 who = kFirst + u32(any(there.size()));
    arrives(kTwin, there[who]);
    settle();
    expectSame(seen(who), seen(kTwin), told[who]);
    leaves(kTwin);
    if (any(2)) continue;
    leaves(who);
    arrives(who, there[who]);
  }
}

TEST_F(HistoryTest, NorDoTheyOnesOwn) {  // whoever lost the link begins anew
  Looks looks;
  const u32 me = myIndex();
  auto& user = the<UserManager>();
  const auto stand = [&] {
    user.X = 20.5f, user.Y = f32(20 + me % 20 * 11) + 0.5f, user.Direction = 90, user.PKLevel = u8(looks.pkLevel),
    user.Name = "Tam";
    the<CharacterManager>().SetClass(u8(looks.classByte));
    ViewportManager::CreateMe();
    ViewportManager::UpdateUnitOnWorldChange();
  };
  stand();
  arrives(me, looks);
  for (i32 round = 0; round < 60 && !HasFatalFailure(); ++round) {
    for (i32 n = any(8); n > 0; --n) {
      changes(me, looks), wait(4);
      if (!any(6)) {  // vanishes, and is seen again
        tell("ATTACK", me, str(" u8 1 u16 6 u32 ", me, " f32 52 52 90 u32 0"));
        wait(20);
        record(me, looks);
      }
      if (!any(6) || looks.isDead) looks.pose = 0, looks.isDead = false, stand();  // on his feet again, or elsewhere
    }
    settle();
    const auto before = seen(me);
    ViewportManager::RemoveAllUnits(true);
    stand();
    const std::string history = std::exchange(told[me], {});
    arrives(me, looks);
    settle();
    expectSame(before, seen(me), history);
  }
}

TEST_F(HistoryTest, NobodyHasAnythingOfWhoeverHadTheNumberBefore) {
  std::map<u32, Beast> there;
  const auto comes = [&](u32 who) {
    tell("VIEWPORT_CREATURE", who, placeOf(who) + there[who].record);
    others(who, there[who]);
  };
  for (i32 round = 0; round < 100 && !HasFatalFailure(); ++round) {
    for (u32 who = kFirst; who < kFirst + 4; ++who) {
      for (i32 n = any(4); n > 0; --n) changeBuff(who, there[who]), wait(4);
      if (any(2)) there[who].rest["ELEMENTAL_ATTRIBUTE_VIEWPORT"] = " u8 3";
      if (any(2)) there[who].rest["MOUNT_VIEWPORT"] = oneOf(news["MOUNT_VIEWPORT"]);
      comes(who), wait(4);
      if (any(2)) continue;
      tell("DIE", who, " u32 0"), wait(30);
      const std::string shapes[] = {"255 f32 0 0 0", "0 f32 0 1 0 i32 1 f32 0.5 2", "1 f32 0 1 0 0.7", "2 f32 0 1 0 1 2 1"};
      there[who] = {str(" f32 ", 1 + any(2), " u8 0 u16 ", oneOf(std::array{2, 5, 11, 14, 34, 216, 257, 372, 536, 707}), " u8 ",
                        oneOf(std::array{2, 4, 8}), " 0 ", any(2), " f32 3 u8 ", oneOf(shapes), " u8 255 255"),
                    {},
                    {}};
      comes(who);
    }
    const u32 who = kFirst + u32(any(there.size()));
    there[kTwin] = there[who], comes(kTwin), there.erase(kTwin);
    settle();
    expectSame(seen(who), seen(kTwin), told[who]);
    leaves(kTwin);
  }
}
}  // namespace
