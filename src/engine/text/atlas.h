// The glyph atlas: distance fields of whatever texts have asked for, made on a worker thread.
#pragma once
#include "engine/render/sprite.h"
#include "engine/text/fonts.h"

struct AtlasGlyph {
  enum State : u8 { Unknown, Asked, Ready, Blank } state = Unknown;
  Box2 uv;     // y down
  Box2 place;  // at size 1 around the pen, y up, with the room of the field
};

class GlyphAtlas {
 public:
  // Pixels; the field reaches so far. With this height 5,000 Chinese letters have room, as many as a busy server needs.
  static constexpr int kWidth = 4096, kMostHeight = 4096, kSpread = 6;
  explicit GlyphAtlas(FontFiles);
  ~GlyphAtlas();

  // Asked until the worker has made it; then generation() grows.
  const AtlasGlyph& glyph(u16 font, u32 glyph) {
    if (font < glyphs_.size() && glyph < glyphs_[font].size() && glyphs_[font][glyph].state != AtlasGlyph::Unknown)
      return glyphs_[font][glyph];
    return ask(font, glyph);
  }
  void finish();  // waits for all that was asked
  u32 generation() const { return generation_; }
  u32 epoch() const { return epoch_; }  // grows when glyphs have moved: all layouts are void
  Texture& texture() { return texture_; }
  void takeResults();

 private:
  struct Made {
    u64 key;
    int width = 0, height = 0, left = 0, top = 0;
    std::vector<u8> field;
  };
  const AtlasGlyph& ask(u16 font, u32 glyph);
  void work();
  void put(Made&);
  void setHeight(int);
  Texture texture_;
  std::vector<std::vector<AtlasGlyph>> glyphs_;  // by font and glyph
  int x_ = 1, y_ = 1, rowHeight_ = 0;
  u32 generation_ = 1, epoch_ = 1;

  const FontFiles files_;
  std::mutex lock_;
  std::condition_variable wake_, done_;
  std::deque<u64> asked_;
  std::vector<Made> made_;
  size_t open_ = 0;  // asked, and not yet in made_
  bool stop_ = false;
  std::thread worker_;
};
