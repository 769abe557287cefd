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

TEST_F(ListTest, PagesStayWithinTheirLimits) {
  auto* page = box({}, {10, 10})->add<UIPage>();
  std::string went;
  page->_onPageChanged.on(page, [&](i32 p) { went += std::to_string(p); });
  page->SetPageData(21, 10);
  page->OnClickPrevious();
  page->OnClickNext();
  page->OnClickLast();
  page->OnClickNext();
  page->OnClickFirst();
  EXPECT_EQ(went, "231");
  page->SetPageData(0, 10);
  page->OnClickNext();
  EXPECT_EQ(went, "231");
}
}  // namespace
