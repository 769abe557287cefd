// Those who fight in an arena look for the nearest foe by themselves, go there and strike. With nobody near they go to their
// goal.
#include "map/tile_grid.h"
#include "realm/arena.h"
#include "realm/items.h"

using enum PacketCode;

namespace {
constexpr u32 kFirstUnit = 200000;
bool areFoes(i32 a, i32 b) { return a != b; }
Vec2 unit(Vec2 way) { return way * (1 / std::max(length(way), 0.01f)); }

RealmCharacter dressed(const RealmTables& tables, const Fighter& f) {  // as well as its level allows
  RealmCharacter c{.classId = f.kind.classByte, .level = f.who.level, .name = f.name};
  equip(tables, c);
  for (auto* gear : tables.gearFor(c.classId, c.level)) {
    auto& worn = c.worn[u8(gear->slot)];
    if (auto* now = tables.item(worn.id); !now || now->worth < gear->worth) worn = {.id = gear->id, .level = 5};
  }
  return c;
}
}  // namespace

Fighter* Arena::Find(u32 unit) {
  const auto f = std::ranges::find(fighters_, unit, &Fighter::unit);
  return f == fighters_.end() ? nullptr : &*f;
}
std::string Arena::NameOf(const Fighter& f) const { return f.kind.creature ? creatureName(*player_, f.kind.creature) : f.name; }
std::vector<Foe> Arena::Foes() {
  std::vector<Foe> all;
  for (auto& f : fighters_)
    if (f.IsThere() && areFoes(f.side, 0) && !f.kind.isThing) all.push_back({f.unit, &f.who, &f.body});
  return all;
}

void Arena::Add(const FighterKind& kind) {
  if (!kind.isOpponent)
    for (Vec2 at : kind.places) AddAt(kind, at);
  else if (auto* opponent = neighbour(opponent_)) AddAt(kind, {opponent->x, opponent->z});
}
void Arena::AddAt(const FighterKind& kind, Vec2 at) {
  constexpr i32 kTier = 6;  // levels
  const u32 unit = kind.isOpponent ? opponent_ : kFirstUnit + u32(fighters_.size());
  const i32 level = std::max(player_->character->level + kind.level + kTier * tier_, 1);
  Fighter& f =
      fighters_.emplace_back(Fighter{.kind = kind, .unit = unit, .side = kind.side < 0 ? i32(unit) : kind.side, .home = at});
  f.who = {.creature = kind.creature,
           .kind = kind.isThing ? Inhabitant::kThing : Inhabitant::kMonster,
           .x = at.x,
           .z = at.y,
           .direction = kind.faces,
           .level = i16(std::min(level, 400)),
           .speed = kind.speed,
           .radius = kind.size,
           .scale = kind.scale,
           .wide = kind.wide};
  f.name = kind.isDouble ? player_->character->name : kind.isOpponent ? neighbourName(opponent_) : kind.name;
  f.body = {.x = at.x, .z = at.y};
  f.body.life = f.body.mostLife = std::max(i32(lifeOf(f.who) * kind.life / 100 / player_->realm.pace), 1);
  Show(f);
}
void Arena::Swap(sv group, const FighterKind& thing, const ArenaCause& why) {
  Fighter* nearest = nullptr;
  for (auto& f : fighters_)
    if (f.IsThere() && f.kind.group == group && why.about &&
        (!nearest || distance(f.At(), why.about->At()) < distance(nearest->At(), why.about->At())))
      nearest = &f;
  if (!nearest) return;
  AddAt(thing, nearest->home);
  Dismiss(*nearest);
}
void Arena::Show(const Fighter& f) {
  if (!f.IsThere()) return;
  if (f.kind.creature) return player_->send(creatureView(f.unit, f.who, f.body.x, f.body.z, f.body.percent()));
  const RealmCharacter looks = f.kind.isDouble     ? *player_->character
                               : f.kind.isOpponent ? looksOf(f.unit)
                                                   : dressed(player_->realm.tables, f);
  showPerson(*player_, f.unit, looks, f.At(), f.body.percent());
  if (f.kind.speed != kRunning) player_->send(OutPacket(VIEWPORT_MOVEMENT_SPEED).AddUInt32(f.unit).AddFloat(f.kind.speed));
  const bool isFoe = areFoes(f.side, 0);
  player_->send(OutPacket(PVP).AddUInt32(f.unit).AddBool(isFoe).AddBool(true).AddString(isFoe ? "D04A3A" : "3A7AD0"));
}

void Arena::CarryAway(const Fighter& f) {
  constexpr f64 kLies = 4;  // seconds
  player_->send(OutPacket(PVP).AddUInt32(f.unit).AddBool(false).AddBool(false).AddString(""));
  if (f.kind.again > 0) return;
  player_->after(kLies, [me = std::weak_ptr(player_->arena), unit = f.unit](Peer& p) {
    if (p.arena && p.arena == me.lock()) p.send(OutPacket(VIEWPORT_REMOVE).AddUInt8(0).AddUInt32(unit));
  });
}
void Arena::Dismiss(Fighter& f) {
  if (f.isRemoved || (!f.IsThere() && f.kind.again <= 0)) return;
  const bool wasThere = f.IsThere();
  f.isRemoved = true;
  if (!f.kind.isOpponent) return wasThere ? player_->send(OutPacket(VIEWPORT_REMOVE).AddUInt8(0).AddUInt32(f.unit)) : void();
  if (!wasThere) showPerson(*player_, f.unit, looksOf(f.unit), f.At());
  tellWorld(*player_, OutPacket(HP).AddUInt32(f.unit).AddUInt8(100));
  tellWorld(*player_, OutPacket(PVP).AddUInt32(f.unit).AddBool(false).AddBool(false).AddString(""));
  tellWorld(*player_, OutPacket(WALK).AddUInt32(f.unit).AddUInt8(1).AddFloat(f.home.x).AddFloat(f.home.y));
}

// ---- on their way
void Arena::Walk(Fighter& f, std::vector<Vec2> way) {
  constexpr f32 kSame = 0.8f;  // tiles: not worth telling
  if (way.empty() || (!f.way.empty() && distance(f.way.back(), way.back()) < kSame)) return;
  OutPacket walk(WALK);
  walk.AddUInt32(f.unit).AddUInt8(2).AddInt32(i32(way.size()));
  for (Vec2 at : way) walk.AddFloat(at.x).AddFloat(at.y);
  f.way = std::move(way);
  tellWorld(*player_, walk);
}
std::vector<Vec2> Arena::Taken(const Fighter& by) const {
  std::vector<Vec2> all;
  for (auto& f : fighters_)
    if (&f != &by && f.IsThere() && !f.kind.isBall) all.push_back(f.way.empty() ? f.At() : f.way.back());
  return all;
}
void Arena::Advance(Fighter& f, f64 seconds) {
  f32 left = f.kind.speed * f32(seconds);
  while (left > 0 && !f.way.empty()) {
    const Vec2 to = f.way[0] - f.At();
    const f32 far = length(to);
    const Vec2 next = far <= left ? f.way[0] : f.At() + to * (left / far);
    f.body.x = next.x, f.body.z = next.y;
    if (far <= left) f.way.erase(f.way.begin());
    left -= far;
  }
}
void Arena::Roll(Fighter& ball, Vec2 way) {  // off the walls
  constexpr f32 kStep = 0.5f;
  const i32 steps = roll(5, 9);
  const auto& ground = player_->realm.ground(start_.world);
  auto isFree = [&, f = ball.kind.field](Vec2 at) {
    return at.x > f[0] && at.y > f[1] && at.x < f[2] && at.y < f[3] && ground.IsWalkZone(at.x, at.y, 2);
  };
  Vec2 at = ball.At(), part = unit(way) * kStep;
  std::vector<Vec2> all;
  for (i32 i = 0; i < steps; ++i) {
    const bool x = isFree(at + Vec2{part.x, 0}), z = isFree(at + Vec2{0, part.y});
    if (!x || !z) {
      all.push_back(at);
      if (!x) part.x = -part.x;
      if (!z) part.y = -part.y;
    }
    if (isFree(at + part)) at = at + part;
  }
  all.push_back(at);
  ball.way.clear();
  Walk(ball, std::move(all));
}
bool Arena::IsPushed(u32 unit) {
  Fighter* f = Find(unit);
  if (!f || !f->kind.isBall) return false;
  Roll(*f, f->At() - PlayerAt());
  Count("kicks", 1);
  return true;
}

// ---- what they do
void Arena::Play(Fighter& f, Fighter& ball) {  // gets behind the ball, then strikes it towards its goal
  const f64 now = Now();
  constexpr f32 kBehind = 1.1f;
  const Vec2 way = unit(*f.kind.goal - ball.At());
  if (distance(f.home, ball.At()) > f.kind.sight) return Walk(f, {f.home});
  if (distance(f.At(), ball.At()) > 1.7f) return Walk(f, {placeBeside(ball.At(), ball.At() - way, kBehind, Taken(f))});
  if (now < f.ready) return;
  f.ready = now + kBetweenBlows;
  showAttack(*player_, f.unit, kBlow, 0, ball.unit, ball.At(), 0);
  const f32 miss = f32(roll(-35, 35)) / 100;
  Roll(ball, {way.x + way.y * miss, way.y - way.x * miss});
}
void Arena::Strike(Fighter& f, Fighter* foe) {
  f.ready = Now() + kBetweenBlows;
  const u32 target = foe ? foe->unit : player_->account->unitIndex(), by = f.unit;
  if (f.kind.isTower) tellWorld(*player_, OutPacket(CASTLE_SIEGE_TOWER_ATTACK).AddUInt32(by).AddUInt32(target));
  else showAttack(*player_, by, kBlow, 0, target, foe ? foe->At() : PlayerAt(), 0);
  player_->after(kLands, [me = std::weak_ptr(player_->arena), by, target](Peer& p) {
    if (!p.arena || p.arena != me.lock()) return;
    const Fighter& from = *p.arena->Find(by);
    Fighter* to = p.arena->Find(target);
    const i32 strength = strengthOf(from.who) * from.kind.force / 100;
    if (!from.IsThere()) return;
    if (!to) return strikePlayer(p, strength) ? fellPlayer(p, p.arena->NameOf(from)) : void();
    if (!to->IsThere()) return;
    const Blow blow = rollBlow(i32(strength / p.realm.pace));
    to->body.life = std::max(to->body.life - blow.damage, 0);
    showBlow(p, target, blow, to->body.percent());
    if (to->body.life == 0) p.arena->Fell(target, by);
  });
}
void Arena::Act(Fighter& f, f64 seconds) {
  const f64 now = Now();
  if (!f.isRemoved && !f.IsThere() && f.kind.again > 0 && now >= f.ready) {
    f.body.life = f.body.mostLife, f.way.clear();
    if (!f.kind.isOpponent) f.body.x = f.home.x, f.body.z = f.home.y;
    Show(f);
  }
  if (!f.IsThere()) return;
  Advance(f, seconds);
  if (f.kind.isBall || f.kind.isThing || f.kind.reach <= 0) return;
  Fighter* foe = nullptr;
  f32 near = f.kind.sight;
  for (auto& other : fighters_) {
    if (!other.IsThere() || &other == &f) continue;
    if (other.kind.isBall && other.kind.group == f.kind.plays) return Play(f, other);
    const f32 far = distance(f.At(), other.At());
    if (areFoes(f.side, other.side) && !other.kind.isThing && !other.kind.isBall && far < near) near = far, foe = &other;
  }
  if (!f.kind.plays.empty()) return;  // until there is a ball
  const f32 toPlayer = areFoes(f.side, 0) && !isAway(*player_) ? distance(f.At(), PlayerAt()) : f.kind.sight;
  if (toPlayer < near) near = toPlayer, foe = nullptr;
  else if (!foe) return f.kind.goal && distance(f.At(), *f.kind.goal) > 0.5f ? Walk(f, {*f.kind.goal}) : void();
  const Vec2 at = foe ? foe->At() : PlayerAt();
  if (near > f.kind.reach) {
    if (f.kind.speed <= 0) return;
    Walk(f, {placeBeside(at, f.At(), f.kind.reach * 0.85f, Taken(f))});
  } else if (f.way.empty() && now >= f.ready) {
    Strike(f, foe);
  }
}
