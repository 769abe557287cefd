// The window that improves one item of the bag, or one that is worn. A tab is one way to do it (upgrade/item_upgrade.h): it shows
// what the item would become and what the server asks for it. Two tabs work on single sockets instead (upgrade_sockets.h).
#pragma once
#include "items/windows/common_item_info.h"
#include "ui/buttons.h"
#include "ui/request.h"
#include "upgrade/item_upgrade.h"
#include "upgrade/windows/upgrade_kit.h"
#include "upgrade/windows/upgrade_sockets.h"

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
  Need<ItemEventChannelSO> _itemSelectEvent{kItemUpgrade};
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
  Need<SceneObject> _informationSpinner;

  Need<SceneObject> _levelPanel, _harmonyPanel, _harmonyBonusPanel;
  Need<UITalisman> _talismanOfLuck, _talismanOfAssembly;
  Need<Toggle> _harmonyRemove, _harmonyBonusHigh, _harmonyBonusLow;

  Need<UIUpgradeSeeds> _seeds;
  Need<UIUpgradeGems> _gems;

  void onCreate() override;
  void HandleDisplay(Ref<UIItemSlot>);
  void HandleWindowStateChange(bool shown);
  void HandleClickUpgrade();
  void HandleClick(Ref<UIItemSlot>);  // tells of its item

  // ---- for the tabs that work on sockets
  const ChosenItem& Chosen() const { return _item; }
  bool IsShown(i32 tab) const { return _window->IsOpen() && _currentId == tab; }
  void ShowCosts(bool materials, bool information);
  void SetCosts(UpgradeCosts);
  void AskForCosts(const OutPacket&);
  void HandleRequirements(i32 tab, InPacket&);
  void Send(const OutPacket& action);
  void Conclude(i32 tab, u8 code, u8 storage, u8 slot);
  void SetResult(bool success) { success ? _result->SetSuccess() : _result->SetFail(); }
  void UpdateSlot(bool setTab);
  void UpdateContent(bool init, bool updateSlot, bool updateTab);
  Request Requirements{this}, Upgrading{this};

 private:
  // ---- item_upgrade.cpp: what is shown
  SharedItem GetItem() const { return _item.GetItem(); }
  void SetTab(const Item&, bool init);
  void HandleValueChanged(i32 tab, bool on);
  void HideWindows();
  void ShowPreview(const Item& current);
  void ShowChange();
  Routine ShowChangeC();
  void ShowPanels();
  void LoadStars(i32 count);
  void UpdateStars(i32 count);
  bool IsUpgradeAvailable() const;
  bool RemovesHarmony() const;
  void HandleUpdateItems();
  void HandleItemChange();

  // ---- item_upgrade_requests.cpp: what is asked, and the answers
  void RegisterAnswers();
  void RequestRequirements();
  void RemoveMaterials();
  void UpdateMaterials();
  void UpdateSuccessRateText();
  void UpdateButtonState();
  void Upgrade();
  OutPacket GetAction() const;
  void Ask(PopUpData, const OutPacket& action);
  void HandleResult(i32 tab, InPacket&);

  ChosenItem _item;
  i32 _currentId = UIItemUpgradeTab::None;
  bool _available = false;  // the next slot shows a preview
  UpgradeCosts _costs;
  std::vector<Ref<UIItemSlot>> _materials;  // in the order of the costs
  std::vector<Ref<Image>> _stars;
  RoutineHandle _change;
  std::string _told;  // of the item, before it changed
};
