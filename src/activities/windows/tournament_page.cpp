#include "activities/windows/tournament_page.h"

#include "ui/popup.h"

COMPONENT(TournamentPage, Component, _tab, _panel, _spinner)

void TournamentPage::Open(u32 tournament) {
  _tournament = tournament;
  _asked.Free();
  Request();
}
void TournamentPage::Request() {
  Wait(true);
  About(_code).Send();
}
void TournamentPage::Wait(bool on) {
  SetVisible(*_panel, !on);
  _spinner->setActive(on);
}
bool TournamentPage::IsRefused(InPacket& p) {
  if (p.GetUInt8() != 1) return false;
  UIPopUpManager::Show(2578, p.GetInt32());
  return true;
}
