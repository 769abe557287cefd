// A crowded square in the world with all of its windows. Only the main thread's own work counts.
#include "app/check_update.h"
#include "app/world_loading.h"
#include "assets/asset_bundle_id.h"
#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "benchmarks/bench.h"
#include "character/user_manager.h"
#include "client/start.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "map/world_manager.h"
#include "net/packet_receiver.h"
#include "units/viewport_manager.h"

namespace {
// Players count up from 1000 and beasts from 5000, so the numbers stay apart for up to 4,000
// players.
constexpr u32 kMe = 1, kFirstPlayer = 1000, kFirstBeast = 5000;
constexpr f32 kX = 128, kZ = 128;

// The running game without a server: packets are built here and handed to the receiver, and frames
// are run by hand. The constructor returns only once the player's own figure stands in the world.
struct Square {
  Client client;
  Thing owner;
  u32 players = 0, beasts = 0;

  // prepare runs when the client exists but before anything is opened or loaded; DrawnSquare
  // starts the graphics there.
  explicit Square(const std::function<void()>& prepare = [] {}) {
    prepare();
    openBuiltIn();
    loadData();
    the<StartEvents>().OnTablesReady.raise();
    // Stands in for the download by opening the map's bundle from disk. It must be subscribed
    // before the scene below is loaded, as that is what sets off the loading.
    the<WorldLoadingEvents>().OnBeginDownload.on(&owner, [] {
      std::string map = AssetBundleID::CURRENT_WORLD();
      AssetManager::AddAssetBundle(map, Bundle::open(bundleFolder() / "content" / map));
    });
    auto& user = the<UserManager>();
    user.Index = kMe, user.Name = "Linnet", user.X = kX, user.Y = kZ;
    the<Scenes>().step = 0.006;  // as the program has it
    the<Scenes>().load(std::string(SceneLoader::kTemplates[SceneLoader::kGameplay]));
    // Loading goes on over several frames, so frames are run until the player is there, at most
    // 2,000 of them or about 33 s of game time.
    for (int i = 0; i < 2000 && !ViewportManager::GetPlayerMine(); ++i) frames(1);
    if (!ViewportManager::GetPlayerMine()) bench::missed("nobody came into the world");
    frames(60);
  }
  // Turns an outgoing packet into an arrived one with the same code and payload, so the game's own
  // handlers run, without encoding or a socket.
  void receive(const OutPacket& p) {
    InPacket arrived(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(arrived);
  }
  // n must not be negative, or the countdown would not stop at zero.
  void frames(int n) {
    while (n--) the<Frame>().run(1 / 60.0);
  }

  // The distance shrinks from 20 at i = 0 over 11 at i = 25 to 2.36 at i = 49, then starts again.
  // Unit 50 is as far out as unit 0 but about 35 degrees further round, so they do not stand on
  // each other.
  static Vec2 placeOf(u32 i) {  // around the middle, the farthest first
    f32 far = 20 - 18 * f32(i % 50) / 50, turn = f32(i) * 2.4f;
    return {kX + far * std::cos(turn), kZ + far * std::sin(turn)};
  }
  // Unit numbers go on from call to call, but places start again at 0, so a second call would put
  // its units on top of the first ones.
  void comes(u32 newPlayers, u32 newBeasts) {
    for (u32 i = 0; i < newPlayers; ++i) {
      u32 unit = kFirstPlayer + players++;
      Vec2 at = placeOf(i);
      // The payload holds bare values without names, so the order and width of these calls must
      // match what the handler reads. i % 14 is taken before the shift and gives at most 13 * 16 =
      // 208, which fits the byte.
      receive(OutPacket(PacketCode::VIEWPORT_PLAYER)
                  .AddUInt32(unit)
                  .AddFloat(at.x)
                  .AddFloat(at.y)
                  .AddFloat(180)
                  .AddUInt8(100)
                  .AddInt16(40)
                  .AddUInt8(0)
                  .AddUInt16(0)
                  .AddUInt8(u8(i % 14 << 4))
                  .AddUInt8(3)
                  .AddString(str("Neighbour", i))
                  .AddFloat(6)
                  .AddUInt8(0)
                  .AddString("")
                  .AddString(""));
      // Sent after the viewport packet, since it refers to the unit which that one brings in.
      OutPacket worn(PacketCode::EQUIPMENT_ITEMS);
      worn.AddUInt32(unit).AddBool(false);
      // Slots 2 to 6 get different item numbers, from 7 * 512 + 1 = 3585 to 11 * 512 + 1 = 5633.
      for (u8 slot = 2; slot < 7; ++slot) worn.AddUInt8(slot).AddUInt16(u16((5 + slot) * 512 + 1)).AddUInt8(11);
      receive(worn.AddUInt8(0).AddUInt16(3).AddUInt8(13));
    }
    for (u32 i = 0; i < newBeasts; ++i) {
      u32 unit = kFirstBeast + beasts++;
      // Beast i shares the place of player i + 7, not that of player i, who strikes it.
      Vec2 at = placeOf(i + 7);
      receive(OutPacket(PacketCode::VIEWPORT_CREATURE)
                  .AddUInt32(unit)
                  .AddFloat(at.x)
                  .AddFloat(at.y)
                  .AddFloat(90)
                  .AddUInt8(100)
                  .AddInt16(5)
                  .AddFloat(1)
                  .AddUInt8(0)
                  .AddUInt16(u16(1 + i % 6))
                  .AddUInt8(2)
                  .AddBool(false)
                  .AddBool(false)
                  .AddFloat(3)
                  .AddUInt8(1)
                  .AddFloat(0)
                  .AddFloat(0.5f)
                  .AddFloat(0)
                  .AddFloat(0.5f)
                  .AddUInt8(255)
                  .AddUInt8(255));
    }
  }
  // player is an index from 0, not a unit number. With 120 beasts player 250 strikes beast 10,
  // unit 5010. max() keeps the remainder from dividing by zero when there are none.
  void blow(u32 player) {  // at one of the beasts
    u32 target = kFirstBeast + player % std::max(beasts, 1u);
    // The attacker's own place as comes() gave it, so the blow does not move him.
    Vec2 at = placeOf(player);
    receive(OutPacket(PacketCode::ATTACK)
                .AddUInt32(kFirstPlayer + player)
                .AddUInt8(0)
                .AddUInt16(0)
                .AddUInt32(target)
                .AddFloat(at.x)
                .AddFloat(at.y)
                .AddFloat(90)
                .AddInt32(0));
    // The blow and its damage are two packets, so each call costs two handlers.
    receive(OutPacket(PacketCode::DAMAGE).AddUInt32(target).AddInt32(i32(100 + player)).AddInt32(0).AddUInt32(0));
  }
};
}  // namespace

// Three rounds instead of nine, as every run builds a world of its own.
FIGURE("crowd", "14 s of packets after a stall, 300 players fighting", "ms", 50, nullptr, 0, 1, 0, 3) {
  return [] {
    // The world is built within the work because a backlog can be met only once in the same state;
    // took() then reports the measured part alone.
    Square s;
    s.comes(300, 120);
    s.frames(200);
    f64 before = bench::cpu();
    // 14 * 300 blows are 8,400 packets, all handled before the single frame that has to show their
    // outcome.
    for (u32 second = 0; second < 14; ++second)
      for (u32 i = 0; i < s.players; ++i) s.blow(i);
    s.frames(1);
    bench::took(bench::cpu() - before);
  };
}
FIGURE("crowd", "210 units come into view at once, the longest frame", "ms", 16, nullptr, 0, 1, 0, 3) {
  return [] {
    Square s;
    // The clock is read before the units come, so the first difference holds their packets as well
    // as the first frame.
    f64 longest = 0, before = bench::cpu();
    s.comes(150, 60);
    for (int i = 0; i < 150; ++i) {
      s.frames(1);
      f64 now = bench::cpu();
      // exchange() hands back the previous reading and stores the new one, so each difference
      // covers exactly one frame.
      longest = std::max(longest, now - std::exchange(before, now));
    }
    bench::took(longest);
  };
}
FIGURE("crowd", "150 players and 60 beasts fight, a frame", "ms", 3) {
  auto s = std::make_shared<Square>();
  s->comes(150, 60);
  // Gives the newcomers 200 frames to finish loading, so the figure shows the steady state.
  s->frames(200);
  return [s, next = u32(0)]() mutable {
    constexpr int kFrames = 60;
    f64 before = bench::cpu();
    // Three blows in each of 60 frames are 180 a second, 1.2 for each of the 150 players. took()
    // is given the mean of a frame.
    for (int i = 0; i < kFrames; ++i) {
      for (int k = 0; k < 3; ++k) s->blow(next++ % s->players);  // everybody about once a second
      s->frames(1);
    }
    bench::took((bench::cpu() - before) / kFrames);
  };
}

namespace {
struct DrawnSquare : Square {  // without a card most of it is the driver's work on the vertices
  // Made after the base class, whose prepare step has started the graphics by then; a render
  // target needs them.
  std::unique_ptr<RenderTarget> screen = std::make_unique<RenderTarget>(1280, 720, true);
  u32 next = 0;
  DrawnSquare()
      : Square([] {
          if (!the<Graphics>().start()) bench::missed("no graphics");
          the<Canvases>().setDisplay({1280, 720}, {{}, {1280, 720}}, false);
        }) {
    comes(150, 60);
    // 900 blows, six for each player, so that what is loaded on first use is not part of the
    // figure.
    for (int i = 0; i < 300; ++i) draw();  // everything has been there once
  }
  // The world goes first and the canvases over it. Only this thread's work is counted: nothing
  // waits for the card to finish.
  f64 draw() {  // a frame of them fighting; its seconds
    f64 before = bench::cpu();
    for (int k = 0; k < 3; ++k) blow(next++ % players);
    frames(1);
    auto& g = the<Graphics>();
    the<Cameras>().draw(screen.get(), 0, 0);
    g.drawCanvases();
    g.endFrame();
    return bench::cpu() - before;
  }
};
}  // namespace
FIGURE("draw", "150 players and 60 beasts with names in the town, a frame", "ms", 50) {
  auto s = std::make_shared<DrawnSquare>();
  return [s] {
    f64 all = 0;
    for (int i = 0; i < 20; ++i) all += s->draw();
    bench::took(all / 20);
  };
}
// Each round gives its longest frame, and the figure is the median of those nine.
FIGURE("draw", "the same, the longest of 100 frames", "ms", 75) {
  auto s = std::make_shared<DrawnSquare>();
  return [s] {
    f64 longest = 0;
    for (int i = 0; i < 100; ++i) longest = std::max(longest, s->draw());
    bench::took(longest);
  };
}
