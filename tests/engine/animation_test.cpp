#include "engine/animation/animator.h"
#include "tests/fixture.h"

namespace {
ClipData turning(std::string name, bool loop, f32 degrees) {  // one second; the second bone turns from 0 on
  ClipData c;
  c.name = std::move(name);
  c.loop = loop;
  c.seconds = 1;
  c.frames = loop ? 2 : 3, c.bones = 2;
  for (int f = 0; f < c.frames; ++f) {
    c.turns.insert(c.turns.end(), {Quat(), euler(degrees * f32(f) / 2, 0, 0)});
    c.offsets.push_back({0, f32(f), 0});
  }
  return c;
}
struct AnimatorTest : ClientTest {
  Clip walk, fall;
  AnimationController controller;
  Animator* animator;
  AnimatorTest() {
    walk.data = turning("walk", true, 90), fall.data = turning("fall", false, 90);
    controller.skeleton.bones = {{"root", -1, {}}, {"hips", 0, {0, 1, 0}}};
    controller.add({"Walk", &walk, 2});
    controller.add({"Fall", &fall, 1});
    controller.add({"Hit", &fall, 1, stateHash("Walk")});
    animator = object()->add<Animator>();
    animator->blendSeconds = 0;
    animator->setController(&controller);
  }
  f32 yaw() { return yawOf(animator->bone(1).direction({0, 0, 1})); }
};

TEST_F(AnimatorTest, PlaysItsStatesAtTheirSpeed) {
  EXPECT_TRUE(animator->bones().empty());  // the bind pose
  animator->switchTo(stateHash("Fall"));
  frames(1, 0.25);
  EXPECT_NEAR(yaw(), 22.5f, 0.5f);
  EXPECT_NEAR(animator->bone(1).offset().y, 1.5f, 0.01f);
  animator->switchTo(stateHash("Fall"));  // plays already
  animator->switchTo(stateHash("Swim"));  // there is none
  frames(1, 0.25);
  EXPECT_NEAR(animator->progress(), 0.5f, 0.01f);
  frames(1, 3);
  EXPECT_NEAR(yaw(), 90, 0.5f);  // stays at its end
  EXPECT_TRUE(animator->finished());

  EXPECT_EQ(controller.seconds(0), 0.5f);  // whatever plays now
  EXPECT_EQ(controller.seconds(9), 0);
  animator->speed = 0.5f;
  animator->restart(stateHash("Walk"), 0.5f);
  EXPECT_NEAR(animator->length(), 1, 0.01f);
  EXPECT_NEAR(yaw(), 45, 0.5f);
  frames(1, 0.5);  // once around
  EXPECT_NEAR(yaw(), 0, 0.5f);
}

TEST_F(AnimatorTest, GoesOnAndBlends) {
  animator->restart(stateHash("Hit"));
  frames(1, 1.1);
  EXPECT_EQ(animator->current(), stateHash("Walk"));
  animator->restart(stateHash("Fall"), 1);
  frames(1, 0.5);
  animator->blendSeconds = 0.2f;
  animator->restart(stateHash("Walk"));
  EXPECT_NEAR(yaw(), 90, 1);  // still as before
  frames(1, 0.1);
  EXPECT_GT(yaw(), 30);
  EXPECT_LT(yaw(), 60);
}

TEST_F(AnimatorTest, WhoeverIsShownNextDoesNotComeOutOfTheLastPose) {
  animator->blendSeconds = 0.2f;
  animator->restart(stateHash("Fall"), 1);
  frames(1, 0.5);
  animator->object->setActive(false);
  animator->object->setActive(true);
  animator->switchTo(stateHash("Walk"));
  EXPECT_NEAR(yaw(), 0, 1);
  animator->restart(stateHash("Fall"), 1);
  EXPECT_NEAR(yaw(), 0, 1);  // but from then on one leads to the other
}

TEST_F(AnimatorTest, WhoStopsForAMomentTakesTheNextStep) {
  animator->switchTo(stateHash("Walk"));
  frames(1, 0.2);
  animator->switchTo(stateHash("Hit"));
  frames(1, 0.1);
  animator->switchTo(stateHash("Walk"));
  EXPECT_NEAR(animator->progress(), 0.4f, 0.01f);
  animator->switchTo(stateHash("Hit"));
  frames(1, 0.8);
  animator->switchTo(stateHash("Walk"));
  EXPECT_EQ(animator->progress(), 0);
}
}  // namespace
