// What guilds fight for: the castle, the obelisks, and Gravenhold with its entry and its tribute. One talks to people of the
// town.
#include "realm/arena.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
constexpr u16 kWrit = 7189, kGold = 7183;
constexpr u16 kGravenhold = 31;
const RealmItem kWritsToTry{.id = kWrit, .durability = 50};

bool holdsCastle(const Peer& p) { return p.character && p.realm.state.wars.castleMaster == p.character->name; }
i32 takeWrits(Peer& p, i32 wanted) {  // out of the bag; how many there were
  const i32 taken = std::clamp(wanted, 0, owned(*p.character, kWrit));
  return exchange(p, {.uses = {{kWrit, taken}}}) == Missing::Nothing ? taken : 0;
}
void addGuilds(OutPacket& list, i32 writs, auto add) {
  add(list, "Millward", "Ilse Varn", 142, 1);
  add(list, "Oakrest", "Brannoc", 98, 2);
  add(list, "Lanternry", "Linnet", writs, 2);
}

// ---- the castle
void openSiege(Peer& p) {
  enum Stage : u8 { kGuilds = 1, kWrits = 3, kRunning = 7 };
  constexpr u8 kHour = 20;  // at which each begins and ends
  auto& wars = p.realm.state.wars;
  lend(p, kWritsToTry);
  const Stage stage = !wars.siege ? kGuilds : !wars.siegeWrits ? kWrits : kRunning;
  OutPacket all(CASTLE_SIEGE_INFORMATION);
  all.AddString(wars.castleOf).AddString(wars.castleMaster).AddUInt8(stage).AddUInt8(wars.siege ? 2 : 1);
  for (i32 inDays : {-1, 1, stage == kRunning ? -1 : 2}) {  // from, until, and the siege
    const auto [year, month, day] = p.realm.dateIn(inDays);
    all.AddUInt16(year).AddUInt8(month).AddUInt8(day).AddUInt8(kHour).AddUInt8(0);
  }
  p.send(all.AddUInt32(u32(p.realm.leftOfDay() + kHour * 3600)));
}
void answerSiege(Realm& realm) {
  realm.on(CASTLE_SIEGE_REGISTER, [](Peer& p, InPacket&) {
    enum Result : u8 { kDone, kImpossible = 3 };
    p.send(OutPacket(CASTLE_SIEGE_REGISTER).AddUInt8(std::exchange(p.realm.state.wars.siege, true) ? kImpossible : kDone));
  });
  realm.on(CASTLE_SIEGE_SIGN_INFORMATION,
           [](Peer& p, InPacket&) { p.send(OutPacket(CASTLE_SIEGE_SIGN_INFORMATION).AddInt32(p.realm.state.wars.siegeWrits)); });
  realm.on(CASTLE_SIEGE_REGISTER_SIGN, [](Peer& p, InPacket& in) {
    if (!p.character) return;
    auto& writs = p.realm.state.wars.siegeWrits;
    const i32 taken = takeWrits(p, in.GetInt32());
    writs += taken;
    p.send(OutPacket(CASTLE_SIEGE_REGISTER_SIGN).AddUInt8(taken ? 0 : 1).AddInt32(writs));
  });
  realm.on(CASTLE_SIEGE_GUILD_LIST, [](Peer& p, InPacket&) {
    OutPacket list(CASTLE_SIEGE_GUILD_LIST);
    list.AddInt32(3);
    addGuilds(list, p.realm.state.wars.siegeWrits, [](OutPacket& to, const char* guild, const char*, i32 writs, u8 side) {
      to.AddString(guild).AddInt32(writs).AddUInt8(side);
    });
    p.send(list);
  });
  realm.on(CASTLE_SIEGE_MOVE_TO_EVENT, [](Peer& p, InPacket&) {
    enum Result : u8 { kMoved, kRefused };
    const bool may = p.character && p.realm.state.wars.siegeWrits > 0;
    p.send(OutPacket(CASTLE_SIEGE_MOVE_TO_EVENT).AddUInt8(may ? kMoved : kRefused));
    if (may) Arena::Enter(p, "siege");
  });
}

// ---- the obelisks
void openObelisks(Peer& p) {
  enum Phase : u8 { kGuilds = 3, kMembers, kReady, kBattle = 7 };
  auto& wars = p.realm.state.wars;
  lend(p, kWritsToTry);
  const Phase phase = !wars.obelisks ? kGuilds : !wars.isMember ? kMembers : !wars.obeliskWrits ? kReady : kBattle;
  p.send(OutPacket(OSTRA_WAR_INFORMATION)
             .AddUInt8(phase)
             .AddInt32(1800)
             .AddBool(phase == kGuilds)
             .AddBool(phase == kMembers)
             .AddBool(wars.obelisks)
             .AddBool(wars.obelisks)
             .AddBool(phase == kBattle)
             .AddInt32(wars.obeliskWrits));
}
void answerObelisks(Realm& realm) {
  realm.on(OSTRA_WAR_GUILD_REGISTER, [](Peer& p, InPacket&) {
    p.send(OutPacket(OSTRA_WAR_GUILD_REGISTER).AddUInt8(std::exchange(p.realm.state.wars.obelisks, true) ? 4 : 0));
  });
  realm.on(OSTRA_WAR_GUILD_MEMBER_REGISTER, [](Peer& p, InPacket&) {
    p.send(OutPacket(OSTRA_WAR_GUILD_MEMBER_REGISTER).AddUInt8(std::exchange(p.realm.state.wars.isMember, true) ? 4 : 0));
  });
  realm.on(OSTRA_WAR_SIGN_OF_LORD_REGISTER, [](Peer& p, InPacket& in) {
    if (!p.character) return;
    auto& writs = p.realm.state.wars.obeliskWrits;
    const i32 taken = takeWrits(p, in.GetInt32());
    writs += taken;
    p.send(OutPacket(OSTRA_WAR_SIGN_OF_LORD_REGISTER).AddUInt8(taken ? 0 : 2).AddInt32(writs));
  });
  realm.on(OSTRA_WAR_VIEW_GUILD_LIST, [](Peer& p, InPacket&) {
    OutPacket list(OSTRA_WAR_VIEW_GUILD_LIST);
    addGuilds(list, p.realm.state.wars.obeliskWrits,
              [id = 0u](OutPacket& to, const char* guild, const char* master, i32 writs, u8) mutable {
                to.AddUInt32(++id).AddString(guild).AddString(master).AddInt32(writs);
              });
    p.send(list);
  });
  realm.on(OSTRA_WAR_VIEW_SELF_GUILD, [](Peer& p, InPacket&) {
    auto& wars = p.realm.state.wars;
    OutPacket list(OSTRA_WAR_VIEW_SELF_GUILD);
    list.AddInt32(wars.obeliskWrits).AddUInt32(1).AddUInt8(1).AddString("Maren").AddUInt32(2).AddUInt8(4).AddString("Quill");
    if (wars.isMember && p.character) list.AddUInt32(3).AddUInt8(0).AddString(p.character->name);
    p.send(list);
  });
  realm.on(OSTRA_WAR_ENTER, [](Peer& p, InPacket&) {
    if (p.character) Arena::Enter(p, "obelisks");
  });
}

// ---- Gravenhold
void openEntry(Peer& p) {
  auto& entry = p.realm.state.wars.entry;
  OutPacket terms(CASTLE_SIEGE_LOT_STATE);
  terms.AddUInt8(0).AddBool(entry.open).AddUInt16(entry.currency).AddInt64(entry.price).AddUInt32(entry.seconds);
  terms.AddUInt8(2).AddUInt16(kWrit).AddUInt16(kGold);
  p.send(terms.AddUInt8(3).AddUInt32(3600).AddUInt32(7200).AddUInt32(86400));
}
void openTribute(Peer& p) {
  OutPacket list(CASTLE_SIEGE_TRIBUTE_LIST);
  for (auto& [currency, amount] : p.realm.state.wars.tribute) list.AddUInt16(currency).AddInt64(amount);
  p.send(list);
}
void answerGravenhold(Realm& realm) {
  realm.on(CASTLE_SIEGE_LOT_ENTER, [](Peer& p, InPacket&) {
    if (!p.character) return;
    if (!p.realm.state.wars.entry.open) return p.send(OutPacket(CASTLE_SIEGE_LOT_ENTER).AddUInt8(1));
    arrive(p, kGravenhold, 128, 128);
  });
  realm.on(CASTLE_SIEGE_LOT_SAVE, [](Peer& p, InPacket& in) {
    auto& entry = p.realm.state.wars.entry;
    entry.open = in.GetBool();
    entry.currency = in.GetUInt16();
    entry.price = in.GetInt64();
    entry.seconds = in.GetUInt32();
    p.send(OutPacket(CASTLE_SIEGE_LOT_SAVE).AddBool(entry.open).AddUInt16(entry.currency).AddInt64(entry.price));
  });
  realm.on(CASTLE_SIEGE_TRIBUTE_WITHDRAW, [](Peer& p, InPacket& in) {
    enum Result : u8 { kDone, kImpossible, kTooMuch = 3 };
    const u16 currency = in.GetUInt16();
    const i64 amount = in.GetInt64();
    auto& tribute = p.realm.state.wars.tribute;
    auto answer = [&](Result r) { return OutPacket(CASTLE_SIEGE_TRIBUTE_WITHDRAW).AddUInt8(r); };
    if (!holdsCastle(p) || !tribute.contains(currency) || amount <= 0) return p.send(answer(kImpossible));
    if (amount > tribute[currency]) return p.send(answer(kTooMuch));
    if (currency == kGold) giveGold(p, amount);
    else if (exchange(p, {.comes = {{.id = currency, .durability = u16(amount)}}}) != Missing::Nothing)
      return p.send(answer(kImpossible));
    p.send(answer(kDone).AddUInt16(currency).AddInt64(tribute[currency] -= amount));
  });
}
}  // namespace

void talkOfWars(Peer& p, u16 creature) {
  if (creature == 414 && !p.realm.offerGuild(p)) openObelisks(p);
  if (creature == 707) openSiege(p);
  if (creature == 841) openEntry(p);
  if (creature != 842) return;
  if (holdsCastle(p)) return openTribute(p);
  tell(p, inWords(p, 205308));
}
void addWars(Realm& realm) {
  answerSiege(realm);
  answerObelisks(realm);
  answerGravenhold(realm);
  realm.arenaOver = [before = realm.arenaOver](Peer& p, sv play, ArenaEnd how) {
    if (before) before(p, play, how);
    if (how == ArenaEnd::Missed) return;
    auto& wars = p.realm.state.wars;
    if (play == "siege") wars.siege = false, wars.siegeWrits = 0;  // one registers anew for the next
    if (play == "siege" && how == ArenaEnd::Won) wars.castleOf = "Lanternry", wars.castleMaster = p.character->name;
    if (play == "obelisks") wars.obelisks = wars.isMember = false, wars.obeliskWrits = 0;
  };
}
