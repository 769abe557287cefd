#include "events/windows/razevedaroda.h"

#include "data/item_color.h"
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/language_listener.h"
#include "ui/result_texts.h"

COMPONENT(UiRazevedarodaInformation, Component, _enemyUnitCount, _timeText, _sliderContent, _bossMarker, _sliderFill,
          _playerMarkers)

void UiRazevedarodaInformation::InitInstance() {
  ClearUiData();
  auto listen = [this](PacketCode code, auto f) { PacketReceiver::RegisterCallback(code, this, f); };
  listen(PacketCode::RAZEVEDARODA_ENEMIES_COUNT, [this](InPacket& p) { EnemyCount(p.GetUInt8()); });
  listen(PacketCode::RAZEVEDARODA_ENEMIES_POSITION, [this](InPacket& p) { _sliderFill->setFill(f32(p.GetUInt8()) / 100); });
  listen(PacketCode::RAZEVEDARODA_PLAYERS_POSITION, [this](InPacket& p) { HandlePlayersPosition(p); });
  listen(PacketCode::RAZEVEDARODA_BOSS_POSITION, [this](InPacket& p) {
    constexpr u8 kNoBoss = 255;
    u8 percent = p.GetUInt8();
    if (percent == kNoBoss) _bossMarker->object->setActive(false);
    else SetMarker(*_bossMarker, percent);
  });
  listen(PacketCode::RAZEVEDARODA_RESULT, [](InPacket& p) {
    constexpr ResultText kTexts[] = {{0, 2238}, {1, 2239}, {2, 2245}};
    ShowResult(p, 2235, kTexts);
  });
}

void UiRazevedarodaInformation::Begin(u32 seconds) {
  if (auto* panel = Instance()) {
    panel->ClearUiData();
    panel->StartTime(seconds);
  }
}
void UiRazevedarodaInformation::End() {
  if (auto* panel = Instance()) panel->_isStarted = false;
}
void UiRazevedarodaInformation::ClearUiData() {
  EnemyCount(0);
  _sliderFill->setFill(0);
  _timeText->set("");
  _bossMarker->object->setActive(false);
  for (auto& m : _playerMarkers) m->object->setActive(false);
}

void UiRazevedarodaInformation::StartTime(u32 seconds) {
  _timer.Set(seconds);
  UpdateText();
  if (!std::exchange(_isStarted, true)) start(TimeC());
}
void UiRazevedarodaInformation::onEnable() {
  if (_isStarted) start(TimeC());
}
void UiRazevedarodaInformation::onDisable() { stopRoutines(); }
void UiRazevedarodaInformation::UpdateText() {
  _timeText->set(MyUtil::BuildString(2244, _timer.GetRemain() > 0 ? _timer.GetConverted(0) : "00:00"));
}
Routine UiRazevedarodaInformation::TimeC() {
  for (; _isStarted; co_await seconds(0.5)) {
    UpdateText();
    if (_timer.GetRemain() <= 0) _isStarted = false;
  }
}

void UiRazevedarodaInformation::EnemyCount(u8 count) {
  constexpr u8 kColors[] = {ItemColorType::LEVEL, ItemColorType::TOOLTIP,
                            ItemColorType::LOW_LEVEL};  // the third one loses the road
  Say(*_enemyUnitCount, 2236, count);
  _sliderFill->setColor(ItemColorType::GetColor(kColors[std::min<size_t>(count, std::size(kColors) - 1)]));
}
void UiRazevedarodaInformation::SetMarker(Rect& marker, u8 percent) {
  marker.setAt({_sliderContent->extent().x * f32(std::min<u8>(percent, 100)) / 100, marker.at.y});
  marker.object->setActive(true);
}
void UiRazevedarodaInformation::HandlePlayersPosition(InPacket& p) {
  for (auto& m : _playerMarkers) {
    if (p.IsEmpty()) m->object->setActive(false);
    else SetMarker(*m, p.GetUInt8());
  }
}
