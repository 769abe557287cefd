// The entry to Gravenhold and its tribute, against the shipped windows.
#include "tests/events/fixture.h"
#include "ui/kit_controls.h"
#include "ui/list.h"
#include "ui/number_input.h"

namespace {
struct GravenholdTest : EventTest {
  GravenholdTest() {
    for (auto code :
         {PacketCode::CASTLE_SIEGE_LOT_ENTER, PacketCode::CASTLE_SIEGE_LOT_SAVE, PacketCode::CASTLE_SIEGE_TRIBUTE_WITHDRAW})
      testAnswers(code);
  }
  static Bytes bytesOf(const std::string& line) { return ParsePacket(line, true).Payload(); }
};

TEST_F(GravenholdTest, TheOwnerSetsTheTerms) {
  auto& window = show("gravenhold-guard");
  auto& price = *window.find("priceInput")->get<UINumberInput>();
  auto& currency = *window.find("currencySwitch")->get<UI::UISwitchSelect>();
  auto save = [&] {
    frames(1, Pointers::kOneTouch);
    window.find("masterWindow")->find("buttons")->children().back()->get<Button>()->click();
    const Bytes saved = last(PacketCode::CASTLE_SIEGE_LOT_SAVE);
    game("CASTLE_SIEGE_LOT_SAVE bool true u16 7189 i64 10");
    return saved;
  };
  struct {
    std::string terms, saved;
  } cases[] = {
      {"u16 65535 i64 10 u32 0", "u16 7189 i64 10 u32 3600"},
      {"u16 7190 i64 10 u32 7200", "u16 7190 i64 10 u32 7200"},
      {"u16 7190 i64 -5 u32 3600", "u16 7190 i64 0 u32 3600"},
  };
  for (auto& c : cases) {
    game(str("CASTLE_SIEGE_LOT_STATE u8 0 bool true ", c.terms, " u8 2 u16 7189 7190 u8 2 u32 3600 7200"));
    EXPECT_EQ(currency.OptionCount(), 2u);
    EXPECT_EQ(save(), bytesOf(str("CASTLE_SIEGE_LOT_SAVE bool true ", c.saved))) << c.terms;
  }
  currency.SelectOptionByIndex(0);
  price.SetValue(70, true, false);
  EXPECT_EQ(save(), bytesOf("CASTLE_SIEGE_LOT_SAVE bool true u16 7189 i64 70 u32 3600"));
  currency.SelectOptionByIndex(1);
  game("CASTLE_SIEGE_LOT_SAVE bool true u16 7189 i64 70");  // a slow server's answer
  EXPECT_EQ(save(), bytesOf("CASTLE_SIEGE_LOT_SAVE bool true u16 7190 i64 70 u32 3600"));
}

TEST_F(GravenholdTest, VisitorsReadThemAndGoIn) {
  auto& window = show("gravenhold-guard");
  auto& frame = *window.get<UIWindow>();
  game("CASTLE_SIEGE_LOT_STATE u8 2 bool true u16 7189 i64 1500 u32 3600");
  EXPECT_TRUE(frame.IsOpen());
  EXPECT_FALSE(window.find("masterWindow")->active());
  EXPECT_EQ(words(window, "timeText"), formatted(text(1195), "1 hour"));
  EXPECT_EQ(said("CASTLE_SIEGE_LOT_STATE u8 2 bool false u16 7189 i64 1500 u32 3600"), text(1181));
  EXPECT_FALSE(frame.IsOpen());
  EXPECT_EQ(said("CASTLE_SIEGE_LOT_STATE u8 1"), text(1184));
  dialogs.back().OnAccept();
  EXPECT_EQ(sent(PacketCode::CASTLE_SIEGE_LOT_ENTER), 1u);
  EXPECT_EQ(said("CASTLE_SIEGE_LOT_ENTER u8 2"), text(1182));
}

TEST_F(GravenholdTest, TributeIsTakenOut) {
  auto& window = show("tribute");
  auto& amount = *window.find("amountInput")->get<UINumberInput>();
  game("CASTLE_SIEGE_TRIBUTE_LIST u16 7189 i64 340 u16 7190 i64 12");
  frames(2);
  auto amounts = [&] {
    std::string all;
    each(window, [&](SceneObject& o) {
      if (o.name == "amountText") all += o.get<Text>()->shown() + "|";
    });
    return all;
  };
  auto usable = [&] { return CanvasGroup::interactableAt(window.find("buttonGroup")); };
  std::vector<Button*> rows;
  window.find("tributeList")->find("content")->all(rows);
  rows[1]->click();
  EXPECT_FALSE(usable());
  amount._numberInput->set("13");
  EXPECT_FALSE(usable());
  amount._numberInput->set("5");
  EXPECT_TRUE(usable());
  window.find("buttonGroup")->get<Button>()->click();
  EXPECT_EQ(last(PacketCode::CASTLE_SIEGE_TRIBUTE_WITHDRAW), bytesOf("CASTLE_SIEGE_TRIBUTE_WITHDRAW u16 7190 i64 5"));
  EXPECT_FALSE(window.find("withdrawWindow")->active());
  EXPECT_EQ(said("CASTLE_SIEGE_TRIBUTE_WITHDRAW u8 3"), text(1204));
  game("CASTLE_SIEGE_TRIBUTE_WITHDRAW u8 0 u16 7190 i64 7");
  game("CASTLE_SIEGE_TRIBUTE_WITHDRAW u8 0 u16 1 i64 7");  // not listed
  EXPECT_EQ(amounts(), formatted(text(1198), 340) + "|" + formatted(text(1198), 7) + "|");
}
}  // namespace
