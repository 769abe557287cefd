#include "engine/ui/text.h"

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/text/shape.h"
#include "engine/ui/canvas.h"

COMPONENT(Text, Graphic, text, textId, style, fontSize, plain, align, middle, overflow, spacing, outline, outlineColor)

void Tokens::read(sv text, sv file) {
  int line = 0;
  for (size_t at = 0; at < text.size();) {
    size_t end = std::min(text.find('\n', at), text.size());
    auto words = split(text.substr(at, end - at), ' ');
    at = end + 1;
    ++line;
    if (words.empty() || words[0].starts_with("//")) continue;
    TextStyle style;
    Color color;
    if (words.size() == 5 && words[0] == "style" && parse(words[2], style.face) && parse(words[3], style.size) &&
        parse(words[4], style.lineHeight))
      styles[std::string(words[1])] = style;
    else if (words.size() == 3 && words[0] == "color" && parse(words[2], color)) colors[std::string(words[1])] = color;
    else log(Log::Error, file, ":", line, ": neither a style nor a colour");
  }
}
[[maybe_unused]] static const bool names = (setColorNames([](sv name, Color& c) {
                                              if (!Client::exists()) return false;
                                              auto& all = the<Tokens>().colors;
                                              auto i = all.find(name);
                                              if (i != all.end()) c = i->second;
                                              return i != all.end();
                                            }),
                                            true);

void Text::set(std::string s) {
  const bool isSame = textId == 0 && s == shown();
  words_ = {};
  text = std::move(s);
  if (isSame) return;
  textId = 0;
  key_ = {};
  natural_ = {-1, -1};
  if (rect()) rect()->relayout();
}
void Text::write(std::function<std::string()> words) {
  set(words());
  words_ = std::move(words);
  fromSource_ = text;
  sourceSeen_ = the<TextSource>().version;
}
void Text::setId(i32 id) {
  words_ = {};
  if (id == textId) return;
  textId = id;
  sourceSeen_ = ~0u;
  key_ = {};
  natural_ = {-1, -1};
  if (rect()) rect()->relayout();
}
void Text::setFontSize(f32 size) {
  if (size == fontSize) return;
  fontSize = size;
  natural_ = {-1, -1};
  if (rect()) rect()->relayout();
}
const std::string& Text::shown() const {
  if (!textId && !words_) return text;
  auto& source = the<TextSource>();
  if (sourceSeen_ != source.version) {
    sourceSeen_ = source.version;
    fromSource_ = words_ ? words_() : source.find ? source.find(textId) : str("#", textId);
    natural_ = {-1, -1};
  }
  return fromSource_;
}

const TextStyle& Text::row() const {
  static const TextStyle usual;
  if (row_ && row_->first == style) return row_->second;
  auto& styles = the<Tokens>().styles;
  auto i = styles.find(style);
  row_ = i == styles.end() ? nullptr : &*i;
  return row_ ? row_->second : usual;
}
f32 Text::shownSize() const { return fontSize > 0 ? fontSize : row().size; }

// As much of it as fits into one line, then "…".
static void cutToLine(RichText& rich, TextRequest request, TextLayout& out) {
  const RichText all = rich;
  const f32 room = std::exchange(request.width, 0.f);
  auto first = [&](size_t bytes) {
    while (bytes > 0 && (u8(all.plain[bytes]) & 0xC0) == 0x80) --bytes;
    while (bytes > 0 && all.plain[bytes - 1] == ' ') --bytes;
    rich = all;
    rich.plain.replace(bytes, rich.plain.npos, "\u2026");
    while (rich.runs.size() > 1 && rich.runs.back().from >= bytes) rich.runs.pop_back();
    rich.runs.back().to = u32(rich.plain.size());
    request.text = rich.plain, request.runs = rich.runs;
    the<Glyphs>().layout(request, out);
    return out.size.x <= room;
  };
  size_t fits = 0;
  for (size_t tooMany = all.plain.size(); tooMany - fits > 1;) {
    size_t middle = (fits + tooMany) / 2;
    (first(middle) ? fits : tooMany) = middle;
  }
  first(fits);
  request.width = room;  // for its alignment
  the<Glyphs>().layout(request, out);
}

void Text::arrange(f32 width, TextLayout& out, Key& key) const {
  auto& source = the<TextSource>();
  const std::string& all = shown();
  Key wanted{width, shownSize() * shrunk_, the<Canvases>().pixelsPerUnit(), 0, the<Glyphs>().epoch(), source.version};
  wanted.glyphs = out.complete ? 0 : the<Glyphs>().generation();
  if (wanted == key) return;
  const TextStyle& s = row();
  TextRun base{0, u32(all.size()), {1, 1, 1, 1}, wanted.size, 0, s.face};
  thread_local RichText rich;
  if (plain) {
    rich.plain = all;
    rich.runs.assign(1, base);
  } else {
    parseRichText(all, base, width, rich);
  }
  if (overflow == Overflow::Ellipsis) std::replace(rich.plain.begin(), rich.plain.end(), '\n', ' ');
  TextRequest request{rich.plain, rich.runs,   overflow == Overflow::Free ? 0 : std::max(width, 1.f), 0, spacing,
                      align,      wanted.scale};
  if (s.lineHeight > 0) request.lineHeight = s.lineHeight * wanted.size / s.size;
  the<Glyphs>().layout(request, out);
  if (overflow == Overflow::Ellipsis && out.lines.size() > 1) cutToLine(rich, request, out);
  key = wanted;
  if (!out.complete) key.glyphs = the<Glyphs>().generation();
}

// A line that ends between two letters; scripts without spaces may do so.
static bool endsInWord(sv text, const TextLayout& l) {
  auto isLetter = [&](size_t at) {
    while (at > 0 && (u8(text[at]) & 0xC0) == 0x80) --at;
    u32 next = u32(at), c = nextCharacter(text, next);
    return c < 0x80 ? (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z') : c >= 0xC0 && c < 0x530;
  };
  return std::ranges::any_of(l.lines, [&](auto& line) {
    return line.to > line.from && line.to < text.size() && isLetter(line.to - 1) && isLetter(line.to);
  });
}

const TextLayout& Text::layout() const { return layoutIn(rect() ? rect()->extent() : Vec2()); }
const TextLayout& Text::layoutIn(Vec2 room) const {
  const bool isEnough = shrunkIn_ == room.y || (shrunkIn_ > room.y && layout_.size.y <= room.y + 0.5f);
  bool fitted = key_ != Key() && key_.width == room.x && key_.source == the<TextSource>().version && isEnough;
  if (overflow == Overflow::Shrink && !fitted) {
    shrunkIn_ = room.y;
    thread_local RichText rich;
    if (plain) rich.plain = shown();
    else parseRichText(shown(), {}, room.x, rich);
    for (shrunk_ = 1; shrunk_ > 0.5f; shrunk_ *= 0.92f) {
      arrange(room.x, layout_, key_);
      if (layout_.size.x <= room.x + 0.5f && layout_.size.y <= room.y + 0.5f && !endsInWord(rich.plain, layout_)) break;
    }
  }
  arrange(room.x, layout_, key_);
  return layout_;
}
Vec2 Text::measured() const { return layout().size; }
bool Text::cutsWord() const {
  const TextLayout& l = layout();
  RichText rich;
  if (plain) rich.plain = shown();
  else parseRichText(shown(), {}, key_.width, rich);
  return overflow != Overflow::Ellipsis && endsInWord(rich.plain, l);
}

f32 Text::preferredWidth(const Rect&) {
  shown();  // in another language it may have another width
  if (natural_.x < 0) {
    TextLayout one;
    Key key;
    f32 shrunk = std::exchange(shrunk_, 1.f);
    arrange(1e6f, one, key);
    shrunk_ = shrunk;
    natural_ = one.size;
  }
  return std::ceil(natural_.x);
}
f32 Text::preferredHeight(const Rect& r, f32) {  // a longer text, which had to shrink, may have left it too low
  return std::ceil(layoutIn({r.extent().x, std::max(r.extent().y, r.ownSize().y)}).size.y);
}

// The layout's own width is that of the element unless it runs free.
Vec2 Text::originIn(const Rect& r, const TextLayout& l) const {
  Box2 b = r.box();
  Vec2 left = b.size() - l.size;
  f32 x = overflow != Overflow::Free || align == Align::Left ? 0 : align == Align::Center ? left.x / 2 : left.x;
  return {b.min.x + x, b.max.y - left.y * middle};
}
Vec2 Text::origin() const { return rect() ? originIn(*rect(), layout()) : Vec2(); }

void Text::paint(Painter& p, const Rect& r) {
  const Color all = color * p.tint;
  const u32 own = packed(all);
  if (outline <= 0 && paintLine(p, r, own)) return;
  const TextLayout& l = layout();
  if (!l.complete) {
    p.incomplete = true;
    return;
  }
  const f32 spread = the<Glyphs>().spread() * shownSize() * shrunk_;
  const Affine2 space = p.boxSpace();
  const Vec2 scale{space.a, space.d}, origin = space * originIn(r, l);
  QuadBox* to = p.boxes(l.glyphs.size() * (outline > 0 ? 2 : 1));
  const QuadBox* first = to;
  auto draw = [&](const QuadLook& look) {
    for (auto& g : l.glyphs) {
      *to = {{origin + scale * g.place.min, origin + scale * g.place.max}, g.uv, look};
      if (look.color && g.color != ~0u) to->look.color = packed(all * colorOf(__builtin_bswap32(g.color)));
      ++to;
    }
  };
  if (outline > 0)  // below all letters, or it would cover their neighbours
    draw({0, packed(outlineColor.withAlpha(outlineColor.a * all.a)), QuadVertex::Glyph,
          saturate<u8>(outline / std::max(spread, 1e-3f) * 64), 0, 0});
  draw({own, 0, QuadVertex::Glyph, 0, 0, 0});
  p.drawBoxes(size_t(to - first), nullptr);
}

// Without a layout, as most texts are drawn. What broke will mostly break again.
bool Text::paintLine(Painter& p, const Rect& r, u32 own) const {
  const std::string& all = shown();
  if (overflow == Overflow::Shrink || layout_.lines.size() > 1 || (!plain && all.find('<') != all.npos)) return false;
  const TextStyle& s = row();
  const Box2 in = r.box();
  const TextRun run{0, u32(all.size()), {}, fontSize > 0 ? fontSize : s.size, 0, s.face};
  TextRequest request{all, {&run, 1}, overflow == Overflow::Free ? 0 : std::max(in.size().x, 1.f), 0, spacing, align};
  if (s.lineHeight > 0) request.lineHeight = s.lineHeight * run.size / s.size;
  QuadBox *to = p.boxes(all.size()), *first = to;
  auto drawn = the<Glyphs>().drawLine(request, {in, middle, p.boxSpace(), {own, 0, QuadVertex::Glyph, 0, 0, 0}}, to);
  p.drawBoxes(size_t(to - first), nullptr);
  p.incomplete |= drawn == Glyphs::Drawn::Later;
  return drawn != Glyphs::Drawn::Not;
}
