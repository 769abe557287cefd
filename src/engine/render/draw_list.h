// What one camera draws in one frame. Renderers put in meshes, and quads whose corners they fill in; it is sorted and drawn
// in as few pieces as possible. Kept from frame to frame for its memory.
#pragma once
#include "engine/render/light.h"
#include "engine/render/mesh.h"
#include "engine/render/quads.h"

struct PoseSource;
struct Renderer;

struct WorldVertex {  // of a quad in the world, 32 bytes; read by the same shaders as QuadVertex
  Vec3 position;
  Vec2 uv;          // y down
  u32 color = ~0u;  // bytes r, g, b, a in memory order
  u32 edge = 0;     // glyphs: colour of the outline
  QuadVertex::Mode mode = QuadVertex::Sprite;
  u8 edgeWidth = 0;  // glyphs: in 1/64 of the field's spread
  u8 cover = 0;      // effects: 0 adds to what is behind, 255 covers it. Sprites: 255 grey
  u8 strength = 64;  // effects: 64 as the colour says, up to four times as bright

  static constexpr f32 kMostDot = 31;  // pixels
  void setDot(f32 pixels, Vec2 ofTexture);
};
static_assert(sizeof(WorldVertex) == 32);

struct View {  // how a camera looks at the world
  Vec3 eye, right, up, forward;
  Mat4 toClip;
  f32 unitsPerPixel = 0;  // at 1 unit before the eye; for orthographic ones everywhere
  bool orthographic = false;
  std::array<Vec4, 6> planes;

  void setPlanes();
  f32 pixelAt(Vec3) const;  // units that a pixel covers there
  bool sees(const Box3&) const;
};

struct Instance {  // of a mesh; rows of its placement, light of near lamps, see content/shaders/points.glsl
  Vec4 rows[3], lamps, lampsFrom;
};

class DrawList {
 public:
  View view;

  void clear();
  // A mesh as an instance. Its bones: none, or the row that bones() gave.
  // value: of the object alone, for shaders that do not want near lamps.
  void mesh(const Renderer&, Mesh&, size_t part, const Material&, const Mat4& place, i32 bones = -1, Vec4 value = {});
  i32 bones(const PoseSource&,
            std::span<const u8> order);  // order: which bone of the pose moves each of the mesh's; none: the same
  // Room for quads, four corners each, clockwise from the upper left. Valid until the next call.
  std::span<WorldVertex> quads(const Renderer&, const Material&, Texture*, size_t count, Vec3 middle);
  // The same for small upright squares that face the camera, one vertex each: it says where the middle is, which corner of the
  // texture is the upper left, and setDot() the rest. They leave the picture with their middle.
  std::span<WorldVertex> dots(const Renderer&, const Material&, Texture*, size_t count, Vec3 middle);
  static bool takesDots(const Material&);

 private:
  friend class WorldDrawing;
  struct Item {
    u64 key;  // order of drawing
    const Material* material;
    Mesh* mesh;        // none: quads
    Texture* texture;  // of quads
    u32 first, count;  // instance and part, or vertex and how many quads or dots
    bool skinned, dots = false;
    bool joins(const Item& o) const {
      return mesh == o.mesh && texture == o.texture && skinned == o.skinned && dots == o.dots && (!mesh || count == o.count) &&
             (material == o.material || material->look() == o.material->look());
    }
  };
  std::span<WorldVertex> vertices(const Renderer&, const Material&, Texture*, size_t count, Vec3 middle, bool dots);
  u64 blendedKey(const Renderer&, const Material&, Vec3 middle) const;
  std::vector<Item> solid_, blended_;
  std::vector<Instance> instances_;
  std::vector<WorldVertex> vertices_;
  std::vector<Vec4> poses_;  // three a bone, kBones * 3 a row
  std::vector<std::pair<const PoseSource*, i32>> poseRows_;
  static constexpr size_t kBones = 64;
};
