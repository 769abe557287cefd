// The five elements, as items, skills and units carry them.
#pragma once
#include "data/language.h"
#include "engine/render/sprite.h"

struct ElementAttributeType {
  enum : u8 { NONE, FIRE, WATER, EARTH, WIND, DARKNESS, MAX };
  static bool Is(i32 id) { return id > NONE && id < MAX; }
  static std::string GetName(u8 id) { return Is(id) ? TextManager::GetText(111 + id) : ""; }
  static Color GetColor(u8 id) {
    constexpr u32 colors[] = {0xFFFFFFFF, 0xFF471AFF, 0x66B3FFFF, 0xFFBF00FF, 0x39E600FF, 0xA31AFFFF};
    return colorOf(colors[Is(id) ? id : 0]);
  }
  static i32 GetDamageColor(u8 id) { return Is(id) ? id + 8 : -1; }  // of floating numbers
};

struct ElementMarks {  // the<ElementMarks>(): their pictures, each a texture of its own, in that order; brought by the world's
                       // menu, for good
  std::vector<Ref<Sprite>> sprites;
  Sprite* Find(i32 element) const {
    return element > 0 && size_t(element) <= sprites.size() ? sprites[size_t(element) - 1].get() : nullptr;
  }
};
