// The trees in which skills grow. The master tree of a reeve is laid out here; the grand tree stands in the client's tables.
#include "realm/realm.h"

using enum PacketCode;

namespace {
constexpr i32 kAllPoints = 120;
constexpr u8 kMost = 20, kSlotsOnPage = 36;

struct Entry {
  u8 position;
  u16 skill, formula, needs = 0;
  u8 link = 0;  // 3: a line to the one below
};
constexpr Entry kReeve[] = {
    {1, 301, 3, 0, 3},   {2, 302, 6, 0, 3},  {3, 303, 2, 0, 3}, {5, 304, 2, 301, 3}, {6, 305, 3, 302, 3},
    {7, 336, 2, 303, 3}, {9, 306, 3, 304},   {10, 307, 4, 305}, {11, 346, 3, 336},   {37, 311, 1, 0, 3},
    {38, 312, 5, 0, 3},  {39, 313, 4},       {40, 314, 5},      {41, 315, 5, 311},   {42, 316, 1, 312},
    {73, 321, 8, 0, 3},  {74, 322, 4, 0, 3}, {77, 323, 5, 321}, {78, 324, 5, 322},
};

template <class Levels>
i32 pointsLeft(const Levels& levels) {
  i32 left = kAllPoints;
  for (auto& [_, level] : levels) left -= level;
  return left;
}
void sendPoints(Peer& p, PacketCode code, i32 points) { p.send(OutPacket(code).AddInt32(points).AddBool(false).AddUInt8(0)); }

bool hasTrees(const RealmCharacter& c) { return c.classId >> 4 == 1; }
void addEntries(OutPacket& list, const std::map<u8, u8>& levels) {
  for (auto& e : kReeve) {
    auto level = levels.find(e.position);
    list.AddUInt8(e.position).AddUInt8((e.position - 1) / kSlotsOnPage).AddUInt8(1).AddUInt8(kMost).AddUInt8(e.link);
    list.AddUInt16(e.needs).AddUInt16(0).AddUInt16(e.skill).AddUInt16(e.formula);
    list.AddUInt8(level == levels.end() ? u8(0) : level->second);
  }
}
void addEntries(OutPacket& list, const std::map<std::array<u8, 3>, u8>& levels) {
  for (auto& [slot, level] : levels) list.AddUInt8(slot[0]).AddUInt8(slot[1]).AddUInt8(slot[2]).AddUInt8(level);
}

void sendMaster(Peer& p) {
  if (!p.character) return;
  const bool has = hasTrees(*p.character);
  auto& levels = p.character->masterTree;
  sendPoints(p, SKILL_TREE_DATA, has ? pointsLeft(levels) : 0);
  OutPacket list(SKILL_TREE_LIST);
  if (has) addEntries(list, levels);
  p.send(list);
}
void sendGrand(Peer& p) {
  if (!p.character) return;
  const bool has = hasTrees(*p.character);
  auto& levels = p.character->grandTree;
  sendPoints(p, MAJESTIC_SKILL_TREE_DATA, has ? pointsLeft(levels) : 0);
  OutPacket list(MAJESTIC_SKILL_TREE_LIST);
  if (has) addEntries(list, levels);
  p.send(list);
}

enum Result : u8 { kAdded, kNoPoints, kComplete };
// The client checks the rest; here only the sums have to be right.
template <class Levels, class Slot>
Result add(Levels& levels, const Slot& slot, i32 points, i32 most) {
  if (points < 1 || points > pointsLeft(levels)) return kNoPoints;
  const i32 level = levels.contains(slot) ? levels[slot] : 0;
  if (level + points > most) return kComplete;
  levels[slot] = u8(level + points);
  return kAdded;
}
void addMaster(Peer& p, InPacket& in) {
  if (!p.character) return;
  const u8 section = in.GetUInt8(), position = in.GetUInt8();
  auto& levels = p.character->masterTree;
  const Result result = add(levels, position, in.GetInt32(), kMost);
  sendPoints(p, SKILL_TREE_DATA, pointsLeft(levels));
  OutPacket answer(SKILL_TREE_ADD);
  answer.AddUInt8(section).AddUInt8(position).AddUInt8(result);
  if (result == kAdded) answer.AddUInt8(levels[position]);
  p.send(answer);
}
void addGrand(Peer& p, InPacket& in) {
  if (!p.character) return;
  const std::array<u8, 3> slot{in.GetUInt8(), in.GetUInt8(), in.GetUInt8()};
  auto& levels = p.character->grandTree;
  const Result result = add(levels, slot, in.GetInt32(), 40);
  sendPoints(p, MAJESTIC_SKILL_TREE_DATA, pointsLeft(levels));
  OutPacket answer(MAJESTIC_SKILL_TREE_ADD);
  answer.AddUInt8(slot[0]).AddUInt8(slot[1]).AddUInt8(slot[2]).AddUInt8(result);
  if (result == kAdded) answer.AddUInt8(levels[slot]);
  p.send(answer);
}
}  // namespace

void sendSkillTrees(Peer& p) {
  sendMaster(p);
  sendGrand(p);
}
void showSkillTrees(Peer& p, const RealmCharacter& c) {
  OutPacket master(CHARACTER_ACTION_HOUSE_INFO_SKILLSTREE), grand(CHARACTER_ACTION_HOUSE_INFO_SKILLSTREE4TH);
  master.AddInt32(pointsLeft(c.masterTree)).AddInt32(hasTrees(c) ? i32(std::size(kReeve)) : 0);
  if (hasTrees(c)) addEntries(master, c.masterTree);
  grand.AddInt32(pointsLeft(c.grandTree)).AddInt32(i32(c.grandTree.size()));
  addEntries(grand, c.grandTree);
  p.send(master);
  p.send(grand);
}
void addSkillTrees(Realm& realm) {
  realm.on(SKILL_TREE_LIST, [](Peer& p, InPacket&) { sendMaster(p); });
  realm.on(SKILL_TREE_ADD, addMaster);
  realm.on(MAJESTIC_SKILL_TREE_ADD, addGrand);
  realm.on(SKILL_TREE_RESET, [](Peer& p, InPacket&) {
    if (!p.character) return;
    p.character->masterTree.clear();
    p.send(OutPacket(SKILL_TREE_RESET).AddUInt8(0));
    sendMaster(p);
  });
  realm.on(MAJESTIC_SKILL_TREE_RESET, [](Peer& p, InPacket&) {
    if (!p.character) return;
    p.character->grandTree.clear();
    p.send(OutPacket(MAJESTIC_SKILL_TREE_RESET).AddUInt8(0));
    sendGrand(p);
  });
}
