// art_pictures MADE FOLDER: pictures of everything that the generator made.
#include <iostream>

#include "beasts/beast.h"
#include "beasts/flyers.h"
#include "beasts/stone.h"
#include "engine/core/log.h"
#include "figure/classes.h"
#include "gear/bows.h"
#include "pictures/places.h"
#include "places/things.h"

namespace {
const Vec3 kSun{-0.86f, 1.12f, 0.3f};  // from the left of the one who looks at a face
const Color kFloor = colorOf(0x5F6B5AFF);

// Makes the picture sets on one shared Stage. Stage::draw removes whatever was shown, so the
// subject has to be shown again before each shot, while the background colour stays until it is
// changed.
struct Painter {
  Stage stage;
  std::filesystem::path to;

  // Light and floor are laid anew each time, because the draw before took them away with its
  // subject. The caller shows the subject first and passes the sheet, whose cell size becomes the
  // picture size.
  Picture shot(Vec3 from, Vec3 at, f32 field, const Sheet& sheet, Vec3 sun = kSun) {
    stage.light(sun);
    stage.floor(kFloor);
    return stage.draw(from, at, field, sheet.cellWidth, sheet.cellHeight);
  }
  void trades() {
    i32 count = i32(classLooks().size());
    // Half of the trades go in a row, so their count has to be even. With 14 trades, number 9
    // lands in column 2, row 1: its body takes rows 2 and 3, front and back, and its face row 1.
    Sheet bodies(count / 2, 4, 220, 400), faces(count / 2, 2, 220, 220);
    for (i32 i = 0; i < count; ++i) {
      i32 column = i % (count / 2), row = i / (count / 2);
      Actor a{tradeParts(i), "people", "stand", 0.25f};
      stage.show(a);
      bodies.put(column, row * 2, shot({-2.3f, 2.1f, 5}, {0, 1.07f, 0}, 25, bodies));
      stage.show(a);
      bodies.put(column, row * 2 + 1, shot({1.9f, 3.4f, -4.7f}, {0, 1.07f, 0}, 25, bodies));
      stage.show(a);
      faces.put(column, row, shot({-1.5f, 2.1f, 4.2f}, {0, 1.58f, 0}, 13, faces, {-0.86f, 1.12f, 0.9f}));
    }
    save(to / "trades.png", bodies);
    save(to / "faces.png", faces);
  }
  // Of the classes: for lists, in content/classes by number; for who chooses one, in content/portraits.
  void classPictures(sv name, i32 firstNumber, f32 height, f32 field, i32 size) {
    // Alpha 0 makes Stage::draw give the camera a target that is clear where nothing stands. No
    // floor is laid here, as it would fill that space.
    stage.background = Color{0, 0, 0, 0};
    for (i32 i = 0; i < i32(classLooks().size()); ++i) {
      stage.show(Actor{tradeParts(i), "people", "stand", 0.25f});
      stage.light({-0.86f, 1.12f, 0.9f});
      save(to / str(name, firstNumber + i, ".png"), stage.draw({-1.2f, 2, 4.2f}, {0, height, 0}, field, size, size));
    }
    // The stage is shared, so without this the later sheets would get a clear background too.
    stage.background = Stage::kHaze;
  }
  void clips(const std::string& name, i32 trade, const std::string& right, const std::string& left,
             const std::vector<std::string>& clips) {
    constexpr i32 kMoments = 9;
    Sheet sheet(kMoments, i32(clips.size()), 165, 175);
    for (size_t row = 0; row < clips.size(); ++row)
      for (i32 i = 0; i < kMoments; ++i) {
        // Dividing by 8.1 keeps the last column just below the end: 8 / 8.1 is 0.988, which in a
        // clip of 20 frames picks frame 19, the last.
        stage.show(Actor{tradeParts(trade), "people", clips[row], f32(i) / (kMoments - 0.9f), {}, 0, 1, right, left});
        sheet.put(i, i32(row), shot({-4.4f, 2.45f, 3.6f}, {0, 0.95f, 0}, 26, sheet));
      }
    save(to / ("clips-" + name + ".png"), sheet);
  }
  void creatures() {
    std::vector<std::string> clips(std::begin(kBeastClips), std::end(kBeastClips));
    Sheet beasts(i32(clips.size()), i32(kBeasts.size()), 190, 160);
    for (size_t row = 0; row < kBeasts.size(); ++row)
      for (size_t i = 0; i < clips.size(); ++i) {
        const Beast& b = kBeasts[row];
        // The camera backs off in step with the size of the beast: leg 1, body 1 and neck 0.4 give
        // 1, and doubled lengths give 2.
        f32 away = (b.leg + b.body + b.neck * 0.5f) / 2.2f, high = b.leg * 0.7f;
        // A fall is shown at its end, where Stage::show holds it to the last frame; the other
        // clips are caught shortly before their middle.
        stage.show(Actor{{b.name}, b.name, b.name + "-" + clips[i], clips[i] == "fall" ? 1.f : 0.45f});
        beasts.put(i32(i), i32(row), shot(Vec3{0, high, 0} + Vec3{-6.5f, 5, 7} * away, {0, high, 0}, 17, beasts));
      }
    save(to / "beasts.png", beasts);
    // Rows 0 and 1 hold the stone folk standing and swinging, row 2 the flyers and row 3 the
    // things. The longest list sets the columns, and cells beyond a shorter list stay white.
    Sheet others(i32(std::max({kStoneFolk.size(), kFlyers.size(), kThings.size()})), 4, 260, 230);
    for (size_t i = 0; i < kStoneFolk.size(); ++i)
      for (i32 row : {0, 1}) {
        stage.show(Actor{{kStoneFolk[i].name}, "people", row ? "swing" : "stand", 0.42f});
        others.put(i32(i), row, shot({-6.5f, 6, 7}, {0, 1, 0}, 15, others));
      }
    for (size_t i = 0; i < kFlyers.size(); ++i) {
      stage.show(Actor{{kFlyers[i].name}, kFlyers[i].name, kFlyers[i].name + "-fly", 0.4f});
      others.put(i32(i), 2, shot({-2.6f, 2.2f, 2.8f}, {0, 0.2f, 0}, 15, others));
    }
    for (size_t i = 0; i < kThings.size(); ++i) {
      stage.show(kThings[i].name);
      others.put(i32(i), 3, shot({-6.5f, 7.6f, 14}, {0, 1.6f, 0}, 18, others));
    }
    save(to / "creatures.png", others);
  }
  void gear() {
    std::vector<std::string> names;
    for (auto* all : {&kWeapons, &kBows})
      for (auto& g : *all) names.push_back(g.name);
    constexpr i32 kColumns = 14;
    // The added row takes the remainder: 30 names need 30 / 14 + 1 = 3 rows. At an exact multiple
    // such as 28 the last row stays blank.
    Sheet weapons(kColumns, i32(names.size()) / kColumns + 1, 110, 200);
    for (size_t i = 0; i < names.size(); ++i) {
      const Box3& b = Mesh::find(names[i])->data.bounds;
      f32 away = std::max({(b.max.y - b.min.y) * 0.62f, (b.max.x - b.min.x) * 1.1f, 0.3f});
      stage.show(names[i]);
      stage.light({-0.86f, 1.12f, 0.9f});
      // Drawn directly and not through shot, so that no floor cuts across the piece.
      weapons.put(i32(i) % kColumns, i32(i) / kColumns,
                  stage.draw(b.center() + Vec3{-1.2f, 1.2f, 4} * away, b.center(), 24, 110, 200));
    }
    save(to / "weapons.png", weapons);
    Sheet backs(i32(kBackGear.size()), 2, 190, 230);
    for (size_t i = 0; i < kBackGear.size(); ++i)
      for (i32 row : {0, 1}) {
        Actor a{tradeParts(3), "people", row ? "fly" : "stand", 0.1f};
        // Back gear goes in as one more skinned part, so it follows the pose of the body.
        a.parts.push_back(kBackGear[i].name);
        stage.show(a);
        backs.put(i32(i), row, shot({1.9f, 3.4f, -4.7f}, {0, row ? 1.4f : 1.07f, 0}, 26, backs, {-0.86f, 1.12f, -0.9f}));
      }
    save(to / "backs.png", backs);
  }
};
}  // namespace

// The try block spans the whole body, so an exception from the stage or a picture set ends the run
// with its message and code 1. A wrong number of arguments gives 2.
int main(int argc, char** argv) try {
  if (argc != 3) return std::cerr << "art_pictures MADE FOLDER\n", 2;
  const std::filesystem::path made = argv[1], to = argv[2];
  Painter p{Stage(made), to};
  drawPlaces(p.stage, to);
  p.trades();
  // Numbers start at 1 here and at 0 for the portraits, so Class_1 and Portrait_0 show the same
  // class.
  p.classPictures("Class_", 1, 1.77f, 12.2f, 192);
  p.classPictures("Portrait_", 0, 1.66f, 15, 320);
  p.clips("blade", 1, "FerrymansBlade", "RingShield",
          {"stand", "stand-easy", "guard", "stride-blade", "run-blade", "swing", "backhand", "flinch", "fall"});
  p.clips("great", 4, "MasterworkBlade", "", {"guard-great", "run-great", "chop", "sweep", "spin"});
  p.clips("pole", 7, "EelSpear", "",
          {"guard-pole", "thrust", "thrust-pole", "cast", "cast-push", "cast-ground", "bless", "block"});
  p.clips("bow", 2, "", "AshBow", {"guard-bow", "stride-bow", "shoot", "shoot-high", "ride-shoot"});
  p.clips("gun", 10, "FowlingPieceRight", "", {"guard-gun", "shoot-gun", "ride", "swim", "fly", "hover"});
  p.clips("hands", 6, "", "",
          {"punch", "uppercut", "kick", "dash", "greet", "wave", "cheer", "grieve", "gather", "roar", "sit", "sit-ground", "lean",
           "kneel"});
  p.creatures();
  p.gear();
} catch (const std::exception& e) {
  std::cerr << e.what() << "\n";
  return 1;
}
