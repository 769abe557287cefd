#include "engine/core/log.h"
#include "engine/model/mesh.h"
#include "engine/model/skeleton.h"
#include "tests/fixture.h"

namespace {
MeshData smallMesh() {
  MeshData m;
  for (f32 x : {0.f, 1.f, 2.f, 3.f}) {
    Vertex v;
    v.position = {x, x * x, -x};
    v.color[1] = u8(x * 50);
    v.bones[0] = u8(x);
    m.vertices.push_back(v);
  }
  m.indices = {0, 1, 2, 1, 2, 3};
  m.parts = {{"skin", 0, 3}, {"cloth", 3, 3}};
  m.skinned = true;
  m.measure();
  return m;
}
SkeletonData smallSkeleton() { return {{{"hips", -1, {0, 1, 0}}, {"chest", 0, {0, 1.2f, 0}}, {"head", 1, {0, 1.5f, 0}}}}; }
ClipData smallClip() {
  ClipData c{"nod", 0.1f, 1.3f, true, 3, 2, {}, {{0, 0, 0}, {0, 0.1f, 0}, {0, 0, 0.5f}}, {{"hit", 0.05f}}};
  for (int i = 0; i < 6; ++i) c.turns.push_back(euler(f32(i) * 61 - 170, f32(i) * 13, f32(i) * -70));
  return c;
}

TEST(Model, ComesBackAsItWasWritten) {
  MeshData m = smallMesh(), read = readMesh(write(m));
  EXPECT_EQ(read.indices, m.indices);
  EXPECT_EQ(std::memcmp(read.vertices.data(), m.vertices.data(), sizeof(Vertex) * 4), 0);
  EXPECT_EQ(read.parts[1].material, "cloth");
  EXPECT_EQ(read.parts[1].firstIndex, 3u);
  EXPECT_EQ(read.bounds.max, (Vec3{3, 9, 0}));
  SkeletonData s = readSkeleton(write(smallSkeleton()));
  EXPECT_EQ(s.find("head"), 2);
  EXPECT_EQ(s.find("tail"), -1);
  EXPECT_EQ(s.bones[2].parent, 1);
  ClipData c = smallClip(), back = readClip(write(c));
  EXPECT_EQ(back.marks[0].name, "hit");
  EXPECT_EQ(back.offsets, c.offsets);
  for (size_t i = 0; i < c.turns.size(); ++i) {
    Vec3 v{0.3f, 0.5f, -0.8f};
    EXPECT_LT(distance(back.turns[i] * v, c.turns[i] * v), 2e-4f) << i;
  }
}

// A closed box needs no second side; a sheet does, unless its back can be seen from below only.
TEST(Model, OnlySheetsGetABack) {
  auto mesh = [](std::vector<Vec3> at, std::vector<u32> indices) {
    MeshData m;
    for (Vec3 p : at) m.vertices.emplace_back().position = p;
    m.indices = std::move(indices);
    m.parts = {{"", 0, u32(m.indices.size())}};
    m.measure();
    addBackSides(m);
    EXPECT_TRUE(readMesh(write(m)).oneSided);
    return m.indices.size() / 3;
  };
  std::vector<Vec3> corners{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, 0, 1}};
  EXPECT_EQ(mesh(corners, {0, 1, 2, 0, 3, 1, 0, 2, 3, 1, 3, 2}), 4u);
  EXPECT_EQ(mesh(corners, {0, 1, 2}), 2u);  // upright
  EXPECT_EQ(mesh(corners, {0, 3, 2}), 1u);  // lying on its back
  EXPECT_EQ(mesh(corners, {0, 2, 3}), 2u);  // lying on its face
}

// Files come from downloads. Whatever is in them, reading ends, with a model that is safe to draw or with a reason.
TEST(Model, DamagedFilesAreRefusedOrSafe) {
  auto damage = [](const Bytes& good, auto read) {
    for (size_t size = 0; size < good.size(); ++size) EXPECT_THROW(read(std::span(good).first(size)), std::runtime_error) << size;
    for (size_t at = 0; at < good.size(); ++at)
      for (u8 with : {0x01, 0x80, 0xFF}) {
        Bytes bad = good;
        bad[at] ^= with;
        try {
          read(bad);
        } catch (const std::runtime_error&) {}
      }
  };
  damage(write(smallMesh()), [](std::span<const u8> b) {
    MeshData m = readMesh(b);
    for (u32 i : m.indices) ASSERT_LT(i, m.vertices.size());
    for (auto& p : m.parts) ASSERT_LE(u64(p.firstIndex) + p.indexCount, m.indices.size());
    for (auto& v : m.vertices) ASSERT_TRUE(!m.skinned || v.bones[0] < 64);
  });
  damage(write(smallSkeleton()), [](std::span<const u8> b) {
    SkeletonData s = readSkeleton(b);
    for (size_t i = 0; i < s.bones.size(); ++i) ASSERT_LT(s.bones[i].parent, i32(i));
  });
  damage(write(smallClip()), [](std::span<const u8> b) {
    ClipData c = readClip(b);
    ASSERT_EQ(c.turns.size(), size_t(c.frames) * c.bones);
    for (Quat q : c.turns) ASSERT_NEAR(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w, 1, 1e-4);
  });
}
}  // namespace
