#include <fstream>
#include <iostream>

#include "engine/core/log.h"
#include "pictures/pictures.h"

int main(int, char** argv) {
  for (size_t i : {0, 7}) {
    auto png = writePng(figurePictures(i, 7));
    std::ofstream(str(argv[1], i, ".png"), std::ios::binary).write(reinterpret_cast<char*>(png.data()), i64(png.size()));
  }
}
