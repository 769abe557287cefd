// Where this build and its sources are. Only paths.cpp is compiled with them, so that work trees find all other tests in the
// compiler's cache.
#pragma once
extern const char *const kSourceRoot, *const kBuildRoot, *const kBundles;
