// One of the player's things that a window or a question is about: that very thing, not whatever lies in its slot by then. It
// follows the thing's updates. Once that has gone, or something else lies there, nothing is chosen any more. Copies are about
// the same thing: a question keeps one, and looks at it before its request leaves.
//   _item = ChosenItem(storage, slot);
//   _item.OnChange(this, &UITesseract::ShowItem);
//   Ask(2750, [item = _item] { if (item.Check()) item.Write(OutPacket(PacketCode::TESSERACT_APPLY)).Send(); });
#pragma once
#include "items/storage.h"

class OutPacket;

class ChosenItem {
 public:
  ChosenItem() = default;  // none
  // told: as the server describes it. That counts where the client does not know the slot, as in a warehouse that is closed.
  ChosenItem(u8 storage, i32 slot, SharedItem told = nullptr);

  explicit operator bool() const;  // it still lies there
  bool Check() const;              // and the server isn't at it, as while it moves; when it has gone, the player is told
  bool Is(u8 storage, i32 slot) const { return *this && Storage() == storage && Slot() == slot; }
  u8 Storage() const { return _thing ? _thing->storage : u8(StorageType::None); }
  i32 Slot() const { return _thing ? _thing->slot : -1; }
  SharedItem GetItem() const { return *this ? _thing->item : nullptr; }  // of the storage itself
  SharedItem GetItemCopy() const;
  std::string Name() const;  // for the titles of questions
  bool IsBusy() const { return *this && _thing->item->IsBusy; }
  void SetBusy(bool) const;
  OutPacket Write(OutPacket) const;  // adds storage and slot

  template <class Owner, class F>
  void OnChange(Owner* owner, F handle) const {  // of this choice: it is another now, or gone
    if (_thing) _thing->changed.on(owner, handle);
  }
  // The same thing, also when it was chosen twice; what has gone is no longer the same as anything.
  friend bool operator==(const ChosenItem& a, const ChosenItem& b) {
    const auto item = a.GetItem();
    return item ? item == b.GetItem() : !a._thing && !b._thing;
  }

 private:
  struct Followed : Thing {
    Followed(u8 storage, i32 slot, SharedItem told);
    u8 storage;
    i32 slot;
    SharedItem item;         // none: it has gone
    bool isTold = false;     // the storage does not have it
    f64 becomesUntil = 0;    // game clock: what comes for the slot till then is what has become of it
    bool isChanged = false;  // which nobody has been told yet
    Signal<> changed;
  };
  std::shared_ptr<Followed> _thing;
};
