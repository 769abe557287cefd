#include "engine/physics/collider.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>

#include "engine/core/client.h"
#include "engine/render/ground_height.h"
#include "engine/render/mesh.h"

COMPONENT(Collider, Component, center, onClick)
COMPONENT(BoxCollider, Collider, size)
COMPONENT(SphereCollider, Collider, radius)
COMPONENT(CapsuleCollider, Collider, radius, height)
COMPONENT(MeshCollider, Collider, mesh)
COMPONENT(TerrainCollider, Collider, size)

static btVector3 vector(Vec3 v) { return {v.x, v.y, v.z}; }

std::shared_ptr<btCollisionShape> BoxCollider::shape() const { return std::make_shared<btBoxShape>(vector(size * 0.5f)); }
std::shared_ptr<btCollisionShape> SphereCollider::shape() const { return std::make_shared<btSphereShape>(radius); }
std::shared_ptr<btCollisionShape> CapsuleCollider::shape() const {
  return std::make_shared<btCapsuleShape>(radius, std::max(0.f, height - 2 * radius));
}

namespace {
struct Triangles {  // a copy: the mesh may go before the collider does
  std::vector<Vec3> points;
  std::vector<u32> indices;
  btTriangleIndexVertexArray view;
  std::unique_ptr<btBvhTriangleMeshShape> shape;
};
}  // namespace
std::shared_ptr<btCollisionShape> MeshCollider::shape() const {
  if (!mesh || mesh->whole().indices.empty()) return {};
  auto t = std::make_shared<Triangles>();
  for (auto& v : mesh->data.vertices) t->points.push_back(v.position);
  t->indices = mesh->data.indices;
  btIndexedMesh part;
  part.m_numTriangles = int(t->indices.size() / 3);
  part.m_triangleIndexBase = reinterpret_cast<const u8*>(t->indices.data());
  part.m_triangleIndexStride = 3 * sizeof(u32);
  part.m_numVertices = int(t->points.size());
  part.m_vertexBase = reinterpret_cast<const u8*>(t->points.data());
  part.m_vertexStride = sizeof(Vec3);
  part.m_vertexType = PHY_FLOAT;
  t->view.addIndexedMesh(part, PHY_INTEGER);
  t->shape = std::make_unique<btBvhTriangleMeshShape>(&t->view, true);
  return {t, t->shape.get()};
}

std::optional<RayHit> TerrainCollider::meetSurface(const Ray& ray, f32 far) const {
  Vec3 corner = object->position() + center;
  auto& ground = the<GroundHeight>().at;
  f32 from = 0, to = far;  // what part of the ray is over the rectangle
  auto clip = [&](f32 start, f32 way, f32 low, f32 high) {
    if (std::abs(way) < 1e-6f) {
      if (start < low || start > high) to = -1;
      return;
    }
    f32 a = (low - start) / way, b = (high - start) / way;
    from = std::max(from, std::min(a, b));
    to = std::min(to, std::max(a, b));
  };
  clip(ray.from.x, ray.way.x, corner.x, corner.x + size.x);
  clip(ray.from.z, ray.way.z, corner.z, corner.z + size.y);
  auto above = [&](f32 t) {
    Vec3 p = ray.from + ray.way * t;
    return p.y - ground(p.x, p.z);
  };
  if (!(from <= to) || above(from) < 0) return {};

  f32 along = length(Vec2{ray.way.x, ray.way.z});
  f32 step = along * (to - from) < 0.5f ? to - from : 0.5f / along;  // half a tile: nothing in between is lower than both ends
  f32 over = from, under = from;
  while (under < to && above(under) >= 0) {
    over = under;
    under = std::min(to, under + std::max(step, 1e-3f));
  }
  if (above(under) >= 0) return {};
  for (int i = 0; i < 24; ++i) {
    f32 middle = (over + under) / 2;
    (above(middle) >= 0 ? over : under) = middle;
  }
  Vec3 p = ray.from + ray.way * over;
  Vec3 normal{ground(p.x - 0.1f, p.z) - ground(p.x + 0.1f, p.z), 0.2f, ground(p.x, p.z - 0.1f) - ground(p.x, p.z + 0.1f)};
  return RayHit{const_cast<TerrainCollider*>(this), p, normalized(normal), over};
}
