#include "market/windows/character_market.h"

#include "character/windows/tree_slot.h"
#include "engine/ui/text.h"
#include "items/tooltip.h"
#include "realm/realm.h"
#include "tests/market/fixture.h"
#include "ui/list.h"
#include "ui/number_input.h"

struct CharacterMarketTest : MarketTest {
  const std::string terms =
      "CHARACTER_AUCTION_HOUSE_OPEN u8 0 i32 400 1000 i64 9223372036854775807 u16 7183 i32 10 3600 0 i64 86400";
  UIWindow* market = nullptr;
  UIWindow* info = nullptr;

  void open(bool realmAnswers = false) {
    if (!realmAnswers)
      for (auto code : {PacketCode::CHARACTER_AUCTION_HOUSE_OPEN, PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH,
                        PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH_LIST, PacketCode::CHARACTER_AUCTION_HOUSE_BUY,
                        PacketCode::CHARACTER_AUCTION_HOUSE_SELL, PacketCode::CHARACTER_ACTION_HOUSE_INFO_REQUEST})
        testAnswers(code);
    the<CharacterManager>().allowedClassId = {0, 1, 2};
    market = &make<UIWindow>("character-market");
    info = &make<UIWindow>("character-info");
    market->Show();
    if (!realmAnswers) game(terms);
  }
  static std::string listing(u32 id, sv name, u8 classByte, i64 wait = 0) {
    return str(" u32 ", id, " str ", name, " u8 ", classByte, " i32 90 u16 7183 i64 5000 3601 ", wait, " str Peg");
  }
  void found(const std::string& listings, i32 count) {
    game(str("CHARACTER_AUCTION_HOUSE_SEARCH_LIST u16 ", count, " i32 1 1", listings));
  }
  void look(size_t row) {  // into one of those that were found
    std::vector<Button*> rows;
    at(*market, "results").all(rows);
    rows.at(row)->click();
  }
  bool waits(UIWindow& window, sv name = "spinner") { return at(window, name).active(); }
  i64 number(sv name) { return at(*market, name).get<UINumberInput>()->Value(); }
  void accept() {
    ASSERT_FALSE(dialogs.empty());
    auto last = std::exchange(dialogs, {}).back();
    last.OnAccept();
  }
};

TEST_F(CharacterMarketTest, ASearchSaysWhatIsChosenAndEveryAnswerEndsTheWait) {
  open();
  EXPECT_FALSE(waits(*market));
  std::vector<Toggle*> classes;
  at(*market, "classList").all(classes);
  ASSERT_EQ(classes.size(), 3u);
  classes[1]->set(true);
  at(*market, "minLevelInput").get<UINumberInput>()->SetValue(50, true, false);
  click(*market, "searchButton");
  EXPECT_TRUE(waits(*market));
  game("CHARACTER_AUCTION_HOUSE_SEARCH u8 1");
  EXPECT_EQ(told(), "321 ");
  EXPECT_FALSE(waits(*market));

  game("CHARACTER_AUCTION_HOUSE_SEARCH u8 255 str Fen i32 60 70 u16 5");  // the saved one fills the fields, no more
  EXPECT_TRUE(classes[0]->isOn && !classes[1]->isOn && classes[2]->isOn);
  at(*market, "minLevelInput").get<UINumberInput>()->SetValue(10, true, false);
  EXPECT_EQ(number("minLevelInput"), 10);
  std::vector<Button*> orders;
  at(*market, "sortList").all(orders, true);
  for (i32 time = 0; time < 2; ++time) orders.at(0)->onClick.raise();
  EXPECT_EQ(asked(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH),
            (std::vector<Bytes>{{0, 50, 0, 0, 0, 0x90, 1, 0, 0, 2, 0, 0, 1},
                                {'F', 'e', 'n', 0, 10, 0, 0, 0, 70, 0, 0, 0, 5, 0, 0, 0},
                                {'F', 'e', 'n', 0, 10, 0, 0, 0, 70, 0, 0, 0, 5, 0, 0, 1}}));
  at(*market, "searchTab").get<Toggle>()->set(true);
  click(*market, "clearButton");
  EXPECT_EQ(number("minLevelInput"), 1);
  EXPECT_EQ(number("maxLevelInput"), 400);

  for (i32 time = 0; time < 2; ++time) game("CHARACTER_AUCTION_HOUSE_SEARCH u8 0");
  at(*market, "sellTab").get<Toggle>()->set(true);
  for (i32 time = 0; time < 2; ++time) found("", 0);  // the player looks at another tab meanwhile
  EXPECT_FALSE(waits(*market));
  at(*market, "resultsTab").get<Toggle>()->set(true);
  EXPECT_TRUE(at(*market, "emptyText").activeInHierarchy());

  market->Hide();  // forgets the rows, not the search
  market->Show();
  game(terms);
  EXPECT_EQ(asked(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH_LIST).size(), 2u);
  at(*market, "resultsTab").get<Toggle>()->set(true);
  EXPECT_EQ(asked(PacketCode::CHARACTER_AUCTION_HOUSE_SEARCH_LIST).size(), 3u);
}

TEST_F(CharacterMarketTest, WhoWasLookedAtIsBought) {
  open();
  click(*market, "searchButton");
  found(listing(7, "Corin", 16) + listing(8, "Fen", 32, 7200), 2);
  const std::string rows = shown(at(*market, "results"));
  EXPECT_NE(rows.find("2 hours"), std::string::npos);
  EXPECT_NE(rows.find("For sale in 2 hours"), std::string::npos);
  look(0);
  EXPECT_TRUE(info->IsOpen());
  click(*info, "buyButton");
  found(listing(9, "Wren", 96), 1);  // the row shows somebody else now
  click(*info, "buyButton");
  ASSERT_EQ(dialogs.size(), 2u);
  for (auto& question : std::exchange(dialogs, {})) {
    EXPECT_NE(question.Content.Text.find("Corin"), std::string::npos);
    question.OnAccept();
  }
  EXPECT_EQ(asked(PacketCode::CHARACTER_ACTION_HOUSE_INFO_REQUEST), (std::vector<Bytes>{{7, 0, 0, 0}}));
  EXPECT_EQ(asked(PacketCode::CHARACTER_AUCTION_HOUSE_BUY), (std::vector<Bytes>{{7, 0, 0, 0}}));  // paid once

  game("CHARACTER_AUCTION_HOUSE_BUY u8 6");
  EXPECT_EQ(told(), "2285 ");
  game("CHARACTER_AUCTION_HOUSE_UPDATE u32 9");
  EXPECT_TRUE(info->IsOpen());
  EXPECT_EQ(shown(at(*market, "results")), "");
  game("CHARACTER_AUCTION_HOUSE_UPDATE u32 7");
  EXPECT_EQ(told(), "2294 ");
  EXPECT_FALSE(info->IsOpen());
}

TEST_F(CharacterMarketTest, OneIsOfferedAfterTwoQuestions) {
  open();
  at(*market, "sellTab").get<Toggle>()->set(true);
  auto& price = *at(*market, "priceInput").get<UINumberInput>();
  auto& agreed = *at(*market, "confirmToggle").get<Toggle>();
  auto fee = [&] { return at(*market, "feeText").get<Text>()->text; };
  price.SetValue(INT64_MAX, true, false);
  EXPECT_NE(fee().find("8.301.034.833.169.298.227"), std::string::npos) << fee();  // nine tenths, and the last coin
  agreed.set(true);
  price.SetValue(1005, true, false);
  EXPECT_NE(fee().find("905"), std::string::npos);
  EXPECT_FALSE(agreed.isOn);
  EXPECT_FALSE(at(*market, "sellButton").get<CanvasGroup>()->interactable);
  agreed.set(true);
  click(*market, "sellButton");
  accept();
  accept();
  EXPECT_EQ(asked(PacketCode::CHARACTER_AUCTION_HOUSE_SELL), (std::vector<Bytes>{{0, 0xED, 3, 0, 0, 0, 0, 0, 0}}));
  EXPECT_TRUE(waits(*market));
  game("CHARACTER_AUCTION_HOUSE_SELL u8 4 i32 40");
  EXPECT_FALSE(waits(*market));
  EXPECT_EQ(told(), "You need level 40 for this. ");
}

TEST_F(CharacterMarketTest, PanelsShowWhatTheCharacterHas) {
  open();
  character(1, 90, "i32 10 10 10 10 0");
  kCharacterInfo->RaiseEvent({.Id = 7, .charName = "Corin", .classId = 1 << 4, .lvl = 90});
  auto tab = [&](sv name) {
    at(*info, name).get<Toggle>()->set(true);
    frames(2);
  };
  EXPECT_TRUE(waits(*info, "wait"));
  game("CHARACTER_ACTION_HOUSE_INFO_ITEMS i32 2 4 u8 0" + item(24) + " u8 35" + item(25) + " u8 35" + item(3) + " u8 95" +
       item(24));
  game("CHARACTER_ACTION_HOUSE_INFO_WARDROBE i32 1 u8 3 u16 4136 u8 0 u16 80 u8 0 0 0 33 0 0 255 0 0 0 0 255 0 0 0 0 0");
  EXPECT_FALSE(waits(*info, "wait"));
  auto& bag = at(*info, "slotsContainer");
  EXPECT_TRUE(cell(bag, 0)->IsAssigned());
  EXPECT_FALSE(cell(bag, 0)->m_DragAndDropEnabled);
  std::vector<Toggle*> pages;
  at(*info, "bagsContainer").all(pages);
  pages.at(1)->set(true);
  EXPECT_EQ(cell(bag, 35)->GetItem()->Id, 25);
  EXPECT_EQ(cell(bag, 0), nullptr);
  EXPECT_FALSE(pages.at(4)->interactable);
  pages.at(3)->set(true);  // not the character's any more, but it holds something
  EXPECT_TRUE(pages.at(3)->interactable && cell(bag, 95)->IsAssigned());
  auto& worn = *cell(at(*info, "slots"), 3);
  const std::string told = ItemToolTipManager::Build({.Item = worn.GetItem().get(), .StorageType = worn.ToolTipGroup()});
  EXPECT_NE(told.find("All stats"), std::string::npos);
  EXPECT_EQ(told.find("+0"), std::string::npos) << "the buyer wears nothing of this set";

  tab("petsTab");
  game("CHARACTER_ACTION_HOUSE_INFO_FYRL i32 0 1 u8 3" + item(8192));
  EXPECT_EQ(shown(at(*info, "pets")).find("No pet here yet"), 0u);

  tab("statsTab");
  game("CHARACTER_ACTION_HOUSE_INFO_MAINSTATS i32 5 2 127 0 127 120 30 80 0 0 0 0 0 0 0");
  const std::string words = shown(at(*info, "stats"));
  EXPECT_NE(words.find("120 (<color=#"), std::string::npos);
  EXPECT_NE(words.find("|2 / 127|"), std::string::npos);
  EXPECT_NE(words.find("|-|"), std::string::npos);

  tab("skillsTab");
  std::string list;
  for (i32 skill : {48, 43, 42, 41, 22, 20, 19, 18, 18}) list += str(" u16 ", skill, " u8 1 0 i32 0 u8 0 0");
  game("CHARACTER_ACTION_HOUSE_INFO_SKILLS i32 9" + list);
  const std::string known = shown(at(*info, "skills"));
  EXPECT_NE(known.find("1 - 2"), std::string::npos) << known;
  EXPECT_TRUE(at(*info, "informationObject").active());
}

TEST_F(CharacterMarketTest, NobodyWearsWhatTheOneBeforeHas) {
  open();
  for (u32 id : {7, 8}) kCharacterInfo->RaiseEvent({.Id = id, .classId = 1 << 4});  // before the first answer
  game("CHARACTER_ACTION_HOUSE_INFO_WARDROBE i32 1 u8 2" + item(3585));
  game("CHARACTER_ACTION_HOUSE_INFO_WARDROBE i32 1 u8 3" + item(4097));
  EXPECT_FALSE(cell(at(*info, "slots"), 2)->IsAssigned());
  EXPECT_TRUE(cell(at(*info, "slots"), 3)->IsAssigned());
}

TEST_F(CharacterMarketTest, NobodyIsGoneWithTheOneBefore) {
  open();
  for (u32 id : {7, 8}) kCharacterInfo->RaiseEvent({.Id = id, .classId = 1 << 4});
  for (bool isOpen : {true, false}) {
    game("CHARACTER_ACTION_HOUSE_INFO_REQUEST u8 2");
    EXPECT_EQ(info->IsOpen(), isOpen);
  }
  kCharacterInfo->RaiseEvent({.Id = 7, .classId = 1 << 4});
  click(*info, "buyButton");
  accept();
  kCharacterInfo->RaiseEvent({.Id = 8, .classId = 1 << 4});
  game("CHARACTER_AUCTION_HOUSE_BUY u8 5");  // another player was faster
  EXPECT_TRUE(info->IsOpen());
}

TEST_F(CharacterMarketTest, BothTreesAreOnlyLookedAt) {
  open();
  character(1, 90, "i32 10 10 10 10 0");
  kCharacterInfo->RaiseEvent({.Id = 7, .charName = "Corin", .classId = 1 << 4, .lvl = 90});
  auto nodes = [&](sv tree) {  // that can be seen, by page and position
    std::vector<UISkillTreeSlot*> all;
    std::string seen;
    at(*info, tree).all(all, true);
    for (auto* n : all)
      if (n->_view->active()) seen += str(n->Section, "/", n->Position, " ");
    return seen;
  };
  auto next = [&](sv tree) { at(*info, tree).inside<UIPage>(true)->OnClickNext(); };
  at(*info, "masterTab").get<Toggle>()->set(true);
  game("CHARACTER_ACTION_HOUSE_INFO_SKILLSTREE i32 7 2 u8 1 0 1 20 0 u16 0 0 301 1 u8 3 u8 51 1 1 20 0 u16 0 0 311 1 u8 0");
  EXPECT_EQ(nodes("masterTree"), "0/1 ");
  next("masterTree");
  EXPECT_EQ(nodes("masterTree"), "1/51 ");

  at(*info, "grandTab").get<Toggle>()->set(true);
  game("CHARACTER_ACTION_HOUSE_INFO_SKILLSTREE4TH i32 7 1 u8 0 0 21 5");
  const i32 pages = DatabaseManager::GetSkillTreeMajesticSections(1);
  EXPECT_NE(nodes("grandTree").find("0/21 "), std::string::npos);
  for (i32 page = 1; page < pages; ++page) next("grandTree");
  EXPECT_FALSE(nodes("grandTree").empty());
}

TEST_F(CharacterMarketTest, TheRealmSellsAndTakesBack) {
  OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
  ASSERT_TRUE(until([&] { return realm.peers.front()->character != nullptr; }));
  open(true);
  ASSERT_TRUE(until([&] { return !waits(*market); }));
  const size_t before = account.characters.size();
  click(*market, "searchButton");
  ASSERT_TRUE(until([&] { return shown(at(*market, "results")).find("Corin") != std::string::npos; }));
  std::vector<Button*> rows;
  at(*market, "results").all(rows);
  for (size_t i = 0; i < rows.size(); ++i)
    if (shown(*rows[i]->object).find("Corin") != std::string::npos) look(i);
  ASSERT_TRUE(until([&] { return !waits(*info, "wait"); }));
  EXPECT_TRUE(cell(at(*info, "slotsContainer"), 0)->IsAssigned());
  click(*info, "buyButton");
  accept();
  ASSERT_TRUE(until([&] { return !dialogs.empty(); }));
  EXPECT_EQ(told(), "2293 ");
  ASSERT_EQ(account.characters.size(), before + 1);
  EXPECT_EQ(account.characters.back().name, "Corin");
  EXPECT_EQ(realm.peers.front()->character, &account.characters[0]);

  at(*market, "sellTab").get<Toggle>()->set(true);
  at(*market, "confirmToggle").get<Toggle>()->set(true);
  click(*market, "sellButton");
  accept();
  accept();
  ASSERT_TRUE(until([&] { return !dialogs.empty(); }));
  EXPECT_EQ(told(), "2291 ");
  EXPECT_EQ(account.characters[0].state, 4);
  const size_t offers = realm.state.characterMarket.size();
  const u32 seen = realm.state.characterMarket.back().id;
  OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_CANCEL).AddUInt32(account.characters[0].id).Send();
  ASSERT_TRUE(until([&] { return account.characters[0].state == 0; }));
  EXPECT_EQ(realm.state.characterMarket.size(), offers - 1);
  OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_SELL).AddString("").AddInt64(90'000).Send();
  ASSERT_TRUE(until([&] { return realm.state.characterMarket.size() == offers; }));
  EXPECT_NE(realm.state.characterMarket.back().id, seen);  // whose buyer may still be on a slow way
}

TEST_F(CharacterMarketTest, TheRealmMovesACharacterBetweenAccounts) {
  auto& seller = *realm.state.account("sorrel", "other");
  const u32 sold = seller.characters[1].id;
  const i64 before = seller.characters[0].gold;
  realm.state.characterMarket.push_back({.id = 99, .account = seller.id, .accountsOwn = sold, .price = 2000, .ends = INT64_MAX});
  OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
  for (i32 time = 0; time < 2; ++time) OutPacket(PacketCode::CHARACTER_AUCTION_HOUSE_BUY).AddUInt32(99).Send();
  EXPECT_EQ(asked(PacketCode::CHARACTER_AUCTION_HOUSE_BUY).size(), 2u);
  EXPECT_EQ(account.characters.size(), 5u);
  EXPECT_EQ(seller.characters.size(), 3u);
  EXPECT_TRUE(std::ranges::none_of(seller.characters, [&](auto& c) { return c.id == sold; }));
  EXPECT_EQ(seller.characters[0].gold, before + 1900);
}
