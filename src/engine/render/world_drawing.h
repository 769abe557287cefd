// Draws a camera's list: meshes in instances, quads as one stream, the shadow of what stands still kept until the camera
// has gone on. Included by the renderer's own .cpp files only.
#pragma once
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/gpu.h"

class WorldDrawing {  // the<WorldDrawing>(); ends before the<Graphics>()
 public:
  WorldDrawing();
  ~WorldDrawing();
  enum class What { All, World, Above };                   // see Renderer::above
  void draw(const Camera&, bool glows, What = What::All);  // into the current target; glows: its alpha carries the glow

 private:
  struct Buffers {  // of a mesh
    Ref<Mesh> of;
    u32 version = 0, array = 0, vertices = 0, indices = 0;
    void free() const {
      glDeleteVertexArrays(1, &array);
      glDeleteBuffers(1, &vertices);
      glDeleteBuffers(1, &indices);
    }
  };
  void prepare();  // in a new context
  const Buffers& buffers(Mesh&);
  void sweep();
  void upload();
  void drawItems(const std::vector<DrawList::Item>&);
  void drawn(size_t triangles);
  void drawMeshes(const DrawList::Item&, size_t first, size_t count);
  void setFrame(const View&, bool glows, bool aside);
  void updateShadow(const View&);
  void drawShadow(Vec3 middle);

  Gpu& gpu_;
  u32 context_ = 0;
  bool software_;
  size_t pending_ = 0;
  DrawList list_;
  std::vector<Instance> sorted_;
  std::vector<u32> indices_;
  std::unordered_map<Mesh*, Buffers> meshes_;
  u32 instances_ = 0, quadArray_ = 0, quadVertices_ = 0, quadIndices_ = 0;
  u32 poses_ = 0, draws_ = 0;
  size_t poseRows_ = 0;

  u32 shadow_ = 0, shadowFrame_ = 0, shadowChanges_ = ~0u;
  Vec3 shadowMiddle_, shadowSun_;
  Mat4 toShadow_;
};
