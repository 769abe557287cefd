// The ways out of a map, as the server lists them: a gate is clicked, or used by walking up to it. The server decides each use.
#pragma once
#include "engine/core/client.h"
#include "engine/core/object.h"

class InPacket;
struct Collider;
struct SpriteRenderer;
struct WorldText;

struct GateData {
  u16 ID = 0, MapID = 0;
  u8 ZoneType = 0, Type = 0;  // Type: which model; 0: cannot be used from here
  u8 Flag = 0;                // bit 0: used by whoever comes near
  f32 X = 0, Y = 0, Direction = 0;
  u8 Distance = 0;           // tiles
  std::string Name() const;  // of the place behind it
};

class GateManager : public Thing {  // the<GateManager>()
 public:
  GateManager();
  static void HandleList(InPacket&);
  static void HandleUse(InPacket&);
  static void GenerateGates();  // once a map stands
  static void CleanGates();     // the list stays
  static const GateData* GetGateData(u16 id);
  static const std::map<u16, GateData>& Gates() { return the<GateManager>()._data; }
  static void OnClick(u16 id, SceneObject& gate, f32 direction);
  static void OnClickConfirm(u16 id, f32 x, f32 z, f32 direction);

 private:
  std::map<u16, GateData> _data;
  std::vector<Ref<SceneObject>> _objects;
  u32 _round = 0;      // grows when they are cleared away: what was asked for before comes too late
  f64 _busyUntil = 0;  // a request is under way
};

struct GateObject : Component {
  Need<Collider> _collider;
  Need<SceneObject> NameObject;
  Need<WorldText> _name;
  Need<SpriteRenderer> Background;
  Vec2 Padding;

  void SetData(const GateData&);
  void onCreate() override;
  void onDisable() override;
  void onLateFrame() override;

 private:
  bool IsNear() const;
  Routine UpdatePlayer();
  GateData _data;
};
