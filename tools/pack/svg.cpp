#include "svg.h"

#include <librsvg/rsvg.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace {
// Shapes are drawn without soft edges, four times as large, and each pixel is the mean of its samples: no seam shines through
// between two neighbours, and with so few different colours the pictures pack a third smaller.
constexpr int kSamples = 4;
constexpr sv kCrisp = "*{shape-rendering:crispEdges}";

class Canvas {
 public:
  Canvas(int width, int height)
      : width_(width),
        height_(height),
        surface_(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width * kSamples, height * kSamples)),
        cairo_(cairo_create(surface_)) {}
  ~Canvas() { cairo_destroy(cairo_), cairo_surface_destroy(surface_); }
  Canvas(const Canvas&) = delete;
  Canvas& operator=(const Canvas&) = delete;

  bool draw(RsvgHandle* svg, const char* part = nullptr) {  // all of it without one
    RsvgRectangle all{0, 0, f64(width_ * kSamples), f64(height_ * kSamples)};
    return rsvg_handle_render_layer(svg, cairo_, part, &all, nullptr);
  }
  Picture picture() const;

 private:
  int width_, height_;
  cairo_surface_t* surface_;
  cairo_t* cairo_;
};
Picture Canvas::picture() const {
  cairo_surface_flush(surface_);
  Picture p{width_, height_, std::vector<u8>(size_t(width_) * size_t(height_) * 4)};
  const u8* rows = cairo_image_surface_get_data(surface_);
  const int stride = cairo_image_surface_get_stride(surface_);
  for (int y = 0; y < height_; ++y)
    for (int x = 0; x < width_; ++x) {
      int sum[4] = {};  // b, g, r, a, multiplied by alpha
      for (int v = 0; v < kSamples; ++v)
        for (int i = 0; i < kSamples * 4; ++i) sum[i % 4] += rows[(y * kSamples + v) * stride + x * kSamples * 4 + i];
      u8* to = &p.pixels[(size_t(y) * size_t(width_) + size_t(x)) * 4];
      const int alpha = sum[3], samples = kSamples * kSamples;
      for (int c = 0; c < 3; ++c) to[c] = alpha ? u8(std::min(255, (sum[2 - c] * 255 + alpha / 2) / alpha)) : 0;
      to[3] = u8((alpha + samples / 2) / samples);
    }
  return p;
}

void setStyle(RsvgHandle* svg, const std::string& style) {
  rsvg_handle_set_stylesheet(svg, reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
}
std::shared_ptr<RsvgHandle> opened(const std::filesystem::path& path) {
  GError* error = nullptr;
  RsvgHandle* svg = rsvg_handle_new_from_file(path.c_str(), &error);
  if (!svg) {
    std::string why = error ? error->message : "unreadable";
    g_clear_error(&error);
    throw std::runtime_error(str(path.string(), ": ", why));
  }
  setStyle(svg, std::string(kCrisp));
  return {svg, g_object_unref};
}
}  // namespace

Drawn drawSvg(const std::filesystem::path& path, f32 scale) {
  auto svg = opened(path);
  gdouble width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height) || width < 1 || height < 1 || width > 4096 ||
      height > 4096)
    throw std::runtime_error(str(path.string(), ": needs a width and a height"));
  Canvas canvas(int(std::ceil(width * scale)), int(std::ceil(height * scale)));
  if (!canvas.draw(svg.get())) throw std::runtime_error(str(path.string(), ": cannot be drawn"));
  return {canvas.picture(), f32(width), f32(height)};
}

SvgParts::SvgParts(const std::filesystem::path& folder) {
  for (auto& e : std::filesystem::directory_iterator(folder))
    if (e.path().extension() == ".svg") sheets_.push_back(opened(e.path()));
  std::ifstream in(folder / "colours.txt");
  for (std::string line; std::getline(in, line);) {
    auto w = split(line, ' ');
    if (w.size() != 4 || w[0] == "//") continue;
    std::string& style = materials_[std::string(w[0])] = kCrisp;
    for (size_t tone = 0; tone < 3; ++tone)
      style += str(".", "lmd"[tone], "{fill:#", w[tone + 1], "}.", "LMD"[tone], "{fill:none;stroke:#", w[tone + 1],
                   ";stroke-linecap:round;stroke-linejoin:round}");
  }
}

Drawn SvgParts::draw(std::span<const sv> parts) const {
  constexpr int kSize = 100;
  Canvas canvas(kSize, kSize);
  for (sv part : parts) {
    const size_t colon = part.find(':');
    const std::string id = str("#", part.substr(0, colon));
    auto sheet = std::find_if(sheets_.begin(), sheets_.end(), [&](auto& s) { return rsvg_handle_has_sub(s.get(), id.c_str()); });
    if (sheet == sheets_.end()) throw std::runtime_error(str("there is no part \"", id.substr(1), "\""));
    if (colon != sv::npos) {
      auto material = materials_.find(part.substr(colon + 1));
      if (material == materials_.end()) throw std::runtime_error(str("there is no material \"", part.substr(colon + 1), "\""));
      setStyle(sheet->get(), material->second);
    }
    if (!canvas.draw(sheet->get(), id.c_str())) throw std::runtime_error(str("the part \"", id.substr(1), "\" cannot be drawn"));
  }
  return {canvas.picture(), kSize, kSize};
}
