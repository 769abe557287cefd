#include "data/utilities.h"

#include "data/engine_extensions.h"
#include "data/timer.h"
#include "engine/render/particles.h"
#include "tests/data/data_fixture.h"

struct UtilitiesTest : DataTest {};

TEST_F(UtilitiesTest, Timers) {
  Timer timer(10);
  SimpleTimer simple;
  simple.SetTime(10);
  EXPECT_EQ(simple.GetRemainingTime(), 10);
  the<Clock>().advance(1.5);
  EXPECT_EQ(simple.GetRemainingTime(), 9);
  the<Clock>().advance(3.5);
  EXPECT_EQ(timer.GetConverted(0), "00:05");
  the<Clock>().advance(5);
  EXPECT_FALSE(timer.Elapsed());  // more than, not as much as
  the<Clock>().advance(5);
  EXPECT_EQ(timer.GetConverted(0), "-01:-05");
  EXPECT_EQ(timer.GetConverted(1), "00:15");
  EXPECT_EQ(simple.GetRemainingTime(), 0);
  EXPECT_TRUE(timer.Elapsed());
  EXPECT_FALSE(timer.Elapsed());
}

TEST_F(UtilitiesTest, ParticleColors) {
  auto* root = object("root");
  auto *black = object("a", root)->add<ParticleSystem>(), *red = object("b", root)->add<ParticleSystem>();
  black->startColor = {0, 0, 0, 0.5f};
  red->startColor = {1, 0, 0, 1};
  EngineExtensions::SetParticleColor(root, {0, 1, 0, 1}, false);
  EXPECT_EQ(red->startColor, (Color{0, 1, 0, 1}));
  EXPECT_EQ(black->startColor, (Color{0, 0, 0, 0.5f}));
  EngineExtensions::SetParticleColor(root, {0, 0, 1, 1}, true);
  EXPECT_EQ(black->startColor, red->startColor);
}

TEST_F(UtilitiesTest, ObjectsAreFoundAndCopied) {
  struct Mark : Component {};
  auto* root = object("root");
  auto* deep = object("x", object("a", root));
  auto* direct = object("x", object("b", root)->parent());
  EXPECT_EQ(EngineExtensions::GetChild(root, "x"), direct);
  EXPECT_EQ(ObjectUtil::FindChildNode(root, "x"), deep);
  EXPECT_EQ(ObjectUtil::FindChildNode(root, "root"), root);
  EXPECT_EQ(EngineExtensions::GetChild(root, "root"), nullptr);
  EngineExtensions::SetChildsActive(root, false);
  EXPECT_FALSE(direct->active() || deep->activeInHierarchy());
  EXPECT_EQ(EngineExtensions::CreateInstance<Mark>(deep, root), nullptr);
  EXPECT_EQ(root->children().size(), 3u);
  EngineExtensions::DestroyChilds(root);
  EXPECT_TRUE(root->children().empty());
}

TEST_F(UtilitiesTest, WhatCanBeSeenThrough) {
  for (u8 alpha : {255, 254}) {
    Texture texture;
    texture.load = [=] { return Picture{2, 1, {9, 9, 9, 255, 9, 9, 9, alpha}}; };
    EXPECT_EQ(TextureExtension::HasAlpha(texture), alpha < 255);
    EXPECT_EQ(TextureExtension::HasAlpha(std::array{Color(), colorOf(alpha)}), alpha < 255);
  }
}

TEST_F(UtilitiesTest, Texts) {
  EXPECT_EQ(EngineExtensions::GetManifestHash("Version: 1\r\n  Hash: abc\r\nCRC:"), "abc");
  EXPECT_EQ(EngineExtensions::GetManifestCRC("Version: 1\r\n  Hash: abc\r\nCRC:"), "");
  EXPECT_EQ(EngineExtensions::SetColor("a", {1, 0, 0, 0}) + EngineExtensions::SetColorID("b", 3),
            "<color=#FF000000>a</color><color=#FFCC1A>b</color>");
  EXPECT_EQ(EngineExtensions::SanitizeIsLetterOrDigit("a-b ñ7!"), "abñ7");
}

TEST_F(UtilitiesTest, Numbers) {
  struct Case {
    f32 dx, dy;
    int direction;
  };
  for (auto& c :
       {Case{0.5f, -0.5f, 1}, {0, 0, 0}, {-1, -1, 0}, {-1, 0, 7}, {-1, 1, 6}, {0, 1, 5}, {1, 1, 4}, {1, 0, 3}, {1, -1, 2}})
    EXPECT_EQ(ObjectUtil::GetPathPacketDirPos(c.dx, c.dy), c.direction) << c.dx << " " << c.dy;
  EXPECT_EQ(MathExension::lerp(0, 10, 0, 1, 20), 1);
  EXPECT_EQ(MathExension::lerp(0, 10, -80, 0, 5), -40);
}
