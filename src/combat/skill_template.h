// What is to be seen of a skill. Its template is called "Skill_ID": what lies below it appears with it, and "Spawn" lists
// effects that stand elsewhere or come later. All of it ends by itself.
//   <o><SkillTemplate type="Source" duration="1.5"><Spawn effect="FrostBurst" at="Target" when="Echo"/></SkillTemplate></o>
//
// The local player's own cast of some skills is shown twice: as soon as it is asked for, and once more when the server's echo
// comes. "when" says what belongs to which of the two.
#pragma once
#include "assets/object_pool.h"
#include "combat/effects/aim.h"

struct AsyncData;
struct WorldUnit;

ENUM(SKType, Projectile, Area, Target, Source, SourceRoot, RightHand, LeftHand)
ENUM(SkillPlace, None, Template, Aim, BeforeTarget, Source, SourceRoot, RightHand, LeftHand, Weapon, Target, TargetRoot)
ENUM(SkillShown, Checked, Always, Caster, Echo)  // Checked: as CheckInitial says. Caster: once, as early as possible
ENUM(SkillTurn, None, Template, Target, Any)     // Any: by chance, upright
ENUM(SkillHold, Free, Follow, Child)
ENUM(SkillNeeds, Nothing, Source, Target, Both, Other)  // Other: a target that is not the source

struct SkillSpawn {
  std::string effect;
  SkillPlace at = SkillPlace::Template;
  SkillPlace otherwise = SkillPlace::None;  // where that is missing
  SkillPlace toward = SkillPlace::None;     // what it flies to, or strikes
  SkillShown when = SkillShown::Checked;
  SkillTurn turn = SkillTurn::None;
  SkillHold hold = SkillHold::Free;
  SkillNeeds needs = SkillNeeds::Nothing;
  Vec3 offset, spread;  // spread: by chance, to both sides
  f32 delay = 0;        // seconds
  i32 count = 1;
  f32 every = 0;                 // seconds between two of them
  i32 book = 0;                  // only with a book of that level
  f32 scale = 0, bookScale = 0;  // 0: the effect's own. bookScale: more of it with a book of the highest level
};
RECORD(SkillSpawn, effect, at, otherwise, toward, when, turn, hold, needs, offset, spread, delay, count, every, book, scale,
       bookScale)

struct SkillTemplate : Component {
  SKType type = SKType::Projectile;
  bool CheckInitial = false;             // shown once a cast; for skills that are foretold
  bool fix_direction = true;             // looks at the point it aims at
  bool FixRotation = false;              // turned as the source
  bool LookAtTarget = false;             // looks at that point, but stays level
  f32 duration = 1;                      // seconds; 0: the script ends it
  f32 SpawnTime = 0;                     // before anything appears
  SkillPlace toward = SkillPlace::None;  // of what lies below it
  std::vector<SkillSpawn> Spawn;
  bool RandomStartClip = true;  // one of them; else all
  std::vector<std::string> _startAudioClipAssets;

  // ---- one run
  Ref<WorldUnit> source, target;
  Vec3 target_location;
  bool Initial = false;     // foretold
  bool Reparented = false;  // it is in a hand
  i32 _data = 0;            // of the attack

  void Set(WorldUnit* from, WorldUnit* to);
  void Run();
  bool IsInitialCheck() const;
  bool IsCasterSide() const;
  void PlayStartClip();
  i32 BookLevel() const;

  void onCreate() override { ShowPieces(false); }
  void onDisable() override { Disable(); }

 protected:
  virtual Routine Init();  // the script
  virtual void Disable();
  SceneObject* NodeAt(SkillPlace) const;  // none: it is missing, or only a point
  std::optional<Vec3> PointAt(SkillPlace) const;
  bool IsShown(SkillShown) const;

 private:
  void Attach();
  void ShowPieces(bool);
  bool Has(SkillNeeds) const;
  EffectAim AimAt(SkillPlace) const;
  void Make(const SkillSpawn&);
  Routine MakeC(size_t which);
  Routine EndC();
};
