// Things that the server keeps until the player takes them, page by page: what was bought, and rewards.
#pragma once
#include "items/windows/item_slot.h"
#include "net/packet.h"
#include "ui/list.h"
#include "ui/request.h"

struct KeptItem : UIScrollViewItem {
  u32 Id = 0;
  SharedItem Item;
  bool Interactable = true;  // false while it is being taken
};
struct UIKeptItemRow : UIScrollComponent {
  Need<CanvasGroup> _panel;
  Need<UIItemSlot> _slot;
  Need<Text> _nameText;
  Need<UintEventChannelSO> _takeEvent;
  void UpdateView(UIScrollViewItem&) override;
  void OnClick() { _takeEvent->RaiseEvent(_id); }

 private:
  u32 _id = 0;
};

struct UIKeptItems : Component {
  Need<UIScrollRect> _scrollRect;
  Need<UIPage> _page;
  Need<SceneObject> _spinner;
  Need<UintEventChannelSO> _takeEvent;

 protected:
  struct Kind {
    PacketCode list, take;
    i32 title, question;
    bool showsTaking = false;  // under the spinner
  };
  void Begin(const Kind&);
  void Open();  // with the first page
  void Remove(u32 id);
  KeptItem* Find(u32 id) const;
  virtual ScrollItem Read(InPacket&);  // an entry: its id, the thing, and what others have behind that
  virtual void HandleChange() {}       // after rows have come or gone

 private:
  void SendPage(i32 page);
  void HandleList(InPacket&);
  void AskToTake(u32 id);
  void HandleTaken(InPacket&);
  Kind _kind{};
  Request _pages{this}, _take{this};
};
