// What the canvas paints: texts of several scripts, slices and tiles at every size, masks within masks, fills.
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "tests/render/stage.h"

namespace {
struct Sheet : Stage {
  Sheet() {
    screen = std::make_unique<RenderTarget>(640, 360, true);
    the<Canvases>().setDisplay({640, 360}, {{0, 0}, {640, 360}}, false);  // a quarter pixel a unit
    canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
  }
  template <class T>
  T* put(Vec2 at, Vec2 size, SceneObject* parent = nullptr) {
    auto* o = object("element", parent ? parent : canvas);
    auto* r = o->add<Rect>();
    r->setAt(at);
    r->setSize(size);
    return o->add<T>();
  }
  void expectSheet(const char* name) {
    frames(2);
    auto& g = the<Graphics>();
    g.begin(screen.get(), 0, 0);
    g.clear({0.1f, 0.1f, 0.1f, 1});
    g.drawCanvases();
    expect(name, g.read());
  }
  SceneObject* canvas;
};

TEST_F(Sheet, CanvasTexts) {
  auto text = [&](Vec2 at, Vec2 size, std::string s) {
    put<Image>(at, size)->setColor(colorOf(0x2A3A44FF));
    Text* t = put<Text>(at, size);
    t->set(std::move(s));
    t->fontSize = 96;
    return t;
  };
  text({60, -40}, {1180, 420}, "Lamps, <color=#FF5A48>red <size=60%>and small</size></color> again, wrapped into lines")->middle =
      0;
  text({60, -500}, {1180, 120}, "\u041A\u043E\u0432\u0430\u043B\u044C  \u0395\u03BB\u03BB\u03AC\u03B4\u03B1")->align =
      Align::Center;
  text({60, -660}, {1180, 120}, "\u0645\u0631\u062D\u0628\u0627 12 abc");
  text({60, -820}, {1180, 120}, "\u4F60\u597D \u3053\u3093 \uD55C\uAE00 \u0E2A\u0E27\u0E31\u0E2A\u0E14\u0E35");
  Text* t = text({60, -980}, {1180, 120}, "<color=#FF0000>plain");
  t->plain = true;
  t->align = Align::Right;
  t = text({1320, -40}, {1180, 120}, "Outlined");
  t->outline = 10;
  t->outlineColor = colorOf(0xC2934EFF);
  text({1320, -200}, {1180, 120}, "Made smaller until all of it fits into the line")->overflow = Text::Overflow::Shrink;
  text({1320, -360}, {600, 120}, "Runs free beyond its end")->overflow = Text::Overflow::Free;
  text({1320, -520}, {1180, 120}, "Spaced")->spacing = 40;
  t = text({1320, -680}, {1180, 120}, "Half");
  t->object->add<CanvasGroup>()->setAlpha(0.5f);
  text({1320, -840}, {1180, 440}, "one<br>two<indent=20%><br>three is wrapped and indented</indent>")->middle = 0;
  expectSheet("canvas-texts");
}

TEST_F(Sheet, CanvasSlicesAndMasks) {
  Sprite frame;
  frame.texture = texture(24, 24, [](int x, int y) {
    bool corner = (x < 6 || x > 17) && (y < 6 || y > 17), edge = x < 6 || y < 6 || x > 17 || y > 17;
    return corner ? (x < 6) == (y < 6) ? 0xFF5A48FF : 0xFFD27AFF : edge ? 0x4A8CC0FF : 0x182327FF;
  });
  frame.place = {{0, 0}, {1, 1}};
  frame.size = {96, 96};
  frame.border = {24, 24, 24, 24};
  auto image = [&](Vec2 at, Vec2 size, SceneObject* parent = nullptr) {
    Image* i = put<Image>(at, size, parent);
    i->setSprite(&frame);
    return i;
  };
  f32 x = 40;
  for (Vec2 size : {Vec2{400, 200}, {96, 96}, {200, 40}, {30, 200}}) image({x, -40}, size), x += size.x + 40;
  image({900, -40}, {600, 96})->tile = 100;
  image({900, -180}, {600, 100})->keepAspect = true;
  x = 40;
  for (auto fill : {Image::Fill::Right, Image::Fill::Up, Image::Fill::Clockwise, Image::Fill::CounterClockwise}) {
    Image* i = image({x, -300}, {200, 200});
    i->filled = fill;
    i->setFill(0.3f);
    x += 240;
  }
  image({x, -300}, {200, 200})->grey = true;

  auto* outer = image({40, -600}, {900, 700});
  outer->object->add<Mask>()->inset = {24, 24, 24, 24};
  image({600, -100}, {600, 200}, outer->object);  // cut at the right
  auto* inner = image({-100, -350}, {500, 200}, outer->object);
  inner->object->add<Mask>();
  put<Text>({150, -100}, {900, 200}, inner->object)->fontSize = 160;
  inner->object->children()[0]->get<Text>()->set("Cut twice");
  put<RawImage>({300, -560}, {300, 300}, outer->object)->setTexture(frame.texture);
  auto* turned = image({1500, -700}, {400, 300});
  turned->object->setLocalRotation(euler(0, 0, 30));
  turned->fade({1, 0.5f, 0.5f, 0.6f}, 0);
  expectSheet("canvas-slices");
}
}  // namespace
