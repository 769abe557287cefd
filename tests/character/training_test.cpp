#include <gmock/gmock.h>

#include "character/character_manager.h"
#include "character/training_channels.h"
#include "combat/skill_manager.h"
#include "engine/ui/control.h"
#include "tests/items/fixture.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/window.h"

struct TrainingTest : StorageTest {
  UIPopUpManager& popups = make<UIPopUpManager>("popups");
  Ref<UIWindow> window;
  TrainingTest() { the<CharacterManager>().SetClass(1 << 4 | 7); }
  void open(sv name) {
    window = &make<UIWindow>(name);
    frames(2);
  }
  SceneObject& part(sv name) {
    SceneObject* o = window->object->find(name);
    if (!o) throw std::runtime_error(str("no ", name));
    return *o;
  }
  bool isShown(sv name) { return part(name).activeInHierarchy(); }
  bool canPress(sv name) { return part(name).get<Button>()->usable(); }
  std::string text(sv name) { return part(name).get<Text>()->shown(); }
  void click(sv name) {
    frames(1, Pointers::kOneTouch);  // whoever presses again has looked
    part(name).get<Button>()->click();
  }
  UIPopUp* dialog() { return popups.object->inside<UIPopUp>(); }
  void agree() {
    frames(2);
    ASSERT_TRUE(dialog());
    dialog()->Accept();
  }
  static std::string skill(u16 id, bool learned) { return str(" u16 ", id, " u8 ", i32(learned), " 1 1 i32 0 u8 0 0"); }
};

TEST_F(TrainingTest, TheTrainerTeachesWhatCanBePaid) {
  open("class-trainer");
  character(1, 214, "612 344 498 120 0");
  game("SKILLS" + skill(41, false) + skill(42, false));
  game("CURRENCY_LIST u8 1 u16 7183 i64 500 0");
  window->Show();
  EXPECT_EQ(asked(PacketCode::SKILL_LEARN_LIST).size(), 1u);
  const std::string offer = "SKILL_LEARN_LIST u16 41 7183 i32 501 u8 1 u16 42 7183 i32 500 u8 1";
  game(offer);
  frames(2);
  auto& list = *part("skillScrollRect").get<UIScrollRect>();
  ASSERT_EQ(list.Count(), 2u);
  EXPECT_TRUE(isShown("skillInformation"));  // of the first one
  EXPECT_FALSE(canPress("skillLearnButton"));
  list.GetHolder(list.Data()[1].get())->object->get<Toggle>()->set(true);
  EXPECT_TRUE(canPress("skillLearnButton"));
  click("skillLearnButton");
  EXPECT_TRUE(isShown("skillSpinner"));
  EXPECT_EQ(last(PacketCode::SKILL_LEARN), (Bytes{42, 0}));

  game("SKILL_LEARN u8 4");
  EXPECT_FALSE(isShown("skillSpinner"));
  EXPECT_EQ(list.Count(), 2u);
  for (bool isStrong : {false, true}) {
    character(1, 214, isStrong ? "612 344 498 120 0" : "1 1 1 1 0");
    frames(1, Pointers::kOneTouch);
    EXPECT_EQ(canPress("skillLearnButton"), isStrong);
  }
  window->Hide();
  window->Show();
  for (bool isTold : {false, true}) {
    if (isTold) game(offer);
    frames(2);
    for (size_t row : {0, 1}) list.GetHolder(list.Data()[row].get())->object->get<Toggle>()->set(true);
    frames(1, Pointers::kOneTouch);
    EXPECT_EQ(canPress("skillLearnButton"), isTold) << "it may cost more by now";
  }
  game("SKILL_LEARN u8 0 u16 42");
  game("CURRENCY_LIST u8 1 u16 7183 i64 600 0");  // the price of the other one is within reach by now
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(canPress("skillLearnButton"));
  game("SKILL_LEARN u8 0 u16 41");
  EXPECT_EQ(list.Count(), 0u);
  EXPECT_TRUE(isShown("skillEmptyListText"));
  EXPECT_FALSE(isShown("skillInformation"));
  EXPECT_FALSE(canPress("skillLearnButton"));
}

TEST_F(TrainingTest, WhatIsChosenAtTheTrainerStaysChosen) {
  open("class-trainer");
  game("SKILLS" + skill(41, false) + skill(42, false) + skill(43, false));
  const std::string offer = "SKILL_LEARN_LIST u16 41 7183 i32 0 u8 1 u16 42 7183 i32 0 u8 1 u16 43 7183 i32 0 u8 1";
  window->Show();
  game(offer);
  frames(2);
  auto& list = *part("skillScrollRect").get<UIScrollRect>();
  list.GetHolder(list.Data()[2].get())->object->get<Toggle>()->set(true);
  const std::string chosen = text("skillNameText");
  for (auto& lateAnswer : {offer, std::string("SKILL_LEARN u8 0 u16 41")}) {
    game(lateAnswer);
    EXPECT_EQ(text("skillNameText"), chosen) << lateAnswer;
  }
}

TEST_F(TrainingTest, RanksAreShownOfTheChosenSkillAndTheNextIsBought) {
  open("skill-upgrade");
  game("SKILLS" + skill(42, true));
  kSkillUpgradeSelect->RaiseEvent(42);
  EXPECT_EQ(last(PacketCode::SKILL_UPGRADE_INFORMATION), (Bytes{42, 0}));
  const std::string rank = " i32 80 u8 1 u16 7183 i32 40000 u8 1 i32 42 10";
  game("SKILL_UPGRADE_INFORMATION u8 1 u16 41 u8 9 0 1");  // comes too late
  EXPECT_FALSE(canPress("upgrade"));
  game("SKILL_UPGRADE_INFORMATION u8 1 u16 42 u8 1 2 2" + rank + " u8 1" + rank + " u8 1");
  EXPECT_THAT(text("nameText"), testing::EndsWith("(1/2)"));
  EXPECT_NE(text("descriptionText"), "");
  click("upgrade");
  agree();
  EXPECT_EQ(last(PacketCode::SKILL_UPGRADE), (Bytes{42, 0}));
  EXPECT_TRUE(isShown("spinner"));
  game("SKILL_UPGRADE u16 42 u8 2 1 i32 10 u8 0 0 1");  // refused
  EXPECT_EQ(the<SkillManager>().GetSkill(42)->Level, 1);
  EXPECT_FALSE(isShown("spinner"));
  click("upgrade");
  agree();
  const size_t before = sent(PacketCode::SKILL_UPGRADE_INFORMATION);
  game("SKILL_UPGRADE u16 42 u8 2 1 i32 10 u8 0 0 0");
  EXPECT_EQ(the<SkillManager>().GetSkill(42)->AddValue, 10);
  EXPECT_EQ(sent(PacketCode::SKILL_UPGRADE_INFORMATION), before + 1);  // what the next one costs
  EXPECT_TRUE(isShown("spinner"));
  frames(1, Pointers::kOneTouch);
  EXPECT_FALSE(canPress("upgrade"));

  game("SKILL_UPGRADE_INFORMATION u8 1 u16 42 u8 2 3 2" + rank + " u8 2" + rank + " u8 1" + rank + " u8 1");
  click("upgrade");
  frames(2);
  EXPECT_TRUE(dialog());
  game("SKILL_UPDATE u16 42 u8 3 1 i32 15 u8 0 0");  // it has come with the level: nobody pays for another one unseen
  EXPECT_EQ(sent(PacketCode::SKILL_UPGRADE_INFORMATION), before + 2);
  frames(2);
  EXPECT_FALSE(dialog());
  game("SKILL_UPGRADE_INFORMATION u8 1 u16 42 u8 3 3 2" + rank + " u8 2" + rank + " u8 2" + rank + " u8 0");

  kSkillUpgradeSelect->RaiseEvent(41);  // the window is open already
  EXPECT_EQ(last(PacketCode::SKILL_UPGRADE_INFORMATION), (Bytes{41, 0}));
  EXPECT_EQ(text("descriptionText"), "");  // its ranks may have no text
  game("SKILL_UPGRADE_INFORMATION u8 0");
  EXPECT_FALSE(window->IsOpen());
}

TEST_F(TrainingTest, NewRanksAreAnAnswer) {
  testAnswers(PacketCode::SKILL_UPGRADE);
  open("skill-upgrade");
  game("SKILLS" + skill(42, true));
  kSkillUpgradeSelect->RaiseEvent(42);
  const std::string ranks = " 1 1 i32 80 u8 1 u16 7183 i32 40000 u8 1 i32 42 10 u8 1";
  game("SKILL_UPGRADE_INFORMATION u8 1 u16 42 u8 1" + ranks);
  click("upgrade");
  agree();
  EXPECT_TRUE(isShown("spinner"));
  game("SKILL_UPDATE u16 42 u8 2 1 i32 10 u8 0 0");
  game("SKILL_UPGRADE_INFORMATION u8 1 u16 42 u8 2" + ranks);
  EXPECT_FALSE(isShown("spinner"));
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(canPress("upgrade"));
  click("upgrade");
  agree();
  game("SKILL_UPGRADE_INFORMATION u8 1 u16 42 u8 2" + ranks);  // asked for before that
  frames(1, Pointers::kOneTouch);
  EXPECT_FALSE(canPress("upgrade"));
  kSkillUpgradeSelect->RaiseEvent(41);
  for (auto* news : {"41 u8 3", "42 u8 3"}) game(str("SKILL_UPGRADE_INFORMATION u8 1 u16 ", news, ranks));
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(canPress("upgrade")) << "also when another one is looked at by then";
}

TEST_F(TrainingTest, ASkillWithoutRanksClosesNoOther) {
  open("skill-upgrade");
  for (u16 skill : {41, 42}) kSkillUpgradeSelect->RaiseEvent(skill);
  for (bool isOpen : {true, false}) {
    game("SKILL_UPGRADE_INFORMATION u8 0");
    EXPECT_EQ(window->IsOpen(), isOpen);
  }
}

TEST_F(TrainingTest, OnlyAllowedClassesAreOfferedAndTheOwnOneIsNoChange) {
  open("change-class");
  game("CHARACTER_CREATE_LIST u8 2 1 4");
  const std::string ticket = "STORAGE_ITEMS u8 1 17" + item(7223);
  game(ticket);
  kChangeClassOpen->RaiseEvent(17);
  EXPECT_EQ(text("nameText"), DatabaseManager::GetCharacterName(1));
  EXPECT_FALSE(canPress("button"));
  auto next = [&](bool forward) {
    std::vector<Button*> arrows;
    part("body").all(arrows);
    arrows[forward ? 1 : 0]->click();
    return text("nameText");
  };
  EXPECT_EQ(next(true), DatabaseManager::GetCharacterName(4));
  EXPECT_EQ(next(true), DatabaseManager::GetCharacterName(1));
  EXPECT_EQ(next(false), DatabaseManager::GetCharacterName(4));
  click("button");
  game("STORAGE_ITEMS u8 1 17" + item(24));  // the ticket has gone, something else lies in its place
  agree();
  EXPECT_EQ(last(PacketCode::CHANGE_CLASS), Bytes());
  agree();  // was told so

  game(ticket);
  kChangeClassOpen->RaiseEvent(17);
  click("button");
  agree();
  EXPECT_EQ(last(PacketCode::CHANGE_CLASS), (Bytes{4, 17}));
  EXPECT_FALSE(window->IsOpen());

  game("CHARACTER_CREATE_LIST u8 0");
  kChangeClassOpen->RaiseEvent(17);
  EXPECT_EQ(next(true), DatabaseManager::GetCharacterName(1));
}

TEST_F(TrainingTest, ARebirthTellsItsPriceAndIsConfirmed) {
  open("rebirth");
  game("RESET_INFORMATION u8 1 i32 20 400 1 5000 700");
  EXPECT_TRUE(window->IsOpen());
  EXPECT_FALSE(isShown("rewards"));
  for (sv told : {"level: 400", "5.000 gold", "possible: 20", "gain: 700", "afterwards: 1"})
    EXPECT_THAT(text("informationText"), testing::HasSubstr(std::string(told)));
  game("RESET_INFORMATION u8 1 i32 20 400 1 5000 700" + item(7169));
  EXPECT_TRUE(isShown("rewards"));
  click("acceptButton");
  agree();
  EXPECT_EQ(asked(PacketCode::RESET_REQUEST).size(), 1u);
}

TEST_F(TrainingTest, AnEffectIsBoughtThenSwitchedOn) {
  open("cosmetics");
  game("VISUAL_EFFECT_LIST u8 0 u16 1 i32 40 u8 0 0 u16 2 i32 60 u8 2 1 u16 1 i32 50 u8 0");
  window->Show();
  frames(2);
  auto shown = [&] {  // the one button that is there
    std::string all;
    std::vector<Button*> buttons;
    part("body").all(buttons);
    for (auto* b : buttons)
      if (b->object->name == "buttons") all += str(b->object->inside<Text>()->textId, " ");
    return all;
  };
  auto press = [&] {
    std::vector<Button*> buttons;
    part("body").all(buttons);
    for (auto* b : buttons)
      if (b->object->name == "buttons") return b->click();
  };
  EXPECT_EQ(shown(), "201015 ");
  press();
  agree();
  EXPECT_EQ(last(PacketCode::VISUAL_EFFECT_PURCHASE), (Bytes{0, 1, 0}));
  game("VISUAL_EFFECT_PURCHASE u8 0 u16 1 u8 2");
  EXPECT_EQ(shown(), "201015 ");
  game("VISUAL_EFFECT_PURCHASE u8 0 u16 1 u8 0");
  EXPECT_EQ(shown(), "201016 ");
  game("VISUAL_EFFECT_STATUS u8 0 u16 1 u8 1 0 u16 2 u8 0");
  EXPECT_EQ(shown(), "201017 ");

  auto& list = *part("scrollRect").get<UIScrollRect>();
  EXPECT_EQ(list.Count(), 2u);
  window->object->find("tabs")->children()[3]->get<Toggle>()->set(true);
  EXPECT_EQ(list.Count(), 0u);
  EXPECT_EQ(shown(), "");
  EXPECT_TRUE(isShown("emptyText"));
}
