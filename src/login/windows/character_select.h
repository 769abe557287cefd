// The account's characters: one is chosen and played, others are deleted, brought back or taken off the market.
#pragma once
#include "character/radar_stats.h"
#include "engine/template/template.h"
#include "login/character_list.h"
#include "login/windows/character_row.h"
#include "net/packet.h"
#include "ui/buttons.h"
#include "ui/request.h"

struct VYR_CharacterSelect : Component {
  Need<SceneObject> _spinner, _content, _stateLayout;  // _content: where the rows go
  Need<Template> _rowTemplate;
  Need<UIButtonExtension> _playButton;
  Need<Button> _createButton;
  Need<Text> _stateText, _nameCharacterText;
  Need<RadarStats> _radarStats;

  static bool HasCharacters();                   // in the last list
  static void ShowInNextList(std::string name);  // a new character: the list scrolls to it, the first stays chosen

  void OnClickPlay();
  void OnClickCharacterCreate();
  void OnClickChangeAccount();
  void onCreate() override;

 private:
  using Question = std::array<i32, 2>;  // title and content
  void Ask(u32 id, Question, std::function<void()> yes);
  void OnClickCharacterDelete(u32 id);
  void SendAbout(Request&, PacketCode, u32 id);

  CharacterListData* GetCharacter(u32 id);
  void HandleSelectCharacter(u32 id);
  void Listen(UICharacterListItem&);
  void DisplayCharacter(u32 id, bool show);
  void SetStateText();
  void SetCharacterState(u32 id, u8 state, i32 seconds);
  void RemoveCharacter(u32 id);
  UICharacterListItem* FindRow(u32 id);
  Routine ShowNewCharacterC();
  Routine UpdateStateTimeC();
  Routine DisablePlayWaitC();
  u32 TakeSent();  // whom the answer that has just come is about

  void HandleCharacterList(InPacket&);
  void HandleCharacterSelect(InPacket&);
  void HandleCharacterUpdateState(InPacket&);
  void HandleNewState(InPacket&);

  std::vector<CharacterListData> _characters;  // as the list has them
  u32 _id = 0;                                 // chosen; 0: none
  std::deque<u32> _sent;                       // whom the server was asked to let play; it answers for one after the other
  u32 _lastSent = 0;
  Request _list{this}, _delete{this}, _recover{this}, _cancelAH{this}, _select{this};
  RoutineHandle _countdown, _playWait;
};
