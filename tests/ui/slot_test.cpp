#include "ui/slot_base.h"

#include "engine/render/sprite.h"
#include "tests/ui/fixture.h"

namespace {
struct SlotTest : CanvasFixture {
  std::map<std::string, Sprite, std::less<>> sprites;
  Sprite* sprite(sv name) {
    Sprite& s = sprites[std::string(name)];
    s.name = name;
    return &s;
  }
  UISlotBase* slot(f32 x, sv icon) {
    auto* o = box({x, 0}, {100, 100});
    auto* picture = box({0, 0}, {80, 80}, o);
    picture->get<Image>()->hits = false;
    o->setActive(false);
    auto* s = o->add<UISlotBase>();
    s->iconGraphic = picture->get<Image>();
    if (!icon.empty()) s->Assign(sprite(icon));
    o->setActive(true);
    frames(1);
    return s;
  }
  static std::string icon(UISlotBase* s) { return s->GetIconSprite() ? s->GetIconSprite()->name : ""; }
  static constexpr Vec2 kA{50, 1400}, kB{250, 1400}, kNowhere{1000, 700};
};

TEST_F(SlotTest, DropsMoveSwapCopyAndThrowAway) {
  auto *a = slot(0, "sword"), *b = slot(200, "");
  drag(kA, kB);
  EXPECT_EQ(icon(a) + "," + icon(b), ",sword");
  a->Assign(sprite("bow"));
  drag(kA, kB);
  EXPECT_EQ(icon(a) + "," + icon(b), "sword,bow");
  a->m_IsStatic = true;
  drag(kA, kB);
  EXPECT_EQ(icon(a) + "," + icon(b), "sword,sword");
  drag(kB, kNowhere);
  EXPECT_EQ(icon(b), "");
  a->m_AllowThrowAway = false;
  drag(kA, kNowhere);
  EXPECT_EQ(icon(a), "sword");
  EXPECT_FALSE(UISlotBase::IsDraggingSlot());
}

TEST_F(SlotTest, BusySlotsRefuseDropsAndRecover) {
  auto *a = slot(0, "sword"), *b = slot(200, "bow");
  Color before = b->iconGraphic->color;
  b->SetBusy(true, true);
  b->SetBusy(true, true);
  drag(kA, kB);
  EXPECT_EQ(icon(a) + "," + icon(b), "sword,bow");
  frames(1, 1.1);
  EXPECT_FALSE(b->IsBusy());
  EXPECT_EQ(b->iconGraphic->color, before);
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
