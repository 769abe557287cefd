#include "ui/slot_base.h"

#include "engine/render/sprite.h"
#include "tests/ui/fixture.h"
#include "ui/tooltip.h"

namespace {
struct SlotTest : CanvasFixture {
  std::map<std::string, Sprite, std::less<>> sprites;
  Sprite* sprite(sv name) {
    Sprite& s = sprites[std::string(name)];
    s.name = name;
    return &s;
  }
  template <class T = UISlotBase>
  UISlotBase* slot(f32 x, sv icon) {
    auto* o = box({x, 0}, {100, 100});
    auto* picture = box({0, 0}, {80, 80}, o);
    picture->get<Image>()->hits = false;
    o->setActive(false);
    auto* s = o->add<T>();
    s->iconGraphic = picture->get<Image>();
    if (!icon.empty()) s->Assign(sprite(icon));
    o->setActive(true);
    frames(1);
    return s;
  }
  static std::string icon(UISlotBase* s) { return s->GetIconSprite() ? s->GetIconSprite()->name : ""; }
  static constexpr Vec2 kA{50, 1400}, kB{250, 1400}, kNowhere{1000, 700};
};

enum Trait { Static = 1, NoDrags = 2, Busy = 4, Kept = 8, Picky = 16, Nowhere = 32 };  // Kept: may not be thrown away
struct PickySlot : UISlotBase {
  bool picky = false;
  std::string heard;
  bool CanSwapWith(UISlotBase&) override { return !picky; }
  void OnThrowAwayDenied() override { heard += "denied "; }
};
COMPONENT(PickySlot, UISlotBase)

// A is dragged onto B, or to nowhere: what both hold before and after.
TEST_F(SlotTest, DropsMoveSwapCopyAndThrowAway) {
  struct {
    const char* before;
    int a, b;
    const char* after;
  } cases[] = {
      {"sword,", 0, 0, ",sword"},
      {"sword,bow", 0, 0, "bow,sword"},
      {"sword,", Static, 0, "sword,sword"},
      {"sword,bow", Static, 0, "sword,sword"},
      {"sword,bow", 0, Static, "sword,bow"},
      {"sword,", 0, Static, ",sword"},
      {"sword,bow", 0, Busy, "sword,bow"},
      {"sword,", 0, Busy, "sword,"},
      {"sword,bow", Busy, 0, "bow,sword"},
      {"sword,", 0, NoDrags, "sword,"},
      {"sword,bow", NoDrags, 0, "sword,bow"},
      {"sword,bow", 0, Picky, "sword,bow"},
      {"sword,bow", Picky, 0, "sword,bow"},
      {",bow", 0, 0, ",bow"},
      {"sword,bow", Nowhere, 0, ",bow"},
      {"sword,bow", Nowhere | Kept, 0, "sword,bow"},
      {"sword,bow", Nowhere | NoDrags, 0, "sword,bow"},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(str(c.before, " -> ", c.after, " with ", c.a, " and ", c.b));
    sv before = c.before;
    size_t comma = before.find(',');
    PickySlot* s[2];
    for (int i = 0; i < 2; ++i) {
      int traits = i ? c.b : c.a;
      s[i] = static_cast<PickySlot*>(slot<PickySlot>(f32(i) * 200, i ? before.substr(comma + 1) : before.substr(0, comma)));
      s[i]->m_IsStatic = traits & Static;
      s[i]->m_DragAndDropEnabled = !(traits & NoDrags);
      s[i]->m_AllowThrowAway = !(traits & Kept);
      s[i]->picky = traits & Picky;
      s[i]->SetBusy(traits & Busy);
    }
    drag(kA, c.a & Nowhere ? kNowhere : kB);
    EXPECT_EQ(icon(s[0]) + "," + icon(s[1]), c.after);
    EXPECT_EQ(s[0]->heard, c.a & Kept ? "denied " : "");
    EXPECT_FALSE(UISlotBase::IsDraggingSlot());
    for (auto* one : s) destroy(one->object);
    frames(1);
  }
}

TEST_F(SlotTest, ACallInTheMiddleOfADragThrowsNothingAway) {
  for (bool mouse : {false, true}) {
    auto* s = slot(0, "sword");
    if (mouse) {
      pointer(kA, true), pointer(kNowhere, true);
      EXPECT_TRUE(UISlotBase::IsDraggingSlot());
      the<Input>().setFocus(false);
      frames(1);
      the<Input>().setFocus(true);
    } else {
      finger(1, kA, true), finger(1, kNowhere, true);
      EXPECT_TRUE(UISlotBase::IsDraggingSlot());
      finger(1, kNowhere, false, true);
    }
    EXPECT_EQ(icon(s), "sword");
    EXPECT_FALSE(UISlotBase::IsDraggingSlot());
    destroy(s->object);
  }
}

TEST_F(SlotTest, TwoFingersOnOneThingLeaveNoPicture) {
  auto* s = slot(0, "sword");
  s->m_AllowThrowAway = false;
  const size_t parts = root->children().size();
  for (bool mouse : {false, true}) {  // whose right button shall call the drag off
    for (auto [at, down] : {std::pair(kA, true), {kNowhere, true}, {kNowhere, false}}) {
      if (mouse) the<Input>().setButton(1, down), pointer(at, down);
      else finger(1, at, down), finger(2, at, down);
    }
    EXPECT_EQ(root->children().size(), parts) << mouse;
  }
  pointer(kA, true), pointer(kNowhere, true);
  s->m_DragAndDropEnabled = false;  // its row shows something else by now
  pointer(kNowhere, false);
  EXPECT_EQ(root->children().size(), parts);
  EXPECT_FALSE(UISlotBase::IsDraggingSlot());
}

TEST_F(SlotTest, WhatIsExplainedGoesWithItsTooltip) {
  auto* tips = make<UIToolTipManager>([&](auto& t) {
    t.Text = text();
    t.CanvasTransform = root;
    t.ToolTipObject = box({0, -600}, {10, 10});
  });
  auto* s = slot(0, "sword");
  tips->CreateToolTip(s->object, false);
  s->Unassign();
  EXPECT_EQ(tips->CurrentParent(), nullptr);
}

TEST_F(SlotTest, BusyEndsAfterASecondHiddenOrNot) {
  for (bool hidden : {false, true}) {
    auto* s = slot(0, "sword");
    Color before = s->iconGraphic->color;
    s->SetBusy(true, true);
    s->SetBusy(true, true);  // the grey is not taken for its own colour
    EXPECT_NE(s->iconGraphic->color, before);
    s->object->setActive(!hidden);
    frames(1, 1.1);
    s->object->setActive(true);
    EXPECT_FALSE(s->IsBusy());
    EXPECT_EQ(s->iconGraphic->color, before);
    destroy(s->object);
  }
}

TEST_F(SlotTest, LooksFollowThePointer) {
  auto* s = slot(0, "sword");
  auto* face = s->object->get<Image>();
  s->hoverTargetGraphic = face;
  s->hoverHighlightColor = {1, 0, 0, 1};
  s->hoverTransitionDuration = 0;
  s->pressTargetGraphic = s->iconGraphic;
  s->pressTransition = UISlotBase::Transition::SpriteSwap;
  s->pressOverrideSprite = sprite("pressed");
  auto* icon = dynamic_cast<Image*>(s->iconGraphic.get());
  pointer(kA, false);
  EXPECT_EQ(face->tint(), (Color{1, 0, 0, 1}));
  pointer(kA, true);
  EXPECT_EQ(icon->shown()->name, "pressed");
  EXPECT_EQ(face->tint(), Color());  // pressed ones are not lit
  pointer(kA, false);
  EXPECT_EQ(icon->shown()->name, "sword");
  pointer(kNowhere, false);
  EXPECT_EQ(face->tint(), Color());
}

TEST_F(SlotTest, AHiddenSlotEndsItsDrag) {
  auto* a = slot(0, "sword");
  a->m_DragKeyModifier = UISlotBase::DragKeyModifier::Shift;
  pointer(kA, true);
  pointer(kB, true);
  EXPECT_FALSE(UISlotBase::IsDraggingSlot());
  pointer(kB, false);
  the<Input>().setKey(Key::LeftShift, true);
  pointer(kA, true);
  pointer(kB, true);
  EXPECT_EQ(UISlotBase::DraggingSlot(), a);
  size_t parts = root->children().size();
  a->object->setActive(false);
  EXPECT_FALSE(UISlotBase::IsDraggingSlot());
  EXPECT_EQ(root->children().size(), parts - 1);
  pointer(kNowhere, false);
  EXPECT_EQ(icon(a), "sword");
}
}  // namespace
