#include "events/windows/event_row.h"

#include "assets/asset_manager.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/core/clock.h"
#include "engine/ui/canvas.h"
#include "ui/extensions.h"
#include "ui/time_left.h"

COMPONENT(UIEventButtonV2, Component, _toggle, _banner, _group, _nameText, _time, _activeFrame, OnSelect)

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
  _time->Start(seconds, Time::now());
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
