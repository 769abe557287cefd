// Tournaments as the server describes them: how far they are, and who takes part.
#pragma once
#include "engine/core/routine.h"
#include "net/packet.h"

enum class TournamentState : u8 { PreRegister, Register, Selection, InProgress, Finish, Canceled };

const std::string& TournamentText(i32 id);  // empty when there is none, as for an id below 0

struct TournamentNote {  // a text, perhaps with a number in it
  i32 key = -1;          // below 0: none
  u8 type = 0;           // 0 plain, 1 with the number; others say nothing
  i32 value = 0;
  static TournamentNote Read(InPacket&);
  std::string ToString() const;
};

struct TournamentStage {  // "Registration open - places left: 4"
  i32 key = -1;
  u8 colorId = 0;
  TournamentNote note;
  static TournamentStage Read(InPacket&);
  std::string ToString() const;
  std::string ColoredState() const;
  std::string Headline() const;     // "Stage: Selection - places left: 4 "
  std::string ColoredNote() const;  // with the dash before it; empty when there is none
};

struct TournamentCondition {
  i32 key = 0, value = -1;
  u8 kind = 0;  // of the value: number, text, class, item
  static TournamentCondition Read(InPacket&);
  std::string ToString() const;
};

struct TournamentPlayer {
  enum Kind : u8 { Captain = 1, Reserve, Out };
  std::string name;
  u8 classId = 0;
  i32 level = 0;
  u8 kind = 0;
  bool active = false;  // the local player, or of the same team
  static TournamentPlayer Read(InPacket&);
  std::string ToString() const;  // "Maren (Warden - 214) Captain"
};

// Calls with the whole seconds that are left, each second; the last time with 0 or less.
Routine CountDownC(i64 total, f64 since, std::function<void(i64 left)> show);
std::string TournamentUntil(const std::string& label, i64 seconds);  // what comes next, and when; empty without a label
std::string TournamentTime(i64 seconds);                             // the last minute in seconds
