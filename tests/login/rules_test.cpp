// What is typed: names after the server's rules, mail addresses, passwords that the program makes.
#include "login/account_rules.h"
#include "login/name_generator.h"
#include "tests/fixture.h"

namespace {
struct NameRulesTest : ClientTest {
  void rules(sv valid, sv denied, bool width, sv narrow) {
    OutPacket p(PacketCode::CHARACTER_FILTER);
    p.AddString(valid).AddString(denied).AddBool(width).AddString(narrow);
    InPacket in(p.Code(), p.Payload());
    the<NameGenerator>().HandleCharacterFilter(in);
  }
};

TEST_F(NameRulesTest, KeepsWhatTheServerAllows) {
  EXPECT_EQ(NameGenerator::ValidateName("Ab c!9", 3), "Ab c!9");  // no rules yet
  struct Case {
    sv valid, denied;
    bool width;
    sv narrow, typed, kept;
    i32 limit = 10;
  };
  for (auto& c : std::vector<Case>{
           {"[A-Za-z0-9]", "", false, "", "Ab c!9", "Abc9"},
           {"", "xy", false, "", "xaybz", "abz"},
           {"", "", true, "", "abcdefg", "abcde", 5},
           {"", "", true, "", "abcДe", "abcД", 5},
           {"", "", true, "", "abcdД", "abcd", 5},
           {"", "", true, "Д", "abcdД", "abcdД", 5},
           {"[a-z]", "b", true, "", "1b2acd", "ac", 2},  // what is removed takes no room
           {"[\\u0410-\\u042F]", "", false, "", "ДaЯ", "ДЯ"},
           {"\\p{L}", "", false, "", "ä1Ж", "äЖ"},
           {"^[^\\uDE00]$", "", false, "", "a😀b", "ab"},  // half of it is refused: none of it is sent
           {"", "", true, "", "a😀", "a", 3},
           {"[a-z", "", false, "", "A!", "A!"},  // not a pattern
       }) {
    SCOPED_TRACE(str(c.valid, " ", c.denied, " ", c.typed));
    rules(c.valid, c.denied, c.width, c.narrow);
    EXPECT_EQ(NameGenerator::ValidateName(c.typed, c.limit), c.kept);
  }
}

TEST(AccountRules, MailAddresses) {
  for (sv good : {"a@b.example", "first.last+tag@sub.b.example", "\"odd name\"@b.example", "a@[127.0.0.1]", "ö@b.example"}) {
    EXPECT_EQ(MailAddress(good), good);
    EXPECT_EQ(MailAddress(str(" \t", good, " ")), good);
  }
  for (sv bad :
       {"", "a", "@b.example", "a@", "a@b.example.", "a..b@b.example", ".a@b.example", "a b@b.example", "Ann <a@b.example>",
        "<a@b.example>", "a@b@c.example", "a@b.example (note)", "\"a\\\"@b.example", "a@b.example\nc"})
    EXPECT_EQ(MailAddress(bad), "") << bad;
}

TEST(AccountRules, PasswordsHaveTheirSigns) {
  for (auto [length, signs] : {std::pair{1, 0}, {1, 1}, {20, 5}, {128, 128}}) {
    std::string p = PasswordGenerator::Generate(length, signs);
    EXPECT_EQ(p.size(), size_t(length));
    EXPECT_GE(std::count_if(p.begin(), p.end(), [](char c) { return !std::isalnum(u8(c)); }), signs);
  }
  EXPECT_NE(PasswordGenerator::Generate(32, 0), PasswordGenerator::Generate(32, 0));
  for (auto [length, signs] : {std::pair{0, 0}, {129, 0}, {8, -1}, {8, 9}})
    EXPECT_THROW(PasswordGenerator::Generate(length, signs), std::invalid_argument) << length << " " << signs;
}
}  // namespace
