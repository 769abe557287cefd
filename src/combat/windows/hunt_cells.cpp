#include "combat/windows/hunt_cells.h"

#include "character/character_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "combat/skill_traits.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/core/lookup.h"
#include "items/inventory.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/slot_base.h"
#include "ui/tooltip.h"

namespace {
constexpr u16 kNoItem = 0xFFFF;
using enum UIHuntCells::Row;
using Row = UIHuntCells::Row;

std::string nameOf(Row row, u16 id) {
  return row == BuffItems ? Item::GetNameFull(Item(id)) : LanguageManager::GetText(LanguageFile::SkillName, id);
}
}  // namespace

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
    const Skill* known = the<SkillManager>().GetSkill(Id);
    tips->SetText(Kind == BuffItems ? nameOf(Kind, Id)
                                    : SkillToolTipManager::Build(known ? *known : Skill{.Id = Id}, true, true,
                                                                 the<CharacterManager>().BaseClass, false));
  }
  void onPointerClick(PointerEvent& e) override {
    UISlotBase::onPointerClick(e);
    OnClicked.raise(*this, e.button == PointerButton::Right);
  }
};
COMPONENT(UIHuntSlot, UISlotBase)

namespace {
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

struct UIAutoAttackItemList : Component {  // a row of words that a click takes out of its list
  Need<Text> _text;
  Need<UIPool> _pool;
  const std::string& Value() const { return _text->text; }
  void SetData(std::string words) { _text->set(std::move(words)); }
  void HandleClickRemove() { _pool->Add(object); }
};
COMPONENT(UIAutoAttackItemList, Component, _text, _pool, HandleClickRemove)

// Skills of one kind: only one of them can be chosen.
bool clash(u16 a, u16 b) {
  constexpr std::array<u16, 3> kinds[] = {{218, 289, 0}, {1500, 1502, 0}, {2014, 2015, 2016}};
  if (a == b) return true;
  return std::ranges::any_of(kinds, [&](auto& k) { return std::ranges::count(k, a) && std::ranges::count(k, b); });
}

template <class Int = u8>
Int rounded(const Slider& s) {
  return saturate<Int>(roundEven(s.value));
}
}  // namespace

COMPONENT(UIHuntCells, Component, _window, _skills, _buffs, _buffItems, _skillListWindow, _skillSettingsWindow,
          _skillListScrollView, _skillSettingsText, _skillSettingsDelaySlider, _skillSettingsBasicConditionSlider,
          _skillSettingsSubConditionSlider, HandleClickClosePanels, HandleClickApplySkill)

void UIHuntCells::onCreate() {
  for (Row row : {Skills, Buffs, BuffItems})
    for (i32 i = 0; auto& slot : Slots(row)) {
      slot->m_ID = i++;
      slot->Kind = row;
      slot->OnClicked.on(this, &UIHuntCells::HandleClickSlot);
    }
  the<HuntPicks>().OnPick.on(this, &UIHuntCells::HandlePick);
  InitOptions();
  FollowLanguage(this, [this] { InitOptions(); });
}
void UIHuntCells::InitOptions() {
  _skillSettingsSubConditionSlider->SetOptions(1, 5);
  _skillSettingsBasicConditionSlider->setOptions(
      {TextManager::GetText(965), TextManager::GetText(961), TextManager::GetText(962)});
}

// ---- what is stored -----------------------------------------------------------------------------------------------
void UIHuntCells::Read() {
  ClosePanels();
  for (Row row : {Skills, Buffs, BuffItems})
    for (auto& slot : Slots(row)) slot->Set(row, Stored(row)[size_t(slot->m_ID)]);
}
void UIHuntCells::Write() {
  ClosePanels();
  for (Row row : {Skills, Buffs, BuffItems})
    for (auto& slot : Slots(row)) Stored(row)[size_t(slot->m_ID)] = slot->Id;
}
std::span<u16> UIHuntCells::Stored(Row row) {
  if (row == Skills) return _hunt.Skill;
  return row == Buffs ? std::span<u16>(_hunt.Buff) : _hunt.BuffItem;
}

// ---- the cells, and the panels about one of them ------------------------------------------------------------------
void UIHuntCells::ClosePanels() {
  _slot = -1;
  _skillListWindow->setActive(false);
  _skillSettingsWindow->setActive(false);
}
void UIHuntCells::HandleClickSlot(UIHuntSlot& slot, bool right) {
  ClosePanels();
  if (!slot.IsAssigned()) {
    if (!right) ShowPicks(slot.Kind, slot.m_ID);
  } else if (right || slot.Kind != Skills || slot.m_ID == 0) {
    slot.Empty();
  } else {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {974, LanguageManager::GetText(LanguageFile::SkillName, slot.Id)},
                          .Content = 975,
                          .Accept = 977,
                          .Cancel = 976,
                          .OnAccept =
                              [me = Ref(this), id = slot.m_ID] {
                                if (me) me->ShowConditions(id);
                              },
                          .OnCancel =
                              [slot = Ref(&slot), skill = slot.Id] {
                                if (slot && slot->Id == skill) slot->Empty();
                              },
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([&slot] { return slot.Id; })});
  }
}
void UIHuntCells::ShowPicks(Row row, i32 slot) {
  _row = row, _slot = slot;
  _skillListWindow->setActive(true);
  _skillListScrollView->SetItems(row == BuffItems ? ItemPicks() : SkillPicks());
  _skillListScrollView->ScrollToTop(false);
}
std::vector<ScrollItem> UIHuntCells::SkillPicks() const {
  std::vector<ScrollItem> all;
  for (auto& [id, skill] : the<SkillManager>().GetSkills()) {
    auto* info = DatabaseManager::GetSkillInfo(id);
    const SkillTraits& traits = TraitsOf(id);
    if (!info || !skill.Learned || traits.Is(SkillTraits::NotWhileHunting)) continue;
    const bool hurtsAnybody = info->Damage > 0 && !traits.mark;  // as the first one has to
    const bool fits = _row == Buffs ? info->SkillType == 1 : !isAnyOf(info->SkillType, {1, 3, 5}) && (hurtsAnybody || _slot > 0);
    if (fits) all.push_back(std::make_shared<Pick>(_row, u16(id), MyUtil::BuildString(422, skill.Level + 1)));
  }
  return all;
}
std::vector<ScrollItem> UIHuntCells::ItemPicks() {
  std::map<u16, i64> amounts;
  for (auto& [slot, item] : InventoryManager::Instance()->GetItems())
    if (DatabaseManager::GetBuff(item->Id, true) && item->GetItemInfo())
      amounts[item->Id] += DatabaseManager::GetItemStack(item->Id) ? item->durability : 1;
  std::vector<ScrollItem> all;
  for (auto [id, amount] : amounts) all.push_back(std::make_shared<Pick>(BuffItems, id, str("x", amount)));
  return all;
}
void UIHuntCells::HandlePick(u16 id) {
  if (!_window->IsOpen() || _slot < 0 || size_t(_slot) >= Slots(_row).size()) return;
  const i32 chosen = _slot;
  for (auto& slot : Slots(_row))
    if (slot->IsAssigned() && (_row == BuffItems ? slot->Id == id : clash(slot->Id, id))) slot->Empty();
  Slots(_row)[size_t(chosen)]->Set(_row, id);
  ClosePanels();
  if (_row == Skills && chosen > 0) ShowConditions(chosen);
}
void UIHuntCells::ShowConditions(i32 slot) {
  ClosePanels();  // another cell's list may have been opened beside the question
  _row = Skills, _slot = slot;
  auto& condition = _hunt.SkillData[size_t(slot) - 1];
  _skillSettingsWindow->setActive(true);
  _skillSettingsText->set(MyUtil::BuildString(954, slot + 1));
  _skillSettingsDelaySlider->set(condition.Delay);
  _skillSettingsBasicConditionSlider->set(condition.BasicCondition);
  _skillSettingsSubConditionSlider->set(condition.SubCondition);
}
void UIHuntCells::HandleClickApplySkill() {
  if (_slot > 0) {
    auto& condition = _hunt.SkillData[size_t(_slot) - 1];
    condition.Delay = rounded<u16>(*_skillSettingsDelaySlider);
    condition.BasicCondition = rounded(*_skillSettingsBasicConditionSlider);
    condition.SubCondition = rounded(*_skillSettingsSubConditionSlider);
  }
  ClosePanels();
}
