// What a camera sees, as a part of a window: <o …><RawImage/><LivePicture/> <o id="camera" position="…"><Camera/></o></o>
#include "engine/core/client.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace {
struct LivePicture : Component {
  Need<Camera> camera;
  Need<RawImage> image;

  void onEnable() override {
    const Vec2 size = Rect::of(object)->extent() * the<Canvases>().pixelsPerUnit();
    const i32 width = std::max(i32(size.x), 1), height = std::max(i32(size.y), 1);
    RenderTarget::fit(_target, width, height, true, 4);
    camera->target = _target.get();
    image->uv = {{0, 1}, {1, 0}};  // drawn pictures stand on their heads
    image->setTexture(&_target->texture);
  }
  void onDisable() override {
    if (_target) _target->release();
  }

 private:
  std::unique_ptr<RenderTarget> _target;
};
COMPONENT(LivePicture, Component, camera, image)
}  // namespace
