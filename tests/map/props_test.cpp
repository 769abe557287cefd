#include "app/gameplay_settings.h"
#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "map/doors.h"
#include "map/map_environment.h"
#include "map/map_mood.h"
#include "map/map_sound.h"
#include "map/roofs.h"
#include "map/world_manager.h"
#include "tests/bundles.h"
#include "tests/paths.h"
#include "tests/units/fixture.h"

namespace {
struct PropTest : ClientTest {
  Thing owner;
  template <class T>
  T& make(const std::function<void(T&)>& wire = {}, Vec3 at = {}) {  // wired before any hook runs
    auto* o = object();
    o->setActive(false);
    o->setPosition(at);
    T* t = o->add<T>();
    if (wire) wire(*t);
    o->setActive(true);
    return *t;
  }
  void stand(f32 x, f32 z) { the<WorldManager>().OnUpdateCoordinate.raise(x, z); }
  void standOnMap(f32 x, f32 z) { kMapPosition->RaiseEvent({x, z}); }
  static std::unique_ptr<Mesh> triangle(Vec3 a, Vec3 b) {  // whose box they are the corners of
    MeshData m{.vertices = {{.position = a}, {.position = b}, {.position = {b.x, a.y, a.z}}}, .indices = {0, 1, 2}};
    m.measure();
    return Mesh::of(std::move(m));
  }
  f32 yaw(const Component& c) { return eulerOf(c.object->localRotation()).y; }
};

TEST_F(PropTest, ADoorSwingsOpenAndShutAsItStands) {
  int sounds = 0;
  kMapClip->OnEventRaised.on(&owner, [&](Ref<AudioClip>, bool) { ++sounds; });
  for (auto [closed, open] : {std::pair(0.f, -90.f), {270.f, -90.f}, {45.f, 90.f}, {180.f, 90.f}}) {
    auto& door = make<AI_SimpleDoor>({}, {10, 5, 10});
    door.object->setLocalRotation(euler(closed, 0, 0));  // as props get their place
    sounds = 0;
    stand(13.1f, 10);
    EXPECT_EQ(door.CurrentAction(), AI_SimpleDoor::Action::Closed);
    stand(13, 10);
    stand(20, 10);  // it opens wholly before it shuts
    EXPECT_EQ(door.CurrentAction(), AI_SimpleDoor::Action::Opening);
    frames(300);
    EXPECT_EQ(door.CurrentAction(), AI_SimpleDoor::Action::Opened);
    EXPECT_NEAR(yaw(door), open, 0.1f) << closed;
    stand(20, 10);
    frames(300);
    EXPECT_EQ(door.CurrentAction(), AI_SimpleDoor::Action::Closed);
    EXPECT_NEAR(std::cos((yaw(door) - closed) * kDegrees), 1, 1e-4f);
    EXPECT_EQ(sounds, 1);
    destroy(door.object);
  }
}

TEST_F(PropTest, ASlidingDoorOpensNearItsCorners) {
  auto mesh = triangle({-6, 0, 0}, {6, 2, 0});
  auto& door = make<AI_GateDoor>([&](AI_GateDoor& d) {
    auto* leaf = object("leaf", d.object);
    leaf->add<MeshRenderer>()->mesh = mesh.get();
    leaf->setLocalPosition({0, 1, 0});
    d.ToMove = leaf;
  });
  f32 speed = door._speed;
  auto at = [&] { return door.ToMove->localPosition(); };
  stand(0, 4.5f);
  frames(1, 1);
  EXPECT_EQ(at(), (Vec3{0, 1, 0})) << "the middle is far from both corners";
  stand(-7, 2);
  frames(1, 0.2);
  EXPECT_NEAR(at().x, -0.2f * speed, 1e-4f);
  frames(1, 5);
  EXPECT_EQ(at(), (Vec3{-door._translateX, 1, 0}));
  stand(30, 0);
  frames(1, 5);
  EXPECT_EQ(at(), (Vec3{0, 1, 0}));
}

TEST_F(PropTest, RoofsHideWhileOneStandsBelowAnyOfThem) {
  auto mesh = triangle({0, 3, 0}, {4, 3, 4});
  std::vector<bool> inside;
  kMapInsideRoof->OnEventRaised.on(&owner, [&](bool in) { inside.push_back(in); });
  make<MapRoofManager>();
  auto roof = [&](Vec3 at) {
    return make<AI_Roof>([&](AI_Roof& r) { r.object->add<MeshRenderer>()->mesh = mesh.get(); }, at)._renderer;
  };
  auto a = roof({}), b = roof({3, 0, 0});
  frames(1);
  standOnMap(-1, 2);
  EXPECT_TRUE(a->isEnabled() && b->isEnabled());
  standOnMap(0, 4);  // the border counts
  standOnMap(3.5f, 2);
  standOnMap(6, 2);  // out of one, still below the other
  EXPECT_FALSE(a->isEnabled() || b->isEnabled());
  EXPECT_FALSE(roof({20, 0, 0})->isEnabled()) << "one that comes into view meanwhile";
  standOnMap(7.5f, 2);
  EXPECT_TRUE(a->isEnabled() && b->isEnabled());
  EXPECT_EQ(inside, (std::vector<bool>{false, false, true, false}));
}

// ---- what one hears and what is in the air ------------------------------------------------------------------------
struct MoodTest : PropTest {
  MoodTest() {
    Wave silence(4800);
    Bytes ogg = writeSound(silence, 1, 48000, 0.1f);
    sv sound(reinterpret_cast<const char*>(ogg.data()), ogg.size());
    std::vector<TestEntry> all{{"snow", EntryType::Template, "<o/>"}};
    for (const char* name : {"Music/Blades", "Music/Lamplight", "Music/Field", "BattleVictory", "wind", "wild", "stream", "fire"})
      all.push_back({name, EntryType::Sound, std::string(sound)});
    openContents(makeBundle(all), true);
    AddMapMood(*map,
               "map 1 Music/Blades\nambience fire\n"
               "map 2 Music/Field // the one\nambience wind\nambience wild outside\n"
               "area stream 10 10 20 20\narea fire 15 10 30 20\nair snow\n",
               2);
  }
  using Wave = std::vector<f32>;
  SceneObject* map = object("map");
  MapSoundManager& sound() { return *map->inside<MapSoundManager>(); }
  std::string heard() {
    auto name = [](const Ref<AudioSource>& s) { return s->isPlaying() ? s->clip->name : "-"; };
    return str(name(sound()._backgroundAudioSource), " ", name(sound()._ambience[0].Source), " ",
               name(sound()._ambience[1].Source), " ", name(sound()._areaAudioSource));
  }
};

TEST_F(MoodTest, SoundsFollowThePlayer) {
  EXPECT_EQ(heard(), "Music/Field wind - -");
  kMapSafeZone->RaiseEvent(false);
  EXPECT_EQ(heard(), "Music/Field wind wild -");
  standOnMap(20, 20);
  EXPECT_EQ(heard(), "Music/Field wind wild stream") << "the first area counts";
  standOnMap(21, 20);
  EXPECT_EQ(heard(), "Music/Field wind wild fire");
  sound().PlayBackground(1, true);
  kMapInsideRoof->RaiseEvent(true);
  EXPECT_EQ(heard(), "Music/Lamplight - - fire");
  sound().PlayBackground(0, true);
  EXPECT_EQ(heard(), "Music/Lamplight - - fire") << "the usual music waits outside";
  kMapSafeZone->RaiseEvent(true);
  kMapInsideRoof->RaiseEvent(false);
  EXPECT_EQ(heard(), "Music/Field wind - fire");
  sound().PlayBackground(77, true);
  EXPECT_EQ(heard(), "- wind - fire");
}

TEST_F(MoodTest, TheAirFollowsThePlayerAndStaysOutside) {
  SceneObject* snow = map->find("snow");
  ASSERT_TRUE(snow);
  frames(1);
  standOnMap(1, 1);
  EXPECT_TRUE(snow->active());
  kMapInsideRoof->RaiseEvent(true);
  standOnMap(50, 60);
  EXPECT_FALSE(snow->active());
  EXPECT_EQ(snow->position(), (Vec3{50, 0, 60}));
  auto& setting = the<GameplaySettingsEvents>().OnMapEnvironmentState;
  setting.raise(false);
  kMapInsideRoof->RaiseEvent(false);
  EXPECT_FALSE(snow->active());
  setting.raise(true);
  EXPECT_TRUE(snow->active());
}

TEST_F(WorldTest, EveryMapHasItsMusicAndItsAir) {
  auto content = std::filesystem::path(kBundles) / "content";
  for (const char* name : {"sound", "world"}) AssetManager::AddAssetBundle(name, Bundle::open(content / name));
  std::string wrong, table = AssetManager::LoadTextAsset("world", "", "maps");
  setLogSink([&](Log level, sv text) {
    if (level == Log::Error) wrong += text;
  });
  for (auto& file : std::filesystem::directory_iterator(content)) {
    i32 number;
    if (!file.path().filename().string().starts_with("world") || !parse(file.path().filename().string().substr(5), number))
      continue;
    auto* map = object();
    AddMapMood(*map, table, number);
    auto* sound = map->inside<MapSoundManager>();
    EXPECT_EQ(sound->_background.size(), 4u) << number;
    EXPECT_FALSE(sound->_ambience.empty()) << number;
    EXPECT_FALSE(map->inside<MapEnvironmentManager>()->_templates.empty()) << number;
    destroy(map);
  }
  setLogSink({});
  EXPECT_EQ(wrong, "");
}
}  // namespace
