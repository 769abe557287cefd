// Whatever changes hands goes through here: all of it, or nothing.
//   if (exchange(p, {.goes = {{kBag, slot}}, .money = {{Purse::Gold, price}}}) != Missing::Nothing) return refuse();
#pragma once
#include "realm/state.h"

class Peer;

enum Storage : u8 { kWorn, kBag, kChest, kPets, kOffer = 5 };  // as packets number them
enum class Purse : u8 { Gold, ChestGold, OfferedGold, Shards, Ribbons, FairPoints };

struct Exchange {
  struct Pile {
    u8 storage = kBag, slot = 0;
    i32 amount = 0;  // 0: all of it
  };
  std::vector<Pile> goes = {};                    // what lies there
  std::vector<std::pair<u16, i32>> uses = {};     // so many of each kind, wherever they lie in the bag
  std::vector<RealmItem> comes = {};              // into the bag, where what goes has made room
  std::vector<std::pair<Purse, i64>> money = {};  // less than 0: it pays
};
enum class Missing : u8 { Nothing, Money, Thing, Room };

template <class Code>  // that an answer has for it; codes: in the order of Missing
Code codeFor(Missing missing, const Code (&codes)[4]) {
  return codes[size_t(missing)];
}

[[nodiscard]] Missing missingFor(RealmCharacter, const Exchange&);  // only looks
[[nodiscard]] Missing exchange(Peer&, const Exchange&);             // of its character, unless something is missing
bool giveOwed(Peer&, const RealmItem&);                             // false: it finds no room in the bag, and waits as a reward
void lend(Peer&, const RealmItem&);                                 // to whoever has none of these, to try them
void giveGold(Peer&, i64 amount);                                   // for which there is always room

i64& purseOf(RealmCharacter&, Purse);
RealmStorage* storageOf(RealmCharacter&, u8 number);  // none: there is no such one
i32 slotsOf(const RealmCharacter&, u8 storage);
i32 roomOn(const RealmItem& pile, const RealmItem& more);  // for so many pieces of it
i32 countOf(const RealmItem&);                             // pieces of a pile, else one
RealmItem piecesOf(RealmItem, i32 count);                  // of a pile
i32 owned(const RealmCharacter&, u16 id);                  // in the bag
