#include "ui/ui_text.h"

#include "ui/language_listener.h"

COMPONENT(UIText, Component, ID, Text, UseExternalLabel)

void UIText::onCreate() {
  if (!Text && !UseExternalLabel) Text = object->get<::Text>();
  if (Text) _text = Text->shown();
  FollowLanguage(this, [this] { Translate(); });
  Translate();
}
void UIText::SetTextId(i32 id) {
  ID = id;
  Translate();
}
void UIText::Translate() {
  if (TextManager::IsText(ID)) _text = TextManager::GetText(ID);
  if (object->activeInHierarchy()) Show(_text);
}
void UIText::Show(const std::string& s) {
  if (Text && IsValid()) Text->set(s);
}
