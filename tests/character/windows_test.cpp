// The windows and frames that show the player's own character, and the one of its target.
#include "character/character_manager.h"
#include "character/windows/target_frame.h"
#include "data/item_color.h"
#include "engine/render/camera.h"
#include "engine/ui/layout.h"
#include "net/channels.h"
#include "social/chat_manager.h"
#include "social/party_manager.h"
#include "tests/units/in_world.h"
#include "ui/currency.h"
#include "ui/number_input.h"
#include "ui/tooltip.h"
#include "units/object_collider.h"

namespace {
struct CharacterWindowsTest : InWorldTest {
  SceneObject* window = nullptr;
  SceneObject& open(sv name) {
    auto* canvas = scene()->find("canvas");
    if (!canvas) {
      canvas = object("canvas");
      canvas->add<Rect>()->setSize({1920, 1080});
      canvas->add<Canvas>();
    }
    window = Template::find(name)->make(canvas);
    frames(2);
    return *window;
  }
  std::string words(sv name) { return window->find(name)->get<Text>()->shown(); }
  bool isShown(sv name) { return window->find(name)->activeInHierarchy(); }
};

TEST_F(CharacterWindowsTest, ExperienceAddsUpWhileItIsGained) {
  open("experience");
  f32 alpha = -1;
  auto line = [&] { return alpha = window->find("addExpText")->get<Text>()->tint().a; };
  frames(2);
  EXPECT_EQ(line(), 0);
  game("ADD_EXPERIENCE i64 100 1500 3000");
  frames(10, 0.1);
  EXPECT_EQ(line(), 1);
  EXPECT_EQ(words("experienceValue"), "1.500 / 3.000");
  EXPECT_FLOAT_EQ(window->find("experienceFill")->get<Image>()->fillAmount, 0.5f);
  game("ADD_EXPERIENCE i64 200 3700 3000");
  EXPECT_EQ(words("addExpText"), "+ 300 XP");
  EXPECT_EQ(window->find("experienceFill")->get<Image>()->fillAmount, 1);
  frames(28, 0.1);
  EXPECT_EQ(line(), 1);
  frames(10, 0.1);
  EXPECT_EQ(line(), 0);
  game("ADD_EXPERIENCE i64 5 0 3000");
  EXPECT_EQ(words("addExpText"), "+ 5 XP");
  game("EXPERIENCE i64 5 0");
  EXPECT_EQ(window->get<CanvasGroup>()->alpha, 0);
  game("EXPERIENCE i64 5 9");
  EXPECT_EQ(window->get<CanvasGroup>()->alpha, 1);
}

TEST_F(CharacterWindowsTest, TheBossIsShownUntilTheMapChanges) {
  open("boss-bar");
  auto& bar = *window->get<UIWindow>();
  EXPECT_FALSE(bar.IsOpen());
  game("BOSS_BATTLE_INFO u8 1 u16 6 f32 0.645 u16 7288 i64 0");
  EXPECT_TRUE(bar.IsOpen());
  EXPECT_EQ(words("lifePercentageText"), "64.5%");
  EXPECT_FALSE(isShown("rewardContainer"));
  game("BOSS_BATTLE_INFO u8 1 u16 6 f32 0.3 u16 7288 i64 25");
  EXPECT_TRUE(isShown("rewardContainer"));
  the<WorldEvents>().OnChangeMap.raise(2);
  EXPECT_FALSE(bar.IsOpen());
  game("BOSS_BATTLE_INFO u8 1 u16 6 f32 0.3 u16 7288 i64 25");
  kDisconnected->RaiseEvent();
  EXPECT_FALSE(bar.IsOpen()) << "on another channel, or after a lost link, nobody may fight it";
}

TEST_F(CharacterWindowsTest, ARowOfCellsShowsTenths) {
  auto& bar = make<UIComboPointsProgressBar>("player-frame");
  struct {
    f32 amount;
    i32 full;
    f32 next;
  } cases[] = {{0, 0, 0}, {0.57f, 5, 0.7f}, {0.06f, 0, 0.6f}, {0.995f, 10, 0}, {1, 10, 0}};
  ASSERT_EQ(bar._fillImages.size(), 10u);
  for (auto& c : cases) {
    bar.SetFillAmount(c.amount);
    for (i32 i = 0; i < 10; ++i)
      EXPECT_FLOAT_EQ(bar._fillImages[size_t(i)]->fillAmount, i < c.full ? 1 : i == c.full ? c.next : 0) << c.amount << " " << i;
  }
}

TEST_F(CharacterWindowsTest, BuffsStandInSevenColumnsAndCanBeFolded) {
  the<CharacterManager>().Init();
  open("buffs");
  auto& grid = *window->find("container")->get<Grid>();
  auto shown = [&] {
    int n = 0;
    for (auto* icon : grid.object->children()) n += icon->active();
    return n;
  };
  auto list = [](int count) {
    std::string packet = str("BUFF_LIST u8 ", count);
    for (int i = 1; i <= count; ++i) packet += str(" u16 ", i, " f32 0 0 0 i64 0 i32 0");
    return packet;
  };
  game(list(9));
  EXPECT_EQ(shown(), 9);
  EXPECT_EQ(grid.columns, 7);
  game(list(3));
  EXPECT_EQ(shown(), 3);
  EXPECT_EQ(grid.columns, 3);
  window->find("button")->get<Button>()->click();
  EXPECT_FALSE(isShown("container"));
  window->find("button")->get<Button>()->click();
  EXPECT_TRUE(isShown("container"));
}

TEST_F(CharacterWindowsTest, PointsAreSpreadFirstAndGivenAtOnce) {
  the<CharacterManager>().BaseClass = 4;  // which leads
  open("main-stats");
  std::vector<UINumberInput*> rows;
  window->all(rows);
  ASSERT_EQ(rows.size(), 5u);
  game("CHARACTER_POINTS i32 10 20 0 22 23 0 5 0 0 0 0");
  auto type = [&](size_t row, const std::string& text) { rows[row]->_numberInput->onEndEdit.raise(text); };
  type(0, "3");
  type(1, "99999");
  EXPECT_EQ(rows[1]->Value(), 7);
  EXPECT_EQ(words("pointsText"), "0");
  type(0, "-4");
  EXPECT_EQ(rows[0]->Value(), 0);
  type(0, "many");
  EXPECT_EQ(rows[0]->Value(), 0);
  rows[2]->OnClickPlus();
  EXPECT_EQ(rows[2]->Value(), 1);
  EXPECT_EQ(words("pointsText"), "2");
  std::vector<Text*> all;
  window->all(all);
  std::string stats;
  for (auto* t : all)
    if (t->object->name == "statText") stats += t->shown() + " ";
  EXPECT_EQ(stats, str("20 (<color=#", ItemColorType::GetColorString(ItemColorType::OPTION), ">+5</color>) 7 23 23 - "));

  window->find("confirm")->get<Button>()->click();
  ASSERT_EQ(sent(PacketCode::ADD_POINTS), 1u);
  EXPECT_EQ(received(PacketCode::ADD_POINTS).back(), (Bytes{0, 0, 0, 0, 7, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}));
  EXPECT_EQ(rows[1]->Value(), 0);
  rows[2]->OnClickPlus();  // before the server has taken the others
  game("CHARACTER_POINTS i32 0 20 7 23 23 0 5 0 0 0 0");
  EXPECT_EQ(words("pointsText"), "0");
  game("ADD_POINTS u8 0");
  window->find("confirm")->get<Button>()->click();
  EXPECT_EQ(sent(PacketCode::ADD_POINTS), 1u) << "nothing was chosen";
}

TEST_F(CharacterWindowsTest, StatSheetsShowWhatTheServerDefines) {
  open("character");
  window->get<UIWindow>()->Show();
  game(
      "CHARACTER_STATS_LIST u8 5 i32 1 u8 0 1 0 1 0 str \"{0} - {1}\" i32 2 u8 0 2 0 0 0 str \"{0}!\" i32 3 u8 0 2 0 0 0 str "
      "\"twice\""
      " i32 4 u8 1 1 0 2 0 str \"{0}%\" i32 5 u8 0 3 0 0 0 str \"{0}\"");
  game("CHARACTER_STATS u8 1 f32 3.7 -2.2 u8 2 f32 12.9 0 u8 3 f32 0 0");
  game("CHARACTER_DETAILED_STATS u8 1 f32 2.5");
  auto rows = [&] {  // their values
    std::vector<Text*> all;
    window->all(all, true);
    std::erase_if(all, [](Text* t) { return t->object->name != "valueText" || !t->object->parent()->find("warning"); });
    return all;
  };
  std::string values;
  for (auto* t : rows())
    if (t->object->parent()->active()) values += t->shown() + " ";
  EXPECT_EQ(values, "3 - -2 12! - 2.5% ");
  auto warnings = [&] {
    return std::ranges::count_if(rows(), [](Text* t) { return t->object->parent()->find("warning")->active(); });
  };
  game("STAT_TRANSFER_DATA u8 0 1 2 f32 10 1 1");
  EXPECT_EQ(warnings(), 1);
  auto& tips = make<UIToolTipManager>("tooltip");
  PointerEvent e;
  rows()[0]->object->above<PointerTarget>()->onPointerDown(e);
  EXPECT_EQ(tips.Text->text.find('{'), std::string::npos) << tips.Text->text;
  game("STAT_TRANSFER_DATA");
  EXPECT_EQ(warnings(), 0);
}

TEST_F(CharacterWindowsTest, AnAmountOfMoney) {
  auto& money = make<UICurrency>("currency");
  struct {
    i64 value, max;
    bool hide;
    const char* text;
  } cases[] = {{1500, 3000, false, "1.500/3.000"}, {0, 0, false, "0"}, {0, 0, true, ""}, {7, 0, true, "7"}};
  for (auto& c : cases) {
    money._disableOnNullValue = c.hide;
    money.SetValue(c.value, c.max);
    EXPECT_EQ(money._valueText->text, c.text);
    EXPECT_EQ(money._icon->object->active(), *c.text != 0);
  }
}

// ---- the target
struct TargetFrameTest : CharacterWindowsTest {
  UITargetFrame* frame = nullptr;
  TargetFrameTest() {
    enter(0, 50.5f, 50.5f);
    frame = open("target-frame").get<UITargetFrame>();
  }
  f32 closeAt() { return Rect::of(frame->_buttonClose.get())->at.x; }
  bool offersMenu() {
    frame->Menu->setActive(false);
    frame->OnClick();
    return frame->Menu->active();
  }
};

TEST_F(TargetFrameTest, ShowsWhomThePlayerHasChosen) {
  EXPECT_FALSE(frame->IsOpen());
  monster(7, 52, 50, 2, 150);
  ViewportManager::SetTarget(7);
  frames(1);
  EXPECT_TRUE(frame->IsOpen());
  EXPECT_EQ(frame->Power->Text->text, "100%");
  EXPECT_EQ(closeAt(), -30);
  EXPECT_FALSE(frame->Avatar->active());
  game("VIEWPORT_LEVEL u32 7 i32 9");
  frames(1);
  EXPECT_TRUE(frame->LevelText->text.find('9') != std::string::npos);

  player(500, 52, 50);
  ViewportManager::SetTarget(500);
  EXPECT_EQ(frame->_nameText->text, "Tam");
  EXPECT_EQ(closeAt(), 30);
  game("UPDATE_NAME u32 500 str \"Ilse\" u8 0 str \"\" \"\"");
  EXPECT_EQ(frame->_nameText->text, "Ilse");
  frame->OnClickClose();
  EXPECT_FALSE(frame->IsOpen());
  EXPECT_EQ(ViewportManager::Target(), ViewportManager::kNone);
}

TEST_F(TargetFrameTest, OnlyPlayersWithinReachCanBeAsked) {
  monster(7, 51, 50);
  ViewportManager::SetTarget(7);
  EXPECT_FALSE(offersMenu());
  player(500, 54.5f, 50.5f);
  ViewportManager::SetTarget(500);
  EXPECT_TRUE(offersMenu());
  frame->OnClickDuel();
  EXPECT_FALSE(frame->Menu->active());
  EXPECT_EQ(sent(PacketCode::DUEL_REQUEST), 1u);
  std::vector<std::string> lines;
  the<ChatManager>().OnAddEventMessage.on(&owner, [&](const std::string& s, Color) { lines.push_back(s); });
  player(501, 54.52f, 50.5f);
  ViewportManager::SetTarget(501);
  EXPECT_FALSE(offersMenu());
  EXPECT_EQ(lines, std::vector{TextManager::GetText(935)});
  frame->OnClickDuel();
  EXPECT_EQ(sent(PacketCode::DUEL_REQUEST), 1u);
}

TEST_F(CharacterWindowsTest, WhoeverIsTouchedAgainCanBeAsked) {
  enter(0, 50.5f, 50.5f);
  object("eye")->add<Camera>();
  open("target-option");
  std::vector<std::string> lines;
  the<ChatManager>().OnAddEventMessage.on(&owner, [&](const std::string& s, Color) { lines.push_back(s); });
  auto touch = [&](WorldPlayer& whom) {
    whom.Collider->capsule->onClick.raise();
    return isShown("menu");
  };
  auto &near = player(500, 52.5f, 50.5f), &far = player(501, 55.5f, 50.5f);
  EXPECT_FALSE(touch(near));
  EXPECT_TRUE(touch(near));
  ViewportManager::SetTarget(far.ID);
  EXPECT_FALSE(isShown("menu"));
  for (int i = 0; i < 3; ++i) ViewportManager::SetTarget(far.ID);  // as with each heal
  EXPECT_TRUE(lines.empty());
  EXPECT_FALSE(touch(far));
  EXPECT_EQ(lines, std::vector{TextManager::GetText(935)});
}
}  // namespace
