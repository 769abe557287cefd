#include "units/creature_traits.h"

namespace {
using enum CreatureTraits::Body;
using enum CreatureTraits::Flag;

// Sorted by model.
// clang-format off
constexpr CreatureTraits kCreatures[] = {
    // model  body  clothes  lift  flags
    { 14, People},                        // Kilnling
    { 15, People},                        // Snowcairn
    { 16, People},                        // Loose Stone
    { 34, Dressed, 8},                    // The Last Toller
    { 55, People},                        // Ringstone
    { 56, People},                        // Wallward
    {131, Own,     0,  0,    NoShadow},   // Ember Gate
    {132, Own,     0,  0,    NoShadow},   // Gatekeeper's Staff
    {133, Own,     0,  0,    NoShadow},   // Gatekeeper's Blade
    {134, Own,     0,  0,    NoShadow},   // Gatekeeper's Bow
    {152, Own,     0,  0,    NoShadow},
    {200, Own,     0,  0.5f},
    {204, Own,     0,  0,    NoShadow},
    {205, Own,     0,  0,    NoShadow},
    {206, Own,     0,  0,    NoShadow},
    {207, Own,     0,  0,    NoShadow},
    {208, Own,     0,  0,    NoShadow},
    {209, Own,     0,  0,    NoShadow},
    {215, Own,     0,  0,    NoShadow},
    {216, Own,     0,  1.5f, NoShadow},   // Crown of the Weir
    {217, Own,     0,  0,    NoShadow},
    {218, Own,     0,  0,    NoShadow},
    {219, Own,     0,  0,    NoShadow},
    {221, Own,     0,  0,    NoShadow},
    {222, Own,     0,  0,    NoShadow},
    {229, Dressed, 8},                    // Oda Ferrin
    {242, Own,     0,  1.5f},
    {247, Dressed, 6},                    // Bram Tallow
    {249, Dressed, 12},                   // Mistress Quern
    {257, Dressed, 10, 0,    Flies},      // Larkin Lightfoot
    {258, Dressed, 13},                   // Pell Loam
    {259, Own,     0,  1.5f},
    {277, Own,     0,  0,    NoShadow},   // Weir Gate
    {278, Own,     0,  0,    NoShadow},   // Siege Tower
    {283, Own,     0,  0,    NoShadow},
    {288, Own,     0,  0,    NoShadow},
    {371, Dressed, 4},                    // Joss Anvilhand
    {375, Dressed, 2},                    // Wren Halloway
    {408, Own,     0,  1.5f},
    {414, Dressed, 11},                   // Clerk Finch
    {450, Own,     0,  1.5f},
    {534, Dressed, 10},                   // Snuffed Ferryman
    {535, Dressed, 2},                    // Snuffed Fletcher
    {536, Dressed, 1},                    // Snuffed Reeve
    {537, Dressed, 7},                    // Snuffed Lamplighter
    {538, Dressed},
    {539, Dressed},
    {707, Dressed, 1},                    // Castellan Orrick
    {735, Own,     0,  1.5f},
    {767, People},
    {768, People},
    {769, People},
    {841, Dressed, 13},                   // Sten of the Gate
    {842, Dressed, 5},                    // Nan Dimity
    {843, Dressed, 12},                   // Old Sedge's Sister
    {844, Dressed},
    {881, Dressed},
    {882, Dressed},
    {883, Dressed},
    {917, Dressed},
};
// clang-format on
static_assert(std::ranges::is_sorted(kCreatures, {}, &CreatureTraits::model));
}  // namespace

const CreatureTraits& CreatureTraitsOf(u16 model) {
  static constexpr CreatureTraits usual;
  auto* found = std::ranges::lower_bound(kCreatures, model, {}, &CreatureTraits::model);
  return found != std::end(kCreatures) && found->model == model ? *found : usual;
}
