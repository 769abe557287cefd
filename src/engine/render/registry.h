// Textures, sprites and materials by name. Opened bundles add theirs; what is added twice replaces the first in place,
// so that references stay.
#pragma once
#include "engine/render/material.h"
#include "engine/render/sprite.h"

template <class T>
class Registry {
 public:
  T* find(sv name) const {
    auto i = all_.find(name);
    return i == all_.end() ? nullptr : i->second.get();
  }
  T& add(std::string name) {  // a new one, or the one that is there
    auto& place = all_[name];
    if (!place) place = std::make_unique<T>();
    place->name = std::move(name);
    return *place;
  }
  void remove(sv name) {
    if (auto i = all_.find(name); i != all_.end()) all_.erase(i);
  }
  auto begin() const { return all_.begin(); }
  auto end() const { return all_.end(); }

 private:
  std::map<std::string, std::unique_ptr<T>, std::less<>> all_;
};

struct Pictures {  // the<Pictures>()
  Registry<Texture> textures;
  Registry<Sprite> sprites;
  Registry<Material> materials;
};
