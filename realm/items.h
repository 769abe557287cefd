#pragma once
#include "realm/exchange.h"
#include "realm/realm.h"

class ChainedFlags;

OutPacket& addRecord(OutPacket&, const RealmItem&, i64 amount = 0);  // amount: of coins on the ground
Bytes previewsOf(const RealmCharacter&);                             // what others see of what it wears, four bytes a piece
OutPacket mountOf(const Peer&);                                      // what its character rides, for others
void sendItems(Peer&);                                               // all that its character owns
void tellGain(Peer&, const RealmItem&, i64 amount = 0);              // that its character got this; amount: as above
RealmItem* itemAt(Peer&, u8 storage, u8 slot);                       // none: nothing is there
void showItem(Peer&, u8 storage, u8 slot);                           // it has changed, or is gone
bool isGear(u16 item);                                               // one can work on it
bool isUsable(u16 item);                                             // uses.cpp, as the next
bool isPotion(u16 item);                                             // several can be taken at once
void drink(Peer&, u16 item);                                         // fights.cpp: whatever it is good for, as the next
i32 draughtsThatHelp(const Peer&, u16 item);                         // 0, too, when it had the last one a moment ago
bool eatFruit(Peer&, const Exchange& eaten, bool lowers);            // character.cpp: a stat; false: it is kept
void showPrices(Peer&);                                              // what merchants pay for what is in the bag
i64 priceOf(const RealmTables&, const RealmItem&);                   // shops.cpp: in a shop
void sendWarehouse(Peer&);                                           // as whoever keeps it does when it is opened
void talkTo(Peer&, u16 creature);                                    // shops.cpp: the window that this one opens
void openSeedMaster(Peer&);                                          // upgrades.cpp, as the next
void openTesseract(Peer&);
void allowUpgrades(ChainedFlags&, const RealmItem&);  // improvements.cpp: what the upgrade window can do with it
void openMixer(Peer&);                                // makers.cpp, as the next
void openPetTrainer(Peer&);

void earnRibbon(Peer&);                // special_events.cpp: for a beast
void greetShopper(Peer&);              // cash_shop.cpp: somebody has come to the town, as below
void greetTrader(Peer&);               // market.cpp: somebody has come to the town
void endTrade(Peer&);                  // what its character has offered goes back
void tellReward(Peer&, RealmReward&);  // that it waits
