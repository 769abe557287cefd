#include "ui/list.h"

#include "engine/ui/layout.h"

#include "tests/ui/fixture.h"

namespace {
struct Line : UIScrollViewItem {
  int number = 0;
  f32 height = 50;
};
struct LineRow : UIScrollComponent {
  int number = -1;
  static inline int binds = 0;
  void UpdateView(UIScrollViewItem& i) override {
    auto& l = static_cast<Line&>(i);
    ++binds;
    number = l.number;
    object->get<LayoutElement>()->preferred = {-1, l.height};
  }
};
COMPONENT(LineRow, UIScrollComponent)

struct ListTest : CanvasFixture {
  struct Source : TemplateSource {
    std::optional<File> read(sv name) override {
      if (name != "line-row") return {};
      return File{"line-row", "<o size=\"300 50\"><LineRow/><LayoutElement/></o>"};
    }
    std::vector<std::string> names() const override { return {"line-row"}; }
  };
  template <class List>
  List* make(bool fit = false) {
    the<Templates>().add(std::make_unique<Source>());
    auto* o = box({0, 0}, {300, 400});
    o->setActive(false);
    auto* content = object("content", o);
    content->add<Rect>()->setSize({300, 0});
    auto* view = o->add<ScrollView>();
    view->content = content;
    auto* list = o->add<List>();
    list->_view = view;
    list->_rowTemplate = Template::find("line-row");
    list->_gap = 0;
    list->IsContentFit = fit;
    o->setActive(true);
    return list;
  }
  static std::vector<ScrollItem> lines(int n) {
    std::vector<ScrollItem> all;
    for (int i = 0; i < n; ++i) {
      auto l = std::make_shared<Line>();
      l->number = i;
      l->height = f32(20 + i % 7 * 10);
      all.push_back(l);
    }
    return all;
  }
  std::vector<int> shown(UIScrollRect* list) {
    std::vector<LineRow*> rows;
    list->object->all(rows);
    std::vector<int> numbers;
    for (auto* r : rows) numbers.push_back(r->number);
    std::sort(numbers.begin(), numbers.end());
    return numbers;
  }
};

TEST_F(ListTest, OnlyWhatIsSeenExists) {
  auto* list = make<UIScrollRect>();
  list->SetItems(lines(10000));  // before it has started
  frames(2);
  EXPECT_EQ(shown(list), (std::vector<int>{0, 1, 2, 3, 4, 5, 6, 7}));
  list->ScrollToEnd(false);
  frames(2);
  EXPECT_EQ(shown(list).back(), 9999);
  EXPECT_LE(list->_view->content->children().size(), 10u);
  auto* last = list->Data().back().get();
  EXPECT_EQ(static_cast<LineRow*>(list->GetHolder(last))->number, 9999);
  list->RemoveItem(last);
  frames(2);
  EXPECT_EQ(shown(list).back(), 9998);
  list->RemoveItems();
  frames(1);
  EXPECT_TRUE(shown(list).empty());
  list->ScrollToEnd(true);
}

TEST_F(ListTest, WhoeverSearchesFarDownSeesWhatIsFound) {
  auto* list = make<UIScrollRect>();
  list->SetItems(lines(100));
  frames(2);
  for (bool scrolls : {false, true}) {
    list->ScrollToEnd(scrolls);
    frames(10);
    list->SetItems(lines(3));
    frames(1);
    EXPECT_EQ(list->_view->offset(), Vec2());
    EXPECT_EQ(shown(list), (std::vector<int>{0, 1, 2}));
    list->SetItems(lines(100));
    frames(1);
  }
}

TEST_F(ListTest, TheWheelLeavesTheEndAlsoWhenALineHasJustCome) {
  auto* list = make<UIScrollRect>(true);
  list->SetItems(lines(300));
  frames(2);
  list->ScrollToEnd(false);
  the<Input>().movePointer(the<Canvases>().toPixels({150, 1290}));
  for (int i = 0; i < 30; ++i) the<Input>().addWheel({0, 0.3f}), frames(1), the<Input>().endFrame();
  EXPECT_LT(shown(list).back(), 290);
}

TEST_F(ListTest, RowsTakeTheHeightOfTheirContent) {
  auto* list = make<UIScrollRect>(true);
  list->SetItems(lines(100));
  frames(2);
  f32 y = 0;
  for (int i = 0; i < 5; ++i) {
    auto* row = list->GetHolder(list->Data()[size_t(i)].get());
    EXPECT_EQ(Rect::of(row->object)->at.y, -y);
    y += f32(20 + i % 7 * 10);
  }
}

TEST_F(ListTest, WhatCameBeforeTheStartStandsFirst) {
  auto* list = make<UIScrollRect>();
  auto all = lines(3);
  list->AddItem(all[1]);
  list->AddItem(all[0], false);
  list->StartEvent.on(list, [&] {
    EXPECT_EQ(list->Count(), 0u);
    list->AddItem(all[2]);
  });
  list->Stop();  // not before it has started
  frames(1);
  EXPECT_EQ(list->Data(), all);
  EXPECT_EQ(shown(list), (std::vector<int>{0, 1, 2}));
  list->Stop();
  list->RemoveItems();
  frames(1);
  EXPECT_EQ(shown(list).size(), 3u);
  list->Resume();
  frames(1);
  EXPECT_TRUE(shown(list).empty());
}

// A chat: lines of all heights, the end in view, then back up through lines that nobody has measured yet.
TEST_F(ListTest, TheEndIsTheEndAndNothingJumps) {
  auto* list = make<UIScrollRect>(true);
  list->SetItems(lines(500));
  frames(1);
  auto bottomOf = [&](size_t i) {
    auto* row = list->GetHolder(list->Data()[i].get());
    if (!row) return -1.f;
    Vec2 c[4];
    Rect::of(row->object)->corners(c);
    return c[0].y - (1440 - 400);  // above the lower edge of the view
  };
  for (bool smooth : {false, true}) {
    list->AddItem(lines(7).back());  // 80 high
    list->ScrollToEnd(smooth);
    frames(smooth ? 40 : 1);
    EXPECT_NEAR(bottomOf(list->Count() - 1), 0, 0.1) << smooth;
  }
  auto* view = list->_view.get();
  for (int i = 0; i < 200; ++i) {
    size_t seen = list->Count() - 1;
    while (bottomOf(seen) < 200) --seen;  // a row in the middle
    f32 before = bottomOf(seen);
    view->setOffset(view->offset() - Vec2{0, 25});
    frames(1);
    ASSERT_NEAR(bottomOf(seen), before - 25, 0.1) << i;
  }
  size_t read = list->Count() - 1;
  while (bottomOf(read) < 200) --read;
  const f32 before = bottomOf(read);
  for (int i = 0; i < 30; ++i) list->RemoveItem(list->Data()[0].get());  // the oldest lines of a chat
  frames(1);
  EXPECT_NEAR(bottomOf(read - 30), before, 0.1);
  list->ScrollToTop(true);
  frames(60);
  EXPECT_EQ(view->offset().y, 0);
  EXPECT_EQ(shown(list)[0], 30);
}

TEST_F(ListTest, RowsAreMeasuredAnewWhenTheyMayHaveChanged) {
  auto* list = make<UIScrollRect>(true);
  auto all = lines(4);  // 20, 30, 40, 50
  list->SetItems(all);
  frames(1);
  auto top = [&](size_t i) { return -Rect::of(list->GetHolder(all[i].get())->object)->at.y; };
  auto& first = static_cast<Line&>(*all[0]);
  first.height = 100;
  list->UpdateHolder(&first);  // nobody said that its size is another one
  frames(1);
  EXPECT_EQ(top(3), 90);
  first.HasPendingSizeChange = true;
  list->UpdateHolder(&first);
  frames(1);
  EXPECT_EQ(top(3), 170);
  static_cast<Line&>(*all[1]).height = 60;
  Rect::of(list->object)->setSize({500, 400});
  frames(1);
  EXPECT_EQ(top(3), 200);
  list->object->setActive(false);
  list->ScrollToEnd(true);  // nothing while it is hidden
  EXPECT_FALSE(list->_view->isScrolling());
}

TEST_F(ListTest, GridsShowWhatWasPushed) {
  auto* grid = make<UIScrollRectGrid>();
  grid->_cellsPerLine = 3;
  frames(1);
  for (auto& l : lines(7)) grid->AddItem(l);
  frames(1);
  EXPECT_TRUE(shown(grid).empty());
  grid->AddItems();
  frames(1);
  EXPECT_EQ(shown(grid).size(), 7u);
  auto* fifth = grid->GetHolder(grid->Data()[4].get());
  EXPECT_EQ(Rect::of(fifth->object)->at, (Vec2{300, -50}));
}

// Clicks on first, previous, next and last: which buttons answer, and the page that is told.
TEST_F(ListTest, PagesStayWithinTheirLimits) {
  auto* page = box({0, -600}, {10, 10})->add<UIPage>();
  page->_pageText = box({}, {10, 10})->add<Text>();
  void (UIPage::* calls[])() = {&UIPage::OnClickFirst, &UIPage::OnClickPrevious, &UIPage::OnClickNext, &UIPage::OnClickLast};
  Ref<CanvasGroup>* groups[] = {&page->_firstButton, &page->_previousButton, &page->_nextButton, &page->_lastButton};
  for (int i = 0; i < 4; ++i) {
    auto* o = box({f32(i) * 100, -100}, {90, 90});
    *groups[i] = o->add<CanvasGroup>();
    o->add<Button>()->onClick.on(page, [page, call = calls[i]] { (page->*call)(); });
  }
  std::string went;
  page->_onPageChanged.on(page, [&](i32 p) { went += std::to_string(p); });
  struct {
    i32 current, most;
    bool state;
    const char *went, *text;  // one digit for each button that answers
  } cases[] = {{1, 0, true, "", "-"},         {1, 1, true, "", "1 - 1"},   {1, 3, true, "23", "1 - 3"},
               {2, 3, true, "1133", "2 - 3"}, {3, 3, true, "12", "3 - 3"}, {2, 3, false, "", "2 - 3"},
               {5, 3, true, "14", "5 - 3"}};
  for (auto& c : cases) {
    SCOPED_TRACE(str(c.current, " of ", c.most));
    went.clear();
    for (int i = 0; i < 4; ++i) {
      page->SetPages(c.current, c.most);
      page->SetStatesButtons(c.state);
      EXPECT_EQ(page->_pageText->text, c.text);
      click({f32(i) * 100 + 45, 1300});
    }
    EXPECT_EQ(went, c.went);
  }
  page->SetPageData(21, 10);
  EXPECT_EQ(page->_pageText->text, "1 - 3");
  page->SetPageData(0, 10);
  EXPECT_EQ(page->_pageText->text, "-");
}
}  // namespace
