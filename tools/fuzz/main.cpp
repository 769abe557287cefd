/*
 * Feeds the inputs of libFuzzer to one target, which the environment names. LLVMFuzzerInitialize
 * runs once before the first input and keeps the chosen target in a static, which each call of
 * LLVMFuzzerTestOneInput then uses. With FUZZ_SEEDS set, it writes starting inputs into that
 * folder and ends the program instead.
 */
#include <fstream>

#include "client/start.h"
#include "engine/bundle/bundle.h"
#include "engine/core/log.h"
#include "tests/fuzz/targets.h"

static FuzzTarget target;

// For "contents": small entries of the bundles that we ship, some of each type.
static void writeContentSeeds(const std::filesystem::path& folder) {
  constexpr u64 kLargest = 8000;  // bytes
  constexpr int kMost = 40;
  std::filesystem::create_directories(folder);
  // Counted by type over all bundles together, so the first bundles found may use up a type's
  // share.
  std::array<int, size_t(EntryType::Count)> written{};
  for (auto& file : std::filesystem::recursive_directory_iterator(bundleFolder())) {
    // Bundles below a content folder have no ending, so the folder tells them apart.
    const bool isBundle = file.path().extension() == ".bundle" || file.path().parent_path().filename() == "content";
    if (!isBundle) continue;
    auto bundle = Bundle::open(file);
    for (auto& entry : bundle->entries()) {
      int& count = written[size_t(entry.type)];
      if (entry.size > kLargest || entry.type == EntryType::Text || entry.type == EntryType::Data || count == kMost) continue;
      const Bytes bytes = Bundle::unpack(entry);
      std::ofstream out(folder / str("seed-", int(entry.type), "-", count++), std::ios::binary);
      // The type goes in front as a single byte, so a seed is one byte longer than its unpacked
      // entry.
      out.put(char(entry.type)).write(reinterpret_cast<const char*>(bytes.data()), i64(bytes.size()));
    }
  }
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  const char* name = std::getenv("FUZZ_TARGET");
  // getenv gives null for an unset variable, which must not be made into a string.
  auto found = kFuzzTargets.find(name ? name : "");
  if (found == kFuzzTargets.end()) {
    std::fprintf(stderr, "FUZZ_TARGET must name a folder of tests/fuzz/corpus\n");
    std::exit(1);
  }
  target = found->second;
  if (const char* seeds = std::getenv("FUZZ_SEEDS")) {
    found->first == "contents" ? writeContentSeeds(seeds) : writeWorldSeeds(seeds);
    std::exit(0);
  }
  setLogLevel(Log(int(Log::Error) + 1));
  return 0;
}
extern "C" int LLVMFuzzerTestOneInput(const u8* data, size_t size) {
  target({data, size});
  // libFuzzer expects 0 here for an ordinary input.
  return 0;
}
