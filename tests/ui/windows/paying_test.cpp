// Buttons that pay, use up or change something: the player taps twice, and the answer comes a second later, or between both.
#include "tests/upgrade/fixture.h"
#include "ui/number_input.h"
#include "upgrade/windows/pet_trainer.h"
#include "upgrade/windows/socket_rows.h"

using enum PacketCode;

namespace {
struct Paying {
  const char *name, *window, *button;  // the last: a path of names
  PacketCode code;
  std::vector<std::string> told;  // by the server, until the button can be pressed
  const char* refusal;
  void (*choose)(UIWindow&) = [](UIWindow&) {};  // what the player does before
};
std::string thing(u16 id, i32 count = 1) { return StorageTest::item(id, count); }
const std::string kBag = "STORAGE_ITEMS u8 1 u8 3" + thing(7181, 9),
                  kMule = " u16 7036 u8 3 u16 255 u8 0 0 0 0 0 0 255 0 0 5 0 0 0 255 0 0 0 0 0";
const std::string kTrainer =
    "PET_TRAINER_OPEN u8 1 u16 900 str Stag u8 80 5 i32 12 u8 0 i64 300 u8 5 i32 0 u8 1 0 u16 7181 i32 2 u8 1 u16 7037 1 "
    "u8 1 u16 7036 u8 3 1 u16 7181 i32 4 i64 900 u8 60 i32 20 u8 0 1 u16 7037 "
    "u8 1 1 u16 7181 i32 5 u8 100 i32 7 u8 0 i64 250 u8 0";
template <i32 section>
void chooseMount(UIWindow&) {
  kTrainerEntry->RaiseEvent(section);
  kMountSelect->RaiseEvent(4);
}

const Paying kAll[] = {
    {"Mix",
     "mix",
     "section/button",
     MIX,
     {"STORAGE_ITEMS u8 1 u8 3" + thing(6204, 7),
      "MIX_OPEN u16 901 u8 0 str Crate u8 120 0 i32 0 u8 0 i64 100 u8 9 i32 0 u8 1 0 u16 6204 i32 3 u8 1 u16 6244 1"},
     "MIX u16 901 u8 5"},
    {"BreedPets", "pet-trainer", "create/button", PET_TRAINER_CREATE, {kBag, kTrainer}, "PET_TRAINER_CREATE u8 7"},
    {"RaiseMount",
     "pet-trainer",
     "upgrade/button",
     PET_TRAINER_UPGRADE,
     {kBag + " u8 4" + kMule, kTrainer},
     "PET_TRAINER_UPGRADE u8 4 7",
     chooseMount<-1>},
    {"DrawMountOptions",
     "pet-trainer",
     "option/button",
     GUARDIAN_MOUNT_OPTION_CHANGE,
     {kBag + " u8 4" + kMule, kTrainer},
     "GUARDIAN_MOUNT_OPTION_CHANGE u8 1 4 7",
     chooseMount<-2>},
    {"MakeSeeds",
     "seed-master",
     "buttonCreate",
     SEED_MASTER_CREATE,
     {kBag, "SEED_MASTER_OPEN u8 80 i32 12 u8 0 i64 300 u8 20 u8 1 0 u16 7181 i32 2 u8 1 u16 6244 1 u8 0"},
     "SEED_MASTER_CREATE u8 5"},
    {"RipenSeed",
     "seed-master",
     "buttonUpgrade",
     SEED_MASTER_UPGRADE,
     {"STORAGE_ITEMS u8 1 u8 3" + thing(6244) + " u8 7" + thing(6245),
      "SEED_MASTER_OPEN u8 80 i32 12 u8 0 i64 300 u8 20 u8 0 0 1 0 60 i32 40 u8 0 i64 250 u8 0"},
     "SEED_MASTER_UPGRADE u8 3 7 5",
     [](UIWindow& window) {
       window.object->find("upgradeToggle")->get<Toggle>()->set(true);
       for (auto [cell, seed] : {std::pair("slotCurrent", 3), {"slotSacrifice", 7}}) {
         auto* slot = window.object->find(cell)->get<UIItemSlot>();
         slot->onLeftClick.raise(slot);
         kSeedMasterSelect->RaiseEvent(seed);
       }
     }},
    {"Tesseract",
     "tesseract",
     "create/button",
     TESSERACT_CREATE,
     {"TESSERACT_OPEN", "TESSERACT_CREATE_SECTION u8 1 u32 7 u16 7181",
      "TESSERACT_CREATE_REQUIREMENTS" + thing(7181) + " u8 0 i64 300 u8 50 0 i32 5 u8 0 0 0 i32 1"},
     "TESSERACT_CREATE u8 3"},
    {"BuyCart",
     "in-game-shop",
     "checkoutButton",
     IN_GAME_SHOP_CART_PURCHASE,
     {"IN_GAME_SHOP_CART_COUNT_UPDATE i32 2 i64 480 u16 7288 u8 1 1", "IN_GAME_SHOP_CART_OPEN u16 7288 i32 0"},
     "IN_GAME_SHOP_CART_PURCHASE u8 2"},
    {"ClaimQuests",
     "quests",
     "claimAllQuestButtonPanelGroup",
     DAILY_QUEST_CLAIM,
     {"DAILY_QUEST_DATA u8 0 i64 3600 7200 i32 3 2 5 3 7 u8 1 0 0"},
     "DAILY_QUEST_CLAIM u8 1"},
    {"ClaimAchievements",
     "achievements",
     "claimAll",
     ACHIEVEMENTS_CLAIMALL,
     {"ACHIEVEMENTS_DATA i32 40 u8 1 1 i32 1 1 u8 0"},
     "ACHIEVEMENTS_CLAIMALL u8 1"},
    {"LearnSkill",
     "class-trainer",
     "skillLearnButton",
     SKILL_LEARN,
     {"CHARACTER_POINTS i32 0 612 344 498 120 0 0 0 0 0 0", "SKILLS u16 42 u8 0 1 1 i32 0 u8 0 0",
      "SKILL_LEARN_LIST u16 42 7183 i32 500 u8 1"},
     "SKILL_LEARN u8 4"},
    {"RepairAll",
     "vendor",
     "repairAll",
     ITEM_REPAIR,
     {kBag, "NPC_ITEM_LIST u8 0 0"},
     "ITEM_REPAIR u8 1",
     [](UIWindow&) {
       StorageManager::GetItem(StorageType::Inventory, 3, false)->Flags.Add(ItemChainedFlag::REPAIR);
       InventoryManager::Instance()->OnItemChange.raise();
     }},
    {"StoreGold",
     "warehouse",
     "depositCanvasGroup/deposit",
     WAREHOUSE_MONEY_TRANSACTION,
     {},
     "WAREHOUSE_MONEY_TRANSACTION u8 3",
     [](UIWindow& window) {
       window.object->find("goldWindow")->setActive(true);
       window.object->find("depositInputField")->get<InputField>()->set("5");
     }},
};
}  // namespace

struct PayingTest : UpgradeTest, testing::WithParamInterface<Paying> {};

TEST_P(PayingTest, PaysOnceATouch) {
  const Paying& c = GetParam();
  testAnswers(c.code);  // the test answers
  the<CharacterManager>().SetClass(1 << 4 | 7);
  the<CharacterManager>().UpdateLevel(214);
  auto& window = make<UIWindow>(c.window);
  frames(2);
  window.Show();
  for (auto& line : c.told) game(line);
  c.choose(window);
  frames(2);

  SceneObject* o = window.object;
  for (sv path = c.button; !path.empty();) {
    const size_t end = std::min(path.find('/'), path.size());
    o = o->find(path.substr(0, end));
    ASSERT_TRUE(o) << c.button;
    path.remove_prefix(std::min(end + 1, path.size()));
  }
  auto& button = *o->get<Button>();
  auto tap = [&] {  // and yes to all that is asked
    button.click();
    while (!dialogs.empty())
      for (auto& d : std::exchange(dialogs, {}))
        if (d.OnAccept) d.OnAccept();
  };
  ASSERT_TRUE(button.usable());
  tap();
  pass(0.5);
  EXPECT_FALSE(button.usable());
  tap();
  pass(0.5);
  EXPECT_EQ(sent(c.code), 1u);
  auto answer = [&] {
    game(c.refusal);
    dialogs.clear();
    c.choose(window);
  };
  answer();
  EXPECT_TRUE(button.usable());
  tap();
  answer();
  EXPECT_FALSE(button.usable());
  tap();
  EXPECT_EQ(sent(c.code), 2u);
  pass(0.5);
  EXPECT_TRUE(button.usable());
  tap();
  EXPECT_EQ(sent(c.code), 3u);

  pass(0.5);
  PointerEvent impatient;  // which is no longer about what the answer brings
  button.onPointerDown(impatient);
  answer();
  tap();
  EXPECT_EQ(sent(c.code), 3u);
  pass(0.5);
  tap();
  EXPECT_EQ(sent(c.code), 4u);
}

TEST_F(UpgradeTest, NewDataInPlaceOfAResultEndTheWait) {
  for (auto code : {DAILY_QUEST_DATA, DAILY_QUEST_CLAIM, ACHIEVEMENTS_DATA, ACHIEVEMENTS_CLAIMALL}) testAnswers(code);
  for (auto& c : kAll) {
    if (!sv(c.name).starts_with("Claim") && sv(c.name) != "Tesseract") continue;
    auto& window = make<UIWindow>(c.window);
    window.Show();
    for (auto& line : c.told) game(line);
    std::string path = c.button;
    SceneObject* place = window.object;
    if (const size_t end = path.find('/'); end != path.npos) place = place->find(path.substr(0, end)), path.erase(0, end + 1);
    auto& button = *place->find(path)->get<Button>();
    button.click();
    for (auto& d : std::exchange(dialogs, {})) d.OnAccept();
    for (bool isFree : {false, true}) {
      pass(0.5);
      EXPECT_EQ(button.usable(), isFree) << c.name;
      game(c.told.back());
    }
  }
}
INSTANTIATE_TEST_SUITE_P(Windows, PayingTest, testing::ValuesIn(kAll), [](auto& c) { return std::string(c.param.name); });
