#include "engine/render/graphics.h"

#include <epoxy/egl.h>

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/render/gpu.h"
#include "engine/text/layout.h"
#include "engine/ui/canvas.h"

struct Graphics::Body {
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext context = EGL_NO_CONTEXT;
  std::function<void()> makeCurrent;
  int width = 1, height = 1;
  Ref<RenderTarget> target;
  Gpu gpu;
  const Shader* interface = nullptr;
  int compiled = 0;  // ahead of their first use
  bool allCompiled = false;

  struct Buffers {
    u32 array = 0, vertices = 0, indices = 0, boxArray = 0, boxes = 0, version = 0;
    u64 lastUse = 0;
  };
  std::unordered_map<const QuadList*, Buffers> lists;
  u64 frame = 1;

  const char* open();  // a context of its own; what is missing, or none
  void close() {
    if (context == EGL_NO_CONTEXT) return;
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(display, context);
    eglTerminate(display);  // the driver's threads end, too
  }
  void prepare();
  Buffers& upload(const QuadList&);
  void scissor(const Box2& clip, const Affine2& toPixels);
  void drawBoxes(const Buffers&, u32 first, u32 count);
  static void free(const Buffers& b) {
    for (u32 a : {b.array, b.boxArray}) glDeleteVertexArrays(1, &a);
    for (u32 buffer : {b.vertices, b.indices, b.boxes}) glDeleteBuffers(1, &buffer);
  }
};

Graphics::Graphics() : body_(std::make_unique<Body>()) {
  the<Glyphs>();  // they outlive the card's textures
}
Graphics::~Graphics() {
  if (!ready_) return;
  for (auto& [list, b] : body_->lists) Body::free(b);
  body_->gpu.end();
  body_->close();
}
Gpu& Graphics::gpu() { return body_->gpu; }
Vec2i Graphics::size() const { return {body_->width, body_->height}; }
void Graphics::release(Texture& t) { body_->gpu.release(t); }

const char* Graphics::Body::open() {
  display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)) return "no driver that draws without a display";
  const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
  EGLConfig config;
  EGLint count = 0;
  if (!eglChooseConfig(display, wanted, &config, 1, &count) || count == 0) return "no OpenGL ES 3";
  eglBindAPI(EGL_OPENGL_ES_API);
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
  const bool isCurrent = context != EGL_NO_CONTEXT && eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context);
  return isCurrent ? nullptr : "no context";
}
bool Graphics::start() {
  if (ready_) return true;
  if (auto* missing = body_->open()) return log(Log::Error, "no graphics: ", missing), false;
  body_->prepare();
  return ready_ = true;
}
void Graphics::renew() {
  if (!ready_) return;
  Body& b = *body_;
  b.close();
  if (b.makeCurrent) b.makeCurrent();
  else if (auto* missing = b.open()) throw std::runtime_error(missing);
  ++context_;
  b.lists.clear();
  b.target = {};
  b.compiled = 0, b.allCompiled = false;
  b.gpu.end();
  while (glGetError() != GL_NO_ERROR) {}  // the new one has never heard of what was to be deleted
  b.prepare();
}
void Graphics::useWindow(std::function<void()> makeCurrent) {
  body_->makeCurrent = std::move(makeCurrent);
  body_->makeCurrent();
  body_->prepare();
  ready_ = true;
}
bool Graphics::compileShaders() {
  bool all = ready_;
  for (auto& s : the<Shaders>().all())
    for (Points p : allPoints)
      if (ready_ && s.takes(p)) all &= body_->gpu.use(s, p).program.id() != 0;
  return all;
}
void Graphics::compileNext() {
  if (!ready_ || body_->allCompiled) return;
  int i = 0;
  for (auto& s : the<Shaders>().all())
    for (Points p : allPoints)
      if (s.takes(p) && i++ == body_->compiled) return ++body_->compiled, body_->gpu.expect(s, p);
  body_->allCompiled = true;
  glReleaseShaderCompiler();
}
void Graphics::Body::prepare() {
  gpu.prepare();
  interface = the<Shaders>().find("Interface");
}

// ---- targets ------------------------------------------------------------------------------------------------------
static int largestTarget() {  // pixels a side
  GLint most[2] = {};
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most[0]);
  glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &most[1]);
  return std::min(most[0], most[1]);
}
RenderTarget::RenderTarget(int w, int h, bool depth, int samples) : wanted_{w, h}, depth_(depth), samples_(samples) {
  texture.width = w;
  texture.height = h;
}
void RenderTarget::fit(std::unique_ptr<RenderTarget>& t, int w, int h, bool depth, int samples) {
  if (!t || t->wanted_ != Vec2i{w, h}) t = std::make_unique<RenderTarget>(w, h, depth, samples);
}
void RenderTarget::prepare() {
  if (context_ != the<Graphics>().context()) release();
  if (frame_ || !the<Graphics>().ready()) return;  // without a screen nobody looks at it
  context_ = the<Graphics>().context();
  the<Graphics>().release(texture);  // an empty one: it was looked at before
  const int most = largestTarget(), w = texture.width = std::min(wanted_.x, most), h = texture.height = std::min(wanted_.y, most);
  glGenTextures(1, &texture.graphicsId);
  the<Graphics>().gpu().forget();
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, texture.graphicsId);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, w, h);
  for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, p, GL_LINEAR);
  for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, p, GL_CLAMP_TO_EDGE);
  glGenFramebuffers(1, &frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.graphicsId, 0);
  if (samples_) {
    glGenFramebuffers(1, &sampled_);
    glBindFramebuffer(GL_FRAMEBUFFER, sampled_);
  }
  auto buffer = [&](u32& id, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &id);
    glBindRenderbuffer(GL_RENDERBUFFER, id);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples_, format, w, h);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, id);
  };
  if (samples_) buffer(buffers_[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
  if (depth_) buffer(buffers_[1], GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)  // it stays empty, and the game goes on
    log(Log::Error, "this card cannot draw into a picture of ", w, " x ", h);
}
void RenderTarget::release() {
  if (!frame_) return;
  if (context_ == the<Graphics>().context()) {  // else all of it has gone
    the<Graphics>().gpu().forget();
    glDeleteFramebuffers(1, &frame_);
    if (sampled_) glDeleteFramebuffers(1, &sampled_);
    glDeleteRenderbuffers(2, buffers_);  // 0 is none
    glDeleteTextures(1, &texture.graphicsId);
  }
  frame_ = sampled_ = buffers_[0] = buffers_[1] = texture.graphicsId = 0;
}
void RenderTarget::resolve() {
  if (!sampled_) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, sampled_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame_);
  glBlitFramebuffer(0, 0, width(), height(), 0, 0, width(), height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Graphics::begin(RenderTarget* target, int width, int height) {
  Body& b = *body_;
  if (b.makeCurrent) b.makeCurrent();
  if (b.target && b.target != target) b.target->resolve();
  b.target = target;
  if (target) target->prepare();
  glBindFramebuffer(GL_FRAMEBUFFER, !target ? 0 : target->sampled_ ? target->sampled_ : target->frame_);
  b.width = target ? target->width() : width;
  b.height = target ? target->height() : height;
  glViewport(0, 0, b.width, b.height);
  glDisable(GL_SCISSOR_TEST);
}
void Graphics::clear(Color c, bool depth) {
  glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
  glDepthMask(GL_TRUE);
  glClear(GL_COLOR_BUFFER_BIT | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
}
void Graphics::clearDepth() {
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}
Picture Graphics::read() {
  Body& b = *body_;
  if (b.target) {
    b.target->resolve();
    glBindFramebuffer(GL_FRAMEBUFFER, b.target->frame_);
  }
  Picture p{b.width, b.height, std::vector<u8>(size_t(b.width) * size_t(b.height) * 4)};
  glReadPixels(0, 0, p.width, p.height, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
  size_t row = size_t(p.width) * 4;  // first row on top
  for (int y = 0; y < p.height / 2; ++y)
    std::swap_ranges(p.pixels.begin() + i64(size_t(y) * row), p.pixels.begin() + i64(size_t(y + 1) * row),
                     p.pixels.begin() + i64(size_t(p.height - 1 - y) * row));
  if (b.target && b.target->sampled_) glBindFramebuffer(GL_FRAMEBUFFER, b.target->sampled_);
  return p;
}

// ---- the canvas ---------------------------------------------------------------------------------------------------
Graphics::Body::Buffers& Graphics::Body::upload(const QuadList& l) {
  Buffers& b = lists[&l];
  b.lastUse = frame;
  if (!b.array) {
    makeBuffers(b);
    attribute(0, &QuadVertex::position, 2, GL_FLOAT, false);
    attribute(1, &QuadVertex::uv, 2, GL_FLOAT, false);
    attribute(2, &QuadVertex::color, 4, GL_UNSIGNED_BYTE, true);
    attribute(3, &QuadVertex::edge, 4, GL_UNSIGNED_BYTE, true);
    attribute(4, &QuadVertex::mode, 4, GL_UNSIGNED_BYTE, true);
    glGenVertexArrays(1, &b.boxArray);
    glGenBuffers(1, &b.boxes);
    glBindVertexArray(b.boxArray);
    for (u32 i = 0; i < 5; ++i) glEnableVertexAttribArray(i), glVertexAttribDivisor(i, 1);
  }
  if (b.version != l.version) {
    b.version = l.version;
    auto fill = [](GLenum kind, auto& all) { glBufferData(kind, i64(all.size() * sizeof(all[0])), all.data(), GL_DYNAMIC_DRAW); };
    glBindVertexArray(b.array);  // it holds the indices
    glBindBuffer(GL_ARRAY_BUFFER, b.vertices);
    fill(GL_ARRAY_BUFFER, l.vertices);
    fill(GL_ELEMENT_ARRAY_BUFFER, l.indices);
    glBindBuffer(GL_ARRAY_BUFFER, b.boxes);
    fill(GL_ARRAY_BUFFER, l.boxes);
  }
  return b;
}

void Graphics::Body::drawBoxes(const Buffers& b, u32 first, u32 count) {
  glBindVertexArray(b.boxArray);
  glBindBuffer(GL_ARRAY_BUFFER, b.boxes);
  const size_t start = first * sizeof(QuadBox);  // OpenGL ES 3.0 knows no first instance
  attribute(0, &QuadBox::place, 4, GL_FLOAT, false, start);
  attribute(1, &QuadBox::uv, 4, GL_FLOAT, false, start);
  attribute(2, &QuadBox::look, 4, GL_UNSIGNED_BYTE, true, start + offsetof(QuadLook, color));
  attribute(3, &QuadBox::look, 4, GL_UNSIGNED_BYTE, true, start + offsetof(QuadLook, edge));
  attribute(4, &QuadBox::look, 4, GL_UNSIGNED_BYTE, true, start + offsetof(QuadLook, mode));
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, int(count));
}

void Graphics::Body::scissor(const Box2& clip, const Affine2& t) {
  if (clip.max.x >= 1e8f) {
    glDisable(GL_SCISSOR_TEST);
    return;
  }
  Vec2 p = t * clip.min, q = t * clip.max;
  auto round = [](f32 v) { return saturate<i32>(std::floor(v + 0.5f)); };
  i32 x = round(std::min(p.x, q.x)), y = round(std::min(p.y, q.y)), x2 = round(std::max(p.x, q.x)),
      y2 = round(std::max(p.y, q.y));
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, std::max(x2 - x, 0), std::max(y2 - y, 0));
}

void Graphics::drawQuads(const QuadList& l, u32 first, u32 count, const Affine2& t) {
  Body& b = *body_;
  const Body::Buffers& buffers = b.upload(l);
  f32 w = 2 / f32(b.width), h = 2 / f32(b.height);
  Mat4 place{{t.a * w, t.b * h, 0, 0, t.c * w, t.d * h, 0, 0, 0, 0, 1, 0, t.tx * w - 1, t.ty * h - 1, 0, 1}};
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  GpuShader* set = nullptr;
  for (u32 i = first; i < first + count; ++i) {
    const QuadBatch& batch = l.batches[i];
    if (batch.empty()) continue;
    Material* m = batch.material.get();
    GpuShader& s = b.gpu.use(m && m->shader() ? *m->shader() : *b.interface, batch.boxCount ? Points::Boxes : Points::Quads);
    if (set != &s) setUniform(s.place, place);
    set = &s;
    if (!s.slots.empty()) b.gpu.apply(s, m);
    b.gpu.bind(Gpu::kGlyphs, b.gpu.textureId(the<Glyphs>().atlas().get()));
    b.gpu.bind(Gpu::kSprites, b.gpu.textureId(batch.texture.get()));
    b.scissor(batch.clip, t);
    if (batch.boxCount) {
      b.drawBoxes(buffers, batch.firstBox, batch.boxCount);
      continue;
    }
    glBindVertexArray(buffers.array);
    glDrawElements(GL_TRIANGLES, int(batch.indexCount), GL_UNSIGNED_INT, reinterpret_cast<void*>(size_t(batch.firstIndex) * 4));
  }
  glDisable(GL_SCISSOR_TEST);
  glBindVertexArray(0);
}

void Graphics::drawCanvases() {
  Affine2 toPixels = the<Canvases>().unitsToPixels();
  for (auto& item : the<Canvases>().items()) drawQuads(*item.quads, item.firstBatch, item.batchCount, toPixels * item.toCanvas);
}

void Graphics::endFrame() {
  constexpr u64 kKept = 300;  // frames
  std::erase_if(body_->lists, [&](auto& l) {
    if (l.second.lastUse + kKept > body_->frame) return false;
    Body::free(l.second);
    return true;
  });
  body_->gpu.sweep();
  ++body_->frame;
  glFlush();  // without a display no picture is shown, and all of them would wait for each other
}
