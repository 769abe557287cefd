// The list of characters and the making of new ones.
#include "assets/asset_manager.h"
#include "assets/scene_loader.h"
#include "character/character_manager.h"
#include "character/user_manager.h"
#include "data/my_util.h"
#include "engine/platform/input.h"
#include "login/channels.h"
#include "login/windows/character_select.h"
#include "login/windows/delete_window.h"
#include "login/windows/server_list.h"
#include "net/network_manager.h"
#include "net/packet_receiver.h"
#include "tests/login/scene_fixture.h"
#include "units/world_player.h"

using enum PacketCode;

namespace {
struct CharacterTest : SceneTest {
  void enter() {
    the<CharacterManager>().allowedClassId.clear();
    connectGame();
    ASSERT_TRUE(until([&] { return !the<CharacterManager>().allowedClassId.empty(); }));
    load("scene-character-select");
    ASSERT_TRUE(
        until([&] { return SceneLoader::IsCharacterCreate() || !named<SceneObject>("list/content").children().empty(); }));
  }
  UICharacterListItem& row(size_t i) { return *named<SceneObject>("list/content").children().at(i)->get<UICharacterListItem>(); }
  bool canPlay() { return named<SceneObject>("playButton").activeInHierarchy(); }
  std::string stateLine() {
    auto& line = named<SceneObject>("stateLayout");
    return line.activeInHierarchy() ? named<Text>("stateLayout/stateText").shown() : "";
  }
  size_t figures() {
    size_t n = 0;
    for (auto* p : the<Scenes>().all<WorldPlayer>()) n += p->IsPreview;
    return n;
  }
};

TEST_F(CharacterTest, ThreeOfThemInDifferentStates) {
  account.characters.resize(3);
  account.characters[1].state = 1, account.characters[1].stateSeconds = 90;
  account.characters[2].state = 4, account.characters[2].stateSeconds = 7200;
  enter();
  row(0)._toggle->set(false);  // as a touch does
  EXPECT_TRUE(row(0)._toggle->isOn);
  EXPECT_TRUE(canPlay());
  EXPECT_EQ(stateLine(), "");
  EXPECT_EQ(figures(), 1u);

  row(1)._toggle->set(true);  // waits to be deleted
  EXPECT_FALSE(row(0)._toggle->isOn);
  EXPECT_FALSE(canPlay());
  EXPECT_EQ(stateLine(), formatted(text(1766), MyUtil::SecToString(90, true)));
  pass(1.01);
  EXPECT_EQ(stateLine(), formatted(text(1766), MyUtil::SecToString(89, true)));
  row(1)._buttonRecover->click();
  EXPECT_EQ(dialog(), text(1771));
  ASSERT_TRUE(until([&] { return account.characters[1].state == 0 && canPlay(); }));
  EXPECT_TRUE(row(1)._buttonDelete->isRunning());

  row(2)._buttonCancelAH->click();
  EXPECT_EQ(dialog(false), text(2275));
  settle();
  EXPECT_TRUE(realm.received(CHARACTER_AUCTION_HOUSE_CANCEL).empty());

  row(0)._buttonDelete->click();  // the third is still the chosen one
  ASSERT_TRUE(until([&] { return scene()->inside<UIPopUp>(); }));
  EXPECT_EQ(scene()->inside<UIPopUp>()->_titleText->shown(), str(text(96), " · ", account.characters[0].name));
  EXPECT_EQ(dialog(), text(97));
  auto& word = part<UIDelete>();
  EXPECT_EQ(word.Title->shown(), str(text(96), " · ", account.characters[0].name));
  named<UIWindow>("notice-window").Show();  // announcements open by themselves
  frames(2);
  const auto& field = *Rect::of(word.Input->object);
  EXPECT_EQ(the<Pointers>().hit(field.toCanvas() * field.box().center()), word.Input->object) << "it lies below them";
  word.Input->set("delete");
  word.OnClickOK();
  EXPECT_EQ(dialog(), text(1397));
  EXPECT_TRUE(realm.received(CHARACTER_DELETE).empty());
  word.Input->set(text(1396));
  word.OnClickOK();
  ASSERT_TRUE(until([&] { return account.characters[0].state == 1 && row(0)._buttonRecover->isRunning(); }));
}

TEST_F(CharacterTest, WhoWasAskedForIsPlayed) {
  account.characters[0].world = 7;
  enter();
  press("playButton");
  row(1)._toggle->set(true);  // while the answer is on its way
  part<VYR_CharacterSelect>().OnClickPlay();
  ASSERT_TRUE(until([&] { return SceneLoader::IsGameplay(); }));
  auto& user = the<UserManager>();
  EXPECT_EQ(std::tuple(user.ID, user.Name, user.World), std::tuple(account.characters[0].id, account.characters[0].name, 7));
  EXPECT_TRUE(user.IsLoadingWorld);
  EXPECT_EQ(the<CharacterManager>().Class, account.characters[0].classId);
  EXPECT_EQ(figures(), 0u);
  ASSERT_TRUE(until([&] { return !realm.received(LIVE_GAME_SETTINGS).empty(); }));
}

TEST_F(CharacterTest, ARefusedOneCanBeTriedAgain) {
  const auto answer = realm.handler(CHARACTER_SELECT);
  enter();
  for (auto [refusal, told] : {std::pair(NOT_AUTHORIZED, 1907), {CHARACTER_SELECT, 92}}) {
    realm.on(CHARACTER_SELECT, [refusal](Peer& p, InPacket&) { p.send(OutPacket(refusal).AddUInt8(2)); });
    press("playButton");
    EXPECT_EQ(dialog(), text(told));
    EXPECT_TRUE(named<Button>("playButton").interactable) << told;
  }
  realm.on(CHARACTER_SELECT, answer);
  row(1)._toggle->set(true);  // or another one
  press("playButton");
  ASSERT_TRUE(until([&] { return SceneLoader::IsGameplay(); }));
  EXPECT_EQ(the<UserManager>().ID, account.characters[1].id);
}

TEST_F(CharacterTest, WhoWasAskedForIsPlayedHoweverLate) {
  realm.on(CHARACTER_SELECT, [select = realm.handler(CHARACTER_SELECT)](Peer& p, InPacket& in) {
    p.after(15, [select, sent = in.Payload()](Peer& late) {
      InPacket request(0, sent);
      select(late, request);
    });
  });
  enter();
  press("playButton");
  settle();
  pass(11);
  row(1)._toggle->set(true);
  press("playButton");
  settle();
  pass(5);
  ASSERT_TRUE(until([&] { return SceneLoader::IsGameplay(); }));
  const auto asked = [this](size_t i) { return OutPacket(CHARACTER_SELECT).AddUInt32(account.characters[i].id).Payload(); };
  EXPECT_EQ(realm.received(CHARACTER_SELECT), (std::vector{asked(0), asked(1)}));
  for (auto& peer : realm.peers)
    if (peer->game) EXPECT_EQ(the<UserManager>().ID, peer->character->id);
  pass(11);  // and then the server puts the second one in his place
  pass(5.1);
  EXPECT_TRUE(until([&] { return SceneLoader::IsCharacterSelect(); })) << "he plays one under the name of the other";
}

TEST_F(CharacterTest, WhoIsLetInIsInTheWorld) {  // though something else was refused meanwhile
  realm.on(CHARACTER_DELETE, [](Peer& p, InPacket&) { p.send(OutPacket(NOT_AUTHORIZED)); });
  enter();
  OutPacket(CHARACTER_DELETE).AddUInt32(account.characters[1].id).Send();
  press("playButton");
  EXPECT_TRUE(until([&] { return SceneLoader::IsGameplay(); }));
}

TEST_F(CharacterTest, WhoIsLetInLastIsPlayed) {  // by a server that stood still, and answers for both at once
  realm.on(CHARACTER_SELECT, [](Peer&, InPacket&) {});
  enter();
  for (size_t i : {0, 1}) {
    row(i)._toggle->set(true);
    press("playButton");
    settle();
    pass(11);
  }
  ASSERT_EQ(realm.received(CHARACTER_SELECT).size(), 2u);
  for (size_t i : {0, 1}) {
    InPacket chosen(u16(CHARACTER_SELECT), OutPacket(CHARACTER_SELECT).AddUInt8(0).AddUInt16(7).Payload());
    PacketReceiver::ReceivePacket(chosen);
    EXPECT_EQ(the<UserManager>().ID, account.characters[i].id);
  }
}

TEST_F(CharacterTest, ANewOneIsInViewAndTheFirstStaysChosen) {
  account.characters.resize(8, account.characters[0]);
  for (u32 i = 1; i < 8; ++i) account.characters[i].id = 100 + i, account.characters[i].name = str("Wick", i);
  VYR_CharacterSelect::ShowInNextList("Wick7");
  enter();
  frames(3);
  EXPECT_TRUE(row(0)._toggle->isOn);
  Rect &seen = *Rect::of(&named<SceneObject>("list")), &made = *Rect::of(row(7).object);
  EXPECT_TRUE(seen.contains(made.toCanvas() * made.box().center()));
}

TEST_F(CharacterTest, ANewListTakesThePlaceOfTheOld) {
  enter();
  account.characters.resize(2);
  OutPacket::SendSimple(CHARACTER_LIST);
  ASSERT_TRUE(until([&] { return named<SceneObject>("list/content").children().size() == 2; }));
  realm.sendAll(OutPacket(CHARACTER_LIST_UPDATE_STATE).AddUInt8(1).AddUInt32(account.characters[0].id));  // sold
  ASSERT_TRUE(until([&] { return named<SceneObject>("list/content").children().size() == 1; }));
  EXPECT_TRUE(row(0)._toggle->isOn);
  realm.sendAll(OutPacket(CHARACTER_LIST_UPDATE_STATE).AddUInt8(0).AddUInt32(account.characters[1].id).AddUInt8(255).AddInt32(0));
  ASSERT_TRUE(until([&] { return !canPlay(); }));
  EXPECT_FALSE(row(0)._toggle->interactable);
}

TEST_F(CharacterTest, ANewOneWaitsForTheList) {  // which tells how long its name may be
  enter();
  EXPECT_TRUE(named<Button>("createButton").usable());
  realm.on(CHARACTER_LIST, [](Peer&, InPacket&) {});
  load("scene-character-select");
  EXPECT_FALSE(named<Button>("createButton").usable());
}

TEST_F(CharacterTest, TheFirstCharacter) {
  account.characters.clear();
  realm.state.account("other", "x")->characters[0].name = "Taken";
  enter();
  ASSERT_TRUE(until([&] { return SceneLoader::IsCharacterCreate(); }));
  frames(2);
  auto& name = named<InputField>("nameInput");
  name.set("Ta-k!en");
  EXPECT_EQ(name.text, "Taken");
  pressLabelled(200145);
  EXPECT_EQ(dialog(), text(84));
  name.set("ab");
  pressLabelled(200145);
  EXPECT_EQ(dialog(), text(85));
  EXPECT_EQ(realm.received(CHARACTER_CREATE).size(), 1u);
  constexpr auto kDie = PacketCodeCSS::CHARACTER_NAME_RANDOM_GENERATOR;
  const auto answer = realm.handler(kDie);
  realm.on(kDie, [](Peer&, InPacket&) {});
  press("buttonNameGenerator");
  pass(9);
  EXPECT_FALSE(name.interactable);
  pass(1.1);  // whoever gets no answer writes a name
  EXPECT_TRUE(name.interactable);
  realm.on(kDie, answer);
  press("buttonNameGenerator");
  EXPECT_FALSE(name.interactable);
  ASSERT_TRUE(until([&] { return name.interactable; }));
  EXPECT_GE(name.text.size(), 3u);
  auto* tile = named<SceneObject>("tiles").children().at(5);
  tile->get<Toggle>()->set(true);
  EXPECT_EQ(tile->localScale().x, 1.2f);
  EXPECT_EQ(named<Image>("characterImage").sprite, AssetManager::LoadSpriteFromBundle("character_portrait", "", "Portrait_5"));
  the<Input>().setKey(Key::Return, true);
  ASSERT_TRUE(until([&] { return SceneLoader::IsCharacterSelect() && !account.characters.empty(); }));
  EXPECT_EQ(account.characters[0].classId, 5 << 4);
}

TEST_F(CharacterTest, AnotherChannelAndAnotherAccount) {
  std::vector<ServerGroupList> groups;
  for (auto& g : realm.state.groups) {
    auto& group = groups.emplace_back();
    group.Group = {.ID = g.id, .Name = g.name, .Rush = g.daysLeft > 0};
    for (auto& c : g.channels)
      group.Servers.push_back({.Group = g.id, .ID = c.id, .Name = c.name, .IP = "127.0.0.1", .Port = c.port});
  }
  ServerData::ParseServerData(groups);
  enter();
  press("playButton");
  ASSERT_TRUE(until([&] { return SceneLoader::IsGameplay(); }));
  press("openMore/face");
  press("openMore/changeChannel");
  ASSERT_TRUE(until([&] { return the<Scenes>().all<UIServer>().size() == 3; }));
  EXPECT_EQ(the<Scenes>().all<UIServerGroup>().size(), 1u);  // the other one is for a limited time
  auto& move = named<Button>("channel-change/selectButton");
  EXPECT_FALSE(move.interactable);  // the first channel is the one the player is on
  for (auto* row : the<Scenes>().all<UIServer>())
    if (row->ID() == 2) row->_toggle->set(true);
  move.click();
  EXPECT_EQ(dialog(), formatted(text(1801), "2 Thornwater"));
  ASSERT_TRUE(until([&] { return realm.received(CHARACTER_SELECT).size() == 2; }));  // there, as the same character
  EXPECT_EQ(realm.received(SERVER_MOVE_AUTH).size(), 1u);
  EXPECT_EQ(ServerData::Get().CurrentChannel, 2u);

  ASSERT_TRUE(until([&] { return !named<SceneObject>("openMore/panel").active(); }));  // the scene has begun anew
  press("openMore/face");
  press("openMore/leave");
  pressLabelled(200154);
  ASSERT_TRUE(until([&] { return the<Scenes>().all<UIModalBox>().size() == 1; }));  // counts five seconds
  pass(5.1);
  ASSERT_TRUE(until([&] { return SceneLoader::IsCharacterSelect() && canPlay(); }));
  pressLabelled(200142);
  EXPECT_EQ(dialog(), text(1576));
  ASSERT_TRUE(until([&] { return SceneLoader::IsLogin(); }));
  EXPECT_FALSE(NetworkManager::Get().IsConnected());
}

TEST_F(CharacterTest, ALostLinkLeadsToTheLogin) {
  for (auto scene : {"scene-character-select", "scene-character-create"}) {
    enter();
    load(scene);
    setLogLevel(Log(int(Log::Error) + 1));
    for (auto& p : std::vector(realm.peers))
      if (p->game) p->close();
    EXPECT_TRUE(until([&] { return SceneLoader::IsLogin(); })) << scene;
    setLogLevel(Log::Warning);
  }
}
}  // namespace
