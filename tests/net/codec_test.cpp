#include "net/frame_codec.h"

#include <gtest/gtest.h>

#include "net/chained_flags.h"
#include "net/network_settings.h"

namespace {
constexpr FrameKeys kKeys = {{1, 2, 3, 4, 5, 6, 7, 8}, {11, 12, 13, 14, 15, 16, 17, 18}, {{{0x10, 0xF0}, {0x01}}}};

Bytes bytes(sv hex) {
  Bytes out;
  for (sv b : split(hex, ' ')) out.push_back(u8(std::strtoul(std::string(b).c_str(), nullptr, 16)));
  return out;
}
std::vector<InPacket> receive(std::initializer_list<std::span<const u8>> reads, const FrameKeys& keys = kKeys) {
  TcpReceive in(keys);
  std::vector<InPacket> out;
  for (auto read : reads) EXPECT_TRUE(in.WriteData(read, out));
  return out;
}

// Written out by hand from the format, so that the codec is not only tested against itself.
struct Known {
  const char* name;
  u16 code;
  const char *payload, *frame;
};
const Known kKnown[] = {
    // key 10: serial 1, opcode 2 (character list), length 6
    {"empty payload", 2, "", "01 0B F1 F0 F0 F0 F2 F0 F6 F0 F0 F0"},
    // key F0, the shift goes over the end of the byte both ways: serial 2, opcode 75, length 10, 1.0f
    {"wraps around", 75, "00 00 80 3F", "01 0C 12 10 10 10 5B 10 1A 10 10 10 10 10 90 4F"},
    // key 01: serial 3, connect opcode 2, "ab", "" as texts
    {"texts", 2, "61 62 00 00", "02 0B 02 FF FF FF 01 FF 09 FF FF FF 60 61 FF FF"},
    // key 00: serial -1, opcode 619
    {"no shift, last opcode", 619, "01", "02 0C FF FF FF FF 6B 02 07 00 00 00 01"},
    // key 10: serial 256, opcode 331: account 7, token "t"
    {"channel change login", 331, "07 00 00 00 74 00", "01 0B F0 F1 F0 F0 3B F1 FC F0 F0 F0 F7 F0 F0 F0 64 F0"},
    // key 01: connect opcode 13, é and a replacement of nothing
    {"UTF-8", 13, "C3 A9 00 00", "02 0B 04 FF FF FF 0C FF 09 FF FF FF C2 A8 FF FF"}};

TEST(Codec, ReadsFramesWrittenByHand) {
  for (auto& k : kKnown) {
    auto packets = receive({bytes(k.frame)});
    ASSERT_EQ(packets.size(), 1u) << k.name;
    EXPECT_EQ(packets[0].Code(), k.code) << k.name;
    EXPECT_EQ(packets[0].Payload(), bytes(k.payload)) << k.name;
  }
}

TEST(Codec, WritesThem) {
  // The key is drawn: compared after the shift is taken off by hand.
  PacketEncode encode(kKeys);
  u8 lastI = 255, lastJ = 255;
  for (u32 serial = 1; serial <= 200; ++serial) {
    auto& k = kKnown[serial % std::size(kKnown)];
    Bytes payload = bytes(k.payload), frame = encode.Encode(k.code, payload);
    u8 i = frame[0] - 1, j = frame[1] - 11;
    ASSERT_TRUE(i < 8 && j < 8 && i != lastI && j != lastJ);
    lastI = i, lastJ = j;
    for (size_t b = 2; b < frame.size(); ++b) frame[b] += kKeys.key_final[i][j];
    Bytes plain = {frame[0], frame[1], u8(serial), 0, 0, 0, u8(k.code), u8(k.code >> 8), u8(payload.size() + 6), 0, 0, 0};
    plain.insert(plain.end(), payload.begin(), payload.end());
    EXPECT_EQ(frame, plain) << k.name;
  }
}

TEST(Codec, FramesMayBeSplitAnywhere) {
  PacketEncode encode(NetworkSettings::kRealmKeys);
  Bytes stream;
  for (u8 n : {5, 0, 30}) {
    Bytes frame = encode.Encode(n, Bytes(n, n));
    stream.insert(stream.end(), frame.begin(), frame.end());
  }
  std::span all(stream);
  for (size_t a = 0; a <= all.size(); ++a)
    for (size_t b = a; b <= all.size(); ++b) {
      auto packets = receive({all.first(a), all.subspan(a, b - a), all.subspan(b)}, NetworkSettings::kRealmKeys);
      ASSERT_EQ(packets.size(), 3u) << a << " " << b;
      for (auto& p : packets) ASSERT_EQ(p.Payload(), Bytes(p.Code(), u8(p.Code())));
    }
}

TEST(Codec, RefusesWhatIsNoFrame) {
  auto frameOf = [](i32 length) {
    Bytes frame = bytes("02 0C 01 00 00 00 02 00");  // key 00
    for (int i = 0; i < 4; ++i) frame.push_back(u8(length >> 8 * i));
    return frame;
  };
  struct {
    Bytes frame;
    bool good;
  } cases[] = {{bytes("63 0B F1 F0 F0 F0 F2 F0 F6 F0 F0 F0"), false},
               {bytes("01 63 F1 F0 F0 F0 F2 F0 F6 F0 F0 F0"), false},
               {frameOf(5), false},
               {frameOf(-1), false},
               {frameOf(INT32_MIN), false},
               {frameOf(131072 + 7), false},
               {frameOf(131072 + 6), true}};
  for (auto& c : cases) {
    TcpReceive in(kKeys);
    std::vector<InPacket> out;
    EXPECT_EQ(in.WriteData(c.frame, out), c.good);
    EXPECT_TRUE(out.empty());
  }
}

InPacket packet(sv hex) { return InPacket(0, bytes(hex)); }

TEST(Packet, ReadsPastTheEndGiveNothing) {
  auto p = packet("01 02 03");
  EXPECT_EQ(p.GetUInt32(), 0u);
  EXPECT_TRUE(p.IsEmpty());
  EXPECT_EQ(p.GetUInt8(), 0);
  p = packet("61 62 63");
  EXPECT_EQ(p.GetString(), "abc");
  EXPECT_TRUE(p.IsEmpty());
  EXPECT_EQ(p.GetString(), "");
  p = packet("00 02 FF 00");
  EXPECT_EQ(p.GetString(), "");
  EXPECT_TRUE(p.GetBool());
  EXPECT_TRUE(p.GetBool());
  EXPECT_FALSE(p.GetBool());
  p = packet("01 02");
  EXPECT_EQ(p.GetArray(4), PacketList<u8>(4));
  EXPECT_TRUE(p.IsEmpty());
}

TEST(Packet, LengthsOfTheServerAreNotBelieved) {
  auto p = packet("01 02 03 04");
  EXPECT_EQ(p.GetArray(-5).size(), 0u);
  EXPECT_EQ(p.GetArray(INT32_MAX).size(), 131072u);
  p = packet("01 02 03 04");
  p.Skip(-1);
  EXPECT_EQ(p.GetUInt8(), 1);
  p.Skip(INT32_MAX);
  EXPECT_TRUE(p.IsEmpty());
  p = packet("01 02 03 04 05");
  auto list = p.GetList(INT32_MAX, [](InPacket& in) { return in.GetUInt16(); });
  EXPECT_EQ(list, (PacketList<u16>{0x201, 0x403, 0}));
  EXPECT_THROW(list[3], std::out_of_range);
  p = packet("01");
  EXPECT_EQ(p.GetList(INT64_MAX, [](InPacket&) { return 0; }).size(), 1u);  // a record without bytes does not go on for ever
}

TEST(Packet, TextsAreWellFormed) {
  struct {
    const char *wire, *text;
  } cases[] = {{"C3 A9", "\u00e9"},
               {"F0 9F 8C 99 41", "\U0001F319A"},
               {"41 C3", "A\uFFFD"},
               {"C0 80", "\uFFFD\uFFFD"},                    // overlong
               {"ED A0 80", "\uFFFD\uFFFD\uFFFD"},           // half a surrogate pair
               {"F4 90 80 80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // above the last character
               {"E2 82 41", "\uFFFDA"},
               {"FF", "\uFFFD"},
               {"41 E2 80 AE 42 E2 81 A9", "AB"}};  // "write backwards from here", "no longer"
  for (auto& c : cases) EXPECT_EQ(packet(c.wire).GetString(), c.text) << c.wire;
}

TEST(Packet, WritesItsFields) {
  OutPacket p(PacketCode::WALK);
  p.AddBool(true)
      .AddInt16(-2)
      .AddUInt32(0x01020304)
      .AddFloat(1)
      .AddInt64(-1)
      .AddString("")
      .AddString(sv("ab\0forged", 9))
      .AddArray(Bytes{9, 8});
  EXPECT_EQ(p.Payload(), bytes("01 FE FF 04 03 02 01 00 00 80 3F FF FF FF FF FF FF FF FF 00 61 62 00 09 08"));
}

TEST(Packet, EveryOpcodeHasOneName) {
  for (int link = 0; link < 2; ++link) {
    std::set<std::string> names;
    size_t count = 0;
    for (int code = 0; code < 1000; ++code) {
      sv name = link ? nameOf(PacketCode(code)) : nameOf(PacketCodeCSS(code));
      if (!name.empty()) names.emplace(name), ++count;
    }
    EXPECT_EQ(count, link ? 526u : 23u);
    EXPECT_EQ(names.size(), count);
  }
  EXPECT_EQ(CodeName(PacketCode(619)), "FACTION_WARP");
  EXPECT_EQ(CodeName(PacketCode(80)), "opcode 80");
}

TEST(ChainedFlags, TravelAsWords) {
  auto wire = bytes("02 02 01 00 00 80 00 08 00 00 00");
  InPacket in(0, wire);
  ChainedFlags flags;
  flags.Read(in);
  EXPECT_EQ(flags.Get(), (std::vector<u32>{64, 95, 3}));
  OutPacket out(PacketCode::WALK);
  flags.Write(out);
  EXPECT_EQ(out.Payload(), bytes("02 00 08 00 00 00 02 01 00 00 80"));
  flags.Clear();
  OutPacket none(PacketCode::WALK);
  flags.Write(none);
  EXPECT_EQ(none.Payload(), bytes("00"));
}
}  // namespace
