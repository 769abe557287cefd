// Rows of the guild windows, of which one is chosen: members, and guilds with their emblem.
#pragma once
#include "engine/ui/text.h"
#include "ui/list.h"

class InPacket;

struct GuildChoice : UIScrollViewItem {
  u32 Id = 0;
  std::string Name;
  bool IsOn = false;
};
struct GuildMember : GuildChoice {
  static constexpr u16 kOffline = 0xFFFF;
  u8 Class = 0, Ranking = 0;
  u16 ChannelId = kOffline;
  i32 OfflineTime = 0;  // seconds
  bool IsOnline() const { return ChannelId != kOffline; }
  std::string State(bool exact) const;
  static ScrollItem Read(InPacket&);
};
struct GuildEntry : GuildChoice {
  i32 Members = 0;
  Ref<Sprite> Emblem;
  static ScrollItem Read(InPacket&);
};

struct GuildLists : Component {  // the window above the rows
  virtual void HandleSelect(u32 id) = 0;
  static void Choose(UIScrollRect&, u32 id);
  template <class T>
  static T* Find(const UIScrollRect& list, u32 id) {
    for (auto& row : list.Data())
      if (auto* t = static_cast<T*>(row.get()); t->Id == id) return t;
    return nullptr;
  }
};

struct UIGuildChoice : UIScrollComponent {
  Need<Toggle> _toggle;
  Need<Text> _name;
  void UpdateView(UIScrollViewItem&) override;
  void onCreate() override;

 private:
  u32 _id = 0;
};
struct UIGuildMember : UIGuildChoice {
  Need<Text> _class, _rank, _state;
  Need<Image> _avatar, _crown, _lamp;
  std::vector<Color> _crowns;  // by rank
  Color _online, _offline;     // of the lamp
  void UpdateView(UIScrollViewItem&) override;
};
struct UIGuildEntry : UIGuildChoice {
  Need<Text> _members;
  Need<Image> _emblem;
  void UpdateView(UIScrollViewItem&) override;
};
