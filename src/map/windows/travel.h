// Places to travel to: two lists, and beside them what the chosen place is and asks for. The server decides every journey.
#pragma once
#include "assets/channel.h"
#include "net/packet.h"
#include "ui/list.h"
#include "ui/pool.h"
#include "ui/tab.h"

inline const ChannelName<UshortEventChannelSO> kSelectTeleport{"Map/SelectTeleportEvent"};  // id of a place in a list

struct TeleportModel : UIScrollViewItem {
  u16 Id = 0;
  std::string Name;
  i64 Price = 0;
  i32 Level = 0;
  u8 Quest = 0;  // a class quest
  u16 World = 0;
  u8 ZoneId = 0;
  u32 Flag = 0;
  bool IsCustom = false;  // has its own name, not that of its map
  bool IsOn = false;      // its row is chosen

  static constexpr u32 kSecondList = 1;
  bool IsFlag(u32 bits) const { return Flag & bits; }
  std::string PlaceName() const;
};

struct WorldSpot;
struct UIWorldSpot : Component {  // a marked place on the picture of a map
  Need<::Text> Text;
  Need<Image> Icon;
  std::vector<Ref<Sprite>> Sprites;                                           // by kind
  void SetData(const WorldSpot&, const Rect& map, std::vector<Box2>& taken);  // taken: by marks, and by words
};

struct TravelWindow : Component {
  Need<UIWindow> _window;
  Need<UshortEventChannelSO> _selectTeleportEvent;
  std::vector<Ref<UIScrollRect>> _teleportScrollRect;  // one a tab
  Need<Image> MiniMap;
  Need<Text> Name, RequiredLevel, RequiredQuest, RequiredMoney;
  Need<::CanvasGroup> buttonCanvasGroup;
  Need<Toggle> NoPvPTab;
  Need<UIPool> _spotPool;

  void HandleList(InPacket&);
  void HandleSelectTeleport(u16 id);
  void HandleWindowState(bool open);
  TeleportModel* GetTeleport(u16 id) const;
  void RemoveTeleports();
  void ForceHide() { _window->Hide(); }
  void OnClickTravel();
  void onCreate() override;

 protected:
  virtual PacketCode RequestCode() const { return {}; }  // asks for the journey

 private:
  void ShowMap(u16 world);
  void ShowSpots();
  u16 _selectedId = 0;    // 0: none
  u16 _currentWorld = 0;  // + 1: whose picture is shown
};
