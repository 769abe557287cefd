// Joss Anvilhand mixes things, and Wren Halloway breeds and trains mounts.
#include "realm/costs.h"

using enum PacketCode;
using enum Costs::Result;

namespace {

// ---- mixing -------------------------------------------------------------------------------------------------------
enum MixAnswer : u8 { kMixed, kSpoilt, kNoRecipe, kTooMany = 4, kUnfit, kFull, kLacking, kNoTalisman };
enum ConditionKind : u8 { kItem, kKind1, kKind2 };
u8 told(u8 result) { return result <= kFailed ? result : result == kNoRoom ? u8(kFull) : u8(kLacking); }

struct Condition {  // of the things that the player chooses for a recipe
  ConditionKind kind = kItem;
  u16 id = 0;
  u8 level = 0, extra = 0;  // extra: what each level adds to the chance
  bool (*fits)(const RealmItem&) = nullptr;
};
struct Mixture {
  u16 id;  // of its name, too
  Costs costs;
  u8 places;  // for such things
  Condition condition;
  u8 most;
  bool takesKnot;
  i32 seconds;  // 0: always there
  std::vector<u16> results;
};
bool isGreenSeed(const RealmItem& i) { return isSeed(i.id) && i.id < kFirstSeed + kSeedKinds; }
bool isGoodWeapon(const RealmItem& i) { return i.id < 6 * 512 && i.level >= 3; }
constexpr u16 kRipeCoal = kFirstSeed + kSeedKinds;
const Mixture kMixtures[] = {
    {1,
     {20'000, 60, {{kRiverstone, 3}}, 8},
     2,
     {kKind2, 42, 0, 0, isGreenSeed},
     1,
     true,
     0,
     {kRipeCoal, kRipeCoal + 1, kRipeCoal + 2, kRipeCoal + 3, kRipeCoal + 4, kRipeCoal + 5}},
    {2,
     {25'000, 35, {{kDuskStone, 2}}, 8},
     1,
     {kKind1, 1, 3, 5, isGoodWeapon},
     1,
     true,
     0,
     {itemId(2, 6), itemId(4, 6), itemId(5, 7)}},
    {8, {1'500, 95, {{itemId(14, 1), 5}}, 8}, 0, {}, 5, false, 0, {itemId(14, 200)}},
    {10, {60'000, 50, {{kSteadyStone, 1}, {kRiverstone, 10}}, 8}, 0, {}, 1, true, 900, {itemId(12, 200)}},
};
const Mixture* mixture(u16 id) {
  auto at = std::find_if(std::begin(kMixtures), std::end(kMixtures), [id](auto& m) { return m.id == id; });
  return at == std::end(kMixtures) ? nullptr : at;
}
u8 bonusOf(const Mixture& m, const RealmItem& i) { return u8(m.condition.extra * i.level); }

void showFitting(Peer& p, InPacket& in) {
  in.GetUInt8();  // it is for a recipe
  const u16 id = in.GetUInt16();
  auto* m = mixture(id);
  if (!p.character) return;
  OutPacket answer(ITEM_REQUIREMENT_LIST);
  if (!m || in.GetUInt8() >= m->places) return p.send(answer.AddUInt8(1));
  const Condition& c = m->condition;
  answer.AddUInt8(0).AddInt32(1).AddUInt8(c.kind).AddUInt16(c.id).AddUInt8(c.level).AddInt32(1).AddUInt8(c.extra);
  auto& bag = p.character->bag;
  answer.AddInt32(i32(std::count_if(bag.begin(), bag.end(), [&](auto& i) { return c.fits(i.second); })));
  for (auto& [slot, i] : bag)
    if (c.fits(i)) addRecord(answer.AddUInt8(kBag).AddUInt8(slot), i);
  p.send(answer);
}
void chooseFitting(Peer& p, InPacket& in) {
  enum Answer : u8 { kChosen, kNotPossible, kNotThat };
  const u8 purpose = in.GetUInt8();
  const u16 id = in.GetUInt16();
  const u8 place = in.GetUInt8();
  const Place at(in);
  auto* m = mixture(id);
  auto* i = at.item(p);
  OutPacket answer(ITEM_REQUIREMENT_SELECT);
  if (!m || place >= m->places) return p.send(answer.AddUInt8(kNotPossible));
  if (!i || at.storage != kBag || !m->condition.fits(*i)) return p.send(answer.AddUInt8(kNotThat));
  addRecord(answer.AddUInt8(kChosen).AddUInt8(purpose).AddUInt8(at.storage).AddUInt8(at.slot), *i);
  p.send(answer.AddUInt8(bonusOf(*m, *i)).AddUInt16(id).AddUInt8(place));
}
std::optional<std::map<u8, u8>> readChosen(Peer& p, InPacket& in, const Mixture& m) {  // slots of the bag, each once
  std::map<u8, u8> chosen;
  std::set<u8> places;
  for (i32 n = in.GetUInt8(); n > 0; --n) {
    const u8 place = in.GetUInt8();
    const Place at(in);
    auto* i = at.item(p);
    if (!i || at.storage != kBag || place >= m.places || !m.condition.fits(*i)) return {};
    places.insert(place), chosen[at.slot] = bonusOf(m, *i);
  }
  if (places.size() != m.places || chosen.size() != m.places) return {};
  return chosen;
}
void mixThings(Peer& p, InPacket& in) {
  const u16 id = in.GetUInt16();
  const i32 amount = in.GetUInt16();
  const bool knot = in.GetBool();
  auto* m = mixture(id);
  if (!p.character) return;
  OutPacket answer(MIX);
  answer.AddUInt16(id);
  if (!m) return p.send(answer.AddUInt8(kNoRecipe));
  if (amount < 1 || amount > m->most) return p.send(answer.AddUInt8(kTooMany));
  if (knot && !m->takesKnot) return p.send(answer.AddUInt8(kNoTalisman));
  auto chosen = readChosen(p, in, *m);
  if (!chosen) return p.send(answer.AddUInt8(kUnfit));
  Costs costs = m->costs.withKnot(knot);
  Exchange mixed;
  for (auto [slot, bonus] : *chosen) {
    costs.chance = u8(std::min(costs.chance + bonus, 100));
    mixed.goes.push_back({kBag, slot});
  }
  for (i32 i = 0; i < amount; ++i) {
    RealmItem one{.id = m->results[size_t(roll(0, i32(m->results.size()) - 1))]};
    if (one.id < 12 * 512) one.durability = 60;
    mixed.comes.push_back(one);
  }
  const u8 result = costs.pay(p, amount, mixed);
  if (result != kDone) return p.send(answer.AddUInt8(told(result)));
  answer.AddUInt8(kMixed).AddUInt16(u16(amount));
  for (auto& one : mixed.comes) addRecord(answer, one);
  p.send(answer.AddBool(isFull(p)));
}
OutPacket& addRecipe(OutPacket& p, const Peer& peer, const Mixture& m, bool withFlags) {
  constexpr u8 kKnot = 2;
  p.AddUInt16(m.id);
  if (withFlags) p.AddUInt8(m.takesKnot ? kKnot : u8(0));
  p.AddString("").AddUInt8(m.costs.chance).AddUInt8(0).AddInt32(m.costs.points).AddBool(isFull(peer)).AddInt64(m.costs.gold);
  addMaterials(p.AddUInt8(m.most).AddInt32(m.seconds), m.costs, m.places).AddUInt8(u8(m.results.size()));
  for (u16 id : m.results) p.AddUInt16(id).AddUInt16(1);
  return p;
}

// ---- breeding and training ----------------------------------------------------------------------------------------
constexpr u16 kMule = itemId(13, 380), kStag = itemId(13, 381);
const Mixture kBreed{9, {30'000, 90, {{kRiverstone, 5}}, 8}, 0, {}, 2, false, 0, {kMule}};
const Costs kTrain{40'000, 60, {{kRiverstone, 4}}, 20};
const Costs kOtherOptions{8'000, 100, {{kRiverstone, 2}}}, kNoOptions{2'000, 100, {{kRiverstone, 1}}};

Bytes drawOptions() {
  const u8 first = u8(roll(1, 3));
  return {first, u8(first + 1)};
}
RealmItem newMount(u16 id) { return {.id = id, .durability = 255, .mountOptions = drawOptions()}; }
void breed(Peer& p, InPacket& in) {
  const u16 recipe = in.GetUInt16();
  const i32 amount = in.GetUInt16();
  if (!p.character) return;
  OutPacket answer(PET_TRAINER_CREATE);
  if (recipe != kBreed.id) return p.send(answer.AddUInt8(kNoRecipe));
  if (amount < 1 || amount > kBreed.most) return p.send(answer.AddUInt8(kTooMany));
  std::vector<RealmItem> born;
  while (i32(born.size()) < amount) born.push_back(newMount(kMule));
  const u8 result = kBreed.costs.pay(p, amount, {.comes = born});
  answer.AddUInt8(told(result));
  if (result != kDone) return p.send(answer);
  answer.AddUInt16(u16(born.size()));
  for (auto& mount : born) addRecord(answer, mount);
  p.send(answer.AddBool(isFull(p)));
}
void trainMount(Peer& p, InPacket& in) {
  const u8 slot = in.GetUInt8();
  auto* mount = itemAt(p, kBag, slot);
  OutPacket answer(PET_TRAINER_UPGRADE);
  answer.AddUInt8(slot);
  if (!mount || mount->id != kMule) return p.send(answer.AddUInt8(kUnfit));
  const u8 result = kTrain.pay(p);
  answer.AddUInt8(told(result));
  if (result != kDone) return p.send(answer);
  *mount = newMount(kStag);
  showItem(p, kBag, slot);
  p.send(addRecord(answer.AddUInt16(1), *mount).AddBool(isFull(p)));
}
template <PacketCode code>
void changeMount(Peer& p, InPacket& in) {
  constexpr bool removes = code == GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE;
  const Place at(in);
  auto* mount = at.item(p);
  const bool possible = mount && mount->isMount() && (removes ? mount->changes > 0 : mount->changes < RealmItem::kMostChanges);
  const u8 result = possible ? (removes ? kNoOptions : kOtherOptions).pay(p) : u8(kImpossible);
  if (result == kDone) {
    mount->changes = removes ? u8(0) : u8(mount->changes + 1);
    mount->mountOptions = removes ? std::vector<u8>() : drawOptions();
    showItem(p, at.storage, at.slot);
  }
  OutPacket answer(code);
  answer.AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(result);
  p.send(result == kDone ? answer.AddBool(isFull(p)) : answer);
}
}  // namespace

void openMixer(Peer& p) {
  OutPacket open(MIX_OPEN);
  for (auto& m : kMixtures) addRecipe(open, p, m, true);
  p.send(open);
}
void openPetTrainer(Peer& p) {
  OutPacket open(PET_TRAINER_OPEN);
  addRecipe(open.AddUInt8(1), p, kBreed, false);
  addThings(open.AddUInt8(1).AddUInt16(kMule).AddUInt8(0).AddUInt8(u8(kTrain.things.size())), kTrain);
  open.AddInt64(kTrain.gold).AddUInt8(kTrain.chance).AddInt32(kTrain.points).AddBool(isFull(p)).AddUInt8(1).AddUInt16(kStag);
  for (auto* costs : {&kOtherOptions, &kNoOptions}) {
    open.AddUInt8(2);
    for (u8 type : {1, 2})
      addThings(open.AddUInt8(type), *costs)
          .AddUInt8(costs->chance)
          .AddInt32(costs->points)
          .AddBool(isFull(p))
          .AddInt64(costs->gold);
  }
  p.send(open);
}

void addMakers(Realm& realm) {
  realm.on(ITEM_REQUIREMENT_LIST, showFitting);
  realm.on(ITEM_REQUIREMENT_SELECT, chooseFitting);
  realm.on(MIX_REQUIREMENTS, [](Peer&, InPacket&) {});  // all of them are known
  realm.on(MIX, mixThings);
  realm.on(PET_TRAINER_CREATE, breed);
  realm.on(PET_TRAINER_UPGRADE, trainMount);
  realm.on(GUARDIAN_MOUNT_OPTION_CHANGE, changeMount<GUARDIAN_MOUNT_OPTION_CHANGE>);
  realm.on(GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE, changeMount<GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE>);
}
