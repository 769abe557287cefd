#include "realm/script.h"

namespace {
sv word(sv& line) {  // or a text in quotation marks, without them
  line = trimmed(line);
  size_t end;
  if (line.starts_with('"')) {
    end = line.find('"', 1);
    if (end == line.npos) throw std::runtime_error("a text without its end");
    sv text = line.substr(1, end - 1);
    line.remove_prefix(end + 1);
    return text;
  }
  end = std::min(line.find(' '), line.size());
  sv found = line.substr(0, end);
  line.remove_prefix(end);
  return found;
}

template <class T, OutPacket& (OutPacket::*add)(T)>
void addNumber(OutPacket& packet, sv text) {
  T value;
  if (!parse(text, value)) throw std::runtime_error(str("\"", text, "\" is no such value"));
  (packet.*add)(value);
}
const std::map<sv, void (*)(OutPacket&, sv)> kinds = {
    {"u8", addNumber<u8, &OutPacket::AddUInt8>},    {"i16", addNumber<i16, &OutPacket::AddInt16>},
    {"u16", addNumber<u16, &OutPacket::AddUInt16>}, {"i32", addNumber<i32, &OutPacket::AddInt32>},
    {"u32", addNumber<u32, &OutPacket::AddUInt32>}, {"i64", addNumber<i64, &OutPacket::AddInt64>},
    {"u64", addNumber<u64, &OutPacket::AddUInt64>}, {"f32", addNumber<f32, &OutPacket::AddFloat>},
    {"bool", addNumber<bool, &OutPacket::AddBool>}, {"str", [](OutPacket& p, sv text) { p.AddString(text); }}};

template <class Code>
Code codeNamed(sv name) {
  Code code;
  if (!parse(name, code)) throw std::runtime_error(str(name, " is no opcode"));
  return code;
}

struct Step {
  f64 seconds;
  OutPacket packet;
};
}  // namespace

OutPacket parsePacket(sv line, bool game) {
  sv name = word(line);
  OutPacket packet = game ? OutPacket(codeNamed<PacketCode>(name)) : OutPacket(codeNamed<PacketCodeCSS>(name));
  for (void (*add)(OutPacket&, sv) = nullptr; !trimmed(line).empty();) {
    bool quoted = trimmed(line).starts_with('"');
    sv text = word(line);
    if (auto kind = kinds.find(text); kind != kinds.end() && !quoted) add = kind->second;
    else if (add) add(packet, text);
    else throw std::runtime_error(str("what kind of value is ", text, "?"));
  }
  return packet;
}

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
      sv first = word(line);
      f64 seconds = 0;
      if (first == "after") {
        if (!parse(word(line), seconds)) throw std::runtime_error("after how many seconds?");
        first = word(line);
      }
      if (first == "game" || first == "connect") {
        game = first == "game";
      } else if (first == "on") {
        steps = std::make_shared<std::vector<Step>>();
        auto play = [steps](Peer& p, InPacket&) {
          for (auto& s : *steps)
            s.seconds > 0 ? p.after(s.seconds, [packet = s.packet](Peer& q) { q.send(packet); }) : p.send(s.packet);
        };
        if (game) realm.on(codeNamed<PacketCode>(word(line)), play);
        else realm.on(codeNamed<PacketCodeCSS>(word(line)), play);
      } else if (first == "send" && steps) {
        steps->push_back({seconds, parsePacket(line, game)});
      } else {
        throw std::runtime_error(str("unexpected \"", first, "\""));
      }
    } catch (const std::exception& e) { throw std::runtime_error(str(file, ":", number, ": ", e.what())); }
}
