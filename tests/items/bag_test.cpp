#include "character/user_manager.h"
#include "data/language.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "items/windows/currency_list.h"
#include "items/windows/drop_list_item.h"
#include "items/windows/potion_bar.h"
#include "items/windows/storage_panel.h"
#include "tests/items/fixture.h"
#include "ui/popup.h"
#include "ui/tooltip.h"
#include "ui/window.h"

struct BagTest : StorageTest {
  UIWindow& window = make<UIWindow>("bag");
  std::vector<UIItemSlot*> cells;
  std::vector<UIExpansionBag*> tabs;
  BagTest() {
    window.Show();
    window.object->all(cells);
    window.object->all(tabs);
  }
  static void click(UIItemSlot& cell, PointerButton button = PointerButton::Left, int clicks = 1, f64 held = 0) {
    PointerEvent e;
    e.button = button, e.clicks = clicks, e.pressTime = Time::unscaledNow() - held;
    cell.onPointerClick(e);
  }
  std::string shown() const {
    std::string all;
    for (auto* c : cells)
      if (c->IsAssigned()) all += str(c->RealSlot, "=", c->GetItem()->Id, c->IsBusy() ? "busy " : c->IsNew() ? "! " : " ");
    return all;
  }
};

TEST_F(BagTest, CellsFollowThePageThatIsShown) {
  ASSERT_EQ(cells.size(), 30u);
  game("STORAGE_EXPANSIONS u8 1 2");
  game("STORAGE_ITEMS u8 1 3" + item(24) + " u8 34" + item(7169, 5));
  EXPECT_EQ(shown(), "3=24 ");
  EXPECT_EQ(tabs[1]->_freeSlotText->text, "29");
  tabs[1]->SetOn(true);
  EXPECT_EQ(shown(), "34=7169 ");
  game("STORAGE_ITEM_UPDATE u8 1 35" + item(24));
  game("STORAGE_ITEM_UPDATE u8 1 4" + item(24));
  game("STORAGE_ITEM_UPDATE u8 1 34" + item(7169, 4));
  EXPECT_EQ(shown(), "34=7169 35=24! ");
  EXPECT_EQ(cells[4]->GetTextTarget(), "4");
  bag.SetBusy(34, true);
  EXPECT_EQ(shown(), "34=7169busy 35=24! ");
  game("STORAGE_ITEM_REMOVE u8 1 34");
  EXPECT_EQ(shown(), "35=24! ");

  std::string states;
  for (auto* t : tabs) states += t->_activeImage->active() ? "owned " : t->_plus->object->active() ? "next " : "locked ";
  EXPECT_EQ(states, "owned owned owned next locked locked ");
}

TEST_F(BagTest, WhatWasLookedAtIsNoLongerNew) {
  make<UIWindow>("item-info");
  game("STORAGE_EXPANSIONS u8 1 1");
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(24));
  game("STORAGE_ITEM_UPDATE u8 1 4" + item(24));
  click(*cells[3]);
  EXPECT_EQ(shown(), "3=24 4=24! ");
  tabs[1]->SetOn(true);
  tabs[0]->SetOn(true);
  EXPECT_EQ(shown(), "3=24 4=24! ");
}

TEST_F(BagTest, OnlyWhatIsSeenLightsUp) {
  auto* canvas = object();
  auto* boxes = canvas->add<UIModalBoxManager>();
  boxes->Canvas = canvas, boxes->EffectTemplate = {"flash"};
  game("STORAGE_ITEMS u8 1 3" + item(7169, 5));
  for (bool isSeen : {false, true}) {
    isSeen ? window.Show() : window.Hide();
    game("ITEM_UPDATE_NOTIFICATION u8 1 3 i32 2");
    EXPECT_EQ(cells[3]->object->find("flash") != nullptr, isSeen);
  }
}

TEST_F(BagTest, ARightClickDoesWhatTheWindowIsFor) {
  character(1, 900, "9000 9000 9000 9000 9000");
  const std::string usable = " u16 7169 u8 0 u16 9 u8 0 0 0 0 0 0 255 1 0 u32 512 u8 0 0 0 255 0 0 0 0 0";
  struct Case {
    WindowId window;
    PacketCode code;
    Bytes sent;
  };
  const Case cases[] = {
      {WindowId::Inventory, PacketCode::STORAGE_ITEM_MOVE, {1, 2, 0, 0}},
      {WindowId::Warehouse, PacketCode::STORAGE_ITEM_MOVE, {1, 2, 2, 0}},
      {WindowId::Trade, PacketCode::STORAGE_ITEM_MOVE, {1, 2, 5, 0}},
      {WindowId::Vendor, PacketCode::NPC_ITEM_SELL, {1, 2}},
      {WindowId::Mix, PacketCode::STORAGE_ITEM_MOVE, {}},
  };
  for (auto& c : cases) {
    game("STORAGE_ITEMS u8 1 2" + item(Item::Get(0, 3)) + " u8 3" + usable);
    forgetReceived();
    window._windowId = c.window;
    click(*cells[2], PointerButton::Right);
    click(*cells[2], PointerButton::Right);  // busy by now
    click(*cells[5], PointerButton::Right);  // empty
    const auto once = c.sent.empty() ? std::vector<Bytes>{} : std::vector<Bytes>{c.sent};
    EXPECT_EQ(asked(c.code), once) << i32(c.window);
    if (c.sent.size() == 4) game(str("STORAGE_ITEM_MOVE u8 0 1 2 ", i32(c.sent[2]), " ", i32(c.sent[3])));  // refused

    game("STORAGE_ITEMS u8 1 2" + item(Item::Get(0, 3)));
    forgetReceived();
    click(*cells[2], PointerButton::Left, 2);  // fingers tap twice; but nothing is sold so easily
    EXPECT_EQ(asked(c.code), c.window == WindowId::Vendor ? std::vector<Bytes>{} : once) << i32(c.window);
  }
}

TEST_F(BagTest, APetGoesAlongFromTheBag) {
  const std::string fox = " u16 8192 u8 0 u16 255 u8 0 0 0 0 0 0 255 0 i32 0 u8 0 0 0 255 0 0 0 0 0";
  for (bool isTouched : {false, true}) {
    game("STORAGE_ITEMS u8 1 2" + fox);
    forgetReceived();
    click(*cells[2], isTouched ? PointerButton::Left : PointerButton::Right, isTouched ? 2 : 1);
    EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{1, 2, 3, 2}}));
  }
}

TEST_F(BagTest, WhoOpensChestsFastUsesNothingThatWasInThem) {
  testAnswers(PacketCode::ITEM_USE);
  stand(50, 50);
  window._windowId = WindowId::Inventory;
  auto usable = [](u16 id) { return str(" u8 2 u16 ", id, " u8 0 u16 1 u8 0 0 0 0 0 0 255 1 0 u32 512 u8 0 0 0 255 0 0 0 0 0"); };
  for (const auto& [button, clicks] : {std::pair(PointerButton::Right, 1), {PointerButton::Left, 2}}) {
    forgetReceived();
    game("STORAGE_ITEMS u8 1" + usable(7200));
    frames(1, Pointers::kOneTouch);
    click(*cells[2], button, clicks);
    game("STORAGE_ITEM_UPDATE u8 1" + usable(7680));  // a scroll takes the place of the last chest
    game("ITEM_USE u8 1 2 0 u16 7200");
    click(*cells[2], button, clicks);
    EXPECT_EQ(sent(PacketCode::ITEM_USE), 1u) << clicks;
    frames(1, Pointers::kOneTouch);
    click(*cells[2], button, clicks);  // he has seen it
    EXPECT_EQ(sent(PacketCode::ITEM_USE), 2u) << clicks;
    game("ITEM_USE u8 1 2 1");
  }
}

TEST_F(BagTest, WhoPutsOnTheBetterOneOfAKindKeepsItOn) {
  testAnswers(PacketCode::STORAGE_ITEM_MOVE);
  character(1, 900, "9000 9000 9000 9000 9000");
  window._windowId = WindowId::Inventory;
  auto helmet = [](i32 level) {
    return str(" u16 ", Item::Get(7, 1), " u8 ", level, " u16 20 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0");
  };
  game("STORAGE_ITEMS u8 0 2" + helmet(0));
  game("STORAGE_ITEMS u8 1 2" + helmet(7));
  click(*cells[2], PointerButton::Right);
  game("STORAGE_ITEM_MOVE u8 2 1 2 0 2");
  click(*cells[2], PointerButton::Right);  // the same touch; the old one lies there
  EXPECT_EQ(sent(PacketCode::STORAGE_ITEM_MOVE), 1u);
}

TEST_F(BagTest, WhatIsDraggedIsAskedOfTheServer) {
  game("STORAGE_EXPANSIONS u8 1 1");
  game("STORAGE_ITEMS u8 1 2" + item(24) + " u8 3" + item(24) + " u8 4" + item(24) + " u8 5" + item(24));
  auto drag = [&](int from, PointerTarget& to) {
    PointerEvent e;
    cells[size_t(from)]->onBeginDrag(e);
    e.dragged = cells[size_t(from)]->object;
    to.onDrop(e);
    cells[size_t(from)]->onEndDrag(e);
  };
  drag(2, *cells[7]);
  drag(3, *tabs[1]);
  drag(4, *tabs[2]);  // not bought yet
  cells[5]->m_SlotGroup = StorageType::Wardrobe;
  drag(4, *cells[5]);  // what is worn has to be taken off first
  EXPECT_EQ(shown(), "2=24busy 3=24busy 4=24 5=24 ");
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{1, 2, 1, 7}, {1, 3, 1, 30}}));
}

TEST_F(BagTest, AfterALostLinkEachPlaceTakesSomething) {
  testAnswers(PacketCode::STORAGE_ITEM_MOVE);
  game("STORAGE_ITEMS u8 1 2" + item(24));
  UserManager::StorageItemMove(StorageType::Inventory, 2, StorageType::Inventory, 7);
  EXPECT_TRUE(cells[7]->IsBusy());
  game("STORAGE_ITEMS u8 1 2" + item(24));  // all is told anew; the answer never comes
  EXPECT_FALSE(cells[7]->IsBusy());
}

struct FingersTest : StorageTest {  // on the bag of a phone
  std::vector<UIItemSlot*> cells;
  std::vector<UIExpansionBag*> tabs;
  FingersTest() {
    const Vec2 phone{2400, 1080};
    the<Canvases>().setDisplay(phone, {{0, 0}, phone}, true);
    the<Pointers>();
    auto* canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
    auto& window = make<UIWindow>("bag", canvas);
    window.object->all(cells);
    window.object->all(tabs);
    window.Show();
    testAnswers(PacketCode::STORAGE_ITEM_MOVE);
    game("STORAGE_EXPANSIONS u8 1 1");
    game("STORAGE_ITEMS u8 1 2" + item(24) + " u8 7" + item(26) + " u8 32" + item(25));
    frames(2);
  }
  void touch(i64 finger, const Component& on, bool down) {
    Vec2 corners[4];
    Rect::of(on.object)->corners(corners);
    the<Input>().touch(finger, (corners[0] + corners[2]) * 0.5f, down);
    frames(1);
    the<Input>().endFrame();
  }
  void take(const UIItemSlot& from) {
    for (auto* way : std::initializer_list<const UIItemSlot*>{&from, cells[12]}) touch(1, *way, true);
    ASSERT_TRUE(UISlotBase::IsDraggingSlot());
  }
  void drop(const UIItemSlot& to) {
    for (bool down : {true, false}) touch(1, to, down);
  }
};
TEST_F(FingersTest, WhoTurnsThePageWithAThingInHandMovesNoOther) {
  take(*cells[2]);
  for (bool down : {true, false}) touch(2, *tabs[1], down);
  drop(*cells[8]);
  EXPECT_EQ(cells[2]->RealSlot, 32);
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), std::vector<Bytes>{});
}
TEST_F(FingersTest, WhatIsDrunkAllTheTimeCanBeMoved) {
  testAnswers(PacketCode::ITEM_USE);
  make<UIWindow>("auto-potion");
  make<Component>("drinking");
  stand(50, 50);
  game("STORAGE_ITEMS u8 1 2" + item(7168, 90));
  game("POTION_BIND u16 7168 65535 65535 65535");
  game("CHARACTER_POWERS u8 0 i32 90 90");
  game("AUTO_POTION u8 0 1 0 1 50");  // always
  frames(2);
  ASSERT_TRUE(bag.IsBusy(2));
  take(*cells[2]);
  game("ITEM_USE u8 1 2 0 u16 7168");
  game("STORAGE_ITEM_UPDATE u8 1 2" + item(7168, 89));
  drop(*cells[8]);
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{1, 2, 1, 8}}));
}
TEST_F(FingersTest, WhatIsMovedTwiceOnASlowServerMovesNoOther) {
  take(*cells[2]);
  drop(*cells[7]);
  for (bool isAnswered : {false, true}) {
    take(*cells[2]);
    if (isAnswered) game("STORAGE_ITEM_MOVE u8 2 1 2 1 7");  // what lay there is here now
    drop(*cells[8]);
  }
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{1, 2, 1, 7}}));
}

TEST_F(BagTest, ABoundPotionIsGoneWhereverItIsLetGo) {
  game("STORAGE_EXPANSIONS u8 1 1");
  auto& potion = make<UIItemSlot>("potion-cell");
  potion.m_SlotGroup = StorageType::Potion;
  for (PointerTarget* to : std::initializer_list<PointerTarget*>{cells[7], tabs[1], &make<UISlotBase>("slot")}) {
    potion.Assign(std::make_shared<Item>(u16(7169)));
    PointerEvent e;
    potion.onBeginDrag(e);
    e.dragged = potion.object;
    to->onDrop(e);
    potion.onEndDrag(e);
    EXPECT_FALSE(potion.IsAssigned());
  }
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), std::vector<Bytes>{});
}

TEST_F(StorageTest, ASlippingFingerKeepsThePotionBound) {
  const Vec2 phone{2400, 1080};
  the<Canvases>().setDisplay(phone, {{0, 0}, phone}, true);
  auto& bar = make<UIPotion>("potion-bar");
  game("POTION_BIND u16 7169 7172 65535 65535");
  auto drag = [&](UIItemSlot& from, UIItemSlot& to) {
    PointerEvent e;
    from.onBeginDrag(e);
    e.dragged = from.object, e.over = to.object;
    to.onDrop(e);
    from.onEndDrag(e);
  };
  auto& bound = the<CharacterManager>().PotionBind();
  drag(*bar.Slot[0], *bar.Slot[0]);
  EXPECT_EQ(bound[0], 7169);
  drag(*bar.Slot[1], *bar.Slot[3]);  // dropped elsewhere it is given back
  EXPECT_EQ(bound[1], Item::kNone);
  EXPECT_FALSE(bar.Slot[1]->IsAssigned());
}

TEST_F(StorageTest, ThePotionBarCountsWhatIsStillCarried) {
  const Vec2 phone{2400, 1080};
  the<Canvases>().setDisplay(phone, {{0, 0}, phone}, true);
  auto& bar = make<UIPotion>("potion-bar");
  game("POTION_BIND u16 7169 65535 65535 65535");
  game("STORAGE_ITEMS u8 1 3" + item(7169, 20) + " u8 4" + item(7169, 5));
  EXPECT_EQ(bar.Slot[0]->GetTextTarget(), "25");
  game("STORAGE_ITEM_MOVE u8 1 1 3 2 0");  // the keeper has them
  EXPECT_EQ(bar.Slot[0]->GetTextTarget(), "5");
  game("STORAGE_ITEM_MOVE u8 1 2 0 1 3");
  EXPECT_EQ(bar.Slot[0]->GetTextTarget(), "25");
}

TEST_F(StorageTest, AThumbThatSlipsStillDrinks) {
  const Vec2 phone{2400, 1080};  // a pixel a unit, 16 a millimetre
  the<Canvases>().setDisplay(phone, {{0, 0}, phone}, true);
  the<Pointers>();
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  auto& bar = make<UIPotion>("potion-bar", canvas);
  stand(10, 10);
  game("POTION_BIND u16 7169 65535 65535 65535");
  frames(2);
  Vec2 corners[4];
  Rect::of(bar.Slot[0]->object)->corners(corners);
  const Vec2 middle = (corners[0] + corners[2]) * 0.5f;
  struct Case {
    f32 slips;
    size_t drinks;
    u16 bound;
  };
  for (auto& c : {Case{0, 1, 7169}, Case{24, 1, 7169}, Case{64, 0, 7169}, Case{200, 0, Item::kNone}}) {
    forgetReceived();
    game("STORAGE_ITEMS u8 1 0" + item(7169, 5));
    for (auto [x, down] : {std::pair{0.f, true}, std::pair{c.slips, true}, std::pair{c.slips, false}}) {
      the<Input>().touch(1, middle - Vec2{x, 0}, down);
      frames(1);
      the<Input>().endFrame();
    }
    EXPECT_EQ(asked(PacketCode::ITEM_USE).size(), c.drinks) << c.slips;
    EXPECT_EQ(the<CharacterManager>().PotionBind()[0], c.bound) << c.slips;
  }
}

TEST_F(BagTest, GesturesOfACell) {
  game("STORAGE_ITEMS u8 1 2" + item(24));
  std::string heard;
  for (auto* cell : {cells[2], cells[3]}) {
    cell->onLeftClick.on(&owner, [&](Ref<UIItemSlot>) { heard += "click "; });
    cell->onDoubleClick.on(&owner, [&](Ref<UIItemSlot>) { heard += "double "; });
    cell->onHoldLeftClick.on(&owner, [&](Ref<UIItemSlot>) { heard += "hold "; });
  }
  for (bool hold : {false, true}) {
    heard += hold ? "| " : "";
    for (auto* cell : {cells[2], cells[3]}) cell->m_useHold = hold;
    click(*cells[2]);
    click(*cells[2], PointerButton::Left, 2);
    click(*cells[2], PointerButton::Left, 1, 2.0);
    click(*cells[3]);  // empty
  }
  EXPECT_EQ(heard, "click double click click | click double click hold click ");
}

TEST_F(BagTest, CellsTellWhatIsSpecial) {
  struct Case {
    const char* record;
    const char* amount;
    const char* level;
    bool broken, clock, padlock;
  };
  const Case cases[] = {
      {"u16 7169 u8 0 u16 1 u8 0 0 0 0 0 0 255 0", "1", "", false, false, false},
      {"u16 24 u8 7 u16 30 u8 0 0 0 0 0 0 255 1 0 u32 16", "", "+7", false, false, true},
      {"u16 24 u8 0 u16 30 u8 0 0 0 0 0 0 255 1 0 u32 96 i32 60 9", "", "", true, true, false},
      {"u16 6656 u8 0 u16 200 u8 0 0 0 0 0 0 255 0", "200", "", false, false, false},              // a pet
      {"u16 6656 u8 0 u16 200 u8 0 0 0 0 0 0 255 1 0 u32 32 i32 60", "", "", false, true, false},  // a lent one
      {"u16 7184 u8 0 u16 1 u8 0 0 0 0 0 0 255 1 1 u32 4 i64 2000000", "2.000.000", "", false, false, false},
      {"u16 6245 u8 3 u16 1 u8 0 0 0 0 0 0 255 0", "", "", false, false, false},  // a seed
  };
  for (auto& c : cases) {
    game(str("STORAGE_ITEMS u8 1 0 ", c.record, " u8 0 0 0 255 0 0 0 0 0"));
    auto& cell = *cells[0];
    auto visible = [](auto& part) { return part && part->active(); };
    EXPECT_EQ(cell.GetTextTarget(), c.amount) << c.record;
    EXPECT_EQ(cell.m_textID->text, c.level) << c.record;
    EXPECT_EQ(visible(cell.m_TextBroken), c.broken) << c.record;
    EXPECT_EQ(visible(cell.m_ClockIcon), c.clock) << c.record;
    EXPECT_EQ(cell.m_Padlock->object->active(), c.padlock) << c.record;
  }
}

TEST_F(BagTest, ATooltipFollowsThePileUnderTheRestingPointer) {
  auto& tips = make<UIToolTipManager>("tooltip");
  PointerEvent e;
  auto wordsOf = [&](i32 amount) {
    game("STORAGE_ITEMS u8 1 0" + item(7169, amount));
    cells[0]->onPointerEnter(e);
    return tips.Text->text;
  };
  const std::string four = wordsOf(4);
  EXPECT_NE(wordsOf(9), four);
  game("STORAGE_ITEM_UPDATE u8 1 0" + item(7169, 4));
  EXPECT_EQ(tips.Text->text, four);
}

TEST_F(BagTest, AnotherPageIsBoughtAfterAQuestion) {
  make<UIPopUpManager>("popups");
  PopUpData question;
  kPopUp->OnEventRaised.on(&owner, [&](PopUpData d) { question = std::move(d); });
  tabs[1]->OnClickBuy();
  EXPECT_EQ(question.Title.TextId, 1338);
  question.OnAccept();
  EXPECT_EQ(asked(PacketCode::PURCHASE_EXPANSION), (std::vector<Bytes>{{1}}));

  window.Hide();
  window.Show();
  tabs[1]->OnClickBuy();  // again, as the server is slow
  game("STORAGE_EXPANSIONS u8 1 1");
  scene()->inside<UIPopUp>()->Accept();
  EXPECT_EQ(asked(PacketCode::PURCHASE_EXPANSION).size(), 1u) << "the next page was not asked for";
}

TEST_F(StorageTest, AtADeskGoldIsStoredWithoutTheMouse) {
  testAnswers(PacketCode::WAREHOUSE_MONEY_TRANSACTION);
  game("WAREHOUSE_MONEY i64 77");
  auto& window = make<UIWindow>("warehouse");
  window.Show();
  auto& gold = *window.object->find("goldWindow");
  auto field = [&](sv name) { return gold.find(name)->get<InputField>(); };
  auto press = [&](Key k) {
    the<Input>().setKey(k, true);
    frames(1);
    the<Input>().setKey(k, false);
    the<Input>().endFrame();
  };
  for (bool phone : {true, false}) {  // whose keyboard goes, and what it has covered is read first
    Client::current().environment.isMobile = phone;
    gold.setActive(true);
    frames(2);
    EXPECT_EQ(field("depositInputField")->isFocused(), !phone);
    field("withdrawInputField")->set("5"), field("withdrawInputField")->focus();
    press(Key::Return);
    EXPECT_EQ(field("withdrawInputField")->isFocused(), !phone);
    EXPECT_EQ(asked(PacketCode::WAREHOUSE_MONEY_TRANSACTION),
              phone ? std::vector<Bytes>{} : (std::vector<Bytes>{{1, 5, 0, 0, 0, 0, 0, 0, 0}}));
    press(Key::Escape), press(Key::Escape);
    EXPECT_FALSE(gold.active());
  }
  for (sv typedSince : {"70", ""}) {
    field("withdrawInputField")->set("5");
    gold.find("withdraw")->get<Button>()->onClick.raise();
    if (!typedSince.empty()) field("withdrawInputField")->set(std::string(typedSince));
    game("WAREHOUSE_MONEY_TRANSACTION u8 0");
    EXPECT_EQ(field("withdrawInputField")->text, typedSince);
  }
}

TEST_F(StorageTest, ARowNamesWhatOneMayGet) {
  auto& row = make<UiDropListItem>("drop-row");
  game("STORAGE_ITEM_UPDATE u8 1 3" + item(24));
  row.SetData(bag.GetItem(3));
  EXPECT_EQ(row._slot->GetItem(), bag.GetItem(3));
  EXPECT_EQ(row._infoText->text, LanguageManager::GetText(LanguageFile::ItemName, 24));
  row.SetData(nullptr);
  EXPECT_FALSE(row._slot->IsAssigned());
}

TEST_F(StorageTest, CurrenciesFollowTheLanguageBeforeTheirListWasEverSeen) {
  auto& money = make<UICurrencyList>("money-list");
  money.Fill({{CURRENCY_TYPE::ZEN, 5, 0}});
  LanguageManager::AddLanguage("spanish");
  LanguageManager::ChangeLanguage("Spanish", false);
  money.OnClickCurrencies();
  EXPECT_EQ(money.object->inside<UIInventoryCurrencyItem>()->_nameText->shown(), "Oro");
}
