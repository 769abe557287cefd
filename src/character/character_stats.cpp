// The stats of the character and the rows that the server shows of them. Rows come first, their values later.
#include "character/character_manager.h"
#include "data/my_util.h"
#include "net/packet_receiver.h"
#include "ui/popup.h"
#include "ui/result_texts.h"

std::string CharacterStats::GetStatName(i32 stat) { return stat >= 0 && stat < Max ? TextManager::GetText(100 + stat) : ""; }

void CharacterManager::HandlePoints(InPacket& p) {
  _points = p.GetInt32();
  OnUpdatePoints.raise(_points);
  for (auto* stats : {&_stats, &_addStats})
    for (i32& stat : *stats) stat = p.GetInt32();
  for (i32 stat = 0; stat < CharacterStats::Max; ++stat) OnUpdateStat.raise(stat, GetStat(stat), GetAddStat(stat));
}

// ---- rows of the stat sheets
template <class Row>
static Row* find(std::vector<Row>& rows, i32 section, i32 id) {
  auto at = std::ranges::find_if(rows, [&](const Row& r) { return r.Section == section && r.Id == id; });
  return at == rows.end() ? nullptr : &*at;
}
const StatData* CharacterManager::GetStatData(i32 section, i32 id) const {
  return find(const_cast<CharacterManager*>(this)->_statData, section, id);
}
const StatTransferData* CharacterManager::GetStatTransferData(i32 section, i32 id) const {
  return find(const_cast<CharacterManager*>(this)->_statTransferData, section, id);
}
void CharacterManager::UpdateStatData(i32 section, i32 id, f32 value1, f32 value2) {
  StatData* row = find(_statData, section, id);
  if (!row) return;
  row->Value1 = value1, row->Value2 = value2;
  OnUpdateStatValue.raise(section, id);
}
void CharacterManager::HandleStatsList(InPacket& p) {
  _statData = p.GetList(p.GetUInt8(), [](InPacket& e) {
    StatData s;
    s.ToolTipId = e.GetInt32();
    s.Section = e.GetUInt8(), s.Id = e.GetUInt8();
    s.Color = e.GetUInt8(), s.Type = e.GetUInt8(), s.ValueColor = e.GetUInt8();
    s.Value = e.GetString();
    return s;
  });
  OnUpdateStatList.raise();
}
static void readValues(CharacterManager& me, InPacket& p, i32 section, bool pairs) {
  while (!p.IsEmpty()) {
    const u8 id = p.GetUInt8();
    const f32 value = p.GetFloat();
    me.UpdateStatData(section, id, value, pairs ? p.GetFloat() : 0);
  }
}
void CharacterManager::HandleStats(InPacket& p) { readValues(*this, p, 0, true); }
void CharacterManager::HandleDetailedStats(InPacket& p) { readValues(*this, p, 1, false); }
void CharacterManager::HandleElementalStats(InPacket& p) {
  const bool pairs = p.GetUInt8() == 0;
  readValues(*this, p, pairs ? 2 : 3, pairs);
}
void CharacterManager::HandleStatTransfer(InPacket& p) {
  _statTransferData = p.GetList([](InPacket& e) {
    StatTransferData t;
    t.Section = e.GetUInt8(), t.Id = e.GetUInt8(), t.SubId = e.GetUInt8();
    t.Limit = e.GetFloat(), t.TransferRate = e.GetFloat(), t.Transfer = e.GetFloat();
    return t;
  });
  OnUpdateStatTransferValue.raise();
}

// ---- fruits that change a stat for good
void CharacterManager::HandleFruitData(InPacket& p) {
  for (i32* count : {&_fruits.Add, &_fruits.AddMax, &_fruits.Dec, &_fruits.DecMax}) *count = p.GetInt32();
  OnUpdateFruit.raise(_fruits);
}
void CharacterManager::HandleFruitUse(InPacket& p) {
  constexpr i32 kHasWorked = 1230;
  constexpr auto kOneOf = ResultText::OneOf;
  constexpr ResultText refusals[] = {{1, 1228, kOneOf}, {2, 1226}, {3, 1227}, {4, 1235, kOneOf}, {5, 1232, kOneOf}, {6, 1234}};
  if (const u8 result = p.GetUInt8()) return ShowResult(result, p, 0, refusals);
  const u8 counter = p.GetUInt8(), stat = p.GetUInt8();
  const i32 count = p.GetInt32();
  (counter == 0 ? _fruits.Add : _fruits.Dec) = count;
  OnUpdateFruit.raise(_fruits);
  UIPopUpManager::Show(0, MyUtil::BuildString(kHasWorked + counter, CharacterStats::GetStatName(stat), count));
}

PACKETS(Always, {CHARACTER_POINTS, to<&CharacterManager::HandlePoints>},
        {CHARACTER_STATS_LIST, to<&CharacterManager::HandleStatsList>}, {CHARACTER_STATS, to<&CharacterManager::HandleStats>},
        {CHARACTER_DETAILED_STATS, to<&CharacterManager::HandleDetailedStats>},
        {CHARACTER_ELEMENTAL_STATS, to<&CharacterManager::HandleElementalStats>},
        {STAT_TRANSFER_DATA, to<&CharacterManager::HandleStatTransfer>},
        {STAT_FRUIT_DATA, to<&CharacterManager::HandleFruitData>}, {STAT_FRUIT, to<&CharacterManager::HandleFruitUse>})
