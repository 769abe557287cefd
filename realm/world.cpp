// The world as far as the realm has one: who stands and strolls near Ringwell Square, and where its players are.
#include <random>

#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
enum Kind : u8 { kMonster = 2, kPerson = 4 };
constexpr Inhabitant kThornwater[] = {
    {229, kPerson, 125, 121, 20, 50, 0},       {247, kPerson, 133, 131, 220, 50, 0},   {249, kPerson, 121, 131, 120, 50, 0},
    {257, kPerson, 134, 121, 300, 50, 0},      {1, kMonster, 150, 108, 10, 3, 1.5f},   {1, kMonster, 153, 112, 80, 3, 1.5f},
    {2, kMonster, 148, 115, 190, 6, 3},        {2, kMonster, 156, 106, 250, 6, 3},     {3, kMonster, 160, 114, 30, 9, 3},
    {4, kMonster, 158, 120, 130, 14, 2.5f},    {4, kMonster, 152, 122, 330, 14, 2.5f}, {414, kPerson, 128, 135, 180, 50, 0},
    {707, kPerson, 133.5f, 134, 230, 50, 0},   {841, kPerson, 131, 126, 0, 50, 0},     {842, kPerson, 132.5f, 128, 270, 50, 0},
    {258, kPerson, 124.3f, 126.2f, 60, 50, 0}, {372, kPerson, 118, 129, 90, 50, 0},    {371, kPerson, 129.6f, 130.6f, 250, 50, 0},
    {375, kPerson, 122.8f, 128.2f, 70, 50, 0},
};
struct Gate {  // there and back again
  u16 world;
  f32 x, z, direction;
  u16 leadsTo;
  f32 toX, toZ;
};
constexpr Gate kGates[] = {{0, 144.5f, 129, 290, 2, 128, 120}, {2, 131, 118, 200, 0, 136, 130}};
struct Road {  // to travel on, from anywhere
  u16 world;
  f32 x, z;
  i64 price;
  i32 level;
  u32 flag;          // 1: nobody fights there
  const char* name;  // none: that of the map
};
constexpr Road kRoads[] = {
    {0, 131, 124, 0, 1, 0, ""},     {0, 165, 131, 200, 1, 0, "The ford"}, {0, 155, 105, 0, 1, 0, "Hare Meadow"},
    {2, 128, 120, 1200, 60, 0, ""}, {7, 128, 118, 4500, 90, 0, ""},       {10, 128, 120, 9000, 130, 0, ""},
    {2, 128, 120, 1200, 60, 1, ""}};
struct Mark {  // on the map of Thornwater
  f32 x, z;
  u8 picture;
  i32 text;
};
constexpr Mark kMarks[] = {{125, 121, 0, 1}, {133, 131, 1, 2}, {121, 131, 2, 3}, {215, 150, 8, 9}, {154, 112, 9, 10}};
constexpr f32 kRunning = 6;  // tiles a second

void showPlayer(Peer& to, const Peer& whom) {
  const RealmCharacter& c = *whom.character;
  to.send(OutPacket(VIEWPORT_PLAYER)
              .AddUInt32(whom.account->unitIndex())
              .AddFloat(c.x)
              .AddFloat(c.z)
              .AddFloat(180)
              .AddUInt8(100)
              .AddInt16(i16(c.level))
              .AddUInt8(0)
              .AddUInt16(0)
              .AddUInt8(c.classId)
              .AddUInt8(3)
              .AddString(c.name)
              .AddFloat(kRunning)
              .AddUInt8(0)
              .AddString("")
              .AddString(""));
  OutPacket worn(EQUIPMENT_ITEMS);
  worn.AddUInt32(whom.account->unitIndex()).AddBool(false);
  to.send(worn.AddArray(previewsOf(c)));
  to.send(mountOf(whom));
}
void talk(Peer& p, InPacket& in) {
  const u32 index = in.GetUInt32() - kFirstInhabitant;
  if (p.character && index < std::size(kThornwater)) talkTo(p, kThornwater[index].creature);
}
void stroll(Peer& p) {  // somebody goes a few steps from home
  static std::minstd_rand chance(7);
  u32 who = u32(chance() % std::size(kThornwater));
  const Inhabitant& i = kThornwater[who];
  auto& beast = p.realm.state.beasts[who];
  auto step = [] { return f32(chance() % 7) - 3; };
  if (p.character && p.character->world == 0 && i.speed > 0 && beast.life > 0 && !beast.foe) {
    beast.x = i.x + step(), beast.z = i.z + step();
    tellWorld(p, OutPacket(WALK).AddUInt32(kFirstInhabitant + who).AddUInt8(1).AddFloat(beast.x).AddFloat(beast.z));
  }
  p.after(0.7, stroll);
}

void sendGates(Peer& p) {
  constexpr u8 kZone = 0, kRing = 1, kReach = 4;
  OutPacket list(GATE_LIST);
  for (u16 id = 0; auto& g : kGates) {
    ++id;
    if (g.world != p.character->world) continue;
    list.AddUInt16(id).AddUInt16(g.leadsTo).AddUInt8(kZone).AddUInt8(kRing).AddUInt8(0);
    list.AddFloat(g.x).AddFloat(g.z).AddFloat(g.direction).AddUInt8(kReach);
  }
  p.send(list);
}
void useGate(Peer& p, InPacket& in) {
  size_t gate = size_t(in.GetUInt16()) - 1;
  if (!p.character || gate >= std::size(kGates)) return p.send(OutPacket(GATE_USE).AddUInt8(1));
  arrive(p, kGates[gate].leadsTo, kGates[gate].toX, kGates[gate].toZ);
}

// ---- the map, and travelling
void sendRoads(Peer& p) {
  OutPacket list(WARP_LIST);
  for (u16 id = 0; auto& r : kRoads)
    list.AddUInt16(++id)
        .AddString(r.name)
        .AddInt64(r.price)
        .AddInt32(r.level)
        .AddUInt8(0)
        .AddUInt16(r.world)
        .AddUInt8(0)
        .AddUInt32(r.flag)
        .AddBool(*r.name);
  p.send(list);
}
void travel(Peer& p, InPacket& in) {
  size_t road = size_t(in.GetUInt16()) - 1;
  if (p.character && road < std::size(kRoads)) arrive(p, kRoads[road].world, kRoads[road].x, kRoads[road].z);
}
void openMap(Peer& p, InPacket& in) {
  if (!in.GetBool() || !p.character) return;
  OutPacket marks(MINIMAP);
  if (p.character->world == 0)
    for (auto& m : kMarks) marks.AddFloat(m.x).AddFloat(m.z).AddUInt8(m.picture).AddInt32(m.text);
  p.send(marks);
}
void showSpots(Peer& p, InPacket& in) {
  u16 world = in.GetUInt16();
  OutPacket spots(WORLD_SPOT);
  spots.AddUInt16(world);
  if (world == 0) spots.AddFloat(174).AddFloat(133).AddUInt8(0).AddFloat(76).AddFloat(58).AddUInt8(1);
  p.send(spots);
}

void worldLoaded(Peer& p, InPacket&) {
  if (!p.character) return;
  sendGates(p);
  sendRoads(p);
  showPlayer(p, p);
  sendItems(p);
  sendSkillTrees(p);
  sendLooks(p);
  greetFighter(p);
  sendHunting(p);
  p.send(OutPacket(PacketCode::JOB_QUEST_AVAILABLE).AddBool(true));
  showCharacter(p);
  greetWarrior(p);
  greetActivities(p);
  p.send(OutPacket(PacketCode::ACCOUNT_MANAGER_STATE).AddBool(false));  // may change password and address, too
  greetEvents(p);
  if (p.realm.greetFriend) p.realm.greetFriend(p);
  for (auto& other : p.realm.peers)
    if (other.get() != &p && other->character && other->character->world == p.character->world) {
      showPlayer(p, *other);
      showPlayer(*other, p);
    }
  if (p.character->world != 0) return;
  for (u32 i = 0; i < std::size(kThornwater); ++i) showInhabitant(p, i);
  if (p.realm.greetTown) p.realm.greetTown(p);
  showGround(p);
  showRocks(p);
  greetTrader(p);
  greetShopper(p);
  p.after(2, stroll);
}
void walked(Peer& p, InPacket& in) {
  if (!p.character) return;
  in.Skip(8 + 4 + 4 + 4);
  u8 kind = in.GetUInt8();
  if (kind == 1 && in.GetInt32() == 1) p.character->x = in.GetFloat(), p.character->z = in.GetFloat();
  for (auto& other : p.realm.peers) {
    if (other.get() == &p || !other->character || other->character->world != p.character->world) continue;
    OutPacket walk(WALK);
    walk.AddUInt32(p.account->unitIndex()).AddUInt8(kind);
    if (kind == 1) walk.AddFloat(p.character->x).AddFloat(p.character->z);
    other->send(walk);
  }
}
}  // namespace

std::span<const Inhabitant> inhabitants() { return kThornwater; }
OutPacket creatureView(u32 unit, const Inhabitant& i, f32 x, f32 z, u8 lifePercent) {
  constexpr u8 kNoShape = 255, kNone = 255, kWeak = 10, kStrong = 2;
  const bool hunted = i.kind == kMonster;
  const u8 rank = !hunted ? kNone : i.level < 5 ? kWeak : i.level > 12 ? kStrong : kNone;
  return OutPacket(VIEWPORT_CREATURE)
      .AddUInt32(unit)
      .AddFloat(x)
      .AddFloat(z)
      .AddFloat(i.direction)
      .AddUInt8(lifePercent)
      .AddInt16(i.level)
      .AddFloat(1)
      .AddUInt8(0)
      .AddUInt16(i.creature)
      .AddUInt8(i.kind)
      .AddBool(false)
      .AddBool(false)
      .AddFloat(i.speed)
      .AddUInt8(kNoShape)
      .AddFloat(0)
      .AddFloat(0)
      .AddFloat(0)
      .AddUInt8(rank)
      .AddUInt8(hunted ? u8(i.creature - 1) : kNone);
}
void showInhabitant(Peer& to, u32 which) {
  auto& beast = to.realm.state.beasts[which];
  if (beast.life > 0) to.send(creatureView(kFirstInhabitant + which, kThornwater[which], beast.x, beast.z, beast.percent()));
}
void tellWorld(Peer& near, const OutPacket& packet) {
  if (!near.character) return;
  for (auto& p : std::vector(near.realm.peers))
    if (p->character && p->character->world == near.character->world) p->send(packet);
}

void arrive(Peer& p, u16 world, f32 x, f32 z) {
  auto& c = *p.character;
  c.world = world, c.x = x, c.z = z;
  p.send(OutPacket(WARP).AddUInt16(world).AddFloat(x).AddFloat(z).AddFloat(180).AddInt64(1).AddUInt16(world));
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
}
