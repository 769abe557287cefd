// The buttons that fight on a touch screen: the basic attack, and one of two pages of bound skills. What is held, attacks again
// and again; when that is possible, the attack manager decides.
#include "combat/attack_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_traits.h"
#include "combat/windows/book_cells.h"
#include "data/database.h"
#include "engine/core/log.h"
#include "engine/ui/text.h"
#include "map/world_data.h"
#include "ui/effects.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/controls.h"
#include "units/player_intent.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kPage = 5;  // skills

struct UISkillAction : SingletonWindow<UISkillAction> {
  std::vector<Ref<UISpellSlot>> Slot;  // gone where the HUD has no place for them, as the next two
  Ref<UIFlippable> _flippableBindButton;
  Ref<Text> BindText;
  std::map<i32, bool> ActionButtonState;  // which ones are held
  i32 CurrentBind = 0;                    // the page

  void InitInstance() override;
  void DestroyInstance() override { the<AttackManager>().ButtonsHeld = 0; }
  void UpdateButton(i32 id, bool held);
  void OnClickBindSelect();
  void HandleUpdateSafeZone(bool safe, u16 map);

 private:
  BookCells _cells;
};
COMPONENT(UISkillAction, UIWindow, Slot, _flippableBindButton, BindText, OnClickBindSelect)

void UISkillAction::InitInstance() {
  for (i32 bind = 0; auto& slot : Slot) {
    if (slot) _cells.Add(*slot, bind);
    ++bind;
  }
  the<WorldEvents>().OnSafeZone.on(this, &UISkillAction::HandleUpdateSafeZone);
}
void UISkillAction::UpdateButton(i32 id, bool held) {
  ActionButtonState[id] = held;
  the<AttackManager>().ButtonsHeld = i32(std::ranges::count_if(ActionButtonState, [](auto& b) { return b.second; }));
}

void UISkillAction::OnClickBindSelect() {
  CurrentBind = CurrentBind ? 0 : 1;
  if (_flippableBindButton) _flippableBindButton->SetVertical(CurrentBind);
  if (BindText) BindText->set(str(CurrentBind + 1));
  _cells.ShowFrom(CurrentBind * kPage);
}
void UISkillAction::HandleUpdateSafeZone(bool safe, u16 map) {
  Toggle(!safe || map == WorldData::kEmberGate || map == WorldData::kSinkingRing);
}

void strike(u16 skill, i32 button) {  // 0: the basic attack
  auto& attacks = the<AttackManager>();
  if (skill != SkillID::Teleport) {
    auto* target = ViewportManager::FindUnit(ViewportManager::Target());
    auto* me = ViewportManager::GetPlayerMine();
    if (target && target->Type == WorldObjectType::NPC && me && !me->IsSafe()) ViewportManager::SetTarget(ViewportManager::kNone);
    auto* info = DatabaseManager::GetSkillInfo(i32(skill));
    if (!info || info->SkillType == 0) attacks.ChooseFoe(0);  // the others help
  }
  if (skill && button < kPage) the<SkillManager>().SelectSkill(skill);  // others leave the selected one as it is
  attacks.ProcessAttack(ViewportManager::Target(), skill != 0);
}

struct UISkillActionButton : PointerTarget {
  Need<UISpellSlot> Slot;
  i32 ID = 0;  // 0 to 4: by place on the page

  void onCreate() override {
    the<WorldEvents>().OnWorldTeleport.on(this, [this] { Hold(false); });  // whom it was meant for has stayed behind
  }
  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override {
    Hold(true);
    auto& player = the<PlayerIntent>();
    const u16 skill = Slot->GetSkillId();
    if (!skill && player.HasPress()) return;  // a basic attack takes no skill's place
    player.Press([skill, button = ID, steers = StickController::IsMoving()] {
      const bool wantsToLeave = !steers && StickController::IsMoving();  // since then
      if (skill || !wantsToLeave) strike(skill, button);
    });
  }
  void onPointerUp(PointerEvent&) override { Hold(false); }
  void onDisable() override { Hold(false); }
  void onFrame() override {
    if (_isPressed) strike(Slot->GetSkillId(), ID);
  }

 private:
  void Hold(bool down) {
    _isPressed = down;
    if (auto* action = UISkillAction::Instance()) action->UpdateButton(ID, down);
  }
  bool _isPressed = false;
};
COMPONENT(UISkillActionButton, PointerTarget, Slot, ID)
}  // namespace
