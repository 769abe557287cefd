#include "realm/script.h"

namespace {
struct Step {
  f64 seconds;
  OutPacket packet;
};
}  // namespace

void loadScript(Realm& realm, sv text, sv file) {
  bool game = true;
  std::shared_ptr<std::vector<Step>> steps;
  int number = 0;
  while (!text.empty()) try {
      ++number;
      sv line = text.substr(0, text.find('\n'));
      text.remove_prefix(std::min(line.size() + 1, text.size()));
      line = trimmed(line);
      if (line.empty() || line[0] == '#') continue;
      sv first = takeWord(line);
      f64 seconds = 0;
      if (first == "after") {
        if (!parse(takeWord(line), seconds)) throw std::runtime_error("after how many seconds?");
        first = takeWord(line);
      }
      if (first == "game" || first == "connect") {
        game = first == "game";
      } else if (first == "on") {
        steps = std::make_shared<std::vector<Step>>();
        sv fields = line;
        const sv code = takeWord(fields);
        auto play = [steps, begin = parsePacket(line, game).Payload()](Peer& p, InPacket& in) {
          for (u8 byte : begin)
            if (in.IsEmpty() || in.GetUInt8() != byte) return;
          for (auto& s : *steps)
            s.seconds > 0 ? p.after(s.seconds, [packet = s.packet](Peer& q) { q.send(packet); }) : p.send(s.packet);
        };
        if (game) realm.on(codeNamed<PacketCode>(code), play);
        else realm.on(codeNamed<PacketCodeCSS>(code), play);
      } else if (first == "send" && steps) {
        steps->push_back({seconds, parsePacket(line, game)});
      } else {
        throw std::runtime_error(str("unexpected \"", first, "\""));
      }
    } catch (const std::exception& e) { throw std::runtime_error(str(file, ":", number, ": ", e.what())); }
}
