// What makes a character another one: lessons, higher ranks of its skills, another class, effects for its looks.
#include "items/item_kind.h"
#include "realm/costs.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
bool pay(Peer& p, i64 price) { return exchange(p, {.money = {{Purse::Gold, -price}}}) == Missing::Nothing; }

// ---- lessons
i32 priceOf(const SkillFacts& s) { return 40 + 2 * s.level * s.level; }

void showLessons(Peer& p, InPacket&) {  // the next few, the first one first
  constexpr i32 kAhead = 40;            // levels
  if (!p.character) return;
  auto& c = *p.character;
  std::vector<const SkillFacts*> lessons;
  for (auto& s : p.realm.tables.skills)
    if (s.kind != SkillFacts::kPassive && s.isOf(c.classId) && !knows(c, s) && s.level <= c.level + kAhead) lessons.push_back(&s);
  std::ranges::stable_sort(lessons, {}, &SkillFacts::level);
  OutPacket list(SKILL_LEARN_LIST);
  for (auto* s : lessons) list.AddUInt16(s->id).AddUInt16(CURRENCY_TYPE::ZEN).AddInt32(priceOf(*s)).AddBool(c.level >= s->level);
  p.send(list);
}
void putOnFreeButton(Peer& p, u16 skill) {
  constexpr u16 kFree = 0xFFFF;
  auto& binds = p.character->binds;
  const auto free = std::ranges::find(binds, kFree);
  if (free == binds.end() || std::ranges::find(binds, skill) != binds.end()) return;
  *free = skill;
  OutPacket all(SKILL_BIND);
  for (u16 bound : binds) all.AddUInt16(bound);
  p.send(all);
}
void teach(Peer& p, InPacket& in) {
  enum Result : u8 { kTaught, kNotNow, kKnown, kRequirements, kTooDear };
  if (!p.character) return;
  auto& c = *p.character;
  const u16 skill = in.GetUInt16();
  auto* facts = p.realm.tables.skill(skill);
  const Result result = !facts || !facts->isOf(c.classId) ? kNotNow
                        : knows(c, *facts)                ? kKnown
                        : c.level < facts->level          ? kRequirements
                        : pay(p, priceOf(*facts))         ? kTaught
                                                          : kTooDear;
  if (result == kTaught) c.ranks[skill] = 1, sendRank(p, *facts);
  OutPacket answer(SKILL_LEARN);
  answer.AddUInt8(result);
  if (result == kTaught) answer.AddUInt16(skill);
  p.send(answer);
  if (result == kTaught) putOnFreeButton(p, skill);
}

// ---- ranks
constexpr i32 kRanks = 5;
i64 priceOfRank(i32 rank) { return 5'000 * rank * rank; }
i32 levelOfRank(i32 rank) { return 40 * rank; }

void showRanks(Peer& p, u16 skill) {
  enum State : u8 { kLocked, kNext, kOwned };
  auto& c = *p.character;
  const i32 rank = rankOf(c, skill);
  OutPacket all(SKILL_UPGRADE_INFORMATION);
  all.AddBool(true).AddUInt16(skill).AddUInt8(u8(rank)).AddUInt8(kRanks);
  auto isHighEnough = [&](i32 k) { return c.level >= levelOfRank(k); };
  for (i32 k = 1; k <= kRanks; ++k) {
    all.AddUInt8(k <= rank ? kOwned : k == rank + 1 ? kNext : kLocked).AddInt32(levelOfRank(k)).AddBool(isHighEnough(k));
    all.AddUInt16(CURRENCY_TYPE::ZEN)
        .AddInt32(i32(priceOfRank(k)))
        .AddBool(c.gold >= priceOfRank(k))
        .AddInt32(skill)
        .AddInt32(k * kGainOfRank);
  }
  all.AddBool(rank < kRanks && isHighEnough(rank + 1) && c.gold >= priceOfRank(rank + 1));
  p.send(all);
}
void raiseRank(Peer& p, InPacket& in) {
  if (!p.character) return;
  const u16 skill = in.GetUInt16();
  auto& c = *p.character;
  auto* facts = p.realm.tables.skill(skill);
  if (!facts) return;
  u8 rank = rankOf(c, skill);
  const bool grows = facts->damage > 0 && rank < kRanks && c.level >= levelOfRank(rank + 1);
  const bool may = grows && facts->isOf(c.classId) && knows(c, *facts);
  const bool raised = may && pay(p, priceOfRank(rank + 1));
  if (raised) c.ranks[skill] = ++rank;
  OutPacket answer(SKILL_UPGRADE);
  p.send(addRank(answer.AddUInt16(skill).AddUInt8(rank), *facts, rank).AddUInt8(!raised));
  showRanks(p, skill);
}

// ---- another class, or from the start again
void changeClass(Peer& p, InPacket& in) {
  constexpr u16 kClassTicket = 7223;
  if (!p.character || exchange(p, {.uses = {{kClassTicket, 1}}}) != Missing::Nothing)
    return p.send(OutPacket(CHANGE_CLASS).AddUInt8(1));
  auto& c = *p.character;
  c.classId = u8(in.GetUInt8() << 4 | (c.classId & 15));
  tellWorld(p, OutPacket(VIEWPORT_CLASS).AddUInt32(p.account->unitIndex()).AddUInt8(c.classId).AddBool(true));
  p.send(OutPacket(CHANGE_CLASS).AddUInt8(0).AddUInt8(c.classId));
  greetFighter(p);
  sendStats(p);
  sendSkillTrees(p);
}
constexpr u16 kFirstLight = 7226;
constexpr i32 kRebornFrom = 60, kPointsAReward = 50;
void showRebirth(Peer& p, InPacket&) {
  constexpr i32 kCosts = 0, kMostRebirths = 5, kLevelAfterwards = 1;
  if (!p.character) return;
  auto& c = *p.character;
  OutPacket terms(RESET_INFORMATION);
  terms.AddBool(c.level >= kRebornFrom && c.rebirths < kMostRebirths);
  for (i32 value : {kMostRebirths - c.rebirths, kRebornFrom, kLevelAfterwards, kCosts, kPointsAReward}) terms.AddInt32(value);
  p.send(terms);
}
void beReborn(Peer& p, InPacket&) {
  if (!p.character || p.character->level < kRebornFrom || exchange(p, {.uses = {{kFirstLight, 1}}}) != Missing::Nothing) return;
  auto& c = *p.character;
  ++c.rebirths;
  c.level = 1, c.experience = 0, c.points += kPointsAReward;
  const u32 me = p.account->unitIndex();
  tellWorld(p, OutPacket(RESET_REQUEST).AddUInt32(me));
  tellWorld(p, OutPacket(VIEWPORT_LEVEL).AddUInt32(me).AddInt32(c.level));
  p.send(OutPacket(RESET_DATA).AddInt32(c.rebirths));
  greetFighter(p);
  sendStats(p);
}

// ---- the quests of a trade: the realm takes half a minute for a walk with a lamp
void showQuest(Peer& p, InPacket&) {
  if (!p.character) return;
  if (auto* quest = p.realm.tables.questFor(p.character->classId, p.character->level))
    p.send(OutPacket(JOB_QUEST_DIALOG).AddUInt8(quest->id));
}
void beginQuest(Peer& p, InPacket&) {
  constexpr f64 kWalk = 30;
  if (!p.character || p.character->quest.stage != RealmQuest::kNone) return;
  if (!p.realm.tables.questFor(p.character->classId, p.character->level)) return;
  p.character->quest = {RealmQuest::kOnItsWay, p.realm.now() + kWalk};
  sendQuest(p);
}
void lookAtQuest(Peer& p) {
  if (!p.character) return;
  auto& quest = p.character->quest;
  if (quest.stage != RealmQuest::kOnItsWay || p.realm.now() < quest.ends) return;
  quest.stage = RealmQuest::kDone;
  sendQuest(p);
}
void endQuest(Peer& p, InPacket&) {
  if (!p.character || p.character->quest.stage != RealmQuest::kDone) return;
  auto& c = *p.character;
  c.quest = {};
  auto* quest = p.realm.tables.questFor(c.classId, c.level);
  if (!quest) return sendQuest(p);
  constexpr u8 kStepBits[] = {0, 0, 1, 3, 7};
  c.classId = u8((c.classId & 0xF0) | kStepBits[std::min<u8>(quest->step, 4)]);
  tellWorld(p, OutPacket(JOB_QUEST_COMPLETE).AddUInt32(p.account->unitIndex()).AddUInt8(c.classId));
  greetFighter(p);
  sendQuest(p);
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
  enum Result : u8 { kBought, kTooExpensive, kOwned, kImpossible };
  constexpr u16 kDye = 7185;
  auto* look = std::ranges::find_if(kLooks, [&](auto& l) { return l.type == type && l.id == id; });
  const Result result = look == std::end(kLooks)                                           ? kImpossible
                        : p.character->looks.contains({type, id})                          ? kOwned
                        : exchange(p, {.uses = {{kDye, look->price}}}) != Missing::Nothing ? kTooExpensive
                                                                                           : kBought;
  if (result == kBought) p.character->looks[{type, id}] = kOff;
  p.send(OutPacket(VISUAL_EFFECT_PURCHASE).AddUInt8(type).AddUInt16(id).AddUInt8(result));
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
OutPacket& addRank(OutPacket& p, const SkillFacts& s, u8 rank) {
  const bool grows = s.damage > 0;
  return p.AddBool(grows).AddInt32(grows ? rank * kGainOfRank : 0).AddUInt8(s.weapon()).AddUInt8(0);
}
void sendRank(Peer& p, const SkillFacts& s) {
  const u8 rank = rankOf(*p.character, s.id);
  p.send(addRank(OutPacket(SKILL_UPDATE).AddUInt16(s.id).AddUInt8(rank), s, rank));
}
u8 rankOf(const RealmCharacter& c, u16 skill) {  // some come with the level, also to those who have paid for one before
  auto paid = c.ranks.find(skill);
  return std::max(u8(std::min(c.level / kLevelsARank, kRanks)), paid == c.ranks.end() ? u8(0) : paid->second);
}
bool knows(const RealmCharacter& c, const SkillFacts& s) {
  return c.ranks.contains(s.id) || (c.level >= s.level && s.level <= c.schooled);
}
void sendQuest(Peer& p) {
  auto& c = *p.character;
  const bool isFree = c.quest.stage == RealmQuest::kNone;
  p.send(OutPacket(JOB_QUEST_AVAILABLE).AddBool(isFree && p.realm.tables.questFor(c.classId, c.level)));
  p.send(OutPacket(JOB_QUEST_COMPLETED).AddBool(c.quest.stage == RealmQuest::kDone));
}
void addTraining(Realm& realm) {
  realm.dues.push_back(lookAtQuest);
  realm.on(SKILL_LEARN_LIST, showLessons);
  realm.on(SKILL_LEARN, teach);
  realm.on(SKILL_UPGRADE, raiseRank);
  realm.on(SKILL_UPGRADE_INFORMATION, [](Peer& p, InPacket& in) {
    if (p.character) showRanks(p, in.GetUInt16());
  });
  realm.on(CHANGE_CLASS, changeClass);
  realm.on(RESET_INFORMATION, showRebirth);
  realm.on(RESET_REQUEST, beReborn);
  realm.on(JOB_QUEST_DIALOG, showQuest);
  realm.on(JOB_QUEST_ACCEPT, beginQuest);
  realm.on(JOB_QUEST_COMPLETE, endQuest);
  realm.on(VISUAL_EFFECT_PURCHASE, buyLook);
  realm.on(VISUAL_EFFECT_STATUS, switchLook);
}
