#include "kit/output.h"

#include <fstream>

#include "engine/core/log.h"

namespace fs = std::filesystem;
static constexpr std::pair<sv, sv> kKinds[] = {{"Text", ".txt"},  {"Template", ".xml"},  {"Sprite", ".png"}, {"Texture", ".png"},
                                               {"Mesh", ".mesh"}, {"Skeleton", ".skel"}, {"Clip", ".clip"},  {"Sound", ".ogg"},
                                               {"Video", ".ogv"}, {"Material", ".xml"},  {"Data", ".data"},  {"Map", ".xml"}};
static_assert(std::size(kKinds) == size_t(EntryType::Count));

static void write(const fs::path& file, std::span<const u8> bytes) {
  std::ofstream to(file, std::ios::binary);
  if (!to.write(reinterpret_cast<const char*>(bytes.data()), i64(bytes.size())).flush())
    throw std::runtime_error(str(file.string(), ": cannot be written"));
}

std::optional<EntryType> entryTypeNamed(sv word) {
  for (size_t i = 0; i < std::size(kKinds); ++i)
    if (kKinds[i].first == word) return EntryType(i);
  return {};
}

void Output::add(sv bundle, EntryType type, sv name, std::span<const u8> bytes) {
  auto [word, ending] = kKinds[size_t(type)];
  fs::path file = fs::path(bundle) / str(name, ending);
  fs::create_directories((folder_ / file).parent_path());
  write(folder_ / file, bytes);
  std::lock_guard hold(lock_);
  lines_[std::string(bundle)].insert(str(word, " ", name, " ", file.string()));
}
fs::path Output::finish() {
  std::string text = "// Made by tools/art.\n";
  for (auto& [bundle, lines] : lines_) {
    text += str("bundle ", bundle, bundle.starts_with("world") ? "" : " built-in", "\n");
    for (auto& l : lines) text += l + "\n";
  }
  write(folder_ / "art.txt", {reinterpret_cast<const u8*>(text.data()), text.size()});
  return folder_ / "art.txt";
}
