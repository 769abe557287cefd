#include "svg.h"

#include <librsvg/rsvg.h>

#include "engine/core/log.h"

Drawn drawSvg(const std::filesystem::path& path, f32 scale) {
  GError* error = nullptr;
  RsvgHandle* svg = rsvg_handle_new_from_file(path.c_str(), &error);
  if (!svg) {
    std::string why = error ? error->message : "unreadable";
    g_clear_error(&error);
    throw std::runtime_error(str(path.string(), ": ", why));
  }
  gdouble width = 0, height = 0;
  if (!rsvg_handle_get_intrinsic_size_in_pixels(svg, &width, &height) || width < 1 || height < 1 || width > 4096 ||
      height > 4096) {
    g_object_unref(svg);
    throw std::runtime_error(str(path.string(), ": needs a width and a height"));
  }
  Drawn d{{int(std::ceil(width * scale)), int(std::ceil(height * scale)), {}}, f32(width), f32(height)};
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, d.picture.width, d.picture.height);
  cairo_t* cairo = cairo_create(surface);
  RsvgRectangle all{0, 0, f64(d.picture.width), f64(d.picture.height)};
  bool ok = rsvg_handle_render_document(svg, cairo, &all, &error);
  g_clear_error(&error);
  cairo_surface_flush(surface);
  const u8* rows = cairo_image_surface_get_data(surface);
  int stride = cairo_image_surface_get_stride(surface);
  d.picture.pixels.resize(size_t(d.picture.width) * size_t(d.picture.height) * 4);
  for (int y = 0; y < d.picture.height; ++y)
    for (int x = 0; x < d.picture.width; ++x) {
      const u8* from = rows + y * stride + x * 4;  // b, g, r, a, multiplied by alpha
      u8* to = &d.picture.pixels[(size_t(y) * size_t(d.picture.width) + size_t(x)) * 4];
      u8 a = to[3] = from[3];
      for (int c = 0; c < 3; ++c) to[c] = a ? u8(std::min(255, (from[2 - c] * 255 + a / 2) / a)) : 0;
    }
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
  g_object_unref(svg);
  if (!ok) throw std::runtime_error(str(path.string(), ": cannot be drawn"));
  return d;
}
