// The local player's life, mana, shield and stamina, what fills them up again, and experience.
#include "app/player_events.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/auto_attack.h"
#include "engine/core/math.h"
#include "net/packet_receiver.h"

f32 UserManager::GetPowerPercent(u8 power) const {
  const i32 now = std::max(GetPower(power), 0), most = GetPowerMax(power);
  return most > 0 ? f32(f64(std::min(now, most)) * 100 / most) : 0;
}
void UserManager::UpdatePowers(InPacket& p) {
  const u8 power = p.GetUInt8();
  if (power >= UnitPower::Max) return;
  _power[power] = p.GetInt32();
  _powerMax[power] = p.GetInt32();
  the<PlayerEvents>().OnUpdatePower.raise(power, GetPowerPercent(power));
}

void UserManager::HandleExperience(InPacket& p) {
  const i64 now = p.GetInt64();
  the<PlayerEvents>().OnUpdateExperience.raise(now, p.GetInt64());
}
void UserManager::HandleAddExperience(InPacket& p) {
  OnAddExperience.raise(p.GetInt64());
  HandleExperience(p);
}

// ---- potions, the smallest first
namespace {
constexpr u16 potion(u16 index) { return u16(14 * 512 + index); }
constexpr std::array kLife{potion(0), potion(1), potion(2), potion(3)};
constexpr std::array kMana{potion(4), potion(5), potion(6)};
constexpr u16 kEliteLife = potion(70), kEliteMana = potion(71), kEliteShield = potion(133);
constexpr std::array kShield{potion(38), potion(39), potion(40), potion(35), potion(36), potion(37)};

bool useBound(std::span<const u16> potions) { return std::ranges::any_of(potions, UserManager::IsItemBindAndUse); }

// While hunting by itself, the player drinks what is bound first, and elite potions only if that is wished.
bool drink(std::span<const u16> potions, u16 elite, bool useElite) {
  const bool hunts = the<AutoAttack>().IsAutoAttack;
  if (hunts && (useBound(potions) || (useElite && UserManager::IsItemBindAndUse(elite)))) return true;
  return UserManager::SearchItemAndUse(potions) || ((!hunts || useElite) && UserManager::SearchItemAndUse(elite));
}
}  // namespace

bool UserManager::IsItemBindAndUse(u16 item) { return the<CharacterManager>().IsItemBind(item) && SearchItemAndUse(item); }
bool UserManager::HPPotionUse() { return drink(kLife, kEliteLife, the<AutoAttack>().UseEliteHP); }
bool UserManager::ManaPotionUse() { return drink(kMana, kEliteMana, the<AutoAttack>().UseEliteMP); }
bool UserManager::AutoPotionHP() { return useBound(kLife) || IsItemBindAndUse(kEliteLife); }
bool UserManager::AutoPotionSD() { return useBound(kShield) || IsItemBindAndUse(kEliteShield); }

PACKETS(Always, {CHARACTER_POWERS, to<&UserManager::UpdatePowers>}, {EXPERIENCE, to<&UserManager::HandleExperience>},
        {ADD_EXPERIENCE, to<&UserManager::HandleAddExperience>})
