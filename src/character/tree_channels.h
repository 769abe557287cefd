// What the skill trees, the panel for their points and the window around them tell each other.
#pragma once
#include "character/skill_tree_manager.h"

struct SkillTreeAddPoints {  // a node was chosen
  enum Kind : u8 { Master, Majestic, Stat };
  u8 Type = Master, Section = 0, Position = 0;
  bool IsPreview = false;  // of another character: nothing can be added
  u8 ClassID = 0;
  i32 Level = 0;        // in a preview
  SkillTreeData Entry;  // of the master tree
};
struct TreeEvents {  // the<TreeEvents>()
  Signal<const SkillTreeAddPoints&> OnSelect;
  Signal<i32> OnAddPoints;  // to the chosen node
  Signal<> OnLeave;         // the page with that node is left
};
