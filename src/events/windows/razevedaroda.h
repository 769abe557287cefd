// How far the doubles on the Mirror Road have come, beside the players and their boss, and how many got through.
#pragma once
#include "assets/singleton.h"
#include "data/timer.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect.h"
#include "engine/ui/text.h"

class InPacket;

struct UiRazevedarodaInformation : SingletonSimple<UiRazevedarodaInformation> {
  Need<Text> _enemyUnitCount, _timeText;
  Need<Rect> _sliderContent, _bossMarker;
  Need<Image> _sliderFill;
  std::vector<Ref<Rect>> _playerMarkers;

  static void Begin(u32 seconds);  // a new round; nothing happens without the panel
  static void End();
  void InitInstance() override;
  void onEnable() override;
  void onDisable() override;

 private:
  void ClearUiData();
  void StartTime(u32 seconds);
  void UpdateText();
  Routine TimeC();
  void EnemyCount(u8);
  void SetMarker(Rect&, u8 percent);
  void HandlePlayersPosition(InPacket&);

  Timer _timer;
  bool _isStarted = false;
};
