#include "items/inventory.h"
#include "items/open_shop.h"
#include "market/windows/goods_row.h"
#include "net/network_manager.h"
#include "tests/market/fixture.h"
#include "ui/world_events.h"

// ---- merchants ----------------------------------------------------------------------------------------------------
struct VendorTest : MarketTest {
  UIWindow& window = make<UIWindow>("vendor");
  SceneObject& goods = at(window, "itemsWindow");
  SceneObject& sold = at(window, "buybackWindow");
  static std::string offer(i32 slot, i64 price, u16 id) { return str(" u8 ", slot, " u16 7183 i64 ", price, item(id)); }
};

TEST_F(VendorTest, GoodsAreBoughtOneAfterTheOther) {
  auto buttons = [&] {
    return std::ranges::count_if(std::array{"repairAll", "toSold", "toGoods"}, [&](sv b) { return at(window, b).active(); });
  };
  window.Show();
  EXPECT_EQ(buttons(), 0);
  game("NPC_ITEM_LIST u8 1 1" + offer(3, 120, 7169));
  EXPECT_EQ(buttons(), 0);
  EXPECT_EQ(the<OpenShop>().Type, 1);
  game("NPC_ITEM_LIST u8 0 2" + offer(4, 120, 7169) + offer(9, 24000, 3));
  EXPECT_EQ(buttons(), 2);
  ASSERT_TRUE(cell(goods, 9));
  EXPECT_FALSE(cell(goods, 3));
  EXPECT_NE(shown(goods).find("24.000"), std::string::npos);

  kVendorItemBuy->RaiseEvent(cell(goods, 9));
  kVendorItemBuy->RaiseEvent(cell(goods, 4));  // the first answer is awaited
  game("NPC_ITEM_BUY u8 3");
  EXPECT_EQ(told(), "993 ");
  kVendorItemBuy->RaiseEvent(cell(goods, 4));
  EXPECT_EQ(asked(PacketCode::NPC_ITEM_BUY), (std::vector<Bytes>{{9, 1, 0, 0, 0}, {4, 1, 0, 0, 0}}));
  the<WorldEvents>().OnWorldTeleport.raise();  // as to a duel that was accepted meanwhile
  EXPECT_FALSE(window.IsOpen());
  EXPECT_EQ(sent(PacketCode::CLOSE_INTERFACE), 1u);
}

struct CounterSource : TemplateSource {  // the shop and its window about one thing, as the scene joins them
  std::optional<File> read(sv name) override {
    if (name != "counter") return {};
    return File{"counter", "<o><vendor _buyButton=\"goods/buttons\"/><vendor-item-info id=\"goods\"/></o>"};
  }
  std::vector<std::string> names() const override { return {"counter"}; }
};
TEST_F(VendorTest, FastTapsBuyOneCoatButManySalves) {
  the<Templates>().add(std::make_unique<CounterSource>());
  destroy(window.object);
  auto& shop = make<UIWindow>("counter");
  auto& buy = *shop.object->parent()->find("goods")->find("buttons")->get<Button>();
  shop.Show();
  constexpr u16 kSalve = 7169, kCoat = 3;
  game("NPC_ITEM_LIST u8 0 2" + offer(4, 120, kSalve) + offer(9, 24000, kCoat));
  size_t before = 0;
  for (auto [slot, bought] : {std::pair(4, 3u), {9, 1u}}) {
    kVendorItemInfo->RaiseEvent(cell(*shop.object, slot));
    frames(2);
    for (int tap = 0; tap < 3; ++tap) {
      buy.click();
      game("NPC_ITEM_BUY u8 0");
    }
    const size_t all = sent(PacketCode::NPC_ITEM_BUY);
    EXPECT_EQ(all - std::exchange(before, all), bought) << slot;
  }
}

TEST_F(VendorTest, RepairedThingsAreAnAnswer) {
  testAnswers(PacketCode::ITEM_REPAIR);
  window.Show();
  game("STORAGE_ITEMS u8 1 2" + item(24) + " u8 3" + item(25));
  game("NPC_ITEM_LIST u8 0 0");
  bag.GetItem(3)->Flags.Add(ItemChainedFlag::REPAIR);
  bag.OnItemChange.raise();
  auto& repairAll = *at(window, "repairAll").get<Button>();
  repairAll.click();
  frames(1, Pointers::kOneTouch);
  EXPECT_FALSE(repairAll.usable());
  game("STORAGE_ITEM_UPDATE u8 1 2" + item(24));
  EXPECT_TRUE(repairAll.usable());
}

TEST_F(VendorTest, ThingsAreSoldAndBoughtBack) {
  window.Show();
  game("STORAGE_ITEMS u8 1 2" + item(24) + " u8 5" + item(25));
  UserManager::ItemSell(2);
  game("NPC_ITEM_SELL u8 1 2 3 i64 90");
  EXPECT_FALSE(bag.IsBusy(2));
  EXPECT_NE(told().find("1 minute 30 seconds"), std::string::npos);

  game("NPC_ITEM_LIST u8 0 0");
  game("ITEM_RECOVERY_LIST u8 2" + offer(6, 50, 24) + offer(7, 80, 25));
  sold.setActive(true);
  kVendorItemBuyback->RaiseEvent(cell(sold, 7));
  ASSERT_EQ(dialogs.size(), 1u);
  dialogs[0].OnAccept();
  kVendorItemBuyback->RaiseEvent(cell(sold, 6));  // the answer is awaited
  EXPECT_EQ(dialogs.size(), 1u);
  EXPECT_EQ(asked(PacketCode::ITEM_RECOVERY_GET), (std::vector<Bytes>{{7}}));
  game("ITEM_RECOVERY_GET u8 0 7");
  EXPECT_FALSE(cell(sold, 7));
  EXPECT_TRUE(cell(sold, 6));
  kVendorItemBuyback->RaiseEvent(cell(sold, 6));
  game("ITEM_RECOVERY_LIST u8 1" + offer(6, 5000, 25));  // by now it is another thing
  dialogs.at(1).OnAccept();
  EXPECT_EQ(asked(PacketCode::ITEM_RECOVERY_GET).size(), 1u);
}

TEST_F(VendorTest, TheListOfSoldThingsIsKeptUntilAnotherMerchant) {
  window.Show();
  game("NPC_ITEM_LIST u8 0 1" + offer(4, 120, 7169));
  click(window, "toSold");
  game("NPC_ITEM_SELL u8 1 2 0");
  EXPECT_EQ(sent(PacketCode::ITEM_RECOVERY_LIST), 2u);  // what was sold by mistake is there
  game("NPC_TALK u16 1");
  game("NPC_ITEM_LIST u8 0 1" + offer(9, 24000, 3));
  EXPECT_TRUE(cell(goods, 9));
  EXPECT_FALSE(sold.active());
}

// ---- shops with sections ------------------------------------------------------------------------------------------
struct SectionsTest : MarketTest {
  UIWindow& window = make<UIWindow>("vendor-extension");
  SceneObject& goods = at(window, "itemContent");
  SceneObject& returns = at(window, "refundItemContent");
  std::string flagged(u16 id) {  // its shop takes it back
    return str(" u16 ", id, " u8 0 u16 1 u8 0 0 0 0 0 0 255 1 0 u32 4096 i32 0 u16 7183 i64 70 u8 0 0 0 255 0 0 0 0 0");
  }
  void open() {
    game("CURRENCY_LIST u8 1 u16 7183 i64 500 0");
    std::string all = "VENDOR_EXTENSION_OPEN u8 2 u8 1 str Blades u8 200 str \"Odd things\" i32 11";
    for (i32 slot : {9, 8, 7, 6, 5, 4, 3, 2, 1}) all += str(" u8 1 ", slot, item(24), " u16 7183 i64 ", slot * 100);
    game(all + " u8 200 3" + item(25) + " u16 7183 i64 5 u8 77 1" + item(25) + " u16 7183 i64 5");  // no section 77
    frames(2);
  }
};

TEST_F(SectionsTest, SectionsHavePagesOfEight) {
  open();
  EXPECT_EQ(shown(at(window, "sectionScrollRect")), "Weapons|Odd things|");  // known by its number, and named by the server
  EXPECT_TRUE(cell(goods, 8));
  EXPECT_FALSE(cell(goods, 9));
  click(window, "nextButton");
  EXPECT_TRUE(cell(goods, 9));
  EXPECT_FALSE(cell(goods, 8));
  kVendorSection->RaiseEvent(200);
  EXPECT_TRUE(cell(goods, 3));

  kVendorExtensionBuy->RaiseEvent(cell(goods, 3));
  kVendorExtensionBuy->RaiseEvent(cell(goods, 3));
  EXPECT_EQ(asked(PacketCode::VENDOR_EXTENSION_PURCHASE), (std::vector<Bytes>{{200, 3}}));
  game("VENDOR_EXTENSION_PURCHASE u8 0");
  EXPECT_EQ(told(), "1903 ");
  EXPECT_FALSE(at(window, "spinner").active());

  kVendorExtensionBuy->RaiseEvent(cell(goods, 3));
  EXPECT_TRUE(at(window, "spinner").active());
  open();
  EXPECT_FALSE(at(window, "spinner").active()) << "new goods are an answer, too";
}

TEST_F(SectionsTest, WhatIsShownIsBought) {
  auto& info = make<UIWindow>("vendor-extension-item-info");
  open();
  PointerEvent e;
  cell(goods, 3)->object->above<UIGoodsRow>()->onPointerClick(e);
  ASSERT_TRUE(info.IsOpen());
  kVendorSection->RaiseEvent(200);  // has a slot 3, too, in the same row
  at(info, "buttons").get<Button>()->click();
  EXPECT_EQ(asked(PacketCode::VENDOR_EXTENSION_PURCHASE), (std::vector<Bytes>{{1, 3}}));
  game("VENDOR_EXTENSION_PURCHASE u8 4");

  cell(goods, 3)->object->above<UIGoodsRow>()->onPointerClick(e);
  kVendorSection->RaiseEvent(1);
  frames(1);
  EXPECT_FALSE(info.IsOpen());  // its row shows something else by now
}

TEST_F(SectionsTest, WhatWasBoughtThereIsTakenBack) {
  open();
  game("STORAGE_ITEMS u8 1 2" + item(24) + " u8 5" + flagged(25) + " u8 7" + flagged(24));
  at(window, "refundToggle").get<Toggle>()->set(true);
  EXPECT_FALSE(cell(returns, 2));
  ASSERT_TRUE(cell(returns, 5));
  testAnswers(PacketCode::STORAGE_ITEM_MOVE);
  UserManager::StorageItemMove(StorageType::Inventory, 5, StorageType::Inventory, 7);
  kVendorExtensionRefund->RaiseEvent(cell(returns, 5));  // by now the other one may lie there
  EXPECT_EQ(sent(PacketCode::VENDOR_EXTENSION_REFUND), 0u);
  game("STORAGE_ITEM_MOVE u8 0 1 5 1 7");
  kVendorExtensionRefund->RaiseEvent(cell(returns, 5));
  EXPECT_TRUE(bag.IsBusy(5));
  EXPECT_EQ(asked(PacketCode::VENDOR_EXTENSION_REFUND), (std::vector<Bytes>{{5}}));
  game("VENDOR_EXTENSION_REFUND u8 5 2");  // no words for this one
  EXPECT_FALSE(bag.IsBusy(5));
  EXPECT_EQ(told(), "");
  game("STORAGE_ITEM_REMOVE u8 1 5");
  game("STORAGE_ITEM_UPDATE u8 1 7" + item(24));
  EXPECT_FALSE(cell(returns, 5));
  EXPECT_FALSE(cell(returns, 7));
  EXPECT_TRUE(at(window, "refundEmptyText").active());
}

// ---- trade --------------------------------------------------------------------------------------------------------
struct TradeTest : MarketTest {
  UIWindow& window = make<UIWindow>("trade");
  using Steps = std::vector<Bytes>;
  Steps steps() { return asked(PacketCode::TRADE_PROCESS); }
  bool accepted(sv whose) { return at(window, whose).find("accepted")->active(); }
};

TEST_F(TradeTest, OnlyThePlayerCallsItOff) {
  for (bool isLinkLost : {false, true}) {
    game("TRADE_OPEN str Maren");
    if (isLinkLost) NetworkManager::Get().OnDisconnect.raise();
    else game("TRADE_CLOSE u8 2");
    EXPECT_FALSE(window.IsOpen());
    EXPECT_EQ(steps(), Steps{});
  }
  game("TRADE_OPEN str Maren");
  window.Hide();
  EXPECT_EQ(steps(), Steps{{0}});
}

TEST_F(TradeTest, NobodyLooksLikeTheSystemByAName) {
  const std::string name = "<size=90>System", words = "size=90>System";
  game("TRADE_ANSWER u8 0 u32 7 str " + name + " i32 20");
  game("TRADE_OPEN str " + name);
  game("TRADE_ITEM_ADD u8 3" + item(24));
  frames(1, 4.1);
  click(window, "acceptButton");
  ASSERT_EQ(dialogs.size(), 2u);
  for (auto& d : dialogs) {
    EXPECT_NE(d.Content.Text.find(words), sv::npos);
    EXPECT_EQ(d.Content.Text.find(name), sv::npos) << "the tag has an effect";
  }
}

TEST_F(TradeTest, NothingIsAcceptedUnseen) {
  game("TRADE_OPEN str Maren");
  auto& theirs = at(window, "slotsTargetContainer");
  auto* button = at(window, "acceptButton").get<CanvasGroup>();
  game("TRADE_ITEM_ADD u8 3" + item(24));
  auto words = [&] { return button->object->inside<Text>()->shown(); };
  const std::string pausing = words();
  EXPECT_FALSE(button->interactable);  // for four seconds: the offer has changed
  frames(1, 4.1);
  EXPECT_TRUE(button->interactable);
  EXPECT_NE(words(), pausing);
  click(window, "acceptButton");
  EXPECT_EQ(steps(), Steps{});
  game("TRADE_MONEY_SET u8 1 i64 5");  // changed again: the answer to the question no longer counts
  ASSERT_EQ(dialogs.size(), 1u);
  dialogs[0].OnAccept();
  EXPECT_EQ(steps(), Steps{});
  EXPECT_FALSE(accepted("own"));

  frames(1, 4.1);
  PointerEvent e;
  e.clicks = 1;
  cell(theirs, 3)->onPointerClick(e);                               // looked at
  for (int tap = 0; tap < 2; ++tap) click(window, "acceptButton");  // of one touch
  EXPECT_TRUE(accepted("own"));
  frames(1, Pointers::kOneTouch);
  click(window, "acceptButton");
  EXPECT_EQ(steps(), (Steps{{1}, {2}}));
}

TEST_F(TradeTest, AcceptedIsWhatThePlayerSaw) {
  game("TRADE_OPEN str Maren");
  auto accept = [&](std::initializer_list<const char*> answers) {
    click(window, "acceptButton");
    frames(1);
    for (auto* answer : answers) game(answer);
    frames(1, 4.1);
    return accepted("own");
  };
  EXPECT_FALSE(accept({"TRADE_ITEM_REMOVE u8 3", "TRADE_PROCESS u8 3"}));  // it was gone before the server read of this
  EXPECT_TRUE(accept({"TRADE_PROCESS u8 2", "TRADE_PROCESS u8 3"}));       // both took back what they had accepted before
  EXPECT_FALSE(accept({"TRADE_PROCESS u8 0"}));
  EXPECT_EQ(steps(), (Steps{{1}, {2}, {1}, {2}}));
}

TEST_F(TradeTest, AThingThatWasExchangedIsNoLongerToldOf) {
  auto& info = make<UIWindow>("trade-item-info");
  game("TRADE_OPEN str Maren");
  for (const std::string& change : {"TRADE_ITEM_ADD u8 3" + item(24), std::string("TRADE_ITEM_REMOVE u8 3")}) {
    game("TRADE_ITEM_ADD u8 3" + item(24));
    PointerEvent e;
    e.clicks = 1;
    cell(at(window, "slotsTargetContainer"), 3)->onPointerClick(e);
    game("TRADE_ITEM_ADD u8 4" + item(25));
    frames(1);
    EXPECT_TRUE(info.IsOpen());
    game(change);
    frames(1);
    EXPECT_FALSE(info.IsOpen()) << change;
  }
}

TEST_F(TradeTest, TheServersStateIsShown) {
  game("TRADE_OPEN str Maren");
  struct Case {
    i32 state;
    bool own, partner;
  };
  for (auto [state, own, partner] : {Case{3, true, false}, Case{4, true, true}, Case{0, false, true}, Case{3, true, true},
                                     Case{1, true, false}, Case{4, true, true}, Case{9, true, true}, Case{2, false, false}}) {
    game(str("TRADE_PROCESS u8 ", state));
    EXPECT_EQ(accepted("own"), own) << state;
    EXPECT_EQ(accepted("partner"), partner) << state;
  }
}

TEST_F(TradeTest, AnAmountThatIsNoneChangesNoOffer) {
  game("TRADE_OPEN str Maren");
  auto& box = at(window, "zenWindowObject");
  for (const char* typed : {"500", "99999999999999999999", ""}) {
    box.setActive(true);
    at(window, "zenInputField").get<InputField>()->set(typed);
    std::vector<Button*> buttons;
    box.all(buttons);
    buttons.back()->click();
    EXPECT_EQ(box.active(), sv(typed).size() > 3) << typed;
  }
  EXPECT_EQ(asked(PacketCode::TRADE_MONEY_SET), (std::vector<Bytes>{{244, 1, 0, 0, 0, 0, 0, 0}, {0, 0, 0, 0, 0, 0, 0, 0}}));
}

TEST_F(TradeTest, OfferedThingsComeBack) {
  game("TRADE_OPEN str Maren");
  character(1, 900, "9000 9000 9000 9000 9000");
  auto& own = at(window, "slotsContainer");
  game("STORAGE_ITEMS u8 5 4" + item(3));
  PointerEvent e;
  e.button = PointerButton::Right;
  cell(own, 4)->onPointerClick(e);
  game("STORAGE_ITEMS u8 5 4" + item(3));
  at(window, "equipmentToggle").get<Toggle>()->set(true);
  cell(own, 4)->onPointerClick(e);
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{5, 4, 1, 0}, {5, 4, 0, 0}}));
}
