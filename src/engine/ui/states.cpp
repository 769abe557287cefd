#include "engine/ui/control.h"

COMPONENT(TextState, Component, onColor, offColor, Show)
COMPONENT(FieldState, Component, focusSprite)

void TextState::Show(bool on) {
  std::vector<Text*> texts;
  object->all(texts, true);
  for (auto* t : texts) t->setColor(on ? onColor : offColor);
}
void TextState::onCreate() {
  if (auto* t = object->get<Toggle>()) t->onValueChanged.on(this, &TextState::Show);
}
void TextState::onEnable() {
  if (auto* t = object->get<Toggle>()) Show(t->isOn);
}

void FieldState::onCreate() {
  auto* field = object->get<InputField>();
  if (field)
    field->onFocusChanged.on(this, [this](bool on) {
      if (auto* image = object->get<Image>()) image->setOverride(on ? focusSprite : Ref<Sprite>());
    });
}
