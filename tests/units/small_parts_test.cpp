#include "units/small_parts.h"
#include "data/utilities.h"
#include "tests/units/fixture.h"
#include "units/decal_controller.h"
#include "units/object_collider.h"
#include "units/world_creature.h"

using SmallParts = WorldTest;

TEST_F(SmallParts, AFadeTakesTenFramesAndLeavesNothing) {
  auto* o = object("smoke");
  o->setActive(false);
  auto* quad = o->add<MeshRenderer>();
  quad->setMaterial(Material::find("Picture"));
  auto* fade = o->add<Fade>();
  fade->Template = o;
  fade->FadeEnabled = true;
  o->setActive(true);
  Ref<SceneObject> watched = o;
  frames(1, 0.05);
  std::vector<f32> alphas;
  while (watched && alphas.size() < 30) {
    frames(1, 0.05);
    if (watched) alphas.push_back(quad->own()->get<Color>(ShaderProperty::BaseColor).a);
  }
  std::vector<f32> seen;
  for (f32 a : alphas)
    if (seen.empty() || a != seen.back()) seen.push_back(a);
  ASSERT_EQ(seen.size(), 10u);
  for (size_t i = 0; i < seen.size(); ++i) EXPECT_NEAR(seen[i], 1 - 0.1f * f32(i), 1e-5f);
}

TEST_F(SmallParts, TheRingOfAPlayerHangsInTheAirWhereOneFlies) {
  auto& ring = make<DecalController>("Projectors/PvP");
  EXPECT_TRUE(ring._decalObj->object->active());
  ring.LoadMapFinished(132);
  EXPECT_FALSE(ring._decalObj->object->active());
  EXPECT_TRUE(ring._decalQuad->object->active());
  ring.SetColor({1, 0, 0, 1});
  EXPECT_EQ(ring._decalQuad->own()->get<Color>(ShaderProperty::BaseColor).hex(false), "FF0000");
}

TEST_F(SmallParts, WhatOneTouchesHasTheShapeThatTheServerSays) {
  auto& unit = make<WorldCreature>("Monster");
  auto& touch = *unit.object->inside<WorldObjectCollider>(true);
  unit.object->setPosition({0, 5, 0});
  frames(1);
  EXPECT_NEAR(touch.GetHeight(), 6.9f, 0.1f);

  touch.SetShape(WorldObjectCollider::kCapsule, {0, 1, 0}, {0.5f, 4, 0}, 2);  // lies along z
  Box3 box = touch.Collider->bounds();
  EXPECT_NEAR(box.max.z, 2, 0.1f);
  EXPECT_NEAR(box.max.y, 6.5f, 0.1f);
  EXPECT_EQ(touch.GetRadius(), 0.5f);

  touch.SetShape(WorldObjectCollider::kBox, {0, 2, 0}, {2, 4, 2});
  EXPECT_EQ(touch.GetRadius(), 1);
  touch.UpdateCollider(false);
  f32 top = touch.GetHeight();
  unit.object->setPosition({0, 50, 0});
  EXPECT_EQ(touch.GetHeight(), top);  // as it was when it was switched off
  touch.SetShape(WorldObjectCollider::kSphere, {0, NAN, 0}, {-3, 0, 0});
  EXPECT_TRUE(std::isfinite(touch.GetHeight()));
  touch.SetShape(7, {}, {});
  EXPECT_EQ(touch.ColliderType, WorldObjectCollider::kSphere);
}
