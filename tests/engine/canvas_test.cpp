#include "engine/ui/canvas.h"

#include "engine/ui/layout.h"
#include "tests/ui/fixture.h"

namespace {
struct Counter : PointerTarget {
  std::string heard;
  bool countsAnew = false;
  u32 wanted = Press | Click | Drag | Drop | Enter;
  u32 handles() const override { return wanted; }
  void onPointerEnter(PointerEvent&) override { heard += "enter "; }
  void onPointerExit(PointerEvent&) override { heard += "exit "; }
  void onPointerDown(PointerEvent&) override { heard += "down "; }
  void onPointerUp(PointerEvent&) override { heard += "up "; }
  void onPointerClick(PointerEvent& e) override {
    heard += "click" + std::to_string(e.clicks) + " ";
    if (countsAnew) e.clicks = 0;
  }
  void onBeginDrag(PointerEvent&) override { heard += "begin "; }
  void onDrag(PointerEvent&) override { heard += "drag "; }
  void onEndDrag(PointerEvent&) override { heard += "end "; }
  void onDrop(PointerEvent&) override { heard += "drop "; }
};
COMPONENT(Counter, PointerTarget, wanted)

struct CanvasTest : CanvasFixture {};

TEST_F(CanvasTest, PlacesFollowAnchorsPivotsAndTurns) {
  EXPECT_EQ(the<Canvases>().size(), (Vec2{2560, 1440}));
  auto* window = box({100, -50}, {400, 300});
  auto* stretched = box({}, {-40, -60}, window);
  Rect* r = Rect::of(stretched);
  r->setAnchor({{0, 0}, {1, 1}});
  r->setPivot({0.5f, 0.5f});
  EXPECT_EQ(r->extent(), (Vec2{360, 240}));
  Vec2 c[4];
  r->corners(c);
  EXPECT_EQ(c[0], (Vec2{120, 1440 - 50 - 270}));
  EXPECT_EQ(c[2], (Vec2{480, 1440 - 50 - 30}));
  window->setLocalScale({2, 2, 1});
  window->setLocalRotation(euler(0, 0, 90));
  r->corners(c);  // the window turns around its upper left corner
  EXPECT_NEAR(c[0].x, 100 + 2 * 270, 0.01);
  EXPECT_NEAR(c[0].y, 1390 + 2 * 20, 0.01);
  EXPECT_TRUE(r->contains({500, 1600}));
  r->setWidth(100);
  EXPECT_EQ(r->size, (Vec2{-300, -60}));
}

TEST_F(CanvasTest, ClicksReachTheTopmostElementAndGoUpToItsHandler) {
  auto* back = box({0, 0}, {500, 500})->add<Counter>();
  auto* front = box({100, -100}, {200, 200}, back->object);
  pointer({150, 1300}, false);
  pointer({150, 1300}, true);
  pointer({150, 1300}, false);
  pointer({150, 1300}, true);
  pointer({150, 1300}, false);
  EXPECT_EQ(back->heard, "enter down up click1 down up click2 ");
  back->countsAnew = true;
  for (int i = 0; i < 2; ++i) pointer({150, 1300}, true), pointer({150, 1300}, false);
  EXPECT_TRUE(back->heard.ends_with("click3 down up click1 "));
  EXPECT_TRUE(the<Pointers>().overInterface());
  front->get<Image>()->hits = false;
  EXPECT_EQ(the<Pointers>().hit({150, 1300}), back->object);
  back->object->getOrAdd<CanvasGroup>()->setBlocksHits(false);
  EXPECT_EQ(the<Pointers>().hit({150, 1300}), nullptr);
}

TEST_F(CanvasTest, ADragIsNoClickAndDropsOnWhatLiesBelow) {
  auto* source = box({0, 0}, {100, 100})->add<Counter>();
  auto* target = box({300, 0}, {100, 100})->add<Counter>();
  pointer({50, 1400}, true);
  pointer({55, 1400}, true);  // not far enough
  EXPECT_EQ(source->heard, "enter down ");
  pointer({350, 1400}, true);
  pointer({350, 1400}, false);
  EXPECT_EQ(source->heard, "enter down exit begin drag up end ");
  EXPECT_EQ(target->heard, "enter drop ");
}

TEST_F(CanvasTest, TwoFingersAreTwoPointers) {
  auto* a = box({0, 0}, {100, 100})->add<Counter>();
  auto* b = box({300, 0}, {100, 100})->add<Counter>();
  auto touch = [&](i64 id, f32 x, bool down) { the<Input>().touch(id, the<Canvases>().toPixels({x, 1400}), down); };
  auto frame = [&] { frames(1), the<Input>().endFrame(); };
  the<Input>().movePointer({-100, -100});
  touch(1, 50, true), frame();
  touch(2, 350, true), frame();
  touch(1, 50, false), frame();
  touch(2, 350, false), frame();
  frame();
  EXPECT_EQ(a->heard, "enter down up click1 exit ");
  EXPECT_EQ(b->heard, "enter down up click1 exit ");
  EXPECT_EQ(the<Pointers>().place(), (Vec2{350, 1400}));  // where the player pointed last
  EXPECT_TRUE(the<Pointers>().overInterface());
  touch(3, 1000, true), frame();
  EXPECT_FALSE(the<Pointers>().overInterface());
}

TEST_F(CanvasTest, AThumbThatFollowsAnotherWithinAFrameIsNoDrag) {  // phones give it the same number
  auto* stick = box({0, 0}, {100, 100})->add<Counter>();
  auto* attack = box({300, 0}, {100, 100})->add<Counter>();
  auto touch = [&](f32 x, bool down) { the<Input>().touch(0, the<Canvases>().toPixels({x, 1400}), down); };
  auto frame = [&] { frames(1), the<Input>().endFrame(); };
  the<Input>().movePointer({-100, -100});
  touch(50, true), frame();
  touch(50, false), touch(350, true), frame();
  EXPECT_EQ(stick->heard, "enter down up click1 exit ");
  EXPECT_EQ(attack->heard, "enter down ");
  touch(350, false), frame();
  EXPECT_EQ(attack->heard, "enter down up click1 exit ");
  stick->heard = attack->heard = "";
  frames(30);
  for (f32 x : {50, 350}) touch(x, true), touch(x, false);  // two taps
  frame(), frame();
  EXPECT_EQ(stick->heard + attack->heard, "enter down up click1 exit enter down up click1 exit ");
  stick->heard = "";
  frames(30);
  touch(50, true), touch(50, false), touch(50, true), frame(), frame();
  EXPECT_EQ(stick->heard, "enter down up click1 exit enter down ") << "it is held after a tap";
}

TEST_F(CanvasTest, AFingerSetsASliderOrScrollsTheListBelow) {
  auto* list = make<ScrollView>([&](auto& s) { s.content = box({}, {400, 900}); }, {400, 400});
  list->content->setParent(list->object);
  auto* row = box({0, -100}, {400, 100}, list->content.get());
  row->setActive(false);
  auto* slider = row->add<Slider>();
  row->setActive(true);
  const Vec2 middle{200, 1290};
  finger(1, middle, true);
  EXPECT_EQ(slider->value, 0) << "it may mean the list";
  finger(1, middle + Vec2{5, 90}, true);
  finger(1, middle + Vec2{90, 90}, true);
  finger(1, middle + Vec2{90, 90}, false);
  EXPECT_EQ(slider->value, 0);
  EXPECT_GT(list->offset().y, 0);
  list->velocity = {}, list->setOffset({});
  finger(2, middle, true);
  finger(2, middle, false);
  EXPECT_EQ(slider->value, 0.5f) << "a touch";
  finger(4, middle + Vec2{50, 0}, true);
  finger(4, middle + Vec2{55, 90}, false);  // a flick between two frames
  EXPECT_EQ(slider->value, 0.5f);
  EXPECT_GT(list->offset().y, 0);
  list->velocity = {}, list->setOffset({});
  finger(3, middle, true);
  finger(3, middle + Vec2{100, 20}, true);
  EXPECT_EQ(slider->value, 0.75f) << "along it";
  finger(3, middle + Vec2{100, 20}, false);
  EXPECT_EQ(list->offset().y, 0);
  pointer({100, 1290}, true);
  EXPECT_EQ(slider->value, 0.25f) << "a mouse has a wheel for the list";
}

TEST_F(CanvasTest, AFastWheelScrollsAsFarAsASlowOne) {
  auto* list = make<ScrollView>([&](auto& s) { s.content = box({}, {400, 900}); }, {400, 400});
  list->content->setParent(list->object);
  the<Input>().movePointer(the<Canvases>().toPixels({200, 1290}));
  for (int i = 0; i < 10; ++i) the<Input>().addWheel({0, -0.3f}), frames(1), the<Input>().endFrame();  // as a touchpad does
  frames(20);
  EXPECT_NEAR(list->offset().y, 3 * list->wheelStep, 1);
}

TEST_F(CanvasTest, AFingerTapsTwiceWithinSixMillimetres) {
  auto* cell = box({0, 0}, {100, 100})->add<Counter>();
  auto* next = box({100, 0}, {100, 100})->add<Counter>();
  cell->wanted = next->wanted = PointerTarget::Click;
  i64 id = 1;
  for (f32 x : {10.f, 90.f, 110.f, 110.f}) finger(++id, {x, 1400}, true), finger(id, {x, 1400}, false);
  EXPECT_EQ(cell->heard, "click1 click2 ");
  EXPECT_EQ(next->heard, "click1 click2 ") << "another thing is another click";
}

TEST_F(CanvasTest, ControlsObeyTheirGroups) {
  auto* o = box({0, 0}, {100, 100});
  auto* button = o->add<Button>();
  int clicks = 0;
  button->onClick.on(button, [&] { ++clicks; });
  auto* group = root->add<CanvasGroup>();
  auto press = [&] { pointer({50, 1400}, true), pointer({50, 1400}, false); };
  press();
  group->setInteractable(false);
  press();
  EXPECT_EQ(clicks, 1);
  group->setInteractable(true);
  button->setInteractable(false);
  press();
  button->click();
  EXPECT_EQ(clicks, 1);

  auto* own = o->add<CanvasGroup>();  // whose alpha belongs to whoever made it
  own->setAlpha(0.7f);
  button->setInteractable(true);
  press();
  EXPECT_FLOAT_EQ(own->shownAlpha(), 0.7f);
  button->setInteractable(false);
  EXPECT_FLOAT_EQ(own->shownAlpha(), 0.5f);
  EXPECT_FLOAT_EQ(own->alpha, 0.7f);
}

TEST_F(CanvasTest, OneToggleOfAGroupIsOn) {
  auto* g = object("group", root)->add<ToggleGroup>();
  Toggle* t[2];
  for (auto*& one : t) {
    one = box({}, {10, 10})->add<Toggle>();
    one->group = g;
  }
  t[0]->set(true);
  t[1]->set(true);
  EXPECT_FALSE(t[0]->isOn);
  t[1]->set(false);  // the last one stays on
  EXPECT_TRUE(t[1]->isOn);
  g->allowNone = true;
  t[1]->set(false);
  EXPECT_FALSE(t[1]->isOn);
}

TEST_F(CanvasTest, TogglesJoinLeaveAndHideWithTheirGroup) {
  auto* window = box({}, {100, 100});
  auto* g = window->add<ToggleGroup>();
  std::string heard;
  Toggle* t[3];
  for (int i = 0; i < 3; ++i) {
    t[i] = box({}, {10, 10}, window)->add<Toggle>();
    t[i]->onValueChanged.on(t[i], [&heard, i](bool on) { heard += std::to_string(i) + (on ? "+" : "-"); });
    t[i]->join(g);
  }
  t[0]->set(true);
  t[1]->set(true);
  EXPECT_EQ(heard, "0+0-1+");  // the other one goes first
  window->setActive(false);
  t[2]->set(true);
  window->setActive(true);
  EXPECT_EQ(heard, "0+0-1+1-2+");
  t[2]->join(nullptr);
  t[0]->set(true);
  EXPECT_TRUE(t[2]->isOn && t[0]->isOn);
  t[2]->join(g);
  EXPECT_TRUE(t[2]->isOn && !t[0]->isOn);
}

TEST_F(CanvasTest, ANewSizeIsToldOnceAfterTheLayout) {
  auto* o = box({}, {40, 30});
  Rect* r = Rect::of(o);
  std::vector<Vec2> told;
  o->add<SizeWatch>()->onResize.on(r, [&](Vec2 size) { told.push_back(size); });
  frames(3);
  r->setSize({50, 30});
  r->setSize({60, 30});
  frames(3);
  EXPECT_EQ(told, (std::vector<Vec2>{{40, 30}, {60, 30}}));
}

TEST_F(CanvasTest, LayoutsSettleWidthsBeforeHeights) {
  auto* list = box({0, 0}, {300, 0});
  list->add<Column>()->gap = 10;
  list->add<ContentFit>();
  auto* text = object("text", list);
  text->add<Rect>();
  text->add<Text>()->set("one two three four five six seven");  // 33 characters of 16 units
  auto* low = box({}, {50, 40}, list);
  frames(1);
  EXPECT_EQ(Rect::of(text)->extent().x, 300);
  EXPECT_GE(Rect::of(text)->extent().y, 80);
  EXPECT_EQ(Rect::of(low)->at.y, -Rect::of(text)->extent().y - 10);
  EXPECT_EQ(Rect::of(list)->extent().y, Rect::of(text)->extent().y + 50);
  low->setActive(false);
  frames(1);
  EXPECT_EQ(Rect::of(list)->extent().y, Rect::of(text)->extent().y);
}

TEST_F(CanvasTest, ARowMakesRoomForAnotherLanguage) {
  auto& source = the<TextSource>();
  source.find = [&source](i32) { return source.version ? "Everybody" : "All"; };
  auto* row = box({}, {600, 60});
  row->add<Row>();
  Text* label = nullptr;
  for (i32 id : {515, 516}) {
    label = box({}, {10, 60}, row)->add<Text>();
    label->setId(id);
  }
  frames(1);
  const f32 before = Rect::of(label->object)->at.x;
  ++source.version;
  root->get<Canvas>()->relayout();
  frames(1);
  EXPECT_GT(Rect::of(label->object)->at.x, before * 1.5f);
}

TEST_F(CanvasTest, WhoGrewInARowGivesTheRoomBack) {
  auto* row = box({}, {300, 40});
  row->add<Row>();
  auto *name = box({}, {100, 40}, row), *words = box({}, {50, 40}, row);
  words->add<LayoutElement>()->flexible = {1, 0};
  name->setActive(false);
  frames(2);
  EXPECT_EQ(Rect::of(words)->extent().x, 300);
  name->setActive(true);
  frames(2);
  EXPECT_EQ(Rect::of(words)->extent().x, 200);
}

TEST_F(CanvasTest, AShortTextIsAsLargeAsBeforeALongOne) {
  auto* row = box({}, {150, 60});
  row->add<Row>()->stretch = false;
  auto* price = box({}, {60, 60}, row);
  price->add<LayoutElement>()->least = {20, -1};
  Text* t = price->add<Text>();
  t->overflow = Text::Overflow::Shrink;
  std::vector<f32> heights;
  for (auto* amount : {"120", "1.300.000.000", "120"}) {
    t->set(amount);
    frames(2);
    heights.push_back(t->measured().y);
  }
  EXPECT_LT(heights[1], heights[0]);
  EXPECT_EQ(heights[2], heights[0]);
}

TEST_F(CanvasTest, NestedCanvasesAreDrawnInTheirPlace) {
  auto* low = box({0, 0}, {10, 10});
  auto* window = box({0, 0}, {10, 10});
  window->add<Canvas>();
  auto* high = box({0, 0}, {10, 10});
  (void)low, (void)high;
  frames(1);
  auto& items = the<Canvases>().items();
  ASSERT_EQ(items.size(), 3u);
  EXPECT_EQ(items[0].quads, items[2].quads);
  EXPECT_NE(items[0].quads, items[1].quads);
  u32 before = items[0].quads->version;
  window->get<Image>()->setColor({1, 0, 0, 1});
  frames(1);
  EXPECT_EQ(the<Canvases>().items()[0].quads->version, before);  // only the window is drawn anew
  window->toLast();
  frames(1);
  EXPECT_EQ(items[0].quads->batches[items[0].firstBatch].boxCount, 2u);  // both others lie below it
  window->get<Canvas>()->setEnabled(false);
  frames(1);
  EXPECT_EQ(the<Canvases>().items().size(), 1u);
  EXPECT_EQ(the<Pointers>().hit({5, 1435}), high);
}

TEST_F(CanvasTest, LettersStandWhereTheLayoutSays) {  // most are written without one; turned ones are triangles
  struct {
    const char* text;
    Align align = Align::Left;
    Text::Overflow overflow = Text::Overflow::Wrap;
    f32 middle = 0.5f, outline = 0, turn = 0, spacing = 0;
  } cases[] = {
      {"Gold 12, AV"},
      {"AV Wa", Align::Right, Text::Overflow::Free, 0},
      {"ends in spaces  ", Align::Center, Text::Overflow::Wrap, 1},
      {"many words that need two lines", Align::Center},
      {"runs free far beyond its end", Align::Center, Text::Overflow::Free},
      {"A <color=#FF0000>red</color> one"},
      {"outlined", Align::Right, Text::Overflow::Wrap, 0.5f, 4},
      {"turned", Align::Center, Text::Overflow::Wrap, 0.5f, 0, 30},
      {"spaced", Align::Right, Text::Overflow::Wrap, 0.5f, 0, 0, 6},
  };
  the<Glyphs>().wait = true;
  for (auto& c : cases) {
    Rect* r = object("text", root)->add<Rect>();
    r->setAt({200, -300});
    r->setSize({260, 120});
    Text* t = r->object->add<Text>();
    t->align = c.align, t->overflow = c.overflow, t->middle = c.middle, t->outline = c.outline, t->spacing = c.spacing;
    t->object->setLocalRotation(euler(0, 0, c.turn));
    t->set(c.text);
    frames(1);
    auto& list = *the<Canvases>().items().at(0).quads;
    auto& letters = t->layout().glyphs;
    ASSERT_EQ(c.turn ? list.vertices.size() / 4 : list.boxes.size(), letters.size() * (c.outline > 0 ? 2 : 1)) << c.text;
    for (size_t i = 0; i < letters.size(); ++i) {  // those on top
      Vec2 wanted = r->toCanvas() * (t->origin() + letters[i].place.min);
      Vec2 drawn = c.turn ? list.vertices[i * 4].position : list.boxes[list.boxes.size() - letters.size() + i].place.min;
      EXPECT_LT(distance(wanted, drawn), 0.01f) << c.text << ": letter " << i;
    }
    destroy(t->object);
  }
}

TEST_F(CanvasTest, RichTextKeepsUnknownTags) {
  struct {
    const char *text, *plain;
    size_t runs;
  } cases[] = {
      {"a<color=#FF0000>b<color=#00FF0080>c</color>d</color>e", "abcde", 5},
      {"one<br>two", "one\ntwo", 1},
      {"a\r\n<color=#FF0000>b</color>\r", "a\nb", 3},
      {"<b>x</b> <3 <color=red>", "<b>x</b> <3 <color=red>", 1},
      {"<size=87.5%>s</size>t", "st", 2},
      {"</color>a<", "a<", 1},
      {"", "", 1},
  };
  for (auto& c : cases) {
    RichText r;
    parseRichText(c.text, {}, 100, r);
    EXPECT_EQ(r.plain, c.plain);
    EXPECT_EQ(r.runs.size(), c.runs) << c.text;
    EXPECT_EQ(r.runs.back().to, r.plain.size());
  }
}

struct FieldTest : CanvasFixture {
  FieldTest() {
    the<Glyphs>().wait = true;
    auto* o = box({0, 0}, {400, 50});
    o->setActive(false);
    field = o->add<InputField>();
    auto part = [&](const char* name) {
      auto* r = object(name, o)->add<Rect>();
      r->setAnchor({{0, 0}, {1, 1}});
      return r->object;
    };
    field->label = label = part("label")->add<Text>();
    label->overflow = Text::Overflow::Free;
    field->caret = box({0, 0}, {4, 40}, o);
    o->setActive(true);
    field->onValueChanged.on(field, [this](std::string s) { heard += s + "|"; });
  }
  void keys(sv typed, Key k = Key::None) {
    the<Input>().type(typed);
    press(k);
  }
  f32 caret() { return Rect::of(field->caret.get())->at.x; }
  InputField* field;
  Text* label;
  std::string heard;
};

TEST_F(FieldTest, TakesWhatFits) {
  const std::string book(1 << 20, '!');
  field->limit = 5;
  std::string ended;
  field->onEndEdit.on(field, [&](std::string s) { ended = s; });
  field->focus();
  keys("h\xC3\xA9llo!" + book);
  EXPECT_EQ(field->text, "h\xC3\xA9llo");
  keys("", Key::Backspace);
  keys("", Key::Home);
  keys("", Key::Delete);
  keys("\xF0\x9F\x99\x82\xF0\x9F\x99\x82");  // each counts twice, one fits
  EXPECT_EQ(field->text, "\xF0\x9F\x99\x82\xC3\xA9ll");
  field->content = InputField::Content::Password;
  keys("", Key::Backspace);
  EXPECT_EQ(label->text, "\u2022\u2022\u2022");
  field->leave();
  EXPECT_EQ(ended, "\xC3\xA9ll");
  keys("x");
  EXPECT_EQ(field->text, "\xC3\xA9ll");
  field->limit = 0;
  field->focus();
  keys(book);
  EXPECT_LT(field->text.size(), 10'000u) << "all of it would take seconds to lay out";
}

TEST_F(FieldTest, ItsHintGivesWayToTheCaretAndStaysInside) {
  auto* hint = object("hint", field->object)->add<Rect>();
  hint->setAnchor({{0, 0}, {1, 1}});
  field->placeholder = hint->object->add<Text>();
  const f32 end = Rect::of(field->object)->extent().x;
  for (f32 pivot : {0.f, 0.5f}) {
    hint->setPivot({pivot, 0.5f});
    field->focus();
    Vec2 corners[4];
    hint->corners(corners);
    EXPECT_EQ(std::pair(corners[0].x, corners[2].x), std::pair(10.f, end));
    field->leave();
    EXPECT_EQ(hint->extent().x, end);
  }
}

TEST_F(FieldTest, WhatIsAddedToAFullTextTakesNothingFromItsEnd) {
  field->filter = [](const std::string& s) { return s.substr(0, 6); };  // as where letters count twice
  field->focus();
  keys("a ford");
  keys("", Key::Home);
  keys("At ");
  EXPECT_EQ(field->text, "a ford");
  keys("", Key::Delete);
  keys("the");
  EXPECT_EQ(field->text, "t ford");
}

TEST_F(FieldTest, WhoChoseItWhileItWasLockedWritesLater) {
  for (bool byPress : {true, false}) {
    auto choose = [&] { byPress ? click({50, 1420}) : field->focus(); };
    field->setInteractable(false);
    choose();
    field->setInteractable(true);
    choose();
    keys("a");
    field->leave();
  }
  EXPECT_EQ(heard, "a|aa|");
}

TEST_F(FieldTest, TheKeyboardGoesWithItsField) {
  field->focus();
  press(Key::Return);  // at a desk the next letters are for the field, too
  EXPECT_TRUE(the<Input>().wantsText);
  const u32 asked = the<Input>().textAsked;
  finger(1, {50, 1420}, true);  // the player has put it away meanwhile
  EXPECT_GT(the<Input>().textAsked, asked);
  EXPECT_EQ(the<Input>().textPlace, (Box2{{0, 695}, {200, 720}}));
  press(Key::Return);  // "Done"
  EXPECT_FALSE(the<Input>().wantsText);
  Client::current().environment.isMobile = true;
  field->focus();
  press(Key::Return);
  EXPECT_FALSE(the<Input>().wantsText);
  field->focus();
  destroy(field->object);
  frames(2);
  EXPECT_FALSE(the<Input>().wantsText);
}

TEST_F(FieldTest, CodeIsCutAndHeardToo) {
  field->limit = 3;
  field->set("abcdef");
  field->set("abcd");  // the same three letters
  field->set("\xF0\x9F\x99\x82\xF0\x9F\x99\x82");
  EXPECT_EQ(heard, "abc|\xF0\x9F\x99\x82|");
}

TEST_F(FieldTest, TheCaretIsSeenWhereTheNextLetterComes) {
  field->focus();
  keys("ab");
  f32 before = caret();
  keys("  ");
  EXPECT_GT(caret(), before + 5);  // spaces have no ink, but room
  keys("a long text that does not fit into the field at all");
  EXPECT_LE(caret(), 400);
  keys("", Key::Home);
  EXPECT_NEAR(caret(), 0, 1);
  pointer({before, 1415}, true);  // into the text
  pointer({before, 1415}, false);
  keys("X");
  EXPECT_EQ(field->text.substr(0, 4), "abX ");
  drag({before, 1415}, {0, 1415});  // selects "ab"
  EXPECT_NEAR(Rect::of(field->caret.get())->extent().x, before, 1);
  keys("ab");
  EXPECT_EQ(field->text.substr(0, 4), "abX ");
  the<Input>().compose("\u306B");
  keys("", Key::Backspace);  // the input method's
  EXPECT_EQ(label->text.substr(0, 6), "ab\u306BX");
  EXPECT_EQ(field->text.substr(0, 4), "abX ");
  field->leave();
  EXPECT_EQ(field->text.substr(0, 6) + the<Input>().composition(), "ab\u306BX") << "another field gets the word";
  field->set("");
  field->focus();
  the<Input>().compose("\u306B\u306B");
  frames(1);
  click({390, 1420});  // behind it
  keys("X");
  EXPECT_EQ(field->text, "\u306B\u306BX");
  for (std::string behind : {"", "\u306B\u306B"}) {
    field->set(behind);
    pointer({0, 1420}, true);
    the<Input>().compose("ni");  // while the button is still down
    frames(1);
    for (f32 x = 0; x < 200; x += 5) {
      pointer({x, 1420}, true);
      EXPECT_EQ(label->text, "ni" + behind);
    }
    pointer({200, 1420}, false);
    the<Input>().compose({});
    keys("ab");
    EXPECT_EQ(field->text, "ab" + behind);
  }
}

TEST_F(FieldTest, LinesAreReachedWithTheArrows) {
  field->multiline = true;
  field->focus();
  for (sv line : {"first", "second"}) keys(line, Key::Return);
  keys("", Key::Up);
  keys("", Key::Up);
  keys("1");
  EXPECT_EQ(field->text, "1first\nsecond\n");
}

TEST_F(FieldTest, LongTextsWrapAndTheCaretStaysInView) {
  field->object->setActive(false);
  field->multiline = true;
  field->object->setActive(true);
  Rect::of(field->object)->setSize({400, 100});
  frames(1);
  field->focus();
  keys("a");
  f32 top = Rect::of(field->caret.get())->at.y;
  EXPECT_GT(top, 20);  // in the upper half
  for (int i = 0; i < 20; ++i) keys("and some more words ");
  EXPECT_LE(label->measured().x, 400);
  EXPECT_GT(label->measured().y, 200);
  auto inView = [&] { return std::abs(Rect::of(field->caret.get())->at.y) < 50; };
  EXPECT_TRUE(inView());
  keys("", Key::Home);
  EXPECT_NEAR(Rect::of(field->caret.get())->at.y, top, 1);
  keys("", Key::End);
  EXPECT_TRUE(inView());
  field->leave();
  click({2, 1400});  // the first line is seen again: the caret goes where the player pointed
  keys("X");
  EXPECT_EQ(field->text.substr(0, 2), "Xa");
}

TEST_F(CanvasTest, OneLineEndsWithDotsWhereItIsCut) {
  the<Glyphs>().wait = true;
  struct {
    const char* text;
    f32 width;
    bool cut;
  } cases[] = {{"short", 300, false},
               {"two\nlines", 300, false},
               {"a subject<br>with lines that never end and <size=200%>more", 300, true},
               {"Unbreakable_name_of_a_player", 200, true},
               {"\u4E16\u754C\u4F60\u597D\u4E16\u754C\u4F60\u597D", 100, true}};
  for (auto& c : cases) {
    Text* t = box({}, {c.width, 42})->add<Text>();
    t->overflow = Text::Overflow::Ellipsis;
    t->align = Align::Right;
    t->set(c.text);
    SCOPED_TRACE(c.text);
    auto& l = t->layout();
    EXPECT_EQ(l.lines.size(), 1u);
    EXPECT_LE(l.size.x, c.width + 0.5f);
    EXPECT_NEAR(l.lines[0].right, c.width, 1);
    if (c.cut) EXPECT_GT(l.lines[0].right - l.lines[0].left, c.width * 0.7f);  // as much as fits
  }
}
}  // namespace
