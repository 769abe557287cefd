// Beside a player in the world who is touched once more: what can be asked of him. It goes when one walks on.
#include "character/user_manager.h"
#include "character/windows/target_frame.h"
#include "combat/attack_manager.h"
#include "data/item_color.h"
#include "data/language.h"
#include "engine/render/camera.h"
#include "map/world_data.h"
#include "social/chat_manager.h"
#include "ui/tooltip.h"
#include "ui/world_events.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
struct UITargetOption : Component {
  Need<SceneObject> Menu;
  Need<Text> NameText;
  std::vector<Ref<SceneObject>> MenuButtons;  // by the frame's Action

  void onCreate() override {
    the<ViewportManager>().OnTouch.on(this, &UITargetOption::HandleTouch);
    the<ViewportManager>().OnTarget.on(this, [this](u32 unit) {
      if (unit != Target) Hide();
    });
    the<UserManager>().OnChangeCoordinate.on(this, &UITargetOption::Hide);
    the<WorldEvents>().OnWorldTeleport.on(this, &UITargetOption::Hide);
  }
  void HandleTouch(u32 unit) {
    Target = unit;
    auto* player = unit == ViewportManager::Target() ? ViewportManager::FindPlayer(unit) : nullptr;
    if (player && !the<AttackManager>().IsAttackable(player)) DisplayOptions(*player);
    else Hide();
  }
  void DisplayOptions(WorldPlayer& player) {
    constexpr i32 kReach = 3;
    auto* me = ViewportManager::GetPlayerMine();
    Camera* camera = the<Cameras>().main();
    if (!me || !camera) return;
    if (WorldData::DistanceFloor(me->Position(), player.Position()) > kReach) return UITargetFrame::SayTooFar();
    NameText->set(player.Name);
    const auto shown = UITargetFrame::ActionsFor(player);
    for (size_t i = 0; i < std::min(MenuButtons.size(), shown.size()); ++i)
      if (MenuButtons[i]) MenuButtons[i]->setActive(shown[i]);
    Menu->setActive(true);
    const Vec3 at = camera->pixelOf(player.Position());
    MyUtil::UpdatePositionAndPivot({at.x, at.y}, *Rect::of(Menu.get()), *Rect::of(object));
  }
  void Hide() { Menu->setActive(false); }
  void Choose(i32 action) {
    Hide();
    UITargetFrame::Do(UITargetFrame::Action(action), Target);
  }

 private:
  u32 Target = UITargetFrame::kNone;
};
COMPONENT(UITargetOption, Component, Menu, NameText, MenuButtons, Choose)
}  // namespace
