#include "activities/windows/achievement_item.h"

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "data/database.h"
#include "data/my_util.h"
#include "events/event_manager.h"
#include "ui/extensions.h"

COMPONENT(UIAchievementItem, Component, _claimButton, _nameText, _countText, _timeText, _bar, _rewards, _completed,
          _additionalButton, _badge, _claimedFrame, _tierFrame, _digits, _rewardPool, _sendClaimEvent, OnClickClaim)

static constexpr i32 kReachedColor = 4;  // in the palette

// ---- what is to be done -------------------------------------------------------------------------------------------
AchievementGoal AchievementGoal::Read(InPacket& p) {
  AchievementGoal goal;
  goal.condition = p.GetUInt16();
  for (auto& one : goal.parameters) one = {p.GetInt32(), p.GetUInt8()};
  return goal;
}
std::string AchievementGoal::ToString(i32 target) const {
  auto shown = [&](size_t i) { return UIAchievementItem::GetParamValue(parameters[i].value, parameters[i].kind); };
  return formatted(LanguageManager::GetText(LanguageFile::AchievementsConditions, condition), target, shown(0), shown(1),
                   shown(2));
}
std::string UIAchievementItem::GetParamValue(i32 value, u8 kind) {
  enum Kind : u8 { MonsterName = 1, MapName, ItemName, RecipeName, EventName };
  switch (kind) {
    case MonsterName: return LanguageManager::GetText(LanguageFile::Monster, value);
    case MapName: return LanguageManager::GetText(LanguageFile::WorldName, value);
    case ItemName: return LanguageManager::GetText(LanguageFile::ItemName, value);
    case RecipeName: return LanguageManager::GetText(LanguageFile::MixName, value);
    case EventName: return value >= 0 && value <= 255 ? EventManager::GetEventName(u8(value)) : "";
    default: return str(value);
  }
}

// ---- the row ------------------------------------------------------------------------------------------------------
void UIAchievementItem::Parse(InPacket& p, bool isUpdate, AchivementTypeItem type) {
  _type = type;
  if (!isUpdate) {
    ID = p.GetUInt32();
    Tier = p.GetUInt32();
  }
  const auto goal = AchievementGoal::Read(p);
  const i32 progress = p.GetInt32(), target = p.GetInt32();
  const std::string time = p.GetString();
  const u8 state = p.GetUInt8();
  const auto rewards = p.GetList(p.GetUInt8(), [](InPacket& e) { return std::make_shared<Item>(Item::ConvertFromPacket(e)); });

  const std::string icon = str("T_", DatabaseManager::GetQuestIcon(goal.condition), "_Icon");
  _tierFrame->setSprite(AssetManager::LoadSprite(AssetBundleID::DAILIES, "Icons/", "DailiesAtlas", icon));
  ShowTier();

  _nameText->set(goal.ToString(target));
  _countText->set(state == Claimed ? "" : str(progress, "/", target));
  _bar->SetFillAmount(target > 0 ? f32(progress) / f32(target) : 0);
  _timeText->set(type != Achievement ? TextManager::GetText(1114) : time.empty() ? "" : MyUtil::BuildString(2364, time));
  EngineExtensions::SetColorId(*_timeText, kReachedColor);

  _timeText->object->setActive(state == Claimed);
  if (_claimedFrame) _claimedFrame->setActive(state == Claimed);
  _completed->setActive(state == Reached);
  _bar->object->setActive(state != Claimed);
  _claimButton->object->setActive(state != Claimed);
  _claimButton->setInteractable(state == Reached);
  for (Text* t : {_nameText.get(), _countText.get()}) {
    if (state == Reached) EngineExtensions::SetColorId(*t, kReachedColor);
    else t->setColor({});
  }

  _rewardPool->AddAll(_rewards.get());
  if (state == Claimed) return;
  for (auto& item : rewards)
    if (auto* slot = _rewardPool->Get<UIItemSlotSimple>(_rewards.get())) slot->Assign(item);
}
void UIAchievementItem::ShowTier() {  // each ten tiers have digits of their own look
  const u32 tens = Tier / 10, ones = Tier % 10;
  const bool hasBadge = _type == Achievement;
  auto digit = [&](size_t place, u32 number) {
    if (place >= _digits.size() || !_digits[place]) return;
    if (hasBadge)
      _digits[place]->setSprite(
          AssetManager::LoadSprite(AssetBundleID::ACHIEVEMENTS, "Icons/", "AchievementsAtlas", str("T", tens + 1, "_", number)));
    _digits[place]->setAlpha(hasBadge ? 1 : 0);
  };
  digit(0, tens ? tens : ones);
  digit(1, ones);
  _additionalButton->setActive(hasBadge && tens > 0);
  _badge->setActive(hasBadge);
}

void UIAchievementItem::OnClickClaim() {  // the window sends it: rows change hands
  if (_type == Achievement) the<AchievementClaims>().OnClaim.raise(*this);
  else if (_sendClaimEvent) _sendClaimEvent->RaiseEvent(_type);
}
