/*
 * Samples motions into poses and packs poses into clips. bakeFigureClip poses the figure, lets the
 * cloth follow, and has clipOf store turns relative to the parent bones plus the path of one
 * moving bone. Loops with wind also get step marks and a walking speed measured from the feet.
 */
#include "clips/bake.h"

#include "kit/write.h"

static constexpr f32 kFrames = 30;  // a second

ClipData clipOf(const std::vector<Pose>& poses, const Skeleton& s, f32 seconds, bool loop, u8 moving) {
  ClipData c;
  c.seconds = seconds;
  c.loop = loop;
  c.frames = u16(poses.size());
  c.bones = u16(s.size());
  // The transposed parent serves as its inverse, which holds only while poses turn and move but do
  // not scale.
  for (const Pose& pose : poses) {
    for (size_t b = 0; b < s.size(); ++b) {
      mat3 parent = s[b].parent < 0 ? mat3(1) : mat3(pose[size_t(s[b].parent)]);
      c.turns.push_back(engineTurn(transpose(parent) * mat3(pose[b])));
    }
    c.offsets.push_back(engineVector(vec3(pose[moving][3]) - s[moving].at, Turned::Figure));
  }
  return c;
}

// Where a foot comes down, and how fast it is carried backwards while it stands.
static void findSteps(ClipData& clip, const std::vector<Pose>& poses) {
  f32 way = 0, time = 0, frame = clip.seconds / f32(poses.size());
  for (u8 foot : {bone::FootLeft, bone::FootRight})
    for (size_t i = 0; i < poses.size(); ++i) {
      vec3 now(poses[i][foot][3]), next(poses[(i + 1) % poses.size()][foot][3]);
      // A foot within 0.012 above its rest height counts as standing.
      f32 ground = figureJoint(foot).y + 0.012f;
      if (now.y > ground && next.y <= ground) clip.marks.push_back({"step", frame * f32((i + 1) % poses.size())});
      if (now.y <= ground && next.y <= ground) way += now.z - next.z, time += frame;
    }
  if (time > 0) clip.speed = std::max(0.f, way / time);
}

ClipData bakeFigureClip(const Motion& m) {
  i32 frames = std::max(2, i32(std::lround(m.seconds * kFrames)));
  // A loop of 0.5 seconds is run 6 times, one of 2 seconds 3 times. The cloth keeps its state
  // between rounds, and only the last round's poses remain.
  i32 rounds = m.loop ? std::max(3, i32(3 / m.seconds)) : 1;  // until the cloth has found its own loop
  Cloth cloth(m.wind);
  std::vector<Pose> poses;
  for (i32 round = 0; round < rounds; ++round) {
    poses.clear();
    for (i32 f = 0; f < frames + !m.loop; ++f) {
      poses.push_back(figurePose(m, f32(f) / f32(frames)));
      cloth.hang(poses.back(), m.seconds / f32(frames));
    }
  }
  ClipData c = clipOf(poses, figureSkeleton(), f32(frames) / kFrames, m.loop, bone::Hips);
  c.name = m.name;
  for (auto& [name, at] : m.marks) c.marks.push_back({name, at * c.seconds});
  if (m.loop && m.wind > 0) findSteps(c, poses);
  return c;
}
