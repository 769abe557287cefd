#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "map/gate_manager.h"
#include "social/chat_manager.h"
#include "tests/units/in_world.h"
#include "ui/popup.h"

namespace {
struct GateTest : InWorldTest {
  std::vector<PopUpData> asked;
  GateTest() {
    the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
    auto* canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
    make<UIPopUpManager>("popups", canvas);
    PopUpEventChannelSO::find("PopUp/PopUpEvent")->OnEventRaised.on(&owner, [this](const PopUpData& d) { asked.push_back(d); });
    enter(0, 50.5f, 50.5f);
  }
  void list(std::initializer_list<std::string> gates) {  // id, where it leads, zone, type, flag, x, z, direction, reach
    std::string all = "GATE_LIST";
    for (auto& g : gates) all += " " + g;
    game(all);
    frames(4);
  }
  static std::string gate(i32 id, i32 type, i32 flag, f32 x, f32 z, i32 reach) {
    return str("u16 ", id, " 2 u8 0 ", type, " ", flag, " f32 ", x, " ", z, " 90 u8 ", reach);
  }
  void click(u16 which = 0) {
    asked.clear();
    the<Scenes>().all<GateObject>().at(which)->_collider->onClick.raise();
  }
};

TEST_F(GateTest, NumbersThatAreNoneMakeNoPlace) {
  constexpr f32 none = std::numeric_limits<f32>::quiet_NaN();
  OutPacket list(PacketCode::GATE_LIST);
  list.AddUInt16(5).AddUInt16(2).AddUInt8(0).AddUInt8(1).AddUInt8(0).AddFloat(none).AddFloat(50).AddFloat(INFINITY).AddUInt8(4);
  InPacket arrived(list.Code(), list.Payload());
  GateManager::HandleList(arrived);
  frames(4);
  auto gates = the<Scenes>().all<GateObject>();
  ASSERT_EQ(gates.size(), 1u);
  EXPECT_EQ(gates[0]->object->position(), Vec3());
  EXPECT_EQ(gates[0]->object->rotation(), Quat());
}

TEST_F(GateTest, WhoIsNearIsAskedAndGoes) {
  testAnswers(PacketCode::GATE_USE);  // takes its time
  list({gate(5, 1, 0, 54.5f, 50.5f, 4)});
  click();
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_EQ(asked[0].TypePopUp, PopUpData::FULL);
  ASSERT_TRUE(asked[0].OnAccept);
  asked[0].OnAccept();
  asked[0].OnAccept();
  settle();
  ASSERT_EQ(received(PacketCode::GATE_USE).size(), 1u);
  InPacket use(199, received(PacketCode::GATE_USE)[0]);
  EXPECT_EQ(use.GetUInt16(), 5);
  EXPECT_EQ(use.GetFloat(), 54.5f);
  EXPECT_EQ(use.GetFloat(), 50.5f);
  EXPECT_EQ(use.GetFloat(), 90);
  click();
  EXPECT_TRUE(asked.empty()) << "a request is under way";

  std::vector<std::string> lines;
  the<ChatManager>().OnAddEventMessage.on(&owner, [&](const std::string& s, Color) { lines.push_back(s); });
  for (i32 result : {0, 1, 2, 3, 4, 5}) {
    asked.clear();
    game(str("GATE_USE u8 ", result, result == 3 ? " i32 70" : result == 4 ? " 250" : ""));
    EXPECT_EQ(asked.size(), size_t(result == 3)) << result;
  }
  EXPECT_EQ(lines, std::vector<std::string>(2, TextManager::GetText(2440)));
  click();
  EXPECT_EQ(asked.size(), 1u) << "an answer ends the waiting";

  me().UpdatePosition(49.9f, 50.5f, 0, ObjectBase::kPlace);
  click();
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_EQ(asked[0].TypePopUp, PopUpData::NOTIFICATION) << "too far away";
}

TEST_F(GateTest, EachListTakesThePlaceOfTheOneBefore) {
  list({gate(5, 1, 0, 80, 80, 4), gate(6, 77, 0, 90, 90, 4), gate(5, 1, 0, 85, 80, 4)});
  EXPECT_EQ(the<Scenes>().all<GateObject>().size(), 1u) << "one has no model, one came twice";
  EXPECT_EQ(GateManager::Gates().size(), 2u);
  EXPECT_EQ(GateManager::GetGateData(5)->X, 80);
  game("WARP u16 2 f32 20 20 0 i64 9 u16 2");
  frames(1);
  game(str("GATE_LIST ", gate(9, 1, 0, 30, 30, 4)));  // while the map is still loading
  arrive();
  frames(4);
  ASSERT_EQ(the<Scenes>().all<GateObject>().size(), 1u);
  EXPECT_EQ(the<Scenes>().all<GateObject>()[0]->object->position(), (Vec3{30, 0, 30}));
  list({});
  EXPECT_TRUE(the<Scenes>().all<GateObject>().empty());
}

TEST_F(GateTest, NamesFollowTheLanguage) {
  list({"u16 5 11 u8 0 1 0 f32 60 60 90 u8 4"});
  LanguageManager::AddLanguage("spanish");
  LanguageManager::ChangeLanguage("Spanish", false);
  frames(4);
  auto gates = the<Scenes>().all<GateObject>();
  ASSERT_EQ(gates.size(), 1u);
  EXPECT_EQ(gates[0]->_name->text, "Puerta de Ascuas");
}
}  // namespace
