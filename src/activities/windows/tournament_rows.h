// What the windows of tournaments share: lists of which one row is chosen, and the channels between rows and windows.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"
#include "ui/list.h"

inline const ChannelName<UintEventChannelSO> kTournamentSelect{"Tournaments/SelectEvent"};
inline const ChannelName<UintEventChannelSO> kTournamentPremade{"Tournaments/SelectPremadeEvent"};
inline const ChannelName<UintEventChannelSO> kTournamentSpectate{"Tournaments/SelectSpectateEvent"};
inline const ChannelName<UintEventChannelSO> kTournamentParticipant{"Tournaments/ShowParticipantEvent"};
inline const ChannelName<BoolEventChannelSO> kTournamentNotice{"Tournaments/NoticeEvent"};  // is it shown?

struct TournamentChoice : UIScrollViewItem {
  u32 Id = 0;
  std::string Name;
  bool IsOn = false;
  static TournamentChoice* Choose(UIScrollRect&, u32 id);  // marks that one alone; none when it is not there
};
struct UiTournamentChoice : UIScrollComponent {
  Need<Toggle> _toggle;
  Need<Text> _nameText;
  Need<UintEventChannelSO> _selectEvent;
  void UpdateView(UIScrollViewItem&) override;
  void onCreate() override;

 private:
  u32 _id = 0;
};
