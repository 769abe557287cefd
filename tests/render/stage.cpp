#include "tests/render/stage.h"

#include <epoxy/gl.h>

#include <fstream>

#include "engine/render/ground_height.h"
#include "engine/ui/canvas.h"
#include "tests/paths.h"

Stage::Stage() {
  if (!the<Graphics>().start()) throw std::runtime_error("no graphics");
  screen = std::make_unique<RenderTarget>(200, 150, true);
  the<Canvases>().setDisplay({200, 150}, {{0, 0}, {200, 150}}, false);
  the<Glyphs>().wait = true;
  light = add<MapLight>();
  light->vignette = 0;
  auto* eye = object("camera");
  eye->setPosition({10, 14, -10});
  eye->lookAt({});
  camera = eye->add<Camera>();
  camera->fieldOfView = 12;
  camera->background = colorOf(0x8FA8B8FF);
}

Stage::~Stage() { EXPECT_EQ(glGetError(), u32(GL_NO_ERROR)); }

Material* Stage::material(sv shader) {
  auto m = materials_.emplace_back(std::make_shared<Material>());
  m->setShader(shader);
  return m.get();
}
Texture* Stage::texture(int w, int h, std::function<u32(int, int)> rgba) {
  Texture& t = textures_.emplace_back();
  t.load = [=] {
    Picture p{w, h, {}};
    for (int y = 0; y < h; ++y)
      for (int x = 0; x < w; ++x)
        for (int shift : {24, 16, 8, 0}) p.pixels.push_back(u8(rgba(x, y) >> shift));
    return p;
  };
  return &t;
}
Mesh* Stage::keep(MeshData d) {
  d.measure();
  return meshes_.emplace_back(Mesh::of(std::move(d))).get();
}

static Vertex vertex(Vec3 p, Vec3 n, Color c) {
  Vertex v;
  v.position = p;
  n = normalized(n) * 127;
  v.normal[0] = i8(n.x), v.normal[1] = i8(n.y), v.normal[2] = i8(n.z);
  u32 bytes = c.rgba();
  for (int i = 0; i < 4; ++i) v.color[i] = u8(bytes >> (24 - 8 * i));
  v.uv[0] = p.x, v.uv[1] = p.z;
  return v;
}
static void grid(MeshData& d, u32 first, u32 across, u32 down) {
  for (u32 y = 0; y < down; ++y)
    for (u32 x = 0; x < across; ++x) {
      u32 a = first + y * (across + 1) + x, b = a + across + 1;
      d.indices.insert(d.indices.end(), {a, b, b + 1, a, b + 1, a + 1});
    }
}
Mesh* Stage::floor(f32 half, Color c, sv shader, f32 (*height)(f32, f32)) {
  if (height) the<GroundHeight>().at = height;
  auto& h = the<GroundHeight>().at;
  MeshData d;
  for (f32 z = -half; z <= half; ++z)
    for (f32 x = -half; x <= half; ++x)
      d.vertices.push_back(vertex({x, h(x, z), z}, {h(x - 0.5f, z) - h(x + 0.5f, z), 1, h(x, z - 0.5f) - h(x, z + 0.5f)}, c));
  grid(d, 0, u32(half * 2), u32(half * 2));
  d.parts = {{std::string(shader), 0, u32(d.indices.size())}};
  return keep(std::move(d));
}
Mesh* Stage::ball(sv shader, Color c, u8 gloss, f32 radius) {
  MeshData d;
  for (int y = 0; y <= 12; ++y)
    for (int x = 0; x <= 16; ++x) {
      f32 a = f32(x) / 16 * 6.2832f, b = f32(y) / 12 * 3.1416f;
      Vec3 n{std::cos(a) * std::sin(b), std::cos(b), std::sin(a) * std::sin(b)};
      d.vertices.push_back(vertex(n * radius, n, c));
      d.vertices.back().surface[1] = gloss;
    }
  grid(d, 0, 16, 12);
  d.parts = {{std::string(shader), 0, u32(d.indices.size())}};
  return keep(std::move(d));
}
Mesh* Stage::box(sv shader, Vec3 half, Color c) {
  MeshData d;
  for (Vec3 n : {Vec3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}) {
    Vec3 u{n.y, n.z, n.x}, v = cross(n, u);
    u32 first = u32(d.vertices.size());
    for (f32 b : {-1.f, 1.f})
      for (f32 a : {-1.f, 1.f}) d.vertices.push_back(vertex((n + u * a + v * b) * half, n, c));
    grid(d, first, 1, 1);
  }
  d.parts = {{std::string(shader), 0, u32(d.indices.size())}};
  return keep(std::move(d));
}

Picture Stage::draw() {
  frames(1);
  the<Cameras>().draw(screen.get(), 0, 0);
  return the<Graphics>().read();
}

void Stage::expect(const char* name, const Picture& p, bool hasDots) {
  namespace fs = std::filesystem;
  fs::path wanted = fs::path(kSourceRoot) / "tests/render/pictures" / (name + std::string(".png"));
  fs::path got = fs::path(kBuildRoot) / "pictures" / wanted.filename();
  bool renew = std::getenv("RENEW_PICTURES");
  auto save = [&](const fs::path& file) {
    fs::create_directories(file.parent_path());
    auto png = writePng(p);
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<char*>(png.data()), i64(png.size()));
  };
  if (renew) save(wanted);
  std::ifstream in(wanted, std::ios::binary);
  std::vector<char> file{std::istreambuf_iterator<char>(in), {}};
  Picture w = readPicture({reinterpret_cast<u8*>(file.data()), file.size()});
  ASSERT_EQ(w.pixels.size(), p.pixels.size()) << wanted;
  constexpr std::pair<int, int> kAround[] = {{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}};
  const std::span places(kAround, hasDots ? std::size(kAround) : 1);
  f64 sum = 0;
  int far = 0;
  for (int y = 0; y < p.height; ++y)
    for (int x = 0; x < p.width; ++x) {
      int least = 255;
      for (auto [dx, dy] : places) {
        if (x + dx < 0 || y + dy < 0 || x + dx >= p.width || y + dy >= p.height) continue;
        const u8 *a = &p.pixels[size_t(y * p.width + x) * 4], *b = &w.pixels[size_t((y + dy) * p.width + x + dx) * 4];
        int most = 0;
        for (size_t k = 0; k < 3; ++k) most = std::max(most, std::abs(int(a[k]) - int(b[k])));
        least = std::min(least, most);
      }
      sum += least;
      far += least > 24;
    }
  f64 pixels = f64(p.pixels.size()) / 4;
  bool alike = sum / pixels < 1.5 && far / pixels < 0.01;
  if (!alike) save(got);
  EXPECT_TRUE(alike) << name << ": " << sum / pixels << " off on average, " << far / pixels * 100 << " % far off; see " << got;
}

Color at(const Picture& p, int x, int y) {
  const u8* b = &p.pixels[(size_t(y) * size_t(p.width) + size_t(x)) * 4];
  return {f32(b[0]) / 255, f32(b[1]) / 255, f32(b[2]) / 255, f32(b[3]) / 255};
}
