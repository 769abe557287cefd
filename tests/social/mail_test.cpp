#include "net/channels.h"
#include "net/network_manager.h"
#include "social/social_rows.h"
#include "social/windows/reply.h"
#include "tests/social/letters_fixture.h"

namespace {
const std::string kSalve = " u16 7169 u8 0 u16 20 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 i64 0";

struct MailTest : LettersTest {
  std::string letter(i32 id, sv sender, bool items, i32 system = 0) {
    return str(" u32 ", id, " u8 0 0 str ", sender, " u8 0 str Subject u32 86400 u8 ", system, " ", i32(items));
  }
};

TEST_F(MailTest, OnlyEmptiedMailsCanBeDeleted) {
  auto& social = window("social");
  kMailDisplay->RaiseEvent(false);
  EXPECT_EQ(bytes(PacketCode::MAIL_LIST), "0 |");
  game(str("MAIL_LIST u8 0 i32 50", letter(1, "Tam", true), letter(2, "Ilse", false)));
  auto* page = social.object->find("playerMail");
  auto& rows = part<UIScrollRect>("list", page);
  auto check = [&](size_t index) {
    frames(2);
    part<Toggle>("check", rows.GetHolder(rows.Data()[index].get())->object).set(true);
  };
  check(0);
  EXPECT_TRUE(offers("collect", page));
  EXPECT_FALSE(offers("mailRemoveButton", page));
  check(1);
  EXPECT_TRUE(offers("mailRemoveButton", page));
  part<Button>("mailRemoveButton", page).click();
  dialogs.back().OnAccept();
  EXPECT_EQ(bytes(PacketCode::MAIL_REMOVE), "1 0 0 0 |2 0 0 0 |");
  auto open = [] {
    std::vector<UIPopUp*> all;
    the<Scenes>().current()->all(all);
    return all.size();
  };
  const size_t questions = open();
  for (i32 refusal = 0; refusal < 3; ++refusal) game("MAIL_REMOVE u32 1 u8 2");
  EXPECT_EQ(open(), questions + 1) << "a burst of refusals is told once";
  EXPECT_EQ(said("MAIL_REMOVE u32 1 u8 2"), text(2447));
  game("MAIL_REMOVE u32 2 u8 0");
  EXPECT_EQ(rows.Count(), 1u);
  game("MAIL_COLLECT u8 0 0 u32 1");
  EXPECT_TRUE(offers("mailRemoveButton", page)) << "it holds nothing any more";
  game("MAIL_COLLECT u8 7 0 u32 1");
}

TEST_F(MailTest, AListThatDidNotComeIsAskedForAgain) {
  window("social");
  kMailDisplay->RaiseEvent(false);
  the<NetworkManager>().OnDisconnect.raise();
  for (bool system : {true, false}) kMailDisplay->RaiseEvent(system);
  EXPECT_EQ(bytes(PacketCode::MAIL_LIST), "0 |1 |0 |");
  game("NOT_AUTHORIZED");  // before the player has confirmed his account
  for (bool system : {true, false}) kMailDisplay->RaiseEvent(system);
  EXPECT_EQ(bytes(PacketCode::MAIL_LIST), "0 |1 |0 |1 |0 |");
}

TEST_F(MailTest, AQuestionEndsWithTheTabOnWhichItWasAsked) {
  auto& social = window("social");
  kMailDisplay->RaiseEvent(false);
  game(str("MAIL_LIST u8 0 i32 50", letter(1, "Tam", true)));
  auto* page = social.object->find("playerMail");
  frames(2);
  part<Toggle>("check", page).set(true);
  part<Button>("collect", page).click();
  game(str("MAIL_LIST u8 0 i32 50", letter(2, "Ilse", false), letter(1, "Tam", true)));  // another one has come
  frames(2);
  EXPECT_TRUE(UIPopUpManager::IsOpen());
  part<Toggle>("check", page).set(true);
  frames(1);
  EXPECT_FALSE(UIPopUpManager::IsOpen()) << "another choice";
  part<Button>("collect", page).click();
  frames(2);
  EXPECT_TRUE(UIPopUpManager::IsOpen());
  social.object->find("systemMailTab")->get<Toggle>()->set(true);
  frames(2);
  EXPECT_FALSE(UIPopUpManager::IsOpen());
}

TEST_F(MailTest, AMailIsReadEmptiedAndAnswered) {
  auto &reader = window("mail-read"), &composer = window("mail-write");
  std::vector<u32> emptied;
  the<MailEvents>().OnEmptied.on(&owner, [&](u32 id) { emptied.push_back(id); });
  kMailOpen->RaiseEvent(7);
  EXPECT_EQ(bytes(PacketCode::MAIL_OPEN), "7 0 0 0 |");
  auto open = [&](i32 id, i32 system) {
    game(str("MAIL_OPEN u32 ", id, " u8 0 u32 3 u8 0 str Ilse u8 0 str Lamp u8 0 str \"<b>plain</b>\" u8 ", system,
             " 0 str \"\" u8 4", kSalve));
  };
  open(8, 0);  // the answer for another one
  EXPECT_EQ(part<Text>("fromText", reader.object).text, "");
  open(7, 0);
  EXPECT_EQ(part<Text>("messageText", reader.object).shown(), "<b>plain</b>");
  EXPECT_TRUE(part<Text>("messageText", reader.object).plain);
  EXPECT_FALSE(offers("delete", reader.object));
  auto& items = part<UIScrollRectGrid>("attachments", reader.object);
  frames(2);
  auto* slot = items.GetHolder(items.Data()[0].get())->object;
  PointerEvent touch;
  for (i32 tap = 0; tap < 2; ++tap) part<PointerTarget>("itemSlot", slot).onPointerClick(touch);
  EXPECT_EQ(bytes(PacketCode::MAIL_GET_ATTACHMENT), "7 0 0 0 4 |");
  game("MAIL_GET_ATTACHMENT u32 7 u8 4 0 0");
  EXPECT_EQ(emptied, std::vector{7u});
  EXPECT_TRUE(offers("delete", reader.object));

  part<Button>("reply", reader.object).click();
  EXPECT_TRUE(composer.IsOpen());
  auto& send = part<Button>("sendButton", composer.object);
  EXPECT_FALSE(send.interactable) << "without a word";
  part<InputField>("messageInput", composer.object).set("Hi");
  send.click();
  dialogs.back().OnAccept();
  EXPECT_EQ(bytes(PacketCode::MAIL_SEND), "73 108 115 101 0 82 101 58 32 76 97 109 112 0 72 105 0 7 0 0 0 |");
  EXPECT_EQ(said("MAIL_SEND u8 2"), text(919));
  EXPECT_TRUE(composer.IsOpen());
  EXPECT_EQ(said("MAIL_SEND u8 0"), text(923));
  EXPECT_FALSE(composer.IsOpen());

  kMailOpen->RaiseEvent(7);
  open(7, 1);
  EXPECT_FALSE(offers("reply", reader.object) || offers("delete", reader.object)) << "the game reads no answers";
  EXPECT_FALSE(part<Text>("messageText", reader.object).plain) << "but may write in colours";
}

TEST_F(MailTest, AMailGoesToWhomeverThePlayerNames) {
  auto &social = window("social"), &composer = window("mail-write");
  kMailDisplay->RaiseEvent(false);
  kMailReply->RaiseEvent({7, "Ilse", "Re: Lamp"});
  part<Button>("write", social.object).click();
  for (auto& [field, words] : {std::pair{"toInput", "Tam"}, {"subjectInput", "Ford"}, {"messageInput", "Hi"}}) {
    EXPECT_FALSE(part<InputField>(field, composer.object).readOnly);
    part<InputField>(field, composer.object).set(words);
  }
  part<Button>("sendButton", composer.object).click();
  dialogs.back().OnAccept();
  EXPECT_EQ(bytes(PacketCode::MAIL_SEND), "84 97 109 0 70 111 114 100 0 72 105 0 0 0 0 0 |") << "no answer to Ilse's";

  composer.Hide();
  part<Button>("write", social.object).click();
  part<InputField>("messageInput", composer.object).set("By the way");
  EXPECT_EQ(said("MAIL_SEND u8 0"), text(923));
  EXPECT_TRUE(composer.IsOpen()) << "the next one is being written already";
}

TEST_F(MailTest, ALostLinkLeavesWhatIsBeingWritten) {
  auto& composer = window("mail-write");
  kMailWrite->RaiseEvent("Tam");
  part<InputField>("messageInput", composer.object).set("Ford");
  kDisconnected->RaiseEvent();
  EXPECT_TRUE(composer.IsOpen());
}

TEST_F(MailTest, AMailWithoutAnAnswerCanBeSentAgain) {
  testAnswers(PacketCode::MAIL_SEND);
  auto& composer = window("mail-write");
  kMailWrite->RaiseEvent("Tam");
  for (auto field : {"subjectInput", "messageInput"}) part<InputField>(field, composer.object).set("Ford");
  auto& send = part<Button>("sendButton", composer.object);
  send.click();
  dialogs.back().OnAccept();
  for (bool isFree : {false, true}) {
    frames(12, 0.25);
    EXPECT_EQ(send.usable(), isFree);
  }
}
}  // namespace
