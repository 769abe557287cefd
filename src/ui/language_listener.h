// Shared by widgets whose words change with the language: FollowLanguage(this, [this] { refresh(); });
#pragma once
#include "data/language.h"

template <class F>
void FollowLanguage(Thing* owner, F f) {
  the<LanguageManager>().OnChangeLanguage.on(owner, f);
}
