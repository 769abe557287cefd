// The door to the text assets of the data bundles. Tests put texts behind it.
#pragma once
#include "engine/core/client.h"

struct DataFiles {
  std::function<std::string(sv bundle, sv asset)> read;  // empty when there is none
  std::function<void(sv bundle, sv asset)> damaged;      // inside a catch block: an asset could not be used
  DataFiles();
};
