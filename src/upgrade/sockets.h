// Sockets of items: the seeds that one has, and the options of gems.
#pragma once
#include "items/item.h"

struct SocketSeed {  // a seed item, or what it left in a socket
  const Database::ItemSocketSeed* Seed = nullptr;
  const Database::ItemSocket* Option = nullptr;
  explicit operator bool() const { return Seed && Option; }
  std::string GetText() const;  // what it does

  static SocketSeed Of(const Item& seed);
  static SocketSeed In(const GradedOptionData& socket);
  static constexpr u8 kEmpty = 255;
};

struct QueltSocket {  // one of the ranks of a gem. They are opened one after the other
  i32 OptionId = 0;   // row of ItemQuelt
  u8 Level = 0;
  bool ReadyToUnlock = false, Assigned = false, Available = false;
  static QueltSocket Of(const Item& gem, i32 socket);
};
struct QueltUpgradeData {  // what the server offers
  enum Kind : i32 { RaiseLevel, OpenRank, Nothing };
  u8 Rank = 0, Type = 0;
  f32 SuccessRate = 0;
  i64 Price = 0;
  u16 MaterialID = 0;
  i32 MaterialAmount = 0;
  bool operator==(const QueltUpgradeData&) const = default;
  static Kind GetType(const Item& gem, i32 socket);  // that can be offered
};
