#include "combat/windows/spell_slot.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "items/inventory.h"
#include "items/windows/item_slot.h"
#include "tests/combat/fighter.h"

struct FightingWindows : FighterTest {
  SceneObject* canvas = object("canvas");
  explicit FightingWindows(bool phone = false) : FighterTest(phone) {
    the<Canvases>().setDisplay({1920, 1080}, {{0, 0}, {1920, 1080}}, phone);
    canvas->add<Rect>();
    canvas->add<Canvas>();
  }
  SceneObject& show(sv name) {
    SceneObject* o = Template::find(name)->make(canvas);
    frames(2);
    return *o;
  }
  void learn() {
    FighterTest::learn(1, {18, 19, 20});
    game("SKILL_BIND u16 18 19 65535 65535 65535 20 65535 65535 65535 65535");
  }
  template <class T>
  static std::vector<T*> in(SceneObject& o) {
    std::vector<T*> all;
    o.all(all, true);
    return all;
  }
  static std::vector<i32> shown(const std::vector<UISpellSlot*>& slots) {
    std::vector<i32> ids;
    for (auto* s : slots) ids.push_back(s->GetSkillId());
    return ids;
  }
  static void press(PointerTarget& t, bool down) {
    PointerEvent e;
    down ? t.onPointerDown(e) : t.onPointerUp(e);
  }
};

struct FightingThumb : FightingWindows {
  FightingThumb() : FightingWindows(true) {}
};

TEST_F(FightingThumb, AttacksForAsLongAsItHolds) {
  auto& buttons = show("skill-action");
  learn();
  auto slots = in<UISpellSlot>(buttons);
  ASSERT_EQ(slots.size(), 6u);
  slots.pop_back();  // that of the basic attack stays empty
  EXPECT_EQ(shown(slots), (std::vector<i32>{18, 19, 0, 0, 0}));
  monster(7, 51.5f, 50.5f);
  auto* attack = buttons.find("strike")->parent()->get<PointerTarget>();
  press(*attack, true);
  frames(2);
  EXPECT_EQ(ViewportManager::Target(), 7u);
  EXPECT_TRUE(the<AttackManager>().IsAttackButton());
  EXPECT_EQ(sent(PacketCode::ATTACK), 1u);
  for (int i = 0; i < 60; ++i) frames(1, 0.05);
  EXPECT_GT(sent(PacketCode::ATTACK), 1u);
  attack->object->setActive(false);
  EXPECT_FALSE(the<AttackManager>().IsAttackButton());
  attack->object->setActive(true);
  press(*attack, true);
  enter(3, 50.5f, 50.5f);
  monster(7, 51.5f, 50.5f);
  sent(PacketCode::ATTACK), forgetReceived();
  frames(60);
  EXPECT_FALSE(the<AttackManager>().IsAttackButton()) << "the way home ends it";
  EXPECT_EQ(sent(PacketCode::ATTACK), 0u);

  auto* page = buttons.find("bindText")->parent()->get<Button>();
  page->click();
  EXPECT_EQ(shown(slots), (std::vector<i32>{20, 0, 0, 0, 0}));
  EXPECT_EQ(buttons.find("bindText")->get<Text>()->text, "2");
}

TEST_F(FightingThumb, StrikesFoesAndHelpsItself) {
  auto& buttons = show("skill-action");
  learn();
  monster(7, 51.5f, 50.5f);
  auto slots = in<UISpellSlot>(buttons);
  auto touch = [&](UISpellSlot& slot) {
    auto* thumb = slot.object->parent()->get<PointerTarget>();
    press(*thumb, true);
    frames(1);
    press(*thumb, false);
    for (int i = 0; i < 60; ++i) frames(1, 0.05);
    return sent(PacketCode::ATTACK);
  };
  ASSERT_EQ(slots.front()->GetSkillId(), 18);
  EXPECT_EQ(touch(*slots.front()), 1u);
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone) << "it needs nobody";
  player(10, 50.5f, 51.5f);
  ViewportManager::SetTarget(10);
  EXPECT_EQ(touch(*slots.back()), 2u);
  EXPECT_EQ(ViewportManager::Target(), 7u) << "a friend gives way";
}

TEST_F(FightingWindows, CooldownSinksAndCounts) {
  learn();
  auto& slot = *show("spell-slot").get<UISpellSlot>();
  ASSERT_TRUE(slot.Assign(*skills.GetSkill(19)));
  auto* cooldown = in<UISlotCooldown>(*slot.object).front();
  slot.StartCooldown(Time::now() - 2.4, Time::now() + 7.6);
  EXPECT_EQ(cooldown->m_TargetText->text, "8");
  EXPECT_NEAR(cooldown->m_TargetGraphic->fillAmount, 0.76f, 0.001f);
  frames(1, 7.7);
  frames(1);
  EXPECT_FALSE(cooldown->IsOnCooldown());
  slot.StartCooldown(Time::now() - 5, Time::now() - 1);
  EXPECT_FALSE(cooldown->m_TargetGraphic->object->active());
}

TEST_F(FightingWindows, SlotsTellWhatComesAndGoes) {
  learn();
  auto &a = *show("spell-slot").get<UISpellSlot>(), &b = *show("spell-slot").get<UISpellSlot>();
  std::string heard;
  a.onAssign.on(&owner, [&](Ref<UISpellSlot>) { heard += "+"; });
  a.onUnassign.on(&owner, [&](Ref<UISpellSlot>) { heard += "-"; });
  a.Assign(*skills.GetSkill(18));
  a.Assign(*skills.GetSkill(19));
  EXPECT_FALSE(a.Assign(Skill{.Id = 9999}));
  EXPECT_EQ(heard, "+-+");
  EXPECT_FALSE(a.PerformSlotSwap(b));
  EXPECT_EQ(shown({&a, &b}), (std::vector<i32>{19, 19}));
  b.Assign(*skills.GetSkill(18));
  EXPECT_TRUE(a.PerformSlotSwap(b));
  EXPECT_EQ(shown({&a, &b}), (std::vector<i32>{18, 19}));
}

TEST_F(FightingWindows, TheActionBarBindsWhatThePlayerMoves) {
  auto& bar = show("action-bar");
  learn();
  auto slots = in<UISpellSlot>(bar);
  UISpellSlot* selected = slots.front();
  slots.erase(slots.begin());
  EXPECT_EQ(shown(slots), (std::vector<i32>{18, 19, 0, 0, 0, 20, 0, 0, 0, 0}));
  EXPECT_EQ(sent(PacketCode::SKILL_BIND), 0u) << "what the server says is not sent back";
  the<Input>().setKey(Key::Digit2, true);
  frames(1);
  the<Input>().setKey(Key::Digit2, false);
  EXPECT_EQ(skills.SelectedSkill(), 19);
  EXPECT_EQ(selected->GetSkillId(), 19);
  slots[0]->OnThrowAway();
  EXPECT_EQ(skills.GetBinds()[0], SkillManager::kNone);
  slots[1]->PerformSlotSwap(*slots[5]);
  EXPECT_EQ(shown(slots), (std::vector<i32>{0, 20, 0, 0, 0, 19, 0, 0, 0, 0}));
  EXPECT_EQ(skills.GetBinds()[1], 20);
  EXPECT_EQ(skills.GetBinds()[5], 19);
}

TEST_F(FightingWindows, TheSelectedSkillGoesAndReturnsWithItsWeapon) {
  auto* selected = in<UISpellSlot>(show("action-bar")).front();
  learn();
  monster(7, 51.5f, 50.5f);
  skills.SelectSkill(19);
  game("SKILL_UPDATE u16 19 u8 255");
  EXPECT_EQ(selected->GetSkillId(), 0);
  attacks.UseSelectedSkill({51.5f, 0, 50.5f}, ViewportManager::FindUnit(7));
  ASSERT_EQ(asked().size(), 1u) << "the right button still strikes";
  EXPECT_EQ(asked()[0].skill, 0);
  game("SKILL_UPDATE u16 19 u8 1 0 i32 0 u8 0 0");
  EXPECT_EQ(selected->GetSkillId(), 19);
}

TEST_F(FightingWindows, CellsKnowWhatAnUpgradeHasAdded) {
  auto slots = in<UISpellSlot>(show("action-bar"));  // the selected one, then those that are bound
  learn();
  skills.SelectSkill(18);
  game("SKILL_UPDATE u16 18 u8 2 1 i32 50 u8 0 0");
  for (size_t i : {0, 1}) EXPECT_EQ(slots[i]->GetSkill()->AddValue, 50) << "the damage of its tooltip";
}

TEST_F(FightingWindows, BindsWaitForTheirSkills) {
  auto &bar = show("action-bar"), &list = show("skill-list");
  auto places = [&](SceneObject& o, size_t first) {
    auto slots = in<UISpellSlot>(o);
    slots.erase(slots.begin(), slots.begin() + i64(first));
    return shown(slots);
  };
  auto expect = [&](std::vector<i32> ids) {
    EXPECT_EQ(places(bar, 1), ids);
    EXPECT_EQ(places(list, 6), ids);  // below the rows
  };
  game("SKILL_BIND u16 18 19 65535 65535 65535 65535 65535 65535 65535 65535");
  expect({0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
  game("SKILLS u16 18 u8 1 1 0 i32 0 u8 0 0 u16 19 u8 1 1 0 i32 0 u8 0 0");
  expect({18, 19, 0, 0, 0, 0, 0, 0, 0, 0});
  game("SKILL_UPDATE u16 18 u8 255");
  expect({0, 19, 0, 0, 0, 0, 0, 0, 0, 0});
  game("SKILL_UPDATE u16 18 u8 1 0 i32 0 u8 0 0");
  expect({18, 19, 0, 0, 0, 0, 0, 0, 0, 0});
  EXPECT_EQ(sent(PacketCode::SKILL_BIND), 0u);
}

TEST_F(FightingThumb, TheListHasPages) {
  the<Pointers>();
  auto& list = show("skill-list");
  std::string book = "SKILLS";
  for (i32 id : {18, 19, 20, 22, 24, 26, 41, 42}) book += str(" u16 ", id, " u8 1 1 0 i32 0 u8 0 0");
  game(book);
  frames(2);
  auto page = [&] { return list.find("pageText")->get<Text>()->text; };
  auto touch = [this](i64 finger, const SceneObject& on, bool down) {
    Vec2 corners[4];
    Rect::of(&on)->corners(corners);
    the<Input>().touch(finger, (corners[0] + corners[2]) * 0.5f, down);
    frames(1);
    the<Input>().endFrame();
  };
  auto slots = in<UISpellSlot>(list);
  auto *row = slots[0], *place = slots[8];
  EXPECT_EQ(page(), "1 - 2");
  for (auto* way : {row, place}) touch(1, *way->object, true);
  ASSERT_TRUE(UISlotBase::IsDraggingSlot());
  for (bool down : {true, false}) touch(2, *list.find("nextButton"), down);
  EXPECT_EQ(row->GetSkillId(), 41);
  touch(1, *place->object, false);
  EXPECT_FALSE(place->IsAssigned()) << "it was not in hand";

  auto* bound = slots[6];
  const std::string others = " 65535 65535 65535 65535 65535 65535 65535 65535 65535";
  game("SKILL_BIND u16 18" + others);
  for (auto* way : {bound, place}) touch(1, *way->object, true);
  ASSERT_EQ(UISlotBase::DraggingSlot(), bound);
  game("SKILL_UPDATE u16 18 u8 255");  // it goes with its weapon
  game("SKILL_BIND u16 19" + others);
  touch(1, *place->object, false);
  EXPECT_EQ(shown({bound, place}), (std::vector<i32>{19, 0})) << "nor was this one";
  game("SKILL_UPDATE u16 18 u8 1 0 i32 0 u8 0 0");

  game("SKILL_UPDATE u16 41 u8 1 0 i32 0 u8 0 0");
  EXPECT_EQ(page(), "2 - 2") << "a raised skill turns no page";
  game("SKILL_UPDATE u16 41 u8 255");
  game("SKILL_UPDATE u16 42 u8 255");
  EXPECT_EQ(page(), "1 - 1");
  EXPECT_EQ(row->GetSkillId(), 18);
}

TEST_F(FightingWindows, TheListKeepsWhatIsDraggedOutOfIt) {
  auto& list = show("skill-list");
  learn();
  auto slots = in<UISpellSlot>(list);
  PointerEvent e;
  auto drag = [&](UISpellSlot& from, UISpellSlot* to) {
    from.onBeginDrag(e);
    e.dragged = from.object;
    if (to) to->onDrop(e);
    from.onEndDrag(e);
  };
  drag(*slots[0], nullptr);
  drag(*slots[0], slots[1]);  // another row
  drag(*slots[0], slots[8]);  // the third button
  EXPECT_EQ(shown({slots[0], slots[1]}), (std::vector<i32>{18, 19}));
  EXPECT_EQ(skills.GetBinds()[2], 18);
}

TEST_F(FightingWindows, ASkillThatCannotBeUsedNowGivesWay) {
  auto &list = show("skill-list"), &bar = show("action-bar");
  learn();
  game("CHARACTER_POWERS u8 1 i32 0 5000");  // no mana
  auto *from = in<UISpellSlot>(list)[2], *to = in<UISpellSlot>(bar)[2];
  ASSERT_TRUE(to->IsBusy());
  PointerEvent e;
  from->onBeginDrag(e);
  e.dragged = from->object;
  to->onDrop(e);
  from->onEndDrag(e);
  EXPECT_EQ(skills.GetBinds()[1], 20);
}

TEST_F(FightingWindows, AFreedSkillCanBeBoundAgain) {
  auto& list = show("skill-list");
  learn();
  auto slots = in<UISpellSlot>(list);
  auto press = [&](sv name) { list.find(name)->get<Button>()->click(); };
  PointerEvent e;
  slots[6]->onPointerClick(e);  // below the rows
  press("unbindButton");
  EXPECT_EQ(skills.GetBinds()[0], SkillManager::kNone);
  slots[0]->onPointerClick(e);
  press("bindButton");
  press("bindButton");  // a thumb touches twice
  EXPECT_EQ(skills.GetBinds()[0], 18);
}

TEST_F(FightingWindows, TheActionBarOffersCarriedPotions) {
  auto& bar = show("action-bar");
  game("POTION_BIND u16 65535 65535 65535 65535");
  auto potions = in<UIItemSlot>(bar);
  ASSERT_EQ(potions.size(), 4u);
  auto choices = [&] { return in<UIItemSlot>(bar).size() - 4; };
  potions[1]->onLeftClick.raise(potions[1]);
  EXPECT_EQ(choices(), 0u) << "none is carried";
  auto apples = std::make_shared<Item>(Item::Get(14, 1));
  apples->durability = 5;
  InventoryManager::Instance()->AddItem(3, apples);
  for (int i = 0; i < 2; ++i) potions[1]->onLeftClick.raise(potions[1]);  // a double click
  ASSERT_EQ(choices(), 1u);
  auto* choice = in<UIItemSlot>(bar).back();
  choice->onLeftClick.raise(choice);
  EXPECT_EQ(the<CharacterManager>().PotionBind()[1], Item::Get(14, 1));
  EXPECT_EQ(choices(), 0u);
  potions[1]->onRightClick.raise(potions[1]);
  EXPECT_EQ(the<CharacterManager>().PotionBind()[1], CharacterManager::kNone);
}
