/*
 * Keeps a label in step with its number: a new number, a language change or enabling leads to
 * Refresh(), which writes only while the component runs and the number is valid.
 */
#include "ui/ui_text.h"

#include "ui/language_listener.h"

COMPONENT(UIText, Component, ID, Text, UseExternalLabel)

void UIText::onCreate() {
  if (!Text && !UseExternalLabel) Text = object->get<::Text>();
  if (Text) _text = Text->shown();
  FollowLanguage(this, [this] { Refresh(); });
}
void UIText::SetTextId(i32 id) {
  ID = id;
  Refresh();
}
void UIText::Refresh() {
  if (TextManager::IsText(ID)) _text = TextManager::GetText(ID);
  if (isRunning() && IsValid() && Text) Text->set(_text);
}
void UIText::onEnable() { Refresh(); }
void UIText::onDisable() {
  if (IsValid() && Text) Text->set("");
}
