// What the generators make fits together, and with the tables that name it.
#include <fstream>

#include "engine/bundle/bundle.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/model/props.h"
#include "engine/model/skeleton.h"
#include "engine/model/terrain.h"
#include "engine/render/sprite.h"
#include "tests/fixture.h"
#include "tests/paths.h"

namespace {
std::shared_ptr<Bundle> open(const std::string& name) { return Bundle::open(std::filesystem::path(kBundles) / name); }
sv textOf(const Bundle::Entry& e) { return {reinterpret_cast<const char*>(e.bytes.data()), e.bytes.size()}; }
std::vector<std::vector<std::string>> table(const std::string& name) {
  std::ifstream in(str(kSourceRoot, "/content/database/tables/", name, ".tsv"));
  std::vector<std::vector<std::string>> rows;
  for (std::string line; std::getline(in, line);) {
    if (line.starts_with("//")) continue;
    auto& row = rows.emplace_back();
    for (sv cell : split(line, '\t')) row.emplace_back(cell);
  }
  return rows;
}

TEST(Art, ClipsStatesAndMeshesFitTheirSkeletons) {
  std::map<std::string, size_t> bones;
  std::set<std::string> clips;
  auto figures = open("figures.bundle"), creatures = open("creatures.bundle"), gear = open("gear.bundle");
  for (auto& b : {figures, creatures, gear})
    for (auto& e : b->entries())
      if (e.type == EntryType::Skeleton) bones[e.name] = readSkeleton(b->find(e.name, e.type)->bytes).bones.size();
  auto bonesOf = [&](const Bundle& b, const std::string& name) {
    auto own = bones.find(name.substr(0, name.find('-')));
    return own != bones.end() && &b != figures.get() ? own->second : bones.at("people");
  };
  for (auto& b : {figures, creatures, gear})
    for (auto& e : b->entries()) {
      SCOPED_TRACE(e.name);
      auto bytes = b->find(e.name, e.type)->bytes;
      if (e.type == EntryType::Clip) {
        EXPECT_EQ(readClip(bytes).bones, bonesOf(*b, e.name));
        clips.insert(e.name);
      } else if (e.type == EntryType::Mesh) {
        MeshData m = readMesh(bytes);
        EXPECT_FALSE(m.indices.empty());
        if (!m.skinned) continue;
        size_t count = e.name.ends_with("bow") ? bones.at("bow") : bonesOf(*b, e.name);
        for (auto& v : m.vertices) ASSERT_TRUE(v.bones[0] < count && v.bones[1] < count);
      }
    }
  for (auto& b : {figures, creatures})
    for (auto& e : b->entries())
      if (e.type == EntryType::Text && e.name.ends_with(".states")) {
        auto lines = split(textOf(*b->find(e.name, e.type)), '\n');
        if (e.name == "people.states") EXPECT_EQ(std::ranges::count_if(lines, [](sv l) { return l.starts_with("Unk"); }), 415);
        for (sv line : lines) EXPECT_TRUE(clips.contains(std::string(split(line, ' ')[1]))) << e.name << ": " << line;
      }
}

TEST(Art, ATollBarLiftsFromEndToEnd) {
  constexpr u8 kPost = 0;
  auto bundle = open("creatures.bundle");
  for (auto& v : readMesh(bundle->find("TollBar", EntryType::Mesh)->bytes).vertices)
    if (f32 x = std::abs(v.position.x); x > 0.5f && x < 3) EXPECT_NE(v.bones[0], kPost) << x;  // between its posts
}

// Whatever can be worn, held, ridden or led has its model.
TEST(Art, EveryItemHasItsModel) {
  auto figures = open("figures.bundle"), creatures = open("creatures.bundle"), gear = open("gear.bundle");
  auto made = [&](const std::string& mesh) {
    return gear->find(mesh, EntryType::Mesh) || creatures->find(mesh, EntryType::Mesh);
  };
  std::set<std::pair<std::string, std::string>> shared, newOnes;
  for (auto& row : table("ItemSharedModel")) shared.insert({row[0], row[1]});
  for (auto& row : table("ItemNewModel")) newOnes.insert({row[0], row[1]});
  const char* parts[] = {"Helm", "Armor", "Pant", "Glove", "Boot"};
  for (auto& row : table("Item")) {
    i32 slot = -1;
    ASSERT_TRUE(parse(row[3], slot));
    const bool isMount = slot == 12, isPet = row[0] == "16";
    if (isMount) EXPECT_TRUE(creatures->find("Mounts/" + row[2], EntryType::Template)) << row[2];
    if (isPet) EXPECT_TRUE(creatures->find("Pet/" + row[2], EntryType::Template)) << row[2];
    bool seen = slot <= 8 || isMount || isPet;
    if ((slot < 0 && !isPet) || !seen || shared.contains({row[0], row[1]})) continue;
    if (newOnes.contains({row[0], row[1]}))
      for (sv body : {"_Male_", "_Female_"}) EXPECT_TRUE(made(str(parts[slot - 2], body, row[1]))) << row[2] << body;
    else EXPECT_TRUE(made(row[2]) || made(row[2] + "Right") || made(row[2].substr(0, row[2].size() - 1) + "Right")) << row[2];
  }
  for (i32 trade = 0; trade < 14; ++trade)
    for (sv part : parts)
      EXPECT_TRUE(figures->find(str("Base_", part, 0x2C5B >> trade & 1 ? "_Male_" : "_Female_", trade), EntryType::Mesh));
}

// What stands on a map, and what burns or blooms there, is in its own bundle or in those that ship with the program; the colours
// of its ground may be those that most maps share.
TEST(Art, EveryPropOfEveryMapIsThere) {
  auto scenery = open("scenery.bundle"), pictures = open("content/world");
  size_t maps = 0, effects = 0;
  for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(kBundles) / "content")) {
    std::string name = file.path().filename().string();
    if (!name.starts_with("world") || name == "world") continue;
    EXPECT_TRUE(pictures->find("MiniMap_" + name.substr(5), EntryType::Sprite)) << name;
    auto world = open("content/" + name);
    auto* tints = world->find("tints", EntryType::Texture);
    if (!tints) tints = pictures->find("tints", EntryType::Texture);
    ASSERT_TRUE(tints) << name;
    EXPECT_NO_THROW(Terrain(world->find("heights", EntryType::Data)->bytes, readPicture(tints->bytes).pixels)) << name;
    PropList props = readProps(textOf(*world->find("props", EntryType::Text)));
    ++maps;
    EXPECT_FALSE(props.placed.empty()) << name;
    for (auto& kind : props.kinds) {
      EntryType type = kind.type == "Effect" ? EntryType::Template : EntryType::Mesh;
      effects += kind.type == "Effect";
      EXPECT_TRUE(world->find(kind.name, type) || scenery->find(kind.name, type) || scenery->find(kind.name, EntryType::Template))
          << name << ": " << kind.type << " " << kind.name;
    }
  }
  EXPECT_GE(maps, 10u);
  EXPECT_GE(effects, 10u);
}
TEST(Art, PropsThatCannotBeUsedAreToldByLine) {
  PropList p = readProps("prop Object 7 Pine0\nprop Effect 7 flame\nat Effect 7 1 2.5 -3 90 1\n");
  ASSERT_EQ(p.placed.size(), 1u);
  EXPECT_EQ(p.kinds[p.placed[0].kind].name, "flame");
  EXPECT_EQ(p.placed[0].at, (Vec3{1, 2.5f, -3}));
  for (sv bad : {"at Object 7 1 2 3 0 1", "prop Object x Pine0", "prop Object 7", "prop Object 7 A\nat Object 7 1 2 3 0",
                 "here we go again"})
    EXPECT_THROW(readProps(bad), std::runtime_error) << bad;
  for (sv number : {"nan", "inf", "1e9", "-"})
    EXPECT_THROW(readProps(str("prop Object 7 A\nat Object 7 ", number, " 0 0 0 1")), std::runtime_error);
}

// From Ringwell Square one reaches the gate, the far side of the ford and the ends of the roads.
TEST(Art, TheTownCanBeLeft) {
  auto world = open("content/world1");
  auto tiles = world->find("tiles", EntryType::Data)->bytes;
  ASSERT_EQ(tiles.size(), 3u + 256 * 256);
  auto at = [&](i32 x, i32 z) { return tiles[size_t(3 + z * 256 + x)]; };
  std::vector<bool> reached(256 * 256);
  std::vector<Vec2i> next{{131, 124}};
  while (!next.empty()) {
    Vec2i p = next.back();
    next.pop_back();
    if (p.x < 0 || p.y < 0 || p.x > 255 || p.y > 255 || reached[size_t(p.y * 256 + p.x)] || at(p.x, p.y) & (4 | 8 | 16)) continue;
    reached[size_t(p.y * 256 + p.x)] = true;
    for (Vec2i d : {Vec2i{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) next.push_back({p.x + d.x, p.y + d.y});
  }
  for (Vec2i p : {Vec2i{141, 130}, {186, 140}, {232, 138}, {122, 20}, {22, 172}, {144, 222}})
    EXPECT_TRUE(reached[size_t(p.y * 256 + p.x)]) << p.x << ", " << p.y;
  EXPECT_FALSE(reached[128 * 256 + 128]);  // the fountain
  EXPECT_GT(std::count(reached.begin(), reached.end(), true), 30000);
}

// Units stand on it, clicks hit it and grass grows from it: all must have the ground where its mesh has it.
TEST(Art, GroundAndGrassAgree) {
  std::vector<f32> heights(257 * 257);
  for (size_t i = 0; i < heights.size(); ++i) heights[i] = f32(i % 257 * 7 % 5) + f32(i / 257 * 3 % 4);
  for (size_t i = 0; i < 257; ++i) heights[i * 257 + 200] = -3.1f + f32(i) / 7;
  Bytes packed = packHeights(heights), tiles(256 * 256, 0);
  tiles[5 * 256 + 4] = 3 | 1 << 3;
  tiles[6 * 256 + 4] = 2 | 9 << 3;  // of a kind that does not exist
  Terrain t(packed, {}, tiles);
  for (size_t i = 0; i < heights.size(); ++i) ASSERT_EQ(t.height(f32(i % 257), f32(i / 257)), heights[i]) << i;  // no bit is lost
  MeshData ground = t.ground({0, 0}, 8, "ground");
  ASSERT_EQ(ground.indices.size(), 8u * 8 * 6);
  for (size_t i = 0; i < ground.indices.size(); i += 3) {
    Vec3 a = ground.vertices[ground.indices[i]].position, b = ground.vertices[ground.indices[i + 1]].position,
         c = ground.vertices[ground.indices[i + 2]].position;
    Vec3 inside = a * 0.5f + b * 0.3f + c * 0.2f;
    EXPECT_NEAR(t.height(inside.x, inside.z), inside.y, 1e-4f);
    EXPECT_GT(cross(b - a, c - a).y, 0);  // clockwise from above, in a left-handed world
  }
  EXPECT_EQ(t.height(-5, 1e9f), heights[256 * 257]);

  MeshData blade;
  blade.vertices.resize(3);
  blade.indices = {0, 1, 2};
  blade.parts = {{"Grass", 0, 3}};
  std::vector<MeshData> kind{blade};
  std::vector<std::span<const MeshData>> kinds{{}, kind};
  MeshData grown = t.grass({0, 0}, 16, kinds), again = t.grass({3, 4}, 3, kinds);
  ASSERT_EQ(grown.vertices.size(), 9u);
  ASSERT_EQ(again.vertices.size(), 9u);
  for (size_t i = 0; i < 9; ++i) {
    Vec3 p = grown.vertices[i].position;
    EXPECT_LT(distance(p, again.vertices[i].position + Vec3{3, 0, 4}), 1e-4f);
    EXPECT_TRUE(p.x >= 4 && p.x < 5 && p.z >= 5 && p.z < 6);
    EXPECT_NEAR(p.y, t.height(p.x, p.z), 0.03f);
  }
  EXPECT_TRUE(t.grass({-8, 250}, 16, kinds).parts.empty());
  EXPECT_THROW(Terrain(packed, {}, Bytes(5)), std::runtime_error);
  EXPECT_THROW(Terrain(packed, Bytes(257 * 257 * 3), tiles), std::runtime_error);
}
}  // namespace
