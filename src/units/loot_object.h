// An item on the ground: its picture, its name on a label, a glow and sparks for what is worth a look.
#pragma once
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "items/item.h"

struct DecalController;
struct LootData;

struct LootObject : Component {
  Need<SpriteRenderer> Renderer, Background;
  Need<SceneObject> NameObject;
  Need<WorldText> _name;
  Vec2 Padding;                           // of the label around its text
  std::vector<Ref<Sprite>> _backgrounds;  // usual, ancient
  Need<DecalController> _glow;
  Need<SceneObject> _particleSystem;
  Need<Collider> _collider;

  void SetData(const LootData&);
  void SetItemName();
  void SetDisplayName();

  void onCreate() override;
  void onDisable() override;
  void onLateFrame() override;

 private:
  u32 _index = 0;
  std::optional<Item> _item;
};
