// The war around the obelisks, phase by phase, as the server tells of it. Windows follow the signals.
#pragma once
#include "assets/asset_loader.h"
#include "map/mini_map_manager.h"

class InPacket;

struct OstraWarState {
  enum : u8 { UNKNOWN, NONE, CLOSED, GUILD_REGISTER, GUILD_MEMBER_REGISTER, READY, STANDBY, PLAYING, RESULT, CLOSE };
};

struct OstraWarPedestal : Component {  // stands beside an obelisk
  std::vector<Ref<SceneObject>> StateEffect;
  u8 ZoneID = 0, PedestalID = 0;
  void UpdateState(i32 lit);  // the first ones
};

class OstraWar : public Thing {  // the<OstraWar>()
 public:
  struct Information {
    u8 State = 0;
    i32 RemainingTime = 0;  // seconds
    bool CanRegisterGuild = false, CanRegisterGuildMember = false, CanRegisterSign = false, CanViewGuild = false,
         CanEnter = false;
    i32 SignAmount = 0;
  };
  struct Guild {
    u32 ID = 0;
    std::string Name, Master;
    i32 SignAmount = 0;
  };
  struct GuildMember {
    u32 ID = 0;
    std::string Name;
    u8 Ranking = 0;  // GuildRankingType
  };
  struct ObeliskData {
    u8 Zone = 0;
    std::function<std::string()> ZoneName;  // in the language that is chosen then
    u8 Attribute = 0;                       // ElementAttributeType
    u16 Map = 0;
    f32 X = 0, Y = 0;
  };
  struct GuildMaster {
    std::string Name;
    std::function<std::string()> ZoneName;
    i32 X = 0, Y = 0;
  };
  struct ResultObelisk {
    u8 ElementalAttribute = 0;
    std::string GuildName;
  };
  struct ResultSingle {
    i32 PVMScore = 0, PVPScore = 0;
  };

  Signal<const Information&> OnInformation;
  Signal<u8> OnGuildRegister, OnGuildMemberRegister, OnSignRegister;  // results; 0: done
  Signal<i32> OnUpdateSignAmount;
  Signal<> OnClearGuilds, OnClearGuildMembers;
  Signal<const Guild&> OnAddGuild;
  Signal<const GuildMember&> OnAddGuildMember;
  Signal<> OnResult;
  Signal<const ResultObelisk&> OnAddResultObelisk;
  Signal<bool> OnResultWinner;
  Signal<const ResultSingle&> OnResultSingle;
  Signal<> OnRemoveObelisks;
  Signal<const ObeliskData&, u8, const std::string&> OnAddObelisk;  // its state, the guild that has it
  Signal<u8, u8> OnObeliskState;                                    // zone, state
  Signal<u8, const std::string&> OnObeliskGuild;
  Signal<const GuildMaster&> OnUpdateGuildMaster;
  // Phases are told by WorldEvents.OnOstraWarState.

  void Init();
  u8 State() const { return _state; }
  bool IsBattle() const { return _state == OstraWarState::STANDBY || _state == OstraWarState::PLAYING; }
  static std::string GetStateName(i32 state);
  void RequestViewGuildList();
  void RequestViewSelfGuild();
  static void RequestEnter();
  const ObeliskData* GetObeliskData(u8 zone) const;  // none: no packet told of it
  OstraWarPedestal* GetPedestal(u8 zone, u8 id) const;

  void HandleInformation(InPacket&);
  void HandleGuildRegister(InPacket&);
  void HandleGuildMemberRegister(InPacket&);
  void HandleSignOfLordRegister(InPacket&);
  void HandleViewGuildList(InPacket&);
  void HandleViewSelfGuild(InPacket&);
  void HandleState(InPacket&);
  void HandleObeliskData(InPacket&);
  void HandlePedestalState(InPacket&);
  void HandleResult(InPacket&);
  void HandleResultSingle(InPacket&);
  void HandleObeliskState(InPacket&);
  void HandleObeliskGuildName(InPacket&);
  void HandleGuildMasterPosition(InPacket&);

 private:
  void ReadObelisk(InPacket&);
  void LoadPedestal(u8 zone, u8 id, f32 x, f32 z);
  void AddPedestal(SceneObject*, AsyncData*);
  void RemovePedestals();

  void AddMark(f32 x, f32 z, u8 picture, std::string name);
  void RemoveMarks();

  std::map<u8, ObeliskData> _obelisks;  // by zone
  std::vector<MiniMapData> _marks;      // on the map, of what stands on this one
  std::vector<Spawned> _pedestals;
  std::map<std::pair<u8, u8>, u8> _pedestalStates;  // by zone and id, as told last: many are still on their way
  u32 _placing = 0;  // grows when they are removed: those that are still on their way are not wanted any more
  u8 _state = OstraWarState::UNKNOWN;
};
