// Who is around Ringwell Square besides the players.
#pragma once
#include "data/composite_format.h"
#include "realm/realm.h"
#include "realm/tables.h"

constexpr u32 kFirstInhabitant = 100000;  // index of its unit; the others follow
constexpr f32 kRunning = 6;               // tiles a second

void lookAround(Peer&);  // it is told who has come into its view, and who has gone
void forgetView(Peer&);  // nobody is in it any more, and nothing
OutPacket creatureView(u32 unit, const Inhabitant&, f32 x, f32 z, u8 lifePercent);
void tellWorld(Peer& near, const OutPacket&);  // everybody on the same map
void tellOthers(Peer&, const OutPacket&);      // everybody else there
void vanish(Peer&);                            // the others see its character no longer
void leaveWorld(Peer&);                        // it plays nobody any more

void endFights(Peer&);     // no beast is after it any more
void greetFighter(Peer&);  // somebody has come to a map: its powers, its skills

void arrive(Peer&, u16 world, f32 x, f32 z);  // it is taken there
OutPacket& addPlace(OutPacket&, Peer&);       // where its character is from now on
bool isForArenas(u16 world);                  // nobody goes back there, or stays when the arena is over
void noteWhereItWas(RealmCharacter&);         // a Way Feather leads back there
struct Road {                                 // to travel on, from anywhere
  u16 world;
  f32 x, z;
  i64 price;
  i32 level;
  u32 flag;  // 1: nobody fights there
  i32 name;  // a text; 0: that of the map
};
void addRoad(OutPacket&, const Peer&, u16 id, const Road&);  // to a list of them
void travelOn(Peer&, const Road&);                           // where level and purse allow it
void showPlayer(Peer& to, const Peer& whom);
void showPerson(Peer& to, u32 unit, const RealmCharacter&, Vec2 at, u8 lifePercent = 100, f32 direction = 180,
                u8 state = 0);  // 1: light falls on it; 2 to 5: a pose in which it rests
void showCompany(Peer&);        // what it rides, and the pet at its side: to everybody there
// A text in the language of the peer's client, with its values.
template <class... A>
std::string inWords(const Peer& p, i32 text, const A&... values) {
  return formatted(p.realm.tables.text(p.account ? p.account->language : p.language, "Text", text), values...);
}
std::string creatureName(const Peer&, u16 creature);  // in that language, too
void tell(Peer&, sv line);                            // a line of its own
bool isNews(Peer&, sv what);                          // its character hears of it for the first time
inline bool isNews(Peer& p, i32 text) { return isNews(p, str(text)); }
void giveAdvice(Peer&, u16 creature = 0);                       // by this one; 0: by the first who has any
void layDown(Peer& near, RealmItem, i64 amount, f32 x, f32 z);  // ground.cpp: it lies there for a minute; amount: of coins
void lookAtGround(Peer&);                                       // as lookAround, for what lies there
void forgetGround(Peer&);                                       // nothing lies or stands there any more

void keepCompany(Peer&);                                                   // company.cpp: its party follows it
void showDuels(Peer&);                                                     // that one can watch
void showParty(Peer&, bool onMap);                                         // where its party is: on the map, or in its list
constexpr u32 kFirstNeighbour = 90000;                                     // index of its unit, and id of its character
constexpr u32 kDuellist = kFirstNeighbour, kTrader = kFirstNeighbour + 1;  // they ask
struct Neighbour {                                                         // one of the players who live here
  const char* name;
  u8 classByte;
  i32 level;
  f32 x, z;
  u16 weapon;
  u8 rank;  // in the guild
  u16 mount = 0xFFFF, pet = 0xFFFF;
};
const Neighbour* neighbour(u32 unit);               // none: it is nobody of them
const char* neighbourName(u32 unit);                // none, too
std::string friendNamed(const std::string& typed);  // who is online, by the name as players can type it; empty: nobody
RealmCharacter looksOf(u32 neighbour);

void talkOfWars(Peer&, u16 creature);  // wars.cpp: with those who look after what guilds fight for
