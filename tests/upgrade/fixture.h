#pragma once
#include "tests/market/fixture.h"

struct UpgradeTest : MarketTest {
  UpgradeTest() {  // the test answers
    testAnswers(PacketCode(170), PacketCode(187));
    for (u16 code : {358, 359, 360, 362, 363, 364, 390, 391, 394, 395, 434, 435, 436, 452, 453, 454, 455, 546, 547, 549})
      testAnswers(PacketCode(code));
    testAnswers(PacketCode(604), PacketCode(613));
    game("CURRENCY_LIST u8 1 u16 7183 i64 1000 0");
  }
  // With flags of the first word, and pairs of its sockets; of gems these are ranks.
  static std::string flagged(u16 id, i32 level, u32 flags, const std::string& end = "u8 0 0", const std::string& more = "") {
    return str(" u16 ", id, " u8 ", level, " u16 20 u8 0 0 0 0 0 0 255 ", flags ? str("1 0 u32 ", flags) : "0", more,
               " u8 0 0 0 255 0 0 0 ", end);
  }
  static u32 tabs(std::initializer_list<i32> all) {
    u32 flags = 0;
    for (i32 tab : all) flags |= 1u << (16 + tab);
    return flags;
  }
  static i32 result(UIWindow& window) {  // general text of the banner; 0: there is none
    auto* words = at(window, "resultText").get<Text>();
    return words->object->activeInHierarchy() ? words->textId : 0;
  }
  static bool usable(SceneObject& o) { return o.get<Button>()->interactable; }
};
