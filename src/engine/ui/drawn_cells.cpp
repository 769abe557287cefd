#include "engine/ui/drawn_cells.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"

static constexpr f32 kCell = 16;    // units
static constexpr u64 kPause = 8;    // frames from one look to the next
static constexpr u8 kFaint = 40;    // alpha: less than that hides nothing
static constexpr f32 kVeil = 0.6f;  // of the display's width and height

DrawnCells::DrawnCells() {
  the<Canvases>();  // has drawn by then
  the<Frame>().at(Moment::Layout).on(this, [this] {
    if (cells_.empty() || Time::frame() % kPause == 0) refresh();
  });
}
void DrawnCells::refresh() {
  const Vec2 size = the<Canvases>().size();
  columns_ = i32(std::ceil(size.x / kCell)), rows_ = i32(std::ceil(size.y / kCell));
  cells_.assign(size_t(columns_) * size_t(rows_), 0);
  for (auto& item : the<Canvases>().items()) {
    const QuadList& list = *item.quads;
    for (u32 b = item.firstBatch; b < item.firstBatch + item.batchCount; ++b) {
      const QuadBatch& batch = list.batches[b];
      const Vec2 least = batch.clip.min, most{std::max(least.x, batch.clip.max.x), std::max(least.y, batch.clip.max.y)};
      auto hide = [&](std::initializer_list<Vec2> corners, u32 color) {
        Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (Vec2 c : corners) {
          const Vec2 p = item.toCanvas * Vec2{std::clamp(c.x, least.x, most.x), std::clamp(c.y, least.y, most.y)};
          low = {std::min(low.x, p.x), std::min(low.y, p.y)}, high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
        const bool isVeil = high.x - low.x > size.x * kVeil && high.y - low.y > size.y * kVeil;
        if (u8(color >> 24) >= kFaint && !isVeil) mark(low, high);
      };
      for (u32 i = batch.firstBox; i < batch.firstBox + batch.boxCount; ++i)
        hide({list.boxes[i].place.min, list.boxes[i].place.max}, list.boxes[i].look.color);
      for (u32 i = batch.firstIndex; i + 2 < batch.firstIndex + batch.indexCount; i += 3) {
        auto corner = [&](u32 k) -> const QuadVertex& { return list.vertices[list.indices[i + k]]; };
        const u32 color = std::max({corner(0).color, corner(1).color, corner(2).color});  // alpha is its highest byte
        hide({corner(0).position, corner(1).position, corner(2).position}, color);
      }
    }
  }
}
void DrawnCells::mark(Vec2 low, Vec2 high) {
  const i32 left = std::max(i32(std::floor(low.x / kCell)), 0), right = std::min(i32(std::ceil(high.x / kCell)), columns_);
  const i32 bottom = std::max(i32(std::floor(low.y / kCell)), 0), top = std::min(i32(std::ceil(high.y / kCell)), rows_);
  for (i32 y = bottom; y < top && left < right; ++y) std::fill_n(cells_.begin() + y * columns_ + left, right - left, u8(1));
}
bool DrawnCells::any(const Box2& b) const {
  auto cell = [](f32 v, i32 count) { return std::clamp(i32(std::floor(v / kCell)), 0, std::max(count - 1, 0)); };
  if (cells_.empty() || b.max.x <= 0 || b.max.y <= 0 || b.min.x >= f32(columns_) * kCell || b.min.y >= f32(rows_) * kCell)
    return false;
  const i32 left = cell(b.min.x, columns_), right = cell(b.max.x, columns_);
  for (i32 y = cell(b.min.y, rows_); y <= cell(b.max.y, rows_); ++y) {
    auto row = cells_.begin() + y * columns_;
    if (std::any_of(row + left, row + right + 1, [](u8 c) { return c; })) return true;
  }
  return false;
}
