// Small bundles for tests.
#pragma once
#include "engine/bundle/contents.h"
#include "engine/render/sprite.h"

inline std::span<const u8> bytesOf(sv s) { return {reinterpret_cast<const u8*>(s.data()), s.size()}; }
inline sv textOf(std::span<const u8> b) { return {reinterpret_cast<const char*>(b.data()), b.size()}; }

struct TestEntry {
  std::string name;
  EntryType type;
  std::string text;
};
// The sprites are white, 2 by 2 units, from one atlas.
inline std::shared_ptr<Bundle> makeBundle(const std::vector<TestEntry>& entries, const std::vector<std::string>& sprites = {},
                                          const std::string& atlas = "atlas") {
  BundleWriter w;
  for (auto& e : entries) w.add(e.name, e.type, bytesOf(e.text));
  for (auto& s : sprites) w.add(s, EntryType::Sprite, write(SpriteEntry{atlas, 0, 0, 1, 1, 2, 2, {}}));
  if (!sprites.empty()) w.add(atlas, EntryType::Texture, writePng({2, 2, Bytes(16, 255)}));
  return Bundle::read(w.finish(), "test");
}
