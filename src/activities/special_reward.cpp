#include "activities/special_reward.h"

using namespace SpecialRewardFlags;

bool SpecialRewardItemData::IsExpired() const { return Flags.HasId(EXPIRATION_DATE) && RemainingTimer.GetRemainingTime() == 0; }
bool SpecialRewardItemData::IsCoolingDown() const {
  return Flags.HasId(PURCHASE_COOLDOWN) && PurchaseTimer.GetRemainingTime() > 0;
}
bool SpecialRewardItemData::IsUsable() const {
  if (IsExpired()) return false;
  const bool isFree = !Flags.HasId(PURCHASE_LIMIT) || PurchaseAmount < PurchaseMaxAmount;
  return isFree || (Flags.HasId(PURCHASE_COOLDOWN) && !IsCoolingDown());
}
SpecialRewardItemData SpecialRewardItemData::Read(InPacket& p, u32 section) {
  SpecialRewardItemData r;
  r.SectionId = section;
  r.Id = p.GetUInt32();
  r.Item = ::Item::ConvertFromPacket(p);
  r.Flags.Read(p);
  if (r.Flags.HasId(PRICE)) r.Price = p.GetInt32();
  if (r.Flags.HasId(BUILD_DATA)) r.BuildData = p.GetString();
  if (r.Flags.HasId(EVENT)) r.EventId = p.GetUInt32(), r.EventName = p.GetString();
  if (r.Flags.HasId(EXPIRATION_DATE)) r.RemainingTimer.SetTime(p.GetInt32());
  if (r.Flags.HasId(PURCHASE_LIMIT)) r.PurchaseAmount = p.GetInt32(), r.PurchaseMaxAmount = p.GetInt32();
  if (r.Flags.HasId(PURCHASE_COOLDOWN)) r.PurchaseTimer.SetTime(p.GetInt32());
  return r;
}
