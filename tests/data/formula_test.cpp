#include "data/formula.h"

#include "engine/core/fault_reports.h"
#include "tests/data/data_fixture.h"

struct FormulaTest : DataTest {
  std::vector<std::string> reports;
  Thing listener;
  FormulaTest() {
    the<FaultReports>().OnReport.on(&listener, [this](sv, sv data) { reports.emplace_back(data); });
  }
  void load(sv formula) {
    files["database/FormulaData"] = str("3\t1\t", formula);
    Database::load(the<Database::Tables>());
  }
};

TEST_F(FormulaTest, Values) {
  struct Case {
    sv formula;
    i32 level;
    f64 value;
  };
  const Case cases[] = {
      {"10+{0}*2", 5, 20},
      {"10+{0}*2", -1, 8},
      {"-{0}^2", 3, -9},
      {"2^(-1)", 0, 0.5},
      {"2^3^2", 0, 512},
      {"min(3)", 0, 0},
      {"max(1,2,9)", 0, 2},
      {"max(,5)", 0, 5},
      {"round(2.5)", 0, 2},
      {"round(3.5)", 0, 4},
      {"floor(-0.5)", 0, -1},
      {"ceiling(1.1)", 0, 2},
      {"foo(4)+1", 0, 5},
      {"x+1", 0, 1},
      {"5/0", 0, INFINITY},
      {"2(3)", 0, 3},
      {"sqrt (9)", 0, 9},
      {" sqrt(9) * 2 ", 0, 6},
      {"5 - - 2", 0, 3},
      {"8/2/2", 0, 2},
      {"/4", 0, 0.25},
      {"6/", 0, 6},
      {"6/-3", 0, 3},
      {"2*(-3)", 0, -6},
      {"1+(2,9)", 0, 3},
      {"1e5", 0, 100000},
      {"2*PI", 0, 2 * M_PI},
      {"ln(e)", 0, 1},
      {"atan2(1,1)", 0, M_PI / 4},
      {"((1+2)*(3+4))", 0, 21},
      {"abs(min(2,-7))", 0, 7},
  };
  for (auto& c : cases) {
    the<FormulaManager>() = {};
    load(c.formula);
    EXPECT_FLOAT_EQ(FormulaManager::GetValue(3, 1, c.level), f32(c.value)) << c.formula;
    EXPECT_TRUE(FormulaManager::GetStoredValue(3, 1, c.level)) << c.formula;
  }
  EXPECT_TRUE(reports.empty());
}

TEST_F(FormulaTest, WhatIsNoFormulaGives0AndIsReportedEachTime) {
  std::string deep = std::string(100000, '(') + "1" + std::string(100000, ')');
  for (sv bad : {sv("2^-1"), sv("{1}"), sv("{0"), sv("2*-3"), sv("2*"), sv("(1"), sv("1)"), sv("()"), sv("1 2"), sv("a b"),
                 sv("1..2"), sv("?"), sv(deep)}) {
    load(bad);
    reports.clear();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(FormulaManager::GetValue(3, 1, 7), 0);
    EXPECT_EQ(reports, std::vector<std::string>(2, "type: 3 - id: 1 - level: 7")) << bad.substr(0, 20);
    EXPECT_EQ(takeFaults().size(), 2u);
  }
}

TEST_F(FormulaTest, RemembersWhatWasDrawn) {
  load("rnd(5,{0})");
  f32 first = FormulaManager::GetValue(3, 1, 1000);
  EXPECT_GE(first, 5);
  EXPECT_LT(first, 1000);
  for (int i = 0; i < 5; ++i) EXPECT_EQ(FormulaManager::GetValue(3, 1, 1000), first);
  EXPECT_EQ(FormulaManager::GetValue(3, 2, 1), 0);
  EXPECT_EQ(FormulaManager::GetStoredValue(3, 2, 1), nullptr);
}

TEST_F(FormulaTest, WholeNumbersAreRoundedDownAndStayInRange) {
  load("{0}/2");
  EXPECT_EQ(FormulaManager::GetValueInt(3, 1, -1), -1);
  load("{0}*1e20");
  EXPECT_EQ(FormulaManager::GetValueInt(3, 1, 3), INT32_MAX);
}
