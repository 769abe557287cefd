// Ways to better an item that draw something new for it, raise it by one, or make another item of it. What each asks for stands
// in content/realm/upgrades.tsv.
#include "items/item_kind.h"
#include "net/chained_flags.h"
#include "realm/costs.h"

using enum PacketCode;
using enum Costs::Result;
using Flag = ItemChainedFlag;

namespace {
constexpr u8 kHighestLevel = 15, kHighestBonus = 5;

bool isMasterwork(const ItemFacts& f) {
  using K = ItemKind1;
  return f.kind == K::MASTERY_WEAPON || f.kind == K::MASTERY_ARMOR || f.kind == K::MASTERY_BOOTS ||
         f.kind == K::MASTERY_ARM_GUARD;
}
bool takesHarmony(const ItemFacts& f) {
  const bool isShot = f.family == ItemKind2::ARROW || f.family == ItemKind2::BOLT;
  return !isShot && (f.kind == ItemKind1::WEAPON || f.kind == ItemKind1::ARMOR || isMasterwork(f));
}
const NewForm* newFormOf(u16 id) {
  auto& all = RealmTables::Get().newForms;
  auto form = std::ranges::find(all, id, &NewForm::from);
  return form == all.end() ? nullptr : &*form;
}
u8 drawExcellent(u8 possible) {  // two of them
  for (u8 drawn = possible;; drawn &= u8(~(1 << roll(0, 5))))
    if (std::popcount(drawn) <= 2) return drawn;
}

// ---- what becomes of it
void drawHarmony(const ItemFacts& f, RealmItem& i) {  // two of those for such a thing
  const i32 kinds = f.family == ItemKind2::BOOK ? 2 : 3, first = roll(0, kinds - 1);
  constexpr i32 kGrades = 4;
  i.options.harmony = {{u8(1 + first), u8(roll(0, kGrades - 1))}, {u8(1 + (first + 1) % kinds), u8(roll(0, kGrades - 1))}};
  i.options.harmonyBonus = 0;
}
void raiseElements(const ItemFacts&, RealmItem& i) {  // the last step takes them off
  constexpr u8 kHighest = 15, kGroups = 3;
  auto& o = i.options;
  if (o.elemental.empty())
    for (u8 group = 0; group < kGroups; ++group) o.elemental.push_back(u8(1 + 2 * group + roll(0, 1)));
  else if (o.elementalLevel < kHighest) return void(++o.elementalLevel);
  else o.elemental.clear();
  o.elementalLevel = 0;
}
void drawMastery(const ItemFacts& f, RealmItem& i) {
  constexpr u8 kFirstOfArmour = 1, kFirstOfWeapons = 4;
  i.options.mastery = u8((f.kind == ItemKind1::MASTERY_WEAPON ? kFirstOfWeapons : kFirstOfArmour) + roll(0, 2));
}
void takeNewForm(const ItemFacts&, RealmItem& i) {
  auto& form = *newFormOf(i.id);
  i.id = form.to;
  if (form.luck) i.luck = u8(roll(0, 1));
  if (form.excellent) i.excellent = drawExcellent(form.excellent);
  i.durability = RealmTables::Get().item(i.id)->greatestDurability(i);
}
void drawExcellence(const ItemFacts&, RealmItem& i) { i.luck = u8(roll(0, 1)), i.excellent = drawExcellent(63); }
void raiseLevel(const ItemFacts&, RealmItem& i) { setLevel(i, i.level + 1); }

// ---- the ways
enum Mode : u8 { kNoHarmony, kLowBonus, kHighBonus, kHarmony = 255 };  // several ways share a question about harmony
enum Answer : u8 { kRate, kRateAndPrice, kPriceAndRate, kItemFirst };
struct Way {
  const char* costs;
  PacketCode question, action;
  Answer answer;
  bool tellsCodeFirst, tellsFew;  // few: of the reasons to refuse
  u32 flag;
  bool (*takes)(const ItemFacts&);   // such things at all
  bool (*isOpen)(const RealmItem&);  // there is more to gain
  void (*improve)(const ItemFacts&, RealmItem&);
  Mode mode = kNoHarmony;
};
bool isAlways(const RealmItem&) { return true; }
bool canRise(const RealmItem& i) { return i.level < kHighestLevel; }
bool isMount(const ItemFacts& f) { return f.family == ItemKind2::GUARDIAN_MOUNT; }
bool hasHarmony(const RealmItem& i) { return !i.options.harmony.empty(); }
bool canHaveBonus(const RealmItem& i) { return hasHarmony(i) && i.options.harmonyBonus < kHighestBonus; }
void raiseBonus(const ItemFacts&, RealmItem& i) { ++i.options.harmonyBonus; }

const Way kWays[] = {
    {"pvp", ITEM_PVP_UPGRADE_REQUIREMENTS, ITEM_PVP_UPGRADE, kPriceAndRate, true, false, Flag::UPGRADE_PVP,
     [](auto& f) { return std::ranges::find(RealmTables::Get().pvpItems, f.id) != RealmTables::Get().pvpItems.end(); },
     [](auto& i) { return !i.options.pvp; }, [](auto&, auto& i) { i.options.pvp = true; }},
    {"new form", ITEM_UPGRADE_REQUIREMENTS, ITEM_UPGRADE, kItemFirst, true, false, Flag::UPGRADE_ID,
     [](auto& f) { return newFormOf(f.id) != nullptr; }, isAlways, takeNewForm},
    {"excellence", ITEM_MYS_UPGRADE_REQUIREMENTS, ITEM_MYS_UPGRADE, kRate, true, true, Flag::UPGRADE_MYSTERIOUS_STONE,
     [](auto& f) { return f.isGear(); }, [](auto& i) { return i.excellent != 0; }, drawExcellence},
    {"mastery", ITEM_MASTERY_UPGRADE_REQUIREMENTS, ITEM_MASTERY_UPGRADE, kRate, false, true, Flag::UPGRADE_MASTERY, isMasterwork,
     isAlways, drawMastery},
    {"elements", ITEM_WINGS_ELEMENTAL_UPGRADE_REQUIREMENTS, ITEM_WINGS_ELEMENTAL_UPGRADE, kRate, false, true,
     Flag::UPGRADE_WINGS_ELEMENTAL, [](auto& f) { return f.kind == ItemKind1::WINGS; }, isAlways, raiseElements},
    {"mount", UPGRADE_GUARDIAN_LEVEL_REQUIREMENTS, UPGRADE_GUARDIAN_LEVEL, kRateAndPrice, false, false,
     Flag::UPGRADE_GUARDIAN_LEVEL, isMount, canRise, raiseLevel},
    {"elite", UPGRADE_GUARDIAN_ELITE_REQUIREMENTS, UPGRADE_GUARDIAN_ELITE, kRateAndPrice, false, false,
     Flag::UPGRADE_GUARDIAN_ELITE, isMount, [](auto& i) { return !i.mountOptions.empty(); },
     [](auto&, auto& i) { i.options.elite = u8(roll(1, 2)); }},
    {"earring", UPGRADE_EARRING_LEVEL_REQUIREMENTS, UPGRADE_EARRING_LEVEL, kRateAndPrice, false, false,
     Flag::UPGRADE_EARRING_LEVEL, [](auto& f) { return f.family == ItemKind2::EARRING; }, canRise, raiseLevel},
    {"harmony", HARMONY_ENHANCED_REQUIREMENTS, HARMONY_ENHANCED_ADD, kRateAndPrice, false, false, Flag::UPGRADE_HARMONY,
     takesHarmony, isAlways, drawHarmony, kHarmony},
    {"harmony off", HARMONY_ENHANCED_REQUIREMENTS, HARMONY_ENHANCED_REMOVE, kRateAndPrice, false, false, Flag::UPGRADE_HARMONY,
     takesHarmony, hasHarmony, [](auto&, auto& i) { i.options.harmony.clear(), i.options.harmonyBonus = 0; }},
    {"high bonus", HARMONY_ENHANCED_REQUIREMENTS, HARMONY_ENHANCED_BONUS, kRateAndPrice, false, false,
     Flag::UPGRADE_HARMONY_BONUS, takesHarmony, canHaveBonus, raiseBonus, kHighBonus},
    {"low bonus", HARMONY_ENHANCED_REQUIREMENTS, HARMONY_ENHANCED_BONUS, kRateAndPrice, false, false, Flag::UPGRADE_HARMONY_BONUS,
     takesHarmony, canHaveBonus, raiseBonus, kLowBonus},
};
const Way* wayOf(PacketCode Way::* role, PacketCode code, Mode mode = kNoHarmony) {
  auto way = std::ranges::find_if(kWays, [=](auto& w) { return w.*role == code && w.mode == mode; });
  return way == std::end(kWays) ? nullptr : way;
}
Costs costsOf(const Way& way, const RealmItem& i) {
  auto& all = RealmTables::Get().upgrades;
  auto facts = std::ranges::find(all, way.costs, &UpgradeFacts::way);
  if (facts == all.end()) throw std::runtime_error(str("realm/upgrades.tsv has no \"", way.costs, "\""));
  const i32 steps = way.flag == Flag::UPGRADE_WINGS_ELEMENTAL ? i.options.elementalLevel
                    : way.flag == Flag::UPGRADE_HARMONY_BONUS ? i.options.harmonyBonus
                                                              : i.level;
  return {facts->gold, u8(std::max(facts->chance - facts->lessALevel * steps, 10)), facts->things, facts->points};
}

// ---- questions and actions
OutPacket& addForm(OutPacket& answer, RealmItem i) {  // what it would be, as far as that is known
  constexpr u8 kPossibly = 255;
  if (auto* form = newFormOf(i.id)) {
    i.id = form->to;
    if (form->luck) i.luck = kPossibly;
    if (form->excellent) i.excellent = form->excellent;
    i.durability = RealmTables::Get().item(i.id)->greatestDurability(i);
  }
  return addRecord(answer, i);
}
void tellCosts(Peer& p, InPacket& in) {
  const auto code = PacketCode(in.Code());
  const Place at(in);
  const Way* way = wayOf(&Way::question, code, code == HARMONY_ENHANCED_REQUIREMENTS ? Mode(in.GetUInt8()) : kNoHarmony);
  auto* i = at.item(p);
  if (!way || !i) return;
  const Costs costs = costsOf(*way, *i);
  const Answer form = way->answer;
  OutPacket answer(code);
  if (form == kItemFirst) addForm(answer, *i);
  if (form == kPriceAndRate || form == kItemFirst) answer.AddInt64(costs.gold);
  answer.AddUInt8(costs.chance).AddInt32(costs.points).AddBool(isFull(p));
  if (form == kRateAndPrice) answer.AddInt64(costs.gold);
  if (form == kItemFirst) answer.AddBool(true);  // it can't be undone
  p.send(addThings(answer, costs));
}
u8 attempt(Peer& p, const Way& way, const Place& at) {
  constexpr i32 kThreeDays = 3 * 86400;
  auto* i = at.item(p);
  auto* facts = i ? RealmTables::Get().item(i->id) : nullptr;
  if (!facts) return kGone;
  if (const u8 refusal = refusalFor(i)) return refusal;
  if (!way.takes(*facts)) return kWrongItem;
  if (!way.isOpen(*i)) return kHighest;
  const u8 result = costsOf(way, *i).pay(p);
  if (result == kDone) {
    way.improve(*facts, *i);
    countDeed(p, Deed::Upgrade);
    i->returnPrice = 0;  // no shop takes it back now
  }
  if (result == kFailed && way.flag == Flag::UPGRADE_ID && facts->kind == ItemKind1::WINGS) i->broken = kThreeDays;
  if (result <= kFailed) showItem(p, at.storage, at.slot);
  return result;
}
void improve(Peer& p, InPacket& in) {
  const auto code = PacketCode(in.Code());
  const Place at(in);
  const Mode mode = code == HARMONY_ENHANCED_ADD     ? kHarmony
                    : code != HARMONY_ENHANCED_BONUS ? kNoHarmony
                    : in.GetBool()                   ? kHighBonus
                                                     : kLowBonus;
  const Way& way = *wayOf(&Way::action, code, mode);
  u8 result = attempt(p, way, at);
  if (way.tellsFew && result == kHighest) result = kWrongItem;
  if (way.tellsFew && (result == kTooExpensive || result == kNoMaterials)) result = kImpossible;
  OutPacket answer(code);
  if (way.tellsCodeFirst) answer.AddUInt8(result).AddUInt8(at.storage).AddUInt8(at.slot);
  else answer.AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(result);
  if (result == kDone) answer.AddBool(isFull(p));
  p.send(answer);
}
}  // namespace

void allowUpgrades(ChainedFlags& flags, const RealmItem& i) {
  auto* facts = RealmTables::Get().item(i.id);
  if (!facts) return;
  for (auto& way : kWays)
    if (way.takes(*facts) && way.isOpen(i)) flags.Add(Flag::UPGRADE_AVAILABLE), flags.Add(way.flag);
}
void addImprovements(Realm& realm) {
  for (auto& way : kWays) realm.on(way.question, tellCosts), realm.on(way.action, improve);
}
