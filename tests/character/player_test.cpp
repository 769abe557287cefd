// What the server tells of the local player, and what follows from it.
#include "app/player_events.h"
#include "character/buffs.h"
#include "character/character_manager.h"
#include "combat/auto_attack.h"
#include "combat/skill_manager.h"
#include "items/inventory.h"
#include "net/network_manager.h"
#include "tests/units/in_world.h"

namespace {
using VM = ViewportManager;
struct PlayerTest : InWorldTest {
  UserManager& user = the<UserManager>();
  CharacterManager& character = the<CharacterManager>();
  std::string events;

  PlayerTest() {
    character.Init();
    enter(0, 50.5f, 50.5f);
  }
  std::string heard() { return std::exchange(events, ""); }
  template <class... A>
  void listen(Signal<A...>& signal, std::string name) {
    signal.on(&owner, [=, this](A... a) {
      events += name;
      ((events += str(" ", a)), ...);
      events += "; ";
    });
  }
  void fillBag(const std::vector<i32>& potions) {  // of group 14, a slot each
    std::string items = "STORAGE_ITEMS u8 1";
    for (size_t slot = 0; slot < potions.size(); ++slot)
      items += str(" u8 ", slot, " u16 ", 14 * 512 + potions[slot], " u8 0 u16 5 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0");
    game(items);
  }
  i32 drunk() {  // index of the potion that was last asked for; −1: none
    const size_t before = _asked;
    _asked = sent(PacketCode::ITEM_USE);
    if (_asked == before) return -1;
    const i32 slot = received(PacketCode::ITEM_USE).back()[1];
    StorageManager::SetBusy(StorageType::Inventory, slot, false);
    return InventoryManager::Instance()->GetItemID(slot) - 14 * 512;
  }

 private:
  size_t _asked = 0;
};

TEST_F(PlayerTest, PowersAreKeptUntilAnotherCharacterIsChosen) {
  listen(the<PlayerEvents>().OnUpdatePower, "power");
  struct {
    i32 now, most;
    f32 percent;
  } cases[] = {{50, 200, 25}, {250, 200, 100}, {-5, 200, 0}, {7, 0, 0}, {INT32_MAX, INT32_MAX, 100}};
  for (auto& c : cases) {
    game(str("CHARACTER_POWERS u8 2 i32 ", c.now, " ", c.most));
    EXPECT_EQ(user.GetPower(UnitPower::Shield), c.now);
    EXPECT_FLOAT_EQ(user.GetPowerPercent(UnitPower::Shield), c.percent);
  }
  EXPECT_TRUE(heard().starts_with("power 2 25; power 2 100; power 2 0; "));
  game("CHARACTER_POWERS u8 4 i32 9 9");
  EXPECT_EQ(heard(), "");
  EXPECT_EQ(user.GetPower(4) + user.GetPowerMax(255) + user.GetPower(UnitPower::Life), 0);
  user.InitCharacter();
  EXPECT_EQ(user.GetPowerMax(UnitPower::Shield), 0);
}

TEST_F(PlayerTest, AGainIsToldBeforeTheNewSum) {
  listen(user.OnAddExperience, "gain");
  listen(the<PlayerEvents>().OnUpdateExperience, "sum");
  game("ADD_EXPERIENCE i64 30 130 5000000000");
  game("EXPERIENCE i64 140 200");
  EXPECT_EQ(heard(), "gain 30; sum 130 5000000000; sum 140 200; ");
}

TEST_F(PlayerTest, OnlyAnotherClassIsNews) {
  the<CharacterManager>().SetClass(0x10);
  me().SetClass(0x10);
  listen(user.OnChangeClass, "mine");
  listen(user.OnChangeClassOther, "unit");
  const u32 index = myIndex();
  game(str("VIEWPORT_CLASS u32 ", index, " u8 16 1"));
  EXPECT_EQ(heard(), "");
  game(str("VIEWPORT_CLASS u32 ", index, " u8 19 1"));
  EXPECT_EQ(heard(), str("mine 19 1; unit ", index, " 19 1; "));
  EXPECT_TRUE(character.IsChangeUP(3) && !character.IsChangeUP(4));
  game(str("JOB_QUEST_COMPLETE u32 ", index, " u8 19"));
  EXPECT_EQ(heard(), str("mine 19 1; unit ", index, " 19 1; "));
  player(500, 52, 50);
  game("VIEWPORT_CLASS u32 500 u8 51 0");
  game("VIEWPORT_CLASS u32 501 u8 51 0");  // out of view
  EXPECT_EQ(heard(), "unit 500 51 3; ");
  game("CHANGE_CLASS u8 0 33");  // of the figure alone
  EXPECT_EQ(me().Class(), 33);
  EXPECT_EQ(character.Class, 19);
  character.SetClass(0xF4);  // there is no such class
  EXPECT_EQ(character.BaseClass, 0);
  EXPECT_TRUE(character.IsChangeUP(4));
}

TEST_F(PlayerTest, ThePotionThatIsDrunk) {
  struct {
    sv name;
    std::vector<i32> bag;
    std::vector<i32> bound;
    bool hunts, elite;
    bool (UserManager::*use)();
    i32 drunk;
  } cases[] = {
      {"the smallest that is there", {3, 70, 1}, {3}, false, false, &UserManager::HPPotionUse, 1},
      {"an elite one in need", {70, 4}, {}, false, false, &UserManager::HPPotionUse, 70},
      {"hunting: a bound one first", {1, 3}, {3}, true, false, &UserManager::HPPotionUse, 3},
      {"hunting: a bound elite one before others", {1, 70}, {70}, true, true, &UserManager::HPPotionUse, 70},
      {"hunting: elite ones are not wished", {70}, {70}, true, false, &UserManager::HPPotionUse, -1},
      {"hunting: an elite one at last", {71}, {}, true, true, &UserManager::ManaPotionUse, 71},
      {"mana", {0, 6, 5}, {}, false, false, &UserManager::ManaPotionUse, 5},
      {"by itself only what is bound", {0, 1}, {1}, false, false, &UserManager::AutoPotionHP, 1},
      {"by itself nothing else", {0, 1}, {}, false, false, &UserManager::AutoPotionHP, -1},
      {"shield: the full ones first", {35, 38, 133}, {133, 35, 38}, false, false, &UserManager::AutoPotionSD, 38},
  };
  for (auto& c : cases) {
    fillBag(c.bag);
    std::string binds = "POTION_BIND u16";
    for (size_t i = 0; i < 4; ++i) binds += str(" ", i < c.bound.size() ? 14 * 512 + c.bound[i] : 0xFFFF);
    game(binds);
    the<AutoAttack>().IsAutoAttack = c.hunts;
    the<AutoAttack>().UseEliteHP = the<AutoAttack>().UseEliteMP = c.elite;
    EXPECT_EQ((user.*c.use)(), c.drunk != -1) << c.name;
    EXPECT_EQ(drunk(), c.drunk) << c.name;
  }
}

TEST_F(PlayerTest, PotionKeysCanBeChangedOnceTheyAreKnown) {
  listen(character.OnInitPotionBind, "bound");
  character.SetBindPotion(0, 7168);
  the<SceneState>().CurrentScene = SceneLoader::kCharacterSelect;
  game("POTION_BIND u16 1 2 3 4");
  the<SceneState>().CurrentScene = SceneLoader::kGameplay;
  character.SetBindPotion(0, 7168);
  EXPECT_EQ(heard(), "");
  game("POTION_BIND u16 7169 65535 65535 65535");
  character.SetBindPotion(0, 7169);
  character.SetBindPotion(4, 7169);
  character.SetBindPotion(-1, 7169);
  EXPECT_EQ(sent(PacketCode::POTION_BIND), 0u);
  character.SetBindPotion(3, 7168);
  EXPECT_EQ(sent(PacketCode::POTION_BIND), 1u);
  EXPECT_EQ(received(PacketCode::POTION_BIND).back(), (Bytes{1, 28, 255, 255, 255, 255, 0, 28}));
  EXPECT_EQ(heard(), "bound; bound; ");
  fillBag({0});
  EXPECT_TRUE(character.UseBindItem(3));
  EXPECT_FALSE(character.UseBindItem(0) || character.UseBindItem(1) || character.UseBindItem(4));
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_FALSE(character.IsItemBind(7168));
}

TEST_F(PlayerTest, StatsComeAfterThePointsAndBeforeTheirNews) {
  character.OnUpdatePoints.on(&owner, [&](i32 points) { events += str(points, "/", character.GetStat(0), " "); });
  character.OnUpdateStat.on(&owner, [&](i32 stat, i32 base, i32 added) {
    events += str(stat, "=", base, "+", added, "/", character.GetTotalStat(4), " ");
  });
  game("CHARACTER_POINTS i32 12 20 21 22 23 24 1 2 3 4 5");
  EXPECT_EQ(heard(), "12/0 0=20+1/29 1=21+2/29 2=22+3/29 3=23+4/29 4=24+5/29 ");
  EXPECT_EQ(character.GetStat(5) + character.GetAddStat(-1), 0);
}

TEST_F(PlayerTest, ValuesFindTheirRow) {
  listen(character.OnUpdateStatValue, "value");
  game("CHARACTER_STATS u8 4 f32 1 2");  // of no row yet
  game(
      "CHARACTER_STATS_LIST u8 3 i32 1 u8 0 4 1 1 2 str \"{0} - {1}\" i32 101 u8 2 4 1 0 2 str \"{0}\" i32 102 u8 3 4 1 2 2 str "
      "\"{0}%\"");
  game("CHARACTER_STATS u8 4 f32 10 20 u8 9 f32 1 1");
  game("CHARACTER_ELEMENTAL_STATS u8 0 4 f32 30 40");
  game("CHARACTER_ELEMENTAL_STATS u8 1 4 f32 50");
  EXPECT_EQ(heard(), "value 0 4; value 2 4; value 3 4; ");
  EXPECT_EQ(character.GetStatData(0, 4)->Value2, 20);
  EXPECT_EQ(character.GetStatData(2, 4)->Value2, 40);
  EXPECT_EQ(character.GetStatData(3, 4)->Value1, 50);
  EXPECT_EQ(character.GetStatData(3, 4)->Value2, 0);
  EXPECT_FALSE(character.GetStatData(1, 4));
  game("STAT_TRANSFER_DATA u8 0 4 5 f32 100 0.5 20");
  EXPECT_EQ(character.GetStatTransferData(0, 4)->SubId, 5);
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_TRUE(character.StatDataList().empty());
  EXPECT_FALSE(character.GetStatTransferData(0, 4));
}

TEST_F(PlayerTest, BuffsStayUntilTheServerTakesThem) {
  auto& buffs = the<PlayerBuffs>();
  listen(buffs.OnChange, "buffs");
  game("BUFF_LIST u8 2 u16 5 f32 1 2 3 i64 90 i32 4 u16 9 f32 0 0 0 i64 0 i32 0");
  frames(30, 1);
  EXPECT_NEAR(f64(buffs.All().at(5).Remaining()), 60, 1);  // frames pass while a packet travels
  EXPECT_LE(buffs.All().at(9).Remaining(), 0);
  game("BUFF_UPDATE u16 5 u8 0 f32 7 2 3 i64 20 i32 1");
  game("BUFF_UPDATE u16 9 u8 1");
  game("BUFF_UPDATE u16 77 u8 1");
  EXPECT_EQ(heard(), "buffs; buffs; buffs; buffs; ");
  EXPECT_EQ(buffs.All().size(), 1u);
  EXPECT_NEAR(f64(buffs.All().at(5).Remaining()), 20, 1);
  NetworkManager::CloseConnection(true);
  EXPECT_TRUE(until([&] { return !buffs.HasBuff(5); }));
}

TEST_F(PlayerTest, FruitsAreCountedApart) {
  game("STAT_FRUIT_DATA i32 1 10 2 20");
  game("STAT_FRUIT u8 0 1 3 i32 7");
  EXPECT_EQ(character.GetFruits().Add, 1);
  EXPECT_EQ(character.GetFruits().Dec, 7);
  game("STAT_FRUIT u8 6");
  game("STAT_FRUIT u8 200");
  EXPECT_EQ(character.GetFruits().DecMax, 20);
}

TEST_F(PlayerTest, ANameIsNewsOutOfViewToo) {
  listen(user.OnUpdateName, "name");
  player(500, 52, 50);
  game("UPDATE_NAME u32 500 str \"Ilse\" u8 0 str \"\" \"\"");
  game("UPDATE_NAME u32 501 str \"Wren\" u8 0 str \"\" \"\"");
  EXPECT_EQ(heard(), "name 500 Ilse; name 501 Wren; ");
  EXPECT_EQ(VM::FindPlayer(500)->Name, "Ilse");
}

TEST_F(PlayerTest, DuelistsAreMarked) {
  WorldPlayer& tam = player(500, 52, 50);
  game("PVP u32 500 u8 1 1 str \"00FF00\"");
  EXPECT_TRUE(tam.IsPvP());
  EXPECT_EQ(tam.GetEntityProjector(EntityProjectorId::PvP)->Color, (Color{0, 1, 0, 1}));
  game("PVP u32 500 u8 1 1 str \"no colour\"");
  EXPECT_EQ(tam.GetEntityProjector(EntityProjectorId::PvP)->Color, (Color{1, 0, 0, 1}));
  game("PVP u32 500 u8 0 0 str \"\"");
  EXPECT_FALSE(tam.IsPvP() || tam.HasProjector(EntityProjectorId::PvP));
}
}  // namespace
