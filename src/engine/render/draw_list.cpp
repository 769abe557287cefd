#include "engine/render/draw_list.h"

#include "engine/core/client.h"
#include "engine/model/pose.h"
#include "engine/render/renderer.h"
#include "engine/render/shaders.h"

void WorldVertex::setDot(f32 pixels, Vec2 ofTexture) {
  edgeWidth = saturate<u8>(pixels * 8 + 0.5f);
  edge = u32(ofTexture.x * 65535 + 0.5f) | u32(ofTexture.y * 65535 + 0.5f) << 16;
}

void View::setPlanes() {
  auto row = [&](int i) {
    return Vec4{toClip.m[size_t(i)], toClip.m[size_t(4 + i)], toClip.m[size_t(8 + i)], toClip.m[size_t(12 + i)]};
  };
  Vec4 w = row(3);
  for (int i = 0; i < 3; ++i)
    for (f32 side : {1.f, -1.f}) {
      Vec4 a = row(i);
      planes[size_t(i * 2 + (side < 0))] = {w.x + a.x * side, w.y + a.y * side, w.z + a.z * side, w.w + a.w * side};
    }
}
f32 View::pixelAt(Vec3 p) const { return unitsPerPixel * (orthographic ? 1 : std::max(std::abs(dot(p - eye, forward)), 1e-6f)); }
bool View::sees(const Box3& b) const {
  for (auto& p : planes)
    if (p.x * (p.x > 0 ? b.max.x : b.min.x) + p.y * (p.y > 0 ? b.max.y : b.min.y) + p.z * (p.z > 0 ? b.max.z : b.min.z) + p.w < 0)
      return false;
  return true;
}

void DrawList::clear() {
  solid_.clear(), blended_.clear(), instances_.clear(), vertices_.clear(), poseRows_.clear(), poses_.clear();
}

u64 DrawList::blendedKey(const Renderer& r, const Material& m, Vec3 middle) const {
  f32 far = std::max(dot(middle - view.eye, view.forward), 0.f);
  u64 rank = u64(std::clamp(m.queue, -2048, 2047) + 2048) << 20 | u64(r.sortLayer() & 15) << 16 |
             u64(std::clamp(r.sortOrder, -32768, 32767) + 32768);
  return rank << 32 | (~std::bit_cast<u32>(far));  // far ones first
}

void DrawList::mesh(const Renderer& r, Mesh& mesh, size_t part, const Material& m, const Mat4& at, i32 bones, Vec4 value) {
  if (!m.shader()) return;
  u32 instance = u32(instances_.size());
  auto row = [&](size_t i) { return Vec4{at.m[i], at.m[4 + i], at.m[8 + i], at.m[12 + i]}; };
  Instance& n = instances_.emplace_back(Instance{{row(0), row(1), row(2)}, {}, value});
  if (m.shader()->unit) {
    NearLamps l = the<Lights>().at(at.offset() + Vec3{0, 1, 0});
    n.lamps = {l.light.x, l.light.y, l.light.z, 0};
    n.lampsFrom = {l.from.x, l.from.y, l.from.z, 0};
  }
  n.lamps.w = f32(std::max(bones, 0));
  Item item{0, &m, &mesh, nullptr, instance, u32(part), bones >= 0};
  if (m.shader()->blend == Shader::Blend::Opaque) {
    item.key = u64(std::clamp(m.queue, -32768, 32767) + 32768) << 48 | (m.look() & 0xFFFFFF) << 24 |
               u64(Slots::of(&mesh) & 0xFFFF) << 8 | (part & 255);
    solid_.push_back(item);
  } else {
    item.key = blendedKey(r, m, at.offset());
    blended_.push_back(item);
  }
}

i32 DrawList::bones(const PoseSource& pose, std::span<const u8> order) {
  if (order.empty())
    for (auto& [known, row] : poseRows_)
      if (known == &pose) return row;
  i32 row = i32(poses_.size() / (kBones * 3));
  if (order.empty()) poseRows_.push_back({&pose, row});
  size_t first = poses_.size();
  poses_.resize(first + kBones * 3);
  auto bones = pose.bones();
  size_t count = std::min(order.empty() ? bones.size() : order.size(), kBones);
  for (size_t i = 0; i < kBones; ++i) {
    size_t from = order.empty() || i >= count ? i : order[i];
    static constexpr std::array<f32, 16> still{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    auto& m = i < count && from < bones.size() ? bones[from].m : still;
    for (size_t r = 0; r < 3; ++r) poses_[first + i * 3 + r] = {m[r], m[4 + r], m[8 + r], m[12 + r]};
  }
  return row;
}

std::span<WorldVertex> DrawList::vertices(const Renderer& r, const Material& m, Texture* texture, size_t count, Vec3 middle,
                                          bool dots) {
  if (!m.shader() || !count) return {};
  size_t first = vertices_.size();
  vertices_.resize(first + count * (dots ? 1 : 4));
  blended_.push_back({blendedKey(r, m, middle), &m, nullptr, texture, u32(first), u32(count), false, dots});
  return std::span(vertices_).subspan(first);
}
std::span<WorldVertex> DrawList::quads(const Renderer& r, const Material& m, Texture* texture, size_t count, Vec3 middle) {
  return vertices(r, m, texture, count, middle, false);
}
std::span<WorldVertex> DrawList::dots(const Renderer& r, const Material& m, Texture* texture, size_t count, Vec3 middle) {
  return vertices(r, m, texture, count, middle, true);
}
bool DrawList::takesDots(const Material& m) { return m.shader() && m.shader()->takes(Points::Dots); }
