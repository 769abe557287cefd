// Evenings of random requests, also over lost links and from whoever isn't there any more: nothing ends the realm, nobody has
// less than nothing, and both sides know the same things. EVENINGS=100 tries more of them.
#include <random>

#include "items/inventory.h"
#include "realm/items.h"
#include "realm/world.h"
#include "tests/realm/fixture.h"

using enum PacketCode;

struct RandomEvenings : PlayTest {
  std::minstd_rand chance;
  std::vector<PacketCode> all;  // that somebody may ask who has signed in

  RandomEvenings() {
    addGround(realm);  // answers in place of the fixture
    for (u16 code = 1; code < 1023; ++code)
      if (realm.handler(PacketCode(code)) && code != u16(CONNECT_SUCCESS) && code != u16(LOGIN) && code != u16(PING))
        all.push_back(PacketCode(code));
    select(account.characters[0]);
    settle();
  }
  i32 roll(i32 sides) { return i32(chance() >> 8) % sides; }
  OutPacket some(PacketCode code) {  // mostly small numbers: they are often possible
    OutPacket p(code);
    if (code == TRADE_REQUEST) p.AddUInt32(kFirstNeighbour);
    for (i32 i = 0; i < 40; ++i) p.AddUInt8(u8(roll(10) < 6 ? 0 : roll(10) < 9 ? roll(7) : roll(256)));
    return p;
  }
  bool isLinked() {
    return std::ranges::any_of(realm.peers, [](auto& p) { return p->game && p->account; });
  }
  RealmCharacter& someone() {
    auto& c = account.characters[size_t(roll(i32(account.characters.size())))];
    c.state = 0;
    return c;
  }
  void comeBack() {
    if (!isLinked()) logIn();
    if (!peer().character) select(someone());
  }
  void playElsewhere() {  // for a moment, with another client
    OtherClient other(*this, account);
    other.Ask(CHARACTER_SELECT, OutPacket(CHARACTER_SELECT).AddUInt32(someone().id));
    other.Ask(LOADED_WORLD_SCENE, OutPacket(LOADED_WORLD_SCENE));
    for (i32 i = 0; i < 20; ++i) {
      const PacketCode code = all[size_t(roll(i32(all.size())))];
      other.Ask(code, some(code));
    }
  }
  void compare() {
    settle();
    if (!isLinked() || !peer().character) return;
    auto& c = *peer().character;
    for (u8 storage : {kWorn, kBag, kChest, kPets, kOffer}) {
      std::map<i32, std::array<i32, 3>> theirs, ours;
      for (auto& [slot, i] : *storageOf(c, storage)) theirs[slot] = {i.id, i.durability, i.level};
      for (auto& [slot, i] : StorageManager::Find(storage)->GetItems()) ours[slot] = {i->Id, i->durability, i->level};
      EXPECT_EQ(theirs, ours) << "storage " << i32(storage);
    }
    for (i64 money : {c.gold, c.chestGold, c.offeredGold, c.shopper.shards, c.shopper.ribbons, c.fair.points})
      EXPECT_GE(money, 0);
    EXPECT_EQ(InventoryManager::Instance()->GetCurrencyValueById(7183), c.gold);
  }
};

TEST_F(RandomEvenings, LeaveBothSidesWithTheSame) {
  constexpr PacketCode often[] = {STORAGE_ITEM_MOVE, ITEM_USE, ITEM_SPLIT, TRADE_PROCESS, TRADE_MONEY_SET, ITEM_DROP};
  const char* more = getenv("EVENINGS");
  const i32 evenings = more ? std::atoi(more) : 3;
  for (i32 evening = 1; evening <= evenings && !HasFailure(); ++evening) {
    chance.seed(u32(evening) * 7919);
    std::string done;
    for (i32 i = 0; i < 400; ++i) {
      const PacketCode code = roll(4) ? all[size_t(roll(i32(all.size())))] : often[roll(i32(std::size(often)))];
      some(code).Send();
      done += str(u16(code), " ");
      for (i32 frame = roll(5); frame > 0; --frame) roll(2) ? realm.run(roll(20) ? 0.02 : 4) : frames(1, 0.01);
      if (isLinked() && roll(80) == 0) settle();
      if (isLinked() && roll(80) == 0) loseLink(roll(100)), done += "lost ";
      if (isLinked() && roll(200) == 0) playElsewhere(), done += "elsewhere ";
      if (!isLinked() || !peer().character) settle(), comeBack();
    }
    SCOPED_TRACE(str("evening ", evening, ": ", done));
    compare();
  }
}
TEST_F(RandomEvenings, WhoeverHasLeftAsksInVain) {  // on a slow link, or when another client plays the character now
  for (PacketCode code : all)
    for (i32 i = 0; i < 20 && code != LOGOUT; ++i) {
      peer().character = nullptr;
      ask(code, some(code));
    }
}
