#include "engine/animation/controller.h"

#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"

i32 stateHash(sv name) {  // FNV-1a; 0 stands for no state
  u32 hash = 2166136261u;
  for (char c : name) hash = (hash ^ u8(c)) * 16777619u;
  return hash ? i32(hash) : 1;
}

const ClipData& Clip::whole() {
  if (auto now = std::exchange(read, nullptr)) try {
      data = now();
    } catch (const std::exception& e) { log(Log::Error, "clip ", name, ": ", e.what()); }  // it keeps still
  return data;
}

const AnimationState* AnimationController::state(i32 hash) const {
  auto at = byHash_.find(hash);
  return at == byHash_.end() ? nullptr : &states[at->second];
}
f32 AnimationController::seconds(size_t i) const {
  return i < states.size() && states[i].clip && states[i].speed > 0 ? states[i].clip->whole().seconds / states[i].speed : 0;
}
void AnimationController::add(AnimationState state) {
  auto [at, fresh] = byHash_.emplace(stateHash(state.name), states.size());
  if (fresh) states.push_back(std::move(state));
  else states[at->second] = std::move(state);
}

// ---- from bundles

static void readStates(sv text, Contents& contents, AnimationController& controller) {
  for (sv line : split(text, '\n')) {
    auto words = split(line, ' ');
    AnimationState state;
    if (words.size() < 3 || words.size() > 4 || !parse(words[2], state.speed))
      throw std::runtime_error(str("state \"", line, "\": needs name, clip, speed"));
    state.name = words[0];
    state.clip = static_cast<Clip*>(contents.find(words[1], EntryType::Clip));
    if (!state.clip) state.clip = Clip::find(words[1]);
    if (!state.clip) throw std::runtime_error(str("state ", words[0], ": no clip \"", words[1], "\""));
    if (words.size() == 4) state.then = stateHash(words[3]);
    controller.add(std::move(state));
  }
}
static const AssetMaker clips{EntryType::Clip, [](const Bundle::Entry& e, Contents& c) -> std::unique_ptr<Asset> {
                                auto clip = std::make_unique<Clip>();
                                clip->read = [&c, name = e.name] {
                                  return readClip(Bundle::unpack(*c.bundle().peek(name, EntryType::Clip)));
                                };
                                return clip;
                              }};
static const AssetMaker controllers{
    EntryType::Skeleton, [](const Bundle::Entry& e, Contents& contents) -> std::unique_ptr<Asset> {
      auto controller = std::make_unique<AnimationController>();
      controller->skeleton = readSkeleton(e.bytes);
      if (auto* text = contents.bundle().find(e.name + ".states", EntryType::Text))
        readStates({reinterpret_cast<const char*>(text->bytes.data()), text->bytes.size()}, contents, *controller);
      return controller;
    }};
Clip* Clip::find(sv name) { return static_cast<Clip*>(findAsset(name, EntryType::Clip)); }
AnimationController* AnimationController::find(sv name) {
  return static_cast<AnimationController*>(findAsset(name, EntryType::Skeleton));
}

// ---- poses

static Quat between(Quat a, Quat b, f32 t) {  // neighbours are close: a straight line will do
  f32 way = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -t : t, stay = 1 - t;
  Quat q{a.x * stay + b.x * way, a.y * stay + b.y * way, a.z * stay + b.z * way, a.w * stay + b.w * way};
  f32 size = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  return size > 0 ? Quat{q.x / size, q.y / size, q.z / size, q.w / size} : Quat();
}

void sample(const ClipData& clip, f32 seconds, Pose& out) {
  if (clip.frames == 0) return;
  f32 whole = f32(clip.frames), at = clip.seconds > 0 ? seconds / clip.seconds * (clip.loop ? whole : whole - 1) : 0;
  at = clip.loop ? at - std::floor(at / whole) * whole : std::clamp(at, 0.f, whole - 1);
  size_t first = std::min(size_t(at), size_t(clip.frames) - 1), second = first + 1;
  if (second == clip.frames) second = clip.loop ? 0 : first;
  f32 t = at - f32(first);
  out.turns.resize(clip.bones);
  const Quat *a = &clip.turns[first * clip.bones], *b = &clip.turns[second * clip.bones];
  for (size_t i = 0; i < clip.bones; ++i) out.turns[i] = between(a[i], b[i], t);
  out.offset = mix(clip.offsets[first], clip.offsets[second], t);
}
void blend(const Pose& from, f32 share, Pose& to) {
  for (size_t i = 0; i < std::min(from.turns.size(), to.turns.size()); ++i)
    to.turns[i] = slerp(to.turns[i], from.turns[i], share);
  to.offset = mix(to.offset, from.offset, share);
}
void place(const SkeletonData& skeleton, const Pose& pose, std::span<Mat4> world, std::span<Mat4> fromBind) {
  constexpr size_t kHips = 1;
  for (size_t i = 0; i < skeleton.bones.size(); ++i) {
    auto& bone = skeleton.bones[i];
    Vec3 at = bone.position;
    if (bone.parent >= 0) at -= skeleton.bones[size_t(bone.parent)].position;
    if (i == kHips) at += pose.offset;
    Mat4 own = placement(at, i < pose.turns.size() ? pose.turns[i] : Quat(), {1, 1, 1});
    world[i] = bone.parent < 0 ? own : world[size_t(bone.parent)] * own;
    fromBind[i] = world[i];
    Vec3 offset = world[i].point(-bone.position);
    fromBind[i].m[12] = offset.x, fromBind[i].m[13] = offset.y, fromBind[i].m[14] = offset.z;
  }
}
