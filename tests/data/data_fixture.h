// A Client whose data bundles are a map of texts.
#pragma once
#include "data/data_files.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/core/log.h"
#include "tests/fixture.h"

struct DataTest : ClientTest {
  explicit DataTest(Environment e = {}) : ClientTest(std::move(e)) {
    the<DataFiles>().read = [this](sv bundle, sv asset) { return files[str(bundle, "/", asset)]; };
    the<DataFiles>().damaged = [this](sv bundle, sv asset) {
      try {
        throw;
      } catch (const std::exception& e) { damaged.push_back(str(bundle, "/", asset, ": ", e.what())); }
    };
  }
  std::map<std::string, std::string> files;
  std::vector<std::string> damaged;
};
