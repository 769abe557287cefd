#include "net/packet_text.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"

namespace {
sv word(sv& line) {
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
void addText(OutPacket& packet, sv text) { packet.AddString(text); }
void addEmblem(OutPacket& packet, sv text) { packet.AddArray(EmblemOf(text)); }
const std::map<sv, void (*)(OutPacket&, sv)> kinds = {
    {"u8", addNumber<u8, &OutPacket::AddUInt8>},
    {"i16", addNumber<i16, &OutPacket::AddInt16>},
    {"u16", addNumber<u16, &OutPacket::AddUInt16>},
    {"i32", addNumber<i32, &OutPacket::AddInt32>},
    {"u32", addNumber<u32, &OutPacket::AddUInt32>},
    {"i64", addNumber<i64, &OutPacket::AddInt64>},
    {"u64", addNumber<u64, &OutPacket::AddUInt64>},
    {"f32", addNumber<f32, &OutPacket::AddFloat>},
    {"bool", addNumber<bool, &OutPacket::AddBool>},
    {"str", addText},
    {"emblem", addEmblem},
};

// item ID [AMOUNT] [+LEVEL]: one without any options
void addItem(OutPacket& packet, sv& line) {
  auto take = [&](auto& value, sv before) {
    sv rest = line, next = word(rest);
    if (next.starts_with(before) && parse(next.substr(before.size()), value)) return line = rest, true;
    return false;
  };
  u16 id, amount = 1;
  u8 level = 0;
  if (!take(id, "")) throw std::runtime_error("an item without its number");
  take(amount, "");
  take(level, "+");
  packet.AddUInt16(id).AddUInt8(level).AddUInt16(amount);
  for (u8 b : {0, 0, 0, 0, 0, 0, 255, 0, 0, 0, 0, 255, 0, 0, 0, 0, 0}) packet.AddUInt8(b);
}
}  // namespace

Bytes EmblemOf(sv rows) {
  constexpr size_t kSide = 8;
  if (rows.size() != kSide * kSide) throw std::runtime_error("an emblem has 64 digits");
  Bytes cells;
  for (size_t y = kSide; y-- > 0;)
    for (char c : rows.substr(y * kSide, kSide)) {
      u8 color = 0;
      if (std::from_chars(&c, &c + 1, color, 16).ec != std::errc()) throw std::runtime_error(str(c, " is no color of an emblem"));
      cells.push_back(color);
    }
  return cells;
}

sv TakeWord(sv& line) { return word(line); }

OutPacket ParsePacket(sv line, bool game) {
  sv name = word(line);
  OutPacket packet = game ? OutPacket(CodeNamed<PacketCode>(name)) : OutPacket(CodeNamed<PacketCodeCSS>(name));
  for (void (*add)(OutPacket&, sv) = nullptr; !trimmed(line).empty();) {
    bool quoted = trimmed(line).starts_with('"');
    sv text = word(line);
    if (text == "item" && !quoted) addItem(packet, line), add = nullptr;
    else if (auto kind = kinds.find(text); kind != kinds.end() && !quoted) add = kind->second;
    else if (add) add(packet, text);
    else throw std::runtime_error(str("what kind of value is ", text, "?"));
  }
  return packet;
}
