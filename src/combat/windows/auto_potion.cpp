// Drinks life and shield potions by itself, whether or not the character hunts; and the window with its settings.
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "combat/attack_manager.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/window.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

namespace {
enum Channel : u8 { Life, Shield, kChannels };

struct AutoPotionData {
  bool Enabled = false, Damage = false, Always = false;  // Damage: with every hit
  u8 Percent = 0;                                        // at or below
};

struct AutoPotionSettings : Thing {  // the<AutoPotionSettings>()
  std::array<AutoPotionData, kChannels> Data;
  AutoPotionSettings() {
    SceneLoader::OnLoadScene().on(this, [this](i32 scene) {
      if (scene != SceneLoader::kGameplay) Data = {};  // the next character has its own
    });
  }
};

struct AutoPotion : Component {  // drinks
  void onCreate() override {
    the<AttackManager>().OnDamageReceive.on(this, [this](i32 channel) {
      if (channel >= 0 && channel < kChannels && _data[size_t(channel)].Damage) UsePotion(Channel(channel));
    });
  }
  void onFrame() override {  // what is being drunk is busy until the server answers
    auto* me = ViewportManager::GetPlayerMine();
    const bool isLifeKnown = the<UserManager>().GetPower(UnitPower::Life) > 0;  // whoever fell comes back before it is told
    if (!me || !me->IsLive || me->IsSafe() || !isLifeKnown) return;
    for (Channel c : {Life, Shield}) {
      const AutoPotionData& data = _data[c];
      const u8 power = c == Life ? UnitPower::Life : UnitPower::Shield;
      if (!data.Enabled || the<UserManager>().GetPowerMax(power) <= 0) continue;
      if (data.Always || the<UserManager>().GetPowerPercent(power) <= data.Percent) UsePotion(c);
    }
  }

 private:
  static void UsePotion(Channel c) { c == Life ? the<UserManager>().AutoPotionHP() : the<UserManager>().AutoPotionSD(); }
  const std::array<AutoPotionData, kChannels>& _data = the<AutoPotionSettings>().Data;
};
COMPONENT(AutoPotion, Component)

struct UIAutoPotion : Component {
  Need<UIWindow> _window;
  std::vector<Ref<Toggle>> _enabled, _receiveDamageToggle, _useAlwaysToggle;  // by channel, as the next
  std::vector<Ref<Slider>> _percentSlider;
  std::vector<Ref<CanvasGroup>> _channelGroups;

  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::AUTO_POTION, this, &UIAutoPotion::HandleSettings);
    _window->OnStateChangeEvent.on(this, [this](bool open) {
      if (!open) Save();
    });
    for (Channel c : {Life, Shield}) {
      for (auto* toggle : {&_enabled[c], &_receiveDamageToggle[c], &_useAlwaysToggle[c]})
        (*toggle)->onValueChanged.on(this, [this, c](bool) { Modify(c); });
      _percentSlider[c]->onValueChanged.on(this, [this, c](f32) { Modify(c); });
    }
    Show();
  }

  void HandleSettings(InPacket& p) {
    while (!p.IsEmpty()) {
      const u8 channel = p.GetUInt8();
      AutoPotionData data{p.GetBool(), p.GetBool(), p.GetBool(), p.GetUInt8()};
      if (channel < kChannels) the<AutoPotionSettings>().Data[channel] = data;
    }
    Show();
  }

 private:
  void Show() {
    for (Channel c : {Life, Shield}) {
      const AutoPotionData data = the<AutoPotionSettings>().Data[c];
      _enabled[c]->set(data.Enabled);
      _receiveDamageToggle[c]->set(data.Damage);
      _useAlwaysToggle[c]->set(data.Always);
      _percentSlider[c]->set(data.Percent);
    }
    _isModified = {};
    UpdateState();
  }
  void Modify(Channel c) {
    _isModified[c] = true;
    UpdateState();
  }
  void UpdateState() {
    for (Channel c : {Life, Shield}) EngineExtensions::SetState(_channelGroups[c].get(), _enabled[c]->isOn);
  }
  void Save() {
    for (Channel c : {Life, Shield}) {
      AutoPotionData data{_enabled[c]->isOn, _receiveDamageToggle[c]->isOn, _useAlwaysToggle[c]->isOn,
                          saturate<u8>(_percentSlider[c]->value)};
      the<AutoPotionSettings>().Data[c] = data;
      if (std::exchange(_isModified[c], false))
        OutPacket(PacketCode::AUTO_POTION)
            .AddUInt8(c)
            .AddBool(data.Enabled)
            .AddBool(data.Damage)
            .AddBool(data.Always)
            .AddUInt8(data.Percent)
            .Send();
    }
  }
  std::array<bool, kChannels> _isModified{};
};
COMPONENT(UIAutoPotion, Component, _window, _enabled, _receiveDamageToggle, _useAlwaysToggle, _percentSlider, _channelGroups)
}  // namespace
