#include "units/monster_manager.h"

#include "app/audio_manager.h"
#include "data/data_files.h"
#include "data/table_reader.h"
#include "engine/core/chance.h"
#include "engine/core/lookup.h"
#include "units/world_creature.h"

namespace {
template <class Read>
void readTable(sv name, Read read) {
  try {
    FileReader file(name);
    for (LineReader& row : file.Lines) read(row);
  } catch (...) { the<DataFiles>().damaged("database", name); }  // the rows read so far stay
}

template <class T>
T value(LineReader& row) {  // one that the table must have
  if (row.IsEmpty()) row.Fail("is too short");
  T v;
  row >> v;
  return v;
}
}  // namespace

void MonsterManager::Init() {
  *this = {};
  readTable("MonsterEquipment", [&](LineReader& row) {
    MonsterEquipment e;
    row >> e.ID >> e.Slot >> item(e.Item) >> e.Attributes >> e.Additive;
    m_MonsterEquipment.push_back(e);
  });
  readTable("MonsterModel", [&](LineReader& row) {
    u16 creature = value<u16>(row), model = value<u16>(row);
    if (!m_MonsterModel.emplace(creature, model).second) row.Fail("names a creature that is already there");
  });
  readTable("MonsterScale", [&](LineReader& row) {
    u16 creature = value<u16>(row);
    m_MonsterScale.emplace(creature, value<f32>(row));
  });
  readTable("MonsterEffect", [&](LineReader& row) {
    MonsterEffect e;
    e.ID = value<u16>(row);
    e.Effect = str("Effect_", value<i32>(row));
    e.Node = value<std::string>(row);
    for (bool* b : {&e.DestroyOnDie, &e.ModelCommon, &e.ApplyOnChild}) *b = value<i32>(row) != 0;
    m_MonsterEffect.push_back(std::move(e));
  });
  readTable("MonsterSound", [&](LineReader& row) {
    constexpr std::pair<sv, std::vector<std::string> MonsterSound::*> lists[] = {{"Idle", &MonsterSound::Idle},
                                                                                 {"Attack", &MonsterSound::Attack},
                                                                                 {"Interrupt", &MonsterSound::Interrupt},
                                                                                 {"Die", &MonsterSound::Die},
                                                                                 {"Move", &MonsterSound::Move}};
    MonsterSound sound;
    u16 model = row.GetUInt16();
    bool any = false;
    while (!row.IsEmpty()) {
      std::string kind = row.GetString();
      if (row.IsEmpty()) break;
      any = true;
      std::string file = row.GetString();
      if (kind == "AttackSpecial") {
        if (!sound.SpecialAttack.emplace(value<i32>(row), file).second) row.Fail("has two special attacks of one number");
      }
      for (auto& [name, list] : lists)
        if (kind == name) (sound.*list).push_back(file);
    }
    if (any && !m_MonsterSound.emplace(model, std::move(sound)).second) row.Fail("names a model that is already there");
  });
}

u16 MonsterManager::GetModel(u16 creature) {
  auto* model = valueIn(the<MonsterManager>().m_MonsterModel, creature);
  return model ? *model : creature;
}
f32 MonsterManager::GetScale(u16 creature) {
  auto* scale = valueIn(the<MonsterManager>().m_MonsterScale, creature);
  return scale ? *scale : 1;
}
std::vector<const MonsterEffect*> MonsterManager::GetEffects(u16 creature, u16 model) {
  std::vector<const MonsterEffect*> found;
  for (auto& e : the<MonsterManager>().m_MonsterEffect)
    if (e.ID == creature || (e.ModelCommon && e.ID == model)) found.push_back(&e);
  return found;
}
const MonsterSound* MonsterManager::GetSoundData(u16 model) { return valueIn(the<MonsterManager>().m_MonsterSound, model); }

void MonsterManager::BuildEquipment(WorldCreature* creature) {
  if (!creature) return;
  for (auto& e : the<MonsterManager>().m_MonsterEquipment) {
    if (e.ID != creature->CreatureId()) continue;
    bool worn = creature->GetEquipmentData(e.Slot), shown = creature->GetEquipment(e.Slot);
    if (worn && !shown) creature->BuildEquipment(e.Slot);
    else if (!worn || the<Chance>().below(2)) creature->CreateEquipment({e.Slot, e.Item, e.Attributes, 0, e.Additive}, true);
  }
  creature->UpdateEquipmentSetLevelEffect();
}

void MonsterManager::PlayCommonSound(u16 model, std::vector<std::string> MonsterSound::* list, f32 loudness, i32 index) {
  const MonsterSound* sounds = GetSoundData(model);
  if (!sounds || (sounds->*list).empty()) return;
  auto& files = sounds->*list;
  size_t which = index >= 0 && size_t(index) < files.size() ? size_t(index) : size_t(the<Chance>().below(i32(files.size())));
  AudioManager::PlayClip({.Path = "Monster/", .Asset = files[which], .Loudness = loudness});
}
void MonsterManager::PlaySpecialAttackSound(u16 model, i32 number, f32 loudness) {
  const MonsterSound* sounds = GetSoundData(model);
  if (auto* file = sounds ? valueIn(sounds->SpecialAttack, number) : nullptr)
    AudioManager::PlayClip({.Path = "Monster/", .Asset = *file, .Loudness = loudness});
}
