// Stone folk: lumps of rock on the skeleton of people, so that they play every clip of theirs.
#pragma once
#include "kit/model.h"

struct StoneFolk {
  std::string name;
  vec3 dark, light, cover;    // cover lies where the rock looks up: moss, snow
  std::optional<vec3> heart;  // glows in the chest and eyes
  std::optional<vec3> spikes;
  bool ring = false, masonry = false;
};
extern const std::vector<StoneFolk> kStoneFolk;
Model makeStoneFolk(const StoneFolk&);
