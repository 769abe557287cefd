// Settings that are felt at once: {channel, setting, value when nothing is stored, what happens}. Components of a scene
// keep them in effect: they apply what is stored when they come alive, and follow the channels from then on.
#pragma once
#include "assets/channel.h"
#include "data/settings.h"

// The first two fields of a row, of a channel in SettingChannel (app/channels.h).
#define FLAG(name) []() -> BoolEventChannelSO* { return SettingChannel::name.get(); }, nullptr
#define NUMBER(name) nullptr, []() -> IntEventChannelSO* { return SettingChannel::name.get(); }

struct SettingRow {
  BoolEventChannelSO* (*flag)() = nullptr;  // one of the two
  IntEventChannelSO* (*number)() = nullptr;
  SettingId setting = SettingId::None;  // None: only the channel counts
  i32 otherwise = 0;
  std::function<void(i32)> apply;
};
void FollowSettings(Thing* owner, const std::vector<SettingRow>&);
