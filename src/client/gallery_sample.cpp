/*
 * Plays the script that stands beside a template against the real managers, with no server behind
 * them. signIn fills the shared singletons with an account, a server list and a loaded world.
 * playSample finds a script by name, reads it line by line and gives each step to play, which
 * turns it into a packet, an event, a manager call or a change to an object below the canvas. A
 * step that throws is logged with its file and line, and the next one still runs.
 */
#include "client/gallery_sample.h"

#include <fstream>

#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "client/drive.h"
#include "client/start.h"
#include "data/defines.h"
#include "data/language.h"
#include "engine/core/client.h"
#include "engine/core/frame.h"
#include "engine/platform/input.h"
#include "engine/render/graphics.h"
#include "engine/template/template.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "login/channel_change.h"
#include "map/world_manager.h"
#include "net/login_data.h"
#include "net/network_manager_css.h"
#include "net/network_settings.h"
#include "net/packet_receiver.h"
#include "net/packet_text.h"
#include "net/server_data.h"
#include "ui/window.h"
#include "units/loot_manager.h"
#include "units/viewport_manager.h"

std::filesystem::path sampleOf(sv name) {
  std::error_code ignored;
  // With the error code, a content folder that is not there counts as an empty one, so the caller
  // gets the empty path instead of an exception.
  for (auto& e : std::filesystem::recursive_directory_iterator(Client::current().environment.contentFolder, ignored))
    if (e.path().filename() == str(name, ".sample")) return e.path();
  return {};
}

namespace {
// Owns the textures that pictureFrom hands out as raw pointers. They are held by unique_ptr so
// that their addresses stay the same when the vector grows.
struct Pictures {  // the<Pictures>()
  std::vector<std::unique_ptr<Texture>> loaded;
};

Texture* pictureFrom(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  Bytes bytes{std::istreambuf_iterator<char>(in), {}};
  Picture p = readPicture(bytes, 16 << 20);
  if (p.empty()) throw std::runtime_error(str("no picture: ", file.string()));
  auto& t = the<Pictures>().loaded.emplace_back(std::make_unique<Texture>());
  t->width = p.width, t->height = p.height;
  // The lambda keeps its own copy of the pixels, since p is gone once this function returns.
  t->load = [p] { return p; };
  return t.get();
}

// Samples name what they click on in English; in another language there may be several words for it, and packets keep theirs.
std::set<std::string> inAllWords(sv english) {
  // The English words stay in the set, so a name that no table knows is still tried as it is
  // written. Two texts with the same default but different translations both get in.
  std::set<std::string> all{std::string(english)};
  for (auto file : {LanguageFile::Text, LanguageFile::ItemName, LanguageFile::SkillName})
    for (auto& [id, text] : *LanguageManager::GetTexts(file))
      if (text.DefaultValue() == english) all.insert(text.Value());
  return all;
}

// The first word chooses the branch. A word that is no command of its own is taken as a verb for
// the object named next, so a misspelt command is usually reported as a missing object. Failures
// are thrown, for playSample to log.
void play(sv line, SceneObject& canvas) {
  sv rest = line, word = TakeWord(rest);
  if (word == "game" || word == "connect") {
    OutPacket p = ParsePacket(rest, word == "game");
    InPacket arrived(p.Code(), p.Payload());
    if (word == "game") PacketReceiver::ReceivePacket(arrived);
    else NetworkManagerCSS::ReceivePacket(arrived);
  } else if (word == "raise") {
    sv name = TakeWord(rest);
    // A number goes to a u16 channel of that name, or else to a u32 one. Words, and numbers for
    // which neither exists, go on to the string channel and last to the one without a value, where
    // the rest of the line is dropped.
    if (u16 value; parse(trimmed(rest), value)) {
      if (auto* channel = UshortEventChannelSO::find(name)) return channel->RaiseEvent(value);
      if (auto* channel = UintEventChannelSO::find(name)) return channel->RaiseEvent(value);
    }
    if (auto* channel = StringEventChannelSO::find(name)) return channel->RaiseEvent(std::string(trimmed(rest)));
    auto* channel = VoidEventChannelSO::find(name);
    if (!channel) throw std::runtime_error(str("no channel \"", name, "\""));
    channel->RaiseEvent();
  } else if (word == "at") {
    f32 x, z;
    if (!parse(TakeWord(rest), x) || !parse(TakeWord(rest), z)) throw std::runtime_error("at X Z");
    WorldManager::ChangeCoordinate(x, z);
  } else if (word == "target") {
    u32 index;
    if (!parse(trimmed(rest), index)) throw std::runtime_error("target INDEX");
    ViewportManager::SetTarget(index);
  } else if (word == "enter") {
    the<SceneState>().CurrentScene = SceneLoader::kGameplay;
    the<LootManager>().Init();
  } else if (word == "me") {
    auto& user = the<UserManager>();
    user.Index = user.ID = 1;
    user.Name = TakeWord(rest);
    ViewportManager::CreateMe();
  } else if (word == "class") {
    u8 classByte = 0;
    if (!parse(trimmed(rest), classByte)) throw std::runtime_error("class BYTE");
    the<CharacterManager>().SetClass(classByte);
  } else if (word == "with") {
    Template* t = Template::find(trimmed(rest));
    auto* w = t ? t->make(&canvas)->get<UIWindow>() : nullptr;
    if (!w) throw std::runtime_error(str("no window \"", rest, "\""));
    // A frame of no length lets the new window go through its first frame before it is shown.
    the<Frame>().run(0);
    w->Show();
  } else if (word == "close" || word == "open") {
    if (auto* w = canvas.inside<UIWindow>(true)) w->Toggle(word == "open");
  } else if (word == "click" || word == "type") {
    the<Pointers>();      // listens to the frame from now on
    the<Frame>().run(0);  // everything is in its place
    // Three outcomes: no value means not found yet, an empty string means done, and other text is
    // the reason for a failure. Any answer ends the search, also for the words still to come;
    // without one, each word gets 60 frames, one second of program time.
    std::optional<std::string> answer;
    for (auto& name : inAllWords(trimmed(rest)))
      for (int frame = 0; frame < 60 && !answer; ++frame) {
        answer = the<Drive>().run(str(word, " ", name));
        the<Frame>().run(1 / 60.0);
        the<Input>().endFrame();
      }
    if (!answer || !answer->empty()) throw std::runtime_error(answer.value_or("not there"));
  } else {
    sv name = TakeWord(rest);
    SceneObject* o = canvas.find(name);
    if (!o) throw std::runtime_error(str("no object \"", name, "\""));
    if (word == "show" || word == "hide") return o->setActive(word == "show");
    if (auto* label = o->get<Text>(); label && word == "text") return label->set(std::string(trimmed(rest)));
    auto* image = o->get<RawImage>();
    if (word != "picture" || !image) throw std::runtime_error(str("what is \"", word, "\" for ", name, "?"));
    // FILE counts from the parent of the content folder: with content/ui as that folder, "a/b.png"
    // is read from content/a/b.png.
    image->setTexture(pictureFrom(Client::current().environment.contentFolder.parent_path() / trimmed(rest)));
    image->setAlpha(1);
  }
}
}  // namespace

void signIn() {
  the<NetworkSettings>().connectPort = 1;  // nobody answers but the samples, whatever runs on this machine
  the<LoginData>().AccountID = 1204;
  the<GameDefines>().NameLenghtMin = 4, the<GameDefines>().NameLenghtMax = 10;
  the<ChannelChange>();
  for (auto* language : {"english", "spanish"}) LanguageManager::AddLanguage(language);
  auto channel = [](u32 group, u32 id, const char* name, u8 type) {
    return Server{1, group, id, name, type, "", u16(44400 + id), true};
  };
  ServerData::ParseServerData(std::vector<ServerGroupList>{
      {{1, "Thornwater", false, 0, ""},
       {channel(1, 1, "1 Thornwater", 0), channel(1, 2, "2 Old Ford", 1), channel(1, 3, "3 Saltmarsh", 2)}},
      {{2, "Harvest Moon", true, 12, "EBC25A"}, {channel(2, 4, "4 Harvest Moon", 1)}}});
  ServerData::Get().Mirrors[1] = {{1, 1, "North road", "127.0.0.1", 1, false}, {1, 2, "Sea route", "127.0.0.1", 2, false}};
  ServerData::SelectServer(1);
  // Channel 2 is "2 Old Ford" in the list above, which has to be parsed before a server is
  // selected.
  ServerData::Get().CurrentChannel = 2;
  AssetManager::AddAssetBundle(AssetBundleID::WORLD,
                               Bundle::open(bundleFolder() / "content" / std::string(AssetBundleID::WORLD)));
  the<WorldManager>().Init();
  the<UserManager>().World = the<UserManager>().WorldName = 0;
  WorldManager::StartLoading();
  // Loading gets at most five frames of no length to arrive at world 0; after that signIn returns
  // either way.
  for (int i = 0; i < 5 && WorldManager::World() != 0; ++i) the<Frame>().run(0);
}

// Without a sample the path is empty, the stream does not open and nothing is played.
void playSample(sv name, SceneObject& canvas, bool packetsOnly) {
  auto file = sampleOf(name);
  std::ifstream in(file);
  int number = 0;
  // The try block is the whole loop body, so an exception costs one step and not the rest. Blank
  // lines and comments are counted too, which keeps the logged number equal to the line in the
  // file.
  for (std::string line; std::getline(in, line);) try {
      ++number;
      const sv step = trimmed(line);
      const bool isPacket = step.starts_with("game ") || step.starts_with("connect ");
      if (!step.empty() && step[0] != '#' && (isPacket || !packetsOnly)) play(step, canvas);
    } catch (const std::exception& e) { log(Log::Error, file.string(), ":", number, ": ", e.what()); }
}
