// The first page of the skills window: all skills page by page, the chosen one with what it does, and the ten that are bound.
#include "character/character_manager.h"
#include "character/training_channels.h"
#include "combat/skill_manager.h"
#include "combat/skill_tooltip.h"
#include "combat/windows/book_cells.h"
#include "combat/windows/skill_row.h"
#include "data/database.h"
#include "data/item_color.h"
#include "data/language.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/list.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/equipment_data.h"

namespace {
struct UISkill : Component {
  Need<UIPage> _page;
  std::vector<Ref<UISkillSlot>> _rows;  // of one page
  std::vector<Ref<UISpellSlot>> _bindSlots;
  std::vector<Ref<UICurrency>> _runes;
  Need<SceneObject> _informationObject;
  Need<Text> _nameText, _tooltipText;
  Need<Button> _bindButton, _unbindButton;
  Ref<Button> _upgradeButton;  // the server may do without

  void onCreate() override {
    FollowLanguage(this, [this] {
      if (_selectedSkill != SkillManager::kNone) SelectSkill(_selectedSkill, _selectedFromList);
    });
    constexpr i32 kFirstRune = 12 * 512 + 16;
    for (u16 item = kFirstRune; auto& rune : _runes) rune->SetCurrency(item++);
    for (auto& row : _rows) {
      row->OnChosen.on(this, [this](u16 id) { SelectSkill(id, true); });
      row->OnBind.on(this, [this](u16 id) { _book.BindSkill(id); });
    }
    for (i32 i = 0; auto& slot : _bindSlots) {
      slot->m_ID = i++;
      slot->m_SlotGroup = UISpellSlot::UISpellSlot_Group::Binded;
      slot->onAssign.on(this, [this](Ref<UISpellSlot> s) { Bind(*s, s->GetSkillId()); });
      slot->onUnassign.on(this, [this](Ref<UISpellSlot> s) { Bind(*s, SkillManager::kNone); });
      slot->onClick.on(this, [this](Ref<UISpellSlot> s) { SelectSkill(s->GetSkillId(), false); });
      slot->onRightClick.on(this, [](Ref<UISpellSlot> s) { s->Unassign(); });
      _binds.Add(*slot, slot->m_ID);
    }
    _page->_onPageChanged.on(this, [this](i32) { ShowPage(); });
    _book.OnSkillInit.on(this, &UISkill::HandleSkillInit);
    _book.OnSkillAdd.on(this, [this](u16 id, u8) {
      ShowPage();
      if (id == _selectedSkill) SelectSkill(id, _selectedFromList);
    });
    _book.OnSkillRemove.on(this, [this](u16 id) {
      ShowPage();
      if (id == _selectedSkill) _informationObject->setActive(false);
    });
    auto* worn = WardrobeManager::Instance();
    worn->OnItemUpdate.on(this, [this](i32 slot, const SharedItem&) { UpdateEquipment(slot); });
    worn->OnItemRemove.on(this, &UISkill::UpdateEquipment);
    InventoryManager::Instance()->OnUpdateItems.on(this, &UISkill::ShowRunes);
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) {
      if (auto* window = object->above<UIWindow>()) window->Hide();
    });
    HandleSkillInit();
  }
  void onEnable() override {
    kSkillUpgradeWindow->RaiseEvent(false);
    ShowRunes();
    if (_selectedSkill != SkillManager::kNone) SelectSkill(_selectedSkill, true);  // what it asks for may have changed
  }
  void HandleClickBind() { _book.BindSkill(_selectedSkill); }
  void HandleClickUnbind() {
    auto bound =
        std::ranges::find_if(_bindSlots, [this](auto& s) { return s->IsAssigned() && s->GetSkillId() == _selectedSkill; });
    if (bound != _bindSlots.end()) (*bound)->Unassign();
    _unbindButton->object->setActive(false);
  }
  void HandleClickUpgrade() { kSkillUpgradeSelect->RaiseEvent(_selectedSkill); }

 private:
  void HandleSkillInit() {
    _selectedSkill = SkillManager::kNone;
    _informationObject->setActive(false);
    _page->SetPages(1, 1);
    ShowPage();
  }
  void ShowPage() {
    const auto skills = _book.GetSortedList();
    const i32 pages = i32((skills.size() + _rows.size() - 1) / _rows.size());
    _page->SetPages(std::clamp(_page->CurrentPage(), 1, std::max(pages, 1)), pages);
    size_t next = size_t(_page->CurrentPage() - 1) * _rows.size();
    for (auto& row : _rows) {
      const bool shown = next < skills.size();
      row->object->setActive(shown);
      if (shown) row->SetData(skills[next++]);
    }
    if (_selectedSkill == SkillManager::kNone)
      for (auto& skill : skills)
        if (SelectSkill(skill.Id, true)) break;
    ShowChosenRow();
  }
  void ShowChosenRow() {
    for (auto& row : _rows) row->SetOn(row->Id() == _selectedSkill && row->object->active());
  }
  bool SelectSkill(u16 id, bool fromList) {
    auto* skill = _book.GetSkill(id);
    auto* info = DatabaseManager::GetSkillInfo(skill);
    if (!info) return false;
    _bindButton->object->setActive(skill->Learned && fromList);
    _unbindButton->object->setActive(skill->Learned && !fromList);
    if (_upgradeButton) _upgradeButton->object->setActive(skill->Learned && skill->UseUpgrade);
    _informationObject->setActive(true);
    _selectedSkill = id, _selectedFromList = fromList;
    _nameText->set(LanguageManager::GetText(LanguageFile::SkillName, id));
    _nameText->setColor(ItemColorType::GetColor(ItemColorType::LEVEL));
    _tooltipText->set(SkillToolTipManager::Build(*skill, false, true, the<CharacterManager>().BaseClass, false));
    ShowChosenRow();
    return true;
  }
  void Bind(UISpellSlot& slot, u16 skill) {
    if (!slot.IsFollowing()) _book.BindSkill(slot.m_ID, skill);
  }
  void UpdateEquipment(i32 slot) {
    if (slot != EquipmentType::PENTAGRAM) return;
    for (auto& row : _rows) row->_slot->UpdateElementalAttribute();
  }
  void ShowRunes() {
    for (auto& rune : _runes) rune->SetValue(InventoryManager::Instance()->GetItemAmount(rune->CurrencyId()));
  }

  SkillManager& _book = the<SkillManager>();
  BookCells _binds{false};
  u16 _selectedSkill = SkillManager::kNone;
  bool _selectedFromList = false;
};
COMPONENT(UISkill, Component, _page, _rows, _bindSlots, _runes, _informationObject, _nameText, _tooltipText, _bindButton,
          _unbindButton, _upgradeButton, HandleClickBind, HandleClickUnbind, HandleClickUpgrade)

struct UISkillRune : Component {  // how many there are of a rune, where a scene shows that by itself
  Need<Image> _icon;
  Need<Text> _amountText;
  std::vector<Ref<Sprite>> _sprites;
  Color _normalColor, _lackingColor;

  void SetSprite(i32 index) { _icon->setSprite(size_t(index) < _sprites.size() ? _sprites[size_t(index)] : nullptr); }
  void SetAmount(i32 amount) {
    if (std::exchange(_amount, amount) != amount) _amountText->set(str(amount));
  }
  void SetColor(bool isLacking) { _amountText->setColor(isLacking ? _lackingColor : _normalColor); }
  void onCreate() override { SetAmount(0); }

 private:
  i32 _amount = -1;
};
COMPONENT(UISkillRune, Component, _icon, _amountText, _sprites, _normalColor, _lackingColor, SetSprite, SetAmount, SetColor)
}  // namespace
