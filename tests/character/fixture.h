// The tables that ship, a character of the class that has both trees, and what the server says of them.
#pragma once
#include <gmock/gmock.h>

#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/skill_tree_majestic_manager.h"
#include "character/skill_tree_manager.h"
#include "character/tree_tooltip.h"
#include "data/data_files.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/core/log.h"
#include "net/packet_text.h"
#include "tests/content.h"
#include "tests/fixture.h"

struct TreesTest : ClientTest {
  static constexpr u8 kClass = 1;
  SkillTreeManager& master = the<SkillTreeManager>();
  SkillTreeMajesticManager& majestic = the<SkillTreeMajesticManager>();
  std::map<std::string, std::string> instead;  // assets of the tables

  TreesTest() {
    the<CharacterManager>().BaseClass = kClass;
    the<CharacterManager>().ChangeUp = 4;
  }
  void load() {
    the<DataFiles>().read = [this](sv bundle, sv asset) {
      auto own = instead.find(std::string(asset));
      return own == instead.end() ? readContent(bundle, asset) : own->second;
    };
    LanguageManager::LoadDatabase(true);
    Database::load(the<Database::Tables>());
  }
  static InPacket packet(const std::string& text) {
    OutPacket p = ParsePacket(text, true);
    return {p.Code(), p.Payload()};
  }
  void list(const std::string& entries) {  // position, section, points, most, link, needed twice, skill, formula, level
    InPacket p = packet("SKILL_TREE_LIST" + entries);
    master.HandleList(p);
  }
  static std::string entry(int position, int skill, int level, int needed = 0, int points = 1) {
    return str(" u8 ", position, " ", (position - 1) / 36, " ", points, " 20 0 u16 ", needed, " 0 ", skill, " 1 u8 ", level);
  }
  void majesticList(const std::string& entries) {  // type, section, position, level
    InPacket p = packet("MAJESTIC_SKILL_TREE_LIST u8 " + entries);
    majestic.HandleList(p);
  }
};
