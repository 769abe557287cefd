// Arenas, played by somebody who goes to the nearest foe and strikes, or to where its task is.
#include <fstream>

#include "combat/auto_attack.h"
#include "data/language.h"
#include "engine/bundle/bundle.h"
#include "map/tile_grid.h"
#include "realm/arena.h"
#include "realm/effects.h"
#include "social/chat_manager.h"
#include "tests/paths.h"
#include "tests/realm/fixture.h"
#include "units/world_unit.h"

using enum PacketCode;

struct Arenas : PlayTest {
  std::map<sv, Vec2> tasks;       // where it goes in a step, whoever else is there
  std::map<sv, PacketCode> asks;  // what it asks for, once it is there
  bool isIdle = false;            // it only stands there

  RealmCharacter& enter(size_t character, sv play) {
    auto& c = account.characters[character];
    select(c);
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
    for (f64 played = 0; played < most && step() != until; played += kFrame) {
      realm.run(kFrame);
      if (++frame % 40 == 0) settle();
      if (!peer().arena || isAway(peer())) continue;
      if (isIdle) continue;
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

TEST_F(Arenas, WhoDoesTheTasksWins) {
  std::vector<bool> results;
  PacketReceiver::RegisterCallback(EVENT_REDSPIRE_SCORE, &owner, [&](InPacket& in) { results.push_back(in.GetBool()); });
  tasks = {{"weapon", {78, 128}}, {"carry", {180, 128}}};
  asks = {{"weapon", EVENT_REDSPIRE_WEAPON_GET}};
  auto& c = enter(0, "ember-gate");
  const i64 gold = c.gold;
  EXPECT_EQ(c.world, 11);
  fight("won");
  EXPECT_EQ(step(), "won");
  EXPECT_GT(c.gold, gold);
  for (i32 again = 0; again < 3; ++again) peer().arena->PlayerFell();  // of wounds from before
  fight("out");
  settle();
  EXPECT_EQ(results, std::vector{true});
  EXPECT_EQ(c.world, 0);
  EXPECT_EQ(c.leftFrom.value().world, 0) << "a Way Feather would lead back there";
}

TEST_F(Arenas, WhoeverStandsBeforeTheGateCanStrikeIt) {
  enter(0, "ember-gate");
  constexpr i32 kGate = 131, kWide = 8;
  const auto foes = peer().arena->Foes();
  const auto gate = std::ranges::find(foes, kGate, [](auto& f) { return f.who->creature; });
  ASSERT_NE(gate, foes.end());
  EXPECT_GE(gate->who->wide, kWide) << "a press on its planks beside that leads away";
  TileGrid ground;
  std::ifstream in(str(kSourceRoot, "/content/realm/arenas/ember-gate.txt"));
  for (std::string line; std::getline(in, line);)
    if (line.find("ZONE_ATTRIBUTE u8 4 bool true") != line.npos) {
      std::istringstream barrier(line.substr(line.find("i32") + 3));
      i32 fromX = 0, fromZ = 0, toX = 0, toZ = 0;
      ASSERT_TRUE(barrier >> fromX >> fromZ >> toX >> toZ);
      for (i32 x = fromX; x <= toX; ++x)
        for (i32 z = fromZ; z <= toZ; ++z) ground.Update(f32(x), f32(z), TileType::NotWalk, true);
    }
  for (f32 z = 124; z < 124 + kWide; ++z)
    EXPECT_FALSE(ground.IsWall({121, 0, z}, {gate->body->x, 0, gate->body->z}, true)) << "no blow reaches it from " << z;
}

TEST_F(Arenas, WhoIsTakenBackToTheCharactersHasLeft) {
  auto& c = enter(0, "ember-gate");
  ask(CHARACTER_LIST, OutPacket(CHARACTER_LIST));
  EXPECT_EQ(step(), "out");
  realm.run(600);
  select(c);
  EXPECT_EQ(c.world, 0);
}

TEST_F(Arenas, WhoStandsByLoses) {
  std::vector<int> results;
  PacketReceiver::RegisterCallback(RAZEVEDARODA_RESULT, &owner, [&](InPacket& in) { results.push_back(in.GetUInt8()); });
  isIdle = true;
  auto& c = enter(3, "mirror-road");
  fight("out");
  settle();
  EXPECT_EQ(results.size(), 1u);
  EXPECT_NE(results.at(0), 0);
  EXPECT_EQ(c.world, 0);
  EXPECT_EQ(c.leftFrom.value().world, 0);
  EXPECT_GT(c.powers[0], 0);
}

TEST_F(Arenas, WhoLiesThereWhenItEndsWakesUpInTown) {
  for (bool isUnderWayHome : {false, true}) {
    auto& c = enter(0, "ember-gate");
    if (isUnderWayHome) giveEffect(peer(), kWayHome, 0, 3600);
    fellPlayer(peer(), "");
    Arena::Leave(peer());
    pass(kPlayerIsBack + 1);
    EXPECT_EQ(c.world, 0);
    EXPECT_GT(c.powers[0], 0);
  }
}

TEST_F(Arenas, FoesStandBesideOneAnother) {
  isIdle = true;
  auto& c = enter(0, "ember-gate");
  c.x = 171;  // they see it
  fight("", 8);
  const auto foes = peer().arena->Foes();
  size_t near = 0;
  for (auto& foe : foes) {
    const Vec2 at{foe.body->x, foe.body->z};
    near += distance(at, Vec2(c.x, c.z)) <= 1.6f;
    for (auto& other : foes)
      if (&other != &foe) EXPECT_GT(distance(at, Vec2(other.body->x, other.body->z)), 0.7f) << foe.unit << " " << other.unit;
  }
  EXPECT_EQ(near, 6u);
}

TEST_F(Arenas, FoesAreWhereTheyAreSeen) {
  enter(0, "mirror-road");
  for (i32 i = 0; i < 20; ++i) pass(0.25);
  const auto foes = peer().arena->Foes();
  EXPECT_FALSE(foes.empty());
  for (auto& foe : foes) {
    auto* seen = ViewportManager::FindUnit(foe.unit);
    ASSERT_TRUE(seen);
    EXPECT_LT(distance(Vec2(seen->Position().x, seen->Position().z), Vec2(foe.body->x, foe.body->z)), 1.5f);
    EXPECT_LT(foe.body->x, 180) << "on their way";
  }
}

TEST_F(Arenas, WhoRunsForTheBallDoesNotStandInOthers) {
  isIdle = true;
  enter(0, "soccer");
  int close = 0, all = 0;
  for (int i = 0; i < 60; ++i) {
    fight("", 0.5);
    ASSERT_TRUE(peer().arena);
    const auto rivals = peer().arena->Foes();
    for (auto& a : rivals)
      for (auto& b : rivals)
        if (a.unit < b.unit) ++all, close += distance(Vec2(a.body->x, a.body->z), Vec2(b.body->x, b.body->z)) < 0.6f;
  }
  EXPECT_GT(all, 100);
  EXPECT_LT(close * 8, all) << "they only pass one another";
}

TEST_F(Arenas, EachEndsByItselfAndIsWorthTheEffort) {
  for (auto& [name, play] : arenaPlays()) {
    SCOPED_TRACE(name);
    std::array<i32, 2> points{};
    for (bool plays : {false, true}) {
      isIdle = !plays;
      tasks = {{"weapon", {78, 128}}, {"dropped", {78, 128}},   {"carry", {180, 128}},
               {"crown", {174, 205}}, {"switches", {160, 190}}, {"pedestals", {131, 129}}};
      asks = {{"weapon", EVENT_REDSPIRE_WEAPON_GET}, {"dropped", EVENT_REDSPIRE_WEAPON_GET}};
      const auto& c = enter(0, name);
      TileGrid ground;
      const auto map = std::filesystem::path(kBundles) / "content" / str("world", c.world + 1);
      ground.Load(Bundle::open(map)->find("tiles", EntryType::Data)->bytes);
      EXPECT_TRUE(ground.IsWalkZone(c.x, c.z));
      for (auto& foe : peer().arena->Foes())
        if (foe.who->speed > 0) EXPECT_TRUE(ground.IsWalkZone(foe.body->x, foe.body->z)) << foe.body->x << " " << foe.body->z;
      for (i32 second = 0; second < 400 && step() != "out"; ++second) {
        points[plays] =
            std::max(points[plays], peer().arena->Counts().contains("points") ? peer().arena->Counts().at("points") : 0);
        fight("", 1);
      }
      EXPECT_EQ(step(), "out");
    }
    EXPECT_GT(points[1], points[0]);
  }
}

TEST_F(Arenas, ALostLinkIsWaitedForAMinute) {
  constexpr u16 kTicket = 7398;
  constexpr i32 kTicketIsBack = 205202;
  auto& c = account.characters[0];
  c.x = 140, c.z = 120;
  c.bag[29] = {.id = kTicket, .durability = 1};
  select(c);
  ask(EVENT_ENTER, OutPacket(EVENT_ENTER).AddUInt8(0).AddUInt8(0).AddUInt8(0).AddInt32(1));
  ask(WORLD_LOADED, OutPacket(WORLD_LOADED));
  EXPECT_FALSE(c.bag.contains(29));
  fight("gate");
  const Vec2 stood{c.x, c.z};

  u32 clock = 0;
  PacketReceiver::RegisterCallback(TIMER, &owner, [&](InPacket& in) { in.Skip(1), clock = in.GetUInt32(); });
  loseLink(25);
  select(c);
  settle();
  const u32 before = clock;
  loseLink(25);
  ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(c.id));
  loseLink(25);  // before the map is there
  select(c);
  settle();
  EXPECT_NEAR(clock, before, 3) << "it stands still meanwhile";
  EXPECT_EQ(step(), "gate");
  EXPECT_EQ(std::tuple(c.world, c.x, c.z), std::tuple(u16(11), stood.x, stood.y));
  fight("keepers");
  EXPECT_EQ(step(), "keepers") << "it goes on";

  loseLink(61);
  EXPECT_FALSE(c.bag.contains(29));
  ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(c.id));
  loseLink(1);  // before the map is there
  select(c);
  settle();
  EXPECT_EQ(step(), "out");
  EXPECT_EQ(std::tuple(c.world, c.x, c.z), std::tuple(u16(0), 140.f, 120.f));
  EXPECT_TRUE(std::ranges::any_of(c.bag, [](auto& in) { return in.second.id == kTicket; }));
  auto isTold = [](auto& line) { return line.second.Message == TextManager::GetText(kTicketIsBack); };
  EXPECT_EQ(std::ranges::count_if(the<ChatManager>().Messages(), isTold), 1);
}

TEST_F(Arenas, WhoLosesTheLinkInTheRingHuntsAgainOutsideIt) {
  auto& hunt = the<AutoAttack>();
  hunt.Init();
  for (bool isInRing : {false, true}) {
    select(account.characters[0]);
    settle();
    hunt.StartStopAutoAttack(true);
    if (isInRing) enter(0, "sinking-ring");
    settle();
    EXPECT_EQ(hunt.IsEnabled, !isInRing);
    loseLink(61);
    select(account.characters[0]);
    settle();
    EXPECT_TRUE(hunt.IsEnabled);
    EXPECT_EQ(hunt.IsAutoAttack, !isInRing) << "it goes on where it may";
  }
}

TEST_F(Arenas, AnotherClientOfTheAccountEndsNoRound) {
  auto& c = enter(0, "ember-gate");
  fight("gate");
  OtherClient(*this, account).Ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(account.characters[1].id));
  EXPECT_EQ(step(), "out");
  ask(CHARACTER_LIST);
  select(c);
  EXPECT_EQ(step(), "gate");
}

TEST_F(Arenas, AMatchThatWasCutIsPlayedAgain) {
  u8 mayEnter = 255;
  PacketReceiver::RegisterCallback(TOURNAMENT_ENTER_TAB, &owner, [&](InPacket& in) { in.GetUInt32(), mayEnter = in.GetUInt8(); });
  auto& c = account.characters[0];
  select(c);
  ask(TOURNAMENT_REGISTER, OutPacket(TOURNAMENT_REGISTER).AddUInt32(1).AddUInt8(0));
  for (i32 again = 0; again < 2; ++again) {
    pass(31);
    ask(TOURNAMENT_ENTER_MATCH, OutPacket(TOURNAMENT_ENTER_MATCH).AddUInt32(1).AddUInt32(1));
    ask(WORLD_LOADED, OutPacket(WORLD_LOADED));
    EXPECT_EQ(step(), "fight");
    loseLink(70);
    select(c);
    ask(TOURNAMENT_ENTER_TAB, OutPacket(TOURNAMENT_ENTER_TAB).AddUInt32(1));
    settle();
    EXPECT_EQ(mayEnter, 0) << "soon";
  }
}

TEST_F(Arenas, ATournamentHasANextMatch) {
  std::vector<std::string> opponents;
  u8 mayEnter = 0;
  PacketReceiver::RegisterCallback(TOURNAMENT_ENTER_TAB, &owner, [&](InPacket& in) {
    in.GetUInt32(), mayEnter = in.GetUInt8(), in.GetUInt32(), in.GetString(), in.Skip(1 + 4 + 1 + 4);
    opponents.push_back(in.GetString());
  });
  auto& c = account.characters[0];
  OutPacket(CHARACTER_SELECT).AddUInt32(c.id).Send();
  sent(CHARACTER_SELECT);
  ask(TOURNAMENT_REGISTER, OutPacket(TOURNAMENT_REGISTER).AddUInt32(1).AddUInt8(0));
  for (i32 round = 0; round < 2; ++round) {
    ask(TOURNAMENT_ENTER_TAB, OutPacket(TOURNAMENT_ENTER_TAB).AddUInt32(1));
    settle();
    EXPECT_EQ(mayEnter, 0);
    pass(31);
    ask(TOURNAMENT_ENTER_MATCH, OutPacket(TOURNAMENT_ENTER_MATCH).AddUInt32(1).AddUInt32(1));
    ask(WORLD_LOADED, OutPacket(WORLD_LOADED));
    fight("out");
  }
  EXPECT_EQ(opponents, (std::vector<std::string>{"Quill", "Brannoc"}));
}

// A barrier that opens takes away whatever kept people from its tiles, walls and chasms, too.
TEST(ArenaPlays, BarriersAreAsWideAsTheRoad) {
  size_t barriers = 0;
  for (auto& file : std::filesystem::directory_iterator(str(kSourceRoot, "/content/realm/arenas"))) {
    SCOPED_TRACE(file.path().string());
    std::ifstream in(file.path());
    TileGrid ground;
    for (std::string word; in >> word;) {
      i32 world = 0, fromX = 0, fromZ = 0, toX = 0, toZ = 0;
      if (word == "world" && in >> world)
        ground.Load(Bundle::open(str(kBundles, "/content/world", world + 1))->find("tiles", EntryType::Data)->bytes);
      if (word != "ZONE_ATTRIBUTE") continue;
      while (in >> word && word != "i32") {}
      ASSERT_TRUE(in >> fromX >> fromZ >> toX >> toZ);
      ++barriers;
      for (i32 x = fromX; x <= toX; ++x)
        for (i32 z = fromZ; z <= toZ; ++z) EXPECT_TRUE(ground.IsWalkable(x, z)) << x << ", " << z;
      const bool isAcross = toX - fromX < toZ - fromZ;
      for (i32 at : {-1, 1}) {
        const i32 x = isAcross ? fromX : at < 0 ? fromX - 1 : toX + 1, z = !isAcross ? fromZ : at < 0 ? fromZ - 1 : toZ + 1;
        EXPECT_FALSE(ground.IsWalkable(x, z)) << "a way around it: " << x << ", " << z;
      }
    }
  }
  EXPECT_GE(barriers, 6u);
}

TEST(ArenaPlays, SayWhatIsWrongWithThem) {
  const std::pair<sv, sv> cases[] = {{"world 1 2 3\nclock soon", "play:2: \"soon\""},
                                     {"step a\ngo b", "no step \"b\""},
                                     {"when tired", "when is \"Tired\""},
                                     {"units a 5 hungry 3 at 1 2", "nobody has \"hungry\""},
                                     {"send TIMERS u8 1", "TIMERS is no opcode"},
                                     {"gift 5", "too much"},
                                     {"units a 5 at 1", "something is missing"}};
  for (auto& [text, message] : cases) try {
      readPlay(text, "play");
      ADD_FAILURE() << text;
    } catch (const std::exception& e) { EXPECT_NE(sv(e.what()).find(message), sv::npos) << e.what(); }
}
