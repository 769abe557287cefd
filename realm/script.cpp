#include "realm/script.h"

#include "engine/core/parse.h"
#include "realm/world.h"

namespace {
struct Step {
  f64 seconds;
  std::string packet;
  bool game;
};
struct Steps {
  Bytes begins;   // of what the client sends
  u32 every = 1;  // how often they count, and how often they could have
  u32 asked = 0;
  bool also = false;  // the usual answer comes, too
  bool isNews = false;
  std::vector<Step> all;
};
using Scene = std::shared_ptr<Steps>;

OutPacket written(const Step& s, const Peer* to) {
  std::string line = s.packet;
  constexpr sv kMe = " me", kWords = " words ";
  const u32 me = to && to->account ? to->account->unitIndex() : 0;
  for (size_t at = 0; (at = line.find(kMe, at)) != line.npos; at += kMe.size())
    if (const size_t end = at + kMe.size(); end == line.size() || line[end] == ' ') line.replace(at, kMe.size(), str(" ", me));
  for (size_t at = 0; (at = line.find(kWords, at)) != line.npos; ++at) {
    const size_t from = at + kWords.size(), end = std::min(line.find(' ', from), line.size());
    if (i32 text = 0; parse(sv(line).substr(from, end - from), text))
      line.replace(at, end - at, str(" str \"", to ? inWords(*to, text) : "", '"'));
  }
  return ParsePacket(line, s.game);
}
void play(Peer& p, const Scene& scene) {
  auto send = [isNews = scene->isNews](Peer& q, const Step& s) {
    if (!isNews || ::isNews(q, s.packet)) q.send(written(s, &q));
  };
  for (auto& s : scene->all)
    if (s.seconds > 0) p.after(s.seconds, [scene, &s, send](Peer& q) { send(q, s); });
    else send(p, s);
}

template <class Code>
void answer(Realm& realm, Code code, const Scene& scene) {
  const bool takesAll = scene->begins.empty() && scene->every == 1 && !scene->also;
  realm.on(code, [scene, usual = takesAll ? nullptr : realm.handler(code)](Peer& p, InPacket& in) {
    const Bytes said = in.Payload();
    const bool fits = said.size() >= scene->begins.size() && std::equal(scene->begins.begin(), scene->begins.end(), said.begin());
    const bool counts = fits && ++scene->asked % scene->every == 0;
    if (usual && (scene->also || !counts)) usual(p, in);
    if (counts) play(p, scene);
  });
}
void welcome(Realm& realm, i32 from, i32 to, const Scene& scene) {
  realm.greetTown = [before = realm.greetTown, from, to, scene](Peer& p) {
    if (before) before(p);
    if (!p.lives && p.character->level >= from && p.character->level <= to) play(p, scene);
  };
}
}  // namespace

void loadScript(Realm& realm, sv text, sv file) {
  bool game = true;
  Scene scene;
  int number = 0;
  while (!text.empty()) try {
      ++number;
      sv line = text.substr(0, text.find('\n'));
      text.remove_prefix(std::min(line.size() + 1, text.size()));
      line = trimmed(line);
      if (line.empty() || line[0] == '#') continue;
      sv first = TakeWord(line);
      f64 seconds = 0;
      if (first == "after") {
        if (!parse(TakeWord(line), seconds)) throw std::runtime_error("after how many seconds?");
        first = TakeWord(line);
      }
      if (first == "game" || first == "connect") {
        game = first == "game";
      } else if (first == "on" || first == "also" || first == "sometimes") {
        scene = std::make_shared<Steps>();
        scene->also = first == "also";
        if (first == "sometimes" && (!parse(TakeWord(line), scene->every) || !scene->every))
          throw std::runtime_error("how often is sometimes?");
        scene->begins = ParsePacket(line, game).Payload();
        const sv code = TakeWord(line);
        if (game) answer(realm, CodeNamed<PacketCode>(code), scene);
        else answer(realm, CodeNamed<PacketCodeCSS>(code), scene);
      } else if (first == "town" || first == "view") {
        i32 from, to;
        if (!parse(TakeWord(line), from) || !parse(TakeWord(line), to)) throw std::runtime_error("for which levels?");
        welcome(realm, from, to, scene = std::make_shared<Steps>());
        scene->isNews = first == "town";
      } else if (first == "send" && scene) {
        const Step step{seconds, std::string(line), game};
        written(step, nullptr);  // says now what is wrong with it
        scene->all.push_back(step);
      } else {
        throw std::runtime_error(str("unexpected \"", first, "\""));
      }
    } catch (const std::exception& e) { throw std::runtime_error(str(file, ":", number, ": ", e.what())); }
}
