#include "character/buffs.h"

#include "assets/scene_loader.h"
#include "engine/core/clock.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"

i64 PlayerBuff::Remaining() const { return std::max<i64>(Duration, 0) - i64(Time::wall() - Received); }

PlayerBuffs::PlayerBuffs() {
  NetworkManager::Get().OnDisconnect.on(this, &PlayerBuffs::Clear);
  SceneLoader::OnLoadScene().on(this, [this](i32) { Clear(); });
}
void PlayerBuffs::Clear() {
  _buffs.clear();
  OnChange.raise();
}
void PlayerBuffs::Add(u16 id, InPacket& p) {
  PlayerBuff b{.ID = id};
  for (f32& value : b.Values) value = p.GetFloat();
  b.Duration = p.GetInt64();
  b.Level = p.GetInt32();
  b.Received = Time::wall();
  _buffs[id] = b;
}
void PlayerBuffs::HandleList(InPacket& p) {
  _buffs.clear();
  for (u8 left = p.GetUInt8(); left && !p.IsEmpty(); --left) Add(p.GetUInt16(), p);
  OnChange.raise();
}
void PlayerBuffs::HandleUpdate(InPacket& p) {
  const u16 id = p.GetUInt16();
  if (p.GetBool()) _buffs.erase(id);
  else Add(id, p);
  OnChange.raise();
}

PACKETS(Always, {BUFF_LIST, to<&PlayerBuffs::HandleList>}, {BUFF_UPDATE, to<&PlayerBuffs::HandleUpdate>})
