// What the realm knows: accounts, servers, characters. It forgets them when it ends.
#pragma once
#include "engine/core/types.h"

enum class Deed : u16 {  // that goals count, by the texts of their conditions
  Defeat = 1,
  DefeatOne,  // creature
  Level = 10,
  Upgrade = 20,
  Minutes = 28
};

struct RealmItem {
  u16 id = 0xFFFF;     // group * 512 + index
  u16 durability = 1;  // or how many
  u8 level = 0, luck = 0, option = 0, excellent = 0, ancient = 0, quality = 0;
  i64 returnPrice = 0;  // above 0: its shop takes it back for as much
  struct Socket {       // of a gem: a rank
    u8 option = 255, level = 0;
  };
  u8 sockets = 0;
  std::array<Socket, 5> inSockets = {};
  struct GemSocket {
    bool isOpen = false;
    u8 ranks = 0;  // of its gem; 0: there is none
    std::array<Socket, 5> options = {};
  };
  std::array<GemSocket, 5> gems = {};  // of a pentagram
  static constexpr u8 kMostChanges = 5;
  u8 changes = 0;           // of a guardian mount: how often its options were changed
  Bytes mountOptions = {};  // its options
  struct {                  // that its finder has chosen; each option with its grade
    std::vector<Socket> harmony, wings, earring;
    Bytes elemental;  // of wings
    u8 elementalLevel = 0, elite = 255, element = 0;
    u8 harmonyBonus = 0, mastery = 255;
    bool pvp = false;
  } options = {};
  i32 expires = 0, broken = 0;  // seconds that are left; 0: it doesn't, it isn't
  bool isBound = false;
  bool isMount() const { return id == 7036 || id == 7037; }
  bool isPentagram() const { return id == 6344 || id == 6345; }
  bool isGem() const { return id >= 6365 && id <= 6405 && id % 10 == 5; }
};
using RealmStorage = std::map<u8, RealmItem>;  // by slot

struct RealmBeast {  // one of the inhabitants
  f32 x = 0, z = 0;
  i32 life = 1, mostLife = 1;
  u32 foe = 0;  // the unit it fights with
  u32 blows = 0;
  f64 back = 0;  // when it lives again, in the realm's time
  u8 percent() const { return u8(std::clamp(life * 100 / mostLife, life > 0 ? 1 : 0, 100)); }
};
struct RealmLying {  // on the ground of Thornwater
  RealmItem item;
  f32 x = 0, z = 0;
  u8 shine = 0;    // 1 glows, 2 sparkles
  i64 amount = 0;  // of coins
  f64 until = 0;   // in the realm's time; 0: for good, and each character finds it once
};
struct RealmEffect {  // on a character, for a while
  f32 strength = 0;   // as its description names it
  f64 until = 0;      // in the realm's time
};
struct RealmReward {  // waits to be taken
  u32 id = 0;
  RealmItem item;
  i64 seconds = 0;  // that it is kept for
  f64 ends = 0;     // in the realm's time; 0: nobody has seen it yet
};
struct RealmShopper {  // in the cash shop
  static constexpr i64 kMostRibbons = 500;
  i64 shards = 1275, ribbons = 20;
  std::set<u32> favourites, wishes;  // packages, as all below
  std::map<u32, i32> cart, bought;
  std::vector<RealmReward> things;  // bought in the cart: they wait in the shop
};
struct RealmFair {  // at the exchange of special events
  i64 points = 240;
  std::map<u32, i32> bought;  // rewards, as below
  std::map<u32, f64> ready;   // when each can be had again, in the realm's time
};
struct RealmCup {  // how far somebody has come in it
  enum Stage : u8 { kOpen, kPlays, kIsOut, kHasWon } stage = kOpen;
  u8 round = 0;
  f64 opens = 0;  // its match, in the realm's time; when the cup is over: the next one
  bool isFighting = false;
};
struct RealmQuest {  // of a trade
  enum Stage : u8 { kNone, kOnItsWay, kDone } stage = kNone;
  f64 ends = 0;  // in the realm's time
};
struct RealmListing {  // on the market
  u32 id = 0;
  RealmItem item;
  i64 price = 0, seconds = 0;  // that it is offered for
  std::string seller;
  u32 owner = 0;    // the seller's character; 0: somebody in town
  f64 since = 0;    // in the realm's time, as the next
  f64 bargain = 0;  // when somebody in town buys it; 0: it is too dear
  i64 left(f64 now) const { return i64(std::ceil(since + f64(seconds) - now)); }
};
struct RealmPrize {  // that a wheel still turns for
  RealmItem item;
  f64 at = 0;  // in the realm's time
};

struct RealmNews {  // of events
  size_t told = 0;
  f64 next = 0;  // in the realm's time; 0: nobody has come yet to hear it
};

using RealmStep = std::pair<u32, size_t>;                // of a goal, by its number
using RealmDeeds = std::map<std::pair<Deed, i32>, i32>;  // each with what it was about
struct RealmDay {                                        // what a character has done since midnight
  i64 number = 0;
  std::map<u16, i32> defeated = {};  // beasts, by creature
  std::set<size_t> paidErrands = {};
  RealmDeeds deeds = {};
  std::map<u32, size_t> claimed = {};  // steps of its goals, by their numbers
};

struct RealmPlace {
  u16 world = 0;
  f32 x = 124.5f, z = 130.5f;  // beside the fountain of Ringwell Square
};

enum Stat : u8 { kStrength, kAgility, kVitality, kEnergy, kLeadership };
struct RealmCharacter {
  u32 id = 0;
  u8 classId = 0;
  i32 level = 1;
  std::string name;
  u8 state = 0;  // 0 free, 1 to be deleted, 2 locked, 4 on the market; for stateSeconds
  i32 stateSeconds = 0;
  f64 stateEnds = 0;                            // in the realm's time; 0: its seconds stand still
  std::array<i32, 5> stats{20, 20, 20, 20, 0};  // by Stat
  u16 world = 0;
  f32 x = 124.5f, z = 130.5f;  // beside the fountain of Ringwell Square
  RealmStorage worn = {}, bag = {}, chest = {}, pets = {};
  u8 bagPages = 1, chestPages = 0, petPages = 0;  // besides the first
  i64 gold = 125'000, chestGold = 40'000;
  std::map<u8, u8> masterTree = {};                // levels by position
  std::map<std::array<u8, 3>, u8> grandTree = {};  // by type, page and slot
  std::map<u16, u8> ranks = {};                    // of skills that it has paid for
  std::map<std::pair<u8, u16>, u8> looks = {};     // effects it has bought: 1 off, 2 on
  std::array<i32, 4> powers{};                     // life, mana, shield, stamina
  std::array<u16, 10> binds = {};                  // skills on its buttons; all 0: not chosen yet
  i64 experience = 0;
  Bytes hunting = {};                                      // its settings, as the client keeps them
  std::array<std::array<u8, 4>, 2> autoPotion = {};        // for life and shield
  i32 points = 5;                                          // free, for its stats
  std::array<u16, 4> potions{7169, 7172, 0xFFFF, 0xFFFF};  // on its keys; 0xFFFF: none
  std::vector<RealmItem> sold = {};                        // to merchants, who give it back
  RealmStorage offer = {};                                 // in a trade: neither in the bag nor the partner's
  i64 offeredGold = 0;                                     // out of the purse, as well
  u32 trade = 0;                                           // its number; 0: there is none
  bool accepted = false;                                   // the offers of both
  std::vector<RealmReward> rewards = {};
  std::vector<RealmPrize> prizes = {};
  std::map<u16, u8> rocks = {};  // how far it is with each that it mines
  RealmShopper shopper = {};
  RealmFair fair = {};
  RealmCup cup = {};
  i32 schooled = 100;  // skills up to this level came without lessons
  i32 rebirths = 0, kills = 0;
  RealmDay today = {};
  i32 errandsOfWeek = 0;          // that were paid, with those of today
  std::map<u16, f64> ready = {};  // when it can use each skill again, in the realm's time
  std::map<u16, f64> drunk = {};  // when it had the last salve of each kind, in the realm's time
  u32 passesTo = 0;               // the account that gets it
  RealmQuest quest = {};
  RealmDeeds deeds = {};                    // of its life
  f64 minute = 0;                           // that it plays: seconds of it
  f64 aged = 0;                             // the seconds of its things are counted until then; 0: nobody has played it yet
  std::map<u32, size_t> claimed = {};       // steps of goals, by their numbers
  std::map<RealmStep, f64> reached = {};    // and when each was, in the realm's time
  std::array<i32, 2> fruits = {};           // it has eaten: those that raise stats, and those that lower them
  std::optional<RealmPlace> cameFrom = {};  // while it is in an arena
  std::optional<RealmPlace> leftFrom = {};  // when it last travelled
  std::map<u16, RealmEffect> effects = {};  // by their numbers
  RealmNews announced = {};
  bool knowsTheWay = false;                      // somebody has told it where the first beasts are
  std::set<std::string, std::less<>> told = {};  // what one hears only once
  std::set<u32> picked = {};                     // of what lies on the square for each
};

struct RealmOffer {  // a character that is for sale
  u32 id = 0;
  RealmCharacter character = {};             // nobody's here; else the seller's account has it
  u32 account = 0, accountsOwn = 0;          // the seller, and which of its characters
  i64 price = 0, buyableFrom = 0, ends = 0;  // the last two by the clock of the day
  std::string owner = {};
  f64 bargain = 0;  // when somebody in town buys it, in the realm's time; 0: it is too dear
};

struct RealmAccount {
  u32 id = 0;
  std::string name, password;
  std::deque<RealmCharacter> characters;  // peers point to those that they play
  std::string mail = {};
  std::vector<std::pair<u8, std::string>> services = {};  // other services that sign in: provider and identity there
  std::string token = {};                                 // of the last login or move: what the game server has to be shown
  u32 logins = 0;
  std::string language = {};  // of its client
  bool isInformed = false;    // has seen the announcements
  bool mayHunt = true;        // by itself, as its client was told last, maybe over another link
  u32 played = 0;             // the character that was chosen last
  u32 made = 0;               // characters, ever: whatever belongs to one is kept by its id
  u32 newCharacter() { return id * 100 + ++made; }
  u32 unitIndex() const { return 1000 + id; }  // of its character in the world
};

struct RealmChannel {
  u8 id = 0;
  std::string name;
  u8 type = 0;
  u16 port = 0;
  std::vector<std::string> mirrors = {};  // their names; the ports follow the channel's
  std::vector<u16> mirrorPorts = {};
};

struct RealmGroup {
  u8 id = 0;
  std::string name;
  i32 daysLeft = 0;  // above 0: a rush group
  std::vector<RealmChannel> channels;
};

struct RealmWars {                                         // what the player's guild has to do with them
  bool siege = false, obelisks = false, isMember = false;  // registered
  std::string castleOf = "Millward", castleMaster = "Ilse Varn";
  i32 siegeWrits = 0, obeliskWrits = 0;
  struct {
    bool open = true;
    u16 currency = 7189;
    i64 price = 2;
    u32 seconds = 7200;
  } entry = {};  // to Gravenhold
  std::map<u16, i64> tribute{{7189, 34}, {7184, 12}, {7183, 125'000}};
};

// Characters that their players have left: complete, and for sale.
std::vector<RealmCharacter> charactersForSale();

struct RealmState {
  RealmState();
  RealmAccount* account(sv name, sv password);  // a new one for an unknown name; none: the name has another password
  RealmAccount* account(u32 id);
  RealmAccount* accountNamed(sv name);
  RealmAccount* accountOf(u8 provider, sv identity);
  template <class Test>
  const RealmChannel* channel(Test test) const {  // the first that passes
    for (auto& group : groups)
      for (auto& c : group.channels)
        if (test(c)) return &c;
    return nullptr;
  }

  std::deque<RealmAccount> accounts;
  std::vector<RealmGroup> groups;
  std::vector<RealmBeast> beasts;                    // as the inhabitants of the tables
  std::map<u32, RealmLying> lying;                   // by index
  std::vector<std::filesystem::path> announcements;  // pictures
  std::vector<RealmListing> market;
  u32 lastListing = 0;  // its number never returns: somebody may still see what was there
  std::vector<RealmOffer> characterMarket;
  RealmWars wars;
  struct Search {
    struct Range {
      u8 least = 0, most = 255;
      bool Has(i32 v) const { return v >= least && v <= most; }
    };
    Range level, option, sockets;
    u64 flags = 0;                       // attributes, and kinds of items
    u8 elements = 0;                     // a bit each; 0: any
    std::vector<u16> items, currencies;  // none: any
    u8 sort = 0;
    bool ascending = false;
    Bytes form;  // as it was filled in
  };
  std::map<u32, Search> searches;  // on the market, by account
  struct CharacterSearch {
    std::string name;
    i32 levelMin = 1, levelMax = 400;
    u16 classes = 0;  // a bit each; none: any
    u8 sort = 0;
    bool ascending = true;
  };
  std::map<u32, CharacterSearch> characterSearches;
  // Switches of the account windows, as the catalogue ends with them.
  bool appleTest = false, referrer = true, registerCaptcha = true, noServices = false;
};
