#include "ui/extensions.h"

#include "tests/data/data_fixture.h"
#include "tests/ui/fixture.h"
#include "ui/tab.h"
#include "ui/tooltip.h"
#include "ui/ui_text.h"

namespace {
struct ExtensionsTest : CanvasFixture {
  std::map<std::string, std::string> files;
  ExtensionsTest() {
    the<DataFiles>().read = [this](sv bundle, sv asset) { return files[str(bundle, "/", asset)]; };
  }
};

TEST_F(ExtensionsTest, ElementsShowWhatTheTablesSay) {
  files["database/ColorPallete"] = "3\t255\t0\t0\n10\t128\t128\t128";
  files["database/Item"] = "1\t2\tBlade";
  auto& tables = the<Database::Tables>();
  load(tables);
  Sprite blade, usual;
  tables.itemInfo.change(514)->Icon = &blade;

  auto* image = box({}, {10, 10})->get<Image>();
  image->setSprite(&usual);
  EngineExtensions::SetColorId(*image, 3);
  EXPECT_EQ(image->color, (Color{1, 0, 0, 1}));
  EngineExtensions::SetDisabled(*image, 0.5f);
  EXPECT_EQ(image->color.hex(true), "80808080");
  EngineExtensions::SetItemIcon(*image, 7);
  EngineExtensions::SetSkillIcon(*image, 7);
  EXPECT_EQ(image->sprite, &usual);
  EngineExtensions::SetItemIcon(*image, 514);
  EXPECT_EQ(image->sprite, &blade);
}

TEST_F(ExtensionsTest, GroupsThatCannotActAreDimmed) {
  auto* group = root->add<CanvasGroup>();
  EngineExtensions::SetState(group, false);
  EXPECT_FALSE(group->interactable || group->blocksHits);
  EXPECT_EQ(group->alpha, 0.5f);
  EngineExtensions::SetState(group, false, false);
  EXPECT_EQ(group->alpha, 1);
  EngineExtensions::SetState(group, true, true, 0.9f, 0);
  EXPECT_TRUE(group->interactable && group->blocksHits);
  EXPECT_EQ(group->alpha, 0.9f);
}

TEST_F(ExtensionsTest, OneOfSeveralIsOn) {
  std::map<i32, Ref<UITab>> tabs;
  for (i32 id : {4, 9}) tabs[id] = box({}, {10, 10})->add<UITab>();
  std::string states;
  for (i32 id : {9, 4, 5}) {
    MyUtil::SetTabState(tabs, id);
    for (auto& [_, tab] : tabs) states += tab->isOn ? '1' : '0';
  }
  EXPECT_EQ(states, "011000");
}

TEST_F(ExtensionsTest, PanelsOpenTowardsTheRoomierSide) {
  auto* canvas = Rect::of(root);
  auto* panel = Rect::of(box({}, {200, 100}));
  struct Case {
    Vec2 pixel, pivot;
  };
  for (auto& c : {Case{{100, 100}, {0, 0}}, {{100, 700}, {0, 1}}, {{1200, 700}, {1, 1}}, {{1200, 100}, {1, 0}}}) {
    pointer(the<Canvases>().toUnits(c.pixel), false);
    MyUtil::UpdatePositionAndPivot(c.pixel, *panel, *canvas);
    EXPECT_EQ(panel->pivot, c.pivot);
    Vec2 at = the<Canvases>().toPixels(panel->toCanvas() * Vec2());
    EXPECT_NEAR(at.x, c.pixel.x, 0.01f);
    EXPECT_NEAR(at.y, c.pixel.y, 0.01f);
  }
  EXPECT_EQ(MyUtil::VectorPivotToCorner({0.5f, 0}), MyUtil::TopRight);
  EXPECT_EQ(MyUtil::GetOppositeCorner(7), MyUtil::BottomLeft);
}

TEST_F(ExtensionsTest, ALabelFollowsItsTextIdAndTheLanguage) {
  files["database/Text"] = "<t><a id='1'>One</a><a id='2'>Two</a></t>";
  files["database_french/Text"] = "<t><a id='1'>Un</a></t>";
  LanguageManager::LoadDatabase(true);
  auto* text = box({}, {10, 10})->add<Text>();
  text->text = "as drawn";
  auto* label = text->object->add<UIText>();
  auto says = [&] { return text->shown(); };
  EXPECT_EQ(says(), "as drawn");
  label->SetTextId(99);  // there is no such text
  EXPECT_EQ(says(), "as drawn");
  label->SetTextId(1);
  EXPECT_EQ(says(), "One");
  LanguageManager::ChangeLanguage("French", false);
  EXPECT_EQ(says(), "Un");
  label->setEnabled(false);
  EXPECT_EQ(says(), "");
  label->SetTextId(2);
  EXPECT_EQ(says(), "");
  label->setEnabled(true);
  EXPECT_EQ(says(), "Two");
}
}  // namespace
