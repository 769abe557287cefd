// The cell that shows an item, in every window. It never changes a storage: what is dragged onto it is asked of the server.
// In templates: <item-slot onRightClick="…"/>
#pragma once
#include "items/storage.h"
#include "ui/slot_base.h"

struct UIItemSlot : UISlotBase {
  u8 m_SlotGroup = StorageType::None;  // StorageType
  bool IsSomebodyElses = false;        // worn by another: its tooltip doesn't count what the player wears
  bool m_IsClickCheck = true;          // empty cells are not clicked
  bool m_useHold = false;              // a long press is an event of its own; empty cells are clicked, too
  bool m_Preview = false;              // for the window that shows its details
  Ref<SceneObject> m_TextNew, m_TextBroken, m_ClockIcon;
  Ref<Image> _knot;                                                                  // tells what the frame's colour tells
  u8 Slot = 255;                                                                     // for the window that owns the cell
  i32 RealSlot = 0;                                                                  // of the storage
  Event<Ref<UIItemSlot>> onLeftClick, onRightClick, onHoldLeftClick, onDoubleClick;  // a double click comes before its click
  Event<Ref<UIItemSlot>> onAssign, onUnassign;

  using UISlotBase::Assign;
  bool Assign(SharedItem);  // this very item
  bool Assign(UISlotBase& source) override;
  void Unassign() override;
  bool Shows(u8 storage, i32 slot) const override { return m_SlotGroup == storage && RealSlot == slot; }
  bool IsAssigned() const override { return m_Item != nullptr; }
  const SharedItem& GetItem() const { return m_Item; }
  SharedItem GetItemCopy() const { return m_Item ? std::make_shared<Item>(m_Item->CreateCopy()) : nullptr; }
  std::string GetItemName() const { return m_Item ? Item::GetItemNameWithColor(*m_Item) : ""; }

  void Refresh(const Item&);  // the same thing has changed
  void UpdateItem();          // all marks, by the item
  bool IsNew() const { return _isNew; }
  void SetNew(bool);

  // Shows how much of it is in the bag, and how much is needed.
  void UpdateMaterial(u16 item, i32 needed);
  void UpdateItemAmount(bool disable);  // disable: the cell is busy while there is none

  bool CanSwapWith(UISlotBase& other) override { return dynamic_cast<UIItemSlot*>(&other); }
  bool PerformSlotSwap(UISlotBase& source) override;
  void BuildToolTip() override;
  void UpdateToolTip();  // while the pointer rests there
  u8 ToolTipGroup() const { return IsSomebodyElses ? u8(StorageType::None) : m_SlotGroup; }
  DropResult OnDropFrom(UISlotBase& source, bool takes) override;
  bool EmptiesWhenDropped() const override { return m_SlotGroup == StorageType::Potion; }
  void onCreate() override;
  void onPointerClick(PointerEvent&) override;

 private:
  std::string AmountText(const Database::ItemInfo&) const;
  void SetFrame(Color);
  void SetFrameColorByItem();
  bool IsMeant();  // by a click that does something at once
  SharedItem m_Item;
  std::pair<u16, std::string> _clickedItem;
  f64 _clickedAt = -INFINITY;
  bool _isNew = false;
};

struct QualityToColor {
  Color color;
};
RECORD(QualityToColor, color)
struct UIItemSlot_SetColorFromQuality : Component {  // beside a slot: tints a part of it by the item's grade
  Need<Graphic> m_Target;
  std::vector<QualityToColor> m_QualitToColor;  // from grade 1; others leave it as it is
  void onEnable() override;
  void onDisable() override;

 private:
  void Apply(u8 quality);
};

CHANNEL_KIND(ItemEventChannelSO, Ref<UIItemSlot>);  // none: whoever shows it shall stop

// By cell, from 0. Cells of slots that lie before the pages stay as they are.
using ItemSlots = std::map<i32, Ref<UIItemSlot>>;
void AssignItems(const StorageManager&, i32 page, const ItemSlots&);
