// Whoever breeds pets by recipes, and trains guardian mounts. What is chosen in the list has one of three sections; they stand
// beside UIPetTrainer, which has the list, the mounts of the bag, and how it went.
#pragma once
#include "items/chosen_item.h"
#include "ui/request.h"
#include "ui/window.h"
#include "upgrade/windows/mount_row.h"
#include "upgrade/windows/recipes.h"

struct UINumberInput;
struct UIPetTrainer;

struct UIPetBreeding : Component {  // several of a kind by one recipe
  Need<UIPetTrainer> _trainer;
  Need<UIRecipeSection> _create;
  Need<Text> _nameText;
  Need<SceneObject> _resultListCreate;
  Need<UIPool> _resultPool;
  Need<UINumberInput> _amountInput;

  std::vector<ScrollItem> Read(InPacket&);  // an entry a recipe
  void Show(i32 id);                        // 0 or less: no recipe, hides it
  void Refresh();
  void HandleClickCreate();
  void onCreate() override;

 private:
  void Select(const MixInformation&);
  void HandleResult(InPacket&);
  static constexpr u16 kNone = 0xFFFF;
  std::map<u16, MixInformation> _mixList;
  u16 _mixId = kNone;
  std::pair<u16, i64> _bred;  // by which recipe, and how many, the last time
  Request _breed{this};
};

struct MixPetUpgradeInformation : MixCosts {  // for mounts of this id and level
  u16 Id = 0;
  u8 Level = 0;
  std::vector<u16> Results;
};
struct UIMountRaising : Component {  // a mount becomes a better one
  Need<UIPetTrainer> _trainer;
  Need<UIRecipeSection> _upgrade;
  Need<UIItemSlot> _slotCurrent;
  Need<SceneObject> _resultListUpgrade;
  Need<UIPool> _resultPool;

  bool Read(InPacket&);  // false: nothing is offered
  void Show(bool on);
  bool Assign(const ChosenItem&);
  bool IsFitting(const Item& mount) const { return Find(mount); }
  void Refresh();
  void HandleClickUpgrade();
  void onCreate() override;

 private:
  void Clear();
  void HandleResult(InPacket&);
  const MixPetUpgradeInformation* Find(const Item& mount) const;
  std::vector<MixPetUpgradeInformation> _mixPetUpgradeInformations;
  ChosenItem _mount;
  Request _raise{this};
};

using GuardianOptionChangeData = std::map<i32, MixCosts>;  // by type of mount
struct UIMountOptions : Component {                        // its options are drawn anew, or removed
  enum Way : u8 { Change, Remove };
  Need<UIPetTrainer> _trainer;
  Need<UIRecipeSection> _option;
  Need<UIItemSlot> _slotOption;
  Need<Text> _optionTitle, _optionsText;

  void Read(InPacket&);
  bool IsOffered(Way way) const { return !_guardianOptionChangeData[way].empty(); }
  void Show(std::optional<Way>);  // none: hides it
  void Assign(const ChosenItem&);
  void ClearGuardianOptionChangeData();  // draws all anew; the mount may have gone
  bool IsFitting(const Item& mount) const;
  void Refresh();
  void HandleClickOption();
  void onCreate() override;

 private:
  void HandleResult(Way, InPacket&);
  const MixCosts* FindCosts(const Item& mount) const;
  GuardianOptionChangeData _guardianOptionChangeData[2];  // by way
  Way _way = Change;
  ChosenItem _mount;
  Request _request[2]{Request(this), Request(this)};  // by way
};

inline const ChannelName<IntEventChannelSO> kTrainerEntry{"PetTrainer/SelectEntryEvent"};  // its id

struct UIPetTrainer : Component {
  enum Code : u8 { kSuccess, kFailure };  // of all answers; above these it was refused
  static constexpr i32 kTitle = 1927;

  Need<UIWindow> _window;
  Need<SceneObject> _spinner;
  Need<UIUpgradeResult> _result;
  Need<UIScrollRect> _entries;
  Need<IntEventChannelSO> _selectEntryEvent{kTrainerEntry}, _selectMountEvent{kMountSelect};
  Need<UIPetBreeding> _breeding;
  Need<UIMountRaising> _raising;
  Need<UIMountOptions> _options;
  Need<UIPool> _mountPool;
  Need<SceneObject> _mountPanel, _mountList;

  void HandleWindowState(bool shown);
  void CloseMounts() { _mountPanel->setActive(false); }
  void onCreate() override;

  // ---- for the sections
  bool IsOpen() const { return _window->IsOpen(); }
  void HandleSelectSlot();  // opens the list of the mounts that fit the section
  static void Put(UIItemSlot&, const ChosenItem& mount);
  bool ReadMade(InPacket&);  // whether the player can hold no more reward points
  void SetResult(bool success) { success ? _result->SetSuccess() : _result->SetFail(); }

 private:
  enum Section : i32 { kRemove = -3, kChange, kUpgrade };  // above 0: a recipe
  void HandleOpen(InPacket&);
  void HandleSelectEntry(i32 id);
  void HandleSelectMount(i32 slot);
  bool IsFitting(const Item&) const;
  i32 _sectionId = 0;
};
