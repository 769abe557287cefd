#include "map/mini_map_manager.h"

#include "data/language.h"
#include "net/packet_receiver.h"

void MiniMapManager::AddUnit(WorldUnit* u) {
  if (u) self().AddUnitEvent.raise(*u);
}
void MiniMapManager::HandleData(InPacket& p) {
  self().RemoveDataEvent.raise();
  while (!p.IsEmpty()) {
    MiniMapData mark;
    mark.X = p.GetFloat(), mark.Y = p.GetFloat();
    mark.Type = p.GetUInt8();
    mark.Name = LanguageManager::GetText(LanguageFile::MinimapToolTip, p.GetInt32());
    AddData(mark);
  }
  self().DataReadEvent.raise();
}
void MiniMapManager::HandlePartyMember(InPacket& p) {
  while (!p.IsEmpty()) {
    u32 index = p.GetUInt32();
    std::string name = p.GetString();
    f32 x = p.GetFloat(), z = p.GetFloat();
    self().AddPartyMemberEvent.raise(index, name, x, z);
  }
}

PACKETS(Always, {MINIMAP, MiniMapManager::HandleData}, {MINIMAP_PARTY, MiniMapManager::HandlePartyMember})
