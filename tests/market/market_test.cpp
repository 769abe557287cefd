#include "engine/platform/input.h"
#include "tests/market/fixture.h"
#include "ui/kit_displays.h"
#include "ui/list.h"
#include "ui/manager.h"
#include "ui/world_cover.h"

// ---- the market ---------------------------------------------------------------------------------------------------
struct AuctionTest : MarketTest {
  UIWindow& window = make<UIWindow>("auction-house");
  AuctionTest() {
    game("AUCTION_HOUSE_CURRENCY_LIST u16 7183 i32 1 u16 7453 i32 0");
    window.Show();
    game("AUCTION_HOUSE_OPEN_CLOSE u8 0 i32 2 u16 24 25");
  }
  void toggle(sv name, bool on) { at(window, name).get<Toggle>()->set(on); }
  void filter(sv list, std::vector<sv> chosen) {  // by their words
    std::vector<Toggle*> rows;
    at(window, list).all(rows, true);
    for (auto* row : rows)
      row->set(std::find(chosen.begin(), chosen.end(), sv(row->object->inside<Text>(true)->text)) != chosen.end());
  }
  std::string listing(u32 id, u16 what, const std::string& seller) {
    return str(" u32 ", id, item(what), " u16 7183 i64 500 i64 5400", seller.empty() ? "" : " str " + seller);
  }
};

TEST_F(AuctionTest, TheCatalogueIsAskedForOnce) {
  window.Hide();
  window.Show();
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_OPEN_CLOSE), (std::vector<Bytes>{{0, 1}, {1, 0}, {0, 0}}));
  game("AUCTION_HOUSE_OPEN_CLOSE u8 2");
  EXPECT_EQ(told(), "320 ");
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(AuctionTest, ASearchSaysWhatIsChosen) {
  auto words = [&](size_t search) {  // the flags, the sort order and its direction
    auto all = asked(PacketCode::AUCTION_HOUSE_SEARCH);
    InPacket p(0, all.at(search));
    p.Skip(6);
    const u64 flags = p.GetUInt64();
    p.GetUInt8();
    p.Skip(p.GetInt32() * 2);
    p.Skip(p.GetUInt8() * 2);
    const i32 sort = p.GetUInt8();
    return std::tuple(flags, sort, p.GetBool());
  };
  constexpr u64 kAll = u64(1) << 31, kSwords = 64, kHarmony = 8;
  click(window, "searchButton");
  EXPECT_EQ(words(0), std::tuple(kAll, 2, false));
  game("AUCTION_HOUSE_SEARCH u8 0");
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SEARCH_LIST), (std::vector<Bytes>{{1, 0, 0, 0}}));

  toggle("searchTab", true);
  game("AUCTION_HOUSE_SEARCH u8 255 2 9 0 4 1 3 u64 72 u8 4 i32 1 u16 24 u8 1 u16 7453");  // the saved one
  click(window, "searchButton");
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SEARCH).at(1),
            (Bytes{2, 9, 0, 4, 1, 3, 72, 0, 0, 0, 0, 0, 0, 0, 4, 1, 0, 0, 0, 24, 0, 1, 0x1D, 0x1D, 2, 0}));
  EXPECT_EQ(std::get<0>(words(1)), kSwords | kHarmony);

  auto sort = [&](i32 label) {
    std::vector<Button*> buttons;
    at(window, "sortList").all(buttons, true);
    for (auto* b : buttons)
      if (b->object->inside<Text>(true)->textId == label) b->onClick.raise();
  };
  sort(2546);
  sort(2546);
  EXPECT_EQ(std::get<1>(words(2)), 0);
  EXPECT_FALSE(std::get<2>(words(2)));
  EXPECT_TRUE(std::get<2>(words(3)));
  toggle("searchTab", true);
  click(window, "clearButton");
  click(window, "searchButton");
  EXPECT_EQ(words(4), std::tuple(kAll, 2, false));
}

TEST_F(AuctionTest, EscapeClosesTheListOfOrdersOnly) {
  object("ui")->add<UIManager>();
  click(window, "searchButton");
  game("AUCTION_HOUSE_SEARCH u8 0");
  click(window, "sort");
  ASSERT_TRUE(at(window, "sortList").activeInHierarchy());
  frames(1);
  for (bool isOpen : {true, false}) {
    the<Input>().setKey(Key::Escape, true);
    frames(1);
    the<Input>().setKey(Key::Escape, false);
    the<Input>().endFrame();
    EXPECT_EQ(window.IsOpen(), isOpen);
    EXPECT_FALSE(at(window, "sortList").active());
  }
}

TEST_F(AuctionTest, ListingsComeAndGo) {
  auto& found = at(window, "found");
  auto& own = at(window, "own");
  const std::string page = "AUCTION_HOUSE_SEARCH_LIST_NEW u16 2 i32 1 3" + listing(7, 24, "Ilse") + listing(8, 25, "Tam");
  game(page);  // nobody looks at it
  click(window, "searchButton");
  EXPECT_EQ(shown(found).find("Ilse"), std::string::npos);
  game(page);
  EXPECT_NE(shown(found).find("Ilse"), std::string::npos);
  EXPECT_NE(shown(found).find("2 hours"), std::string::npos);
  u32 removed = 0;
  kAuctionItemRemoved->OnEventRaised.on(&owner, [&](u32 id) { removed = id; });
  game("AUCTION_HOUSE_UPDATE u8 0 u32 7 i64 0");
  EXPECT_EQ(removed, 0u);
  game("AUCTION_HOUSE_UPDATE u8 1 u32 7 i64 0");
  EXPECT_EQ(removed, 7u);
  EXPECT_EQ(shown(found).find("Ilse"), std::string::npos);
  EXPECT_NE(shown(found).find("Tam"), std::string::npos);

  toggle("sellListTab", true);
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SELL_LIST), (std::vector<Bytes>{{1, 0, 0, 0}}));
  game("AUCTION_HOUSE_SELL_LIST u16 2 i32 1 1" + listing(3, 24, "") + listing(4, 25, ""));
  EXPECT_NE(shown(own).find("Splinter Blade"), std::string::npos);
  game("AUCTION_HOUSE_UPDATE u8 1 u32 3 i64 0");
  EXPECT_FALSE(own.find("empty")->activeInHierarchy());
  game("AUCTION_HOUSE_UPDATE u8 1 u32 4 i64 0");
  EXPECT_TRUE(own.find("empty")->activeInHierarchy()) << "the last one was taken back";
  EXPECT_EQ(sent(PacketCode::AUCTION_HOUSE_SELL_LIST), 1u);
  game("AUCTION_HOUSE_SELL_LIST u16 1 i32 2 2" + listing(5, 24, ""));
  game("AUCTION_HOUSE_UPDATE u8 1 u32 5 i64 0");
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SELL_LIST).back(), (Bytes{1, 0, 0, 0})) << "others are on the page before";
}

TEST_F(AuctionTest, WhoTurnsPagesFasterThanTheyComeGetsThere) {
  auto answer = [&](i32 page) { game(str("AUCTION_HOUSE_SEARCH_LIST_NEW u16 0 i32 ", page, " 9")); };
  auto& next = *at(window, "found").find("nextButton")->get<Button>();
  click(window, "searchButton");
  game("AUCTION_HOUSE_SEARCH u8 0");
  answer(1);
  next.click(), next.click();
  answer(2);
  next.click();
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SEARCH_LIST).back(), (Bytes{4, 0, 0, 0}));
}

TEST_F(AuctionTest, AThingIsBoughtOnceThoughItsRowStaysUntilTheAnswer) {
  testAnswers(PacketCode::AUCTION_HOUSE_BUY);  // the test answers
  auto& info = make<UIWindow>("auction-item-info");
  auto find = [&] {
    toggle("searchListTab", true);
    game("AUCTION_HOUSE_SEARCH_LIST_NEW u16 1 i32 1 1" + listing(7, 24, "Tam"));
  };
  find();
  auto buy = [&] {  // the row, the button, and yes
    frames(1, Pointers::kOneTouch);
    kAuctionItemInfo->RaiseEvent(at(window, "found").inside<UIItemSlot>());
    click(info, "buttons");
    for (auto& d : std::exchange(dialogs, {})) d.OnAccept();
    return sent(PacketCode::AUCTION_HOUSE_BUY);
  };
  EXPECT_EQ(buy(), 1u);
  EXPECT_EQ(buy(), 1u);
  game("AUCTION_HOUSE_BUY u8 2");
  EXPECT_EQ(told(), "323 ");
  EXPECT_EQ(buy(), 2u);
  window.Hide(), window.Show();
  find();
  EXPECT_EQ(buy(), 3u);
}

TEST_F(AuctionTest, AThingIsOfferedForAPrice) {
  auto forSale = [](u16 id, i32 count) {
    return str(" u16 ", id, " u8 0 u16 ", count, " u8 0 0 0 0 0 0 255 1 0 u32 1024 u8 0 0 0 255 0 0 0 0 0");
  };
  game("STORAGE_ITEMS u8 1 2" + item(24) + " u8 4" + forSale(7169, 40) + " u8 6" + forSale(7170, 3));
  toggle("sellTab", true);
  frames(2);
  auto& price = *at(window, "priceField").get<InputField>();
  auto* button = at(window, "sellButton").get<CanvasGroup>();
  auto set = [&](const char* text, sv currency) {
    price.set(text);
    price.onEndEdit.raise(text);
    at(window, "currencySelect").get<UI::UISelectField>()->SelectOption(currency);
  };
  EXPECT_FALSE(button->interactable);
  set("-5", "Gold");
  EXPECT_EQ(price.text, "0");
  EXPECT_FALSE(button->interactable);
  set("99", "Gold");
  EXPECT_TRUE(button->interactable);
  click(window, "sellButton");
  set("100", "Gold");
  click(window, "sellButton");
  ASSERT_EQ(dialogs.size(), 2u);
  EXPECT_EQ(dialogs[0].Content.Text.find("1%"), std::string::npos);  // below one: nothing is kept
  EXPECT_NE(dialogs[1].Content.Text.find("1%"), std::string::npos);
  EXPECT_NE(dialogs[1].Content.Text.find("99"), std::string::npos);
  dialogs[1].OnAccept();
  EXPECT_TRUE(bag.IsBusy(4));
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SELL), (std::vector<Bytes>{{4, 0x0F, 0x1C, 100, 0, 0, 0, 0, 0, 0, 0}}));
  game("AUCTION_HOUSE_SELL u8 3");
  EXPECT_FALSE(bag.IsBusy(4));
  kAuctionSell->RaiseEvent(6);  // another kind: the price begins anew
  EXPECT_EQ(price.text, "0");
  game("STORAGE_ITEM_REMOVE u8 1 6");
  EXPECT_FALSE(button->interactable);

  kAuctionSell->RaiseEvent(4);
  set("100", "Gold");
  frames(1, Pointers::kOneTouch);
  dialogs.clear();
  click(window, "sellButton");
  game("STORAGE_ITEM_MOVE u8 2 1 4 1 2");  // another thing lies there now
  dialogs.at(0).OnAccept();
  dialogs.erase(dialogs.begin());
  EXPECT_EQ(told(), "587 ");
  EXPECT_EQ(asked(PacketCode::AUCTION_HOUSE_SELL).size(), 1u);
}

// ---- rewards ------------------------------------------------------------------------------------------------------
TEST_F(MarketTest, RewardsWaitInPages) {
  auto& window = make<UIWindow>("velmora-case");
  bool button = false;
  kRewardStorage->OnEventRaised.on(&owner, [&](bool on) { button = on; });
  auto entry = [](u32 id, i64 left) { return str(" u32 ", id, item(24), " u8 0 i64 ", left, " i32 2401"); };
  game("VELMORA_ITEM_ADD" + entry(5, 90));  // the window need not be open
  EXPECT_TRUE(button);
  window.Show();
  game("VELMORA_OPEN i32 3 3" + entry(8, 90) + " u8 0" + entry(9, 3601) + " u8 24");
  frames(2);
  game("VELMORA_ITEM_ADD" + entry(9, 3601));  // told again, back from an arena
  EXPECT_EQ(at(window, "scrollRect").get<UIScrollRect>()->Count(), 2u);
  const std::string words = shown(at(window, "scrollRect"));
  EXPECT_NE(words.find("1 minute 30 seconds"), std::string::npos);
  EXPECT_NE(words.find("2 hours"), std::string::npos);

  kRewardTake->RaiseEvent(8);
  dialogs.at(0).OnAccept();
  game("VELMORA_ITEM_USE u32 8 u8 2");
  game("VELMORA_ITEM_USE u32 8 u8 0");
  EXPECT_TRUE(button);
  game("VELMORA_ITEM_REMOVE u32 9");
  EXPECT_FALSE(button);
  EXPECT_EQ(asked(PacketCode::VELMORA_OPEN), (std::vector<Bytes>{{1, 0, 0, 0}, {2, 0, 0, 0}}));
}

TEST_F(MarketTest, TheWelcomePackageSaysHowLongOrHowMany) {
  auto& window = make<UIWindow>("welcome-package");
  game("WELCOME_PACKAGE");
  EXPECT_FALSE(window.IsOpen());
  game("WELCOME_PACKAGE u8 0 u16 7169 u32 0 u16 3 u8 1 u16 1 u32 86400 u8 0 u16 24 u32 0 u16 0");
  const std::string words = shown(at(window, "list"));
  EXPECT_NE(words.find("|x3|"), std::string::npos);
  EXPECT_NE(words.find("|1 day|"), std::string::npos);
  EXPECT_NE(words.find("|-|"), std::string::npos);
  frames(1, 10.1);
  frames(1);
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(MarketTest, TheWelcomePackageWaitsForWhoeverArrives) {
  auto& window = make<UIWindow>("welcome-package");
  the<WorldCover>().IsUp = true;
  game("WELCOME_PACKAGE u8 0 u16 7169 u32 0 u16 3");
  for (i32 i = 0; i < 3; ++i) frames(1, 10.1);
  EXPECT_TRUE(window.IsOpen());
  the<WorldCover>().IsUp = false;
  for (i32 i = 0; i < 3; ++i) frames(1, 10.1);
  EXPECT_FALSE(window.IsOpen());
}
