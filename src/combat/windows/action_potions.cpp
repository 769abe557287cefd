// The potions on the action bar. An empty place offers what the bag has.
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "character/windows/potion_cell.h"
#include "data/database.h"
#include "engine/core/clock.h"
#include "engine/template/template.h"
#include "engine/ui/layout.h"
#include "items/inventory.h"
#include "items/windows/item_slot.h"
#include "ui/popup.h"

namespace {
struct UIActionPotions : Component {
  std::vector<Ref<UIItemSlot>> _potionBind;
  Need<SceneObject> _potionListWindow;
  Need<Grid> _potionList;
  std::string PotionListTemplate;  // an item slot
  i32 CurrentPotionSlot = -1;      // that the list is open for

  void onCreate() override {
    for (i32 i = 0; auto& s : _potionBind) {
      s->m_ID = i++;
      s->onLeftClick.on(this, &UIActionPotions::HandleClickPotion);
      s->onRightClick.on(this, [](Ref<UIItemSlot> slot) { slot->Unassign(); });
      s->onUnassign.on(this, &UIActionPotions::HandleUnassignPotion);
    }
    auto& character = the<CharacterManager>();
    character.OnInitPotionBind.on(this, &UIActionPotions::HandleInitPotionBind);
    character.UpdatePotionBindEvent.on(this, [this] {
      for (auto& s : _potionBind) s->UpdateItemAmount(false);
    });
  }
  void HandleInitPotionBind();
  void HandleClickPotion(Ref<UIItemSlot>);
  void HandleUnassignPotion(Ref<UIItemSlot> slot) {
    if (!_following) the<CharacterManager>().SetBindPotion(slot->m_ID, CharacterManager::kNone);
  }
  void GeneratePotionList();
  void OnClickPotionList(Ref<UIItemSlot>);
  void ClosePotionList() {
    for (auto* row : std::vector(_potionList->object->children())) destroy(row);
    _potionListWindow->setActive(false);
  }

 private:
  f64 _openedAt = 0;        // the list, unscaled
  bool _following = false;  // the places change because other potions are bound, not by the player's hand
};
COMPONENT(UIActionPotions, Component, _potionBind, _potionListWindow, _potionList, PotionListTemplate)

void UIActionPotions::HandleInitPotionBind() {
  _following = true;
  for (auto& slot : _potionBind) {
    UpdatePotionBindSlot(slot->m_ID, *slot);
    slot->UpdateItemAmount(false);
  }
  _following = false;
}
void UIActionPotions::HandleClickPotion(Ref<UIItemSlot> slot) {
  if (slot->IsAssigned()) {
    ClosePotionList();
    UserManager::SearchItemAndUse(slot->GetItem()->Id);
  } else if (_potionListWindow->active()) {
    if (Time::unscaledNow() - _openedAt >= Pointers::kOneTouch) ClosePotionList();  // a double click is one press
  } else {
    CurrentPotionSlot = slot->m_ID;
    _openedAt = Time::unscaledNow();
    GeneratePotionList();
  }
}
void UIActionPotions::GeneratePotionList() {
  constexpr i32 kMostColumns = 6;
  auto* row = Template::find(PotionListTemplate);
  i32 count = 0;
  for (u16 id : DatabaseManager::GetItemBind()) {
    const i32 amount = InventoryManager::Instance()->GetItemAmount(id);
    if (amount <= 0) continue;
    auto* slot = row ? row->make(_potionList->object)->get<UIItemSlot>() : nullptr;
    if (!slot) break;
    slot->onLeftClick.on(this, &UIActionPotions::OnClickPotionList);
    auto item = std::make_shared<Item>(id);
    item->durability = amount;
    slot->Assign(std::move(item));
    ++count;
  }
  if (!count) return UIPopUpManager::ShowNotification(1145);
  _potionList->columns = std::min(count, kMostColumns);
  _potionListWindow->setActive(true);
}
void UIActionPotions::OnClickPotionList(Ref<UIItemSlot> row) {
  if (row->IsAssigned()) the<CharacterManager>().SetBindPotion(CurrentPotionSlot, row->GetItem()->Id);
  ClosePotionList();
}
}  // namespace
