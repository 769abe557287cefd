#include "engine/platform/input.h"
#include "items/windows/common_item_info.h"
#include "tests/items/fixture.h"
#include "ui/number_input.h"
#include "ui/popup.h"

struct ItemInfoTest : StorageTest {
  UICommonItemInfo& info = make<UICommonItemInfo>("item-info");
  UIItemSlot& picked = make<UIItemSlot>("item-slot");
  ItemInfoTest() { character(1, 900, "9000 9000 9000 9000 9000"); }

  // Flags are those of ItemChainedFlag, as one word.
  static std::string flagged(u16 id, i32 amount, u32 flags, const std::string& more = "") {
    return str(" u16 ", id, " u8 0 u16 ", amount, " u8 0 0 0 0 0 0 255 1 0 u32 ", flags, more, " u8 0 0 0 255 0 0 0 0 0");
  }
  void pick(u8 storage, i32 slot) {
    picked.Assign(StorageManager::GetItem(storage, slot, false));
    picked.m_SlotGroup = storage, picked.RealSlot = slot;
    kItemInfo->RaiseEvent(&picked);
  }
  std::string buttons() const {
    std::string all;
    for (size_t i = 0; i < info._buttons.size(); ++i)
      if (info._buttons[i]->active()) all += str(i, " ");
    return all + (info._buttonsLeft[0]->active() ? "destroy" : "");
  }
  void press(sv name) {  // an operation of the window, as its buttons do
    auto* op = info.info->op(name);
    ASSERT_TRUE(op) << name;
    op->call(*op, &info, nullptr);
  }
};

TEST_F(ItemInfoTest, ButtonsFitTheItemAndItsPlace) {
  struct Case {
    u8 storage;
    std::string item;
    const char* buttons;
  };
  const u32 drop = 4, repair = 128, usable = 512, several = 8192, upgrade = 32768, broken = 64, destroyed = 16384, apart = 2048;
  const std::string price = " u16 7183 i64 20";
  const Case cases[] = {
      {1, flagged(3, 20, drop | repair | upgrade | apart, price), "0 2 3 7 10 "},
      {0, flagged(3, 20, drop | repair | upgrade | apart, price), "1 2 3 "},
      {1, flagged(7169, 5, usable | several | drop | destroyed), "4 5 7 11 destroy"},
      {1, flagged(7169, 1, usable | several), "5 11 "},  // nothing to split
      {1, flagged(3, 20, broken, " i32 60"), "0 8 "},
      {1, flagged(3, 20, broken, " i32 0"), "0 "},
      {1, " u16 8192 u8 0 u16 255 u8 0 0 0 0 0 0 255 1 0 u32 4 i32 0 u8 0 0 0 255 0 0 0 0 0", "7 12 "},  // a pet
      {2, flagged(7169, 5, usable | drop), ""},  // no place of this window
  };
  for (auto& c : cases) {
    game(str("STORAGE_ITEMS u8 ", i32(c.storage), " u8 4", c.item));
    pick(c.storage, 4);
    EXPECT_TRUE(info._window->IsOpen());
    EXPECT_EQ(buttons(), c.buttons) << c.item;
  }
}

TEST_F(ItemInfoTest, FollowsTheSlotItCameFrom) {
  game("STORAGE_ITEMS u8 1 u8 4" + flagged(7169, 5, 512) + " u8 5" + flagged(7169, 9, 512));
  pick(1, 4);
  game("STORAGE_ITEM_UPDATE u8 1 5" + flagged(7169, 8, 512));
  EXPECT_EQ(info._slot->GetItem()->durability, 5);
  bag.SetBusy(4, true);
  EXPECT_TRUE(info._slot->IsBusy());
  game("STORAGE_ITEM_UPDATE u8 1 4" + flagged(7169, 1, 512));
  EXPECT_EQ(buttons(), "5 ");
  game("STORAGE_ITEM_UPDATE u8 1 4" + flagged(3, 20, 4));  // something else lies there now
  EXPECT_EQ(buttons(), "0 7 ");
  game("STORAGE_ITEM_REMOVE u8 1 4");
  EXPECT_FALSE(info._window->IsOpen());
}

TEST_F(ItemInfoTest, WhatCantBeTakenOffSaysWhy) {
  make<UIPopUpManager>("popups");
  i32 told = 0;
  kPopUp->OnEventRaised.on(&owner, [&](PopUpData d) { told = d.Content.TextId; });
  game("STORAGE_ITEMS u8 0 u8 0" + item(3));
  std::string full = "STORAGE_ITEMS u8 1";
  for (i32 slot = 0; slot < 30; ++slot) full += str(" u8 ", slot, item(24));
  game(full);
  pick(0, 0);
  press("HandleClickUnequip");
  EXPECT_EQ(told, 349);
  EXPECT_TRUE(info._window->IsOpen());
  game("STORAGE_ITEM_REMOVE u8 1 7");
  press("HandleClickUnequip");
  EXPECT_EQ(asked(PacketCode::STORAGE_ITEM_MOVE), (std::vector<Bytes>{{0, 0, 1, 7}}));
  EXPECT_FALSE(info._window->IsOpen());
}

TEST_F(ItemInfoTest, APartOfAPileIsAskedForOnce) {
  testAnswers(PacketCode::ITEM_SPLIT);
  game("STORAGE_ITEMS u8 1 u8 4" + flagged(7169, 5, 512));
  pick(1, 4);
  press("HandleClickSplit");
  auto* amount = info.object->inside<UINumberInput>();
  ASSERT_TRUE(amount);
  auto& ok = *info.object->find("splitWindow")->find("confirm")->get<Button>();
  amount->_numberInput->set("5");  // all of it is no part
  ok.click();
  EXPECT_EQ(asked(PacketCode::ITEM_SPLIT), std::vector<Bytes>{});
  amount->_numberInput->set("4");
  ok.click();
  ok.click();  // busy by now
  game("ITEM_SPLIT u8 0 1 4");
  ok.click();  // the second tap of the same touch
  EXPECT_EQ(asked(PacketCode::ITEM_SPLIT), (std::vector<Bytes>{{1, 4, 4, 0}}));
  pass(0.5);
  ok.click();
  EXPECT_EQ(sent(PacketCode::ITEM_SPLIT), 2u);
}

TEST_F(ItemInfoTest, APileIsSplitWithoutTheMouse) {
  testAnswers(PacketCode::ITEM_SPLIT);
  game("STORAGE_ITEMS u8 1 u8 4" + flagged(7169, 5, 512));
  pick(1, 4);
  press("HandleClickSplit");
  frames(1);
  the<Input>().type("3");
  for (Key k : {Key::Return, Key::Return, Key::Escape}) {  // twice the same, as fast as one can: it is no thumb
    frames(1);
    the<Input>().endFrame();
    the<Input>().setKey(k, false);
    the<Input>().setKey(k, true);
    frames(1);
    game("ITEM_SPLIT u8 0 1 4");
  }
  EXPECT_EQ(asked(PacketCode::ITEM_SPLIT), (std::vector<Bytes>{{1, 4, 3, 0}, {1, 4, 3, 0}}));
  EXPECT_FALSE(info.object->find("splitWindow")->active());
  EXPECT_TRUE(info._window->IsOpen());
}

TEST_F(ItemInfoTest, AQuestionIsAboutTheItemItShowed) {
  make<UIPopUpManager>("popups");
  PopUpData question;
  kPopUp->OnEventRaised.on(&owner, [&](PopUpData d) { question = std::move(d); });
  game("STORAGE_ITEMS u8 1 u8 4" + flagged(3, 20, 16384) + " u8 5" + flagged(7169, 9, 512));
  pick(1, 4);
  press("HandleClickDestroy");
  pick(1, 5);  // looks at another one meanwhile
  question.OnAccept();
  EXPECT_TRUE(bag.IsBusy(4));
  EXPECT_EQ(asked(PacketCode::ITEM_DESTROY), (std::vector<Bytes>{{1, 4}}));
  game("ITEM_DESTROY u8 1 4");
  EXPECT_FALSE(bag.IsBusy(4));

  pick(1, 4);
  press("HandleClickDestroy");
  game("STORAGE_ITEM_UPDATE u8 1 4" + flagged(7169, 9, 512));  // it is gone, something else came
  question.OnAccept();
  EXPECT_EQ(asked(PacketCode::ITEM_DESTROY).size(), 1u);

  testAnswers(PacketCode::ITEM_USE);
  stand(130, 130);
  game("STORAGE_ITEM_UPDATE u8 1 4" + flagged(7169, 1, 512 | 16384));
  pick(1, 4);
  press("HandleClickDestroy");
  press("HandleClickUse");
  question.OnAccept();  // nobody knows yet what comes of it
  EXPECT_EQ(asked(PacketCode::ITEM_DESTROY).size(), 1u);
  game("STORAGE_ITEM_UPDATE u8 1 4" + flagged(3, 20, 16384));  // what was in the box
  game("ITEM_USE u8 1 4 0 u16 7169");
  EXPECT_FALSE(question.While());
}
