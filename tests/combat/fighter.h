// In the world as somebody grown up, who has learned skills. The test answers the attacks.
#pragma once
#include "character/character_manager.h"
#include "combat/attack_manager.h"
#include "combat/skill_manager.h"
#include "tests/units/in_world.h"

struct FighterTest : InWorldTest {
  AttackManager& attacks = the<AttackManager>();
  SkillManager& skills = the<SkillManager>();

  explicit FighterTest(bool phone = false) {
    client.environment.isMobile = phone;
    testAnswers(PacketCode::ATTACK);
    enter(0, 50.5f, 50.5f);
    the<CharacterManager>().UpdateLevel(300);
    game("CHARACTER_POINTS i32 0 900 900 900 900 900 0 0 0 0 0");
    for (i32 power : {1, 3}) game(str("CHARACTER_POWERS u8 ", power, " i32 5000 5000"));
    learn(1, {});
    me().LoadModel();
    me().PlayIdle();
    frames(5);
  }
  void learn(u8 classId, std::initializer_list<i32> ids) {
    me().SetClass(u8(classId << 4));
    the<CharacterManager>().SetClass(u8(classId << 4));
    std::string list = "SKILLS";
    for (i32 id : ids) list += str(" u16 ", id, " u8 1 1 0 i32 0 u8 0 0");
    game(list);
  }
  struct Asked {  // of the server
    u32 target = 0;
    u16 skill = 0;
    Vec2 at;
    f32 direction = 0;
  };
  std::vector<Asked> asked() {  // so far
    sent(PacketCode::ATTACK);
    std::vector<Asked> all;
    for (auto& bytes : received(PacketCode::ATTACK)) {
      InPacket p(u16(PacketCode::ATTACK), bytes);
      p.Skip(4);
      Asked a;
      a.target = p.GetUInt32();
      p.Skip(1);
      a.skill = p.GetUInt16();
      a.at = {p.GetFloat(), p.GetFloat()};
      a.direction = p.GetFloat();
      all.push_back(a);
    }
    return all;
  }
  void rest() {  // until the blow is over
    for (int i = 0; i < 200 && me().IsNonLoopAnimation(); ++i) frames(1, 0.05);
  }
};
