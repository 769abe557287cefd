#include "tests/upgrade/fixture.h"
#include "ui/number_input.h"
#include "upgrade/windows/mount_row.h"

struct PetTrainerTest : UpgradeTest {
  UIWindow& window = make<UIWindow>("pet-trainer");
  const ChannelName<IntEventChannelSO> select{"PetTrainer/SelectEntryEvent"};
  static constexpr u16 kMule = 7036, kStag = 7037, kRam = 6658;  // the ram is no guardian
  enum Section : i32 { kRemove = -3, kChange, kUpgrade };
  PetTrainerTest() {
    for (u16 code : {438, 439, 450, 451}) testAnswers(PacketCode(code));
  }
  using MarketTest::at;
  static SceneObject& at(SceneObject& o, sv name) { return *o.find(name); }
  static std::string mount(u16 id, i32 level, i32 changes, i32 most, const std::string& options = "0") {
    return str(" u16 ", id, " u8 ", level, " u16 255 u8 0 0 0 0 0 0 255 0 ", changes, " ", most, " 0 0 0 255 0 ", options,
               " 0 0 0");
  }
  // One recipe; upgrades of mules of level 3; changes for mules, removal for both kinds.
  void open() {
    game(
        "PET_TRAINER_OPEN u8 1 u16 900 str Stag u8 80 5 i32 12 u8 0 i64 300 u8 5 i32 0 u8 1 0 u16 7181 i32 2 u8 1 u16 7037 1 "
        "u8 1 u16 7036 u8 3 1 u16 7181 i32 4 i64 900 u8 60 i32 20 u8 0 1 u16 7037 "
        "u8 1 1 u16 7181 i32 5 u8 100 i32 7 u8 0 i64 250 "
        "u8 2 1 u16 7181 i32 2 u8 100 i32 0 u8 0 i64 50 2 u16 7181 i32 2 u8 100 i32 0 u8 0 i64 50");
  }
  bool can(sv section) { return usable(at(at(window, section), "button")); }
  void press(sv section) { at(at(window, section), "button").get<Button>()->click(); }
  UIItemSlot& slot(sv name) { return *at(window, name).get<UIItemSlot>(); }
  std::vector<i32> offered(i32 section, sv cell) {
    select->RaiseEvent(section);
    slot(cell).onLeftClick.raise(&slot(cell));
    std::vector<UIGuardianMountItem*> rows;
    at(window, "mountScroll").all(rows);
    std::vector<i32> slots;
    for (auto* row : rows) slots.push_back(row->_slot->RealSlot);
    return slots;
  }
};

TEST_F(PetTrainerTest, BreedsSeveralByARecipe) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 6));
  open();
  EXPECT_TRUE(at(window, "create").active());
  EXPECT_FALSE(at(window, "upgrade").active() || at(window, "option").active());
  auto& amount = *at(window, "amountInput").get<UINumberInput>();
  amount.SetValue(4, true, true);
  EXPECT_FALSE(can("create"));
  amount.SetValue(3, true, true);
  EXPECT_TRUE(can("create"));
  press("create");
  EXPECT_EQ(asked(PacketCode::PET_TRAINER_CREATE), (std::vector<Bytes>{{0x84, 3, 3, 0}}));
  EXPECT_TRUE(at(window, "spinner").active());
  game("PET_TRAINER_CREATE u8 0 u16 1" + mount(kStag, 0, 0, 0) + " u8 1");
  EXPECT_EQ(result(window), 1875);
  EXPECT_NE(shown(at(at(window, "create"), "cost")).find("Reward points are full"), std::string::npos);
  game("PET_TRAINER_CREATE u8 7");
  EXPECT_EQ(told(), "848 ");
  EXPECT_FALSE(at(window, "spinner").active());
  for (i32 pressedSince : {0, 1}) {
    amount.SetValue(2, true, true);
    frames(1, Pointers::kOneTouch);
    press("create");
    amount.SetValue(2 + pressedSince, true, true);
    game("PET_TRAINER_CREATE u8 1");
    EXPECT_EQ(amount.Value(), pressedSince ? 3 : 1);
  }
}

TEST_F(PetTrainerTest, OffersTheMountsThatFitTheSection) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 9) + " u8 4" + mount(kMule, 3, 0, 5) + " u8 5" + mount(kMule, 2, 5, 5) + " u8 6" +
       mount(kStag, 3, 1, 5));
  open();
  EXPECT_EQ(offered(kUpgrade, "slotCurrent"), (std::vector<i32>{4}));
  EXPECT_EQ(offered(kChange, "slotOption"), (std::vector<i32>{4}));
  EXPECT_EQ(offered(kRemove, "slotOption"), (std::vector<i32>{5, 6}));
  game("STORAGE_ITEM_REMOVE u8 1 4");
  EXPECT_TRUE(offered(kChange, "slotOption").empty());
  EXPECT_FALSE(at(window, "mountPanel").active());
  EXPECT_EQ(told(), "2225 ");
}

TEST_F(PetTrainerTest, RaisesAMountOnceThePlayerAgrees) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 4) + " u8 4" + mount(kMule, 3, 0, 5, "1 1 2"));
  open();
  select->RaiseEvent(kUpgrade);
  EXPECT_FALSE(can("upgrade"));
  kMountSelect->RaiseEvent(4);
  EXPECT_TRUE(can("upgrade"));
  auto result = at(window, "resultListUpgrade").inside<UIItemSlot>(true)->GetItem();
  EXPECT_EQ(result->Id, kStag);
  EXPECT_EQ(result->GuardianMountEliteOption, GuardianMount::kAnyElite);
  press("upgrade");
  EXPECT_TRUE(asked(PacketCode::PET_TRAINER_UPGRADE).empty());
  const auto accept = dialogs.at(0).OnAccept;
  accept();
  EXPECT_EQ(asked(PacketCode::PET_TRAINER_UPGRADE), (std::vector<Bytes>{{4}}));
  bag.SetBusy(4, true);
  game("PET_TRAINER_UPGRADE u8 4 1");
  EXPECT_FALSE(bag.IsBusy(4) || slot("slotCurrent").IsAssigned() || can("upgrade"));
  EXPECT_EQ(this->result(window), 1876);

  kMountSelect->RaiseEvent(4);
  game("PET_TRAINER_UPGRADE u8 5 1");
  EXPECT_TRUE(can("upgrade")) << "this is the next one";
  game("STORAGE_ITEM_UPDATE u8 1 4" + mount(kStag, 3, 0, 5));  // another one lies there
  EXPECT_FALSE(slot("slotCurrent").IsAssigned() || can("upgrade"));
  accept();  // a question about the one before
  EXPECT_EQ(asked(PacketCode::PET_TRAINER_UPGRADE).size(), 1u);
}

TEST_F(PetTrainerTest, ChangesOptionsAsLongAsThatIsAllowed) {
  game("STORAGE_ITEMS u8 1 u8 3" + item(7181, 9) + " u8 4" + mount(kMule, 0, 4, 5, "2 99 1 255"));
  open();
  select->RaiseEvent(kChange);
  kMountSelect->RaiseEvent(4);
  const std::string before = at(window, "optionsText").get<Text>()->text;
  EXPECT_NE(before.find("Option changes 4 / 5"), std::string::npos);
  EXPECT_NE(before.find("Experience +"), std::string::npos);  // behind an option that is not known
  press("option");
  EXPECT_EQ(asked(PacketCode::GUARDIAN_MOUNT_OPTION_CHANGE), (std::vector<Bytes>{{1, 4}}));
  game("STORAGE_ITEM_UPDATE u8 1 4" + mount(kMule, 0, 5, 5, "1 3 255"));
  game("GUARDIAN_MOUNT_OPTION_CHANGE u8 1 4 0 0");
  EXPECT_EQ(result(window), 1875);
  EXPECT_NE(at(window, "optionsText").get<Text>()->text.find("No more changes left"), std::string::npos);
  EXPECT_FALSE(can("option"));
  game("GUARDIAN_MOUNT_OPTION_CHANGE u8 1 4 4");
  EXPECT_EQ(told(), "");
  game("GUARDIAN_MOUNT_OPTION_CHANGE_REMOVE u8 1 4 7");
  EXPECT_EQ(told(), "599 ");
}

TEST_F(PetTrainerTest, AMountIsRiddenAndPutAway) {
  testAnswers(PacketCode::STORAGE_ITEM_MOVE);
  auto& mounts = make<UIWindow>("mount");
  character(0, 250, "100 100 100 100 0");
  game("STORAGE_ITEMS u8 1 u8 4" + mount(kStag, 0, 0, 5) + " u8 5" + item(kRam) + " u8 6" +  // the stag is for level 300
       mount(kMule, 0, 0, 5));
  mounts.Show();
  EXPECT_NE(shown(at(mounts, "infoText")).find("Lantern Mule"), std::string::npos);
  click(mounts, "buttonMount");
  game("STORAGE_ITEM_MOVE u8 1 1 6 0 12");
  EXPECT_FALSE(at(mounts, "buttonMount").active());
  click(mounts, "buttonUnmount");
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{1, 6, 0, 12}, {0, 12, 1, 0}}));
  game("STORAGE_ITEM_MOVE u8 1 0 12 1 0");
  game("STORAGE_ITEMS u8 1 u8 4" + item(kRam));
  click(mounts, "buttonMount");
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE).back(), (Bytes{1, 4, 0, 12}));
  game("STORAGE_ITEM_MOVE u8 1 1 4 0 12");
  game("STORAGE_ITEM_UPDATE u8 1 2" + mount(kMule, 0, 0, 5));
  game("STORAGE_ITEM_MOVE u8 1 0 12 1 4");
  EXPECT_EQ(shown(at(mounts, "infoText")), "Thistle Ram|");  // that he got off
  mounts.Hide();
  game("STORAGE_ITEM_MOVE u8 1 1 2 0 12"), game("STORAGE_ITEM_MOVE u8 1 0 12 1 2");
  mounts.Show();
  EXPECT_NE(shown(at(mounts, "infoText")).find("Lantern Mule"), std::string::npos) << "by the wardrobe";
  game("STORAGE_ITEM_UPDATE u8 1 3" + mount(kMule, 0, 0, 5, "1 1 255")), game("STORAGE_ITEM_MOVE u8 1 1 3 0 12");
  game("STORAGE_ITEM_MOVE u8 1 0 12 1 3");
  EXPECT_NE(shown(at(mounts, "infoText")).find("Experience +"), std::string::npos) << "not another one like it";
}
