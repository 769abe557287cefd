// One paragraph: characters to glyphs with advances, in reading order. Texts of digits, Latin, Greek and Cyrillic without
// combining marks take a short way over remembered advances and kerning.
#pragma once
#include "engine/text/fonts.h"

struct hb_buffer_t;

struct ShapedGlyph {
  u32 byte;  // where its cluster begins
  u32 glyph;
  u16 font;
  u8 level;  // odd: right to left
  bool space, breakAfter;
  f32 advance;  // units
  Vec2 offset;
  u16 run;  // of the request
};

class Shaper {
 public:
  explicit Shaper(Fonts&);
  ~Shaper();
  void shape(sv text, u32 from, u32 to, std::span<const TextRun>, f32 spacing, std::vector<ShapedGlyph>& out);

  // ---- single characters below kSimple, for lines that need no shaping
  static constexpr u32 kSimple = 0x530;  // but for the combining ones
  struct Simple {
    u32 glyph = 0;
    f32 advance = -1;  // at size 1; below 0: not looked up yet
    u16 font = 0;
    bool space = false, breakAfter = false;
  };
  const Simple& simple(Face f, u32 character) {
    const Simple& s = simple_[size_t(f)][character];
    return s.advance >= 0 ? s : lookUp(f, character);
  }
  f32 kerning(Face f, u32 a, u32 b) {  // at size 1
    i16 known = a < 256 && b < 256 ? kerning_[size_t(f)][a * 256 + b] : kUnknown;
    return f32(known != kUnknown ? known : measureKerning(f, a, b)) * (1.f / (64 * Fonts::kPixels));
  }

 private:
  struct Character {
    u32 code, byte;
    u16 font, run;
    u8 level;
    u32 script;
  };
  static constexpr i16 kUnknown = 0x7FFF;
  bool shapeSimple(sv text, u32 from, u32 to, std::span<const TextRun>, f32 spacing, std::vector<ShapedGlyph>&);
  const Simple& lookUp(Face, u32 character);
  i16 measureKerning(Face, u32 a, u32 b);
  void shapeRun(size_t from, size_t to, std::span<const TextRun>, f32 spacing, std::vector<ShapedGlyph>&);

  Fonts& fonts_;
  std::array<std::vector<Simple>, 3> simple_;
  std::array<std::vector<i16>, 3> kerning_;  // of pairs below 256; 0x7FFF: not looked up yet
  std::unordered_map<u64, i16> moreKerning_;
  std::vector<Character> characters_;
  hb_buffer_t* buffer_;
};

u32 nextCharacter(sv text, u32& at);  // UTF-8; nonsense gives U+FFFD
