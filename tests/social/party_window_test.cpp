#include "social/windows/party.h"
#include "tests/social/fixture.h"

namespace {
struct PartyWindowTest : SocialTest {
  UIParty* panel;
  PartyWindowTest() {
    auto* canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
    panel = &make<UIParty>("party", canvas);
  }
  void list(u32 first, u32 second) {
    game(str("PARTY_UPDATE_INFO u8 2 0 u32 ", first, " str Tam u8 1 1 u32 ", second, " str Ilse u8 1"));
  }
  std::string menu(u8 slot) {  // which of its buttons are there
    panel->_rows[slot]->object->get<Button>()->click();
    std::string all;
    for (auto& b : panel->m_Buttons) all += b->activeInHierarchy() ? '1' : '0';
    return all;
  }
};

TEST_F(PartyWindowTest, TheMenuOffersWhatIsAllowed) {
  list(myIndex(), 500);  // lead, travel, remove | call, assist, leave
  EXPECT_EQ(menu(0), "000111");
  EXPECT_EQ(menu(1), "111000");
  EXPECT_EQ(menu(1), "000000") << "again: it closes";
  list(500, myIndex());
  EXPECT_EQ(menu(0), "010000");
  EXPECT_EQ(menu(1), "000011");
  panel->OnClickRemove();
  sent(PacketCode::PARTY_MEMBER_REMOVE);
  EXPECT_EQ(received(PacketCode::PARTY_MEMBER_REMOVE), (std::vector<Bytes>{{1}}));
}

TEST_F(PartyWindowTest, ShowsNobodyAfterTheParty) {
  list(myIndex(), 500);
  EXPECT_TRUE(panel->_rows[1]->object->active());
  game("PARTY_LEAVE");
  EXPECT_FALSE(panel->_rows[0]->object->active() || panel->_rows[1]->object->active());
}

TEST_F(PartyWindowTest, AMenuNeverOutlivesItsMember) {
  list(myIndex(), 500);
  menu(1);
  list(myIndex(), 501);  // somebody else has the slot
  EXPECT_FALSE(panel->Menu->active());
}

TEST_F(PartyWindowTest, WhoIsInViewBecomesTheTarget) {
  player(500, 52, 50);
  list(myIndex(), 500);
  panel->_rows[0]->OnSelect();
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone);
  panel->_rows[1]->OnSelect();
  EXPECT_EQ(ViewportManager::Target(), 500u);
}
}  // namespace
