#include "engine/bundle/bundle.h"

#include <zlib.h>

#include <fstream>
#include <random>

#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/render/webp.h"
#include "engine/template/template.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/paths.h"

namespace {
struct Signpost : Component {
  Ref<Sprite> picture;
  std::string text;
};
CONTENT_COMPONENT(Signpost, Component, picture, text)
struct Lever : Component {};
COMPONENT(Lever, Component)

TEST(Bundle, FindsByNameAndTypeWhatWasWritten) {
  BundleWriter w;
  std::string longText(100000, 'x');
  for (auto [name, type, text] : {std::tuple("b", EntryType::Text, sv("two")),
                                  {"a", EntryType::Text, sv(longText)},
                                  {"b", EntryType::Data, sv("three")},
                                  {"c", EntryType::Text, sv()}})
    w.add(name, type, bytesOf(text));
  EXPECT_THROW(w.add("b", EntryType::Text, {}), std::runtime_error);
  auto file = w.finish();
  EXPECT_LT(file.size(), 2000u);
  auto b = Bundle::read(file, "test");
  EXPECT_EQ(textOf(b->find("a", EntryType::Text)->bytes), longText);
  EXPECT_EQ(textOf(b->find("b", EntryType::Data)->bytes), "three");
  EXPECT_EQ(textOf(b->find("b")->bytes), "two");
  EXPECT_TRUE(b->find("c"));
  EXPECT_FALSE(b->find("c", EntryType::Data));
  EXPECT_FALSE(b->find("d"));
}

TEST(Bundle, TheSameBytesAreKeptOnce) {
  std::mt19937 random(1);
  std::string noise(1000, '\0');
  for (char& c : noise) c = char(random());
  BundleWriter w;
  for (auto [name, type] : {std::pair("here", EntryType::Data), {"there", EntryType::Data}, {"there", EntryType::Text}})
    w.add(name, type, bytesOf(noise));
  auto file = w.finish();
  EXPECT_LT(file.size(), 1200u);
  auto b = Bundle::read(file, "test");
  for (auto& e : b->entries()) EXPECT_EQ(textOf(e.bytes), noise) << e.name;
}

// Whatever happens to a file on its way: it opens as it was, or it says what is wrong.
TEST(Bundle, DamageIsNoticed) {
  BundleWriter w;
  for (int i = 0; i < 5; ++i) w.add(str("entry", i), EntryType::Text, bytesOf(std::string(size_t(i) * 40, char('a' + i))));
  auto file = w.finish();
  for (size_t size = 0; size < file.size(); ++size)
    EXPECT_THROW(Bundle::read({file.begin(), file.begin() + i64(size)}, "cut"), std::runtime_error);
  for (size_t at = 0; at < file.size(); ++at) {
    auto bad = file;
    bad[at] ^= 0x41;
    EXPECT_THROW(Bundle::read(bad, "damaged"), std::runtime_error) << at;
  }
}

TEST(Bundle, UnpacksToAGigabyteAtMost) {
  constexpr u64 kStored = 600'000, kSaid = 600'000'000;
  std::mt19937 random(1);
  std::string noise(kStored, '\0');
  for (char& c : noise) c = char(random());
  BundleWriter w;
  for (auto* name : {"a", "b"}) w.add(name, EntryType::Text, bytesOf(noise));
  auto file = w.finish();
  u32 size = 0;
  std::memcpy(&size, &file[12], sizeof size);
  const u64 both[] = {kStored, kStored}, more[] = {kStored, kSaid};
  u8 *begin = &file[20], *end = begin + size;
  for (int entries = 1; entries <= 2; ++entries) {
    auto* at = std::search(begin, end, reinterpret_cast<const u8*>(both), reinterpret_cast<const u8*>(both + 2));
    ASSERT_NE(at, end);
    std::memcpy(at, more, sizeof more);
    u32 sum = u32(crc32_z(0, begin, size));
    std::memcpy(&file[16], &sum, sizeof sum);
    if (entries == 1) EXPECT_NO_THROW(Bundle::read(file, "large"));
    else EXPECT_THROW(Bundle::read(file, "too large"), std::runtime_error);
  }
}

TEST(Jpeg, AHostileTableOfCodesIsRefused) {
  Bytes file{0xFF, 0xFF, 0xD8, 0xFF, 0xC4, 0x01, 0x20, 0};
  file.insert(file.end(), 16, 20);  // 320 codes
  file.insert(file.end(), 400, 1);
  EXPECT_EQ(readPicture(file, 1 << 20).width, 0);
  std::ifstream photo(str(kSourceRoot, "/content/realm/ford.jpg"), std::ios::binary);
  EXPECT_GT(readPicture(Bytes{std::istreambuf_iterator<char>(photo), {}}, 1 << 24).width, 100);
}

TEST(Png, HoldsEveryPictureAsItIs) {
  for (int kind = 0; kind < 4; ++kind) {  // grey or coloured, opaque or not
    Picture p{37, 21, {}};
    for (int i = 0; i < p.width * p.height; ++i) {
      u8 v = u8(i * i >> 3), other = kind & 1 ? u8(v * 3 + i) : v;
      p.pixels.insert(p.pixels.end(), {v, other, v, u8(kind & 2 ? i : 255)});
    }
    for (auto& file : {writePng(p), packPicture(p)}) {
      Picture back = readPicture(file);
      EXPECT_EQ(back.width, p.width);
      EXPECT_EQ(back.pixels, p.pixels) << kind;
    }
  }
}

struct ContentsTest : ClientTest {
  ContentsTest() { setLogLevel(Log::Error); }
  ~ContentsTest() override { setLogLevel(Log::Warning); }
};

TEST_F(ContentsTest, DownloadedBundlesSeeTheirOwnAndTheBuiltIn) {
  openContents(
      makeBundle({{"post", EntryType::Template, "<o><Signpost picture=\"mark\" text=\"built in\"/></o>"}}, {"mark", "frame"}),
      true);
  Sprite* mark = Sprite::find("mark");
  ASSERT_TRUE(mark);
  EXPECT_EQ(mark->size, (Vec2{2, 2}));
  EXPECT_GT(alphaAt(*mark, {0.5f, 0.5f}), 0.9f);

  auto* world = openContents(makeBundle({{"post", EntryType::Template, "<o><Signpost picture=\"mark\" text=\"own\"/></o>"},
                                         {"gate", EntryType::Map, "<o><post id=\"a\"/><o><Signpost picture=\"frame\"/></o></o>"},
                                         {"trap", EntryType::Template, "<o><Lever/></o>"}},
                                        {"mark", "tree"}),
                             false);
  Ref<Sprite> own = static_cast<Sprite*>(world->find("mark", EntryType::Sprite));
  EXPECT_NE(own, mark);
  EXPECT_EQ(Sprite::find("mark"), mark);  // nobody outside is changed by it
  EXPECT_FALSE(Sprite::find("tree"));
  EXPECT_FALSE(Template::find("gate"));
  EXPECT_EQ(Template::find("post")->root->get<Signpost>()->text, "built in");

  auto* gate = world->findTemplate("gate")->make(scene());
  auto* post = gate->find("a")->get<Signpost>();
  EXPECT_EQ(post->text, "own");
  EXPECT_EQ(post->picture, own);
  EXPECT_EQ(gate->children()[1]->get<Signpost>()->picture, Sprite::find("frame"));
  EXPECT_FALSE(world->findTemplate("trap")->root->get<Lever>());  // not for content

  closeContents(world);
  EXPECT_FALSE(own);
  EXPECT_EQ(post->text, "own");
}
}  // namespace
