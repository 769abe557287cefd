#include "check.h"

#include <fstream>

#include "engine/audio/clip.h"
#include "measure.h"
#include "music/harmony.h"

static Stereo decoded(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  auto sound = readSound(Bytes(std::istreambuf_iterator<char>(in), {}));
  std::vector<i16> samples(sound->length * size_t(sound->channels));
  SoundReader(sound).read(samples, false);
  Stereo s;
  for (size_t i = 0; i < samples.size(); ++i)
    (sound->channels == 2 && i % 2 ? s.right : s.left).push_back(f32(samples[i]) / 32768);
  return s;
}

static std::string faultsOf(const Clip& c, const Facts& f) {
  bool loop = c.loop > 0;
  std::string faults;
  if (f.peak > -1) faults += " too high a peak";
  if (f.tone > 0.8) faults += " beeps";
  if (std::abs((loop ? f.whole : f.loudest) - c.level) > 1) faults += " level is off";
  if (loop && f.seam > 3) faults += " clicks at the loop point";
  if (!loop && f.small < f.loudest - 8) faults += " silent on a phone";
  if (c.longest > 0 && f.seconds > c.longest) faults += " too long";
  return faults;
}

int checkClips(const Clips& clips, const std::filesystem::path& folder) {
  int bad = 0;
  std::printf("%-28s %6s %6s %6s %6s %6s %6s %5s %5s\n", "", "s", "peak", "loud", "phone", "whole", "centre", "tone", "seam");
  for (auto& c : clips) {
    Facts f = measure(decoded(folder / (c.name + ".ogg")));
    std::string faults = faultsOf(c, f);
    std::printf("%-28s %6.2f %6.1f %6.1f %6.1f %6.1f %6.0f %5.2f %5.1f%s\n", c.name.c_str(), f.seconds, f.peak, f.loudest,
                f.small, f.whole, f.centre, f.tone, f.seam, faults.c_str());
    bad += !faults.empty();
  }
  return bad;
}

int checkScores() {
  int bad = 0;
  for (const Theme& t : themes())
    for (auto& [name, section] : t.sections) {
      auto chords = chordsOf(t, section);
      int strong = 0, inChord = 0, rough = 0, parallels = 0;
      for (auto& n : tuneOf(t, section)) {
        auto& chord = chords.at(size_t(n.at / t.beats));
        auto above = [&](int steps) {
          return std::ranges::any_of(chord, [&](int c) { return ((n.pitch - c) % 12 + 12) % 12 == steps; });
        };
        if (std::fmod(n.at, t.beats) == 0) ++strong, inChord += above(0);
        rough += n.beats >= 1 && above(1);
      }
      Voices before{};
      for (size_t n = 0; n < chords.size(); ++n) {
        Voices now = follow(chords[n], n ? &before : nullptr);
        for (size_t i = 0; n && i < now.size(); ++i)
          for (size_t k = 0; k < i; ++k) parallels += parallel(before, now, i, k);
        before = now;
      }
      bool good = strong - inChord <= 2 && rough == 0 && parallels == 0;
      std::printf("%-16s %c: first beats in the chord %d of %d, semitones against it %d, parallels %d%s\n", t.name, name, inChord,
                  strong, rough, parallels, good ? "" : " too many");
      bad += !good;
    }
  return bad;
}
