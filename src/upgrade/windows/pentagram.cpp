// A pentagram and the gems in its sockets: opens these, sets gems in and takes them out.
#include "data/database.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "items/item_colors.h"
#include "items/item_kind.h"
#include "items/tooltip.h"
#include "items/windows/common_item_info.h"
#include "net/packet_receiver.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "upgrade/windows/pentagram_rows.h"

namespace {
struct UIPentagram : Component {
  Need<UIWindow> _window;
  Need<UIItemSlot> _pentagramSlot;
  Need<Toggle> _pentagramToggle;
  std::vector<Ref<UIPentagramQuelt>> _queltSlot;  // by socket
  Need<Text> _informationToolTip;
  Need<Button> _removeButton;
  Need<SceneObject> _queltWindow, _queltScrollRect;
  Need<UIPool> _queltPool;
  Need<ItemEventChannelSO> _itemPentagramEvent{kItemPentagram};
  Need<IntEventChannelSO> _selectQueltEvent{kQueltSelect}, _selectQueltListEvent{kQueltListSelect};
  Need<StringEventChannelSO> _playClipEvent{kPlayClip};

  void onCreate() override {
    auto* group = _pentagramToggle->object->above<ToggleGroup>();
    _pentagramToggle->join(group);
    for (u8 socket = 0; auto& s : _queltSlot) s->_toggle->join(group), s->SetSocket(socket++);
    _itemPentagramEvent->OnEventRaised.on(this, &UIPentagram::Open);
    _selectQueltEvent->OnEventRaised.on(this, [this](i32 socket) { HandleClickQuelt(u8(socket)); });
    _selectQueltListEvent->OnEventRaised.on(this, &UIPentagram::HandleSelectQueltList);
    _pentagramToggle->onValueChanged.on(this, [this](bool on) {
      if (on) SelectPentagram();
    });
    _change.Listen(PacketCode::PENTAGRAM_UNLOCK_SLOT, [this](InPacket& p) { HandleAnswer(p, false, 1479); });
    _change.Listen(PacketCode::PENTAGRAM_ADD_QUELT, [this](InPacket& p) { HandleAnswer(p, true, 0); });
    _change.Names = [](InPacket& p) {
      p.Skip(2);  // the place of the pentagram
      return Socket(PacketCode(p.Code()), p.GetUInt8());
    };
    _remove.Listen(PacketCode::PENTAGRAM_REMOVE_QUELT, [this](InPacket& p) { HandleAnswer(p, false, 1480); });
    _remove.Locks(*_removeButton);
  }
  void HandleWindowState(bool shown) {
    _queltWindow->setActive(false);
    if (shown) return;
    _pentagram = {};
    _pentagramSlot->Unassign();
    for (auto& s : _queltSlot) s->Clear();
  }
  void CloseList() {  // the socket can be chosen again
    _queltWindow->setActive(false);
    SelectPentagram();
  }
  void HandleClickRemoveQuelt() {
    if (auto* gem = SelectedGem())
      Confirm(NameOf(*gem->GetItem()), 1477, ToSend(PacketCode::PENTAGRAM_REMOVE_QUELT, _selectedSocket));
  }

 private:
  static constexpr u8 kPentagram = 255;  // selected in place of a socket

  void Open(Ref<UIItemSlot> source) {
    const ChosenItem chosen = source ? ChosenItem(source->m_SlotGroup, source->RealSlot) : ChosenItem();
    if (!chosen) return;
    _pentagram = chosen;
    _pentagram.OnChange(this, [this] {
      if (auto now = _pentagram.GetItemCopy()) UpdateItem(std::move(now));
      else _window->Hide();
    });
    _pentagramSlot->m_SlotGroup = chosen.Storage();
    _pentagramSlot->RealSlot = chosen.Slot();
    _selectedSocket = kPentagram;
    _queltWindow->setActive(false);
    _window->Show();
    UpdateItem(chosen.GetItemCopy());
    SelectPentagram();
  }
  void UpdateItem(SharedItem item) {
    _elementalAttribute = item->ElementalAttribute;
    for (auto& s : _queltSlot) {
      auto ranks = item->QueltList.find(s->_slot->Slot);
      s->_locked->setActive(ranks == item->QueltList.end());
      s->Clear();
      if (ranks != item->QueltList.end() && !ranks->second.empty()) s->Assign(ranks->second, _elementalAttribute);
    }
    _pentagramSlot->Assign(std::move(item));
    auto* gem = SelectedGem();
    if (!gem && _queltWindow->active()) return;  // one is being chosen for an open socket
    if (!gem) return SelectPentagram();
    _queltWindow->setActive(false);
    _removeButton->setInteractable(true);
    BuildToolTip(*gem);
  }
  UIItemSlot* SelectedGem() const {
    UIItemSlot* slot = _selectedSocket < _queltSlot.size() ? _queltSlot[_selectedSocket]->_slot.get() : nullptr;
    return slot && slot->IsAssigned() ? slot : nullptr;
  }
  void SelectPentagram() {
    _selectedSocket = kPentagram;
    _pentagramToggle->set(true, false);
    _removeButton->setInteractable(false);
    BuildToolTip(*_pentagramSlot);
  }
  void BuildToolTip(const UIItemSlot& slot) {
    if (!slot.IsAssigned()) return _informationToolTip->set("");
    ItemToolTipManager::Build(_informationToolTip.get(),
                              {.Item = slot.GetItem().get(), .StorageType = slot.m_SlotGroup, .AddName = true});
  }

  // ---- sockets
  void HandleClickQuelt(u8 socket) {
    _removeButton->setInteractable(false);
    if (!_pentagramSlot->IsAssigned() || socket >= _queltSlot.size()) return;
    _selectedSocket = socket;
    if (auto* gem = SelectedGem()) {
      _removeButton->setInteractable(true);
      return BuildToolTip(*gem);
    }
    if (!_pentagramSlot->GetItem()->IsPentagramSocketBlocked(socket)) return BuildQueltList();
    SelectPentagram();
    auto unlock = ToSend(PacketCode::PENTAGRAM_UNLOCK_SLOT, socket);
    if (socket == 0) return unlock();
    const u16 key = u16(Item::Get(14, 313) + socket - 1);
    Confirm(PentagramSocketType::GetName(socket),
            MyUtil::BuildString(1475, LanguageManager::GetText(LanguageFile::ItemName, key)), std::move(unlock));
  }
  void BuildQueltList() {
    _queltPool->AddAll(_queltScrollRect.get());
    bool any = false;
    for (auto& [slot, item] : InventoryManager::Instance()->GetItems()) {
      if (item->ElementalAttribute != _elementalAttribute || item->GetKind() != ItemKind2::QUELT ||
          item->Id != UIPentagramQuelt::GemOf(_selectedSocket))
        continue;
      auto* row = _queltPool->Get<UIPentagramQueltList>(_queltScrollRect.get());
      if (!row) break;
      row->SetData(slot);
      any = true;
    }
    _queltWindow->setActive(any);
    if (any) return;
    SelectPentagram();
    UIPopUpManager::Show(1473, 2741);
  }
  void HandleSelectQueltList(i32 slot) {
    const ChosenItem gem(StorageType::Inventory, slot);
    Confirm(gem.Name(), 1476, [this, add = ToSend(PacketCode::PENTAGRAM_ADD_QUELT, _selectedSocket, gem)] {
      _queltWindow->setActive(false);
      add();
    });
  }

  // ---- requests: about the pentagram and socket that were shown when it was asked
  static u64 Socket(PacketCode code, u8 socket) { return u64(code) << 8 | socket; }
  std::function<void()> ToSend(PacketCode code, u8 socket, std::optional<ChosenItem> gem = {}) {
    return [this, code, socket, gem, pentagram = _pentagram] {
      if (!pentagram.Check() || (gem && !gem->Check())) return;
      OutPacket request = pentagram.Write(OutPacket(code)).AddUInt8(socket);
      if (gem) request.AddUInt8(u8(gem->Slot()));
      if (code == PacketCode::PENTAGRAM_REMOVE_QUELT) _remove.Send(request);
      else _change.Send(request, Socket(code, socket));
    };
  }
  static std::string NameOf(const Item& gem) { return Item::GetName(gem, false, false); }
  void Confirm(std::string about, PopUpText question, std::function<void()> accepted) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {356, std::move(about)},
                          .Content = std::move(question),
                          .Accept = 98,
                          .Cancel = 99,
                          .OnAccept = std::move(accepted),
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return std::pair(_pentagram, _selectedSocket); })});
  }
  void HandleAnswer(InPacket& p, bool isInsertion, i32 refusal) {
    enum Code : u8 { kDone = 0, kRefused = 2 };
    const u8 storage = p.GetUInt8(), slot = p.GetUInt8();
    const u8 socket = p.GetUInt8();  // the item itself is updated
    if (isInsertion) p.GetUInt8();
    const u8 code = p.GetUInt8();
    if (!_pentagram.Is(storage, slot)) return;
    if (code == kDone) return _playClipEvent->RaiseEvent(std::string(nameOf(UIClip::SnowMine_Attack)));
    if (isInsertion && socket == _selectedSocket) SelectPentagram();  // it can be chosen again
    if (code == kRefused && refusal) UIPopUpManager::Show(0, refusal);
  }

  ChosenItem _pentagram;
  u8 _selectedSocket = kPentagram, _elementalAttribute = 0;
  Request _change{this}, _remove{this};
};
COMPONENT(UIPentagram, Component, _window, _pentagramSlot, _pentagramToggle, _queltSlot, _informationToolTip, _removeButton,
          _queltWindow, _queltScrollRect, _queltPool, _itemPentagramEvent, _selectQueltEvent, _selectQueltListEvent,
          _playClipEvent, HandleWindowState, CloseList, HandleClickRemoveQuelt)
}  // namespace
