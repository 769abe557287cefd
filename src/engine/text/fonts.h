// Font files: the three faces of the interface, and those that stand in for characters they lack.
#pragma once
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include "engine/text/layout.h"

struct FontFiles {  // the<FontFiles>()
  // What ships with the program, by file name; the bytes stay as long as it runs.
  std::map<std::string, std::span<const u8>, std::less<>> own;
  // Then these, in order.
  std::vector<std::filesystem::path> folders{"/usr/share/fonts/truetype/noto", "/usr/share/fonts/truetype/wqy"};
};

class Fonts {  // one per thread: the libraries below are not shared
 public:
  static constexpr int kPixels = 40;  // size at which metrics are read and distance fields are made
  struct Font {
    FT_Face face = nullptr;
    hb_font_t* shaping = nullptr;
    f32 ascent = 0, descent = 0;  // at size 1, descent below 0
  };

  explicit Fonts(FontFiles);
  ~Fonts();

  // The font that has the character, else the first one. Numbers stand for the same files in every instance.
  u16 fontFor(Face, u32 character);
  Font& font(u16 number);  // opened at its first use

 private:
  bool open(const std::string& name, FT_Face&);
  FontFiles files_;
  FT_Library library_ = nullptr;
  std::vector<Font> fonts_;
  std::unordered_map<u32, u16> known_;
};
