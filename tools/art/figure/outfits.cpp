/*
 * Makes the wearable outfits by first listing jobs, each a name, a Look and the function that
 * builds it, and then running them in parallel. The list crosses the outfits with kBodyParts and
 * both sexes, then adds single pieces that have their own looks. Jobs hold copies of their Look,
 * so later changes to a local one do not reach them.
 */
#include "figure/outfits.h"

#include "engine/core/log.h"
#include "tools/parallel.h"

using namespace palette;

static Model makeHeadgear(const Look& l) {  // worn over what the head has
  Kit k = figureKit();
  // Scales by 1.13 about y 1.46 instead of the ground: a brow at 1.69 moves to about 1.72, while
  // whatever lies at 1.46 keeps its height.
  k.within(move({0, 1.46f, 0}) * size(1.13f) * move({0, -1.46f, 0}), [&] { addHeadgear(k, l); });
  return k.finish();
}
static Model makeApron(const Look& l) {
  Kit k = figureKit();
  addApron(k, l);
  return k.finish();
}

std::vector<OutfitPart> makeOutfits() {
  const Look outfits[] = {
      {.cut = Cut::Linen, .headgear = Headgear::LinenCap, .dye = linen},
      {.cut = Cut::Plate,
       .headgear = Headgear::RivetedHelm,
       .dye = {rgb(0x7A4638), rgb(0x4A2E34)},
       .metal = darkSteel * 1.15f,
       .trim = Paint(rgb(0x8C6A4A), 0.8f)},
      {.cut = Cut::Coat,
       .headgear = Headgear::Hood,
       .dye = {rgb(0x6F7A4C), rgb(0x8A7A46)},
       .second = rgb(0xC2AE86),
       .skin = skinTan,
       .trim = Paint(rgb(0x8A6A3C), 0.3f)},
      {.cut = Cut::Robe,
       .headgear = Headgear::Hood,
       .dye = waxed,
       .second = rgb(0xD8C48E),
       .skin = skinTan,
       .trim = Paint(rgb(0xB98A3C), 0.6f)},
  };
  struct Job {
    std::string name;
    Look look;
    Model (*make)(const Look&);
  };
  std::vector<Job> jobs;
  for (size_t i = 0; i < std::size(outfits); ++i)
    for (auto& part : kBodyParts)
      for (bool woman : {false, true}) {
        Look l = outfits[i];
        l.woman = woman;
        // The index in the name is the position in outfits, so reordering that array renames
        // models. The helm of outfit 0 becomes headgear alone, without a head.
        jobs.push_back(
            {str(part.name, woman ? "_Female_" : "_Male_", i), l, i == 0 && part.make == makeHelm ? makeHeadgear : part.make});
      }
  Look clover{.headgear = Headgear::CloverHelm, .dye = moss, .skin = skinTan}, harvest{.headgear = Headgear::HarvestCrown};
  Look seedbed{.cut = Cut::Coat, .dye = moss, .second = rgb(0xC9B58E), .mantle = true, .highCollar = true};
  Look masterwork{.cut = Cut::Heavy, .dye = {rgb(0x7A2E3A), rgb(0x3E2444)}, .metal = paleSteel * 1.1f, .cape = true};
  jobs.push_back({"CloverHelm", clover, makeHelm});
  jobs.push_back({"HarvestCrown", harvest, makeHeadgear});
  jobs.push_back({"PrenticeApron", {}, makeApron});
  jobs.push_back({"SeedbedCoat", seedbed, makeArmor});
  for (bool woman : {false, true}) {
    masterwork.woman = woman;
    jobs.push_back({str("Armor", woman ? "_Female_" : "_Male_", 40), masterwork, makeArmor});
  }
  jobs.push_back({"MasterworkGreaves", masterwork, makePants});
  jobs.push_back({"MasterworkBoots", masterwork, makeBoots});

  // Sized before the threads start: each job writes its own slot, and the result keeps the order
  // of the jobs whichever ends first.
  std::vector<OutfitPart> parts(jobs.size());
  parallel(jobs.size(), [&](size_t i) { parts[i] = {jobs[i].name, jobs[i].make(jobs[i].look)}; });
  return parts;
}
