/*
 * Shows and hides objects on channel events, and passes raised game events on to listeners. The
 * three switching components subscribe in onCreate and set their own object's active state;
 * GameEventListener is registered only between onEnable and onDisable.
 */
#include "assets/channel_events.h"

COMPONENT(SwitchEvent, Component, _switchEvent)
COMPONENT(ToggleEvent, Component, _toggleEvent)
COMPONENT(DoubleIntSwitchEvent, Component, _switchEventA, _switchEventB, _valueA, _valueB)
COMPONENT(GameEventListener, Component, Event, Response)

void SwitchEvent::onCreate() {
  if (_switchEvent) _switchEvent->OnEventRaised.on(this, [this](bool on) { object->setActive(on); });
  object->setActive(false);
}

void ToggleEvent::onCreate() {
  _toggleEvent->OnEventRaised.on(this, [this] { object->setActive(!object->active()); });
}

void DoubleIntSwitchEvent::onCreate() {
  auto follow = [this](Ref<IntEventChannelSO> channel, i32& value) {
    if (channel) channel->OnEventRaised.on(this, [this, &value](i32 v) { value = v, UpdateState(); });
  };
  follow(_switchEventA, _valueA);
  follow(_switchEventB, _valueB);
  // The starting values decide until an event comes: 0 + 0 hides the object.
  UpdateState();
}
// Widened first, as 2147483647 + 1 does not fit an i32.
void DoubleIntSwitchEvent::UpdateState() { object->setActive(i64(_valueA) + _valueB > 0); }

void GameEvent::RegisterListener(GameEventListener* l) {
  if (std::find(eventListeners.begin(), eventListeners.end(), l) == eventListeners.end()) eventListeners.push_back(l);
}
void GameEvent::UnregisterListener(GameEventListener* l) { std::erase(eventListeners, l); }
void GameEvent::Raise() {
  auto now = eventListeners;  // a response may register and unregister anybody
  // With A, B and C registered, C goes first; if it unregisters A, this second look skips A.
  // Newcomers wait for the next Raise.
  for (auto i = now.rbegin(); i != now.rend(); ++i)
    if (*i && std::find(eventListeners.begin(), eventListeners.end(), *i) != eventListeners.end()) (*i)->OnEventRaised();
}

void GameEventListener::onEnable() {
  if (Event) Event->RegisterListener(this);
}
void GameEventListener::onDisable() {
  if (Event) Event->UnregisterListener(this);
}
