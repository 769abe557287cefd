#include "units/controls.h"

#include "assets/app_helper.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack_proc.h"
#include "data/settings.h"
#include "engine/physics/colliders.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "map/camera.h"
#include "map/map_editor.h"
#include "map/walk_effect.h"
#include "map/world_data.h"
#include "ui/manager.h"
#include "units/channels.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_creature.h"
#include "units/world_player.h"

COMPONENT(Joystick, PointerTarget, base, knob, reach)
COMPONENT(StickController, Component, _joystick)
COMPONENT(MoveController, Component)

Vec2 Joystick::PlaceOf(const PointerEvent& e) const {
  Rect* own = Rect::of(object);
  return own ? own->toLocal(e.position) - own->box().center() : Vec2{};
}
void Joystick::onPointerDown(PointerEvent& e) {
  if (_finger) return;
  _finger = e.pointer;
  base->setAt(PlaceOf(e));
}
void Joystick::Pull(const PointerEvent& e) {
  Vec2 way = PlaceOf(e) - base->at;
  f32 far = length(way);
  if (far > reach) way = way * (reach / far);
  _direction = way / std::max(reach, 1.f);
  knob->setAt(way);
}
void Joystick::Release() {
  _finger.reset();
  _direction = {};
  if (knob) knob->setAt({});
  if (base) base->setAt({});
}

namespace {
struct Stick {  // the one in the scene
  Ref<StickController> controller;
};
Vec2 steeredByKeys() {
  auto axis = [](size_t less) { return f32(Keys::IsHeld(KeyUse::Walk, less + 1)) - f32(Keys::IsHeld(KeyUse::Walk, less)); };
  return {axis(0), axis(2)};
}
}  // namespace

void StickController::onCreate() {
  the<Stick>().controller = this;
  SetState(the<CharacterManager>().MovementType == 0);
}
bool StickController::IsMoving() {
  auto* c = the<Stick>().controller.get();
  return c && c->_isMoving;
}
bool StickController::IsOnScreen() {
  auto* c = the<Stick>().controller.get();
  return c && c->_joystick;
}
void StickController::SetState(bool shown) {
  auto* c = the<Stick>().controller.get();
  if (!c) return;
  c->object->setActive(shown);
  if (c->_joystick) c->_joystick->object->setActive(shown);
}
void StickController::onFrame() {
  constexpr f32 kRest = 0.01f;
  if (UIManager::IsTerrainClickAllowed(true)) {
    Vec2 way = _joystick ? _joystick->Direction() : Vec2{};
    if (length(way) <= kRest) way = steeredByKeys();
    if (length(way) > kRest) {
      _isMoving = true;
      if (auto* me = ViewportManager::GetPlayerMine()) me->HandleJoystickStart(way, true);
      return;
    }
  }
  End();
}
void StickController::onDisable() { End(); }
void StickController::End() {
  if (!std::exchange(_isMoving, false)) return;
  if (auto* me = ViewportManager::GetPlayerMine()) me->HandleJoystickEnd();
}

void MoveController::WatchPinch() {
  const bool zooms = SettingsManager::GetBool(SettingId::ZoomEnabled) && CameraZoom::IsPinch();
  _isPinched = zooms || (_isPinched && !the<Input>().touches().empty());
  if (!_isPinched) return;
  the<Colliders>().forgetPresses();
  if (std::exchange(_leads, false)) the<PlayerIntent>().Stop();  // the first finger was not meant to lead anywhere
}
const PointerEvent* MoveController::Press() const {
  auto* press = the<Pointers>().pressOnWorld();
  return press && press->button != PointerButton::Middle && !_isPinched ? press : nullptr;
}

// A menu opens beside a friend who is touched again, and closes with the first step.
static bool isAskedAgain(WorldUnit& unit) {
  constexpr f32 kReach = 3;
  auto* me = ViewportManager::GetPlayerMine();
  return unit.ToPlayer() && unit.ID == ViewportManager::Target() && me &&
         WorldData::DistanceFloor(me->Position(), unit.Position()) <= kReach;
}
// Whom a press is meant for. Others are clicked when it ends, and until then the ground below them counts.
static WorldUnit* meantBy(const PointerEvent& press) {
  Camera* camera = the<Cameras>().main();
  if (!camera || press.button != PointerButton::Left) return nullptr;
  auto* unit = ViewportManager::FindUnitAt(camera->rayAt(the<Canvases>().toPixels(press.position)));
  if (!unit) return nullptr;
  if (unit->Type == WorldObjectType::NPC) return ViewportManager::IsOutOfEarshot(*unit) ? unit : nullptr;
  if (!the<AttackManager>().IsFoe(*unit)) return isAskedAgain(*unit) ? unit : nullptr;
  return AppHelper::IsMobile() ? nullptr : unit;  // phones have buttons for it
}
// It ends beside whom it was meant for, so it will be no click on them.
static bool hasWanderedOff(const PointerEvent& press, const WorldUnit& unit) {
  constexpr f32 kStill = 16;  // units
  return distance(press.position, press.pressPosition) > kStill && meantBy(press) != &unit;
}
static void attack(WorldUnit& foe) {
  if (ViewportManager::Target() != foe.ID) ViewportManager::SetTarget(foe.ID);
  ViewportManager::IsManualTarget() = true;
  AutoAttackProc::Fight(foe);
}

static bool canBeLed() { return !the<UserManager>().IsLogout() && UIManager::IsTerrainClickAllowed(true); }

void MoveController::onCreate() { the<ViewportManager>().OnTouch.on(this, &MoveController::HandleTouch); }
void MoveController::HandleTouch(u32 index) {
  auto* npc = ViewportManager::FindCreature(index);
  const bool isBehind = npc && npc->Type == WorldObjectType::NPC && ViewportManager::IsOutOfEarshot(*npc);
  if (isBehind && canBeLed()) AutoAttackProc::BeingFollowNPC(npc->ID, npc->object, 1);
}
void MoveController::onFrame() {
  if (Keys::IsPressed(KeyUse::Loot)) the<LootManager>().LootClosestItem();
  WatchPinch();
  auto* press = Press();
  if (!press) _leads = false;
  if (!press || _seen == std::pair(press->pointer, press->pressTime)) return;
  _seen = {press->pointer, press->pressTime};
  _leads = false;
  _clickTime.Set(0);
  auto* unit = meantBy(*press);
  _whom = unit ? std::optional<Spawned>(unit->object) : std::nullopt;
  Answer(*press);
}
void MoveController::onFixedStep() {
  auto* press = Press();
  auto* me = ViewportManager::GetPlayerMine();
  if (!press || !me || the<PlayerIntent>().HasPress()) return;
  const f64 pause = std::clamp(WalkEffect::GetDistance(me->Position()) / 5, 0.1f, 0.7f);
  if (press->button == PointerButton::Right || _clickTime.Elapsed(pause)) Answer(*press, true);
}
void MoveController::Answer(const PointerEvent& press, bool isHeld) {
  const bool taps = the<CharacterManager>().MovementType == 1 || !StickController::IsOnScreen();
  if (!taps || !canBeLed()) return;
  if (!_whom) return ClickTerrain(press, isHeld);
  auto* unit = _whom->get() ? _whom->get()->get<WorldUnit>() : nullptr;
  if (!unit || !unit->IsLive) return;
  if (the<AttackManager>().IsFoe(*unit)) return attack(*unit);
  if (!hasWanderedOff(press, *unit)) return;
  _whom.reset();
  ClickTerrain(press, isHeld);
}
void MoveController::ClickTerrain(const PointerEvent& press, bool isHeld) {
  Camera* camera = the<Cameras>().main();
  if (!camera || press.over) return;
  const Vec2 at = the<Canvases>().toPixels(press.position), size = camera->pixels();
  if (at.x < 0 || at.y < 0 || at.x > size.x || at.y > size.y) return;
  auto hit = the<Colliders>().nearest(camera->rayAt(at), 1000, 1u << MapEditor::kTerrainLayer);
  if (!hit) return;
  if (press.button == PointerButton::Right)
    return the<AttackManager>().UseSelectedSkill(hit->point, ViewportManager::FindUnitAt(camera->rayAt(at)), isHeld);
  _leads = true;
  kTerrainClick->RaiseEvent(hit->point);
}
