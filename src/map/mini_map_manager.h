// What the displays of the map listen to: whoever comes into view, leaves, or lies on it tells it here.
#pragma once
#include "engine/core/client.h"

class InPacket;
struct GateData;
struct WorldUnit;

struct MiniMapData {  // a mark that the server sets
  f32 X = 0, Y = 0;
  u8 Type = 0;  // picture
  std::string Name;
};
struct MiniMapArea {  // where one can dig
  u16 Index = 0;
  u8 ID = 0;  // picture
  f32 X = 0, Y = 0;
};

class MiniMapManager : public Thing {  // the<MiniMapManager>()
 public:
  Signal<WorldUnit&> AddUnitEvent;
  Signal<u32> RemoveUnitEvent;
  Signal<const GateData&> AddGateEvent;
  Signal<> RemoveGatesEvent, RemoveDataEvent;
  Signal<> DataReadEvent;  // the server's marks are new: those of others belong beside them again
  Signal<const MiniMapData&> AddDataEvent, RemoveOneDataEvent;
  Signal<const MiniMapArea&> AddMiningAreaEvent;
  Signal<u16> RemoveMiningAreaEvent;
  Signal<u32, const std::string&, f32, f32> AddPartyMemberEvent;  // unit, name, x, z

  static void AddUnit(WorldUnit* u);
  static void RemoveUnit(u32 index) { self().RemoveUnitEvent.raise(index); }
  static void AddGate(const GateData& g) { self().AddGateEvent.raise(g); }
  static void RemoveGates() { self().RemoveGatesEvent.raise(); }
  static void AddData(const MiniMapData& d) { self().AddDataEvent.raise(d); }
  static void RemoveData(const MiniMapData& d) { self().RemoveOneDataEvent.raise(d); }
  static void AddMiningArea(const MiniMapArea& a) { self().AddMiningAreaEvent.raise(a); }
  static void RemoveMiningArea(u16 index) { self().RemoveMiningAreaEvent.raise(index); }
  static void HandleData(InPacket&);
  static void HandlePartyMember(InPacket&);

 private:
  static MiniMapManager& self() { return the<MiniMapManager>(); }
};
