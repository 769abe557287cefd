// Small components that turn what happens on a channel into shown and hidden objects, and game events with their listeners.
#pragma once
#include "assets/channel.h"
#include "engine/core/object.h"

struct SwitchEvent : Component {  // hidden until a true arrives
  Ref<BoolEventChannelSO> _switchEvent;
  void onCreate() override;
};

struct ToggleEvent : Component {
  Need<VoidEventChannelSO> _toggleEvent;
  void onCreate() override;
};

struct DoubleIntSwitchEvent : Component {  // shown while the last values of both channels add up to more than 0
  Ref<IntEventChannelSO> _switchEventA, _switchEventB;
  i32 _valueA = 0, _valueB = 0;
  void onCreate() override;

 private:
  void UpdateState();
};

struct GameEventListener;
struct GameEvent : Asset {  // declared like a channel: ChannelName<GameEvent>
  void RegisterListener(GameEventListener*);
  void UnregisterListener(GameEventListener*);
  void Raise();  // the last one registered first
  static GameEvent* find(sv name) { return dynamic_cast<GameEvent*>(the<ChannelNames>().find(name)); }

 private:
  std::vector<Ref<GameEventListener>> eventListeners;
};

struct GameEventListener : Component {
  Ref<GameEvent> Event;
  ::Event<> Response;
  void OnEventRaised() { Response.raise(); }
  void onEnable() override;
  void onDisable() override;
};
