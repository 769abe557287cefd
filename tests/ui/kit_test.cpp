#include "engine/ui/layout.h"
#include "net/network_manager.h"
#include "tests/ui/fixture.h"
#include "ui/drag_object.h"
#include "ui/fixed_lists.h"
#include "ui/hit_filters.h"
#include "ui/kit_controls.h"
#include "ui/kit_displays.h"
#include "ui/numeric_pad.h"
#include "ui/passing_menu.h"
#include "ui/popup.h"
#include "ui/schemes.h"
#include "ui/transitions.h"

namespace {
struct KitTest : CanvasFixture {};

TEST_F(KitTest, ProgressBarsSnapToSteps) {
  auto* image = box({}, {100, 10})->get<Image>();
  auto* bar = make<UI::UIProgressBar>([&](auto& b) { b.m_TargetImage = image, b.m_Steps = 5, b.m_FillAmount = 0; });
  int changes = 0;
  bar->onChange.on(bar, [&](f32) { ++changes; });
  bar->SetCurrentStep(2);
  EXPECT_FLOAT_EQ(bar->fillAmount(), 0.5f);
  bar->SetFillAmount(0.5f);
  EXPECT_EQ(changes, 1);
  bar->AddFill();
  EXPECT_FLOAT_EQ(bar->fillAmount(), 0.75f);
  bar->SetFillAmount(0.6f);
  EXPECT_FLOAT_EQ(image->fillAmount, 0.5f);
}

TEST_F(KitTest, SwitchSelect) {
  auto* s = make<UI::UISwitchSelect>([&](auto& s) {
    s.m_Text = text(), s.m_PrevButton = button(), s.m_NextButton = button();
    s.m_Options = {"One", "Two", "Three"}, s.m_SelectedItem = "Three", s.m_loop = false;
  });
  std::vector<i32> chosen;
  s->onChange.on(s, [&](i32 i, const std::string&) { chosen.push_back(i); });
  EXPECT_FALSE(s->m_NextButton->object->active());
  s->OnNextButtonClick();  // already at the end
  s->SelectOption("three");
  EXPECT_TRUE(chosen.empty());
  s->m_loop = true;
  s->OnNextButtonClick();
  s->SelectOption("TWO");
  s->SelectOption("four");
  s->RemoveOption("Two");  // the chosen one is gone: the first takes its place
  EXPECT_EQ(chosen, (std::vector<i32>{0, 1, 0}));
  EXPECT_EQ(s->m_Text->text, "One");
}

TEST_F(KitTest, APassingMenuOutlastsTheDoubleClickThatBringsItUpAndNoOtherTouch) {
  SceneObject* menu = make<UIPassingMenu>([](auto&) {}, {200, 100}, {1200, -200})->object;
  menu->setActive(false);
  const Vec2 there{600, 400}, beside{900, 400};
  auto* maker = box({580, -1020}, {40, 40})->add<Button>();
  maker->onClick.on(menu, [menu, answers = 1]() mutable { menu->setActive(answers-- > 0 || menu->active()); });
  click(there);
  pointer(there, true), pointer(there, false);
  EXPECT_TRUE(menu->active());
  pointer(beside, true), pointer(beside, false);
  EXPECT_FALSE(menu->active());
}

TEST_F(KitTest, PagesOfAGrid) {
  auto* page = make<GridPage>([](auto&) {});
  struct {
    i32 count, perPage, pages;
  } cases[] = {{0, 10, 1}, {10, 10, 1}, {11, 10, 2}, {5, 0, 1}};
  for (auto& c : cases) {
    page->Load(c.count, c.perPage);
    EXPECT_EQ(page->MaxPage(), c.pages) << c.count << " by " << c.perPage;
  }
  int turned = 0, wanted = 0;
  page->Load(20, 10);
  page->onPageChange.on(page, [&] { ++turned; });
  page->onNextReached.on(page, [&] { ++wanted; });
  page->OnClickNext();
  page->OnClickNext();
  EXPECT_EQ(std::tuple(page->CurrentPage(), turned, wanted), std::tuple(2, 1, 1));
  page->InstantChange = false;  // now a click only asks
  page->OnClickPrevious();
  EXPECT_EQ(std::pair(page->CurrentPage(), page->NextPage()), std::pair(2, 1));
  page->SimpleLoad(1, 7, false);
  EXPECT_EQ(std::pair(page->CurrentPage(), page->MaxPage()), std::pair(1, 7));
}

struct Line : UIFixedContentModel {
  explicit Line(int n) : number(n) {}
  int number;
};
struct LineItem : UIFixedContentItem {
  int number = 0;
  void UpdateItem(UIFixedContentModel& m) override { number = static_cast<Line&>(m).number; }
};
COMPONENT(LineItem, UIFixedContentItem)
struct LineSource : TemplateSource {
  std::optional<File> read(sv name) override {
    if (name != "line") return {};
    return File{"line", "<o size=\"300 50\"><CanvasGroup/><LineItem CanvasGroup=\".\"/></o>"};
  }
  std::vector<std::string> names() const override { return {"line"}; }
};
TEST_F(KitTest, FixedContentKeepsTheNewest) {
  the<Templates>().add(std::make_unique<LineSource>());
  auto* list = make<UIFixedContent>([](auto& l) { l.Template = Template::find("line"), l.Count = 3, l.Duration = 1; });
  for (int i = 1; i <= 4; ++i) list->AddItem(std::make_shared<Line>(i));
  std::vector<int> shown;
  for (auto* row : list->object->children()) shown.push_back(row->get<LineItem>()->number);
  EXPECT_EQ(shown, (std::vector<int>{4, 3, 2}));
  frames(40, 0.1);  // a second, then a second of fading
  for (auto* row : list->object->children()) EXPECT_EQ(row->get<CanvasGroup>()->alpha, 0);
  EXPECT_FALSE(list->isEnabled());
}

TEST_F(KitTest, AReleasedPanelGlidesAndStops) {
  auto* panel = box({300, -300}, {200, 100});
  auto* drag = panel->add<UIDragObject>();
  drag->m_Target = panel;
  drag->m_Vertical = false;
  Rect* r = Rect::of(panel);
  pointer({350, 1100}, true);
  for (f32 x : {400.f, 450.f, 500.f}) pointer({x, 700}, true);
  f32 y = r->at.y, released = r->at.x;
  EXPECT_FLOAT_EQ(released, 400);  // counted from where the drag began
  EXPECT_FLOAT_EQ(y, -300);
  pointer({500, 700}, false);
  frames(5);
  f32 gliding = r->at.x;
  EXPECT_GT(gliding, released + 10);
  frames(600);
  f32 still = r->at.x;
  frames(10);
  EXPECT_NEAR(r->at.x, still, 0.01f);
  EXPECT_FLOAT_EQ(r->at.y, y);
}

TEST_F(KitTest, TransitionsFollowTheStrongestState) {
  auto* image = box({}, {100, 100})->get<Image>();
  auto* toggle = box({0, -600}, {40, 40})->add<Toggle>();
  auto* t = make<UIHighlightTransition>([&](auto& t) {
    t.m_TargetGraphic = image, t.m_Duration = 0, t.m_UseToggle = true, t.m_TargetToggle = toggle;
    t.m_HighlightedColor = {0.1f, 0, 0, 1}, t.m_SelectedColor = {0.2f, 0, 0, 1}, t.m_PressedColor = {0.3f, 0, 0, 1},
    t.m_ActiveColor = {0.4f, 0, 0, 1};
  });
  PointerEvent e;
  auto red = [&] { return image->tint().r; };
  EXPECT_EQ(image->tint().a, 0);  // an overlay that nobody touches cannot be seen
  t->onPointerEnter(e);
  EXPECT_FLOAT_EQ(red(), 0.1f);
  t->onSelect();
  t->onPointerExit(e);
  EXPECT_FLOAT_EQ(red(), 0.2f);
  t->onPointerEnter(e);
  t->onPointerDown(e);
  EXPECT_FLOAT_EQ(red(), 0.3f);
  toggle->set(true);
  t->onPointerUp(e);
  EXPECT_FLOAT_EQ(red(), 0.4f);
  toggle->set(false);
  t->onDeselect();
  EXPECT_FLOAT_EQ(red(), 0.1f);
}

TEST_F(KitTest, NumericPad) {
  auto* pad = make<UINumericPad>([&](auto& p) { p.NumberText = text(); });
  int ok = 0;
  pad->Show();
  pad->Assign([&] { ++ok; }, {});
  for (i32 d : {0, 5, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9}) pad->OnClickNumber(d);
  EXPECT_EQ(pad->NumberText->text, "5012345678");
  EXPECT_EQ(pad->GetValue(), INT32_MAX);
  press(Key::Delete);
  press(Key::Digit7);
  EXPECT_EQ(pad->GetValue(), 7);
  press(Key::Return);
  EXPECT_EQ(std::pair(ok, pad->IsOpen()), std::pair(1, false));
  pad->Show();  // forgets who asked before
  pad->OnClickOK();
  EXPECT_EQ(ok, 1);
  pad->Show();
  NetworkManager::Get().OnDisconnect.raise();
  EXPECT_FALSE(pad->IsOpen());
}

TEST_F(KitTest, GroupsGrowWithTheirChildren) {
  using Fit = UILayoutGroup::ContentFit;
  struct {
    Fit fit;
    f32 height;
  } cases[] = {{Fit::Dynamic, 80}, {Fit::MinSize, 100}, {Fit::None, 100}};
  for (auto& c : cases) {
    auto* group = make<UILayoutGroup>(
        [&](auto& g) {
          g.Layout = UILayoutGroup::LayoutType::Vertical, g.Padding = {0, 0, 4, 6}, g.Spacing = 5, g.VerticalFit = c.fit;
        },
        {100, 100});
    for (int i = 0; i < 4; ++i) box({}, {50, 20}, group->object)->add<UILayoutElement>();
    frames(2);
    group->object->children()[1]->setActive(false);  // takes no place
    EXPECT_FLOAT_EQ(Rect::of(group->object)->extent().y, c.height);
    EXPECT_FLOAT_EQ(Rect::of(group->object->children()[3])->at.y, -54);
  }
}

TEST_F(KitTest, CrowdedRowsAskThoseThatMayShrink) {
  auto* row = box({}, {300, 50});
  row->add<Row>();
  SceneObject* items[] = {box({}, {100, 50}, row), box({}, {200, 50}, row), box({}, {100, 50}, row)};
  auto ask = [&](int i, f32 least, f32 preferred) {
    auto* e = items[i]->add<LayoutElement>();
    e->least.x = least, e->preferred.x = preferred;
  };
  ask(1, 50, 200);
  ask(2, 75, 100);
  auto widths = [&](f32 room) {
    Rect::of(row)->setWidth(room);
    frames(1);
    std::vector<f32> all;
    for (auto* i : items) all.push_back(std::round(Rect::of(i)->extent().x));
    return all;
  };
  EXPECT_EQ(widths(500), (std::vector<f32>{100, 200, 100}));
  EXPECT_EQ(widths(330), (std::vector<f32>{100, 140, 90}));
  EXPECT_EQ(widths(100), (std::vector<f32>{100, 50, 75}));
}

TEST_F(KitTest, AFingersReachEndsWhereAnotherControlBegins) {
  std::string pressed;
  auto control = [&](const char* name, Vec2 at) {
    auto* b = box(at, {200, 72})->add<Button>();
    b->onClick.on(b, [&, name] { pressed += name; });
    auto* reach = box({-20, 30}, {240, 132}, b->object);
    reach->add<HitFilter>()->shape = HitFilter::Shape::Around;
    return b;
  };
  control("upper ", {100, -100});
  auto* lower = control("lower ", {100, -180});
  auto* inside = control("inside ", {0, 0});
  inside->object->setParent(lower->object);
  Rect::of(inside->object)->setSize({40, 20});
  Rect::of(inside->object)->setAt({100, -30});
  for (f32 y : {1339, 1269, 1259, 1264, 1350}) click({110, y});  // both edges of the upper one, the lower one, between, above
  EXPECT_EQ(pressed, "upper upper lower upper upper ");
  click({195, 1240});  // beside the small one
  EXPECT_EQ(pressed, "upper upper lower upper upper inside ");
}

TEST_F(KitTest, ShapesThatTakePointers) {
  auto* o = box({0, 0}, {300, 400});
  Rect& r = *Rect::of(o);
  Vec2 middle = r.box().center();
  auto* circle = o->add<UICircularRaycastFilter>();  // 70 % of the way to the corner, 250 away
  EXPECT_TRUE(circle->hits(r, middle + Vec2{0, 174}));
  EXPECT_FALSE(circle->hits(r, middle + Vec2{0, 176}));
  auto* part = o->add<UIRectangularRaycastFilter>();
  part->m_ScaleX = 0.5f, part->m_Borders = {10, 0, 0, 0}, part->m_Offset = {100, 0};
  EXPECT_FALSE(part->hits(r, middle + Vec2{34, 0}));
  EXPECT_TRUE(part->hits(r, middle + Vec2{36, 0}));
  EXPECT_TRUE(part->hits(r, middle + Vec2{174, 0}));
}
}  // namespace
