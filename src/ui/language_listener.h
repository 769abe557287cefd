// What is shared by widgets whose words change with the language.
#pragma once
#include "data/language.h"
#include "data/my_util.h"
#include "engine/ui/text.h"

template <class F>
void FollowLanguage(Thing* owner, F f) {  // FollowLanguage(this, [this] { refresh(); });
  the<LanguageManager>().OnChangeLanguage.on(owner, f);
}

template <class... A>
void Say(Text& label, i32 textId, A... values) {  // a text with its values, also in languages that are chosen later
  static_assert((!std::is_same_v<A, sv> && ...), "it is kept: give a string");
  label.write([textId, values...] { return MyUtil::BuildString(textId, values...); });
}
