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
static Vec2 seenAt(const WorldSpot& spot, const Rect& map) {  // from its middle: the picture stands on one corner
  const Vec2 at = map.extent() * (Vec2{spot.X, spot.Y} / TileGrid::MAP_SIZE - Vec2{0.5f, 0.5f});
  return Vec2{at.x + at.y, at.y - at.x} / std::numbers::sqrt2_v<f32>;
}
void TravelWindow::ShowSpots() {  // the list is that of whichever map was asked for last
  constexpr Vec2 kIcon{15, 15};
  auto& character = the<CharacterManager>();
  _spotPool->AddAll(MiniMap->object);
  if (character.WorldSpot + 1 != _currentWorld) return;
  const Rect& map = *Rect::of(MiniMap->object);
  auto spots = character.WorldSpotList;  // at the upper and lower edge first: their words have one side only
  std::ranges::stable_sort(spots, std::greater(), [&](auto& spot) { return std::abs(seenAt(spot, map).y); });
  std::vector<Box2> taken;
  for (auto& spot : spots) taken.push_back({seenAt(spot, map) - kIcon, seenAt(spot, map) + kIcon});
  for (auto& spot : spots)
    if (auto* mark = _spotPool->Get<UIWorldSpot>(MiniMap->object)) mark->SetData(spot, map, taken);
}
void UIWorldSpot::SetData(const WorldSpot& spot, const Rect& map, std::vector<Box2>& taken) {
  Text->set(spot.Label());
  Icon->setSprite(spot.Type < Sprites.size() ? Sprites[spot.Type] : nullptr);
  Rect::of(object)->setAt(map.extent() * Vec2{spot.X, spot.Y} / TileGrid::MAP_SIZE);
  // The words stay on what is seen of the picture: below the icon, or above it where that ends or others are.
  const Vec2 at = seenAt(spot, map), seen = Rect::of(map.object->parent())->extent();
  const Vec2 half = Vec2{Text->measured().x, Rect::of(Text->object)->extent().y} / 2;
  const f32 icon = Rect::of(object)->extent().y, room = std::max(seen.x / 2 - half.x - 8, 0.f);
  const f32 across = std::clamp(at.x, -room, room), away = icon / 2 - 4 + half.y;
  auto wordsAt = [&](f32 up) { return Box2{Vec2{across, up} - half, Vec2{across, up} + half}; };
  auto isFree = [&](const Box2& own) {
    return std::ranges::none_of(taken, [&](const Box2& b) {
      return own.min.x < b.max.x && b.min.x < own.max.x && own.min.y < b.max.y && b.min.y < own.max.y;
    });
  };
  const Box2 below = wordsAt(at.y - away), above = wordsAt(at.y + away);
  const bool isLow = below.min.y - 4 < -seen.y / 2, isHigh = above.max.y + 4 > seen.y / 2;
  const bool isAbove = isLow || (!isHigh && !isFree(below) && isFree(above));
  taken.push_back(isAbove ? above : below);
  Rect::of(Text->object)->setAt({across - at.x, isAbove ? icon + 2 * half.y - 4 : 4});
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
