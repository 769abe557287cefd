// pack CONTENT OUT: reads CONTENT/bundles.txt and writes OUT/<name>.bundle for what ships with the program, OUT/content/<name> for the rest.
#include <fstream>
#include <iostream>
#include <sstream>

#include "atlas.h"
#include "data/text_file.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace fs = std::filesystem;
static inline sv enumNames(EntryType) { return "Text, Template, Sprite, Texture, Mesh, Skeleton, Clip, Sound, Video, Material, Data, Map"; }

namespace {
std::vector<u8> bytesOf(const fs::path& p) {
  std::ifstream in(p, std::ios::binary);
  if (!in) throw std::runtime_error(str(p.string(), ": cannot be read"));
  return {std::istreambuf_iterator<char>(in), {}};
}
std::vector<fs::path> filesBelow(const fs::path& folder, std::initializer_list<sv> endings) {
  if (!fs::is_directory(folder)) throw std::runtime_error(str(folder.string(), ": no such folder"));
  std::vector<fs::path> all;
  for (auto& e : fs::recursive_directory_iterator(folder))
    if (e.is_regular_file() && (endings.size() == 0 || std::find(endings.begin(), endings.end(), e.path().extension().string()) != endings.end()))
      all.push_back(e.path());
  std::sort(all.begin(), all.end());
  return all;
}

struct Packer {
  fs::path content, out;
  std::string name;
  bool builtIn = false;
  std::unique_ptr<BundleWriter> writer;
  AtlasBuilder atlas;

  void sprites(const fs::path& folder, const std::string& prefix, f32 scale) {
    std::map<std::string, f32, std::less<>> borders;
    std::ifstream in(folder / "borders.txt");
    for (std::string line; std::getline(in, line);)
      if (auto w = split(line, ' '); w.size() == 2 && w[0] != "//") parse(w[1], borders[std::string(w[0])]);
    for (auto& file : filesBelow(folder, {".svg", ".png"})) {
      std::string stem = file.stem();
      Drawn d;
      if (file.extension() == ".svg") {
        d = drawSvg(file, scale);
      } else {
        d.picture = readPicture(bytesOf(file));
        if (d.picture.empty()) throw std::runtime_error(str(file.string(), ": no picture"));
        d.width = f32(d.picture.width) / scale, d.height = f32(d.picture.height) / scale;
      }
      auto b = borders.find(stem);
      atlas.sprites.push_back({prefix + stem, std::move(d), b == borders.end() ? 0 : b->second});
    }
  }
  void files(EntryType type, const fs::path& folder, std::initializer_list<sv> endings) {
    for (auto& f : filesBelow(folder, endings)) writer->add(f.stem(), type, bytesOf(f));
  }
  void texts(const fs::path& folder) {
    for (auto& f : filesBelow(folder, {".tsv"})) {
      auto list = bytesOf(f);
      std::string file = writeTextFile(sv(reinterpret_cast<const char*>(list.data()), list.size()));
      writer->add(f.stem(), EntryType::Text, {reinterpret_cast<const u8*>(file.data()), file.size()});
    }
  }
  void manifest(const fs::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(str(file.string(), ": cannot be read"));
    for (std::string line; std::getline(in, line);) {
      auto w = split(line, ' ');
      EntryType type;
      if (w.size() != 3 || !parse(w[0], type)) throw std::runtime_error(str(file.string(), ": \"", line, "\" is no entry"));
      writer->add(std::string(w[1]), type, bytesOf(file.parent_path() / std::string(w[2])));
    }
  }
  void finish() {
    if (!writer) return;
    atlas.pack(*writer, name + "-atlas");
    auto file = writer->finish();
    fs::path place = builtIn ? out / (name + ".bundle") : out / "content" / name;  // what servers offer is called as it is listed
    fs::create_directories(place.parent_path());
    std::ofstream(place, std::ios::binary).write(reinterpret_cast<char*>(file.data()), i64(file.size()));
    writer.reset();
    atlas = {};
  }
  void line(const std::vector<sv>& w) {
    f32 scale;
    EntryType type;
    auto folder = [&](size_t i) { return content / std::string(w[i]); };
    if (w[0] == "bundle" && w.size() >= 2) {
      finish();
      name = w[1];
      builtIn = w.size() > 2 && w[2] == "built-in";
      writer = std::make_unique<BundleWriter>();
    } else if (!writer) {
      throw std::runtime_error("a bundle must begin first");
    } else if (w[0] == "sprites" && w.size() == 4 && parse(w[3], scale)) {
      sprites(folder(1), std::string(w[2]), scale);
    } else if (w[0] == "templates" && w.size() == 2) {
      files(EntryType::Template, folder(1), {".xml"});
    } else if (w[0] == "tables" && w.size() == 2) {
      files(EntryType::Text, folder(1), {".tsv"});
    } else if (w[0] == "texts" && w.size() == 2) {
      texts(folder(1));
    } else if (w[0] == "files" && w.size() == 3 && parse(w[1], type)) {
      type == EntryType::Text ? files(type, folder(2), {".txt"}) : files(type, folder(2), {});
    } else if (w[0] == "manifest" && w.size() == 2) {
      manifest(folder(1));
    } else {
      throw std::runtime_error(str("what is \"", w[0], "\"?"));
    }
  }
};
}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) return std::cerr << "pack CONTENT OUT\n", 2;
  fs::create_directories(argv[2]);
  Packer p;
  p.content = argv[1];
  p.out = argv[2];
  std::ifstream in(p.content / "bundles.txt");
  int number = 0;
  try {
    for (std::string text; std::getline(in, text);) {
      ++number;
      auto words = split(sv(text).substr(0, text.find("//")), ' ');
      if (!words.empty()) p.line(words);
    }
    p.finish();
  } catch (const std::exception& e) {
    std::cerr << "bundles.txt:" << number << ": " << e.what() << "\n";
    return 1;
  }
}
