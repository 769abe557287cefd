// What reaches the card in the course of a game, and how.
#include "engine/render/gpu.h"

#include "engine/bundle/contents.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "tests/render/stage.h"

namespace {
// Rows of two colours: the first mipmap has what lies between them.
TEST_F(Stage, ALargeTextureComesInPiecesWithItsMipmaps) {
  the<Glyphs>().wait = false;
  for (bool layers : {false, true}) {
    SCOPED_TRACE(layers);
    Texture* t = texture(512, 2048, [](int, int y) { return y & 1 ? 0x204060FFu : 0x406080FFu; });
    t->slow = true;
    Gpu& gpu = the<Graphics>().gpu();
    int pieces = 0;
    for (int i = 0; i < 2000 && !t->graphicsId; ++i) {
      u32 shown = gpu.textureId(t, true, layers, true, 0x11223344);
      if (t->graphicsId) break;
      EXPECT_EQ(shown, gpu.plain(0x11223344, layers));
      if (t->loading) ++pieces;
      frames(1);
      the<Graphics>().endFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(t->graphicsId);
    EXPECT_GE(pieces, 2);
    u32 frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    for (auto [level, row, red] : {std::tuple(0, 510, 0x40), {0, 511, 0x20}, {1, 255, 0x30}, {9, 0, 0x30}}) {
      if (layers) glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, t->graphicsId, level, 3);
      else glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, t->graphicsId, level);
      u8 pixel[4] = {};
      glReadPixels(0, row, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
      EXPECT_EQ(int(pixel[0]), red) << "level " << level;
    }
    glDeleteFramebuffers(1, &frame);
    EXPECT_EQ(gpu.textureId(t, true, layers, true), t->graphicsId);
  }
}

TEST_F(Stage, ABundlesMeshLeavesItsTrianglesToTheCard) {
  const MeshData ball = this->ball("Lit", colorOf(0xC04040FF))->data;
  BundleWriter w;
  w.add("ball", EntryType::Mesh, write(ball));
  openContents(Bundle::read(w.finish(), "test"), true);
  auto* r = add<MeshRenderer>();
  r->mesh = Mesh::find("ball");
  const Color red = at(draw(), 100, 75);
  EXPECT_GT(red.r, red.g * 1.5f);
  EXPECT_TRUE(r->mesh->data.vertices.empty());
  EXPECT_EQ(at(draw(), 100, 75), red);
  EXPECT_EQ(write(r->mesh->whole()), write(ball));
}

TEST_F(Stage, APhoneThatTookTheCardAwayShowsTheSameAfterwards) {
  BundleWriter w;
  w.add("ball", EntryType::Mesh, write(ball("Lit", colorOf(0xC04040FF))->data));
  openContents(Bundle::read(w.finish(), "test"), true);
  add<MeshRenderer>()->mesh = Mesh::find("ball");
  add<MeshRenderer>({0, -0.5f, 0})->mesh = floor(3, colorOf(0x60A060FF));
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  auto* words = object("words", canvas);
  words->add<Rect>()->setSize({2000, 600});
  words->add<Text>()->set("Thornwater");
  auto seen = [&] {
    draw();
    the<Graphics>().drawCanvases();
    return the<Graphics>().read();
  };
  const Picture before = seen();
  EXPECT_NE(before.pixels, draw().pixels) << "there are words";
  for (int i = 0; i < 2; ++i) {
    the<Graphics>().renew();
    EXPECT_EQ(seen().pixels, before.pixels);
  }
}

TEST(Shaders, AreKeptForTheNextStart) {
  TemporaryFolder folder;
  Environment e;
  e.cacheFolder = folder.path;
  std::map<std::filesystem::path, std::filesystem::file_time_type> made[2];
  for (auto& all : made) {
    Client client(e);
    ASSERT_TRUE(the<Graphics>().start());
    EXPECT_TRUE(the<Graphics>().compileShaders());
    for (auto& f : std::filesystem::recursive_directory_iterator(folder.path / "shaders"))
      if (f.is_regular_file()) all[f.path()] = f.last_write_time();
  }
  EXPECT_GT(made[0].size(), 20u);
  EXPECT_EQ(made[0], made[1]);
}
}  // namespace
