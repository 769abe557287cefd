// What opened bundles hold, found by name. An entry becomes an object at its first use and stays until its bundle is closed.
// Built-in bundles ship with the program and are seen by everybody; downloaded ones only by those who name them, and by
// their own templates. A kind of asset says once how an entry becomes one:
//   static const AssetMaker meshes{EntryType::Mesh, [](const Bundle::Entry& e, Contents&) -> std::unique_ptr<Asset> { … }};
//   Mesh* Mesh::find(sv name) { return static_cast<Mesh*>(findAsset(name, EntryType::Mesh)); }
#pragma once
#include "engine/bundle/bundle.h"
#include "engine/core/kind.h"

class TemplateSource;
struct Template;

class Contents : public Thing {
 public:
  Contents(std::shared_ptr<Bundle>, bool builtIn);  // use openContents

  Asset* find(sv name, EntryType);  // none when it is missing, or unusable: the log says why
  Template* findTemplate(sv name);  // of its own
  const Bundle& bundle() const { return *bundle_; }
  std::shared_ptr<const Bundle> kept() const { return bundle_; }  // for jobs beside the frame that read its bytes
  bool builtIn() const { return builtIn_; }

 private:
  friend void closeContents(Contents*);
  std::shared_ptr<Bundle> bundle_;
  bool builtIn_;
  std::vector<std::optional<std::unique_ptr<Asset>>> made_;  // by place among the entries; none: unusable
  const TemplateSource* templates_ = nullptr;
};

Contents* openContents(std::shared_ptr<Bundle>, bool builtIn);
void closeContents(Contents*);         // with every object made from it; none is allowed
Asset* findAsset(sv name, EntryType);  // built-in; a downloaded template or asset that is being read finds its own first

struct AssetMaker {
  // May throw: the entry is unusable. Clips come packed, as they are read at their first use.
  using Make = std::unique_ptr<Asset> (*)(const Bundle::Entry&, Contents&);
  AssetMaker(EntryType, Make);
};

// The place of a sprite in its atlas, as the packer writes it.
struct SpriteEntry {
  std::string texture;
  f32 left, top, right, bottom;  // 0 to 1, y down
  f32 width, height;             // units
  f32 border[4];                 // left, bottom, right, top
};
std::vector<u8> write(const SpriteEntry&);
SpriteEntry readSprite(std::span<const u8>);
