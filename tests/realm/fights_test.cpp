#include "realm/world.h"
#include "tests/units/fixture.h"

struct Fights : WorldTest {
  u32 first = 0;                        // a beast
  RealmCharacter& play(size_t which) {  // beside it
    while (inhabitants()[first].speed <= 0) ++first;
    auto& c = account.characters[which];
    c.x = inhabitants()[first].x + 1, c.z = inhabitants()[first].z;
    OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(c.id).Send();
    OutPacket(PacketCode::LOADED_WORLD_SCENE).Send();
    sent(PacketCode::CHARACTER_SELECT);
    return c;
  }
  void strike() {
    auto& c = *(*std::ranges::find_if(realm.peers, [](auto& p) { return p->character; }))->character;
    OutPacket(PacketCode::ATTACK)
        .AddUInt32(0)
        .AddUInt32(kFirstInhabitant + first)
        .AddBool(false)
        .AddUInt16(0)
        .AddFloat(c.x)
        .AddFloat(c.z)
        .AddFloat(0)
        .Send();
    sent(PacketCode::ATTACK);
    pass(0.5);
  }
};

TEST_F(Fights, ABeastDiesAndComesBack) {
  auto& strong = play(0);
  auto& beast = realm.state.beasts[first];
  for (int i = 0; i < 20 && beast.life > 0; ++i) strike();
  EXPECT_EQ(beast.life, 0);
  EXPECT_GT(strong.experience, 0);
  pass(8);
  EXPECT_EQ(beast.life, beast.mostLife);
}

TEST_F(Fights, WhoIsHitStrikesBack) {
  auto& weak = play(3);
  const i32 before = weak.powers[0];
  ASSERT_GT(before, 0);
  auto& beast = realm.state.beasts[first];
  for (int i = 0; i < 20 && beast.life == beast.mostLife; ++i) strike();
  beast.life = beast.mostLife = 100'000;
  i32 least = before;
  for (int i = 0; i < 20; ++i) pass(0.5), least = std::min(least, weak.powers[0]);
  EXPECT_LT(least, before);
}
