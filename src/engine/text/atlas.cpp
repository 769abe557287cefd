#include "engine/text/atlas.h"

#include FT_MODULE_H

GlyphAtlas::GlyphAtlas(FontFiles files) : files_(std::move(files)) {
  texture_.name = "glyphs";
  texture_.width = kWidth;
  setHeight(kMostHeight / 8);  // enough for most languages
}
void GlyphAtlas::setHeight(int height) {
  const f32 scale = f32(texture_.height) / f32(height);
  for (auto& font : glyphs_)
    for (auto& g : font) g.uv.min.y *= scale, g.uv.max.y *= scale;
  texture_.height = height;
  texture_.alpha.resize(size_t(kWidth) * size_t(height));
  texture_.dirty = {0, 0, kWidth, height};
  ++epoch_;
}
GlyphAtlas::~GlyphAtlas() {
  {
    std::lock_guard hold(lock_);
    stop_ = true;
  }
  wake_.notify_all();
  if (worker_.joinable()) worker_.join();
}

const AtlasGlyph& GlyphAtlas::ask(u16 font, u32 glyph) {
  if (font >= glyphs_.size()) glyphs_.resize(font + 1u);
  auto& all = glyphs_[font];
  if (glyph >= all.size()) all.resize(std::max<size_t>(glyph + 1, all.size() * 2));
  all[glyph].state = AtlasGlyph::Asked;
  std::lock_guard hold(lock_);
  if (!worker_.joinable()) worker_ = std::thread([this] { work(); });
  asked_.push_back(u64(font) << 32 | glyph);
  ++open_;
  wake_.notify_one();
  return all[glyph];
}

void GlyphAtlas::work() {
  Fonts fonts(files_);
  std::unique_lock hold(lock_);
  for (;;) {
    wake_.wait(hold, [&] { return stop_ || !asked_.empty(); });
    if (stop_) return;
    Made m;
    m.key = asked_.front();
    asked_.pop_front();
    hold.unlock();
    // First a plain picture, then the field from its pixels: much faster than from the outline.
    u16 font = u16(m.key >> 32);
    FT_Face face = fonts.font(font).face;
    bool there = face && !FT_Load_Glyph(face, u32(m.key), FT_LOAD_NO_HINTING);
    if (there && font % 3 == u16(Face::Display)) {  // its hairlines would fall between the pixels of the field
      constexpr FT_Pos kStronger = 44;              // 64ths of a pixel
      FT_Outline_Embolden(&face->glyph->outline, kStronger);
      FT_Outline_Translate(&face->glyph->outline, -kStronger / 2, -kStronger / 2);
    }
    if (there && !FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) && face->glyph->bitmap.width > 0 &&
        !FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF)) {
      FT_GlyphSlot g = face->glyph;
      m.width = int(g->bitmap.width);
      m.height = int(g->bitmap.rows);
      m.left = g->bitmap_left;
      m.top = g->bitmap_top;
      for (int y = 0; y < m.height; ++y)
        m.field.insert(m.field.end(), g->bitmap.buffer + y * g->bitmap.pitch, g->bitmap.buffer + y * g->bitmap.pitch + m.width);
    }
    hold.lock();
    made_.push_back(std::move(m));
    --open_;
    done_.notify_all();
  }
}

void GlyphAtlas::finish() {
  {
    std::unique_lock hold(lock_);
    done_.wait(hold, [&] { return open_ == 0; });
  }
  takeResults();
}

void GlyphAtlas::takeResults() {
  std::vector<Made> now;
  {
    std::lock_guard hold(lock_);
    now.swap(made_);
  }
  if (now.empty()) return;
  for (auto& m : now) put(m);
  ++generation_;
  ++texture_.version;
}

void GlyphAtlas::put(Made& m) {
  size_t font = m.key >> 32, glyph = u32(m.key);
  if (font >= glyphs_.size() || glyph >= glyphs_[font].size()) return;  // asked before the atlas began anew
  AtlasGlyph& g = glyphs_[font][glyph];
  if (m.field.empty()) {
    g.state = AtlasGlyph::Blank;
    return;
  }
  if (x_ + m.width + 1 > kWidth) x_ = 1, y_ += rowHeight_ + 1, rowHeight_ = 0;
  const int height = texture_.height;
  if (y_ + m.height + 1 > height && height < kMostHeight) return setHeight(height * 2), put(m);
  if (y_ + m.height + 1 > height) {  // full: whatever is still shown asks again
    glyphs_.clear();
    std::fill(texture_.alpha.begin(), texture_.alpha.end(), u8(0));
    texture_.dirty = {0, 0, kWidth, height};
    x_ = y_ = 1, rowHeight_ = 0;
    ++epoch_;
    return;
  }
  for (int y = 0; y < m.height; ++y)
    std::copy_n(m.field.data() + y * m.width, m.width, texture_.alpha.data() + size_t(y_ + y) * kWidth + size_t(x_));
  texture_.touch(x_, y_, m.width, m.height);
  g.uv = {{f32(x_) / kWidth, f32(y_) / f32(height)}, {f32(x_ + m.width) / kWidth, f32(y_ + m.height) / f32(height)}};
  constexpr f32 unit = 1.f / Fonts::kPixels;
  g.place = {{f32(m.left) * unit, f32(m.top - m.height) * unit}, {f32(m.left + m.width) * unit, f32(m.top) * unit}};
  g.state = AtlasGlyph::Ready;
  x_ += m.width + 1;
  rowHeight_ = std::max(rowHeight_, m.height);
}
