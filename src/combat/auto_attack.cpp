#include "combat/auto_attack.h"

#include "app/player_events.h"
#include "assets/scene_loader.h"
#include "combat/auto_attack_proc.h"
#include "data/item_color.h"
#include "data/my_util.h"
#include "engine/core/clock.h"
#include "engine/core/lookup.h"
#include "items/item.h"
#include "map/world_data.h"
#include "net/login_data.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "social/chat_manager.h"
#include "ui/popup.h"
#include "ui/result_texts.h"
#include "units/viewport_manager.h"
#include "units/world_player.h"

using namespace AutoAttackFlag;

AutoAttack::AutoAttack() {
  the<PlayerEvents>().OnLeave.on(this, [this] { StartStopAutoAttack(false); });
}
void AutoAttack::Init() {
  NetworkManager::Get().OnDisconnect.on(this, [this] { IsEnabled = true; });  // a restarted server says only what it forbids
  NetworkManager::Get().OnConnect.on(this, [this] { StartStopAutoAttack(IsAutoAttack); });
  SceneLoader::OnLoadScene().on(this, [this](i32 scene) {  // another character hunts by its own player's will
    if (scene == SceneLoader::kGameplay) return;
    if (IsAutoAttack) StartStopAutoAttack(false);
    static_cast<AutoAttackChoices&>(*this) = {};
    IsEnabled = true;
  });
  AutoAttackProc::Instance();  // listens from now on
}

void AutoAttack::StartStopAutoAttack(bool on) {
  if (on && !IsEnabled)
    return the<ChatManager>().AddEventMessage(TextManager::GetText(1659), ItemColorType::GetColor(ItemColorType::LOW_LEVEL));
  IsAutoAttack = on;
  LastSkillUse.clear();
  _passedOver.clear();
  OutPacket(PacketCode::AUTOATTACK_STATE).AddBool(on).Send();
  OnUpdateStatus.raise(on);
}

void AutoAttack::PassOver(u32 unit) {
  constexpr f64 kForAWhile = 10;  // seconds
  _passedOver[unit] = Time::now() + kForAWhile;
}
bool AutoAttack::IsPassedOver(u32 unit) const {
  auto* until = valueIn(_passedOver, unit);
  return until && Time::now() < *until;
}

bool AutoAttack::IsLootable(const Item& item, f32 x, f32 z) const {
  auto* me = ViewportManager::GetPlayerMine();
  if (!me || WorldData::DistanceFloor(me->Position(), {x, 0, z}) > f32(GetLootRange())) return false;
  u8 kind = item.GetKind();
  return IsLootFlag(AUTO_ATTACK_LOOT_FLAG_ALL) || (IsLootFlag(AUTO_ATTACK_LOOT_FLAG_JEWELS) && kind == ItemKind2::JEWEL) ||
         (IsLootFlag(AUTO_ATTACK_LOOT_FLAG_ZEN) && item.Id == Item::kZen) ||
         (IsLootFlag(AUTO_ATTACK_LOOT_FLAG_EXCELLENT) && item.IsExcellent()) ||
         (IsLootFlag(AUTO_ATTACK_LOOT_FLAG_ANCIENT) && item.ancient) ||
         (IsLootFlag(AUTO_ATTACK_LOOT_FLAG_FYRL) && (kind == ItemKind2::FYRL || kind == ItemKind2::FYRL_MOUNT)) ||
         (IsLootFlag(AUTO_ATTACK_LOOT_FLAG_SELECTED) && std::find(ItemList.begin(), ItemList.end(), item.Id) != ItemList.end());
}

// ---- as the server keeps it ---------------------------------------------------------------------------------------
static constexpr u8 AutoAttack::* kNumbers[] = {&AutoAttack::AttackRange,        &AutoAttack::ReturnToOriginalPositionTime,
                                                &AutoAttack::TargetType,         &AutoAttack::UsePotionPercent,
                                                &AutoAttack::AutoRepairPercent,  &AutoAttack::AutoRepairPetPercent,
                                                &AutoAttack::AutoHealingPercent, &AutoAttack::AutoPartyHealingPercent,
                                                &AutoAttack::LootRange};
static constexpr std::pair<u32, bool AutoAttack::*> kOptions[] = {{AUTO_ATTACK_REGULAR_ATTACK, &AutoAttack::RegularAttack},
                                                                  {AUTO_ATTACK_RETURN_TO_SPOT, &AutoAttack::ReturnToSpot},
                                                                  {AUTO_ATTACK_ELITE_HP, &AutoAttack::UseEliteHP},
                                                                  {AUTO_ATTACK_ELITE_MP, &AutoAttack::UseEliteMP},
                                                                  {AUTO_ATTACK_PET_CHANGE, &AutoAttack::AutoPetChange}};

static u32 bitsOf(const AutoAttackSkill& s) {
  constexpr u32 basic[] = {0, AUTO_ATTACK_SKILL_2_FLAG_WITHIN_RANGE, AUTO_ATTACK_SKILL_2_FLAG_ATTACKING_ME};
  return (s.BasicCondition < std::size(basic) ? basic[s.BasicCondition] : 0) |
         (s.SubCondition <= 3 ? u32(s.SubCondition) << 2 : 0);
}
static void setBits(AutoAttackSkill& s, u32 bits) {
  s.BasicCondition = bits & AUTO_ATTACK_SKILL_2_FLAG_WITHIN_RANGE ? 1 : bits & AUTO_ATTACK_SKILL_2_FLAG_ATTACKING_ME ? 2 : 0;
  s.SubCondition = u8((bits & AUTO_ATTACK_SKILL_2_FLAG_MONSTERS_4) >> 2);
}

void AutoAttack::SaveData() {
  OutPacket p(PacketCode::AUTOATTACK_DATA);
  for (auto number : kNumbers) p.AddUInt8(this->*number);
  p.AddUInt32(LootFlag);
  for (u16 id : Skill) p.AddUInt16(id);
  for (auto& s : SkillData) p.AddUInt16(s.Delay);
  u32 options = 0;
  for (size_t i = 0; i < MaxSkillData; ++i) options |= bitsOf(SkillData[i]) << 4 * i;
  for (auto [bit, option] : kOptions)
    if (this->*option) options |= bit;
  p.AddUInt32(options);
  for (u16 id : Buff) p.AddUInt16(id);
  for (u16 id : BuffItem) p.AddUInt16(id);
  p.AddUInt8(ManagerUsageTime);
  for (i32 id : ItemList) p.AddUInt16(u16(id));
  p.Send();
}

void AutoAttack::HandleData(InPacket& p) {
  for (auto number : kNumbers) this->*number = p.GetUInt8();
  LootFlag = p.GetUInt32();
  for (u16& id : Skill) id = p.GetUInt16();
  for (auto& s : SkillData) s.Delay = p.GetUInt16();
  u32 options = p.GetUInt32();
  for (size_t i = 0; i < MaxSkillData; ++i) setBits(SkillData[i], options >> 4 * i);
  for (auto [bit, option] : kOptions) this->*option = options & bit;
  for (u16& id : Buff) id = p.GetUInt16();
  for (u16& id : BuffItem) id = p.GetUInt16();
  ManagerUsageTime = p.GetUInt8();
  auto id = [](InPacket& e) { return i32(e.GetUInt16()); };
  ItemList = p.GetList(p.GetInt32(), id);
  if (i32 offered = p.GetInt32(); offered > 0) AvailableItemList = p.GetList(offered, id);
  if (!std::exchange(IsTold, true)) OnTold.raise();
}

void AutoAttack::HandleState(InPacket& p) {
  bool on = p.GetBool();
  IsEnabled = p.GetBool();
  if (p.GetUInt8() == 1) UIPopUpManager::Show(241, MyUtil::BuildString(2446, p.GetInt32()));
  if (on != IsAutoAttack) StartStopAutoAttack(on);
  OnSetEnabled.raise(IsEnabled);
}

void AutoAttack::HandleManager(InPacket& p) {
  constexpr ResultText texts[] = {{0, 1629}, {1, 1623}, {2, 1624}, {3, 1960}, {4, 1962}};  // 0: it hunts while the player is away
  const u8 result = p.GetUInt8();
  const auto* text = FindResult(result, texts);
  if (!text) return;
  const LoginNotice notice{1619, text->text};
  if (result == 0) {
    the<LoginData>().Notice = notice;             // this scene ends, and the dialog with it
    SceneLoader::LoadScene(SceneLoader::kLogin);  // asked for before the link is closed: nobody reconnects
    NetworkManager::CloseConnection(false);
  }
  UIPopUpManager::Show(notice.title, notice.content);
}

PACKETS(Always, {AUTOATTACK_DATA, to<&AutoAttack::HandleData>}, {AUTOATTACK_STATE, to<&AutoAttack::HandleState>},
        {AUTO_ATTACK_MANAGER, to<&AutoAttack::HandleManager>})
