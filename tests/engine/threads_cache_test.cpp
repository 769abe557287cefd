#include <fstream>

#include "engine/bundle/cache.h"
#include "engine/core/log.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/small_server.h"

namespace {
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
  EXPECT_EQ(get(half.address, "../../world", "v/2")->end, End::Unusable);
  EXPECT_TRUE(the<BundleCache>().has("../../world", "v/1"));  // the old one stays until the new one is there
  EXPECT_EQ(get(good.address, "../../world", "v/2")->end, End::Opened);
  EXPECT_FALSE(the<BundleCache>().has("../../world", "v/1"));
  the<BundleCache>().clear("other");
  EXPECT_EQ(files().size(), 1u);
  the<BundleCache>().clear("../../world");
  EXPECT_TRUE(files().empty());
  setLogLevel(Log::Warning);
}

TEST_F(CacheTest, ADownloadEndsWhenItIsFarTooLarge) {
  constexpr u64 told = 4000, more = 64 << 20;
  SmallServer endless(page(std::string(told + more + (16 << 20), 'x')));
  Client c(e);
  setLogLevel(Log::Error);
  auto r = the<BundleCache>().request(endless.address, "a", "1", told);
  for (int i = 0; i < 1000 && !r->done; ++i) the<Frame>().run(0.01), usleep(5000);
  setLogLevel(Log::Warning);
  EXPECT_EQ(r->end, End::Unusable);
  EXPECT_LE(r->received(), told + more);
  EXPECT_TRUE(files().empty());
}

TEST_F(CacheTest, ARequestNobodyWaitsForLeavesNothing) {
  SmallServer silent("HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhalf", true);
  Client c(e);
  auto r = the<BundleCache>().request(silent.address, "a", "1");
  for (int i = 0; i < 1000 && !r->received(); ++i) usleep(2000);
  EXPECT_FALSE(files().empty());
  r.reset();
  for (int i = 0; i < 1000 && !files().empty(); ++i) the<Frame>().run(0.01), usleep(5000);
  EXPECT_TRUE(files().empty());
}
}  // namespace
