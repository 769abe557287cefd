// Bytes from outside that must never break the client. ./test runs the stored inputs (corpus/), ./fuzz looks for new ones.
#pragma once
#include "engine/core/types.h"

using FuzzTarget = void (*)(std::span<const u8>);
extern const std::map<sv, FuzzTarget> kFuzzTargets;  // by the name of their corpus
void writeWorldSeeds(
    const std::filesystem::path& folder);  // for "world": the packets of samples and scripts, and some for every opcode
