// What lies on the ground: pictures that follow it, such as rings around targets, and the shadows of units.
#pragma once
#include "engine/render/renderer.h"

struct GroundMark : Renderer {
  Ref<Sprite> sprite;  // none: the material's texture
  Color color;
  f32 size = 1;       // units from side to side, times the object's scale
  f32 strength = 1;   // up to 4
  u8 cover = 0;       // 0 adds light to the ground, 255 covers it
  f32 above = 0.03f;  // units over the ground

  Box3 bounds() const override;
  void draw(DrawList&) override;

 private:
  void place() const;
  struct Corner {
    Vec3 at;
    Vec2 uv;
  };
  mutable std::vector<Corner> corners_;  // four a piece; kept while the object stands still
  mutable Box3 bounds_;
  mutable std::array<f32, 8> placedFor_{};
};

// The shadow of a unit: every mesh at and below the object's parent, laid on the ground. Cheap enough for everybody in view.
struct UnitShadow : Renderer {
  Ref<SceneObject> unit;  // in place of the parent
  Box3 bounds() const override;
  void draw(DrawList&) override;

 protected:
  Material* usualMaterial(size_t) const override { return Material::plain("UnitShadow"); }

 private:
  mutable std::vector<MeshRenderer*> meshes_;
};

struct UnitBehind : UnitShadow {  // the unit once more, where something stands between it and the camera
 protected:
  Material* usualMaterial(size_t) const override { return Material::plain("UnitBehind"); }
};
