#include <fstream>

#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/platform/preferences.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/paths.h"

namespace {
struct PackTest : ClientTest {
  void write(const std::string& name, sv text) { ASSERT_TRUE(writeWhole(folder.path / name, text)); }
  int pack(const std::string& more = "") {  // its messages are in "said"
    auto in = [&](const char* name) { return (folder.path / name).string(); };
    return std::system(
        str('"', kBuildRoot, "/tools/pack/pack\" ", in("out"), " ", in("list.txt"), " ", more, " 2> ", in("said")).c_str());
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

TEST_F(PackTest, DrawingsArePutTogetherFromPartsInTheirMaterials) {
  write("parts/colours.txt", "// three tones\nsteel 0000FF 000080 000040\nbrass FFFF00 808000 404000\n");
  write("parts/hilts.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' width='100' height='100'>"
        "<g id='blade'><path class='m' d='M0 0h100v60H0z'/></g><g id='guard'><path class='l' d='M0 40h100v20H0z'/></g>"
        "<g id='grip'><path fill='#FF0000' d='M0 60h100v40H0z'/></g></svg>");
  write("list.txt",
        "bundle ui\nDrawing sword blade:steel guard:brass grip\nDrawing bare blade:brass\nDrawing same blade:brass\n");
  ASSERT_EQ(pack(), 0);
  openContents(bundle("content/ui"), true);
  auto colorsOf = [](const char* name) {  // from the top
    Sprite* s = Sprite::find(name);
    Picture all = s->texture->load();
    std::string found;
    for (f32 part : {0.2f, 0.5f, 0.8f}) {
      f32 x = mix(s->place.min.x, s->place.max.x, 0.5f), y = mix(s->place.min.y, s->place.max.y, part);
      const u8* c = &all.pixels[(size_t(y * f32(all.height)) * size_t(all.width) + size_t(x * f32(all.width))) * 4];
      found += str(int(c[0]), ",", int(c[1]), ",", int(c[2]), ",", int(c[3]), " ");
    }
    return found;
  };
  EXPECT_EQ(colorsOf("sword"), "0,0,128,255 255,255,0,255 255,0,0,255 ");
  EXPECT_EQ(colorsOf("bare"), "128,128,0,255 128,128,0,255 0,0,0,0 ");
  EXPECT_EQ(Sprite::find("same")->place.min, Sprite::find("bare")->place.min);  // what looks the same is there once
}

// No card has to take more than 2048 pixels a side; what is listed as pictures has a texture of its own.
TEST_F(PackTest, AnAtlasTurnsThePageWhenItIsFull) {
  for (int i = 0; i < 6; ++i)
    write(str("pictures/", i, ".svg"),
          str("<svg xmlns='http://www.w3.org/2000/svg' width='900' height='900'><rect width='", i + 1, "' height='9'/></svg>"));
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
  write("parts/colours.txt", "");
  for (auto [text, said] : {std::pair("bundle a\nTxt b c\n", "list.txt:2: \"Txt b c\" is nothing"),
                            {"Text b c\n", "list.txt:1: a bundle must begin first"},
                            {"bundle a\n\nText b c\n", "list.txt:3: "},
                            {"bundle a\nDrawing b blade\n", "list.txt:2: there is no part \"blade\""},
                            {"bundle a\nText b list.txt\nText b list.txt\n", "list.txt:3: two entries"}}) {
    write("list.txt", text);
    EXPECT_NE(pack(), 0);
    EXPECT_NE(readWhole(folder.path / "said")->find(said), std::string::npos) << *readWhole(folder.path / "said");
  }
}
}  // namespace
