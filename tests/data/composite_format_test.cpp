#include "data/composite_format.h"

#include <gtest/gtest.h>

TEST(CompositeFormat, NumbersByPattern) {
  struct Case {
    const char* format;
    f64 value;
    const char* text;
  };
  for (auto& c : {
           Case{"{0}", 0, "0"},
           {"{0}", -1.5, "-1.5"},
           {"{0}", 0.1 + 0.2, "0.3"},
           {"{0}", 1e15, "1000000000000000"},
           {"{0}", 1e300, "1E+300"},
           {"{0}", 0.00001, "1E-5"},
           {"{0:00}", 7, "07"},
           {"{0:00}", -7, "-07"},
           {"{0:00}", 123, "123"},
           {"{0:0.0}", 0.25, "0.3"},
           {"{0:0.0}", 9.96, "10.0"},
           {"{0:0.0}", -0.04, "0.0"},
           {"{0:0.00}", 1.005, "1.01"},
           {"{0:0}", 2.5, "3"},
           {"{0:0}", 0.4, "0"},
           {"{0:0,0}", 1234567, "1,234,567"},
           {"{0:0,0}", -1500, "-1,500"},
           {"{0:0,0}", 5, "05"},
           {"{0:P1}", 0.1234, "12.3 %"},
           {"{0:P1}", 1, "100.0 %"},
           {"{0}", INFINITY, "Infinity"},
           {"{0:0.0}", NAN, "NaN"},
           {"{0:0}", 12345678, "12345678"},
       })
    EXPECT_EQ(formatted(c.format, c.value), c.text) << c.format << " of " << c.value;
  EXPECT_EQ(formatted("{0} {1}", 1.1f * 3, 12345678.0f), "3.3 12345678");  // single precision shows no noise
  EXPECT_EQ(formatted("{0} {1}", INT64_MIN, UINT64_MAX), "-9223372036854775808 18446744073709551615");
}

TEST(CompositeFormat, PlacesAndBraces) {
  EXPECT_EQ(formatted("{1} of {0}: {{{0}}}", 3, "two"), "two of 3: {3}");
  EXPECT_EQ(formatted("{0}{1}", "{1}", "x"), "{1}x");  // values are not formats
  EXPECT_EQ(formatted("{0} {1}", true, std::string("ñ")), "True ñ");
}

TEST(CompositeFormat, BadPlacesStayAsWritten) {
  for (const char* bad :
       {"{1}", "{", "}", "a{0", "{}", "{x}", "{-1}", "{0,5}", "{0:x}", "{99999999999999}", "{0:0.0.0}", "{0:P12}"}) {
    std::string out;
    FormatArgument one(7);
    EXPECT_FALSE(appendFormat(out, bad, {&one, 1})) << bad;
    EXPECT_EQ(out, bad);
  }
  EXPECT_EQ(formatted("{0} {5} {0}", 1), "1 {5} 1");
}
