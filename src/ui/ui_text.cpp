#include "ui/ui_text.h"

COMPONENT(UIText, Component, ID, Text, UseExternalLabel)

void UIText::onCreate() {
  if (!Text && !UseExternalLabel) Text = object->get<::Text>();
  SetTextId(ID);
}
void UIText::SetTextId(i32 id) {
  ID = id;
  if (Text && IsValid()) Text->setId(id);
}
