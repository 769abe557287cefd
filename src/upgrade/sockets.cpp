#include "upgrade/sockets.h"

#include "data/database.h"
#include "data/engine_extensions.h"
#include "data/my_util.h"

std::string SocketSeed::GetText() const {
  if (!*this) return "";
  const std::string& text = LanguageManager::GetText(LanguageFile::ItemSocketToolTip, Option->Id);
  return EngineExtensions::SetColorID(formatted(text, Option->GetValue(Seed->Level)), ItemColorType::OPTION);
}
SocketSeed SocketSeed::Of(const Item& item) {
  auto* seed = DatabaseManager::GetItemSocketSeed(item.Id);
  return {seed, seed ? DatabaseManager::GetItemSocket(seed->Type, item.level) : nullptr};
}
SocketSeed SocketSeed::In(const GradedOptionData& socket) {
  auto* option = DatabaseManager::GetItemSocket(socket.Id);
  return {option ? DatabaseManager::GetItemSocketSeed(option->Type, socket.Grade) : nullptr, option};
}

namespace {
bool isReached(const Item& gem, i32 socket) {  // all ranks before it are high enough
  for (i32 before = 0; before < socket; ++before) {
    auto rank = gem.GetQueltOption(before);
    if (!rank || rank->Grade < ItemDefine::MIN_QUELT_RANK_LEVEL) return false;
  }
  return true;
}
}  // namespace

QueltSocket QueltSocket::Of(const Item& gem, i32 socket) {
  QueltSocket s;
  if (auto entry = gem.GetQueltOption(socket)) {
    s.Level = entry->Grade;
    if (auto* row = DatabaseManager::GetItemQuelt(gem.Id, socket + 1, entry->Id)) s.OptionId = row->Id, s.Assigned = true;
  } else {
    s.ReadyToUnlock = isReached(gem, socket);
  }
  s.Available = isReached(gem, socket) && (s.ReadyToUnlock || (s.Assigned && s.Level < ItemDefine::MAX_QUELT_LEVEL - 1));
  return s;
}
QueltUpgradeData::Kind QueltUpgradeData::GetType(const Item& gem, i32 socket) {
  const auto s = QueltSocket::Of(gem, socket);
  return !s.Available ? Nothing : s.ReadyToUnlock ? OpenRank : RaiseLevel;
}
