#include "ui/request.h"
#include "net/network_manager.h"
#include "tests/ui/windows/fixture.h"
#include "ui/server_wait.h"

namespace {
struct Asking : Component {
  Request pays{this}, lists{this};
};
COMPONENT(Asking, Component)

struct RequestTest : TemplateWindowTest {
  SceneObject* object = make("window");
  UIWindow* window = object->get<UIWindow>();
  Asking* asks = object->add<Asking>();
  SceneObject* spinner = this->TemplateWindowTest::object("spinner", object);
  Button* button = this->TemplateWindowTest::object("button", object)->add<Button>();

  RequestTest() {
    for (auto code : {PacketCode::MIX, PacketCode::MAIL_LIST, PacketCode::MAIL_OPEN}) testAnswers(code);  // the test answers
    spinner->add<UIServerWait>();
    spinner->setActive(false);
    window->Show();
    asks->pays.Locks(*button);
    asks->lists.Listen(PacketCode::MAIL_LIST);
    for (auto* r : {&asks->pays, &asks->lists}) r->Shows(*spinner);
    forgetReceived();
  }
  size_t arrived(PacketCode code) {
    settle();
    return received(code).size();
  }
  static void answer(PacketCode code, u8 result = 0) {
    InPacket p(u16(code), {result});
    PacketReceiver::ReceivePacket(p);
  }
};

TEST_F(RequestTest, WhatPaysGoesOutOnceWhatListsAlways) {
  asks->pays.Listen(PacketCode::MIX);
  for (int tap = 0; tap < 2; ++tap) {
    EXPECT_EQ(asks->pays.Send(OutPacket(PacketCode::MIX)), tap == 0);
    EXPECT_TRUE(asks->lists.Ask(OutPacket(PacketCode::MAIL_LIST)));
  }
  EXPECT_EQ(arrived(PacketCode::MIX), 1u);
  EXPECT_EQ(arrived(PacketCode::MAIL_LIST), 2u);
  button->setInteractable(true);  // whatever the window thinks meanwhile
  EXPECT_FALSE(button->usable());

  for (int asked = 0; asked < 2; ++asked) answer(PacketCode::MAIL_LIST);
  EXPECT_TRUE(spinner->active());  // somebody else still waits there
  answer(PacketCode::MIX);
  EXPECT_FALSE(spinner->active());
  EXPECT_FALSE(button->usable()) << "a second tap of the same touch";
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(button->usable());
  asks->pays.Repeats = true;
  EXPECT_TRUE(asks->pays.Send(OutPacket(PacketCode::MIX)));
  answer(PacketCode::MIX);
  EXPECT_TRUE(button->usable()) << "sold one by one";
}

TEST_F(RequestTest, IsFreeAgainByItself) {
  asks->pays.Listen(PacketCode::MIX, 0, {});
  u8 refused = 0;
  asks->pays.OnRefused = [&](u8 result) { refused = result; };
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"a refusal", [&] { answer(PacketCode::MIX, 3); }},
      {"an account that may not", [&] { answer(PacketCode::NOT_AUTHORIZED); }},
      {"a closed window", [&] { window->Hide(), window->Show(); }},
      {"a lost link", [&] { NetworkManager::CloseConnection(false), settle(), window->Show(); }},
  };
  for (auto& [name, end] : ends) {
    ASSERT_TRUE(asks->pays.Send(OutPacket(PacketCode::MIX))) << name;
    frames(1, 1);  // no time frees it
    EXPECT_TRUE(asks->pays.IsWaiting()) << name;
    end();
    EXPECT_FALSE(asks->pays.IsWaiting()) << name;
    EXPECT_TRUE(button->usable()) << name;
  }
  EXPECT_EQ(refused, 3);
  EXPECT_FALSE(asks->pays.Send(OutPacket(PacketCode::MIX)));  // without a link
  EXPECT_FALSE(spinner->active());
}

TEST_F(RequestTest, OnlyAPressThatMetTheWaitIsForgotten) {
  asks->lists.Locks(*button);
  for (bool waits : {false, true}) {
    PointerEvent press;
    if (!waits) button->onPointerDown(press);  // whoever wants another name, or the next page, presses fast
    asks->lists.Ask(OutPacket(PacketCode::MAIL_LIST));
    if (waits) button->onPointerDown(press);
    answer(PacketCode::MAIL_LIST);
    EXPECT_EQ(button->usable(), !waits);
  }
}

TEST_F(RequestTest, NewDataThatNobodyAskedForAreAnAnswer) {
  asks->pays.Listen(PacketCode::MIX);
  asks->lists.OnNews.on(&asks->pays, &Request::Free);
  asks->pays.Send(OutPacket(PacketCode::MIX));
  asks->lists.Ask(OutPacket(PacketCode::MAIL_LIST));
  for (bool waits : {true, false}) {
    answer(PacketCode::MAIL_LIST);
    EXPECT_EQ(asks->pays.IsWaiting(), waits);
  }
  asks->lists.Listen(PacketCode::MAIL_OPEN);
  asks->pays.Send(OutPacket(PacketCode::MIX));
  asks->lists.Ask(OutPacket(PacketCode::MAIL_LIST));  // the player turns to another page
  answer(PacketCode::MAIL_OPEN);
  EXPECT_FALSE(asks->pays.IsWaiting());
}

TEST_F(RequestTest, GivesUpWhereServersMaySayNothing) {
  asks->pays.Listen(PacketCode::MIX);
  asks->pays.GivesUpAfter = 5;
  asks->pays.Send(OutPacket(PacketCode::MIX));
  for (bool waits : {true, false}) {
    frames(12, 0.25);
    EXPECT_EQ(asks->pays.IsWaiting(), waits);
  }
}

TEST_F(RequestTest, ReadsNothingForADestroyedWindow) {
  bool read = false;
  asks->pays.Listen(PacketCode::MIX, [&](InPacket&) { read = true; });
  destroy(object);
  answer(PacketCode::MIX);  // in the same frame: the memory of the window is still there
  EXPECT_FALSE(read);
}

TEST_F(RequestTest, ThingsOfAListWaitEachForItself) {
  auto& take = asks->pays;
  take.Names = [](InPacket& p) { return p.GetUInt8(); };
  take.Listen(PacketCode::MIX);
  for (u64 thing : {4, 5, 4}) take.Send(OutPacket(PacketCode::MIX).AddUInt8(u8(thing)), thing);
  EXPECT_EQ(arrived(PacketCode::MIX), 2u);
  answer(PacketCode::MIX, 4);
  EXPECT_FALSE(take.IsWaiting(4));
  EXPECT_TRUE(take.IsWaiting(5) && spinner->active());
}

TEST_F(RequestTest, AQuestionEndsWithTheAnswerOfItsOwnCode) {
  asks->pays.Listen(PacketCode::MIX);
  asks->pays.Listen(PacketCode::MAIL_OPEN);
  asks->pays.Ask(OutPacket(PacketCode::MIX));
  asks->pays.Ask(OutPacket(PacketCode::MAIL_OPEN));  // the last one counts
  answer(PacketCode::MIX);
  EXPECT_TRUE(asks->pays.IsWaiting());
  answer(PacketCode::MAIL_OPEN);
  EXPECT_FALSE(asks->pays.IsWaiting());
}

TEST_F(RequestTest, OnlyTheAnswerToTheNewestQuestionEndsTheWait) {
  auto& prices = asks->lists;
  auto ask = [&] { prices.Ask(OutPacket(PacketCode::MAIL_LIST)); };
  prices.Locks(*button);
  ask(), ask();
  answer(PacketCode::MAIL_LIST);
  EXPECT_FALSE(button->usable()) << "it is the price of another thing";
  answer(PacketCode::MAIL_LIST);
  EXPECT_TRUE(button->usable());

  ask();
  window->Hide(), window->Show();
  ask();
  answer(PacketCode::MAIL_LIST);
  EXPECT_FALSE(button->usable()) << "asked before the window was closed";
  frames(1, 6);  // the server has passed one over, or stands still
  EXPECT_FALSE(button->usable()) << "the price of another thing still stands there";
  answer(PacketCode::MAIL_LIST);
  EXPECT_TRUE(button->usable());

  ask(), ask();
  NetworkManager::CloseConnection(false), settle(), logIn();
  window->Show();
  ask();
  answer(PacketCode::MAIL_LIST);
  EXPECT_TRUE(button->usable()) << "nobody answers what was asked over a lost link";
}

TEST_F(RequestTest, DoesNotWaitWhereNoAnswerComes) { EXPECT_THROW(asks->pays.Listen(PacketCode::CHANGE_NAME), std::logic_error); }
}  // namespace
