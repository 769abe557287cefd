/*
 * Checks the text helpers for durations, amounts, byte sizes, base64, MD5 and colours, and the
 * shared string builder. The fixture first loads a small text table, because duration words and
 * the builder's numbered texts are looked up by id. The builder keeps its content between calls,
 * so the order of calls in its test matters.
 */
#include "data/my_util.h"

#include "tests/data/data_fixture.h"

struct MyUtilTest : DataTest {
  MyUtilTest() {
    // Each unit has one id for the singular and one for the plural: 802 serves "1 day", 1281 "2
    // days".
    files["database/Text"] =
        "<t><a i='801'>short</a><a i='802'>{0} day</a><a i='1281'>{0} days</a><a i='803'>{0} hour</a><a i='1282'>{0} hours</a>"
        "<a i='804'>{0} minute</a><a i='1283'>{0} minutes</a><a i='805'>{0} second</a><a i='1284'>{0} seconds</a></t>";
    LanguageManager::LoadDatabase(true);
  }
};

TEST_F(MyUtilTest, Durations) {
  struct Case {
    i64 seconds;
    const char *rough, *exact, *simple, *hours;
  };
  // The 90061 seconds show the differences: rough drops the last second, exact keeps it, simple
  // stops at the largest unit, and hours folds the day in, 24 + 1 = 25.
  for (auto& c : {
           Case{0, "short", "", "short", ""},
           {-5, "short", "", "short", ""},
           {59, "short", "59 seconds", "short", ""},
           {61, "1 minute", "1 minute 1 second", "1 minute", ""},
           {3599, "59 minutes", "59 minutes 59 seconds", "59 minutes", ""},
           {3600, "1 hour", "1 hour", "1 hour", "1 hour "},
           {7200, "2 hours", "2 hours", "2 hours", "2 hours "},
           {86400 + 3600 + 61, "1 day 1 hour 1 minute", "1 day 1 hour 1 minute 1 second", "1 day", "25 hours "},
           {172800, "2 days", "2 days", "2 days", "48 hours "},
       }) {
    EXPECT_EQ(MyUtil::SecToString(c.seconds, false), c.rough) << c.seconds;
    EXPECT_EQ(MyUtil::SecToString(c.seconds, true), c.exact) << c.seconds;
    EXPECT_EQ(MyUtil::SecToStringSimple(c.seconds), c.simple) << c.seconds;
    EXPECT_EQ(MyUtil::SecToHour(c.seconds), c.hours) << c.seconds;
  }
  // With the last flag false the two days are dropped, not carried over, which would give 51
  // hours.
  EXPECT_EQ(MyUtil::SecToString(2 * 86400 + 3 * 3600, false, true, true, false), "3 hours");
}

TEST_F(MyUtilTest, Amounts) {
  struct Case {
    i64 amount;
    const char *text, *brief;
  };
  // The brief form cuts and does not round, so 1999999 is 1M, and it leaves negative amounts
  // whole. INT64_MIN is here because its positive counterpart does not fit an i64.
  for (auto& c : {Case{999, "999", "999"},
                  {-999, "-999", "-999"},
                  {1000, "1.000", "1K"},
                  {-1500, "-1.500", "-1500"},
                  {999999, "999.999", "999K"},
                  {1999999, "1.999.999", "1M"},
                  {15000000000, "15.000.000.000", "15.000M"},
                  {2500000000000, "2.500.000.000.000", "2MM"},
                  {INT64_MIN, "-9.223.372.036.854.775.808", "-9223372036854775808"}}) {
    EXPECT_EQ(CurrencyConverter::ConvertToString(c.amount), c.text);
    EXPECT_EQ(CurrencyConverter::ConvertToFormat(c.amount), c.brief);
  }
  EXPECT_EQ(MyUtil::FormatByteSize(0), "0.00 B");
  EXPECT_EQ(MyUtil::FormatByteSize(1536), "1.50 KB");
  EXPECT_EQ(MyUtil::FormatByteSize(UINT64_MAX), "16.00 EB");
  EXPECT_EQ(MyUtil::IntToDoubleString(7) + MyUtil::IntToDoubleString(10), "0710");
}

TEST_F(MyUtilTest, TheSharedBuilderIsEmptiedWhenItsTextIsTaken) {
  StringBuilderManager::AppendColor("a", ItemColorType::OPTION);
  StringBuilderManager::AppendLine();
  StringBuilderManager::AppendFormatColorSize(802, Color{1, 0, 0, 1}, 87.5f, 3);
  // false has to come first: it leaves the text in place, so the second round can find the same
  // text before emptying it.
  for (bool clean : {false, true})
    EXPECT_EQ(StringBuilderManager::ToString(clean), "<color=#80B2FF>a</color>\n<color=#FF0000><size=87.5%>3 day</size></color>");
  StringBuilderManager::Append("half a text, ");
  // Inserted text is not searched for placeholders again, and {2}, which has no argument, stays as
  // it is.
  StringBuilderManager::Append(MyUtil::BuildString("{0}-{1} {2}", 1, "{0}"));
  EXPECT_EQ(StringBuilderManager::ToString(true), "half a text, 1-{0} {2}");
}

TEST_F(MyUtilTest, Codes) {
  for (sv text : {sv(""), sv("a"), sv("ab"), sv("abc"), sv("\0\xFF\x80z", 4)})
    EXPECT_EQ(MyUtil::FromBase64(MyUtil::ToBase64(text)), text);
  // The 2 encodes twice: "abc" becomes "YWJj", and that becomes "WVdKag==".
  EXPECT_EQ(MyUtil::ToBase64("abc", 2), "WVdKag==");
  EXPECT_EQ(MyUtil::FromBase64("WVdKag==", 2), "abc");
  for (sv bad : {"abc", "ab=c", "a===", "ab c", "===="}) EXPECT_EQ(MyUtil::FromBase64(bad), "") << bad;
  EXPECT_EQ(MyUtil::MD5Hash("abc"), "900150983cd24fb0d6963f7d28e17f72");
  std::istringstream stream("xabc");
  // With the x already read, the digest covers only "abc". GetMD5 returns the raw 16 bytes,
  // MD5Hash the hex text.
  stream.get();
  EXPECT_EQ(MyUtil::ToBase64(MyUtil::GetMD5(&stream)), "kAFQmDzST7DWlj99KOF/cg==");
  EXPECT_EQ(MyUtil::GetMD5(nullptr), "");
  EXPECT_EQ(MyUtil::FixString(sv("ab\0c", 4)), "ab");
  // The lowest byte is red, so 255 is pure red.
  EXPECT_EQ(MyUtil::ToColor(255), (Color{1, 0, 0, 1}));
  EXPECT_EQ(MyUtil::ToColor(0), Color());
  EXPECT_EQ(MyUtil::FromColor(MyUtil::ToColor(0x123456)), 0x123456u);
}
