// What the realm's world is made of: the client's own tables of items, skills and classes, and the rows of content/realm/*.tsv.
#pragma once
#include "realm/state.h"

constexpr i32 kHighestTier = 40;  // of the gear that the town knows, by the level that it needs

struct ItemFacts {
  u16 id = 0;
  i16 slot = -1;
  u8 kind = 0, family = 0;  // ItemKind1, ItemKind2
  bool isTwoHanded = false, asksForStats = false;
  bool isPile = false;  // many lie in one place of the bag
  u16 durability = 0;
  i32 level = 0, worth = 0;  // that it needs; its highest damage, its power or its defence
  std::vector<u8> classes;   // the step that each needs; 0: not for that one

  bool isGear() const { return id < 12 * 512 && !isPile; }  // arrows are none
  bool isFor(u8 classByte, i32 characterLevel) const;
  bool goesTo(u8 equipmentSlot) const;
  u16 greatestDurability(const RealmItem&) const;  // of what wears out; 0: such things don't
};
struct SkillFacts {
  enum Kind : u8 { kAttack, kHelp, kHeal, kOther, kPassive };
  u16 id = 0, buff = 0;
  i32 damage = 0, mana = 0, stamina = 0, reach = 0, cooldown = 0, level = 0;  // cooldown in milliseconds
  u8 element = 0, kind = 0, target = 0;
  bool isAround = false;    // whoever stands around the caster
  std::vector<u8> classes;  // as above
  bool isOf(u8 classByte) const;
  f32 width() const;  // tiles around the aim; 0: it hits one
  u8 weapon() const;  // rule of the client
};
struct Inhabitant {
  enum Kind : u8 { kMonster = 2, kPerson = 4, kThing = 8 };
  u16 creature = 0;
  u8 kind = kPerson;
  f32 x = 0, z = 0, direction = 0;  // where it lives
  i16 level = 50;
  f32 speed = 0, radius = 0;  // speed 0: stays where it is; radius: of what one clicks on, 0 for people
  f32 scale = 1, wide = 0;    // wide: of a gate; one clicks on a box, twice the radius high
  i32 special = -1;           // number of what only it can do; those are bosses
};
struct Advice {  // what somebody in town tells those who have come this far
  u16 creature = 0;
  i32 level = 0;
  i32 text = 0;
};
struct Errand {  // of a day, for those between two levels
  i32 from = 0, to = 0;
  u16 creature = 0;  // to defeat
  i32 amount = 0;
  u16 reward = 0, pieces = 0;
};

struct ClassQuest {
  u8 id = 0, step = 0;  // of the class, that it leads to
  i32 level = 0;
  std::vector<u8> classes;
};

struct Goal {
  struct Step {
    i32 amount = 0;
    u16 reward = 0, pieces = 0;
  };
  bool isOfLife = true;  // else of an evening
  u32 id = 0;
  Deed condition = Deed::Defeat;
  i32 about = 0;
  u8 naming = 0;  // of what it is about
  std::vector<Step> steps;
};
struct UpgradeFacts {  // what a way to better an item asks for
  std::string way;
  i64 gold = 0;
  i32 chance = 0, lessALevel = 0, points = 0;  // percent; points for the cash shop
  std::vector<std::pair<u16, i32>> things;     // with their number
};
struct Chest {  // or whatever else can be opened
  struct Thing {
    u16 id = 0;
    i32 least = 1, most = 1;
  };
  u16 id = 0;
  std::vector<Thing> things;
};
struct NewForm {  // that an item can take
  u16 from = 0, to = 0;
  u8 luck = 0, excellent = 0;  // that may come with it
};

struct RealmTables {
  static const RealmTables& Get();  // read once; throws with file, line and cell
  RealmTables();
  const ItemFacts* item(u16 id) const;
  RealmItem fresh(u16 id, u16 pieces = 1, u8 level = 0) const;  // so many, or as good as new
  const Chest* chest(u16 id) const;
  const SkillFacts* skill(u16 id) const;
  std::string text(sv language, sv file, i32 id) const;  // of the client's texts; English where there are no others
  const ClassQuest* questFor(u8 classByte, i32 level) const;
  std::vector<const ItemFacts*> gearFor(u8 classByte, i32 level) const;  // of the tiers that the town knows, up to this level

  std::vector<ItemFacts> items;
  std::vector<SkillFacts> skills;
  std::vector<std::array<i32, 5>> stats;  // of a new character, by class
  std::vector<Inhabitant> inhabitants;    // of Thornwater
  std::vector<ClassQuest> quests;
  std::vector<Advice> advice;
  std::vector<Errand> errands;
  std::vector<Goal> goals;
  std::vector<UpgradeFacts> upgrades;
  std::vector<NewForm> newForms;
  std::vector<Chest> chests;
  std::vector<u16> pvpItems;  // that can have an option against other players
};
u8 stepOf(u8 classByte);  // 1 to 4
