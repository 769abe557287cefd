// Four-legged creatures: one generator, many beasts. Read from content/art/beasts.txt.
#pragma once
#include "clips/solve.h"
#include "engine/core/parse.h"
#include "figure/bones.h"
#include "kit/shape.h"

namespace art {
// clang-format off
enum BeastBone { QRoot, QHips, QSpine, QChest, QNeck1, QNeck2, QHead, QJaw, QTail1, QTail2, QTail3, QLeg, QBoneCount = QLeg + 12 };
// clang-format on
ENUM(HornKind, None, Curled, Antlers, Tusks, Ears)
ENUM(Ridge, Mane, Spikes, GlowingSpikes, Smooth)

struct Beast {  // sizes in units, neckUp in degrees; the hind legs come after the front ones, left first
  std::string name;
  float leg = .95f, body = .95f, girth = .27f, neck = .55f, neckUp = 55, head = .34f, tail = .5f, limbs = 1, scale = 1;
  vec3 hide = hex(0x7B4A35), belly = hex(0xD9B78A), mane = hex(0x2E2A3A), horn = hex(0xE8DCC0), glow{0};
  HornKind horns = HornKind::None;
  Ridge ridge = Ridge::Mane;
  bool saddle = false;
};
std::vector<Beast> readBeasts(const std::string& file);
Skeleton beastBones(const Beast&);
Shape beast(const Beast&);
std::vector<Movement> beastMovements(const Beast&);  // stand, walk, run, attack, flinch, fall
}  // namespace art
