// Rows of the tables of events, map zones and companions.
#pragma once
#include "engine/core/types.h"

namespace Database {

struct EventInfo {
  i32 Type = 0, Id = 0, TitleId = 0, DescriptionId = 0, InfoId = 0;
  const std::string& Title() const;
  const std::string& Description() const;
  const std::string& Info() const;
};
struct MapZone {
  i32 MapId = 0, ZoneId = 0, TextId = 0;
};
struct FyrlInfo {
  u8 Rank = 0;
  u16 OptionId = 0;
  u8 SpecialOptionType = 0;
  u16 SpecialOptionValue = 0;
  i32 EvolutionId = 0;  // -1: none
  u8 Type = 0;
};
struct FyrlOption {
  std::array<i32, 6> Value{};  // by companion level
};

}  // namespace Database
