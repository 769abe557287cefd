// texts IN_DIR OUT_DIR: turns every list of texts, NAME.tsv, into the file that the game reads, NAME.xml.
#include <fstream>
#include <iostream>
#include <sstream>

#include "data/text_file.h"

int main(int argc, char** argv) try {
  namespace fs = std::filesystem;
  if (argc != 3) throw std::runtime_error("usage: texts IN_DIR OUT_DIR");
  fs::create_directories(argv[2]);
  for (auto& entry : fs::directory_iterator(argv[1])) {
    if (entry.path().extension() != ".tsv") continue;
    std::stringstream list;
    list << std::ifstream(entry.path(), std::ios::binary).rdbuf();
    std::ofstream out(fs::path(argv[2]) / entry.path().stem().concat(".xml"), std::ios::binary);
    out << writeTextFile(list.str());
    out.close();
    if (!out) throw std::runtime_error("can not write " + entry.path().stem().string());
  }
  return 0;
} catch (const std::exception& e) {
  std::cerr << e.what() << '\n';
  return 1;
}
