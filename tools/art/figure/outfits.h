// Armour that anybody may wear: for each index of the item table an outfit, with a model for men and one for women.
#pragma once
#include "figure/look.h"

struct OutfitPart {
  std::string name;  // of the model: "Armor_Male_1", or the item's own
  Model mesh;
};
std::vector<OutfitPart> makeOutfits();
