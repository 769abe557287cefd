#include "realm/arena_play.h"

#include "engine/platform/preferences.h"
#include "net/packet_text.h"
#include "realm/arena.h"

namespace {
struct Words {  // of a line
  sv rest;
  std::set<std::string>& steps;  // that a line leads to
  bool AreLeft() const { return !trimmed(rest).empty(); }
  sv Word() {
    rest = trimmed(rest);
    const sv word = TakeWord(rest);
    if (word.empty()) throw std::runtime_error("something is missing at the end");
    return word;
  }
  template <class T>
  T Number() {
    const sv word = Word();
    T value;
    if (!parse(word, value)) throw std::runtime_error(str("\"", word, "\" is no such number"));
    return value;
  }
  Vec2 Place() {
    const f32 x = Number<f32>();
    return {x, Number<f32>()};
  }
};

// ---- who fights
void readProperty(FighterKind& k, sv name, Words& in) {
  const std::pair<sv, i32 FighterKind::*> whole[] = {{"side", &FighterKind::side},
                                                     {"level", &FighterKind::level},
                                                     {"life", &FighterKind::life},
                                                     {"force", &FighterKind::force},
                                                     {"worth", &FighterKind::worth}};
  const std::pair<sv, f32 FighterKind::*> parts[] = {{"speed", &FighterKind::speed}, {"reach", &FighterKind::reach},
                                                     {"sight", &FighterKind::sight}, {"size", &FighterKind::size},
                                                     {"faces", &FighterKind::faces}, {"scale", &FighterKind::scale},
                                                     {"wide", &FighterKind::wide}};
  for (auto& [word, member] : whole)
    if (word == name) return void(k.*member = in.Number<i32>());
  for (auto& [word, member] : parts)
    if (word == name) return void(k.*member = in.Number<f32>());
  if (name == "again") k.again = in.Number<f64>();
  else if (name == "goal") k.goal = in.Place();
  else if (name == "plays") k.plays = in.Word(), k.goal = in.Place();
  else if (name == "double") k.isDouble = true;
  else if (name == "ball") {
    k.isBall = true, k.reach = 0;
    for (f32& side : k.field) side = in.Number<f32>();
  } else if (name == "tower") k.isTower = true, k.speed = 0;
  else if (name == "thing") k.isThing = true, k.speed = k.reach = 0;
  else throw std::runtime_error(str("nobody has \"", name, "\""));
}
ArenaDeed readOpponent(Words& in) {
  FighterKind k{.group = std::string(in.Word()), .speed = 6, .isOpponent = true};
  while (in.AreLeft()) readProperty(k, in.Word(), in);
  return [k = std::make_shared<const FighterKind>(std::move(k))](Arena& a, const ArenaCause&) { a.Add(*k); };
}
ArenaDeed readUnits(Words& in, bool isPerson) {
  FighterKind k;
  k.group = in.Word();
  if (isPerson) k.classByte = u8(in.Number<u8>() << 4), k.name = in.Word(), k.speed = 6;
  else k.creature = in.Number<u16>();
  for (sv word = in.Word(); word != "at"; word = in.Word()) readProperty(k, word, in);
  do k.places.push_back(in.Place());
  while (in.AreLeft());
  return [k = std::make_shared<const FighterKind>(std::move(k))](Arena& a, const ArenaCause&) { a.Add(*k); };
}

// ---- what is done
std::string readPacket(Words& in) {
  const std::string packet(trimmed(std::exchange(in.rest, {})));
  ParsePacket(filledIn(packet, [](sv) { return "1"; }), true);  // says now what is wrong with it
  return packet;
}
ArenaDeed readDeed(sv word, Words& in) {
  if (word == "units" || word == "person") return readUnits(in, word == "person");
  if (word == "opponent") return readOpponent(in);
  if (word == "send") return [packet = readPacket(in)](Arena& a, const ArenaCause& why) { a.Send(packet, why); };
  if (word == "reward") return [](Arena& a, const ArenaCause&) { a.Reward(); };
  if (word == "gift") return [](Arena& a, const ArenaCause&) { a.Gift(); };
  if (word == "clock" || word == "limit")
    return [seconds = in.Number<f64>(), isShown = word == "clock"](Arena& a, const ArenaCause&) { a.SetClock(seconds, isShown); };
  if (word == "sink") {
    const Vec2 from = in.Place();
    return [from, to = in.Place()](Arena& a, const ArenaCause&) { a.Sink(from, to); };
  }
  if (word == "leave") return [seconds = in.Number<f64>()](Arena& a, const ArenaCause&) { a.LeaveAfter(seconds); };
  const std::string name(in.Word());
  if (word == "go") in.steps.insert(name);
  if (word == "go") return [name](Arena& a, const ArenaCause&) { a.Go(name); };
  if (word == "tell") return [name, packet = readPacket(in)](Arena& a, const ArenaCause&) { a.TellOfEach(name, packet); };
  if (word == "heal") return [name](Arena& a, const ArenaCause&) { a.Heal(name); };
  if (word == "remove") return [name](Arena& a, const ArenaCause& why) { a.Remove(name, why); };
  if (word == "ranking") return [name](Arena& a, const ArenaCause&) { a.SendRanking(name); };
  if (word == "swap") {
    FighterKind thing{.creature = in.Number<u16>(), .speed = 0, .reach = 0, .isThing = true};
    return [name, thing = std::make_shared<const FighterKind>(std::move(thing))](Arena& a, const ArenaCause& why) {
      a.Swap(name, *thing, why);
    };
  }
  if (word == "put") return [name, at = in.Place()](Arena& a, const ArenaCause& why) { a.Put(name, at, why); };
  if (word == "count") return [name, by = in.Number<i32>()](Arena& a, const ArenaCause&) { a.Count(name, by); };
  throw std::runtime_error(str("unexpected \"", word, "\""));
}
ArenaMoment readMoment(Words& in) {
  using enum ArenaWhen;
  std::string word(in.Word());
  word[0] = char(std::toupper(u8(word[0])));
  ArenaMoment m;
  if (!parse(word, m.kind)) throw std::runtime_error(str("when is \"", word, "\"?"));
  switch (m.kind) {
    case One:
    case Mine:
    case All: m.group = in.Word(); break;
    case Away: m.group = in.Word(), m.at = in.Place(), m.reach = in.Number<f32>(); break;
    case At:
      m.group = in.Word(), m.at = in.Place(), m.reach = in.Number<f32>();
      if (in.AreLeft()) m.seconds = in.Number<f64>();
      break;
    case After: m.seconds = in.Number<f64>(); break;
    case Every:
      m.seconds = in.Number<f64>();
      if (in.AreLeft()) m.group = in.Word();
      break;
    case Asked: m.asked = CodeNamed<PacketCode>(in.Word()); break;
    case Counted: m.group = in.Word(), m.number = in.Number<i32>(); break;
    case Died:
    case Time: break;
  }
  return m;
}
ArenaEvent readEvent(Words& in) {
  ArenaEvent e;
  e.tab = in.Number<u8>(), e.id = in.Number<u8>();
  while (in.AreLeft()) {
    const sv word = in.Word();
    if (word == "level") e.level = in.Number<i32>();
    else if (word == "players") e.least = in.Number<i32>(), e.most = in.Number<i32>();
    else if (word == "ticket") e.ticket = in.Number<u16>();
    else if (word == "tiers") e.tiers = in.Number<u8>();
    else if (word == "closes") e.closes = in.Number<i64>();
    else if (word == "gift") e.gifts.push_back(in.Number<u16>());
    else if (word == "party") e.isParty = true;
    else throw std::runtime_error(str("an event has no \"", word, "\""));
  }
  return e;
}
void readLine(ArenaPlay& play, sv word, Words& in) {
  ArenaStep& step = play.steps.back();
  if (word == "event") play.event = readEvent(in);
  else if (word == "world") play.start = RealmPlace{in.Number<u16>(), in.Number<f32>(), in.Number<f32>()};
  else if (word == "step") play.steps.push_back({.name = std::string(in.Word())});
  else if (word == "when") step.moments.push_back(readMoment(in));
  else (step.moments.empty() ? step.deeds : step.moments.back().deeds).push_back(readDeed(word, in));
}
}  // namespace

const ArenaStep* ArenaPlay::Step(sv called) const {
  auto s = std::ranges::find(steps, called, &ArenaStep::name);
  return s == steps.end() ? nullptr : &*s;
}
ArenaPlay readPlay(sv text, std::string name) {
  ArenaPlay play{.name = std::move(name)};
  play.steps.emplace_back();
  std::set<std::string> steps;
  for (int number = 1; !text.empty(); ++number) try {
      const sv line = trimmed(text.substr(0, text.find('\n')));
      text.remove_prefix(std::min(text.find('\n'), text.size() - 1) + 1);
      if (line.empty() || line[0] == '#') continue;
      Words in{line, steps};
      const sv word = in.Word();
      readLine(play, word, in);
      if (in.AreLeft()) throw std::runtime_error(str("too much: \"", trimmed(in.rest), "\""));
    } catch (const std::exception& e) { throw std::runtime_error(str(play.name, ":", number, ": ", e.what())); }
  for (auto& step : steps)
    if (!play.Step(step)) throw std::runtime_error(str(play.name, ": there is no step \"", step, "\""));
  return play;
}
const std::map<std::string, ArenaPlay, std::less<>>& arenaPlays() {
  static const auto all = [] {
    std::map<std::string, ArenaPlay, std::less<>> plays;
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(CONTENT_FOLDER) / "realm/arenas")) {
      const std::string name = file.path().stem().string();
      if (auto text = readWhole(file.path()); text && file.path().extension() == ".txt") plays[name] = readPlay(*text, name);
    }
    return plays;
  }();
  return all;
}

std::string filledIn(sv text, const std::function<std::string(sv)>& value) {
  std::string filled;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '$') {
      filled += text[i];
      continue;
    }
    size_t end = i + 1;
    while (end < text.size() && std::isalpha(u8(text[end]))) ++end;
    filled += value(text.substr(i + 1, end - i - 1));
    i = end - 1;
  }
  return filled;
}
