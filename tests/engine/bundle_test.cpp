#include "engine/bundle/bundle.h"

#include <fstream>

#include "engine/bundle/cache.h"
#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/platform/preferences.h"
#include "engine/render/sprite.h"
#include "engine/template/template.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/small_server.h"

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

struct CacheTest : testing::Test {
  CacheTest() { e.cacheFolder = folder.path; }
  std::shared_ptr<BundleRequest> get(const std::string& address, sv name = "../../world", sv version = "v/1") {
    auto r = the<BundleCache>().request(address, name, version);
    for (int i = 0; i < 1000 && !r->done; ++i) the<Frame>().run(0.01), usleep(2000);
    EXPECT_TRUE(r->done);
    return r;
  }
  std::vector<std::filesystem::path> files() {
    std::vector<std::filesystem::path> all;
    for (auto& f : std::filesystem::recursive_directory_iterator(folder.path))
      if (f.is_regular_file()) all.push_back(f.path());
    return all;
  }
  TemporaryFolder folder;
  Environment e;
  using End = BundleRequest::End;
};

TEST_F(CacheTest, KeepsWhatCouldBeOpenedAndRepairsTheRest) {
  BundleWriter w;
  w.add("a", EntryType::Text, bytesOf("hello"));
  auto file = w.finish();
  std::string whole(file.begin(), file.end());
  SmallServer good(page(whole)), half(page(whole.substr(0, whole.size() / 2))), missing(page("", "404 Not Found")),
      cut("HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\n" + whole);
  const std::string nobody = "http://127.0.0.1:1/";
  setLogLevel(Log::Error);
  {
    Client c(e);
    for (auto [server, end] : {std::pair(&half, End::Unusable), {&missing, End::ProtocolError}, {&cut, End::ConnectionError}}) {
      EXPECT_EQ(get(server->address)->end, end);
      EXPECT_TRUE(files().empty());
    }
    auto r = get(good.address);
    EXPECT_EQ(r->end, End::Opened);
    EXPECT_EQ(r->received(), whole.size());
    ASSERT_TRUE(r->bundle);
    EXPECT_EQ(textOf(r->bundle->find("a")->bytes), "hello");
    EXPECT_FALSE(the<BundleCache>().has("../../world", "v/2"));
  }
  Client c(e);  // the next start
  ASSERT_EQ(files().size(), 1u);
  EXPECT_EQ(files()[0].parent_path(), folder.path / "bundles");
  auto r = get(nobody);
  EXPECT_EQ(r->end, End::Opened);
  EXPECT_EQ(r->received(), 0u);
  std::ofstream(files()[0], std::ios::in | std::ios::binary).seekp(30) << "broken";
  EXPECT_EQ(get(nobody)->end, End::ConnectionError);
  EXPECT_TRUE(files().empty());
  EXPECT_EQ(get(good.address)->end, End::Opened);
  the<BundleCache>().clear("other");
  EXPECT_EQ(files().size(), 1u);
  the<BundleCache>().clear("../../world");
  EXPECT_TRUE(files().empty());
  setLogLevel(Log::Warning);
}
}  // namespace
