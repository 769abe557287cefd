// What makes a character another one: lessons, higher ranks of its skills, another class, effects for its looks.
#include "items/item_kind.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
void tellWorld(Peer& p, const OutPacket& packet) {
  for (auto& other : p.realm.peers)
    if (other->character && other->character->world == p.character->world) other->send(packet);
}
bool pay(Peer& p, i64 price) {
  if (p.character->gold < price) return false;
  takeGold(p, -price);
  return true;
}

// ---- lessons
struct Lesson {
  u8 classId;
  u16 skill;
  i32 price;
};
constexpr Lesson kLessons[] = {{1, 43, 45'000}, {1, 344, 900'000}, {0, 10, 30'000}, {2, 28, 20'000}};

void showLessons(Peer& p, InPacket&) {
  if (!p.character) return;
  OutPacket list(SKILL_LEARN_LIST);
  for (auto& l : kLessons)
    if (l.classId == p.character->classId >> 4 && !p.character->ranks.contains(l.skill))
      list.AddUInt16(l.skill).AddUInt16(CURRENCY_TYPE::ZEN).AddInt32(l.price).AddBool(true);
  p.send(list);
}
void sendRank(Peer& p, u16 skill, u8 rank) {
  p.send(OutPacket(SKILL_UPDATE).AddUInt16(skill).AddUInt8(rank).AddBool(true).AddInt32(rank * 5).AddUInt8(0).AddUInt8(0));
}
void teach(Peer& p, InPacket& in) {
  enum Result : u8 { kTaught, kNotNow, kKnown, kRequirements, kTooDear };
  if (!p.character) return;
  const u16 skill = in.GetUInt16();
  auto lesson = std::ranges::find(kLessons, skill, &Lesson::skill);
  const Result result = lesson == std::end(kLessons)         ? kNotNow
                        : p.character->ranks.contains(skill) ? kKnown
                        : pay(p, lesson->price)              ? kTaught
                                                             : kTooDear;
  if (result == kTaught) sendRank(p, skill, p.character->ranks[skill] = 1);
  p.send(OutPacket(SKILL_LEARN).AddUInt8(result).AddUInt16(skill));
}

// ---- ranks
constexpr i32 kRanks = 5;
i64 priceOf(i32 rank) { return 5'000 * rank * rank; }

void showRanks(Peer& p, u16 skill) {
  enum State : u8 { kLocked, kNext, kOwned };
  auto& c = *p.character;
  const i32 rank = rankOf(c, skill);
  OutPacket all(SKILL_UPGRADE_INFORMATION);
  all.AddBool(true).AddUInt16(skill).AddUInt8(u8(rank)).AddUInt8(kRanks);
  auto isHighEnough = [&](i32 k) { return c.level >= k * 40; };
  for (i32 k = 1; k <= kRanks; ++k) {
    all.AddUInt8(k <= rank ? kOwned : k == rank + 1 ? kNext : kLocked).AddInt32(k * 40).AddBool(isHighEnough(k));
    all.AddUInt16(CURRENCY_TYPE::ZEN).AddInt32(i32(priceOf(k))).AddBool(c.gold >= priceOf(k)).AddInt32(skill).AddInt32(k * 5);
  }
  all.AddBool(rank < kRanks && isHighEnough(rank + 1) && c.gold >= priceOf(rank + 1));
  p.send(all);
}
void raiseRank(Peer& p, InPacket& in) {
  if (!p.character) return;
  const u16 skill = in.GetUInt16();
  auto& rank = p.character->ranks.try_emplace(skill, rankOf(*p.character, skill)).first->second;
  const bool raised = rank < kRanks && pay(p, priceOf(rank + 1));
  if (raised) ++rank;
  OutPacket answer(SKILL_UPGRADE);
  answer.AddUInt16(skill).AddUInt8(rank).AddBool(true).AddInt32(rank * 5).AddUInt8(0).AddUInt8(0).AddUInt8(!raised);
  p.send(answer);
  showRanks(p, skill);
}

// ---- another class, or from the start again
void changeClass(Peer& p, InPacket& in) {
  if (!p.character) return;
  auto& c = *p.character;
  c.classId = u8(in.GetUInt8() << 4 | (c.classId & 15));
  p.send(OutPacket(CHANGE_CLASS).AddUInt8(0).AddUInt8(c.classId));
  tellWorld(p, OutPacket(VIEWPORT_CLASS).AddUInt32(p.account->unitIndex()).AddUInt8(c.classId).AddBool(true));
}

// ---- looks
struct Look {
  u8 type;
  u16 id;
  i32 price;
};
constexpr Look kLooks[] = {{0, 1, 4}, {0, 2, 6}, {0, 3, 9}, {1, 1, 5}, {1, 2, 8}, {2, 1, 5}, {2, 2, 8}, {3, 1, 5}, {3, 2, 8}};
enum LookState : u8 { kUnknown, kOff, kOn };

void showLooks(Peer& p) {  // to everybody
  OutPacket worn(VISUAL_EFFECT_VIEWPORT);
  worn.AddUInt32(p.account->unitIndex());
  for (auto& [look, state] : p.character->looks)
    if (state == kOn) worn.AddUInt8(look.first).AddUInt16(look.second);
  tellWorld(p, worn);
}
void buyLook(Peer& p, InPacket& in) {
  if (!p.character) return;
  const u8 type = in.GetUInt8();
  const u16 id = in.GetUInt16();
  p.character->looks[{type, id}] = kOff;
  p.send(OutPacket(VISUAL_EFFECT_PURCHASE).AddUInt8(type).AddUInt16(id).AddUInt8(0));
}
void switchLook(Peer& p, InPacket& in) {  // one of a kind is on
  if (!p.character) return;
  const u8 type = in.GetUInt8();
  const u16 id = in.GetUInt16();
  const bool on = in.GetBool();
  OutPacket changed(VISUAL_EFFECT_STATUS);
  for (auto& [look, state] : p.character->looks) {
    if (look.first != type) continue;
    state = look.second == id && on ? kOn : kOff;
    changed.AddUInt8(type).AddUInt16(look.second).AddBool(state == kOn);
  }
  p.send(changed);
  showLooks(p);
}
}  // namespace

void sendLooks(Peer& p) {
  OutPacket list(VISUAL_EFFECT_LIST);
  for (auto& l : kLooks) {
    auto owned = p.character->looks.find({l.type, l.id});
    list.AddUInt8(l.type).AddUInt16(l.id).AddInt32(l.price).AddUInt8(owned == p.character->looks.end() ? kUnknown
                                                                                                       : owned->second);
  }
  p.send(list);
  showLooks(p);
}
u8 rankOf(const RealmCharacter& c, u16 skill) {  // some come with the level
  auto paid = c.ranks.find(skill);
  return paid == c.ranks.end() ? u8(c.level / 60) : paid->second;
}
bool isTaught(u16 skill) { return std::ranges::find(kLessons, skill, &Lesson::skill) != std::end(kLessons); }
void addTraining(Realm& realm) {
  realm.on(SKILL_LEARN_LIST, showLessons);
  realm.on(SKILL_LEARN, teach);
  realm.on(SKILL_UPGRADE, raiseRank);
  realm.on(SKILL_UPGRADE_INFORMATION, [](Peer& p, InPacket& in) {
    if (p.character) showRanks(p, in.GetUInt16());
  });
  realm.on(CHANGE_CLASS, changeClass);
  realm.on(RESET_REQUEST, [](Peer& p, InPacket&) {
    if (p.character) tellWorld(p, OutPacket(RESET_REQUEST).AddUInt32(p.account->unitIndex()));
  });
  realm.on(VISUAL_EFFECT_PURCHASE, buyLook);
  realm.on(VISUAL_EFFECT_STATUS, switchLook);
}
