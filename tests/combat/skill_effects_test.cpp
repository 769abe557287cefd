#include "app/audio_manager.h"
#include "combat/attack_manager.h"
#include "combat/effects/bolts.h"
#include "combat/effects/elements.h"
#include "combat/effects/projectile.h"
#include "combat/skill_manager.h"
#include "combat/skill_processor.h"
#include "combat/skill_start.h"
#include "combat/skill_template.h"
#include "data/element_attribute.h"
#include "data/utilities.h"
#include "engine/core/log.h"
#include "engine/render/particles.h"
#include "tests/paths.h"
#include "tests/units/in_world.h"
#include "units/equipment.h"
#include "units/monster_manager.h"

struct SkillEffects : InWorldTest {
  SkillEffects() {
    enter(0, 50.5f, 50.5f);
    me().SetClass(1 << 4);
    me().LoadModel();
    frames(5);
  }
  std::vector<SceneObject*> shown(sv name) {
    std::vector<SceneObject*> found;
    std::function<void(SceneObject*)> look = [&](SceneObject* o) {
      if (!o->activeInHierarchy()) return;
      if (o->name == name) found.push_back(o);
      for (auto* c : o->children()) look(c);
    };
    for (auto* root : {scene(), the<Scenes>().kept()}) look(root);
    return found;
  }
  size_t count(sv effect) { return shown(str("Skills/Skill FBX/", effect)).size(); }
  void hold(WorldUnit& unit, u16 weapon) { unit.CreateEquipment({.Slot = 0, .ID = weapon}); }
  void over() { frames(40, 0.1); }  // everything has ended
  void beginAudio() {
    auto* o = object("audio");
    o->setActive(false);
    o->add<AudioManager>()->MainSceneSource = object("music")->add<AudioSource>();
    o->setActive(true);
  }
};

TEST_F(SkillEffects, WhatIsForetoldIsNotShownTwice) {
  auto& enemy = monster(7, 52.5f, 50.5f);
  auto& other = player(8, 50.5f, 52.5f);
  auto look = [&](auto cast) {
    cast();
    frames(8, 0.05);
    std::pair now{count("PunchWave"), count("PunchBurst")};
    over();
    return now;
  };
  using Seen = std::pair<size_t, size_t>;
  EXPECT_EQ(look([&] { SkillManager::LaunchSkillInitial(260, &me(), &enemy, enemy.Position()); }), Seen(1, 0));
  EXPECT_EQ(look([&] { SkillManager::LaunchSkill(260, &me(), &enemy, enemy.Position(), 0); }), Seen(0, 1));
  EXPECT_EQ(look([&] { SkillManager::LaunchSkill(260, &other, &enemy, enemy.Position(), 0); }), Seen(1, 1));
  EXPECT_EQ(look([] {}), Seen(0, 0));
}

TEST_F(SkillEffects, FollowTheServersWord) {
  monster(7, 52.5f, 50.5f), player(8, 50.5f, 52.5f);
  game("ATTACK u32 8 u8 0 u16 2023 u32 7 f32 52.5 50.5 90 i32 0");
  frames(8, 0.05);
  EXPECT_EQ(count("ArrowStart"), 1u);
  game(str("ATTACK u32 ", myIndex(), " u8 0 u16 4 u32 7 f32 52.5 50.5 90 i32 0"));
  frames(5, 0.02);
  EXPECT_EQ(count("CandleMissile"), 1u);
  frames(15, 0.02);
  EXPECT_EQ(count("FireBurst"), 1u);
}

TEST_F(SkillEffects, LeaveSomethingOnWhomTheyHit) {
  monster(7, 52.5f, 50.5f);
  auto hit = [&](int skill) { game(str("ATTACK u32 ", myIndex(), " u8 3 u16 ", skill, " u32 7 u8 1")), frames(5, 0.02); };
  hit(3);
  EXPECT_EQ(count("SkillEffect_3_Hit"), 1u);
  EXPECT_EQ(count("Smoulder"), 0u);
  hit(4);
  EXPECT_EQ(count("Smoulder"), 1u);
  over();
  EXPECT_EQ(count("Smoulder"), 0u);
}

TEST_F(SkillEffects, EachTemplateIsCompleteAndEndsWhateverHappens) {
  auto& enemy = monster(7, 52.5f, 50.5f);
  hold(me(), 2054);
  auto sounds = Bundle::open(std::filesystem::path(kBundles) / "content/sound");
  takeFaults();
  size_t skills = 0;
  for (auto& name : the<Templates>().names()) {
    constexpr sv kStart = "Skills/Skill_";
    i32 id = 0;
    if (!sv(name).starts_with(kStart) || !parse(sv(name).substr(kStart.size()), id)) continue;
    ++skills;
    auto* skill = Template::find(name)->root->get<SkillTemplate>();
    ASSERT_TRUE(skill) << name;
    for (auto& s : skill->Spawn) EXPECT_TRUE(Template::find(str("Skills/Skill FBX/", s.effect))) << name << ": " << s.effect;
    for (auto& clip : skill->_startAudioClipAssets) EXPECT_TRUE(sounds->find(clip)) << name << ": " << clip;
    for (WorldUnit* target : {static_cast<WorldUnit*>(&enemy), static_cast<WorldUnit*>(nullptr), static_cast<WorldUnit*>(&me())})
      for (i32 data : {0, 1, 2}) SkillManager::LaunchSkill(u16(id), &me(), target, {54, 0, 50}, data);
  }
  EXPECT_GT(skills, 70u);
  frames(15, 0.05);
  ViewportManager::RemoveUnit(7);
  frames(150, 0.1);  // so many at once are loaded one after the other
  for (auto& fault : takeFaults()) ADD_FAILURE() << fault;
  std::vector<ParticleSystem*> left;
  for (auto* root : {scene(), the<Scenes>().kept()}) root->all(left);
  for (auto* p : left) EXPECT_EQ(p->object->path().find("Skill"), std::string::npos) << p->object->path();
}

TEST_F(SkillEffects, ABladeThatFliesLooksAsInTheHand) {
  auto& enemy = monster(7, 52.5f, 50.5f);
  me().CreateEquipment({.Slot = 0, .ID = 3, .Attributes = 13 | 32});
  frames(5);
  SkillManager::LaunchSkill(42, &me(), &enemy, enemy.Position(), 0);
  frames(5, 0.05);
  auto blades = shown("FerrymansBlade");
  ASSERT_EQ(blades.size(), 1u);
  Material* m = blades[0]->get<Equipment>()->_renderer->material();
  EXPECT_EQ(m->get<i32>(ShaderProperty::Level), 13);
  EXPECT_EQ(m->get<i32>(ShaderProperty::IsExcellent), 1);
}

TEST_F(SkillEffects, BeginWhereTheSkillSays) {
  auto& enemy = monster(7, 54.5f, 50.5f);
  const Vec3 mine = me().Position(), its = enemy.Position(), at{52, 0, 53};
  struct Case {
    u16 skill;
    Vec3 start, aim;
  };
  for (auto& c : {Case{41, mine, at}, {26, its, at}, {24, mine, its}, {724, its, its}, {2001, its, its}}) {
    Vec3 aim = at;
    EXPECT_EQ(GetStartingSkillPosition(c.skill, &me(), &enemy, aim), c.start) << c.skill;
    EXPECT_EQ(aim, c.aim) << c.skill;
  }
  Vec3 aim = at;
  EXPECT_GT(GetStartingSkillPosition(4, &me(), &me(), aim).y, 0.5f) << "from the chest";
  EXPECT_GT(aim.y, 0.5f) << "to the chest";
  EXPECT_EQ(GetStartingSkillPosition(4, nullptr, &enemy, aim), Vec3());
}

TEST_F(SkillEffects, AreHeardWhenTheyArrive) {
  beginAudio();
  std::string heard;
  kPlayClipRequest->OnEventRaised.on(&owner, [&](const AudioEventData& d) { heard += d.Asset + " "; });
  auto& enemy = monster(7, 54.5f, 50.5f);
  SkillManager::LaunchSkill(724, &me(), &enemy, enemy.Position(), 0);
  frames(8, 0.05);
  EXPECT_EQ(heard, "SkillFire ") << "the wax is still falling";
  frames(12, 0.05);
  EXPECT_EQ(heard, "SkillFire FireArc ");
}

TEST_F(SkillEffects, WhatIsFarAwayIsQuieterUntilNobodyHearsIt) {
  beginAudio();
  std::vector<f32> heard;
  kPlayClipRequest->OnEventRaised.on(&owner, [&](const AudioEventData& d) { heard.push_back(d.Loudness); });
  auto& beast = monster(7, 54.5f, 50.5f);
  the<MonsterManager>().m_MonsterSound[beast.ModelId()].Idle = {"RamIdle"};
  for (f32 way : {0.f, 8.f, 15.f, 17.f, 40.f}) {
    me().object->setPosition(beast.Position() + Vec3{way, 0, 0});
    heard.clear();
    beast.PlayIdleSound();
    AttackManager::PlaySingleTargetHit(ViewportManager::Loudness(beast.Position()));
    AttackManager::GetAttackAnimation(&beast, 266, false);  // with a cry
    for (u16 buff : {5, 306}) beast.AddBuff(buff, false);
    game("VIEWPORT_ITEM u32 7 f32 54.5 50.5 u8 1 u16 24 u8 0 u16 1 u8 0 0 0 0 0 0 255 0 0 0 0 255 0 0 0 0 0 0");
    frames(3);
    beast.InitBuff();
    ASSERT_EQ(heard.size(), way < 16 ? 7u : 0u) << way;
    for (f32 loudness : heard) EXPECT_NEAR(loudness, 1 - way / 19, 0.02f) << way;
  }
}

TEST_F(SkillEffects, ArrowsNeedABowAndSomebodyOrTheGround) {
  auto& enemy = monster(7, 54.5f, 50.5f);
  SkillProcessor::LaunchArrow(&me(), &enemy, 0, true);
  frames(2, 0.02);
  EXPECT_EQ(count("ArrowHalfring") + count("ArrowAsh"), 0u);

  hold(me(), 2054);
  me().LookAt(54.5f, 50.5f, false);
  SkillProcessor::LaunchArrow(&me(), &enemy, 0, false);
  frames(2, 0.02);
  EXPECT_EQ(count("ArrowHalfring"), 0u) << "its echo: the own one has been shown";
  SkillProcessor::LaunchArrow(&me(), &enemy, 0, true);
  frames(4, 0.02);
  ASSERT_EQ(count("ArrowHalfring"), 1u);
  EXPECT_GT(shown("Skills/Skill FBX/ArrowHalfring")[0]->position().x, 50.6f);
  frames(20, 0.02);
  EXPECT_EQ(count("ArrowHalfring"), 0u) << "it has arrived";
  SkillProcessor::LaunchArrow(&me(), &enemy, 0, true);
  frames(7, 0.12);
  EXPECT_EQ(count("ArrowHalfring"), 0u) << "also when no picture shows it there";

  SkillProcessor::LaunchArrow(&me(), nullptr, 2023,
                              {.from = {50, 6, 50}, .turn = euler(0, 90, 0), .delay = 0.2f, .floorHitEffect = "ArrowInGround"});
  frames(5, 0.02);
  EXPECT_EQ(count("ArrowHalfring"), 0u) << "not yet";
  frames(10, 0.1);
  ASSERT_EQ(count("ArrowInGround"), 1u) << "also at ten frames a second";
  EXPECT_EQ(shown("Skills/Skill FBX/ArrowInGround")[0]->position(), Vec3(50, 0, 50));
}

TEST_F(SkillEffects, FansAreWiderWithBetterBowsAndLuck) {
  for (auto [weapon, data, arrows] : {std::array{2054, 0, 3}, {2054, 1, 4}, {2066, 0, 4}, {2066, 1, 5}}) {
    hold(me(), u16(weapon));
    SkillManager::LaunchSkill(24, &me(), nullptr, {56, 0, 50}, data);
    frames(4, 0.02);
    std::vector<Arrow*> all;
    the<Scenes>().kept()->all(all);
    EXPECT_EQ(i32(all.size()), arrows) << weapon << " " << data;
    over();
  }
}

TEST_F(SkillEffects, ChainsGoFromOneToTheNext) {
  monster(7, 52.5f, 50.5f), monster(8, 53.5f, 50.5f), monster(9, 54.5f, 50.5f);
  frames(5);
  game("CHAIN_EFFECT u32 7 u16 426 u32 7 8 9");
  frames(3);
  EXPECT_EQ(count("ChainSingle_426"), 2u);
  EXPECT_EQ(count("ChainEffect_426"), 2u);
  over();
  game("CHAIN_EFFECT u32 7 u16 426 u32 7 99 9");  // nobody knows the one between
  frames(3);
  EXPECT_EQ(count("ChainSingle_426"), 1u);
  EXPECT_EQ(count("ChainEffect_426"), 0u);
  game("CHAIN_EFFECT u32 99 u16 426 u32 8 9");
  frames(3);
  EXPECT_EQ(count("ChainEffect_426"), 0u);
}

using Effects = WorldTest;
TEST_F(Effects, ProjectilesArriveFollowOrFlyOn) {
  auto make = [&](auto set) {
    auto* o = object("projectile");
    auto* p = o->add<Projectile>();
    p->Speed = 10;
    set(*p);
    p->Run();
    return Ref<SceneObject>(o);
  };
  auto* prey = object("prey");
  prey->setPosition({40, 0, 0});
  auto arrives = make([](Projectile& p) { p.TargetLocation = {3, 0, 0}; });
  auto flies = make([](Projectile& p) { p.TargetLocation = {0, 0, 2}, p.KeepMoving = p.LoolAtTarget = true; });
  auto follows = make([&](Projectile& p) { p.Target = prey, p.FollowTarget = true; });
  auto level = make([](Projectile& p) {
    p.object->setPosition({0, 2, 0});
    p.TargetLocation = {50, 7, 0};
  });
  frames(10, 0.05);
  EXPECT_FALSE(arrives);
  EXPECT_EQ(level->position().y, 2);
  EXPECT_TRUE(follows);
  EXPECT_GT(flies->position().z, 4);
  destroy(prey);
  frames(2);
  EXPECT_FALSE(follows);
}

TEST_F(Effects, LightningEndsAtItsTargetAndWithIt) {
  auto* from = object("bolt");
  auto* to = object("target");
  to->setPosition({10, 0, 0});
  auto* branch = object("branch", from)->add<LighteningScript>();
  auto* bolt = from->add<LighteningScript>();
  bolt->Main = true, bolt->points = 6;
  bolt->Aim({.Node = to});
  for (auto* b : {bolt, branch}) {
    auto* line = b->object->get<LineRenderer>();
    ASSERT_TRUE(line && line->isEnabled());
    EXPECT_EQ(line->points.size(), size_t(b->points));
    EXPECT_EQ(line->points.front(), Vec3());
    EXPECT_EQ(line->points.back(), Vec3(10, 0, 0));
    for (Vec3 p : line->points) EXPECT_LE(std::abs(p.y), 10 * 0.1f / f32(b->points));
  }
  destroy(to);
  frames(5, 0.1);
  EXPECT_FALSE(from->get<LineRenderer>()->isEnabled());
}

TEST_F(Effects, ModelsTakeTheColourOfAnElementAndKeepIt) {
  auto* o = object("beast");
  auto* body = o->add<MeshRenderer>();
  body->mesh = Mesh::find("quad");
  body->setMaterial(Material::find("Unit"));
  auto* tint = o->add<ElementalMaterial>();
  tint->Renderer = body;
  tint->Data = {{0, {}}, {9, {}}};
  for (u8 element : {ElementAttributeType::WATER, ElementAttributeType::NONE, ElementAttributeType::MAX}) {
    ElementalMaterial::SetModelElement(o, element);
    EXPECT_EQ(body->own()->get<Color>(ShaderProperty::ElementColor), ElementAttributeType::GetColor(ElementAttributeType::WATER));
  }
  o->setActive(false);  // into its pool
  EXPECT_EQ(body->own()->get<Color>(ShaderProperty::ElementColor),
            Material::find("Unit")->get<Color>(ShaderProperty::ElementColor));
}

TEST_F(Effects, EndWithTheLastOfTheirParticles) {
  auto* o = object("effect");
  o->setActive(false);
  for (f32 seconds : {0.2f, 0.6f}) {
    auto* part = object("part", o);
    auto* p = part->add<ParticleSystem>();
    p->looping = false, p->duration = seconds, p->startLifetime = {0.1f, 0.1f};
    part->add(*classNamed("ParticleCallback"));
  }
  o->add(*classNamed("ParticleCallbackManager"));
  o->setActive(true);
  Ref<SceneObject> watched = o;
  frames(9, 0.05);
  EXPECT_TRUE(watched);
  frames(9, 0.05);
  EXPECT_FALSE(watched);
}
