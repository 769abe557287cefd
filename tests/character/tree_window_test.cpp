#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/windows/tree_slot.h"
#include "combat/windows/skill_row.h"
#include "data/language.h"
#include "engine/platform/input.h"
#include "tests/units/fixture.h"
#include "ui/manager.h"
#include "ui/number_input.h"
#include "ui/window.h"

struct SkillListTest : WorldTest {};
TEST_F(SkillListTest, FollowsTheLanguageBeforeItWasEverSeen) {
  auto& window = make<UIWindow>("skill-window");
  frames(2);
  game("SKILLS u16 24 u8 1 0 0 i32 0 u8 0 0");
  LanguageManager::AddLanguage("spanish");
  LanguageManager::ChangeLanguage("Spanish", false);
  window.Show();
  frames(2);
  std::vector<UISkillSlot*> rows;
  window.object->all(rows, true);
  EXPECT_EQ(rows.at(0)->_nameText->shown(), "Tres plumas");
}

struct TreeWindowTest : WorldTest {
  UIWindow& window = make<UIWindow>("skill-window");
  TreeWindowTest() {
    the<CharacterManager>().SetClass(1 << 4 | 7);
    window.Show();
    showTab(1);
  }
  SceneObject& part(sv name) {  // of the tree that is shown
    std::vector<Rect*> all;
    window.object->all(all);
    for (auto* r : all)
      if (r->object->name == name) return *r->object;
    throw std::runtime_error(str("not shown: ", name));
  }
  void click(sv name) { part(name).inside<Button>()->click(); }
  void showGrand() { showTab(2); }
  void showTab(size_t i) {
    window.object->find("tabs")->children()[i]->get<Toggle>()->set(true);
    frames(2);
  }
  bool isShown(sv name) {
    SceneObject* o = window.object->find(name);
    return o && o->activeInHierarchy();
  }
};

TEST_F(TreeWindowTest, KeysOpenItOnTheirPages) {
  object("ui")->add<UIManager>();
  auto& input = the<Input>();
  auto press = [&](std::vector<Key> keys) {
    for (Key k : keys) input.setKey(k, true);
    frames(1);
    input.endFrame();
    input.setKey(keys.back(), true);  // held, it repeats
    frames(1);
    for (Key k : keys) input.setKey(k, false);
    input.endFrame();
    frames(1);
    return !window.IsOpen() ? "" : isShown("masterTree") ? "master" : isShown("grandTree") ? "grand" : "list";
  };
  EXPECT_STREQ(press({Key::K}), "list");
  EXPECT_STREQ(press({Key::T}), "master");
  EXPECT_STREQ(press({Key::LeftShift, Key::T}), "grand");
  EXPECT_STREQ(press({Key::LeftShift, Key::T}), "");
  EXPECT_STREQ(press({Key::LeftControl, Key::T}), "");
  EXPECT_STREQ(press({Key::T}), "master");
  the<Pointers>().select(make<InputField>("field").object);
  EXPECT_STREQ(press({Key::T}), "master");  // the player writes
  the<Pointers>().select(nullptr);
  window.Hide();
  window.Show();
  frames(1);
  EXPECT_TRUE(isShown("skillList"));
  EXPECT_TRUE(isShown("help"));
}

TEST_F(TreeWindowTest, EscapeClosesItWhateverIsChosen) {
  object("ui")->add<UIManager>();
  game("SKILL_TREE_LIST u8 1 0 5 20 0 u16 0 0 301 1 u8 3");
  click("tree-node0-0");
  frames(1);
  EXPECT_TRUE(isShown("chosen"));
  the<Input>().setKey(Key::Escape, true);
  frames(1);
  EXPECT_FALSE(window.IsOpen());
  window.Show();
  showTab(1);
  EXPECT_FALSE(isShown("chosen")) << "nothing is told of it any more";
}

TEST_F(TreeWindowTest, AChosenNodeTakesNoKeyButAnEnter) {
  object("ui")->add<UIManager>();
  testAnswers(PacketCode::SKILL_TREE_ADD);
  auto press = [&](Key k) {
    the<Input>().setKey(k, true);
    frames(1);
    the<Input>().setKey(k, false);
    the<Input>().endFrame();
    return sent(PacketCode::SKILL_TREE_ADD);
  };
  game("SKILL_TREE_DATA i32 10 u8 0 0");
  game("SKILL_TREE_LIST u8 1 0 1 20 0 u16 0 0 301 1 u8 3");
  click("tree-node0-0");
  frames(1);
  EXPECT_EQ(press(Key::Return), 1u);
  game("SKILL_TREE_ADD u8 0 1 0 4");
  frames(1, Pointers::kOneTouch);
  EXPECT_TRUE(isShown("details"));
  EXPECT_EQ(press(Key::Return), 1u) << "that one begins a line of the chat";
  press(Key::T);
  EXPECT_FALSE(window.IsOpen());
}

TEST_F(TreeWindowTest, OnlyWholeStepsUpToTheLastLevelAreAdded) {
  game("SKILL_TREE_DATA i32 10 u8 0 0");
  game("SKILL_TREE_LIST u8 1 0 5 20 0 u16 0 0 301 1 u8 3");
  click("tree-node0-0");
  auto& input = *part("pointsInput").get<UINumberInput>();
  auto* field = input.object->inside<InputField>();
  struct Case {
    const char* typed;
    i64 becomes;
    bool allowed;
  };
  for (auto& c : {Case{"12", 5, true}, {"15", 15, false}, {"17", 5, true}, {"10", 10, true}, {"400", 5, true}}) {
    field->set(c.typed);
    field->onEndEdit.raise(field->text);
    EXPECT_EQ(input.Value(), c.becomes) << c.typed;
    EXPECT_EQ(part("buttonLayout").inside<Button>()->interactable, c.allowed) << c.typed;
  }
}

TEST_F(TreeWindowTest, PointsGoToTheTreeThatIsShownAndTheAnswerChangesIt) {
  game("SKILL_TREE_DATA i32 10 u8 0 0");
  game("SKILL_TREE_LIST u8 1 0 2 20 0 u16 0 0 301 1 u8 4  u8 2 0 1 20 0 u16 0 0 302 1 u8 0");
  EXPECT_FALSE(isShown("details"));
  click("tree-node0-0");
  click("buttonLayout");
  EXPECT_EQ(last(PacketCode::SKILL_TREE_ADD), (Bytes{0, 1, 2, 0, 0, 0}));
  EXPECT_TRUE(isShown("spinner"));
  click("tree-node0-0");
  EXPECT_FALSE(part("buttonLayout").inside<Button>()->usable());  // until the answer is there
  game("SKILL_TREE_ADD u8 0 1 0 6");
  EXPECT_FALSE(isShown("spinner"));
  EXPECT_EQ(part("tree-node0-0").get<UISkillTreeSlot>()->_levelText->text, "6");
  EXPECT_TRUE(isShown("details"));  // for more points

  game("SKILL_TREE_DATA i32 1 u8 0 0");  // less than a step
  click("buttonLayout");
  EXPECT_EQ(sent(PacketCode::SKILL_TREE_ADD), 1u);
  game("SKILL_TREE_DATA i32 1 u8 1 1 2 1");
  EXPECT_TRUE(isShown("questRequirementButton"));
  game("SKILL_TREE_DATA i32 1 u8 0 0");
  EXPECT_FALSE(isShown("questOverlay"));
}

TEST_F(TreeWindowTest, ANewTreeIsAnAnswer) {
  testAnswers(PacketCode::SKILL_TREE_ADD);
  game("SKILL_TREE_DATA i32 10 u8 0 0");
  game("SKILL_TREE_LIST u8 1 0 2 20 0 u16 0 0 301 1 u8 4");
  click("tree-node0-0");
  click("buttonLayout");
  EXPECT_TRUE(isShown("spinner"));
  game("SKILL_TREE_LIST u8 1 0 2 20 0 u16 0 0 301 1 u8 6");
  EXPECT_FALSE(isShown("spinner"));
  EXPECT_TRUE(isShown("details")) << "for more points";
}

TEST_F(TreeWindowTest, AChosenNodeFollowsTheTree) {
  testAnswers(PacketCode::SKILL_TREE_ADD);
  game("SKILL_TREE_DATA i32 10 u8 0 0");
  game("SKILL_TREE_LIST u8 1 0 1 20 0 u16 0 0 301 1 u8 9 u8 5 0 1 20 0 u16 301 0 302 1 u8 0");
  auto add = [&] {
    click("tree-node0-0");
    click("buttonLayout");
  };
  add();
  click("tree-node0-1");
  EXPECT_FALSE(isShown("buttonLayout")) << "the first one comes before it";
  game("SKILL_TREE_ADD u8 0 1 0 10");
  EXPECT_TRUE(isShown("buttonLayout"));

  frames(1, Pointers::kOneTouch);
  add();
  click("tree-node0-0");
  auto& points = *part("pointsInput").get<UINumberInput>();
  points.SetValue(3, true, false);
  game("SKILL_TREE_ADD u8 0 1 0 11");
  EXPECT_EQ(points.Value(), 3) << "the player is at the next ones";
  for (auto* steps : {"5 20 0 u16 0 0 301 1 u8 18", "0 20 0 u16 0 0 301 1 u8 11"}) game(str("SKILL_TREE_LIST u8 1 0 ", steps));
  EXPECT_FALSE(isShown("pointsLayout")) << "no whole step is left";
}

TEST_F(TreeWindowTest, AForkOffersItsSkillsAndIsGoneAfterTheChoice) {
  showGrand();
  game("MAJESTIC_SKILL_TREE_DATA i32 5 u8 0 0");
  game("MAJESTIC_SKILL_TREE_LIST u8 0 0 20 10 0 0 21 10 0 0 22 10");
  click("tree-node-small2-3");
  ASSERT_TRUE(isShown("debuffWindow"));
  std::vector<Toggle*> options;
  part("debuffWindow").all(options);
  ASSERT_EQ(options.size(), 2u);
  options[1]->set(true);
  part("debuffWindow").inside<Button>()->click();
  EXPECT_EQ(last(PacketCode::MAJESTIC_SKILL_TREE_ADD), (Bytes{0, 0, 34, 1, 0, 0, 0}));
  click("tree-node-small2-3");
  click("nextButton");
  EXPECT_FALSE(isShown("debuffWindow"));  // the choice belongs to the page before
  game("MAJESTIC_SKILL_TREE_ADD u8 0 0 34 0 1");
  click("previousButton");
  frames(1);
  EXPECT_FALSE(part("tree-node-small2-3").get<UISkillTreeSlot>()->_view->active());
}

TEST_F(TreeWindowTest, LocksGoWithTheStatsOfTheLastPage) {
  the<CharacterManager>().SetClass(1 << 4 | 3);  // too early for them
  showGrand();
  click("nextButton");
  EXPECT_TRUE(isShown("lockImage"));
  click("previousButton");
  EXPECT_FALSE(isShown("lockImage"));
}

TEST_F(TreeWindowTest, GrantedStatPointsAreSpreadBeforeTheyAreSent) {
  testAnswers(PacketCode::MAJESTIC_SKILL_TREE_ADD);
  showGrand();
  game("MAJESTIC_SKILL_TREE_DATA i32 5 u8 0 0");
  click("nextButton");
  frames(1);
  click("tree-stat0-3");
  click("buttonLayout");
  ASSERT_TRUE(isShown("statSelectionWindow"));
  EXPECT_EQ(sent(PacketCode::MAJESTIC_SKILL_TREE_ADD), 0u);
  std::vector<UINumberInput*> stats;
  part("statSelectionWindow").all(stats);
  ASSERT_EQ(stats.size(), 4u);  // without leadership
  stats[1]->OnClickPlus();
  auto* confirm = part("statAddButton").get<Button>();
  EXPECT_FALSE(confirm->interactable);
  stats[2]->_numberInput->set("50");
  stats[2]->_numberInput->onEndEdit.raise("50");
  EXPECT_EQ(stats[2]->Value(), 2);  // all that was left of three
  confirm->click();
  EXPECT_EQ(last(PacketCode::MAJESTIC_SKILL_TREE_ADD),
            (Bytes{1, 0, 3, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}));
  auto& spinner = part("spinner");
  game("MAJESTIC_SKILL_TREE_LIST u8 1 0 3 1");
  EXPECT_FALSE(spinner.active()) << "a new tree is an answer here, too";
  EXPECT_TRUE(part("details").active()) << "for more points";
}
