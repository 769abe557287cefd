#include "engine/text/layout.h"

#include "engine/render/sprite.h"
#include "tests/fixture.h"

namespace {
struct TextTest : ClientTest {
  TextTest() { the<Glyphs>().wait = true; }
  TextLayout lay(sv text, f32 width = 0, Face face = Face::Sans, Align align = Align::Left) {
    TextRun run{0, u32(text.size()), {}, 32, 0, face};
    TextLayout out;
    the<Glyphs>().layout({text, {&run, 1}, width, 0, 0, align, 1}, out);
    return out;
  }
  static std::string lines(sv text, const TextLayout& l) {
    std::string s;
    for (auto& one : l.lines) s += std::string(text.substr(one.from, one.to - one.from)) + "|";
    return s;
  }
};

TEST_F(TextTest, LinesBreakWhereTheyMay) {
  struct {
    const char* text;
    f32 width;
    const char* lines;
  } cases[] = {
      {"one two three", 130, "one two |three|"},
      {"one\n\ntwo", 0, "one||two|"},
      {"unbreakable", 60, "unb|rea|kab|le|"},
      {"a-b", 30, "a-|b|"},
      {"\u4E16\u754C\u4F60\u597D", 70, "\u4E16\u754C|\u4F60\u597D|"},
      {"", 100, "|"},
  };
  for (auto& c : cases) EXPECT_EQ(lines(c.text, lay(c.text, c.width)), c.lines);
}

TEST_F(TextTest, EveryScriptHasItsGlyphs) {
  for (const char* text :
       {"Hello", "\u041F\u0440\u0438\u0432\u0435\u0442", "\u0393\u03B5\u03B9\u03AC", "\u0645\u0631\u062D\u0628\u0627",
        "\u05E9\u05DC\u05D5\u05DD", "\u0E2A\u0E27\u0E31\u0E2A\u0E14\u0E35", "\u0928\u092E\u0938\u094D\u0924\u0947",
        "\u4F60\u597D", "\u3053\u3093\u306B\u3061\u306F", "\uC548\uB155", "Ti\u1EBFng Vi\u1EC7t"}) {
    auto l = lay(text);
    EXPECT_TRUE(l.complete);
    EXPECT_GE(l.glyphs.size(), 2u) << text;
    for (auto& g : l.glyphs) EXPECT_GT(g.uv.size().x, 0) << text;
  }
}

TEST_F(TextTest, RightToLeftRunsStandInTheirOrder) {
  // "abc" then three Hebrew letters: the first of them stands rightmost.
  auto l = lay("abc \u05D0\u05D1\u05D2");
  ASSERT_EQ(l.glyphs.size(), 6u);
  EXPECT_EQ(l.glyphs[3].byte, 8u);
  EXPECT_EQ(l.glyphs[5].byte, 4u);
  auto whole = lay("\u05D0\u05D1\u05D2", 300);  // and a text in Hebrew hangs on the right
  EXPECT_NEAR(whole.lines[0].right, 300, 1);
}

TEST_F(TextTest, KerningAndAlignment) {
  EXPECT_LT(lay("AV").size.x, lay("A").size.x + lay("V").size.x);
  auto right = lay("word", 200, Face::SansBold, Align::Right);
  EXPECT_NEAR(right.lines[0].right, 200, 0.1);
  EXPECT_NEAR(right.lines[0].left, 200 - lay("word", 0, Face::SansBold).size.x, 0.1);
}

TEST_F(TextTest, GlyphsKeepTheirPicturesWhenTheAtlasGrows) {
  auto pictures = [&] {
    const Texture& t = *the<Glyphs>().atlas();
    std::vector<std::vector<u8>> all;
    for (auto& g : lay("Thornwater").glyphs) {
      auto& one = all.emplace_back();
      auto from = [](f32 part, int of) { return int(std::lround(part * f32(of))); };
      for (int y = from(g.uv.min.y, t.height); y < from(g.uv.max.y, t.height); ++y)
        for (int x = from(g.uv.min.x, t.width); x < from(g.uv.max.x, t.width); ++x)
          one.push_back(t.alpha[size_t(y) * size_t(t.width) + size_t(x)]);
    }
    return all;
  };
  const auto before = pictures();
  const int height = the<Glyphs>().atlas()->height;
  const u32 epoch = the<Glyphs>().epoch();
  std::string many;
  for (u32 c = 0x4E00; c < 0x4E00 + 1500; ++c) many += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
  lay(many);
  EXPECT_GT(the<Glyphs>().atlas()->height, height);
  EXPECT_NE(the<Glyphs>().epoch(), epoch);
  EXPECT_EQ(pictures(), before);
  const u32 made = the<Glyphs>().generation();
  lay(many, 0, Face::SansBold);
  EXPECT_EQ(the<Glyphs>().generation(), made);  // they have no bold face: there is one picture of each
}

TEST_F(TextTest, BrokenTextIsShownAsFarAsItGoes) {
  EXPECT_GE(lay("a\xFF\xC3z\xF0\x9F").glyphs.size(), 3u);
  EXPECT_GE(lay(std::string(100000, 'x'), 500).lines.size(), 1000u);
}
}  // namespace
