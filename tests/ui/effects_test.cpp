// Pictures that move by themselves, and colours that follow the design.
#include "ui/effects.h"
#include "data/item_color.h"
#include "engine/render/sprite.h"
#include "tests/ui/fixture.h"
#include "ui/kit_controls.h"
#include "ui/kit_displays.h"
#include "ui/schemes.h"

namespace {
struct EffectsTest : CanvasFixture {
  template <class T>
  T* beside(Graphic* g, const std::function<void(T&)>& wire = {}) {  // on the object of the graphic
    g->object->setActive(false);
    T* t = g->object->add<T>();
    if (wire) wire(*t);
    g->object->setActive(true);
    return t;
  }
  Image* image(Vec2 size = {100, 50}) { return box({}, size)->get<Image>(); }
};

TEST_F(EffectsTest, AlphaPulsesBetweenItsBounds) {
  Image *fading = image(), *pulsing = image(), *still = image(), *flare = image();
  auto* f = beside<UIFadeInOut>(fading, [&](auto& f) { f.Image = fading, f.MaxAlpha = 0.8f, f.MinAlpha = 0.3f; });
  beside<UIImageOpacity>(pulsing, [](auto& o) { o._minAlpha = -1, o._maxAlpha = 0.5f; });
  beside<UIImageOpacity>(still, [](auto& o) { o._minAlpha = o._maxAlpha = 0.4f; });
  beside<UIEffect1>(flare, [&](auto& e) { e.Image = flare, e.FadeSpeed = 2, e.MinRotation = e.MaxRotation = 90; });
  std::map<Image*, std::pair<f32, f32>> seen;
  for (int i = 0; i < 300; ++i) {
    frames(1, 0.02);
    for (auto* one : {fading, pulsing, still, flare}) {
      auto [place, fresh] = seen.try_emplace(one, one->color.a, one->color.a);
      place->second = {std::min(place->second.first, one->color.a), std::max(place->second.second, one->color.a)};
    }
  }
  auto near = [&](Image* one, f32 low, f32 high) {
    return std::abs(seen[one].first - low) < 0.05f && std::abs(seen[one].second - high) < 0.05f;
  };
  EXPECT_TRUE(near(fading, 0.3f, 0.8f));
  EXPECT_TRUE(near(pulsing, 0, 0.5f));
  EXPECT_TRUE(near(still, 0.4f, 0.4f));
  EXPECT_TRUE(near(flare, 0, 1));
  EXPECT_NEAR((flare->object->localRotation() * Vec3{1, 0, 0}).y, 1, 0.01f);  // it came back turned
  f->setEnabled(false);
  f32 left = fading->color.a;
  frames(5);
  EXPECT_EQ(fading->color.a, left);
}

TEST_F(EffectsTest, OneFlashAtATime) {
  Image* i = image();
  auto* flash = beside<UIFlashImage>(i, [&](auto& f) { f._image = i; });
  EXPECT_EQ(i->color.a, 0);
  flash->Flash();
  frames(5, 0.02);
  f32 rising = i->color.a;
  flash->Flash();  // does not begin again
  frames(1, 0.02);
  EXPECT_GT(i->color.a, rising);
  frames(15, 0.02);
  EXPECT_FALSE(i->object->active());
  flash->Flash();
  EXPECT_TRUE(i->object->active());
}

TEST_F(EffectsTest, PicturesInTurn) {
  Sprite sprites[3];
  auto* animation = object()->add<SpriteAnimation>();
  for (auto& s : sprites) animation->_sprites.push_back(&s);
  struct {
    bool loop;
    i32 asked, index;
    Sprite* sprite;
  } cases[] = {{false, -1, 0, nullptr},
               {true, -1, 0, nullptr},
               {true, 2, 2, &sprites[2]},
               {true, 3, 0, &sprites[0]},
               {false, 3, 0, nullptr}};
  for (auto& c : cases) {
    animation->_loop = c.loop;
    EXPECT_EQ(animation->GetFrame(c.asked), (std::pair{c.index, c.sprite})) << c.asked;
  }
  Image* i = image();
  animation->_fps = 10;
  auto* animator = beside<SpriteAnimator>(i, [&](auto& a) { a._animation = animation; });
  frames(3, 0.05);
  EXPECT_EQ(i->sprite, &sprites[1]);
  frames(10, 0.05);  // to its end, where it vanishes
  EXPECT_EQ(i->color.a, 0);
  animation->_fps = 0;
  animator->Play();
  frames(10, 0.05);
  EXPECT_EQ(std::pair(i->sprite.get(), i->color.a), std::pair(&sprites[0], 1.f));
}

TEST_F(EffectsTest, SizesWithinTheirLimits) {
  Image *grows = image({100, 50}), *zooms = image();
  beside<UIImageResize>(grows);
  EXPECT_EQ(Rect::of(grows->object)->extent(), Vec2());
  frames(100, 0.02);
  EXPECT_EQ(Rect::of(grows->object)->extent(), (Vec2{100, 50}));
  auto* zoom = beside<UIZoomInOut>(zooms);
  for (auto [by, scale] : {std::pair{-5.f, 1.f}, {10.f, 2.f}, {1000.f, 10.f}}) {
    zoom->Zoom(by);
    EXPECT_FLOAT_EQ(zooms->object->localScale().x, scale);
  }
  // A bar that is a share of its parent follows the parent, and keeps its height.
  SceneObject *frame = box({}, {200, 40}), *fill = box({}, {0, 20}, frame);
  auto* bar = make<UI::UIProgressBar>(
      [&](auto& b) { b.m_Type = UI::UIProgressBar::Type::Resize, b.m_TargetTransform = fill, b.m_FillAmount = 0.5f; });
  EXPECT_EQ(Rect::of(fill)->extent(), (Vec2{100, 20}));
  Rect::of(frame)->setSize({400, 40});
  EXPECT_EQ(Rect::of(fill)->extent(), (Vec2{200, 20}));
  bar->m_FillSizing = UI::UIProgressBar::FillSizing::Fixed;
  bar->SetFillAmount(0.25f);
  EXPECT_EQ(Rect::of(fill)->extent(), (Vec2{25, 20}));
}

TEST_F(EffectsTest, ColoursOfItemsAndOfTheDesign) {
  Image *item = image(), *themed = image();
  item->color.a = 0.5f;
  beside<VornColorSchemeElement>(item, [](auto& e) { e._color = VornColorScheme::Archangel; });
  EXPECT_EQ(item->color, ItemColorType::GetColor(6).withAlpha(0.5f));
  beside<ColorSchemeElement>(themed, [](auto& e) { e.m_Shade = ColorSchemeShade::Effect; });
  ColorScheme other;
  other.m_ImageEffect = {1, 0, 0, 1};
  other.ApplyColorScheme();
  EXPECT_EQ(themed->color, other.m_ImageEffect);
  auto* field = make<UI::UISelectField>([this](auto& f) { f.m_Label = text(); });
  beside<ColorSchemeElement_SelectField>(field->object->get<Image>(), [](auto& e) {
    e.m_ElementType = ColorSchemeElement_SelectField::ElementType::Separator;
    e.m_Shade = ColorSchemeShade::Effect;
  });
  EXPECT_EQ(field->listSeparatorColor, other.m_ImageEffect);
  EXPECT_EQ(field->listBackgroundColor.a, 0);
}
}  // namespace
