// In the world, with the content that ships and a link to the realm. What the server says is written as text.
#pragma once
#include "assets/scene_loader.h"
#include "character/user_manager.h"
#include "client/start.h"
#include "engine/template/template.h"
#include "net/packet_receiver.h"
#include "net/packet_text.h"
#include "tests/paths.h"
#include "tests/realm_fixture.h"
#include "units/viewport_manager.h"

struct WorldTest : RealmTest {
  WorldTest() { begin(); }
  explicit WorldTest(const RealmOptions& o) : RealmTest({}, o) { begin(); }
  void begin() {
    setenv("BUNDLES", kBundles, 1);
    openBuiltIn();
    loadData();
    the<SceneState>().CurrentScene = SceneLoader::kGameplay;
    testAnswers(PacketCode::ITEM_LOOT);
    testAnswers(PacketCode::OBJECT_INTERACT);
    logIn();
  }
  void game(const std::string& line) {  // "NPC_TALK u16 5"
    OutPacket p = ParsePacket(line, true);
    InPacket arrived(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(arrived);
  }
  void stand(f32 x, f32 z) {  // the local player, there
    auto& user = the<UserManager>();
    user.Index = 1, user.X = x, user.Y = z;
    ViewportManager::CreateMe();
  }
  template <class T>
  T& make(sv name, SceneObject* parent = nullptr) {
    T* t = Template::find(name)->make(parent ? parent : scene())->inside<T>(true);
    if (!t) throw std::runtime_error(str(name, " has no such part"));
    return *t;
  }
  size_t sent(PacketCode code) {  // so far, as the realm got them
    const f32 last = -++marks;    // when this very ping is there, all are; the client sends others by itself
    OutPacket(PacketCode::PING).AddFloat(last).Send();
    until([&] {
      return std::ranges::any_of(received(PacketCode::PING), [&](const Bytes& b) {
        return b.size() >= sizeof last && std::memcmp(b.data(), &last, sizeof last) == 0;
      });
    });
    return received(code).size();
  }
  std::vector<Bytes> asked(PacketCode code) {  // of the server, so far
    sent(code);
    return received(code);
  }
  Bytes last(PacketCode code) {
    auto all = asked(code);
    return all.empty() ? Bytes() : all.back();
  }
  f32 marks = 0;
  Thing owner;
};
