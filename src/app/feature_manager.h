// Features that the game server has switched off, and the interface parts that disappear with them.
#pragma once
#include "engine/core/object.h"

class InPacket;

ENUM(FeatureId, Tournament, Fyrl, Achievements, DailyQuest, SocialMedia, Ranking, VisualEffects, LoginBonus, WheelOfFortune, SkillUpgrade,
     SkillTreeMaster, SkillTreeMajestic, Pandora, DailyPlaytime, HuntingLog, Elemental, Earrings, Tesseract)

struct FeatureElement : Component {
  FeatureId _feature = FeatureId::Tournament;
  bool _selfDestroy = true;
  std::vector<Ref<SceneObject>> _objects;  // go with it
  void onCreate() override;
};

class FeatureManager {
 public:
  void HandleFeature(InPacket&);
  static bool IsFeatureDisabled(i32 id);
  void Add(FeatureElement*);

 private:
  static void Remove(FeatureElement&);
  std::vector<i32> _featureIds;
  std::vector<Ref<FeatureElement>> _featureElements;
};

struct SoundMutes {  // the<SoundMutes>(): sound is off while any reason holds
  enum Reason : u8 { Focus = 1, Saver = 2 };
  void Set(Reason, bool);
  std::function<void(bool)> changed;  // the sound listens

 private:
  u8 reasons_ = 0;
};

struct ReviewStore {  // the<ReviewStore>(): the desktop has none
  std::function<std::string()> ask;  // gives an error's name
};
