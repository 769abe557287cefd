// The first steps on a game server: greeting, login, characters, channels.
#include "realm/arena.h"
#include "realm/effects.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
void identified(Peer& p, InPacket& in) {
  if (p.character) return;  // whoever plays is known
  p.account = p.realm.state.account(in.GetUInt32());
  if (!p.account) return p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(2));
  p.mayHunt = p.account->mayHunt;
  p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(1).AddUInt32(p.account->unitIndex()).AddInt64(1'000'000));
}

void sendRules(Peer& p) {  // for names, and the classes that a new character may have
  p.send(OutPacket(CHARACTER_FILTER).AddString("[A-Za-z0-9]").AddString("").AddBool(true).AddString(""));
  OutPacket classes(CHARACTER_CREATE_LIST);
  classes.AddUInt8(14);
  for (u8 i = 0; i < 14; ++i) classes.AddUInt8(i);
  p.send(classes);
  constexpr u8 kHarmonyBonus = 5, kOption = 4, kLevel = 15;  // as high as items get
  p.send(OutPacket(ITEM_DEFINES).AddUInt8(kHarmonyBonus).AddUInt8(kOption).AddUInt8(kLevel).AddBool(false));
}
void login(Peer& p, InPacket& in) {
  sendRules(p);
  in.GetString();
  bool known = p.account && in.GetString() == p.account->token;
  p.send(OutPacket(LOGIN).AddUInt8(known ? 0 : 1));
}

// With a letter of passage a character goes to another account. It leaves when nobody plays it or the others there.
void passOn(Peer& p) {
  auto& mine = p.account->characters;
  leaveWorld(p);  // the server may have ended the visit, as when the character was offered for sale
  for (size_t i = 0; i < mine.size();) {
    auto* to = p.realm.state.account(mine[i].passesTo);
    const bool isPlayed = std::ranges::any_of(
        p.realm.peers, [&](auto& other) { return other->character && (other->account == to || other->account == p.account); });
    if (!to || isPlayed) {
      ++i;
      continue;
    }
    mine[i].passesTo = 0;
    to->characters.push_back(std::move(mine[i]));
    mine.erase(mine.begin() + i64(i));
  }
}
void sendCharacters(Peer& p, InPacket&) {
  if (!p.account) return;
  passOn(p);
  OutPacket list(CHARACTER_LIST);
  list.AddInt32(3).AddInt32(10).AddUInt8(u8(p.account->characters.size()));  // shortest and longest name
  for (auto& c : p.account->characters) {
    const i32 left = c.stateEnds ? std::max(i32(std::ceil(c.stateEnds - p.realm.now())), 0) : c.stateSeconds;
    list.AddUInt32(c.id).AddUInt8(c.classId).AddInt32(c.level).AddString(c.name).AddUInt8(0).AddUInt8(c.state).AddInt32(left);
    for (i32 stat : c.stats) list.AddInt32(stat);
    const auto worn = previewsOf(c);
    list.AddUInt8(u8(worn.size() / 4)).AddArray(worn);
  }
  p.send(list);
  if (constexpr i32 kElsewhere = 205317; std::exchange(p.isReplaced, false))
    p.send(OutPacket(MESSAGE_BOX).AddString("").AddString(inWords(p, kElsewhere)));
}
RealmCharacter* characterOf(Peer& p, u32 id) {
  if (p.account)
    for (auto& c : p.account->characters)
      if (c.id == id) return &c;
  return nullptr;
}

// A character's new state, or that it cannot have it.
void changeState(Peer& p, InPacket& in, PacketCode code, u8 from, u8 to, i32 seconds) {
  auto* c = characterOf(p, in.GetUInt32());
  if (!c || c->state != from) return p.send(OutPacket(code).AddUInt8(1));
  c->state = to, c->stateSeconds = seconds, c->stateEnds = seconds ? p.realm.now() + seconds : 0;
  p.send(OutPacket(code).AddUInt8(0).AddUInt32(c->id).AddUInt8(to).AddInt32(seconds));
}
bool nameTaken(const Realm& realm, const std::string& name) {
  for (auto& account : realm.state.accounts)
    for (auto& c : account.characters)
      if (c.name == name) return true;
  return false;
}
void createCharacter(Peer& p, InPacket& in) {
  if (!p.account) return;
  u8 number = in.GetUInt8();
  std::string name = in.GetString();
  auto& all = p.account->characters;
  constexpr f64 kWelcomeLasts = 1800;
  u8 refusal = nameTaken(p.realm, name) ? 1 : all.size() >= 8 ? 4 : 0;
  if (!refusal) {
    all.push_back({.id = p.account->newCharacter(), .classId = u8(number << 4), .name = name});
    equip(p.realm.tables, all.back());
    all.back().effects[kWillowWard] = {.strength = 12, .until = p.realm.now() + kWelcomeLasts};
  }
  p.send(OutPacket(CHARACTER_CREATE).AddUInt8(refusal));
}
void renameCharacter(Peer& p, InPacket& in) {
  std::string name = in.GetString();
  constexpr u16 kNameSlip = 7222;
  if (!p.character || nameTaken(p.realm, name) || exchange(p, {.uses = {{kNameSlip, 1}}}) != Missing::Nothing)
    return p.send(OutPacket(CHANGE_NAME).AddUInt8(2));
  p.character->name = name;
  p.send(OutPacket(CHANGE_NAME).AddUInt8(0).AddString(name).AddUInt8(0).AddString("").AddString(""));
  tellWorld(p, OutPacket(UPDATE_NAME).AddUInt32(p.account->unitIndex()).AddString(name).AddUInt8(0).AddString("").AddString(""));
}

// An account plays once. Nobody may have noticed yet that its last link is lost: what still comes over that one is too late.
void takeOver(Peer& p) {
  constexpr u8 kToCharacters = 1, kGone = 0;
  for (auto& other : std::vector(p.realm.peers)) {
    if (other.get() == &p || other->account != p.account || !other->character) continue;
    Arena::Wait(*other);  // its round waits, as for a lost link
    leaveWorld(*other);
    other->send(OutPacket(LOGOUT).AddUInt8(kToCharacters).AddUInt8(kGone));
    other->isReplaced = true;
  }
}
void selectCharacter(Peer& p, InPacket& in) {
  enum Result : u8 { kChosen, kImpossible, kLocked = 3 };
  Arena::Wait(p);
  leaveWorld(p);
  p.character = characterOf(p, in.GetUInt32());
  if (p.character && p.character->state) {
    p.character = nullptr;
    return p.send(OutPacket(CHARACTER_SELECT).AddUInt8(kLocked));
  }
  if (!p.character) return p.send(OutPacket(CHARACTER_SELECT).AddUInt8(kImpossible));
  p.account->played = p.character->id;
  Arena::Return(p);
  takeOver(p);
  p.send(addPlace(OutPacket(CHARACTER_SELECT).AddUInt8(kChosen), p));
}

void sendChannels(Peer& p, InPacket&) {
  OutPacket list(CHANNEL_LIST);
  list.AddUInt8(0);
  auto* here = p.realm.state.channel([&](auto& c) { return c.port == p.port; });
  list.AddUInt32(here ? here->id : 0);
  for (auto& group : p.realm.state.groups)
    for (auto& c : group.channels) list.AddUInt16(c.port);
  p.send(list);
}

void moveToChannel(Peer& p, InPacket& in) {
  u32 id = in.GetUInt32();
  auto* channel = p.realm.state.channel([&](auto& c) { return c.id == id; });
  if (!channel || !p.account) return p.send(OutPacket(CHANNEL_SELECT).AddUInt8(1));
  p.account->token = str("move-", p.account->id, "-", ++p.account->logins);
  p.send(OutPacket(CHANNEL_SELECT).AddUInt8(0).AddUInt32(id));
  p.send(OutPacket(SERVER_MOVE_DATA).AddUInt16(0).AddString("").AddUInt16(channel->port).AddString(p.account->token));
}
void moved(Peer& p, InPacket& in) {
  in.GetUInt32();
  p.send(OutPacket(SERVER_MOVE_AUTH).AddUInt8(p.account && in.GetString() == p.account->token ? 0 : 1));
}
}  // namespace

void addGameServer(Realm& realm) {
  realm.greetGame = [](Peer& p) { p.send(OutPacket(CONNECT_SUCCESS).AddUInt8(0)); };
  realm.on(CONNECT_SUCCESS, identified);
  realm.on(LOGIN, login);
  realm.on(CHARACTER_LIST, sendCharacters);
  realm.on(CHARACTER_SELECT, selectCharacter);
  realm.on(CHARACTER_CREATE, createCharacter);
  realm.on(CHARACTER_DELETE, [](Peer& p, InPacket& in) { changeState(p, in, CHARACTER_DELETE, 0, 1, 86400); });
  realm.on(CHARACTER_RECOVER, [](Peer& p, InPacket& in) { changeState(p, in, CHARACTER_RECOVER, 1, 0, 0); });
  realm.on(CHANGE_NAME, renameCharacter);
  realm.on(CHARACTER_TRANSFER, [](Peer& p, InPacket& in) {
    enum Result : u8 { kPasses, kNoLetter, kNobody = 3 };
    constexpr u16 kPassage = 7186;
    auto* to = p.realm.state.account(in.GetUInt32());
    const Result result = !to || to == p.account                                                      ? kNobody
                          : p.character && exchange(p, {.uses = {{kPassage, 1}}}) == Missing::Nothing ? kPasses
                                                                                                      : kNoLetter;
    if (result == kPasses) p.character->passesTo = to->id;
    p.send(OutPacket(CHARACTER_TRANSFER).AddUInt8(result));
  });
  realm.on(CHANNEL_LIST, sendChannels);
  realm.on(CHANNEL_SELECT, moveToChannel);
  realm.on(SERVER_MOVE_AUTH, moved);
  realm.on(LANGUAGE, [](Peer& p, InPacket& in) {
    if (p.account) p.account->language = in.GetString();
  });
  realm.on(PING, [](Peer& p, InPacket& in) { p.send(OutPacket(PING).AddFloat(in.GetFloat())); });
  realm.on(LOGOUT, [](Peer& p, InPacket& in) {  // nobody vanishes from the world out of a fight
    enum Stage : u8 { kGone, kLeaves };
    constexpr f64 kCountdown = 5;
    const u8 kind = in.GetUInt8();
    auto leave = [kind](Peer& q) {
      q.leaves = false;
      Arena::GiveUp(q);
      q.send(OutPacket(LOGOUT).AddUInt8(kind).AddUInt8(kGone));
    };
    if (!p.character) return leave(p);
    if (std::exchange(p.leaves, true)) return;
    p.send(OutPacket(LOGOUT).AddUInt8(kind).AddUInt8(kLeaves));
    p.after(kCountdown, leave);
  });
}
