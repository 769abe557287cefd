// A mesh that renderers show. "quad" (one unit, upright, seen from -z) and "floor" (lying, seen from above) are always there.
#pragma once
#include "engine/model/mesh.h"
#include "engine/render/material.h"

struct Mesh : Asset {
  MeshData data;                   // without its triangles once the card has those of a mesh that can be read again
  u32 version = 0;                 // another one after every change of the data
  std::function<MeshData()> read;  // again: a phone may take the card away with all that is on it

  static Mesh* find(sv name);
  static std::unique_ptr<Mesh> of(MeshData);
  std::unique_ptr<Mesh> copy() { return of(whole()); }
  void changed() { ++version; }
  const MeshData& whole();  // with its triangles
  void isOnCard();          // says the renderer

  size_t parts() const { return materials_.size(); }
  Material* material(size_t part) const { return part < materials_.size() ? materials_[part].get() : nullptr; }

 private:
  void findMaterials();
  std::vector<Ref<Material>> materials_;  // of the parts: by name, or plain ones of the shader of that name
};
