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
i32 owned(const Peer& p, u16 id) {
  i32 count = 0;
  for (auto& [slot, i] : p.character->bag)
    if (i.id == id) count += i.durability;
  return count;
}
void useUp(Peer& p, u16 id, i32 amount) {
  auto& bag = p.character->bag;
  for (auto at = bag.begin(); at != bag.end() && amount > 0;) {
    auto& [slot, i] = *at;
    const u8 changed = slot;
    if (i.id != id) {
      ++at;
      continue;
    }
    const i32 taken = std::min<i32>(amount, i.durability);
    amount -= taken;
    i.durability = u16(i.durability - taken);
    at = i.durability ? std::next(at) : bag.erase(at);
    showItem(p, 1, changed);
  }
}
bool isFull(const Peer& p) { return p.character->shopper.ribbons >= RealmShopper::kMostRibbons; }
u8 Costs::pay(Peer& p, i32 times) const {
  if (!chance) return kImpossible;
  if (p.character->gold < gold * times) return kTooExpensive;
  for (auto [id, amount] : things)
    if (owned(p, id) < amount * times) return kNoMaterials;
  for (auto [id, amount] : things) useUp(p, id, amount * times);
  takeGold(p, -gold * times);
  if (roll(1, 100) > chance) return kFailed;
  i32& now = p.character->shopper.ribbons;
  now = std::min(now + points, std::max(now, RealmShopper::kMostRibbons));
  return kDone;
}
Costs Costs::withKnot(bool used) const {
  Costs c = *this;
  if (used) c.chance = u8(std::min(chance + 10, 100)), c.things.emplace_back(kLuckyKnot, 1);
  return c;
}
