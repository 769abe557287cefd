#pragma once
#include "engine/render/sprite.h"

struct Drawn {
  Picture picture;
  f32 width, height;  // units
};
Drawn drawSvg(const std::filesystem::path&, f32 scale);  // throws when the file is none

// Pictures put together from parts, so that a few blades, hilts and materials make many swords. The parts are the elements with
// an id in the SVG files of a folder. Its colours.txt has three tones for each material: a part's classes l, m and d are filled
// with the light, the middle and the dark one, L, M and D are lines of them.
class SvgParts {
 public:
  explicit SvgParts(const std::filesystem::path& folder);
  Drawn draw(std::span<const sv> parts) const;  // "blade", "grip:leather": the first lies below; throws when there is none

 private:
  std::vector<std::shared_ptr<struct _RsvgHandle>> sheets_;
  std::map<std::string, std::string, std::less<>> materials_;  // style sheets
};
