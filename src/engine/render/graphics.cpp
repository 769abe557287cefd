#include "engine/render/graphics.h"

#include <epoxy/egl.h>

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/render/gl.h"
#include "engine/render/shaders_quads.h"
#include "engine/text/layout.h"
#include "engine/ui/canvas.h"

struct Graphics::Body {
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext context = EGL_NO_CONTEXT;
  std::function<void()> makeCurrent;
  int width = 1, height = 1;
  u32 white = 0;
  Program quads;

  struct Buffers {
    u32 array = 0, vertices = 0, indices = 0, version = 0;
    u64 lastUse = 0;
  };
  std::unordered_map<const QuadList*, Buffers> lists;
  u64 frame = 1;
  std::unordered_set<u32> textures;

  void prepare();
  Buffers& upload(const QuadList&);
  static void free(const Buffers& b) {
    glDeleteVertexArrays(1, &b.array);
    glDeleteBuffers(1, &b.vertices);
    glDeleteBuffers(1, &b.indices);
  }
};

Graphics::Graphics() : body_(std::make_unique<Body>()) {}
Graphics::~Graphics() {
  if (!ready_) return;
  for (auto& [list, b] : body_->lists) Body::free(b);
  for (u32 id : body_->textures) glDeleteTextures(1, &id);
  body_->quads = {};
  if (body_->context == EGL_NO_CONTEXT) return;
  eglMakeCurrent(body_->display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(body_->display, body_->context);
}

bool Graphics::start() {
  if (ready_) return true;
  Body& b = *body_;
  auto fails = [](sv what) {
    log(Log::Error, "no graphics: ", what);
    return false;
  };
  b.display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (b.display == EGL_NO_DISPLAY || !eglInitialize(b.display, nullptr, nullptr)) return fails("no driver that draws without a display");
  const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
  EGLConfig config;
  EGLint count = 0;
  if (!eglChooseConfig(b.display, wanted, &config, 1, &count) || count == 0) return fails("no OpenGL ES 3");
  eglBindAPI(EGL_OPENGL_ES_API);
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  b.context = eglCreateContext(b.display, config, EGL_NO_CONTEXT, version);
  if (b.context == EGL_NO_CONTEXT || !eglMakeCurrent(b.display, EGL_NO_SURFACE, EGL_NO_SURFACE, b.context)) return fails("no context");
  b.prepare();
  return ready_ = true;
}
void Graphics::useWindow(std::function<void()> makeCurrent) {
  body_->makeCurrent = std::move(makeCurrent);
  body_->makeCurrent();
  body_->prepare();
  ready_ = true;
}

void Graphics::Body::prepare() {
  quads = Program("interface", kQuadVertex, kQuadFragment);
  quads.use();
  quads.set("sprites", 0);
  quads.set("glyphs", 1);
  glGenTextures(1, &white);
  textures.insert(white);
  glBindTexture(GL_TEXTURE_2D, white);
  u32 pixel = ~0u;
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

// ---- targets ------------------------------------------------------------------------------------------------------
RenderTarget::RenderTarget(int w, int h, bool depth) {
  texture.width = w;
  texture.height = h;
  glGenTextures(1, &texture.graphicsId);
  glBindTexture(GL_TEXTURE_2D, texture.graphicsId);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, w, h, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, p, GL_LINEAR);
  for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, p, GL_CLAMP_TO_EDGE);
  glGenFramebuffers(1, &frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.graphicsId, 0);
  if (!depth) return;
  glGenRenderbuffers(1, &depth_);
  glBindRenderbuffer(GL_RENDERBUFFER, depth_);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, w, h);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_);
}
RenderTarget::~RenderTarget() {
  glDeleteFramebuffers(1, &frame_);
  glDeleteTextures(1, &texture.graphicsId);
  if (depth_) glDeleteRenderbuffers(1, &depth_);
}

void Graphics::begin(RenderTarget* target, int width, int height) {
  if (body_->makeCurrent) body_->makeCurrent();
  glBindFramebuffer(GL_FRAMEBUFFER, target ? target->frame_ : 0);
  body_->width = target ? target->width() : width;
  body_->height = target ? target->height() : height;
  glViewport(0, 0, body_->width, body_->height);
  glDisable(GL_SCISSOR_TEST);
}
void Graphics::clear(Color c, bool depth) {
  glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
  glDepthMask(GL_TRUE);
  glClear(GL_COLOR_BUFFER_BIT | (depth ? GL_DEPTH_BUFFER_BIT : 0));
}
Picture Graphics::read() {
  Picture p{body_->width, body_->height, std::vector<u8>(size_t(body_->width) * size_t(body_->height) * 4)};
  glReadPixels(0, 0, p.width, p.height, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
  size_t row = size_t(p.width) * 4;  // first row on top
  for (int y = 0; y < p.height / 2; ++y)
    std::swap_ranges(p.pixels.begin() + i64(size_t(y) * row), p.pixels.begin() + i64(size_t(y + 1) * row),
                     p.pixels.begin() + i64(size_t(p.height - 1 - y) * row));
  return p;
}

// ---- textures -----------------------------------------------------------------------------------------------------
static void multiplyByAlpha(std::vector<u8>& p) {
  for (size_t i = 0; i + 3 < p.size(); i += 4)
    for (size_t k = 0; k < 3; ++k) p[i + k] = u8((p[i + k] * p[i + 3] + 127) / 255);
}
u32 Graphics::textureId(Texture* t) {
  if (!t) return body_->white;
  if (t->graphicsId && t->uploaded == t->version) return t->graphicsId;
  bool fresh = !t->graphicsId;
  if (fresh) glGenTextures(1, &t->graphicsId), body_->textures.insert(t->graphicsId);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, t->graphicsId);
  t->uploaded = t->version;
  if (t->load) {
    Picture p = t->load();
    if (p.empty()) p = {1, 1, {255, 0, 255, 255}};
    t->width = p.width;
    t->height = p.height;
    multiplyByAlpha(p.pixels);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, p.width, p.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
  } else if (!t->alpha.empty()) {
    auto area = std::exchange(t->dirty, {});
    if (fresh || area.width == 0) {
      glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, t->width, t->height, 0, GL_RED, GL_UNSIGNED_BYTE, t->alpha.data());
    } else {
      glPixelStorei(GL_UNPACK_ROW_LENGTH, t->width);
      glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RED, GL_UNSIGNED_BYTE,
                      t->alpha.data() + size_t(area.y) * size_t(t->width) + size_t(area.x));
      glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    }
  }
  if (t->mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  GLint smooth = t->smooth ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, t->mipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
  for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, p, t->repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  return t->graphicsId;
}
void Graphics::release(Texture& t) {
  if (!t.graphicsId) return;
  body_->textures.erase(t.graphicsId);
  glDeleteTextures(1, &t.graphicsId);
  t.graphicsId = 0;
}

// ---- the canvas ---------------------------------------------------------------------------------------------------
Graphics::Body::Buffers& Graphics::Body::upload(const QuadList& l) {
  Buffers& b = lists[&l];
  b.lastUse = frame;
  if (!b.array) {
    glGenVertexArrays(1, &b.array);
    glGenBuffers(1, &b.vertices);
    glGenBuffers(1, &b.indices);
    glBindVertexArray(b.array);
    glBindBuffer(GL_ARRAY_BUFFER, b.vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, b.indices);
    auto attribute = [](u32 i, int size, GLenum type, size_t offset) {
      glEnableVertexAttribArray(i);
      glVertexAttribPointer(i, size, type, type == GL_UNSIGNED_BYTE, sizeof(QuadVertex), reinterpret_cast<void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(QuadVertex, position));
    attribute(1, 2, GL_FLOAT, offsetof(QuadVertex, uv));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(QuadVertex, color));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(QuadVertex, edge));
    attribute(4, 4, GL_UNSIGNED_BYTE, offsetof(QuadVertex, mode));
  } else {
    glBindVertexArray(b.array);
  }
  if (b.version != l.version) {
    b.version = l.version;
    glBindBuffer(GL_ARRAY_BUFFER, b.vertices);
    glBufferData(GL_ARRAY_BUFFER, i64(l.vertices.size() * sizeof(QuadVertex)), l.vertices.data(), GL_DYNAMIC_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, i64(l.indices.size() * sizeof(u32)), l.indices.data(), GL_DYNAMIC_DRAW);
  }
  return b;
}

void Graphics::drawQuads(const QuadList& l, u32 first, u32 count, const Affine2& t) {
  Body& b = *body_;
  b.upload(l);
  b.quads.use();
  f32 w = 2 / f32(b.width), h = 2 / f32(b.height);
  b.quads.set("matrix", Vec4{t.a * w, t.b * h, t.c * w, t.d * h});
  b.quads.set("offset", Vec2{t.tx * w - 1, t.ty * h - 1});
  u32 glyphs = textureId(the<Glyphs>().atlas().get());
  glActiveTexture(GL_TEXTURE1);
  glBindTexture(GL_TEXTURE_2D, glyphs);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  for (u32 i = first; i < first + count; ++i) {
    const QuadBatch& batch = l.batches[i];
    if (!batch.indexCount) continue;
    u32 sprites = textureId(batch.texture.get());
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, sprites);
    if (batch.clip.max.x < 1e8f) {
      Vec2 p = t * batch.clip.min, q = t * batch.clip.max;
      i32 x = saturate<i32>(std::floor(std::min(p.x, q.x) + 0.5f)), y = saturate<i32>(std::floor(std::min(p.y, q.y) + 0.5f));
      i32 x2 = saturate<i32>(std::floor(std::max(p.x, q.x) + 0.5f)), y2 = saturate<i32>(std::floor(std::max(p.y, q.y) + 0.5f));
      glEnable(GL_SCISSOR_TEST);
      glScissor(x, y, std::max(x2 - x, 0), std::max(y2 - y, 0));
    } else {
      glDisable(GL_SCISSOR_TEST);
    }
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
  ++body_->frame;
}
