// What the server tells of the items that units in view wear.
#pragma once
#include "units/equipment_data.h"

class InPacket;

struct WornItems {
  static EquipmentData Read(InPacket&);
  static void HandleAll(InPacket&);
  static void HandleUpdate(InPacket&);
  static void HandleRemove(InPacket&);
};
