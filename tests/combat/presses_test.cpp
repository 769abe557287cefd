#include "combat/auto_attack_proc.h"
#include "combat/windows/spell_slot.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "tests/combat/fighter.h"
#include "units/controls.h"

namespace {
constexpr u32 kFoe = 7, kOther = 8;  // the other one stands nearer
constexpr u16 kWard = 18, kCut = 22;
constexpr Vec3 kAway{50.5f, 0, 45.5f};

struct Presses : FighterTest {
  SceneObject* canvas = object("canvas");
  std::vector<PointerTarget*> buttons;  // of the thumb: attack, cut, ward

  Presses() : FighterTest(true) {
    the<Canvases>().setDisplay({1280, 720}, {{0, 0}, {1280, 720}}, true);
    canvas->add<Rect>(), canvas->add<Canvas>();
    std::vector<UISpellSlot*> slots;
    SceneObject* window = Template::find("skill-action")->make(canvas);
    frames(2);
    window->all(slots, true);
    for (size_t i : {5, 0, 1}) buttons.push_back(slots[i]->object->parent()->get<PointerTarget>());
    client.environment.isMobile = false;  // thumbs and a mouse at one screen
    object("hands")->add<MoveController>();
    auto* eye = object("eye");
    eye->setPosition({50.5f, 14, 40});
    eye->lookAt({50.5f, 0, 50.5f});
    eye->add<Camera>();
  }
  void begin() {
    pass(5);  // the link lives
    enter(0, 50.5f, 50.5f);
    learn(1, {kWard, kCut});
    game(str("SKILL_BIND u16 ", kCut, " ", kWard, " 65535 65535 65535 65535 65535 65535 65535 65535"));
    for (u16 skill : {kWard, kCut}) game(str("SKILL_CD u16 ", skill, " f32 0"));
    skills.SelectSkill(kCut);
    me().LoadModel();
    me().SetMovementSpeed(5);
    monster(kFoe, 52.5f, 50.5f), monster(kOther, 50.5f, 51.5f);
    step(30);
  }
  void step(int n) {
    while (n--) frames(1, 0.03), the<Input>().endFrame();
  }
  void mouse(int button, bool down) {
    const Vec3 pixel = the<Cameras>().main()->pixelOf({52.5f, 0.5f, 50.5f});
    the<Input>().movePointer({pixel.x, pixel.y});
    the<Input>().setButton(button, down);
  }
  void thumb(size_t button, bool down) {
    PointerEvent e;
    down ? buttons[button]->onPointerDown(e) : buttons[button]->onPointerUp(e);
  }
  std::string wanted() {  // "22 on 7, 0 on 7": skills in their order, however often each came in a row
    std::string all, last;
    for (auto& a : asked())
      if (std::string one = str(a.skill, " on ", i32(a.target)); one != last) all += (all.empty() ? "" : ", ") + (last = one);
    return all;
  }
};

TEST_F(Presses, MeanTheSameWheneverTheyCome) {
  const std::string ward = str(kWard, " on ", myIndex());
  auto button = [&](int which) { return [this, which](bool down) { mouse(which, down); }; };
  auto on = [&](size_t which) { return [this, which](bool down) { thumb(which, down); }; };
  auto rightThenKey = [&](bool down) { skills.SelectSkill(down ? kWard : kCut), mouse(1, down); };
  struct Press {
    const char* name;
    std::function<void(bool down)> hand;
    std::string asks, whenItFell;  // before it could be struck: only the thumb's buttons choose another one by themselves
    bool isHeld = false, besideAttack = false;  // besideAttack: that button is held all the time
  };
  const Press presses[] = {
      {"left", button(0), "0 on 7", ""},
      {"right", button(1), "22 on 7", ""},
      {"right, held", button(1), "22 on 7", "", true},
      {"right, then another skill is selected", rightThenKey, ward, ward},
      {"thumb on the attack", on(0), "0 on 7", "0 on 8"},
      {"thumb on the attack, held", on(0), "0 on 7", "0 on 8", true},
      {"thumb on a skill", on(1), "22 on 7", "22 on 8"},
      {"thumb on what helps", on(2), ward, ward},
      {"thumb on a skill beside the attack", on(1), "22 on 7, 0 on 7", "22 on 8, 0 on 8", false, true},
  };
  struct When {
    const char* name;
    std::function<void()> before, after = [] {};  // the press
    bool falls = false;
  };
  auto strike = [&] { EXPECT_TRUE(attacks.ProcessAttack(kOther, false)); };
  auto& isAway = the<CharacterManager>().IsTeleporting;
  const When times[] = {
      {"standing", [] {}},
      {"walking", [&] { me().HandleTerrainClick(kAway), step(3); }},
      {"far from the foe", [&] { me().UpdatePosition(44.5f, 50.5f, 0, ObjectBase::kPlace); }},
      {"in a blow", strike},
      {"stepping through light", [&] { isAway = true; }, [&] { step(10), isAway = false; }},
      {"in a blow under which the foe falls", strike, [&] { game(str("DIE u32 ", kFoe, " 0")); }, true},
  };
  for (auto& press : presses)
    for (auto& when : times) {
      SCOPED_TRACE(str(press.name, ", ", when.name));
      begin();
      ViewportManager::SetTarget(kFoe);
      when.before();
      if (press.besideAttack) thumb(0, true), step(1);
      sent(PacketCode::ATTACK), forgetReceived();
      press.hand(true), step(2);
      if (!press.isHeld) press.hand(false);
      when.after();
      step(60);
      if (press.isHeld) press.hand(false);
      step(60);
      EXPECT_EQ(wanted(), when.falls ? press.whenItFell : press.asks);
      if (press.besideAttack) thumb(0, false);
      the<PlayerIntent>().End();
    }
}

TEST_F(Presses, OfTwoHeldButtonsBothGetTheirTurn) {
  begin();
  thumb(0, true), thumb(1, true), step(200);
  const auto all = asked();
  for (u16 skill : {u16(0), kCut}) EXPECT_GT(std::ranges::count(all, skill, &Asked::skill), 1) << skill;
}

TEST_F(Presses, AreForgottenByWhoGoesElsewhereOrFalls) {
  object("stick")->add<StickController>();
  struct End {
    size_t button;
    std::function<void()> by;
  };
  const End ends[] = {
      {2, [&] { me().AddBuff(BuffID::Sleep, false), step(150), me().RemoveBuff(BuffID::Sleep); }},  // not seconds later
      {2, [&] { me().HandleTerrainClick(kAway); }},
      {2, [&] { game(str("DIE u32 ", myIndex(), " 0")), game("RESPAWN u16 0 f32 50.5 50.5 0 i64 8 u16 0"), arrive(); }},
      {2, [&] { game("WARP u16 3 f32 50.5 50.5 0 i64 8 u16 3"), arrive(); }},
      {0, [&] { the<Input>().setKey(Key::Up, true); }},  // a skill is used first: who flees wants his ward
  };
  for (auto& end : ends) {
    begin();
    EXPECT_TRUE(attacks.ProcessAttack(kOther, false));
    sent(PacketCode::ATTACK), forgetReceived();
    thumb(end.button, true), step(2), thumb(end.button, false);
    end.by();
    step(100);
    EXPECT_EQ(wanted(), "") << &end - ends;
  }
}
}  // namespace
