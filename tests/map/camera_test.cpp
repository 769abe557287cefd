#include "map/camera.h"
#include "engine/platform/input.h"
#include "tests/units/in_world.h"

namespace {
struct CameraTest : InWorldTest {
  SceneObject* rig = object("rig");
  SceneObject* eye = object("eye", rig);
  Camera* camera = eye->add<Camera>();
  template <class T>
  T* with(const std::function<void(T&)>& prepare = [](T&) {}) {
    eye->setActive(false);
    T* t = eye->add<T>();
    t->_camera = camera;
    prepare(*t);
    eye->setActive(true);
    return t;
  }
  void turn(f32 notches, int n) {
    for (int i = 0; i < n; ++i) {
      the<Input>().addWheel({0, notches});
      frames(1);
      the<Input>().endFrame();
    }
  }
};

TEST_F(CameraTest, ItKeepsItsPlaceBesideTheLocalPlayer) {
  rig->add<CameraFollow>();
  enter(0, 50, 60);
  frames(2);
  EXPECT_EQ(rig->position(), (Vec3{60, 14, 50}));
  Vec3 ahead = rig->rotation() * Vec3{0, 0, 1};
  EXPECT_NEAR(ahead.x, -0.5f, 0.001f);
  EXPECT_NEAR(ahead.y, -std::sqrt(0.5f), 0.001f);
  EXPECT_NEAR(ahead.z, 0.5f, 0.001f);
}

TEST_F(CameraTest, TheWheelZoomsWithinLimitsOnceItIsAllowed) {
  const ChannelName<BoolEventChannelSO> allow{"Test/Zoom"};
  auto* zoom = with<CameraZoom>([&](CameraZoom& z) { z._zoomStateEvent = allow.get(); });
  turn(-1, 5);
  EXPECT_EQ(camera->fieldOfView, 25);
  allow->RaiseEvent(true);
  turn(-1, 1);
  EXPECT_NEAR(zoom->_appliedZoom, 25.39f, 0.01f);
  turn(-1, 200);
  EXPECT_EQ(zoom->_appliedZoom, 35);
  EXPECT_NEAR(camera->fieldOfView, 35, 0.5f);
  turn(1, 200);
  EXPECT_EQ(zoom->_appliedZoom, 17);
  allow->RaiseEvent(false);
  EXPECT_EQ(camera->fieldOfView, 25);
}

TEST_F(CameraTest, EffectsMakeItBeatAndShakeForAWhile) {
  with<CameraBeat>();
  auto* shaken = object("shaken", eye);
  shaken->add<CameraShake>();
  ViewportManager::ShakeCamera();
  ViewportManager::BeatCamera(false, false);
  ViewportManager::BeatCamera(true, false);  // while one is under way
  frames(2);
  EXPECT_NE(shaken->localPosition(), (Vec3{}));
  EXPECT_NEAR(camera->fieldOfView, 25.1f, 0.001f);
  frames(240);
  EXPECT_EQ(shaken->localPosition(), (Vec3{}));
  EXPECT_EQ(camera->fieldOfView, 25);
  ViewportManager::BeatCamera(true, false);
  frames(600);
  EXPECT_NE(camera->fieldOfView, 25);
  ViewportManager::BeatCamera(false, true);
  frames(90);
  EXPECT_EQ(camera->fieldOfView, 25);
}

TEST_F(CameraTest, StaysWithThePlayerHoweverOftenItIsShaken) {
  auto* shaken = object("shaken", eye);
  shaken->add<CameraShake>();
  f32 farthest = 0;
  for (int i = 0; i < 6000; ++i) {
    if (i % 20 == 0) ViewportManager::ShakeCamera();
    frames(1);
    farthest = std::max(farthest, length(shaken->localPosition()));
  }
  EXPECT_LT(farthest, 1.5f);
}
}  // namespace
