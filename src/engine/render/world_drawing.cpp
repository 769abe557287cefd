#include "engine/render/world_drawing.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "engine/model/pose.h"
#include "engine/render/ground_height.h"
#include "engine/render/renderer.h"

namespace {
constexpr int kShadowPixels = 2048;
constexpr f32 kShadowReach = 17, kShadowStep = 4;  // units: half its width, and how far the middle may be off
constexpr size_t kBones = 64;
constexpr size_t kPiece = 20000;  // triangles, see drawn()
}  // namespace

WorldDrawing::WorldDrawing() : gpu_(the<Graphics>().gpu()), software_(gpu_.software()) { prepare(); }
void WorldDrawing::prepare() {
  context_ = the<Graphics>().context();
  meshes_.clear();
  poses_ = 0, poseRows_ = 0;
  shadowChanges_ = ~0u;
  glGenBuffers(1, &instances_);
  glGenVertexArrays(1, &quadArray_);
  glGenBuffers(1, &quadVertices_);
  glGenBuffers(1, &quadIndices_);
  glBindVertexArray(quadArray_);
  glBindBuffer(GL_ARRAY_BUFFER, quadVertices_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, quadIndices_);
  attribute(0, &WorldVertex::position, 3, GL_FLOAT, false);
  attribute(1, &WorldVertex::uv, 2, GL_FLOAT, false);
  attribute(2, &WorldVertex::color, 4, GL_UNSIGNED_BYTE, true);
  attribute(3, &WorldVertex::edge, 4, GL_UNSIGNED_BYTE, true);
  attribute(4, &WorldVertex::mode, 4, GL_UNSIGNED_BYTE, true);
  glBindVertexArray(0);

  glGenTextures(1, &shadow_);
  gpu_.bind(Gpu::kShadow, shadow_);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, kShadowPixels, kShadowPixels);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, p, GL_LINEAR);
  for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, p, GL_CLAMP_TO_EDGE);
  glGenFramebuffers(1, &shadowFrame_);
}
WorldDrawing::~WorldDrawing() {
  for (auto& [mesh, b] : meshes_) b.free();
  for (u32 b : {instances_, quadVertices_, quadIndices_}) glDeleteBuffers(1, &b);
  glDeleteVertexArrays(1, &quadArray_);
  for (u32 t : {shadow_, poses_}) glDeleteTextures(1, &t);
  glDeleteFramebuffers(1, &shadowFrame_);
}

const WorldDrawing::Buffers& WorldDrawing::buffers(Mesh& m) {
  Buffers& b = meshes_[&m];
  if (b.array && b.of == &m && b.version == m.version) return b;
  if (!b.array) {
    makeBuffers(b);
    attribute(0, &Vertex::position, 3, GL_FLOAT, false);
    attribute(1, &Vertex::normal, 4, GL_BYTE, true);
    attribute(2, &Vertex::color, 4, GL_UNSIGNED_BYTE, true);
    attribute(3, &Vertex::surface, 4, GL_UNSIGNED_BYTE, true);
    attribute(4, &Vertex::uv, 2, GL_FLOAT, false);
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(5, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, bones)));
    attribute(6, &Vertex::lamps, 4, GL_UNSIGNED_BYTE, true);
    for (u32 i = 8; i < 13; ++i) {
      glEnableVertexAttribArray(i);
      glVertexAttribDivisor(i, 1);
    }
  } else {
    glBindVertexArray(b.array);
    glBindBuffer(GL_ARRAY_BUFFER, b.vertices);
  }
  b.of = &m;
  b.version = m.version;
  auto& data = m.whole();
  glBufferData(GL_ARRAY_BUFFER, i64(data.vertices.size() * sizeof(Vertex)), data.vertices.data(), GL_STATIC_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, i64(data.indices.size() * 4), data.indices.data(), GL_STATIC_DRAW);
  m.isOnCard();
  return b;
}

void WorldDrawing::sweep() {
  constexpr u32 kEvery = 256;  // pictures
  if (++draws_ % kEvery) return;
  std::erase_if(meshes_, [](auto& m) {
    if (m.second.of) return false;
    m.second.free();
    return true;
  });
}

// ---- one camera ---------------------------------------------------------------------------------------------------
void WorldDrawing::draw(const Camera& c, bool glows, What what) {
  if (context_ != the<Graphics>().context()) prepare();
  sweep();
  list_.clear();
  list_.view = c.view();
  for (auto* r : the<Renderers>().all())
    if (c.layers >> (r->object->layer & 31) & 1 && (what == What::All || r->above == (what == What::Above)))
      if (Box3 b = r->bounds(); !b.empty() && list_.view.sees(b)) r->draw(list_);
  if (what == What::Above && list_.solid_.empty() && list_.blended_.empty()) return;
  auto first = [](auto& a, auto& b) { return a.key < b.key; };
  std::stable_sort(list_.solid_.begin(), list_.solid_.end(), first);
  std::stable_sort(list_.blended_.begin(), list_.blended_.end(), first);
  upload();
  gpu_.setGlows(glows);
  // Small pictures beside the world leave the shadows where they lie around its own camera.
  bool aside = c.target && the<Cameras>().main();
  if (!aside || shadowChanges_ == ~0u) updateShadow(list_.view);
  setFrame(list_.view, glows, aside);
  if (what != What::Above) glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  drawItems(list_.solid_);
  drawItems(list_.blended_);
  glDepthMask(GL_TRUE);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glBindVertexArray(0);
  gpu_.setGlows(false);
}

void WorldDrawing::upload() {  // everything of this list at once, in the order of drawing
  sorted_.clear();
  indices_.clear();
  for (auto* items : {&list_.solid_, &list_.blended_})
    for (auto& i : *items) {
      if (i.mesh) {
        sorted_.push_back(list_.instances_[i.first]);
        continue;
      }
      if (i.dots)
        for (u32 v = i.first; v < i.first + i.count; ++v) indices_.push_back(v);
      else
        for (u32 v = i.first; v < i.first + i.count * 4; v += 4)
          indices_.insert(indices_.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
    }
  glBindBuffer(GL_ARRAY_BUFFER, instances_);
  glBufferData(GL_ARRAY_BUFFER, i64(sorted_.size() * sizeof(Instance)), sorted_.data(), GL_STREAM_DRAW);
  if (!indices_.empty()) {
    glBindVertexArray(quadArray_);
    glBindBuffer(GL_ARRAY_BUFFER, quadVertices_);
    glBufferData(GL_ARRAY_BUFFER, i64(list_.vertices_.size() * sizeof(WorldVertex)), list_.vertices_.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, i64(indices_.size() * 4), indices_.data(), GL_STREAM_DRAW);
  }
  size_t rows = list_.poses_.size() / (kBones * 3);
  if (!rows) return;
  if (!poses_) glGenTextures(1, &poses_);
  gpu_.bind(Gpu::kPoses, poses_);
  glActiveTexture(GL_TEXTURE0 + Gpu::kPoses);
  if (rows > poseRows_) {
    poseRows_ = std::max<size_t>(64, rows * 2);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kBones * 3, int(poseRows_), 0, GL_RGBA, GL_FLOAT, nullptr);
    for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, p, GL_NEAREST);
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, kBones * 3, int(rows), GL_RGBA, GL_FLOAT, list_.poses_.data());
}

void WorldDrawing::drawItems(const std::vector<DrawList::Item>& items) {
  bool blended = &items == &list_.blended_;
  size_t instance = 0, index = 0;
  if (blended) instance = list_.solid_.size();
  for (size_t i = 0; i < items.size();) {
    const auto& one = items[i];
    size_t end = i + 1, quads = one.mesh ? 0 : one.count;
    for (; end < items.size() && one.joins(items[end]); ++end) quads += one.mesh ? 0 : items[end].count;
    if (one.mesh) {
      size_t triangles = std::max(one.mesh->data.parts[one.count].indexCount / 3, 1u),
             most = software_ ? kPiece / triangles + 1 : end - i;
      for (size_t left = end - i; left;) {
        size_t now = std::min(left, most);
        drawMeshes(one, instance, now);
        drawn(now * triangles);
        instance += now, left -= now;
      }
    } else {
      glDisable(GL_CULL_FACE);
      GpuShader& s = gpu_.use(*one.material->shader(), one.dots ? Points::Dots : Points::Quads);
      gpu_.apply(s, one.material);
      gpu_.bindPicture(*one.material, one.texture, one.dots);
      gpu_.bind(Gpu::kGlyphs, gpu_.textureId(the<Glyphs>().atlas().get()));
      setUniform(s.place, list_.view.toClip);
      glBindVertexArray(quadArray_);
      for (size_t left = quads; left;) {
        size_t now = software_ ? std::min(left, kPiece / 8) : left, count = now * (one.dots ? 1 : 6);
        glDrawElements(one.dots ? GL_POINTS : GL_TRIANGLES, int(count), GL_UNSIGNED_INT, reinterpret_cast<void*>(index * 4));
        drawn(now * 8);  // they cover more than the triangles of a mesh
        index += count, left -= now;
      }
    }
    i = end;
  }
}

// A driver without a card begins only when it is told to. In pieces, one half of it prepares while the other draws.
void WorldDrawing::drawn(size_t triangles) {
  pending_ += triangles;
  if (!software_ || pending_ < kPiece) return;
  pending_ = 0;
  glFlush();
}

void WorldDrawing::drawMeshes(const DrawList::Item& one, size_t first, size_t count) {
  const Buffers& b = buffers(*one.mesh);
  GpuShader& s = gpu_.use(*one.material->shader(), one.skinned ? Points::Skinned : Points::Mesh);
  gpu_.apply(s, one.material);
  gpu_.bind(Gpu::kGlyphs, gpu_.textureId(the<Glyphs>().atlas().get()));
  glBindVertexArray(b.array);
  glBindBuffer(GL_ARRAY_BUFFER, instances_);
  for (u32 i = 0; i < 5; ++i)
    glVertexAttribPointer(8 + i, 4, GL_FLOAT, false, sizeof(Instance),
                          reinterpret_cast<void*>(first * sizeof(Instance) + i * 16));
  auto& part = one.mesh->data.parts[one.count];
  one.mesh->data.oneSided ? glEnable(GL_CULL_FACE) : glDisable(GL_CULL_FACE);
  glDrawElementsInstanced(GL_TRIANGLES, int(part.indexCount), GL_UNSIGNED_INT,
                          reinterpret_cast<void*>(size_t(part.firstIndex) * 4), int(count));
}

// ---- light and shadow ---------------------------------------------------------------------------------------------
void WorldDrawing::setFrame(const View& v, bool glows, bool aside) {  // aside: lit from over the camera's left shoulder
  const MapLight& l = aside ? the<Lights>().window() : the<Lights>().map();
  auto vector = [](Vec3 c, f32 w = 0) { return Vec4{c.x, c.y, c.z, w}; };
  constexpr f32 kMostFog = 0.85f;
  f32 gamma = the<Cameras>().effects.liftGammaGain.active ? -the<Cameras>().effects.liftGammaGain.gamma.x : 0;
  FrameValues f;
  f.toClip = v.toClip;
  constexpr Mat4 nowhere{{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0.5f, 1}};  // no shadow reaches its edge
  f.toShadow = aside ? nowhere : toShadow_;
  f.eye = vector(v.eye, f32(std::fmod(Time::now(), 3600)));
  f.sunDirection = vector(normalized(aside ? v.up * 0.8f - v.right * 0.7f - v.forward : l.toSun));
  f.sun = vector(linear(l.sun) * l.sunPower);
  f.sky = vector(linear(l.sky) * l.skyPower);
  f.bounce = vector(linear(l.bounce) * l.bouncePower);
  f.rim = vector(linear(l.rim) * l.rimPower);
  f.fill = vector(linear(l.fill) * l.fillPower);
  f.fog = vector(linear(l.fog) * l.fogPower, kMostFog);
  f.fogRange = {l.fogNear, std::max(l.fogFar, l.fogNear + 0.01f), l.mistFull, std::max(l.mistGone, l.mistFull + 0.01f)};
  Vec3 seen = the<GroundHeight>().under(v.eye, v.forward);
  f32 far = v.orthographic ? 1 : std::max(distance(seen, v.eye), 0.1f);
  f.view = {gamma, glows ? 1.f : 0.f, std::log2(std::max(v.unitsPerPixel * far, 1e-6f)), aside ? 0 : l.clouds};
  gpu_.setFrame(f);
  gpu_.bind(Gpu::kShadow, shadow_);
}

void WorldDrawing::updateShadow(const View& v) {
  Vec3 middle = the<GroundHeight>().under(v.eye, v.forward), sun = normalized(the<Lights>().map().toSun);
  u32 changes = the<Renderers>().stillChanges;
  if (shadowChanges_ == changes && sun == shadowSun_ && distance(middle, shadowMiddle_) < kShadowStep) return;
  shadowChanges_ = changes;
  shadowMiddle_ = middle;
  shadowSun_ = sun;
  drawShadow(middle);
}

void WorldDrawing::drawShadow(Vec3 middle) {
  i32 area[4], frame = 0;
  glGetIntegerv(GL_VIEWPORT, area);
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &frame);

  constexpr f32 kAbove = 40, kDepth = 80;
  View v;
  v.toClip = orthographic(-kShadowReach, kShadowReach, -kShadowReach, kShadowReach, 1, kDepth) *
             viewFrom(middle + shadowSun_ * kAbove,
                      lookRotation(-shadowSun_, std::abs(shadowSun_.y) > 0.99f ? Vec3{1, 0, 0} : Vec3{0, 1, 0}));
  v.setPlanes();
  Mat4 toPicture{{0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1}};
  toShadow_ = toPicture * v.toClip;

  // The meshes of whatever stands still, each with the shader that writes depth alone.
  DrawList still;
  still.view = v;
  const Material* depth = Material::plain("Shadow");
  for (auto* r : the<Renderers>().all()) {
    auto* m = dynamic_cast<MeshRenderer*>(r);
    if (!m || !m->still || !m->castsShadow || !m->mesh || m->mesh->data.skinned || !v.sees(m->bounds())) continue;
    for (size_t i = 0; i < m->mesh->parts(); ++i)
      if (Material* own = m->material(i); own && own->shader() && own->shader()->blend == Shader::Blend::Opaque)
        still.mesh(*m, *m->mesh, i, *depth, m->object->world());
  }
  std::swap(list_, still);
  std::stable_sort(list_.solid_.begin(), list_.solid_.end(), [](auto& a, auto& b) { return a.key < b.key; });
  upload();
  FrameValues f;
  f.toClip = v.toClip;
  gpu_.setFrame(f);
  glBindFramebuffer(GL_FRAMEBUFFER, shadowFrame_);
  gpu_.bind(Gpu::kShadow, gpu_.plain(~0u));
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadow_, 0);
  glViewport(0, 0, kShadowPixels, kShadowPixels);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_SCISSOR_TEST);  // its edge stays free: whatever lies outside is lit
  glScissor(1, 1, kShadowPixels - 2, kShadowPixels - 2);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 2);
  drawItems(list_.solid_);
  glDisable(GL_POLYGON_OFFSET_FILL);
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_CULL_FACE);
  std::swap(list_, still);
  upload();

  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, u32(frame));
  glViewport(area[0], area[1], area[2], area[3]);
}
