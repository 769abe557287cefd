#include "realm/costs.h"

bool isSeed(u16 id) { return id >= kFirstSeed && id < kFirstSeed + kSeedKinds * kSeedLevels; }

OutPacket& addThings(OutPacket& p, const Costs& c) {
  for (auto [id, amount] : c.things) p.AddUInt16(id).AddInt32(amount);
  return p;
}
OutPacket& addMaterials(OutPacket& p, const Costs& c, i32 open) {
  p.AddUInt8(u8(c.things.size() + size_t(open)));
  for (i32 i = 0; i < open; ++i) p.AddBool(true);
  for (auto [id, amount] : c.things) p.AddBool(false).AddUInt16(id).AddInt32(amount);
  return p;
}
void setLevel(RealmItem& i, i32 level) {
  auto* facts = RealmTables::Get().item(i.id);
  auto greatest = [&] { return facts ? facts->greatestDurability(i) : 0; };
  const i32 worn = greatest() - i.durability;
  i.level = u8(level);
  i.durability = u16(std::max(greatest() - worn, 0));
}
bool isFull(const Peer& p) { return p.character && p.character->shopper.ribbons >= RealmShopper::kMostRibbons; }
u8 refusalFor(const RealmItem* i) {
  return !i ? Costs::kGone : i->broken ? Costs::kImpossible : i->expires ? Costs::kRunsOut : Costs::kDone;
}
u8 Costs::pay(Peer& p, i32 times, Exchange gain) const {
  if (!chance) return kImpossible;
  for (auto [id, amount] : things) gain.uses.emplace_back(id, amount * times);
  gain.money.emplace_back(Purse::Gold, -gold * times);
  Missing missing = missingFor(*p.character, gain);  // also of room, before anybody knows how it goes
  const bool succeeds = missing == Missing::Nothing && roll(1, 100) <= chance;
  if (!succeeds) gain.comes.clear();
  if (missing == Missing::Nothing) missing = exchange(p, gain);
  if (missing != Missing::Nothing) return codeFor(missing, {kDone, kTooExpensive, kNoMaterials, kNoRoom});
  if (!succeeds) return kFailed;
  i64& now = p.character->shopper.ribbons;
  now = std::min(now + points, std::max(now, RealmShopper::kMostRibbons));
  return kDone;
}
Costs Costs::withKnot(bool used) const {
  Costs c = *this;
  if (used) c.chance = u8(std::min(chance + 10, 100)), c.things.emplace_back(kLuckyKnot, 1);
  return c;
}
