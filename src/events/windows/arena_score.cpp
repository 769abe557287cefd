// How an arena ended for the player, and what it brought.
#include "character/user_manager.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/ui/text.h"
#include "events/windows/event_row.h"
#include "map/world_data.h"
#include "net/packet_receiver.h"
#include "ui/window.h"
#include "ui/world_events.h"

namespace {
struct UIArenaScore : Component {
  Need<UIWindow> _window;
  Need<Text> TitleText, ExperienceText, ZenText, PointsText;
  Need<UIEventButton> Again;

  void onCreate() override {
    the<WorldEvents>().OnChangeMap.on(this, [this](u16) {
      if (_isHome) _window->Hide();
    });
  }
  void Display(u16 arena, bool success, const std::string& experience, const std::string& zen, const std::string& points) {
    TitleText->setId(success ? 1047 : 1048);
    TitleText->setColor(ItemColorType::GetColor(success ? ItemColorType::EXCELLENT : ItemColorType::LOW_LEVEL));
    ExperienceText->set(experience);
    ZenText->set(zen);
    PointsText->set(points);
    Again->Ask();
    _isHome = the<UserManager>().World != arena;
    _window->Show();
  }

 private:
  bool _isHome = false;  // who fell may hear of it there only: the next journey leads to the next arena
};
COMPONENT(UIArenaScore, Component, _window, TitleText, ExperienceText, ZenText, PointsText, Again)

struct UIRedspireScore : Component {
  Need<UIArenaScore> _score;
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::EVENT_REDSPIRE_SCORE, this, &UIRedspireScore::HandleScore);
  }
  void HandleScore(InPacket& p) {
    bool success = p.GetBool();
    i64 experience = p.GetInt64(), zen = p.GetInt64();
    auto line = [](i32 textId, i64 value) { return MyUtil::BuildString(textId, CurrencyConverter::ConvertToString(value)); };
    _score->Display(WorldData::kEmberGate, success, line(1049, experience), line(1050, zen), line(1051, p.GetInt32()));
  }
};
COMPONENT(UIRedspireScore, Component, _score)

struct UIWildspireScore : Component {
  Need<UIArenaScore> _score;
  void onCreate() override {
    PacketReceiver::RegisterCallback(PacketCode::EVENT_WILDSPIRE_SCORE, this, &UIWildspireScore::HandleScore);
  }
  void HandleScore(InPacket& p) {
    bool success = p.GetBool();
    i64 experience = p.GetInt64();
    i32 zen = p.GetInt32(), points = p.GetInt32();
    auto written = CurrencyConverter::ConvertToString;
    _score->Display(WorldData::kSinkingRing, success, MyUtil::BuildString(1055, written(experience)),
                    MyUtil::BuildString(1056, written(zen)), MyUtil::BuildString(1057, points));
  }
};
COMPONENT(UIWildspireScore, Component, _score)
}  // namespace
