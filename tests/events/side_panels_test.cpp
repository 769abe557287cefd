#include "tests/events/fixture.h"

namespace {
struct PanelSource : TemplateSource {
  std::optional<File> read(sv name) override {
    if (name != "panels") return {};
    return File{"panels",
                "<o><UiRightSideArea _uiParty=\"party\" _uiOstraWar=\"war\" _uiRazevedaroda=\"twins\"/>"
                "<o id=\"party\"/><o id=\"war\"/><o id=\"twins\"/></o>"};
  }
  std::vector<std::string> names() const override { return {"panels"}; }
};
TEST_F(EventTest, PanelsAreThereWhileTheyApply) {
  the<Templates>().add(std::make_unique<PanelSource>());
  auto& o = show("panels");
  auto shown = [&] { return str(int(o.find("party")->active()), int(o.find("war")->active()), int(o.find("twins")->active())); };
  auto& events = the<WorldEvents>();
  EXPECT_EQ(shown(), "000");
  struct {
    std::function<void()> what;
    const char* shown;
  } steps[] = {{[&] { events.OnPartyLeave.raise(); }, "000"},         {[&] { events.OnPartyJoin.raise(); }, "100"},
               {[&] { events.OnOstraWarState.raise(7, 60); }, "110"}, {[&] { game("RAZEVEDARODA_STATE u8 2 u32 90"); }, "111"},
               {[&] { game("RAZEVEDARODA_STATE u8 6"); }, "111"},     {[&] { game("RAZEVEDARODA_STATE u8 2 u32 80"); }, "111"},
               {[&] { game("RAZEVEDARODA_STATE u8 4"); }, "110"},     {[&] { events.OnOstraWarState.raise(8, 0); }, "100"},
               {[&] { events.OnOstraWarState.raise(6, 0); }, "110"},  {[&] { events.OnChangeMap.raise(3); }, "100"}};
  for (auto& s : steps) {
    s.what();
    EXPECT_EQ(shown(), s.shown) << &s - steps;
  }
}

TEST_F(EventTest, TheUpperButtonsFoldAwayOutsideOfSafeZones) {
  auto& row = show("upper-buttons");
  auto open = [&] { return std::pair(row.find("buttons")->active(), row.find("showButton")->active()); };
  EXPECT_EQ(open(), std::pair(true, false));
  the<WorldEvents>().OnSafeZone.raise(false, 0);
  EXPECT_EQ(open(), std::pair(false, true));
  row.find("showButton")->get<Button>()->click();
  EXPECT_EQ(open(), std::pair(true, false));
}
}  // namespace
