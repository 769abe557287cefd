// Facts of this build.
#pragma once
#include "engine/core/types.h"

struct Settings {
  static constexpr u32 Version = 56;            // of the protocol, sent in both handshakes
  static constexpr u32 TestVersionRange = 100;  // test builds have a version from here on
};
