// On a map without a scene: its picture, what the server says of it, and the windows that show it.
#pragma once
#include "assets/asset_manager.h"
#include "character/user_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "map/world_manager.h"
#include "tests/bundles.h"
#include "tests/units/fixture.h"
#include "ui/window.h"
#include "ui/world_events.h"
#include "units/world_creature.h"

struct PlaceTest : WorldTest {
  PlaceTest() {
    AssetManager::AddAssetBundle("world", makeBundle({}, {"MiniMap_1", "MiniMap_3"}));
    the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
    canvas->add<Rect>();
    canvas->add<Canvas>();
    the<WorldManager>().Init();
    enter(0);
  }
  void enter(u16 world) {
    auto& user = the<UserManager>();
    the<WorldEvents>().OnChangeMap.raise(world);
    user.World = user.WorldName = world;
    WorldManager::StartLoading();
    frames(10);
    ASSERT_EQ(WorldManager::World(), world);
  }
  SceneObject& show(sv name) {
    SceneObject* o = Template::find(name)->make(canvas);
    frames(2);
    return *o;
  }
  static std::string text(const SceneObject& in, sv name) { return in.find(name)->get<Text>()->text; }
  WorldCreature& creature(u32 id, Vec3 at) {
    auto* c = object("creature")->add<WorldCreature>();
    c->ID = id;
    c->Type = WorldObjectType::Creature;
    c->object->setPosition(at);
    return *c;
  }
  SceneObject* canvas = object("canvas");
};
