#include "items/windows/common_item_info.h"
#include "tests/upgrade/fixture.h"
#include "upgrade/windows/pentagram_rows.h"

struct PentagramTest : UpgradeTest {
  UIWindow& window = make<UIWindow>("pentagram");
  UIItemSlot& picked = make<UIItemSlot>("item-slot");
  std::vector<UIPentagramQuelt*> sockets;

  static constexpr const char* kEmber = "0 1 1 2 4 ";  // in the first socket, one rank
  static std::string record(u16 id, const std::string& gems, i32 element, const std::string& ranks = "0") {
    return str(" u16 ", id, " u8 0 u16 1 u8 0 0 0 0 0 0 255 0 ", gems, " 0 0 0 255 0 0 ", element, " ", ranks, " 0");
  }
  void update(const std::string& gems) { game("STORAGE_ITEM_UPDATE u8 1 4" + record(6344, gems, 3)); }
  void open(const std::string& gems) {
    update(gems);
    picked.Assign(bag.GetItem(4));
    picked.m_SlotGroup = StorageType::Inventory, picked.RealSlot = 4;
    kItemPentagram->RaiseEvent(&picked);
    window.object->all(sockets);
  }
  void choose(size_t socket) { sockets.at(socket)->_toggle->set(true); }
  bool canRemove() { return usable(at(window, "removeButton")); }
  bool showsPentagram() { return at(window, "pentagramToggle").get<Toggle>()->isOn; }
  std::string locked() {
    std::string all;
    for (auto* s : sockets) all += s->_locked->active() ? 'x' : s->_slot->IsAssigned() ? 'o' : '-';
    return all;
  }
};

TEST_F(PentagramTest, ClosedSocketsAreOpened) {
  open("0");
  EXPECT_EQ(locked(), "xxxxx");
  choose(0);  // costs nothing
  EXPECT_EQ(asked(PacketCode::PENTAGRAM_UNLOCK_SLOT), (std::vector<Bytes>{{1, 4, 0}}));
  EXPECT_TRUE(dialogs.empty());
  choose(3);
  ASSERT_EQ(dialogs.size(), 1u);
  EXPECT_NE(dialogs[0].Content.Text.find("Fourth Ring Key"), std::string::npos);
  dialogs[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::PENTAGRAM_UNLOCK_SLOT), (std::vector<Bytes>{{1, 4, 0}, {1, 4, 3}}));
  dialogs.clear();
  game("PENTAGRAM_UNLOCK_SLOT u8 1 5 3 2");  // another item
  EXPECT_EQ(told(), "");
  game("PENTAGRAM_UNLOCK_SLOT u8 1 4 3 2");
  EXPECT_EQ(told(), "1479 ");
  choose(3);  // and again
  EXPECT_EQ(dialogs.size(), 1u);
}

TEST_F(PentagramTest, OnlyGemsOfItsSocketAndElementGoIn) {
  game("STORAGE_ITEMS u8 1 u8 7" + record(6365, "", 2, "1 1 4") + " u8 8" + record(6375, "", 3, "1 1 4"));
  open("1 0 0");
  choose(0);
  EXPECT_EQ(told(), "2741 ");
  EXPECT_FALSE(at(window, "queltWindow").active());
  game("STORAGE_ITEM_UPDATE u8 1 9" + record(6365, "", 3, "2 2 4 1 0"));
  choose(0);
  std::vector<UIPentagramQueltList*> rows;
  at(window, "gemScroll").all(rows);
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_NE(rows[0]->_nameText->text.find("Rank 2, level 0"), std::string::npos) << rows[0]->_nameText->text;
  game("PENTAGRAM_ADD_QUELT u8 1 4 1 7 1");  // another one does not go into the next socket
  rows[0]->HandleClick();
  ASSERT_EQ(dialogs.size(), 1u);
  dialogs[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::PENTAGRAM_ADD_QUELT), (std::vector<Bytes>{{1, 4, 0, 9}}));
  EXPECT_FALSE(at(window, "queltWindow").active());
  update(str("1 ", kEmber));
  EXPECT_EQ(locked(), "oxxxx");
  EXPECT_TRUE(canRemove());
}

TEST_F(PentagramTest, AGemIsTakenOut) {
  open(str("2 ", kEmber, "2 0"));
  EXPECT_EQ(locked(), "ox-xx");
  EXPECT_FALSE(canRemove());
  choose(0);
  EXPECT_EQ(sockets[0]->_slot->GetItem()->QueltOptions.at(0).Grade, 4);
  click(window, "removeButton");
  ASSERT_EQ(dialogs.size(), 1u);
  dialogs[0].OnAccept();
  EXPECT_EQ(asked(PacketCode::PENTAGRAM_REMOVE_QUELT), (std::vector<Bytes>{{1, 4, 0}}));
  update("2 0 0 2 0");
  EXPECT_TRUE(showsPentagram());
  EXPECT_FALSE(canRemove());
  game("STORAGE_ITEM_REMOVE u8 1 4");
  EXPECT_FALSE(window.IsOpen());
}
