// The two tabs of the upgrade window that work on single sockets. Both stand beside UIItemUpgrade, which has the item, the costs
// and the button.
#pragma once
#include "upgrade/windows/socket_rows.h"

class InPacket;
class OutPacket;
struct UIItemUpgrade;
struct UIPool;

struct UIUpgradeSeeds : Component {  // a socket is chosen, then the seed that goes into it; what is in it is taken out
  Need<UIItemUpgrade> _upgrade;
  Need<SceneObject> _socketPanel, _socketInformation, _seedSpherePanel, _seedSphereList, _seedSphereEmpty;
  std::vector<Ref<UIItemUpgradeSocket>> _sockets;  // by socket
  Need<Text> _socketText, _upgradeButtonText;
  Need<UIPool> _seedSpherePool;
  Need<IntEventChannelSO> _selectSocketEvent{kSocketSelect}, _selectSeedSphereEvent{kSeedSelect};

  void ShowSockets();
  void Hide();
  void Forget() { _seed = {}; }
  void Update(const Item&);
  void Preview(Item&) const;
  bool Check();  // something is chosen, and still there
  OutPacket GetAction(const ChosenItem&) const;
  void HandleClickSocketBack();
  void onCreate() override;

 private:
  void HandleSelectSocket(i32 socket);
  void HandleSelectSeedSphere(i32 slot);
  void UpdateSeedSphereList();
  void ShowInformation(const std::string& text);
  void HandleResult(InPacket&);
  i32 _selectedSocket = -1;
  ChosenItem _seed;               // to be set into it; none: what is in it is taken out
  std::vector<u8> _allowedSeeds;  // socket types, by the server
};

struct UIUpgradeGems : Component {  // opens the ranks of a gem, and raises them
  Need<UIItemUpgrade> _upgrade;
  Need<SceneObject> _queltPanel;
  std::vector<Ref<UIPentagramQueltUpgrade>> _queltSockets;  // by rank
  Need<IntEventChannelSO> _selectQueltSocketEvent{kGemRankSelect};

  void Show(bool on) { _queltPanel->setActive(on); }
  void Update(const Item&);
  void onCreate() override;

 private:
  void HandleSelect(i32 rank);
  void HandleResult(InPacket&);
  const QueltUpgradeData* Find(i32 type, i32 rank) const;
  std::vector<QueltUpgradeData> _data;
};
