#include "net/packet.h"

#include "engine/core/client.h"
#include "engine/core/clock.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"

namespace {
// Length of the character at the start, 0 when it is malformed; then `wrong` bytes make one replacement character.
size_t characterLength(sv s, size_t& wrong) {
  auto at = [&](size_t i) { return i < s.size() ? u8(s[i]) : u8(0); };
  u8 first = at(0);
  wrong = 1;
  if (first < 0x80) return 1;
  size_t length = first >= 0xC2 && first <= 0xDF ? 2 : (first & 0xF0) == 0xE0 ? 3 : first >= 0xF0 && first <= 0xF4 ? 4 : 0;
  if (!length) return 0;
  u8 least = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;  // no overlong forms,
  u8 most = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;   // surrogates or values above the last character
  for (; wrong < length; ++wrong, least = 0x80, most = 0xBF)
    if (at(wrong) < least || at(wrong) > most) return 0;
  return length;
}
// They turn round whatever follows, far beyond the name or text that has them.
bool isDirectionMark(sv c) { return (c >= "\u202A" && c <= "\u202E") || (c >= "\u2066" && c <= "\u2069"); }
std::string wellFormed(sv s) {
  std::string out;
  out.reserve(s.size());
  while (!s.empty()) {
    size_t wrong, length = characterLength(s, wrong);
    if (!isDirectionMark(s.substr(0, length))) out += length ? s.substr(0, length) : sv("\xEF\xBF\xBD");
    s.remove_prefix(length ? length : wrong);
  }
  return out;
}

struct ServerClock {
  i64 Seed = 0, SeedTick = 0;
  static i64 local() { return i64(Clock::real() * 1000); }
};
}  // namespace

std::string InPacket::GetString() {
  auto* end = std::find(_next, _end, u8(0));
  sv text(reinterpret_cast<const char*>(_next), size_t(end - _next));
  _next = end == _end ? end : end + 1;
  return wellFormed(text);
}

PacketList<u8> InPacket::GetArray(i32 length) {
  PacketList<u8> out(size_t(std::clamp(length, 0, kMostPayload)));
  if (size_t(_end - _next) >= out.size()) {
    std::copy_n(_next, out.size(), out.data());
    _next += out.size();
  } else {
    _next = _end;
  }
  return out;
}

OutPacket& OutPacket::AddString(sv text) {
  text = text.substr(0, text.find('\0'));
  _bufferList.insert(_bufferList.end(), text.begin(), text.end());
  return Add(u8(0));
}
OutPacket& OutPacket::AddArray(std::span<const u8> bytes) {
  _bufferList.insert(_bufferList.end(), bytes.begin(), bytes.end());
  return *this;
}

void OutPacket::Send() const { NetworkManager::SendPacket(*this); }
void OutPacket::SendCSS() const { NetworkManagerCSS::SendPacket(*this); }

void OutPacket::UpdateSeed(i64 value) { the<ServerClock>() = {value, ServerClock::local()}; }
void OutPacket::SendTick() {
  auto& clock = the<ServerClock>();
  AddInt64(i64(u64(clock.Seed) + u64(ServerClock::local() - clock.SeedTick)));  // the seed is the server's: it may wrap
  Send();
}
