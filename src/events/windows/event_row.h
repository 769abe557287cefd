// A row of the list of events: which one it is, whether it is open, and when it opens or closes. And the way back into an arena.
#pragma once
#include "assets/channel.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

struct Sprite;
struct UITimeLeft;

struct EventKey {  // of a row of the table EventInfo
  u8 Type = 255, Id = 255;
  bool operator==(const EventKey&) const = default;
  Sprite* Banner() const;
};

inline const ChannelName<ByteEventChannelSO> kSelectArena{"Events/SelectArenaEvent"};  // EventID: shows its way in

struct UIEventButtonV2 : Component {
  Need<Toggle> _toggle;
  Need<Image> _banner;
  Need<CanvasGroup> _group;
  Need<Text> _nameText;
  Need<UITimeLeft> _time;
  Need<Graphic> _activeFrame;
  std::function<void(EventKey)> OnChosen;

  void SetData(EventKey, i64 seconds, bool open);
  void SetToggle(bool on);
  void OnSelect(bool on);
  EventKey Key() const { return _key; }
  void onCreate() override;

 private:
  void UpdateName();
  EventKey _key;
};

using UISimpleEvent = Event<>;  // of the interface, without a value

struct UIEventButton : Component {  // one arena, wherever it stands: may one go there, and with which level?
  u8 _id = 0;                       // EventID
  bool Open = false;
  Need<CanvasGroup> _group;
  Need<Text> _nameText, _groundText;
  Need<SceneObject> _activeImage;
  Need<ByteEventChannelSO> _selectEvent{kSelectArena};
  UISimpleEvent _onChosen;  // for whatever it stands in

  void Ask();  // how it stands, unless that is known
  void SetOpen(bool);
  void SetData(u8 level, i32 minLevel, i32 maxLevel);  // level: the tier
  void HandleClick();
  void onCreate() override;

 private:
  void UpdateStatus();
  u8 _level = 0;
  i32 _minLevel = 0, _maxLevel = 0;
};
