// What a place has brought in, by currency; its owner takes it out.
#include "data/my_util.h"
#include "items/windows/item_slot.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/list.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
const std::string& nameOf(u16 item) { return LanguageManager::GetText(LanguageFile::ItemName, item); }

struct SV_TributeItem_Model : UIScrollViewItem {
  u16 Id = 0;
  i64 Amount = 0;
};
struct UITributeItem : UIScrollComponent {
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _amountText;
  u16 _id = 0;
  void UpdateView(UIScrollViewItem& item) override {
    auto& tribute = static_cast<SV_TributeItem_Model&>(item);
    _id = tribute.Id;
    _slot->Assign(std::make_shared<Item>(_id));
    _nameText->set(nameOf(_id));
    _amountText->set(MyUtil::BuildString(1198, CurrencyConverter::ConvertToString(tribute.Amount)));
  }
  void HandleClick();
};
COMPONENT(UITributeItem, UIScrollComponent, _slot, _nameText, _amountText, HandleClick)

struct UITributeNPC : Component {
  static constexpr u16 kNone = 0xFFFF;
  Need<UIWindow> _window;
  Need<UIScrollRect> _tributeList;
  Need<SceneObject> _withdrawWindow;
  Need<Text> _currencyText, _priceText;
  Need<UINumberInput> _amountInput;
  Need<CanvasGroup> _buttonGroup;
  Need<SceneObject> _spinner;

  void onCreate() override {
    NpcManager::TalkEndsWith(*_window);
    _amountInput->onValueChanged.on(this, [this](i64) { UpdateButtonState(); });
    _amountInput->onEndEdit.on(this, [this](i64) { UpdateButtonState(); });
    _amountInput->onValidate.on(this, [this](bool) { UpdateButtonState(); });
    PacketReceiver::RegisterCallback(PacketCode::CASTLE_SIEGE_TRIBUTE_LIST, this, &UITributeNPC::HandleData);
    _withdraw.Listen(PacketCode::CASTLE_SIEGE_TRIBUTE_WITHDRAW, this, &UITributeNPC::HandleWithdraw);
    _withdraw.Shows(*_spinner);
    _withdraw.Locks(*_buttonGroup);
  }
  void HandleWindowState(bool open) {
    if (!open) return;
    _withdrawWindow->setActive(false);
    _currencyText->set("");
    _priceText->set("");
  }
  void HandleData(InPacket& p) {
    _currentId = kNone;
    _withdrawWindow->setActive(false);
    _tributeList->SetItems(p.GetList([](InPacket& e) -> ScrollItem {
      auto tribute = std::make_shared<SV_TributeItem_Model>();
      tribute->Id = e.GetUInt16();
      tribute->Amount = e.GetInt64();
      return tribute;
    }));
    _window->Show();
  }
  void HandleSelectTributeItem(u16 id) {
    auto* tribute = Find(id);
    if (!tribute) return;
    _currentId = id;
    _withdrawWindow->setActive(true);
    _amountInput->SetRange(0, tribute->Amount);
    _amountInput->SetValue(0, true, false);
    UpdateButtonState();
    _currencyText->set(MyUtil::BuildString(1200, nameOf(id)));
    _priceText->set(MyUtil::BuildString(1201, CurrencyConverter::ConvertToString(tribute->Amount)));
  }
  void UpdateButtonState() {
    EngineExtensions::SetState(_buttonGroup.get(), _amountInput->IsValid() && _amountInput->Value() > 0);
  }

  void HandleClickTake() {
    if (!_window->IsOpen()) return;
    _withdrawWindow->setActive(false);
    _withdraw.Send(OutPacket(PacketCode::CASTLE_SIEGE_TRIBUTE_WITHDRAW).AddUInt16(_currentId).AddInt64(_amountInput->Value()));
  }
  void HandleWithdraw(InPacket& p) {
    constexpr ResultText kRefusals[] = {{1, 1203}, {2, 1203}, {3, 1204}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 0, kRefusals);
    if (auto* tribute = Find(p.GetUInt16())) {
      tribute->Amount = p.GetInt64();
      _tributeList->UpdateHolder(tribute);
    }
  }

 private:
  SV_TributeItem_Model* Find(u16 id) const {
    for (auto& item : _tributeList->Data())
      if (auto* tribute = static_cast<SV_TributeItem_Model*>(item.get()); tribute->Id == id) return tribute;
    return nullptr;
  }
  Request _withdraw{this};
  u16 _currentId = kNone;
};
COMPONENT(UITributeNPC, Component, _window, _tributeList, _withdrawWindow, _currencyText, _priceText, _amountInput, _buttonGroup,
          _spinner, HandleWindowState, HandleClickTake)

void UITributeItem::HandleClick() { object->above<UITributeNPC>()->HandleSelectTributeItem(_id); }
}  // namespace
