// Shows what was made with the game's own renderer, without a display.
#pragma once
#include "engine/bundle/contents.h"
#include "engine/core/client.h"
#include "engine/core/scene.h"
#include "engine/model/pose.h"
#include "engine/model/skeleton.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/template/template.h"

struct Posed : PoseSource {
  std::vector<Mat4> world, skin;  // of the bones in the figure's space; from the bind pose
  std::span<const Mat4> bones() const override { return skin; }
};

struct Actor {
  std::vector<std::string> parts;  // meshes
  std::string skeleton, clip;      // no clip: the bind pose
  f32 part = 0;                    // of the clip, 0 to 1
  Vec3 at{};
  f32 yaw = 0, size = 1;
  std::string right{}, left{};  // meshes in the hands
};

class Stage {
 public:
  inline static const Color kHaze = colorOf(0x7F8A96FF);
  Color background = kHaze;
  explicit Stage(const std::filesystem::path& made);
  std::shared_ptr<Bundle> bundle(sv name) const;
  const Bundle::Entry& entry(sv name, EntryType) const;  // throws when it was not made

  SceneObject* show(sv mesh, Vec3 at = {}, f32 yaw = 0, f32 size = 1);
  SceneObject* show(MeshData, Vec3 at);
  SceneObject* show(Template&);
  SceneObject* show(const Actor&);
  void floor(Color);
  Picture draw(Vec3 eye, Vec3 at, f32 fieldOfView, i32 width, i32 height);  // then everything goes
  void light(Vec3 toSun);                                                   // a neutral one, in place of the map's

 private:
  SceneObject* object(Vec3 at, f32 yaw, f32 size, SceneObject* parent = nullptr);
  Client client_;
  std::vector<std::shared_ptr<Bundle>> bundles_;
  std::vector<std::unique_ptr<Mesh>> own_;
  std::vector<Ref<SceneObject>> shown_;
};
std::vector<std::string> tradeParts(i32 trade);

struct Sheet : Picture {  // many pictures in one
  Sheet(i32 columns, i32 rows, i32 cellWidth, i32 cellHeight);
  void put(i32 column, i32 row, const Picture&);
  i32 cellWidth, cellHeight;
};
void save(const std::filesystem::path&, const Picture&);
