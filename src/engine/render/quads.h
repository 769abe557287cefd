// What the canvas hands to the renderer each frame: triangles in units of their canvas (y up), in drawing order.
// Sprites, plain colour and text share one shader, so that a window is one or two batches: each vertex says what it is.
// What stands upright, as nearly all does, is a box each, drawn in instances; the rest are triangles.
#pragma once
#include "engine/core/math.h"
#include "engine/core/thing.h"

struct Texture;
struct Material;

inline u32 packed(Color c) { return __builtin_bswap32(c.rgba()); }  // for the colours of vertices

struct QuadVertex {                         // 28 bytes
  enum Mode : u8 { Sprite, Plain, Glyph };  // texture of the batch; no texture; glyph atlas (distance field)
  Vec2 position;
  Vec2 uv;          // y down
  u32 color = ~0u;  // bytes r, g, b, a in memory order
  u32 edge = 0;     // Glyph: colour of the outline; others below a material: place in the image, x and y up to 255
  Mode mode = Plain;
  u8 edgeWidth = 0;  // Glyph: outline in 1/64 of the field's spread
  u8 gray = 0;       // Sprite: 0 own colours, 255 grey
  u8 spare = 0;
};
static_assert(sizeof(QuadVertex) == 28);

struct QuadLook {  // as in QuadVertex
  u32 color, edge;
  QuadVertex::Mode mode;
  u8 edgeWidth, gray, spare;
};
struct QuadBox {  // 44 bytes
  Box2 place;     // a minimum above the maximum mirrors it
  Box2 uv;        // y down
  QuadLook look;
};
static_assert(sizeof(QuadBox) == 44);

struct QuadBatch {                          // of boxes or of triangles
  Ref<Texture> texture;                     // for mode Sprite; none when the batch has no sprites
  Ref<Material> material;                   // none: the interface shader
  Box2 clip{{-1e9f, -1e9f}, {1e9f, 1e9f}};  // in the same units as the vertices
  u32 firstIndex = 0, indexCount = 0, firstBox = 0, boxCount = 0;
  bool empty() const { return !indexCount && !boxCount; }
};

template <class T>
struct Unfilled : std::allocator<T> {  // what resize() adds to a vector is to be written by whoever asked for it
  template <class U>
  struct rebind {
    using other = Unfilled<U>;
  };
  template <class U, class... Values>
  void construct(U* at, Values&&... values) {
    if constexpr (sizeof...(Values) > 0) std::construct_at(at, std::forward<Values>(values)...);
  }
};

struct QuadList {
  std::vector<QuadBox, Unfilled<QuadBox>> boxes;
  std::vector<QuadVertex> vertices;
  std::vector<u32> indices;
  std::vector<QuadBatch> batches;
  u32 version = 0;  // another one after every change, never used twice: the renderer keeps unchanged lists on the card
  void clear() {
    static u32 next = 0;
    boxes.clear(), vertices.clear(), indices.clear(), batches.clear(), version = ++next;
  }
};

struct Affine2 {  // (x, y) -> (a x + c y + tx, b x + d y + ty)
  f32 a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  Affine2 operator*(const Affine2& o) const {
    return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
            b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
  }
  Affine2 inverse() const {
    f32 det = a * d - b * c;
    if (!(std::abs(det) > 1e-20f)) return {0, 0, 0, 0, 0, 0};
    f32 i = 1 / det;
    return {d * i, -b * i, -c * i, a * i, (c * ty - d * tx) * i, (b * tx - a * ty) * i};
  }
  bool operator==(const Affine2&) const = default;
};
