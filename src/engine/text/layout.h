// From styled text to glyph quads: shaping, right-to-left, fallback faces, wrapping. Rich-text tags are parsed by the
// canvas, which hands over runs.
#pragma once
#include "engine/core/math.h"
#include "engine/core/thing.h"
#include "engine/render/quads.h"

struct Texture;

enum class Face : u8 { Sans, SansBold, Display };
enum class Align : u8 { Left, Center, Right };

struct TextRun {         // a piece of one style
  u32 from = 0, to = 0;  // bytes of the text
  Color color;
  f32 size = 32;   // in canvas units
  f32 indent = 0;  // units, of the lines that begin with it
  Face face = Face::Sans;
};

struct TextRequest {
  sv text;                        // UTF-8; "\n" ends a line
  std::span<const TextRun> runs;  // in order, covering the text
  f32 width = 0;                  // wraps there; 0: never
  f32 lineHeight = 0;             // units; 0: the face's own
  f32 letterSpacing = 0;
  Align align = Align::Left;
  f32 pixelsPerUnit = 1;  // small text is hinted for it
};

struct GlyphQuad {
  Box2 place;       // units, from the upper left corner of the text, y up (so y is negative)
  Box2 uv;          // y down
  u32 color;        // bytes r, g, b, a in memory order
  u32 byte;         // of the text it came from
  f32 left, right;  // of the pen, for carets
};

struct TextLayout {
  std::vector<GlyphQuad> glyphs;
  struct Line {
    u32 from, to;  // bytes
    f32 top, bottom, left, right;
    f32 end;  // where the next letter would come, behind the spaces at its end
  };
  std::vector<Line> lines;
  Vec2 size;
  bool complete = true;  // false: some glyphs are still being made; ask again when Glyphs::generation has changed
};

class Glyphs {  // the<Glyphs>()
 public:
  Glyphs();
  ~Glyphs();
  void layout(const TextRequest&, TextLayout& out);  // reuses out's memory

  // Most texts are one line of ASCII in one style. Such a line needs no layout: its letters are written as they are drawn.
  struct Line {
    Box2 in;  // the element, in its own units
    f32 middle = 0.5f;
    Affine2 space;  // upright
    QuadLook look;
  };
  enum class Drawn : u8 { Not, Later, Whole };  // Not: it is another kind of text, or too long. Later: glyphs are missing
  Drawn drawLine(const TextRequest&, const Line&, QuadBox*& to);  // with room for a box a byte; moves behind the last one

  Ref<Texture> atlas();    // distance field, one page
  u32 generation() const;  // grows whenever glyphs were added: incomplete layouts ask again
  u32 epoch() const;       // grows when glyphs have moved: all layouts ask again
  f32 spread() const;      // how far the distance field reaches, in units at size 1
  bool wait = false;       // layouts and textures are complete at once: for pictures and tests

 private:
  struct Body;
  std::unique_ptr<Body> body_;
};
