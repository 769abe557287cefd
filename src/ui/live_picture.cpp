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
    if (target_ && target_->width() == width && target_->height() == height) return;
    target_ = std::make_unique<RenderTarget>(width, height, true, 4);
    camera->target = target_.get();
    image->uv = {{0, 1}, {1, 0}};  // drawn pictures stand on their heads
    image->setTexture(&target_->texture);
  }
  void onDisable() override {
    if (target_) target_->release();
  }

 private:
  std::unique_ptr<RenderTarget> target_;
};
COMPONENT(LivePicture, Component, camera, image)
}  // namespace
