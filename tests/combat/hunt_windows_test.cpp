#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "items/inventory.h"
#include "items/item_filter.h"
#include "tests/units/in_world.h"
#include "ui/list.h"
#include "ui/slot_base.h"
#include "ui/tooltip.h"
#include "ui/window.h"

using enum PacketCode;

namespace {
struct HuntWindowsTest : InWorldTest {
  SceneObject* canvas = object("canvas");
  HuntWindowsTest() {
    enter(0, 10.5f, 10.5f);
    canvas->add<Rect>();
    canvas->add<Canvas>();
  }
  UIWindow& window(sv name) {
    auto* w = Template::find(name)->make(canvas)->get<UIWindow>();
    frames(2);
    return *w;
  }
};

TEST_F(HuntWindowsTest, ClosingKeepsWhatIsSetAndWhatHasNoSwitch) {
  auto& hunt = the<AutoAttack>();
  auto& w = window("auto-hunt");
  hunt.LootFlag = AutoAttackFlag::AUTO_ATTACK_LOOT_FLAG_FYRL;
  hunt.AttackRange = 3, hunt.AutoRepairPercent = 35, hunt.TargetType = 1;
  hunt.Skill = {41, 19, 0, 0, 0};
  hunt.BuffItem[2] = 7171;
  w.Show();
  frames(2);
  auto* gold = w.object->find("lootZenToggle")->get<Toggle>();
  gold->set(true);
  w.Hide();
  EXPECT_EQ(hunt.LootFlag, AutoAttackFlag::AUTO_ATTACK_LOOT_FLAG_FYRL | AutoAttackFlag::AUTO_ATTACK_LOOT_FLAG_ZEN);
  EXPECT_EQ(hunt.AttackRange, 3);
  EXPECT_EQ(hunt.AutoRepairPercent, 35);
  EXPECT_EQ(hunt.TargetType, 1);
  EXPECT_EQ(hunt.Skill, (std::array<u16, 5>{41, 19, 0, 0, 0}));
  EXPECT_EQ(hunt.BuffItem[2], 7171);
  EXPECT_EQ(sent(AUTOATTACK_DATA), 1u);
}

TEST_F(HuntWindowsTest, SettingsThatComeAfterTheirWindowAreKept) {
  const std::string kept =
      "u8 3 4 1 10 20 30 40 60 2 u32 72 u16 1 2 3 4 5 7 0 65535 9 u32 0 u16 6 0 0 0 8 24 65535 65535 65535 0 u8 3";
  for (bool isClosedBefore : {false, true}) {
    static_cast<AutoAttackChoices&>(the<AutoAttack>()) = {};  // of the next character
    auto& w = window("auto-hunt");
    w.Show();
    if (isClosedBefore) w.Hide();
    game("AUTOATTACK_DATA " + kept + " i32 0 0");
    w.Hide();
    EXPECT_EQ(last(AUTOATTACK_DATA), ParsePacket("AUTOATTACK_DATA " + kept, true).Payload()) << isClosedBefore;
    destroy(w.object);
  }
}

TEST_F(HuntWindowsTest, WhatIsPickedUpIsKeptHoweverItsListIsLeft) {
  auto &settings = window("auto-hunt"), &list = window("item-filter");
  the<AutoAttack>().AvailableItemList = {3, 24};
  settings.Show();
  auto* page = settings.object->find("loot");
  page->setActive(true);
  auto* choose = page->inside<Button>();
  choose->click();
  ChannelName<IntEventChannelSO>("ItemFilter/SelectEvent")->RaiseEvent(24);
  choose->click();  // it is still there beside the list
  settings.Hide();
  list.Hide();
  Bytes told = last(AUTOATTACK_DATA);
  EXPECT_EQ(Bytes(told.end() - 2, told.end()), (Bytes{24, 0}));

  settings.Show();
  page->setActive(true);
  choose->click();
  ChannelName<IntEventChannelSO>("ItemFilter/SelectEvent")->RaiseEvent(3);
  kItemFilter->RaiseEvent({{1, 2}, {}, {}, 20});  // for another window
  settings.Hide();
  told = last(AUTOATTACK_DATA);
  EXPECT_EQ(Bytes(told.end() - 4, told.end()), (Bytes{24, 0, 3, 0}));
}

TEST_F(HuntWindowsTest, WhatIsPickedUpIsKeptAlsoWhenItIsToldBesideItsOpenList) {
  auto &settings = window("auto-hunt"), &list = window("item-filter");
  settings.Show();
  auto* page = settings.object->find("loot");
  page->setActive(true);
  page->inside<Button>()->click();
  EXPECT_TRUE(list.object->find("noneFound")->active());
  std::string data = "AUTOATTACK_DATA u8 3 4 1 10 20 30 40 60 2 u32 32 u16 0 0 0 0 0 0 0 0 0 u32 0 u16 0 0 0 0 0 0 0 0 0 0 u8 0";
  game(data + " i32 1 u16 24 i32 2 u16 24 3");
  EXPECT_FALSE(list.object->find("noneFound")->active()) << "what may be picked is there now";
  settings.Hide();
  list.Hide();
  const Bytes told = last(AUTOATTACK_DATA);
  EXPECT_EQ(Bytes(told.end() - 2, told.end()), (Bytes{24, 0}));
}

TEST_F(HuntWindowsTest, CellsDescribeSkillsAsThePlayerHasThem) {
  auto& tips = *Template::find("tooltip")->make(canvas)->get<UIToolTipManager>();
  game("SKILLS u16 10 u8 1 2 1 i32 50 u8 0 0");
  the<AutoAttack>().Skill[0] = 10;
  auto& w = window("auto-hunt");
  w.Show();
  PointerEvent e;
  w.object->find("skills")->get<UISlotBase>()->onPointerEnter(e);
  EXPECT_EQ(tips.Text->text, SkillToolTipManager::Build(*the<SkillManager>().GetSkill(10), true, true, 0, false));
}

TEST_F(HuntWindowsTest, PotionsAreDrunkAtTheThresholdAndWhenHit) {
  auto& w = window("auto-potion");
  Template::find("drinking")->make(scene());
  testAnswers(ITEM_USE);  // no answer
  constexpr u16 kPotion = 7168, kShieldPotion = 7203;
  for (i32 slot = 20; u16 id : {kPotion, kShieldPotion}) {
    auto item = std::make_shared<Item>(id);
    item->durability = 5;
    InventoryManager::Instance()->AddItem(slot++, item);
  }
  game(str("POTION_BIND u16 ", kPotion, " ", kShieldPotion, " 65535 65535"));
  game("CHARACTER_POWERS u8 0 i32 51 100");
  game("AUTO_POTION u8 1 0 1 0 0 u8 7 1 1 1 1 u8 0 1 0 0 50");
  frames(3);
  EXPECT_EQ(sent(ITEM_USE), 0u);
  game("CHARACTER_POWERS u8 0 i32 50 100");
  frames(3);
  EXPECT_EQ(sent(ITEM_USE), 1u) << "the cell is busy until the server answers";
  the<AttackManager>().OnDamageReceive.raise(1);
  EXPECT_EQ(sent(ITEM_USE), 2u) << "though the shield's channel is off";
  game("CHARACTER_POWERS u8 0 i32 0 100");
  game(str("DIE u32 ", myIndex()));
  game("RESPAWN u16 0 f32 10.5 10.5 90 i64 7 u16 0");
  StorageManager::SetBusy(StorageType::Inventory, 20, false);
  frames(3);
  EXPECT_EQ(sent(ITEM_USE), 2u) << "one after the other, until the new life is told";

  w.Show();
  std::vector<Toggle*> toggles;  // on, at every hit, all the time; of life, then of the shield
  w.object->all(toggles);
  ASSERT_EQ(toggles.size(), 6u);
  EXPECT_TRUE(toggles[4]->usable()) << "it works, so it can be switched off";
  EXPECT_FALSE(toggles[5]->usable());
  w.object->find("percent1")->inside<Slider>(true)->set(40);
  w.Hide();
  ASSERT_EQ(sent(AUTO_POTION), 1u);
  EXPECT_EQ(received(AUTO_POTION).back(), (Bytes{1, 0, 1, 0, 40}));

  SceneLoader::OnLoadScene().raise(SceneLoader::kCharacterSelect);
  EXPECT_EQ(window("auto-potion").object->find("percent0")->inside<Slider>(true)->value, 0) << "the next character's";
}

TEST_F(HuntWindowsTest, TheFirstSkillHurtsWhomeverOneHunts) {
  constexpr i32 kWickBolt = 4, kSleepWell = 219, kPassedLamp = 426, kTwistTheThorn = 1125;
  std::string known = "SKILLS";
  for (i32 id : {kWickBolt, kSleepWell, kPassedLamp, kTwistTheThorn}) known += str(" u16 ", id, " u8 1 0 0 i32 0 u8 0 0");
  game(known);
  auto& w = window("auto-hunt");
  w.Show();
  std::vector<UISlotBase*> slots;
  w.object->all(slots);
  for (i32 slot : {0, 1}) {
    PointerEvent click;
    slots[size_t(slot)]->onPointerClick(click);
    EXPECT_EQ(w.object->inside<UIScrollRect>(true)->Count(), slot ? 4u : 1u) << slot;
  }
}

TEST_F(HuntWindowsTest, SkillsAreBoundFromTheList) {
  Template::find("skill-list")->make(canvas);
  frames(2);
  game("SKILLS u16 4 u8 1 0 0 i32 0 u8 0 0 u16 10 u8 1 0 0 i32 0 u8 0 0");
  game("SKILL_BIND u16 65535 10 65535 65535 65535 65535 65535 65535 65535 65535");
  frames(2);
  canvas->find("bindButton")->get<Button>()->click();
  EXPECT_EQ(the<SkillManager>().GetBinds()[0], 4);
  EXPECT_EQ(the<SkillManager>().GetBinds()[1], 10);
}
}  // namespace
