// What cameras see: meshes, figures with bones, sprites and texts that stand in the world. Lines, marks and particles have
// files of their own. Sprites and texts are read from the side of their -z.
#pragma once
#include "engine/render/draw_list.h"
#include "engine/render/sprite.h"
#include "engine/text/layout.h"

struct Renderer : Component {
  std::vector<Ref<Material>> materials;  // one a part, in place of the mesh's own
  i32 sortOrder = 0;                     // of what blends: higher ones on top, before the distance counts
  bool above = false;                    // on the finished picture: sharp whatever the world's resolution is, and behind nothing

  size_t materialCount() const;
  Material* material(size_t part = 0) const;  // none when there is none
  Material* own(size_t part = 0);             // a copy for this object alone; made at the first call, ends with this component
  void setMaterial(Ref<Material>, size_t part = 0);

  void setSortLayer(sv name);  // "Default", "Foreground", "New Layer 2": later ones on top
  u8 sortLayer() const { return layer_; }

  virtual Box3 bounds() const { return {}; }  // in the world; an empty one is never seen
  virtual void draw(DrawList&) {}

  void onEnable() override;
  void onDisable() override;

 protected:
  virtual Material* usualMaterial(size_t) const { return nullptr; }
  virtual size_t usualCount() const { return 1; }

 private:
  std::vector<std::shared_ptr<Material>> own_;
  u8 layer_ = 0;
};

struct MeshRenderer : Renderer {
  Ref<Mesh> mesh;
  bool still = false;  // never moves: its shadow is kept
  bool castsShadow = true;

  void setStill(bool);
  virtual void drawAs(DrawList&, const Renderer& by, const Material&, Vec4 value = {});  // all parts in one material

  Mesh* ownMesh();  // a copy for this object alone, whose vertices may change
  Box3 bounds() const override;
  void draw(DrawList&) override;
  void onEnable() override;
  void onDisable() override;

 protected:
  Material* usualMaterial(size_t part) const override { return mesh ? mesh->material(part) : nullptr; }
  size_t usualCount() const override { return mesh ? mesh->parts() : 0; }

 private:
  std::unique_ptr<Mesh> ownMesh_;
};

struct SkinnedRenderer : MeshRenderer {
  Ref<PoseSource> pose;  // none: the nearest one at or above the object
  void drawAs(DrawList&, const Renderer& by, const Material&, Vec4 value = {}) override;
  void follow(PoseSource*, std::vector<u8> bones = {});  // bones: which one of the pose moves each of the mesh's; none: the same
  void draw(DrawList&) override;
  void onDisable() override;

 private:
  PoseSource* mover();
  Ref<PoseSource> found_;  // above the object
  std::vector<u8> order_;
};

// The visible mesh of another object once more, larger and with a material of its own: glowing skins around items.
struct MeshShell : Renderer {
  Ref<SceneObject> around;  // none: the parent
  f32 growth = 0.02f;       // units
  Box3 bounds() const override;
  void draw(DrawList&) override;
};

struct SpriteRenderer : Renderer {
  Ref<Sprite> sprite;
  Color color;
  Vec2 size;  // units; 0: a hundredth of the sprite's own. Borders keep theirs
  Box3 bounds() const override;
  void draw(DrawList&) override;
};

struct WorldText : Renderer {
  std::string text;
  Color color;
  std::optional<Color> lowerColor;  // of the letters' feet, when it is another one
  f32 size = 0.3f;                  // of the letters, in units
  f32 width = 0;                    // wraps there; 0: never
  f32 outline = 0.1f;               // of the letters' size
  Color outlineColor{0.04f, 0.06f, 0.07f, 1};
  Align align = Align::Center;
  bool rich = false;  // knows the canvas' tags

  void set(std::string s) { text = std::move(s); }
  Vec2 measured() const { return layout().size; }  // units; the middle is at the object's place
  Box3 bounds() const override;
  void draw(DrawList&) override;

 private:
  const TextLayout& layout() const;
  mutable TextLayout layout_;
  mutable std::string laidOut_;
  mutable f32 laidOutAt_[2] = {-1, -1};
  mutable u32 glyphs_ = 0, epoch_ = 0;
};

class Renderers {  // the<Renderers>()
 public:
  const std::vector<Renderer*>& all() const { return all_; }
  u32 stillChanges = 0;  // grows when something that casts a shadow has come or gone

 private:
  friend struct Renderer;
  std::vector<Renderer*> all_;
};

Box3 placed(const Box3&, const Mat4&);
