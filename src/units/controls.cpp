#include "units/controls.h"

#include "assets/app_helper.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "data/settings.h"
#include "engine/physics/colliders.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "map/map_editor.h"
#include "map/walk_effect.h"
#include "ui/manager.h"
#include "ui/popup.h"
#include "units/channels.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

COMPONENT(Joystick, PointerTarget, base, knob, reach)
COMPONENT(StickController, Component, _joystick)
COMPONENT(MoveController, Component)

Vec2 Joystick::PlaceOf(const PointerEvent& e) const {
  Rect* own = Rect::of(object);
  return own ? own->toLocal(e.position) - own->box().center() : Vec2{};
}
void Joystick::Pull(const PointerEvent& e) {
  Vec2 way = PlaceOf(e) - base->at;
  f32 far = length(way);
  if (far > reach) way = way * (reach / far);
  _direction = way / std::max(reach, 1.f);
  knob->setAt(way);
}
void Joystick::Release() {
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

static bool isPinch(const std::vector<Touch>& touches) {  // the camera's
  return touches.size() == 2 && SettingsManager::GetBool(SettingId::ZoomEnabled) &&
         std::ranges::none_of(touches, [](auto& t) { return the<Pointers>().overInterface(Pointers::kFingers + t.id); });
}
std::optional<MoveController::Press> MoveController::Pressed() {
  auto& in = the<Input>();
  if (isPinch(in.touches())) return {};
  if (!in.touches().empty()) return Press{in.touches().front().position, false};
  if (in.button(0) || in.button(1)) return Press{in.pointer(), !in.button(0)};
  return {};
}
bool MoveController::Press::IsOnGround() const {
  Camera* camera = the<Cameras>().main();
  if (!camera || !UIManager::IsTerrainClickAllowed(false)) return false;
  Vec2 size = camera->pixels();
  if (at.x < 0 || at.y < 0 || at.x > size.x || at.y > size.y) return false;
  return !the<Pointers>().hit(the<Canvases>().toUnits(at));  // a finger that came down since the last frame
}
void MoveController::onFrame() {
  if (Keys::IsPressed(KeyUse::Loot) && UIPopUpManager::KeysAreFree()) the<LootManager>().LootClosestItem();
  auto press = Pressed();
  if (!press) _isSeen = false;
  else if (!_isSeen && press->IsOnGround()) _waiting = press;
}
void MoveController::onFixedStep() {
  auto press = Pressed();
  _isSeen = press.has_value();
  bool isShort = !press && _waiting;
  if (isShort) press = _waiting;
  _waiting.reset();
  auto* me = ViewportManager::GetPlayerMine();
  bool taps = the<CharacterManager>().MovementType == 1 || !StickController::IsOnScreen();
  if (!press || the<UserManager>().IsLogout() || !taps || !me) return;
  if (!press->right) {
    f64 pause = std::clamp(WalkEffect::GetDistance(me->Position()) / 5, 0.1f, 0.7f);
    if (!_clickTime.Elapsed(pause)) return;
  }
  if (isShort || press->IsOnGround()) ClickTerrain(*press);
}
// The mouse has no attack button: for as long as it is held on somebody who may be attacked, that happens.
static bool strikeAt(const Ray& ray) {
  auto hit = the<Colliders>().nearest(ray);
  auto* foe = hit ? hit->collider->object->above<ObjectBase>() : nullptr;
  if (!foe || !foe->IsLive || foe->IsMe()) return false;
  auto& attacks = the<AttackManager>();
  if (foe->Type != WorldObjectType::Creature && !(foe->ToPlayer() && attacks.IsAttackable(foe->ToPlayer()))) return false;
  ViewportManager::SetTarget(foe->ID);
  ViewportManager::IsManualTarget() = true;
  attacks.ProcessAttack(foe->ID, false);
  return true;
}
void MoveController::ClickTerrain(const Press& press) {
  Camera* camera = the<Cameras>().main();
  if (!camera) return;
  if (!press.right && !AppHelper::IsMobile() && strikeAt(camera->rayAt(press.at))) return;
  auto hit = the<Colliders>().nearest(camera->rayAt(press.at), 1000, 1u << MapEditor::kTerrainLayer);
  if (!hit) return;
  if (press.right) the<AttackManager>().UseSelectedSkill(hit->point, ViewportManager::FindUnitAt(camera->rayAt(press.at)));
  else kTerrainClick->RaiseEvent(hit->point);
}
