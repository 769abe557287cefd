// What servers tell: the inbox and its badge, announcements and help. Their templates are the shipped ones.
#include "assets/scene_loader.h"
#include "net/network_manager.h"
#include "net/network_manager_css.h"
#include "net/packet_receiver.h"
#include "net/packet_text.h"
#include "realm/realm.h"
#include "tests/login/scene_fixture.h"
#include "ui/buttons.h"
#include "ui/help.h"
#include "ui/server_wait.h"
#include "ui/window.h"

namespace {
struct NoticesTest : SceneTest {
  NoticesTest() {
    canvas = object("canvas");
    canvas->add<Rect>();
    canvas->add<Canvas>();
    connectGame();
    until([&] { return NetworkManager::Get().IsConnected(); });
  }
  SceneObject* make(sv name) {
    auto* o = Template::find(name)->make(canvas);
    frames(1);
    return o;
  }
  void game(sv text) {
    OutPacket p = ParsePacket(text, true);
    InPacket arrived(p.Code(), p.Payload());
    PacketReceiver::ReceivePacket(arrived);
  }
  void connect(sv text) {
    OutPacket p = ParsePacket(text, false);
    InPacket arrived(p.Code(), p.Payload());
    NetworkManagerCSS::ReceivePacket(arrived);
  }
  // The numbers that the client sent with a code so far.
  template <class Code>
  std::vector<u32> sent(Code code) {
    settle();
    std::vector<u32> all;
    for (auto& payload : received(code)) all.push_back(InPacket(u16(code), payload).GetUInt32());
    return all;
  }
  std::vector<std::string> texts(SceneObject* o, sv name) {  // of all elements of that name, in their order
    std::vector<Text*> found;
    o->all(found);
    std::vector<std::string> all;
    for (auto* t : found)
      if (t->object->name == name) all.push_back(t->shown());
    return all;
  }
  SceneObject* canvas;
};
using Strings = std::vector<std::string>;
using Numbers = std::vector<u32>;

TEST_F(NoticesTest, NobodyWaitsForALostLink) {
  auto* spinner = make("server-spinner");
  UIServerWait::Show(*spinner, *canvas, true);
  frames(1);
  EXPECT_TRUE(spinner->activeInHierarchy());
  NetworkManager::Get().OnDisconnect.raise();
  EXPECT_FALSE(spinner->activeInHierarchy());
}

TEST_F(NoticesTest, TheInboxReportsWhatItShows) {
  auto* o = make("notification-window");
  auto* window = o->get<UIWindow>();
  window->Show();
  game(
      "NOTIFICATION_LIST i32 1 3"
      " u32 7 str Old i32 0 str a i32 0 u32 59 bool false u32 0 str red"
      " u32 5 str Older i32 424 str b i32 0 u32 60 bool true u32 0 str nothing"
      " u32 9 str Mail i32 0 str c i32 0 u32 7200 bool false u32 12 str #FF0000");
  EXPECT_EQ(texts(o, "title"), (Strings{"Old", text(424), "Mail"}));
  EXPECT_EQ(texts(o, "time")[0], text(1446));
  EXPECT_NE(texts(o, "time")[1], text(1446));
  std::vector<SceneObject*> rows = o->find("content")->children();
  EXPECT_TRUE(rows[0]->find("frame")->active());
  EXPECT_FALSE(rows[1]->find("frame")->active());
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_VIEW), (Numbers{7, 9}));

  game("NOTIFICATION_ADD u32 7 str New i32 0 str a i32 0 u32 0 bool true u32 0 str \"\"");
  EXPECT_EQ(texts(o, "title"), (Strings{text(424), "Mail", "New"}));
  game("NOTIFICATION_REMOVE u32 9");
  EXPECT_EQ(texts(o, "title"), (Strings{text(424), "New"}));
  o->find("notification-row")->find("plain-button")->get<Button>()->click();
  EXPECT_EQ(texts(o, "title"), Strings{"New"});
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_REMOVE), Numbers{5});

  window->Hide();
  window->Show();
  EXPECT_TRUE(texts(o, "title").empty());
  EXPECT_EQ(sent(PacketCode::NOTIFICATION_LIST), (Numbers{1, 1}));
}

TEST_F(NoticesTest, TheBadgeSoundsForMore) {
  int sounds = 0;
  Thing listener;
  the<UISounds>().OnPlay.on(&listener, [&](auto&) { ++sounds; });
  auto* o = make("notice-button");
  EXPECT_FALSE(o->active());
  struct {
    int count;
    bool sounds;
  } cases[] = {{2, true}, {3, true}, {3, false}, {1, false}, {0, false}, {1, true}};
  for (auto& c : cases) {
    sounds = 0;
    game(str("NOTIFICATION_BUTTON i32 ", c.count));
    EXPECT_EQ(std::pair(o->active(), sounds == 1), std::pair(c.count > 0, c.sounds)) << c.count;
  }
}

TEST_F(NoticesTest, AnnouncementsOfEachScene) {
  auto* o = make("notice-window");
  auto* window = o->get<UIWindow>();
  for (i32 scene : {0, 4, 4}) SceneLoader::OnLoadScene().raise(scene);
  settle();
  EXPECT_EQ(realm.received(PacketCodeCSS::ANNOUNCEMENT_REQUEST), (std::vector<Bytes>{{4}, {4}}));
  auto& pager = *o->find("canvasGroupPage")->get<CanvasGroup>();
  connect("ANNOUNCEMENT_DATA u8 0");
  EXPECT_FALSE(window->IsOpen());
  connect("ANNOUNCEMENT_DATA u8 1 u32 1 str \"file:///etc/passwd\"");  // opens; such an address is never asked for
  EXPECT_EQ(std::pair(window->IsOpen(), pager.alpha), std::pair(true, 0.f));
  connect("ANNOUNCEMENT_DATA u8 2 u32 2 str \"\" u32 3 str \"\"");  // more while it is open: behind the first one
  EXPECT_EQ(std::pair(texts(o, "pageText")[0], pager.alpha), std::pair(std::string("1 - 3"), 1.f));
}

TEST_F(NoticesTest, HelpForWhatThePlayerSees) {
  auto* o = make("help-window");
  auto* window = o->get<UIWindow>();
  auto* button = make("settings-window")->find("help")->get<UIHelp>();
  EXPECT_FALSE(button->object->active());  // no topic
  auto* frame = Template::find("window")->make(canvas, false);
  UIHelp* help = frame->find("help")->get<UIHelp>();
  help->_helpID = 1;
  frame->setActive(true);
  struct {
    i32 part;
    bool shown;
  } parts[] = {{0, false}, {-4, false}, {3, true}};
  for (auto& p : parts) {
    help->SetPartID(p.part);
    EXPECT_EQ(help->object->active(), p.shown) << p.part;
  }
  help->_helpButton->click();
  EXPECT_FALSE(help->_helpButton->interactable);
  settle();
  EXPECT_EQ(received(PacketCode::TUTORIAL_DATA), (std::vector<Bytes>{{1, 0, 0, 0, 3, 0, 0, 0}}));

  game("TUTORIAL_DATA u8 1 i32 110 str \"\" u8 0");  // nothing to show, but an answer
  EXPECT_EQ(std::pair(window->IsOpen(), help->_helpButton->interactable), std::pair(false, true));
  struct {
    const char* link;
    bool shown;
  } links[] = {{"https://example.org/a", true}, {"   ", false}, {"file:///bin/sh", false}, {"", false}};
  for (auto& l : links) {
    window->Hide();
    game(str("TUTORIAL_DATA u8 1 i32 110 str \"", l.link, "\" u8 1 i32 111 str \"\""));
    EXPECT_EQ(std::pair(window->IsOpen(), o->find("externalLinkButton")->active()), std::pair(true, l.shown)) << l.link;
  }
  EXPECT_EQ(texts(o, "descriptionText")[0], LanguageManager::GetText(LanguageFile::Tutorial, 111));
  EXPECT_FALSE(o->find("frame")->active());  // no picture, nothing to wait for
  game("TUTORIAL_DATA u8 0");
  EXPECT_TRUE(o->find("errorPanel")->active());
  EXPECT_EQ(texts(o, "words")[0], text(2558));
  EXPECT_EQ(texts(o, "descriptionText")[0], "");                                       // what was read before is no answer
  game("TUTORIAL_DATA u8 1 i32 120 str \"\" u8 2 i32 121 str \"\" i32 122 str \"\"");  // asked while it is open
  EXPECT_EQ(texts(o, "descriptionText")[0], LanguageManager::GetText(LanguageFile::Tutorial, 121));
}
}  // namespace
