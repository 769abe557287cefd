#include "events/fiendcourt.h"

#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/timers.h"
#include "ui/world_events.h"

Fiendcourt::Fiendcourt() {
  the<WorldEvents>().OnChangeMap.on(this, [this](u16) { _state = ArenaState::NONE; });  // of the next round nothing is known
  the<WorldManager>().OnLoadMapFinished.on(this, [this](u16) {
    if (_state == ArenaState::PLAYING) WorldManager::PlayBackground(1, true);  // it was told of on the way there
  });
}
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
