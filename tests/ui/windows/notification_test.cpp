#include "net/packet_text.h"
#include "tests/ui/windows/fixture.h"

namespace {
TEST_F(TemplateWindowTest, NotificationsComeInPagesAndLeadToTheirMail) {
  auto* window = make("notification-window");
  auto* list = window->find("content");
  auto listed = [](u32 page) { return OutPacket(PacketCode::NOTIFICATION_LIST).AddUInt32(page).Payload(); };
  BoolEventChannelSO::find("Notification/ToggleEvent")->RaiseEvent(true);
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_LIST), listed(1));
  EXPECT_TRUE(window->find("spinner")->active());

  OutPacket reply = ParsePacket(
      "NOTIFICATION_LIST i32 1 3"
      " u32 1 str T i32 0 str x i32 0 u32 50 bool false u32 77 str \"\""
      " u32 2 str T i32 0 str x i32 0 u32 60 bool true u32 0 str \"\"",
      true);
  InPacket arrived(reply.Code(), reply.Payload());
  PacketReceiver::ReceivePacket(arrived);
  auto rows = list->children();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_VIEW), (Bytes{1, 0, 0, 0}));  // only the unread one
  EXPECT_FALSE(window->find("spinner")->active());
  EXPECT_EQ(textOf(window, "pageText"), "1 - 3");

  click(window->find("nextButton"));
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_LIST), listed(2));
  u32 mail = 0;
  UintEventChannelSO::find("Mail/OpenEvent")->OnEventRaised.on(window, [&](u32 id) { mail = id; });
  click(rows[0]);
  EXPECT_EQ(mail, 77u);
  click(rows[0]->children().back());
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_REMOVE), (Bytes{1, 0, 0, 0}));
  EXPECT_EQ(list->children().size(), 1u);
  click(rows[1]->children().back());
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_LIST), listed(2));  // what is left
}
}  // namespace
