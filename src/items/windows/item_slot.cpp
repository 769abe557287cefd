#include "items/windows/item_slot.h"

#include "character/user_manager.h"
#include "data/database.h"
#include "data/element_attribute.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/render/sprite.h"
#include "items/inventory.h"
#include "items/windows/item_tooltip.h"
#include "ui/tooltip.h"
#include "units/equipment_data.h"

COMPONENT(UIItemSlot, UISlotBase, m_SlotGroup, m_IsClickCheck, m_useHold, m_Preview, m_TextNew, m_TextBroken, m_ClockIcon, _knot,
          onLeftClick, onRightClick, onHoldLeftClick, onDoubleClick, onAssign, onUnassign)
COMPONENT(UIItemSlot_SetColorFromQuality, Component, m_Target, m_QualitToColor)

namespace {
constexpr f64 kLongPress = 1.5;
constexpr Color kBroken{0.8f, 0, 0, 1}, kNoFrame{1, 1, 1, 0};
void show(const Ref<SceneObject>& mark, bool shown) {
  if (mark) mark->setActive(shown);
}
}  // namespace

void UIItemSlot::onCreate() {
  UISlotBase::onCreate();
  RealSlot = m_ID;
}

// ---- content ------------------------------------------------------------------------------------------------------
bool UIItemSlot::Assign(SharedItem item) {
  if (!item) return false;
  if (m_Item) Unassign();
  Assign(Ref<Sprite>(item->GetIcon()));
  m_Item = std::move(item);
  SetEmptyIcon(false);
  SetNew(m_Item->IsNew);
  SetBusy(m_Item->IsBusy);
  UpdateItem();
  onAssign.raise(this);
  return true;
}
bool UIItemSlot::Assign(UISlotBase& source) {
  auto* slot = dynamic_cast<UIItemSlot*>(&source);
  return slot && Assign(slot->GetItemCopy());
}
void UIItemSlot::Unassign() {
  if (DraggingSlot() == this) StopDragging();  // else whatever comes next would be dropped
  UISlotBase::Unassign();
  m_Item.reset();
  SetTextID("");
  SetNew(false);
  SetFrame(kNoFrame);
  show(m_TextBroken, false);
  show(m_ClockIcon, false);
  onUnassign.raise(this);
}
void UIItemSlot::Refresh(const Item& now) {
  if (!m_Item) return;
  m_Item->Update(now);
  SetBusy(now.IsBusy);
  UpdateItem();
}
bool UIItemSlot::PerformSlotSwap(UISlotBase& other) {
  auto* source = dynamic_cast<UIItemSlot*>(&other);
  if (!source) return false;
  auto mine = GetItemCopy(), theirs = source->GetItemCopy();
  source->Unassign();
  Unassign();
  const bool there = source->Assign(mine), here = Assign(theirs);
  return there && here;
}

// ---- marks --------------------------------------------------------------------------------------------------------
void UIItemSlot::SetNew(bool value) {
  _isNew = value;
  if (m_Item) m_Item->IsNew = value;  // also when another page has been shown meanwhile
  show(m_TextNew, value);
}
std::string UIItemSlot::AmountText(const Database::ItemInfo& info) const {
  const Item& i = *m_Item;
  if (i.Experience >= 1) return CurrencyConverter::ConvertToFormat(i.Experience);
  if (i.Amount >= 1)
    return i.Id == CURRENCY_TYPE::ZEN ? CurrencyConverter::ConvertToFormat(i.Amount)
                                      : CurrencyConverter::ConvertToString(i.Amount);
  const bool isLiving = info.Slot == EquipmentType::PET || info.Slot == EquipmentType::MOUNT || i.Id == Item::kRaven;
  if (isLiving && i.GetTimer(ItemTimer::EXPIRE) <= 0) return str(i.durability);
  return info.IsStackable() && i.durability >= 1 ? str(i.durability) : "";
}
void UIItemSlot::UpdateItem() {
  auto* info = m_Item ? m_Item->GetItemInfo() : nullptr;
  if (!info) return;
  SetTextTarget(AmountText(*info));
  m_Item->Convert();
  SetFrameColorByItem();
  SetTextID(m_Item->level && !DatabaseManager::GetItemSocketSeed(m_Item->Id) ? str("+", m_Item->level) : "");

  const bool isBroken = m_Item->GetRemainTimer(ItemTimer::BROKEN) >= 1;
  show(m_TextBroken, isBroken);
  if (isBroken) SetFrame(kBroken);
  const bool hasElement = ItemKind2::HasElement(info->Kind2);
  SetElementalAttribute(hasElement ? m_Item->ElementalAttribute : 0);
  if (hasElement) SetFrame(kNoFrame);
  SetPadlock(m_Item->HasChainedId(ItemChainedFlag::EXCHANGE) || m_Item->HasChainedId(ItemChainedFlag::EXCHANGE_TIME) ||
             m_Item->HasChainedId(ItemChainedFlag::BIND));
  show(m_ClockIcon, m_Item->HasChainedId(ItemChainedFlag::EXPIRE));
  UpdateToolTip();
}

void UIItemSlot::SetFrame(Color c) {
  SetFrameColor(c);
  if (!_knot) return;
  static constexpr std::pair<u8, sv> knots[] = {{ItemColorType::EXCELLENT, "frame-knot-excellent"},
                                                {ItemColorType::ANCIENT, "frame-knot-ancient"},
                                                {ItemColorType::SOCKET, "frame-knot-socket"},
                                                {ItemColorType::ARCHANGEL, "frame-knot-archangel"},
                                                {ItemColorType::LEGENDARY, "frame-knot-legendary"}};
  auto knot = std::find_if(std::begin(knots), std::end(knots), [c](auto& k) { return ItemColorType::GetColor(k.first) == c; });
  const bool has = knot != std::end(knots);
  if (has) _knot->setSprite(Sprite::find(knot->second));
  _knot->object->setActive(has);
}
void UIItemSlot::SetFrameColorByItem() {
  if (auto* companion = DatabaseManager::GetFyrlInfo(m_Item->Id)) {
    enum Type { kUsual = 1, kRare = 2 };
    return SetFrame(companion->Type == kRare    ? ItemColorType::GetColor(ItemColorType::SOCKET)
                    : companion->Type == kUsual ? ItemColorType::GetColor(ItemColorType::EXCELLENT)
                                                : kNoFrame);
  }
  const Color name = Item::GetNameColor(*m_Item);
  SetFrame(name == Color() ? kNoFrame : name);
}

void UIItemSlot::UpdateMaterial(u16 item, i32 needed) {
  constexpr i32 kMany = 1000;
  const i32 owned = InventoryManager::Instance()->GetItemAmount(item);
  SetTextTarget(owned >= kMany ? str("~ / ", needed) : str(owned, " / ", needed));
  SetTextTargetColor(owned < needed ? ItemColorType::GetColor(ItemColorType::LOW_LEVEL) : Color());
}
void UIItemSlot::UpdateItemAmount(bool disable) {
  if (!m_Item) return;
  const i32 owned = InventoryManager::Instance()->GetItemAmount(m_Item->Id);
  SetBusy(disable && owned == 0);
  if (std::exchange(m_Item->durability, owned) != owned) UpdateItem();
}

// ---- gestures -----------------------------------------------------------------------------------------------------
// Clicks that follow fast are about what lay here at the first one: not what comes out of the last chest of a pile.
bool UIItemSlot::IsMeant() {
  const std::pair there{m_Item ? m_Item->Id : Item::kNone, GetItemName()};  // two swords may differ by their level
  const f64 now = Time::unscaledNow();
  if (now - std::exchange(_clickedAt, now) >= Pointers::kOneTouch) _clickedItem = there;
  return there == _clickedItem;
}
void UIItemSlot::onPointerClick(PointerEvent& e) {
  const bool isMeant = IsMeant();
  if (IsBusy() || (!m_useHold && m_IsClickCheck && !IsAssigned())) return;
  if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);  // what the click opens tells more
  if (e.button == PointerButton::Right) return isMeant ? onRightClick.raise(this) : void();
  if (e.button != PointerButton::Left) return;
  if (m_useHold && Time::unscaledNow() - e.pressTime > kLongPress) return onHoldLeftClick.raise(this);
  if (e.clicks == 2) {
    e.clicks = 0;
    if (isMeant) onDoubleClick.raise(this);
  }
  onLeftClick.raise(this);
}
static ItemToolTipData toolTipOf(const UIItemSlot& s) {
  return {.Item = s.GetItem().get(), .StorageType = s.ToolTipGroup(), .AddName = true};
}
void UIItemSlot::BuildToolTip() { ShowItemToolTip(object, toolTipOf(*this)); }
void UIItemSlot::UpdateToolTip() { UpdateItemToolTip(object, toolTipOf(*this)); }

UISlotBase::DropResult UIItemSlot::OnDropFrom(UISlotBase& dragged, bool takes) {
  auto* source = dynamic_cast<UIItemSlot*>(&dragged);
  if (!source) return DropResult::Ignored;
  const bool isWorn = m_SlotGroup == StorageType::Wardrobe || source->m_SlotGroup == StorageType::Wardrobe;
  if (!takes || source == this || source->IsBusy() || (isWorn && IsAssigned())) return DropResult::Handled;
  UserManager::StorageItemMove(source->m_SlotGroup, source->RealSlot, m_SlotGroup, RealSlot);
  return DropResult::Handled;
}

void AssignItems(const StorageManager& storage, i32 page, const ItemSlots& cells) {
  const i32 first = storage.InitialExpansionSlot, shift = page * storage.MaxItems;
  for (auto& [cell, slot] : cells) {
    if (cell < first) continue;
    slot->Unassign();
    slot->RealSlot = cell + shift;
    if (auto item = storage.GetItem(slot->RealSlot); item && item->IsItem()) slot->Assign(item);
  }
}

// ---- the item's grade ---------------------------------------------------------------------------------------------
void UIItemSlot_SetColorFromQuality::onEnable() {
  auto* slot = object->get<UIItemSlot>();
  if (!slot) return;
  slot->onAssign.on(this, [this](Ref<UIItemSlot> s) { Apply(s->GetItem()->Quality); });
  slot->onUnassign.on(this, [this](Ref<UIItemSlot>) { Apply(0); });
  Apply(slot->IsAssigned() ? slot->GetItem()->Quality : 0);
}
void UIItemSlot_SetColorFromQuality::onDisable() {
  if (auto* slot = object->get<UIItemSlot>()) slot->onAssign.off(this), slot->onUnassign.off(this);
}
void UIItemSlot_SetColorFromQuality::Apply(u8 quality) {
  const bool isKnown = quality > 0 && quality <= m_QualitToColor.size();
  m_Target->fade(isKnown ? m_QualitToColor[quality - 1u].color : Color(), 0);
}
