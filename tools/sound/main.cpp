// Makes every sound of the game: sound FOLDER writes Ogg files and sounds.txt, which says what goes into which bundle.
//   sound FOLDER WORD        only clips with that word in their name
//   sound --check FOLDER     measures what has been made; status 1 when something would disturb
#include <fstream>

#include "check.h"
#include "engine/audio/clip.h"
#include "master.h"
#include "tools/parallel.h"

namespace fs = std::filesystem;

static Clips allClips() {
  Clips all;
  for (auto part :
       {musicClips, placeClips, interfaceClips, goodsClips, signalClips, stepClips, fightClips, skillClips, beastClips})
    for (auto& c : part()) all.push_back(std::move(c));
  return all;
}

static void write(const Clip& c, const fs::path& folder) {
  Stereo s = make(c);
  int channels = s.right.empty() ? 1 : 2;
  std::vector<f32> samples = std::move(s.left);
  if (channels == 2) {
    std::vector<f32> both(samples.size() * 2);
    for (size_t i = 0; i < samples.size(); ++i) both[i * 2] = samples[i], both[i * 2 + 1] = s.right[i];
    samples = std::move(both);
  }
  Bytes ogg = writeSound(samples, channels, int(kRate), channels == 2 ? 0.2f : 0.4f);
  fs::path file = folder / (c.name + ".ogg");
  fs::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  if (!out.write(reinterpret_cast<const char*>(ogg.data()), i64(ogg.size())).flush())
    throw std::runtime_error(str("cannot write ", file.string()));
}

// Loops and the sounds of props are found by every map. Single sounds are downloaded and found by their bare names; the interface
// has its own from the start.
static void describe(const Clips& clips, const fs::path& folder) {
  std::ofstream out(folder / "sounds.txt");
  out << "bundle sounds built-in\n";
  for (auto& c : clips)
    if (c.loop > 0 || c.name.starts_with("i") || c.name.starts_with("Prop/") || c.name == "Logo")
      out << "Sound " << c.name << " " << c.name << ".ogg\n";
  out << "bundle sound\n";
  for (auto& c : clips)
    if (c.loop == 0) out << "Sound " << c.name.substr(c.name.find('/') + 1) << " " << c.name << ".ogg\n";
}

int main(int count, char** words) try {
  std::vector<std::string> w(words + 1, words + count);
  if (w.empty() || w.size() > 2) throw std::runtime_error("sound FOLDER [WORD] | sound --check FOLDER");
  Clips clips = allClips();
  if (w[0] == "--check") return checkScores() + checkClips(clips, w.at(1)) > 0;
  if (w.size() == 2) std::erase_if(clips, [&](const Clip& c) { return c.name.find(w[1]) == c.name.npos; });

  std::atomic<int> failed = 0;
  parallel(clips.size(), [&](size_t i) {
    try {
      write(clips[i], w[0]);
    } catch (const std::exception& e) {
      std::fprintf(stderr, "%s: %s\n", clips[i].name.c_str(), e.what());
      ++failed;
    }
  });
  if (w.size() == 1 && !failed) describe(clips, w[0]);
  return failed > 0;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 1;
}
