// Whom the player has chosen, and what can be asked of another player.
#pragma once
#include "character/windows/power_bar.h"
#include "ui/window.h"

struct Gradient;
struct UIRoundCut;
struct WorldPlayer;
struct WorldUnit;

struct UITargetFrame : SingletonWindow<UITargetFrame> {
  static constexpr u32 kNone = 0xFFFFFFFF;
  enum Action : u8 { Whisper, Party, Trade, Friend, Guild, Alliance, Hostility, Duel, War, BattleSoccer, HuntingLog };
  static std::array<bool, HuntingLog + 1> ActionsFor(const WorldPlayer&);  // which of them can be asked of this one
  static void Do(Action, u32 player);                                      // wherever he stands
  static void SayTooFar();
  Need<PowerVariable> Power;
  Need<Text> _nameText, LevelText;
  Need<Gradient> _nameColors;
  Need<SceneObject> Avatar, _buttonClose;
  Need<Image> AvatarImage, AvatarGemImage, AvatarBorderImage, TypeBorderImage;
  Need<UIRoundCut> _face;
  Need<SceneObject> Menu;
  std::vector<Ref<SceneObject>> _menuButton;  // by Action
  u32 Target = kNone;

  void UpdateTarget(u32 unit);  // kNone hides the frame
  void Show() override;
  void Hide() override;
  void OnClick();
  void OnClickClose();
  void OnClickWhisper();
  void OnClickParty();
  void OnClickTrade();
  void OnClickAddFriend();
  void OnClickGuild();
  void OnClickAlliance();
  void OnClickHostil();
  void OnClickDuel();
  void OnClickWar();
  void OnClickBattleSoccer();
  void OnClickHuntingLog();

  void InitInstance() override;
  void onFrame() override;

 private:
  void UpdateHP(u8 percent);
  void UpdateLevel(i32 level);
  void SetName(const std::string&, std::pair<Color, Color> topAndBottom);
  void ShowPortrait(WorldUnit&);
  WorldPlayer* GetPlayer() const;  // if it is one within reach; or it says that he is too far away
  void Ask(Action);                // closes the menu; asks whoever is within reach
  i32 _level = -1;
  f32 _playerZoom = 1;
};
