// The war of the obelisks: what the model makes of the packets, and its windows.
#include "engine/ui/control.h"
#include "events/castle_siege.h"
#include "events/ostra_war.h"
#include "items/inventory.h"
#include "map/mini_map_manager.h"
#include "map/windows/world_map.h"
#include "tests/events/fixture.h"
#include "ui/list.h"

namespace {
struct ObeliskTest : EventTest {
  OstraWar& war = the<OstraWar>();

  ObeliskTest() {
    using enum PacketCode;
    for (auto code : {OSTRA_WAR_GUILD_REGISTER, OSTRA_WAR_GUILD_MEMBER_REGISTER, OSTRA_WAR_SIGN_OF_LORD_REGISTER,
                      OSTRA_WAR_VIEW_GUILD_LIST, OSTRA_WAR_VIEW_SELF_GUILD, OSTRA_WAR_ENTER})
      testAnswers(code);
    war.Init();
  }
  static std::string obelisk(int zone, int world, int state, sv guild, sv pedestals) {
    return str(" u8 ", zone, " u16 123 u8 0 ", zone, " u16 ", world, " f32 60 60 u8 ", state, " str \"", guild, "\" u8 ",
               pedestals);
  }
};

TEST_F(ObeliskTest, ThePhasesOfTheWar) {
  for (int state : {0, 5, 6, 7, 8}) {
    game(str("OSTRA_WAR_STATE u8 ", state, " i32 60"));
    EXPECT_EQ(war.IsBattle(), state == 6 || state == 7) << state;
  }
  game("OSTRA_WAR_STATE u8 7 i32 60");
  enter(3, 50, 50);
  EXPECT_FALSE(war.IsBattle());
  the<UserManager>().Init();
  game("OSTRA_WAR_STATE u8 7 i32 60");
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_FALSE(war.IsBattle()) << "another character is elsewhere";
  std::string names;
  for (i32 state : {0, 2, 9, 10, -1}) names += OstraWar::GetStateName(state) + "|";
  EXPECT_EQ(names, str("|", text(1682), "|", text(1688), "|||"));
}

TEST_F(ObeliskTest, PedestalsStandWhereTheObelisksAre) {
  i32 marks = 0;
  the<MiniMapManager>().AddDataEvent.on(&owner, [&](const MiniMapData&) { ++marks; });
  const std::string all = "OSTRA_WAR_OBELISK_DATA" + obelisk(1, 0, 2, "Tam", "2 u8 1 f32 62 60 u8 2 f32 58 60") +
                          obelisk(2, 124, 1, "", "1 u8 1 f32 62 60");
  game(all);
  game(all);  // before the first ones have come
  frames(3);
  EXPECT_EQ(marks, 6);
  game("MINIMAP");  // the map was opened: its own marks are none
  EXPECT_EQ(marks, 9);
  std::vector<UIMiniMapObject*> shown;
  auto& map = show("world-map");
  game("MINIMAP f32 121 136 u8 0 i32 1");
  game(all);  // its own one stays
  map.all(shown, true);
  EXPECT_EQ(shown.size(), 4u);
  the<WorldEvents>().OnChangeMap.raise(3);
  shown.clear(), map.all(shown, true);
  EXPECT_EQ(shown.size(), 0u);
  EXPECT_EQ(effects("OstraWarPedestal"), 2u);
  auto* pedestal = war.GetPedestal(1, 2);
  ASSERT_TRUE(pedestal);
  auto lit = [&] { return pedestal->StateEffect[0]->active() + pedestal->StateEffect[1]->active(); };
  EXPECT_EQ(lit(), 0);
  game("OSTRA_WAR_PEDESTAL_STATE u8 1 2 1");
  EXPECT_EQ(lit(), 1);
  game("OSTRA_WAR_PEDESTAL_STATE u8 1 2 9");
  EXPECT_EQ(lit(), 2);
  game("OSTRA_WAR_PEDESTAL_STATE u8 1 2 3");
  game("OSTRA_WAR_PEDESTAL_STATE u8 1 2 1");
  EXPECT_FALSE(war.GetPedestal(1, 2));
  EXPECT_EQ(effects("OstraWarPedestal"), 1u);
  the<WorldEvents>().OnWorldTeleport.raise();
  EXPECT_EQ(effects("OstraWarPedestal"), 0u);
  the<UserManager>().Init();
  game(all);
  frames(3);
  EXPECT_EQ(effects("OstraWarPedestal"), 2u);
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_EQ(effects("OstraWarPedestal"), 0u) << "another character finds them in its town";
}

TEST_F(ObeliskTest, ThePanelFollowsEveryObelisk) {
  auto& panel = show("ostra-war");
  game("OSTRA_WAR_OBELISK_DATA" + obelisk(1, 9, 4, "Tam", "0") + obelisk(2, 9, 0, "", "0"));
  game("OSTRA_WAR_OBELISK_STATE u8 2 1");
  game("OSTRA_WAR_OBELISK_GUILD_NAME u8 2 str Oakrest");
  game("OSTRA_WAR_OBELISK_STATE u8 7 1");  // there is none
  std::string rows;
  each(panel, [&](SceneObject& o) {
    if (o.name == "elementalAttributeText" || o.name == "guildNameText" || o.name == "stateText")
      rows += o.get<Text>()->shown() + " ";
  });
  EXPECT_EQ(rows, str(text(112), " Tam ", text(1729), " ", text(113), " Oakrest ", text(1726), " "));
  EXPECT_EQ(words(panel, "guildMasterNameText"), "-");
  game("OSTRA_WAR_GUILD_MASTER_POSITION str Ilse u16 123 u8 0 i32 120 45");
  EXPECT_EQ(words(panel, "guildMasterPositionText"), "120 , 45");
  game("OSTRA_WAR_STATE u8 9 i32 0");
  EXPECT_EQ(words(panel, "guildMasterPositionText"), "-") << "the next war would begin with it";
  game("OSTRA_WAR_GUILD_MASTER_POSITION str Ilse u16 123 u8 0 i32 120 45");
  game("OSTRA_WAR_GUILD_MASTER_POSITION str \"\" u16 123 u8 0 i32 120 45");
  EXPECT_EQ(words(panel, "guildMasterPositionText"), "-");

  auto& result = show("obelisk-result");
  game("OSTRA_WAR_RESULT u8 1 str Tam u8 0 str Nobody u8 3 str Oakrest u8 6 str Nobody");
  game("OSTRA_WAR_RESULT_SINGLE bool false i32 12 3");
  std::string told;
  each(result, [&](SceneObject& o) {
    if (o.name == "obeliskText" || o.name == "scoreText") told += o.get<Text>()->shown() + " ";
  });
  EXPECT_EQ(told, "Tam - Oakrest - - 12 3 ");
  EXPECT_EQ(words(result, "resultText"), text(1703));
}

struct ObeliskWindowTest : ObeliskTest {
  SceneObject& window = show("ostra-war-npc");
  InputField& amount = *window.find("signAmountInput")->get<InputField>();

  ObeliskWindowTest() {
    auto writs = std::make_shared<Item>(CastleSiege::kSign);
    writs->durability = 40;
    InventoryManager::Instance()->AddItem(20, writs);
  }
  Toggle& tab(size_t id) { return *window.find("tabsContent")->children()[id]->get<Toggle>(); }
  std::string usable() {
    std::string all;
    for (size_t id = 0; id < 7; ++id) all += CanvasGroup::interactableAt(tab(id).object) ? '1' : '0';
    return all;
  }
  void click(sv button) { window.find(button)->get<Button>()->click(); }
};

TEST_F(ObeliskWindowTest, EachStepOpensItsPages) {
  game("OSTRA_WAR_INFORMATION u8 2 i32 90 bool true false false false false i32 7");
  EXPECT_EQ(usable(), "1100000");
  EXPECT_EQ(words(window, "stateText"), formatted(text(1681), text(1682), "1 minute 30 seconds"));
  tab(1).set(true);
  game("OSTRA_WAR_INFORMATION u8 3 i32 90 bool true false false false true i32 7");
  EXPECT_EQ(usable(), "1100101");
  EXPECT_TRUE(tab(1).isOn);

  click("registerGuildButton");
  dialogs.back().OnAccept();
  EXPECT_EQ(sent(PacketCode::OSTRA_WAR_GUILD_REGISTER), 1u);
  EXPECT_EQ(said("OSTRA_WAR_GUILD_REGISTER u8 3"), text(1714));
  EXPECT_TRUE(tab(1).isOn);
  EXPECT_EQ(said("OSTRA_WAR_GUILD_REGISTER u8 0"), "");
  EXPECT_EQ(usable(), "1001111");
  EXPECT_TRUE(tab(5).isOn);
  EXPECT_EQ(sent(PacketCode::OSTRA_WAR_VIEW_SELF_GUILD), 1u);
  game("OSTRA_WAR_VIEW_SELF_GUILD i32 12 u32 1 u8 0 str Ilse u32 2 u8 4 str Tam");
  EXPECT_EQ(words(window, "registeredMembersText"), formatted(text(1699), 2));
  tab(4).set(true);
  game("OSTRA_WAR_VIEW_GUILD_LIST u32 1 str Millward Ilse i32 12 u32 2 str Oak");  // cut off
  EXPECT_EQ(window.find("guildsList")->get<UIScrollRect>()->Count(), 2u);
}

TEST_F(ObeliskWindowTest, OnlyWhatIsInTheBagIsHandedIn) {
  game("OSTRA_WAR_INFORMATION u8 5 i32 90 bool false false true false false i32 7");
  tab(3).set(true);
  for (auto [typed, kept] : {std::pair("250", "40"), {"-3", "0"}, {"few", "0"}, {"12", "12"}}) {
    amount.set(typed);
    EXPECT_EQ(amount.text, kept);
  }
  click("registerSignButton");
  dialogs.back().OnAccept();
  EXPECT_EQ(amount.text, "0");
  size_t asked = dialogs.size();
  click("registerSignButton");
  EXPECT_EQ(dialogs.size(), asked);
  sent(PacketCode::OSTRA_WAR_SIGN_OF_LORD_REGISTER);
  EXPECT_EQ(received(PacketCode::OSTRA_WAR_SIGN_OF_LORD_REGISTER), (std::vector<Bytes>{{12, 0, 0, 0}}));
  EXPECT_EQ(said("OSTRA_WAR_SIGN_OF_LORD_REGISTER u8 1 i32 19"), "");
  EXPECT_EQ(words(*window.find("registerSignPage"), "registeredSignsText"), formatted(text(1695), 19));
  game("STORAGE_ITEM_REMOVE u8 1 20");  // the bag is told of later
  EXPECT_EQ(words(window, "signAmountInventoryText"), formatted(text(1696), 0));
  EXPECT_EQ(said("OSTRA_WAR_SIGN_OF_LORD_REGISTER u8 6 i32 50"), text(1724));
  EXPECT_EQ(words(*window.find("registerSignPage"), "registeredSignsText"), formatted(text(1695), 19));
}

TEST_F(ObeliskTest, AStateCountsForAPedestalThatIsStillOnItsWay) {
  game("OSTRA_WAR_OBELISK_DATA" + obelisk(1, 0, 2, "Tam", "2 u8 1 f32 62 60 u8 2 f32 58 60"));
  game("OSTRA_WAR_PEDESTAL_STATE u8 1 1 1");
  game("OSTRA_WAR_PEDESTAL_STATE u8 1 2 3");
  frames(3);
  ASSERT_TRUE(war.GetPedestal(1, 1));
  EXPECT_TRUE(war.GetPedestal(1, 1)->StateEffect[0]->active());
  EXPECT_FALSE(war.GetPedestal(1, 2));
}
}  // namespace
