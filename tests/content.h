// The bundles of the content folder without packing them: tables as they are, lists of texts as text files.
#pragma once
#include <fstream>
#include <sstream>

#include "data/text_file.h"
#include "engine/core/log.h"
#include "tests/paths.h"

inline std::string readContent(sv bundle, sv asset) {
  for (sv kind : {"tables", "texts"}) {
    std::ifstream file(str(kSourceRoot, "/content/", bundle, "/", kind, "/", asset, ".tsv"), std::ios::binary);
    if (!file) continue;
    std::stringstream all;
    all << file.rdbuf();
    return kind == "texts" ? WriteTextFile(all.str()) : all.str();
  }
  return {};
}
