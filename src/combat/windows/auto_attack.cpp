// The settings of hunting by itself: read when the window opens, kept and sent when it closes. Also the button that starts it.
#include "combat/auto_attack.h"
#include "character/buffs.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/windows/hunt_cells.h"
#include "data/language.h"
#include "items/item_filter.h"
#include "net/packet.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/popup.h"
#include "ui/world_events.h"

using namespace AutoAttackFlag;

namespace {
const ChannelName<ListIntChannelSO> kItemsChosen{"Combat/AutoHuntItemsEvent"};  // in the item filter

struct UIAutoAttack : Component {
  Need<UIWindow> _window;
  Need<UI::UISliderExtended> _attackRangeSlider, _moveToPositionSlider, _lootRangeSlider, _managerTimeSlider;
  Need<Slider> _potionUseSlider, _healingSlider, _partyHealingSlider, _repairSlider, _repairPetSlider;
  Need<Toggle> _targetSearchTypeToggle, _regularAttackToggle, _returnToSpotToggle, _eliteHPToggle, _eliteMPToggle,
      _petChangeToggle;
  Need<Toggle> _lootAllToggle, _lootListToggle, _lootJewelToggle, _lootZenToggle, _lootExcellentToggle, _lootAncientToggle;
  std::vector<Ref<SceneObject>> _healClassExclusive;
  Need<CanvasGroup> _managerGroup;
  Need<UIHuntCells> _cells;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, &UIAutoAttack::HandleWindowState);
    _hunt.OnTold.on(this, [this] {  // late, on a slow link: what the window shows, or has sent, is not what was kept
      if (_window->IsOpen()) SetSettings();
      else if (_hasSaved) _hunt.SaveData();
      if (_isChoosing) HandleClickItemFilter();
    });
    kItemsChosen->OnEventRaised.on(this, [this](const std::vector<i32>& items) {
      _hunt.ItemList = items;
      _isChoosing = false;
      if (!_window->IsOpen()) _hunt.SaveData();  // else with all the others
    });
    InitOptions();
    FollowLanguage(this, [this] { InitOptions(); });
    ShowHealing();
    the<UserManager>().OnChangeClass.on(this, [this](u8, u8) { ShowHealing(); });
  }
  void HandleClickItemFilter() {
    constexpr i32 kMost = 30;
    _isChoosing = true;
    kItemFilter->RaiseEvent({_hunt.AvailableItemList, _hunt.ItemList, kItemsChosen.get(), kMost});
  }

  void HandleClickStartManager() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 1619,
                          .Content = 1630,
                          .OnAccept =
                              [window = _window] {
                                if (window) window->Hide();
                                OutPacket::SendSimple(PacketCode::AUTO_ATTACK_MANAGER);
                              },
                          .Source = Ref<SceneObject>(_managerGroup->object)});
  }

 private:
  struct Percent {
    Need<Slider> UIAutoAttack::* slider;
    u8 AutoAttack::* value;
  };
  struct Option {
    Need<Toggle> UIAutoAttack::* toggle;
    bool AutoAttack::* value;
  };
  struct Filter {
    Need<Toggle> UIAutoAttack::* toggle;
    u32 flag;
  };
  struct Choice {
    Need<UI::UISliderExtended> UIAutoAttack::* slider;
    u8 AutoAttack::* value;
  };
  static constexpr Percent kPercents[] = {{&UIAutoAttack::_potionUseSlider, &AutoAttack::UsePotionPercent},
                                          {&UIAutoAttack::_healingSlider, &AutoAttack::AutoHealingPercent},
                                          {&UIAutoAttack::_partyHealingSlider, &AutoAttack::AutoPartyHealingPercent},
                                          {&UIAutoAttack::_repairSlider, &AutoAttack::AutoRepairPercent},
                                          {&UIAutoAttack::_repairPetSlider, &AutoAttack::AutoRepairPetPercent}};
  static constexpr Option kOptions[] = {{&UIAutoAttack::_regularAttackToggle, &AutoAttack::RegularAttack},
                                        {&UIAutoAttack::_returnToSpotToggle, &AutoAttack::ReturnToSpot},
                                        {&UIAutoAttack::_eliteHPToggle, &AutoAttack::UseEliteHP},
                                        {&UIAutoAttack::_eliteMPToggle, &AutoAttack::UseEliteMP},
                                        {&UIAutoAttack::_petChangeToggle, &AutoAttack::AutoPetChange}};
  static constexpr Filter kFilters[] = {{&UIAutoAttack::_lootAllToggle, AUTO_ATTACK_LOOT_FLAG_ALL},
                                        {&UIAutoAttack::_lootListToggle, AUTO_ATTACK_LOOT_FLAG_SELECTED},
                                        {&UIAutoAttack::_lootJewelToggle, AUTO_ATTACK_LOOT_FLAG_JEWELS},
                                        {&UIAutoAttack::_lootZenToggle, AUTO_ATTACK_LOOT_FLAG_ZEN},
                                        {&UIAutoAttack::_lootExcellentToggle, AUTO_ATTACK_LOOT_FLAG_EXCELLENT},
                                        {&UIAutoAttack::_lootAncientToggle, AUTO_ATTACK_LOOT_FLAG_ANCIENT}};
  static constexpr Choice kChoices[] = {{&UIAutoAttack::_attackRangeSlider, &AutoAttack::AttackRange},
                                        {&UIAutoAttack::_moveToPositionSlider, &AutoAttack::ReturnToOriginalPositionTime},
                                        {&UIAutoAttack::_lootRangeSlider, &AutoAttack::LootRange},
                                        {&UIAutoAttack::_managerTimeSlider, &AutoAttack::ManagerUsageTime}};

  static u8 Rounded(const Slider& s) { return saturate<u8>(roundEven(s.value)); }
  void InitOptions() {
    auto texts = [](std::initializer_list<i32> ids, std::vector<std::string> more = {}) {
      std::vector<std::string> all;
      for (i32 id : ids) all.push_back(TextManager::GetText(id));
      all.insert(all.end(), more.begin(), more.end());
      return all;
    };
    _attackRangeSlider->SetOptions(1, 9);
    _lootRangeSlider->SetOptions(1, 9);
    _moveToPositionSlider->setOptions(texts({965}, {"3", "10", "20", "30", "45"}));
    _managerTimeSlider->setOptions(texts({1625, 1626, 1627, 1628}));
  }
  void ShowHealing() {
    for (auto& o : _healClassExclusive) o->setActive(AutoAttack::IsHealer(the<CharacterManager>().BaseClass));
  }

  void HandleWindowState(bool open) {
    if (open) return SetSettings();
    ApplySettings();
    _hunt.SaveData();
    _hasSaved = true;
  }
  void SetSettings() {
    constexpr u16 kManagerAllowed = 10001;
    for (auto& p : kPercents) (this->*p.slider)->set(_hunt.*p.value);
    for (auto& c : kChoices) (this->*c.slider)->set(_hunt.*c.value);
    for (auto& o : kOptions) (this->*o.toggle)->set(_hunt.*o.value);
    for (auto& f : kFilters) (this->*f.toggle)->set(_hunt.IsLootFlag(f.flag));
    _targetSearchTypeToggle->set(_hunt.TargetType != 1);
    _cells->Read();
    EngineExtensions::SetState(_managerGroup.get(), the<PlayerBuffs>().HasBuff(kManagerAllowed));
  }
  void ApplySettings() {
    for (auto& p : kPercents) _hunt.*p.value = Rounded(*(this->*p.slider));
    for (auto& c : kChoices) _hunt.*c.value = Rounded(*(this->*c.slider));
    for (auto& o : kOptions) _hunt.*o.value = (this->*o.toggle)->isOn;
    for (auto& f : kFilters) _hunt.ModifyLootFlag(f.flag, (this->*f.toggle)->isOn);
    _hunt.TargetType = !_targetSearchTypeToggle->isOn;
    _cells->Write();
  }

  AutoAttack& _hunt = the<AutoAttack>();
  bool _hasSaved = false;
  bool _isChoosing = false;  // what is picked up
};
COMPONENT(UIAutoAttack, Component, _window, _attackRangeSlider, _moveToPositionSlider, _lootRangeSlider, _managerTimeSlider,
          _potionUseSlider, _healingSlider, _partyHealingSlider, _repairSlider, _repairPetSlider, _targetSearchTypeToggle,
          _regularAttackToggle, _returnToSpotToggle, _eliteHPToggle, _eliteMPToggle, _petChangeToggle, _lootAllToggle,
          _lootListToggle, _lootJewelToggle, _lootZenToggle, _lootExcellentToggle, _lootAncientToggle, _healClassExclusive,
          _managerGroup, _cells, HandleClickItemFilter, HandleClickStartManager)

struct UIAutoAttackButton : Component {  // on the HUD, outside of safe places
  Need<SceneObject> _startButton, _stopButton;
  void onCreate() override {
    the<WorldEvents>().OnSafeZone.on(this, [this](bool safe, u16) { object->setActive(!safe); });
    the<AutoAttack>().OnUpdateStatus.on(this, &UIAutoAttackButton::HandleState);
    HandleState(the<AutoAttack>().IsAutoAttack);
  }
  void HandleState(bool on) {
    _startButton->setActive(!on);
    _stopButton->setActive(on);
  }
  void OnClick() { the<AutoAttack>().StartStopAutoAttack(); }
};
COMPONENT(UIAutoAttackButton, Component, _startButton, _stopButton, OnClick)
}  // namespace
