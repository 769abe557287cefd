// The window that improves one item of the bag, or one that is worn. A tab is one way to do it (upgrade/item_upgrade.h): it shows
// what the item would become and what the server asks for it. Two tabs work on single sockets instead.
#pragma once
#include "ui/buttons.h"
#include "upgrade/item_upgrade.h"
#include "upgrade/windows/socket_rows.h"
#include "upgrade/windows/upgrade_kit.h"

struct PopUpData;

struct UIUpgradeAgree : Component {  // what the player has to tick before the upgrade
  Need<Text> _text;
  Need<Toggle> _toggle;
  Need<Button> _button;
  void Ask(std::string text, std::function<void()> onAgree);
  void Close() { object->setActive(false); }
  void OnClickAgree();
  void onCreate() override;

 private:
  std::function<void()> _onAgree;
};

struct UIItemUpgrade : Component {
  Need<UIWindow> _window;
  Need<ItemEventChannelSO> _itemSelectEvent;
  std::vector<Ref<Toggle>> _tabs;  // by UIItemUpgradeTab

  Need<UIItemSlot> _slotCurrent, _slotNext;
  Need<Text> _nameText, _toolTipText;
  Need<SceneObject> _toolTipPanel, _starList, _materialPanel, _informationPanel;
  Need<UIPool> _starPool, _materialPool;
  Need<UIUpgradeCost> _cost;
  Need<UIUpgradeResult> _result;
  Need<UIUpgradeAgree> _agreePanel;
  Need<Button> _upgradeButton;
  Need<Text> _upgradeButtonText;
  Need<UIBusy> _spinner;                  // an upgrade is under way
  Need<SceneObject> _informationSpinner;  // its costs are not known yet

  Need<SceneObject> _levelPanel, _harmonyPanel, _harmonyBonusPanel;
  Need<UITalisman> _talismanOfLuck, _talismanOfAssembly;
  Need<Toggle> _harmonyRemove, _harmonyBonusHigh, _harmonyBonusLow;

  Need<SceneObject> _socketPanel, _socketInformation, _seedSpherePanel, _seedSphereList, _seedSphereEmpty, _queltPanel;
  std::vector<Ref<UIItemUpgradeSocket>> _sockets;           // by socket
  std::vector<Ref<UIPentagramQueltUpgrade>> _queltSockets;  // by rank
  Need<Text> _socketText;
  Need<UIPool> _seedSpherePool;
  Need<IntEventChannelSO> _selectSocketEvent, _selectSeedSphereEvent, _selectQueltSocketEvent;

  void onCreate() override;
  void HandleDisplay(Ref<UIItemSlot>);
  void HandleWindowStateChange(bool shown);
  void HandleClickUpgrade();
  void HandleClick(Ref<UIItemSlot>);  // tells of its item
  void HandleClickSocketBack();

 private:
  // ---- item_upgrade.cpp: what is shown
  SharedItem GetItem() const { return _item.GetItem(); }
  void SetTab(const Item&, bool init);
  void HandleValueChanged(i32 tab, bool on);
  void HideWindows();
  void UpdateContent(bool init, bool updateSlot, bool updateTab);
  void UpdateSlot(bool setTab);
  void ShowPreview(const Item& current);
  void ShowPanels();
  void ShowCosts(bool materials, bool information);
  void LoadStars(i32 count);
  void UpdateStars(i32 count);
  bool IsUpgradeAvailable() const;
  bool RemovesHarmony() const;
  void HandleUpdateItems();
  void HandleItemChange();

  // ---- item_upgrade_requests.cpp: what is asked, and the answers
  void RegisterAnswers();
  void RequestRequirements();
  void Wait(const OutPacket&);  // for the costs
  void SetCosts(UpgradeCosts);
  void RemoveMaterials();
  void UpdateMaterials();
  void UpdateSuccessRateText();
  void UpdateButtonState();
  void HandleRequirements(i32 tab, InPacket&);
  void Upgrade();
  OutPacket GetAction() const;
  void Ask(PopUpData, const OutPacket& action);
  void Send(const OutPacket& action);
  void SetPending(bool);
  void HandleResult(i32 tab, InPacket&);
  void Conclude(i32 tab, u8 code, u8 storage, u8 slot);
  void SetResult(bool success) { success ? _result->SetSuccess() : _result->SetFail(); }

  // ---- item_upgrade_sockets.cpp
  void RegisterSockets();
  void ShowSockets();
  void UpdateSockets(const Item&);
  void PreviewSocket(Item&) const;
  void HandleSelectSocket(i32 socket);
  void HandleSelectSeedSphere(i32 slot);
  void UpdateSeedSphereList();
  void ShowSocketInformation(const std::string& text);
  void HandleSocketResult(InPacket&);
  void HandleSelectQueltSocket(i32 socket);
  void HandleQueltResult(InPacket&);
  const QueltUpgradeData* GetQueltUpgradeData(i32 type, i32 rank) const;

  ChosenItem _item;
  i32 _currentId = UIItemUpgradeTab::None;
  bool _available = false;  // the next slot shows a preview
  bool _isPending = false, _isWaiting = false;
  UpgradeCosts _costs;
  std::vector<Ref<UIItemSlot>> _materials;  // in the order of the costs
  std::vector<Ref<Image>> _stars;
  i32 _selectedSocket = -1;
  ChosenItem _seed;               // to be set into it; none: what is in it is taken out
  std::vector<u8> _allowedSeeds;  // socket types, by the server
  std::vector<QueltUpgradeData> _queltUpgradeData;
};
