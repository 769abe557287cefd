#include "social/social_rows.h"
#include "tests/social/letters_fixture.h"

namespace {
struct FriendsTest : LettersTest {
  UIWindow& social = window("social");
  UIScrollRectGrid& list(sv page) { return part<UIScrollRectGrid>("list", social.object->find(page)); }
  std::string names(sv page) {
    std::string all;
    for (auto& row : list(page).Data()) all += static_cast<SocialPlayer&>(*row).Name + " ";
    return all;
  }
  SceneObject* row(sv page, size_t index) {
    frames(2);
    return list(page).GetHolder(list(page).Data()[index].get())->object;
  }
};

TEST_F(FriendsTest, WhoIsThereStandsFirstThenWhoWasSeenLast) {
  social.Show();
  game(
      "SOCIAL_FRIEND_LIST i32 4 u32 1 str Tam u8 16 0 i32 90000 u32 2 str Ilse u8 192 1 i32 0 u32 3 str Wick u8 32 0 i32 3600 "
      "u32 4 str Quill u8 0 1 i32 0");
  EXPECT_EQ(names("friends"), "Ilse Quill Wick Tam ");
  std::vector<u32> fresh;
  the<FriendEvents>().OnNewFriend.on(&owner, [&](u32 id) { fresh.push_back(id); });
  game("SOCIAL_FRIEND_STATE u32 1 str Tam u8 16 1 i32 0");
  EXPECT_EQ(names("friends"), "Ilse Quill Tam Wick ");
  game("SOCIAL_FRIEND_STATE u32 5 str Sorrel u8 0 0 i32 10");
  EXPECT_EQ(names("friends"), "Ilse Quill Tam Sorrel Wick ");
  EXPECT_EQ(fresh, std::vector{5u});
  EXPECT_FALSE(offers("whisperButton", row("friends", 4))) << "Wick is away";
  row("friends", 1)->get<Toggle>()->set(true);
  row("friends", 0)->get<Toggle>()->set(true);
  EXPECT_FALSE(row("friends", 1)->get<Toggle>()->isOn);
  part<Button>("remove", row("friends", 0)).click();
  dialogs.back().OnAccept();
  EXPECT_EQ(bytes(PacketCode::SOCIAL_FRIEND_REMOVE), "2 0 0 0 |");
  game("SOCIAL_FRIEND_REMOVE u8 0 u32 2");
  EXPECT_EQ(names("friends"), "Quill Tam Sorrel Wick ");
}

TEST_F(FriendsTest, RequestsAreCountedAndAnswered) {
  std::vector<i32> counts;
  the<FriendEvents>().OnRequests.on(&owner, [&](i32 n) { counts.push_back(n); });
  game("SOCIAL_INCOMING_LIST i32 1 u32 7 str Tam u8 16");
  game("SOCIAL_INCOMING_ADD u32 8 str Ilse");
  kFriendRequestsDisplay->RaiseEvent();
  EXPECT_TRUE(social.IsOpen() && part<Toggle>("requestsTab", social.object).isOn);
  part<Button>("accept", row("requests", 1)).click();
  EXPECT_EQ(bytes(PacketCode::SOCIAL_INCOMING_RESPONSE), "8 0 0 0 1 |");
  EXPECT_EQ(said("SOCIAL_INCOMING_RESPONSE u8 2"), text(936));
  game("SOCIAL_INCOMING_RESPONSE u8 0 u32 8");
  game("SOCIAL_INCOMING_RESPONSE u8 0 u32 7");
  EXPECT_EQ(counts, (std::vector{1, 2, 1, 0}));
}

TEST_F(FriendsTest, AnAnswerWaitsForItsPlayerWhicheverRowHeGets) {
  game("SOCIAL_INCOMING_LIST i32 3 u32 7 str Tam u8 16 u32 8 str Ilse u8 16 u32 9 str Wick u8 16");
  kFriendRequestsDisplay->RaiseEvent();
  for (size_t i : {0u, 1u}) part<Button>("accept", row("requests", i)).click();
  game("SOCIAL_INCOMING_RESPONSE u8 0 u32 7");  // the others move up
  for (size_t i : {0u, 1u}) part<Button>("accept", row("requests", i)).click();
  EXPECT_EQ(bytes(PacketCode::SOCIAL_INCOMING_RESPONSE), "7 0 0 0 1 |8 0 0 0 1 |9 0 0 0 1 |");
}

TEST_F(FriendsTest, NamesAreAskedForBeforeAnybodyIsAddedOrBlocked) {
  social.Show();
  auto add = [&](sv button, PacketCode code) {
    frames(1, Pointers::kOneTouch);
    part<Button>(button, social.object).click();
    auto& confirm = part<Button>("nameConfirm", social.object);
    EXPECT_FALSE(confirm.interactable);
    part<InputField>("nameInput", social.object).set("Tam");
    frames(1, Pointers::kOneTouch);
    confirm.click();
    return bytes(code);
  };
  EXPECT_EQ(add("addFriend", PacketCode::SOCIAL_FRIEND_ADD), "84 97 109 0 |");
  game("SOCIAL_FRIEND_LIST i32 0");  // in place of a result
  EXPECT_EQ(add("addFriend", PacketCode::SOCIAL_FRIEND_ADD), "84 97 109 0 |84 97 109 0 |");
  EXPECT_EQ(said("SOCIAL_FRIEND_ADD u8 5"), text(911));
  EXPECT_EQ(said("SOCIAL_FRIEND_ADD u8 0 u32 1 str Tam u8 16 1 i32 0"), text(1916));
  part<Toggle>("blockedTab", social.object).set(true);
  EXPECT_EQ(add("block", PacketCode::SOCIAL_BLOCKED_ADD), "84 97 109 0 |");
  EXPECT_EQ(said("SOCIAL_BLOCKED_ADD u8 5"), text(937));
  EXPECT_EQ(said("SOCIAL_BLOCKED_ADD u8 0 u32 9 str Gilda"), "");
  EXPECT_EQ(names("friends") + names("blocked"), "Tam Gilda ");
}
}  // namespace
