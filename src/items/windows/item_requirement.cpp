// The window for ItemRequirementRequest: what is asked for, and which of the player's things fit.
#include "items/item_requirement.h"

#include "data/item_color.h"
#include "data/my_util.h"
#include "items/chosen_item.h"
#include "items/windows/item_slot.h"
#include "net/packet_receiver.h"
#include "ui/choice_row.h"
#include "ui/extensions.h"
#include "ui/request.h"
#include "ui/window.h"

namespace {
struct ItemRequirementModel : UIScrollViewItem {
  ChosenItem Place;
  SharedItem Item;
  bool IsOn = false;
};
struct RequirementChoice {
  bool on;
  ChosenItem item;
};
CHANNEL_KIND(RequirementChoiceEventChannelSO, RequirementChoice);
const ChannelName<RequirementChoiceEventChannelSO> kSelect{"ItemRequirement/SelectEvent"};

struct UIItemRequirementElement : UIChoiceRow {
  Need<UIItemSlot> _slot;
  Need<Text> _nameText, _equippedText;
  Need<RequirementChoiceEventChannelSO> _itemRequirementSelectEvent{kSelect};

  void UpdateView(UIScrollViewItem& i) override {
    auto& model = static_cast<ItemRequirementModel&>(i);
    _place = model.Place;
    _equippedText->object->setActive(_place.Storage() == StorageType::Wardrobe);
    _slot->Assign(model.Item);
    _nameText->set(_slot->GetItemName());
    ShowChoice(model.IsOn);
  }

 private:
  void HandleChoice(bool on) override { _itemRequirementSelectEvent->RaiseEvent({on, _place}); }
  ChosenItem _place;
};
COMPONENT(UIItemRequirementElement, UIChoiceRow, _slot, _nameText, _equippedText, _itemRequirementSelectEvent)

void appendCondition(InPacket& p) {
  constexpr LanguageFile names[] = {LanguageFile::ItemName, LanguageFile::ItemKind1, LanguageFile::ItemKind2,
                                    LanguageFile::ItemKind3};
  const u8 kind = p.GetUInt8();
  const u16 id = p.GetUInt16();
  const u8 level = p.GetUInt8();
  const i32 count = p.GetInt32();
  const u8 extra = p.GetUInt8();
  const std::string name = kind < std::size(names) ? LanguageManager::GetText(names[kind], id) : "";
  if (name.empty()) return;
  using Builder = StringBuilderManager;
  Builder::AppendColor(str("* ", name), ItemColorType::LEVEL);
  if (level > 0) Builder::AppendColor(str(" +", level), ItemColorType::LEVEL);
  Builder::AppendColor(str(" (x", count, ")"), ItemColorType::LEVEL);
  if (extra > 0) {
    Builder::Append(" (");
    Builder::AppendFormatColor(2801, ItemColorType::EXCELLENT, extra);
    Builder::Append(" )");
  }
  Builder::AppendLine();
  Builder::AppendLine();
}

struct UIItemRequirement : Component {
  Need<UIWindow> _window;
  Need<Text> _requirementsText, _itemsEmptyText;
  Need<UIScrollRect> _itemsScrollRect;
  Need<SceneObject> _spinner;
  Need<CanvasGroup> _buttonSelect;
  Need<ItemRequirementEventChannelSO> _itemRequirementWindowDisplayEvent{kItemRequirement};
  Need<RequirementChoiceEventChannelSO> _itemRequirementSelectEvent{kSelect};

  void onCreate() override {
    constexpr i32 kHint = 10;  // in the palette
    EngineExtensions::SetColorId(*_itemsEmptyText, kHint);
    _itemRequirementWindowDisplayEvent->OnEventRaised.on(this, &UIItemRequirement::HandleWindowDisplay);
    _itemRequirementSelectEvent->OnEventRaised.on(this, &UIItemRequirement::HandleSelectItem);
    _list.Listen(PacketCode::ITEM_REQUIREMENT_LIST, this, &UIItemRequirement::HandleList);
    _select.Listen(PacketCode::ITEM_REQUIREMENT_SELECT, this, &UIItemRequirement::HandleSelect);
    _select.Locks(*_buttonSelect);
    for (auto* request : {&_list, &_select}) request->Shows(*_spinner);
  }
  void onLateFrame() override {
    auto& source = _request.Source;
    if (_window->IsOpen() && source && (!*source || !(*source)->activeInHierarchy())) _window->Hide();
  }
  void HandleWindowDisplay(ItemRequirementRequest request) {
    _request = std::move(request);
    if (!_request.OnSelect) return _window->Hide();
    _list.Ask(About(PacketCode::ITEM_REQUIREMENT_LIST));
    HandleWindowChangeState(true);  // it may be open for another place
    _window->Show();
  }
  void HandleWindowChangeState(bool) {
    _requirementsText->set("");
    _itemsScrollRect->RemoveItems();
    _itemsEmptyText->object->setActive(false);
    EngineExtensions::SetState(_buttonSelect.get(), false);
  }

  void HandleList(InPacket& p) {
    if (!_window->IsOpen() || _list.IsOutdated()) return;
    constexpr ResultText kRefusals[] = {{1, 2802}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 0, kRefusals);
    StringBuilderManager::Clear();
    p.GetList(p.GetInt32(), [](InPacket& e) { return appendCondition(e), 0; });
    _requirementsText->set(StringBuilderManager::ToString(true));
    auto fitting = p.GetList(p.GetInt32(), [](InPacket& e) -> ScrollItem {
      auto model = std::make_shared<ItemRequirementModel>();
      const u8 storage = e.GetUInt8(), slot = e.GetUInt8();
      model->Item = std::make_shared<Item>(Item::ConvertFromPacket(e));
      model->Place = ChosenItem(storage, slot, model->Item);
      return model;
    });
    _itemsEmptyText->object->setActive(fitting.empty());
    _itemsScrollRect->SetItems(std::move(fitting));
  }
  void HandleSelectItem(RequirementChoice choice) {
    const bool wasThis = choice.item == _chosen;
    for (auto& i : _itemsScrollRect->Data()) {
      auto& model = static_cast<ItemRequirementModel&>(*i);
      const bool isThis = model.Place == choice.item;
      const bool on = isThis ? choice.on : model.IsOn && !choice.on;
      if (std::exchange(model.IsOn, on) != on) _itemsScrollRect->UpdateHolder(&model);
    }
    if (!choice.on && !wasThis) return;
    _chosen = choice.on ? choice.item : ChosenItem();
    EngineExtensions::SetState(_buttonSelect.get(), choice.on);
  }
  void HandleClickSelect() {
    if (_chosen.Check()) _select.Send(_chosen.Write(About(PacketCode::ITEM_REQUIREMENT_SELECT)));
  }
  void HandleSelect(InPacket& p) {
    if (!_window->IsOpen()) return;
    constexpr ResultText kRefusals[] = {{1, 2802}, {2, 2803}};
    if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 0, kRefusals);
    const u8 purpose = p.GetUInt8();
    ItemRequirementRequest::Choice chosen;
    chosen.StorageId = p.GetUInt8();
    chosen.SlotId = p.GetUInt8();
    chosen.Item = std::make_shared<Item>(Item::ConvertFromPacket(p));
    chosen.Value = p.GetUInt8();
    if (purpose == ItemRequirementRequest::Mix) {
      chosen.MixId = p.GetUInt16();
      chosen.Material = p.GetUInt8();
      if (_request.OnSelect) _request.OnSelect(chosen);
      if (chosen.MixId != _request.MixId || chosen.Material != _request.Material) return;  // it is open for the next one
    }
    _window->Hide();
  }

 private:
  OutPacket About(PacketCode code) const {
    OutPacket p(code);
    p.AddUInt8(_request.Purpose);
    if (_request.Purpose == ItemRequirementRequest::Mix) p.AddUInt16(_request.MixId).AddUInt8(_request.Material);
    return p;
  }
  ItemRequirementRequest _request;
  ChosenItem _chosen;  // the row's
  Request _list{this}, _select{this};
};
COMPONENT(UIItemRequirement, Component, _window, _requirementsText, _itemsEmptyText, _itemsScrollRect, _spinner, _buttonSelect,
          _itemRequirementWindowDisplayEvent, _itemRequirementSelectEvent, HandleWindowChangeState, HandleClickSelect)
}  // namespace
