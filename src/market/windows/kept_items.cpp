#include "market/windows/kept_items.h"

#include "app/audio_manager.h"
#include "ui/extensions.h"
#include "ui/popup.h"

COMPONENT(UIKeptItemRow, UIScrollComponent, _panel, _slot, _nameText, _takeEvent, OnClick)
COMPONENT(UIKeptItems, Component, _scrollRect, _page, _spinner, _takeEvent)

void UIKeptItemRow::UpdateView(UIScrollViewItem& i) {
  auto& entry = static_cast<KeptItem&>(i);
  _id = entry.Id;
  _slot->Assign(entry.Item);
  _nameText->set(_slot->GetItemName());
  EngineExtensions::SetState(_panel.get(), entry.Interactable);
}

void UIKeptItems::Begin(const Kind& kind) {
  _kind = kind;
  _pages.Listen(kind.list, this, &UIKeptItems::HandleList);
  _pages.Shows(*_spinner);
  _pages.OnWait = [this](bool on) { _page->SetStatesButtons(!on); };
  _take.Names = [](InPacket& p) { return p.GetUInt32(); };
  _take.Listen(kind.take, this, &UIKeptItems::HandleTaken);
  if (kind.showsTaking) _take.Shows(*_spinner);
  _take.OnWait = [this](bool) {
    for (auto& i : _scrollRect->Data()) {
      auto& entry = static_cast<KeptItem&>(*i);
      const bool isFree = !_take.IsWaiting(entry.Id);
      if (std::exchange(entry.Interactable, isFree) != isFree) _scrollRect->UpdateHolder(&entry);
    }
  };
  _page->_onPageChanged.on(this, &UIKeptItems::SendPage);
  _takeEvent->OnEventRaised.on(this, &UIKeptItems::AskToTake);
}
void UIKeptItems::Open() {
  SendPage(1);
  _scrollRect->Resume();
  _scrollRect->ScrollToTop(false);
}
void UIKeptItems::SendPage(i32 page) { _pages.Ask(OutPacket(_kind.list).AddInt32(page)); }
ScrollItem UIKeptItems::Read(InPacket& p) {
  auto entry = std::make_shared<KeptItem>();
  entry->Id = p.GetUInt32();
  entry->Item = std::make_shared<Item>(Item::ConvertFromPacket(p));
  return entry;
}
void UIKeptItems::HandleList(InPacket& p) {
  if (_pages.IsOutdated()) return;
  const i32 page = p.GetInt32(), pages = p.GetInt32();
  auto entries = p.GetList([this](InPacket& e) { return Read(e); });
  _scrollRect->ScrollToTop(false);
  _scrollRect->SetItems(std::move(entries));
  _take.OnWait(_take.IsWaiting());  // some of them may be on their way
  _page->SetPages(page, pages);
  HandleChange();
}

// ---- taking -------------------------------------------------------------------------------------------------------
void UIKeptItems::AskToTake(u32 id) {
  auto* entry = Find(id);
  if (!entry) return;
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                        .Title = {_kind.title, Item::GetName(*entry->Item, false, false)},
                        .Content = _kind.question,
                        .OnAccept = [this, id] { _take.Send(OutPacket(_kind.take).AddUInt32(id), id); },
                        .Source = object});
}
void UIKeptItems::HandleTaken(InPacket& p) {
  enum Result : u8 { kTaken, kGone, kBagFull };
  const u32 id = p.GetUInt32();
  const u8 result = p.GetUInt8();
  if (result == kTaken) AudioManager::PlayClip({.Asset = "GetItem", .Force = true});
  if (result == kTaken || result == kGone) return Remove(id);
  if (result == kBagFull) UIPopUpManager::Show(_kind.title, 349);
}
void UIKeptItems::Remove(u32 id) {
  auto* entry = Find(id);
  if (!entry) return;
  _scrollRect->RemoveItem(entry);
  if (_scrollRect->Count() == 0) SendPage(std::max(_page->CurrentPage() - 1, 1));
  HandleChange();
}
KeptItem* UIKeptItems::Find(u32 id) const {
  for (auto& i : _scrollRect->Data())
    if (auto* entry = static_cast<KeptItem*>(i.get()); entry->Id == id) return entry;
  return nullptr;
}
