// The unit of a player's character, the local player's own included; also the figures of characters in windows and lists.
#pragma once
#include "units/visual_effect.h"
#include "units/world_unit.h"

struct FyrlItem;
struct GuildInfo;

struct WorldPlayer : WorldUnit, VisualEffectCarrier {
  u8 PKLevel = 255;
  u32 GuildID = 0, GuildAllianceID = 0;
  u8 GuildRanking = 255, Relationship = 0;
  std::string GuildAlliance;
  i32 AttackSpeed = 0;     // of others, as the server tells it
  u8 State = 0;            // 2 to 5: a rest pose
  bool IsPreview = false;  // stands in a window or beside a list, never in the world

  // In the list of characters, in windows and where new characters are made; none without the template.
  static WorldPlayer* CreatePreview(u8 classByte, const std::vector<EquipmentData>&, SceneObject* parent = nullptr);

  // ---- world_player.cpp
  void Init() override;
  void OnDestroyObject() override;
  void onFirstFrame() override;
  void Load(InPacket&);
  void SetPKLevel(u8);
  std::pair<Color, Color> GetNameColor() const override;
  void SetGuildInfo();  // all that its plate says of one; in a tournament of the team
  void SetGuildInfo(const GuildInfo*);
  void UpdateGuildColor();  // ours, a foe's, or any other
  void SetTeam(Color, std::string name, std::vector<u8> emblem);
  void SetPvP(bool on) { _isPvP = on; }
  bool IsPvP() const { return _isPvP; }
  void SetPVPMark(bool);
  void SetPVPMarkColor(Color);
  void SetState(u8 state) { State = state; }
  bool IsShadow() const override;
  bool IsOwn() const override { return IsMe() || IsPreview; }
  void PlayWalk() override;
  void PlayInterrupt() override;
  i32 ApplyAnimation(i32) override;
  void PlayDieSound() override;
  void PlayInterruptSound() override;
  void Attack(u32 target, u8 type, u16 skill, f32 x, f32 y, f32 direction, i32 data) override;
  void StartAttack(u16 skill) override;

  // ---- player_input.cpp: how the local player walks
  void ListenToInput();
  void HandleTerrainClick(Vec3);
  void HandleJoystickStart(Vec2 way, bool forceAngle);
  void HandleJoystickEnd();
  bool FindPath(Vec3 to, std::optional<Vec3> marker);
  void SendWalk(Vec3 target);
  void SendStopMotion();
  void OnChangeCoordinate() override;
  bool IsMoveAllowed() const override;

  // ---- player_effects.cpp
  std::vector<PlayerVisualEffect> VisualEffectList;
  void UpdateVisualEffect();
  const PlayerVisualEffect* GetVisualEffect(u8 type) const;  // the one that is shown: the last in the list

  // ---- player_companion.cpp
  Ref<FyrlItem> Fyrl;
  u8 FyrlSlot = 255;
  u16 LoadingFyrlID = kNone;  // the one that is wanted, also while the display setting hides it
  void SetFyrl(u16 id, u8 slot);
  void OnLoadFyrl(SceneObject*, u16 id);
  void DestroyFyrl();

 private:
  struct EffectPlace;
  EffectPlace FindEffectPlace(u8 slot);
  void OnLoadVisualEffect(SceneObject*, PlayerVisualEffect, u8 slot);
  void Cry(const std::string& path, const std::string& clip);
  bool _isPvP = false;
  struct {
    Color color;
    std::string name;  // empty: none
    std::vector<u8> emblem;
  } _team;  // of a tournament: also over the next plate, after a fall
};

struct PlayerFigure : Component {  // a preview that a template places
  i32 classNumber = 0;
  std::vector<i32> items;  // slot and item id, in turns
  i32 level = 0;           // of them all
  void onCreate() override;
};
