#include "social/social_rows.h"

#include "data/language.h"
#include "engine/core/clock.h"
#include "net/packet.h"

OfflineTimer::OfflineTimer(i32 seconds) : _offlineTime(seconds), _lastConnectionTick(Time::wall()) {}
i64 OfflineTimer::Get() const { return _offlineTime + i64(std::floor(Time::wall() - _lastConnectionTick)); }

ScrollItem SocialPlayer::ReadBlocked(InPacket& p) {
  auto s = std::make_shared<SocialPlayer>();
  s->Id = p.GetUInt32();
  s->Name = p.GetString();
  return s;
}
ScrollItem SocialPlayer::ReadRequest(InPacket& p) {
  auto s = ReadBlocked(p);
  static_cast<SocialPlayer&>(*s).ClassID = p.GetUInt8();
  return s;
}
ScrollItem SocialFriend::Read(InPacket& p) {
  auto f = std::make_shared<SocialFriend>();
  f->Id = p.GetUInt32();
  f->Name = p.GetString();
  f->ClassID = p.GetUInt8();
  f->Online = p.GetBool();
  f->OfflineTime = OfflineTimer(p.GetInt32());
  return f;
}
void SocialFriend::Sort(std::vector<ScrollItem>& all) {
  auto key = [](const ScrollItem& i) {
    auto& f = static_cast<SocialFriend&>(*i);
    return std::pair(!f.Online, f.OfflineTime.Get());
  };
  std::ranges::stable_sort(all, {}, key);
}

std::string Mail::ReadText(InPacket& p) { return p.GetUInt8() ? TextManager::GetText(p.GetInt32()) : p.GetString(); }
ScrollItem Mail::Read(InPacket& p) {
  auto m = std::make_shared<Mail>();
  m->Id = p.GetUInt32();
  m->IsRead = p.GetBool();
  m->From = ReadText(p);
  m->Subject = ReadText(p);
  m->RemainingTime = p.GetUInt32();
  m->System = p.GetUInt8();
  m->Attachment = p.GetBool();
  return m;
}
