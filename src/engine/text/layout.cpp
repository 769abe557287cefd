#include "engine/text/layout.h"

#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/text/atlas.h"
#include "engine/text/shape.h"

struct Glyphs::Body : Thing {
  Fonts fonts{the<FontFiles>()};
  Shaper shaper{fonts};
  GlyphAtlas atlas{the<FontFiles>()};
  std::vector<ShapedGlyph> shaped;
  std::vector<u32> order;

  struct Line {
    size_t from, to;
    f32 width;  // without spaces at its end
  };
  Line nextLine(size_t from, f32 room) const;
  void place(const TextRequest&, const Line&, TextLayout&);
  bool placePlainLine(const TextRequest&, TextLayout&);
};

Glyphs::Glyphs() : body_(std::make_unique<Body>()) {
  the<Frame>().at(Moment::Inbox).on(body_.get(), [this] { body_->atlas.takeResults(); });
}
Glyphs::~Glyphs() = default;
Ref<Texture> Glyphs::atlas() { return &body_->atlas.texture(); }
u32 Glyphs::generation() const { return body_->atlas.generation(); }
u32 Glyphs::epoch() const { return body_->atlas.epoch(); }
f32 Glyphs::spread() const { return f32(GlyphAtlas::kSpread) / Fonts::kPixels; }

void Glyphs::layout(const TextRequest& r, TextLayout& out) {
  Body& b = *body_;
  bool isOneLine = out.lines.size() < 2;  // as it was: what broke will mostly break again
  for (int attempt = 0; attempt < 3; ++attempt) {
    out.glyphs.clear();
    out.lines.clear();
    out.size = {};
    out.complete = true;
    if (r.runs.empty()) return;
    isOneLine = isOneLine && b.placePlainLine(r, out);
    if (isOneLine) {
      if (out.complete || !wait) return;
      b.atlas.finish();
      continue;
    }
    out.glyphs.clear();
    out.complete = true;
    for (u32 from = 0; from <= r.text.size();) {
      u32 to = u32(std::min(r.text.find('\n', from), r.text.size()));
      b.shaped.clear();
      b.shaper.shape(r.text, from, to, r.runs, r.letterSpacing, b.shaped);
      bool first = true;
      for (size_t at = 0; at < b.shaped.size() || first; first = false) {
        f32 indent = at < b.shaped.size() ? r.runs[b.shaped[at].run].indent : 0;
        Body::Line line = b.nextLine(at, r.width > 0 ? std::max(r.width - indent, 1.f) : 0);
        size_t index = out.lines.size();
        b.place(r, line, out);
        out.lines[index].from = line.from < b.shaped.size() ? b.shaped[line.from].byte : from;
        out.lines[index].to = line.to < b.shaped.size() ? b.shaped[line.to].byte : to;
        at = line.to;
      }
      from = to + 1;
    }
    if (out.complete || !wait) return;
    b.atlas.finish();
  }
}

// Most texts are one line of ASCII in one style: their characters become quads in one pass. False: this one is not, or does not
// fit; what it has written is to be thrown away.
bool Glyphs::Body::placePlainLine(const TextRequest& r, TextLayout& out) {
  const TextRun& run = r.runs[0];
  const size_t n = r.text.size();
  if (r.runs.size() != 1 || run.indent != 0 || n == 0) return false;
  auto& f = fonts.font(u16(run.face));
  const f32 size = run.size, ascent = f.ascent * size, descent = f.descent * size,
            height = r.lineHeight > 0 ? r.lineHeight * size / std::max(size, 1.f) : ascent - descent,
            baseline = -(height - (ascent - descent)) / 2 - ascent, room = r.width > 0 ? r.width + 0.01f : 1e30f;
  const u32 color = __builtin_bswap32(run.color.rgba());
  out.glyphs.resize(n);
  GlyphQuad *to = out.glyphs.data(), *last = nullptr;  // last: of the character before
  f32 x = 0, inked = 0;
  bool isInk = false;  // the character before
  for (u32 i = 0, before = 0; i < n; ++i) {
    const u32 c = u8(r.text[i]);
    if (c < ' ' || c > '~') return false;
    const Shaper::Simple& s = shaper.simple(run.face, c);
    if (before) {
      x += shaper.kerning(run.face, before, c) * size;
      if (last) last->right = x;
      if (isInk) inked = x;
    }
    before = c;
    const f32 end = x + s.advance * size + r.letterSpacing;
    last = nullptr;
    isInk = !s.space;
    if (isInk) {
      const AtlasGlyph& a = atlas.glyph(s.font, s.glyph);
      if (a.state == AtlasGlyph::Asked) out.complete = false;
      if (a.state == AtlasGlyph::Ready) {
        Vec2 pen{x, baseline};
        last = to++;
        *last = {{pen + a.place.min * size, pen + a.place.max * size}, a.uv, color, i, x, end};
      }
      inked = end;
      if (inked > room) return false;
    }
    x = end;
  }
  out.glyphs.resize(size_t(to - out.glyphs.data()));
  const f32 left = r.width <= 0 || r.align == Align::Left ? 0 : (r.width - inked) * (r.align == Align::Center ? 0.5f : 1.f);
  if (left != 0)
    for (auto& g : out.glyphs) g.place.min.x += left, g.place.max.x += left, g.left += left, g.right += left;
  out.lines.push_back({0, u32(n), 0, -height, left, left + inked, left + x});
  out.size = {inked, height};
  return true;
}

// As much as fits, up to the last place where the line may break; a word that is too long is cut between characters.
Glyphs::Body::Line Glyphs::Body::nextLine(size_t from, f32 room) const {
  f32 width = 0, inked = 0;
  Line best{from, from, 0};
  for (size_t i = from; i < shaped.size(); ++i) {
    const ShapedGlyph& g = shaped[i];
    width += g.advance;
    if (!g.space) inked = width;
    if (room > 0 && inked > room + 0.01f && i > from) {
      if (best.to > from) return best;
      while (i > from + 1 && shaped[i].byte == shaped[i - 1].byte) --i;  // never within a cluster
      f32 w = 0;
      for (size_t k = from; k < i; ++k) w += shaped[k].advance;
      return {from, i, w};
    }
    if (g.breakAfter && (i + 1 == shaped.size() || shaped[i + 1].byte != g.byte)) best = {from, i + 1, inked};
  }
  return {from, shaped.size(), inked};
}

void Glyphs::Body::place(const TextRequest& r, const Line& line, TextLayout& out) {
  f32 ascent = 0, descent = 0, largest = 0;
  auto measure = [&](const TextRun& run) {
    auto& f = fonts.font(u16(run.face));
    ascent = std::max(ascent, f.ascent * run.size);
    descent = std::min(descent, f.descent * run.size);
    largest = std::max(largest, run.size);
  };
  u8 levels = 0;
  for (size_t i = line.from; i < line.to; ++i) {
    levels |= shaped[i].level;
    if (i == line.from || shaped[i].run != shaped[i - 1].run) measure(r.runs[shaped[i].run]);
  }
  const TextRun& lead = r.runs[line.from < line.to ? shaped[line.from].run : 0];
  if (largest == 0) measure(lead);
  f32 height = r.lineHeight > 0 ? r.lineHeight * largest / std::max(r.runs[0].size, 1.f) : ascent - descent;
  f32 top = out.lines.empty() ? 0 : out.lines.back().bottom;
  f32 baseline = top - (height - (ascent - descent)) / 2 - ascent;

  order.clear();
  if (levels > 0) {  // runs of one direction are turned around, from the highest level down
    u8 highest = 0, lowestOdd = 255;
    for (size_t i = line.from; i < line.to; ++i) {
      highest = std::max(highest, shaped[i].level);
      if (shaped[i].level & 1) lowestOdd = std::min(lowestOdd, shaped[i].level);
    }
    for (size_t i = line.from; i < line.to; ++i) order.push_back(u32(i));
    for (int level = highest; level >= lowestOdd; --level)
      for (size_t i = 0; i < order.size();) {
        size_t k = i;
        while (k < order.size() && shaped[order[k]].level >= level) ++k;
        std::reverse(order.begin() + i64(i), order.begin() + i64(k));
        i = std::max(k, i + 1);
      }
  }

  f32 indent = lead.indent;
  bool backwards = line.from < line.to && (shaped[line.from].level & 1);
  Align align = backwards && r.align == Align::Left ? Align::Right : r.align;
  f32 left = r.width <= 0           ? 0
             : align == Align::Left ? 0
                                    : (r.width - indent - line.width) * (align == Align::Center ? 0.5f : 1.f);
  f32 x = left + (backwards ? 0 : indent), right = x + line.width;
  if (backwards)  // spaces at the end of the line stand at its left
    for (size_t i = line.to; i > line.from && shaped[i - 1].space; --i) x -= shaped[i - 1].advance;
  f32 start = x;
  u32 color = 0, colorOf = ~0u;  // of which run
  size_t known = out.glyphs.size();
  out.glyphs.resize(known + line.to - line.from);
  GlyphQuad* to = out.glyphs.data() + known;
  for (size_t n = 0; n < line.to - line.from; ++n) {
    const ShapedGlyph& g = shaped[order.empty() ? line.from + n : order[n]];
    const TextRun& run = r.runs[g.run];
    if (colorOf != g.run) colorOf = g.run, color = __builtin_bswap32(run.color.rgba());
    if (!g.space) {
      const AtlasGlyph& a = atlas.glyph(g.font, g.glyph);
      if (a.state == AtlasGlyph::Asked) out.complete = false;
      if (a.state == AtlasGlyph::Ready) {
        Vec2 pen{x + g.offset.x, baseline + g.offset.y};
        *to++ = {{pen + a.place.min * run.size, pen + a.place.max * run.size}, a.uv, color, g.byte, x, x + g.advance};
      }
    }
    x += g.advance;
  }
  out.glyphs.resize(size_t(to - out.glyphs.data()));
  out.lines.push_back({0, 0, top, top - height, left, right, backwards ? start : x});
  out.size = {std::max(out.size.x, right - (r.align == Align::Left ? 0 : left)), -(top - height)};
}
