// Cosmetic effects that players buy. The server tells which ones a player wears; each stays with one carrier.
#pragma once
#include "assets/object_pool.h"

class InPacket;

struct PlayerVisualEffect {
  u8 Type = 0;  // on the body, the wings, the weapons, the mount
  u16 ID = 0;
  bool operator==(const PlayerVisualEffect&) const = default;
};
struct VisualEffectAttachment : PlayerVisualEffect {
  Spawned Effect;
};

struct VisualEffectCarrier {  // a player, an item's model, a mount
  VisualEffectAttachment VisualEffect;

  bool HasVisualEffect(u8 type, u16 id) const { return VisualEffect.Effect && VisualEffect == PlayerVisualEffect{type, id}; }
  void SetVisualEffect(u8 type, u16 id, SceneObject* effect) {  // in place of the one it had
    RemoveVisualEffect();
    VisualEffect = {{type, id}, effect};
  }
  void RemoveVisualEffect() { VisualEffect.Effect.Despawn(); }
};

class VisualEffectManager {  // the<VisualEffectManager>()
 public:
  i32 Status = 0;  // whose effects are shown: 0 everybody's, 1 the own, 2 nobody's
  void HandleVisualEffect(InPacket&);
  void UpdateVisualEffectStatus(i32);
};
