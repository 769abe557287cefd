#include "events/fiendcourt.h"

#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/timers.h"

void Fiendcourt::StateChange(u8 state) {
  UIUpperTimer::UpdateText(1128);
  if (state != _state) WorldManager::PlayBackground(state == ArenaState::PLAYING ? 1 : 0, true);
  _state = state;
}
void Fiendcourt::HandleFail(InPacket&) {
  UIPopUpManager::Show(1288, 2571);
  OnFail.raise();
}

PACKETS(Always, {EVENT_FIENDCOURT_FAIL, to<&Fiendcourt::HandleFail>})
