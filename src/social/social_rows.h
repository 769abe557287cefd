// Friends, requests, blocked players and mails, as the server tells of them and lists show them.
#pragma once
#include "ui/list.h"

class InPacket;

class OfflineTimer {  // goes on counting between two reports
 public:
  OfflineTimer() = default;
  explicit OfflineTimer(i32 seconds);
  i64 Get() const;

 private:
  i32 _offlineTime = 0;  // seconds, as reported
  f64 _lastConnectionTick = 0;
};

struct SocialPlayer : UIScrollViewItem {
  u32 Id = 0;  // of the character
  std::string Name;
  u8 ClassID = 0;  // the number of the class in the high half
  i32 Class() const { return ClassID >> 4; }
  static ScrollItem ReadRequest(InPacket&);
  static ScrollItem ReadBlocked(InPacket&);
};
struct SocialFriend : SocialPlayer {
  bool Online = false;
  OfflineTimer OfflineTime;
  static ScrollItem Read(InPacket&);
  static void Sort(std::vector<ScrollItem>&);  // who is there first, then who was seen last
};

struct Mail : UIScrollViewItem {
  u32 Id = 0;
  bool IsRead = false, IsSelected = false, Attachment = false;
  std::string From, Subject;
  u32 RemainingTime = 0;  // seconds
  u8 System = 0;          // 0: from a player
  static ScrollItem Read(InPacket&);
  static std::string ReadText(InPacket&);  // a number of a text, or the words themselves
};

template <class T>
T* FindRow(const std::vector<ScrollItem>& rows, u32 id) {
  for (auto& row : rows)
    if (auto* t = static_cast<T*>(row.get()); t->Id == id) return t;
  return nullptr;
}
