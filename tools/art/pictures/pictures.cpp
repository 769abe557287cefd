#include "pictures/pictures.h"

#include <fstream>

#include "engine/core/log.h"

static void save(const std::filesystem::path& folder, const std::string& name, const Picture& p) {
  auto png = writePng(p);
  std::ofstream(folder / (name + ".png"), std::ios::binary).write(reinterpret_cast<const char*>(png.data()), i64(png.size()));
}
void drawPictures(const std::filesystem::path& to) {
  std::filesystem::create_directories(to);
  save(to, "figures-1", figurePictures(0, 7));
  save(to, "figures-2", figurePictures(7, 7));
  save(to, "clips-blade", clipPictures({"stand", "stand-easy", "guard", "walk-blade", "run-blade", "swing", "backhand"}, 1, "FerrymansBlade", "RingShield"));
  save(to, "clips-great", clipPictures({"guard-great", "run-great", "chop", "sweep", "spin", "kick", "punch"}, 4, "MasterworkBlade"));
  save(to, "clips-pole", clipPictures({"guard-pole", "thrust", "thrust-pole", "cast", "cast-push", "cast-ground", "bless", "block"}, 7, "EelSpear"));
  save(to, "clips-bow", clipPictures({"guard-bow", "walk-bow", "shoot", "shoot-high", "ride-shoot", "flinch", "fall", "sit", "sit-ground"}, 2, "", "AshBow"));
  save(to, "clips-other", clipPictures({"guard-gun", "shoot-gun", "ride", "ride-still", "swim", "fly", "hover", "lean", "kneel", "float"}, 10, "FowlingPieceRight"));
  save(to, "clips-hands", clipPictures({"greet", "wave", "cheer", "grieve", "gather", "uppercut", "roar", "dash"}, 6, ""));
  save(to, "beasts-1", beastPictures(0, 9));
  save(to, "beasts-2", beastPictures(9, 10));
  save(to, "creatures", otherCreaturePictures());
  save(to, "clips-mine", clipPictures({"mine"}, 13, "Pickaxe"));
}
