#include "engine/model/mesh.h"
#include "engine/physics/colliders.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/ground_height.h"
#include "engine/render/mesh.h"
#include "engine/ui/canvas.h"
#include "tests/fixture.h"

namespace {
struct PhysicsTest : ClientTest {
  template <class T>
  T* put(Vec3 at, std::function<void(T&)> change = {}) {
    auto* o = object();
    o->setActive(false);
    o->setPosition(at);
    T* t = o->add<T>();
    if (change) change(*t);
    o->setActive(true);
    return t;
  }
  std::optional<RayHit> down(f32 x, f32 z, u32 layers = ~0u) {
    return the<Colliders>().nearest({{x, 50, z}, {0, -1, 0}}, 100, layers);
  }
};

TEST_F(PhysicsTest, EachShapeIsMetWhereItIs) {
  put<BoxCollider>({0, 0, 0}, [](auto& c) { c.size = {2, 4, 2}; });
  put<SphereCollider>({10, 0, 0}, [](auto& c) { c.radius = 3; });
  put<CapsuleCollider>({20, 0, 0}, [](auto& c) { c.radius = 0.5f, c.height = 6, c.center = {0, 3, 0}; });
  MeshData roof;
  for (Vec3 p : {Vec3{-1, 0, -1}, {-1, 0, 1}, {1, 2, 0}}) roof.vertices.emplace_back().position = p;
  roof.indices = {0, 1, 2};
  auto mesh = Mesh::of(roof);
  put<MeshCollider>({30, 1, 0}, [&](auto& c) { c.mesh = mesh.get(); });
  the<GroundHeight>().at = [](f32 x, f32) { return x > 45 ? 5.f : 0.f; };
  put<TerrainCollider>({40, 0, -5}, [](auto& c) { c.size = {10, 10}; });

  struct {
    f32 x, top;
  } cases[] = {{0, 2}, {0.9f, 2}, {10, 3}, {20, 6}, {30, 2}, {42, 0}, {48, 5}};
  for (auto& c : cases) {
    auto hit = down(c.x, 0);
    ASSERT_TRUE(hit) << c.x;
    EXPECT_NEAR(hit->point.y, c.top, 0.01f) << c.x;
    EXPECT_GT(hit->normal.y, 0.5f) << c.x;
  }
  for (f32 x : {1.2f, 6.f, 21.f, 39.f, 51.f}) EXPECT_FALSE(down(x, 0)) << x;
  auto slope = the<Colliders>().nearest({{40, 3, 0}, normalized({1, -0.1f, 0})});  // runs into the step at 45
  ASSERT_TRUE(slope);
  EXPECT_NEAR(slope->point.x, 45, 0.05f);
}

TEST_F(PhysicsTest, WhatCountsIsThisFrame) {
  auto* a = put<BoxCollider>({0, 0, 0});
  auto* b = put<BoxCollider>({0, 5, 0});
  b->object->layer = 3;
  EXPECT_EQ(down(0, 0)->collider, b);
  EXPECT_EQ(down(0, 0, ~(1u << 3))->collider, a);
  auto all = the<Colliders>().all({{0, 50, 0}, {0, -1, 0}});
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(all[1].collider, a);
  EXPECT_NEAR(all[1].distance, 49.5f, 0.01f);
  EXPECT_NEAR(a->meet({{0, 50, 0}, {0, -1, 0}})->distance, 49.5f, 0.01f);

  b->object->setPosition({7, 0, 0});  // new ones are followed at once, old ones from frame to frame
  EXPECT_EQ(down(7, 0)->collider, b);
  b->setEnabled(false);
  EXPECT_FALSE(down(7, 0));
  EXPECT_FALSE(b->meet({{7, 50, 0}, {0, -1, 0}}));
  frames(1);
  a->object->setLocalScale({4, 4, 4});
  frames(1);
  EXPECT_NEAR(down(1.9f, 0)->point.y, 2, 0.01f);
  destroy(a->object);
  EXPECT_FALSE(down(0, 0));
}

TEST_F(PhysicsTest, ClicksReachWhatTheMainCameraSees) {
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
  auto* eye = object();
  eye->setPosition({0, 10, -10});
  eye->lookAt({});
  auto* camera = eye->add<Camera>();
  auto* box = put<BoxCollider>({3, 0, 0});
  int clicks = 0;
  box->onClick.on(box, [&] { ++clicks; });
  Vec3 on = camera->pixelOf({3, 0, 0}), beside = camera->pixelOf({-3, 0, 0});
  auto tap = [&](Vec3 from, Vec3 to) {
    auto& input = the<Input>();
    input.movePointer({from.x, from.y});
    input.setButton(0, true);
    frames(1);
    input.endFrame();
    input.movePointer({to.x, to.y});
    input.setButton(0, false);
    frames(1);
    input.endFrame();
  };
  tap(on, on);
  EXPECT_EQ(clicks, 1);
  tap(on, beside);
  tap(beside, on);
  EXPECT_EQ(clicks, 1);

  the<Input>().setButton(0, true);  // a click between two frames is one, too
  the<Input>().setButton(0, false);
  the<Input>().movePointer({on.x, on.y});
  for (int i = 0; i < 2; ++i) frames(1), the<Input>().endFrame();
  EXPECT_EQ(clicks, 2);

  the<Input>().setButton(0, true);
  frames(1), the<Input>().endFrame();
  eye->setPosition({-6, 10, -10});  // the camera follows whoever begins to walk
  the<Input>().setButton(0, false);
  frames(1), the<Input>().endFrame();
  EXPECT_EQ(clicks, 3);

  on = camera->pixelOf({3, 0, 0});
  the<Input>().movePointer({on.x, on.y});
  the<Input>().setButton(0, true);
  frames(60), the<Input>().endFrame();
  eye->setPosition({0, 10, -10});
  the<Input>().setButton(0, false);
  frames(1);
  EXPECT_EQ(clicks, 3) << "a button that is held steers";
}
}  // namespace
