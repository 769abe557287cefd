// The battle of guilds for the castle, as the server tells of it. The client only shows how it stands.
#pragma once
#include "assets/object_pool.h"
#include "engine/render/sprite.h"

class InPacket;
struct WorldCreature;

class CastleSiege : public Thing {  // the<CastleSiege>()
 public:
  static constexpr u8 kNotShown = 255;
  static constexpr u16 kSign = 7189;  // item that guilds hand in
  bool IsStarted = false, IsCrownShield = false;
  u8 Hour = kNotShown, Minute = kNotShown;  // left, as last shown
  std::unique_ptr<Texture> EmblemTexture;   // of the flags; none before the server has sent it
  Spawned EnvironmentEffect;                // around the camera
  Signal<bool> OnStarted;                   // also when it ends, or one leaves

  void Init();
  void SetStarted(bool);
  bool IsCrownAvailable(const WorldCreature*) const;  // to be clicked; true for everybody else
  void DestroyEnvironmentEffect();

  void HandleState(InPacket&);
  void HandleRemainTime(InPacket&);
  void HandleCrownShield(InPacket&);
  void HandleEmblem(InPacket&);
  static void HandleSide(InPacket&);
  static void HandleTowerAttack(InPacket&);
  static void HandleEnter(InPacket&);

 private:
  void HandleLoadScene(i32 scene);
  void LoadEnvironmentEffect();
};
