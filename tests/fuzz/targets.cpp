#include "tests/fuzz/targets.h"

#include <fstream>

#include "app/check_update.h"
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "client/gallery_sample.h"
#include "client/start.h"
#include "engine/animation/controller.h"
#include "engine/audio/video.h"
#include "engine/bundle/contents.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/render/mesh.h"
#include "engine/template/template.h"
#include "net/frame_codec.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "net/packet_text.h"
#include "units/viewport_manager.h"

namespace {
constexpr FrameKeys kPlainKeys = {{0, 1, 2, 3, 4, 5, 6, 7}, {0, 1, 2, 3, 4, 5, 6, 7}, {}};

// A received stream: however it is cut into reads, the same packets come out.
void stream(std::span<const u8> input) {
  if (input.empty()) return;
  size_t step = size_t(input[0]) + 1;
  input = input.subspan(1);
  TcpReceive whole(kPlainKeys), pieces(kPlainKeys);
  std::vector<InPacket> a, b;
  bool good = whole.WriteData(input, a), goodPieces = true;
  for (size_t at = 0; at < input.size() && goodPieces; at += step)
    goodPieces = pieces.WriteData(input.subspan(at, std::min(step, input.size() - at)), b);
  auto same = [](const InPacket& x, const InPacket& y) { return x.Code() == y.Code() && x.Payload() == y.Payload(); };
  if (good != goodPieces || !std::equal(a.begin(), a.end(), b.begin(), b.end(), same)) std::abort();
}

// Packets to their handlers, each as u16 opcode, its length and that many bytes; the highest bit means the connect server.
constexpr u16 kConnect = 0x8000;
template <class Length>
void receive(std::span<const u8> input) {
  constexpr size_t kHead = 2 + sizeof(Length);
  while (input.size() >= kHead) {
    u16 code = u16(input[0] | input[1] << 8);
    Length told;
    std::memcpy(&told, &input[2], sizeof told);
    size_t length = std::min<size_t>(told, input.size() - kHead);
    InPacket packet(code & ~kConnect, Bytes(input.begin() + kHead, input.begin() + i64(kHead + length)));
    if (code & kConnect) NetworkManagerCSS::ReceivePacket(packet);
    else PacketReceiver::ReceivePacket(packet);
    input = input.subspan(kHead + length);
  }
  takeFaults();  // an exception may end a packet, but nothing else
}

// Before anything is there.
void packets(std::span<const u8> input) {
  Client client;
  NetworkManager::Get();
  NetworkManagerCSS::Get();
  receive<u8>(input);
}

// With the scene of the world, all its windows and the player in it. What earlier inputs have changed stays, as in a long
// evening.
struct World {
  Client client;
  World() {
    setenv("all_proxy", "http://127.0.0.1:9", 1);  // no packet fetches anything
    openBuiltIn();
    loadData();
    the<UrlOpener>().open = [](const std::string&) { return true; };
    the<StartEvents>().OnTablesReady.raise();
    the<UserManager>().Index = the<UserManager>().ID = 1;
    enter();
    signIn();
  }
  static void frames(int n) {
    while (n--) the<Frame>().run(0.03);
    takeFaults();
  }
  static void enter() {
    the<Scenes>().load("scene-gameplay");
    frames(5);
    ViewportManager::CreateMe();
    frames(1);
  }
};
void world(std::span<const u8> input) {
  static World* const there = new World;  // for good: making it takes seconds
  (void)there;
  receive<u16>(input);
  World::frames(2);
  if (!SceneLoader::IsGameplay() || the<Scenes>().loading()) World::enter();
}

void use(Asset& a) {  // as the game does
  if (auto* mesh = dynamic_cast<Mesh*>(&a)) mesh->whole();
  if (auto* sprite = dynamic_cast<Sprite*>(&a)) alphaAt(*sprite, {0.5f, 0.5f});
  constexpr i64 kMostPixels = 1 << 22;  // more takes too long here
  if (auto* texture = dynamic_cast<Texture*>(&a); texture && i64(texture->width) * texture->height <= kMostPixels)
    texture->load();
  if (auto* clip = dynamic_cast<Clip*>(&a))
    for (f32 seconds : {0.f, 0.4f, 1e9f, -3.f}) {
      Pose pose;
      sample(clip->whole(), seconds, pose);
    }
  if (auto* clip = dynamic_cast<AudioClip*>(&a)) {
    SoundReader reader(clip->sound);
    std::array<i16, 8192> samples;
    for (int i = 0; i < 20 && reader.read(samples, false) == samples.size(); ++i) {}
  }
  if (auto* clip = dynamic_cast<VideoClip*>(&a)) {
    Picture picture;
    VideoReader(clip->ogg).picture(0.1, picture);
  }
}
// A downloaded bundle with one entry: its type, then its bytes.
void contents(std::span<const u8> input) {
  if (input.empty()) return;
  static Client* const client = new Client;
  (void)client;
  const auto type = EntryType(input[0] % u8(EntryType::Count));
  BundleWriter bundle;
  bundle.add("x", type, input.subspan(1));
  Contents* opened = openContents(Bundle::read(bundle.finish(), "fuzz"), false);
  try {
    if (auto* t = opened->findTemplate("x"); t && t->root) {
      SceneObject* made = t->make(nullptr);
      the<Frame>().run(0.03);
      destroy(made);
    } else if (auto* asset = opened->find("x", type)) {
      use(*asset);
    }
  } catch (const std::exception&) {}  // it is refused
  the<Frame>().run(0.03);
  closeContents(opened);
  takeFaults();
}
}  // namespace

const std::map<sv, FuzzTarget> kFuzzTargets = {
    {"stream", stream}, {"packets", packets}, {"world", world}, {"contents", contents}};

void writeWorldSeeds(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  int count = 0;
  auto save = [&](const OutPacket& p, u16 server) {
    const u16 head[] = {u16(p.Code() | server), u16(std::min<size_t>(p.Payload().size(), 60000))};
    std::ofstream out(folder / str("seed-", count++), std::ios::binary);
    out.write(reinterpret_cast<const char*>(head), sizeof head);
    out.write(reinterpret_cast<const char*>(p.Payload().data()), head[1]);
  };
  for (auto* answers : {"content/ui", "content/realm"})
    for (auto& e : std::filesystem::recursive_directory_iterator(answers)) {
      if (e.path().extension() != ".sample" && e.path().extension() != ".txt") continue;
      std::ifstream in(e.path());
      for (std::string line; std::getline(in, line);) {
        sv rest = trimmed(line);
        size_t space = std::min(rest.find(' '), rest.size());
        sv word = rest.substr(0, space);
        if (word != "game" && word != "send" && word != "connect") continue;
        try {
          save(ParsePacket(trimmed(rest.substr(space)), word != "connect"), word == "connect" ? kConnect : 0);
        } catch (const std::exception&) {}  // a script's variable
      }
    }
  for (u16 code = 0; code < 1000; ++code)  // those of which there is none
    for (u8 fill : {0, 1, 255})
      if (!nameOf(PacketCode(code)).empty()) save(OutPacket(PacketCode(code)).AddArray(Bytes(fill == 255 ? 40 : 120, fill)), 0);
}
