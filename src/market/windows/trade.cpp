// Two players exchange things and money. The server runs it: the window shows both offers and passes on what the player decides.
#include "character/user_manager.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "engine/ui/plain_text.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "items/windows/shared_inventory.h"
#include "market/windows/channels.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/result_texts.h"
#include "ui/window.h"

namespace {
constexpr i32 kTitle = 202, kAccept = 284, kWait = 285;
enum class Step : u8 { Cancel, Accept, Withdraw };

struct UITrade : SingletonInventory<UITrade> {  // of the own offer
  Need<UIWindow> _window;
  Need<Toggle> _equipmentToggle;  // on: what is taken back is put on where it fits

  Need<SceneObject> _slotsContainer, _acceptObject;
  Need<UIPool> _slotPool;
  Need<Text> _nameText;
  Need<UICurrency> _zenCurrency;

  Need<SceneObject> _slotsTargetContainer, _acceptTargetObject;
  Need<UIPool> _slotTargetPool;
  Need<Text> _nameTargetText;
  Need<UICurrency> _zenTargetCurrency;

  Need<SceneObject> _warningObject, _zenWindowObject;
  Need<CanvasGroup> _acceptButton;
  Need<Text> _acceptButtonText;
  Need<InputField> _zenInputField;

  UITrade() : SingletonInventory(StorageType::Trade01) {}

  void InitInstance() override {
    _zenCurrency->SetCurrency(Item::kZen);
    _zenTargetCurrency->SetCurrency(Item::kZen);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_REQUEST, this, &UITrade::HandleRequest);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_ANSWER, this, &UITrade::HandleAnswer);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_OPEN, this, &UITrade::HandleOpen);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_CLOSE, this, &UITrade::HandleClose);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_ITEM_ADD, this, &UITrade::HandleTargetUpdateItem);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_ITEM_REMOVE, this, &UITrade::HandleTargetRemoveItem);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_MONEY_SET, this, &UITrade::HandleMoney);
    PacketReceiver::RegisterCallback(PacketCode::TRADE_PROCESS, this, &UITrade::HandleProcess);
    NetworkManager::Get().OnDisconnect.on(this, &UITrade::End);  // or the next one would begin with this one's offers
    for (i32 i = 0; i < Storage().MaxItems; ++i) {
      if (auto* cell = _slotPool->Get<UIItemSlot>(_slotsContainer.get())) AddCell(i, *cell);
      if (auto* cell = _slotTargetPool->Get<UIItemSlot>(_slotsTargetContainer.get())) AddTargetCell(i, *cell);
    }
  }

  // ---- before a trade
  void HandleRequest(InPacket& p) {
    constexpr ResultText refusals[] = {{1, 481}, {2, 482}, {3, 320},  {4, 484},  {5, 485},  {6, 486},  {7, 487},
                                       {8, 488}, {9, 489}, {10, 490}, {11, 491}, {12, 492}, {13, 1907}};
    ShowResult(p, kTitle, refusals);
  }
  void HandleAnswer(InPacket& p) {
    constexpr ResultText refusals[] = {{1, 496}, {2, 497}, {3, 1907}};
    const u8 kind = p.GetUInt8();
    if (kind != 0) return ShowResult(kind, p, kTitle, refusals);
    p.GetUInt32();
    const std::string name = p.GetString();
    auto answer = [](bool yes) { OutPacket(PacketCode::TRADE_ANSWER).AddBool(yes).Send(); };
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = kTitle,
                          .Content = MyUtil::BuildString(493, asPlain(name)),
                          .Accept = 494,
                          .Cancel = 495,
                          .OnAccept = [answer] { answer(true); },
                          .OnCancel = [answer] { answer(false); },
                          .DurationTime = p.GetInt32()});
  }

  // ---- its beginning and end
  void HandleOpen(InPacket& p) {
    _nameText->set(the<UserManager>().Name);
    _nameTargetText->set(p.GetString());
    _window->Show();
  }
  void HandleWindowState(bool shown) {
    if (!shown) {
      if (!_closedFromPacket) Send(Step::Cancel);
      return;
    }
    Storage().RemoveItems();
    InitItems();
    for (auto& [id, cell] : _targetSlots) cell->Unassign();
    _zenCurrency->SetValue(0);
    _zenTargetCurrency->SetValue(0);
    _acceptTargetObject->setActive(false);
    _zenWindowObject->setActive(false);
    _zenInputField->set("", false);
    _warningObject->setActive(false);
    _closedFromPacket = false;
    _buttonTime = 0;
    ShowAccepted(false);
  }
  void HandleClose(InPacket& p) {
    constexpr u8 kReasons = 6;
    constexpr Color kYellow{1, 1, 133 / 255.f, 1};
    const u8 reason = p.GetUInt8();
    if (reason > 0 && reason <= kReasons)
      the<ChatManager>().AddMessage(ChatType::System, "", TextManager::GetText(498 + reason), kYellow);
    End();
  }
  void End() {  // the server knows of it
    _closedFromPacket = true;
    _window->Hide();
  }

  // ---- the partner's offer
  void HandleTargetUpdateItem(InPacket& p) {
    const u8 slot = p.GetUInt8();
    auto item = std::make_shared<Item>(Item::ConvertFromPacket(p));
    item->IsNew = true;
    if (auto* cell = valueIn(_targetSlots, slot)) (*cell)->Assign(std::move(item));
    WarnOfChange();
  }
  void HandleTargetRemoveItem(InPacket& p) {
    if (auto* cell = valueIn(_targetSlots, p.GetUInt8())) (*cell)->Unassign();
    WarnOfChange();
  }
  void HandleMoney(InPacket& p) {
    enum Kind : u8 { kOwn, kPartner, kTooMuch };
    const u8 kind = p.GetUInt8();
    const i64 amount = p.GetInt64();
    if (kind == kOwn) _zenCurrency->SetValue(amount);
    if (kind == kTooMuch) UIPopUpManager::Show(kTitle, 498);
    if (kind != kPartner) return;
    _zenTargetCurrency->SetValue(amount);
    WarnOfChange();
  }

  // ---- accepting
  void HandleClickAccept() {
    _acceptTime = _modifiedTime = Time::unscaledNow();
    if (_accepted) return Withdraw();
    const bool unseen = std::any_of(_targetSlots.begin(), _targetSlots.end(),
                                    [](auto& cell) { return cell.second->IsAssigned() && cell.second->IsNew(); });
    if (!unseen) return Accept();
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = 356,
                          .Content = MyUtil::BuildString(1569, asPlain(_nameTargetText->text)),
                          .OnAccept =
                              [this] {
                                const bool sameOffer = _acceptTime == _modifiedTime;
                                if (sameOffer && !_accepted) Accept();
                                else ShowAccepted(_accepted);
                              },
                          .Source = object});
  }
  void HandleProcess(InPacket& p) {
    enum State : u8 { kIWithdrew, kPartnerWithdrew, kBothWithdrew, kIAccepted, kPartnerAccepted };
    switch (p.GetUInt8()) {
      case kIWithdrew: return ShowAccepted(false);
      case kPartnerWithdrew: return _acceptTargetObject->setActive(false);
      case kBothWithdrew: _acceptTargetObject->setActive(false); return ShowAccepted(false);
      case kIAccepted:  // unless the partner was faster: his other offer was on its way here
        return _acceptTime == _modifiedTime ? ShowAccepted(true) : Withdraw();
      case kPartnerAccepted: return _acceptTargetObject->setActive(true);
    }
  }
  void onFrame() override {
    const f64 now = Time::unscaledNow();
    if (_warningObject->active() && now >= _warningTime) _warningObject->setActive(false);
    if (!_acceptButton->interactable && now >= _buttonTime) ShowButton();
  }

  // ---- money
  void HandleClickMoney() {
    _zenWindowObject->setActive(true);
    _zenInputField->set("", false);
  }
  void HandleClickAcceptMoney() {
    const sv typed = trimmed(_zenInputField->text);
    i64 amount = 0;  // nothing typed: what was offered is taken back
    if (!typed.empty() && !parse(typed, amount)) return;
    OutPacket(PacketCode::TRADE_MONEY_SET).AddInt64(amount).Send();
    HandleClickCancelMoney();
  }
  void HandleClickCancelMoney() { _zenWindowObject->setActive(false); }

  // ---- the own offer
  void HandleRightClick(UIItemSlot& cell) override {
    const i32 worn = _equipmentToggle->isOn ? WardrobeManager::Instance()->GetEquipSlot(cell.GetItem()) : -1;
    if (worn != -1) return UserManager::StorageItemMove(_storage, cell.RealSlot, StorageType::Wardrobe, worn);
    UserManager::StorageItemMove(_storage, cell.RealSlot, StorageType::Inventory);
  }

 private:
  void AddTargetCell(i32 number, UIItemSlot& cell) {
    cell.m_SlotGroup = StorageType::Trade02;
    cell.m_DragAndDropEnabled = false;
    cell.m_ID = cell.RealSlot = number;
    cell.onLeftClick.on(this, [this](Ref<UIItemSlot> s) {
      s->SetNew(false);  // the player has looked at it
      _itemInfoEvent->RaiseEvent(s);
    });
    _targetSlots[number] = &cell;
  }
  static void Send(Step s) { OutPacket(PacketCode::TRADE_PROCESS).AddUInt8(u8(s)).Send(); }
  void Accept() {
    Send(Step::Accept);
    ShowAccepted(true);
  }
  void Withdraw() {
    Send(Step::Withdraw);
    ShowAccepted(false);
  }
  void ShowAccepted(bool on) {
    _accepted = on;
    _acceptObject->setActive(on);
    ShowButton();
  }
  void ShowButton() {  // it pauses after each change of the partner's offer
    const bool pauses = Time::unscaledNow() < _buttonTime;
    EngineExtensions::SetState(_acceptButton.get(), !pauses);
    _acceptButtonText->setId(pauses || _acceptObject->active() ? kWait : kAccept);
  }
  void WarnOfChange() {
    constexpr f64 kWarning = 5, kPause = 4;  // seconds
    const f64 now = _modifiedTime = Time::unscaledNow();
    _warningTime = now + kWarning;
    _buttonTime = now + kPause;
    _warningObject->setActive(true);
    ShowButton();
  }
  ItemSlots _targetSlots;
  f64 _acceptTime = 0, _modifiedTime = 0;  // of the last click on accept; of that, or of the partner's last change
  f64 _warningTime = 0, _buttonTime = 0;   // until then
  bool _accepted = false, _closedFromPacket = false;
};
COMPONENT(UITrade, UISharedInventory, _window, _equipmentToggle, _slotsContainer, _acceptObject, _slotPool, _nameText,
          _zenCurrency, _slotsTargetContainer, _acceptTargetObject, _slotTargetPool, _nameTargetText, _zenTargetCurrency,
          _warningObject, _zenWindowObject, _acceptButton, _acceptButtonText, _zenInputField, HandleWindowState,
          HandleClickAccept, HandleClickMoney, HandleClickAcceptMoney, HandleClickCancelMoney)
}  // namespace
