#include "engine/ui/plain_text.h"
#include "engine/ui/text.h"
#include "net/login_data.h"
#include "tests/social/fixture.h"

namespace {
struct ChatTest : SocialTest {
  std::vector<u32> removed;
  ChatTest() {
    chat.RemoveMessageEvent.on(&owner, [this](u32 id) { removed.push_back(id); });
  }
  const ChatManager::MessageData& last() { return chat.Messages().rbegin()->second; }
};

TEST_F(ChatTest, WhatTheServerTellsBecomesALine) {
  player(500, 30, 30);
  struct Case {
    sv packet, name, message;
    i32 type;
    u32 color;
  };
  for (auto& c : {Case{"TALK u8 0 u32 500 str Somebody Hello", "Tam", "Hello", 0, 0xFFFFFFFF},
                  Case{"TALK u8 1 u32 4294967295 str Ilse \"From afar\"", "Ilse", "From afar", 1, 0xFFFFFFFF},
                  Case{"MESSAGE u8 5 u32 0 str \"The gate closes\"", "", "The gate closes", 5, 0xFFFFFFFF},
                  Case{"MESSAGE u8 9 u32 287454020 str odd", "", "odd", 9, 0x443322FF}}) {
    game(std::string(c.packet));
    EXPECT_EQ(last().Name, c.name);
    EXPECT_EQ(last().Message, c.message);
    EXPECT_EQ(last().Type, c.type);
    EXPECT_EQ(last().Color.rgba(), c.color);
  }
  game("MONSTER_KILL_NOTIFICATION str Tam u16 6 0");
  EXPECT_EQ(last().Message, "Tam has defeated Old Karrow in Thornwater.");
  chat.AddExperience(12000);
  EXPECT_EQ(last().RealType(), ChatType::System);
  size_t lines = chat.Messages().size();
  i32 shown = 0;
  chat.OnAddEventMessage.on(&owner, [&](const std::string&, Color) { ++shown; });
  chat.AddEventMessage("passes by");
  EXPECT_EQ(shown, 1);
  EXPECT_EQ(chat.Messages().size(), lines);
}

TEST_F(ChatTest, LinesAreForgottenAfterFiveMinutes) {
  auto now = [](f64 t) { the<Clock>().now = t; };
  now(1000);
  chat.Update();
  chat.AddMessage(0, "Tam", "old", {});
  now(1010);
  chat.AddMessage(0, "Tam", "newer", {});
  u32 old = chat.Messages().begin()->first;
  chat.SetSelectedMessage(old);
  chat.RemoveSelectedMessage.on(&owner, [&] { EXPECT_TRUE(removed.empty()) << "whoever shows the choice hears of it first"; });
  now(1300);
  chat.Update();
  EXPECT_TRUE(removed.empty());
  now(1305);  // the next look comes half a minute after the last one
  chat.Update();
  EXPECT_TRUE(removed.empty());
  now(1330);
  chat.Update();
  EXPECT_EQ(removed, (std::vector{old, old + 1}));
  EXPECT_FALSE(chat.IsMessageSelected(old));
  chat.AddMessage(0, "Tam", "gone with the scene", {});
  SceneLoader::OnLoadScene().raise(SceneLoader::kGameplay);
  EXPECT_TRUE(chat.Messages().empty());
  EXPECT_EQ(removed.size(), 2u);
}

TEST_F(ChatTest, WhatWasSentCanBeRecalled) {
  EXPECT_EQ(chat.GetMessage(true), "");
  for (sv blank : {"", "  \t"}) chat.SendMessage(ChatType::Normal, "", std::string(blank));
  EXPECT_EQ(sent(PacketCode::TALK), 0u);
  chat.SendMessage(ChatType::Whisper, "Tam", "  line 0 ");
  for (int i : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}) chat.SendMessage(ChatType::Normal, "", str("line ", i));
  ASSERT_EQ(sent(PacketCode::TALK), 12u);
  InPacket whisper(46, received(PacketCode::TALK)[0]);
  EXPECT_EQ(whisper.GetUInt8(), ChatType::Whisper);
  EXPECT_EQ(whisper.GetString(), "Tam");
  EXPECT_EQ(whisper.GetString(), "line 0");
  EXPECT_EQ(chat.GetMessage(false), "line 10");
  EXPECT_EQ(chat.GetMessage(true), "line 1") << "the oldest of ten";
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_EQ(chat.GetMessage(true), "line 2") << "the player's next character";
  ++the<LoginData>().AccountID;
  EXPECT_EQ(chat.GetMessage(true), "") << "somebody else has signed in";
}

TEST(PlainTextTest, WordsOfPlayersKeepTheirTags) {
  for (sv words : {"<color=#FF0000>red", "</color><size=900%>", "a < b <br> c", "<<br>br>", "<\r<br>"}) {
    RichText out;
    parseRichText(str("<color=#00FF00>", asPlain(words), "</color>!"), TextRun(), 100, out);
    std::string expected(words);
    std::erase(expected, '\r');
    EXPECT_EQ(out.plain.substr(0, out.plain.size() - 1), words.find('\r') == words.npos ? expected : "< <br>") << words;
    EXPECT_EQ(out.runs.size(), 2u) << words;
  }
}
}  // namespace
