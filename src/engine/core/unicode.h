// Texts are UTF-8. What counts or compares characters does it here, the same on every device and in every language.
#pragma once
#include "engine/core/types.h"

char32_t takeCharacter(sv&);  // the first one, which is cut off; U+FFFD for a broken byte
void appendCharacter(std::string&, char32_t);
i32 utf16Length(sv);
bool isLetterOrDigit(char32_t);
bool isOfOtherScript(char32_t);  // than the Latin one; signs that several scripts share are not
std::string lowerCase(sv);       // character by character, so lengths in characters stay
bool containsIgnoringCase(sv text, sv part);
