#include "kit/output.h"
#include "engine/core/log.h"
#include "engine/model/mesh.h"
#include "engine/model/skeleton.h"
#include <fstream>
#include <glm/gtc/quaternion.hpp>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace art {
namespace {
Vec3 mirrored(vec3 v) { return {-v.x, v.y, v.z}; }
u8 byte(float v) { return u8(std::lround(clamp(v, 0.f, 1.f) * 255)); }
i8 signedByte(float v) { return i8(std::lround(clamp(v, -1.f, 1.f) * 127)); }
float toScreen(float linear) {  // the other way of hex(): the engine's shaders start from sRGB
  float low = 0, high = 1;
  for (int i = 0; i < 14; ++i) {
    float c = (low + high) / 2;
    (c * c * (c * .3f + .7f) < linear ? low : high) = c;
  }
  return high;
}
Vertex vertexOf(const Corner& c) {
  Vertex v;
  v.position = mirrored(c.at);
  v.normal[0] = signedByte(-c.normal.x);
  v.normal[1] = signedByte(c.normal.y);
  v.normal[2] = signedByte(c.normal.z);
  v.normal[3] = i8(c.surface.z);
  for (int i = 0; i < 3; ++i) v.color[i] = byte(toScreen(c.color[i]));
  v.surface[0] = byte(c.open);
  v.surface[1] = byte(c.surface.x);
  v.surface[2] = byte(c.surface.y / 2);  // half: flames are stronger than 1
  v.surface[3] = byte(c.surface.w);
  v.uv[0] = c.uv.x;
  v.uv[1] = c.uv.y;
  v.bones[0] = u8(c.bones.x);
  v.bones[1] = u8(c.bones.y);
  v.weights[0] = byte(c.bones.z);
  v.weights[1] = u8(255 - v.weights[0]);
  for (int i = 0; i < 3; ++i) v.lamps[i] = byte(c.lamps[i] / 4);
  return v;
}
Quat turnOf(const mat4& bone, const mat4& parent) {
  glm::quat q = glm::quat_cast(transpose(mat3(parent)) * mat3(bone));
  return {q.x, -q.y, -q.z, q.w};
}
}  // namespace

Output::Output(std::filesystem::path folder) : _folder(std::move(folder)) { std::filesystem::create_directories(_folder); }
void Output::bundle(const std::string& name) { _list += "bundle " + name + "\n"; }
void Output::add(const std::string& type, const std::string& name, const std::string& ending, std::span<const u8> bytes) {
  std::string file = name + ending;
  std::ofstream out(_folder / file, std::ios::binary);
  out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
  if (!out.flush()) throw std::runtime_error(str("cannot write ", (_folder / file).string()));
  _list += type + " " + name + " " + file + "\n";
}
void Output::mesh(const std::string& name, const Shape& shape, const std::string& material, bool skinned) {
  MeshData m;
  for (auto& c : shape.corners) m.vertices.push_back(vertexOf(c));
  for (size_t i = 0; i + 2 < shape.indices.size(); i += 3)
    m.indices.insert(m.indices.end(), {shape.indices[i], shape.indices[i + 2], shape.indices[i + 1]});
  m.parts = {{material, 0, u32(m.indices.size())}};
  m.skinned = skinned;
  m.measure();
  if (skinned) {  // room for every clip: arms up, lying down, flying
    m.bounds.add({-1.2f, -.2f, -1.4f});
    m.bounds.add({1.2f, 2.4f, 1.4f});
  }
  add("Mesh", name, ".mesh", write(m));
}
void Output::skeleton(const std::string& name, const Skeleton& s) {
  SkeletonData d;
  for (size_t i = 0; i < s.at.size(); ++i) d.bones.push_back({s.name[i], i16(s.parent[i]), mirrored(s.at[i])});
  add("Skeleton", name, ".skeleton", write(d));
}
void Output::clip(const std::string& name, const Movement& m, const Skeleton& s) {
  ClipData c;
  c.name = name;
  c.seconds = m.seconds;
  c.speed = m.speed;
  c.loop = m.loop;
  c.frames = u16(m.frames.size());
  c.bones = u16(s.at.size());
  size_t hips = 1;  // the first below the root carries the body
  for (auto& frame : m.frames) {
    for (size_t b = 0; b < s.at.size(); ++b) c.turns.push_back(turnOf(frame[b], s.parent[b] < 0 ? mat4(1) : frame[size_t(s.parent[b])]));
    c.offsets.push_back(mirrored(vec3(frame[hips][3]) - s.at[hips]));
  }
  for (auto& [mark, at] : m.marks) c.marks.push_back({mark, at * m.seconds});
  add("Clip", name, ".clip", write(c));
}
void Output::picture(const std::string& name, const std::vector<u8>& pixels, int width, int height, int channels) {
  Bytes png;
  stbi_write_png_to_func([](void* out, void* data, int size) {
        auto* p = static_cast<u8*>(data);
        static_cast<Bytes*>(out)->insert(static_cast<Bytes*>(out)->end(), p, p + size);
      }, &png, width, height, channels, pixels.data(), width * channels);
  add("Texture", name, ".png", png);
}
void Output::text(const std::string& type, const std::string& name, const std::string& content) {
  add(type, name, ".txt", {reinterpret_cast<const u8*>(content.data()), content.size()});
}
void Output::close() {
  std::ofstream out(_folder / "art.txt");
  out << _list;
  if (!out.flush()) throw std::runtime_error(str("cannot write the list in ", _folder.string()));
}
}  // namespace art
