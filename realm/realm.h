// The local server that ./play and the tests run against: account service, connect server and game servers on loopback.
// It is a partner for the client, not a game: it holds just enough to answer, and remembers what it was sent.
//   realm.on(PacketCode::NPC_TALK, [](Peer& p, InPacket& in) { p.send(OutPacket(PacketCode::NPC_TALK).AddUInt8(0)); });
// The type of the opcode says which server is meant. Longer conversations are scripts, see script.h.
#pragma once
#include "net/frame_codec.h"
#include "realm/state.h"
#include "realm/tables.h"

class Arena;
class Realm;
class TileGrid;

// What may go wrong on the way to the client.
ENUM(Fault, None, ByteByByte, CutHeader, CutPayload, Stall, Reset, WrongLength, UnknownOpcode, Twice, Flood)

enum class ArenaEnd : u8 { Lost, Won, Missed };  // Missed: nobody has won, the player's link was lost for long

class Peer {  // one client on one connection
 public:
  void send(const OutPacket&);
  void close();
  // For what only those see who look on: it ends with the link, and when its character leaves the world.
  void after(f64 seconds, std::function<void(Peer&)>);

  Realm& realm;
  const bool game;  // else on the connect server
  const u16 port;   // that it came to: the channel
  RealmAccount* account = nullptr;
  RealmCharacter* character = nullptr;
  std::string captcha;     // the digits that were last shown
  std::string language;    // that its client speaks, as it was on the connect server
  f64 timedAt = 0;         // its character's minutes are counted until then
  bool mayHunt = true;     // by itself
  bool isShaped = false;   // it looks like a beast
  bool arrives = false;    // whoever sees it now sees it come
  i64 visits = 0;          // that its characters have ended
  u8 pose = 0;             // in which it rests, as its client says; 0: none
  i64 places = 0;          // so often it was put somewhere: steps from before count no more
  bool recovers = false;   // its character gets its strength back
  std::set<u32> inView;    // of the inhabitants
  std::set<u32> lying;     // in its view, on the ground
  std::vector<u32> party;  // units, the leader first
  Vec2 followed;           // where its party last came after it
  bool lives = false;      // the town lives around it
  bool isThere = false;    // its character is in the world
  f64 heardAt = 0;         // when it last did something; it is away when that was long ago
  bool isAway = false;
  bool leaves = false;           // in a moment
  bool isReplaced = false;       // by another client of its account: it hears why when it has its characters before it
  std::shared_ptr<Arena> arena;  // that it is in
  u16 minesAt = 0, rivalAt = 0;  // the rock that it has asked for, and that of a neighbour; 0: none

 private:
  friend class Realm;
  struct Wire;
  Peer(Realm& r, bool isGame, u16 p) : realm(r), game(isGame), port(p) {}
  std::shared_ptr<Wire> wire_;
};

struct WebRequest {
  std::string path;
  std::map<std::string, std::string, std::less<>> query;
};
struct WebAnswer {
  i32 status = 200;
  std::string body, type = "text/plain; charset=utf-8";
};

struct RealmOptions {
  bool fixedPorts = false;  // those that the client knows by default; else whatever is free
  std::filesystem::path bundles = {};
  f64 pace = 1;  // how much faster one grows, and beasts come back
};

class Realm {
 public:
  explicit Realm(RealmOptions = {});
  ~Realm();

  void run(f64 seconds);  // serves what is there; its own time moves on by as much
  void wait();            // up to 10 ms, until something is there

  using Handler = std::function<void(Peer&, InPacket&)>;
  void on(PacketCodeCSS code, Handler h) { handlers_[0][u16(code)] = std::move(h); }
  void on(PacketCode code, Handler h) { handlers_[1][u16(code)] = std::move(h); }
  Handler handler(PacketCodeCSS code) const { return handlerOf(false, u16(code)); }  // none: it says nothing to that
  Handler handler(PacketCode code) const { return handlerOf(true, u16(code)); }
  void onHttp(std::string path, std::function<WebAnswer(const WebRequest&)> f) { http_[std::move(path)] = std::move(f); }
  WebAnswer answer(const WebRequest&) const;                // by the longest path that the request begins with
  std::function<void(Peer&)> greetConnect, greetGame;       // a client has connected
  std::function<void(Peer&)> clientLeft;                    // its connection has ended
  std::function<void(Peer&)> greetTown;                     // its character has come to Ringwell Square
  std::function<void(Peer&, sv play, ArenaEnd)> arenaOver;  // it has left one
  std::function<void(Peer&)> greetFriend;                   // its character has come into the world
  std::function<void(Peer&)> greetParty;                    // its character has come to a map: who goes with it
  std::function<bool(Peer&)> offerGuild;                    // false: its character has one

  // What players are owed, or wait for, is a time in their data. Each of these looks whether it has come: as time passes, and
  // when they come back.
  std::vector<std::function<void(Peer&)>> dues;  // for each who has signed in
  void lookAtDues(Peer&);

  enum class Service { Http, Connect, Game };
  u16 listen(Service, u16 port = 0, const char* address = "127.0.0.1");  // the port that was taken
  u16 httpPort = 0, connectPort = 0;
  std::string httpAddress(sv path) const { return str("http://127.0.0.1:", httpPort, path); }

  std::vector<std::shared_ptr<Peer>> peers;       // connected now
  std::map<u32, std::shared_ptr<Arena>> waiting;  // for characters whose link was lost
  void sendAll(const OutPacket&, bool game = true);

  // What clients sent, oldest first.
  std::vector<Bytes> received(PacketCodeCSS code) const { return received(false, u16(code)); }
  std::vector<Bytes> received(PacketCode code) const { return received(true, u16(code)); }
  std::vector<std::string> exceptions;  // reported by the client: none in a clean run
  void forget() { log_.clear(), exceptions.clear(); }

  std::function<Fault(u16 code, bool game)> fault;  // asked for every packet that is sent

  RealmState state;
  const RealmTables& tables = RealmTables::Get();
  const std::filesystem::path bundles;
  const f64 pace;
  f64 now() const { return now_; }
  i64 leftOf(i64 seconds) const { return seconds - i64(now_) % seconds; }  // of a span that begins again when it is over
  static constexpr i64 kDay = 86'400;                                      // seconds of most days
  std::tm clockAt(f64 time) const;                                         // what players' clocks show; time: the realm's
  i64 today() const;                                                       // days since 1970: they end at midnight, by that clock
  std::tuple<u16, u8, u8> dateIn(i32 more) const;                          // year, month, day: after so many more days
  i64 leftOfDay(i64 more = 0) const;                                       // seconds, or until so many more days are over
  const TileGrid& ground(u16 world);  // where one can walk; everywhere without the map's bundle

 private:
  friend class Peer;
  struct Network;
  struct Received {
    bool game;
    u16 code;
    Bytes payload;
  };
  std::vector<Bytes> received(bool game, u16 code) const;
  void dispatch(Peer&, InPacket&);
  Handler handlerOf(bool game, u16 code) const {
    auto found = handlers_[game].find(code);
    return found == handlers_[game].end() ? nullptr : found->second;
  }

  std::unique_ptr<Network> network_;
  std::array<std::map<u16, Handler>, 2> handlers_;
  std::map<std::string, std::function<WebAnswer(const WebRequest&)>> http_;
  std::deque<Received> log_;
  struct Later {
    f64 at;
    std::weak_ptr<Peer> peer;
    i64 visit;
    std::function<void(Peer&)> call;
  };
  std::vector<Later> later_;
  f64 now_ = 0;
  const i64 opened_ = std::time(nullptr);
  std::map<u16, std::unique_ptr<TileGrid>> grounds_;
};

i32 roll(i32 low, i32 high);  // both are possible

// Each file of answers adds its handlers; the list stands in realm.cpp.
void addContent(Realm&);  // account service and bundles
void addConnectServer(Realm&);
void addAccounts(Realm&);  // signing in, new accounts and what can be changed of them
void addGameServer(Realm&);
void addItems(Realm&);  // what characters own, and what they do with it
void addUses(Realm&);
void addShops(Realm&);     // talking to people, and what they sell
void addUpgrades(Realm&);  // what makes items better
void addImprovements(Realm&);
void addMakers(Realm&);  // mixing, mounts
void addMarket(Realm&);  // trade, the market, rewards
void addCharacterMarket(Realm&);
void addCashShop(Realm&);
void addSpecialEvents(Realm&);
void addWorld(Realm&);  // who is there, and steps
void addGround(Realm&);
void addSocial(Realm&);    // others who play: chat, party, guild, duel
void addFactions(Realm&);  // the roads of the two peoples
void addCompany(Realm&);   // what neighbours ask of a player, and do beside it
void addLetters(Realm&);   // friends, mail and notices
void addMining(Realm&);
void showRocks(Peer&);  // to somebody who has come to the town
void addSkillTrees(Realm&);
void addWars(Realm&);      // the castle, the obelisks, Gravenhold
void sendLooks(Peer&);     // what its character can buy and wears
void addTraining(Realm&);  // trainers, ranks of skills, another class, rebirth, looks
u8 rankOf(const RealmCharacter&, u16 skill);
constexpr i32 kGainOfRank = 5, kLevelsARank = 60;            // percent more damage; a rank comes with so many
OutPacket& addRank(OutPacket&, const SkillFacts&, u8 rank);  // what it adds, and what the skill asks for
void sendRank(Peer&, const SkillFacts&);                     // that its character has by now
bool knows(const RealmCharacter&, const SkillFacts&);        // it has come with the level, or was taught
void sendQuest(Peer&);                                       // whether one of its class waits
struct RealmSkill {
  u16 id;
  bool learned;
  u8 rank, weapon;  // weapon: a rule of the client
};
std::vector<RealmSkill> skillsOf(const RealmTables&, const RealmCharacter&);
void sendSkillTrees(Peer&);                         // to a character that has come into the world
void showSkillTrees(Peer&, const RealmCharacter&);  // somebody else's, who is for sale
void addFights(Realm&);
void addEvents(Realm&);
void addArenas(Realm&);  // arena.cpp: what only arenas are asked
void addHunting(Realm&);
void sendHunting(Peer&);  // its settings, to a character that has come into the world
void showGround(Peer&);   // to somebody who has come to the town
void addActivities(Realm&);
void addTournaments(Realm&);
void greetActivities(Peer&);  // what waits for somebody who has come into the world
void addErrands(Realm&);
void addGoals(Realm&);
void tellErrands(Peer&);                                     // how many rewards wait for what it has done today
void greetAchiever(Peer&);                                   // as greetActivities
void countDeed(Peer&, Deed, i32 about = 0, i32 amount = 1);  // towards its goals; of levels: that it has gained
void countErrand(Peer&, u16 creature);                       // it has defeated one
void addCharacter(Realm&);
void showCharacter(Peer&);  // to whoever plays it
void sendStats(Peer&);
void equip(const RealmTables&, RealmCharacter&);  // a new one, with what its guild lends
