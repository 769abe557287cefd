#include "engine/text/fonts.h"

#include <hb-ft.h>

#include "engine/core/log.h"

// The three faces of the design, then those that stand in, in this order: "NotoSans" + script, regular and bold.
static constexpr const char* kFaces[] = {"NotoSans-Regular.ttf", "NotoSans-Bold.ttf", "NotoSerifDisplay-Bold.ttf"};
static constexpr const char* kScripts[] = {"",         "Arabic",    "Hebrew",  "Thai",     "Devanagari", "Georgian",
                                           "Armenian", "Bengali",   "Tamil",   "Telugu",   "Gujarati",   "Gurmukhi",
                                           "Kannada",  "Malayalam", "Sinhala", "Khmer",    "Lao",        "Myanmar",
                                           "Ethiopic", "CJK",       "Symbols", "Symbols2", "Math"};
static constexpr size_t kRows = 1 + std::size(kScripts);

static std::string fileOf(u16 number) {  // three a row, as the faces
  if (number < 3) return kFaces[number];
  sv script = kScripts[number / 3 - 1];
  if (script == "CJK") return "wqy-microhei.ttc";
  return str("NotoSans", script, number % 3 == 0 ? "-Regular.ttf" : "-Bold.ttf");
}

Fonts::Fonts(FontFiles files) : files_(std::move(files)), fonts_(kRows * 3) {
  if (FT_Init_FreeType(&library_)) throw std::runtime_error("the font library does not start");
}
Fonts::~Fonts() {
  for (auto& f : fonts_) {
    if (f.shaping) hb_font_destroy(f.shaping);
    if (f.face) FT_Done_Face(f.face);
  }
  FT_Done_FreeType(library_);
}

bool Fonts::open(const std::string& name, FT_Face& face) {
  if (auto own = files_.own.find(name); own != files_.own.end())
    return !FT_New_Memory_Face(library_, own->second.data(), FT_Long(own->second.size()), 0, &face);
  return std::ranges::any_of(files_.folders, [&](auto& f) { return !FT_New_Face(library_, (f / name).c_str(), 0, &face); });
}

Fonts::Font& Fonts::font(u16 number) {
  Font& f = fonts_[number];
  if (f.face || f.ascent != 0) return f;
  f.ascent = 1;  // tried
  f.descent = -0.3f;
  std::string name = fileOf(number);
  if (!open(name, f.face)) {
    log(number < 3 ? Log::Error : Log::Warning, "font ", name, " is not there");
    return f;
  }
  FT_Set_Pixel_Sizes(f.face, 0, kPixels);
  f.shaping = hb_ft_font_create_referenced(f.face);
  hb_ft_font_set_load_flags(f.shaping, FT_LOAD_NO_HINTING);
  f.ascent = f32(f.face->size->metrics.ascender) / 64 / kPixels;
  f.descent = f32(f.face->size->metrics.descender) / 64 / kPixels;
  return f;
}

u16 Fonts::fontFor(Face face, u32 character) {
  u32 key = character << 2 | u32(face);
  if (auto i = known_.find(key); i != known_.end()) return i->second;
  u16 found = u16(face);
  for (size_t row = 0; row < kRows; ++row) {
    u16 number = u16(row * 3 + size_t(face));
    if (face == Face::SansBold && fileOf(number) == fileOf(u16(row * 3))) --number;  // one file has both
    if (Font& f = font(number); f.face && FT_Get_Char_Index(f.face, character)) {
      found = number;
      break;
    }
  }
  return known_[key] = found;
}
