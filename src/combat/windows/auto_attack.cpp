// The settings of hunting by itself: read when the window opens, kept and sent when it closes. Also the button that starts it.
#include "combat/auto_attack.h"
#include "character/buffs.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "combat/skill_traits.h"
#include "data/composite_format.h"
#include "data/database.h"
#include "engine/core/lookup.h"
#include "items/inventory.h"
#include "items/item_filter.h"
#include "map/world_manager.h"
#include "net/packet.h"
#include "ui/extensions.h"
#include "ui/kit_controls.h"
#include "ui/language_listener.h"
#include "ui/list.h"
#include "ui/popup.h"
#include "ui/slot_base.h"
#include "ui/tooltip.h"
#include "ui/window.h"
#include "ui/world_events.h"

using namespace AutoAttackFlag;

namespace {
const ChannelName<ListIntChannelSO> kItemsChosen{"Combat/AutoHuntItemsEvent"};  // in the item filter
constexpr u16 kNoItem = 0xFFFF;
enum Row : u8 { Skills, Buffs, BuffItems };  // of cells

std::string nameOf(Row row, u16 id) {
  return row == BuffItems ? Item::GetNameFull(Item(id)) : LanguageManager::GetText(LanguageFile::SkillName, id);
}

struct UIHuntSlot : UISlotBase {  // a skill or an item to choose; empty cells are clicked, too
  Row Kind = Skills;
  u16 Id = 0;
  Signal<UIHuntSlot&, bool> OnClicked;  // by the right button

  bool IsAssigned() const override { return Id != (Kind == BuffItems ? kNoItem : 0); }
  void Set(Row kind, u16 id) {
    Kind = kind, Id = id;
    auto* icon = iconGraphic ? dynamic_cast<Image*>(iconGraphic.get()) : nullptr;
    SetEmptyIcon(!IsAssigned());
    SetTextTarget("");
    if (!IsAssigned() || !icon) return ClearIcon();
    if (kind == BuffItems) EngineExtensions::SetItemIcon(*icon, id);
    else EngineExtensions::SetSkillIcon(*icon, id);
    SetIcon(icon->sprite);
    if (kind == BuffItems) SetTextTarget(str(InventoryManager::Instance()->GetItemAmount(id)));
  }
  void Empty() { Set(Kind, Kind == BuffItems ? kNoItem : 0); }
  void BuildToolTip() override {
    auto* tips = UIToolTipManager::Instance();
    if (!tips || !IsAssigned() || tips->CurrentParent() == object) return;
    tips->CreateToolTip(object, false);
    Skill skill;
    skill.Id = Id;
    tips->SetText(Kind == BuffItems ? nameOf(Kind, Id)
                                    : SkillToolTipManager::Build(skill, true, true, the<CharacterManager>().BaseClass, false));
  }
  void onPointerClick(PointerEvent& e) override {
    UISlotBase::onPointerClick(e);
    OnClicked.raise(*this, e.button == PointerButton::Right);
  }
};
COMPONENT(UIHuntSlot, UISlotBase)

struct Pick : UIScrollViewItem {
  Row kind;
  u16 id;
  std::string detail;
  Pick(Row k, u16 i, std::string d) : kind(k), id(i), detail(std::move(d)) {}
};
struct HuntPicks {  // the<HuntPicks>()
  Signal<u16> OnPick;
};
struct UIHuntPick : UIScrollComponent {
  Need<UIHuntSlot> _slot;
  Need<Text> _nameText, _detailText;
  void UpdateView(UIScrollViewItem& i) override {
    auto& pick = static_cast<Pick&>(i);
    _id = pick.id;
    _slot->Set(pick.kind, pick.id);
    _slot->SetTextTarget("");
    _nameText->set(nameOf(pick.kind, pick.id));
    _detailText->set(pick.detail);
  }
  void HandleClick() { the<HuntPicks>().OnPick.raise(_id); }

 private:
  u16 _id = 0;
};
COMPONENT(UIHuntPick, UIScrollComponent, _slot, _nameText, _detailText, HandleClick)

// Skills of one kind: only one of them can be chosen.
bool clash(u16 a, u16 b) {
  constexpr std::array<u16, 3> kinds[] = {{218, 289, 0}, {1500, 1502, 0}, {2014, 2015, 2016}};
  if (a == b) return true;
  return std::ranges::any_of(kinds, [&](auto& k) { return std::ranges::count(k, a) && std::ranges::count(k, b); });
}

struct UIAutoAttack : Component {
  Need<UIWindow> _window;
  Need<UI::UISliderExtended> _attackRangeSlider, _moveToPositionSlider, _lootRangeSlider, _managerTimeSlider,
      _skillSettingsBasicConditionSlider, _skillSettingsSubConditionSlider;
  Need<Slider> _potionUseSlider, _healingSlider, _partyHealingSlider, _repairSlider, _repairPetSlider, _skillSettingsDelaySlider;
  Need<Toggle> _targetSearchTypeToggle, _regularAttackToggle, _returnToSpotToggle, _eliteHPToggle, _eliteMPToggle,
      _petChangeToggle;
  Need<Toggle> _lootAllToggle, _lootListToggle, _lootJewelToggle, _lootZenToggle, _lootExcellentToggle, _lootAncientToggle;
  std::vector<Ref<UIHuntSlot>> _skills, _buffs, _buffItems;
  std::vector<Ref<SceneObject>> _healClassExclusive;
  Need<CanvasGroup> _managerGroup;
  Need<SceneObject> _skillListWindow, _skillSettingsWindow;
  Need<UIScrollRect> _skillListScrollView;
  Need<Text> _skillSettingsText;

  void onCreate() override {
    _window->OnStateChangeEvent.on(this, &UIAutoAttack::HandleWindowState);
    for (Row row : {Skills, Buffs, BuffItems})
      for (i32 i = 0; auto& slot : Slots(row)) {
        slot->m_ID = i++;
        slot->Kind = row;
        slot->OnClicked.on(this, &UIAutoAttack::HandleClickSlot);
      }
    the<HuntPicks>().OnPick.on(this, &UIAutoAttack::HandlePick);
    kItemsChosen->OnEventRaised.on(this, [this](const std::vector<i32>& items) { _hunt.ItemList = items; });
    InitOptions();
    FollowLanguage(this, [this] { InitOptions(); });
    ShowHealing();
    the<UserManager>().OnChangeClass.on(this, [this](u8, u8) { ShowHealing(); });
  }
  void HandleClickClosePanels() { ClosePanels(); }
  void HandleClickItemFilter() {
    constexpr i32 kMost = 30;
    kItemFilter->RaiseEvent({_hunt.AvailableItemList, _hunt.ItemList, kItemsChosen.get(), kMost});
  }

  // ---- one of skills 2 to 5
  void HandleClickApplySkill() {
    if (_slot > 0) {
      auto& condition = _hunt.SkillData[size_t(_slot) - 1];
      condition.Delay = Rounded<u16>(*_skillSettingsDelaySlider);
      condition.BasicCondition = Rounded(*_skillSettingsBasicConditionSlider);
      condition.SubCondition = Rounded(*_skillSettingsSubConditionSlider);
    }
    ClosePanels();
  }
  void HandleClickStartManager() {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL, .Title = 1619, .Content = 1630, .OnAccept = [window = _window] {
                            if (window) window->Hide();
                            OutPacket::SendSimple(PacketCode::AUTO_ATTACK_MANAGER);
                          }});
  }

 private:
  struct Percent {
    Need<Slider> UIAutoAttack::*slider;
    u8 AutoAttack::*value;
  };
  struct Option {
    Need<Toggle> UIAutoAttack::*toggle;
    bool AutoAttack::*value;
  };
  struct Filter {
    Need<Toggle> UIAutoAttack::*toggle;
    u32 flag;
  };
  struct Choice {
    Need<UI::UISliderExtended> UIAutoAttack::*slider;
    u8 AutoAttack::*value;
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

  template <class Int = u8>
  static Int Rounded(const Slider& s) {
    return saturate<Int>(roundEven(s.value));
  }
  std::vector<Ref<UIHuntSlot>>& Slots(Row row) { return row == Skills ? _skills : row == Buffs ? _buffs : _buffItems; }
  std::span<u16> Stored(Row row) {
    if (row == Skills) return _hunt.Skill;
    return row == Buffs ? std::span<u16>(_hunt.Buff) : _hunt.BuffItem;
  }

  void InitOptions() {
    auto texts = [](std::initializer_list<i32> ids, std::vector<std::string> more = {}) {
      std::vector<std::string> all;
      for (i32 id : ids) all.push_back(TextManager::GetText(id));
      all.insert(all.end(), more.begin(), more.end());
      return all;
    };
    _attackRangeSlider->SetOptions(1, 9);
    _lootRangeSlider->SetOptions(1, 9);
    _skillSettingsSubConditionSlider->SetOptions(1, 5);
    _moveToPositionSlider->setOptions(texts({965}, {"3", "10", "20", "30", "45"}));
    _managerTimeSlider->setOptions(texts({1625, 1626, 1627, 1628}));
    _skillSettingsBasicConditionSlider->setOptions(texts({965, 961, 962}));
  }
  void ShowHealing() {
    for (auto& o : _healClassExclusive) o->setActive(AutoAttack::IsHealer(the<CharacterManager>().BaseClass));
  }

  void HandleWindowState(bool open) {
    ClosePanels();
    open ? SetSettings() : ApplySettings();
    if (!open) _hunt.SaveData();
  }
  void SetSettings() {
    constexpr u16 kManagerAllowed = 10001;
    for (auto& p : kPercents) (this->*p.slider)->set(_hunt.*p.value);
    for (auto& c : kChoices) (this->*c.slider)->set(_hunt.*c.value);
    for (auto& o : kOptions) (this->*o.toggle)->set(_hunt.*o.value);
    for (auto& f : kFilters) (this->*f.toggle)->set(_hunt.IsLootFlag(f.flag));
    _targetSearchTypeToggle->set(_hunt.TargetType != 1);
    for (Row row : {Skills, Buffs, BuffItems})
      for (auto& slot : Slots(row)) slot->Set(row, Stored(row)[size_t(slot->m_ID)]);
    EngineExtensions::SetState(_managerGroup.get(), the<PlayerBuffs>().HasBuff(kManagerAllowed));
  }
  void ApplySettings() {
    for (auto& p : kPercents) _hunt.*p.value = Rounded(*(this->*p.slider));
    for (auto& c : kChoices) _hunt.*c.value = Rounded(*(this->*c.slider));
    for (auto& o : kOptions) _hunt.*o.value = (this->*o.toggle)->isOn;
    for (auto& f : kFilters) _hunt.ModifyLootFlag(f.flag, (this->*f.toggle)->isOn);
    _hunt.TargetType = !_targetSearchTypeToggle->isOn;
    for (Row row : {Skills, Buffs, BuffItems})
      for (auto& slot : Slots(row)) Stored(row)[size_t(slot->m_ID)] = slot->Id;
  }

  // ---- what a cell holds
  void ClosePanels() {
    _slot = -1;
    _skillListWindow->setActive(false);
    _skillSettingsWindow->setActive(false);
  }
  void HandleClickSlot(UIHuntSlot& slot, bool right) {
    ClosePanels();
    if (!slot.IsAssigned()) {
      if (!right) ShowPicks(slot.Kind, slot.m_ID);
    } else if (right || slot.Kind != Skills || slot.m_ID == 0) {
      slot.Empty();
    } else {
      UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                            .Title = 974,
                            .Content = 975,
                            .Accept = 977,
                            .Cancel = 976,
                            .OnAccept =
                                [me = Ref(this), id = slot.m_ID] {
                                  if (me) me->ShowConditions(id);
                                },
                            .OnCancel =
                                [slot = Ref(&slot)] {
                                  if (slot) slot->Empty();
                                },
                            .Source = Ref(_window->object)});
    }
  }
  void ShowPicks(Row row, i32 slot) {
    _row = row, _slot = slot;
    _skillListWindow->setActive(true);
    _skillListScrollView->SetItems(row == BuffItems ? ItemPicks() : SkillPicks());
    _skillListScrollView->ScrollToTop(false);
  }
  std::vector<ScrollItem> SkillPicks() const {
    std::vector<ScrollItem> all;
    for (auto& [id, skill] : the<SkillManager>().GetSkills()) {
      auto* info = DatabaseManager::GetSkillInfo(id);
      const SkillTraits& traits = TraitsOf(id);
      if (!info || !skill.Learned || traits.Is(SkillTraits::NotWhileHunting)) continue;
      const bool fits =
          _row == Buffs ? info->SkillType == 1 : !isAnyOf(info->SkillType, {1, 3, 5}) && !(traits.mark && _slot == 0);
      if (fits) all.push_back(std::make_shared<Pick>(_row, u16(id), format(TextManager::GetText(422), skill.Level + 1)));
    }
    return all;
  }
  static std::vector<ScrollItem> ItemPicks() {
    std::map<u16, i64> amounts;
    for (auto& [slot, item] : InventoryManager::Instance()->GetItems())
      if (DatabaseManager::GetBuff(item->Id, true) && item->GetItemInfo())
        amounts[item->Id] += DatabaseManager::GetItemStack(item->Id) ? item->durability : 1;
    std::vector<ScrollItem> all;
    for (auto [id, amount] : amounts) all.push_back(std::make_shared<Pick>(BuffItems, id, str("x", amount)));
    return all;
  }
  void HandlePick(u16 id) {
    if (!_window->IsOpen() || _slot < 0 || size_t(_slot) >= Slots(_row).size()) return;
    const i32 chosen = _slot;
    for (auto& slot : Slots(_row))
      if (slot->IsAssigned() && (_row == BuffItems ? slot->Id == id : clash(slot->Id, id))) slot->Empty();
    Slots(_row)[size_t(chosen)]->Set(_row, id);
    ClosePanels();
    if (_row == Skills && chosen > 0) ShowConditions(chosen);
  }
  void ShowConditions(i32 slot) {
    _row = Skills, _slot = slot;
    auto& condition = _hunt.SkillData[size_t(slot) - 1];
    _skillSettingsWindow->setActive(true);
    _skillSettingsText->set(format(TextManager::GetText(954), slot + 1));
    _skillSettingsDelaySlider->set(condition.Delay);
    _skillSettingsBasicConditionSlider->set(condition.BasicCondition);
    _skillSettingsSubConditionSlider->set(condition.SubCondition);
  }

  AutoAttack& _hunt = the<AutoAttack>();
  Row _row = Skills;
  i32 _slot = -1;  // that a panel is about
};
COMPONENT(UIAutoAttack, Component, _window, _attackRangeSlider, _moveToPositionSlider, _lootRangeSlider, _managerTimeSlider,
          _skillSettingsBasicConditionSlider, _skillSettingsSubConditionSlider, _potionUseSlider, _healingSlider,
          _partyHealingSlider, _repairSlider, _repairPetSlider, _skillSettingsDelaySlider, _targetSearchTypeToggle,
          _regularAttackToggle, _returnToSpotToggle, _eliteHPToggle, _eliteMPToggle, _petChangeToggle, _lootAllToggle,
          _lootListToggle, _lootJewelToggle, _lootZenToggle, _lootExcellentToggle, _lootAncientToggle, _skills, _buffs,
          _buffItems, _healClassExclusive, _managerGroup, _skillListWindow, _skillSettingsWindow, _skillListScrollView,
          _skillSettingsText, HandleClickClosePanels, HandleClickItemFilter, HandleClickApplySkill, HandleClickStartManager)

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
