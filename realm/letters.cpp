// Friends who come and go, and letters: from them, from the market, and whatever players write to each other. And the notices of
// the town, which may name a letter.
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;

namespace {
struct Person {
  u32 id = 0;
  std::string name;
  u8 classByte = 0;
  bool online = false;
  i32 away = 0;  // seconds
};
const std::array kPeople{Person{90000, "Ilse Varn", 12 << 4, true}, Person{90001, "Old Tam", 1 << 4, true},
                         Person{90002, "Quill", 0, false, 3600}, Person{90010, "Wick", 2 << 4, false, 1'043'200},
                         Person{90011, "Sorrel", 12 << 4, true}};
const Person* neighbour(const std::string& name) {  // players can't type the blanks of some
  auto plain = [](std::string s) { return std::erase(s, ' '), s; };
  const auto who = std::ranges::find(kPeople, plain(name), [&](auto& p) { return plain(p.name); });
  return who == kPeople.end() ? nullptr : &*who;
}

constexpr u32 kWelcome = 1;  // the first letter that one gets
constexpr const char* kLamplight = "#EBC25A";

struct Letter {
  u32 id = 0, fromId = 0;
  std::string from, subject, text;
  bool system = false, isRead = false;
  std::map<u8, RealmItem> items = {};
  f64 arrives = 0;  // in the realm's time; the first ones have been there from its beginning
};
struct Notice {
  u32 id = 0;
  std::string title, text, color;
  f64 at = 0;  // by the realm's clock
  u32 letter = 0;
  bool isRead = false;
};
struct Post {
  std::vector<Person> friends, requests, blocked;
  std::vector<Letter> letters, onTheWay;
  std::vector<Notice> notices;
  u32 written = 0;
  Letter* find(u32 id) {
    auto i = std::ranges::find(letters, id, &Letter::id);
    return i == letters.end() ? nullptr : &*i;
  }
  void add(Letter letter) {
    letter.id = ++written;
    letters.insert(letters.begin(), std::move(letter));
  }
  const Notice& add(Notice notice) {
    notice.id = ++written;
    return *notices.insert(notices.begin(), std::move(notice));
  }
};
using Office = std::shared_ptr<std::map<u32, Post>>;  // by character
RealmItem betterWeapon(const Peer& p) {               // than one begins with, and of one's own trade
  constexpr i16 kWeapon = 0;
  const ItemFacts* best = nullptr;
  for (auto* gear : p.realm.tables.gearFor(p.character->classId, p.character->level))
    if (gear->slot == kWeapon && (!best || gear->worth > best->worth)) best = gear;
  return best ? p.realm.tables.fresh(best->id, 1, 3) : RealmItem();
}
Post& postOf(const Office& office, Peer& p) {
  auto [place, isNew] = office->try_emplace(p.character->id);
  Post& post = place->second;
  if (!isNew) return post;
  post.add({.from = "Thornwater",
            .subject = inWords(p, 205330),
            .text = inWords(p, 205331),
            .system = true,
            .items = {{0, {.id = 7169, .durability = 20}}}});
  post.add({.fromId = 90001,
            .from = "Old Tam",
            .subject = inWords(p, 205332),
            .text = inWords(p, 205333),
            .items = {{0, p.realm.tables.fresh(41)}}});
  post.add({.fromId = 90000,
            .from = "Ilse Varn",
            .subject = inWords(p, 205334),
            .text = inWords(p, 205335),
            .items = {{0, {.id = 7169, .durability = 10}}, {1, betterWeapon(p)}}});
  post.add(Notice{.title = inWords(p, 205337), .text = inWords(p, 205338), .at = p.realm.now() - 7200});
  post.add(Notice{.title = inWords(p, 205339),
                  .text = inWords(p, 205340),
                  .color = kLamplight,
                  .at = p.realm.now() - 45,
                  .letter = kWelcome});
  return post;
}

OutPacket& addPerson(OutPacket& p, const Person& who) {
  return p.AddUInt32(who.id).AddString(who.name).AddUInt8(who.classByte).AddBool(who.online).AddInt32(who.away);
}
void notify(const Office& office, Peer& p, bool isNew) {
  Post& post = postOf(office, p);
  if (isNew) p.send(OutPacket(MAIL_NOTIFICATION).AddUInt8(0));
  p.send(OutPacket(MAIL_NOTIFICATION).AddUInt8(3).AddInt32(i32(std::ranges::count_if(post.letters, [](auto& l) {
    return !l.isRead;
  }))));
}
void sendLetters(const Office& office, Peer& p, InPacket& in) {
  constexpr i64 kKept = 14 * 86400;
  bool system = in.GetBool();
  OutPacket list(MAIL_LIST);
  list.AddBool(system).AddInt32(50);
  for (auto& l : postOf(office, p).letters)
    if (l.system == system)
      list.AddUInt32(l.id)
          .AddBool(l.isRead)
          .AddUInt8(0)
          .AddString(l.from)
          .AddUInt8(0)
          .AddString(l.subject)
          .AddUInt32(u32(std::max<i64>(kKept - i64(p.realm.now() - l.arrives), 0)))
          .AddUInt8(l.system)
          .AddBool(!l.items.empty());
  p.send(list);
}
void openLetter(const Office& office, Peer& p, InPacket& in) {
  u32 id = in.GetUInt32();
  Letter* l = postOf(office, p).find(id);
  OutPacket answer(MAIL_OPEN);
  answer.AddUInt32(id).AddUInt8(!l);
  if (l) {
    l->isRead = true;
    answer.AddUInt32(l->fromId).AddUInt8(0).AddString(l->from).AddUInt8(0).AddString(l->subject);
    answer.AddUInt8(0).AddString(l->text).AddUInt8(l->system).AddUInt8(0).AddString("");
    for (auto& [slot, item] : l->items) addRecord(answer.AddUInt8(slot), item).AddInt64(0);
  }
  p.send(answer);
  notify(office, p, false);
}
bool takeAll(Peer& p, Letter& l) {
  Exchange all;
  for (auto& [slot, item] : l.items) all.comes.push_back(item);
  if (exchange(p, all) != Missing::Nothing) return false;
  l.items.clear();
  return true;
}
void deliver(const Office& office, Peer& p, InPacket& in) {
  std::string to = in.GetString(), subject = in.GetString(), text = in.GetString();
  Letter letter{.fromId = p.character->id, .from = p.character->name, .subject = subject, .text = text, .arrives = p.realm.now()};
  for (auto& other : std::vector(p.realm.peers))
    if (other->character && other->character->name == to) {
      postOf(office, *other).add(letter);
      notify(office, *other, true);
      return p.send(OutPacket(MAIL_SEND).AddUInt8(0));
    }
  auto* who = neighbour(to);
  p.send(OutPacket(MAIL_SEND).AddUInt8(!who));
  if (!who) return;
  constexpr f64 kTakes = 8;  // seconds
  postOf(office, p).onTheWay.push_back({.fromId = who->id,
                                        .from = who->name,
                                        .subject = "Re: " + subject,
                                        .text = inWords(p, 205336),
                                        .arrives = p.realm.now() + kTakes});
}
void bringLetters(const Office& office, Peer& p) {
  if (!p.isThere) return;
  Post& post = postOf(office, p);
  while (!post.onTheWay.empty() && p.realm.now() >= post.onTheWay.front().arrives) {
    post.add(std::move(post.onTheWay.front()));
    post.onTheWay.erase(post.onTheWay.begin());
    notify(office, p, true);
  }
}

// ---- notices
void countNotices(const Office& office, Peer& p) {  // those that nobody has read
  auto& all = postOf(office, p).notices;
  p.send(OutPacket(NOTIFICATION_BUTTON).AddInt32(i32(std::ranges::count(all, false, &Notice::isRead))));
}
OutPacket& addNotice(OutPacket& packet, const Notice& n, f64 now) {
  packet.AddUInt32(n.id).AddString(n.title).AddInt32(0).AddString(n.text).AddInt32(0);
  return packet.AddUInt32(u32(now - n.at)).AddBool(n.isRead).AddUInt32(n.letter).AddString(n.color);
}
void sendNotices(const Office& office, Peer& p, InPacket& in) {
  constexpr i32 kOnAPage = 6;
  auto& all = postOf(office, p).notices;
  const i32 pages = std::max((i32(all.size()) + kOnAPage - 1) / kOnAPage, 1), page = std::clamp(in.GetInt32(), 1, pages);
  OutPacket list(NOTIFICATION_LIST);
  list.AddInt32(page).AddInt32(pages);
  for (i32 i = (page - 1) * kOnAPage; i < std::min(page * kOnAPage, i32(all.size())); ++i)
    addNotice(list, all[size_t(i)], p.realm.now());
  p.send(list);
}
void readNotice(const Office& office, Peer& p, InPacket& in) {
  for (u32 id = in.GetUInt32(); auto& n : postOf(office, p).notices)
    if (n.id == id) n.isRead = true;
  countNotices(office, p);
}
void removeNotice(const Office& office, Peer& p, InPacket& in) {
  const u32 id = in.GetUInt32();
  std::erase_if(postOf(office, p).notices, [id](auto& n) { return n.id == id; });
  p.send(OutPacket(NOTIFICATION_REMOVE).AddUInt32(id));
  countNotices(office, p);
}
void lightLamps(const Office& office, Peer& p) {  // some while after the fireworks
  constexpr i32 kNoNewcomer = 20;
  constexpr i32 kLamps = 205341;
  if (p.character->level < kNoNewcomer || !isNews(p, kLamps)) return;
  OutPacket news(NOTIFICATION_ADD);
  const Notice lamps{.title = inWords(p, kLamps), .text = inWords(p, kLamps + 1), .color = kLamplight, .at = p.realm.now()};
  p.send(addNotice(news, postOf(office, p).add(lamps), p.realm.now()));
  countNotices(office, p);
}

void comeAndGo(const Office& office, Peer& p) {  // one of the friends
  p.after(25, [office](Peer& q) {
    if (!q.character) return;
    for (auto& who : postOf(office, q).friends)
      if (who.name == "Quill") {
        who.online = !who.online;
        who.away = 0;
        OutPacket state(SOCIAL_FRIEND_STATE);
        q.send(addPerson(state, who));
      }
    comeAndGo(office, q);
  });
}
Person personNamed(Realm& realm, const std::string& name) {
  if (auto* who = neighbour(name)) return *who;
  for (auto& peer : realm.peers)
    if (peer->character && peer->character->name == name) return {peer->character->id, name, peer->character->classId, true};
  return {};
}
void greet(const Office& office, Peer& p) {
  Post& post = postOf(office, p);
  OutPacket friends(SOCIAL_FRIEND_LIST), requests(SOCIAL_INCOMING_LIST), blocked(SOCIAL_BLOCKED_LIST);
  friends.AddInt32(i32(post.friends.size()));
  for (auto& who : post.friends) addPerson(friends, who);
  requests.AddInt32(i32(post.requests.size()));
  for (auto& who : post.requests) requests.AddUInt32(who.id).AddString(who.name).AddUInt8(who.classByte);
  blocked.AddInt32(i32(post.blocked.size()));
  for (auto& who : post.blocked) blocked.AddUInt32(who.id).AddString(who.name);
  for (auto* list : {&friends, &requests, &blocked}) p.send(*list);
  notify(office, p, false);
  countNotices(office, p);
  if (p.isThere) return;  // it has only changed maps
  p.after(260, [office](Peer& q) {
    if (q.character) lightLamps(office, q);
  });
  comeAndGo(office, p);
  p.after(12, [office](Peer& q) {
    if (!q.character) return;
    Post& post = postOf(office, q);
    const Person& sorrel = kPeople[4];
    auto knows = [&](auto& all) { return std::ranges::find(all, sorrel.id, &Person::id) != all.end(); };
    if (knows(post.friends) || knows(post.requests) || !isNews(q, sorrel.name)) return;
    post.requests.push_back(sorrel);
    q.send(OutPacket(SOCIAL_INCOMING_ADD).AddUInt32(sorrel.id).AddString(sorrel.name));
  });
}

}  // namespace

std::string friendNamed(const std::string& typed) {
  auto* who = neighbour(typed);
  return who && who->online ? who->name : "";
}
void addLetters(Realm& realm) {
  auto office = std::make_shared<std::map<u32, Post>>();
  realm.greetFriend = [office](Peer& p) { greet(office, p); };
  realm.dues.push_back([office](Peer& p) { bringLetters(office, p); });
  auto on = [&realm, office](PacketCode code, auto f) {  // for players in the world
    realm.on(code, [f, office](Peer& p, InPacket& in) {
      if (p.character) f(office, p, in);
    });
  };
  on(NOTIFICATION_LIST, sendNotices);
  on(NOTIFICATION_VIEW, readNotice);
  on(NOTIFICATION_REMOVE, removeNotice);
  on(MAIL_LIST, sendLetters);
  on(MAIL_OPEN, openLetter);
  on(MAIL_SEND, deliver);
  on(MAIL_REMOVE, [](const Office& office, Peer& p, InPacket& in) {
    u32 id = in.GetUInt32();
    Post& post = postOf(office, p);
    Letter* l = post.find(id);
    u8 code = !l ? 1 : l->items.empty() ? 0 : 2;
    if (code == 0) std::erase_if(post.letters, [id](auto& other) { return other.id == id; });
    p.send(OutPacket(MAIL_REMOVE).AddUInt32(id).AddUInt8(code));
  });
  on(MAIL_GET_ATTACHMENT, [](const Office& office, Peer& p, InPacket& in) {
    u32 id = in.GetUInt32();
    u8 slot = in.GetUInt8();
    Letter* l = postOf(office, p).find(id);
    u8 code = !l ? 1 : !l->items.contains(slot) ? 2 : exchange(p, {.comes = {l->items[slot]}}) == Missing::Nothing ? 0 : 4;
    if (code == 0) l->items.erase(slot);
    p.send(OutPacket(MAIL_GET_ATTACHMENT).AddUInt32(id).AddUInt8(slot).AddUInt8(code).AddBool(l && !l->items.empty()));
  });
  on(MAIL_COLLECT, [](const Office& office, Peer& p, InPacket& in) {
    u8 list = in.GetUInt8();
    u32 id = in.GetUInt32();
    Letter* l = postOf(office, p).find(id);
    u8 code = !l ? 1 : takeAll(p, *l) ? 0 : 4;
    if (code == 0) l->isRead = true;
    p.send(OutPacket(MAIL_COLLECT).AddUInt8(list).AddUInt8(code).AddUInt32(id));
    notify(office, p, false);
  });

  on(SOCIAL_FRIEND_ADD, [](const Office& office, Peer& p, InPacket& in) {
    Person who = personNamed(p.realm, in.GetString());
    auto& friends = postOf(office, p).friends;
    bool known = std::ranges::find(friends, who.id, &Person::id) != friends.end();
    u8 code = !who.id ? 2 : who.id == p.character->id ? 3 : known ? 4 : 0;
    OutPacket answer(SOCIAL_FRIEND_ADD);
    answer.AddUInt8(code);
    if (code == 0) friends.push_back(who), addPerson(answer, who);
    p.send(answer);
  });
  on(SOCIAL_BLOCKED_ADD, [](const Office& office, Peer& p, InPacket& in) {
    Person who = personNamed(p.realm, in.GetString());
    auto& blocked = postOf(office, p).blocked;
    bool known = std::ranges::find(blocked, who.id, &Person::id) != blocked.end();
    u8 code = !who.id ? 2 : who.id == p.character->id ? 3 : known ? 4 : 0;
    if (code == 0) blocked.push_back(who);
    p.send(OutPacket(SOCIAL_BLOCKED_ADD).AddUInt8(code).AddUInt32(who.id).AddString(who.name));
  });
  auto remove = [on](PacketCode code, std::vector<Person> Post::* list) {
    on(code, [=](const Office& office, Peer& p, InPacket& in) {
      u32 id = in.GetUInt32();
      std::erase_if(postOf(office, p).*list, [id](auto& who) { return who.id == id; });
      p.send(OutPacket(code).AddUInt8(0).AddUInt32(id));
    });
  };
  remove(SOCIAL_FRIEND_REMOVE, &Post::friends);
  remove(SOCIAL_BLOCKED_REMOVE, &Post::blocked);
  on(SOCIAL_INCOMING_RESPONSE, [](const Office& office, Peer& p, InPacket& in) {
    u32 id = in.GetUInt32();
    bool accepted = in.GetUInt8() == 1;
    Post& post = postOf(office, p);
    auto who = std::ranges::find(post.requests, id, &Person::id);
    if (who == post.requests.end()) return p.send(OutPacket(SOCIAL_INCOMING_RESPONSE).AddUInt8(2));
    Person person = *who;
    post.requests.erase(who);
    p.send(OutPacket(SOCIAL_INCOMING_RESPONSE).AddUInt8(0).AddUInt32(id));
    if (!accepted) return;
    post.friends.push_back(person);
    OutPacket state(SOCIAL_FRIEND_STATE);
    p.send(addPerson(state, person));
  });
}
