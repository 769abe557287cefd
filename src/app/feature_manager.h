// Features that the game server has switched off, and the interface parts that disappear with them.
#pragma once
#include "engine/core/object.h"

class InPacket;

ENUM(FeatureId, Tournament, Fyrl, Achievements, DailyQuest, SocialMedia, Ranking, VisualEffects, LoginBonus, WheelOfFortune,
     SkillUpgrade, SkillTreeMaster, SkillTreeMajestic, Pandora, DailyPlaytime, HuntingLog, Elemental, Earrings, Tesseract)

struct FeatureElement : Component {
  FeatureId _feature = FeatureId::Tournament;
  std::vector<FeatureId> _or;  // it stays while one of these is there
  bool _selfDestroy = true;
  std::vector<Ref<SceneObject>> _objects;  // go with it
  void onCreate() override;
  void Remove();
  bool IsDisabled() const;
};

class FeatureManager {
 public:
  void HandleFeature(InPacket&);
  static bool IsFeatureDisabled(i32 id);
  void Add(FeatureElement*);

 private:
  std::vector<i32> _featureIds;
  std::vector<Ref<FeatureElement>> _featureElements;
};
