#include "svg.h"

#include <librsvg/rsvg.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace {
struct Canvas {
  cairo_surface_t* surface;
  cairo_t* cairo;
  Canvas(int width, int height)
      : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)), cairo(cairo_create(surface)) {}
  ~Canvas() { cairo_destroy(cairo), cairo_surface_destroy(surface); }
  Canvas(const Canvas&) = delete;
  Canvas& operator=(const Canvas&) = delete;
  Picture picture() const;
};
// Cairo's pixels are b, g, r, a and multiplied by alpha. At a soft edge the colour before that is known only roughly: where it
// can be that of an opaque neighbour, it is, for edges of one colour pack far better.
Picture Canvas::picture() const {
  cairo_surface_flush(surface);
  Picture p{cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface), {}};
  const u8* pixels = cairo_image_surface_get_data(surface);
  const int stride = cairo_image_surface_get_stride(surface);
  p.pixels.resize(size_t(p.width) * size_t(p.height) * 4);
  auto at = [&](int x, int y) { return pixels + y * stride + x * 4; };
  auto neighbour = [&](int x, int y) -> const u8* {
    const u8* own = at(x, y);
    for (int reach = 1; reach <= 2; ++reach)
      for (int v = std::max(0, y - reach); v <= std::min(p.height - 1, y + reach); ++v)
        for (int u = std::max(0, x - reach); u <= std::min(p.width - 1, x + reach); ++u) {
          const u8* other = at(u, v);
          auto fits = [&](int c) { return std::abs(other[c] * own[3] / 255 - own[c]) <= 1; };
          if (other[3] == 255 && fits(0) && fits(1) && fits(2)) return other;
        }
    return nullptr;
  };
  for (int y = 0; y < p.height; ++y)
    for (int x = 0; x < p.width; ++x) {
      const u8* from = at(x, y);
      u8* to = &p.pixels[(size_t(y) * size_t(p.width) + size_t(x)) * 4];
      const u8 a = to[3] = from[3];
      if (const u8* same = a && a < 255 ? neighbour(x, y) : nullptr)
        for (int c = 0; c < 3; ++c) to[c] = same[2 - c];
      else
        for (int c = 0; c < 3; ++c) to[c] = a ? u8(std::min(255, (from[2 - c] * 255 + a / 2) / a)) : 0;
    }
  return p;
}

std::shared_ptr<RsvgHandle> opened(const std::filesystem::path& path) {
  GError* error = nullptr;
  RsvgHandle* svg = rsvg_handle_new_from_file(path.c_str(), &error);
  if (!svg) {
    std::string why = error ? error->message : "unreadable";
    g_clear_error(&error);
    throw std::runtime_error(str(path.string(), ": ", why));
  }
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
  RsvgRectangle all{0, 0, std::ceil(width * scale), std::ceil(height * scale)};
  if (!rsvg_handle_render_document(svg.get(), canvas.cairo, &all, nullptr))
    throw std::runtime_error(str(path.string(), ": cannot be drawn"));
  return {canvas.picture(), f32(width), f32(height)};
}

SvgParts::SvgParts(const std::filesystem::path& folder) {
  for (auto& e : std::filesystem::directory_iterator(folder))
    if (e.path().extension() == ".svg") sheets_.push_back(opened(e.path()));
  std::ifstream in(folder / "colours.txt");
  for (std::string line; std::getline(in, line);) {
    auto w = split(line, ' ');
    if (w.size() != 4 || w[0] == "//") continue;
    std::string& style = materials_[std::string(w[0])];
    for (size_t tone = 0; tone < 3; ++tone)
      style += str(".", "lmd"[tone], "{fill:#", w[tone + 1], "}.", "LMD"[tone], "{fill:none;stroke:#", w[tone + 1],
                   ";stroke-linecap:round;stroke-linejoin:round}");
  }
}

Drawn SvgParts::draw(std::span<const sv> parts) const {
  constexpr int kSize = 100;
  Canvas canvas(kSize, kSize);
  RsvgRectangle all{0, 0, kSize, kSize};
  for (sv part : parts) {
    const size_t colon = part.find(':');
    const std::string id = str("#", part.substr(0, colon));
    auto sheet = std::find_if(sheets_.begin(), sheets_.end(), [&](auto& s) { return rsvg_handle_has_sub(s.get(), id.c_str()); });
    if (sheet == sheets_.end()) throw std::runtime_error(str("there is no part \"", id.substr(1), "\""));
    if (colon != sv::npos) {
      auto material = materials_.find(part.substr(colon + 1));
      if (material == materials_.end()) throw std::runtime_error(str("there is no material \"", part.substr(colon + 1), "\""));
      auto* style = reinterpret_cast<const guint8*>(material->second.data());
      rsvg_handle_set_stylesheet(sheet->get(), style, material->second.size(), nullptr);
    }
    if (!rsvg_handle_render_layer(sheet->get(), canvas.cairo, id.c_str(), &all, nullptr))
      throw std::runtime_error(str("the part \"", id.substr(1), "\" cannot be drawn"));
  }
  return {canvas.picture(), kSize, kSize};
}
