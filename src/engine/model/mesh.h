// Meshes as generators write them and the renderer takes them. Left-handed; triangles clockwise seen from the front.
#pragma once
#include "engine/core/math.h"

struct Vertex {  // 40 bytes, as it goes to the graphics card
  Vec3 position;
  i8 normal[4] = {0, 127, 0, 0};       // the last one: 1 to 16, layer of the detail texture; 0: none
  u8 color[4] = {255, 255, 255, 255};  // sRGB, alpha
  u8 surface[4] = {255, 0, 0, 0};      // baked shade (255 open), gloss, glow, wind: how far it sways
  f32 uv[2] = {0, 0};
  u8 bones[2] = {0, 0};
  u8 weights[2] = {255, 0};
  u8 lamps[4] = {0, 0, 0, 0};  // static meshes: baked light of all lamps, linear, a quarter of its strength; last unused
};
static_assert(sizeof(Vertex) == 40);

struct MeshPart {  // what one material draws
  std::string material;
  u32 firstIndex = 0, indexCount = 0;
};

struct MeshData {
  std::vector<Vertex> vertices;
  std::vector<u32> indices;
  std::vector<MeshPart> parts;  // at most 64, within the indices
  Box3 bounds;
  bool skinned = false;
  bool oneSided = false;  // triangles are seen from their front only: half the work. addBackSides makes it so

  void measure();  // bounds from the vertices; skinned ones need room for their clips: set them by hand
};

void addBackSides(MeshData&);  // a second triangle where capes, leaves and the like can be seen from behind; by generators, last

Bytes write(const MeshData&);
MeshData readMesh(std::span<const u8>);  // throws on anything out of range; bounds and indices can be trusted afterwards
