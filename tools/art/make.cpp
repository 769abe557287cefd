#include "make.h"

#include "beasts/beast.h"
#include "beasts/flyers.h"
#include "beasts/stone.h"
#include "clips/bake.h"
#include "clips/library.h"
#include "clips/states.h"
#include "engine/core/log.h"
#include "engine/render/webp.h"
#include "figure/classes.h"
#include "figure/outfits.h"
#include "gear/bows.h"
#include "kit/bake.h"
#include "kit/write.h"
#include "paint/painting.h"
#include "places/map.h"
#include "places/things.h"
#include "tools/parallel.h"

static void writeText(Output& out, sv bundle, EntryType type, sv name, const std::string& text) {
  out.add(bundle, type, name, {reinterpret_cast<const u8*>(text.data()), text.size()});
}

// What the client loads is an object that shows the mesh: a template under the path that it asks for.
static void writeObject(Output& out, sv bundle, sv path, sv mesh, sv components, sv below = {}) {
  writeText(out, bundle, EntryType::Template, str(path, mesh), str("<o>", components, below, "</o>\n"));
}
static std::string skinned(sv mesh) { return str("<SkinnedRenderer mesh=\"", mesh, "\"/>"); }
constexpr sv kItem = "<Equipment _renderer=\".\"/>";
static void writeItem(Output& out, sv path, sv name, sv components, sv below = {}) {
  constexpr std::pair<sv, sv> same[] = {// items that look like others
                                        {"VigilBladeLit", "VigilBlade"},
                                        {"WeirBow", "AshBow"},
                                        {"MasterworkCuirass", "Armor_Male_40"}};
  writeObject(out, "gear", path, name, components, below);
  for (auto& [item, as] : same)
    if (as == name) writeObject(out, "gear", "Items/", item, components, below);
}

// Parts are shaded as they hang on the whole figure, then written one by one.
static void writeParts(Output& out, const Look& l, const std::function<std::string(const BodyPart&)>& name) {
  std::vector<Model> parts;
  Model all;
  for (auto& p : kBodyParts) all.add(parts.emplace_back(p.make(l)));
  liftOffGround(all);
  bakeFigureShade(all);
  size_t at = 0;
  for (size_t i = 0; i < parts.size(); ++i) {
    for (Point& p : parts[i].points) p = all.points[at++];
    out.add("figures", EntryType::Mesh, name(kBodyParts[i]), write(engineMesh(parts[i], Turned::Figure, "Unit", true)));
    writeObject(out, "figures", "Player/SkinsNew/", name(kBodyParts[i]), skinned(name(kBodyParts[i])));
  }
}

static void makeFigures(Output& out) {
  for (sv who : {"people", "townsfolk", "reaper"})
    out.add("figures", EntryType::Skeleton, std::string(who), write(engineSkeleton(figureSkeleton())));
  auto& looks = classLooks();
  parallel(looks.size(), [&](size_t i) {
    writeParts(out, looks[i], [&](auto& part) { return str("Base_", part.name, looks[i].woman ? "_Female_" : "_Male_", i); });
  });
  auto outfits = makeOutfits();
  parallel(outfits.size(), [&](size_t i) {
    liftOffGround(outfits[i].mesh);
    bakeFigureShade(outfits[i].mesh);
    out.add("gear", EntryType::Mesh, outfits[i].name, write(engineMesh(outfits[i].mesh, Turned::Figure, "UnitLevel", true)));
    const std::string& name = outfits[i].name;
    const std::string components = str(kItem, skinned(name));
    writeItem(out, name.find("ale_") == std::string::npos ? "Items/" : "ItemsNew/", name, components);
    constexpr std::pair<sv, sv> lighter[] = {
        {"ale_2", "101"}, {"ale_3", "102"}, {"ale_1", "103"}};  // items that look like others
    for (auto& [end, item] : lighter)
      if (name.ends_with(end)) writeObject(out, "gear", "ItemsNew/", name.substr(0, name.size() - 1).append(item), components);
  });
  Kit lamp = figureKit();
  addBeltLamp(lamp);
  out.add("figures", EntryType::Mesh, "BeltLamp", write(engineMesh(lamp.finish(), Turned::Figure, "Unit", true)));
  writeObject(out, "figures", "Player/", "BeltLamp", "<SkinnedRenderer mesh=\"BeltLamp\" castsShadow=\"false\"/>");
}

static void makeClips(Output& out) {
  writeText(out, "figures", EntryType::Text, "people.states", peopleStates());
  writeText(out, "figures", EntryType::Text, "townsfolk.states", townsfolkStates());
  writeText(out, "figures", EntryType::Text, "reaper.states", reaperStates());
  auto& motions = figureMotions();
  parallel(motions.size(),
           [&](size_t i) { out.add("figures", EntryType::Clip, motions[i].name, write(bakeFigureClip(motions[i]))); });
}

// Where effects of the item tables are; models stand along y.
static std::string placesFor(std::initializer_list<std::pair<sv, f32>> heights) {
  std::string places;
  for (auto& [name, y] : heights) places += str("<o name=\"", name, "\" position=\"0 ", y, " 0\"/>");
  return places;
}

static void makeGear(Output& out) {
  auto add = [&](const Gear& g, const Model& m, bool isSkinned, sv components, sv below = {}) {
    out.add("gear", EntryType::Mesh, g.name, write(engineMesh(m, Turned::Figure, "UnitLevel", isSkinned)));
    writeItem(out, "Items/", g.name, components, below);
  };
  parallel(kWeapons.size(), [&](size_t i) {
    const Gear& g = kWeapons[i];
    Model m = makeGear(g);
    vec3 low(1e9f), high(-1e9f);
    for (auto& p : m.points) low = min(low, p.at), high = max(high, p.at);
    add(g, m, false, str(kItem, "<MeshRenderer mesh=\"", g.name, "\"/>"),
        placesFor({{"Blade", high.y * 0.55f}, {"Tip", high.y}, {"Top", high.y - 0.03f}, {"Core", (low.y + high.y) / 2}}));
  });
  parallel(kBackGear.size(),
           [&](size_t i) { add(kBackGear[i], makeGear(kBackGear[i]), true, str(kItem, skinned(kBackGear[i].name))); });
  parallel(kBows.size(), [&](size_t i) {
    const Gear& g = kBows[i];
    add(g, makeGear(g), true,
        str("<Equipment _renderer=\".\" _animator=\".\"/><Animator controller=\"bow\" state=\"Idle\"/>", skinned(g.name)));
  });
  writeText(out, "gear", EntryType::Text, "bow.states", "Idle bow-rest 1\nAttack bow-shoot 2.5 Idle\n");
  out.add("gear", EntryType::Skeleton, "bow", write(engineSkeleton(bowSkeleton())));
  writeText(out, "gear", EntryType::Text, "bow.states", bowStates());
  out.add("gear", EntryType::Clip, "bow-rest", write(bowAtRest()));
  for (auto& m : figureMotions())
    if (m.name.starts_with("shoot") || m.name == "ride-shoot")
      out.add("gear", EntryType::Clip, "bow-" + m.name, write(bowShot(m)));
}

// What goes with players, under the names of its items.
static void writeMount(Output& out, const Beast& b) {
  constexpr std::pair<sv, sv> kinds[] = {{"HearthWolf", "Direwolf"},
                                         {"FerryHorse", "Horse"},
                                         {"LanternMule", "Guardian"},
                                         {"TollStag", "Guardian"},
                                         {"TollOx", "Fyrl"}};
  sv kind = "Common";
  for (auto& [name, is] : kinds)
    if (b.name == name) kind = is;
  constexpr f32 kSeatOfRiders = 0.88f;  // above their feet, which are at the saddle's place
  f32 seat = b.girth * 1.04f + 0.05f - kSeatOfRiders;
  std::string object = str("<o><MountItem _type=\"", kind, "\" _animator=\".\" SitBone=\"saddle\"/><Animator controller=\"",
                           b.name, "\" state=\"Idle\"/>", skinned(b.name),
                           "<o id=\"saddle\"><BoneAnchor bone=\"Spine\" offset=\"0 ", seat, " 0\"/></o></o>\n");
  writeText(out, "creatures", EntryType::Template, "Mounts/" + b.name, object);
  if (b.name == "HearthWolf")  // the other wolves have its model
    for (sv other : {"AshWolf", "FrostWolf"}) writeText(out, "creatures", EntryType::Template, str("Mounts/", other), object);
}
static void writeCompanion(Output& out, const std::string& name, f32 above) {  // stands beside its place: that of the player
  writeText(out, "creatures", EntryType::Template, "Pet/" + name,
            str("<o><FyrlItem _animator=\"figure\"/><o id=\"figure\" position=\"0.9 ", above, " 0\"><Animator controller=\"",
                name, "\"/>", skinned(name), "</o><o position=\"0 0.01 0\"><UnitShadow/></o></o>\n"));
}
static void writeGuardian(Output& out, const std::string& name) {
  writeObject(out, "creatures", "Items/", name,
              str("<Equipment/>", name == "BellRaven" ? "<DarkRaven/>" : "<GuardianItem _type=\"FollowFly\"/>",
                  "<Animator controller=\"", name, "\" state=\"Unk0\"/>", skinned(name)));
}

static void makeCreatures(Output& out) {
  auto model = [&](const std::string& name, const Model& mesh, const Skeleton* own) {
    out.add("creatures", EntryType::Mesh, name, write(engineMesh(mesh, Turned::Figure, "Unit", true)));
    if (own) out.add("creatures", EntryType::Skeleton, name, write(engineSkeleton(*own)));
  };
  parallel(kBeasts.size(), [&](size_t i) {
    const Beast& b = kBeasts[i];
    Skeleton s = beastSkeleton(b);
    model(b.name, makeBeast(b), &s);
    std::string states = b.saddle ? mountStates(b.name) : b.kept ? "" : beastStates(b.name);
    if (b.kept) states += companionStates(b.name, false);
    writeText(out, "creatures", EntryType::Text, b.name + ".states", states);
    if (b.saddle) writeMount(out, b);
    if (b.kept) writeCompanion(out, b.name, 0);
    for (std::string clip : kBeastClips)
      out.add("creatures", EntryType::Clip, b.name + "-" + clip, write(bakeBeastClip(b, clip)));
  });
  parallel(kFlyers.size(), [&](size_t i) {
    const Flyer& f = kFlyers[i];
    Skeleton s = flyerSkeleton(f);
    model(f.name, makeFlyer(f), &s);
    writeText(out, "creatures", EntryType::Text, f.name + ".states", companionStates(f.name, true));
    if (f.name == "NightHeron") writeCompanion(out, f.name, 1.5f);
    else writeGuardian(out, f.name);
    for (std::string clip : kFlyerClips)
      out.add("creatures", EntryType::Clip, f.name + "-" + clip, write(bakeFlyerClip(f, clip)));
  });
  for (auto& t : kThings)
    out.add("creatures", EntryType::Mesh, t.name, write(engineMesh(makeThing(t), Turned::Figure, "Scenery")));
  Skeleton bar = tollBarSkeleton();
  model("TollBar", makeTollBar(), &bar);
  writeText(out, "creatures", EntryType::Text, "TollBar.states", tollBarStates());
  for (bool opens : {true, false}) {
    ClipData clip = bakeTollBar(opens);
    out.add("creatures", EntryType::Clip, clip.name, write(clip));
  }
  parallel(kStoneFolk.size(), [&](size_t i) { model(kStoneFolk[i].name, makeStoneFolk(kStoneFolk[i]), nullptr); });
}

static void makeScenery(Output& out) {
  writeText(out, "scenery", EntryType::Material, "Scenery", "Lit\n_DetailMap detail\n");
  writeText(out, "scenery", EntryType::Material, "Grass", "Lit\n");
  writeText(out, "scenery", EntryType::Material, "Apparition", "UnitGhost\n_Color #9E99F2D8\n_ElementColor #808CFF80\n");
  writeText(out, "scenery", EntryType::Material, "health-bar", "FillBar\n_FillRate 0.62\n");
  writeText(out, "scenery", EntryType::Material, "fx-lines", "Effect\n_MainTex fx-line\n");
  writeText(out, "scenery", EntryType::Material, "fx-sweeps", "Effect\n_MainTex fx-sweep\n");
  const std::pair<sv, Picture (*)()> textures[] = {
      {"ground-layers", groundLayers}, {"snow-layers", snowLayers}, {"detail", detailLayers}};
  parallel(std::size(textures),
           [&](size_t i) { out.add("scenery", EntryType::Texture, textures[i].first, packPicture(textures[i].second())); });
  const auto sprites = effectSprites();
  parallel(sprites.size(), [&](size_t i) {
    auto& [name, picture] = sprites[i];
    out.add("scenery", name == "fx-line" || name == "fx-sweep" ? EntryType::Texture : EntryType::Sprite, name,
            packPicture(picture));
  });

  struct Growing {
    const char* name;
    std::function<Kit(i32)> make;
  };
  // The last variant has fuller trees, for scenes that are seen from near.
  constexpr i32 kVariants = 3, kTufts = 3;
  auto tree = [](Tree t) {
    return [t](i32 variant) { return treeKit(t, variant + 3, variant == kVariants - 1 ? 3.2f : 0.79f); };
  };
  const Growing kinds[] = {{"Pine", tree(Tree::Pine)},
                           {"GreenTree", tree(Tree::Green)},
                           {"RustTree", tree(Tree::Rust)},
                           {"BlossomTree", tree(Tree::Blossom)},
                           {"SnowPine", tree(Tree::SnowPine)},
                           {"WeedTree", tree(Tree::Weed)},
                           {"Rock", [](i32 v) { return rockKit(v * 7 + 2, kGreyRock); }},
                           {"Bush", [](i32 v) { return bushKit(v, {rgb(0x3F5A40), rgb(0x8A9A52)}); }}};
  parallel(std::size(kinds) * kVariants, [&](size_t i) {
    Model m = kinds[i / kVariants].make(i32(i) % kVariants).finish();
    bakeShade(m, Rays({&m}), 1.2f, 0.85f, 40);
    out.add("scenery", EntryType::Mesh, str(kinds[i / kVariants].name, i % kVariants),
            write(engineMesh(m, Turned::Figure, "Scenery")));
  });
  const std::pair<sv, Kit> effects[] = {
      {"IceBurst", shardKit({rgb(0x5C86C0), 0.5f, 0.15f}, {rgb(0x9CCBEE), 0.7f, 0.3f}, {rgb(0xEAF7FF), 0.7f, 0.6f})},
      {"StoneBurst", shardKit({rgb(0x6A5A50)}, {rgb(0x9A8A78)}, {rgb(0xC8B898)})},
      {"WaxBurst", shardKit({rgb(0xB06A30), 0.3f, 0.3f}, {rgb(0xF0B060), 0.4f, 0.5f}, {rgb(0xFFE8B0), 0.4f, 0.8f})},
      {"Arrow", arrowKit()}};
  for (auto& [name, kit] : effects)
    out.add("scenery", EntryType::Mesh, std::string(name), write(engineMesh(kit.finish(), Turned::Figure, "Scenery")));
  for (i32 kind = 0; kind <= i32(Tuft::Snow); ++kind)
    for (i32 variant = 0; variant < kTufts; ++variant)
      out.add("scenery", EntryType::Mesh, str("Tuft", kind, "-", variant),
              write(engineMesh(tuftKit(Tuft(kind), variant).finish(), Turned::Figure, "Grass")));
}

template <auto make>
void writeMap(Output& out) {
  Map m = make();
  writeMap(out, m);
}
// The longest first: it is what the others wait for in the end.
const std::vector<void (*)(Output&)> kParts{writeMap<makeTown>,
                                            writeMap<makeCastle>,
                                            writeMap<makeHillFort>,
                                            writeMap<makeDrownedMeadow>,
                                            writeMap<makeVault>,
                                            writeMap<makeSnowVillage>,
                                            writeMap<makeGateArena>,
                                            writeMap<makeRingArena>,
                                            writeMap<[] { return makeHighIslands(10); }>,
                                            writeMap<[] { return makeHighIslands(132); }>,
                                            makeCreatures,
                                            makeGear,
                                            makeFigures,
                                            makeScenery,
                                            makeClearing,
                                            makeClips};
