// Upgrades of items, seeds and gems, and the two people of the town who know of these. Some of it fails.
#include "realm/costs.h"

using enum PacketCode;
using enum Costs::Result;

namespace {
constexpr u16 kJoinersKnot = itemId(14, 96);

// ---- level, option, sockets ---------------------------------------------------------------------------------------
constexpr u8 kHighestLevel = 15, kMayFall = 7;  // kMayFall: from this level on
// The first levels of what newcomers wear cost about what the market asks for them, and no dusk stone.
Costs levelCosts(const RealmItem& i) {
  constexpr i64 kNoNewcomer = 50;
  constexpr u8 kFirstLevels = 6;
  auto& tables = RealmTables::Get();
  auto* facts = tables.item(i.id);
  const i64 share = std::min<i64>(facts ? facts->level + 10 : kNoNewcomer, kNoNewcomer);
  const bool isFirst = share < kNoNewcomer && i.level < kFirstLevels;
  Costs costs{
      isFirst ? priceOf(tables, i) * (1 + i.level * i.level) / 12 : (2000 + 1500 * i.level * i.level) * share / kNoNewcomer,
      u8(std::max(95 - 5 * i.level, 25)),
      {{kRiverstone, 1 + i.level / 3}},
      isFirst ? i.level / 2 : i.level * 2};
  if (!isFirst) costs.things.insert(costs.things.begin(), {kDuskStone, 1});
  return costs;
}
const Costs kOption{0, 60, {{kSteadyStone, 1}}}, kNewSocket{40'000, 70, {{kRiverstone, 5}}, 10};

RealmItem* gearAt(Peer& p, const Place& at) {  // never what the costs take
  auto* i = at.item(p);
  return i && isGear(i->id) ? i : nullptr;
}
void askLevel(Peer& p, InPacket& in) {
  const Place at(in);
  auto* i = itemAt(p, at.storage, at.slot);
  if (!i) return;
  const Costs c = levelCosts(*i);
  OutPacket answer(ITEM_LEVEL_UPGRADE_REQUIREMENTS);
  answer.AddInt64(c.gold).AddUInt8(c.chance).AddInt32(c.points).AddBool(isFull(p)).AddBool(i->level >= kMayFall);
  p.send(addThings(answer, c));
}
void raiseLevel(Peer& p, InPacket& in) {
  const Place at(in);
  const bool lucky = in.GetBool(), joined = in.GetBool();
  auto* i = gearAt(p, at);
  u8 result = refusalFor(i);
  if (!result && i->level >= kHighestLevel) result = kHighest;
  if (!result) {
    Costs c = levelCosts(*i);
    if (lucky) c.things.emplace_back(kLuckyKnot, 1), c.chance = u8(c.chance + 10);
    if (joined) c.things.emplace_back(kJoinersKnot, 1);
    result = c.pay(p);
    if (result == kDone) setLevel(*i, i->level + 1), countDeed(p, Deed::Upgrade);
    if (result == kFailed && i->level >= kMayFall && !joined) setLevel(*i, i->level - 1);
    showItem(p, at.storage, at.slot);
  }
  p.send(OutPacket(ITEM_LEVEL_UPGRADE).AddUInt8(result).AddUInt8(at.storage).AddUInt8(at.slot).AddBool(isFull(p)));
}
void askOption(Peer& p, InPacket&) {
  OutPacket answer(ITEM_OPTION_UPGRADE_REQUIREMENTS);
  p.send(addThings(answer.AddUInt8(kOption.chance).AddInt32(0).AddBool(false), kOption));
}
void raiseOption(Peer& p, InPacket& in) {
  constexpr u8 kMost = 4;
  const Place at(in);
  auto* i = gearAt(p, at);
  const u8 refusal = refusalFor(i), result = refusal ? refusal : kOption.pay(p);
  if (result == kDone) i->option = i->option < kMost ? u8(i->option + 1) : u8(0), countDeed(p, Deed::Upgrade);
  if (i) showItem(p, at.storage, at.slot);
  p.send(OutPacket(ITEM_OPTION_UPGRADE).AddUInt8(result).AddUInt8(at.storage).AddUInt8(at.slot).AddBool(false));
}
void askNewSocket(Peer& p, InPacket&) {
  OutPacket answer(ITEM_UPGRADE_SOCKET_EXPANSION_REQUIREMENTS);
  answer.AddInt32(3).AddInt64(kNewSocket.gold).AddUInt8(kNewSocket.chance).AddInt32(kNewSocket.points).AddBool(isFull(p));
  p.send(addThings(answer.AddUInt8(u8(kNewSocket.things.size())), kNewSocket));
}
void addSocket(Peer& p, InPacket& in) {
  const Place at(in);
  auto* i = gearAt(p, at);
  const u8 refusal = refusalFor(i), result = refusal ? refusal : i->sockets >= 3 ? u8(kHighest) : kNewSocket.pay(p);
  if (result == kDone) i->inSockets[i->sockets++] = {}, countDeed(p, Deed::Upgrade);
  if (i) showItem(p, at.storage, at.slot);
  p.send(OutPacket(ITEM_UPGRADE_SOCKET_EXPANSION).AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(result).AddBool(isFull(p)));
}

// ---- seeds in sockets ---------------------------------------------------------------------------------------------
u8 optionOf(const RealmItem& seed) { return u8((seed.id - kFirstSeed) % kSeedKinds * 3 + seed.level); }
RealmItem seedOf(RealmItem::Socket s) {
  return {.id = u16(kFirstSeed + s.level * kSeedKinds + s.option / 3), .level = u8(s.option % 3)};
}
const Costs kSocket{0, 90, {{kRiverstone, 2}}};

void askSeeds(Peer& p, InPacket&) {  // all kinds fit
  OutPacket answer(ITEM_UPGRADE_SEED_SPHERE_LIST);
  for (u8 kind = 1; kind <= kSeedKinds; ++kind) answer.AddUInt8(kind);
  p.send(answer);
}
void askSocket(Peer& p, InPacket& in) {
  OutPacket answer(ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS);
  p.send(addThings(answer.AddUInt8(in.GetUInt8()).AddUInt8(kSocket.chance).AddInt32(0).AddBool(false), kSocket));
}
void changeSocket(Peer& p, InPacket& in) {
  enum Step : u8 { kInsert = 1, kRemove };
  enum Result : u8 { kNotThere = 2, kNoItem = 4, kFull = 7, kLack, kEmpty, kBagFull = 11, kNoSeed };
  const u8 step = in.GetUInt8();
  const Place at(in);
  const u8 socket = in.GetUInt8(), from = in.GetUInt8();
  auto* i = gearAt(p, at);
  auto* seed = step == kInsert ? itemAt(p, kBag, from) : nullptr;
  u8 result = kDone;
  if (!i) result = kNoItem;
  else if (socket >= i->sockets) result = kNotThere;
  else if (step == kInsert && (!seed || !isSeed(seed->id))) result = kNoSeed;
  else if (step == kInsert && i->inSockets[socket].option != 255) result = kFull;
  else if (!seed && i->inSockets[socket].option == 255) result = kEmpty;
  else {
    const RealmItem::Socket filled =
        seed ? RealmItem::Socket{optionOf(*seed), u8((seed->id - kFirstSeed) / kSeedKinds)} : RealmItem::Socket();
    Exchange back;
    if (!seed) back.comes.push_back(seedOf(i->inSockets[socket]));
    result = kSocket.pay(p, 1, back);
    if (result == kNoMaterials) result = kLack;
    if (result == kNoRoom) result = kBagFull;
    if (result == kDone && seed && exchange(p, {.goes = {{kBag, from}}}) != Missing::Nothing) result = kNoSeed;
    if (result == kDone) i->inSockets[socket] = filled;
    showItem(p, at.storage, at.slot);
  }
  p.send(
      OutPacket(ITEM_SEED_SPHERE_UPGRADE).AddUInt8(result).AddUInt8(step).AddUInt8(at.storage).AddUInt8(at.slot).AddBool(false));
}

// ---- ranks of gems ------------------------------------------------------------------------------------------------
const Costs kOpenRank{30'000, 80, {{kSteadyStone, 1}}}, kRaiseRank{8'000, 75, {{kDuskStone, 1}}};

void askRanks(Peer& p, InPacket&) {
  OutPacket answer(QUELT_UPGRADE_DATA);
  for (u8 rank = 0; rank < 3; ++rank)
    for (u8 opens : {0, 1}) {
      const Costs& c = opens ? kOpenRank : kRaiseRank;
      answer.AddUInt8(rank).AddUInt8(opens).AddFloat(c.chance).AddInt64(c.gold);
      addThings(answer, c);
    }
  p.send(answer);
}
template <PacketCode code>
void workOnRank(Peer& p, InPacket& in) {
  enum Answer : u8 { kTold, kRefused, kNoGold, kNoThings };
  constexpr bool opens = code == QUELT_UPGRADE_RANK;
  const Place at(in);
  const u8 rank = in.GetUInt8();
  auto* gem = itemAt(p, at.storage, at.slot);
  const bool possible =
      gem && gem->isGem() && rank < 3 && (opens ? rank == gem->sockets : rank < gem->sockets && gem->inSockets[rank].level < 10);
  const u8 result = possible ? (opens ? kOpenRank : kRaiseRank).pay(p) : u8(kImpossible);
  if (result == kDone && opens) gem->inSockets[gem->sockets++] = {u8(roll(1, 2)), 0};
  if (result == kDone && !opens) ++gem->inSockets[rank].level;
  if (gem) showItem(p, at.storage, at.slot);
  const u8 told = result <= kFailed ? kTold : result == kTooExpensive ? kNoGold : result == kNoMaterials ? kNoThings : kRefused;
  p.send(OutPacket(code).AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(rank).AddUInt8(told).AddBool(result == kDone));
}

// ---- gems in pentagrams -------------------------------------------------------------------------------------------
enum Setting : u8 { kSet, kNotPossible, kNoKeyOrRoom };
constexpr u16 gemOf(u8 socket) { return itemId(12, u16(221 + 10 * socket)); }

void tellSetting(Peer& p, OutPacket& answer, const Place& at, u8 result) {
  if (result == kSet) showItem(p, at.storage, at.slot);
  p.send(answer.AddUInt8(result));
}
void openGemSocket(Peer& p, InPacket& in) {
  const Place at(in);
  const u8 socket = in.GetUInt8();
  const u16 key = itemId(14, u16(312 + socket));  // the first one needs none
  auto* i = itemAt(p, at.storage, at.slot);
  u8 result = kNotPossible;
  if (i && i->isPentagram() && socket < i->gems.size() && !i->gems[socket].isOpen)
    result = socket && exchange(p, {.uses = {{key, 1}}}) != Missing::Nothing ? kNoKeyOrRoom : kSet;
  if (result == kSet) i->gems[socket].isOpen = true;
  OutPacket answer(PENTAGRAM_UNLOCK_SLOT);
  tellSetting(p, answer.AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(socket), at, result);
}
void setGem(Peer& p, InPacket& in) {
  const Place at(in);
  const u8 socket = in.GetUInt8(), from = in.GetUInt8();
  auto *i = itemAt(p, at.storage, at.slot), *gem = itemAt(p, kBag, from);
  const bool fits = i && gem && socket < i->gems.size() && i->gems[socket].isOpen && !i->gems[socket].ranks &&
                    gem->id == gemOf(socket) && gem->sockets;
  const RealmItem::GemSocket set = fits ? RealmItem::GemSocket{true, gem->sockets, gem->inSockets} : RealmItem::GemSocket();
  const bool possible = fits && exchange(p, {.goes = {{kBag, from}}}) == Missing::Nothing;
  if (possible) i->gems[socket] = set;
  OutPacket answer(PENTAGRAM_ADD_QUELT);
  tellSetting(p, answer.AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(socket).AddUInt8(from), at,
              possible ? kSet : kNotPossible);
}
void takeGem(Peer& p, InPacket& in) {
  const Place at(in);
  const u8 socket = in.GetUInt8();
  auto* i = itemAt(p, at.storage, at.slot);
  u8 result = kNotPossible;
  if (i && socket < i->gems.size() && i->gems[socket].ranks) {
    auto& set = i->gems[socket];
    const RealmItem gem{.id = gemOf(socket), .sockets = set.ranks, .inSockets = set.options};
    result = exchange(p, {.comes = {gem}}) == Missing::Nothing ? kSet : kNoKeyOrRoom;
    if (result == kSet) set = {true};
  }
  OutPacket answer(PENTAGRAM_REMOVE_QUELT);
  tellSetting(p, answer.AddUInt8(at.storage).AddUInt8(at.slot).AddUInt8(socket), at, result);
}

// ---- Pell Loam makes seeds and ripens them ------------------------------------------------------------------------
const Costs kSeed{15'000, 80, {{kHusk, 10}}, 4}, kRipe{60'000, 60, {{kRiverstone, 3}}, 12};

void makeSeeds(Peer& p, InPacket& in) {
  enum Refusal : u8 { kFull = 6, kLack = 7 };
  const i32 amount = std::clamp<i32>(in.GetUInt16(), 1, 20);
  if (!p.character) return;
  std::vector<RealmItem> made;
  while (i32(made.size()) < amount) made.push_back({.id = u16(kFirstSeed + roll(0, kSeedKinds - 1)), .level = u8(roll(0, 2))});
  const u8 result = kSeed.pay(p, amount, {.comes = made});
  OutPacket answer(SEED_MASTER_CREATE);
  answer.AddUInt8(result <= kFailed ? result : result == kNoRoom ? u8(kFull) : u8(kLack));
  if (result != kDone) return p.send(answer);
  answer.AddUInt16(u16(made.size()));
  for (auto& seed : made) addRecord(answer, seed);
  p.send(answer.AddBool(isFull(p)));
}
void ripen(Peer& p, InPacket& in) {
  const u8 slot = in.GetUInt8(), other = in.GetUInt8();
  auto *seed = itemAt(p, kBag, slot), *given = itemAt(p, kBag, other);
  const bool possible =
      slot != other && seed && given && isSeed(seed->id) && isSeed(given->id) && seed->id < kFirstSeed + kSeedKinds;
  const u8 result = possible ? kRipe.pay(p, 1, {.goes = {{kBag, other}}}) : u8(kWrongItem);
  if (result == kDone) {
    seed->id = u16(seed->id + kSeedKinds);
    showItem(p, kBag, slot);
  }
  p.send(OutPacket(SEED_MASTER_UPGRADE).AddUInt8(slot).AddUInt8(other).AddUInt8(result).AddBool(isFull(p)));
}

// ---- Ada Sprocket keeps the tesseract -----------------------------------------------------------------------------
struct Recipe {
  RealmItem product;
  Costs costs;
};
const Recipe kRecipes[] = {{{.id = kDuskStone}, {5'000, 85, {{kRiverstone, 6}}, 5}},
                           {{.id = kSteadyStone}, {9'000, 75, {{kRiverstone, 9}}, 5}},
                           {{.id = kHusk, .durability = 10}, {4'000, 95, {{kRiverstone, 2}}, 5}}};
const Costs kLuck{80'000, 40, {{kDuskStone, 2}, {kSteadyStone, 1}}, 5};  // for something that has none yet

const Recipe* recipe(u32 entry) { return entry - 1 < std::size(kRecipes) ? &kRecipes[entry - 1] : nullptr; }
OutPacket& addCosts(OutPacket& p, const Peer& peer, const Costs& c) {
  addMaterials(p, c).AddInt64(c.gold).AddUInt8(c.chance).AddUInt8(0).AddInt32(c.points).AddBool(isFull(peer));
  return p.AddBool(true).AddBool(owned(*peer.character, kLuckyKnot) > 0);
}
void showRecipes(Peer& p, InPacket&) {
  OutPacket list(TESSERACT_CREATE_SECTION);
  list.AddUInt8(u8(std::size(kRecipes)));
  for (u32 entry = 1; auto& r : kRecipes) list.AddUInt32(entry++).AddUInt16(r.product.id);
  p.send(list);
}
void showRecipe(Peer& p, InPacket& in) {
  auto* r = recipe(in.GetUInt32());
  if (!r || !p.character) return;
  OutPacket answer(TESSERACT_CREATE_REQUIREMENTS);
  p.send(addCosts(addRecord(answer, r->product), p, r->costs).AddInt32(10));
}
void makeThing(Peer& p, InPacket& in) {
  enum Refusal : u8 { kRefused = 2, kTooDear, kLacks };
  auto* r = recipe(in.GetUInt32());
  const bool lucky = in.GetBool();
  const i32 amount = std::clamp(in.GetInt32(), 1, 10);
  Costs costs = r ? r->costs.withKnot(lucky) : Costs();
  costs.points *= amount;
  RealmItem made = r ? r->product : RealmItem();
  made.durability = u16(made.durability * amount);
  u8 result = p.character ? costs.pay(p, amount, {.comes = {made}}) : u8(kImpossible);
  if (constexpr i32 kTesseract = 2745, kBagIsFull = 349; result == kNoRoom)  // the answer has no code for it
    p.send(OutPacket(MESSAGE_BOX_ID).AddInt32(kTesseract).AddInt32(kBagIsFull));
  if (result > kFailed) result = result == kTooExpensive ? kTooDear : result == kNoMaterials ? kLacks : kRefused;
  OutPacket answer(TESSERACT_CREATE);
  answer.AddUInt8(result);
  if (result == kDone) addRecord(answer.AddUInt16(1), made);
  p.send(answer);
}
bool canHaveLuck(const RealmItem& i) { return isGear(i.id) && !i.luck; }
void showFitting(Peer& p, InPacket&) {
  if (!p.character) return;
  OutPacket items(TESSERACT_APPLY_ITEM_LIST);
  i32 count = 0;
  for (u8 storage : {kWorn, kBag})
    for (auto& [slot, i] : storage == kBag ? p.character->bag : p.character->worn)
      if (canHaveLuck(i)) addRecord(items.AddUInt8(storage).AddUInt8(slot), i), ++count;
  p.send(OutPacket(TESSERACT_APPLY_ITEM_LIST).AddInt32(count).AddArray(items.Payload()));
}
void showChanged(Peer& p, InPacket& in) {
  in.GetUInt32();
  const Place at(in);
  auto* i = itemAt(p, at.storage, at.slot);
  OutPacket answer(TESSERACT_APPLY_SELECT_ITEM);
  answer.AddUInt8(i && canHaveLuck(*i) ? kDone : kFailed);
  if (!i || !canHaveLuck(*i)) return p.send(answer);
  RealmItem changed = *i;
  changed.luck = 1;
  addRecord(addRecord(answer, *i), changed);
  p.send(answer.AddUInt8(0).AddUInt8(0).AddUInt8(0).AddUInt8(0));  // no attributes
}
void change(Peer& p, InPacket& in) {
  enum Refusal : u8 { kRefused = 2, kLacks, kTooDear };
  in.GetUInt32();
  const Place at(in);
  const bool lucky = in.GetBool();
  auto* i = itemAt(p, at.storage, at.slot);
  const u8 result = i && canHaveLuck(*i) ? kLuck.withKnot(lucky).pay(p) : u8(kImpossible);
  if (result == kDone) i->luck = 1, showItem(p, at.storage, at.slot);
  const u8 told = result <= kFailed         ? result
                  : result == kTooExpensive ? u8(kTooDear)
                  : result == kNoMaterials  ? u8(kLacks)
                                            : u8(kRefused);
  p.send(OutPacket(TESSERACT_APPLY).AddUInt8(told));
}
}  // namespace

void openSeedMaster(Peer& p) {
  OutPacket open(SEED_MASTER_OPEN);
  open.AddUInt8(kSeed.chance).AddInt32(kSeed.points).AddBool(isFull(p)).AddInt64(kSeed.gold).AddUInt8(20);
  open.AddUInt8(1).AddBool(false).AddUInt16(kHusk).AddInt32(10).AddUInt8(kSeedKinds);
  for (u16 kind = 0; kind < kSeedKinds; ++kind) open.AddUInt16(u16(kFirstSeed + kind)).AddUInt16(1);
  open.AddUInt8(1).AddUInt8(0).AddUInt8(kRipe.chance).AddInt32(kRipe.points).AddBool(isFull(p)).AddInt64(kRipe.gold);
  p.send(addThings(open.AddUInt8(u8(kRipe.things.size())), kRipe));
}
void openTesseract(Peer& p) { p.send(OutPacket(TESSERACT_OPEN)); }

void addUpgrades(Realm& realm) {
  realm.on(ITEM_LEVEL_UPGRADE_REQUIREMENTS, askLevel);
  realm.on(ITEM_LEVEL_UPGRADE, raiseLevel);
  realm.on(ITEM_OPTION_UPGRADE_REQUIREMENTS, askOption);
  realm.on(ITEM_OPTION_UPGRADE, raiseOption);
  realm.on(ITEM_UPGRADE_SOCKET_EXPANSION_REQUIREMENTS, askNewSocket);
  realm.on(ITEM_UPGRADE_SOCKET_EXPANSION, addSocket);
  realm.on(ITEM_UPGRADE_SEED_SPHERE_LIST, askSeeds);
  realm.on(ITEM_SEED_SPHERE_UPGRADE_REQUIREMENTS, askSocket);
  realm.on(ITEM_SEED_SPHERE_UPGRADE, changeSocket);
  realm.on(QUELT_UPGRADE_DATA, askRanks);
  realm.on(QUELT_UPGRADE_LEVEL, workOnRank<QUELT_UPGRADE_LEVEL>);
  realm.on(QUELT_UPGRADE_RANK, workOnRank<QUELT_UPGRADE_RANK>);
  realm.on(PENTAGRAM_UNLOCK_SLOT, openGemSocket);
  realm.on(PENTAGRAM_ADD_QUELT, setGem);
  realm.on(PENTAGRAM_REMOVE_QUELT, takeGem);
  realm.on(SEED_MASTER_CREATE, makeSeeds);
  realm.on(SEED_MASTER_UPGRADE, ripen);
  realm.on(TESSERACT_CREATE_SECTION, showRecipes);
  realm.on(TESSERACT_CREATE_REQUIREMENTS, showRecipe);
  realm.on(TESSERACT_CREATE, makeThing);
  realm.on(TESSERACT_APPLY_SECTION,
           [](Peer& p, InPacket&) { p.send(OutPacket(TESSERACT_APPLY_SECTION).AddUInt8(1).AddUInt32(1).AddUInt16(kLuckyKnot)); });
  realm.on(TESSERACT_APPLY_REQUIREMENTS, [](Peer& p, InPacket&) {
    if (!p.character) return;
    OutPacket answer(TESSERACT_APPLY_REQUIREMENTS);
    p.send(addCosts(answer, p, kLuck).AddUInt32(0));
  });
  realm.on(TESSERACT_APPLY_ITEM_LIST, showFitting);
  realm.on(TESSERACT_APPLY_SELECT_ITEM, showChanged);
  realm.on(TESSERACT_APPLY, change);
}
