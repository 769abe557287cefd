// Thumbs touch twice, 150 to 250 ms apart: the second touch must not hit what has come to its place since the first one.
#include "engine/ui/layout.h"
#include "tests/ui/fixture.h"
#include "ui/list.h"
#include "ui/pool.h"

namespace {
struct Ware : UIScrollViewItem {
  explicit Ware(char n) : name(n) {}
  char name;
};
struct WareRow : UIScrollComponent {  // whoever takes what it shows hears of it
  char name = 0;
  static inline std::function<void(WareRow&)> taken;
  u32 handles() const override { return Click; }
  void onPointerClick(PointerEvent&) override { taken(*this); }
  void UpdateView(UIScrollViewItem& i) override { name = static_cast<Ware&>(i).name; }
};
COMPONENT(WareRow, UIScrollComponent)

struct TouchTest : CanvasFixture, testing::WithParamInterface<bool> {  // with a finger, or with the mouse
  struct Source : TemplateSource {
    std::optional<File> read(sv name) override {
      if (name != "ware-row") return {};
      return File{"ware-row", "<o size=\"400 100\"><Image/><WareRow/></o>"};
    }
    std::vector<std::string> names() const override { return {"ware-row"}; }
  };
  static constexpr Vec2 kPlace{200, 1240};
  std::string heard;
  i64 id = 0;

  void touch(Vec2 at = kPlace, f64 held = 0) {
    auto hand = [&](bool down) { GetParam() ? finger(id, at, down) : pointer(at, down); };
    ++id;  // a new one each time, as far as the system says
    hand(true);
    if (the<Pointers>().pressOnWorld()) heard += "world ";
    if (held > 0) frames(1, held);
    hand(false);
    frames(1, 0.12);
  }
  std::string twiceAndOnceMore() {  // too fast, and when he has seen what is there now
    touch(), touch();
    const std::string fast = std::exchange(heard, "");
    frames(1, 0.2), touch();
    return fast + "| " + heard;
  }
  SceneObject* says(std::string word, std::function<void()> then = {}) {
    auto* o = box({0, 0}, {400, 400});
    auto* b = o->add<Button>();
    b->onClick.on(b, [this, word, then] {
      heard += word + " ";
      if (then) then();
    });
    return o;
  }
};

TEST_P(TouchTest, AWindowThatClosesLeavesTheWorldAlone) {
  SceneObject* window = says("close", [&] { window->setActive(false); });
  EXPECT_EQ(twiceAndOnceMore(), "close | world ");
}
TEST_P(TouchTest, ADialogThatOpensIsReadFirst) {
  SceneObject* yes = nullptr;
  says("pay", [&] { yes->setActive(true); });
  yes = says("yes");
  yes->setActive(false);
  EXPECT_EQ(twiceAndOnceMore(), "pay | yes ");
}
TEST_P(TouchTest, WhoeverGoesOnTappingIsHeard) {
  SceneObject* window = says("close", [&] { window->setActive(false); });
  for (int i = 0; i < 4; ++i) touch();  // 0.15 s each
  EXPECT_EQ(heard, "close world ");
}

TEST_P(TouchTest, WhatPaysRestsForTheWholeSecondTouch) {
  Button* pay = nullptr;
  pay = says("pay", [&] { pay->rest(); })->get<Button>();
  touch(), touch(kPlace, 0.4);
  EXPECT_EQ(heard, "pay ");
  touch();
  EXPECT_EQ(heard, "pay pay ");
}

TEST_P(TouchTest, ARowThatMovesUpIsAnotherOne) {
  the<Templates>().add(std::make_unique<Source>());
  auto* pool = UIPool::find("ware-row");
  auto* column = box({0, -150}, {400, 400});
  column->add<Column>();
  auto* scrolls = box({0, -150}, {400, 400});
  scrolls->setActive(false);
  auto* list = scrolls->add<UIScrollRect>();
  list->_view = scrolls->add<ScrollView>();
  list->_view->content = box({}, {400, 0}, scrolls);
  list->_rowTemplate = Template::find("ware-row");

  std::string left;
  auto fill = [&] {
    pool->AddAll(column);
    for (char name : left) pool->Get<WareRow>(column)->name = name;
  };
  auto fillList = [&] {
    scrolls->setActive(true);
    std::vector<ScrollItem> all;
    for (char name : left) all.push_back(std::make_shared<Ware>(name));
    list->SetItems(std::move(all));
  };
  struct {
    const char* how;
    std::function<void()> begin;
    std::function<void(WareRow&)> remove;
  } lists[] = {
      {"each is its own object", fill, [&](auto& row) { pool->Add(row.object); }},
      {"filled anew, with the same objects", fill, [&](auto&) { left.erase(0, 1), fill(); }},
      {"a long list, whose rows change hands", fillList, [&](auto&) { list->RemoveItem(list->Data().front().get()); }},
  };
  for (auto& l : lists) {
    left = "abc";
    l.begin();
    WareRow::taken = [&](WareRow& row) {
      heard += str(row.name, " ");
      l.remove(row);
    };
    frames(2, 1);
    heard.clear();
    EXPECT_EQ(twiceAndOnceMore(), "a | b ") << l.how;
  }
  WareRow::taken = {};
}

TEST_P(TouchTest, WhatStaysInPlaceIsAsFastAsTheHand) {
  constexpr f32 kKey = 60;  // smaller than the way between two touches of a double tap
  for (int i = 0; i < 4; ++i)
    Rect::of(says(str(i)))->setSize({kKey, kKey}), Rect::of(root->children().back())->setAt({i * kKey, -100});
  for (int i : {0, 1, 3, 3, 2, 0}) touch({(f32(i) + 0.5f) * kKey, 1440 - 130});
  EXPECT_EQ(heard, "0 1 3 3 2 0 ") << "a number";
  heard.clear();
  for (int i = 0; i < 3; ++i) touch({2000, 500});
  EXPECT_EQ(heard, "world world world ");
}
INSTANTIATE_TEST_SUITE_P(With, TouchTest, testing::Bool(), [](auto& p) { return p.param ? "AFinger" : "TheMouse"; });
}  // namespace
