// Arenas, played by somebody who goes to the nearest foe and strikes, or to where its task is.
#include "realm/arena.h"
#include "tests/units/fixture.h"

using enum PacketCode;

struct Arenas : WorldTest {
  std::map<sv, Vec2> tasks;       // where it goes in a step, whoever else is there
  std::map<sv, PacketCode> asks;  // what it asks for, once it is there
  f64 played = 0;                 // seconds

  Peer& peer() {
    return **std::ranges::find_if(realm.peers, [](auto& p) { return p->game && p->account; });
  }
  void ask(PacketCode code, const OutPacket& what) {
    InPacket in(u16(code), what.Payload());
    realm.handler(code)(peer(), in);
  }
  RealmCharacter& enter(size_t character, sv play) {
    auto& c = account.characters[character];
    OutPacket(CHARACTER_SELECT).AddUInt32(c.id).Send();
    sent(CHARACTER_SELECT);
    ask(LOADED_WORLD_SCENE, OutPacket(LOADED_WORLD_SCENE));
    Arena::Enter(peer(), play);
    ask(WORLD_LOADED, OutPacket(WORLD_LOADED));
    return c;
  }
  void strike(u32 unit) {
    auto& c = *peer().character;
    OutPacket attack(ATTACK);
    attack.AddUInt32(0).AddUInt32(unit).AddBool(false).AddUInt16(0);
    ask(ATTACK, attack.AddFloat(c.x).AddFloat(c.z).AddFloat(0));
  }
  bool walk(Vec2 to, f32 seconds) {  // it is there
    constexpr f32 kSpeed = 6;
    auto& c = *peer().character;
    const Vec2 way = to - Vec2{c.x, c.z};
    const f32 part = std::min(kSpeed * seconds / std::max(length(way), 0.01f), 1.f);
    c.x += way.x * part, c.z += way.y * part;
    return part == 1;
  }
  sv step() { return peer().arena ? peer().arena->StepName() : sv("out"); }
  void fight(sv until, f64 most = 600) {
    constexpr f32 kFrame = 0.25f;
    i32 frame = 0;
    for (played = 0; played < most && step() != until; played += kFrame) {
      realm.run(kFrame);
      if (++frame % 40 == 0) settle();
      if (!peer().arena || isAway(peer())) continue;
      if (getenv("IDLE")) continue;
      auto& c = *peer().character;
      const auto foes = peer().arena->Foes();
      auto far = [&](const Foe& f) { return distance(Vec2{f.body->x, f.body->z}, Vec2{c.x, c.z}); };
      const auto near = std::ranges::min_element(foes, {}, far);
      if (near != foes.end() && far(*near) <= 1.7f && frame % 4 == 0) strike(near->unit);
      if (auto task = tasks.find(step()); task != tasks.end()) {
        if (walk(task->second, kFrame) && asks.contains(step())) peer().arena->Asked(asks.at(step()));
      } else if (near != foes.end() && far(*near) > 1.6f) {
        walk({near->body->x, near->body->z}, kFrame);
      }
    }
  }
};

TEST_F(Arenas, Balance) {
  const char* only = getenv("ARENA");
  for (auto& [name, play] : arenaPlays()) {
    if (only && name != only) continue;
    for (size_t who : {0u, 1u, 2u, 3u}) {
      tasks = {{"weapon", {78, 128}}, {"dropped", {78, 128}}, {"carry", {180, 128}}, {"crown", {174, 205}}};
      asks = {{"weapon", EVENT_REDSPIRE_WEAPON_GET}, {"dropped", EVENT_REDSPIRE_WEAPON_GET}};
      auto& c = enter(who, name);
      std::cout << name << " " << c.level << ":";
      std::map<std::string, i32> counted;
      sv last;
      i32 dead = 0;
      for (i32 total = 0; total < 700 && step() != "out"; ++total) {
        last = step();
        if (name == "siege") tasks["switches"] = total % 40 < 20 ? Vec2{160, 190} : Vec2{188, 190};
        if (name == "obelisks") tasks["pedestals"] = total % 30 < 15 ? Vec2{131, 129} : Vec2{139, 129};
        fight("-", 1);
        if (c.powers[0] == 0) ++dead;
        if (peer().arena) counted = peer().arena->Counts();
        if (step() != last) std::cout << " " << total << " " << step() << " (" << c.powers[0] * 100 / most(c, 0) << "%)";
      }
      for (auto& at : {"points", "red", "blue", "dark", "through"})
        if (i32 n = counted[at]) std::cout << " " << at << " " << n;
      std::cout << " died for " << dead << "\n";
      Arena::Leave(peer());
    }
  }
}
