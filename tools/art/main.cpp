// art OUT: makes figures, clips, creatures, places and effects. OUT/art.txt lists them for the packer.
#include <fstream>
#include <iostream>

#include "engine/core/log.h"
#include "make.h"
#include "tools/parallel.h"

int main(int argc, char** argv) try {
  if (argc != 2) return std::cerr << "art OUT\n", 2;
  auto start = std::chrono::steady_clock::now();
  Output out(argv[1]);
  parallel(kParts.size(), [&](size_t i) { kParts[i](out); });
  out.finish();
  std::cout << "art: " << std::chrono::duration<f64>(std::chrono::steady_clock::now() - start).count() << " s\n";
} catch (const std::exception& e) {
  std::cerr << e.what() << "\n";
  return 1;
}
