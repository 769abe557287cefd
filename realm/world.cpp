// The world as far as the realm has one: who stands and strolls near Ringwell Square, and where its players are.
#include <random>

#include "map/tile_grid.h"
#include "realm/arena.h"
#include "realm/effects.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
struct Gate {  // there and back again
  u16 world;
  u8 model;
  f32 x, z, direction;
  u16 leadsTo;
  f32 toX, toZ;
};
constexpr Gate kGates[] = {{0, 1, 144.5f, 129, 290, 2, 128, 120}, {2, 2, 131, 118, 200, 0, 136, 130}};
constexpr Road kRoads[] = {{0, 124.5f, 130.5f, 0, 1, 0, 0}, {0, 165, 131, 200, 1, 0, 205500}, {0, 152, 101, 0, 1, 0, 205501},
                           {0, 82, 67, 100, 14, 0, 205516}, {2, 128, 120, 1200, 60, 0, 0},    {7, 128, 118, 4500, 90, 0, 0},
                           {10, 128, 120, 9000, 130, 0, 0}, {2, 128, 120, 1200, 60, 1, 0}};
struct Mark {  // on the map of Thornwater
  f32 x, z;
  u8 picture;
  i32 text;
};
constexpr Mark kMarks[] = {{125, 121, 0, 1},  {133, 131, 1, 2},  {121, 131, 2, 3}, {186, 128, 8, 9},
                           {193, 139, 9, 10}, {152, 101, 9, 15}, {77, 69, 9, 18}};

constexpr u16 kGuide = 843;    // Old Sedge's Sister: leads newcomers to their first beasts
constexpr i32 kNewcomer = 10;  // below that level

void talk(Peer& p, InPacket& in) {
  auto& all = p.realm.tables.inhabitants;
  const u32 index = in.GetUInt32() - kFirstInhabitant;
  if (!p.character || index >= all.size()) return;
  if (all[index].creature == kGuide && !std::exchange(p.character->knowsTheWay, true))
    p.send(OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(kFirstInhabitant + index).AddUInt16(kWantsToSpeak).AddBool(true));
  talkTo(p, all[index].creature);
  giveAdvice(p, all[index].creature);
}

// ---- the town lives around whoever is there
// Somebody goes a few steps from home. With a die of its own: fights go the same way, whoever strolls.
void stroll(Peer& p) {
  static std::minstd_rand chance(7);
  auto& all = p.realm.tables.inhabitants;
  const u32 who = u32(chance() % all.size());
  auto& beast = p.realm.state.beasts[who];
  auto step = [] { return f32(chance() % 7) - 3; };
  const Vec2 to{all[who].x + step(), all[who].z + step()};
  if (!p.character || p.character->world != 0 || all[who].speed <= 0 || beast.life <= 0 || beast.foe) return;
  if (!p.realm.ground(0).IsWalkZone(to.x, to.y)) return;
  beast.x = to.x, beast.z = to.y;
  tellWorld(p, OutPacket(WALK).AddUInt32(kFirstInhabitant + who).AddUInt8(1).AddFloat(beast.x).AddFloat(beast.z));
}
void watchOver(Peer& p) {  // who is quiet for long may save power
  constexpr f64 kQuiet = 300;
  if (const bool away = p.realm.now() - p.heardAt > kQuiet; away != std::exchange(p.isAway, away))
    p.send(OutPacket(AFK_MODE).AddBool(away));
}
void live(Peer& p) {
  stroll(p);
  lookAround(p);
  lookAtGround(p);
  watchOver(p);
  keepCompany(p);
  p.after(0.7, live);
}

void sendGates(Peer& p) {
  constexpr u8 kZone = 0, kReach = 4;
  OutPacket list(GATE_LIST);
  for (u16 id = 0; auto& g : kGates) {
    ++id;
    if (g.world != p.character->world) continue;
    list.AddUInt16(id).AddUInt16(g.leadsTo).AddUInt8(kZone).AddUInt8(g.model).AddUInt8(0);
    list.AddFloat(g.x).AddFloat(g.z).AddFloat(g.direction).AddUInt8(kReach);
  }
  p.send(list);
}
void useGate(Peer& p, InPacket& in) {
  size_t gate = size_t(in.GetUInt16()) - 1;
  enum Refusal : u8 { kNotNow = 1, kTooLow = 3 };
  if (!p.character || gate >= std::size(kGates)) return p.send(OutPacket(GATE_USE).AddUInt8(kNotNow));
  auto road = std::ranges::find(kRoads, kGates[gate].leadsTo, &Road::world);  // which asks for as much
  if (road != std::end(kRoads) && p.character->level < road->level)
    return p.send(OutPacket(GATE_USE).AddUInt8(kTooLow).AddInt32(road->level));
  arrive(p, kGates[gate].leadsTo, kGates[gate].toX, kGates[gate].toZ);
}

// ---- the map, and travelling
void sendRoads(Peer& p) {
  OutPacket list(WARP_LIST);
  for (u16 id = 0; auto& r : kRoads) addRoad(list, p, ++id, r);
  p.send(list);
}
void sendTier(Peer& p) {  // of the map; none in the valley that everybody begins in
  constexpr i32 kLevels = 50;
  auto road = std::ranges::find(kRoads, p.character->world, &Road::world);
  const i32 level = road == std::end(kRoads) ? 1 : road->level;
  p.send(OutPacket(MAP_TIER).AddUInt8(u8(level / kLevels)));
}
void sendTime(Peer& p) {
  const std::tm now = p.realm.clockAt(p.realm.now());
  p.send(OutPacket(SERVER_TIME).AddUInt8(u8(now.tm_hour)).AddUInt8(u8(now.tm_min)).AddUInt8(u8(std::min(now.tm_sec, 59))));
}
void travel(Peer& p, InPacket& in) {
  const size_t road = size_t(in.GetUInt16()) - 1;
  if (!p.character || road >= std::size(kRoads)) return;
  travelOn(p, kRoads[road]);
}
void showBoss(Peer& p) {  // when the nearest to come will be there
  OutPacket boss(MINIMAP_BOSS);
  auto& all = p.realm.tables.inhabitants;
  for (size_t i = 0; p.character->world == 0 && i < all.size(); ++i)
    if (auto& b = p.realm.state.beasts[i]; all[i].special >= 0 && b.life <= 0)
      return p.send(boss.AddBool(false).AddUInt32(u32(std::max(b.back - p.realm.now(), 1.0))));
  p.send(boss);
}
void openMap(Peer& p, InPacket& in) {
  if (!in.GetBool() || !p.character) return;
  OutPacket marks(MINIMAP);
  if (p.character->world == 0)
    for (auto& m : kMarks) marks.AddFloat(m.x).AddFloat(m.z).AddUInt8(m.picture).AddInt32(m.text);
  if (!p.arena || p.character->world == 0) p.send(marks);  // arenas have their own
  showParty(p, true);
  showBoss(p);
}
void showSpots(Peer& p, InPacket& in) {
  u16 world = in.GetUInt16();
  const i32 level = p.character ? p.character->level : 1;
  OutPacket spots(WORLD_SPOT);
  spots.AddUInt16(world);
  if (world == 0) spots.AddFloat(174).AddFloat(133).AddUInt8(0);
  const Inhabitant* prey = nullptr;  // the strongest that is no stronger than the hunter; else the first
  for (auto& who : p.realm.tables.inhabitants)
    if (who.speed > 0 && who.special < 0 && (!prey || (who.level > prey->level && who.level <= level))) prey = &who;
  if (world == 0 && prey) spots.AddFloat(prey->x).AddFloat(prey->z).AddUInt8(1);
  p.send(spots);
}

void greetInTown(Peer& p) {
  lookAround(p);
  if (p.realm.greetTown) p.realm.greetTown(p);
  showGround(p);
  showRocks(p);
  greetTrader(p);
  greetShopper(p);
  if (std::exchange(p.lives, true)) return;
  p.after(2, live);
  p.after(4, [](Peer& q) { giveAdvice(q); });
}
void worldLoaded(Peer& p, InPacket&) {
  if (!p.character) return;
  sendGates(p);
  sendRoads(p);
  sendTier(p);
  sendTime(p);
  p.inView.clear();
  p.arrives = true;
  p.pose = 0;
  showPlayer(p, p);
  sendItems(p);
  sendSkillTrees(p);
  sendLooks(p);
  greetFighter(p);
  sendHunting(p);
  constexpr u16 kSinkingRing = 18;  // who isn't awake there, sinks
  const bool mayHunt = p.character->world != kSinkingRing;
  if (!mayHunt || !p.mayHunt) p.send(OutPacket(AUTOATTACK_STATE).AddBool(false).AddBool(mayHunt).AddUInt8(0));
  p.mayHunt = p.account->mayHunt = mayHunt;
  sendQuest(p);
  showCharacter(p);
  Arena::Arrive(p);
  greetActivities(p);
  p.send(OutPacket(PacketCode::ACCOUNT_MANAGER_STATE).AddBool(false));  // may change password and address, too
  if (p.realm.greetFriend) p.realm.greetFriend(p);
  for (auto& other : p.realm.peers)
    if (other.get() != &p && other->character && other->character->world == p.character->world) {
      showPlayer(p, *other);
      showPlayer(*other, p);
      showCompany(*other);
    }
  p.arrives = false;
  showCompany(p);
  if (p.character->world == 0) greetInTown(p);
  if (p.realm.greetParty) p.realm.greetParty(p);
  p.isThere = true;
  p.realm.lookAtDues(p);
}
void walked(Peer& p, InPacket& in) {
  if (!p.character || in.GetInt64() != p.places) return;
  in.Skip(4 + 4 + 4);
  u8 kind = in.GetUInt8();
  if (kind == 1 && in.GetInt32() == 1) p.character->x = in.GetFloat(), p.character->z = in.GetFloat();
  OutPacket walk(WALK);
  walk.AddUInt32(p.account->unitIndex()).AddUInt8(kind);
  if (kind == 1) walk.AddFloat(p.character->x).AddFloat(p.character->z), p.pose = 0;
  tellOthers(p, walk);
}
void acted(Peer& p, InPacket& in) {  // turns, or rests
  constexpr u16 kFirstPose = 2, kLastPose = 5;
  in.Skip(4);
  const u16 action = in.GetUInt16();
  const f32 direction = in.GetFloat();
  if (!p.character) return;
  const u32 me = p.account->unitIndex();
  p.pose = action >= kFirstPose && action <= kLastPose ? u8(action) : 0;
  if (p.pose)  // exactly there: on the bench, not beside it
    tellOthers(p, OutPacket(POSITION).AddUInt32(me).AddFloat(p.character->x).AddFloat(p.character->z).AddFloat(direction));
  tellOthers(p, OutPacket(ACTION).AddUInt32(me).AddUInt16(action).AddFloat(direction).AddUInt32(0));
}
}  // namespace

void showPerson(Peer& to, u32 unit, const RealmCharacter& c, Vec2 at, u8 lifePercent, f32 direction, u8 state) {
  constexpr u8 kInnocent = 3;
  OutPacket view(VIEWPORT_PLAYER), worn(EQUIPMENT_ITEMS);
  view.AddUInt32(unit).AddFloat(at.x).AddFloat(at.y).AddFloat(direction).AddUInt8(lifePercent).AddInt16(i16(c.level));
  view.AddUInt8(state).AddUInt16(0).AddUInt8(c.classId).AddUInt8(kInnocent).AddString(c.name).AddFloat(kRunning);
  to.send(view.AddUInt8(0).AddString("").AddString(""));
  to.send(worn.AddUInt32(unit).AddBool(false).AddArray(previewsOf(c)));
}
void showPlayer(Peer& to, const Peer& whom) {
  showPerson(to, whom.account->unitIndex(), *whom.character, {whom.character->x, whom.character->z}, 100, 180,
             whom.arrives ? u8(1) : whom.pose);
  if (const f32 speed = speedOf(whom); speed != kRunning)
    to.send(OutPacket(VIEWPORT_MOVEMENT_SPEED).AddUInt32(whom.account->unitIndex()).AddFloat(speed));
}
static u8 faceOf(u16 creature) {  // in the target's frame
  constexpr u8 kNobody = 255, kBoar = 4;
  return creature <= 5 ? u8(creature - 1) : creature == 6 ? kBoar : kNobody;
}
OutPacket creatureView(u32 unit, const Inhabitant& i, f32 x, f32 z, u8 lifePercent) {
  constexpr u8 kSphere = 1, kBox = 2, kNoShape = 255, kNone = 255, kWeak = 10, kStrong = 2;
  const bool hunted = i.kind == Inhabitant::kMonster;
  const u8 rank = !hunted ? kNone : i.level < 5 ? kWeak : i.level > 12 ? kStrong : kNone;
  const u8 shape = i.wide > 0 ? kBox : i.radius > 0 ? kSphere : kNoShape;
  OutPacket view(VIEWPORT_CREATURE);
  view.AddUInt32(unit)
      .AddFloat(x)
      .AddFloat(z)
      .AddFloat(i.direction)
      .AddUInt8(lifePercent)
      .AddInt16(i.level)
      .AddFloat(i.scale)
      .AddUInt8(0)
      .AddUInt16(i.creature)
      .AddUInt8(i.kind)
      .AddBool(false)
      .AddBool(i.special >= 0)
      .AddFloat(i.speed)
      .AddUInt8(shape)
      .AddFloat(0)
      .AddFloat(i.radius)
      .AddFloat(0);
  if (i.wide > 0) view.AddFloat(i.wide).AddFloat(2 * i.radius).AddFloat(1);
  else if (i.radius > 0) view.AddFloat(i.radius);
  return view.AddUInt8(rank).AddUInt8(hunted ? faceOf(i.creature) : kNone);
}
void lookAround(Peer& p) {
  constexpr f32 kComes = 44, kGoes = 52;  // tiles
  if (!p.character || p.character->world != 0) return;
  auto& all = p.realm.tables.inhabitants;
  for (u32 i = 0; i < all.size(); ++i) {
    auto& b = p.realm.state.beasts[i];
    if (b.life <= 0 && p.realm.now() >= b.back) heal(all[i], b);
    const f32 far = std::hypot(p.character->x - b.x, p.character->z - b.z);
    if (!p.inView.contains(i) && b.life > 0 && far < kComes) {
      p.inView.insert(i);
      p.send(creatureView(kFirstInhabitant + i, all[i], b.x, b.z, b.percent()));
      if (all[i].creature == kGuide && !p.character->knowsTheWay && p.character->level < kNewcomer)
        p.send(OutPacket(VIEWPORT_BUFF_UPDATE).AddUInt32(kFirstInhabitant + i).AddUInt16(kWantsToSpeak).AddBool(false));
      if (constexpr u8 kElements = 5; all[i].special >= 0)  // bosses have one
        p.send(OutPacket(ELEMENTAL_ATTRIBUTE_VIEWPORT)
                   .AddUInt32(kFirstInhabitant + i)
                   .AddUInt8(u8(1 + (all[i].creature + 3) % kElements)));
    } else if (p.inView.contains(i) && far > kGoes) {
      p.inView.erase(i);
      p.send(OutPacket(VIEWPORT_REMOVE).AddUInt8(0).AddUInt32(kFirstInhabitant + i));
    }
  }
}
void forgetView(Peer& p) {
  for (u32 i : std::exchange(p.inView, {})) p.send(OutPacket(VIEWPORT_REMOVE).AddUInt8(0).AddUInt32(kFirstInhabitant + i));
  forgetGround(p);
}
void showCompany(Peer& p) {
  constexpr u8 kPetsAtWork = 3, kNobody = 255;
  constexpr u16 kNone = 0xFFFF;
  auto& c = *p.character;
  const u32 me = p.account->unitIndex();
  tellWorld(p, mountOf(p));
  const auto pet = c.pets.begin();
  const bool works = pet != c.pets.end() && pet->first < kPetsAtWork;
  tellWorld(
      p, OutPacket(PET_VIEWPORT).AddUInt32(me).AddUInt16(works ? pet->second.id : kNone).AddUInt8(works ? pet->first : kNobody));
  constexpr u16 kBorrowedShapes = 6666, kKilnling = 14;  // a ring that lends one
  const bool isShaped = std::ranges::any_of(c.worn, [](auto& i) { return i.second.id == kBorrowedShapes; });
  if (std::exchange(p.isShaped, isShaped) || isShaped)
    tellWorld(p, OutPacket(SKIN).AddUInt32(me).AddUInt16(isShaped ? kKilnling : kNone));
}
std::string creatureName(const Peer& p, u16 creature) { return p.realm.tables.text(p.account->language, "Monster", creature); }
void tell(Peer& p, sv line) {
  constexpr u8 kNotice = 5;
  p.send(OutPacket(MESSAGE).AddUInt8(kNotice).AddUInt32(0).AddString(line));
}
bool isNews(Peer& p, sv what) { return p.character && p.character->told.emplace(what).second; }
void giveAdvice(Peer& p, u16 creature) {
  if (!p.character) return;
  auto& advice = p.realm.tables.advice;
  const Advice* last = nullptr;
  for (auto& a : advice)
    if (a.level <= p.character->level && a.creature == (creature ? creature : advice[0].creature)) last = &a;
  if (!last || (!isNews(p, last->text) && !creature)) return;  // whoever is asked says it again
  auto& all = p.realm.tables.inhabitants;
  const u32 who = u32(std::ranges::find(all, last->creature, &Inhabitant::creature) - all.begin());
  const std::string name = creatureName(p, last->creature);  // it may be far away
  p.send(OutPacket(TALK).AddUInt8(0).AddUInt32(kFirstInhabitant + who).AddString(name).AddString(inWords(p, last->text)));
}
void tellWorld(Peer& near, const OutPacket& packet) {
  if (!near.character) return;
  for (auto& p : std::vector(near.realm.peers))
    if (p->character && p->character->world == near.character->world) p->send(packet);
}
void tellOthers(Peer& p, const OutPacket& packet) {
  if (!p.character) return;
  for (auto& other : std::vector(p.realm.peers))
    if (other->account != p.account && other->character && other->character->world == p.character->world) other->send(packet);
}
void vanish(Peer& p) {
  if (!p.character) return;
  if (constexpr u8 kTooFar = 3; p.character->trade) p.send(OutPacket(TRADE_CLOSE).AddUInt8(kTooFar));
  endTrade(p);
  tellOthers(p, OutPacket(VIEWPORT_REMOVE).AddUInt8(0).AddUInt32(p.account->unitIndex()));
}
void leaveWorld(Peer& p) {
  Arena::GiveUp(p);
  vanish(p);
  if (p.character) endFights(p), ++p.visits;
  p.character = nullptr;
  p.isThere = p.lives = p.recovers = p.leaves = false;
  p.minesAt = p.rivalAt = 0;
  p.party.clear();
}

void addRoad(OutPacket& list, const Peer& p, u16 id, const Road& r) {
  list.AddUInt16(id)
      .AddString(r.name ? inWords(p, r.name) : "")
      .AddInt64(r.price)
      .AddInt32(r.level)
      .AddUInt8(0)
      .AddUInt16(r.world)
      .AddUInt8(0);
  list.AddUInt32(r.flag).AddBool(r.name);
}
void travelOn(Peer& p, const Road& r) {
  auto refuse = [&p](const std::string& why) { p.send(OutPacket(MESSAGE_BOX).AddString(inWords(p, 205309)).AddString(why)); };
  if (p.character->level < r.level) return refuse(inWords(p, 205310, r.level));
  if (exchange(p, {.money = {{Purse::Gold, -r.price}}}) != Missing::Nothing) return refuse(inWords(p, 205311, r.price));
  arrive(p, r.world, r.x, r.z);
}
bool isForArenas(u16 world) {
  return std::ranges::any_of(arenaPlays(), [=](auto& play) { return play.second.start && play.second.start->world == world; });
}
void noteWhereItWas(RealmCharacter& c) {
  if (!isForArenas(c.world)) c.leftFrom = {c.world, c.x, c.z};
}
void arrive(Peer& p, u16 world, f32 x, f32 z) {
  vanish(p);
  forgetView(p);
  auto& c = *p.character;
  noteWhereItWas(c);
  c.world = world, c.x = x, c.z = z;
  OutPacket place(WARP);
  p.send(addPlace(place, p));
}
OutPacket& addPlace(OutPacket& to, Peer& p) {
  auto& c = *p.character;
  return to.AddUInt16(c.world).AddFloat(c.x).AddFloat(c.z).AddFloat(180).AddInt64(++p.places).AddUInt16(c.world);
}

void addWorld(Realm& realm) {
  realm.on(LOADED_WORLD_SCENE, worldLoaded);
  realm.on(WORLD_LOADED, worldLoaded);  // after a change of maps
  realm.on(NPC_TALK, talk);
  realm.on(GATE_USE, useGate);
  realm.on(WARP, travel);
  realm.on(MINIMAP, openMap);
  realm.on(WORLD_SPOT, showSpots);
  realm.on(WALK, walked);
  realm.on(ACTION, acted);
  realm.clientLeft = [](Peer& p) {
    vanish(p);
    if (p.character) endFights(p);
  };
}
