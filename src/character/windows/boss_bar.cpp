// The fight with a boss that everybody on the map takes part in.
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
struct UiBossBar : Component {
  Need<UIWindow> _window;
  Need<Text> _nameText, _lifePercentageText, _rewardText;
  Need<SceneObject> _rewardContainer;
  Need<Image> _rewardImage, _fillBar;

  void onCreate() override {
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _window->Hide(); });
    PacketReceiver::RegisterCallback(PacketCode::BOSS_BATTLE_INFO, this, &UiBossBar::HandleBossData);
  }
  void HandleBossData(InPacket& p) {
    if (!p.GetBool()) return _window->Hide();
    _nameText->write([boss = p.GetUInt16()] { return LanguageManager::GetText(LanguageFile::Monster, boss); });
    const f32 life = clamp01(p.GetFloat());
    _fillBar->setFill(life);
    _lifePercentageText->set(formatted("{0}%", std::round(life * 1000) / 10));
    const u16 reward = p.GetUInt16();
    const i64 amount = p.GetInt64();
    _rewardContainer->setActive(amount > 0);
    EngineExtensions::SetItemIcon(*_rewardImage, reward);
    Say(*_rewardText, 2738, amount);
    _window->Show();
  }
};
COMPONENT(UiBossBar, Component, _window, _nameText, _lifePercentageText, _rewardText, _rewardContainer, _rewardImage, _fillBar)
}  // namespace
