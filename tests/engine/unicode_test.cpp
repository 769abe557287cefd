#include "engine/core/unicode.h"

#include <gtest/gtest.h>

TEST(Unicode, CountsFoldsAndTellsLetters) {
  EXPECT_EQ(utf16Length("añ中😀"), 5);
  EXPECT_EQ(utf16Length("a\xFF\xC3"), 3);  // a broken byte counts as one character
  EXPECT_EQ(lowerCase("ÀÉÑ ŞĞ ΣΩ ЖЙ ƠẾ İ 中"), "àéñ şğ σω жй ơế i 中");
  EXPECT_TRUE(containsIgnoringCase("Ébène", "ÈNE"));
  EXPECT_FALSE(containsIgnoringCase("Ébène", "ene"));
  std::string kept;
  for (sv s = "a1_ñ-中!٣ \u0301½"; !s.empty();)
    if (char32_t c = takeCharacter(s); isLetterOrDigit(c)) appendCharacter(kept, c);
  EXPECT_EQ(kept, "a1ñ中٣");
}

TEST(Unicode, BrokenBytesNeverReadPastTheEnd) {
  for (sv broken : {"\xC3", "\xE4\xB8", "\xF0\x9F\x98", "\xC0\x80", "\xED\xA0\x80", "\xF8\x88\x80\x80\x80", "\x80"}) {
    std::string exact(broken);  // so that the address checks see the end
    sv s = exact;
    EXPECT_EQ(takeCharacter(s), 0xFFFDu);
    EXPECT_EQ(s.size(), broken.size() - 1);
  }
}
