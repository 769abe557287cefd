// The windows in which the player picks kinds of items, or one of his own for a recipe.
#include "items/chosen_item.h"
#include "items/item_filter.h"
#include "items/item_requirement.h"
#include "tests/items/fixture.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/window.h"

namespace {
const ChannelName<ListIntChannelSO> kFinished{"Test/FilterFinishEvent"};
void click(UIWindow& w, sv name) { w.object->find(name)->get<Button>()->click(); }
std::string words(UIWindow& w, sv name) {
  std::string all;
  std::vector<Text*> texts;
  w.object->find(name)->all(texts);
  for (auto* t : texts) all += t->text + "|";
  return all;
}
}  // namespace

TEST_F(StorageTest, KindsOfItemsAreFoundByName) {
  auto& window = make<UIWindow>("item-filter");
  std::vector<std::vector<i32>> picked;
  kFinished->OnEventRaised.on(&owner, [&](std::vector<i32> ids) { picked.push_back(std::move(ids)); });
  game("CURRENCY_LIST u8 1 u16 7183 i64 500 0");
  // Blades, gold, and a pet of the pet store; 10 is not on offer
  kItemFilter->RaiseEvent({{3, 60, 24, 7183, 8192}, {24}, kFinished.get(), 2});
  frames(2);
  window.object->find("inputField")->get<InputField>()->set("BLADE");
  click(window, "searchButton");
  frames(2);
  EXPECT_EQ(words(window, "scrollRect"), "Ferryman's Blade|Splinter Blade|Vigil Blade|");

  auto choose = [&](int row) {
    std::vector<Button*> rows;
    window.object->find("scrollRect")->all(rows);
    rows.at(size_t(row))->click();
    frames(2);
  };
  choose(1);  // is chosen already
  choose(0);
  EXPECT_EQ(words(window, "currentScrollRect"), "Splinter Blade|Ferryman's Blade|");
  choose(2);  // there are as many as there should be
  EXPECT_EQ(words(window, "currentCountText"), "2 / 2|");
  click(window, "addButton");
  EXPECT_EQ(words(window, "currentCountText"), "2 / 2|");
  click(window, "saveButton");
  EXPECT_EQ(picked, (std::vector<std::vector<i32>>{{24, 3}}));
}

TEST_F(StorageTest, AThingIsPickedForARecipe) {
  auto& window = make<UIWindow>("item-requirement");
  std::vector<ItemRequirementRequest::Choice> chosen;
  auto select = [&] { return window.object->find("buttonSelect")->get<CanvasGroup>()->interactable; };
  game("STORAGE_ITEMS u8 0 4" + item(24));
  game("STORAGE_ITEMS u8 1 6" + item(25));
  kItemRequirement->RaiseEvent({.MixId = 300, .Material = 2, .OnSelect = [&](auto& c) { chosen.push_back(c); }});
  EXPECT_EQ(asked(PacketCode::ITEM_REQUIREMENT_LIST), (std::vector<Bytes>{{0, 44, 1, 2}}));
  game(
      "ITEM_REQUIREMENT_LIST u8 0 i32 3 u8 5 u16 1 u8 1 i32 1 u8 1 u8 0 u16 7184 u8 0 i32 3 u8 0 u8 0 u16 24 u8 7 i32 1 u8 15 "
      "i32 2 u8 0 4" +
      item(24) + " u8 1 6" + item(25));
  frames(2);
  const std::string asksFor = words(window, "requirementsText");
  EXPECT_NE(asksFor.find("Riverstone"), std::string::npos);
  EXPECT_NE(asksFor.find("+7"), std::string::npos);
  std::vector<Toggle*> rows;
  window.object->find("itemsScrollRect")->all(rows);
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_FALSE(select());
  rows[0]->set(true);
  rows[1]->set(true);
  EXPECT_FALSE(rows[0]->isOn);
  EXPECT_TRUE(select());
  rows[1]->set(false);
  EXPECT_FALSE(select());
  rows[0]->set(true);
  click(window, "buttonSelect");
  EXPECT_EQ(asked(PacketCode::ITEM_REQUIREMENT_SELECT), (std::vector<Bytes>{{0, 44, 1, 2, 0, 4}}));
  game("ITEM_REQUIREMENT_SELECT u8 2");
  EXPECT_TRUE(window.IsOpen());
  game("ITEM_REQUIREMENT_SELECT u8 0 0 0 4" + item(24) + " u8 35 u16 300 u8 2");
  EXPECT_FALSE(window.IsOpen());
  ASSERT_EQ(chosen.size(), 1u);
  EXPECT_EQ(chosen[0].Item->Id, 24);
  EXPECT_EQ(chosen[0].Value, 35);
}

TEST_F(StorageTest, WhatWasPickedForOnePlaceIsNotGivenForAnother) {
  auto& window = make<UIWindow>("item-requirement");
  testAnswers(PacketCode::ITEM_REQUIREMENT_LIST);
  auto things = [&] {
    frames(2);
    std::vector<Toggle*> rows;
    window.object->find("itemsScrollRect")->all(rows);
    return rows;
  };
  const std::string answer = "ITEM_REQUIREMENT_LIST u8 0 i32 0 1 u8 1 6" + item(25);
  game("STORAGE_ITEMS u8 1 6" + item(25));
  for (u8 place : {2, 3}) {
    kItemRequirement->RaiseEvent({.MixId = 300, .Material = place, .OnSelect = [](auto&) {}});
    EXPECT_EQ(things().size(), 0u);
    EXPECT_FALSE(window.object->find("buttonSelect")->get<CanvasGroup>()->interactable);
    game(answer);
    things().at(0)->set(true);
  }
  game("ITEM_REQUIREMENT_SELECT u8 0 0 1 6" + item(25) + " u8 0 u16 300 u8 2");
  EXPECT_TRUE(window.IsOpen()) << "for the next place";
}

TEST_F(StorageTest, AThingInAClosedWarehouseIsPickedToo) {
  auto& window = make<UIWindow>("item-requirement");
  testAnswers(PacketCode::ITEM_REQUIREMENT_SELECT);
  kItemRequirement->RaiseEvent({.MixId = 300, .Material = 2, .OnSelect = [](auto&) {}});
  game("ITEM_REQUIREMENT_LIST u8 0 i32 0 2 u8 2 4" + item(24) + " u8 2 5" + item(25));
  frames(2);
  std::vector<Toggle*> rows;
  window.object->find("itemsScrollRect")->all(rows);
  rows.at(0)->set(true);
  click(window, "buttonSelect");
  EXPECT_EQ(asked(PacketCode::ITEM_REQUIREMENT_SELECT), (std::vector<Bytes>{{0, 44, 1, 2, 2, 4}}));

  const ChosenItem kept(StorageType::Warehouse, 4, std::make_shared<Item>(u16(24)));
  game("STORAGE_ITEMS u8 2 4" + item(24));  // it has been opened
  EXPECT_TRUE(kept);
  EXPECT_EQ(kept.GetItem(), chest.GetItem(4));
  game("STORAGE_ITEM_REMOVE u8 2 4");
  EXPECT_FALSE(kept);
}
