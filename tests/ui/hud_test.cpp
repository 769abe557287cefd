// The HUD table: whatever the shape of the display, no piece covers another.
#include "client/start.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/template/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "tests/fixture.h"
#include "tests/paths.h"
#include "ui/buttons.h"
#include "ui/hud_room.h"
#include "ui/player_question.h"
#include "ui/tooltip.h"
#include "ui/window.h"

namespace {
bool isRound(const Rect& r) { return r.pivot == Vec2{0.5f, 0.5f}; }  // the fighting buttons
bool overlap(const Rect& a, const Rect& b) {
  auto on = [](const Rect& r) {
    Vec2 c[4];
    r.corners(c);
    return Box2{c[0], c[2]};
  };
  Box2 x = on(a), y = on(b);
  if (isRound(a) && isRound(b)) return distance(x.center(), y.center()) < (x.size().x + y.size().x) / 2;
  return x.min.x < y.max.x && y.min.x < x.max.x && x.min.y < y.max.y && y.min.y < x.max.y;
}

TEST_F(ClientTest, HudPiecesKeepApart) {
  setenv("BUNDLES", kBundles, 1);
  openBuiltIn();
  for (bool phone : {true, false})
    for (Vec2 size : {Vec2{1920, 1080}, {2400, 1080}, {1920, 1200}, {1440, 1080}}) {
      the<Canvases>().setDisplay(size, {{0, 0}, size}, phone);
      auto* canvas = object("canvas");
      canvas->add<Rect>();
      canvas->add<Canvas>();
      Template::find("hud-map")->make(canvas);
      frames(1);
      std::vector<Rect*> all;
      for (auto* o : canvas->children()[0]->children()) all.push_back(Rect::of(o));
      EXPECT_GT(all.size(), 20u);
      for (auto* a : all)
        for (auto* b : all)
          if (a < b && overlap(*a, *b))
            ADD_FAILURE() << a->place << " and " << b->place << " at " << size.x << " x " << size.y << (phone ? ", phone" : "");
      destroy(canvas);
    }
}

TEST_F(ClientTest, WhatIsAskedOfAPlayerBehindTheChatLiesOverIt) {
  setenv("BUNDLES", kBundles, 1);
  openBuiltIn();
  the<Scenes>().load("scene-gameplay");
  frames(3);
  auto *scene = the<Scenes>().current(), *menu = scene->find("target-option")->find("menu");
  auto middleOf = [](SceneObject& o) { return Rect::of(&o)->toCanvas() * Rect::of(&o)->box().center(); };
  const Vec2 player = middleOf(*scene->find("uiChat")->find("list"));
  menu->setActive(true);
  MyUtil::UpdatePositionAndPivot(the<Canvases>().toPixels(player), *Rect::of(menu), *Rect::of(menu->parent()));
  frames(2);
  auto* touched = the<Pointers>().hit(mix(player, middleOf(*menu), 0.1f));
  EXPECT_TRUE(touched && touched->isUnder(menu));
}

// Three of them, on the smallest canvas of each device.
TEST_F(ClientTest, OtherPlayersAskWhereNoWindowHasItsMainButtonAndBesideOnesOwnLife) {
  setenv("BUNDLES", kBundles, 1);
  for (bool phone : {true, false}) {
    Client device;
    openBuiltIn();
    setLogLevel(Log(int(Log::Error) + 1));  // many miss the scene around them
    const Vec2 size = phone ? Vec2{1920, 1080} : Vec2{2560, 1440};
    the<Canvases>().setDisplay(size, {{0, 0}, size}, phone);
    auto canvas = [] {
      auto* made = new SceneObject("canvas");
      made->setParent(the<Scenes>().current());
      made->add<Rect>();
      made->add<Canvas>();
      return made;
    };
    auto* hud = canvas();
    std::vector<Rect*> questions;
    for (i32 i = 0; i < 3; ++i) questions.push_back(Rect::of(Template::find("player-question")->make(hud)));
    auto* life = Rect::of(Template::find("player-frame")->make(hud));
    the<Frame>().run(0.1);
    for (auto* q : questions) {
      EXPECT_FALSE(overlap(*q, *life)) << (phone ? "phone" : "desktop");
      for (auto* other : questions) EXPECT_TRUE(q == other || !overlap(*q, *other));
    }

    std::vector<Template*> all;
    std::set<const Template*> frames;  // that others begin with
    for (auto& name : the<Templates>().names())
      if (Template* t = Template::find(name); t && t->root) all.push_back(t), frames.insert(t->base);
    size_t found = 0;
    for (auto* t : all) {
      if (frames.contains(t) || !t->root->get<UIWindow>() || t->root->get<PlayerQuestion>()) continue;
      auto* below = canvas();
      t->make(below)->get<UIWindow>()->Show();
      the<Frame>().run(0.1);
      std::vector<UIBusy*> mains;  // which every main button has
      below->all(mains);
      for (auto* b : mains) {
        ++found;
        for (auto* q : questions)
          EXPECT_FALSE(overlap(*Rect::of(b->object), *q)) << b->object->path() << (phone ? ", phone" : "");
      }
      destroy(below);
    }
    setLogLevel(Log::Warning);
    EXPECT_GT(found, 40u);
  }
}

TEST_F(ClientTest, WhatIsSaidInTheWorldMovesBetweenTheColumnsOfTheHud) {
  setenv("BUNDLES", kBundles, 1);
  openBuiltIn();
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);
  auto after = [](f32 x, f32 y) {  // where the left edge of a box of 400 comes to stand
    Box2 box{{x, y}, {x + 400, y + 80}};
    return x + HudRoom::aside(box);
  };
  EXPECT_EQ(after(1000, 300), 1000);
  EXPECT_EQ(after(100, 300), 590) << "beside the chat";
  EXPECT_EQ(after(-200, 700), 0) << "nothing stands there but the edge";
  EXPECT_EQ(after(2300, 1300), 2560 - 370 - 400) << "beside the map";
}

TEST_F(ClientTest, ALabelOfTheWorldIsHiddenBelowWhateverIsDrawn) {
  the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, false);  // 2560 x 1440 units
  auto* view = object("camera");
  view->add<Camera>()->orthographic = true;  // 10 high: 144 units of the canvas in one of the world
  view->setPosition({0, 0, -10});
  auto* canvas = object("canvas");
  canvas->add<Rect>();
  canvas->add<Canvas>();
  auto* piece = new SceneObject("piece");
  piece->setParent(canvas);
  Rect* place = piece->add<Rect>();
  place->setAnchor({{0, 0}, {0, 0}});
  auto* ground = piece->add<Image>();
  ground->hits = false;  // it takes no pointers, and covers all the same
  auto* label = object("label");
  label->add<BelowHud>();
  auto* paper = label->add<SpriteRenderer>();
  paper->size = {1, 0.5f};
  struct Case {
    const char* what;
    Vec2 middle, size;
    f32 alpha;
    bool seen;
  };
  const Case cases[] = {{"far away", {300, 300}, {200, 200}, 1, true},
                        {"on it", {1280, 720}, {2400, 30}, 0.7f, false},
                        {"at its edge", {1100, 720}, {240, 30}, 1, false},
                        {"can't be seen", {1280, 720}, {200, 200}, 0, true},
                        {"a veil", {1280, 720}, {2560, 1440}, 0.6f, true}};
  for (auto& c : cases) {
    place->setAt(c.middle);
    place->setPivot({0.5f, 0.5f});
    place->setSize(c.size);
    ground->setAlpha(c.alpha);
    frames(20);
    EXPECT_EQ(paper->enabled, c.seen) << c.what;
  }
}

TEST_F(ClientTest, AButtonThatComesOrGoesLeavesTheOthersWhereTheyAre) {
  auto* row = object("row");
  row->add<Rect>()->setSize({480, 80});
  std::vector<SceneObject*> all(4);
  for (auto& o : all) o = new SceneObject("button"), o->setParent(row), o->add<Rect>()->setSize({80, 80});
  row->add<KeepPlaces>();
  auto shown = [&](std::vector<bool> which) {  // where each stands then; -1: it is not there
    for (size_t i = 0; i < all.size(); ++i) all[i]->setActive(which[i]);
    frames(1);
    std::vector<i32> at;
    for (auto* o : all) at.push_back(o->active() ? i32(Rect::of(o)->at.x) : -1);
    return at;
  };
  EXPECT_EQ(shown({false, true, true, true}), (std::vector<i32>{-1, 0, 96, 192}));
  EXPECT_EQ(shown({false, false, true, true}), (std::vector<i32>{-1, -1, 96, 192}));
  EXPECT_EQ(shown({true, false, true, true}), (std::vector<i32>{0, -1, 96, 192}));
  EXPECT_EQ(shown({true, true, true, true}), (std::vector<i32>{0, 288, 96, 192}));
}
}  // namespace
