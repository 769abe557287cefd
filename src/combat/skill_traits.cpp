#include "combat/skill_traits.h"

#include "character/skill_tree_manager.h"

namespace {
using enum SkillTraits::Hands;
using enum SkillTraits::Spot;
using enum SkillTraits::Flag;
using enum SkillTraits::Effect;

// Sorted by id. Who has no name here has none in the texts yet.
// clang-format off
constexpr SkillTraits kSkills[] = {
    // id  on foot, mounted     starts at    aims at      flags, what the skill tree adds, mark
    {   1, {},                  Target,      Usual},
    {   2, {},                  Target,      Usual},
    {   4, {},                  Usual,       TargetRoot},                                    // Candle Throw
    {   5, {},                  Aim,         Usual},
    {   6, {121, 195},          Source,      Usual,       ForAnybody | NotWhileHunting},     // Wick Step
    {   7, {},                  Target,      AboveTarget},
    {   8, {},                  Source,      Usual},
    {   9, {},                  Source,      Usual},                                         // wisps in all directions
    {  10, {124, 196},          Usual,       Usual},                                         // Ring of Candles
    {  11, {},                  Source,      Target},
    {  12, {122, 197},          SourceRoot,  Usual},
    {  13, {},                  Target,      Target},
    {  14, {123, 198},          Source,      Usual},
    {  15, {},                  Target,      Usual,       ForAnybody | NotWhileHunting},     // Lend a Light
    {  16, {},                  Usual,       Usual,       ForFriends},
    {  17, {},                  Usual,       TargetRoot},
    {  18, {169, 249},          Usual,       Usual,       NotWhileHunting},                  // Hold the Ford
    {  19, { 93, 251},          Usual,       Usual,       Dash | Foretold},                  // Long Thrust
    {  20, { 94, 252},          Usual,       Usual,       Dash | Foretold},                  // Hewing Step
    {  21, { 95, 253},          Usual,       Usual,       Dash | Foretold},
    {  22, { 96, 254},          Usual,       Usual,       Dash | Foretold},                  // Rising Cut
    {  23, { 97, 255},          Usual,       Usual,       Dash | Foretold},
    {  24, { 78,  90, Arrow},   Source,      Target},                                        // Three Feathers
    {  26, {120, 194},          Target,      Usual,       ForFriends | NotWhileHunting},     // Mend
    {  27, {120, 194},          Target,      Usual,       ForFriends},                       // Willow Ward
    {  28, {120, 194},          Target,      Usual,       ForFriends},                       // Whetted Edge
    {  30, {120, 194},          Target,      Usual},
    {  31, {120, 194},          Target,      Usual},
    {  32, {120, 194},          Target,      Usual},
    {  33, {120, 194},          Target,      Usual},
    {  34, {120, 194},          Target,      Usual},
    {  35, {120, 194},          Target,      Usual},
    {  36, {120, 194},          Target,      Usual},
    {  38, {},                  Aim,         Usual},
    {  39, {},                  Aim,         Usual},
    {  40, {115, 200},          Source,      Usual},
    {  41, { 98, 201},          Source,      Usual,       WeaponFlies},                      // Turnabout
    {  42, { 99, 202},          Source,      Usual,       WeaponFlies},                      // Groundbreak
    {  43, {113, 203},          Usual,       Usual,       0, {336, Reach, 4}},               // Deep Cut
    {  46, {102, 204, Arrows},  Usual,       Usual},
    {  47, { 63,  88},          Usual,       Usual,       Foretold},
    {  48, {111, 207},          Source,      Usual},                                         // Broad Shoulders
    {  49, { 63,  88},          Source,      Usual},
    {  51, { 78,  90, Arrow},   Usual,       Usual},                                         // an arrow that seeks one target
    {  52, { 78,  90, Arrow},   Source,      Target},                                        // Needle's Eye
    {  55, { 98, 201},          Source,      Usual,       Foretold},                         // Molten Edge
    {  56, { 72,  85},          Source,      Target},                                        // Pane Cut
    {  59, {},                  Target,      Usual,       Still},
    {  60, {100, 209},          SourceRoot,  Usual},                                         // Goad
    {  61, {100, 209},          SourceRoot,  AboveAim},                                      // a head of flame flies at somebody
    {  62, {210, 210},          Source,      Usual},                                         // Stampede
    {  63, {101, 211},          Source,      Usual,       NotWhileHunting},                  // Gather the Herd
    {  64, {116, 192},          SourceRoot,  SourceRoot},                                    // Horn Call
    {  65, {122, 197},          SourceRoot,  Usual},                                         // a beam out of the hand
    {  66, {100, 209},          SourceRoot,  Usual},
    {  76, {213, 213, Free},    Source,      Usual},                                         // lightning that jumps
    {  77, {170, 217},          Target,      Usual},
    {  78, {100, 209},          Source,      Target},
    { 214, {128, 218},          Source,      Usual},                                         // Borrowed Breath
    { 215, {126, 219},          Usual,       Usual},                                         // Passing Bell
    { 217, {125, 220},          Source,      Usual,       ForFriends | Foretold},
    { 218, {125, 220},          Source,      Usual,       Foretold},                         // Long Wake
    { 219, {125, 220},          Source,      Usual,       Foretold},                         // Sleep Well
    { 221, {125, 220},          Source,      Usual,       Foretold | OneCooldown},           // Weak Knees
    { 222, {125, 220},          Source,      Usual,       Foretold | OneCooldown},
    { 223, {132, 221},          Source,      Usual,       SummonBook},                       // a thrown book
    { 224, {132, 221},          Source,      Usual,       SummonBook},                       // Page of Wasps
    { 225, {132, 221},          Source,      Usual,       SummonBook, {777, Further}},       // pages whirl around a place
    { 230, {143, 222},          Source,      Usual},
    { 232, {133, 223, Learned}, Source,      Usual,       0, {807, OtherMotion}},            // a line from here to there
    { 233, {135, 225},          Usual,       Usual},
    { 234, {171, 226},          Target,      Usual,       ForFriends},
    { 235, { 78,  90, Arrow},   SourceRoot,  Usual},                                         // six arrows, one after the other
    { 236, {142, 227},          Source,      Usual,       Foretold},
    { 237, {141, 228},          Source,      Usual},
    { 238, {100, 209},          Source,      Target},
    { 240, {},                  Usual,       TargetRoot},
    { 241, {394, 413, Book},    Source,      Usual,       0, {844, Reach, 7}},               // Spilled Ink
    { 242, {396, 414, Book},    Target,      Usual,       0, {847, Reach, 7}},
    { 243, {411, 412, Book},    Source,      Usual},                                         // Red Margin
    { 244, {},                  Target,      Usual,       ForFriends},
    { 245, {404, 405},          Target,      Usual,       0, {849, Further}},                // Open Ring
    { 246, {407, 408},          Source,      Usual,       0, {856, Reach, 7}},
    { 247, {409, 410},          Target,      Usual},
    { 260, {172, 258},          SourceChest, TargetChest, Foretold},                         // Hook and Haul
    { 261, {173, 259},          SourceChest, TargetChest, Foretold},                         // a fist of air
    { 262, {174, 260},          SourceChest, TargetChest, Dash},                             // a fist that nobody saw
    { 263, {175, 229},          Source,      Usual,       Foretold, {563, Further}},         // a kick all around
    { 264, {178, 231},          Source,      Usual},
    { 265, {177, 261},          SourceChest, TargetChest, Dash | Foretold},                  // a fist from far away
    { 266, {180, 232, Rage},    Source,      Usual},
    { 267, {180, 232, Rage},    Source,      Usual},
    { 268, {180, 232, Rage},    Source,      Usual},
    { 269, {},                  Usual,       Usual,       Dash},
    { 270, {179, 234},          Source,      Usual},                                         // Quay Hammer
    { 271, {145, 235},          Usual,       Usual},                                         // Lighting Round
    { 272, {146, 236},          Source,      Usual},
    { 273, {150, 237},          Source,      Usual},
    { 274, {147, 238},          Source,      Usual,       Foretold, {695, Reach, 3}},        // Pole Walk
    { 275, {153, 262},          Usual,       Usual,       Dash},
    { 276, {144, 239},          Source,      Usual,       Foretold},                         // a round kick
    { 277, {148, 240},          Source,      Usual},
    { 278, {151, 263},          Source,      Usual,       0, {709, FasterByValue}},
    { 279, {149, 264},          Source,      Usual,       0, {698, Reach, 4}},
    { 282, {164, 241},          SourceChest, TargetChest, Foretold},                         // High Note
    { 283, {165, 242},          Source,      Usual},                                         // Low Note
    { 284, {167, 244},          Source,      Usual},                                         // a tone that lasts
    { 285, {168, 245},          Aim,         Usual,       Foretold},                         // both fists on the ground
    { 286, {135, 225},          Source,      Usual,       0, {766, FasterByLevel}},
    { 287, {135, 225},          Source,      Usual,       0, {769, FasterByLevel}},
    { 288, {132, 221, Reaper},  Source,      Usual,       SummonBook},
    { 289, {125, 220},          Source,      Usual,       Foretold},
    { 291, {},                  Source,      Usual},
    { 292, {182, 270},          Source,      Usual,       0, {780, Reach, 7}},               // Last Curtain
    { 293, {186, 272},          Source,      Usual},
    { 294, {186, 272},          Source,      Usual},                                         // wisps that stop before their target
    { 295, {191, 273},          Source,      Usual},
    { 297, {190, 271},          Source,      Usual,       0, {787, FasterByLevel}},
    { 344, {156, 246},          Source,      Usual,       Foretold, {346, Cooldown, 3}},     // Millwheel
    { 425, {171, 226},          Target,      Usual,       ForFriends},
    { 426, {171, 226},          Target,      Usual,       ForFriends, {429, Cooldown, 3}},   // Passed Lamp
    { 427, { 78,  90, Arrow},   Usual,       Usual,       0, {434, Cooldown, 0.5f}},
    { 430, {171, 226},          Target,      Usual,       ForFriends},
    { 432, {120, 194},          Target,      Usual},
    { 461, {125, 220},          Source,      Usual,       Foretold},
    { 495, {157, 247},          Source,      Source,      Foretold, {497, Cooldown, 3}},     // light is gathered, and let go
    { 565, {180, 232, Rage},    Source,      Usual},
    { 631, {162, 265},          Source,      Usual,       Foretold},                         // a call, and its answer
    { 642, {157, 247},          Usual,       Usual,       Foretold},                         // a lit hand
    { 651, {163, 266},          Source,      Usual},
    { 652, {170, 217},          Target,      Usual},
    { 661, {125, 220},          Source,      Usual,       Foretold | OneCooldown},
    { 700, {152, 248},          Source,      Usual,       0, {701, FasterByLevel}},
    { 723, {113, 203},          Usual,       Usual},
    { 724, {},                  Target,      Target},                                        // Falling Tallow
    { 725, {},                  Source,      Source},
    { 726, {},                  SourceRoot,  AboveAim},                                      // a head of light flies at somebody
    { 727, { 78,  90, Arrow},   Source,      Target},                                        // arrows ahead
    { 729, {132, 221},          Source,      Usual},
    { 730, {132, 221},          Source,      Usual},
    { 731, { 98, 201},          Source,      Usual},
    { 732, { 98, 201},          Source,      Usual},
    { 733, {},                  Target,      Target},                                        // the ground bursts under somebody
    { 734, {},                  Target,      Target},
    { 737, {100, 209},          SourceRoot,  AboveAim},                                      // a head of light flies at somebody
    { 739, {179, 234},          Source,      Usual},
    { 740, {111, 207},          Source,      Usual},                                         // Vigil Stroke
    {1125, {},                  Target,      Usual,       0, {}, 277},                       // Twist the Thorn
    {1126, {},                  Target,      Usual,       0, {}, 278},                       // Crack the Ice
    {1127, {},                  Target,      Usual,       0, {}, 279},                       // Open the Wound
    {1500, {111, 207},          Source,      Usual},                                         // Steadfast
    {1501, {113, 203},          Usual,       Usual},
    {1502, {111, 207},          Source,      Usual},
    {1503, {111, 207},          Source,      Usual},                                         // Last Lamp Standing
    {2001, {352, 362},          Aim,         Usual,       0, {822, Further}},                // Scatter Shot
    {2002, {353, 363},          Source,      Usual,       0, {824, Further}},
    {2003, {357, 366},          Source,      Usual},                                         // Frost Shot
    {2004, {358, 367},          Source,      Usual,       0, {826, Further}},
    {2005, {360, 369},          Source,      Usual},
    {2006, {359, 368},          Source,      Usual,       0, {836, Further}},
    {2007, {},                  Target,      Usual,       ForFriends | NotWhileHunting},
    {2008, {171, 226},          Target,      Usual,       ForFriends},
    {2009, {},                  Target,      Usual,       ForFriends},
    {2010, {},                  Target,      Usual,       ForFriends},
    {2011, {171, 226},          Target,      Usual,       ForFriends},
    {2012, { 98, 201},          Source,      Usual},
    {2013, {141, 228},          Source,      Usual},
    {2014, {111, 207},          Source,      Usual},                                         // Two-Man Cut
    {2015, {111, 207},          Source,      Usual},                                         // Quick Answer
    {2016, {111, 207},          Source,      Usual},
    {2017, {},                  Source,      Usual,       Still},
    {2018, {},                  Source,      Usual,       Still},
    {2019, {},                  Source,      Usual,       Still},
    {2020, {},                  Source,      Usual,       Still},
    {2021, {111, 207},          Source,      Usual},
    {2023, {102, 204, Arrows},  Source,      Usual,       Foretold},                         // Hedge of Arrows
    {2024, {171, 226},          Target,      Usual},
    {2025, {},                  Usual,       TargetRoot},
    {2026, {120, 194},          Target,      Usual,       ForFriends},
    {2027, {120, 194},          Target,      Usual,       ForFriends},
    {2028, { 72,  85},          Source,      Target,      DashToTarget, {878, Reach, 7}},
    {2029, {186, 272},          Source,      Usual,       0, {880, Reach, 6}},               // Felling Blow
    {2030, { 72,  85},          Source,      Target,      0, {882, Further}},
    {2031, {111, 207},          Source,      Usual,       0, {883, Further}},                // Sawdust Double
    {2032, {150, 237},          Source,      Usual,       Foretold},                         // a hand full of sawdust
};
// clang-format on
static_assert(std::ranges::is_sorted(kSkills, {}, &SkillTraits::id));
}  // namespace

const SkillTraits& TraitsOf(i32 skill) {
  static constexpr SkillTraits usual;
  auto* found = std::ranges::lower_bound(kSkills, skill, {}, &SkillTraits::id);
  return found != std::end(kSkills) && found->id == skill ? *found : usual;
}
std::span<const SkillTraits> AllSkillTraits() { return kSkills; }
bool SkillTraits::HasBonus() const { return bonus.effect && the<SkillTreeManager>().HasSkill(bonus.entry, 1); }
