#include "realm/arena.h"

#include "items/item_kind.h"
#include "map/tile_grid.h"
#include "net/packet_text.h"
#include "realm/items.h"
#include "realm/world.h"

using enum PacketCode;
using When = ArenaWhen;

namespace {
constexpr f64 kStep = 0.25;  // seconds
constexpr sv kPoints = "points";

std::string unquoted(std::string name) {  // it comes into a packet's text
  std::ranges::replace(name, '"', '\'');
  return name;
}
}  // namespace

void Arena::Begin() {
  lostAt_.reset();
  last_ = Now();
  step_ = &play_.steps[0];
  restore(*player_);
  counted_["tier"] = tier_;
  LetFight(true);
  for (auto& m : step_->moments) always_.push_back({m, last_});
  Do(step_->deeds, {});
  if (play_.steps.size() > 1) Go(play_.steps[1].name);
  Tick();
}
void Arena::LetFight(bool on) {
  if (play_.start || player_->character->world != start_.world) return;
  constexpr i32 kSize = TileGrid::MAP_SIZE;
  const auto& ground = player_->realm.ground(start_.world);
  for (i32 z = 0; z < kSize; ++z)
    for (i32 x = 0; x < kSize; ++x) {
      const i32 from = x;
      while (x < kSize && ground.Get(f32(x), f32(z)) & TileType::Safe) ++x;
      if (x > from)
        player_->send(OutPacket(ZONE_ATTRIBUTE)
                          .AddUInt8(TileType::Safe)
                          .AddBool(!on)
                          .AddInt32(from)
                          .AddInt32(z)
                          .AddInt32(x - 1)
                          .AddInt32(z));
    }
  OutPacket here(POSITION);  // its client looks anew where it stands
  player_->send(here.AddUInt32(player_->account->unitIndex()).AddFloat(PlayerAt().x).AddFloat(PlayerAt().y).AddFloat(180));
}
f64 Arena::Now() const { return player_->realm.now() - waited_; }
f64 Arena::Lasts(f64 seconds) const { return std::max(seconds / player_->realm.pace, std::min(seconds, 2.0)); }

// ---- what happens
void Arena::Tick() {
  if (leaves_ && Now() >= *leaves_) return Leave(*player_);
  const f64 now = Now(), passed = std::min(now - std::exchange(last_, now), 4 * kStep);
  for (auto& f : fighters_) Act(f, passed);
  Watches(always_), Watches(now_);
  if (ends_ && now >= ends_) ends_ = 0, Happen(When::Time);
  player_->after(kStep, [me = std::weak_ptr(player_->arena)](Peer& p) {
    if (p.arena && p.arena == me.lock()) p.arena->Tick();
  });
}
bool Arena::IsDue(Watch& w, ArenaCause& why) {
  const f64 now = Now();
  const ArenaMoment& m = w.moment;
  why.group = m.group;
  if (m.kind == When::After) return !w.isOver && now - w.since >= Lasts(m.seconds);
  if (m.kind == When::Every) return now - w.since >= m.seconds ? w.since = now, true : false;
  if (m.kind == When::All) return !w.isOver && Value("all", why) != "0" && Value("left", why) == "0";
  if (m.kind == When::Counted) return !w.isOver && counted_[m.group] >= m.number;
  if (m.kind != When::At && m.kind != When::Away) return false;
  bool isThere = false;
  if (m.group == "me") {
    isThere = !isAway(*player_) && distance(PlayerAt(), m.at) <= m.reach;
  } else {
    auto f = std::ranges::find_if(
        fighters_, [&](auto& one) { return one.IsThere() && one.kind.group == m.group && distance(one.At(), m.at) <= m.reach; });
    isThere = f != fighters_.end();
    why.about = isThere ? &*f : nullptr;
  }
  if (m.kind == When::Away) return std::exchange(w.isOver, isThere) && !isThere;  // isOver: it is there
  if (!isThere || w.who != why.about) w.since = 0, w.isOver = false;
  w.who = why.about;
  if (isThere && w.since == 0) w.since = now;
  return isThere && !w.isOver && now - w.since >= Lasts(m.seconds);
}
void Arena::Watches(std::vector<Watch>& all) {
  const ArenaStep* during = step_;
  for (size_t i = 0; i < all.size() && step_ == during; ++i) {
    ArenaCause why;
    if (!IsDue(all[i], why)) continue;
    all[i].isOver = all[i].moment.kind != When::Away;
    Do(all[i].moment.deeds, why);
  }
}
void Arena::Happen(When kind, Fighter* about, PacketCode asked) {
  const ArenaStep* during = step_;
  for (auto* all : {&always_, &now_})
    for (size_t i = 0; i < all->size() && step_ == during; ++i) {
      auto& m = (*all)[i].moment;
      if (m.kind != kind || (about && m.group != about->kind.group) || (kind == When::Asked && m.asked != asked)) continue;
      Do(m.deeds, {about, m.group});
    }
}
void Arena::Do(const std::vector<ArenaDeed>& deeds, const ArenaCause& why) {
  for (auto& deed : deeds) deed(*this, why);
}
void Arena::Go(sv name) {
  step_ = play_.Step(name);
  now_.clear();
  for (auto& m : step_->moments) now_.push_back({m, Now()});
  Do(step_->deeds, {});
}

void Arena::Fell(u32 unit, u32 by) {
  Fighter* f = Find(unit);
  if (!f) return;
  tellWorld(*player_, OutPacket(DIE).AddUInt32(unit).AddUInt32(by));
  if (!f->kind.creature) CarryAway(*f);
  f->ready = Now() + f->kind.again;
  if (Fighter* winner = Find(by)) winner->points += f->kind.worth;
  else if (by == player_->account->unitIndex()) Count(kPoints, f->kind.worth);
  Happen(When::One, f);
  if (by == player_->account->unitIndex()) Happen(When::Mine, f);
}
void Arena::PlayerFell() {
  if (isRewarded_) return;  // it is decided
  Count("deaths", 1);
  Happen(When::Died);
}

// ---- what its play does
std::string Arena::Value(sv word, const ArenaCause& why) {
  const Fighter* f = why.about;
  const sv group = f && why.group.empty() ? sv(f->kind.group) : why.group;
  auto count = [&](auto test) {
    return str(
        std::ranges::count_if(fighters_, [&](auto& one) { return one.kind.group == group && !one.isRemoved && test(one); }));
  };
  auto part = [](const Fighter& one, Vec2 at) {  // of its way, in percent
    const f32 whole = one.kind.goal ? distance(one.home, *one.kind.goal) : 0;
    return whole > 0 ? std::clamp(100 - i32(distance(at, *one.kind.goal) * 100 / whole), 0, 100) : 0;
  };
  if (word == "me") return str(player_->account->unitIndex());
  if (word == "name" || (word == "who" && !f)) return unquoted(player_->character->name);
  if (word == "who") return unquoted(NameOf(*f));
  if (word == "it") return str(f ? f->unit : 0);
  if (word == "clock") return str(i32(std::max(std::ceil(ends_ - Now()), 0.0)));
  if (word == "minutes") return str(i32(std::ceil(std::max(ends_ - Now(), 0.0) / 60)));
  if (word == "all") return count([](auto&) { return true; });
  if (word == "left") return count([](auto& one) { return one.IsThere(); });
  if (word == "fallen") return count([](auto& one) { return !one.IsThere(); });
  if (word == "x") return str(i32(PlayerAt().x));
  if (word == "z") return str(i32(PlayerAt().y));
  if (word == "experience") return str(experience_);
  if (word == "gold") return str(gold_);
  if (word == "advance" || word == "mine") {  // of the one that is furthest, and where the player is on the same way
    i32 most = 0;
    for (auto& one : fighters_)
      if (one.kind.group == group && (word == "mine" || one.IsThere()))
        most = std::max(most, part(one, word == "mine" ? PlayerAt() : one.At()));
    return str(most);
  }
  return str(counted_[std::string(word)]);
}
void Arena::Send(const std::string& packet, const ArenaCause& why) {
  constexpr PacketCode kAddUp[] = {ZONE_ATTRIBUTE, EVENT_WILDSPIRE_ZONE, CASTLE_SIEGE_SWITCH, OSTRA_WAR_PEDESTAL_STATE,
                                   TOURNAMENT_TEAM_VIEWPORT};  // of the others only the last one counts
  auto isClock = [](sv word) { return word == "clock" || word == "minutes"; };
  const std::string said = filledIn(packet, [&](sv word) { return isClock(word) ? str("$", word) : Value(word, why); });
  const OutPacket whole = ParsePacket(filledIn(said, [&](sv word) { return Value(word, why); }), true);
  const auto code = PacketCode(whole.Code());
  const bool addsUp = std::ranges::find(kAddUp, code) != std::end(kAddUp);
  std::erase_if(told_, [&](const Told& t) { return t.code == code && (!addsUp || t.packet == said); });
  told_.push_back({code, said});
  tellWorld(*player_, whole);
}
void Arena::TellOfEach(sv group, const std::string& packet) {
  for (auto& f : fighters_)
    if (f.IsThere() && f.kind.group == group) Send(packet, {&f, group});
}
void Arena::Sink(Vec2 from, Vec2 to) {
  auto isOut = [&](Vec2 at) { return at.x < from.x || at.y < from.y || at.x >= to.x + 1 || at.y >= to.y + 1; };
  for (size_t i = 0; i < fighters_.size(); ++i)
    if (auto& f = fighters_[i]; f.IsThere() && isOut(f.At())) f.body.life = 0, Fell(f.unit, 0);
  if (!isAway(*player_) && isOut(PlayerAt())) fellPlayer(*player_, inWords(*player_, 205316));
}
void Arena::SetClock(f64 seconds, bool isShown) {
  ends_ = seconds > 0 ? Now() + Lasts(seconds) : 0;
  if (isClockShown_ = isShown; isShown) SendClock();
}
void Arena::SendClock() {
  player_->send(OutPacket(TIMER).AddUInt8(ends_ > 0).AddUInt32(u32(std::ceil(std::max(ends_ - Now(), 0.0)))));
}
void Arena::Remove(sv group, const ArenaCause& why) {
  for (auto& f : fighters_)
    if (group == "it" ? &f == why.about : f.kind.group == group) Dismiss(f);
}
void Arena::Heal(sv group) {
  if (group == "me" && !isAway(*player_)) restore(*player_);
  for (auto& f : fighters_)
    if (f.IsThere() && f.kind.group == group) {
      f.body.life = f.body.mostLife;
      tellWorld(*player_, OutPacket(HP).AddUInt32(f.unit).AddUInt8(100));
    }
}
void Arena::Put(sv group, Vec2 at, const ArenaCause& why) {
  for (auto& f : fighters_)
    if (group == "it" ? &f == why.about : f.kind.group == group) {
      f.body.x = at.x, f.body.z = at.y, f.way.clear();
      player_->send(OutPacket(POSITION).AddUInt32(f.unit).AddFloat(at.x).AddFloat(at.y).AddFloat(f.kind.faces));
    }
}
void Arena::SendRanking(sv group) {
  struct Row {
    std::string name;
    i32 points;
  };
  std::vector<Row> all{{player_->character->name, counted_[std::string(kPoints)]}};
  for (auto& f : fighters_)
    if (f.kind.group == group) all.push_back({NameOf(f), f.points});
  std::ranges::stable_sort(all, std::greater(), &Row::points);
  OutPacket ranking(EVENT_FIENDCOURT_RANKING);
  auto add = [&](const Row& r) {
    const i64 mine = counted_[std::string(kPoints)];  // what the others got is in the same relation
    auto part = [&](i64 whole) { return mine > 0 ? whole * r.points / mine : 0; };
    ranking.AddString(r.name).AddInt32(r.points).AddInt64(part(experience_)).AddInt64(part(gold_));
  };
  const auto me = std::ranges::find(all, player_->character->name, &Row::name);
  ranking.AddUInt8(u8(me - all.begin())).AddUInt8(u8(all.size()));
  for (auto& row : all) add(row);
  add(*me);
  player_->send(ranking);
}
void Arena::Reward() {  // a point is worth as much as a beast of the player's own level
  if (std::exchange(isRewarded_, true)) return;
  const i32 level = player_->character->level;
  const i64 points = std::max(counted_[std::string(kPoints)], 0);
  gold_ = points * (10 + 8 * level);
  if (gold_) giveGold(*player_, gold_), tellGain(*player_, {.id = CURRENCY_TYPE::ZEN}, gold_);
  if (points) experience_ = gainExperience(*player_, points * 10 * level);
}

void Arena::Gift() {
  if (!play_.event || play_.event->gifts.empty()) return;
  auto& all = play_.event->gifts;
  const u16 id = all[size_t(roll(0, i32(all.size()) - 1))];
  constexpr u16 kHandful = 10;  // of what comes in piles
  const auto* facts = player_->realm.tables.item(id);
  const u16 whole = facts ? std::max<u16>(facts->durability, 1) : u16(1);
  Give({.id = id, .durability = facts && facts->isGear() ? whole : std::min(whole, kHandful)});
}

void addArenas(Realm& realm) {
  realm.clientLeft = [before = realm.clientLeft](Peer& p) {
    before(p);
    Arena::Wait(p);
  };
  std::set<PacketCode> asked;
  for (auto& [name, play] : arenaPlays())
    for (auto& step : play.steps)
      for (auto& m : step.moments)
        if (m.kind == When::Asked) asked.insert(m.asked);
  for (PacketCode code : asked)
    realm.on(code, [code](Peer& p, InPacket&) {
      if (p.arena) p.arena->Asked(code);
    });
}
