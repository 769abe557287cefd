// art OUT TABLES: makes the meshes, clips and pictures of the world, and a list of them for the packer.
#include "beast/beast.h"
#include "clips/people.h"
#include "figure/figure.h"
#include "figure/parts.h"
#include "kit/output.h"
#include <iostream>

using namespace art;
namespace fs = std::filesystem;

namespace {
std::string carryOf(const Look& l) {
  switch (l.weapon) {
    case NoWeapon: return "";
    case Greatsword: return "great";
    case Spear:
    case Staff: return "pole";
    case Bow: return "bow";
    default: return "blade";
  }
}
std::string offCarryOf(const Look& l) { return l.off == Shield ? "shield" : l.off == NoOff ? "" : "held"; }
std::string holding(const Look& l) {  // "stand-pole-held": how the clips of a look are called
  std::string name;
  for (auto& part : {carryOf(l), offCarryOf(l)})
    if (!part.empty()) name += "-" + part;
  return name;
}

void people(Output& out, const fs::path& tables) {
  std::vector<Look> looks = readLooks(tables / "looks.txt");
  Movements movements = readMovements(tables / "clips.txt");
  out.bundle("player");
  out.skeleton("figure", figureBones());
  std::map<std::string, Carry> ways;
  std::string list;
  for (auto& l : looks) {
    out.mesh("figure-" + l.name, figure(l), "figure", true);
    if (l.weapon != NoWeapon) out.mesh("weapon-" + l.name, weapon(l), "item", false);
    if (l.off != NoOff) {
      Shape held;
      held.add(offHand(l), l.off == Shield ? shieldInHand() : heldInHand());
      out.mesh("off-" + l.name, held, "item", false);
    }
    Carry& way = ways[holding(l)];
    for (auto& part : {carryOf(l), offCarryOf(l)})
      for (auto& [channel, more] : movements.carries[part]) way[channel] = more;
    list += l.name + "\t" + holding(l) + "\t" + (l.weapon == NoWeapon ? "" : l.weapon == Bow ? "grip-left" : "grip-right") + "\t" +
            (l.off == NoOff ? "" : "grip-left") + "\n";
  }
  out.text("Text", "figures", "// figure\thow its clips end\tbone of the weapon\tbone of the other hand\n" + list);
  for (auto& curves : movements.clips) {
    out.clip(curves.name, solve(curves, {}), figureBones());
    if (curves.carried)
      for (auto& [name, carry] : ways)
        if (!name.empty()) out.clip(curves.name + name, solve(curves, carry), figureBones());
  }
  out.mesh("figure-stone", golem(), "figure", true);
}
void beasts(Output& out, const fs::path& tables) {
  out.bundle("monster");
  for (auto& b : readBeasts(tables / "beasts.txt")) {
    Skeleton bones = beastBones(b);
    out.mesh(b.name, beast(b), "figure", true);
    out.skeleton(b.name, bones);
    for (auto& m : beastMovements(b)) out.clip(b.name + "-" + m.name, m, bones);
  }
}
}  // namespace

int main(int count, char** words) try {
  if (count != 3) throw std::runtime_error("art OUT TABLES");
  Output out(words[1]);
  people(out, words[2]);
  beasts(out, words[2]);
  out.close();
} catch (const std::exception& e) {
  std::cerr << "art: " << e.what() << "\n";
  return 1;
}
