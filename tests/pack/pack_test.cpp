#include <fstream>

#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/platform/preferences.h"
#include "tests/bundles.h"
#include "tests/fixture.h"

namespace {
struct PackTest : ClientTest {
  void write(const std::string& name, sv text) { ASSERT_TRUE(writeWhole(folder.path / name, text)); }
  int pack(const std::string& more = "") {  // its messages are in "said"
    auto in = [&](const char* name) { return (folder.path / name).string(); };
    return std::system(
        str(BINARY_ROOT "/tools/pack/pack ", in("out"), " ", in("list.txt"), " ", more, " 2> ", in("said")).c_str());
  }
  std::shared_ptr<Bundle> bundle(const char* name) { return Bundle::open(folder.path / "out" / name); }
  TemporaryFolder folder;
};

TEST_F(PackTest, PicturesKeepTheirPlaceAndSizeInTheAtlas) {
  for (auto [name, color, width] : {std::tuple("a", "#ff0000", 10), {"b", "#00ff00", 33}, {"c", "#0000ff", 5}})
    write(str("pictures/", name, ".svg"), str("<svg xmlns='http://www.w3.org/2000/svg' width='", width,
                                              "' height='7'><rect width='", width, "' height='7' fill='", color, "'/></svg>"));
  write("pictures/borders.txt", "b 3\n");
  write("list.txt", "bundle ui built-in\nsprites pictures x- 2\nbundle world\nText note pictures/borders.txt\n");
  write("more/list.txt", "bundle ui\nText note ../pictures/borders.txt\n");
  ASSERT_EQ(pack((folder.path / "more/list.txt").string()), 0);
  EXPECT_EQ(textOf(bundle("content/world")->find("note")->bytes), "b 3\n");
  auto ui = bundle("ui.bundle");
  EXPECT_TRUE(ui->find("note"));
  openContents(ui, true);
  Sprite* b = Sprite::find("x-b");
  ASSERT_TRUE(b && b->texture);
  EXPECT_EQ(b->size, (Vec2{33, 7}));
  EXPECT_EQ(b->border, (Vec4{3, 3, 3, 3}));
  Picture all = b->texture->load();
  auto at = [&](f32 x, f32 y) {
    size_t i = (size_t(y * f32(all.height)) * size_t(all.width) + size_t(x * f32(all.width))) * 4;
    return std::array{all.pixels[i], all.pixels[i + 1], all.pixels[i + 2], all.pixels[i + 3]};
  };
  for (f32 x : {b->place.min.x, b->place.max.x - 0.5f / f32(all.width)})
    for (f32 y : {b->place.min.y, b->place.max.y - 0.5f / f32(all.height)})
      EXPECT_EQ(at(x, y), (std::array<u8, 4>{0, 255, 0, 255}));
}

// No card has to take more than 2048 pixels a side; what is listed as pictures has a texture of its own.
TEST_F(PackTest, AnAtlasTurnsThePageWhenItIsFull) {
  for (int i = 0; i < 6; ++i)
    write(str("pictures/", i, ".svg"), "<svg xmlns='http://www.w3.org/2000/svg' width='900' height='900'/>");
  write("marks/one.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>");
  write("list.txt", "bundle ui built-in\nsprites pictures x- 1\npictures marks m- 1\n");
  ASSERT_EQ(pack(), 0);
  openContents(bundle("ui.bundle"), true);
  std::map<Texture*, int> pages;
  for (int i = 0; i < 6; ++i) {
    Texture* t = Sprite::find(str("x-", i))->texture.get();
    EXPECT_LE(std::max(t->width, t->height), 2048);
    ++pages[t];
  }
  EXPECT_EQ(pages.size(), 2u);
  EXPECT_EQ(Sprite::find("m-one")->texture->width, 9);
}

TEST_F(PackTest, SaysWhereADescriptionIsWrong) {
  for (auto [text, said] : {std::pair("bundle a\nTxt b c\n", "list.txt:2: \"Txt b c\" is nothing"),
                            {"Text b c\n", "list.txt:1: a bundle must begin first"},
                            {"bundle a\n\nText b c\n", "list.txt:3: "},
                            {"bundle a\nText b list.txt\nText b list.txt\n", "list.txt:3: two entries"}}) {
    write("list.txt", text);
    EXPECT_NE(pack(), 0);
    EXPECT_NE(readWhole(folder.path / "said")->find(said), std::string::npos) << *readWhole(folder.path / "said");
  }
}
}  // namespace
