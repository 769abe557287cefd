#include "fixture.h"
#include "map/path_finder.h"

namespace {
struct MapTest : ClientTest {
  TileGrid grid;
  void block(std::initializer_list<Vec2i> tiles, u8 bits = TileType::NotWalk) {
    for (Vec2i t : tiles) grid.Update(f32(t.x), f32(t.y), bits, true);
  }
  std::optional<PathFinder::Path> path(Vec2 from, Vec2 to) {
    return the<PathFinder>().FindPath(grid, from.x, from.y, to.x, to.y);
  }
};

TEST_F(MapTest, TilesComeFromTheFileInRowsAlongX) {
  Bytes file(65539, 0);
  file[3 + 7 * 256 + 5] = TileType::Safe;
  file.back() = TileType::Hole;
  grid.Load(file);
  EXPECT_EQ(grid.Get(5.9f, 7.9f), TileType::Safe);
  EXPECT_EQ(grid.Get(255.99f, 255.99f), TileType::Hole);
  for (Vec2 off : {Vec2{-0.01f, 5}, Vec2{256, 5}, Vec2{NAN, 5}, Vec2{5, INFINITY}})
    EXPECT_EQ(grid.Get(off.x, off.y), TileType::NotWalk) << off.x << " " << off.y;
  grid.Load(std::span(file).first(2));  // too short for any tile
  EXPECT_EQ(grid.Get(5, 7), TileType::Safe);
}

TEST_F(MapTest, RoomToStandIsAskedForWithAMargin) {
  block({{11, 11}});
  EXPECT_TRUE(grid.IsWalkZone(10.5f, 10.5f, 0));
  EXPECT_FALSE(grid.IsWalkZone(10.5f, 10.5f, 1));
  EXPECT_TRUE(grid.IsWalkZone(10.5f, 10.5f, 2));
  EXPECT_FALSE(grid.IsWalkZone(10.8f, 10.8f, 2));
}

TEST_F(MapTest, OnlyWhatCannotBeWalkedThroughIsAWall) {
  struct Case {
    Vec2i tile;
    u8 bits;
    bool target, wall;
  };
  Vec3 a{10.2f, 0, 10.7f}, b{14.9f, 0, 11.1f};  // over 10,10  11,10  12,10  13,11  14,11
  for (auto& c : {Case{{12, 10}, TileType::NotWalk, true, true}, Case{{13, 10}, TileType::NotWalk, true, false},
                  Case{{13, 11}, TileType::NotWalk, true, true}, Case{{12, 10}, TileType::Hole, true, false},
                  Case{{12, 10}, TileType::NotWalk2, true, false}, Case{{14, 11}, TileType::NotWalk, true, false},
                  Case{{14, 11}, TileType::NotWalk, false, true}}) {
    grid = {};
    block({c.tile}, c.bits);
    EXPECT_EQ(grid.IsWall(a, b, c.target), c.wall) << c.tile.x << "," << c.tile.y << " bits " << i32(c.bits);
  }
  EXPECT_TRUE(grid.IsWall(a, {300, 0, 10}, true));
}

TEST_F(MapTest, WaysAreFoundTileForTile) {
  using Path = PathFinder::Path;
  EXPECT_EQ(path({10, 10}, {13, 12}), (Path{{11.5f, 11.5f}, {12.5f, 12.5f}, {13.5f, 12.5f}}));
  EXPECT_EQ(path({10.1f, 10.1f}, {10.9f, 10.9f}), std::nullopt);
  EXPECT_EQ(path({-1, 10}, {10, 10}), std::nullopt);
  EXPECT_EQ(path({10, 10}, {256, 10}), std::nullopt);
  block({{11, 10}});
  EXPECT_EQ(path({10, 10}, {11, 10}), Path{});  // it stands beside what it wants
  block({{20, 20}, {21, 20}, {22, 20}, {20, 21}, {22, 21}, {20, 22}, {21, 22}, {22, 22}});
  EXPECT_EQ(path({10, 10}, {21, 21}), std::nullopt) << "walled off";
}

TEST_F(MapTest, AWayLeadsAroundAWall) {
  for (i32 z = 0; z < 200; ++z) block({{50, z}});
  auto way = path({40, 10}, {60, 10});
  ASSERT_TRUE(way);
  Vec2 at{40.5f, 10.5f};
  for (Vec2 next : *way) {
    EXPECT_LE(std::abs(next.x - at.x), 1);
    EXPECT_LE(std::abs(next.y - at.y), 1);
    EXPECT_TRUE(grid.IsWalkZone(next.x, next.y, 0));
    at = next;
  }
  EXPECT_EQ(at, (Vec2{60.5f, 10.5f}));
}
}  // namespace
