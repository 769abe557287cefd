#include "character/character_manager.h"
#include "combat/attack_manager.h"
#include "combat/auto_attack.h"
#include "combat/auto_attack_proc.h"
#include "data/settings.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/control.h"
#include "map/walk_effect.h"
#include "net/network_manager.h"
#include "realm/realm.h"
#include "tests/units/in_world.h"
#include "units/channels.h"
#include "units/controls.h"
#include "units/loot_manager.h"

namespace {
struct Step {
  i64 stamp;
  i32 serial;
  u8 kind;
  f32 x = 0, z = 0;
  bool operator==(const Step&) const = default;
};
std::ostream& operator<<(std::ostream& o, const Step& s) {
  return o << "#" << s.serial << " kind " << i32(s.kind) << " to " << s.x << ", " << s.z << " stamp " << s.stamp;
}

struct WalkingTest : InWorldTest {
  WalkingTest() {
    enter(0, 10.5f, 10.5f);
    me().SetMovementSpeed(5);
  }
  std::vector<Step> walked() {  // since the last call
    settle();
    std::vector<Step> all;
    for (Bytes& b : received(PacketCode::WALK)) {
      InPacket p(u16(PacketCode::WALK), b);
      Step s{p.GetInt64(), p.GetInt32(), 0};
      EXPECT_EQ(p.GetUInt32(), myIndex());
      EXPECT_EQ(p.GetFloat(), 5);
      s.kind = p.GetUInt8();
      if (s.kind == 1) {
        EXPECT_EQ(p.GetInt32(), 1);
        s.x = p.GetFloat(), s.z = p.GetFloat();
      }
      p.GetInt64();
      EXPECT_TRUE(p.IsEmpty());
      all.push_back(s);
    }
    forgetReceived();
    return all;
  }
  void step(int n = 1) {  // with the hands' input
    while (n--) frames(1), the<Input>().endFrame();
  }
  static bool stands(const WorldUnit& u, Vec3 at) { return distance(u.Position(), at) < 0.001f; }
  void look() {  // at the ground around (15, 10), with hands
    the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
    object("hands")->add<MoveController>();
    auto* eye = object("eye");
    eye->setPosition({15, 14, 0});
    eye->lookAt({15, 0, 10});
    eye->add<Camera>();
    kTerrainClick->OnEventRaised.on(&owner, [&](Vec3 p) { taps.push_back(p); });
  }
  static Vec2 pixelOf(f32 x, f32 z, f32 high = 0) {
    const Vec3 pixel = the<Cameras>().main()->pixelOf({x, high, z});
    return {pixel.x, pixel.y};
  }
  void press(Vec2 pixel, int held = 3) {
    the<Input>().movePointer(pixel);
    the<Input>().setButton(0, true);
    step(held);
    the<Input>().setButton(0, false);
    step();
  }
  std::vector<Vec3> taps;
  void tap(f32 x, f32 z) { kTerrainClick->RaiseEvent({x, 0, z}); }
  void push(Vec2 way) { me().HandleJoystickStart(way, true); }
};

TEST_F(WalkingTest, ATappedWayIsToldStepByStep) {
  tap(10.9f, 10.1f);  // the tile one stands on
  EXPECT_EQ(walked(), std::vector<Step>{});
  EXPECT_EQ(WalkEffect::GetDistance(me().Position()), 0.7f);
  tap(13.2f, 12.7f);
  EXPECT_NEAR(WalkEffect::GetDistance(me().Position()), 3.483f, 0.01f);
  frames(120);
  EXPECT_EQ(walked(), (std::vector<Step>{{7, 1, 1, 11.5f, 11.5f}, {7, 2, 1, 12.5f, 12.5f}, {7, 3, 1, 13.5f, 12.5f}, {7, 4, 0}}));
  EXPECT_TRUE(stands(me(), {13.5f, 0, 12.5f}));
  EXPECT_FALSE(me().IsMove);
}

TEST_F(WalkingTest, WhoeverIsPushedBehindAWallGoesRoundIt) {
  const Vec3 goal{18.5f, 0, 10.5f};
  for (f32 z = 6; z <= 15; ++z) WorldManager::UpdateAttribute(22, z, TileType::NotWalk, true);
  Vec2 told;
  the<WorldManager>().OnUpdateCoordinate.on(&owner, [&](f32 x, f32 z) { told = {x, z}; });
  the<PlayerIntent>().Begin({.what = Intent::Walk, .place = goal});
  frames(3);
  for (i32 times = 0; times < 2; ++times) game(str("POSITION u32 ", myIndex(), " f32 26.5 10.5 0"));
  while (me().IsTranslated) frames(1);
  EXPECT_EQ(told, (Vec2{26.5f, 10.5f})) << "ground, roofs and safe zone are asked for where he was";
  for (int i = 0; i < 1000 && !me().IsSameCoordinate(goal); ++i) {
    frames(1);
    ASSERT_TRUE(WorldManager::IsWalkZone(me().Position().x, me().Position().z, 0));
  }
  EXPECT_TRUE(me().IsSameCoordinate(goal));
}

TEST_F(WalkingTest, WhoeverIsPushedBackWalksOnUntilItIsInVain) {
  auto push = [this, times = 0]() mutable {  // as a server reckons it, each time a little elsewhere
    game(str("POSITION u32 ", myIndex(), " f32 ", 10.3f + 0.1f * f32(++times % 5), " 10.5 0"));
    while (me().IsTranslated) frames(1);
  };
  auto& friendly = monster(7, 60.5f, 10.5f, 4);
  for (const Intent& intent : {Intent{.what = Intent::Walk, .place = {60.5f, 0, 10.5f}},
                               {.what = Intent::Talk, .index = 7, .goal = friendly.object, .reach = 1}}) {
    the<PlayerIntent>().Begin(intent);
    for (i32 times = 0; times < 2; ++times) frames(360), push();
    frames(3);
    EXPECT_TRUE(me().IsMove) << "a blow pushes, too, and another one may long after it";
    walked();
    the<PlayerIntent>().Begin({.what = Intent::Walk, .place = {10.5f, 0, 20.5f}});
    the<PlayerIntent>().Begin(intent);
    i32 pushes = 0;
    for (frames(3); me().IsMove && pushes < 100; frames(3), ++pushes) push();
    EXPECT_GT(pushes, 5) << "steps that were on their way are refused together";
    EXPECT_LT(pushes, 100) << "no server is asked for the same step for ever";
    EXPECT_EQ(std::ranges::count(walked(), 0, &Step::kind), 1) << "a push is not answered";
  }
}

TEST_F(WalkingTest, StepsThatWereOnTheirWayAreRefusedTogether) {
  NetworkManager::Get().Ping = 0.95f;
  tap(30.5f, 10.5f);
  for (i32 refused = 0; refused < 5; ++refused) {  // the last one was sent when the first answer came, and is a frame late
    frames(15);
    game(str("POSITION u32 ", myIndex(), " f32 10.5 10.5 0"));
  }
  frames(20);
  EXPECT_TRUE(me().IsMove);
}

TEST_F(WalkingTest, APushOfNextToNothingHoldsNobody) {
  game(str("POSITION u32 ", myIndex(), " f32 10.500001 10.5 0"));
  frames(30);
  tap(14.5f, 10.5f);
  frames(120);
  EXPECT_TRUE(stands(me(), {14.5f, 0, 10.5f}));
}

TEST_F(WalkingTest, WhoeverIsPushedBehindAWallSteersThroughItNoMore) {
  for (i32 z = 6; z <= 15; ++z) WorldManager::UpdateAttribute(9, z, TileType::NotWalk, true);
  for (i32 i = 0; i < 60; ++i) {
    if (i == 20) game(str("POSITION u32 ", myIndex(), " f32 8.5 10.5 0"));
    me().HandleJoystickStart({1, 0}, false);
    frames(1);
  }
  EXPECT_LT(me().Position().x, 9);
}

TEST_F(WalkingTest, AWayTakesWhatItsLengthTakes) {
  std::vector<f32> told;
  the<WorldManager>().OnUpdateCoordinate.on(&owner, [&](f32 x, f32) { told.push_back(std::round(x * 100) / 100); });
  for (f64 rate : {60., 20., 4.}) {
    me().UpdatePosition(10.5f, 10.5f, 0, ObjectBase::kPlace);
    walked(), told.clear();
    tap(30.5f, 10.5f);
    frames(i32(2 * rate), 1 / rate);
    EXPECT_NEAR(me().Position().x, 20.5f, 0.01f) << rate << " pictures a second";
    frames(i32(3 * rate), 1 / rate);
    EXPECT_FALSE(me().IsMove);
    std::vector<f32> steps, all(20);
    for (auto& s : walked())
      if (s.kind == 1) steps.push_back(s.x);
    std::iota(all.begin(), all.end(), 11.5f);
    EXPECT_EQ(steps, all) << rate;
    EXPECT_EQ(told.front(), 10.5f);
    EXPECT_EQ(std::vector(told.begin() + 1, told.end()), all) << rate;
  }
}

TEST_F(WalkingTest, APressedButtonLeadsOnAndOn) {
  look();
  auto& in = the<Input>();
  in.movePointer(pixelOf(15.5f, 10.5f));
  step(20);
  in.setButton(0, true);
  step(3);
  ASSERT_EQ(taps.size(), 1u);
  EXPECT_LT(distance(taps[0], Vec3{15.5f, 0, 10.5f}), 0.05f);
  me().SetMovementSpeed(0);  // five tiles from the mark: each 0.7 seconds
  step(120);
  EXPECT_EQ(taps.size(), 3u);
  in.setButton(0, false);

  Vec3 here = me().Position();
  monster(30, here.x + 1, here.z);
  in.setButton(1, true);
  step(60);
  EXPECT_EQ(ViewportManager::Target(), 30u);
  EXPECT_GT(sent(PacketCode::ATTACK), 0u);
  EXPECT_EQ(taps.size(), 3u);
}

TEST_F(WalkingTest, NoTapIsTooShort) {
  look();
  auto& in = the<Input>();
  in.movePointer({640, 360});
  auto pass = [&](int n, f64 rate) {
    while (n--) frames(1, 1 / rate), in.endFrame();
  };
  pass(60, 60);
  for (bool finger : {false, true})
    for (f64 rate : {30., 60., 144.}) {
      taps.clear();
      for (int i = 0; i < 20; ++i) {
        finger ? in.touch(1, {640, 360}, true) : in.setButton(0, true);
        pass(1 + i % 2, rate);
        finger ? in.touch(1, {640, 360}, false) : in.setButton(0, false);
        pass(int(rate) + i, rate);
      }
      EXPECT_EQ(taps.size(), 20u) << rate << (finger ? " frames, fingers" : " frames, a mouse");
    }
  SettingsManager::UpdateSetting(SettingId::ZoomEnabled, true);
  for (i64 finger : {1, 2}) in.touch(finger, {640, 360}, true);
  pass(60, 60);
  EXPECT_EQ(taps.size(), 20u) << "two fingers are the camera's";
}

TEST_F(WalkingTest, EachNewPressCountsAtOnce) {
  look();
  me().SetMovementSpeed(0);
  step(60);
  press(pixelOf(18.5f, 10.5f));
  press(pixelOf(14.5f, 13.5f));
  ASSERT_EQ(taps.size(), 2u);
  EXPECT_NEAR(taps[1].x, 14.5f, 0.1f);
  the<Input>().setButton(0, true);
  step(30);
  EXPECT_EQ(taps.size(), 3u) << "and the pause begins anew";
}

TEST_F(WalkingTest, APressCountsWhereItBegan) {
  look();
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  auto* window = object("window", canvas);
  window->add<Rect>()->setSize({1280, 1440});  // the left half
  window->add<Image>();
  step(60);
  auto& in = the<Input>();
  const Vec2 inside{300, 360}, ground{900, 360};
  in.movePointer(inside);
  in.setButton(0, true), step(3);
  in.movePointer(ground), step(60);
  in.setButton(0, false), step(3);
  EXPECT_EQ(taps.size(), 0u) << "slipped off a window";

  in.touch(1, inside, true), step(3);
  in.touch(2, ground, true), step(3);
  EXPECT_EQ(taps.size(), 1u) << "a finger rests on the interface";
  in.touch(2, ground, false), step(60);
  EXPECT_EQ(taps.size(), 1u);
  in.touch(3, ground, true), step(3);
  in.touch(4, ground + Vec2{200, 0}, true), step(3);
  EXPECT_EQ(taps.size(), 2u) << "the first on the ground leads";
}

TEST_F(WalkingTest, NothingCountsFromAPinchUntilAllFingersAreGone) {
  look();
  SettingsManager::UpdateSetting(SettingId::ZoomEnabled, true);
  WorldCreature& npc = monster(30, 15.5f, 10.5f, 4);
  step(60);
  auto& in = the<Input>();
  const Vec2 resting = pixelOf(15.5f, 10.5f, 0.5f), moving = pixelOf(18.5f, 10.5f);
  in.touch(1, moving, true), step(2);
  in.touch(2, resting, true), step(2);
  taps.clear();
  EXPECT_FALSE(me().IsMove) << "the first finger was not meant to lead anywhere";
  in.touch(1, moving + Vec2{90, 0}, true), step(2);
  in.touch(1, moving, false), step(60);
  in.touch(2, resting, false), step(3);
  EXPECT_EQ(taps.size(), 0u);
  EXPECT_NE(ViewportManager::Target(), npc.ID) << "nor is who lies below a finger clicked";
  in.touch(3, moving, true), step(2);
  EXPECT_EQ(taps.size(), 1u);
}

TEST_F(WalkingTest, AClickOnAFoeEndsWithBlows) {
  look();
  WorldCreature& hare = monster(30, 17.5f, 10.5f);
  step(60);
  for (int held : {1, 40}) {
    me().UpdatePosition(10.5f, 10.5f, 0, ObjectBase::kPlace);
    walked();
    the<Input>().movePointer(pixelOf(17.5f, 10.5f, 0.5f));
    the<Input>().setButton(0, true), step(held);
    the<Input>().movePointer(pixelOf(14.5f, 5.5f));  // the camera has moved on
    step(held);
    the<Input>().setButton(0, false), step(600);
    EXPECT_EQ(taps.size(), 0u) << held;
    EXPECT_GT(sent(PacketCode::ATTACK), 2u) << held;
    EXPECT_NEAR(me().Position().x, 16.5f, 1) << held;
  }
  press(pixelOf(13.5f, 10.5f)), step(300);
  walked();
  step(300);
  EXPECT_EQ(sent(PacketCode::ATTACK), 0u) << "until something else is asked for";
  game(str("DIE u32 ", hare.ID, " 0"));
  press(pixelOf(17.5f, 10.5f, 0.5f)), step(200);
  EXPECT_EQ(sent(PacketCode::ATTACK), 0u);
}

TEST_F(WalkingTest, AClickMeansTheSameWheneverItComes) {
  look();
  auto& hunt = the<AutoAttack>();
  the<LootManager>().Init(), hunt.Init();
  hunt.LootFlag = 0;  // what is taken, was clicked
  testAnswers(PacketCode::ATTACK);
  constexpr u32 kBeside = 30, kFoe = 31, kPerson = 32, kFind = 33;
  constexpr u16 kRooted = BuffID::Rooted;
  struct Goal {
    const char* name;
    Vec3 at;
    u32 index;
    std::optional<PacketCode> asks;  // none: he only stands there
  };
  struct When {
    const char* name;
    std::function<void()> before, after = [] {};  // the click
    bool counts = true;
  };
  auto strike = [] { EXPECT_TRUE(the<AttackManager>().ProcessAttack(kBeside, false)); };
  auto travel = [&] { game("WARP u16 3 f32 10.5 10.5 0 i64 8 u16 3"), arrive(); };
  auto& isAway = the<CharacterManager>().IsTeleporting;
  const When times[] = {
      {"standing", [] {}},
      {"walking", [&] { tap(10.5f, 5.5f); }},
      {"on the way to somebody else", [] { AutoAttackProc::Fight(*ViewportManager::FindUnit(kBeside)); }},
      {"in a blow", strike},
      {"rooted", [&] { me().AddBuff(kRooted, false); }, [&] { me().RemoveBuff(kRooted); }},
      {"hunting", [&] { hunt.StartStopAutoAttack(true); }},
      {"stepping through light", [&] { isAway = true; }, [&] { step(20), isAway = false; }},
      {"dead", [&] { game(str("DIE u32 ", myIndex(), " 0")); },
       [&] { game("RESPAWN u16 0 f32 10.5 10.5 0 i64 8 u16 0"), arrive(); }, false},
      {"before a journey", [] {}, travel, false},
      {"in a blow before a journey", strike, travel, false},
  };
  for (auto& goal : {Goal{"ground", {18.5f, 0, 6.5f}, 0, {}}, Goal{"find", {15.5f, 0.3f, 10.5f}, kFind, PacketCode::ITEM_LOOT},
                     Goal{"person", {15.5f, 0.5f, 13.5f}, kPerson, PacketCode::NPC_TALK},
                     Goal{"foe", {17.5f, 0.5f, 10.5f}, kFoe, PacketCode::ATTACK}})
    for (auto& when : times) {
      SCOPED_TRACE(str(goal.name, ", ", when.name));
      pass(5);  // the link lives
      game("WARP u16 0 f32 10.5 10.5 0 i64 7 u16 0"), arrive();
      me().LoadModel();
      monster(kBeside, 11.5f, 10.5f), monster(kFoe, 17.5f, 10.5f), monster(kPerson, 15.5f, 13.5f, 4);
      game(str("VIEWPORT_ITEM u32 ", kFind, " f32 15.5 10.5 u8 0 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0"));
      step(60);
      when.before();
      step(10);
      forgetReceived();
      press(pixelOf(goal.at.x, goal.at.z, goal.at.y));
      when.after();
      bool isDone = false;
      for (int i = 0; i < 400; ++i) step(), isDone |= !goal.asks && me().IsSameCoordinate(goal.at);
      for (Bytes& b : goal.asks ? asked(*goal.asks) : std::vector<Bytes>()) {
        InPacket p(u16(*goal.asks), b);
        if (goal.asks == PacketCode::ATTACK) p.Skip(4);  // who
        isDone |= p.GetUInt32() == goal.index;
      }
      EXPECT_EQ(isDone, when.counts);
      if (!when.counts) EXPECT_TRUE(stands(me(), {10.5f, 0, 10.5f}));
      hunt.StartStopAutoAttack(false);
      game("ITEM_LOOT u8 1");
    }
}

TEST_F(WalkingTest, WhoeverIsTouchedAgainIsAskedAndNotRunPast) {
  look();
  WorldPlayer& tam = player(40, 13.5f, 10.5f);
  step(60);
  press(pixelOf(13.5f, 10.5f, 1)), step(300);
  EXPECT_EQ(ViewportManager::Target(), tam.ID);
  EXPECT_GT(taps.size(), 0u);
  taps.clear();
  press(pixelOf(13.5f, 10.5f, 1));
  EXPECT_EQ(taps.size(), 0u);
}

TEST_F(WalkingTest, WhoSteersMayBeginOnAnybody) {
  look();
  player(40, 13.5f, 10.5f);
  ViewportManager::SetTarget(40);  // touched again, he would be asked
  monster(30, 17.5f, 10.5f, 4);    // somebody to talk to, behind a wall
  for (i32 z = 8; z <= 13; ++z) WorldManager::UpdateAttribute(15.5f, f32(z), TileType::NotWalk, true);
  step(60);
  for (f32 x : {13.5f, 17.5f}) {
    SCOPED_TRACE(x);
    taps.clear();
    the<Input>().movePointer(pixelOf(x, 10.5f, 0.5f));
    the<Input>().setButton(0, true);
    step(50);
    EXPECT_EQ(taps.size(), 0u);
    the<Input>().movePointer(pixelOf(12.5f, 12.5f));
    step(50);
    EXPECT_GT(taps.size(), 0u);
    the<Input>().setButton(0, false);
    step();
    EXPECT_EQ(sent(PacketCode::NPC_TALK), 0u);
  }
}

TEST_F(WalkingTest, AFoeBehindAWallIsWalkedTo) {
  look();
  WorldCreature& hare = monster(30, 17.5f, 10.5f);
  for (i32 z = 8; z <= 13; ++z) WorldManager::UpdateAttribute(14.5f, f32(z), TileType::NotWalk, true);
  step(60);
  press(pixelOf(17.5f, 10.5f, 0.5f));
  EXPECT_TRUE(me().IsMove);
  step(600);
  EXPECT_LE(WorldData::DistanceFloor(me().Position(), hare.Position()), 1);
  EXPECT_GT(sent(PacketCode::ATTACK), 1u);
}

TEST_F(WalkingTest, WhoStandsBehindAStallIsWalkedToAndTalkedTo) {
  look();
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, true);
  auto* canvas = object("canvas");
  canvas->add<Rect>(), canvas->add<Canvas>();
  Ref<Joystick> joystick = Template::find("stick")->make(canvas)->inside<Joystick>(true);
  ASSERT_TRUE(joystick);
  auto* controller = object("stick");
  controller->add<StickController>();
  monster(30, 17.5f, 10.5f, 4);
  ASSERT_EQ(ViewportManager::FindUnit(30)->Type, WorldObjectType::NPC);
  for (i32 z = 8; z <= 13; ++z) WorldManager::UpdateAttribute(14.5f, f32(z), TileType::NotWalk, true);
  auto& in = the<Input>();
  const Vec2 away{200, 0};
  auto finger = [&](i64 id, Vec2 at, bool down) { in.touch(id, at, down), step(4); };
  struct Hand {
    const char* name;
    bool hasStick;
    std::function<void(Vec2 him)> touches;
    size_t talks = 1;
  };
  const Hand hands[] = {
      {"a mouse", false, [&](Vec2 him) { press(him); }},
      {"a finger", true, [&](Vec2 him) { finger(1, him, true), finger(1, him, false); }},
      {"a finger, twice", true,
       [&](Vec2 him) {
         for (bool down : {true, false, true, false}) finger(1, him, down);
       }},
      {"a finger that wanders off", true,
       [&](Vec2 him) { finger(1, him, true), finger(1, him + away, true), finger(1, him + away, false); }, 0},
      {"a finger beside the thumb that steers", true,
       [&](Vec2 him) {
         const Vec2 thumb{100, 100};
         finger(2, thumb, true), finger(2, thumb + Vec2{0, -40}, true);
         finger(1, him, true), finger(1, him, false);
         EXPECT_TRUE(StickController::IsMoving());
         finger(2, thumb, false);
       },
       0},
  };
  for (auto& hand : hands) {
    SCOPED_TRACE(hand.name);
    controller->get<StickController>()->_joystick = hand.hasStick ? joystick : Ref<Joystick>();
    me().UpdatePosition(10.5f, 10.5f, 0, ObjectBase::kPlace);
    step(60);
    forgetReceived(), taps.clear();
    hand.touches(pixelOf(17.5f, 10.5f, 0.5f));
    EXPECT_EQ(taps.size(), 0u);
    step(600);
    EXPECT_EQ(asked(PacketCode::NPC_TALK).size(), hand.talks);
  }
}

TEST_F(WalkingTest, TheStickStandsWhereTheThumbComesDown) {
  the<Canvases>().setDisplay({2400, 1080}, {{0, 0}, {2400, 1080}}, true);
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  auto* stick = Template::find("stick")->make(canvas)->inside<Joystick>(true);
  frames(2);
  auto& in = the<Input>();
  in.movePointer({150, 200});
  in.setButton(0, true);
  step();
  EXPECT_EQ(stick->Direction(), (Vec2{}));
  in.movePointer({150, 246});
  step();
  EXPECT_NEAR(stick->Direction().y, 0.5f, 0.01f);
  in.movePointer({900, 200});
  step();
  EXPECT_EQ(stick->Direction(), (Vec2{1, 0}));
  in.setButton(0, false);
  step();
  EXPECT_EQ(stick->Direction(), (Vec2{}));

  in.touch(1, {150, 200}, true), step();
  in.touch(1, {150, 292}, true), step();
  in.touch(2, {250, 200}, true), step();
  in.touch(2, {300, 200}, true), step();
  EXPECT_EQ(stick->Direction(), (Vec2{0, 1})) << "it belongs to the finger that came first";
  in.touch(2, {300, 200}, false), step();
  EXPECT_EQ(stick->Direction(), (Vec2{0, 1}));
  in.touch(1, {150, 292}, false), step();
  EXPECT_EQ(stick->Direction(), (Vec2{}));

  in.touch(3, {150, 200}, true), in.touch(3, {150, 246}, true), step(2);
  EXPECT_NEAR(stick->Direction().y, 0.5f, 0.01f) << "it slid within one frame";
}

TEST_F(WalkingTest, ANewTapWaitsForTheStepUnderWay) {
  tap(10.5f, 20.5f);
  frames(3);
  tap(20.5f, 10.5f);
  EXPECT_EQ(me().MovementTarget, (Vec3{10.5f, 0, 11.5f}));
  frames(30);
  auto steps = walked();
  ASSERT_GE(steps.size(), 2u);
  EXPECT_EQ(steps[1].x, 11.5f);
}

TEST_F(WalkingTest, TheStickLeadsOneStepAheadInEachFrame) {
  object("stick")->add<StickController>();
  Vec3 told;  // to the map, and to whoever shows where one is
  the<WorldManager>().OnUpdateCoordinate.on(&owner, [&](f32 x, f32 z) { told = {x, 0, z}; });
  auto up = [&](int held) {
    me().UpdatePosition(10.5f, 10.5f, 0, ObjectBase::kPlace);
    the<Input>().setKey(Key::Up, true);
    frames(held);
    EXPECT_TRUE(me().IsMove);
    the<Input>().setKey(Key::Up, false);
    frames(1);
    EXPECT_FALSE(me().IsMove);
    EXPECT_EQ(told, me().Position());
    return walked();
  };
  auto steps = up(1);
  ASSERT_EQ(steps.size(), 2u);
  EXPECT_NEAR(steps[0].x, 10.5f - std::sqrt(0.5f), 0.001f) << "up on the screen is askew on the map";
  EXPECT_NEAR(steps[0].z, 10.5f + std::sqrt(0.5f), 0.001f);
  EXPECT_EQ(steps[1], (Step{7, 2, 0}));
  EXPECT_EQ(up(3).size(), 4u);
  WorldManager::UpdateAttribute(9.5f, 11.5f, TileType::NotWalk, true);
  steps = up(1);
  ASSERT_EQ(steps.size(), 2u);
  EXPECT_NEAR(steps[0].x, 10.5f - std::sqrt(0.5f), 0.001f) << "along the corner";
  EXPECT_EQ(steps[0].z, 10.5f);
  WorldManager::UpdateAttribute(9.5f, 10.5f, TileType::NotWalk, true);
  WorldManager::UpdateAttribute(10.5f, 11.5f, TileType::NotWalk, true);
  EXPECT_EQ(up(3), (std::vector<Step>{{7, 9, 0}})) << "a wall";
  WorldManager::UpdateAttribute(10.5f, 10.5f, TileType::NotWalk, true);
  EXPECT_EQ(up(1).size(), 2u) << "who stands where nobody can may leave";
}

TEST_F(WalkingTest, NobodyIsSteeredThroughAFence) {
  for (i32 z = 0; z < 20; ++z) WorldManager::UpdateAttribute(14.5f, f32(z) + 0.5f, TileType::NotWalk, true);
  WorldManager::UpdateAttribute(13.5f, 12.5f, TileType::NotWalk, true);  // a corner
  for (Vec2 way : {Vec2{1, -1}, {1, 0}, {0, -1}})
    for (Vec2 from : {Vec2{13.95f, 8.5f}, {13.6f, 8.5f}, {13.3f, 11.9f}, {12.9f, 11.6f}}) {
      me().UpdatePosition(from.x, from.y, 0, ObjectBase::kPlace);
      for (i32 i = 0; i < 40; ++i) push(way), frames(1);
      EXPECT_LT(me().Position().x, 14) << way.x << " " << way.y << " from " << from.x << " " << from.y;
    }
}

TEST_F(WalkingTest, ArrowKeysBelongToWhoeverTypes) {
  object("stick")->add<StickController>();
  auto* o = object("field");
  o->setActive(false);
  o->add<Rect>();
  auto* field = o->add<InputField>();
  field->label = object("label", o)->add<Text>();
  o->setActive(true);
  the<Input>().setKey(Key::Up, true);
  step();
  EXPECT_TRUE(me().IsMove);
  field->focus();
  step();
  EXPECT_FALSE(me().IsMove);
}

TEST_F(WalkingTest, SomeThingsHoldOneStill) {
  std::vector<std::pair<std::string, std::function<void(bool)>>> holds{
      {"a root", [&](bool on) { on ? void(me().m_Buff[61]) : void(me().m_Buff.erase(61)); }},
      {"a teleport", [&](bool on) { the<CharacterManager>().IsTeleporting = on; }},
      {"death", [&](bool on) { me().IsLive = !on; }},
      {"an attack", [&](bool on) { me()._isLoopAnimation = !on; }}};
  for (auto& [name, hold] : holds) {
    hold(true);
    tap(20, 20);
    push({1, 0});
    EXPECT_FALSE(me().IsMove) << name;
    hold(false);
  }
  EXPECT_EQ(walked(), std::vector<Step>{});
  tap(15.5f, 10.5f);
  frames(6);
  me().m_Buff[61];
  frames(1);
  Vec3 at = me().Position();
  frames(30);
  EXPECT_EQ(me().Position(), at) << "rooted on the way";
  EXPECT_TRUE(me().IsMove);
  me().m_Buff.clear();
  frames(120);
  EXPECT_TRUE(stands(me(), {15.5f, 0, 10.5f})) << "and goes on";
}

TEST_F(WalkingTest, WithoutALinkThePlayerStaysWhereTheServerHasHim) {
  object("reconnect")->add<Reconnect>();
  tap(30.5f, 10.5f);
  frames(30);
  EXPECT_TRUE(me().IsMove);
  for (auto& peer : std::vector(realm.peers)) peer->close();
  ASSERT_TRUE(until([] { return !NetworkManager::Get().IsConnected(); }));
  const Vec3 at = me().Position();
  for (int i = 0; i < 30; ++i) frames(1), push({1, 0});
  tap(10.5f, 20.5f);
  frames(30);
  EXPECT_EQ(me().Position(), at);
  EXPECT_FALSE(me().IsMove);
}

TEST_F(WalkingTest, WhoIsTakenElsewhereTakesNoStepFromWhereHeWas) {
  for (int world : {0, 2}) {  // on this map, and to another one
    push({1, 0});
    frames(3);
    walked();
    game(str("WARP u16 ", world, " f32 60.5 70.5 0 i64 9 u16 ", world));
    for (int i = 0; i < 30; ++i) push({1, 0}), frames(1);
    for (auto& s : walked())
      if (s.kind == 1) EXPECT_GT(s.x, 60) << "the server would put him back there";
    EXPECT_GT(me().Position().x, 60);
  }
}

TEST_F(WalkingTest, ALogoutIsAskedForOnceAndNoClickLeadsAwayMeanwhile) {
  look();
  testAnswers(PacketCode::LOGOUT);
  auto& user = the<UserManager>();
  step(60);
  for (i32 press : {1, 2}) user.AskForLogout(u8(press));
  EXPECT_EQ(asked(PacketCode::LOGOUT), std::vector<Bytes>{{1}});
  press(pixelOf(18.5f, 10.5f));
  EXPECT_FALSE(me().IsMove);
  for (auto& peer : std::vector(realm.peers)) peer->close();
  ASSERT_TRUE(until([] { return !NetworkManager::Get().IsConnected(); }));
  EXPECT_FALSE(user.IsLogout());
  user.AskForLogout(1);
  EXPECT_FALSE(user.IsLogout()) << "nobody would answer";
}

TEST_F(WalkingTest, WhoIsNotLetGoWalksOn) {
  look();
  testAnswers(PacketCode::LOGOUT);
  auto& user = the<UserManager>();
  step(60);
  user.AskForLogout(1);
  game("LOGOUT u8 1 2");  // neither gone nor about to
  EXPECT_FALSE(user.IsLogout());
  user.AskForLogout(1);
  EXPECT_TRUE(user.IsLogout());
  pass(4);  // without a word
  press(pixelOf(18.5f, 10.5f));
  EXPECT_TRUE(me().IsMove);
  user.AskForLogout(1);
  EXPECT_EQ(asked(PacketCode::LOGOUT).size(), 3u);
}

TEST_F(WalkingTest, TheAttackButtonEndsAWalk) {
  tap(15.5f, 10.5f);
  frames(6);
  the<AttackManager>().ButtonsHeld = 1;
  frames(1);
  EXPECT_FALSE(me().IsMove);
  tap(10.5f, 1.5f);
  EXPECT_FALSE(me().IsMove);
  frames(60);
  EXPECT_NEAR(me().LootAtDirection, 180, 15);
}

TEST_F(WalkingTest, TheServerStopsOneAndLeadsOne) {
  tap(20.5f, 10.5f);
  frames(3);
  game(str("WALK u32 ", myIndex(), " u8 1 f32 1 1"));
  EXPECT_EQ(me().MovementTarget, (Vec3{11.5f, 0, 10.5f})) << "the own way is the client's";
  game(str("WALK u32 ", myIndex(), " u8 0")), game(str("POSITION u32 ", myIndex(), " f32 10.5 10.5 0"));
  frames(60);
  EXPECT_EQ(walked(), (std::vector<Step>{{7, 1, 1, 11.5f, 10.5f}, {7, 2, 0}}));

  for (size_t told : {1, 2}) {
    game("AUTOMATIC_MOVE u8 0 f32 12.5 10.5");
    frames(120);
    EXPECT_TRUE(stands(me(), {12.5f, 0, 10.5f}));
    EXPECT_EQ(sent(PacketCode::AUTOMATIC_MOVE), told) << "he has arrived, or was there";
  }
  game("AUTOMATIC_MOVE u8 0 f32 20.5 10.5");
  frames(6);
  tap(12.5f, 14.5f);
  frames(240);
  EXPECT_TRUE(stands(me(), {12.5f, 0, 14.5f})) << "the player's hands come first";
  EXPECT_EQ(sent(PacketCode::AUTOMATIC_MOVE), 2u);
}

TEST_F(WalkingTest, OthersWalkAsTheServerTells) {
  WorldPlayer& tam = player(500, 30, 30);
  tam.SetMovementSpeed(100);
  struct Case {
    const char *packet, *why;
    Vec3 end;
  };
  for (auto& c :
       {Case{"WALK u32 500 u8 1 f32 33 30", "a point", {33, 0, 30}},
        Case{"WALK u32 500 u8 2 i32 2 f32 33 33 36 33", "a way", {36, 0, 33}},
        Case{"WALK u32 500 u8 2 i32 1000000 f32 30 30", "a way shorter than it says", {30, 0, 30}},
        Case{"WALK u32 500 u8 2 i32 0", "no way", {30, 0, 30}}, Case{"WALK u32 500 u8 77 f32 1 1", "nonsense", {30, 0, 30}},
        Case{"WALK u32 501 u8 1 f32 1 1", "nobody", {30, 0, 30}}}) {
    game(c.packet);
    frames(30);
    EXPECT_TRUE(stands(tam, c.end)) << c.why;
    EXPECT_FALSE(tam.IsMove) << c.why;
  }
  game("WALK u32 500 u8 2 i32 2 f32 33 30 40 40");
  game("WALK u32 500 u8 1 f32 31 30");
  frames(30);
  EXPECT_TRUE(stands(tam, {31, 0, 30})) << "the older way has ended";
  EXPECT_EQ(walked(), std::vector<Step>{});
}

TEST_F(WalkingTest, OthersWalkOnWhileThePlayerComesBackToLife) {
  WorldPlayer& tam = player(500, 30, 30);
  game("WALK u32 500 u8 1 f32 36 30");
  frames(10);
  game(str("DIE u32 ", myIndex(), " 0"));
  game("RESPAWN u16 0 f32 12.5 10.5 0 i64 8 u16 0"), arrive();
  frames(120);
  EXPECT_TRUE(stands(tam, {36, 0, 30}));
}

TEST_F(WalkingTest, WhoIsHitOnTheWayWalksOn) {
  WorldPlayer& tam = player(500, 30, 30);
  WorldCreature& hare = monster(501, 30, 35);
  for (WorldUnit* u : {static_cast<WorldUnit*>(&tam), static_cast<WorldUnit*>(&hare)})
    for (bool seen : {true, false}) {  // also while its model is not there
      u->SetVisibleStatus(seen);
      u->SetMovementSpeed(5);
      u->UpdatePosition(30, u->Position().z, 0, ObjectBase::kPlace);
      frames(5);
      game(str("WALK u32 ", u->ID, " u8 1 f32 33 ", u->Position().z));
      frames(5);
      u->PlayInterrupt();
      frames(60);
      EXPECT_NEAR(u->Position().x, 33, 0.01f) << u->ID << seen;
      EXPECT_TRUE(u->_isIdle) << u->ID << seen;
      u->PlayInterrupt();
      EXPECT_FALSE(u->_isIdle);
      frames(300);
      EXPECT_TRUE(u->_isIdle) << u->ID << seen << ": a flinch ends";
    }
}

TEST_F(WalkingTest, WhoCannotStepKeepsTheWay) {
  tap(15.5f, 10.5f);
  frames(1);
  me().m_Buff[61];
  me().UpdatePosition(11.5f, 10.5f, 0, ObjectBase::kPlace);  // there, and the next step could not be told
  frames(5);
  me().m_Buff.clear();
  frames(120);
  std::vector<f32> steps;
  for (auto& s : walked())
    if (s.kind == 1) steps.push_back(s.x);
  EXPECT_EQ(steps, (std::vector<f32>{11.5f, 12.5f, 13.5f, 14.5f, 15.5f}));
}

TEST_F(WalkingTest, AUnitIsMovedSmoothlyWhateverTheDistance) {
  WorldPlayer& tam = player(500, 30, 30);
  for (const char* to : {"40 30", "40.5 30"}) {
    game(str("POSITION u32 500 f32 ", to, " 90"));
    EXPECT_TRUE(tam.IsTranslated);
    frames(6);
    EXPECT_TRUE(tam.IsTranslated);
    frames(9);
    EXPECT_FALSE(tam.IsTranslated) << to;
  }
  EXPECT_EQ(tam.Position(), (Vec3{40.5f, 0, 30}));
  tam.object->setPosition({40.4f, 3, 30});  // the ground fell below it
  game("POSITION u32 500 f32 40.5 30 90");
  frames(15);
  EXPECT_EQ(tam.Position(), (Vec3{40.5f, 0, 30}));
  game("DIE u32 500 0");
  game("POSITION u32 500 f32 1 1 0");
  frames(30);
  EXPECT_EQ(tam.Position(), (Vec3{40.5f, 0, 30})) << "the dead stay";
}
}  // namespace
