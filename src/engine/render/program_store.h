// Shaders as the driver made them, kept in the cache folder: later starts need not compile them. Without a folder nothing is
// kept.
#pragma once
#include "engine/render/gl.h"

class ProgramStore {
 public:
  Program link(sv name, const std::string& vertex, const std::string& fragment);  // throws like Program

 private:
  std::optional<std::filesystem::path> folder_;  // of this driver; known after the first one
};
