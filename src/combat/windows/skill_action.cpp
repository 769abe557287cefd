// The buttons that fight on a touch screen: the basic attack, and one of two pages of bound skills. What is held, attacks again
// and again; when that is possible, the attack manager decides.
#include "assets/named_channels.h"
#include "combat/attack_manager.h"
#include "combat/skill_manager.h"
#include "combat/skill_traits.h"
#include "combat/windows/spell_slot.h"
#include "engine/ui/text.h"
#include "items/wardrobe.h"
#include "map/world_data.h"
#include "ui/effects.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/equipment_data.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
constexpr i32 kPage = 5;  // skills
const ChannelName<IntEventChannelSO> kEnableButton{"Combat/EnableButtonEvent"}, kDisableButton{"Combat/DisableButtonEvent"};

struct UISkillAction : SingletonWindow<UISkillAction> {
  std::vector<Ref<UISpellSlot>> Slot;  // gone where the HUD has no place for them, as the next two
  Ref<UIFlippable> _flippableBindButton;
  Ref<Text> BindText;
  std::map<i32, bool> ActionButtonState;  // which ones are held
  i32 CurrentBind = 0;                    // the page

  void InitInstance() override;
  void DestroyInstance() override { the<AttackManager>().ButtonsHeld = 0; }
  void UpdateButton(i32 id, bool held);
  void OnClick(const UISpellSlot*, i32 id);
  void SelectBindedSkill(i32 id);
  void OnClickBindSelect();
  void HandleSkillBindInit();
  void HandleUpdateSafeZone(bool safe, u16 map);
  template <class F>
  void Each(F f) {
    for (auto& s : Slot)
      if (s) f(*s);
  }
};
COMPONENT(UISkillAction, UIWindow, Slot, _flippableBindButton, BindText, OnClickBindSelect)

void UISkillAction::InitInstance() {
  auto& skills = the<SkillManager>();
  auto levels = [this] { Each([](UISpellSlot& s) { s.ShowLevel(); }); };
  skills.OnSkillInit.on(this, levels);
  skills.OnSkillAdd.on(this, [levels](u16, u8) { levels(); });
  skills.OnSkillBindInit.on(this, &UISkillAction::HandleSkillBindInit);
  skills.OnSkillBindState.on(this, [this] { Each([](UISpellSlot& s) { s.ShowState(); }); });
  skills.OnSkillCooldown.on(this, [this](u16 id) { Each([id](UISpellSlot& s) { s.ShowCooldown(id); }); });
  auto elements = [this](i32 slot) {
    if (slot == EquipmentType::PENTAGRAM) Each([](UISpellSlot& s) { s.UpdateElementalAttribute(); });
  };
  WardrobeManager::Instance()->OnItemUpdate.on(this, [elements](i32 slot, const SharedItem&) { elements(slot); });
  WardrobeManager::Instance()->OnItemRemove.on(this, elements);
  the<WorldEvents>().OnSafeZone.on(this, &UISkillAction::HandleUpdateSafeZone);
  kEnableButton->OnEventRaised.on(this, [this](i32 id) { UpdateButton(id, true); });
  kDisableButton->OnEventRaised.on(this, [this](i32 id) { UpdateButton(id, false); });
}
void UISkillAction::UpdateButton(i32 id, bool held) {
  ActionButtonState[id] = held;
  the<AttackManager>().ButtonsHeld = i32(std::ranges::count_if(ActionButtonState, [](auto& b) { return b.second; }));
}

void UISkillAction::SelectBindedSkill(i32 id) {
  auto* slot = id >= 0 && id < i32(Slot.size()) ? Slot[size_t(id)].get() : nullptr;
  if (slot && slot->IsAssigned()) the<SkillManager>().SelectSkill(slot->GetSkillId());
}
void UISkillAction::OnClick(const UISpellSlot* slot, i32 id) {
  if (!slot) return;
  auto& attacks = the<AttackManager>();
  if (slot->GetSkillId() != SkillID::Teleport) {
    auto* target = ViewportManager::FindUnit(ViewportManager::Target());
    auto* me = ViewportManager::GetPlayerMine();
    if (target && target->Type == WorldObjectType::NPC && me && !me->IsSafe()) ViewportManager::SetTarget(ViewportManager::kNone);
    if (ViewportManager::Target() == ViewportManager::kNone) attacks.UpdateAutoTarget(0);
  }
  if (slot->IsAssigned()) SelectBindedSkill(id);
  attacks.ProcessAttack(ViewportManager::Target(), slot->IsAssigned());
}

void UISkillAction::OnClickBindSelect() {
  CurrentBind = CurrentBind ? 0 : 1;
  if (_flippableBindButton) _flippableBindButton->setVertical(CurrentBind);
  if (BindText) BindText->set(str(CurrentBind + 1));
  HandleSkillBindInit();
  Each([](UISpellSlot& s) { s.ShowState(); });
}
void UISkillAction::HandleSkillBindInit() {
  Each([bind = CurrentBind * kPage](UISpellSlot& s) mutable { s.ShowBind(bind++); });
}
void UISkillAction::HandleUpdateSafeZone(bool safe, u16 map) {
  Toggle(!safe || map == WorldData::kEmberGate || map == WorldData::kSinkingRing);
}

struct UISkillActionButton : PointerTarget {
  Ref<UISpellSlot> Slot;
  i32 ID = 0;  // 0 to 4: by place on the page

  u32 handles() const override { return Press; }
  void onPointerDown(PointerEvent&) override { Hold(true); }
  void onPointerUp(PointerEvent&) override { Hold(false); }
  void onDisable() override { Hold(false); }
  void onFrame() override {
    if (auto* action = UISkillAction::Instance(); action && _isPressed) action->OnClick(Slot.get(), ID);
  }

 private:
  void Hold(bool down) {
    _isPressed = down;
    (down ? kEnableButton : kDisableButton)->RaiseEvent(ID);
  }
  bool _isPressed = false;
};
COMPONENT(UISkillActionButton, PointerTarget, Slot, ID)
}  // namespace
