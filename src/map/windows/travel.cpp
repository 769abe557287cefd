#include "map/windows/travel.h"

#include <numbers>

#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "data/composite_format.h"
#include "data/database.h"
#include "data/language.h"
#include "data/my_util.h"
#include "items/inventory.h"
#include "map/tile_grid.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"

COMPONENT(TravelWindow, Component, _window, _selectTeleportEvent, _teleportScrollRect, MiniMap, Name, RequiredLevel,
          RequiredQuest, RequiredMoney, buttonCanvasGroup, NoPvPTab, _spotPool, OnClickTravel)
COMPONENT(UIWorldSpot, Component, Text, Icon, Sprites)

std::string TeleportModel::PlaceName() const { return IsCustom ? Name : DatabaseManager::GetMapName(World, ZoneId); }

// ---- the lists
void TravelWindow::onCreate() {
  if (_teleportScrollRect.size() != 2) throw std::runtime_error("a travel window needs two lists");
  _selectTeleportEvent->OnEventRaised.on(this, &TravelWindow::HandleSelectTeleport);
  _window->OnStateChangeEvent.on(this, &TravelWindow::HandleWindowState);
  the<CharacterManager>().UpdateWorldSpotEvent.on(this, &TravelWindow::ShowSpots);
  RemoveTeleports();
  HandleSelectTeleport(0);
}
void TravelWindow::RemoveTeleports() {
  for (auto& list : _teleportScrollRect) list->RemoveItems();
  NoPvPTab->setInteractable(false);
}
void TravelWindow::HandleList(InPacket& p) {
  RemoveTeleports();
  _selectedId = 0;
  while (!p.IsEmpty()) {
    auto t = std::make_shared<TeleportModel>();
    t->Id = p.GetUInt16();
    t->Name = p.GetString();
    t->Price = p.GetInt64();
    t->Level = p.GetInt32();
    t->Quest = p.GetUInt8();
    t->World = p.GetUInt16();
    t->ZoneId = p.GetUInt8();
    t->Flag = p.GetUInt32();
    t->IsCustom = p.GetBool();
    t->IsOn = t->World == 0;
    bool second = t->IsFlag(TeleportModel::kSecondList);
    if (second) NoPvPTab->setInteractable(true);
    _teleportScrollRect[second]->AddItem(std::move(t));
  }
}
TeleportModel* TravelWindow::GetTeleport(u16 id) const {
  for (auto& list : _teleportScrollRect)
    for (auto& item : list->Data())
      if (auto* t = static_cast<TeleportModel*>(item.get()); t->Id == id) return t;
  return nullptr;
}

// ---- the chosen place
void TravelWindow::HandleWindowState(bool open) {
  if (open && _selectedId) HandleSelectTeleport(_selectedId);
}
void TravelWindow::HandleSelectTeleport(u16 id) {
  constexpr i32 kUnmet = 2;  // in the palette
  _selectedId = id;
  for (auto& list : _teleportScrollRect)  // rows that are out of sight have no toggle that would be switched off
    for (auto& item : list->Data()) static_cast<TeleportModel&>(*item).IsOn = static_cast<TeleportModel&>(*item).Id == id;
  TeleportModel* t = GetTeleport(id);
  EngineExtensions::SetState(buttonCanvasGroup.get(), t);
  RequiredQuest->object->setActive(false);
  if (!t) {
    MiniMap->object->setActive(false);
    Name->set("");
    for (auto* label : {RequiredMoney.get(), RequiredLevel.get()}) {
      label->set("");
      EngineExtensions::SetColorId(*label, kUnmet);
    }
    return;
  }
  auto require = [this](Text& label, bool met) {
    if (met) return label.setColor({1, 1, 1, 1});
    EngineExtensions::SetColorId(label, kUnmet);
    EngineExtensions::SetState(buttonCanvasGroup.get(), false);
  };
  Name->set(t->PlaceName());
  RequiredMoney->set(MyUtil::BuildString(426, CurrencyConverter::ConvertToString(t->Price)));
  RequiredMoney->object->setActive(t->Price > 0);
  require(*RequiredMoney, the<InventoryManager>().GetCurrencyValueById(Item::kZen) >= t->Price);
  RequiredLevel->set(MyUtil::BuildString(425, t->Level));
  require(*RequiredLevel, the<CharacterManager>().GetLevel() >= t->Level);
  if (auto* quest = DatabaseManager::GetJobQuest(t->Quest)) {
    RequiredQuest->set(MyUtil::BuildString(1366, quest->Name()));
    RequiredQuest->object->setActive(true);
    require(*RequiredQuest, the<CharacterManager>().IsChangeUP(quest->ChangeUp));
  }
  ShowMap(t->World);
}
void TravelWindow::ShowMap(u16 world) {
  if (u16 shown = u16(world + 1); shown != _currentWorld) {
    _currentWorld = shown;
    the<CharacterManager>().SendWorldSpot(world);
    MiniMap->setSprite(AssetManager::LoadMiniMap(shown));
    ShowSpots();
  }
  MiniMap->object->setActive(bool(MiniMap->sprite));
}
void TravelWindow::ShowSpots() {  // the list is that of whichever map was asked for last
  auto& character = the<CharacterManager>();
  _spotPool->AddAll(MiniMap->object);
  if (character.WorldSpot + 1 != _currentWorld) return;
  for (auto& spot : character.WorldSpotList)
    if (auto* mark = _spotPool->Get<UIWorldSpot>(MiniMap->object))
      mark->SetData(spot.X, spot.Y, spot.Type, *Rect::of(MiniMap->object));
}
void UIWorldSpot::SetData(f32 x, f32 z, u8 type, const Rect& map) {
  Text->set(WorldSpot{x, z, type}.Label());
  Icon->setSprite(type < Sprites.size() ? Sprites[type] : nullptr);
  const Vec2 at = map.extent() * Vec2{x, z} / TileGrid::MAP_SIZE, fromMiddle = at - map.extent() * 0.5f;
  Rect::of(object)->setAt(at);
  // The picture stands on one corner. The words stay on what is seen of it: below the icon, at the lower edge above it.
  const Vec2 seen = Rect::of(map.object->parent())->extent();
  const f32 across = (fromMiddle.x + fromMiddle.y) / std::numbers::sqrt2_v<f32>,
            up = (fromMiddle.y - fromMiddle.x) / std::numbers::sqrt2_v<f32>;
  const f32 room = std::max((seen.x - Text->measured().x) * 0.5f - 8, 0.f);
  const f32 icon = Rect::of(object)->extent().y, words = Rect::of(Text->object)->extent().y;
  const bool isLow = up - icon / 2 - words < -seen.y / 2;
  Rect::of(Text->object)->setAt({std::clamp(across, -room, room) - across, isLow ? icon + words - 4 : 4});
}
void TravelWindow::OnClickTravel() {
  if (!_window->IsOpen() || !_selectedId) return;
  _window->Hide();
  OutPacket(RequestCode()).AddUInt16(_selectedId).Send();
}

// ---- rows, and the window of the ordinary roads -------------------------------------------------------------------
namespace {
struct UIWarpItem : UIScrollComponent {
  Need<UshortEventChannelSO> _selectTeleportEvent;
  Need<Toggle> _toggle;
  Need<Text> _nameText;

  void onCreate() override {
    _toggle->group = object->above<ToggleGroup>();
    _toggle->onValueChanged.on(this, [this](bool on) {
      if (on) _selectTeleportEvent->RaiseEvent(_data.Id);
    });
    FollowLanguage(this, [this] { OnLanguageChange(); });
  }
  void UpdateView(UIScrollViewItem& i) override {
    _data = static_cast<TeleportModel&>(i);
    OnLanguageChange();
    _toggle->clear();  // it may have shown the chosen place, which is now out of sight
    _toggle->set(_data.IsOn);
  }
  void OnLanguageChange() {
    std::string name = _data.PlaceName();
    if (!_data.IsCustom && _data.IsFlag(TeleportModel::kSecondList)) name += str(" (", TextManager::GetText(1571), ")");
    _nameText->set(std::move(name));
  }

 private:
  TeleportModel _data;
};
COMPONENT(UIWarpItem, UIScrollComponent, _selectTeleportEvent, _toggle, _nameText)

struct UIWarp : TravelWindow {
  void onCreate() override {
    TravelWindow::onCreate();
    PacketReceiver::RegisterCallback(PacketCode::WARP_LIST, this, [this](InPacket& p) { HandleList(p); });
  }
  PacketCode RequestCode() const override { return PacketCode::WARP; }
};
COMPONENT(UIWarp, TravelWindow)
}  // namespace
