// What a character on the market owns: its gear on a figure, its bag, its pets and its money. All of it is only looked at.
#include "character/windows/figure.h"
#include "data/database.h"
#include "items/equipment_slots.h"
#include "items/windows/currency_list.h"
#include "items/windows/storage_panel.h"
#include "market/windows/character_panel.h"
#include "net/packet_receiver.h"
#include "ui/window.h"
#include "upgrade/fyrl_manager.h"
#include "upgrade/windows/fyrl_slot.h"

namespace {
const ChannelName<ItemEventChannelSO> kCharacterItemInfo{"CharacterMarket/ItemInfoEvent"};

using Items = std::map<i32, SharedItem>;  // by slot
Items readItems(InPacket& p) {            // the first one in a slot counts
  Items items;
  p.GetList(p.GetInt32(), [&](InPacket& e) {
    const u8 slot = e.GetUInt8();
    items.emplace(slot, std::make_shared<Item>(Item::ConvertFromPacket(e)));
    return slot;
  });
  std::erase_if(items, [](auto& entry) { return !entry.second->IsItem(); });
  return items;
}
void prepare(UIItemSlot& cell, u8 group, i32 slot) {
  cell.m_SlotGroup = group;
  cell.IsSomebodyElses = group == StorageType::Wardrobe;
  cell.m_ID = cell.RealSlot = slot;
  cell.m_DragAndDropEnabled = false;
  cell.onLeftClick.on(&cell, [](Ref<UIItemSlot> s) { kCharacterItemInfo->RaiseEvent(s); });
}

// ---- pages of items -----------------------------------------------------------------------------------------------
struct CharacterPages : ISpinner {
  Need<SceneObject> _slotsContainer, _bagsContainer;
  Need<UIPool> _slotPool, _bagPool;

  explicit CharacterPages(u8 group = StorageType::Inventory, PacketCode packet = {}, i32 firstSlot = 0)
      : _group(group), _firstSlot(firstSlot), _packet(packet) {}
  void onCreate() override {
    constexpr i32 kPages = 6;
    ISpinner::onCreate();
    for (i32 i = 0; i < kSlotsAPage; ++i) {
      auto* cell = _slotPool->Get<UIItemSlot>(_slotsContainer.get());
      if (!cell) break;
      prepare(*cell, _group, _firstSlot + i);
      _slots.push_back(cell);
    }
    for (i32 page = 0; page < kPages; ++page) {
      auto* bag = _bagPool->Get<UIExpansionBag>(_bagsContainer.get());
      if (!bag) break;
      bag->SetBag(StorageType::None, page);
      bag->UpdateFreeSlot(-1);
      bag->_toggle->join(_bagsContainer->get<ToggleGroup>());
      bag->OnChosen.on(this, &CharacterPages::AssignItems);
      _bags.push_back(bag);
    }
    PacketReceiver::RegisterCallback(_packet, this, [this](InPacket& p) {
      const i32 pages = p.GetInt32();
      ShowAll(readItems(p), pages);
      SetSpinnerState(false);
    });
    ShowAll({}, 0);
  }
  void OnShowCharacterInfo(const CharacterData&) override { ShowAll({}, 0); }

 protected:
  virtual void ShowOthers() {}  // what lies before the pages
  Items _items;

 private:
  static constexpr i32 kSlotsAPage = 30;
  void ShowAll(Items items, i32 pages) {
    _items = std::move(items);
    const i32 last = _items.empty() ? 0 : (_items.rbegin()->first - _firstSlot) / kSlotsAPage;
    for (i32 page = 0; auto& bag : _bags) {
      bag->SetCurrentState(std::max(pages, last - 1));
      if (page++ == last) bag->_toggle->setInteractable(true);  // one that ran out is open, too, with what it holds
    }
    if (!_bags.empty()) _bags.front()->SetOn(true);
    AssignItems(0);
    ShowOthers();
  }
  void AssignItems(i32 page) {
    for (i32 slot = _firstSlot + page * kSlotsAPage; auto& cell : _slots) {
      cell->Unassign();
      cell->RealSlot = slot++;
      if (auto item = _items.find(cell->RealSlot); item != _items.end()) cell->Assign(item->second);
    }
  }
  const u8 _group;
  const i32 _firstSlot;
  const PacketCode _packet;
  std::vector<Ref<UIItemSlot>> _slots;
  std::vector<Ref<UIExpansionBag>> _bags;
};
COMPONENT(CharacterPages, ISpinner, _slotsContainer, _bagsContainer, _slotPool, _bagPool)

struct UiCharacterAHInventory : CharacterPages {
  UiCharacterAHInventory() : CharacterPages(StorageType::Inventory, PacketCode::CHARACTER_ACTION_HOUSE_INFO_ITEMS, 0) {}
};
COMPONENT(UiCharacterAHInventory, CharacterPages)

struct UiCharacterAHFyrl : CharacterPages {
  std::vector<Ref<UIFyrlSlot>> _mainSlots;  // of those that go along
  std::vector<Ref<Text>> _mainInformationText;

  UiCharacterAHFyrl() : CharacterPages(StorageType::Fyrl, PacketCode::CHARACTER_ACTION_HOUSE_INFO_FYRL, FyrlManager::kEquipped) {}
  void onCreate() override {
    for (i32 k = 0; auto& slot : _mainSlots) prepare(*slot->Slot(), StorageType::Fyrl, k++);
    CharacterPages::onCreate();
  }

 private:
  bool HasType(u8 type) const {
    return std::ranges::any_of(_items, [type](auto& entry) {
      auto* row = DatabaseManager::GetFyrlInfo(entry.second->Id);
      return row && row->Type == type;
    });
  }
  void ShowOthers() override {
    for (i32 k = 0; k < i32(std::min(_mainSlots.size(), _mainInformationText.size())); ++k) {
      auto& slot = *_mainSlots[size_t(k)];
      auto found = _items.find(k);
      const SharedItem item = found == _items.end() ? nullptr : found->second;
      const u8 type = u8(FyrlManager::kEquipped - 1 - k);
      const bool isLocked = type != 0 && !item && !HasType(type);
      slot.Slot()->Unassign();
      if (item) slot.Slot()->Assign(item);
      slot.ShowEquipped(item.get(), isLocked, *_mainInformationText[size_t(k)]);
      slot.Slot()->SetBusy(isLocked);
    }
  }
};
COMPONENT(UiCharacterAHFyrl, CharacterPages, _mainSlots, _mainInformationText)

// ---- what it wears ------------------------------------------------------------------------------------------------
struct UiCharacterAHWardrobe : ISpinner {
  Need<SceneObject> _slotsContainer;
  Need<UIFigure> _figure;

  void onCreate() override {
    ISpinner::onCreate();
    _slotsContainer->all(_slots, true);
    for (auto* cell : _slots) prepare(*cell, StorageType::Wardrobe, cell->m_ID);
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_WARDROBE, this,
                                     &UiCharacterAHWardrobe::HandleWardrobe);
    _window = object->above<UIWindow>();
    _window->OnStateChangeEvent.on(this, [this](bool shown) {
      if (!shown) _figure->Undress();
    });
  }
  void OnShowCharacterInfo(const CharacterData& c) override {
    Clear();
    for (auto* cell : _slots) cell->object->setActive(HasEquipmentSlot(c.baseClass(), cell->RealSlot));
    _figure->SetClass(c.classId);
  }

 private:
  void Clear() {
    for (auto* cell : _slots) cell->Unassign();
    _figure->Undress();
  }
  void HandleWardrobe(InPacket& p) {
    Clear();  // the answer about whoever was looked at before may have come only now
    for (auto& [slot, item] : readItems(p)) {
      auto cell = std::ranges::find(_slots, slot, [](auto* c) { return c->RealSlot; });
      if (cell != _slots.end()) (*cell)->Assign(item);
      if (_window->IsOpen()) _figure->Wear(u8(slot), *item);
    }
  }
  std::vector<UIItemSlot*> _slots;  // of this object
  Ref<UIWindow> _window;
};
COMPONENT(UiCharacterAHWardrobe, ISpinner, _slotsContainer, _figure)

// ---- money --------------------------------------------------------------------------------------------------------
struct UiCharacterAHCurrency : UICurrencyList {
  void onCreate() override {
    kCharacterInfo->OnEventRaised.on(this, [this](const CharacterData&) { ShowAll({}); });
    PacketReceiver::RegisterCallback(PacketCode::CHARACTER_ACTION_HOUSE_INFO_CURRENCY, this, [this](InPacket& p) {
      ShowAll(p.GetList(p.GetInt32(), [](InPacket& e) {
        InventoryManager::CurrencyData c;
        c.ID = e.GetUInt16();
        c.amount = e.GetInt64();
        return c;
      }));
    });
  }

 private:
  void ShowAll(const std::vector<InventoryManager::CurrencyData>& all) {
    _currenciesPanel->setActive(false);
    _zenCurrency->set("0");
    Fill(all);
  }
};
COMPONENT(UiCharacterAHCurrency, UICurrencyList)
}  // namespace
