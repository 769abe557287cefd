/*
 * Checks how a table text is split into lines and tab-separated cells, and what each getter
 * accepts. FileReader drops remarks and empty lines; a LineReader then hands out its cells from
 * left to right, each getter moving on by one. A cell that does not fit its getter throws, while
 * reading past the last cell gives a fixed value, so rows may be shorter than their table.
 */
#include "data/table_reader.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"

using Text = FileReader::Text;

TEST(TableReader, SkipsRemarksAndEmptyLinesButNotBlanks) {
  // Of the seven lines three remain. A remark must start in the first column, so " //yes" is data,
  // as is a line holding one blank. The carriage return is not part of the last cell.
  FileReader reader(Text{"# no\n// no\n\n\r\n //yes\t1\r\n \nlast\t2\r\n"}, "T");
  ASSERT_EQ(reader.Lines.size(), 3u);
  EXPECT_EQ(reader.Lines[0].GetString(), " //yes");
  EXPECT_EQ(reader.Lines[0].GetString(), "1");
  EXPECT_EQ(reader.Lines[1].GetString(), " ");
}

// What a getter makes of a cell; "!" when it refuses it.
template <class F>
static std::string readAs(sv cell, F get) {
  // The tested cell comes second, behind an x: alone, an empty cell would make an empty line,
  // which the reader drops.
  FileReader reader(Text{str("x\t", cell)}, "T");
  LineReader row = reader.Lines.at(0);
  row.Skip(1);
  try {
    return str(get(row));
  } catch (const std::exception&) { return "!"; }
}

TEST(TableReader, Cells) {
  struct Case {
    sv cell, i32, u8, u16, real, flag;
  };
  // Truth values follow the range of u8: 0 is false, 1 to 255 are true, and 256, -1 and the word
  // "true" are refused. Commas are allowed only before the decimal point, so "1,500.5" is 1500.5
  // but "1.5,0" is refused.
  for (auto& c : {
           Case{"7", "7", "7", "7", "7", "true"},
           {" +7\t", "7", "7", "7", "7", "true"},
           {"-1", "-1", "!", "!", "-1", "!"},
           {"-0", "0", "0", "0", "-0", "false"},
           {"256", "256", "!", "256", "256", "!"},
           {"-2147483648", "-2147483648", "!", "!", "-2147483648", "!"},
           {"2147483648", "!", "!", "!", "2147483648", "!"},
           {"99999999999999999999999", "!", "!", "!", "1e+23", "!"},
           {"1.5", "!", "!", "!", "1.5", "!"},
           {"1,500.5", "!", "!", "!", "1500.5", "!"},
           {"1e3", "!", "!", "!", "1000", "!"},
           {"1.5,0", "!", "!", "!", "!", "!"},
           {"", "!", "!", "!", "!", "!"},
           {" ", "!", "!", "!", "!", "!"},
           {"-", "!", "!", "!", "!", "!"},
           {"+-1", "!", "!", "!", "!", "!"},
           {"true", "!", "!", "!", "!", "!"},
           {"nan", "!", "!", "!", "!", "!"},
           {"1 2", "!", "!", "!", "!", "!"},
       }) {
    SCOPED_TRACE(c.cell);
    EXPECT_EQ(readAs(c.cell, [](auto& r) { return r.GetInt32(); }), c.i32);
    EXPECT_EQ(readAs(c.cell, [](auto& r) { return r.GetUInt8(); }), c.u8);
    EXPECT_EQ(readAs(c.cell, [](auto& r) { return r.GetUInt16(); }), c.u16);
    // 1e23 has no exact float, and widened to f64 it prints as other digits, so the expected text
    // is made by the same route.
    EXPECT_EQ(readAs(c.cell, [](auto& r) { return f64(r.GetFloat()); }),
              c.real == "1e+23" ? readAs("1e23", [](auto& r) { return f64(r.GetFloat()); }) : c.real);
    EXPECT_EQ(readAs(c.cell, [](auto& r) { return r.GetBool(); }), c.flag);
  }
  EXPECT_EQ(readAs("18446744073709551615", [](auto& r) { return r.GetUInt64(); }), "18446744073709551615");
  EXPECT_EQ(readAs("-9223372036854775808", [](auto& r) { return r.GetInt64(); }), "-9223372036854775808");
  // GetInt8 reads a single character, not a number: ñ is U+00F1, which is 241, and two characters
  // are refused.
  EXPECT_EQ(readAs("ñ", [](auto& r) { return u32(r.GetInt8()); }), "241");
  EXPECT_EQ(readAs("ab", [](auto& r) { return u32(r.GetInt8()); }), "!");
}

TEST(TableReader, GivesFixedValuesPastTheLastCell) {
  FileReader reader(Text{"14\t3\t"}, "T");
  LineReader row = reader.Lines.at(0);
  // ReadItem takes two cells, type and index, and joins them: 14 * 512 + 3 = 7171.
  EXPECT_EQ(row.ReadItem(), 14 * 512 + 3);
  EXPECT_FALSE(row.IsEmpty());  // a tab at the end begins one more cell
  EXPECT_EQ(row.GetString(), "");
  EXPECT_TRUE(row.IsEmpty());
  // Here there is no cell at all. An empty cell that exists would throw instead.
  EXPECT_EQ(row.GetInt32(), INT32_MIN);
  EXPECT_EQ(row.GetInt16(), INT16_MIN);
  EXPECT_EQ(row.GetUInt16(), 0);
  EXPECT_EQ(row.GetFloat(), -3.4028235e38f);
  EXPECT_EQ(row.ReadItem(), 0);
}

TEST(TableReader, ErrorsNameTheCell) {
  // The remark is left out of Lines but still counts for the line number, hence 2 in the message.
  // Cells are counted from 1.
  FileReader reader(Text{"# remark\n1\tx"}, "Item");
  LineReader row = reader.Lines.at(0);
  row.Skip(1);
  try {
    row.GetInt32();
    FAIL();
  } catch (const std::exception& e) { EXPECT_STREQ(e.what(), "Item:2: cell 2, \"x\", is no whole number"); }
}
