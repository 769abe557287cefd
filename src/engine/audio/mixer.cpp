/*
 * Reads the list of groups and works out how loud a path is from its own level and those above it.
 * read() replaces the whole list, and the other methods search it from the front, so its order
 * decides which match comes first.
 */
#include "engine/audio/mixer.h"

#include "engine/core/log.h"
#include "engine/core/parse.h"

void AudioMixer::read(sv text, sv file) {
  groups_.clear();
  int number = 0;
  for (size_t from = 0, end = 0; end != text.npos; from = end + 1) {
    end = text.find('\n', from);
    sv line = trimmed(text.substr(from, end == text.npos ? end : end - from));
    ++number;
    if (line.empty() || line.starts_with("//")) continue;
    size_t is = line.find('='), comma = line.rfind(',');
    Group g;
    if (is == line.npos || comma == line.npos || comma < is || !parse(trimmed(line.substr(comma + 1)), g.decibels)) {
      log(Log::Error, file, ":", number, ": not \"path = name, decibels\": ", line);
      continue;
    }
    g.path = trimmed(line.substr(0, is)), g.levelName = trimmed(line.substr(is + 1, comma - is - 1));
    groups_.push_back(std::move(g));
  }
}
std::optional<f32> AudioMixer::level(sv name) const {
  for (auto& g : groups_)
    if (g.levelName == name) return g.decibels;
  return {};
}
void AudioMixer::setLevel(sv name, f32 decibels) {
  for (auto& g : groups_)
    if (g.levelName == name) g.decibels = decibels;
}
std::string AudioMixer::group(sv name) const {
  for (auto& g : groups_)
    if (g.path.find(name) != std::string::npos) return g.path;
  return {};
}
f32 AudioMixer::gain(sv path) const {
  constexpr f32 kSilence = -80;
  f32 decibels = 0;
  for (auto& g : groups_) {
    // The slash test keeps "Master/Musical" from counting as part of "Master/Music".
    bool counts = path.starts_with(g.path) && (path.size() == g.path.size() || path[g.path.size()] == '/');
    if (!counts && !(path.empty() && &g == &groups_[0])) continue;  // what has no group hangs on the first one
    // Written as a negation so that NaN is silent too.
    if (!(g.decibels > kSilence)) return 0;
    decibels += g.decibels;
  }
  // Decibels add up where factors would multiply: -6 and -6 make -12, a factor of about 0.25. The
  // sum is capped at 20, a factor of 10.
  return std::pow(10.f, std::min(decibels, 20.f) / 20);
}
