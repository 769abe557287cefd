#include "events/pandora.h"

#include "app/audio_manager.h"
#include "assets/asset_loader.h"
#include "assets/scene_loader.h"
#include "combat/auto_attack_proc.h"
#include "data/item_color.h"
#include "data/language.h"
#include "data/utilities.h"
#include "engine/core/lookup.h"
#include "items/wardrobe.h"
#include "map/world_data.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/manager.h"
#include "ui/popup.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

CONTENT_COMPONENT(PandoraMiningArea, Component, Visible, CurrentStatus, StageEffect, Touch, CurrentProgress)

namespace {
void play(UIClip clip) { AudioManager::PlayClip({.Asset = std::string(nameOf(clip)), .Force = true}); }
}  // namespace

// ---- what stands in the world -------------------------------------------------------------------------------------
void PandoraMiningArea::onCreate() {
  Touch->onClick.on(this, &PandoraMiningArea::HandleTouch);
  CurrentStatus->setActive(false);
}
void PandoraMiningArea::UpdateStage(i32 stage) {
  for (i32 i = 0; auto& effect : StageEffect) effect->setActive(i++ <= stage);
}
void PandoraMiningArea::SetVisible(bool on) {
  Visible->setActive(on);
  Touch->setEnabled(on);
}
void PandoraMiningArea::HandleTouch() {
  constexpr f32 kReach = 1;  // tiles
  auto* me = ViewportManager::GetPlayerMine();
  if (!UIManager::IsAllowedToClickObject() || !me || !me->IsLive) return;
  if (!me->IsSafe())
    return the<ChatManager>().AddEventMessage(TextManager::GetText(1513), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
  if (me->IsNonLoopAnimation() || WorldData::DistanceFloor(me->Position(), object->position()) > kReach) {
    AutoAttackProc::BeingFollowMiningArea(Index, object, kReach, false);
    return;
  }
  me->SetDirection(object->position(), false);
  ViewportManager::SendAction(ActionID::Direction, me->Direction());
  the<PandoraManager>().RequestData(Index);
}
void PandoraMiningArea::BeginMining() {
  EndMining();
  SetProgress(0);
  CurrentStatus->setActive(true);
  _pass = start(UpdateCurrentStage());
}
void PandoraMiningArea::EndMining() {
  _pass.stop();
  CurrentStatus->setActive(false);
}
static constexpr i32 kSteps = 5;  // of a pass
void PandoraMiningArea::SetProgress(i32 step) {
  if (auto* ring = CurrentProgress->own()) ring->set(ShaderProperty::FillRate, f32(step) / kSteps);
}
Routine PandoraMiningArea::UpdateCurrentStage() {
  auto& manager = the<PandoraManager>();
  for (i32 step = 1; step <= kSteps; ++step) {
    co_await seconds(step == 1 ? 1 : 1.5);
    if (manager.CurrentMiningArea != Index) {
      CurrentStatus->setActive(false);
      co_return;
    }
    play(UIClip::SendMine_Attack);
    SetProgress(step);
  }
  CurrentStatus->setActive(false);
  manager.SendEndMining(Index);
}

// ---- all of them --------------------------------------------------------------------------------------------------
PandoraManager::PandoraManager() {
  WardrobeManager::Instance()->OnItemChange.on(this, &PandoraManager::UpdateVisible);
  SceneLoader::OnLoadScene().on(this, [this](i32) {
    CurrentMiningArea = kNone;
    InitList();
  });
  the<WorldEvents>().OnChangeMap.on(this, [this](u16) {
    EndMining();
    InitList();
  });
}
PandoraData* PandoraManager::GetData(u16 index) { return valueIn(_miningList, index); }

bool PandoraManager::IsPickaxe(i32 durability, bool notify) {
  auto tool = WardrobeManager::Instance()->GetItem(0);
  if (!tool || tool->Id != ItemRecord::kPickaxe) return false;
  bool isGood = durability <= 0 || tool->durability >= durability;
  if (!isGood && notify) UIPopUpManager::Show(1518, 2543);
  return isGood;
}
void PandoraManager::UpdateVisible() {
  bool visible = IsPickaxe(0, false);
  for (auto& [index, area] : _miningList)
    if (area.MiningArea) area.MiningArea->SetVisible(visible);
}

void PandoraManager::HandleZone(InPacket& p) {
  if (!p.GetBool()) return ReadArea(p);
  EndMining();
  InitList();
  while (!p.IsEmpty()) ReadArea(p);
}
void PandoraManager::ReadArea(InPacket& p) {
  PandoraData area;
  area.Index = p.GetUInt16();
  area.ID = p.GetUInt8();
  area.X = p.GetFloat();
  area.Y = p.GetFloat();
  area.Stage = p.GetUInt8();
  RemoveMiningArea(area.Index);
  CreateMiningArea(_miningList[area.Index] = area);
}
void PandoraManager::CreateMiningArea(const PandoraData& area) {
  auto place = std::make_shared<AsyncData>();
  place->Position = WorldManager::GetHeight(area.X, area.Y);
  auto loaded = [this, index = area.Index](SceneObject* o, AsyncData*) {
    if (!o) return;
    auto* data = GetData(index);
    auto* prop = o->get<PandoraMiningArea>();
    if (!data || data->MiningArea || !prop) return PoolManager::Despawn(o);
    data->MiningArea = prop;
    prop->Index = index;
    prop->UpdateStage(data->Stage);
    prop->SetVisible(IsPickaxe(0, false));
  };
  RCManagerAsync::LoadObjectAsset("effect", "Effect/", str("MiningArea_", i32(area.ID)), AssetCallback(loaded), place);
  MiniMapManager::AddMiningArea(area);
}
void PandoraManager::RemoveMiningArea(u16 index) {
  if (auto gone = _miningList.extract(index); gone && gone.mapped().MiningArea)
    PoolManager::Despawn(gone.mapped().MiningArea->object);
  if (CurrentMiningArea == index) CurrentMiningArea = kNone;
  MiniMapManager::RemoveMiningArea(index);
}
void PandoraManager::InitList() {
  while (!_miningList.empty()) RemoveMiningArea(_miningList.begin()->first);
}
void PandoraManager::UpdateMiningArea(u16 index, u8 stage) {
  auto* area = GetData(index);
  if (!area) return;
  area->Stage = stage;
  area->IsBusy = false;
  if (area->MiningArea) area->MiningArea->UpdateStage(stage);
}

// ---- mining -------------------------------------------------------------------------------------------------------
PandoraData* PandoraManager::Approach(u16 index) {
  auto* area = GetData(index);
  auto* me = ViewportManager::GetPlayerMine();
  if (!area || !area->MiningArea || area->IsBusy || !me || me->IsNonLoopAnimation()) return nullptr;
  EndMining();
  the<PlayerIntent>().Stop();
  me->SetDirection(area->MiningArea->object->position(), false);
  CurrentMiningArea = index;
  return area;
}
void PandoraManager::RequestData(u16 index) {
  if (!Approach(index)) return;
  kPandoraDisplay->RaiseEvent();
  OutPacket(PacketCode::MINING_DATA).AddUInt16(index).Send();
}
void PandoraManager::ClickMiningArea(u16 index) {
  constexpr i32 kMining = 338;  // an animation of people
  auto* area = Approach(index);
  if (!area) return;
  auto* me = ViewportManager::GetPlayerMine();
  me->PlayAnimation(kMining, false);
  area->MiningArea->BeginMining();
  ViewportManager::SendAction(ActionID::Mining, me->Direction());
}
void PandoraManager::SendEndMining(u16 index) {
  auto* area = GetData(index);
  if (index != CurrentMiningArea || !area || area->IsBusy) return;
  CurrentMiningArea = kNone;
  area->IsBusy = true;
  OutPacket(PacketCode::MINING_STATUS).AddUInt16(index).Send();
}
void PandoraManager::EndMining() {
  auto* area = GetData(std::exchange(CurrentMiningArea, kNone));
  if (area && area->MiningArea) area->MiningArea->EndMining();
}
void PandoraManager::Take() {
  if (CurrentMiningArea != kNone) OutPacket(PacketCode::MINING_TAKE).AddUInt16(CurrentMiningArea).Send();
}
void PandoraManager::HandleStatus(InPacket& p) {
  enum Status : u8 { Emptied = 5, Crumbled = 6, Gone = 7 };  // others: the stage that it has reached
  auto tell = [](UIClip clip, i32 text, Color color) {
    play(clip);
    the<ChatManager>().AddMessage(ChatType::System, "", TextManager::GetText(text), color);
  };
  u16 index = p.GetUInt16();
  u8 status = p.GetUInt8();
  if (status <= Emptied) tell(UIClip::Jewel, 1525, {1, 1, 133 / 255.f, 1});
  if (status == Crumbled) tell(UIClip::MineFail, 1526, ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
  if (status >= Emptied && status <= Gone) RemoveMiningArea(index);
  else UpdateMiningArea(index, status);
}

PACKETS(Always, {MINING_ZONE, to<&PandoraManager::HandleZone>}, {MINING_STATUS, to<&PandoraManager::HandleStatus>})
