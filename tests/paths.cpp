#include "tests/paths.h"

const char *const kSourceRoot = SOURCE_ROOT, *const kBuildRoot = BINARY_ROOT, *const kBundles = BUNDLES_ROOT;
