// What the player keeps with the warehouse's keeper: things, and gold.
#include "character/user_manager.h"
#include "engine/core/parse.h"
#include "items/inventory.h"
#include "items/wardrobe.h"
#include "items/windows/storage_panel.h"
#include "net/packet_receiver.h"
#include "ui/currency.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "units/npc_manager.h"

namespace {
struct UIWarehouse : UIStoragePanel {
  Need<UIWindow> _window;
  Need<UICurrency> _zenCurrency;
  Need<Toggle> _mainToggle, _equipmentToggle;  // where a right click moves an item: to the bag, or onto the body
  Need<CanvasGroup> _depositCanvasGroup, _withdrawCanvasGroup;
  Need<InputField> _depositInputField, _withdrawInputField;
  Need<SceneObject> _goldWindow;  // both boxes, unfolding above the amount
  Need<StringEventChannelSO> _playClipEvent{kPlayClip};

  UIWarehouse() : UIStoragePanel(StorageType::Warehouse) {}

  void onCreate() override {
    UIStoragePanel::onCreate();
    _zenCurrency->SetCurrency(CURRENCY_TYPE::ZEN);
    WarehouseManager::Instance()->OnUpdateMoney.on(this, &UIWarehouse::HandleUpdateZen);
    _transfer.Listen(PacketCode::WAREHOUSE_MONEY_TRANSACTION, this, &UIWarehouse::HandleMoneyTransaction);
    for (auto* box : {&_depositCanvasGroup, &_withdrawCanvasGroup}) _transfer.Locks(*(*box)->object->inside<Button>(true));
    _window->OnStateChangeEvent.on(this, &UIWarehouse::HandleWindowState);
    NpcManager::TalkEndsWith(*_window);
  }
  void onEnable() override {
    UIStoragePanel::onEnable();
    HandleUpdateZen();
  }

  void HandleRightClick(UIItemSlot& cell) override {
    const i32 worn = _equipmentToggle->isOn ? WardrobeManager::Instance()->GetEquipSlot(cell.GetItem()) : -1;
    if (worn != -1) UserManager::StorageItemMove(_storage, cell.RealSlot, StorageType::Wardrobe, worn);
    else UserManager::StorageItemMove(_storage, cell.RealSlot, StorageType::Inventory);
  }

  void OnClickGold() { _goldWindow->setActive(!_goldWindow->active()); }
  void OnClickDeposit() {
    Transfer(DEPOSIT, *_depositInputField, InventoryManager::Instance()->GetCurrencyValueById(CURRENCY_TYPE::ZEN), 243);
  }
  void OnClickWithdraw() { Transfer(WITHDRAW, *_withdrawInputField, WarehouseManager::Instance()->Money, 244); }

 private:
  enum Direction : u8 { DEPOSIT, WITHDRAW };
  void HandleWindowState(bool shown) {
    if (!shown) return;
    _depositInputField->set("");
    _withdrawInputField->set("");
    _goldWindow->setActive(false);
    _equipmentToggle->set(false);
    _mainToggle->set(true);
    InitItems();  // the server sends them now
  }
  void HandleUpdateZen() { _zenCurrency->SetValue(WarehouseManager::Instance()->Money); }

  void Transfer(Direction direction, InputField& typed, i64 there, i32 title) {
    i64 amount;
    if (!parse(typed.text, amount) || amount <= 0) return;
    if (amount > there) return UIPopUpManager::Show(title, 461);
    if (_transfer.Send(OutPacket(PacketCode::WAREHOUSE_MONEY_TRANSACTION).AddUInt8(direction).AddInt64(amount)))
      _moved = &typed, _movedAmount = typed.text;
  }
  void HandleMoneyTransaction(InPacket& p) {
    constexpr ResultText refusals[] = {{1, 462},  {2, 463},  {3, 464},  {4, 465}, {5, 466},
                                       {10, 467}, {11, 468}, {12, 469}, {13, 470}};
    const u8 result = p.GetUInt8();
    if (result == 0) _playClipEvent->RaiseEvent("DropZen");
    if (result == 0 && _moved && _moved->text == _movedAmount) _moved->set("");  // another Enter moves nothing more
    ShowResult(result, p, 242, refusals);
  }
  Ref<InputField> _moved;    // whose amount went out last
  std::string _movedAmount;  // as it was typed
  Request _transfer{this};
};
COMPONENT(UIWarehouse, UIStoragePanel, _window, _zenCurrency, _mainToggle, _equipmentToggle, _depositCanvasGroup,
          _withdrawCanvasGroup, _depositInputField, _withdrawInputField, _goldWindow, _playClipEvent, OnClickGold, OnClickDeposit,
          OnClickWithdraw)
}  // namespace
