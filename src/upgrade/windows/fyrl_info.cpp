// One pet: what it can do, its figure, and what the server does with it when asked.
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "character/user_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "items/chosen_item.h"
#include "items/tooltip.h"
#include "items/windows/item_slot.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/popup.h"
#include "ui/result_texts.h"
#include "ui/window.h"
#include "upgrade/fyrl_manager.h"

namespace {
const ChannelName<ItemEventChannelSO> kFyrlSelect{"Fyrl/FyrlSelectEvent"};
constexpr Vec3 kFigurePlace{-200, 0, -200};  // outside every map
constexpr u16 kUpgradeMaterial = Item::Get(13, 240), kEvolveMaterial = Item::Get(13, 211);
Box3 shapeOf(const MeshRenderer& r) {  // as it stands; its own bounds have room for all that it does
  Box3 shape;
  for (auto& v : r.mesh->whole().vertices) shape.add(r.object->world().point(v.position));
  return shape;
}
enum FyrlInfoButton : i32 { EQUIP, UNEQUIP, REPAIR, UPGRADE, EVOLVE, DESTROY };

struct UIFyrlInfo : Component {
  Need<ItemEventChannelSO> _fyrlSelectEvent{kFyrlSelect};
  Need<UIWindow> _window;
  Need<Text> _nameText, _toolTipText;
  Need<Camera> _camera;
  std::vector<Ref<CanvasGroup>> _buttons;  // by FyrlInfoButton
  f32 _rotationForce = 10;                 // degrees a click

  void onCreate() override {
    _fyrlSelectEvent->OnEventRaised.on(this, &UIFyrlInfo::HandleFyrlSelect);
    struct Answer {
      PacketCode code;
      std::array<ResultText, 3> refusals;  // besides those of all
      const char* effect = "";
    };
    static constexpr ResultText kAll[] = {{1, 320}, {2, 402}, {3, 403}, {4, 404}};
    constexpr Answer answers[] = {{PacketCode::PET_REPAIR, {{{5, 409}, {6, 410}, {7, 411}}}},
                                  {PacketCode::PET_UPGRADE, {{{5, 409}, {6, 413}, {7, 414}}}, "FyrlUpgrade"},
                                  {PacketCode::PET_EVOLVE, {{{5, 409}, {6, 416}, {7, 417}}}, "FyrlEvolve"},
                                  {PacketCode::PET_DESTROY, {{{5, 0, ResultText::Locked}}}}};
    for (auto& a : answers)
      PacketReceiver::RegisterCallback(a.code, this, [this, a](InPacket& p) {
        const u8 result = p.GetUInt8(), slot = p.GetUInt8();
        if (result == 0) StorageManager::EndUpgrade(StorageType::Fyrl, slot);
        else StorageManager::SetBusy(StorageType::Fyrl, slot, false);
        const bool isByHand = a.code != PacketCode::PET_REPAIR || !FyrlManager::Instance()->EndAutoRepair(slot);
        if (result == 0) return PlayEffect(a.effect);
        if (!isByHand) return;
        ShowResult(result, p, 240, kAll);
        ShowResult(result, p, 240, a.refusals);
      });
  }
  void onDisable() override { RemoveModel(); }
  void onFrame() override {
    if (auto* model = _model.get()) Turn(slerp(model->rotation(), euler(_yaw, 0, 0), std::min(f32(Time::delta()) * 10, 1.f)));
  }

  void OnClickEquip() {
    auto item = _pet.GetItem();
    auto* row = item ? DatabaseManager::GetFyrlInfo(item->Id) : nullptr;
    if (row) MoveTo(FyrlManager::GetEquipmentSlot(row->Type));
    _window->Hide();
  }
  void OnClickUnequip() {
    UserManager::StorageItemMove(StorageType::Fyrl, _pet.Slot(), StorageType::Fyrl);
    _window->Hide();
  }
  void OnClickRepair() {
    if (auto item = _pet.GetItem()) Ask(PacketCode::PET_REPAIR, 372, 382, item->RepairCurrency, item->RepairPrice);
  }
  void OnClickUpgrade() { Ask(PacketCode::PET_UPGRADE, 373, 386, kUpgradeMaterial, 1); }
  void OnClickEvolve() { Ask(PacketCode::PET_EVOLVE, 374, 390, kEvolveMaterial, 1); }
  void OnClickDestroy() {
    Confirm(240, 400, [this, request = RequestAbout(PacketCode::PET_DESTROY)] {
      request();
      _window->Hide();
    });
  }
  void OnClickRotate(bool left) { _yaw = std::fmod(_yaw + (left ? -_rotationForce : _rotationForce), 360.f); }

 private:
  void HandleFyrlSelect(Ref<UIItemSlot> slot) {
    if (!slot || !slot->IsAssigned()) return;
    slot->SetNew(false);
    _pet = slot->m_Preview ? ChosenItem() : ChosenItem(StorageType::Fyrl, slot->RealSlot);  // none: it is somebody else's
    _pet.OnChange(this, &UIFyrlInfo::HandleChange);
    _window->Show();
    Build(*slot->GetItem(), slot->m_Preview);
  }
  void HandleChange() {
    if (!_window->IsOpen()) return;
    if (auto now = _pet.GetItem()) Build(*now, false);
    else _window->Hide();
  }
  void Build(const Item& item, bool isPreview) {
    auto* row = DatabaseManager::GetFyrlInfo(item.Id);
    auto* info = item.GetItemInfo();
    if (!row || !info) return;
    _nameText->set(Item::GetItemNameWithColor(item));
    ItemToolTipManager::Build(_toolTipText.get(), {.Item = &item, .StorageType = StorageType::Fyrl});
    const bool goesAlong = _pet.Slot() < FyrlManager::kEquipped, evolves = row->EvolutionId != -1,
               isGrown = item.level >= row->Rank;
    const bool shown[] = {!goesAlong, goesAlong, true, evolves && !isGrown, evolves && isGrown, true};
    for (size_t i = 0; i < _buttons.size(); ++i) _buttons[i]->object->setActive(!isPreview && shown[i]);
    EngineExtensions::SetState(_buttons[REPAIR].get(), item.durability < info->Durability);
    if (item.Id == _itemId) return;
    RemoveModel();
    _itemId = item.Id;
    RCManagerAsync::LoadObjectAsset(AssetBundleID::PET, "Pet/", info->Filename,
                                    {this, [this, id = item.Id](SceneObject* o, AsyncData*) { HandleLoadFyrl(o, id); }});
  }

  // ---- its figure
  void HandleLoadFyrl(SceneObject* o, u16 id) {
    if (!o) return;
    auto* mesh = o->inside<SkinnedRenderer>(true);
    if (!_window->IsOpen() || id != _itemId || _model || !mesh || !mesh->mesh) return PoolManager::Despawn(o);
    if (f32 scale = DatabaseManager::GetFyrlScale(id); scale != -1) o->setLocalScale({scale, scale, scale});
    _model = o;
    _yaw = -215;
    o->setRotation({});
    o->setPosition({});
    const Vec3 middle = shapeOf(*mesh).center();
    _axis = {middle.x, 0, middle.z};
    Turn(euler(_yaw, 0, 0));
    const Box3 bounds = shapeOf(*mesh);
    const Vec3 size = bounds.max - bounds.min;
    const f32 widest = std::max({size.x, size.z, 0.1f}), tallest = std::max(size.y, widest / 2);  // the picture is a wide one
    const f32 away = widest / 2 + tallest / 2 / std::tan(_camera->fieldOfView * kDegrees / 2);
    _camera->object->setRotation({});
    _camera->object->setPosition(bounds.center() - Vec3{0, 0, away});
  }
  void Turn(Quat rotation) {  // about itself: in the world it keeps beside its owner
    _model.get()->setRotation(rotation);
    _model.get()->setPosition(kFigurePlace - rotation * _axis);
  }
  void RemoveModel() {
    _model.Despawn();
    _model = {};
    _itemId = Item::kNone;
  }
  void PlayEffect(sv effect) {
    if (effect.empty() || !_model) return;
    auto place = std::make_shared<AsyncData>();
    place->Position = kFigurePlace;
    RCManagerAsync::LoadObjectAsset(AssetBundleID::EFFECT, "Effect/", effect, {}, place);
  }

  // ---- requests: about the pet that was shown when it was asked
  void MoveTo(i32 slot) { UserManager::StorageItemMove(StorageType::Fyrl, _pet.Slot(), StorageType::Fyrl, slot); }
  std::function<void()> RequestAbout(PacketCode code) {
    return [code, pet = _pet] {
      if (!pet.Check()) return;
      pet.SetBusy(true);
      OutPacket(code).AddUInt8(u8(pet.Slot())).Send();
    };
  }
  void Ask(PacketCode code, i32 title, i32 question, u16 currency, i64 amount) {
    Confirm(title, MyUtil::BuildString(question, Item::GetItemNameWithColor(Item(currency)), amount), RequestAbout(code));
  }
  void Confirm(i32 title, PopUpText question, std::function<void()> accepted) {
    UIPopUpManager::Show({.TypePopUp = PopUpData::FULL,
                          .Title = {title, _pet.Name()},
                          .Content = std::move(question),
                          .Accept = 98,
                          .Cancel = 99,
                          .OnAccept = std::move(accepted),
                          .Source = Ref<SceneObject>(object),
                          .While = Unchanged([this] { return _pet; })});
  }
  ChosenItem _pet;
  u16 _itemId = Item::kNone;
  Spawned _model;
  f32 _yaw = 0;
  Vec3 _axis;  // in the model
};
COMPONENT(UIFyrlInfo, Component, _fyrlSelectEvent, _window, _nameText, _toolTipText, _camera, _buttons, _rotationForce,
          OnClickEquip, OnClickUnequip, OnClickRepair, OnClickUpgrade, OnClickEvolve, OnClickDestroy, OnClickRotate)
}  // namespace
