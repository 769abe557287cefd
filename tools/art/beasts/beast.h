// Beasts on four legs, all from one recipe.
#pragma once
#include "clips/bake.h"
#include "kit/palette.h"

namespace beast {
enum : u8 { Root, Hips, Spine, Chest, Neck, Nape, Head, Jaw, Tail1, Tail2, Tail3, FirstLeg, Count = FirstLeg + 12 };
// Legs: front left, front right, hind left, hind right; three bones each.
inline constexpr i32 kLeg = 3;
}  // namespace beast

enum class Horns { None, Curled, Antlers, Tusks, Bull };
enum class Ridge { None, Mane, Spikes, Crystals, Weed };

struct Beast {
  std::string name;
  f32 leg = 0.95f, body = 0.95f, girth = 0.27f, neck = 0.55f, neckUp = 55, head = 0.34f, tail = 0.5f;  // neckUp in degrees
  f32 limb = 1, haunch = 1, snout = 1, ears = 1, tailThick = 1, sprawl = 0;  // sprawl: feet beside the body
  vec3 hide = rgb(0x7B4A35), belly = rgb(0xD9B78A), mane = rgb(0x2E2A3A), horn = rgb(0xE8DCC0), feet = rgb(0x2A2530);
  std::optional<vec3> eyes;  // they glow
  Horns horns = Horns::None;
  Ridge ridge = Ridge::Mane;
  std::optional<Dye> saddle;
  bool lamps = false;  // hanging from the saddle
  bool kept = false;   // goes with a player
  f32 size = 1;
};
extern const std::vector<Beast> kBeasts;

Skeleton beastSkeleton(const Beast&);
Model makeBeast(const Beast&);
inline constexpr const char* kBeastClips[] = {"stand", "look", "walk", "trot", "run", "butt", "rear", "flinch", "fall"};
ClipData bakeBeastClip(const Beast&, const std::string& what);
