// Lists the calls into folders that nobody has connected yet, by the folder that has to: open_ends [folder]
#include "assets/open_ends.h"
#include "engine/core/log.h"

int main(int argc, char** argv) {
  std::map<sv, std::vector<sv>> open;
  for (auto* end : AnyOpenEnd::all())
    if (!end->connected()) open[end->owner].push_back(end->name);
  for (auto& [owner, names] : open) {
    if (argc > 1 && owner != argv[1]) continue;
    std::string line = str("open ends of ", owner, ": ", names.size());
    if (argc > 1)
      for (sv name : names) line += str("\n  ", name);
    std::printf("%s\n", line.c_str());
  }
}
