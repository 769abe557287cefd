// The window through which one enters events, against the shipped template.
#include "character/character_manager.h"
#include "engine/ui/control.h"
#include "items/windows/reward_slot.h"
#include "net/network_manager.h"
#include "tests/events/fixture.h"
#include "ui/number_input.h"

namespace {
struct EntryTest : EventTest {
  SceneObject& entry = *Template::find("event-entry")->make(canvas);
  UIWindow& window = *entry.get<UIWindow>();
  std::vector<std::function<void()>> passed;  // of the human check

  EntryTest() {
    for (auto code : {PacketCode::EVENT_DATA, PacketCode::EVENT_SELECT, PacketCode::EVENT_UPDATE_DATA, PacketCode::EVENT_ENTER})
      testAnswers(code);
    ListActionChannelSO::find("Events/CaptchaEvent")->OnEventRaised.on(&owner, [this](auto actions) {
      passed.push_back(actions[0]);
    });
    frames(1);
  }
  static std::string item(int id) { return str(" u16 ", id, " u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0"); }
  void select(const std::string& tickets, const std::string& tiers) {
    game(str("EVENT_SELECT u8 0 1 bool true false i32 3 3", item(7398), " i32 ", tickets, " ", tiers, " u8 1"));
  }
  void update(sv allowed, int step, int rewards, sv tickets = "1 4 4 1") {
    std::string all = str("EVENT_UPDATE_DATA i32 -1 0 bool ", allowed, " u8 ", step, " bool ", rewards ? "true" : "false");
    if (rewards) all += str(" u8 ", rewards);
    for (int i = 0; i < rewards; ++i) all += item(7170 + i);
    game(str(all, " u8 1 i32 ", tickets));
    frames(1);
  }
  size_t shownRewards() {
    std::vector<UIItemSlotSimple*> cells;
    entry.all(cells);
    return cells.size();
  }
  bool canEnter() { return CanvasGroup::interactableAt(entry.find("enterButton")); }
};

TEST_F(EntryTest, AnArenasResultLeadsBackToIt) {
  SceneObject& score = show("redspire-score");  // of event 0
  game("EVENT_REDSPIRE_SCORE bool true i64 1 2 i32 3");
  auto& again = *score.find("again");
  EXPECT_FALSE(again.get<Button>()->usable());
  EXPECT_EQ(asked(PacketCode::EVENT_SELECT), (std::vector<Bytes>{{0, 0}})) << "it isn't known yet whether it is open";
  window.Show();
  game("EVENT_DATA u8 0 0 2 u8 0 i64 3600 bool true u8 1 i64 0 bool true");
  game(str("EVENT_SELECT u8 0 0 bool true false i32 3 3", item(7398), " i32 1 4 4 1 bool false u8 0 0 0 1"));
  game("EVENT_UPDATE_DATA i32 60 90 bool true u8 0 bool false u8 0 i32 1 4 4 1");
  EXPECT_EQ(words(again, "groundText"), formatted(text(1286), 1, 60, 90));
  window.Hide();
  again.get<Button>()->click();
  EXPECT_FALSE(score.get<UIWindow>()->IsOpen());
  EXPECT_TRUE(window.IsOpen());
  game("EVENT_DATA u8 0 1 2 u8 0 i64 3600 bool true u8 1 i64 0 bool true");  // the server would have named another
  EXPECT_EQ(asked(PacketCode::EVENT_SELECT).back(), (Bytes{0, 0}));

  the<UserManager>().Init();
  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_EQ(words(*show("redspire-score").find("again"), "groundText"), text(1287)) << "another character has another level";
}

TEST_F(EntryTest, OlderAnswersTakeNothingBack) {
  window.Show();
  game("EVENT_DATA u8 0 1 2 u8 1 i64 0 bool true u8 0 i64 0 bool true");
  select("1 9 9 1", "bool false u8 0 0 0");
  update("true", 0, 5, "1 9 9 1");
  auto& tickets = *entry.find("ticketInput")->get<UINumberInput>();
  for (i32 press = 0; press < 3; ++press) tickets.OnClickPlus();
  update("true", 0, 5, "1 9 9 2");
  EXPECT_EQ(tickets.Value(), 4);
  EXPECT_TRUE(canEnter());
  std::vector<Toggle*> events;
  entry.find("eventList")->all(events);
  events.at(1)->set(true);
  for (i32 press = 0; press < 2; ++press) update("true", 0, 5, "1 9 9 4");
  EXPECT_FALSE(canEnter()) << "another event is chosen by now";
}

TEST_F(EntryTest, FromTheListIntoTheArena) {
  window.Show();
  EXPECT_EQ(asked(PacketCode::EVENT_DATA), std::vector<Bytes>{{0}});
  game("EVENT_DATA u8 0 1 2 u8 0 i64 3600 bool true u8 1 i64 3601 bool false");
  EXPECT_EQ(asked(PacketCode::EVENT_SELECT), (std::vector<Bytes>{{0, 1}}));
  std::vector<Toggle*> events;
  entry.find("eventList")->all(events);
  events.at(1)->set(false);  // as a touch of the chosen one does
  EXPECT_TRUE(events[1]->isOn);
  select("1 4 4 2", "bool true u8 1 3 1");
  EXPECT_EQ(asked(PacketCode::EVENT_UPDATE_DATA), (std::vector<Bytes>{{0, 1, 1, 2, 0, 0, 0}}));  // the tier, the tickets
  update("true", 0, 5);
  EXPECT_EQ(shownRewards(), 5u);
  EXPECT_FALSE(entry.find("plusRewardsButton")->active());
  auto& tickets = *entry.find("ticketInput")->get<UINumberInput>()->_numberInput;
  tickets.focus();
  tickets.set("3");
  tickets.leave();
  EXPECT_EQ(asked(PacketCode::EVENT_UPDATE_DATA).back(), (Bytes{0, 1, 1, 3, 0, 0, 0}));
  EXPECT_TRUE(entry.find("enterButton")->get<Button>()->usable()) << "its press has ended the typing, and counts";
  update("true", 0, 6);
  EXPECT_EQ(shownRewards(), 5u);
  EXPECT_TRUE(entry.find("plusRewardsButton")->active());
  EXPECT_EQ(words(entry, "levelText"), text(2310));
  ASSERT_TRUE(canEnter());

  for (int i = 0; i < 2; ++i) {
    entry.find("enterButton")->get<Button>()->click();
    dialogs.back().OnAccept();
  }
  for (auto& pass : passed) pass();
  EXPECT_EQ(asked(PacketCode::EVENT_ENTER), (std::vector<Bytes>{{0, 1, 1, 1, 0, 0, 0}}));  // only once
  EXPECT_EQ(said("EVENT_ENTER u8 9 i32 3"), formatted(text(2417), 3));
  EXPECT_EQ(said("EVENT_ENTER u8 3"), text(1010));
  EXPECT_TRUE(window.IsOpen());
  passed[0]();
  game("EVENT_ENTER u8 0");
  EXPECT_FALSE(window.IsOpen());
  passed[0]();  // too late
  EXPECT_EQ(asked(PacketCode::EVENT_ENTER).size(), 2u);
}

TEST_F(EntryTest, AQuestionEndsWithItsEvent) {
  window.Show();
  select("1 4 4 1", "bool false u8 0 0 0");
  update("true", 0, 0);
  entry.find("enterButton")->get<Button>()->click();
  EXPECT_TRUE(dialogs.back().While());
  game(str("EVENT_SELECT u8 0 2 bool true false i32 3 3", item(7398), " i32 1 4 4 1 bool false u8 0 0 0 1"));
  EXPECT_FALSE(dialogs.back().While()) << "the details of the one that was chosen meanwhile have come";
}

TEST_F(EntryTest, WhatStandsInTheWay) {
  window.Show();
  select("2 1 4 2", "bool true u8 1 3 2");  // the last tier is locked
  the<CharacterManager>().ChangeUp = 2;
  struct {
    const char* allowed;
    int step, tier;
    std::string lock;
    bool enters;
  } cases[] = {{"true", 0, 2, text(2403), false},
               {"true", 0, 1, "", true},
               {"false", 0, 1, text(2726), false},
               {"true", 3, 1, formatted(text(2365), 180), true}};
  for (auto& c : cases) {
    select("2 1 4 2", str("bool true u8 1 3 ", c.tier));
    update(c.allowed, c.step, 1, "2 1 4 2");
    auto& lock = *entry.find("tierLockText");
    EXPECT_EQ(lock.active() ? words(entry, "tierLockText") : "", c.lock);
    EXPECT_EQ(canEnter(), c.enters) << c.lock;
  }
  EXPECT_FALSE(CanvasGroup::interactableAt(entry.find("ticketInput")->find("plusButton")));  // one ticket, two are needed
  select("0 0 0 0", "bool false u8 0 0 3");
  EXPECT_FALSE(entry.find("ticketGroup")->active());
  EXPECT_EQ(asked(PacketCode::EVENT_UPDATE_DATA).back(), (Bytes{0, 1, 3, 0, 0, 0, 0}));
}

TEST_F(EntryTest, AnEntryWithoutAnswerEndsWithTheWindowOrTheLink) {
  auto enter = [&] {
    window.Show();
    select("1 4 4 2", "bool true u8 1 3 1");
    update("true", 0, 0);
    entry.find("enterButton")->get<Button>()->click();
    dialogs.back().OnAccept();
    passed.back()();
    return sent(PacketCode::EVENT_ENTER);
  };
  EXPECT_EQ(enter(), 1u);
  EXPECT_EQ(enter(), 1u);  // one is under way
  window.Hide();
  EXPECT_EQ(enter(), 2u);
  the<NetworkManager>().OnDisconnect.raise();
  EXPECT_EQ(enter(), 3u);
  EXPECT_EQ(said("EVENT_FIENDCOURT_FAIL"), text(2571));  // in place of the usual answer
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(entry.find("enterButton")->get<Button>()->usable());
}
}  // namespace
