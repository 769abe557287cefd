#include "pictures/pictures.h"

#include <fstream>

#include "engine/core/log.h"
#include "pictures/raster.h"

static void save(const std::filesystem::path& folder, const std::string& name, const Picture& p) {
  auto png = writePng(p);
  std::ofstream(folder / (name + ".png"), std::ios::binary).write(reinterpret_cast<const char*>(png.data()), i64(png.size()));
}
void drawPictures(const std::filesystem::path& made, const std::filesystem::path& to) {
  std::filesystem::create_directories(to);
  Mood day{.clear = rgb(0x8FA8B8), .fogFar = {21, 60}, .mist = {-3, -1}}, far = day, deep;
  far.fogFar = {46, 95};
  deep.toSun = normalize(vec3(-0.1f, 1.4f, -0.5f));
  deep.sun = rgb(0x9DB8E8) * 0.62f, deep.sky = rgb(0x5470B4) * 0.4f, deep.bounce = rgb(0x3C2A50) * 0.45f, deep.rim = rgb(0x9FD8FF) * 0.7f, deep.fill = rgb(0xA8B4CC) * 0.55f;
  deep.fog = rgb(0x1A2438) * 0.8f, deep.clear = rgb(0x0E1420), deep.fogFar = {19, 34}, deep.mist = {-4.5f, -0.9f};
  save(to, "town", placePicture(made, "world1", {128.6f, 128}, 1280, 720, 1, day));
  save(to, "town-wide", placePicture(made, "world1", {128, 128}, 1280, 720, 2.25f, far));
  save(to, "town-gate", placePicture(made, "world1", {137, 130}, 1280, 720, 1, day));
  save(to, "town-pond", placePicture(made, "world1", {123, 121}, 1280, 720, 1, day));
  save(to, "ford", placePicture(made, "world1", {174, 133}, 1280, 720, 1.6f, far));
  save(to, "woods", placePicture(made, "world1", {90, 180}, 1280, 720, 1.6f, far));
  save(to, "wild", placePicture(made, "world1", {70, 90}, 1280, 720, 2.6f, far));
  save(to, "vault", placePicture(made, "world124", {128.2f, 128.4f}, 1280, 720, 1, deep));

  save(to, "weapons", weaponPictures());
  save(to, "things", thingPictures());
  save(to, "backs", backPictures());
  save(to, "faces", facePictures());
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
