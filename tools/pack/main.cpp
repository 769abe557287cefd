// pack OUT DESCRIPTION…: writes the bundles that the descriptions name, see content/bundles.txt. What ships with the program goes
// to OUT/NAME.bundle, what servers offer to OUT/content/NAME. A bundle whose content is the same keeps its file.
#include <fstream>
#include <iostream>
#include <ranges>

#include "atlas.h"
#include "data/text_file.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "kept.h"
#include "tools/parallel.h"

namespace fs = std::filesystem;
static inline sv enumNames(EntryType) {
  return "Text, Template, Sprite, Texture, Mesh, Skeleton, Clip, Sound, Video, Material, Data, Map";
}

namespace {
Bytes bytesOf(const fs::path& p) {
  std::ifstream in(p, std::ios::binary);
  if (!in) throw std::runtime_error(str(p.string(), ": cannot be read"));
  return {std::istreambuf_iterator<char>(in), {}};
}
// Sorted, because folders are listed in no fixed order and the bundles would differ from run to
// run. No endings means every file.
std::vector<fs::path> filesBelow(const fs::path& folder, std::initializer_list<sv> endings) {
  if (!fs::is_directory(folder)) throw std::runtime_error(str(folder.string(), ": no such folder"));
  std::vector<fs::path> all;
  for (auto& e : fs::recursive_directory_iterator(folder))
    if (e.is_regular_file() &&
        (endings.size() == 0 || std::find(endings.begin(), endings.end(), e.path().extension().string()) != endings.end()))
      all.push_back(e.path());
  std::sort(all.begin(), all.end());
  return all;
}

// scale is pixels for each unit: a picture 200 wide at scale 2 gets a width of 100.
Drawn drawnFrom(const fs::path& file, f32 scale) {
  if (file.extension() == ".svg") return drawSvg(file, scale);
  Drawn d;
  d.picture = readPicture(bytesOf(file));
  if (d.picture.empty()) throw std::runtime_error(str(file.string(), ": no picture"));
  d.width = f32(d.picture.width) / scale, d.height = f32(d.picture.height) / scale;
  return d;
}
Drawn drawnFromParts(const fs::path& folder, const std::vector<std::string>& parts) {
  // One set for each thread, so no lock is needed, and a folder is read only when a thread first
  // asks for it.
  static thread_local std::map<fs::path, SvgParts> sheets;  // drawing changes their colours
  return sheets.try_emplace(folder, folder).first->second.draw(std::vector<sv>(parts.begin(), parts.end()));
}

// Holds the work back until Packer::draw. place is filled in by Packer::read and leads the message
// if drawing fails.
struct Drawing {  // of a sprite: they take the time, and are made side by side
  std::function<Drawn()> make;
  std::string place = {};  // in a description
};

// drawings[i] makes the picture of atlas.sprites[i], so whoever adds to one list must add to the
// other.
struct Packed {  // one bundle
  bool builtIn = false;
  std::string atlasName;
  AtlasBuilder atlas;
  BundleWriter writer;
  std::vector<Drawing> drawings;  // one for each sprite of the atlas

  void sprite(const std::string& name, const fs::path& file, f32 scale, f32 border = 0, bool alone = false) {
    atlas.sprites.push_back({name, {}, border, alone});
    // Copies its values, as it runs long after the names it was given are gone.
    drawings.push_back({[=] { return drawnFrom(file, scale); }});
  }
  void sprites(const fs::path& folder, const std::string& prefix, f32 scale, bool alone) {
    // Borders come from lines of a name and a number. A missing file just leaves the list empty,
    // and sprites that it doesn't name get 0.
    std::map<std::string, f32, std::less<>> borders;
    std::ifstream in(folder / "borders.txt");
    for (std::string line; std::getline(in, line);)
      if (auto w = split(line, ' '); w.size() == 2 && w[0] != "//") parse(w[1], borders[std::string(w[0])]);
    for (auto& file : filesBelow(folder, {".svg", ".png"})) {
      auto b = borders.find(file.stem().string());
      sprite(prefix + file.stem().string(), file, scale, b == borders.end() ? 0 : b->second, alone);
    }
  }
  void files(EntryType type, const fs::path& folder, std::initializer_list<sv> endings, const std::string& prefix = "") {
    for (auto& f : filesBelow(folder, endings)) writer.add(prefix + f.stem().string(), type, bytesOf(f));
  }
  // Unlike "tables", which stores the files as they are, this passes each list through
  // WriteTextFile first.
  void texts(const fs::path& folder) {
    for (auto& f : filesBelow(folder, {".tsv"})) {
      auto list = bytesOf(f);
      std::string file = WriteTextFile(sv(reinterpret_cast<const char*>(list.data()), list.size()));
      writer.add(f.stem(), EntryType::Text, {reinterpret_cast<const u8*>(file.data()), file.size()});
    }
  }

  // Handles one line of a description, already split into words. A word with the wrong number of
  // words after it matches nothing and gives false, which read turns into an error.
  bool line(const fs::path& folder, const std::vector<sv>& w) {  // false: it is none of these
    auto is = [&](sv word, size_t words) { return w[0] == word && w.size() == words; };
    std::string second(w.size() > 1 ? w[1] : ""), third(w.size() > 2 ? w[2] : ""), prefix;
    // A prefix may hold spaces: the words from the fourth on are joined again, so "a" and "b"
    // become "a b".
    for (size_t i = 3; i < w.size(); ++i) prefix += str(i > 3 ? " " : "", w[i]);
    f32 scale = 1;
    EntryType type;
    if (is("atlas", 2)) atlasName = second;
    else if ((is("sprites", 4) || is("pictures", 4)) && parse(w[3], scale) && scale > 0)
      sprites(folder / second, third, scale, w[0] == "pictures");
    else if (is("templates", 2)) files(EntryType::Template, folder / second, {".xml"});
    else if (is("maps", 2)) files(EntryType::Map, folder / second, {".xml"});
    else if (is("tables", 2)) files(EntryType::Text, folder / second, {".tsv"});
    else if (is("texts", 2)) texts(folder / second);
    else if (w[0] == "files" && w.size() >= 3 && parse(w[1], type)) {
      // For texts only .txt files count; other types take every file below the folder.
      if (type == EntryType::Text) files(type, folder / third, {".txt"}, prefix);
      else files(type, folder / third, {}, prefix);
    } else if (w[0] == "Drawing" && w.size() >= 3) {
      atlas.sprites.push_back({second, {}, 0});
      // The parts are copied into strings, since w only points into the line that is being read.
      drawings.push_back({[from = folder / "parts", parts = std::vector<std::string>(w.begin() + 2, w.end())] {
        return drawnFromParts(from, parts);
      }});
    } else if ((w.size() == 3 || (w.size() == 4 && parse(w[3], scale) && scale > 0)) && parse(w[0], type)) {
      // What is left names a type, an entry and a file. The optional scale matters for sprites
      // only.
      if (type == EntryType::Sprite) sprite(second, folder / third, scale);
      else writer.add(second, type, bytesOf(folder / third));
    } else return false;
    return true;
  }
};

// The calls go read, draw, write: read collects the sprites and their work, draw fills in the
// pictures, and write needs these to build the atlases. The map keeps its elements in place, so
// pointers to them hold while bundles are added.
struct Packer {
  std::map<std::string, Packed> bundles;

  void read(const fs::path& description) {
    std::ifstream in(description);
    if (!in) throw std::runtime_error(str(description.string(), ": cannot be read"));
    // Starts empty for each description, so none can add to the last bundle of the one before.
    Packed* current = nullptr;
    int number = 0;
    for (std::string text; std::getline(in, text);) {
      ++number;
      // Cuts off a comment; without one, find gives npos and the whole line stays. The count above
      // includes empty lines, so errors name the right one.
      auto w = split(sv(text).substr(0, text.find("//")), ' ');
      if (w.empty()) continue;
      const std::string where = str(description.string(), ":", number, ": ");
      try {
        if (w[0] == "bundle" && w.size() >= 2) {
          // A name that is known already continues the same bundle, also from another description.
          // Only a fresh one gets the default atlas name, so an earlier "atlas" line isn't undone.
          auto [place, fresh] = bundles.try_emplace(std::string(w[1]));
          current = &place->second;
          if (fresh) current->atlasName = place->first + "-atlas";
          if (w.size() == 3 && w[2] == "built-in") current->builtIn = true;
          else if (w.size() > 2) throw std::runtime_error(str("what is \"", w[2], "\"?"));
        } else if (!current) {
          throw std::runtime_error("a bundle must begin first");
        } else if (!current->line(description.parent_path(), w)) {
          throw std::runtime_error(str("\"", trimmed(text), "\" is nothing that goes into a bundle"));
        }
      } catch (const std::exception& e) { throw std::runtime_error(where + e.what()); }
      // Drawings that this line added have no place yet and are the last ones. Going from the end,
      // the first that has a place belongs to an earlier line and ends the search.
      for (auto& all = current->drawings; auto& d : std::views::reverse(all)) {
        if (!d.place.empty()) break;
        d.place = where;
      }
    }
  }
  void draw() {
    // These pointers hold because no list grows after reading, and each task writes only to its
    // own sprite.
    std::vector<std::pair<const Drawing*, Drawn*>> all;
    for (auto& [name, b] : bundles)
      for (size_t i = 0; i < b.drawings.size(); ++i) all.emplace_back(&b.drawings[i], &b.atlas.sprites[i].drawn);
    parallel(all.size(), [&](size_t i) {
      auto& [drawing, to] = all[i];
      try {
        *to = drawing->make();
      } catch (const std::exception& e) { throw std::runtime_error(drawing->place + e.what()); }
    });
  }

  void write(const fs::path& out) {
    // Filled for all bundles before any is written, as the cleaning up below removes what isn't in
    // it.
    std::set<fs::path> written;
    std::vector<std::pair<fs::path, Packed*>> all;
    for (auto& [name, b] : bundles) {
      all.emplace_back(b.builtIn ? out / (name + ".bundle") : out / "content" / name, &b);
      written.insert(all.back().first);
    }
    // Also makes OUT itself, before several threads write there.
    fs::create_directories(out / "content");
    parallel(all.size(), [&](size_t i) {
      auto& [place, b] = all[i];
      b->atlas.pack(b->writer, b->atlasName);
      auto file = b->writer.finish();
      if (fs::exists(place) && bytesOf(place) == file) return;
      fs::path fresh = place.string() + ".new";  // a program that runs keeps the old file mapped
      std::ofstream to(fresh, std::ios::binary);
      // Checked before the rename, so a full disk leaves the old bundle as it was.
      if (!to.write(reinterpret_cast<char*>(file.data()), i64(file.size())).flush())
        throw std::runtime_error(str(fresh.string(), ": cannot be written"));
      fs::rename(fresh, place);
    });
    // Collected first and removed afterwards, so that the folders don't change while they are
    // listed. In OUT only .bundle files are candidates, in OUT/content every file.
    std::vector<fs::path> old;  // of earlier descriptions
    for (auto& folder : {out, out / "content"})
      for (auto& e : fs::directory_iterator(folder))
        if (e.is_regular_file() && !written.contains(e.path()) && (folder != out || e.path().extension() == ".bundle"))
          old.push_back(e.path());
    for (auto& f : old) fs::remove(f);
  }
};
}  // namespace

int main(int argc, char** argv) try {
  // The comma prints the usage and then returns 2, while failures further on return 1.
  if (argc < 3) return std::cerr << "pack OUT DESCRIPTION…\n", 2;
  Packer p;
  for (int i = 2; i < argc; ++i) p.read(argv[i]);
  p.draw();
  p.write(argv[1]);
  // Last, when the pictures used in this run have had their times renewed.
  forgetOldPictures();
} catch (const std::exception& e) {
  std::cerr << e.what() << "\n";
  return 1;
}
