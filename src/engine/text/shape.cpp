/*
 * Turns a stretch of text into glyphs with advances, in reading order. shape() first tries
 * shapeSimple(), which adds up remembered advances and kerning; at the first character outside its
 * range that attempt is taken back and the whole way runs. There each character gets a font, a
 * script and a direction level, and neighbours that agree in these and in their run go to
 * shapeRun() as one HarfBuzz call. Buffer and characters_ belong to the Shaper and are
 * overwritten, so two threads can't share one.
 */
#include "engine/text/shape.h"

#include <fribidi.h>

// i has to be below s.size() and moves on by at least one byte. A byte that breaks off a sequence
// is left for the next call, so a damaged character doesn't swallow the letter behind it. Bytes E2
// 82 AC: more is 2, and code goes from 2 to 0x82 to 0x20AC.
u32 nextCharacter(sv s, u32& i) {
  u8 c = u8(s[i++]);
  if (c < 0x80) return c;
  int more = c >= 0xF0 && c < 0xF5 ? 3 : c >= 0xE0 ? 2 : c >= 0xC2 ? 1 : 0;
  u32 code = c & (0x3F >> more), least = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
  for (int k = 0; k < more; ++k) {
    if (i >= s.size() || (u8(s[i]) & 0xC0) != 0x80) return 0xFFFD;
    code = code << 6 | (u8(s[i++]) & 0x3F);
  }
  // Overlong forms, surrogates and codes past 0x10FFFF are refused: E0 80 80 gives 0, below its
  // least of 0x800.
  return more && c < 0xF5 && code >= least && code <= 0x10FFFF && (code & ~0x7FFu) != 0xD800 ? code : 0xFFFD;
}

static bool ideograph(u32 c) {
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xAC00 && c < 0xD7A4) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFF00 && c < 0xFFF0) || c >= 0x20000;
}
static bool breaks(u32 c) {
  return c == ' ' || c == '\t' || c == '-' || c == 0x200B || ideograph(c) || (c >= 0x0E00 && c < 0x0E80);
}
static bool isSpace(u32 c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200B; }

Shaper::Shaper(Fonts& f) : fonts_(f), buffer_(hb_buffer_create()) {
  for (auto& s : simple_) s.resize(kSimple);
  for (auto& k : kerning_) k.assign(256 * 256, kUnknown);
}
Shaper::~Shaper() { hb_buffer_destroy(buffer_); }

// ---- the short way ------------------------------------------------------------------------------------------------
const Shaper::Simple& Shaper::lookUp(Face face, u32 c) {
  // Reached while advance is below 0. Setting it to 0 before the early return marks controls and
  // characters without a face as looked up. The tables have their full size from the constructor
  // on, so references to entries stay valid.
  Simple& s = simple_[size_t(face)][c];
  s.font = fonts_.fontFor(face, c);
  auto& font = fonts_.font(s.font);
  s.advance = 0;
  s.space = isSpace(c);
  s.breakAfter = breaks(c);
  bool control = (c < ' ' && c != '\t') || c == 0x7F;  // takes no room
  if (control) s.space = true;
  if (!font.face || control) return s;
  s.glyph = FT_Get_Char_Index(font.face, c == '\t' ? ' ' : c);
  s.advance = f32(hb_font_get_glyph_h_advance(font.shaping, s.glyph)) / 64 / Fonts::kPixels;
  return s;
}
i16 Shaper::measureKerning(Face face, u32 a, u32 b) {
  i16* known;
  if (a < 256 && b < 256) known = &kerning_[size_t(face)][a * 256 + b];
  else known = &moreKerning_.try_emplace(u64(face) << 60 | u64(a) << 30 | b, kUnknown).first->second;
  // 0 is stored first, so pairs from two fonts, or that don't give two glyphs, aren't measured
  // again.
  if (*known == kUnknown) {
    *known = 0;
    const Simple &l = simple(face, a), &r = simple(face, b);
    if (l.font == r.font && fonts_.font(l.font).shaping) {
      hb_buffer_clear_contents(buffer_);
      u32 both[] = {a, b};
      hb_buffer_add_codepoints(buffer_, both, 2, 0, 2);
      hb_buffer_guess_segment_properties(buffer_);
      static const hb_feature_t plain[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}};
      hb_shape(fonts_.font(l.font).shaping, buffer_, plain, 2);
      u32 count;
      auto* place = hb_buffer_get_glyph_positions(buffer_, &count);
      // What the pair changes on the first glyph: 600 in the pair against 640 alone is remembered
      // as -40. Ligatures are off above so that two glyphs come out.
      if (count == 2) *known = i16(place[0].x_advance - hb_font_get_glyph_h_advance(fonts_.font(l.font).shaping, l.glyph));
    }
  }
  return *known;
}
bool Shaper::shapeSimple(sv text, u32 from, u32 to, std::span<const TextRun> runs, f32 spacing, std::vector<ShapedGlyph>& out) {
  size_t start = out.size();
  // A character takes at least one byte, so this is room enough; the surplus is cut off at the
  // end.
  out.resize(start + to - from);
  ShapedGlyph *first = out.data() + start, *end = first;
  u32 before = 0;
  u16 run = 0;
  for (u32 i = from; i < to;) {
    u32 at = i, c = u8(text[i]) < 0x80 ? u8(text[i++]) : nextCharacter(text, i);
    if (c >= kSimple || (c >= 0x300 && c < 0x370)) {
      out.resize(start);
      return false;
    }
    while (run + 1u < runs.size() && at >= runs[run].to) ++run, before = 0;
    const TextRun& r = runs[run];
    const Simple& s = simple(r.face, c);
    // Kerning goes to the glyph before: -0.05 at size 32 takes 1.6 units off its advance. A new
    // run clears before, so nothing is kerned across runs.
    if (before && end > first) end[-1].advance += kerning(r.face, before, c) * r.size;
    *end++ = {at, s.glyph, s.font, 0, s.space, s.breakAfter, s.advance * r.size + spacing, {}, run};
    before = c;
  }
  out.resize(start + size_t(end - first));
  return true;
}

// ---- the whole way: directions, fonts, scripts, then HarfBuzz for each piece --------------------------------------
void Shaper::shape(sv text, u32 from, u32 to, std::span<const TextRun> runs, f32 spacing, std::vector<ShapedGlyph>& out) {
  if (from >= to || shapeSimple(text, from, to, runs, spacing, out)) return;
  characters_.clear();
  std::vector<FriBidiChar> codes;
  auto* unicode = hb_unicode_funcs_get_default();
  u16 run = 0;
  for (u32 i = from; i < to;) {
    Character c{};
    c.byte = i;
    c.code = nextCharacter(text, i);
    while (run + 1u < runs.size() && c.byte >= runs[run].to) ++run;
    c.run = run;
    c.script = hb_unicode_script(unicode, c.code);
    bool joins = c.script == HB_SCRIPT_INHERITED || c.code == 0x200D || c.code == 0x200C;  // stays with the letter before
    c.font = joins && !characters_.empty() ? characters_.back().font : fonts_.fontFor(runs[run].face, c.code);
    // Spaces and punctuation take the script of the character before, so that they don't split a
    // piece.
    if ((c.script == HB_SCRIPT_COMMON || c.script == HB_SCRIPT_INHERITED) && !characters_.empty())
      c.script = characters_.back().script;
    codes.push_back(c.code);
    characters_.push_back(c);
  }
  auto count = FriBidiStrIndex(codes.size());
  std::vector<FriBidiCharType> types(codes.size());
  std::vector<FriBidiBracketType> brackets(codes.size());
  std::vector<FriBidiLevel> levels(codes.size());
  fribidi_get_bidi_types(codes.data(), count, types.data());
  fribidi_get_bracket_types(codes.data(), count, types.data(), brackets.data());
  // Neutral: the first strongly directed character decides. If FriBidi fails it returns 0 and all
  // levels stay 0, left to right.
  FriBidiParType direction = FRIBIDI_PAR_ON;
  if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()))
    for (size_t i = 0; i < levels.size(); ++i) characters_[i].level = u8(levels[i]);
  for (size_t i = 0, k; i < characters_.size(); i = k) {
    auto same = [&](const Character& a, const Character& b) {
      return a.font == b.font && a.run == b.run && a.level == b.level && a.script == b.script;
    };
    for (k = i + 1; k < characters_.size() && same(characters_[i], characters_[k]);) ++k;
    shapeRun(i, k, runs, spacing, out);
  }
}

void Shaper::shapeRun(size_t from, size_t to, std::span<const TextRun> runs, f32 spacing, std::vector<ShapedGlyph>& out) {
  const Character& first = characters_[from];
  auto& font = fonts_.font(first.font);
  if (!font.shaping) return;
  hb_buffer_clear_contents(buffer_);
  // The cluster is the index into characters_, not a byte, so that each glyph finds its character
  // again below.
  for (size_t i = from; i < to; ++i) hb_buffer_add(buffer_, characters_[i].code, u32(i));
  hb_buffer_set_content_type(buffer_, HB_BUFFER_CONTENT_TYPE_UNICODE);
  bool back = first.level & 1;
  hb_buffer_set_direction(buffer_, back ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer_, hb_script_t(first.script));
  hb_buffer_guess_segment_properties(buffer_);
  hb_shape(font.shaping, buffer_, nullptr, 0);
  u32 count;
  auto* info = hb_buffer_get_glyph_infos(buffer_, &count);
  auto* place = hb_buffer_get_glyph_positions(buffer_, nullptr);
  f32 unit = runs[first.run].size / 64 / Fonts::kPixels;
  for (u32 k = 0; k < count; ++k) {
    // HarfBuzz gives right-to-left pieces in visual order: of three glyphs, index 2 is read first.
    u32 i = back ? count - 1 - k : k;  // in reading order
    const Character& c = characters_[info[i].cluster];
    f32 advance = f32(place[i].x_advance) * unit;
    // Glyphs without an advance, such as combining marks, get no letter spacing, or they would
    // push the next letter away.
    out.push_back({c.byte,
                   info[i].codepoint,
                   first.font,
                   first.level,
                   isSpace(c.code),
                   breaks(c.code),
                   advance > 0 ? advance + spacing : advance,
                   {f32(place[i].x_offset) * unit, f32(place[i].y_offset) * unit},
                   first.run});
  }
}
