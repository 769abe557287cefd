#include "engine/render/mesh.h"

#include "engine/bundle/contents.h"
#include "engine/core/client.h"
#include "engine/core/log.h"

void Mesh::findMaterials() {
  for (auto& part : data.parts) {
    Material* m = Material::find(part.material);
    if (!m && !part.material.empty()) log(Log::Warning, "a mesh: no material \"", part.material, "\"");
    if (!m) m = Material::plain(data.skinned ? "Unit" : "Lit");
    materials_.push_back(m);
  }
}
std::unique_ptr<Mesh> Mesh::of(MeshData d) {
  auto m = std::make_unique<Mesh>();
  m->data = std::move(d);
  m->findMaterials();
  return m;
}

const MeshData& Mesh::whole() {
  if (data.vertices.empty() && read) data = read();
  return data;
}
void Mesh::isOnCard() {
  if (read) data.vertices = decltype(data.vertices)(), data.indices = decltype(data.indices)();  // frees them
}

namespace {
struct BasicMeshes {  // the<BasicMeshes>()
  std::unique_ptr<Mesh> quad = make(false), floor = make(true);
  static std::unique_ptr<Mesh> make(bool lies) {
    MeshData d;
    for (auto [x, y] : {std::pair(-0.5f, -0.5f), {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}}) {
      Vertex v;
      v.position = lies ? Vec3{x, 0, y} : Vec3{x, y, 0};
      if (!lies) v.normal[1] = 0, v.normal[2] = -127;
      v.surface[0] = 0;  // effects: nothing is covered
      v.uv[0] = x + 0.5f;
      v.uv[1] = 0.5f - y;
      d.vertices.push_back(v);
    }
    d.indices = {0, 1, 2, 0, 2, 3};
    d.parts = {{"Effect", 0, 6}};
    d.measure();
    return Mesh::of(std::move(d));
  }
};
const AssetMaker meshes{EntryType::Mesh, [](const Bundle::Entry& e, Contents& c) -> std::unique_ptr<Asset> {
                          auto m = Mesh::of(readMesh(e.bytes));
                          m->read = [&c, name = e.name] {
                            return readMesh(Bundle::unpack(*c.bundle().peek(name, EntryType::Mesh)));
                          };
                          return m;
                        }};
}  // namespace

Mesh* Mesh::find(sv n) {
  if (n == "quad") return the<BasicMeshes>().quad.get();
  if (n == "floor") return the<BasicMeshes>().floor.get();
  return static_cast<Mesh*>(findAsset(n, EntryType::Mesh));
}
