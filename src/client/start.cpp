#include "client/start.h"

#include <fstream>
#include <iostream>
#include <sstream>

#include "app/check_update.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_loader.h"
#include "assets/asset_manager.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "combat/auto_attack.h"
#include "data/database.h"
#include "data/language.h"
#include "engine/audio/mixer.h"
#include "engine/bundle/contents.h"
#include "engine/core/log.h"
#include "engine/core/parse.h"
#include "engine/core/scene.h"
#include "engine/platform/app_links.h"
#include "engine/text/fonts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "events/castle_siege.h"
#include "events/ostra_war.h"
#include "events/redspire.h"
#include "events/wildspire.h"
#include "map/world_manager.h"
#include "social/chat_manager.h"
#include "social/guild_manager.h"
#include "social/party_manager.h"
#include "units/loot_manager.h"
#include "units/monster_manager.h"

Options readOptions(int argc, char** argv) {
  Options o;
  struct Row {
    const char *name, *value, *help;
    std::function<bool(sv)> take;
  };
  auto text = [](std::string& to) { return [&to](sv v) { return to = v, true; }; };
  auto flag = [](bool& to) { return [&to](sv) { return to = true; }; };
  const Row rows[] = {
      {"--phone", nullptr, "a phone's screen, 2400 x 1080, with its own HUD", flag(o.phone)},
      {"--headless", nullptr, "no window, no graphics, no sound", flag(o.headless)},
      {"--account-service", "ADDRESS", "where the server list is asked for; the local realm without it", text(o.accountService)},
      {"--gallery", "[NAME]", "shows a window template, or all of them", nullptr},
      {"--pictures", "FOLDER", "with --gallery or --scene: writes pictures and ends", text(o.pictures)},
      {"--from", "SECONDS", "with --scene --pictures: when the first one is drawn", [&](sv v) { return parse(v, o.from); }},
      {"--every", "SECONDS", "the time between two of them; 1 if not said",
       [&](sv v) { return parse(v, o.every) && o.every > 0; }},
      {"--scene", "NAME", "starts in that scene", text(o.scene)},
      {"--drive", nullptr, "reads commands from standard input: click, use, type, key, see, wait, picture", flag(o.drive)},
      {"--fields", "NAME", "what a component or a template has, for template authors", text(o.fields)},
      {"--seconds", "N", "ends by itself", [&](sv v) { return parse(v, o.seconds); }},
  };
  auto usage = [&](int status) {
    for (auto& r : rows) std::printf("  %-18s %-10s %s\n", r.name, r.value ? r.value : "", r.help);
    std::exit(status);
  };
  for (int i = 1; i < argc; ++i) {
    sv name = argv[i];
    if (name == "--help") usage(0);
    if (name.starts_with(str(AppLinks::kScheme, ":"))) {
      o.link = name;
      continue;
    }
    if (name == "--gallery") {
      o.showGallery = true;
      if (i + 1 < argc && argv[i + 1][0] != '-') o.gallery = argv[++i];
      continue;
    }
    auto* row = std::find_if(std::begin(rows), std::end(rows), [&](auto& r) { return r.name == name; });
    bool known = row != std::end(rows), hasValue = known && (!row->value || i + 1 < argc);
    if (!hasValue || !row->take(row->value ? argv[++i] : "")) { usage(2); }
  }
  if (o.phone) o.width = 2400, o.height = 1080;
  return o;
}

std::filesystem::path bundleFolder() {
  if (const char* set = std::getenv("BUNDLES")) return set;
  std::error_code ignored;
  return std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path() / "bundles";
}

static sv textOf(const Bundle& b, sv name) {
  auto* e = b.find(name, EntryType::Text);
  if (!e) throw std::runtime_error(str("bundle ", b.name(), " lacks ", name));
  return {reinterpret_cast<const char*>(e->bytes.data()), e->bytes.size()};
}

static void readHud(sv text) {
  for (sv line : split(text, '\n')) {
    auto w = split(line, ' ');
    if (w.size() != 12) continue;
    f32 n[10];
    for (size_t i = 0; i < 10; ++i)
      if (!parse(w[i + 2], n[i])) throw std::runtime_error(str("HUD table, ", w[1], ": \"", w[i + 2], "\" is no number"));
    auto& piece = the<Canvases>().hud[std::string(w[1])];
    (w[0] == "phone" ? piece.phone : piece.desktop) = {{n[0], n[1]}, {n[2], n[3]}, {{n[4], n[5]}, {n[6], n[7]}}, {n[8], n[9]}};
  }
}

void readDesign(const std::filesystem::path& folder) {
  auto text = [&](const char* name) {
    std::stringstream s;
    s << std::ifstream(folder / name).rdbuf();
    return s.str();
  };
  the<Tokens>().read(text("tokens.txt"), "tokens.txt");
  readHud(text("hud.txt"));
}

static void startManagers() {
  the<MonsterManager>().Init();
  the<CharacterManager>().Init();
  the<GuildManager>().Init();
  the<PartyManager>().Init();
  the<CastleSiege>().Init();
  if (auto* arena = Redspire::Instance()) arena->Init();
  the<OstraWar>().Init();
  the<UserManager>().Init();
  the<WorldManager>().Init();
  the<AutoAttack>().Init();
  the<LootManager>().Init();
  if (auto* arena = Wildspire::Instance()) arena->Init();
  the<ChatManager>().Init();
}

static void connectTexts() {  // labels with a number show the game's texts and follow the language
  the<TextSource>().find = [](i32 id) { return TextManager::GetText(id); };
  auto& languages = the<LanguageManager>();
  languages.OnChangeLanguage.on(&languages, [] {
    ++the<TextSource>().version;
    for (auto* c : the<Scenes>().all<Canvas>(true)) c->relayout();
  });
}

static void openFonts() {
  auto fonts = Bundle::open(bundleFolder() / "fonts.bundle");
  for (auto& e : fonts->entries())
    if (auto* whole = fonts->find(e.name, EntryType::Data)) the<FontFiles>().own[e.name] = whole->bytes;
  openContents(fonts, true);  // which keeps it
}

void openBuiltIn() {
  openFonts();
  auto interface = Bundle::open(bundleFolder() / "interface.bundle");
  the<Tokens>().read(textOf(*interface, "tokens"), "tokens.txt");
  readHud(textOf(*interface, "hud"));
  the<AudioMixer>().read(textOf(*interface, "mixer"), "mixer.txt");
  openContents(interface, true);
  std::set<std::filesystem::path> others;
  for (auto& e : std::filesystem::directory_iterator(bundleFolder()))
    if (e.path().extension() == ".bundle" && e.path().stem() != "interface" && e.path().stem() != "fonts")
      others.insert(e.path());
  for (auto& o : others) openContents(Bundle::open(o), true);
  connectTexts();
  the<StartEvents>().OnTablesReady.on(&the<Scenes>(), startManagers);
  auto* loader = new SceneObject("loader");  // of objects that come later, in every scene
  the<Scenes>().keep(loader);
  loader->add<AssetLoader>();
}

void loadData() {
  constexpr sv kWindowPictures[] = {AssetBundleID::EVENT_BANNER, AssetBundleID::ACHIEVEMENTS, AssetBundleID::DAILIES,
                                    AssetBundleID::TOURNAMENT_REWARDS};
  auto folder = bundleFolder() / "content";
  AssetManager::AddAssetBundle(AssetBundleID::DB, Bundle::open(folder / std::string(AssetBundleID::DB)));
  for (auto& e : std::filesystem::directory_iterator(folder))
    if (std::string name = e.path().filename().string();
        name.starts_with("icon_") || name.starts_with("database_") || std::ranges::count(kWindowPictures, name))
      AssetManager::AddAssetBundle(name, Bundle::open(e.path()));
  LanguageManager::LoadDatabase(true);
  DatabaseManager::Load();
}
