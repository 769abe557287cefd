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

  // ---- lines of ASCII in one style
  static constexpr u32 kPlain = '~' - ' ' + 1;
  struct Plain {  // of a character from ' ' to '~': all it takes to write it; lengths at size 1
    enum : u8 { Space, Blank, Seen } kind = Space;
    f32 advance = 0;
    Box2 place, uv;
    std::array<f32, kPlain + 1> kerning;  // before each other one, and at the end
    Plain() { kerning.fill(kUnknown); }
  };
  static constexpr f32 kUnknown = 1e9f;
  std::array<std::vector<Plain>, 3> plain;  // by face
  u32 plainEpoch = 0;
  struct PlainLine {
    f32 height = 0, baseline = 0, inked = 0, end = 0;  // inked: without spaces at its end
    bool complete = true;
  };
  bool begin(const TextRequest&, PlainLine&);
  f32 lookUp(Plain&, Face, u32 character, u32 next, PlainLine&);
  template <class Put>
  bool eachPlain(const TextRequest&, PlainLine&, Put);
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

// False: it is another kind of text.
bool Glyphs::Body::begin(const TextRequest& r, PlainLine& line) {
  if (r.runs.size() != 1 || r.runs[0].indent != 0 || r.text.empty()) return false;
  if (u32 epoch = atlas.epoch(); plainEpoch != epoch) {
    plainEpoch = epoch;
    for (auto& face : plain) face.assign(kPlain, {});
  }
  const auto& font = fonts.font(u16(r.runs[0].face));
  const f32 size = r.runs[0].size, ascent = font.ascent * size, own = ascent - font.descent * size;
  line.height = r.lineHeight > 0 ? r.lineHeight * size / std::max(size, 1.f) : own;
  line.baseline = -(line.height - own) / 2 - ascent;
  return true;
}

// Its kerning, too. Until the glyph is there, the character takes its room and is looked up again.
f32 Glyphs::Body::lookUp(Plain& p, Face face, u32 c, u32 next, PlainLine& line) {
  const Shaper::Simple& s = shaper.simple(face, c + ' ');
  const f32 kerning = next < kPlain ? shaper.kerning(face, c + ' ', next + ' ') : 0;
  p.advance = s.advance;
  if (!s.space) {
    const AtlasGlyph& a = atlas.glyph(s.font, s.glyph);
    p.kind = a.state == AtlasGlyph::Ready ? Plain::Seen : Plain::Blank;
    p.place = a.place, p.uv = a.uv;
    if (a.state == AtlasGlyph::Asked) return line.complete = false, kerning;
  }
  return p.kerning[next] = kerning;
}

// Its characters become letters in one pass: put(what it looks like, its byte, pen before and behind it). False: there are other
// characters in it, or it is too long; what was put is to be thrown away.
template <class Put>
bool Glyphs::Body::eachPlain(const TextRequest& r, PlainLine& line, Put put) {
  const Face face = r.runs[0].face;
  Plain* const known = plain[size_t(face)].data();
  const f32 size = r.runs[0].size, spacing = r.letterSpacing;
  const u32 n = u32(r.text.size());
  const char* const text = r.text.data();
  f32 x = 0, inked = 0;
  for (u32 i = 0, c = u8(text[0]) - u32(' '), next; i < n; ++i, c = next) {
    if (c >= kPlain) return false;
    next = i + 1 < n ? u8(text[i + 1]) - u32(' ') : kPlain;
    Plain& p = known[c];
    f32 kerning = p.kerning[std::min(next, kPlain)];
    if (kerning == kUnknown) kerning = lookUp(p, face, c, std::min(next, kPlain), line);
    const f32 end = x + ((p.advance + kerning) * size + spacing);
    if (p.kind == Plain::Seen) put(p, i, x, end);
    if (p.kind != Plain::Space) inked = end;
    x = end;
  }
  line.inked = inked, line.end = x;
  return r.width <= 0 || inked <= r.width + 0.01f;
}

static f32 aligned(Align a, f32 left) { return a == Align::Left ? 0 : a == Align::Center ? left * 0.5f : left; }

bool Glyphs::Body::placePlainLine(const TextRequest& r, TextLayout& out) {
  PlainLine line;
  if (!begin(r, line)) return false;
  out.glyphs.resize(r.text.size());
  GlyphQuad* to = out.glyphs.data();
  const u32 color = packed(r.runs[0].color);
  const f32 size = r.runs[0].size;
  if (!eachPlain(r, line, [&](const Plain& p, u32 byte, f32 x, f32 end) {
        Vec2 pen{x, line.baseline};
        *to++ = {{pen + p.place.min * size, pen + p.place.max * size}, p.uv, color, byte, x, end};
      }))
    return false;
  out.complete = line.complete;
  out.glyphs.resize(size_t(to - out.glyphs.data()));
  const f32 left = r.width <= 0 ? 0 : aligned(r.align, r.width - line.inked);
  if (left != 0)
    for (auto& g : out.glyphs) g.place.min.x += left, g.place.max.x += left, g.left += left, g.right += left;
  out.lines.push_back({0, u32(r.text.size()), 0, -line.height, left, left + line.inked, left + line.end});
  out.size = {line.inked, line.height};
  return true;
}

Glyphs::Drawn Glyphs::drawLine(const TextRequest& r, const Line& l, QuadBox*& out) {
  for (int attempt = 0; attempt < 3; ++attempt) {
    Body::PlainLine line;
    if (!body_->begin(r, line)) return Drawn::Not;
    const Vec2 scale{l.space.a, l.space.d}, letter = scale * r.runs[0].size;
    const f32 top = l.in.max.y - (l.in.size().y - line.height) * l.middle;
    const Vec2 origin = l.space * Vec2{l.in.min.x, top + line.baseline};
    QuadBox* to = out;
    if (!body_->eachPlain(r, line, [&to, origin, letter, across = scale.x, look = l.look](const Body::Plain& p, u32, f32 x, f32) {
          Vec2 pen{origin.x + across * x, origin.y};
          *to++ = {{pen + p.place.min * letter, pen + p.place.max * letter}, p.uv, look};
        }))
      return Drawn::Not;
    if (line.complete) {
      if (f32 left = aligned(r.align, l.in.size().x - line.inked) * scale.x; left != 0)
        for (QuadBox* q = out; q < to; ++q) q->place.min.x += left, q->place.max.x += left;
      out = to;
      return Drawn::Whole;
    }
    if (!wait) break;
    body_->atlas.finish();
  }
  return Drawn::Later;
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
    if (colorOf != g.run) colorOf = g.run, color = packed(run.color);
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
