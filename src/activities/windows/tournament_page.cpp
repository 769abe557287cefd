#include "activities/windows/tournament_page.h"

#include "ui/popup.h"

COMPONENT(TournamentPage, Component, _tab, _panel, _spinner)

void TournamentPage::Open(u32 tournament) {
  _tournament = tournament;
  _asked.Free();
  Request();
}
void TournamentPage::Request() {
  SetVisible(*_panel, false);
  _data.Ask(About(_code));
}
bool TournamentPage::IsRefused(InPacket& p) {
  if (p.GetUInt8() != 1) return false;
  UIPopUpManager::Show(2578, p.GetInt32());
  return true;
}
