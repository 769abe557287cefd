// What units keep to themselves: their plates, their place, what they wear.
#include "engine/render/renderer.h"
#include "social/channels.h"
#include "social/guild_info.h"
#include "tests/units/in_world.h"
#include "units/name_plate.h"

namespace {
constexpr f32 kNan = std::numeric_limits<f32>::quiet_NaN();
struct UnitsTest : InWorldTest {
  UnitsTest() { enter(0, 50.5f, 50.5f); }
  void game(const OutPacket& p) {
    InPacket arrived(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(arrived);
  }
  using InWorldTest::game;
  static bool hasBar(ObjectBase& o) { return o._name3D->HPFill->object->active(); }
};
using VM = ViewportManager;

TEST_F(UnitsTest, NumbersThatAreNoneMoveNobody) {
  WorldPlayer& tam = player(500, 30, 30);
  game(OutPacket(PacketCode::POSITION).AddUInt32(500).AddFloat(kNan).AddFloat(30).AddFloat(kNan));
  game(OutPacket(PacketCode::WALK).AddUInt32(500).AddUInt8(1).AddFloat(31).AddFloat(INFINITY));
  game(OutPacket(PacketCode::WALK).AddUInt32(500).AddUInt8(2).AddInt32(1).AddFloat(kNan).AddFloat(30));
  frames(5);
  EXPECT_EQ(tam.Position(), (Vec3{30, 0, 30}));
  EXPECT_FALSE(tam.IsTranslated || tam.IsMove);
  for (f32 speed : {kNan, -3.f}) {
    game(OutPacket(PacketCode::VIEWPORT_MOVEMENT_SPEED).AddUInt32(500).AddFloat(speed));
    game("WALK u32 500 u8 1 f32 33 30");
    frames(5);
    EXPECT_EQ(tam.Position(), (Vec3{30, 0, 30})) << speed;
  }
  game("VIEWPORT_MOVEMENT_SPEED u32 500 f32 100");
  frames(5);
  EXPECT_EQ(tam.Position(), (Vec3{33, 0, 30}));
  me().SetMovementSpeed(5), me().FindPath({52.5f, 0, 50.5f}, {});
  game(OutPacket(PacketCode::POSITION).AddUInt32(myIndex()).AddFloat(kNan).AddFloat(50).AddFloat(0));
  frames(120);
  EXPECT_EQ(me().Position(), (Vec3{52.5f, 0, 50.5f}));
}

TEST_F(UnitsTest, ANumberThatNamesSomebodyElseNowBringsTheNewOne) {
  monster(7, 52, 50);
  VM::SetTarget(7);
  player(7, 30, 30);
  EXPECT_TRUE(VM::FindPlayer(7));
  EXPECT_FALSE(VM::FindCreature(7));
  EXPECT_EQ(VM::Target(), VM::kNone);
  EXPECT_EQ(monster(7, 52, 50).Position(), (Vec3{52, 0, 50}));
}

TEST_F(UnitsTest, EachHasAPlateOfItsOwn) {
  monster(7, 52, 50);
  VM::RemoveUnit(7);
  frames(1);
  WorldPlayer &tam = player(500, 30, 30), &other = player(501, 31, 30);
  ASSERT_TRUE(tam._name3D && other._name3D);
  EXPECT_FALSE(tam._name3D == other._name3D);
  WorldCreature& hare = monster(8, 52, 50);
  EXPECT_FALSE(hasBar(tam));
  EXPECT_TRUE(hasBar(hare));
  auto& v = the<VM>();
  v.UpdateHPDisplayStatus(1);
  EXPECT_FALSE(hasBar(hare));
  game("PARTY_UPDATE_INFO u8 1 0 u32 500 str Tam u8 1");
  v.UpdateHPDisplayStatus(0);
  EXPECT_TRUE(hasBar(tam) && hasBar(hare));

  tam.SetCurrentDialog("hello");
  EXPECT_TRUE(tam._name3D->DialogBox->active());
  v.UpdateDialogStatus(false);
  EXPECT_FALSE(tam._name3D->DialogBox->active());
  tam.SetName("");
  EXPECT_FALSE(tam._name3D);
}

TEST_F(UnitsTest, GuildsAndTeamsStandBelowTheName) {
  int told = 0;
  kPlayerGuildChange->OnEventRaised.on(&owner, [&] { ++told; });
  WorldPlayer &tam = player(500, 30, 30), &other = player(501, 31, 30);
  tam.GuildID = other.GuildAllianceID = 5;
  me().GuildAllianceID = 5;
  GuildInfo eels{5, "Eels", true, {}, {}};
  VM::SetGuildInfo(eels);
  EXPECT_EQ(tam._name3D->GuildText->text, "<Eels>");
  EXPECT_NE(other._name3D->GuildText->text, "<Eels>");
  EXPECT_EQ(tam._name3D->GuildText->color, Color());
  other.SetGuildInfo(&eels);
  EXPECT_NE(other._name3D->GuildText->color, Color()) << "of the same alliance";
  other.SetPVPMark(true);
  other.SetPVPMarkColor({1, 0, 0, 1});
  EXPECT_EQ(other._name3D->GuildText->color, (Color{1, 0, 0, 1}));
  game(str("GUILD_VIEWPORT u32 ", myIndex(), " u8 0 u32 5 u8 2 0 str \"\" u32 0"));
  EXPECT_NE(tam._name3D->GuildText->color, Color()) << "of the guild that is ours now";

  me().GuildID = 5;
  VM::ClearGuildInfo(5);
  EXPECT_EQ(tam.GuildID + me().GuildID, 0u);
  EXPECT_EQ(tam.GuildRanking, 255);
  EXPECT_EQ(told, 2);

  for (auto& [color, shown] : {std::pair{"#FF0000", Color{1, 0, 0, 1}}, std::pair{"no", Color{1, 1, 1, 1}}}) {
    OutPacket p(PacketCode::TOURNAMENT_TEAM_VIEWPORT);
    game(p.AddUInt32(500).AddString("Red").AddString(color).AddArray(Bytes(64)));
    EXPECT_EQ(tam._name3D->GuildText->text, "<Red>");
    EXPECT_EQ(tam._name3D->GuildText->color, shown) << color;
  }
  game("DIE u32 500 0");
  player(500, 30, 30);
  EXPECT_EQ(tam._name3D->GuildText->text, "<Red>") << "whoever has fallen fights on";
}

TEST_F(UnitsTest, WhoIsNotShownHasASoulInstead) {
  WorldPlayer& tam = player(500, 30, 30);
  frames(5);
  EXPECT_FALSE(tam.InitialSoul->active());
  EXPECT_TRUE(tam.RootBone && !(tam.RootBone == tam.InitialSoul));
  tam.SetVisibleStatus(false);
  EXPECT_TRUE(tam.InitialSoul->active());
  EXPECT_EQ(tam.RootBone, tam.InitialSoul);
  EXPECT_FALSE(tam._animator);
}

TEST_F(UnitsTest, GearCanBeHiddenOnOthers) {
  constexpr u16 kHelm = 7 * 512 + 1;
  WorldPlayer& tam = player(500, 30, 30);
  for (WorldPlayer* p : {&tam, &me()}) p->CreateEquipment({EquipmentType::HELM, kHelm});
  frames(5);
  auto& v = the<VM>();
  for (auto& [status, own, others] : {std::tuple{1, true, false}, {2, false, false}, {0, true, true}}) {
    v.HandleEquipmentDisplay(status);
    frames(5);
    EXPECT_EQ(me().GetEquipment(EquipmentType::HELM) != nullptr, own) << status;
    EXPECT_EQ(tam.GetEquipment(EquipmentType::HELM) != nullptr, others) << status;
    EXPECT_TRUE(me().GetAttachment(WorldUnit::Base, EquipmentType::HELM) || own) << status;
    EXPECT_EQ(tam.GetEquipmentID(EquipmentType::HELM), kHelm);
  }
}

TEST_F(UnitsTest, WhoComesBeforeTheMapIsNamedAsItSays) {
  for (auto& [map, named] : {std::pair{18, false}, {0, true}}) {
    game(str("WARP u16 ", map, " f32 50.5 50.5 90 i64 7 u16 ", map));
    WorldPlayer& tam = player(500, 52, 50);
    arrive();
    EXPECT_EQ(bool(tam._name3D), named) << map;
  }
}

TEST_F(UnitsTest, ANewNameStandsOverTheHeadAtOnce) {
  game("CHANGE_NAME u8 0 str Wren u8 1 str #FF0000 \"\"");
  EXPECT_EQ(the<UserManager>().Name, "Wren");
  ASSERT_TRUE(me()._name3D);
  EXPECT_EQ(me()._name3D->NameText->text, "Wren");
  EXPECT_EQ(me().GetNameColor().second, (Color{1, 0, 0, 1}));
  game("CHANGE_NAME u8 2");
  EXPECT_EQ(me().Name, "Wren");
}
}  // namespace
