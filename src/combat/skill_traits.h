// What a skill is to the client besides its row in the database: one table, in skill_traits.cpp.
#pragma once
#include "engine/core/types.h"

struct SkillID {  // of those that the client itself acts upon
  static constexpr u16 Teleport = 6, SummonParty = 15, Defend = 18, Heal = 26, PiercingArrow = 52, PartyAura = 63,
                       ChainLightning = 76, Fury = 218, LastStand = 1503, FrostShot = 2003, HealByOrb = 2007, TwoHandedCut = 2014,
                       OneHandedCut = 2015, Illusion = 2031;
};

struct SkillTraits {
  // What changes the animation, see attack_animation.cpp.
  enum Hands : u8 { Any, Arrow, Arrows, Free, Learned, Book, Rage, Reaper };
  struct Motion {
    i16 onFoot = 0, mounted = 0;  // 0: as the class casts
    Hands hands = Any;
  };
  // Points of the one who casts it, of the target, and the aim. Usual: as the skill's type of target says.
  enum Spot : u8 { Usual, Source, SourceChest, SourceRoot, Target, AboveTarget, TargetChest, TargetRoot, Aim, AboveAim };
  enum Flag : u32 {
    ForFriends = 1,         // not on whom the player may attack
    ForAnybody = 2,         // walls and quarrels don't count
    Dash = 4,               // the player is beside the aim at once
    DashToTarget = 8,       // the same, if there is a target
    Foretold = 16,          // seen at once, and not again when the server tells of it
    Still = 32,             // nobody moves when the server tells of it
    OneCooldown = 64,       // all of these cool down together
    SummonBook = 128,       // asks for a buff besides the book
    WeaponFlies = 256,      // the hand is empty meanwhile
    NotWhileHunting = 512,  // hunting by itself does not offer it
  };
  enum Effect : u8 { Nothing, Reach, Further, Cooldown, FasterByValue, FasterByLevel, OtherMotion };
  struct Bonus {
    u16 entry = 0;  // of the skill tree
    Effect effect = Nothing;
    f32 value = 0;  // of Reach in tiles, of Cooldown in seconds: what it becomes
  };

  u16 id = 0;
  Motion motion;
  Spot start = Usual, aim = Usual;  // of the effect
  u32 flags = 0;
  Bonus bonus{};
  u16 mark = 0;  // a buff: only who has it can be hit

  bool Is(Flag f) const { return flags & f; }
  bool HasBonus() const;  // the player has learned it
};

const SkillTraits& TraitsOf(i32 skill);
std::span<const SkillTraits> AllSkillTraits();
