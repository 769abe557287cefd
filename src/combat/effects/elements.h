// The colours of the five elements, on models and particles.
#pragma once
#include "engine/render/renderer.h"

struct ElementalMaterialData {
  i32 ID = 0;                           // which of the renderer's materials
  std::vector<Ref<::Texture>> Texture;  // by element; without one for it the material takes its colour
};
RECORD(ElementalMaterialData, ID, Texture)

struct ElementalMaterial : Component {
  Ref<MeshRenderer> Renderer;
  std::vector<ElementalMaterialData> Data;
  bool _isMapObject = false;  // has the element of the map

  void SetElementalAttribute(u8 element);  // none: it keeps what it has
  void onCreate() override;
  void onEnable() override;
  void onDisable() override;
  static void SetModelElement(SceneObject* model, u8 element);
};
