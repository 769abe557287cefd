// Pictures, textures and sprites as data: they exist without a graphics card, which gets the pixels at their first use.
#pragma once
#include "engine/core/kind.h"
#include "engine/core/math.h"

struct Picture {
  int width = 0, height = 0;
  std::vector<u8> pixels;  // RGBA, first row on top, colours not multiplied by alpha
  bool empty() const { return pixels.empty(); }
};
Picture readPicture(std::span<const u8> pngOrJpeg, int mostPixels = 64 << 20);  // empty when it is none, or larger
bool pictureSize(std::span<const u8> pngOrJpeg, int& width, int& height);
std::vector<u8> writePng(const Picture&);

struct Texture : Asset {
  int width = 0, height = 0;
  bool smooth = true, repeat = false, mipmaps = false;
  std::function<Picture()> load;     // asked when pixels are needed
  bool slow = false;                 // load takes long: it is asked beside the frame, and the texture shows later
  std::vector<u8> alpha;             // one byte a pixel: all there is when load is empty, else where a picture can be touched
  u32 graphicsId = 0, uploaded = 0;  // these belong to the renderer
  u8 uploadedAs = 0;
  bool readsAlpha = false;
  struct Loading;
  std::shared_ptr<Loading> loading;
  u32 version = 0;  // grows when the pixels have changed
  struct Area {
    int x = 0, y = 0, width = 0, height = 0;
  } dirty;  // what has changed since the renderer last looked; nothing: all
  void touch(int x, int y, int w, int h);
  static Texture* find(sv name);
};

struct Sprite : Asset {
  Ref<Texture> texture;
  Box2 place;   // in the texture, 0 to 1, y down as its pixels
  Vec2 size;    // in canvas units
  Vec4 border;  // left, bottom, right, top in units, for nine slices; 0 when it has none
  static Sprite* find(sv name);
};
f32 alphaAt(const Sprite&, Vec2 at);  // 0 to 1 from the lower left; 1 while the texture's pixels are being read
