// One picture for each family of shaders.
#include "engine/render/shaders.h"
#include "engine/model/pose.h"
#include "engine/render/lines.h"
#include "engine/render/marks.h"
#include "engine/render/particles.h"
#include "tests/render/stage.h"

namespace {
u32 id(sv name) { return Material::id(name); }

TEST_F(Stage, AllShadersCompile) { EXPECT_TRUE(the<Graphics>().compileShaders()); }

struct Bent : PoseSource {
  std::vector<Mat4> all;
  std::span<const Mat4> bones() const override { return all; }
};
COMPONENT(Bent, PoseSource)

u32 softDot(int x, int y) {
  f32 r = length(Vec2{f32(x) - 15.5f, f32(y) - 15.5f}) / 16;
  return 0xFFFFFF00 | u32(clamp01(1 - r) * 255);
}

// Every shader that meshes can have, by name, tinted where it takes a tint; with bones for those that know them.
TEST_F(Stage, EachShaderOfMeshes) {
  the<Clock>().now = 2.2;
  add<MeshRenderer>({0, -1, 0})->mesh = floor(4, colorOf(0x66805AFF));
  Mesh *still = ball("Lit", colorOf(0xA9AEB6FF), 120, 0.3f), *moving = keep(still->data);
  moving->data.skinned = true;
  Quat turn = camera->object->rotation();
  int n = 0;
  for (auto& shader : the<Shaders>().all()) {
    if (shader.takes(Points::Screen)) continue;
    for (auto [points, mesh] : {std::pair(Points::Mesh, still), {Points::Skinned, moving}}) {
      if (!shader.takes(points)) continue;
      Vec3 at = turn * Vec3{f32(n % 8) * 0.66f - 2.3f, 1.7f - f32(n / 8) * 0.66f, 0};
      ++n;
      auto* o = object("one");
      o->setPosition(at);
      if (points == Points::Skinned) o->add<Bent>()->all = {placement({}, {}, {0.8f, 1.2f, 0.8f})};
      MeshRenderer* r = o->add<SkinnedRenderer>();
      r->mesh = mesh;
      r->setMaterial(Material::plain(shader.name));
      for (sv tint : {"_BaseColor", "_ElementColor"})
        if (r->own()->has(id(tint))) r->own()->set(id(tint), colorOf(0xFF9070FF));
    }
  }
  EXPECT_LE(n, 48);
  expect("shaders");
}

TEST_F(Stage, Lit) {
  Material* m = material("Lit");
  m->set(id("_DetailMap"), Ref<Texture>(texture(8, 8, [](int x, int y) { return ((x ^ y) & 4) ? 0xA0A0A0FF : 0x606060FF; })));
  Mesh* crate = box("Lit", {0.4f, 0.4f, 0.4f}, colorOf(0xC98038FF));
  for (auto& v : crate->data.vertices) v.normal[3] = 1;
  for (auto [mesh, where] : {std::pair(floor(3, colorOf(0x66805AFF)), Vec3{}),
                             {crate, {-0.8f, 0.4f, 0}},
                             {box("Lit", {0.2f, 0.9f, 0.2f}, colorOf(0x8B8587FF)), {0.9f, 0.9f, 0.5f}}}) {
    auto* r = add<MeshRenderer>(where);
    r->mesh = mesh;
    if (mesh == crate) r->setMaterial(m);
    r->setStill(true);
  }
  add<MeshRenderer>({0.2f, 0.4f, -0.9f})->mesh = ball("Lit", colorOf(0xA9AEB6FF), 255, 0.4f);
  expect("lit");
}

// Two bones, one of them turned; a lamp near the second figure.
TEST_F(Stage, Skinned) {
  add<MeshRenderer>()->mesh = floor(3, colorOf(0x66805AFF));
  Mesh* m = box("Unit", {0.2f, 1, 0.2f}, colorOf(0x4A5C9AFF));
  MeshData d = m->data;
  for (auto& v : d.vertices) v.position.y += 1, v.bones[0] = 0, v.bones[1] = 1;
  size_t sides = d.vertices.size();  // a row of vertices in the middle, where it bends
  for (size_t i = 0; i < sides; ++i) {
    bool top = d.vertices[i].position.y > 1;
    d.vertices[i].weights[0] = top ? 0 : 255, d.vertices[i].weights[1] = top ? 255 : 0;
  }
  d.skinned = true;
  Mesh* figure = keep(d);
  for (f32 x : {-0.8f, 0.8f}) {
    auto* pose = add<Bent>({x, 0, 0});
    pose->all = {Mat4(), placement({0, 1, 0}, euler(0, 0, x * 50), {1, 1, 1}) * placement({0, -1, 0}, {}, {1, 1, 1})};
    auto* r = pose->object->add<SkinnedRenderer>();
    r->mesh = figure;
  }
  for (auto* p : the<Scenes>().all<Bent>()) {
    add<UnitShadow>({}, p->object)->object->setLocalPosition({});
    if (p->object->position().x < 0) add<MeshShell>({}, p->object)->setMaterial(Material::find("Shell"));
  }
  auto* lamp = add<Lamp>({1.6f, 1, -0.5f});
  lamp->power = 3;
  expect("skinned");
}

TEST_F(Stage, Levels) {
  the<Clock>().now = 1.3;
  add<MeshRenderer>()->mesh = floor(3, colorOf(0x3A4048FF));
  camera->fieldOfView = 9;
  Mesh* blade = ball("UnitLevel", colorOf(0x8A9096FF), 200, 0.17f);
  for (auto& v : blade->data.vertices) v.position.y *= 4;
  f32 x = -1.6f;
  for (i32 level : {0, 5, 7, 9, 11, 13, 15, 15, 15, 15}) {
    Vec3 at{x * 0.8f, 0.7f, x * 0.8f};
    auto* r = add<MeshRenderer>(at);
    r->mesh = blade;
    Material* m = r->own();
    m->set(id("_Level"), level);
    if (x > 0.7f) m->set(id("_isExcelent"), x < 1);
    if (x > 1) m->set(id("_isAncient"), 1);
    if (x > 1.4f) m->setShader("Shader Graphs/ShaderLevel_Additive");
    x += 0.36f;
  }
  expect("levels");
}

TEST_F(Stage, Ground) {
  Material* m = material("GroundHoles");
  m->set(id("_Layers"), Ref<Texture>(texture(16, 64, [](int x, int y) {
           constexpr u32 colors[] = {0x667F4500, 0xA0845F00, 0x8B858700, 0xD5DCE000};
           return colors[y / 16] | u32(((x + y) & 3) * 80);
         })));
  m->set(id("_Weights"), Ref<Texture>(texture(4, 4, [](int x, int y) { return y ? 0xFF000000u >> (x * 8) : 0x80008000u; })));
  m->set(id("_LightsMap"), Ref<Texture>(texture(4, 4, [](int x, int y) { return x == 1 && y == 1 ? 0x603010FF : 0x000000FFu; })));
  m->set(id("_MaskTex"), Ref<Texture>(texture(8, 8, [](int x, int y) { return x == 5 && y == 5 ? 0x000000FF : ~0u; })));
  m->set(id("_Area"), Vec4{-2, -2, 4, 0});
  auto* r = add<MeshRenderer>();
  r->mesh = floor(2, colorOf(0xB0B0B0FF), "Ground", [](f32 x, f32 z) { return 0.2f * std::sin(x + z); });
  r->setMaterial(m);
  expect("ground");
}

TEST_F(Stage, Water) {
  the<Clock>().now = 2;
  Mesh* w = floor(2, colorOf(0x8FC0C0FF), "Water");
  for (auto& v : w->data.vertices) v.surface[0] = saturate<u8>((v.position.x + 2) * 60);
  add<MeshRenderer>({0, -0.8f, 0})->mesh = floor(2, colorOf(0xA0845FFF));
  add<MeshRenderer>()->mesh = w;
  expect("water");
}

TEST_F(Stage, Effects) {
  Texture* dot = texture(32, 32, softDot);
  Sprite soft;
  soft.texture = dot;
  soft.place = {{0, 0}, {1, 1}};
  add<MeshRenderer>()->mesh = floor(3, colorOf(0x66805AFF));
  auto system = [&](Vec3 where) {
    auto* p = add<ParticleSystem>(where);
    p->sprite = &soft;
    p->rate = 30;
    p->prewarm = true;
    p->shape = ParticleSystem::Shape::Cone;
    return p;
  };
  auto* flame = system({-1.2f, 0, -1.2f});
  flame->colors = {{0, colorOf(0xFFE9A8FF)}, {1, colorOf(0xA82A1200)}};
  flame->cover = 100;
  flame->startSize = {0.5f, 0.7f};
  auto* fountain = system({0, 0, 0});
  fountain->gravity = 6;
  fountain->startSpeed = {3, 3.5f};
  fountain->startColor = colorOf(0x8FC8FFFF);
  fountain->strength = 3;
  auto* homing = system({1.4f, 0, 0.6f});
  auto* h = homing->object->add<HomingParticles>();
  h->follow = false;
  h->point = {0.6f, 1.6f, 1.6f};
  homing->play();
  homing->startColor = colorOf(0x8FE07AFF);
  Material* m = material("SoftAdditive");
  m->set(id("_MainTex"), Ref<Texture>(dot));
  auto* l = add<LineRenderer>();
  l->points = {{0.6f, 0.1f, -1.8f}, {0.9f, 0.9f, -1.5f}, {1.3f, 0.4f, -1.1f}, {1.9f, 1.1f, -0.5f}};
  l->startWidth = 0.4f;
  l->setMaterial(m);
  expect("effects", draw(), true);
}

TEST_F(Stage, GroundMarks) {
  Sprite ring;
  ring.texture = texture(64, 64, [](int x, int y) {
    f32 r = length(Vec2{f32(x) - 31.5f, f32(y) - 31.5f}) / 32;
    return 0xFFFFFF00u | (r > 0.75f && r < 0.95f && (x > 32 || y > 32) ? 255 : 0);
  });
  ring.place = {{0, 0}, {1, 1}};
  add<MeshRenderer>()->mesh =
      floor(4, colorOf(0x66805AFF), "Lit", [](f32 x, f32 z) { return 0.3f * std::sin(x * 1.3f) * std::cos(z * 1.7f); });
  auto mark = [&](Vec3 where, f32 size, Color c) {
    auto* m = add<GroundMark>(where);
    m->sprite = &ring;
    m->size = size;
    m->color = c;
    return m;
  };
  mark({-0.7f, 0, -0.7f}, 1.6f, colorOf(0xFF5A48FF))->object->setRotation(euler(30, 0, 0));
  mark({0.8f, 0, 0.8f}, 1.8f, colorOf(0xFFD27AFF))->strength = 2;
  mark({0.9f, 0, -0.9f}, 0.8f, colorOf(0x000000FF))->cover = 255;
  expect("marks");
}

TEST_F(Stage, BarsAndDigits) {
  auto board = [&](sv shader, Vec3 where, Vec3 size) {
    auto* r = add<MeshRenderer>(where);
    r->object->setRotation(camera->object->rotation());
    r->object->setLocalScale(size);
    r->mesh = Mesh::find("quad");
    r->setMaterial(Material::find(shader));
    return r->own();
  };
  board("FillBar", {-0.9f, 0.8f, -0.9f}, {1.5f, 0.2f, 1})->set(id("_FillRate"), 0.4f);
  board("FillRing", {0.9f, 0.8f, 0.9f}, {1, 1, 1})->set(id("_FillRate"), 0.7f);
  Material* m = board("Digits", {0, -0.6f, 0}, {8, 1, 1});
  m->set(id("_NumberA"), Vec4{1, 2, 3, 4});
  m->set(id("_NumberB"), Vec4{5, 6, 7, 8});
  m->set(id("_NumberC"), 9.f);
  m = board("Digits", {0, -1.4f, 0}, {8, 1, 1});
  m->set(id("_NumberA"), Vec4{0, 5, -1, -1});
  m->set(id("_Color"), colorOf(0xFF7A5AFF));
  expect("bars");
}

TEST_F(Stage, TextsAndSprites) {
  Sprite frame;
  frame.texture = texture(12, 12, [](int x, int y) { return x < 3 || y < 3 || x > 8 || y > 8 ? 0xC2934EFF : 0x182327C0; });
  frame.place = {{0, 0}, {1, 1}};
  frame.size = {60, 60};
  frame.border = {15, 15, 15, 15};
  auto* t = add<WorldText>({0, 0.4f, 0});
  t->object->setRotation(camera->object->rotation());
  t->set("Mirela\n<color=#FF5A48>Guild</color> of lamps");
  t->rich = true;
  t->size = 0.4f;
  t->color = colorOf(0xFFE9A8FF);
  auto* s = add<SpriteRenderer>({0, 0.4f, 0});
  s->object->setRotation(camera->object->rotation());
  s->sprite = &frame;
  s->size = t->measured() + Vec2{0.4f, 0.3f};
  s->sortOrder = -1;
  expect("texts");
}
}  // namespace
