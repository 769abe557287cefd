#include "engine/core/log.h"
#include "engine/render/lines.h"
#include "engine/render/particles.h"
#include "tests/render/stage.h"

namespace {
struct Particles : ClientTest {
  ParticleSystem* system(std::function<void(ParticleSystem&)> set) {
    auto* o = object();
    o->setActive(false);
    auto* p = o->add<ParticleSystem>();
    p->startLifetime = {0.5f, 1};
    p->rate = 20;
    set(*p);
    o->setActive(true);
    return p;
  }
};

TEST_F(Particles, AreTheSameHoweverTimeWentBy) {
  auto set = [](ParticleSystem& p) {
    p.shape = ParticleSystem::Shape::Sphere;
    p.gravity = 3;
    p.bursts = {{0.2f, 5}};
    p.duration = 1;
  };
  auto* often = system(set);
  auto* once = system(set);
  frames(150, 0.01);
  once->live();
  for (int i = 0; i < 3; ++i) frames(1, 0.1), often->live();
  auto a = often->live(), b = once->live();
  ASSERT_EQ(a.size(), b.size());
  EXPECT_NEAR(f64(a.size()), 0.75 * 20 + 2, 6);
  for (size_t i = 0; i < a.size(); ++i) {
    EXPECT_EQ(a[i].position, b[i].position);
    EXPECT_LE(a[i].age, a[i].lifetime);
  }
}

TEST_F(Particles, ReportTheirEndOnceAndStartAnewFromAPool) {
  int stops = 0;
  auto* p = system([](auto& s) { s.looping = false, s.duration = 0.5f; });
  p->onStopped.on(p, [&] { ++stops; });
  frames(20, 0.05);
  EXPECT_EQ(stops, 0);  // births have ended, the last ones live on
  EXPECT_FALSE(p->live().empty());
  frames(20, 0.05);
  EXPECT_EQ(stops, 1);
  EXPECT_TRUE(p->live().empty());
  p->object->setActive(false);
  p->object->setActive(true);
  frames(6, 0.05);
  EXPECT_FALSE(p->live().empty());
  frames(40, 0.05);
  EXPECT_EQ(stops, 2);
  auto* endless = system([](auto&) {});
  frames(3, 1);
  endless->onStopped.on(p, [&] { ++stops; });
  endless->stop();
  frames(3, 1);
  EXPECT_EQ(stops, 3);
}

TEST_F(Particles, ScriptsChangeTheLivingOnes) {
  auto* p = system([](auto& s) { s.maxParticles = 12; });
  frames(60, 0.05);
  std::vector<Particle> all(p->live().begin(), p->live().end());
  ASSERT_GT(all.size(), 5u);
  ASSERT_LE(all.size(), 12u);
  for (auto& one : all) one.startSize = 3;
  p->write(all);
  for (auto& one : p->live()) EXPECT_EQ(one.startSize, 3);
}

TEST_F(Particles, StayBehindWhenTheirSystemMovesOn) {
  auto still = [](ParticleSystem& s) { s.startSpeed = {0, 0}, s.startLifetime = {5, 5}; };
  auto* local = system(still);
  auto* world = system([&](auto& s) { still(s), s.worldSpace = true; });
  frames(20, 0.05);
  for (auto* s : {local, world}) s->object->setPosition({7, 0, 0});
  frames(10, 0.05);
  auto youngestAndOldest = [](ParticleSystem* s) { return std::pair(s->live().back().position.x, s->live().front().position.x); };
  EXPECT_EQ(youngestAndOldest(local), std::pair(7.f, 7.f));
  EXPECT_EQ(youngestAndOldest(world), std::pair(7.f, 0.f));
}

TEST_F(Particles, TrailsForgetOldPlaces) {
  auto* t = object()->add<TrailRenderer>();
  t->seconds = 0.5f;
  for (int i = 0; i < 40; ++i) t->object->setPosition({f32(i) * 0.2f, 0, 0}), frames(1, 0.05);
  EXPECT_NEAR(f64(t->points.size()), 10, 2);
  EXPECT_EQ(t->points.front(), (Vec3{39 * 0.2f, 0, 0}));
  t->emitting = false;
  frames(12, 0.05);
  EXPECT_TRUE(t->points.empty());
}

TEST_F(Stage, SmallParticlesLookTheSameAsDotsAndAsQuads) {
  Sprite half;
  half.texture = texture(32, 16, [](int x, int y) { return x < 16 ? 0xFFFFFFFFu : y < 8 ? 0xFF4020FFu : 0x2040FF80u; });
  half.place = {{0.5f, 0}, {1, 1}};  // upside down would show
  auto* p = add<ParticleSystem>();
  p->sprite = &half;
  p->rate = 0;
  p->bursts = {{0, 12}};
  p->startLifetime = {5, 5};
  p->startSpeed = {};
  p->startSize = {0.2f, 0.5f};
  p->shape = ParticleSystem::Shape::Sphere;
  p->shapeRadius = 1.2f;
  draw();
  Picture dots = draw();
  p->spin = 1e-6f;  // what turns is no dot
  Picture quads = draw();
  f64 apart = 0, seen = 0;
  for (size_t i = 0; i < dots.pixels.size(); ++i) {
    apart += std::abs(int(dots.pixels[i]) - int(quads.pixels[i]));
    seen += std::abs(int(quads.pixels[i]) - int(quads.pixels[i % 4]));
  }
  EXPECT_GT(seen, 1e5);
  EXPECT_LT(apart, seen * 0.08);
}

struct Materials : ClientTest {
  static u32 id(sv n) { return Material::id(n); }
};
TEST_F(Materials, KnowWhatTheirShaderTakes) {
  auto m = Material::read("// steel\nUnitLevel\n_Level 7\n_Color #FF0000\nqueue 3\n");
  EXPECT_TRUE(m->has(id("_Level")));
  EXPECT_FALSE(m->has(id("_FillRate")));
  EXPECT_EQ(m->get<i32>(id("_Level")), 7);
  EXPECT_EQ(m->get<i32>(id("_MaxLevelSetUpgrade")), 15);
  EXPECT_EQ(m->queue, 3);
  m->setShader("FillBar");
  EXPECT_EQ(m->get<Color>(id("_Color")), colorOf(0xFF0000FF));
  EXPECT_EQ(m->get<f32>(id("_FillRate")), 1);
  m->setShader("UnitLevel");
  EXPECT_EQ(m->get<f32>(id("_Level")), 7);
  for (sv bad : {"", "Nonsense", "Unit\n_Level 3", "Unit\n_Color 3", "Effect\n_MainTex nowhere", "Unit\nqueue x"})
    EXPECT_THROW(Material::read(bad), std::runtime_error) << bad;
}
TEST_F(Materials, CopiesBelongToOneObjectAndStillBatch) {
  auto* a = object()->add<MeshRenderer>();
  auto* b = object()->add<MeshRenderer>();
  a->mesh = b->mesh = Mesh::find("quad");
  Material* own = a->own();
  EXPECT_EQ(own, a->own());
  EXPECT_EQ(own->look(), b->material()->look());
  own->set(id("_Color"), colorOf(0x00FF00FF));
  EXPECT_NE(own->look(), b->material()->look());
  EXPECT_EQ(b->material()->get<Color>(id("_Color")), Color());
  EXPECT_FALSE(a->own(3));
}
}  // namespace
