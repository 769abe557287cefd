// Worn gear and pets that are wearing out: a button of the notice tray, and below it an icon each, which repairs on a tap.
#include "app/audio_manager.h"
#include "data/my_util.h"
#include "engine/core/lookup.h"
#include "items/chosen_item.h"
#include "items/item_colors.h"
#include "items/wardrobe.h"
#include "net/sender.h"
#include "ui/pool.h"
#include "ui/popup.h"
#include "ui/tooltip.h"
#include "upgrade/fyrl_manager.h"

namespace {
struct UIDurabilityStateIcon : PointerTarget {
  Need<Image> _icon, _durabilityState;

  void SetData(u8 storage, i32 slot, Ref<Sprite> picture) {
    _storage = storage, _slot = slot;
    _icon->setSprite(picture);
  }
  void SetState(f32 fraction) {
    _durabilityState->setFill(fraction);
    _durabilityState->setColor(ItemDurabilityState::GetColor(fraction));
  }
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override { CreateToolTip(); }
  void onPointerUp(PointerEvent&) override {
    if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
  }
  void onDisable() override {
    if (auto* tips = UIToolTipManager::Instance()) tips->DestroyToolTip(object);
  }

  void OnClick() {
    auto item = Shown();
    if (!item || !item->HasChainedId(ItemChainedFlag::REPAIR)) return;
    const bool isPet = _storage == StorageType::Fyrl;
    if (!isPet && item->RepairCurrency != CURRENCY_TYPE::ZEN && item->Id == Item::kPickaxe) return;
    const ChosenItem worn(_storage, _slot);
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {0, worn.Name()},
                          .Content = 1743,
                          .OnAccept =
                              [isPet, worn] {
                                if (!worn.Check()) return;
                                if (isPet) {
                                  worn.SetBusy(true);
                                  OutPacket(PacketCode::PET_REPAIR).AddUInt8(u8(worn.Slot())).Send();
                                } else {
                                  Sender::SendItemRepair(StorageType::Wardrobe, u8(worn.Slot()), 0);
                                }
                                AudioManager::PlayClip(nameOf(UIClip::iRepair));
                              },
                          .Source = Ref<SceneObject>(object->parent())});  // all of them: each is made anew while gear wears out
  }

 private:
  SharedItem Shown() const { return StorageManager::GetItem(_storage, _slot, false); }
  void CreateToolTip() {
    auto* tips = UIToolTipManager::Instance();
    auto item = Shown();
    if (!tips || !item || tips->CurrentParent() == object) return;
    tips->CreateToolTip(object, false);
    tips->AddText(Item::GetNameFull(*item));
    tips->AddLine();
    tips->AddText(MyUtil::BuildString(1741, item->durability, item->max_durability));
    if (item->HasChainedId(ItemChainedFlag::REPAIR))
      tips->AddText(
          MyUtil::BuildString(1742, item->RepairPrice, LanguageManager::GetText(LanguageFile::ItemName, item->RepairCurrency)));
    else tips->AddText(TextManager::GetText(1744), colorOf(0xFF1A1AFF));
    tips->UpdateText();
  }
  u8 _storage = StorageType::None;
  i32 _slot = -1;
};
COMPONENT(UIDurabilityStateIcon, PointerTarget, _icon, _durabilityState, OnClick)

struct UIDurabilityState : Component {
  Need<SceneObject> _iconObject, _iconContent;
  Need<Text> _amountText;
  Need<UIPool> _iconTemplate;
  std::vector<Ref<Sprite>> _iconPictures;  // by slot of the gear
  Ref<Sprite> _fyrlPicture;

  void onCreate() override {
    _iconObject->setActive(false);
    Follow(*WardrobeManager::Instance(), StorageType::Wardrobe);
    Follow(*FyrlManager::Instance(), StorageType::Fyrl);
  }
  void OnClick() { _iconContent->setActive(!_iconContent->active()); }

 private:
  using Place = std::pair<u8, i32>;  // storage and slot
  void Follow(StorageManager& storage, u8 number) {
    storage.OnItemUpdate.on(this, [this, number](i32 slot, const SharedItem& item) { HandleUpdate({number, slot}, item); });
    storage.OnItemRemove.on(this, [this, number](i32 slot) { Remove({number, slot}); });
  }
  void HandleUpdate(Place place, const SharedItem& item) {
    const bool isPet = place.first == StorageType::Fyrl;
    if (isPet && place.second >= FyrlManager::kEquipped) return;
    const f32 left = item ? item->GetDurabilityPercent(true) : 1;
    if (left >= 1 || item->max_durability <= 0) return Remove(place);
    auto& icon = _icons[place];
    if (!icon) {
      icon = _iconTemplate->Get<UIDurabilityStateIcon>(_iconContent.get());
      if (!icon) return Remove(place);
      const size_t slot = size_t(place.second);
      icon->SetData(place.first, place.second,
                    isPet                         ? _fyrlPicture
                    : slot < _iconPictures.size() ? _iconPictures[slot]
                                                  : nullptr);
      UpdateState();
    }
    icon->SetState(left);
  }
  void Remove(Place place) {
    if (auto at = _icons.find(place); at != _icons.end()) {
      if (at->second) _iconTemplate->Add(at->second->object);
      _icons.erase(at);
    }
    UpdateState();
  }
  void UpdateState() {
    _amountText->set(str(_icons.size()));
    _iconObject->setActive(!_icons.empty());
    if (_icons.empty()) _iconContent->setActive(false);
  }
  std::map<Place, Ref<UIDurabilityStateIcon>> _icons;
};
COMPONENT(UIDurabilityState, Component, _iconObject, _iconContent, _amountText, _iconTemplate, _iconPictures, _fyrlPicture,
          OnClick)
}  // namespace
