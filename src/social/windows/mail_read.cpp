// One mail: its words, and the items in it, which are taken one by one.
#include "data/database.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "items/windows/item_slot.h"
#include "market/payment_manager.h"
#include "net/packet_receiver.h"
#include "social/channels.h"
#include "social/mail_body.h"
#include "social/social_rows.h"
#include "social/windows/reply.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
struct MailAttachment : UIScrollViewItem {
  u8 Slot = 0;
  SharedItem Content;
  i64 Amount = 0;
  static ScrollItem Read(InPacket& p) {
    auto a = std::make_shared<MailAttachment>();
    a->Slot = p.GetUInt8();
    a->Content = std::make_shared<Item>(Item::ConvertFromPacket(p));
    a->Content->Convert();
    a->Amount = p.GetInt64();
    return a;
  }
  std::string AmountText() const {
    bool uncounted = DatabaseManager::GetItemStack(Content->Id) && Content->durability <= 0 && Amount >= 1;
    return uncounted || the<InventoryManager>().IsCurrency(Content->Id) ? CurrencyConverter::ConvertToString(Amount) : "";
  }
};
struct UIMailAttachment : UIScrollComponent {
  Need<UIItemSlot> _itemSlot;
  Need<Text> _amount;
  void onCreate() override;
  void UpdateView(UIScrollViewItem&) override;

 private:
  u8 _slotId = 0;
};
COMPONENT(UIMailAttachment, UIScrollComponent, _itemSlot, _amount)

struct UIMailRead : Component {
  Need<UIWindow> _window;
  Need<Text> _fromText, _subjectText, _messageText;
  Need<ScrollView> _message;
  Need<SceneObject> _attachmentContent, _spinner;
  Need<UIScrollRectGrid> _attachments;
  Need<Button> _reply, _delete, _couponButton, _shopButton;

  void onCreate() override {
    kMailOpen->OnEventRaised.on(this, &UIMailRead::Open);
    _mail.Names = [](InPacket& p) { return p.GetUInt32(); };
    _mail.Listen(PacketCode::MAIL_OPEN, this, &UIMailRead::HandleOpen);
    _take.Names = [](InPacket& p) {
      const u32 mail = p.GetUInt32();
      return Attachment(mail, p.GetUInt8());
    };
    _take.Listen(PacketCode::MAIL_GET_ATTACHMENT, this, &UIMailRead::HandleAttachment);
    _take.OnWait = [this](bool) {
      for (auto& row : _attachments->Data()) _attachments->UpdateHolder(row.get());
    };
    for (auto* request : {&_mail, &_take}) request->Shows(*_spinner);
    _window->OnStateChangeEvent.on(this, [this](bool open) {
      if (!open) _id = 0;
    });
  }
  void TakeAttachment(u8 slot) {
    if (IsShown()) _take.Send(OutPacket(PacketCode::MAIL_GET_ATTACHMENT).AddUInt32(_id).AddUInt8(slot), Attachment(_id, slot));
  }
  bool IsTaken(u8 slot) const { return _take.IsWaiting(Attachment(_id, slot)); }  // soon
  void OnClickReply() {
    if (IsShown() && IsAnswerable()) kMailReply->RaiseEvent({_id, _fromText->text, MyUtil::BuildString(905, _subjectText->text)});
  }
  void OnClickDelete() {
    if (!IsShown()) return;
    OutPacket(PacketCode::MAIL_REMOVE).AddUInt32(_id).Send();
    _window->Hide();
  }
  void OnClickCoupon() {
    if (!IsShown() || _coupon.empty()) return;
    the<PaymentEvents>().OnCoupon.raise(_coupon);
    _window->Hide();
  }
  void OnClickShop() {
    _window->Hide();
    UIWindow::Open(WindowId::InGameShop);
  }

 private:
  static u64 Attachment(u32 mail, u8 slot) { return u64(mail) << 8 | slot; }
  bool IsShown() const { return _window->IsOpen() && _id != 0; }
  bool IsAnswerable() const { return _system == 0 && _fromId != 0; }

  void Open(u32 id) {
    _window->Show();
    _id = id;
    _fromId = 0;
    _coupon.clear();
    for (auto* text : {_fromText.get(), _subjectText.get(), _messageText.get()}) text->set("");
    ShowShop(false);
    SetAttachments({});
    _reply->setInteractable(false);
    _delete->setInteractable(false);
    _mail.Ask(OutPacket(PacketCode::MAIL_OPEN).AddUInt32(id), id);
  }
  void HandleOpen(InPacket& p) {
    u32 id = p.GetUInt32();
    if (id != _id) return;
    the<MailEvents>().OnRead.raise(id);
    u8 code = p.GetUInt8();
    if (code == 1) UIPopUpManager::Show(884, 922);
    if (code != 0) return;
    _fromId = p.GetUInt32();
    std::string from = Mail::ReadText(p), subject = Mail::ReadText(p);
    auto body = MailBody::Read(p);
    _system = p.GetUInt8();
    _fromText->plain = _subjectText->plain = _system == 0;  // the game's own words may have colours
    _fromText->set(std::move(from));
    _subjectText->set(std::move(subject));
    _messageText->plain = body.isPlain && _system == 0;
    _messageText->set(std::move(body.text));
    _message->setPosition({0, 1});
    _reply->setInteractable(IsAnswerable());
    bool shop = p.GetUInt8() != 0;
    _coupon = p.GetString();
    ShowShop(shop);
    SetAttachments(p.GetList(MailAttachment::Read));
  }
  void ShowShop(bool on) {
    _couponButton->object->setActive(on && !_coupon.empty());
    _shopButton->object->setActive(on && _coupon.empty());
  }
  void SetAttachments(std::vector<ScrollItem> rows) {
    _attachments->SetItems(std::move(rows));
    bool any = _attachments->Count() != 0;
    _attachmentContent->setActive(any);
    _delete->setInteractable(!any && _system == 0);
  }
  void HandleAttachment(InPacket& p) {
    constexpr ResultText texts[] = {{1, 922}, {2, 926}, {3, 927}, {4, 928}};
    u32 id = p.GetUInt32();
    u8 slot = p.GetUInt8(), code = p.GetUInt8();
    if (code != 0) return ShowResult(code, p, 925, texts);
    if (id == _id) {
      auto rows = _attachments->Data();
      std::erase_if(rows, [slot](auto& row) { return static_cast<MailAttachment&>(*row).Slot == slot; });
      SetAttachments(std::move(rows));
    }
    if (!p.GetBool()) the<MailEvents>().OnEmptied.raise(id);
  }

  u32 _id = 0, _fromId = 0;  // 0: none
  u8 _system = 0;
  std::string _coupon;
  Request _mail{this}, _take{this};
};
COMPONENT(UIMailRead, Component, _window, _fromText, _subjectText, _messageText, _message, _attachmentContent, _spinner,
          _attachments, _reply, _delete, _couponButton, _shopButton, OnClickReply, OnClickDelete, OnClickCoupon, OnClickShop)

void UIMailAttachment::UpdateView(UIScrollViewItem& row) {
  auto& a = static_cast<MailAttachment&>(row);
  _slotId = a.Slot;
  _itemSlot->Assign(std::make_shared<Item>(a.Content->CreateCopy()));
  _itemSlot->SetBusy(object->above<UIMailRead>()->IsTaken(_slotId));
  _amount->set(a.AmountText());
}
void UIMailAttachment::onCreate() {
  _itemSlot->onLeftClick.on(this, [this](Ref<UIItemSlot>) { object->above<UIMailRead>()->TakeAttachment(_slotId); });
}
}  // namespace
