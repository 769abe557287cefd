#include "events/windows/event_row.h"

#include "assets/asset_manager.h"
#include "data/database.h"
#include "data/defines.h"
#include "data/language.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/ui/canvas.h"
#include "events/event_manager.h"
#include "net/packet.h"
#include "ui/extensions.h"
#include "ui/language_listener.h"
#include "ui/time_left.h"

COMPONENT(UIEventButtonV2, Component, _toggle, _banner, _group, _nameText, _time, _activeFrame, OnSelect)
COMPONENT(UIEventButton, Component, _id, _group, _nameText, _groundText, _activeImage, _selectEvent, _onChosen, HandleClick)

Sprite* EventKey::Banner() const {
  return AssetManager::LoadSpriteFromBundle("event_banner", "EventBanner/", str("Banner_", int(Type), "_", int(Id)));
}

void UIEventButtonV2::onCreate() {
  EngineExtensions::SetColorId(*_nameText, 1);
  EngineExtensions::SetColorId(*_activeFrame, 4);
  the<LanguageManager>().OnChangeLanguage.on(this, &UIEventButtonV2::UpdateName);
}
void UIEventButtonV2::SetData(EventKey key, i64 seconds, bool open) {
  _key = key;
  _toggle->join(nullptr);  // it may have been the chosen one of another list
  _toggle->set(false, false);
  _toggle->join(object->above<ToggleGroup>());
  _banner->setSprite(key.Banner());
  UpdateName();
  _time->Start(seconds, Time::wall());
  _activeFrame->object->setActive(open);
  _group->setAlpha(open ? 1 : 0.5f);
}
void UIEventButtonV2::UpdateName() {
  auto* info = DatabaseManager::GetEventInfo(_key.Type, _key.Id);
  _nameText->set(info ? info->Title() : "");
}
void UIEventButtonV2::SetToggle(bool on) {
  if (_toggle->isOn == on) OnSelect(on);
  else _toggle->set(on);
}
void UIEventButtonV2::OnSelect(bool on) {
  if (on && OnChosen) OnChosen(_key);
}

// ---- one arena ----------------------------------------------------------------------------------------------------
void UIEventButton::onCreate() {
  EngineExtensions::SetColorId(*_nameText, 1);
  auto& events = the<EventManager>();
  auto update = [this, &events](u8 id) {
    if (id != _id) return;
    const auto entry = events.Entries[id];
    SetOpen(entry.open);
    SetData(entry.tier, entry.leastLevel, entry.mostLevel);
  };
  events.OnEntry.on(this, update);
  update(_id);
  FollowLanguage(this, [this] { UpdateStatus(); });
}
void UIEventButton::Ask() {
  constexpr u8 kArenas = 0;                         // kind of event
  if (!the<EventManager>().Entries[_id].mostLevel)  // the window of events takes the answer
    OutPacket(PacketCode::EVENT_SELECT).AddUInt8(kArenas).AddUInt8(_id).Send();
}
void UIEventButton::HandleClick() {
  _selectEvent->RaiseEvent(_id);
  _onChosen.raise();
}
void UIEventButton::SetOpen(bool open) {
  Open = open;
  UpdateStatus();
}
void UIEventButton::SetData(u8 level, i32 minLevel, i32 maxLevel) {
  _level = level, _minLevel = minLevel, _maxLevel = maxLevel;
  UpdateStatus();
}
void UIEventButton::UpdateStatus() {
  const bool isForAll = _id == EventID::RAZEVEDARODA, isForMe = isForAll || _maxLevel > 0;
  _nameText->set(EventManager::GetEventName(_id));
  _groundText->set(!Open      ? TextManager::GetText(1287)
                   : isForAll ? ""
                   : isForMe  ? MyUtil::BuildString(1286, i32(_level), _minLevel, _maxLevel)
                              : TextManager::GetText(1359));
  _activeImage->setActive(Open && _maxLevel > 0);
  EngineExtensions::SetState(_group.get(), Open && isForMe);
}
