#include "engine/platform/device.h"
#include "market/payment_manager.h"
#include "market/windows/shop_rows.h"
#include "net/login_data.h"
#include "tests/market/fixture.h"
#include "ui/number_input.h"
#include "ui/world_events.h"

struct CashShopTest : MarketTest {
  UIWindow& window = make<UIWindow>("in-game-shop");
  CashShopTest() {
    for (i32 code = i32(PacketCode::IN_GAME_SHOP_OPEN); code <= i32(PacketCode::IN_GAME_SHOP_CREDITS); ++code)
      testAnswers(PacketCode(code));
    for (i32 code = i32(PacketCode::IN_GAME_SHOP_PACKAGE_FAVOURITE); code <= i32(PacketCode::IN_GAME_SHOP_CART_CLEAR); ++code)
      testAnswers(PacketCode(code));
    for (auto code : {PacketCode::PAYMENT_PACKAGES_LIST, PacketCode::PAYMENT_CREATE_TRANSACTION}) testAnswers(code);
  }
  struct Card {
    u32 id;
    i32 price;
    i32 flags = 0;
    std::string more = "", name = "Box", last = "";  // what its flags bring, before the colour and at the end
    i32 products = 1;
  };
  static std::string record(const Card& c) {
    std::string all = str(" u32 ", c.id, " u16 7288 i32 ", c.price, " u16 25 u16 ", c.flags, " str ", c.name, c.more,
                          " str \"\" u8 ", c.products);
    for (i32 i = 0; i < c.products; ++i) all += item(24) + " i32 90000";
    return all + c.last;
  }
  void page(const std::vector<Card>& cards) {
    std::string all = str("IN_GAME_SHOP_LIST u8 0 0 u16 ", cards.size(), " i32 1 3");
    for (auto& c : cards) all += record(c);
    game(all);
  }
  UIInGameShopPackage& card(u32 id) {
    auto* c = FindPackageInList(at(window, "packages"), id);
    if (!c) throw std::runtime_error(str("no package ", id));
    return *c;
  }
  bool says(const SceneObject& o, i32 textId) {
    std::vector<Text*> texts;
    o.all(texts);
    return std::any_of(texts.begin(), texts.end(), [&](auto* t) { return t->textId == textId; });
  }
  SceneObject& info() { return at(window, "info"); }
  void press(sv name) { at(window, name).get<Button>()->onClick.raise(); }
};

// ---- packages -----------------------------------------------------------------------------------------------------
TEST_F(CashShopTest, PackagesAreReadByTheirFlags) {
  window.Show();
  page({{1, 999, 2 | 4, " u8 10 i32 2 i32 500"},               // a discount that ends before the offer
        {2, 80, 8, " i32 5 5"},                                // bought as often as possible
        {3, 0, 2 | 32 | 16, " u8 50 i32 0", "Gift", " u8 1"},  // free
        {4, 70, 4, " i32 2", "\"\"", "", 2},                   // named after what stands for it
        {5, 60}});
  EXPECT_EQ(card(1).Price(), 900);
  EXPECT_NE(shown(*card(1).object).find("999|900|10% OFF"), std::string::npos) << shown(*card(1).object);
  EXPECT_NE(shown(*card(2).object).find("0 / 5"), std::string::npos);
  EXPECT_FALSE(card(2).object->get<CanvasGroup>()->interactable);
  EXPECT_TRUE(says(*card(3).object, 353));  // free
  EXPECT_EQ(shown(*card(3).object).find("OFF"), std::string::npos);
  EXPECT_TRUE(card(3).IsFav());
  EXPECT_EQ(card(4).Item()->Id, 25);
  EXPECT_EQ(card(5).Item()->Id, 24);
  EXPECT_EQ(card(5).Id(), 5u);  // all before it were read to their end

  for (i32 i = 0; i < 3; ++i) frames(1, 1.01);
  EXPECT_EQ(card(1).Price(), 999);
  EXPECT_EQ(shown(*card(1).object).find("OFF"), std::string::npos);
  EXPECT_TRUE(says(*card(4).object, 1417));  // expired
}

TEST_F(CashShopTest, APageHoldsAsManyAsTheServerSays) {
  window.Show();
  std::vector<Card> cards;
  for (u32 id = 1; id <= 12; ++id) cards.push_back({id, 50});
  page(cards);
  frames(2);
  auto& list = *at(window, "packages").above<ScrollView>();
  EXPECT_GT(Rect::of(list.content.get())->extent().y, Rect::of(list.object)->extent().y);
}

// ---- the window ---------------------------------------------------------------------------------------------------
TEST_F(CashShopTest, SectionsComeAndGo) {
  window.Show();
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_OPEN), (std::vector<Bytes>{{1, 0}}));
  game("IN_GAME_SHOP_OPEN u8 0 u8 90 str New str red u8 91 str Old str \"\"");
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_LIST), (std::vector<Bytes>{{90, 1, 0, 0, 0}}));
  auto& list = at(window, "sectionList");
  EXPECT_EQ(shown(list), "New|Old|");
  game("IN_GAME_SHOP_SECTION_UPDATE u8 0 0 1 91 str Older str \"\"");
  game("IN_GAME_SHOP_SECTION_UPDATE u8 0 0 0 92 str Third str \"\"");
  game("IN_GAME_SHOP_SECTION_UPDATE u8 1 0 0 90");
  game("IN_GAME_SHOP_SECTION_UPDATE u8 1 0 0 77");
  EXPECT_EQ(shown(list), "Older|Third|");
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_LIST).size(), 1u);  // nobody chose another one

  std::vector<Toggle*> toggles;
  at(window, "tabs").all(toggles);
  toggles.at(1)->set(true);
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_OPEN).back(), (Bytes{0, 1}));
  EXPECT_FALSE(at(window, "purchaseButton").get<CanvasGroup>()->interactable);
  window.Hide();
  EXPECT_EQ(sent(PacketCode::CLOSE_INTERFACE), 1u);
  game("IN_GAME_SHOP_OPEN u8 0 u8 90 str New str \"\"");
  EXPECT_EQ(shown(list), "");
  window.Show();
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_OPEN).size(), 4u);  // it begins with the first tab again
  game("IN_GAME_SHOP_OPEN u8 3");
  EXPECT_EQ(told(), "342 ");

  for (sv talk : {"vendor", "seed-master", "pet-trainer"}) {
    auto& keeper = make<UIWindow>(talk);
    keeper.Show(), window.Show();
    const size_t before = sent(PacketCode::CLOSE_INTERFACE);
    window.Hide();
    EXPECT_EQ(sent(PacketCode::CLOSE_INTERFACE), before) << "the talk goes on: " << talk;
    keeper.Hide();
    EXPECT_EQ(sent(PacketCode::CLOSE_INTERFACE), before + 1) << talk;
  }
}

TEST_F(CashShopTest, APackageIsBoughtAsShown) {
  window.Show();
  page({{7, 120, 8, " i32 2 0"}, {8, 50}});
  kShopPackage->RaiseEvent(7);
  EXPECT_NE(shown(info()).find("Splinter Blade"), std::string::npos);
  press("buyButton");
  ASSERT_EQ(dialogs.size(), 1u);
  EXPECT_EQ(dialogs[0].Content.Text, "Buy Steady Stone (120 Shards)?");
  kShopPackage->RaiseEvent(8);  // meanwhile
  dialogs[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_BUY), (std::vector<Bytes>{{7, 0, 0, 0}}));
  EXPECT_FALSE(info().active());
  told();
  game("IN_GAME_SHOP_BUY u8 0 u32 7 i32 2 2");
  EXPECT_FALSE(card(7).object->get<CanvasGroup>()->interactable);
  i32 missing = 0;
  the<PaymentEvents>().OnPurchase.on(&owner, [&](i32 amount) { missing = amount; });
  game("IN_GAME_SHOP_BUY u8 4 1 i32 300");
  ASSERT_EQ(dialogs.size(), 2u);
  dialogs[1].OnAccept();
  EXPECT_EQ(missing, 300);
  game("IN_GAME_SHOP_BUY u8 4 0");
  game("IN_GAME_SHOP_BUY u8 99");
  EXPECT_EQ(told(), "344 2709 2357 ");
}

TEST_F(CashShopTest, WhoLookedUntilTheDiscountWasOverIsToldTheFullPrice) {
  window.Show();
  for (bool isFromCart : {false, true}) {
    dialogs.clear();
    page({{7, 999, 2, " u8 10 i32 2"}});
    if (isFromCart) game("IN_GAME_SHOP_PACKAGE_SELECT u8 0 u32 7 u16 25 str Box i32 900 u16 7288 u16 0 u8 1 1 0");
    else kShopPackage->RaiseEvent(7);
    EXPECT_NE(shown(at(window, "cost")).find("900"), std::string::npos);
    press("buyButton");
    page({{8, 50}});
    for (i32 i = 0; i < 3; ++i) frames(1, 1.01);
    EXPECT_NE(shown(at(window, "cost")).find("999"), std::string::npos);
    press("buyButton");
    ASSERT_EQ(dialogs.size(), 2u);
    EXPECT_FALSE(dialogs[0].While()) << dialogs[0].Content.Text;
    EXPECT_NE(dialogs[1].Content.Text.find("999"), std::string::npos) << dialogs[1].Content.Text;
  }
}

TEST_F(CashShopTest, ThePriceToldLastIsAskedAbout) {
  window.Show();
  auto asked = [&] {
    press("buyButton");
    return std::exchange(dialogs, {}).at(0).Content.Text;
  };
  page({{7, 50}});
  game("IN_GAME_SHOP_PACKAGE_SELECT u8 0 u32 7 u16 25 str Box i32 80 u16 7288 u16 0 u8 1 1 0");  // from the cart
  EXPECT_NE(asked().find("80"), std::string::npos);
  page({{7, 60}});
  EXPECT_NE(asked().find("60"), std::string::npos);
}

TEST_F(CashShopTest, WhatGoesIntoTheCartClosesNothingElse) {
  window.Show();
  page({{7, 120}, {8, 50}});
  for (u32 meanwhile : {7, 8}) {
    kShopPackage->RaiseEvent(7);
    frames(1, Pointers::kOneTouch);
    press("addButton");
    kShopPackage->RaiseEvent(meanwhile);
    game("IN_GAME_SHOP_CART_ADD_PACKAGE u8 0");
    EXPECT_EQ(info().active(), meanwhile == 8);
  }
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_CART_ADD_PACKAGE), (std::vector<Bytes>{{7, 0, 0, 0}, {7, 0, 0, 0}}));
}

TEST_F(CashShopTest, MarksFollowTheServer) {
  window.Show();
  page({{7, 120}, {8, 50}});
  kShopPackage->RaiseEvent(7);
  press("favourite");
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_PACKAGE_FAVOURITE), (std::vector<Bytes>{{7, 0, 0, 0, 1}}));
  EXPECT_FALSE(card(7).IsFav());
  game("IN_GAME_SHOP_PACKAGE_FAVOURITE u32 7 u8 1");
  game("IN_GAME_SHOP_PACKAGE_FAVOURITE u32 8 u8 0");  // another one: the panel keeps its mark
  EXPECT_TRUE(card(7).IsFav());
  press("favourite");
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_PACKAGE_FAVOURITE).back(), (Bytes{7, 0, 0, 0, 0}));
}

TEST_F(CashShopTest, TheSearchOffersWhatTheServerAllows) {
  window.Show();
  game("IN_GAME_SHOP_FILTER_ITEM_LIST i32 2 u16 24 7170");
  auto& field = *at(window, "searchField").get<InputField>();
  auto* button = at(window, "searchButton").get<CanvasGroup>();
  field.set("RED s");  // two salves have that in their names
  frames(2);
  EXPECT_EQ(shown(at(window, "found")), "Red Salve|");
  EXPECT_TRUE(button->interactable);
  field.onSubmitted.raise(field.text);  // by Enter
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_FILTER_ITEM), (std::vector<Bytes>{{2, 0x1C}}));
  EXPECT_FALSE(at(window, "foundPanel").active());
  field.set("  ");
  EXPECT_FALSE(button->interactable);
}

// ---- the cart, and what was bought --------------------------------------------------------------------------------
TEST_F(CashShopTest, TheCartIsTheServers) {
  window.Show();
  auto& cart = at(window, "cart");
  auto entry = [](u32 id, i32 most) { return str(" u32 ", id, item(24), " str Box u8 0 i32 3 i64 100 80 i32 ", most); };
  game("IN_GAME_SHOP_CART_COUNT_UPDATE i32 2 i64 480 u16 7288 u8 0 1");
  game("IN_GAME_SHOP_CART_OPEN u16 7288 i32 2" + entry(7, 9) + entry(8, 0));
  frames(2);
  const std::string words = shown(cart);
  for (auto amount : {"|300|", "|240|", "|100|", "|80|", "|480|"}) EXPECT_NE(words.find(amount), std::string::npos) << amount;
  std::vector<UINumberInput*> quantities;
  cart.all(quantities);
  ASSERT_EQ(quantities.size(), 2u);
  EXPECT_EQ(quantities[1]->_maxValue, 0);
  auto& typed = *quantities[0]->_numberInput;
  typed.focus();
  typed.set("5");
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE).size(), 0u) << "it may become 50";
  typed.leave();  // as a press on any button does
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE), (std::vector<Bytes>{{7, 0, 0, 0, 5, 0, 0, 0}}));
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 1");
  EXPECT_EQ(quantities[0]->Value(), 3) << "refused: that many will be paid";
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 8 u8 1");
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 7 u8 0 0 i32 5 i64 70 70 i32 9");
  frames(2);
  EXPECT_NE(shown(cart).find("|350|"), std::string::npos);
  EXPECT_EQ(shown(cart).find("|100|"), std::string::npos);

  press("checkoutButton");  // some of it can't be bought: a question comes first
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_CART_PURCHASE).size(), 0u);
  dialogs.at(0).OnAccept();
  game("IN_GAME_SHOP_CART_PURCHASE u8 0 0");
  dialogs.at(1).OnAccept();
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_CART_PURCHASE), (std::vector<Bytes>{{0}, {1}}));
  EXPECT_TRUE(cart.active());
  game("IN_GAME_SHOP_CART_COUNT_UPDATE i32 0 i64 0 u16 7288 u8 1 0");
  EXPECT_FALSE(cart.active());
  EXPECT_FALSE(at(window, "cartButton").get<CanvasGroup>()->interactable);
}

TEST_F(CashShopTest, ANumberIsForThePackageForWhichItWasTyped) {
  window.Show();
  auto entry = [](u32 id) { return str(" u32 ", id, item(24), " str Box u8 0 i32 3 i64 100 100 i32 90"); };
  game("IN_GAME_SHOP_CART_OPEN u16 7288 i32 3" + entry(7) + entry(8) + entry(9));
  frames(2);
  std::vector<UINumberInput*> quantities;
  at(window, "cart").all(quantities);
  auto& typed = *quantities.at(1)->_numberInput;
  typed.focus();
  typed.set("12");
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 7 u8 1");  // the others move up
  frames(2);
  typed.leave();
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_CART_ITEM_UPDATE), (std::vector<Bytes>{{8, 0, 0, 0, 12, 0, 0, 0}}));
}

TEST_F(CashShopTest, WhoPressesFastIsNotSetBackByOlderAnswers) {
  window.Show();
  auto state = [](i32 quantity) { return str(" u8 0 i32 ", quantity, " i64 100 100 i32 9"); };
  game("IN_GAME_SHOP_CART_OPEN u16 7288 i32 1 u32 7" + item(24) + " str Box" + state(1));
  frames(2);
  auto& quantity = *at(window, "cart").inside<UINumberInput>();
  for (i32 press = 0; press < 3; ++press) quantity._plusButton->click();
  for (i32 answer : {2, 3, 4}) {
    game(str("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 7 u8 0", state(answer)));
    EXPECT_EQ(quantity.Value(), 4);
  }
  EXPECT_NE(shown(at(window, "cart")).find("|400|"), std::string::npos);
  for (i32 press = 0; press < 2; ++press) quantity._plusButton->click();
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 7 u8 0" + state(5));
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 1");  // but not a sixth one
  EXPECT_EQ(quantity.Value(), 5);

  const std::string entry = item(24) + " str Box" + state(1);
  game("IN_GAME_SHOP_CART_OPEN u16 7288 i32 2 u32 7" + entry + " u32 8" + entry);
  frames(2);
  std::vector<UINumberInput*> both;
  at(window, "cart").all(both);
  for (size_t press : {0, 0, 0, 1}) both.at(press)->_plusButton->click();
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 7 u8 0" + state(2));
  EXPECT_EQ(both[0]->Value(), 4) << "another one was pressed last";
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 0 u32 7 u8 0" + state(3));
  game("IN_GAME_SHOP_CART_ITEM_UPDATE u8 1");
  EXPECT_EQ(both[0]->Value(), 3);
  EXPECT_EQ(both[1]->Value(), 2);
}

TEST_F(CashShopTest, BoughtThingsWaitInPages) {
  window.Show();
  game("IN_GAME_SHOP_INVENTORY_COUNT_UPDATE i32 1");
  press("openButton");
  game("IN_GAME_SHOP_INVENTORY_DATA i32 3 3 u32 5" + item(24));
  kShopInventoryUse->RaiseEvent(5);
  dialogs.at(0).OnAccept();
  game("IN_GAME_SHOP_INVENTORY_ITEM_USE u32 5 u8 2");
  kShopInventoryUse->RaiseEvent(5);
  game("IN_GAME_SHOP_INVENTORY_ITEM_USE u32 5 u8 0");
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_INVENTORY_DATA), (std::vector<Bytes>{{1, 0, 0, 0}, {2, 0, 0, 0}}));
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_INVENTORY_ITEM_USE), (std::vector<Bytes>{{5, 0, 0, 0}}));
}

// ---- more shards --------------------------------------------------------------------------------------------------
struct PaymentTest : CashShopTest {
  UIWindow& payment = make<UIWindow>("payment");
  std::vector<std::string> opened;
  PaymentTest() {
    the<UrlOpener>().open = [this](const std::string& a) { return opened.push_back(a), true; };
    the<LoginData>().AccountID = 12;
    auto& device = the<Device>();
    device.identifier = "ab12", device.model = "Reed & Co", device.name = "Ilse's #1";
  }
  void offer() {
    game(
        "PAYMENT_PACKAGES_LIST u8 0 str https://pay.example/shop u8 2 u32 3 str Purse str 9.99 i32 1000 1500 str \"\" str 9.99 "
        "str \"\""
        " u32 4 str Chest str 20 i32 2000 2000 str \"\" str 15 str red");
  }
};

TEST_F(PaymentTest, OneTransactionAtATimeLeadsToThePage) {
  the<PaymentEvents>().OnPurchase.raise(300);
  EXPECT_EQ(asked(PacketCode::PAYMENT_PACKAGES_LIST), (std::vector<Bytes>{{1, 0, 0, 44, 1, 0, 0}}));
  offer();
  const std::string words = shown(at(payment, "list"));
  EXPECT_NE(words.find("500 of them"), std::string::npos) << words;
  EXPECT_NE(words.find("20|15|"), std::string::npos) << words;
  std::vector<Button*> cards;
  at(payment, "list").all(cards);
  for (auto* c : cards) c->click();
  EXPECT_EQ(asked(PacketCode::PAYMENT_CREATE_TRANSACTION), (std::vector<Bytes>{{3, 0, 0, 0}}));
  game("PAYMENT_CREATE_TRANSACTION u8 0 str T1 u32 9");
  EXPECT_TRUE(opened.empty());  // the player is asked first
  dialogs.at(0).OnAccept();
  EXPECT_EQ(opened,
            (std::vector<std::string>{"https://pay.example/shop/3/empty?account_id=12&uuid=ab12&device_model=Reed%20%26%20Co"
                                      "&device_name=Ilse%27s%20%231&isMobile=1&promotion_id=9"}));
  kPaymentSelect->RaiseEvent(4);
  game("PAYMENT_CREATE_TRANSACTION u8 1 str \"Not now\"");
  EXPECT_EQ(dialogs.back().Content.Text, "Not now");
  kPaymentSelect->RaiseEvent(4);  // a refused one is over
  game("PAYMENT_CREATE_TRANSACTION u8 2 u32 77 str \"a+b&c\"");
  dialogs.back().OnAccept();
  EXPECT_EQ(opened.back(), "https://pay.example/shop77?jwt=a%2Bb%26c");
}

TEST_F(PaymentTest, ALateAnswerLeadsToNoOtherPackage) {
  for (u32 package : {3, 4}) {
    payment.Hide();
    the<PaymentEvents>().OnPurchase.raise(0);
    offer();
    kPaymentSelect->RaiseEvent(package);
  }
  game("PAYMENT_CREATE_TRANSACTION u8 2 u32 77 str 3");
  for (i32 i = 0; i < 2; ++i) frames(1, 5.1);
  ASSERT_EQ(asked(PacketCode::PAYMENT_CREATE_TRANSACTION).size(), 3u) << "the second one may be lost";
  for (i32 answer = 0; answer < 2; ++answer) game("PAYMENT_CREATE_TRANSACTION u8 2 u32 77 str 4");
  ASSERT_EQ(dialogs.size(), 1u) << "it is paid once";
  dialogs[0].OnAccept();
  EXPECT_EQ(opened.back(), "https://pay.example/shop77?jwt=4");
}

TEST_F(PaymentTest, EachWayToPayHasItsOwnPackages) {
  std::vector<Toggle*> ways;
  payment.object->all(ways, true);
  ASSERT_EQ(ways.size(), 2u);
  the<PaymentEvents>().OnPurchase.raise(0);
  EXPECT_TRUE(ways[0]->isOn);
  offer();
  ways[1]->set(true);
  EXPECT_EQ(asked(PacketCode::PAYMENT_PACKAGES_LIST).back().at(0), u8(PaymentManager::ProductType::OutApp));
  EXPECT_EQ(shown(at(payment, "list")), "");
  EXPECT_FALSE(ways[0]->isOn);
  the<PaymentEvents>().OnBanner.raise();
  EXPECT_EQ(asked(PacketCode::PAYMENT_PACKAGES_LIST).size(), 3u) << "that way is chosen already";
}

TEST_F(PaymentTest, AnAdvertisementOpensTheShopWithItsCoupon) {
  the<LoginData>().MetricResult = {true, true, "SPRING/5"};
  the<WorldEvents>().OnSceneSafeLoad.raise();
  EXPECT_TRUE(window.IsOpen());
  EXPECT_TRUE(payment.IsOpen());
  EXPECT_EQ(asked(PacketCode::PAYMENT_PACKAGES_LIST).at(0).at(10), 1);  // for a coupon
  offer();
  kPaymentSelect->RaiseEvent(3);
  game("PAYMENT_CREATE_TRANSACTION u8 0 str T1 u32 0");
  dialogs.at(0).OnAccept();
  EXPECT_EQ(opened.at(0).find("https://pay.example/shop/3/SPRING%2F5?"), 0u) << opened.at(0);
  window.Hide();
  EXPECT_FALSE(payment.IsOpen());
}

TEST_F(CashShopTest, AnOpenPackageCanBeBoughtFromAnyPage) {
  window.Show();
  page({{7, 5, 2, " u8 10 i32 0"}});
  EXPECT_NE(shown(*card(7).object).find("10% OFF"), std::string::npos);  // though nothing of so little is left to take off
  kShopPackage->RaiseEvent(7);
  page({{8, 50}});
  press("buyButton");
  ASSERT_EQ(dialogs.size(), 1u);
  dialogs[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::IN_GAME_SHOP_BUY), (std::vector<Bytes>{{7, 0, 0, 0}}));
}
