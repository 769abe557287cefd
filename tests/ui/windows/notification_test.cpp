#include "data/language.h"
#include "tests/ui/windows/fixture.h"

namespace {
TEST_F(TemplateWindowTest, NotificationsComeInPagesAndLeadToTheirMail) {
  auto* window = make("notification-window");
  auto* list = window->find("content");
  auto listed = [](u32 page) { return OutPacket(PacketCode::NOTIFICATION_LIST).AddUInt32(page).Payload(); };
  auto receive = [](const OutPacket& p) {
    InPacket arrived(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(arrived);
  };
  BoolEventChannelSO::find("Notification/ToggleEvent")->RaiseEvent(true);
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_LIST), listed(1));
  EXPECT_TRUE(window->find("spinner")->active());

  OutPacket reply(PacketCode::NOTIFICATION_LIST);
  reply.AddInt32(1).AddInt32(3);
  auto entry = [&](u32 id, u32 age, bool read, u32 mail, sv color) {
    reply.AddUInt32(id)
        .AddString("T")
        .AddInt32(0)
        .AddString("x")
        .AddInt32(12)
        .AddUInt32(age)
        .AddBool(read)
        .AddUInt32(mail)
        .AddString(color);
  };
  entry(1, 50, false, 77, "#FF0000");
  entry(2, 60, true, 0, "?");
  receive(reply);
  auto rows = list->children();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_VIEW), (Bytes{1, 0, 0, 0}));  // only the unread one
  EXPECT_FALSE(window->find("spinner")->active());
  EXPECT_EQ(textOf(rows[0], "time"), TextManager::GetText(1446));
  EXPECT_NE(textOf(rows[1], "time"), TextManager::GetText(1446));
  EXPECT_EQ(textOf(rows[0], "text"), TextManager::GetText(12));
  EXPECT_TRUE(rows[0]->find("frame")->active());
  EXPECT_FALSE(rows[1]->find("frame")->active());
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
}
}  // namespace
