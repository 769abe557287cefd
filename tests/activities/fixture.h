#pragma once
#include "tests/market/fixture.h"

struct ActivityTest : MarketTest {
  void listen(std::initializer_list<PacketCode> codes) {  // the test answers them
    for (auto code : codes) testAnswers(code);
  }
  // An achievement or quest; its goal has the number and kind of one parameter.
  static std::string goal(i32 progress, i32 target, u8 state, i32 rewards, i32 condition = 2, i32 value = 2, i32 kind = 1) {
    std::string r = str(" u16 ", condition, " i32 ", value, " u8 ", kind, " i32 0 u8 0 i32 0 u8 0 i32 ", progress, " ", target,
                        " str \"3 May\" u8 ", state, " ", rewards);
    while (rewards-- > 0) r += item(7281);
    return r;
  }
  static std::string key(u32 id, u32 tier) { return str(" u32 ", id, " ", tier); }
  static Button* button(const SceneObject& in) { return in.find("claimButton")->get<Button>(); }
};
