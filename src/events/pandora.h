// Rocks where whoever wears a pickaxe can mine, pass after pass. The server places them and decides what comes out.
#pragma once
#include "assets/channel.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "map/mini_map_manager.h"

inline const ChannelName<VoidEventChannelSO> kPandoraDisplay{"Pandora/PandoraDisplayEvent"};

class InPacket;

struct PandoraMiningArea : Component {  // one of them in the world
  static constexpr u16 kNone = 0xFFFF;

  Need<SceneObject> Visible, CurrentStatus;  // the latter: how far the pass is
  std::vector<Ref<SceneObject>> StageEffect;
  Need<Collider> Touch;
  Need<MeshRenderer> CurrentProgress;
  u16 Index = kNone;

  void UpdateStage(i32 stage);
  void SetVisible(bool);  // also whether it can be touched
  void BeginMining();
  void EndMining();
  void onCreate() override;
  void onDisable() override { EndMining(); }

 private:
  void HandleTouch();
  void SetProgress(i32 step);
  Routine UpdateCurrentStage();
  RoutineHandle _pass;
};

struct PandoraData : MiniMapArea {
  u8 Stage = 0;
  bool IsBusy = false;                // the end of a pass was reported, and not answered yet
  Ref<PandoraMiningArea> MiningArea;  // none until it has been loaded
};

class PandoraManager : public Thing {  // the<PandoraManager>()
 public:
  static constexpr u16 kNone = PandoraMiningArea::kNone;
  u16 CurrentMiningArea = kNone;  // asked about, or being mined

  PandoraManager();
  void HandleZone(InPacket&);
  void HandleStatus(InPacket&);
  PandoraData* GetData(u16 index);
  static bool IsPickaxe(i32 durability, bool notify);  // it is worn, and good for as much

  void RequestData(u16 index);      // what the next pass costs and brings; opens the window
  void ClickMiningArea(u16 index);  // begins a pass
  void SendEndMining(u16 index);    // the pass is done
  void EndMining();                 // breaks it off
  void Take();
  void Continue() { ClickMiningArea(CurrentMiningArea); }

 private:
  PandoraData* Approach(u16 index);  // the player turns to it; none while that is not possible
  void InitList();
  void ReadArea(InPacket&);
  void CreateMiningArea(const PandoraData&);
  void UpdateMiningArea(u16 index, u8 stage);
  void RemoveMiningArea(u16 index);
  void UpdateVisible();
  std::map<u16, PandoraData> _miningList;
};
