// A row of the list of events: which one it is, whether it is open, and when it opens or closes.
#pragma once
#include "engine/ui/control.h"
#include "engine/ui/text.h"

struct Sprite;
struct UITimeLeft;

struct EventKey {  // of a row of the table EventInfo
  u8 Type = 255, Id = 255;
  bool operator==(const EventKey&) const = default;
  Sprite* Banner() const;
};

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
