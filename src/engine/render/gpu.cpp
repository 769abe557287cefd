#include "engine/render/gpu.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/core/client.h"
#include "engine/core/log.h"
#include "engine/core/worker.h"
#include "engine/text/layout.h"

namespace {
sv fileText(sv name) {
  for (auto& f : shaderFiles)
    if (f.name == name) return f.text;
  throw std::runtime_error(str("there is no shader file ", name));
}

// The uniforms of a shader's properties, as both stages see them.
std::string declared(const Shader& s) {
  std::string text;
  for (auto& p : s.properties) {
    constexpr sv types[] = {"highp float", "highp int", "highp vec4", "highp vec4", "sampler2D"};
    text += str("uniform ", p.layers ? "mediump sampler2DArray" : types[p.otherwise.index()], " ", p.name, ";\n");
    if (std::holds_alternative<Ref<Texture>>(p.otherwise)) text += str("uniform highp vec4 ", p.name, "Place;\n");
  }
  return text;
}

void multiplyByAlpha(std::vector<u8>& p) {
  for (size_t i = 0; i + 3 < p.size(); i += 4)
    for (size_t k = 0; k < 3; ++k) p[i + k] = u8((p[i + k] * p[i + 3] + 127) / 255);
}
}  // namespace

// A driver without a card takes megabytes for each picture and frees them again. By default the system gets those pages back
// every time, and fetching them anew costs more than all the drawing.
static void keepFreedMemory() {
#ifdef __GLIBC__
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_MMAP_THRESHOLD, 8 << 20);
#endif
}

void Gpu::prepare() {
  sv card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  software_ = card.find("llvmpipe") != sv::npos || card.find("SwiftShader") != sv::npos;
  if (software_) keepFreedMemory();
  white_ = plain(~0u);
  glGenSamplers(1, &repeating_);
  for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glSamplerParameteri(repeating_, p, GL_REPEAT);
  glSamplerParameteri(repeating_, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glSamplerParameteri(repeating_, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  if (software_) {  // the texels of dots lie closer than their pixels: the nearest looks the same and costs a fifth less
    glGenSamplers(1, &ofDots_);
    for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glSamplerParameteri(ofDots_, p, GL_CLAMP_TO_EDGE);
    for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glSamplerParameteri(ofDots_, p, GL_NEAREST);
  }
  glGenBuffers(1, &frame_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glFrontFace(GL_CW);
  glStencilFunc(GL_EQUAL, 0, 0xFF);  // for those that draw no pixel twice
  glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}
void Gpu::end() {
  shaders_.clear();
  for (auto& [id, texture] : textures_) {
    glDeleteTextures(1, &id);
    if (texture) texture->graphicsId = 0, texture->loading = {};
  }
  for (auto& [color, id] : plain_) glDeleteTextures(1, &id);
  textures_.clear();
  plain_.clear();
  glDeleteSamplers(1, &repeating_);
  glDeleteSamplers(1, &ofDots_);
  glDeleteBuffers(1, &frame_);
  forget();
}

// ---- shaders ------------------------------------------------------------------------------------------------------
void GpuShader::compile(const Shader& from, Points points, ProgramStore& programs) {
  constexpr sv kinds[] = {"#define MESH\n",  "#define MESH\n#define SKINNED\n",
                          "#define QUADS\n", "#define QUADS\n#define DOTS\n",
                          "#define BOXES\n", "#define SCREEN\n"};
  shader = &from;
  std::string head = str(kinds[size_t(points)], from.defines, fileText("common"), declared(from));
  program = programs.link(from.name, str(head, fileText("points"), from.vertex), str(head, fileText("fragments"), from.fragment));
  u32 id = program.id();
  glUseProgram(id);
  if (u32 block = glGetUniformBlockIndex(id, "Frame"); block != GL_INVALID_INDEX) glUniformBlockBinding(id, block, 0);
  place = program.at("place");
  constexpr const char* shared[] = {"shadowMap", "poses", "glyphs", "sprites"};
  for (int unit = 0; unit < Gpu::kFirstOfMaterial; ++unit) setUniform(program.at(shared[unit]), unit);
  int unit = Gpu::kFirstOfMaterial;
  for (auto& p : from.properties) {
    Slot slot{&p, program.at(p.name.c_str()), program.at((p.name + "Place").c_str()), 0};
    if (slot.at < 0 && slot.textureAt < 0) continue;
    if (std::holds_alternative<Ref<Texture>>(p.otherwise)) setUniform(slot.at, slot.unit = unit++);
    slots.push_back(slot);
  }
  digits = program.at("digitUv") >= 0;
}

GpuShader& Gpu::use(const Shader& shader, Points points) {
  GpuShader& s = shaders_[{&shader, points}];
  if (!s.shader) {
    try {
      s.compile(shader, points, programs_);
    } catch (const std::exception& e) { log(Log::Error, e.what()); }  // what it would draw is missing, the game goes on
    current_ = nullptr;
  }
  if (current_ != &s) {
    glUseProgram(s.program.id());
    setBlend(shader);
    current_ = &s;
  }
  if (u32 epoch = the<Glyphs>().epoch(); s.digits && s.digitsEpoch != epoch) s.digitsEpoch = epoch, setDigits(s);
  return s;
}

void Gpu::expect(const Shader& shader, Points points) {
  if (!software_) return void(use(shader, points));
  // Without a card the driver finishes a program at its first drawing only, and until then it takes more than a megabyte:
  // those made now wait in the cache folder.
  if (shaders_.contains({&shader, points})) return;
  try {
    GpuShader().compile(shader, points, programs_);
  } catch (const std::exception& e) { log(Log::Error, e.what()); }
  current_ = nullptr;
}

void Gpu::setBlend(const Shader& shader) {
  using enum Shader::Blend;
  Shader::Blend b = shader.blend;
  b == Opaque ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
  shader.once ? glEnable(GL_STENCIL_TEST) : glDisable(GL_STENCIL_TEST);
  glDepthMask(b == Opaque);
  glDepthFunc(shader.behind ? GL_GREATER : GL_LEQUAL);
  GLenum source = b == Alpha ? GL_SRC_ALPHA : b == Soft ? GL_ONE_MINUS_DST_COLOR : GL_ONE;
  GLenum target = b == Add || b == Soft ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
  glBlendFuncSeparate(source, target, glows_ && !shader.glows ? GL_ZERO : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// Where the ten digits lie in the glyph atlas, and where in a cell of 0.325 by 0.55.
void Gpu::setDigits(const GpuShader& s) {
  TextRun run{0, 1, {}, 0.52f, 0, Face::SansBold};
  TextLayout one;
  Glyphs& glyphs = the<Glyphs>();
  bool waited = std::exchange(glyphs.wait, true);
  for (int d = 0; d < 10; ++d) {
    char digit = char('0' + d);
    glyphs.layout({{&digit, 1}, {&run, 1}}, one);
    if (one.glyphs.empty()) continue;
    auto& g = one.glyphs[0];
    f32 middle = (g.left + g.right) / 2, top = -(one.size.y - 0.55f) / 2;
    auto name = [&](const char* list) { return s.program.at(str(list, "[", d, "]").c_str()); };
    setUniform(name("digitUv"), Vec4{g.uv.min.x, g.uv.min.y, g.uv.max.x, g.uv.max.y});
    setUniform(name("digitBox"), Vec4{(g.place.min.x - middle) / 0.325f + 0.5f, (top - g.place.max.y) / 0.55f,
                                      (g.place.max.x - middle) / 0.325f + 0.5f, (top - g.place.min.y) / 0.55f});
  }
  glyphs.wait = waited;
}

void Gpu::apply(GpuShader& s, const Material* m) {
  u64 look = m ? m->look() : 1;
  bool same = s.look == look;
  s.look = look;
  for (auto& slot : s.slots) {
    auto& p = *slot.property;
    if (slot.unit) {
      Texture* t = m ? m->get<Ref<Texture>>(p.id).get() : nullptr;
      u32 id = t ? textureId(t, p.data, p.layers, p.mipmaps, p.fallback) : plain(p.fallback, p.layers);
      bool repeats = p.repeat && p.mipmaps && t && t->load;
      bind(slot.unit, id, p.layers ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D, repeats ? repeating_ : 0);
      if (!same && slot.textureAt >= 0) setUniform(slot.textureAt, m ? m->texturePlace(p.id) : Vec4{1, 1, 0, 0});
    } else if (!same) {
      auto set = [&]<class T>(T otherwise) { setUniform(slot.at, m && m->has(p.id) ? m->get<T>(p.id) : otherwise); };
      if (auto* f = std::get_if<f32>(&p.otherwise)) set(*f);
      else if (auto* i = std::get_if<i32>(&p.otherwise)) set(*i);
      else if (auto* v = std::get_if<Vec4>(&p.otherwise)) set(*v);
      else if (auto* c = std::get_if<Color>(&p.otherwise)) set(*c);
    }
  }
}

void Gpu::setFrame(const FrameValues& v) {
  static_assert(sizeof(FrameValues) == 128 + 10 * 16);
  glBindBuffer(GL_UNIFORM_BUFFER, frame_);
  glBufferData(GL_UNIFORM_BUFFER, sizeof v, &v, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, frame_);
}

// ---- textures -----------------------------------------------------------------------------------------------------
void Gpu::bind(int unit, u32 texture, GLenum kind, u32 sampler) {
  auto& b = bound_[size_t(unit)];
  if (b == std::pair{texture, sampler}) return;
  b = {texture, sampler};
  glActiveTexture(GL_TEXTURE0 + u32(unit));
  glBindTexture(kind, texture);
  glBindSampler(u32(unit), sampler);
}

void Gpu::bindPicture(const Material& m, Texture* t, bool dots) {
  static const u32 mainTex = Material::id("_MainTex");
  if (t || !m.has(mainTex)) return bind(kSprites, textureId(t), GL_TEXTURE_2D, dots ? ofDots_ : 0);
  t = m.get<Ref<Texture>>(mainTex).get();
  bind(kSprites, textureId(t, false, false, true), GL_TEXTURE_2D, t && t->load ? repeating_ : 0);
}

u32 Gpu::plain(u32 rgba, bool layers) {
  u32& id = plain_[{rgba, layers}];
  if (id) return id;
  glGenTextures(1, &id);
  GLenum kind = layers ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
  bind(kUpload, id, kind);
  glActiveTexture(GL_TEXTURE0 + kUpload);
  u8 pixel[] = {u8(rgba >> 24), u8(rgba >> 16), u8(rgba >> 8), u8(rgba)};
  if (layers) glTexImage3D(kind, 0, GL_RGBA8, 1, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
  else glTexImage2D(kind, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
  for (GLenum p : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(kind, p, GL_NEAREST);
  return id;
}

struct Texture::Loading {
  u32 version;
  bool data, mipmaps, done = false;
  std::shared_ptr<std::vector<Picture>> levels = std::make_shared<std::vector<Picture>>();  // mipmaps behind the picture
  u32 id = 0;                                                                               // on the card, while rows come
  size_t level = 0;
  int row = 0;  // the next one
};

static void read(const std::function<Picture()>& load, Picture& p, bool data) {
  p = load();
  if (p.empty()) p = {1, 1, {255, 0, 255, 255}};
  if (!data) multiplyByAlpha(p.pixels);
}

// Each half as large as the one before. Layers stand one above the other and stay apart: they are squares.
static void addMipmaps(std::vector<Picture>& levels, bool layers) {
  auto even = [](int v) { return (v & (v - 1)) == 0; };
  if (!even(levels[0].width) || (layers ? levels[0].height % levels[0].width != 0 : !even(levels[0].height))) return;
  while (levels.back().width > 1 || (!layers && levels.back().height > 1)) {
    const Picture& from = levels.back();
    Picture to{std::max(from.width / 2, 1), std::max(from.height / 2, 1), {}};
    to.pixels.resize(size_t(to.width) * size_t(to.height) * 4);
    size_t right = from.width > 1 ? 4 : 0, row = size_t(from.width) * 4, below = from.height > 1 ? row : 0;
    for (int y = 0; y < to.height; ++y) {
      const u8* p = &from.pixels[size_t(y) * 2 * row];
      u8* out = &to.pixels[size_t(y) * size_t(to.width) * 4];
      for (int x = 0; x < to.width; ++x, p += 2 * right, out += 4)
        for (size_t c = 0; c < 4; ++c) out[c] = u8((p[c] + p[c + right] + p[c + below] + p[c + right + below] + 2) / 4);
    }
    levels.push_back(std::move(to));
  }
}

// A slow texture is read beside the frame and goes to the card a few rows a frame. True when it is there, whole.
bool Gpu::arrives(Texture& t, bool data, bool layers, bool mipmaps) {
  constexpr size_t kMostInAFrame = 2 << 20;  // bytes
  if (!t.loading || t.loading->version != t.version || t.loading->data != data) {
    dropUnfinished(t);
    auto l = t.loading = std::make_shared<Texture::Loading>(Texture::Loading{t.version, data, mipmaps});
    auto work = [=, load = t.load, levels = l->levels] {
      read(load, levels->emplace_back(), data);
      if (mipmaps) addMipmaps(*levels, layers);
    };
    the<Worker>().run(work, [l] { l->done = true; });
    return false;
  }
  auto l = t.loading;
  auto& levels = *l->levels;
  if (!l->done || uploaded_ >= kMostInAFrame) return false;
  if (levels.empty()) levels.push_back({1, 1, {255, 0, 255, 255}});  // reading it has failed
  GLenum kind = layers ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
  bool fresh = !l->id;
  if (fresh) glGenTextures(1, &l->id), textures_[l->id] = &t;
  bind(kUpload, l->id, kind);
  glActiveTexture(GL_TEXTURE0 + kUpload);
  for (size_t i = 0; fresh && i < levels.size(); ++i) {
    const Picture& p = levels[i];
    if (layers)
      glTexImage3D(kind, int(i), GL_RGBA8, p.width, p.width, std::max(p.height / p.width, 1), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   nullptr);
    else glTexImage2D(kind, int(i), GL_RGBA8, p.width, p.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  }
  for (; l->level < levels.size(); ++l->level, l->row = 0) {
    const Picture& p = levels[l->level];
    size_t row = size_t(p.width) * 4;
    int high = layers ? p.width : p.height, end = layers ? std::max(p.height / p.width, 1) * p.width : p.height;
    while (l->row < end) {
      if (uploaded_ >= kMostInAFrame) return false;
      int y = l->row % high, rows = std::min(high - y, int((kMostInAFrame - uploaded_) / row) + 1);
      const u8* from = &p.pixels[size_t(l->row) * row];
      if (layers) glTexSubImage3D(kind, int(l->level), 0, y, l->row / high, p.width, rows, 1, GL_RGBA, GL_UNSIGNED_BYTE, from);
      else glTexSubImage2D(kind, int(l->level), 0, y, p.width, rows, GL_RGBA, GL_UNSIGNED_BYTE, from);
      uploaded_ += size_t(rows) * row;
      l->row += rows;
    }
  }
  u32 id = std::exchange(l->id, 0);
  release(t);
  t.graphicsId = id;
  t.width = levels[0].width, t.height = levels[0].height;
  if (mipmaps && levels.size() == 1) bind(kUpload, id, kind), glGenerateMipmap(kind);
  return true;
}
void Gpu::dropUnfinished(Texture& t) {
  if (t.loading && t.loading->id) {
    textures_.erase(t.loading->id);
    glDeleteTextures(1, &t.loading->id);
    bound_ = {};
  }
  t.loading = {};
}

u32 Gpu::textureId(Texture* t, bool data, bool layers, bool mipmaps, u32 meanwhile) {
  if (!t) return white_;
  constexpr u8 kMipmaps = 4;  // once there are some they stay
  mipmaps |= t->mipmaps || (t->uploadedAs & kMipmaps);
  u8 as = u8(data | layers << 1 | (mipmaps ? kMipmaps : 0) | 8);
  bool current = t->graphicsId && t->uploaded == t->version;
  if (current && (t->uploadedAs == as || !t->load)) return t->graphicsId;
  bool alike = t->graphicsId && (t->uploadedAs | kMipmaps) == (as | kMipmaps);
  bool anew = t->load && !(current && alike), beside = anew && t->slow && !the<Glyphs>().wait;
  Picture picture;
  if (beside && !arrives(*t, data, layers, mipmaps)) return alike ? t->graphicsId : plain(meanwhile, layers);
  if (anew && !beside) {
    read(t->load, picture, data);
    if (!alike) release(*t);
  }
  bool fresh = !t->graphicsId;
  if (fresh) glGenTextures(1, &t->graphicsId), textures_[t->graphicsId] = t;
  t->uploaded = t->version;
  t->uploadedAs = as;
  GLenum kind = layers ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
  bind(kUpload, t->graphicsId, kind);
  glActiveTexture(GL_TEXTURE0 + kUpload);
  if (const Picture& p = picture; !p.empty()) {
    t->width = p.width;
    t->height = p.height;
    if (layers)
      glTexImage3D(kind, 0, GL_RGBA8, p.width, p.width, std::max(p.height / p.width, 1), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   p.pixels.data());
    else glTexImage2D(kind, 0, GL_RGBA8, p.width, p.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, p.pixels.data());
  } else if (!t->load && !t->alpha.empty()) {
    uploadAlpha(*t, fresh);
  }
  if (mipmaps && !beside) glGenerateMipmap(kind);
  GLint smooth = t->smooth ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth);
  glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, smooth);
  for (GLenum p : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(kind, p, t->repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  return t->graphicsId;
}
void Gpu::uploadAlpha(Texture& t, bool whole) {
  auto area = std::exchange(t.dirty, {});
  if (whole || area.width == 0 || area.height == t.height) {  // perhaps it has grown
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, t.width, t.height, 0, GL_RED, GL_UNSIGNED_BYTE, t.alpha.data());
    return;
  }
  glPixelStorei(GL_UNPACK_ROW_LENGTH, t.width);
  glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RED, GL_UNSIGNED_BYTE,
                  t.alpha.data() + size_t(area.y) * size_t(t.width) + size_t(area.x));
  glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}
void Gpu::release(Texture& t) {
  dropUnfinished(t);
  if (!t.graphicsId) return;
  textures_.erase(t.graphicsId);
  glDeleteTextures(1, &t.graphicsId);
  t.graphicsId = 0;
  t.uploadedAs = 0;
  bound_ = {};
}
void Gpu::sweep() {
  uploaded_ = 0;
  std::erase_if(textures_, [](auto& t) {
    if (!t.second) glDeleteTextures(1, &t.first);
    return !t.second;
  });
}
