#include "realm/tables.h"

#include "data/table_reader.h"
#include "engine/core/log.h"
#include "engine/core/unicode.h"
#include "engine/platform/preferences.h"
#include "items/equipment_slots.h"
#include "items/item.h"

namespace {
std::filesystem::path contentFolder() { return CONTENT_FOLDER; }
template <class Row, class Read>
void readRows(std::vector<Row>& rows, const std::string& file, Read read) {
  auto text = readWhole(contentFolder() / file);
  if (!text) throw std::runtime_error(str(file, " cannot be read"));
  FileReader all(FileReader::Text{std::move(*text)}, file);
  for (auto& line : all.Lines) {
    Row row;
    read(line, row);
    rows.push_back(std::move(row));
  }
}
bool allows(const std::vector<u8>& classes, u8 classByte) {
  const size_t base = classByte >> 4;
  return base < classes.size() && classes[base] && classes[base] <= stepOf(classByte);
}
}  // namespace

u8 stepOf(u8 classByte) { return classByte & 4 ? 4 : classByte & 2 ? 3 : classByte & 1 ? 2 : 1; }

bool ItemFacts::isFor(u8 classByte, i32 characterLevel) const {
  return characterLevel >= level && allows(classes, classByte) && !IsWithoutSlot(classByte >> 4, slot);
}
bool ItemFacts::goesTo(u8 equipmentSlot) const {
  enum : u8 { kSecondHand = 1, kRing = 10, kEarring = 14 };
  if (slot == 0 && equipmentSlot == kSecondHand) return !isTwoHanded;
  if (slot == kRing || slot == kEarring) return equipmentSlot == slot || equipmentSlot == slot + 1;
  return slot == equipmentSlot;
}
u16 ItemFacts::greatestDurability(const RealmItem& i) const {
  if (isPile || !durability || family == ItemKind2::PENTAGRAM || (slot < 0 && family != ItemKind2::FYRL)) return 0;
  return u16(Item::GreatestDurability(durability, i.level, i.excellent, i.ancient));
}
bool SkillFacts::isOf(u8 classByte) const { return allows(classes, classByte); }
f32 SkillFacts::width() const {
  enum : u8 { kPlace = 1 };
  return isAround ? f32(std::max(reach, 3)) : target == kPlace ? 2.5f : 0;
}
u8 SkillFacts::weapon() const {
  constexpr u8 kBow = 5;
  constexpr u16 shots[] = {24, 51, 52, 235, 727, 2023};
  return std::ranges::find(shots, id) == std::end(shots) ? 0 : kBow;
}

const RealmTables& RealmTables::Get() {
  static const RealmTables all;
  return all;
}
RealmTables::RealmTables() {
  constexpr size_t kClasses = 14;
  readRows(items, "database/tables/Item.tsv", [](LineReader& row, ItemFacts& i) {
    i32 most = 0, power = 0, defence = 0;
    i.classes.resize(kClasses);
    row >> ::item(i.id) >> skip(1) >> i.slot >> skip(1) >> i.kind >> i.family >> skip(1) >> i.isTwoHanded >> skip(1) >>
        i.durability;
    std::array<i32, 5> needed{};
    row >> i.level >> needed >> skip(1) >> most >> power >> skip(1) >> defence >> skip(8);
    for (u8& step : i.classes) row >> step;
    i.worth = std::max({most, power, defence});
    i.asksForStats = std::ranges::any_of(needed, [](i32 stat) { return stat > 0; });
  });
  std::vector<u16> piles;
  readRows(piles, "database/tables/ItemStack.tsv", [](LineReader& row, u16& id) { row >> ::item(id); });
  for (auto& i : items) i.isPile = std::ranges::find(piles, i.id) != piles.end();
  readRows(skills, "database/tables/Skill.tsv", [](LineReader& row, SkillFacts& s) {
    s.classes.resize(kClasses);
    row >> s.id >> skip(1) >> s.damage >> s.mana >> s.stamina >> s.reach >> s.cooldown >> s.level >> skip(5) >> s.element;
    row >> skip(7);
    for (u8& step : s.classes) row >> step;
    row >> skip(7) >> s.kind >> skip(2) >> s.buff >> s.target >> s.isAround;
  });
  readRows(stats, "database/tables/Character.tsv", [](LineReader& row, std::array<i32, 5>& all) { row >> skip(2) >> all; });
  readRows(quests, "database/tables/JobQuest.tsv", [](LineReader& row, ClassQuest& q) {
    q.classes.resize(kClasses);
    row >> q.id >> skip(2) >> q.level >> q.step;
    for (u8& may : q.classes) row >> may;
  });
  readRows(inhabitants, "realm/people.tsv",
           [](LineReader& row, Inhabitant& i) { row >> i.creature >> i.x >> i.z >> i.direction; });
  readRows(advice, "realm/advice.tsv", [](LineReader& row, Advice& a) { row >> a.creature >> a.level >> a.text; });
  readRows(errands, "realm/errands.tsv",
           [](LineReader& row, Errand& e) { row >> e.from >> e.to >> e.creature >> e.amount >> ::item(e.reward) >> e.pieces; });
  readRows(goals, "realm/goals.tsv", [](LineReader& row, Goal& g) {
    std::string list;
    i32 id, condition;
    row >> list >> id >> condition >> g.about >> g.naming;
    g.isOfLife = list == "life", g.id = u32(id), g.condition = Deed(condition);
    for (Goal::Step step; !row.IsEmpty(); g.steps.push_back(step)) row >> step.amount >> ::item(step.reward) >> step.pieces;
  });
  readRows(upgrades, "realm/upgrades.tsv", [](LineReader& row, UpgradeFacts& u) {
    i32 gold;
    row >> u.way >> gold >> u.chance >> u.lessALevel >> u.points;
    u.gold = gold;
    for (std::pair<u16, i32> thing; !row.IsEmpty(); u.things.push_back(thing)) row >> ::item(thing.first) >> thing.second;
  });
  readRows(newForms, "realm/new-forms.tsv",
           [](LineReader& row, NewForm& f) { row >> ::item(f.from) >> ::item(f.to) >> f.luck >> f.excellent; });
  readRows(chests, "realm/chests.tsv", [](LineReader& row, Chest& c) {
    row >> ::item(c.id);
    for (Chest::Thing thing; !row.IsEmpty(); c.things.push_back(thing)) row >> ::item(thing.id) >> thing.least >> thing.most;
  });
  readRows(pvpItems, "database/tables/ItemPVP.tsv", [](LineReader& row, u16& id) { row >> ::item(id); });
  std::vector<std::vector<Inhabitant>> packs;
  readRows(packs, "realm/beasts.tsv", [](LineReader& row, std::vector<Inhabitant>& pack) {
    Inhabitant one{.kind = Inhabitant::kMonster};
    row >> one.creature >> one.level >> one.speed >> one.radius >> one.special;
    for (; !row.IsEmpty(); pack.push_back(one)) {
      row >> one.x >> one.z;
      one.direction = f32(i32(one.x * 7 + one.z * 13) % 360);
    }
  });
  for (auto& pack : packs) inhabitants.insert(inhabitants.end(), pack.begin(), pack.end());
}
const ItemFacts* RealmTables::item(u16 id) const {
  auto i = std::ranges::find(items, id, &ItemFacts::id);
  return i == items.end() ? nullptr : &*i;
}
RealmItem RealmTables::fresh(u16 id, u16 pieces, u8 level) const {
  RealmItem made{.id = id, .durability = pieces, .level = level};
  auto* facts = item(id);
  if (const u16 greatest = facts ? facts->greatestDurability(made) : u16(0)) made.durability = greatest;
  return made;
}
const Chest* RealmTables::chest(u16 id) const {
  auto c = std::ranges::find(chests, id, &Chest::id);
  return c == chests.end() ? nullptr : &*c;
}
const SkillFacts* RealmTables::skill(u16 id) const {
  auto s = std::ranges::find(skills, id, &SkillFacts::id);
  return s == skills.end() ? nullptr : &*s;
}
std::string RealmTables::text(sv language, sv file, i32 id) const {
  const std::string other = str("database_", lowerCase(language), "/texts/", file, ".tsv");
  const bool isThere = language.find_first_of("./\\") == language.npos && std::filesystem::exists(contentFolder() / other);
  std::vector<std::pair<i32, std::string>> all;
  readRows(all, isThere ? other : str("database/texts/", file, ".tsv"),
           [&](LineReader& row, auto& t) { row >> t.first >> skip(isThere ? 0 : 1) >> t.second; });
  auto found = std::ranges::find(all, id, &std::pair<i32, std::string>::first);
  return found == all.end() ? "" : found->second;
}
const ClassQuest* RealmTables::questFor(u8 classByte, i32 level) const {
  auto q = std::ranges::find_if(quests, [&](auto& one) {
    const size_t base = classByte >> 4;
    return one.step == stepOf(classByte) + 1 && one.level <= level && base < one.classes.size() && one.classes[base];
  });
  return q == quests.end() ? nullptr : &*q;
}
std::vector<const ItemFacts*> RealmTables::gearFor(u8 classByte, i32 level) const {
  std::vector<const ItemFacts*> found;
  for (auto& i : items) {
    const bool isWorn = i.isGear() && !i.asksForStats && (i.kind == ItemKind1::WEAPON || i.kind == ItemKind1::ARMOR);
    if (isWorn && i.worth > 1 && i.level <= kHighestTier && i.isFor(classByte, level)) found.push_back(&i);
  }
  return found;
}
