// What players set values with: sliders, ranges, options, numbers.
#include "data/language.h"
#include "tests/ui/fixture.h"
#include "ui/kit_controls.h"
#include "ui/number_input.h"
#include "ui/sliders.h"

namespace {
struct ValuesTest : CanvasFixture {
  Slider* slider(f32 least, f32 most, bool whole = false) {
    return make<Slider>([&](auto& s) { s.least = least, s.most = most, s.whole = whole; });
  }
};

TEST_F(ValuesTest, SlidersRenameAndRemapValues) {
  auto* s = make<UISlider>([&](auto& s) {
    s.Slider = slider(0, 4), s.ValueText = text(), s.ValueTextAdd = " m", s.ID = 9;
    s.ValueMod = {{1, 0.5f, "", 123}, {2, 7, "Far", 0}, {3, -1.5f, "", 0}};
  });
  f32 told = -1;
  i32 called = -1;
  s->onPageChange.on(s, [&](i32 id, f32 v) { told = id == 9 ? v : -100; });
  s->AddListener([&](i32 v) { called = v; });
  frames(1);
  EXPECT_EQ(std::pair(told, s->ValueText->text), std::pair(0.f, std::string("0 m")));  // once at its start
  struct {
    f32 at;
    std::string label;
    f32 value;
    i32 whole;
  } cases[] = {{1, TextManager::GetText(123), 0.5f, 0},
               {2, "Far", 7, 7},
               {3, "-1.5 m", -1.5f, -1},
               {2.5f, "2.5 m", 2.5f, 2},
               {4, "4 m", 4, 4}};
  for (auto& c : cases) {
    s->SetValue(c.at);
    EXPECT_EQ(std::tuple(s->ValueText->text, told, called), std::tuple(c.label, c.value, c.whole)) << c.at;
  }
  s->OnClickChange(true);  // already at its end
  EXPECT_EQ(s->GetValue(), 4);
  s->OnClickChange(false);
  EXPECT_EQ(s->GetValue(), 3);
}

TEST_F(ValuesTest, StepButtonsStayWithinTheSlider) {
  struct {
    f32 most;
    bool whole, plus;
    f32 from, to;
  } cases[] = {{1, false, true, 0.95f, 1}, {1, false, false, 0.05f, 0}, {1, false, true, 0.5f, 0.6f},
               {3, true, true, 1, 2},      {3, true, true, 3, 3},       {0, true, true, 0, 0}};  // the last: a single option
  for (auto& c : cases) {
    Slider* slid = slider(0, c.most, c.whole);
    slid->set(c.from);
    auto* b =
        make<UISliderButtons>([&](auto& b) { b._slider = slid, b._buttonZoomMinus = button(), b._buttonZoomPlus = button(); });
    frames(1);
    (c.plus ? b->_buttonZoomPlus : b->_buttonZoomMinus)->click();
    EXPECT_FLOAT_EQ(slid->value, c.to) << c.from;
  }
}

TEST_F(ValuesTest, RangesWhoseThumbsMayCross) {
  auto* row = box({}, {400, 40});
  auto* r = make<UISliderRange>(
      [&](auto& r) { r._minSlider = slider(0, 1), r._maxSlider = slider(0, 1), r._optionsRectTransform = row; });
  struct {
    i32 min, max, most;
    size_t marks;
  } cases[] = {{5, 10, 10, 11}, {0, -3, 0, 0}, {0, 1, 1, 2}, {0, INT32_MAX, INT32_MAX, 0}};
  for (auto& c : cases) {
    r->SetValueRange(c.min, c.max);
    frames(1);
    EXPECT_EQ(row->children().size(), c.marks) << c.max;
    EXPECT_EQ(r->_maxSlider->most, f32(c.most));
  }
  r->SetValueRange(0, 10);
  EXPECT_EQ(row->children()[10]->get<Text>()->text, "10");
  r->SetValues(8, 3);
  EXPECT_EQ(std::pair(r->MinValue(), r->MaxValue()), std::pair(3, 8));
}

TEST_F(ValuesTest, OptionsWithAndWithoutAnEnd) {
  auto* s = make<UIOptionSelect>(
      [&](auto& s) { s.ValueText = text(), s._items = {{5, "", "five", true, false}, {0, "Hidden", "", false, true}}; });
  s->AddOption("Two", "2");
  s->AddOption("Three", "");
  std::vector<std::string> told;
  s->AddListener([&](const std::string& v) { told.push_back(v); });
  struct {
    bool carousel, next;
    i32 from, to;
  } cases[] = {{false, false, 0, 0}, {true, false, 0, 2}, {false, true, 2, 2}, {true, true, 2, 0}, {false, true, 0, 1}};
  const std::string values[] = {"five", "2", s->object->name};  // without a value it is the name of the widget
  for (auto& c : cases) {
    told.clear();
    s->IsCarousel = c.carousel;
    s->SetCurrentOption(c.from, false);
    s->OnClick(c.next);
    EXPECT_EQ(s->CurrentOption, c.to);
    EXPECT_EQ(told, std::vector{values[c.to]});
  }
  EXPECT_EQ(std::pair(s->ValueText->text, s->GetValueInt()), std::pair(std::string("Two"), 2));
  s->SetCurrentOption(7, true);  // nobody has it
  EXPECT_EQ(std::pair(s->CurrentOption, told.size()), std::pair(1, size_t(1)));
}

TEST_F(ValuesTest, TypedNumbers) {
  auto* group = box({}, {10, 10})->add<CanvasGroup>();
  struct {
    i64 min, max, before;
    const char* typed;
    bool valid;
    i64 meanwhile, after;
  } cases[] = {{1, 10, 5, "0", false, 5, 1},
               {1, 10, 5, "11", false, 5, 10},
               {1, 10, 5, "7", true, 7, 7},
               {1, 10, 5, "", false, 5, 1},
               {-1, -1, 0, "9223372036854775807", true, INT64_MAX, INT64_MAX},
               {-1, -1, 3, "9223372036854775808", false, 3, 0},
               {-1, -1, 7, "007", true, 7, 7},
               {0, -1, 3, "-4", true, 4, 4}};  // there is no sign
  for (auto& c : cases) {
    auto* field = make<InputField>([&](auto& f) { f.label = text(); });
    auto* n = make<UINumberInput>(
        [&](auto& n) { n._numberInput = field, n._minValue = c.min, n._maxValue = c.max, n._plusButtonCanvasGroup = group; });
    n->SetValue(c.before, false, false);
    field->focus();
    press(Key::End);
    for (size_t i = field->text.size(); i--;) press(Key::Backspace);
    the<Input>().type(c.typed);
    frames(1);
    the<Input>().endFrame();
    EXPECT_EQ(std::pair(n->IsValid(), n->Value()), std::pair(c.valid, c.meanwhile)) << c.typed;
    press(Key::Return);
    EXPECT_FALSE(field->isFocused());
    EXPECT_EQ(std::pair(n->Value(), field->text), std::pair(c.after, str(c.after))) << c.typed;
    EXPECT_TRUE(n->IsValid()) << c.typed;
  }
}

TEST_F(ValuesTest, NumbersStepToTheirLimits) {
  auto* minus = box({}, {10, 10})->add<CanvasGroup>();
  auto* plus = box({}, {10, 10})->add<CanvasGroup>();
  auto* field = make<InputField>([&](auto& f) { f.label = text(); });
  auto* n = make<UINumberInput>(
      [&](auto& n) { n._numberInput = field, n._minusButtonCanvasGroup = minus, n._plusButtonCanvasGroup = plus; });
  std::vector<i64> ended;
  n->onEndEdit.on(n, [&](i64 v) { ended.push_back(v); });
  n->SetRange(1, 10);
  n->SetValue(9, false, false);
  field->set("12");  // too much: shown as such until a button corrects it
  EXPECT_FALSE(n->IsValid());
  n->OnClickPlus();
  EXPECT_TRUE(n->IsValid());
  EXPECT_EQ(std::pair(minus->alpha, plus->alpha), std::pair(1.f, 0.5f));
  n->OnClickPlus();
  EXPECT_EQ(ended, (std::vector<i64>{10, 10}));
  n->SetRange(-1, -1);
  n->SetValue(INT64_MAX, false, false);
  n->OnClickPlus();
  EXPECT_EQ(n->Value(), INT64_MAX);
  n->SetRange(10, 1);  // nothing fits
  n->SetValue(5, false, false);
  EXPECT_EQ(std::pair(minus->alpha, plus->alpha), std::pair(0.5f, 0.5f));
}
}  // namespace
