#include "units/worn_items.h"

#include "app/player_events.h"
#include "net/packet_receiver.h"
#include "units/viewport_manager.h"
#include "units/world_unit.h"

EquipmentData WornItems::Read(InPacket& p) {
  EquipmentData e;
  e.Slot = p.GetUInt8();
  e.ID = p.GetUInt16();
  e.Attributes = p.GetUInt8();
  return e;
}

template <class F>
static void change(InPacket& p, F f) {
  auto* unit = ViewportManager::FindUnit(p.GetUInt32());
  if (!unit) return;
  unit->SetFullAncientSet(p.GetBool());
  f(*unit);
  if (unit->IsMe()) the<PlayerEvents>().OnUpdateGear.raise();
}
void WornItems::HandleAll(InPacket& p) {
  change(p, [&](WorldUnit& unit) {
    for (auto& e : p.GetList(Read)) unit.CreateEquipment(e, true);
    unit.UpdateEquipmentSetLevelEffect();
  });
}
void WornItems::HandleUpdate(InPacket& p) {
  change(p, [&](WorldUnit& unit) { unit.CreateEquipment(Read(p)); });
}
void WornItems::HandleRemove(InPacket& p) {
  change(p, [&](WorldUnit& unit) { unit.RemoveEquipment(p.GetUInt8()); });
}

PACKETS(Always, {EQUIPMENT_ITEMS, WornItems::HandleAll}, {EQUIPMENT_ITEM_UPDATE, WornItems::HandleUpdate},
        {EQUIPMENT_ITEM_REMOVE, WornItems::HandleRemove})
