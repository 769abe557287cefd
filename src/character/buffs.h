// The buffs of the local player, as the server lists them. None is dropped by time: the server takes them away.
#pragma once
#include "engine/core/client.h"
#include "engine/core/signal.h"

class InPacket;

struct PlayerBuff {
  u16 ID = 0;
  std::array<f32, 3> Values{};  // for its description
  i64 Duration = 0;             // seconds left when it was received
  i32 Level = 0;                // 0: none
  f64 Received = 0;             // by Time::wall()
  i64 Remaining() const;        // seconds; 0 or less: nobody knows
};

class PlayerBuffs : public Thing {  // the<PlayerBuffs>()
 public:
  Signal<> OnChange;
  PlayerBuffs();
  const std::map<u16, PlayerBuff>& All() const { return _buffs; }
  bool HasBuff(u16 id) const { return _buffs.contains(id); }
  void HandleList(InPacket&);
  void HandleUpdate(InPacket&);

 private:
  void Add(u16 id, InPacket&);
  void Clear();
  std::map<u16, PlayerBuff> _buffs;
};
