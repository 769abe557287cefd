#include "activities/tournament.h"

#include "data/database.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/parse.h"

const std::string& TournamentText(i32 id) { return LanguageManager::GetText(LanguageFile::Tournament, id); }

TournamentNote TournamentNote::Read(InPacket& p) {
  TournamentNote n;
  n.key = p.GetInt32();
  n.type = p.GetUInt8();
  n.value = p.GetInt32();
  return n;
}
std::string TournamentNote::ToString() const {
  return type == 0 ? TournamentText(key) : type == 1 ? formatted(TournamentText(key), value) : "";
}

TournamentStage TournamentStage::Read(InPacket& p) {
  TournamentStage s;
  s.key = p.GetInt32();
  s.colorId = p.GetUInt8();
  s.note = TournamentNote::Read(p);
  return s;
}
std::string TournamentStage::ToString() const { return TournamentText(key) + (note.key >= 0 ? " - " + note.ToString() : ""); }
static std::string colored(const std::string& text, i32 colorId) {
  return text.empty() ? text : formatted("<color=#{0}>{1}</color>", ItemColorType::GetColorString(colorId), text);
}
std::string TournamentStage::ColoredState() const { return colored(TournamentText(key), colorId); }
std::string TournamentStage::Headline() const { return MyUtil::BuildString(2599, ColoredState()) + ColoredNote() + " "; }
std::string TournamentStage::ColoredNote() const { return note.key < 0 ? "" : " - " + colored(note.ToString(), colorId); }

TournamentCondition TournamentCondition::Read(InPacket& p) {
  TournamentCondition c;
  c.key = p.GetInt32();
  c.value = p.GetInt32();
  c.kind = p.GetUInt8();
  return c;
}
std::string TournamentCondition::ToString() const {
  enum Kind : u8 { Number, Words, Class, ItemName };
  const std::string& text = TournamentText(key);
  if (value < 0) return text;
  switch (kind) {
    case Number: return formatted(text, value);
    case Words: return formatted(text, TournamentText(value));
    case Class: return formatted(text, DatabaseManager::GetCharacterName(value));
    case ItemName: return formatted(text, LanguageManager::GetText(LanguageFile::ItemName, value));
    default: return "";
  }
}

TournamentPlayer TournamentPlayer::Read(InPacket& p) {
  return {.name = p.GetString(), .classId = p.GetUInt8(), .level = p.GetInt32(), .kind = p.GetUInt8(), .active = p.GetBool()};
}
std::string TournamentPlayer::ToString() const {
  static constexpr i32 kMarks[] = {0, 2664, 2665, 2690};
  std::string line = formatted("{0} ({1} - {2})", name, DatabaseManager::GetCharacterName(classId), level);
  return kind > 0 && kind < std::size(kMarks) ? line + " " + TextManager::GetText(kMarks[kind]) : line;
}

Routine CountDownC(i64 total, f64 since, std::function<void(i64 left)> show) {
  for (;; co_await seconds(1)) {
    const i64 left = total - i64(Time::wall() - since);
    show(left);
    if (left <= 0) co_return;
  }
}
std::string TournamentUntil(const std::string& label, i64 seconds) {
  if (trimmed(label).empty()) return "";
  return MyUtil::BuildString(2600, label, MyUtil::SecToString(seconds, false));
}
std::string TournamentTime(i64 seconds) { return MyUtil::SecToString(seconds, seconds <= 60); }
