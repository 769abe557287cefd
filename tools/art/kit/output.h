// Writes what was made, turned from right- to left-handed, and lists it for the packer.
#pragma once
#include "clips/solve.h"
#include "engine/core/std.h"
#include "figure/bones.h"
#include "kit/shape.h"

namespace art {
class Output {
 public:
  explicit Output(std::filesystem::path folder);
  void bundle(const std::string& name);  // where the following things go

  void mesh(const std::string& name, const Shape&, const std::string& material, bool skinned);
  void skeleton(const std::string& name, const Skeleton&);
  void clip(const std::string& name, const Movement&, const Skeleton&);
  void picture(const std::string& name, const std::vector<uint8_t>& pixels, int width, int height, int channels);
  void text(const std::string& type, const std::string& name, const std::string& content);
  void close();  // writes the list

 private:
  void add(const std::string& type, const std::string& name, const std::string& ending, std::span<const std::uint8_t>);
  std::filesystem::path _folder;
  std::string _list;
};
}  // namespace art
