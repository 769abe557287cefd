// Some people of Thornwater who play, too: they talk, answer, form a party and have a guild.
#include "engine/core/unicode.h"
#include "net/packet_text.h"
#include "realm/arena.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u8 kMaster = 0, kMember = 4, kNobody = 255;  // ranks in a guild
constexpr u16 kNone = 0xFFFF;
constexpr Neighbour kNeighbours[] = {{"Ilse Varn", 12 << 4, 214, 127, 133, 5 * 512, 0},
                                     {"Old Tam", 1 << 4, 180, 128.5f, 132.5f, 0, 2, 16 * 512 + 20},
                                     {"Quill", 0, 61, 121, 126, 5 * 512, 4, kNone, 16 * 512},
                                     {"Maren", 0, 58, 119, 131, 5 * 512, kNobody}};

constexpr u32 kGuild = 7, kOakrest = 8;
constexpr i32 kShortestName = 3, kLongestName = 12;  // of a guild
struct Guild {
  std::string name, news;
  Bytes emblem;
  i32 score = 0;
  std::map<u32, u8> recruits = {};  // neighbours who were asked in, and their ranks
  std::set<u32> allies = {}, foes = {kOakrest};
};
struct Life {  // of a player among them
  u32 guild = 0;
  u8 rank = kNobody;
  std::vector<u32> party;  // units, the leader first
  bool invited = false;
};
struct Town {
  std::map<u32, Life> lives;  // by character
  std::map<u32, Guild> guilds;
  size_t said = 0;
};
using Shared = std::shared_ptr<Town>;

i32 sizeOf(u32 id, const Guild& guild) { return id == kOakrest ? 12 : id == kGuild ? 5 : 1 + i32(guild.recruits.size()); }

OutPacket talk(u8 type, u32 unit, sv name, sv words) {
  return OutPacket(TALK).AddUInt8(type).AddUInt32(unit).AddString(name).AddString(words);
}
OutPacket membership(const Town& town, u32 unit, u32 guild, u8 rank) {
  OutPacket p(GUILD_VIEWPORT);
  p.AddUInt32(unit).AddBool(!guild);
  if (guild && town.guilds.contains(guild)) p.AddUInt32(guild).AddUInt8(rank).AddUInt8(0).AddString("").AddUInt32(0);
  return p;
}

// ---- party
void listParty(Peer& p, const Life& life) {
  p.party = life.party;
  if (life.party.size() < 2) return p.send(OutPacket(PARTY_LEAVE));
  OutPacket list(PARTY_UPDATE_INFO), all(PARTY_UPDATE);
  list.AddUInt8(u8(life.party.size()));
  for (u8 slot = 0; slot < life.party.size(); ++slot) {
    u32 unit = life.party[slot];
    auto* n = neighbour(unit);
    list.AddUInt8(slot)
        .AddUInt32(unit)
        .AddString(n ? sv(n->name) : sv(p.character->name))
        .AddUInt8(u8((n ? n->classByte : p.character->classId) >> 4));
    const u8 health = n ? u8(60 + unit * 13 % 40) : percentOf(p, kLife);
    all.AddUInt8(slot).AddUInt8(health).AddUInt8(n ? u8(40 + unit * 29 % 60) : percentOf(p, kMana));
    p.send(OutPacket(HP).AddUInt32(unit).AddUInt8(health));
  }
  p.send(list);
  p.send(all);
  showParty(p, false);
}
void inviteToParty(Peer& p, const Shared& town) {
  constexpr i32 kWorthTaking = 20;  // levels
  if (!p.character || p.arena || p.character->level < kWorthTaking || std::exchange(town->lives[p.character->id].invited, true))
    return;
  p.send(OutPacket(PARTY_ANSWER).AddUInt8(0).AddUInt32(kFirstNeighbour).AddString(kNeighbours[0].name).AddInt32(30));
}
void joinParty(Peer& p, Life& life, std::vector<u32> members) {
  life.party = std::move(members);
  listParty(p, life);
  if (life.guild) return;
  p.after(8, [](Peer& q) {
    q.send(OutPacket(GUILD_JOIN_ANSWER).AddUInt8(0).AddString(kNeighbours[0].name).AddString("Lanternry").AddInt32(30));
  });
}

// ---- talk
void answerLater(Peer& p, const Shared& town, u8 type, const std::string& to) {  // to: of a whisper; else it is up to them
  constexpr i32 kAnswers = 205320, kCount = 6;
  constexpr u32 kOutOfView = 0xFFFFFFFF;
  const std::string name = to.empty() ? kNeighbours[town->said % std::size(kNeighbours)].name : to;
  const auto* who = std::ranges::find(kNeighbours, name, &Neighbour::name);
  const u32 unit = who == std::end(kNeighbours) ? kOutOfView : kFirstNeighbour + u32(who - kNeighbours);
  const i32 words = kAnswers + i32(town->said++ % kCount);
  p.after(1.5, [=](Peer& q) { q.send(talk(type, unit, name, inWords(q, words))); });
}
void handleTalk(Peer& p, InPacket& in, const Shared& town) {
  enum : u8 { kWhisper = 2 };
  if (!p.character) return;
  u8 type = in.GetUInt8();
  std::string to = in.GetString(), words = in.GetString();
  if (words.starts_with('/')) return p.send(OutPacket(NOT_AUTHORIZED));  // only those who look after a server command it
  OutPacket said = talk(type, p.account->unitIndex(), p.character->name, words);
  for (auto& other : std::vector(p.realm.peers))
    if (other->character && (other.get() == &p || type != kWhisper || other->character->name == to)) other->send(said);
  const bool isHere = std::ranges::any_of(p.realm.peers, [&](auto& o) { return o->character && o->character->name == to; });
  const bool isInView = std::ranges::find(kNeighbours, to, &Neighbour::name) != std::end(kNeighbours);
  const std::string listener = type != kWhisper || isHere ? "" : isInView ? to : friendNamed(to);
  constexpr u32 kNobodyHeard = 5, kWhite = 0;
  if (type == kWhisper && !isHere && listener.empty())
    return p.send(OutPacket(MESSAGE_ID).AddUInt8(0).AddUInt32(kNobodyHeard).AddUInt32(kWhite));
  if (words.find("found a guild") != words.npos && p.realm.offerGuild(p)) return;
  if (constexpr sv kTo = "to arena "; words.starts_with(kTo)) return Arena::Enter(p, words.substr(kTo.size()));
  if (words.find("duel") != words.npos) showDuels(p);
  if (words.find("Reedfolk") != words.npos) return p.send(OutPacket(FACTION_OPEN).AddUInt16(0));
  if (words.find("Cairnfolk") != words.npos) return p.send(OutPacket(FACTION_OPEN).AddUInt16(1));
  if (type != kWhisper || !listener.empty()) answerLater(p, town, type, listener);
  p.after(4, [town](Peer& q) { inviteToParty(q, town); });
}

// ---- guild
void join(Peer& p, Town& town, u32 guild, u8 rank) {
  auto& life = town.lives[p.character->id];
  life.guild = guild, life.rank = rank;
  if (auto& news = town.guilds[guild].news; guild == kGuild && news.empty()) news = inWords(p, 205515);
  tellWorld(p, membership(town, p.account->unitIndex(), guild, rank));
}
void found(Peer& p, InPacket& in, Town& town) {
  if (!p.character) return;
  if (in.GetUInt8() == 0) return p.send(OutPacket(GUILD_CREATE).AddUInt8(255).AddInt32(kShortestName).AddInt32(kLongestName));
  u32 id = 1000 + p.character->id;
  std::string name = in.GetString();
  auto emblem = in.GetArray(64);
  if (town.lives[p.character->id].guild) return p.send(OutPacket(GUILD_CREATE).AddUInt8(3));
  for (auto& [other, guild] : town.guilds)
    if (guild.name == name) return p.send(OutPacket(GUILD_CREATE).AddUInt8(1));
  town.guilds[id] = {name, "", Bytes(emblem.begin(), emblem.end())};
  p.send(OutPacket(GUILD_CREATE).AddUInt8(0));
  join(p, town, id, kMaster);
}
void sendMembers(Peer& p, const Life& life, const Guild& guild) {
  OutPacket rows(GUILD_MEMBERS);
  u8 count = 0;
  auto add = [&](u32 id, sv name, u8 classByte, u8 rank, i32 away) {
    rows.AddUInt32(id).AddString(name).AddUInt8(classByte).AddUInt8(rank).AddUInt16(away ? 0xFFFF : 1).AddInt32(away);
    ++count;
  };
  for (u32 i = 0; life.guild == kGuild && i < std::size(kNeighbours); ++i)
    if (auto& n = kNeighbours[i]; n.rank != kNobody) add(kFirstNeighbour + i, n.name, n.classByte, n.rank, 0);
  for (auto& [unit, rank] : guild.recruits) add(unit, neighbour(unit)->name, neighbour(unit)->classByte, rank, 0);
  if (life.guild == kGuild) add(kFirstNeighbour - 1, "Wick", 2 << 4, 3, 1'043'200);
  add(p.character->id, p.character->name, p.character->classId, life.rank, 0);
  p.send(OutPacket(GUILD_MEMBERS).AddUInt8(count).AddArray(rows.Payload()));
}
void invite(Peer& p, InPacket& in, Town& town, Life& life) {
  enum Result : u8 { kAsked, kImpossible };
  const u32 unit = in.GetUInt32();
  const bool possible = life.rank == kMaster && neighbour(unit) && neighbour(unit)->rank == kNobody;
  p.send(OutPacket(GUILD_JOIN).AddUInt8(possible ? kAsked : kImpossible));
  if (!possible) return;
  town.guilds[life.guild].recruits.emplace(unit, kMember);
  tellWorld(p, membership(town, unit, life.guild, kMember));
}
void changeRank(Peer& p, InPacket& in, const Town& town, const Life& life, Guild& guild) {
  enum Result : u8 { kDone, kImpossible = 2 };
  const u32 unit = in.GetUInt32();
  const u8 rank = in.GetUInt8();
  auto& recruits = guild.recruits;
  if (life.rank != kMaster || !recruits.contains(unit) || rank == kMaster || rank > kMember)
    return p.send(OutPacket(GUILD_POSITION).AddUInt8(kImpossible));
  recruits[unit] = rank;
  p.send(OutPacket(GUILD_POSITION).AddUInt8(kDone).AddUInt32(unit).AddUInt8(rank));
  tellWorld(p, membership(town, unit, life.guild, rank));
}
void ally(Peer& p, Town& town, u32 guild) {
  if (!p.character) return;  // it has left meanwhile
  const u32 own = town.lives[p.character->id].guild;
  if (!own || own == guild) return;
  town.guilds[own].allies.insert(guild);
  p.send(OutPacket(GUILD_ALLIANCE_JOIN_NOTIFY).AddString(town.guilds[guild].name));
}
void addGuild(OutPacket& rows, Town& town, u32 id) {
  auto& guild = town.guilds[id];
  rows.AddUInt32(id).AddString(guild.name).AddInt32(sizeOf(id, guild)).AddArray(guild.emblem);
}
void sendGuilds(Peer& p, InPacket& in, const Town& town) {
  const std::string filter = lowerCase(in.GetString());
  const auto fits = [&](const Guild& g) { return lowerCase(g.name).find(filter) != filter.npos; };
  OutPacket rows(GUILD_LIST);
  i32 count = 0;
  for (auto& [id, g] : town.guilds) count += fits(g);
  rows.AddInt32(count).AddInt32(1).AddInt32(1);
  for (auto& [id, g] : town.guilds)
    if (fits(g)) rows.AddString(g.name).AddInt32(sizeOf(id, g)).AddInt32(g.score).AddArray(g.emblem).AddString("").AddUInt8(0);
  p.send(rows);
}
}  // namespace

const Neighbour* neighbour(u32 unit) {
  return unit >= kFirstNeighbour && unit < kFirstNeighbour + std::size(kNeighbours) ? &kNeighbours[unit - kFirstNeighbour]
                                                                                    : nullptr;
}
const char* neighbourName(u32 unit) {
  auto* n = neighbour(unit);
  return n ? n->name : nullptr;
}
RealmCharacter looksOf(u32 unit) {
  const Neighbour& n = *neighbour(unit);
  const u16 which = u16(unit - kFirstNeighbour);
  return {.classId = n.classByte,
          .level = n.level,
          .name = n.name,
          .worn = {{0, {.id = n.weapon}}, {3, {.id = u16(8 * 512 + which)}}, {5, {.id = u16(10 * 512 + which)}}}};
}

void addSocial(Realm& realm) {
  auto town = std::make_shared<Town>();
  town->guilds[kGuild] = {"Lanternry", "", EmblemOf("0033330003bbbb303bb66bb33b6666b33b6666b33bb66bb303bbbb3000333300"), 18'420};
  town->guilds[kOakrest] = {"Oakrest", "", EmblemOf("4444444443333334434554344354453443544534434554344333333444444444"), 19'011};
  auto on = [&realm, town](PacketCode code, auto f) {  // for players in the world
    realm.on(code, [town, f](Peer& p, InPacket& in) {
      if (p.character) f(p, in, *town, town->lives[p.character->id]);
    });
  };
  auto onMember = [on](PacketCode code, auto f) {  // for those who have a guild
    on(code, [f](Peer& p, InPacket& in, Town& t, Life& life) {
      if (life.guild) f(p, in, t, life, t.guilds[life.guild]);
    });
  };
  realm.greetTown = [town](Peer& p) {
    for (u32 i = 0; i < std::size(kNeighbours); ++i) {
      auto& n = kNeighbours[i];
      u32 unit = kFirstNeighbour + i;
      if (!p.arena || !p.arena->Has(unit)) showPerson(p, unit, looksOf(unit), {n.x, n.z}, 100, 200);
      const auto own = town->guilds.find(town->lives[p.character->id].guild);
      const bool isRecruit = own != town->guilds.end() && own->second.recruits.contains(unit);
      const u32 guild = isRecruit ? own->first : n.rank == kNobody ? 0 : kGuild;
      p.send(membership(*town, unit, guild, isRecruit ? own->second.recruits.at(unit) : n.rank));
      p.send(OutPacket(MOUNT_VIEWPORT).AddUInt32(unit).AddUInt16(n.mount));
      p.send(OutPacket(PET_VIEWPORT).AddUInt32(unit).AddUInt16(n.pet).AddUInt8(0));
    }
    auto& life = town->lives[p.character->id];
    if (life.guild) p.send(membership(*town, p.account->unitIndex(), life.guild, life.rank));
    if (p.lives) return;
    constexpr i32 kLowWater = 205312, kHealerWanted = 205326, kBowForSale = 205327;
    auto say = [&p](f64 seconds, i32 text, auto how) {
      p.after(seconds, [=](Peer& q) {
        if (isNews(q, text)) how(q, inWords(q, text));
      });
    };
    say(3, kLowWater, [](Peer& q, sv words) { tell(q, words); });
    say(6, kHealerWanted, [](Peer& q, sv words) { q.send(talk(0, kFirstNeighbour + 2, kNeighbours[2].name, words)); });
    say(14, kBowForSale, [](Peer& q, sv words) { q.send(talk(1, kFirstNeighbour + 1, kNeighbours[1].name, words)); });
    p.after(60, [town](Peer& q) { inviteToParty(q, town); });
  };
  realm.greetParty = [town](Peer& p) {
    if (auto& life = town->lives[p.character->id]; !life.party.empty()) listParty(p, life);
  };
  realm.offerGuild = [town](Peer& p) {
    if (town->lives[p.character->id].guild) return false;
    p.send(OutPacket(GUILD_WINDOW_SELECT).AddInt32(kShortestName).AddInt32(kLongestName));
    return true;
  };
  realm.on(TALK, [town](Peer& p, InPacket& in) { handleTalk(p, in, town); });

  on(PARTY_REQUEST, [](Peer& p, InPacket& in, Town&, Life& life) {
    u32 unit = in.GetUInt32();
    if (!neighbour(unit)) return p.send(OutPacket(PARTY_REQUEST).AddUInt8(1));
    auto members = life.party.empty() ? std::vector{p.account->unitIndex()} : life.party;
    if (std::ranges::find(members, unit) != members.end()) return p.send(OutPacket(PARTY_REQUEST).AddUInt8(5));
    members.push_back(unit);
    joinParty(p, life, std::move(members));
  });
  on(PARTY_ANSWER, [](Peer& p, InPacket& in, Town&, Life& life) {
    if (in.GetUInt8() == 1) joinParty(p, life, {kFirstNeighbour, p.account->unitIndex(), kFirstNeighbour + 1});
  });
  on(PARTY_MEMBER_REMOVE, [](Peer& p, InPacket& in, Town&, Life& life) {
    size_t slot = in.GetUInt8();
    if (slot >= life.party.size()) return;
    p.send(OutPacket(PARTY_MEMBER_REMOVE).AddUInt8(u8(slot)));
    if (life.party[slot] == p.account->unitIndex()) life.party.clear();
    else life.party.erase(life.party.begin() + i64(slot));
    if (life.party.size() < 2) life.party.clear();
    listParty(p, life);
  });
  on(PARTY_LEADER_CHANGE, [](Peer& p, InPacket& in, Town&, Life& life) {
    size_t slot = in.GetUInt8();
    enum Refusal : u8 { kNoLeader = 1, kGone };
    if (slot >= life.party.size()) return p.send(OutPacket(PARTY_LEADER_CHANGE).AddUInt8(kGone));
    if (life.party[0] != p.account->unitIndex()) return p.send(OutPacket(PARTY_LEADER_CHANGE).AddUInt8(kNoLeader));
    std::swap(life.party[0], life.party[slot]);
    listParty(p, life);
  });
  on(PARTY_MOVE, [](Peer& p, InPacket&, Town&, Life&) { p.send(OutPacket(PARTY_MOVE).AddUInt8(12).AddInt32(3600)); });
  on(PARTY_ASSIST, [](Peer& p, InPacket&, Town&, Life&) { p.send(OutPacket(PARTY_ASSIST).AddUInt8(2)); });
  on(PARTY_SUMMON, [](Peer& p, InPacket&, Town&, Life&) { p.send(OutPacket(PARTY_SUMMON).AddUInt8(2)); });

  on(GUILD_INFO, [](Peer& p, InPacket& in, Town& t, Life&) {
    u32 id = in.GetUInt32();
    if (auto g = t.guilds.find(id); g != t.guilds.end())
      p.send(OutPacket(GUILD_INFO).AddUInt8(0).AddUInt32(id).AddString(g->second.name).AddArray(g->second.emblem));
  });
  on(GUILD_CREATE, [](Peer& p, InPacket& in, Town& t, Life&) { found(p, in, t); });
  on(GUILD_LIST, [](Peer& p, InPacket& in, Town& t, Life&) { sendGuilds(p, in, t); });
  on(GUILD_JOIN_ANSWER, [](Peer& p, InPacket& in, Town& t, Life& life) {
    if (in.GetUInt8() == 1 && !life.guild) join(p, t, kGuild, kMember);
  });
  onMember(GUILD_DATA, [](Peer& p, InPacket&, Town&, Life& life, Guild& guild) {
    p.send(OutPacket(GUILD_DATA)
               .AddInt32(guild.score)
               .AddInt32(sizeOf(life.guild, guild))
               .AddString(guild.news)
               .AddUInt32(guild.allies.empty() ? 0 : life.guild)
               .AddString(guild.allies.empty() ? "" : guild.name));
  });
  onMember(GUILD_MEMBERS, [](Peer& p, InPacket&, Town&, Life& life, Guild& guild) { sendMembers(p, life, guild); });
  on(GUILD_JOIN, invite);
  onMember(GUILD_POSITION, changeRank);
  onMember(GUILD_ALLIANCE, [](Peer& p, InPacket&, Town& t, Life& life, Guild& guild) {
    OutPacket rows(GUILD_ALLIANCE);
    if (!guild.allies.empty()) addGuild(rows, t, life.guild);
    for (u32 id : guild.allies) addGuild(rows, t, id);
    p.send(rows);
  });
  on(GUILD_ALLIANCE_JOIN, [town](Peer& p, InPacket& in, Town&, Life& life) {
    enum Result : u8 { kAsked, kNotLeading = 4 };
    const bool possible = life.rank == kMaster && neighbour(in.GetUInt32());
    p.send(OutPacket(GUILD_ALLIANCE_JOIN).AddUInt8(possible ? kAsked : kNotLeading));
    if (possible) p.after(4, [town](Peer& q) { ally(q, *town, kGuild); });
  });
  on(GUILD_ALLIANCE_JOIN_ANSWER, [](Peer& p, InPacket& in, Town& t, Life&) {
    if (in.GetUInt8() == 1) ally(p, t, kOakrest);
  });
  onMember(GUILD_ALLIANCE_REMOVE, [](Peer& p, InPacket& in, Town&, Life& life, Guild& guild) {
    const u32 id = in.GetUInt32();
    if (id == life.guild) guild.allies.clear();
    else guild.allies.erase(id);
    p.send(OutPacket(GUILD_ALLIANCE_REMOVE).AddUInt8(0).AddUInt32(id));
    p.send(OutPacket(GUILD_ALLIANCE_REMOVE_NOTIFY));
  });
  onMember(GUILD_HOSTILE, [](Peer& p, InPacket&, Town& t, Life&, Guild& guild) {
    OutPacket rows(GUILD_HOSTILE);
    for (u32 id : guild.foes) addGuild(rows, t, id);
    p.send(rows);
  });
  onMember(GUILD_HOSTILE_REMOVE, [](Peer& p, InPacket& in, Town&, Life&, Guild& guild) {
    const u32 id = in.GetUInt32();
    p.send(OutPacket(GUILD_HOSTILE_REMOVE).AddUInt8(!guild.foes.erase(id)).AddUInt32(id));
  });
  onMember(GUILD_ANNOUNCEMENT, [](Peer& p, InPacket& in, Town&, Life&, Guild& guild) {
    guild.news = in.GetString();
    p.send(OutPacket(GUILD_ANNOUNCEMENT).AddString(guild.news));
  });
  onMember(GUILD_LEAVE, [](Peer& p, InPacket& in, Town& t, Life& life, Guild& guild) {
    const u32 id = in.GetUInt32();
    if (life.rank == kMaster && guild.recruits.erase(id)) {
      tellWorld(p, membership(t, id, 0, kNobody));
      return p.send(OutPacket(GUILD_LEAVE).AddUInt8(0).AddUInt32(id));
    }
    p.send(OutPacket(GUILD_LEAVE).AddUInt8(0).AddUInt32(p.character->id));
    join(p, t, 0, kNobody);
  });
  onMember(GUILD_REMOVE, [](Peer& p, InPacket&, Town& t, Life& life, Guild&) {
    if (life.rank != kMaster) return p.send(OutPacket(GUILD_REMOVE).AddUInt8(2));
    tellWorld(p, OutPacket(GUILD_INFO).AddUInt8(1).AddUInt32(life.guild));
    t.guilds.erase(life.guild);
    life.guild = 0, life.rank = kNobody;
  });
}
