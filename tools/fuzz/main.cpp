#include "engine/core/log.h"
#include "tests/fuzz/targets.h"

static FuzzTarget target;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  const char* name = std::getenv("FUZZ_TARGET");
  auto found = kFuzzTargets.find(name ? name : "");
  if (found == kFuzzTargets.end()) {
    std::fprintf(stderr, "FUZZ_TARGET must name a folder of tests/fuzz/corpus\n");
    std::exit(1);
  }
  target = found->second;
  if (const char* seeds = std::getenv("FUZZ_SEEDS")) writeWorldSeeds(seeds), std::exit(0);
  setLogLevel(Log(int(Log::Error) + 1));
  return 0;
}
extern "C" int LLVMFuzzerTestOneInput(const u8* data, size_t size) {
  target({data, size});
  return 0;
}
