// The local player in the upper left corner: who it is, and how it is.
#include "app/player_events.h"
#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "character/windows/power_bar.h"
#include "combat/attack_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "ui/language_listener.h"

namespace {
struct UIPlayerFrame : Component {
  std::vector<Ref<PowerVariable>> Power;  // by UnitPower
  Need<Image> Avatar;
  Need<Text> _nameText, ClassText, LevelText;
  Need<SceneObject> _pvpIcon;

  void onCreate() override {
    auto& user = the<UserManager>();
    auto& player = the<PlayerEvents>();
    player.OnUpdatePower.on(this, [this](u8 power, f32) { SetPower(power); });
    player.OnUpdateLevel.on(this, &UIPlayerFrame::HandleUpdateLevel);
    user.OnChangeClass.on(this, &UIPlayerFrame::HandleChangeClass);
    user.OnUpdateName.on(this, [this](u32, const std::string&) { ShowName(); });
    user.OnChangeName.on(this, [this](bool) { ShowName(); });
    the<AttackManager>().OnPvP.on(this, [this](bool on) { _pvpIcon->setActive(on); });
    FollowLanguage(this, [this] { HandleChangeClass(0, the<CharacterManager>().BaseClass); });
  }
  void onFirstFrame() override {
    auto& me = the<CharacterManager>();
    HandleChangeClass(me.Class, me.BaseClass);
    HandleUpdateLevel(me.GetLevel());
    ShowName();
    for (u8 power = 0; power < UnitPower::Max; ++power) SetPower(power);
  }
  void HandleChangeClass(u8, u8 baseClass) {
    Avatar->setSprite(AssetManager::LoadCharacterIcon(baseClass));
    ClassText->set(DatabaseManager::GetCharacterName(baseClass));
  }
  void HandleUpdateLevel(i32 level) { LevelText->set(level > 0 ? MyUtil::BuildString(2770, level) : ""); }
  void ShowName() { _nameText->set(the<UserManager>().Name); }
  void SetPower(u8 power) {
    if (power >= Power.size()) return;
    auto& user = the<UserManager>();
    auto written = CurrencyConverter::ConvertToString;
    Power[power]->Set(user.GetPowerPercent(power) / 100,
                      formatted("{0} / {1}", written(user.GetPower(power)), written(user.GetPowerMax(power))));
  }
};
COMPONENT(UIPlayerFrame, Component, Power, Avatar, _nameText, ClassText, LevelText, _pvpIcon)
}  // namespace
