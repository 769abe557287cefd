// Makes things by recipes, and changes things that the player has. The server knows what there is to choose, and decides.
#include "data/my_util.h"
#include "items/inventory.h"
#include "items/tooltip.h"
#include "net/packet_receiver.h"
#include "ui/number_input.h"
#include "ui/popup.h"
#include "ui/request.h"
#include "ui/window.h"
#include "upgrade/windows/recipes.h"

namespace {
const ChannelName<IntEventChannelSO> kEntrySelect{"Tesseract/SelectEntryEvent"};
CHANNEL_KIND(TesseractItemEventChannelSO, ChosenItem);
const ChannelName<TesseractItemEventChannelSO> kItemSelect{"Tesseract/SelectItemEvent"};

// ---- rows ---------------------------------------------------------------------------------------------------------
struct UITesseractList : UIRecipeRow {};
COMPONENT(UITesseractList, UIRecipeRow)

struct TesseractApplyItemModel : UIScrollViewItem {
  SharedItem Item;
  ChosenItem Place;
};
struct UITesseractApplyItem : UIScrollComponent {
  Need<UIItemSlot> _slot;
  Need<Text> _nameText;
  Need<SceneObject> _equippedText;
  Need<TesseractItemEventChannelSO> _selectEvent{kItemSelect};
  void UpdateView(UIScrollViewItem& i) override {
    auto& model = static_cast<TesseractApplyItemModel&>(i);
    _place = model.Place;
    _slot->Assign(std::make_shared<Item>(model.Item->CreateCopy()));
    _nameText->set(_slot->GetItemName());
    _equippedText->setActive(_place.Storage() == StorageType::Wardrobe);
  }
  void HandleClick() { _selectEvent->RaiseEvent(_place); }

 private:
  ChosenItem _place;
};
COMPONENT(UITesseractApplyItem, UIScrollComponent, _slot, _nameText, _equippedText, _selectEvent, HandleClick)

void readCosts(InPacket& p, UIRecipeSection& section) {
  MixCosts costs;
  costs.Materials = MixMaterials::Read(p, true);
  costs.Price = p.GetInt64();
  costs.SuccessRate = p.GetUInt8(), costs.AdditionalSuccessRate = p.GetUInt8();
  costs.RewardPoints = p.GetInt32(), costs.RewardPointsCap = p.GetBool();
  section.Show(std::move(costs));
  const bool isOffered = p.GetBool(), isUsable = p.GetBool();
  section._talisman->object->setActive(isOffered);
  section._talisman->SetUsable(isUsable);
}

// ---- the window ---------------------------------------------------------------------------------------------------
struct UITesseract : Component {
  Need<UIWindow> _window;
  Need<SceneObject> _spinner;
  Need<UIUpgradeResult> _result;
  Need<Toggle> _createToggle, _applyToggle;
  Need<UIScrollRect> _entries;
  Need<IntEventChannelSO> _selectEntryEvent{kEntrySelect};
  Need<UIRecipeSection> _create, _apply;

  Need<UIItemSlot> _slotProduct;
  Need<Text> _productText;
  Need<UINumberInput> _amountInput;

  Need<UIItemSlot> _slotCurrent, _slotNext;
  Need<Text> _nameText, _toolTipText;
  Need<SceneObject> _currentItemButton, _removeCurrentButton, _itemListPanel;
  Need<UIScrollRect> _itemList;
  Need<TesseractItemEventChannelSO> _selectItemEvent{kItemSelect};

  void onCreate() override {
    _createToggle->onValueChanged.on(this, [this](bool on) { HandleSection(on); });
    _applyToggle->onValueChanged.on(this, [this](bool on) { HandleSection(on); });
    _selectEntryEvent->OnEventRaised.on(this, &UITesseract::HandleSelectEntry);
    _selectItemEvent->OnEventRaised.on(this, &UITesseract::HandleSelectItem);
    _amountInput->onValueChanged.on(this, [this](i64) { Refresh(); });
    _amountInput->onEndEdit.on(this, [this](i64) { Refresh(); });
    _amountInput->onValidate.on(this, [this](bool) { UpdateButtons(); });
    for (auto* slot : {&_slotCurrent, &_slotNext}) (*slot)->onLeftClick.on(this, &UITesseract::ShowToolTip);
    InventoryManager::Instance()->OnUpdateItems.on(this, [this] {
      if (_window->IsOpen()) Refresh();
    });
    PacketReceiver::RegisterCallback(PacketCode::TESSERACT_OPEN, this, [this](InPacket&) { _window->Show(); });
    Listen(_details, _createToggle, PacketCode::TESSERACT_CREATE_SECTION, &UITesseract::HandleEntries);
    Listen(_details, _createToggle, PacketCode::TESSERACT_CREATE_REQUIREMENTS, &UITesseract::HandleCreateRequirements);
    Listen(_make, _createToggle, PacketCode::TESSERACT_CREATE, &UITesseract::HandleCreateResult);
    Listen(_details, _applyToggle, PacketCode::TESSERACT_APPLY_SECTION, &UITesseract::HandleEntries);
    Listen(_details, _applyToggle, PacketCode::TESSERACT_APPLY_REQUIREMENTS, &UITesseract::HandleApplyRequirements);
    Listen(_details, _applyToggle, PacketCode::TESSERACT_APPLY_ITEM_LIST, &UITesseract::HandleItemList);
    Listen(_details, _applyToggle, PacketCode::TESSERACT_APPLY_SELECT_ITEM, &UITesseract::HandleSelectedItem);
    Listen(_change, _applyToggle, PacketCode::TESSERACT_APPLY, &UITesseract::HandleApplyResult);
    for (auto* request : {&_make, &_change}) _details.OnNews.on(request, &Request::Free);
    _make.Locks(*_create->_button);
    _change.Locks(*_apply->_button);
    for (auto* section : {&_create, &_apply}) _details.Locks(*(*section)->_button);
    for (auto* request : {&_details, &_make, &_change}) request->Shows(*_spinner);
  }
  void HandleWindowState(bool shown) {
    ResetSections();
    _result->Hide();
    if (!shown) return OutPacket::SendSimple(PacketCode::TESSERACT_CLOSE);
    if (_createToggle->isOn) HandleSection(true);
    else _createToggle->set(true);
  }

  // ---- choosing
  void HandleSection(bool on) {
    if (!on || !_window->IsOpen()) return;
    ResetSections();
    _details.Ask(OutPacket(IsCreate() ? PacketCode::TESSERACT_CREATE_SECTION : PacketCode::TESSERACT_APPLY_SECTION));
  }
  void HandleEntries(InPacket& p) {
    auto entries = p.GetList(p.GetUInt8(), [](InPacket& e) -> ScrollItem {
      const i32 id = e.GetInt32();
      return std::make_shared<RecipeEntry>(id, LanguageManager::GetText(LanguageFile::ItemName, e.GetUInt16()));
    });
    const bool isEmpty = entries.empty();
    const i32 first = isEmpty ? 0 : static_cast<RecipeEntry&>(*entries.front()).Id;
    _entries->SetItems(std::move(entries));
    if (!isEmpty) HandleSelectEntry(first);
  }
  void HandleSelectEntry(i32 id) {
    RecipeEntry::Choose(*_entries, id);
    _selectedId = u32(id);
    IsCreate() ? ResetCreate() : ResetApply();
    AskRequirements();
  }

  // ---- making
  void HandleCreateRequirements(InPacket& p) {
    const bool isPressedSince = _slotProduct->IsAssigned() && _amountInput->Value() != _made;  // while the last ones were made
    auto product = std::make_shared<Item>(Item::ConvertFromPacket(p));
    product->Convert();
    _slotProduct->Assign(std::move(product));
    _productText->set(_slotProduct->GetItemName());
    readCosts(p, *_create);
    const i32 most = std::max(p.GetInt32(), 1);
    _amountInput->SetRange(1, most);
    _amountInput->object->setActive(most > 1);
    _amountInput->SetValue(isPressedSince ? _amountInput->Value() : 1, false, false);
    Refresh();
  }
  void HandleClickCreate() {
    OutPacket request(PacketCode::TESSERACT_CREATE);
    request.AddUInt32(_selectedId).AddBool(_create->IsTalismanOn()).AddInt32(i32(_amountInput->Value()));
    Ask(Item::GetName(*_slotProduct->GetItem(), false, false), {.Content = 2749}, [this, request] {
      if (_make.Send(request)) _made = _amountInput->Value();
    });
  }
  void HandleCreateResult(InPacket& p) {
    const u8 code = p.GetUInt8();
    if (code == kSuccess || code == kFailure) {
      _result->Hide();
      if (code == kSuccess) _result->AddItems(p, p.GetUInt16());
      code == kSuccess ? _result->SetSuccess() : _result->SetFail();
      return AskRequirements();
    }
    constexpr ResultText kRefusals[] = {{3, 850}, {4, 848}, {ResultText::kOthers, 2753}};
    ShowResult(code, p, kTitle, kRefusals);
  }

  // ---- changing an item
  void HandleApplyRequirements(InPacket& p) {
    readCosts(p, *_apply);
    _attributeGroup = p.GetUInt32();
    Refresh();
    if (_item) AskForItem();
  }
  void HandleClickCurrentItem() { _details.Ask(OutPacket(PacketCode::TESSERACT_APPLY_ITEM_LIST).AddUInt32(_selectedId)); }
  void HandleItemList(InPacket& p) {
    auto items = p.GetList(p.GetInt32(), [](InPacket& e) -> ScrollItem {
      auto model = std::make_shared<TesseractApplyItemModel>();
      const u8 storage = e.GetUInt8(), slot = e.GetUInt8();
      model->Item = std::make_shared<Item>(Item::ConvertFromPacket(e));
      model->Place = ChosenItem(storage, slot, model->Item);
      return model;
    });
    if (items.empty()) return UIPopUpManager::Show(kTitle, 2746);
    _itemList->SetItems(std::move(items));
    _itemListPanel->setActive(true);
  }
  void HandleCloseItemList() { _itemListPanel->setActive(false); }
  void HandleSelectItem(ChosenItem item) {
    Ask(item.Name(), {.Content = 2757, .Source = Ref<SceneObject>(_itemListPanel.get())}, [this, item] {
      HandleCloseItemList();
      if (!item.Check()) return;
      _item = item;
      _item.OnChange(this, [this] {
        if (auto now = _item.GetItem()) _slotCurrent->Refresh(*now);
        else HandleClickRemoveCurrent();
      });
      AskForItem();
    });
  }
  void HandleSelectedItem(InPacket& p) {
    const u8 code = p.GetUInt8();
    if (code == kFailure) {
      const bool wasChosen = !_slotCurrent->IsAssigned();  // else it has been changed, and can't be again
      HandleClickRemoveCurrent();
      if (wasChosen) UIPopUpManager::Show(kTitle, 2758);
      return;
    }
    if (code != kSuccess || !_item) return;  // another entry may have been chosen meanwhile
    auto current = std::make_shared<Item>(Item::ConvertFromPacket(p)), next = std::make_shared<Item>(Item::ConvertFromPacket(p));
    next->ParseUpgradeAttribute(_attributeGroup, p);
    _slotCurrent->Assign(std::move(current));
    _slotNext->Assign(std::move(next));
    _currentItemButton->setActive(false);
    _removeCurrentButton->setActive(true);
    UpdateButtons();
    ShowToolTip(_slotCurrent);
  }
  void HandleClickRemoveCurrent() {
    _item = {};
    for (auto* slot : {&_slotCurrent, &_slotNext}) (*slot)->Unassign();
    _nameText->set("");
    _toolTipText->set("");
    _currentItemButton->setActive(true);
    _removeCurrentButton->setActive(false);
    UpdateButtons();
  }
  void HandleClickApply() {
    if (!_slotCurrent->IsAssigned()) return;
    const OutPacket request =
        _item.Write(OutPacket(PacketCode::TESSERACT_APPLY).AddUInt32(_selectedId)).AddBool(_apply->IsTalismanOn());
    const bool replaces = _slotCurrent->GetItem()->HasAttributes(_attributeGroup);
    auto send = [this, request, item = _item] {
      if (item.Check()) _change.Send(request);
    };
    Ask(_item.Name(), {.Content = 2750}, [this, send, replaces] {
      if (replaces) Ask(_item.Name(), {.TypePopUp = PopUpData::CHECKBOX, .Content = 2762}, send);
      else send();
    });
  }
  void HandleApplyResult(InPacket& p) {
    const u8 code = p.GetUInt8();
    if (code == kSuccess || code == kFailure) {
      _result->Hide();
      code == kSuccess ? _result->SetSuccess() : _result->SetFail();
      if (code == kSuccess) AskRequirements();
      return;
    }
    constexpr ResultText kRefusals[] = {{2, 2763}, {3, 848}, {4, 850}};
    ShowResult(code, p, kTitle, kRefusals);
  }

 private:
  enum Code : u8 { kSuccess, kFailure };
  static constexpr i32 kTitle = 2745;

  void Listen(Request& request, const Need<Toggle>& section, PacketCode code, void (UITesseract::*handle)(InPacket&)) {
    request.Listen(code, [this, toggle = Ref<Toggle>(section.get()), handle](InPacket& p) {
      if (_window->IsOpen() && toggle->isOn) (this->*handle)(p);  // else the player has turned to something else
    });
  }
  bool IsCreate() const { return _createToggle->isOn; }
  void Ask(std::string about, PopUpData question, std::function<void()> accepted) {
    if (question.TypePopUp == PopUpData::CLEAN) question.TypePopUp = PopUpData::FULL;
    question.Title = {kTitle, std::move(about)};
    question.OnAccept = std::move(accepted);
    if (!question.Source) question.Source = Ref<SceneObject>(object);
    question.While = Unchanged([this] {
      return std::tuple(IsCreate(), _selectedId, _item, _amountInput->Value(), _create->IsTalismanOn(), _apply->IsTalismanOn());
    });
    UIPopUpManager::Show(std::move(question));
  }
  void AskRequirements() {
    if (_entries->Count() == 0) return;  // the list is on its way
    _details.Ask(OutPacket(IsCreate() ? PacketCode::TESSERACT_CREATE_REQUIREMENTS : PacketCode::TESSERACT_APPLY_REQUIREMENTS)
                     .AddUInt32(_selectedId));
  }
  void AskForItem() { _details.Ask(_item.Write(OutPacket(PacketCode::TESSERACT_APPLY_SELECT_ITEM).AddUInt32(_selectedId))); }

  void ResetSections() {
    _itemListPanel->setActive(false);
    _entries->RemoveItems();
    _selectedId = 0;
    ResetCreate();
    ResetApply();
  }
  void ResetCreate() {
    _create->Clear();
    _slotProduct->Unassign();
    _productText->set("");
    _amountInput->object->setActive(false);
  }
  void ResetApply() {
    _apply->Clear();
    HandleClickRemoveCurrent();
  }
  void Refresh() {
    (IsCreate() ? _create : _apply)->Refresh(IsCreate() ? _amountInput->Value() : 1);
    UpdateButtons();
  }
  void UpdateButtons() {
    _create->SetButton(_slotProduct->IsAssigned() && _amountInput->IsValid() && _amountInput->Value() > 0);
    _apply->SetButton(_slotCurrent->IsAssigned() && _slotNext->IsAssigned());
  }
  void ShowToolTip(Ref<UIItemSlot> slot) {
    if (!slot || !slot->IsAssigned()) return;
    _nameText->set(slot->GetItemName());
    ItemToolTipManager::Build(_toolTipText.get(), {.Item = slot->GetItem().get()});
  }

  u32 _selectedId = 0;  // entry of the section
  i64 _made = 1;        // how many, the last time
  ChosenItem _item;     // that is to be changed
  u32 _attributeGroup = 0;
  Request _details{this}, _make{this}, _change{this};
};
COMPONENT(UITesseract, Component, _window, _spinner, _result, _createToggle, _applyToggle, _entries, _selectEntryEvent, _create,
          _apply, _slotProduct, _productText, _amountInput, _slotCurrent, _slotNext, _nameText, _toolTipText, _currentItemButton,
          _removeCurrentButton, _itemListPanel, _itemList, _selectItemEvent, HandleWindowState, HandleClickCreate,
          HandleClickCurrentItem, HandleCloseItemList, HandleClickRemoveCurrent, HandleClickApply)
}  // namespace
