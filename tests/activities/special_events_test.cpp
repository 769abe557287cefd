#include "activities/windows/special_events.h"
#include "realm/realm.h"
#include "tests/activities/fixture.h"
#include "ui/kit_controls.h"
#include "ui/list.h"

struct SpecialEventsTest : ActivityTest {
  UIWindow* window = nullptr;
  UIWindow* purchase = nullptr;
  UIWindow* picker = nullptr;
  const ChannelName<UintEventChannelSO> select{"SpecialEvents/SelectPrizeEvent"};
  const ChannelName<IntEventChannelSO> section{"SpecialEvents/SelectSectionEvent"};

  void open(bool realmAnswers = false) {
    if (!realmAnswers)
      listen({PacketCode::SPECIAL_REWARD_LIST, PacketCode::SPECIAL_REWARD_ITEMS, PacketCode::SPECIAL_REWARD_EXCHANGE,
              PacketCode::SPECIAL_REWARD_CLOSE});
    window = &make<UIWindow>("special-events");
    purchase = &make<UIWindow>("special-event-purchase");
    picker = &make<UIWindow>("special-event-options");
    window->Show();
  }
  void accept() {
    ASSERT_FALSE(dialogs.empty());
    std::exchange(dialogs, {}).back().OnAccept();
  }
  std::vector<CanvasGroup*> tiles() {
    std::vector<CanvasGroup*> all;
    for (auto* tile : at(*window, "prizeContent").children())
      if (tile->active()) all.push_back(tile->get<CanvasGroup>());
    return all;
  }
  std::vector<UI::UISwitchSelect*> rows() {
    std::vector<UI::UISwitchSelect*> all;
    at(*picker, "rows").all(all);
    return all;
  }
  std::string places() {
    std::string all;
    for (auto* row : rows()) all += str(row->selectedOptionIndex(), " ");
    return all;
  }
  static std::string reward(u32 id, u32 flags, const std::string& fields = "") {
    return str(" u32 ", id, item(7281), " u8 1 0 u32 ", flags, fields);
  }
};

TEST_F(SpecialEventsTest, PagesOfRewardsTellWhatCanBeHad) {
  open();
  game("SPECIAL_REWARD_LIST u8 2 u32 5 str Fair i32 600 u32 0");
  EXPECT_EQ(asked(PacketCode::SPECIAL_REWARD_ITEMS), (std::vector<Bytes>{{5, 0, 0, 0}}));
  struct {
    std::string reward;
    bool now, later;  // usable; likewise a minute later
  } cases[] = {
      {reward(1, 1, " i32 20"), true, true},
      {reward(2, 16, " i32 1 2"), true, true},
      {reward(3, 16, " i32 2 2"), false, false},
      {reward(4, 16 | 32, " i32 2 2 30"), false, true},
      {reward(5, 8, " i32 30"), true, false},
      {reward(6, 8 | 16 | 32, " i32 10 2 2 30"), false, false},  // gone by the time it could be had again
      {reward(7, 4, " u32 6 str Hunt"), true, true},
      {reward(8, 0), true, true},
      {reward(9, 0), true, true},
  };
  std::string all;
  for (auto& c : cases) all = c.reward + all;
  game("SPECIAL_REWARD_ITEMS u32 5 i32 1200 u16 7183 u8 9" + all);
  ASSERT_EQ(tiles().size(), 8u);
  for (size_t i = 0; i < 8; ++i) EXPECT_EQ(tiles()[i]->interactable, cases[i].now) << i;
  frames(61, 1);
  for (size_t i = 0; i < 8; ++i) EXPECT_EQ(tiles()[i]->interactable, cases[i].later) << i;
  EXPECT_NE(shown(at(*window, "pointsText")).find("x1.200"), std::string::npos);
  click(*window, "nextButton");
  EXPECT_EQ(tiles().size(), 1u);

  section->RaiseEvent(0);  // what was taken here is gone, and with it the second page
  game("SPECIAL_REWARD_ITEMS u32 0 u8 9" + all);
  click(*window, "nextButton");
  game("SPECIAL_REWARD_EXCHANGE u8 0 u32 0 3");
  EXPECT_EQ(tiles().size(), 8u);
  game("SPECIAL_REWARD_EXCHANGE u8 2");
  EXPECT_EQ(told(), "1652 2428 ");
}

TEST_F(SpecialEventsTest, AQuestionStaysWithItsReward) {
  open();
  game("SPECIAL_REWARD_LIST u8 1 u32 5 str Fair i32 0");
  game("SPECIAL_REWARD_ITEMS u32 5 i32 9 u16 7183 u8 2" + reward(1, 0) + reward(2, 0));
  select->RaiseEvent(1);
  click(*purchase, "exchange");
  select->RaiseEvent(2);
  accept();
  EXPECT_EQ(asked(PacketCode::SPECIAL_REWARD_EXCHANGE), (std::vector<Bytes>{{5, 0, 0, 0, 1, 0, 0, 0, 0}}));
  EXPECT_FALSE(purchase->IsOpen());
}

TEST_F(SpecialEventsTest, WhatIsConfirmedOnASlowServerIsExchanged) {
  open();
  game("SPECIAL_REWARD_LIST u8 1 u32 5 str Fair i32 0");
  game("SPECIAL_REWARD_ITEMS u32 5 i32 9 u16 7183 u8 2" + reward(1, 0) + reward(2, 0));
  for (u8 id : {1, 2, 2}) {
    select->RaiseEvent(id);
    click(*purchase, "exchange");
    accept();
  }
  EXPECT_EQ(asked(PacketCode::SPECIAL_REWARD_EXCHANGE),
            (std::vector<Bytes>{{5, 0, 0, 0, 1, 0, 0, 0, 0}, {5, 0, 0, 0, 2, 0, 0, 0, 0}, {5, 0, 0, 0, 2, 0, 0, 0, 0}}));
}

TEST_F(SpecialEventsTest, AThingThatIsChosenHasNoPriceForTheRepairOfTheOther) {
  open();
  game("SPECIAL_REWARD_LIST u8 1 u32 5 str Fair i32 0");
  OutPacket rewards = ParsePacket(
      "SPECIAL_REWARD_ITEMS u32 5 i32 9 u16 7183 u8 1 u32 1 u16 24 u8 0 u16 20 u8 0 0 0 0 0 0 255 1 0 u32 128 u16 7183 i64 900 "
      "u8 0 0 0 255 0 0 0 0 0 1 0 u32 2",
      true);
  InPacket in(rewards.Code(), rewards.AddString(R"({"items":[3]})").Payload());
  PacketReceiver::ReceivePacket(in);
  select->RaiseEvent(1);
  EXPECT_NE(shown(*purchase->object).find("Repair costs 900"), std::string::npos);
  click(*purchase, "item");
  click(*purchase, "takeItem");
  EXPECT_EQ(shown(*purchase->object).find("Repair costs"), std::string::npos);
}

TEST_F(SpecialEventsTest, NoTwoOptionsOfAGroupAreTheSame) {
  open();
  Item sword(24);
  sword.excellent = 2;
  struct {
    StoredItem build;
    std::string before, after;  // the second row was stepped on
  } cases[] = {
      {{.excellent_options = 3}, "0 1 2 ", "0 3 2 "},
      {{.harmony_options = {0, 0, 0, 0}}, "0 1 2 -1 ", "0 1 2 -1 "},  // three choices for four
      {{.elemental_attribute = -1, .excellent_options = 1}, "0 0 ", "0 1 "},
      {{.quelt_options = {1}}, "", ""},
  };
  for (auto& c : cases) {
    the<SpecialEventNews>().OnBuildOptions.raise(SpecialEventOptionSelectData{sword, c.build});
    EXPECT_EQ(places(), c.before);
    if (rows().size() > 1) rows()[1]->OnNextButtonClick();
    EXPECT_EQ(places(), c.after);
  }
}

TEST_F(SpecialEventsTest, TheRealmGivesWhatWasChosen) {
  OutPacket(PacketCode::CHARACTER_SELECT).AddUInt32(account.characters[0].id).Send();
  OutPacket(PacketCode::LOADED_WORLD_SCENE).Send();
  sent(PacketCode::CHARACTER_SELECT);
  settle();
  open(true);
  settle();
  EXPECT_EQ(tiles().size(), 3u);
  section->RaiseEvent(2);
  settle();
  struct {
    u32 reward;
    u16 item;
    std::function<size_t(const Item&)> options;  // how many of its options came
    size_t wanted;
  } cases[] = {
      {4, 512, [](const Item& i) { return i.HarmonyEnhanced.size() + size_t(std::popcount(i.excellent)); }, 4},
      {5, 6144, [](const Item& i) { return i.WingsGradedOptions.size() + i.WingsElementalOptions.size(); }, 5},
      {6, 7106, [](const Item& i) { return i.EarringOptions.size(); }, 2},
      {8, 6344, [](const Item& i) { return size_t(i.ElementalAttribute); }, 1},
  };
  for (auto& c : cases) {
    select->RaiseEvent(c.reward);
    if (at(*purchase, "item").get<CanvasGroup>()->interactable) {
      click(*purchase, "item");
      at(*purchase, "itemSelectSwitch").get<UI::UISwitchSelect>()->OnNextButtonClick();
      click(*purchase, "takeItem");
    }
    click(*purchase, "options");
    click(*picker, "accept");
    click(*purchase, "exchange");
    accept();
    settle();
    EXPECT_EQ(told(), "1652 ") << c.reward;
    size_t most = 0;  // there may have been another one
    for (i32 slot = 0; slot < 60; ++slot)
      if (auto thing = bag.GetItem(slot); thing && thing->Id == c.item) most = std::max(most, c.options(*thing));
    EXPECT_EQ(most, c.wanted) << c.reward;
  }
  select->RaiseEvent(10);
  click(*purchase, "exchange");
  accept();
  settle();
  EXPECT_EQ(told(), "2428 ");
}
