#include "engine/platform/credentials.h"

#include "tests/fixture.h"

namespace {
std::optional<Credentials::Entries> loaded(std::vector<std::string> keys) {
  Thing owner;
  std::optional<Credentials::Entries> got;
  the<Credentials>().load(std::move(keys), &owner, [&](auto& e) { got = e; });
  for (f64 start = Clock::real(); !got && Clock::real() - start < 20;)
    the<Frame>().run(0.01), std::this_thread::sleep_for(std::chrono::milliseconds(1));
  return got;
}
using Entries = Credentials::Entries;

TEST(CredentialsTest, InMemoryWithoutFolders) {
  Client client;
  auto& c = the<Credentials>();
  c.save({{"name", "mallow"}, {"password", "söcret"}});
  EXPECT_EQ(loaded({"name", "password", "other"}), (Entries{{"name", "mallow"}, {"password", "söcret"}}));
  c.forget({"password"});
  EXPECT_EQ(loaded({"name", "password"}), (Entries{{"name", "mallow"}}));
  {
    Thing gone;
    c.load({"name"}, &gone, [](auto&) { FAIL(); });
  }
  EXPECT_TRUE(loaded({}));
}

// tests/secret_service.sh starts a service of its own on a private bus for this one.
TEST(CredentialsTest, SecretServiceKeepsThemBetweenRuns) {
  if (!std::getenv("PRIVATE_SECRET_SERVICE")) GTEST_SKIP() << "no secret service of our own here";
  TemporaryFolder folder;
  Environment e{.configFolder = folder.path};
  {
    Client client(e);
    the<Credentials>().save({{"name", "mallow"}, {"password", "söcret"}});
    EXPECT_TRUE(loaded({}));  // has been written by now
  }
  {
    Client client(e);
    EXPECT_EQ(loaded({"name", "password"}), (Entries{{"name", "mallow"}, {"password", "söcret"}}));
    the<Credentials>().forget({"name", "password"});
    EXPECT_TRUE(loaded({}));
  }
  Client client(e);
  EXPECT_EQ(loaded({"name", "password"}), Entries{});
}
}  // namespace
