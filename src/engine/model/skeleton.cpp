#include "engine/model/skeleton.h"

#include "engine/core/bytes.h"
#include "engine/core/log.h"

namespace {
constexpr u32 kSkeletonMagic = 0x314C4B53, kClipMagic = 0x31504C43;  // "SKL1", "CLP1"
constexpr u32 kMostBones = 64, kMostFrames = 30 * 600, kMostMarks = 256;
constexpr f32 kFarthest = 1e4f;

void check(bool ok, sv what) {
  if (!ok) throw std::runtime_error(str("nonsense in ", what));
}
f32 number(ByteReader& r, f32 least, f32 most, sv what) {
  f32 v = r.get<f32>();
  check(v >= least && v <= most, what);
  return v;
}
Vec3 place(ByteReader& r, sv what) {
  f32 x = number(r, -kFarthest, kFarthest, what), y = number(r, -kFarthest, kFarthest, what);
  return {x, y, number(r, -kFarthest, kFarthest, what)};
}
void add(ByteWriter& w, Vec3 v) { w.add(v.x), w.add(v.y), w.add(v.z); }

// The three smaller parts with 15 bits each; the largest follows from them, its place takes two more.
constexpr f32 kLargestSmall = 0.70710678f;
using PackedTurn = std::array<u16, 3>;
PackedTurn packed(Quat q) {
  f32 v[] = {q.x, q.y, q.z, q.w};
  f32 length = std::sqrt(v[0] * v[0] + v[1] * v[1] + v[2] * v[2] + v[3] * v[3]);
  check(length > 1e-6f && length < 1e6f, "a turn");
  int largest = 0;
  for (int i = 1; i < 4; ++i)
    if (std::abs(v[i]) > std::abs(v[largest])) largest = i;
  f32 by = (v[largest] < 0 ? -1 : 1) / length;
  PackedTurn p{};
  for (int i = 0, k = 0; i < 4; ++i)
    if (i != largest) p[size_t(k++)] = u16(std::lround(std::clamp(v[i] * by / kLargestSmall, -1.f, 1.f) * 16383) + 16383);
  p[0] = u16(p[0] | (largest & 1) << 15);
  p[1] = u16(p[1] | (largest >> 1) << 15);
  return p;
}
Quat unpacked(const PackedTurn& p) {
  int largest = (p[0] >> 15) | (p[1] >> 15) << 1;
  f32 v[4], rest = 1;
  for (int i = 0, k = 0; i < 4; ++i) {
    if (i == largest) continue;
    v[i] = f32((p[size_t(k++)] & 0x7FFF) - 16383) / 16383 * kLargestSmall;
    rest -= v[i] * v[i];
  }
  v[largest] = std::sqrt(std::max(rest, 0.f));
  f32 by = 1 / std::sqrt(v[0] * v[0] + v[1] * v[1] + v[2] * v[2] + v[3] * v[3]);
  return {v[0] * by, v[1] * by, v[2] * by, v[3] * by};
}
}  // namespace

int SkeletonData::find(sv name) const {
  auto i = std::find_if(bones.begin(), bones.end(), [&](auto& b) { return b.name == name; });
  return i == bones.end() ? -1 : int(i - bones.begin());
}

Bytes write(const SkeletonData& s) {
  ByteWriter w;
  w.add(kSkeletonMagic);
  w.add(u32(s.bones.size()));
  for (auto& b : s.bones) {
    w.addText(b.name);
    w.add(b.parent);
    add(w, b.position);
  }
  return w.out;
}
SkeletonData readSkeleton(std::span<const u8> bytes) {
  ByteReader r{bytes};
  if (r.get<u32>() != kSkeletonMagic) throw std::runtime_error("no skeleton of this version");
  u32 count = r.get<u32>();
  check(count >= 1 && count <= kMostBones, "the number of bones");
  SkeletonData s;
  for (u32 i = 0; i < count; ++i) {
    Bone b{r.text(), 0, {}};
    b.parent = r.get<i16>();
    b.position = place(r, str("bone ", b.name));
    check(b.parent >= -1 && b.parent < i32(i), str("the parent of bone ", b.name));
    s.bones.push_back(std::move(b));
  }
  check(r.left() == 0, "the size");
  return s;
}

Bytes write(const ClipData& c) {
  check(c.turns.size() == size_t(c.frames) * c.bones && c.offsets.size() == c.frames, str("the frames of ", c.name));
  ByteWriter w;
  w.add(kClipMagic);
  w.addText(c.name);
  w.add(c.seconds);
  w.add(c.speed);
  w.add(u8(c.loop));
  w.add(c.frames);
  w.add(c.bones);
  w.add(u32(c.marks.size()));
  for (auto& m : c.marks) {
    w.addText(m.name);
    w.add(m.at);
  }
  for (Vec3 v : c.offsets) add(w, v);
  for (Quat q : c.turns) w.addAll(packed(q));
  return w.out;
}
ClipData readClip(std::span<const u8> bytes) {
  ByteReader r{bytes};
  if (r.get<u32>() != kClipMagic) throw std::runtime_error("no clip of this version");
  ClipData c;
  c.name = r.text();
  c.seconds = number(r, 0, 600, "the length");
  c.speed = number(r, 0, 100, "the speed");
  c.loop = r.get<u8>();
  c.frames = r.get<u16>();
  c.bones = r.get<u16>();
  check(c.frames >= 1 && c.frames <= kMostFrames && c.bones <= kMostBones, "the number of frames");
  u32 marks = r.get<u32>();
  check(marks <= kMostMarks, "the number of marks");
  for (u32 i = 0; i < marks; ++i) {
    std::string name = r.text();
    c.marks.push_back({std::move(name), number(r, 0, c.seconds, "a mark")});
  }
  c.offsets.reserve(c.frames);
  c.turns.reserve(size_t(c.frames) * c.bones);
  for (u32 i = 0; i < c.frames; ++i) c.offsets.push_back(place(r, "the hips"));
  for (size_t i = 0; i < size_t(c.frames) * c.bones; ++i) c.turns.push_back(unpacked(r.get<PackedTurn>()));
  check(r.left() == 0, "the size");
  return c;
}
