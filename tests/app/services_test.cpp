// Settings and the small services of the world's scene, with the content as it is shipped.
#include "app/channels.h"
#include "app/feature_manager.h"
#include "app/live_setting_flag.h"
#include "app/player_events.h"
#include "app/store.h"
#include "assets/app_helper.h"
#include "client/start.h"
#include "data/settings.h"
#include "engine/audio/mixer.h"
#include "engine/platform/input.h"
#include "engine/platform/loop.h"
#include "engine/render/camera.h"
#include "engine/template/template.h"
#include "engine/ui/control.h"
#include "net/channels.h"
#include "net/network_manager.h"
#include "net/packet.h"
#include "net/packet_receiver.h"
#include "tests/bundles.h"
#include "tests/fixture.h"
#include "tests/paths.h"
#include "ui/popup.h"

#include <gmock/gmock.h>

namespace {
struct ServicesTest : testing::Test {
  TemporaryFolder home;
  Client client{shipped(home.path)};
  static Environment shipped(const std::filesystem::path& home) {
    setenv("BUNDLES", kBundles, 1);
    return {.configFolder = home};
  }
  ServicesTest() {
    openBuiltIn();
    loadData();
    show("scene-update");  // leaves what lives through all scenes
    show("scene-gameplay");
  }
  void frames(int n, f64 seconds = 0.05) {
    while (n--) the<Frame>().run(seconds);
  }
  void show(const char* scene) {
    the<Scenes>().load(scene);
    frames(3);
  }
  static SceneObject* find(sv name, SceneObject* in = the<Scenes>().current()) {
    if (in->name == name) return in;
    for (auto* o : in->children())
      if (auto* found = find(name, o)) return found;
    return nullptr;
  }
  static std::string text(sv name) { return find(name)->get<Text>()->shown(); }
  static void receive(const OutPacket& p) {
    InPacket arrived(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(arrived);
  }
  template <class Control>
  static Control* control(i32 caption) {  // of the settings window: other words may say the same
    for (auto* t : the<Scenes>().all<Text>(true))
      if (t->textId == caption)
        if (auto* found = t->object->parent()->inside<Control>(true)) return found;
    return nullptr;
  }
  static f32 level(sv name) { return the<AudioMixer>().level(name).value(); }
};

TEST_F(ServicesTest, SettingsAreFeltAtOnceAndKept) {
  auto& effects = the<Cameras>().effects;
  auto& frameRate = the<Loop>().framesPerSecond;
  EXPECT_FLOAT_EQ(effects.liftGammaGain.gamma.x, -0.1f);
  EXPECT_EQ(frameRate, 30);
  f32 half = (level("Music Volume") - 40) / 2;
  find("openSettings")->get<Button>()->onClick.raise();
  frames(1);
  control<Toggle>(200015)->set(true);
  control<Slider>(200017)->set(0.375f);
  control<Slider>(200013)->set(3);
  control<Slider>(200014)->set(0);
  control<Toggle>(200052)->set(true);  // the page with the sound
  frames(1);
  control<Slider>(200039)->set(0.5f);
  auto felt = [&] {
    EXPECT_TRUE(effects.bloom.active);
    EXPECT_FLOAT_EQ(effects.liftGammaGain.gamma.w, -0.62f) << "halves go to the even neighbour";
    EXPECT_EQ(frameRate, 60);
    EXPECT_FLOAT_EQ(the<Cameras>().resolution, 0.75f) << "a desktop's pixels are larger than those the shares are meant for";
    EXPECT_FLOAT_EQ(level("Music Volume"), half);
    EXPECT_EQ(SettingsManager::GetInt(SettingId::MusicVolume, -1), 50);
  };
  felt();
  find("music")->get<Button>()->onClick.raise();  // in the sound menu
  control<Toggle>(200051)->set(true);
  frames(1);
  control<Toggle>(200052)->set(true);
  frames(1);
  EXPECT_EQ(control<Slider>(200039)->value, 0);
  find("music")->get<Button>()->onClick.raise();
  show("scene-gameplay");
  felt();
  EXPECT_TRUE(control<Toggle>(200015)->isOn);
  EXPECT_FLOAT_EQ(control<Slider>(200017)->value, 0.38f);
  EXPECT_EQ(control<Slider>(200013)->value, 3);
}

// Each write waits for the disk.
TEST_F(ServicesTest, ADragOverASliderIsWrittenOnceItIsLetGo) {
  the<Pointers>();
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
  find("openSettings")->get<Button>()->onClick.raise();
  frames(1);
  control<Toggle>(200052)->set(true);
  frames(10);
  auto* volume = control<Slider>(200039);
  Vec2 corners[4];
  Rect::of(volume->object)->corners(corners);
  const auto file = home.path / "preferences";
  auto written = std::filesystem::last_write_time(file);
  i32 writes = 0;
  auto point = [&](f32 part, bool down) {
    the<Input>().movePointer(the<Canvases>().toPixels(corners[0] + (corners[2] - corners[0]) * Vec2{part, 0.5f}));
    the<Input>().setButton(0, down);
    frames(1);
    the<Input>().endFrame();
    const auto now = std::filesystem::last_write_time(file);
    if (std::exchange(written, now) != now) ++writes;
  };
  point(0.9f, true);
  for (f32 part = 0.8f; part > 0.15f; part -= 0.05f) point(part, true);
  EXPECT_NEAR(SettingsManager::GetInt(SettingId::MusicVolume), 15, 6) << "felt at once";
  EXPECT_EQ(writes, 0);
  point(0.2f, false);
  EXPECT_EQ(writes, 1);
  const i32 chosen = SettingsManager::GetInt(SettingId::MusicVolume);
  Client next({.configFolder = home.path});  // while this one could still crash
  EXPECT_EQ(SettingsManager::GetInt(SettingId::MusicVolume), chosen);
}

TEST_F(ServicesTest, TheVignetteShowsOneThingAtATime) {
  auto& v = the<Cameras>().effects.vignette;
  auto& power = the<PlayerEvents>().OnUpdatePower;
  auto blind = [](bool on) { the<PlayerEvents>().OnBlind.raise(on); };
  power.raise(1, 5);
  EXPECT_FALSE(v.active) << "not the hit points";
  power.raise(0, 20);
  EXPECT_TRUE(v.active);
  blind(true);
  EXPECT_EQ(v.color.r, 1);
  blind(false);
  EXPECT_TRUE(v.active);
  power.raise(0, 20.1f);
  power.raise(0, 10);  // within the same breath
  for (f32 expected : {0.35f, 0.5f, 0.35f, 0.2f}) {
    frames(5, 0.1);
    EXPECT_NEAR(v.smoothness, expected, 0.031f);
  }
  power.raise(0, 50);
  EXPECT_FALSE(v.active);
  blind(true);
  power.raise(0, 10);
  EXPECT_EQ(v.color.r, 0);
  power.raise(0, 50);
  EXPECT_TRUE(v.active) << "still blind";
  show("scene-gameplay");
  EXPECT_FALSE(v.active);
}

TEST_F(ServicesTest, TheBatterySaverTakesTheWorldsPlace) {
  openContents(makeBundle({{"watched", EntryType::Template,
                            R"xml(<o><Camera layers="6"/><BatterySaverCameraController _camera="."/></o>)xml"}}),
               true);
  auto* lens = Template::find("watched")->make(the<Scenes>().current())->get<Camera>();

  auto& me = the<PlayerEvents>();
  me.OnUpdatePower.raise(0, 62.5f);
  me.OnUpdatePower.raise(1, 3);
  me.OnUpdateExperience.raise(50, 200);
  me.OnUpdateCurrency.raise(7183, 1200);
  me.OnUpdateCurrency.raise(7184, 7);
  me.OnUpdateInventory.raise(4, 64);
  auto* saver = find("saver");
  auto* hud = find("saveBattery");
  auto shown = [&] {
    return std::tuple(saver->get<Canvas>()->isEnabled(), hud->above<Canvas>()->isEnabled(), lens->layers, level("Master Volume"));
  };
  const std::tuple normal{false, true, 6u, 0.f}, asleep{true, false, 0u, -80.f};
  EXPECT_EQ(shown(), normal);
  find("saveBattery")->get<Button>()->onClick.raise();
  EXPECT_EQ(shown(), asleep);
  EXPECT_THAT(text("hpText"), testing::EndsWith(": 62.5%"));
  EXPECT_THAT(text("expText"), testing::EndsWith(": 25%"));
  EXPECT_THAT(saver->find("zenText")->get<Text>()->shown(), testing::EndsWith(": 1200"));
  EXPECT_THAT(text("inventoryText"), testing::EndsWith(": 4/64"));
  EXPECT_EQ(text("time").size(), 5u);
  me.OnUpdateExperience.raise(50, 0);
  EXPECT_EQ(text("expText"), "");

  receive(OutPacket(PacketCode::AFK_MODE).AddBool(false));
  EXPECT_EQ(shown(), normal) << "no black screen stays behind";
  receive(OutPacket(PacketCode::AFK_MODE).AddBool(true));
  EXPECT_EQ(shown(), std::tuple(true, true, 6u, -80.f)) << "the server shows the summary only";
  EXPECT_TRUE(the<Cameras>().covered) << "nobody draws what lies below it";
  kBatterySaver->RaiseEvent(true);
  kDisconnected->RaiseEvent();
  EXPECT_EQ(shown(), normal);
  EXPECT_FALSE(the<Cameras>().covered);

  bool answered = false;
  UIPopUpManager::Show({.TypePopUp = PopUpData::FULL, .Content = "Pay?", .OnAccept = [&] { answered = true; }});
  frames(1);
  kBatterySaver->RaiseEvent(true);
  the<Input>().setKey(Key::Return, true);
  frames(1);
  EXPECT_EQ(shown(), normal) << "a key wakes";
  EXPECT_FALSE(answered) << "and does nothing else";
  the<Input>().setKey(Key::Return, false);

  kBatterySaver->RaiseEvent(true);
  show("scene-character-select");
  EXPECT_EQ(level("Master Volume"), 0.f) << "the server has sent the player back to the characters";
}

TEST_F(ServicesTest, FeaturesThatAreOffDisappear) {
  auto element = [](FeatureId id, bool self = true) {
    auto* o = new SceneObject("element");
    o->setParent(the<Scenes>().current());
    o->setActive(false);
    auto* e = o->add<FeatureElement>();
    auto* part = new SceneObject("part");
    part->setParent(the<Scenes>().current());
    e->_feature = id, e->_selfDestroy = self, e->_objects = {part};
    o->setActive(true);
    return std::pair(Ref(o), Ref(part));
  };
  auto ranking = element(FeatureId::Ranking), achievements = element(FeatureId::Achievements, false),
       fyrl = element(FeatureId::Fyrl);
  receive(OutPacket(PacketCode::FEATURE_MANAGER).AddInt32(5).AddInt32(2).AddInt32(5));
  frames(1);
  EXPECT_FALSE(ranking.first || ranking.second || achievements.second);
  EXPECT_TRUE(achievements.first && fyrl.first && fyrl.second);
  auto late = element(FeatureId::Ranking);
  frames(1);
  EXPECT_FALSE(late.first);
  EXPECT_TRUE(FeatureManager::IsFeatureDisabled(5));
  receive(OutPacket(PacketCode::FEATURE_MANAGER));
  EXPECT_FALSE(FeatureManager::IsFeatureDisabled(5));
  auto again = element(FeatureId::Ranking);
  frames(1);
  EXPECT_TRUE(again.first);
}

TEST_F(ServicesTest, TheCornerShowsRatePingAndTheServersClock) {
  receive(OutPacket(PacketCode::SERVER_TIME).AddUInt8(23).AddUInt8(59).AddUInt8(59));
  receive(OutPacket(PacketCode::SERVER_TIME).AddUInt8(24).AddUInt8(0).AddUInt8(0));  // no time
  receive(OutPacket(PacketCode::SERVER_TYPE).AddUInt8(1));
  NetworkManager::Get().Ping = 0.3f;
  frames(20);
  EXPECT_EQ(text("cornerFPS"), "20 · 150 ms · 00:00 - T");
  receive(OutPacket(PacketCode::SERVER_TYPE).AddUInt8(3));
  NetworkManager::Get().Ping = 0.7f;
  frames(10, 0.1);
  EXPECT_THAT(text("cornerFPS"), testing::EndsWith(" · 250 ms · 00:00 "));
  the<Clock>().wall += 75;  // the program stood still
  frames(10, 0.1);
  EXPECT_THAT(text("cornerFPS"), testing::EndsWith(" · 250 ms · 00:01 "));
}

TEST_F(ServicesTest, TheStoreIsAskedForAReviewWhenTheServerSaysSo) {
  std::string calls;
  auto answer = [&](char name, std::string error) {
    return [&calls, name, error] {
      calls += name;
      auto a = std::make_shared<StoreAnswer>();
      a->error = error, a->done = true;
      return a;
    };
  };
  the<ReviewStore>() = {answer('r', ""), answer('l', "")};
  receive(OutPacket(PacketCode::APP_RATE).AddUInt8(1));
  frames(2);
  EXPECT_EQ(calls, "rl");
  the<ReviewStore>().request = answer('r', "busy");
  kRateApp->RaiseEvent();
  frames(2);
  EXPECT_EQ(calls, "rlr");
}

TEST_F(ServicesTest, ChatFlagsAreKeptOnTheDevice) {
  using F = LiveSettingFlag;
  F::UpdateFlag(F::CHAT_PARTY_FLAG | F::CHAT_SYSTEM_FLAG, true);
  F::UpdateFlag(F::CHAT_SYSTEM_FLAG, false);
  EXPECT_EQ(F().Flag, 8u);
  EXPECT_TRUE(F::IsChatFlag(3));
  EXPECT_FALSE(F::IsChatFlag(5) || F::IsChatFlag(6));
  AppHelper::UpdateStringKey("LiveSetting", "much", true);
  EXPECT_EQ(F().Flag, 0u);
}
}  // namespace
