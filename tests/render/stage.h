// A small stage for pictures: drawn without a display, compared with those in tests/render/pictures.
// RENEW_PICTURES=1 writes them anew; look at every one of them before you commit it.
#pragma once
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "tests/fixture.h"

struct Stage : ClientTest {
  Stage();
  ~Stage() override;  // fails when the card complained
  std::unique_ptr<RenderTarget> screen;
  Camera* camera = nullptr;
  MapLight* light = nullptr;

  template <class T>
  T* add(Vec3 at = {}, SceneObject* parent = nullptr) {
    auto* o = object("thing", parent);
    o->setPosition(at);
    return o->add<T>();
  }
  Material* material(sv shader);  // to be changed
  Texture* texture(int w, int h, std::function<u32(int x, int y)> rgba);
  Mesh* keep(MeshData);
  Mesh* floor(f32 half, Color, sv shader = "Lit", f32 (*height)(f32, f32) = nullptr);
  Mesh* ball(sv shader, Color, u8 gloss = 0, f32 radius = 0.5f);
  Mesh* box(sv shader, Vec3 half, Color);

  Picture draw();  // the screen after one more frame
  void expect(const char* name) { expect(name, draw()); }
  void expect(const char* name, const Picture&, bool hasDots = false);  // drivers place dots up to a pixel apart

 private:
  std::vector<std::unique_ptr<Mesh>> meshes_;
  std::vector<std::shared_ptr<Material>> materials_;
  std::deque<Texture> textures_;
};
Color at(const Picture&, int x, int y);
