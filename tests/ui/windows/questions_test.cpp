// A question about one of several things ends when another one is chosen, also in the very frame of the "Yes": nothing is sent,
// and the first thing is free. Once that is chosen again, it is what the answer is about.
#include "activities/windows/special_events.h"
#include "character/training_channels.h"
#include "data/defines.h"
#include "items/windows/common_item_info.h"
#include "login/channels.h"
#include "market/windows/character_market.h"
#include "social/channels.h"
#include "tests/upgrade/fixture.h"
#include "ui/kit_controls.h"
#include "ui/list.h"
#include "ui/number_input.h"
#include "ui/world_events.h"
#include "upgrade/item_upgrade.h"
#include "upgrade/windows/pentagram_rows.h"
#include "upgrade/windows/pet_trainer.h"
#include "upgrade/windows/socket_rows.h"

using enum PacketCode;

namespace {
struct QuestionTest;
struct Asked {
  const char* name;
  std::vector<const char*> windows;  // the first one asks
  std::vector<std::string> told;     // by the server, as it opens
  void (*choose)(QuestionTest&, i32 which);
  const char* ask;  // what its button does
  PacketCode code;
  Bytes request;           // its beginning, about the first thing
  const char* title = "";  // what names the first thing; empty: the question does
};

struct QuestionTest : UpgradeTest, testing::WithParamInterface<Asked> {
  UIWindow* window = nullptr;
  std::map<std::pair<u8, i32>, UIItemSlot*> cells;

  QuestionTest() {
    the<GameDefines>().NameLenghtMin = 3, the<GameDefines>().NameLenghtMax = 10;
    for (auto code : {CHARACTER_ACTION_HOUSE_INFO_REQUEST, CHARACTER_AUCTION_HOUSE_OPEN, EVENT_DATA, EVENT_SELECT,
                      EVENT_UPDATE_DATA, IN_GAME_SHOP_OPEN, SKILL_UPGRADE_INFORMATION, SPECIAL_REWARD_LIST})
      testAnswers(code);
    ListActionChannelSO::find("Events/CaptchaEvent")->OnEventRaised.on(&owner, [](auto actions) { actions[0](); });
  }
  UIItemSlot* cell(u8 storage, i32 slot, SharedItem item = nullptr) {  // as lists and bags show a thing
    auto*& c = cells[{storage, slot}];
    if (!c) c = &make<UIItemSlot>("item-slot");
    c->Assign(item ? item : StorageManager::GetItem(storage, slot, true));
    c->m_SlotGroup = storage, c->RealSlot = slot;
    return c;
  }
  void press(sv operation) {
    std::vector<Component*> all;
    window->object->all(all);
    for (auto* c : all)
      if (auto* op = c->info->op(operation)) return op->call(*op, c, nullptr);
    FAIL() << "nothing does " << operation;
  }
  template <class T>
  T& nth(sv name, i32 n) {
    frames(2);  // lists make their rows
    std::vector<T*> all;
    at(*window, name).all(all);
    return *all.at(size_t(n));
  }
  void type(sv field, const std::string& text) { at(*window, field).get<InputField>()->set(text); }
  void agree() {
    auto* question = questions().back();
    if (question->_checkbox) question->_checkbox->set(true);
    question->Accept();
  }
};

template <const auto& channel>
void pick(QuestionTest& t, i32 which) {
  channel->RaiseEvent(t.cell(StorageType::Inventory, 4 + which));
}
template <const auto& channel>
void choose(QuestionTest&, i32 which) {
  channel->RaiseEvent(4 + which);
}
const ChannelName<ItemEventChannelSO> kPet{"Fyrl/FyrlSelectEvent"};
const ChannelName<IntEventChannelSO> kRecipe{"Tesseract/SelectEntryEvent"};

std::string two(const std::string& first, const std::string& second) {  // in the bag
  return str("STORAGE_ITEMS u8 1 u8 4", first, " u8 5", second);
}
std::string blade(i32 level) {  // can be destroyed, taken apart, and changed for good
  return QuestionTest::flagged(24, level, 1 << 14 | 1 << 11 | QuestionTest::tabs({UIItemUpgradeTab::MYSTERIOUS_STONE}));
}
std::string pentagram(const char* gems) {
  return str(" u16 6344 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 ", gems, " 0 0 0 255 0 0 3 0 0");
}
const std::string kBlades = two(blade(7), blade(0));
const std::string kMount = " u16 7036 u8 3 u16 255 u8 0 0 0 0 0 0 255 0 0 5 0 0 0 255 0 0 0 0 0";

const Asked kAll[] = {
    {"DestroyItem", {"item-info"}, {kBlades}, pick<kItemInfo>, "HandleClickDestroy", ITEM_DESTROY, {1, 4}, "Splinter Blade +7"},
    {"TakeItemApart",
     {"item-info"},
     {kBlades},
     pick<kItemInfo>,
     "HandleClickDisassembleAccept",
     ITEM_DISASSEMBLE,
     {1, 4, 1},
     "Splinter Blade +7"},
    {"ReleasePet",
     {"pet-info"},
     {"STORAGE_ITEM_UPDATE u8 3 4" + StorageTest::item(8192, 60), "STORAGE_ITEM_UPDATE u8 3 5" + StorageTest::item(8193, 60)},
     [](QuestionTest& t, i32 which) { kPet->RaiseEvent(t.cell(StorageType::Fyrl, 4 + which)); },
     "OnClickDestroy",
     PET_DESTROY,
     {4},
     "Marsh Fox"},
    {"UpgradeItem",
     {"item-upgrade"},
     {kBlades},
     [](QuestionTest& t, i32 which) {
       pick<kItemUpgrade>(t, which);
       t.game("ITEM_MYS_UPGRADE_REQUIREMENTS u8 60 i32 7 u8 0");
     },
     "HandleClickUpgrade",
     ITEM_MYS_UPGRADE,
     {1, 4},
     "Splinter Blade +7"},
    {"RaiseMount",
     {"pet-trainer"},
     {two(kMount, kMount), "PET_TRAINER_OPEN u8 0 1 u16 7036 u8 3 0 i64 900 u8 60 i32 20 u8 0 1 u16 7037 u8 0 0"},
     [](QuestionTest& t, i32 which) {
       if (t.questions().empty()) kTrainerEntry->RaiseEvent(-1);
       choose<kMountSelect>(t, which);
     },
     "HandleClickUpgrade",
     PET_TRAINER_UPGRADE,
     {4},
     "Lantern Mule"},
    {"MakeByRecipe",
     {"tesseract"},
     {"TESSERACT_OPEN", "TESSERACT_CREATE_SECTION u8 2 u32 4 u16 7181 u32 5 u16 7182"},
     [](QuestionTest& t, i32 which) {
       choose<kRecipe>(t, which);
       t.game(str("TESSERACT_CREATE_REQUIREMENTS", StorageTest::item(u16(7181 + which)),
                  " u8 0 i64 300 u8 50 0 i32 5 u8 0 0 0 i32 9"));
     },
     "HandleClickCreate",
     TESSERACT_CREATE,
     {4, 0, 0, 0},
     "Dusk Stone"},
    {"TakeGemOut",
     {"pentagram"},
     {two(pentagram("2 0 1 1 2 4 1 1 1 2 4"), StorageTest::item(24))},
     [](QuestionTest& t, i32 which) {
       if (t.cells.empty()) pick<kItemPentagram>(t, 0);
       t.nth<UIPentagramQuelt>("window", which)._toggle->set(true);
     },
     "HandleClickRemoveQuelt",
     PENTAGRAM_REMOVE_QUELT,
     {1, 4, 0},
     "Ember Gem"},
    {"BuyOnMarket",
     {"auction-item-info"},
     {},
     [](QuestionTest& t, i32 which) {
       auto thing = std::make_shared<Item>(which ? 3 : 24);
       thing->AuctionHouseId = u32(4 + which);
       kAuctionItemInfo->RaiseEvent(t.cell(StorageType::AuctionHouseBuy, which, thing));
     },
     "HandleClickBuy",
     AUCTION_HOUSE_BUY,
     {4, 0, 0, 0},
     "Splinter Blade"},
    {"BuyCharacter",
     {"character-info", "character-market"},
     {},
     [](QuestionTest&, i32 which) { kCharacterInfo->RaiseEvent({.Id = u32(4 + which), .charName = "Corin"}); },
     "OnClickButtonBuy",
     CHARACTER_AUCTION_HOUSE_BUY,
     {4, 0, 0, 0}},
    {"SellCharacter",
     {"character-market"},
     {"CHARACTER_AUCTION_HOUSE_OPEN u8 0 i32 400 1 i64 9000 u16 7183 i32 10 3600 0 i64 86400"},
     [](QuestionTest& t, i32 which) {
       t.at(*t.window, "sellTab").get<Toggle>()->set(true);
       t.at(*t.window, "priceInput").get<UINumberInput>()->SetValue(4 + which, true, false);
     },
     "HandleClickSell",
     CHARACTER_AUCTION_HOUSE_SELL,
     {0, 4},
     "4 Gold"},
    {"BuyPackage",
     {"in-game-shop"},
     {"IN_GAME_SHOP_LIST u8 0 0 u16 2 i32 1 3 u32 4 u16 7288 i32 50 u16 25 0 str Box str \"\" u8 0 "
      "u32 5 u16 7288 i32 50 u16 25 0 str Crate str \"\" u8 0"},
     [](QuestionTest&, i32 which) { kShopPackage->RaiseEvent(u32(4 + which)); },
     "HandleClickPackagePurchase",
     IN_GAME_SHOP_BUY,
     {4, 0, 0, 0}},
    {"BuyEffect",
     {"cosmetics"},
     {"VISUAL_EFFECT_LIST u8 0 u16 1 i32 40 u8 0 0 u16 2 i32 60 u8 0"},
     [](QuestionTest& t, i32 which) { t.nth<Toggle>("scrollRect", which).set(true); },
     "HandleClickUnlock",
     VISUAL_EFFECT_PURCHASE,
     {0, 1, 0},
     "Fireflies"},
    {"RaiseSkill",
     {"skill-upgrade"},
     {},
     [](QuestionTest&, i32 which) { kSkillUpgradeSelect->RaiseEvent(u16(41 + which)); },
     "HandleClickUpgrade",
     SKILL_UPGRADE,
     {41, 0},
     "Turnabout"},
    {"ChangeClass",
     {"change-class"},
     {"CHARACTER_CREATE_LIST u8 3 1 4 5", two(StorageTest::item(7223), StorageTest::item(7223))},
     [](QuestionTest& t, i32 which) {
       choose<kChangeClassOpen>(t, 0);
       auto* name = t.at(*t.window, "nameText").get<Text>();
       while (name->text != DatabaseManager::GetCharacterName(4 + which)) t.nth<Button>("body", 1).click();
     },
     "HandleClickOk",
     CHANGE_CLASS,
     {4, 4}},
    {"EnterEvent",
     {"event-entry"},
     {"EVENT_DATA u8 0 4 2 u8 4 i64 0 bool true u8 5 i64 0 bool true"},
     [](QuestionTest& t, i32 which) {
       t.nth<Toggle>("eventList", which).set(true);
       t.game(str("EVENT_SELECT u8 0 ", 4 + which, " bool true false i32 3 3", StorageTest::item(7398),
                  " i32 1 4 4 1 bool false u8 0 0 0 1"));
     },
     "OnClickEnter",
     EVENT_ENTER,
     {0, 4},
     "Last One Standing"},
    {"ExchangeForReward",
     {"special-event-purchase", "special-events"},
     {},
     [](QuestionTest&, i32 which) {
       auto reward = std::make_shared<SpecialRewardItemData>();
       reward->Id = u32(4 + which), reward->Item = Item(which ? 3 : 24);
       the<SpecialEventNews>().OnReward.raise(reward);
     },
     "HandleClickPurchase",
     SPECIAL_REWARD_EXCHANGE,
     {0, 0, 0, 0, 4},
     "Splinter Blade"},
    {"NewName",
     {"change-name"},
     {},
     [](QuestionTest& t, i32 which) {
       for (auto* field : {"nameInput", "nameConfirmInput"}) t.type(field, which ? "Sorrel" : "Linnet");
     },
     "OnClickChange",
     CHANGE_NAME,
     {'L', 'i', 'n', 'n', 'e', 't', 0},
     "Linnet"},
    {"GiveCharacterAway",
     {"character-transfer"},
     {},
     [](QuestionTest& t, i32 which) { t.type("account", str(4 + which)); },
     "OnClickTransfer",
     CHARACTER_TRANSFER,
     {4, 0, 0, 0},
     "4"},
    {"WriteMail",
     {"mail-write"},
     {},
     [](QuestionTest& t, i32 which) {
       for (auto* field : {"toInput", "subjectInput", "messageInput"}) t.type(field, which ? "Sorrel" : "Linnet");
     },
     "OnClickSend",
     MAIL_SEND,
     {'L', 'i'}},
};
}  // namespace

TEST_P(QuestionTest, EndsWhenAnotherOneIsChosen) {
  const Asked& c = GetParam();
  testAnswers(c.code);
  the<CharacterManager>().SetClass(1 << 4 | 7);
  character(1, 900, "9000 9000 9000 9000 9000");
  stand(10, 10);
  for (auto* name : c.windows) {
    auto& w = make<UIWindow>(name);
    if (!window) window = &w;
    frames(2);
    the<WorldEvents>().OnSafeZone.raise(true, 0);
    w.Show();
  }
  for (auto& line : c.told) game(line);
  auto ask = [&] {
    c.choose(*this, 0);
    press(c.ask);
    ASSERT_EQ(questions().size(), 1u);
  };
  ASSERT_NO_FATAL_FAILURE(ask());
  EXPECT_NE(questions()[0]->_titleText->shown().find(c.title), std::string::npos) << questions()[0]->_titleText->shown();
  for (auto& line : c.told)  // a list that is filled anew ends no question; the bag or the whole window does
    if (!line.starts_with("STORAGE") && line.find("_OPEN ") == line.npos) game(line);
  frames(2);
  ASSERT_EQ(questions().size(), 1u);
  c.choose(*this, 1);
  frames(1);
  EXPECT_TRUE(questions().empty());
  EXPECT_FALSE(StorageManager::IsBusy(StorageType::Inventory, 4));

  ASSERT_NO_FATAL_FAILURE(ask());
  c.choose(*this, 1);
  if (!questions().empty()) agree();
  EXPECT_TRUE(questions().empty());
  EXPECT_EQ(sent(c.code), 0u);

  ASSERT_NO_FATAL_FAILURE(ask());
  while (!questions().empty()) agree();
  Bytes request = last(c.code);
  request.resize(std::min(request.size(), c.request.size()));
  EXPECT_EQ(request, c.request);
}
INSTANTIATE_TEST_SUITE_P(Windows, QuestionTest, testing::ValuesIn(kAll), [](auto& c) { return std::string(c.param.name); });
