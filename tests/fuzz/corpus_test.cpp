#include <gtest/gtest.h>

#include <fstream>

#include "tests/fuzz/targets.h"
#include "tests/paths.h"

TEST(Fuzz, StoredInputsBreakNothing) {
  setenv("BUNDLES", kBundles, 1);
  for (auto& [name, run] : kFuzzTargets) {
    int count = 0;
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(kSourceRoot) / "tests/fuzz/corpus" / name)) {
      std::ifstream in(file.path(), std::ios::binary);
      std::string content(std::istreambuf_iterator<char>(in), {});
      SCOPED_TRACE(file.path().string());
      run({reinterpret_cast<const u8*>(content.data()), content.size()});
      ++count;
    }
    EXPECT_GT(count, 0) << name;
  }
}
